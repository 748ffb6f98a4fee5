using System.Numerics;

namespace Tavrin.Client.Shell;

/// <summary>A small ring where a finger comes down, also while the cover blocks.</summary>
public sealed class TouchEffect : Component
{
    [SceneData]
    private RectTransform m_touch_particle = null!;

    [SceneData]
    private Animator m_animator = null!;

    public bool IsEnable { get; set; } = true;

    protected override void OnCreated()
    {
        GameObject.AddComponent<Roams>();
        ForceStop();
    }

    protected override void OnUpdate()
    {
        if (!IsEnable || !CommonInput.GetPushPositionIgnoreEnable(out Vector3 position))
            return;
        if (GameObject.GetComponentInParent<Canvas>() is { } canvas)
            m_touch_particle.Position = new Vector3(
                (new Vector2(position.X, position.Y) - App.Current.Window.Size / 2) / canvas.ScaleFactor,
                m_touch_particle.Position.Z
            );
        m_touch_particle.GameObject.SetActive(true);
        m_animator.Play("CM_Touch", 0);
    }

    /// <summary>A picture of the screen is taken without it, while it runs on.</summary>
    public bool IsSeen
    {
        set => m_touch_particle.GetComponent<Image>()!.Enabled = value;
    }

    public void ForceStop() => m_touch_particle.GameObject.SetActive(false);
}
