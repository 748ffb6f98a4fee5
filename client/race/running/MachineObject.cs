/*
 * Takes a built machine through a race, from measuring it to the grid, the run and the stop.
 * Initialize must come first, because box size, probes and offsets all rest on the MachineBounds
 * it measures. Ready puts the machine back into a resting state, StartRacing turns on normal
 * physics and the updates, and Stop ends both movement and effects. While enabled, OnUpdate hands
 * the latest contact results to the sound, roller and mass damper controllers. Controllers that
 * were not set up stay null and are skipped.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// A built machine. In a race it is the body that a lane's playback moves: it feels the ground and the walls, tumbles after a crash,
/// and passes power and effects on to its parts. Parts that a machine lacks are passed over.
/// </summary>
public sealed partial class MachineObject : Component
{
    /// <summary>
    /// Metres added below and above the box. The ground probe reaches this much further too, and
    /// twice this depth is tolerated before the machine is pushed up.
    /// </summary>
    private const float UNDER_BOUND_EXTRA = 0.01f;

    private Rigidbody? m_rigid_body;
    private MachineSEController? m_se_controller;
    private WheelAnimController? m_wheel_anim_controller;
    private RollerAnimController? m_roller_anim_controller;
    private MassDamperController? m_massdamper_controller;
    private LaserEffectController? m_laser_effect_controller;
    private TornadoController? m_tornado_controller;
    private BoxCollider? m_collider;
    private bool m_is_start_lane;

    public bool IsPowerOn { get; private set; }

    /// <summary>Its lane has come to its goal.</summary>
    public bool IsGoalRace { get; set; }

    /// <summary>The model's box; its centre as seen from the model.</summary>
    public Bounds MachineBounds { get; set; }

    /// <summary>Still on the start slope.</summary>
    public bool IsStartLane
    {
        get => m_is_start_lane;
        set
        {
            m_is_start_lane = value;
            // The sound controller hears of the flag only when it is assigned, so SetSESettings
            // belongs before that.
            if (m_se_controller is not null)
                m_se_controller.m_is_suppression_for_start = value;
        }
    }

    /// <summary>Measures the assembled model and makes ready what the race needs.</summary>
    public void Initialize()
    {
        // The first active child with a renderer is taken as the model; if there is none, this
        // object itself is measured.
        GameObject measured = GameObject;
        foreach (Transform child in Transform.Children)
            if (child.GameObject.ActiveInHierarchy && child.GameObject.GetComponentInChildren<Renderer>() is not null)
            {
                measured = child.GameObject;
                break;
            }
        MachineBounds = HierarchicalAABB.CalculateBoundVolume(measured, is_world: false, ExcludeHierarchicalAABB.TAG);
        m_collider = GetComponent<BoxCollider>();
        m_rigid_body = GetComponent<Rigidbody>();
        if (m_rigid_body is not null)
        {
            m_rigid_body.Mass = 0.17f;
            m_rigid_body.Friction = 0.6f;
            m_rigid_body.Bounciness = 0.25f;
        }
        if (m_collider is not null)
        {
            SetPhysicsNoPhysics();
            // Must follow SetPhysicsNoPhysics, which makes the box solid.
            m_collider.IsTrigger = true;
            // Twice the extra in height is 0.01 on each side, so the box already touches the
            // ground when the model just stands on it.
            m_collider.Size = MachineBounds.Size + new Vector3(0, 2 * UNDER_BOUND_EXTRA, 0);
            SetupProbes();
        }
        SetLEDPower(false);
        IsPowerOn = false;
        // No updates until StartRacing enables the component.
        Enabled = false;
    }

    public void SetSESettings(MachineSEController.Settings settings)
    {
        // Call it once for a machine, as each call adds another controller and another
        // SoundPlayer.
        m_se_controller = AddComponent<MachineSEController>();
        m_se_controller.Setup(settings, AddComponent<SoundPlayer>());
    }

    public void SetupAnimController()
    {
        // Without a chassis there is nothing to drive, and the animation controllers stay null.
        if (GetComponentInChildren<ChassisPartsController>(includeInactive: true) is null)
            return;
        m_wheel_anim_controller = GameObject.GetOrAddComponent<WheelAnimController>();
        m_roller_anim_controller = GameObject.GetOrAddComponent<RollerAnimController>();
        if (GetComponentsInChildren<MassDamperParts>(includeInactive: true) is { Length: > 0 } dampers)
            m_massdamper_controller = new MassDamperController(dampers);
    }

    /// <summary>On the grid: still, whole, and waiting for power.</summary>
    public void Ready(bool with_offset)
    {
        if (with_offset)
            SetOffset(Vector3.Zero, is_content_of_machine_offset: false);
        Enabled = false;
        SetPhysicsNoPhysics();
        IsStartLane = false;
        IsGoalRace = false;
        ResetCollideData();
        GameObject.SetActive(true);
        // Stop puts the body to sleep; this wakes it for the next run.
        m_rigid_body?.WakeUp();
        // Searched for until found and then kept, inactive children included.
        m_laser_effect_controller ??= GetComponentInChildren<LaserEffectController>(includeInactive: true);
        m_tornado_controller ??= GetComponentInChildren<TornadoController>(includeInactive: true);
        m_laser_effect_controller?.Stop();
        m_tornado_controller?.Standby();
    }

    /// <summary>Puts the model's underside at a height over this node, or keeps the offset as it is given.</summary>
    public void SetOffset(Vector3 offset, bool is_content_of_machine_offset)
    {
        // Lifts the model by its lowest point: with Min.Y at -0.02 and an offset of 0 the children
        // go to 0.02, and the underside lies level with this node.
        if (!is_content_of_machine_offset)
            offset.Y -= MachineBounds.Min.Y;
        foreach (Transform child in Transform.Children)
            child.LocalPosition = offset;
        if (m_collider is null)
            return;
        // The children took the given offset unchanged, but the box still gets the lift, so in
        // both cases its centre includes -Min.Y.
        if (is_content_of_machine_offset)
            offset.Y -= MachineBounds.Min.Y;
        m_collider.Center = MachineBounds.Center + offset;
    }

    // Power and effects

    public void PowerOn()
    {
        m_se_controller?.playStartSe();
        PowerOnForEffect();
        m_massdamper_controller?.On();
        IsPowerOn = true;
    }

    /// <summary>Wheels and lights only.</summary>
    public void PowerOnForEffect()
    {
        m_wheel_anim_controller?.On();
        SetLEDPower(true);
    }

    /// <summary>
    /// Ends power and effects but leaves physics and contacts alone, so the machine can roll on.
    /// </summary>
    public void PowerOff()
    {
        m_massdamper_controller?.Stop();
        m_wheel_anim_controller?.Off();
        m_se_controller?.stopAllSe();
        m_laser_effect_controller?.Stop();
        SetLEDPower(false);
        IsPowerOn = false;
    }

    /// <summary>
    /// Unlike PowerOff this also holds the body still and forgets the contacts; the lights stay as
    /// they are.
    /// </summary>
    public void Stop()
    {
        m_massdamper_controller?.Stop();
        m_wheel_anim_controller?.Stop();
        m_roller_anim_controller?.Stop();
        m_se_controller?.stopAllSe();
        m_laser_effect_controller?.Stop();
        m_rigid_body?.Sleep();
        SetPhysicsNoPhysics();
        ResetCollideData();
        m_manage_collide_list.Clear();
        IsPowerOn = false;
    }

    public void StartRacing()
    {
        // The laser starts before the box turns into a trigger and the component is enabled, from
        // which point contacts are probed.
        m_laser_effect_controller?.Play();
        SetPhysicsNormalMode();
        Enabled = true;
    }

    public void RestartEffect() => m_laser_effect_controller?.Restart();

    public void NotifyCourseOut() => m_laser_effect_controller?.StopForCourseOut();

    public void NotifyAwakening(float life_time, bool is_laser, List<int> positions)
    {
        if (is_laser)
            m_laser_effect_controller?.InvokeAwakeningEffect(life_time, positions);
    }

    /// <summary>
    /// Looked up at each use, inactive children included, so an exchanged light part is picked up
    /// without further notice.
    /// </summary>
    private LEDComponent? Lights => GetComponentInChildren<LEDComponent>(includeInactive: true);

    private void SetLEDPower(bool on)
    {
        if (Lights is { } lights)
            lights.Enabled = on;
    }

    protected override void OnUpdate()
    {
        m_se_controller?.UpdateParameter(IsGrounding(), IsFenceCollision(), m_tornado_controller is { IsActivate: true });
        m_roller_anim_controller?.UpdateStatus(IsLeftFenceCollision(), IsRightFenceCollision());
        m_massdamper_controller?.Update(IsGrounding(), m_rigid_body?.Velocity.Y ?? 0);
    }

    /// <summary>
    /// Otherwise colliders entered before would still be counted by HasCollideData.
    /// </summary>
    protected override void OnDisabled() => m_manage_collide_list.Clear();
}
