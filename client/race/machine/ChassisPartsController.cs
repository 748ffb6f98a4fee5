/*
 * Switches the pieces that belong to a chassis itself, such as bumpers, shafts, body catch,
 * battery and built-in nose and tail, and plays its power switch animation. OnCreated brings them
 * to a bare state through AllReset, and callers then turn on what the fitted parts call for.
 * Bumpers are instantiated and destroyed on demand, the battery arrives through an asynchronous
 * request, and the other pieces are nodes set active or inactive. On a CHASSIS_T13 the calls for
 * shafts and body catch also reach separate nose and tail units where these are fitted.
 */
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>The chassis's own pieces: what shows depends on the parts around it. Also its power switch.</summary>
public sealed class ChassisPartsController : Component, IAttachRequestable
{
    private const string ANIM_STATE_SWITCH = "switch";

    [SceneData]
    private GameObject m_side_bumper_reference = null!;

    [SceneData]
    private GameObject m_rear_bumper_reference = null!;

    [SceneData]
    private ChassisType m_chassis_type;

    [SceneData]
    private bool m_allow_singlepoint_plate = true;
    private GameObject? m_side_bumper,
        m_rear_bumper,
        m_battery;
    /// <summary>
    /// Holds the battery load in progress; MachineBuilder polls IsFinishedAttachRequest before it
    /// merges the model.
    /// </summary>
    private readonly AttachRequests m_attach_request = new();

    public ChassisType Type => m_chassis_type;
    public bool IsAllowSinglePointPlate => m_allow_singlepoint_plate;
    public bool IsFinishedAttachRequest => m_attach_request.IsFinished;

    public void AbortRequest() => m_attach_request.Abort();

    private bool IsInThreeUnits => m_chassis_type == ChassisType.CHASSIS_T13;
    /// <summary>
    /// Searched anew at each access, inactive units included, so a unit attached later is found. On
    /// other chassis types the result is null without a search.
    /// </summary>
    private ChassisNoseUnit? NoseUnit => IsInThreeUnits ? GetComponentInChildren<ChassisNoseUnit>(includeInactive: true) : null;
    private ChassisTailUnit? TailUnit => IsInThreeUnits ? GetComponentInChildren<ChassisTailUnit>(includeInactive: true) : null;

    private GameObject? Node(string name) => MachinePartsFactory.GetPartsLocator(GameObject, name);

    /// <summary>
    /// The result also goes to the battery loader, which offsets the cells by it. A chassis type
    /// not named here counts as Single.
    /// </summary>
    public MotorType GetMotorType() =>
        m_chassis_type switch
        {
            ChassisType.CHASSIS_T05 or ChassisType.CHASSIS_T08 or ChassisType.CHASSIS_T18 => MotorType.Front,
            ChassisType.CHASSIS_T13 or ChassisType.CHASSIS_T17 => MotorType.Dual,
            _ => MotorType.Single,
        };

    protected override void OnCreated()
    {
        AllReset();
        // The animator stays off until StartSwitch enables it, so the switch doesn't play by
        // itself.
        if (GetComponent<Animator>() is { } animator)
            animator.Enabled = false;
    }

    /// <summary>
    /// Hides everything but the built-in nose and tail, which stay visible until separate units
    /// take their place.
    /// </summary>
    public void AllReset()
    {
        SetVisibleBodyCatch(false);
        SetVisibleSideBumper(false);
        SetVisibleRearBumper(false);
        SetVisibleBattery(false);
        SetVisibleT13Unit(PositionId.NOSE_UNIT, is_visible: true);
        SetVisibleT13Unit(PositionId.TAIL_UNIT, is_visible: true);
        SetVisibleFrontShaft(false);
        SetVisibleRearShaft(false);
        SetVisibleDriveParts(false);
    }

    public void SetVisibleBodyCatch(bool is_visible)
    {
        // A fitted tail unit takes over the catch: its own follows the flag, while the children
        // found from the chassis go inactive for either value.
        ChassisTailUnit? tail = TailUnit;
        tail?.SetVisibleBodyCatch(is_visible);
        foreach (Transform child in Node("pos_bodycatch")?.Transform.Children ?? [])
            child.GameObject.SetActive(is_visible && tail is null);
    }

    public void SetVisibleSideBumper(bool is_visible) =>
        setVisibleBumper(ref m_side_bumper, m_side_bumper_reference, PositionId.SIDE_BUMPER, is_visible);

    public void SetVisibleRearBumper(bool is_visible) =>
        setVisibleBumper(ref m_rear_bumper, m_rear_bumper_reference, PositionId.REAR_BUMPER, is_visible);

    private void setVisibleBumper(ref GameObject? bumper, GameObject? reference, int position, bool is_visible)
    {
        // Nothing is done when presence already equals the wish, for example when a bumper exists
        // and is_visible is true, or when the chassis has no template for it.
        if (bumper != null == is_visible || reference == null)
            return;
        RaceUtility.DestroyNode(bumper);
        bumper = null;
        if (!is_visible)
            return;
        // Without the locator node the bumper hangs on the chassis itself.
        Transform parent = (Node(MachinePartsFactory.GetLocatorData(position).name1) ?? GameObject).Transform;
        bumper = Instantiate(reference, parent);
        // ExcludeAttachParts looks for this component; without it other parts couldn't hide the
        // bumper.
        bumper.GetOrAddComponent<PartsExcludee>();
    }

    public void SetVisibleBattery(bool is_visible, bool is_direct = false)
    {
        // Cells on their way count as there; they are all that a chassis loads.
        if ((m_battery != null || !IsFinishedAttachRequest) == is_visible)
            return;
        if (!is_visible)
        {
            // The request is dropped first, or a load still under way could set m_battery again
            // after the cells are gone.
            AbortRequest();
            RaceUtility.DestroyNode(m_battery);
            m_battery = null;
            return;
        }
        m_attach_request.Add(MachinePartsFactory.CreatePartsOfBatteryASync(GetMotorType(), Node("pos_battery")?.Transform, handle =>
            {
                // A load may end after this component is destroyed, or yield nothing; m_battery
                // then stays as it is. The handle is removed in either case, or the request would
                // go on counting as unfinished.
                if (!IsDestroyed && handle.Result is GameObject battery && battery != null)
                    m_battery = battery;
                m_attach_request.Remove(handle);
            }));
    }

    /// <summary>Shows or hides the built-in nose or tail of a chassis in three units.</summary>
    public void SetVisibleT13Unit(int position, bool is_visible)
    {
        if (!IsInThreeUnits || position is not (PositionId.NOSE_UNIT or PositionId.TAIL_UNIT))
            return;
        // The children are switched and not the locator, which stays active as the mount for a
        // separate unit. Children that IsMeshInsert accepts keep their state.
        foreach (Transform child in Node(MachinePartsFactory.GetLocatorData(position).name1)?.Transform.Children ?? [])
            if (!BodyPartsController.IsMeshInsert(child.GameObject))
                child.GameObject.SetActive(is_visible);
    }

    public void SetVisibleFrontShaft(bool is_visible)
    {
        // With a nose unit its own shaft follows the flag and the node found from the chassis goes
        // inactive; otherwise that node follows the flag.
        ChassisNoseUnit? nose = NoseUnit;
        nose?.SetVisibleShaft(is_visible);
        Node("pos_wheel_shaft_f")?.SetActive(is_visible && nose is null);
    }

    public void SetVisibleRearShaft(bool is_visible)
    {
        ChassisTailUnit? tail = TailUnit;
        tail?.SetVisibleShaft(is_visible);
        Node("pos_wheel_shaft_r")?.SetActive(is_visible && tail is null);
    }

    public void SetVisibleDriveParts(bool is_visible) => Node("pos_motor")?.SetActive(is_visible);

    public GameObject? GetSwitchLocator() => Node("pos_power_switch");

    public GameObject? GetDrivePartsLocator() => Node("pos_motor");

    public Transform? GetFrontShaftLocator() => (NoseUnit?.GetShaftLocator() ?? Node("pos_wheel_shaft_f"))?.Transform;

    public Transform? GetRearShaftLocator() => (TailUnit?.GetShaftLocator() ?? Node("pos_wheel_shaft_r"))?.Transform;

    // The power switch

    /// <summary>Goes on from a pose at ten times the speed, as when the finger lets go.</summary>
    public void StartSwitch(float start_normalized_time)
    {
        if (GetComponent<Animator>() is not { } animator)
            return;
        animator.Enabled = true;
        animator.Speed = 10;
        OperateSwitchAnimation(start_normalized_time);
    }

    public void OperateSwitchAnimation(float normalized_time)
    {
        if (GetComponent<Animator>() is not { } animator)
            return;
        // The pose is set by normalized time, where 0.5 is halfway through the state. Advance(0)
        // then applies it at once without moving time on.
        animator.Play(ANIM_STATE_SWITCH, 0, normalized_time);
        animator.Advance(0);
    }

    public float GetSwitchAnimationTime() => GetComponent<Animator>()?.GetState().NormalizedTime ?? 0;

    // What other parts hide

    public void ExcludeAttachParts(PositionId.Enum position) => ExcludeAttachParts((int)position);

    public void ExcludeAttachParts(int position)
    {
        GameObject? bumper = position switch
        {
            PositionId.REAR_BUMPER => m_rear_bumper,
            PositionId.SIDE_BUMPER => m_side_bumper,
            _ => null,
        };
        bumper.OrNull()?.GetComponent<PartsExcludee>()?.Execute();
    }

    /// <summary>A copy of a finished machine finds its own bumpers and hides the same pieces.</summary>
    public void ApplyDataForDuplicate(ChassisPartsController source)
    {
        // The bumpers come first because ExcludeAttachParts below reads both fields. A twin is
        // matched by name under the same locator, and a field keeps its value if none is found.
        m_side_bumper = Twin(source.m_side_bumper, PositionId.SIDE_BUMPER) ?? m_side_bumper;
        m_rear_bumper = Twin(source.m_rear_bumper, PositionId.REAR_BUMPER) ?? m_rear_bumper;
        if (source.NoseUnit is not null)
            SetVisibleT13Unit(PositionId.NOSE_UNIT, is_visible: false);
        if (source.TailUnit is not null)
            SetVisibleT13Unit(PositionId.TAIL_UNIT, is_visible: false);
        foreach (PartsExcluder excluder in GetComponentsInChildren<PartsExcluder>(includeInactive: true))
            ExcludeAttachParts(excluder.TargetPosition);

        GameObject? Twin(GameObject? original, int position) =>
            original == null
                ? null
                : Node(MachinePartsFactory.GetLocatorData(position).name1)
                    ?.Transform.Children.FirstOrDefault(c => c.Name == original.Name)
                    ?.GameObject;
    }
}
