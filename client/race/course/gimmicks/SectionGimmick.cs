/*
 * Base of the gimmicks: it turns requests to enable or disable into hook calls, and passes machine
 * contacts to callbacks that a subclass registers. EnableGimmick and DisableGimmick only read
 * IsEnabled; the hooks have to set it, or the same request runs them again. Contacts are passed on
 * whatever IsEnabled says, with true for entering and false for leaving.
 */
namespace Tavrin.Client.Race;

/// <summary>Something on a piece of track that comes alive during a race.</summary>
public abstract class SectionGimmick : Component
{
    private Action<MachineObject, bool>? m_on_enter_leave_section,
        m_on_enter_leave_collider;

    public bool IsEnabled { get; protected set; }

    /// <summary>May stand for others of its kind on neighbouring pieces.</summary>
    public abstract bool IsGroupable { get; }

    protected abstract void onEnableGimmick();
    protected abstract void onDisableGimmick();

    public void EnableGimmick()
    {
        if (!IsEnabled)
            onEnableGimmick();
    }

    public void DisableGimmick()
    {
        if (IsEnabled)
            onDisableGimmick();
    }

    public void EnterSection(MachineObject machine) => m_on_enter_leave_section?.Invoke(machine, true);

    public void LeaveSection(MachineObject machine) => m_on_enter_leave_section?.Invoke(machine, false);

    public void EnterCollider(MachineObject machine) => m_on_enter_leave_collider?.Invoke(machine, true);

    public void LeaveCollider(MachineObject machine) => m_on_enter_leave_collider?.Invoke(machine, false);

    protected void setEnterLeaveSection(Action<MachineObject, bool>? callback) => m_on_enter_leave_section = callback;

    protected void setupEnterLeaveCollider(Action<MachineObject, bool>? callback) => m_on_enter_leave_collider = callback;

    /// <summary>
    /// Goes past the IsEnabled check, so each onDisableGimmick must cope with a gimmick that was
    /// never enabled or is already off.
    /// </summary>
    protected override void OnDestroyed() => onDisableGimmick();
}
