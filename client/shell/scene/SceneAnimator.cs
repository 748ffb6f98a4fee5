/*
 * Drives one animator through a scene's motions and reports each end to the scene object, which
 * waits for those notices. SetUp has to come first, as it supplies the names and the animator.
 * Open starts the WaitOpen routine, which holds the first picture and then hands over to OnUpdate;
 * OnUpdate polls HasEnded and calls EndOpen or EndClose. A missing animation or animator counts as
 * ended, so the notices still come.
 */
using System.Collections;

namespace Tavrin.Client.Shell;

/// <summary>Plays a scene's open, wait and close states and tells the scene object when they end.</summary>
public sealed class SceneAnimator : Component
{
    /// <summary>How most screens come in.</summary>
    public const string SCREEN_IN = "CM_SceneIn";

    private enum State
    {
        Init,
        Open,
        Wait,
        Close,
        Fin,
    }

    private const float DELTA_TIME_TOLERANCE_WAIT_OPEN = 0.02f;
    private const int WAIT_OPEN_TIME_OUT_FRAME = 3;

    private Animator? m_animator;
    private SceneObject m_scene_object = null!;
    private State m_state;
    private int m_played_frame;
    private Routine? m_wait_open_routine;

    public string OpenAnimationName { get; private set; } = "";
    public string WaitAnimationName { get; private set; } = "";
    public string CloseAnimationName { get; private set; } = "";

    internal void SetUp(SceneObject scene_object)
    {
        m_scene_object = scene_object;
        (OpenAnimationName, WaitAnimationName, CloseAnimationName) = scene_object.Manifest!.Animations;
        // The animator is recognized by a state it owns: the opening one, or the closing one where
        // the scene has no opening. Inactive children are searched too.
        string known = OpenAnimationName.Length > 0 ? OpenAnimationName : CloseAnimationName;
        Animator[] all = GetComponentsInChildren<Animator>(includeInactive: true);
        m_animator = Array.Find(all, a => a.Controller?.Layers.Any(layer => layer.States.Any(state => state.Name == known)) ?? false);
    }

    public void Open()
    {
        if (SceneStock.IsClosing(m_scene_object.SceneID))
            return; // it had nothing to show
        m_state = State.Init;
        if (OpenAnimationName.Length > 0)
        {
            m_wait_open_routine = CoroutineHelper.StartStaticCoroutine(WaitOpen());
            // WaitOpen clears the field when it finishes; had it finished before the start
            // returned, the assignment above would have put a finished routine back.
            if (m_wait_open_routine.IsOver)
                m_wait_open_routine = null;
            return;
        }
        EndOpen();
    }

    /// <summary>Holds the first picture until frames run at their usual pace, so that a heavy start doesn't swallow the motion, and until the
    /// scene's pictures are there, if they don't take long.</summary>
    private IEnumerator WaitOpen()
    {
        while (m_animator.IsAlive() && !m_animator.IsActiveAndEnabled)
            yield return null;
        if (m_animator.IsAlive())
        {
            m_animator.Play(OpenAnimationName, 0, StandingPicture.BeginningOf(OpenAnimationName));
            m_animator.Speed = 0;
        }
        yield return null;
        int slow_frames = 0;
        // At a target of 60 frames this is 1/60 + 0.02, about 0.037 s. Max keeps a target of zero
        // or less from spoiling the division. After three slow frames the motion starts anyway.
        float threshold = 1f / Math.Max(1, App.Current.Clock.TargetFrameRate) + DELTA_TIME_TOLERANCE_WAIT_OPEN;
        while (slow_frames < WAIT_OPEN_TIME_OUT_FRAME && App.Current.Clock.Delta > threshold)
        {
            slow_frames++;
            yield return null;
        }
        // Only a motion that starts from its very beginning waits for files; one that is taken up
        // part way goes on at once.
        if (m_animator.IsAlive() && StandingPicture.BeginningOf(OpenAnimationName) == 0)
            yield return DataAsset.Get<AssetBundleStock>().AwaitFiles();
        if (m_animator.IsAlive())
            m_animator.Speed = 1;
        m_state = State.Open;
        m_played_frame = App.Current.Clock.FrameNumber;
        m_wait_open_routine = null;
    }

    public void Close()
    {
        // The stopped routine can no longer lead to EndOpen, so the end of opening is reported
        // here. The state is still Init, so the close below skips its motion.
        if (m_wait_open_routine is { IsOver: false })
        {
            m_wait_open_routine.Stop();
            m_wait_open_routine = null;
            m_scene_object.NotifyOpenAnimationEnd();
        }
        bool is_unseen = m_state is State.Init; // what hasn't come in would be seen on its way out
        if (is_unseen || CloseAnimationName.Length == 0 || !m_animator.IsAlive() || !m_animator.IsActiveAndEnabled)
        {
            EndClose();
            return;
        }
        m_animator.Speed = 1;
        m_animator.Play(CloseAnimationName, 0);
        m_state = State.Close;
        m_played_frame = App.Current.Clock.FrameNumber;
    }

    protected override void OnUpdate()
    {
        if (m_state == State.Open && HasEnded(OpenAnimationName))
            EndOpen();
        else if (m_state == State.Close && HasEnded(CloseAnimationName))
            EndClose();
    }

    /// <summary>Also when the state was left or its node hidden: a scene that waits for it would never go.</summary>
    private bool HasEnded(string name)
    {
        if (!m_animator.IsAlive() || !m_animator.IsActiveAndEnabled)
            return true;
        AnimatorStateInfo state = m_animator.GetState(0);
        if (state.IsName(name))
            return state.NormalizedTime >= 1;
        // The animator may not report a state in the frame it was played. Played in frame 100,
        // another state's name is tolerated through 101 and means the end from 102 on.
        return App.Current.Clock.FrameNumber > m_played_frame + 1;
    }

    private void EndOpen()
    {
        m_state = State.Wait;
        m_scene_object.NotifyOpenAnimationEnd();
        if (WaitAnimationName.Length > 0 && m_animator.IsAlive())
            m_animator.Play(WaitAnimationName, 0);
    }

    private void EndClose()
    {
        m_state = State.Fin;
        m_scene_object.NotifyCloseAnimationEnd();
    }

    /// <summary>
    /// The routine was started through CoroutineHelper, not by this component, so it is stopped by
    /// hand.
    /// </summary>
    protected override void OnDestroyed() => m_wait_open_routine?.Stop();
}
