/*
 * Switches the machine between its ways of being moved by setting the body's flags, the box and
 * the part colliders together. SetPhysicsMode only chooses the method; the rest of the class also
 * calls these methods directly. Each mode sets all flags of body and box anew, so none depends on
 * the one before. Whether the box is a trigger matters beyond physics: the contact probing runs
 * only while it is. OrganizeMachineCollider decides beforehand whether part colliders will be
 * there for a course-out.
 */
namespace Tavrin.Client.Race;

/// <summary>How physics treats the machine.</summary>
public sealed partial class MachineObject
{
    public enum PhysicsMode : byte
    {
        NO_PHYSICS,
        NORMAL_RACE,
        COURSE_OUT,
        LAP_BEHIND,
    }

    public void SetPhysicsMode(PhysicsMode mode)
    {
        switch (mode)
        {
            case PhysicsMode.NO_PHYSICS:
                SetPhysicsNoPhysics();
                break;
            case PhysicsMode.NORMAL_RACE:
                SetPhysicsNormalMode();
                break;
            case PhysicsMode.COURSE_OUT:
                SetPhysicsCourseOutMode();
                break;
            case PhysicsMode.LAP_BEHIND:
                SetPhysicsLapBehind();
                break;
        }
    }

    public void SetPhysicsNoPhysics()
    {
        // Kinematic, so neither velocity nor gravity moves the body. The box is solid here, and
        // code that wants a trigger must set it afterwards, as Initialize does.
        SetBody(is_kinematic: true, has_gravity: false, is_rotation_frozen: false);
        SetBox(is_trigger: false, enabled: true);
        GetComponent<MachineColliderForCourseOut>()?.Disable();
        Lights?.ChangeOcclusionType(LEDComponent.OcclusionType.InRace);
    }

    /// <summary>Moved by its velocity alone; the box only feels.</summary>
    public void SetPhysicsNormalMode()
    {
        SetBody(is_kinematic: false, has_gravity: false, is_rotation_frozen: false);
        SetBox(is_trigger: true, enabled: true);
        GetComponent<MachineColliderForCourseOut>()?.Disable();
        Lights?.ChangeOcclusionType(LEDComponent.OcclusionType.InRace);
    }

    /// <summary>Falls and tumbles on the shape of its parts.</summary>
    public void SetPhysicsCourseOutMode()
    {
        SetBody(is_kinematic: false, has_gravity: true, is_rotation_frozen: false);
        MachineColliderForCourseOut? parts = GetComponent<MachineColliderForCourseOut>();
        // The box and the part colliders take turns: the box goes off if there are usable parts,
        // and otherwise stays on as the solid shape, so that the machine does not fall through the
        // ground.
        SetBox(is_trigger: false, enabled: parts is not { IsValid: true });
        parts?.Enable();
        m_se_controller?.RaiseEvent(MachineSEController.EventType.COURSE_OUT);
        Lights?.ChangeOcclusionType(LEDComponent.OcclusionType.Normal);
    }

    /// <summary>Sinks down upright.</summary>
    public void SetPhysicsLapBehind()
    {
        SetBody(is_kinematic: false, has_gravity: true, is_rotation_frozen: true);
        m_rigid_body?.Sleep();
        m_rigid_body?.WakeUp();
        SetBox(is_trigger: false, enabled: false);
        SetBox(is_trigger: false, enabled: true);
        GetComponent<MachineColliderForCourseOut>()?.Disable();
    }

    /// <summary>
    /// Neither box nor parts collide and gravity is off, so only the velocity carries the machine.
    /// PhysicsMode has no value for this, so it has to be called directly.
    /// </summary>
    public void SetPhysicsShortcutRunnningMode()
    {
        SetBody(is_kinematic: false, has_gravity: false, is_rotation_frozen: false);
        SetBox(is_trigger: false, enabled: false);
        GetComponent<MachineColliderForCourseOut>()?.Disable();
        Lights?.ChangeOcclusionType(LEDComponent.OcclusionType.InRace);
    }

    private void SetBody(bool is_kinematic, bool has_gravity, bool is_rotation_frozen)
    {
        // A machine without a body is passed over, so the modes can also be set on one that is
        // only shown.
        if (m_rigid_body is null)
            return;
        m_rigid_body.IsKinematic = is_kinematic;
        m_rigid_body.UsesGravity = has_gravity;
        m_rigid_body.IsRotationFrozen = is_rotation_frozen;
    }

    private void SetBox(bool is_trigger, bool enabled)
    {
        if (m_collider is null)
            return;
        m_collider.IsTrigger = is_trigger;
        m_collider.Enabled = enabled;
    }

    /// <summary>Before the race: only a machine that will leave the course gets colliders for its parts.</summary>
    public void OrganizeMachineCollider(bool is_required)
    {
        if (GetComponent<MachineColliderForCourseOut>() is not { } parts)
            return;
        if (!is_required)
        {
            // Without this component a later course-out falls back to the solid box.
            Destroy(parts);
            return;
        }
        if (!parts.IsValid)
            return;
        // Emptied first, so that preparing the same machine twice does not list the battery's
        // collider twice.
        parts.ClearAppendCollider();
        parts.PreSetupCollider();
        // A machine without BatteryParts yields null here, which AppendCollider ignores.
        parts.AppendCollider(GetComponentInChildren<BatteryParts>(includeInactive: true)?.AppendBoxColliderForOcclude());
    }
}
