/*
 * Tells where a part hangs on a machine and starts the loading of its model. A position is looked
 * up in a fixed table with GetLocatorData, and GetPartsLocator then finds the named node below a
 * given object. The Create methods build a path in the parts bundle and pass
 * RaceAssetBundleAdapter a callback that turns the loaded template into a copy. They return a
 * handle through which the caller follows the load, or null where the ids rule out a request.
 */
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>Where each part hangs, and where its template lies.</summary>
public static class MachinePartsFactory
{
    public const int kVisPartsID = 19090000;
    /// <summary>
    /// A position key of its own in the table below, so that body rollers are looked up like the
    /// other parts.
    /// </summary>
    public const int kBodyRollerPosition = 90000;
    private const int kBatteryPartsID = 19090099;

    /// <summary>
    /// A name is searched below the object that the caller passes, so one name may serve several
    /// positions or, as with the tyres, both sides. An empty name means that object itself.
    /// </summary>
    private static readonly LocatorData[] s_locator_datas =
    [
        One(PositionId.CHASSIS, name: ""),
        One(PositionId.BODY, name: ""),
        One(PositionId.NOSE_UNIT, "pos_nose"),
        One(PositionId.TAIL_UNIT, "pos_tail"),
        One(PositionId.MOTOR, "pos_motor"),
        One(PositionId.GEAR, "pos_spur_gear"),
        Pair(PositionId.FRONT_WHEEL, "pos_wheel_fl", "pos_wheel_fr", is_mirror: true),
        Pair(PositionId.REAR_WHEEL, "pos_wheel_rl", "pos_wheel_rr", is_mirror: true),
        Pair(PositionId.FRONT_TIRE, "pos_tire", "pos_tire", is_mirror: true),
        Pair(PositionId.REAR_TIRE, "pos_tire", "pos_tire", is_mirror: true),
        One(PositionId.FRONT_PLATE, "pos_plate"),
        One(PositionId.SIDE_PLATE, "pos_plate_s"),
        One(PositionId.REAR_PLATE, "pos_plate_r"),
        Pair(PositionId.FRONT_STABILIZER, "pos_roller_fl", "pos_roller_fr"),
        Pair(PositionId.SIDE_STABILIZER, "pos_roller_sl", "pos_roller_sr"),
        Pair(PositionId.REAR_STABILIZER, "pos_roller_rl", "pos_roller_rr"),
        One(PositionId.FRONT_BRAKE, "pos_brake_f"),
        One(PositionId.REAR_BRAKE, "pos_brake_r"),
        One(PositionId.BODY_OPTION_WING, "pos_wing"),
        One(PositionId.BODY_OPTION_COWL, "pos_cowl"),
        One(PositionId.BODY_OPTION_DRIVER, "pos_driver"),
        One(PositionId.BODY_OPTION_LED, "pos_led"),
        Pair(PositionId.FRONT_ROLLER_TOP, "pos_roller_tl", "pos_roller_tr"),
        Pair(PositionId.FRONT_ROLLER_BOTTOM, "pos_roller_fl", "pos_roller_fr"),
        Pair(PositionId.SIDE_ROLLER_TOP, "pos_roller_tl", "pos_roller_tr"),
        Pair(PositionId.SIDE_ROLLER_BOTTOM, "pos_roller_sl", "pos_roller_sr"),
        Pair(PositionId.REAR_ROLLER_TOP, "pos_roller_tl", "pos_roller_tr"),
        Pair(PositionId.REAR_ROLLER_MIDDLE, "pos_roller_rl", "pos_roller_rr"),
        Pair(PositionId.REAR_ROLLER_BOTTOM, "pos_roller_ul", "pos_roller_ur"),
        Pair(PositionId.HIGHMOUNT_ROLLER, "pos_roller_hl", "pos_roller_hr"),
        Pair(PositionId.FRONT_MASSDAMPER, "pos_massdamper_fl", "pos_massdamper_fr"),
        Pair(PositionId.SIDE_MASSDAMPER, "pos_massdamper_sl", "pos_massdamper_sr"),
        Pair(PositionId.REAR_MASSDAMPER, "pos_massdamper_rl", "pos_massdamper_rr"),
        One(PositionId.EXTRA_PARTS, name: ""),
        One(PositionId.SIDE_BUMPER, "pos_plate_s"),
        One(PositionId.REAR_BUMPER, "pos_rearbumper"),
        Pair(PositionId.HIGHMOUNT_PLATE, "pos_roller_hl", "pos_roller_hr"),
        One(PositionId.LIGHTENING_1, "pos_lightening_1"),
        One(PositionId.LIGHTENING_2, "pos_lightening_2"),
        One(PositionId.LIGHTENING_3, "pos_lightening_3"),
        One(PositionId.LIGHTENING_4, "pos_lightening_4"),
        Pair(kBodyRollerPosition, "pos_bodyroller_l", "pos_bodyroller_r"),
    ];

    /// <summary>
    /// A part without a twin: name2 stays empty and isPair is false.
    /// </summary>
    private static LocatorData One(int id, string name) => new(id, name, name2: "", isPair: false, isMirror: false);

    /// <summary>
    /// The left node comes first, as name1. Wheels and tyres are the pairs marked as mirrored.
    /// </summary>
    private static LocatorData Pair(int id, string left, string right, bool is_mirror = false) =>
        new(id, left, right, isPair: true, is_mirror);

    public static LocatorData GetLocatorData(int position_id)
    {
        // The first row with the id wins, so ids must stay unique in the table.
        foreach (LocatorData data in s_locator_datas)
            if (data.id == position_id)
                return data;
        // An unknown position gives an empty name, which GetPartsLocator resolves to the target
        // itself and not to null.
        return One(position_id, name: "");
    }

    public static LocatorData GetLocatorData(PositionId.Enum position_id) => GetLocatorData((int)position_id);

    /// <summary>The node itself for an empty name.</summary>
    public static GameObject? GetPartsLocator(GameObject? target, string locator_name) =>
        target == null ? null
        : locator_name.Length == 0 ? target
        : target.FindFirstChild(locator_name);

    /// <summary>A copy of a part's model. None for an id below 0, or when nothing can be loaded.</summary>
    public static IHandle? CreatePartsASync(int parts_id, Action<IHandle>? on_finished = null, bool is_direct = false) =>
        parts_id < 0
            ? null
            : RaceAssetBundleAdapter.RequestLoad(
                ResourceUtility.PartsBundleName,
                RaceAssetBundleAdapter.PathOf(parts_id),
                template =>
                {
                    GameObject? made = template == null ? null : EngineObject.Instantiate(template);
                    // The model doesn't know which part it was loaded for, so a body is told its
                    // id before the caller gets it.
                    if (made?.GetComponent<BodyPartsController>() is { } body)
                        body.BodyItemID = parts_id;
                    return made;
                },
                on_finished,
                is_direct
            );

    /// <summary>Has the models of all parts loaded side by side.</summary>
    public static void Prefetch(IEnumerable<int> parts_ids)
    {
        // Negative ids stand for no part and are dropped, as in CreatePartsASync; an id used twice
        // is fetched once.
        foreach (int id in parts_ids.Where(static id => id >= 0).Distinct())
            RaceAssetBundleAdapter.Prefetch(ResourceUtility.PartsBundleName, RaceAssetBundleAdapter.PathOf(id));
    }

    /// <summary>The mesh that closes one cut panel of a body.</summary>
    public static IHandle? CreatePartsOfMeshASync(
        int body_parts_id,
        byte base_mesh_id,
        byte target_index,
        Action<IHandle>? on_finished = null,
        bool is_direct = false
    )
    {
        // A negative body id or a panel index outside the range 0 to LighteningTargetCount - 1
        // gives null, and on_finished is not called.
        if (body_parts_id < 0 || target_index >= BodyPartsController.LighteningTargetCount)
            return null;
        RaceUtility.DecomposeID(body_parts_id, out _, out int type, out int model, out _);
        // File names count panels from 1 while target_index starts at 0: type 3, model 12, base
        // mesh 1 and index 0 give 03/012/Meshes/01_1 plus the ending.
        string path = $"{type:D2}/{model:D3}/Meshes/{base_mesh_id:D2}_{target_index + 1}{RaceAssetBundleAdapter.TemplateEnding}";
        return RaceAssetBundleAdapter.RequestLoad(ResourceUtility.PartsBundleName, path, on_load_finally: null, on_finished, is_direct);
    }

    /// <summary>
    /// Loads the one battery model that all chassis share; motor_type decides just its offset. With
    /// a null parent_locator the copy is made without a parent.
    /// </summary>
    public static IHandle? CreatePartsOfBatteryASync(
        MotorType motor_type,
        Transform? parent_locator,
        Action<IHandle>? on_finished = null,
        bool is_direct = false
    ) =>
        RaceAssetBundleAdapter.RequestLoad(
            ResourceUtility.PartsBundleName,
            RaceAssetBundleAdapter.PathOf(kBatteryPartsID),
            template =>
            {
                // The chassis may be gone by the time the load ends. The result is then null, as
                // it is for a template without BatteryParts, and ChassisPartsController takes over
                // no battery.
                if (
                    template == null
                    || template.GetComponent<BatteryParts>() is null
                    || parent_locator != null && parent_locator.IsDestroyed
                )
                    return null;
                GameObject made = EngineObject.Instantiate(template, parent_locator);
                // The offset is applied to the copy and not to the template, which other chassis
                // with another motor layout use as well.
                made.GetComponent<BatteryParts>()!.ApplyOffset(motor_type);
                return made;
            },
            on_finished,
            is_direct
        );
}
