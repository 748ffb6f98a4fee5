/*
 * Looks up data about machine parts by item id: offsets, diameters, and which part to show in
 * place of another. A lookup fetches its table through PartsTable, cuts the model number out of
 * the id with ModelOf and passes it to the table. The table getters report through is_loaded
 * whether the table was there, which tells "not here yet" apart from "no row for this model". In
 * tutorial mode PartsTable gives null, so is_loaded stays false there however long a caller waits.
 */
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>Tables of machine parts. They come out of a bundle: until one has arrived, the answer is "not loaded" and parts stay as they
/// are.</summary>
public static partial class ResourceUtility
{
    /// <summary>The first races do without: their machines fit as they are.</summary>
    private static T? PartsTable<T>(string asset_path)
        where T : EngineObject =>
        IsTutorialMode() ? null : LoadFromBundle<T>(PartsBundleName.Replace(ReplaceKeyword, "Common"), asset_path);

    private static BodyOffsetScriptableObject? BodyOffset => PartsTable<BodyOffsetScriptableObject>(BodyOffsetScriptableObject.AssetPath);
    private static DriverOffsetScriptableObject? DriverOffset =>
        PartsTable<DriverOffsetScriptableObject>(DriverOffsetScriptableObject.AssetPath);
    private static TireDiameterAdjustScriptableObject? TireDiameter =>
        PartsTable<TireDiameterAdjustScriptableObject>(TireDiameterAdjustScriptableObject.AssetPath);
    private static VisualChassisDataScriptableObject? VisualChassisData =>
        PartsTable<VisualChassisDataScriptableObject>(VisualChassisDataScriptableObject.AssetPath);

    /// <summary>
    /// Drops the last two digits of the id and keeps the next three, so the result lies in 0 to 999
    /// for ids that are not negative: 4201203 / 100 = 42012, and 42012 % 1000 = 12.
    /// </summary>
    private static int ModelOf(int item_id) => item_id / 100 % 1000;

    /// <summary>Positions that change with the one of their parent, whatever hangs there.</summary>
    public static int[]? GetRelationPartsList(int parent_position) =>
        BuiltIn<PartsRelationList>("PartsRelationList")?.GetChildren((PositionId.Enum)parent_position);

    /// <summary>
    /// Null means that the list is missing or has no entry for this parent; an entry without
    /// children gives an empty array. The list does not come through PartsTable, so tutorial mode
    /// does not blank it.
    /// </summary>
    public static int[]? GetRelationPartsList(PositionId.Enum parent_position) => GetRelationPartsList((int)parent_position);

    public static BodyOffsetScriptableObject.BodyOffsetData? GetBodyOffsetData(int parts_id, ref bool is_loaded)
    {
        BodyOffsetScriptableObject? table = BodyOffset;
        is_loaded = table is not null;
        return table?.GetData(ModelOf(parts_id));
    }

    public static DriverOffsetScriptableObject.DriverOffsetData? GetDriverOffsetData(int parts_id, ref bool is_loaded)
    {
        DriverOffsetScriptableObject? table = DriverOffset;
        is_loaded = table is not null;
        return table?.GetData(ModelOf(parts_id));
    }

    /// <summary>
    /// Needs the kind of part as well as the model, since wheels and tyres have separate rows:
    /// 4201203 / 100000 % 100 = 42 picks the tyres, and ModelOf gives 12.
    /// </summary>
    public static TireDiameterAdjustScriptableObject.DiameterAdjustData? GetDiameterAdjustData(int parts_id, ref bool is_loaded)
    {
        TireDiameterAdjustScriptableObject? table = TireDiameter;
        is_loaded = table is not null;
        return table?.GetData(parts_id / 100_000 % 100, ModelOf(parts_id));
    }

    /// <summary>Whether the table of look-alikes is here; asking makes it load.</summary>
    public static bool IsLoadedVisualChassisData() => VisualChassisData is not null;

    /// <summary>
    /// Swaps the motor when its kind and the chassis disagree: a single motor on a dual chassis
    /// becomes the dual replacement, and a dual motor on any other chassis the single one. Without
    /// the table the id comes back unchanged.
    /// </summary>
    public static int GetReplaceMotorForChassisType(int motor_id, bool is_dual_chassis, ref bool is_loaded)
    {
        VisualChassisDataScriptableObject? table = VisualChassisData;
        is_loaded = table is not null;
        return table is not null && table.IsDualMotor(ModelOf(motor_id)) != is_dual_chassis
            ? table.GetReplaceMotorID(is_dual_chassis)
            : motor_id;
    }

    /// <summary>
    /// Keeps the plate if single-point plates are allowed or it is listed as dual-point; otherwise
    /// with_top_roller chooses between two replacements. A missing table also keeps it.
    /// </summary>
    public static int GetReplaceRearPlateForChassisType(int rear_plate_id, bool allow_singlepoint, bool with_top_roller, ref bool is_loaded)
    {
        VisualChassisDataScriptableObject? table = VisualChassisData;
        is_loaded = table is not null;
        return table is null || allow_singlepoint || table.IsDualPointPlate(ModelOf(rear_plate_id))
            ? rear_plate_id
            : table.GetReplaceRearPlateID(with_top_roller);
    }

    /// <summary>
    /// False can also mean that the table is absent, so read is_loaded before relying on it.
    /// </summary>
    public static bool IsDamperBodyAndPoleSidePlate(int body_id, int side_plate_id, ref bool is_loaded)
    {
        VisualChassisDataScriptableObject? table = VisualChassisData;
        is_loaded = table is not null;
        return table is not null && table.IsDamperBody(ModelOf(body_id)) && table.IsPoleSidePlate(ModelOf(side_plate_id));
    }
}
