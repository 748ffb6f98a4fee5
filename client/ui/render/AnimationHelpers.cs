using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Lets motions start states on other layers and play sounds.</summary>
public sealed class AnimationEventTrigger : Component
{
    public void StartAnim_Layer0(string state) => Play(0, state);

    public void StartAnim_Layer1(string state) => Play(1, state);

    public void StartAnim_Layer2(string state) => Play(2, state);

    public void OnAnimationEventPlaySe(int cue) => SoundUtility.PlayMenuSE(cue);

    private void Play(int layer, string state)
    {
        if (state.Length == 0 || GetComponent<Animator>() is not { } animator)
            return;
        animator.Play(state, layer);
        animator.Advance(0);
    }
}

/// <summary>Tells who waits that a motion has ended; the motion calls it.</summary>
public sealed class AfterEffectAnimationListener : Component
{
    public const string OnAnimationEndFunctionName = "OnAnimationEnd";
    public EventList OnAnimationEndEvent { get; } = new();

    public void OnAnimationEnd() => OnAnimationEndEvent.Invoke();
}

/// <summary>Enlarges a motion made for the reference size on screens that are taller.</summary>
public sealed class AfterEffectRescaler : Component
{
    protected override void OnFirstFrame()
    {
        if (GameObject.GetComponentInParent<Canvas>(includeInactive: true) is not { } canvas)
            return;
        Vector2 reference = canvas.ReferenceSize,
            screen = App.Current.Window.Size;
        float scale = Math.Max(screen.Y / screen.X / (reference.Y / reference.X), 1);
        Transform.LocalScale = new Vector3(scale, scale, 1);
    }
}

/// <summary>When its state of the animator beside it is left, the last pose of that state is applied first.</summary>
public sealed class StateExitForceEnd : Component
{
    [SceneData]
    private string m_state = "";

    [SceneData]
    private int m_layer;
    private bool m_was_inside;

    protected override void OnLateUpdate()
    {
        if (GetComponent<Animator>() is not { } animator)
            return;
        AnimatorStateInfo now = animator.GetState(m_layer);
        bool is_inside = now.IsName(m_state);
        if (m_was_inside && !is_inside)
        {
            animator.Play(m_state, m_layer, 1);
            animator.Advance(0);
            animator.Play(now.FullPathHash, m_layer);
            animator.Advance(0);
        }
        m_was_inside = is_inside;
    }
}
