/*
 * Plays "invoke" when a machine touches one of the colliders below, and fades back to "idle" when
 * the animation has ended and nobody is in contact. OnFirstFrame gives the colliders Notificators,
 * which report to onEnterLeaveCollider; this keeps m_enter_count and starts the animation together
 * with watchInvokeAnimEnd. While m_watch_routine is set a run is under way, and further entries
 * only raise the count.
 */
using System.Collections;

namespace Tavrin.Client.Race;

/// <summary>A part that moves when a machine touches it, and comes to rest when the last one has left.</summary>
public sealed class SectionGimmick_MachineCollideAnim : SectionGimmick
{
    /// <summary>Sits on each collider and passes its contacts on.</summary>
    public sealed class Notificator : SectionGimmick
    {
        public override bool IsGroupable => false;

        public void SetupEnterLeaveColliderForParent(Action<MachineObject, bool>? callback) => setupEnterLeaveCollider(callback);

        protected override void onEnableGimmick() { }

        protected override void onDisableGimmick() { }
    }

    private static readonly int kAnimState_Idle = Animator.Hash("idle"),
        kAnimState_Invoke = Animator.Hash("invoke");
    private const float kFadeTime = 0.1f;

    [SceneData]
    private float m_fade_time = kFadeTime;
    private Animator? m_animator;
    private Routine? m_watch_routine;
    private int m_enter_count;

    public override bool IsGroupable => false;

    protected override void OnCreated() => m_animator = GetComponent<Animator>();

    protected override void OnFirstFrame()
    {
        // A Notificator that is already there is reused, so colliders on the same object share one
        // instead of reporting a contact twice.
        foreach (Collider collider in GetComponentsInChildren<Collider>())
            (collider.GetComponent<Notificator>() ?? collider.AddComponent<Notificator>()).SetupEnterLeaveColliderForParent(
                onEnterLeaveCollider
            );
    }

    private void onEnterLeaveCollider(MachineObject machine, bool is_entered)
    {
        // Who came before the count began anew may leave after it.
        m_enter_count = Math.Max(0, m_enter_count + (is_entered ? 1 : -1));
        if (is_entered)
            chekPlayInvoke();
    }

    private void chekPlayInvoke()
    {
        if (!m_animator.IsAlive() || m_watch_routine is not null || m_animator.GetState().NameHash != kAnimState_Idle)
            return;
        m_animator.Play(kAnimState_Invoke, 0);
        m_watch_routine = StartRoutine(watchInvokeAnimEnd());
    }

    private IEnumerator watchInvokeAnimEnd()
    {
        // Yields before the first check, so the animator has a frame to take up the state just
        // played. If the animation ends with one machine still in contact, the loop goes on until
        // it leaves.
        do yield return null;
        while (m_enter_count > 0 || !m_animator.IsEnd());
        m_enter_count = 0;
        m_watch_routine = null;
        m_animator.OrNull()?.CrossFade("idle", m_fade_time, 0);
    }

    protected override void onEnableGimmick() => (IsEnabled, m_enter_count) = (true, 0);

    protected override void onDisableGimmick()
    {
        if (!m_animator.IsAlive())
            return;
        m_animator.Play(kAnimState_Idle, 0, 1);
        StopRoutine(m_watch_routine);
        // Without this, chekPlayInvoke would take the stopped routine for a running one and ignore
        // later touches.
        m_watch_routine = null;
        m_enter_count = 0;
        IsEnabled = false;
    }
}
