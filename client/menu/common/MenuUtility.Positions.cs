/*
 * Translates between three numberings of a machine's places: position ids, category indexes that
 * group the ids of one kind, and tune-up indexes that name single places. Two static tables hold
 * the mapping, and each enum's values are the row numbers of its table. Searching for an id gives
 * -1 when nothing fits; going back from an index gives 0. Item ids are first turned into a
 * position id and then into a category, with rear wheels, tyres and brakes folded into the front
 * ones so that kinds can be compared.
 */
namespace Tavrin.Client.Menu;

// Machine positions as menus group them: one category a kind of part, one index a place of the tune-up screen.
public static partial class MenuUtility
{
    public const int CustomizeSlotMax = 7,
        AccessoryMax = 4;

    /// <summary>
    /// The order is the row order of PositionCategoryToPositionId, so a new kind needs its value
    /// and its row at the same place: Weight is 20, and row 20 holds 100 and 101. Num stays behind
    /// the last kind and equals the 32 rows.
    /// </summary>
    public enum PositionCategoryIndex
    {
        Body,
        BodyOptionWing,
        BodyOptionCowl,
        BodyOptionIntake,
        Chassis,
        ChassisN,
        ChassisT,
        Motor,
        Gear,
        WheelF,
        TireF,
        WheelR,
        TireR,
        Roller,
        Stabilizer,
        PlateF,
        PlateS,
        PlateR,
        BrakeF,
        BrakeR,
        Weight,
        Accessory,
        Driver,
        Led,
        Extra,
        VisualBody,
        VisualChassis,
        VisualBodyWing,
        VisualBodyCowl,
        VisualBodyDriver,
        VisualBodyLed,
        MassDamper,
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// These values index TuneupPositionIndexToPositionId and don't follow the ids: RollerST is 13
    /// and stands for 152, while 151 comes only at 20, as RollerFB.
    /// </summary>
    public enum TuneUpPositionIndex
    {
        Body,
        BodyOption,
        ChassisC,
        Gear,
        Motor,
        WheelF,
        WheelR,
        TireF,
        TireR,
        PlateF,
        PlateS,
        PlateR,
        RollerFT,
        RollerST,
        RollerRT,
        StabilizerF,
        StabilizerS,
        StabilizerR,
        WeightF,
        WeightR,
        RollerFB,
        RollerSB,
        RollerRM,
        RollerRB,
        RollerHM,
        Accessory1,
        Accessory2,
        Accessory3,
        Accessory4,
        Accessory5,
        Extra,
        BrakeF,
        BrakeR,
        ChassisN,
        ChassisT,
        MassDamperF,
        MassDamperS,
        MassDamperR,
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// The first id of a row stands for the whole kind when a category is turned back into a
    /// position, so the order inside a row matters: Roller gives 150.
    /// </summary>
    public static readonly int[][] PositionCategoryToPositionId =
    [
        [2],
        [30],
        [31],
        [34],
        [1],
        [4],
        [5],
        [3],
        [10],
        [20],
        [22],
        [21],
        [23],
        [150, 151, 152, 153, 154, 155, 156, 157],
        [120, 121, 122],
        [50],
        [51],
        [52],
        [110],
        [111],
        [100, 101],
        [200, 201, 202, 203, 204, 205, 206, 207],
        [32],
        [33],
        [191],
        [1010],
        [1011],
        [1012],
        [1013],
        [1014],
        [1015],
        [170, 171, 172],
    ];

    /// <summary>
    /// Ids 31 to 33, 205 to 207 and 1010 to 1015 are in the category table only, so they have a
    /// kind but no tune-up index.
    /// </summary>
    public static readonly int[] TuneupPositionIndexToPositionId =
    [
        2,
        30,
        1,
        10,
        3,
        20,
        21,
        22,
        23,
        50,
        51,
        52,
        150,
        152,
        154,
        120,
        121,
        122,
        100,
        101,
        151,
        153,
        155,
        156,
        157,
        200,
        201,
        202,
        203,
        204,
        191,
        110,
        111,
        4,
        5,
        170,
        171,
        172,
    ];

    /// <summary>
    /// An id in no row gives -1, which equals Invalid. The first hit wins, so an id should stand in
    /// one row only.
    /// </summary>
    public static int ConvertPostionIdToPositionCategoryIndex(int position_id) =>
        Array.FindIndex(PositionCategoryToPositionId, positions => positions.Contains(position_id));

    /// <summary>
    /// The cast to uint makes -1 a huge number, so one comparison turns away both ends. Going there
    /// and back loses detail: 101 gives Weight, and Weight gives 100.
    /// </summary>
    public static int ConvertPositionCategoryIndexToPostionId(int category_index) =>
        (uint)category_index < PositionCategoryToPositionId.Length ? PositionCategoryToPositionId[category_index][0] : 0;

    public static int PositionCategoryOf(int item_id) => PositionCategoryAt(ConvertPartsIDtoPositionID(item_id));

    /// <summary>The kind of part that a place takes.</summary>
    public static int PositionCategoryAt(int position_id) =>
        ConvertPositionCategoryIndexRearToFront(ConvertPostionIdToPositionCategoryIndex(position_id));

    /// <summary>Some kinds of parts, such as weights, have a place on the machine, and none of them was made so far.</summary>
    public static bool HasPartsFor(int position_id) =>
        MasterDataHolder.ItemPartsParam?.Rows.Any(row => PositionCategoryOf(row.itemId) == PositionCategoryAt(position_id)) != false;

    /// <summary>Wheels, tyres and brakes are the same parts at both ends.</summary>
    public static int ConvertPositionCategoryIndexRearToFront(int category_index) =>
        (PositionCategoryIndex)category_index switch
        {
            PositionCategoryIndex.WheelR => (int)PositionCategoryIndex.WheelF,
            PositionCategoryIndex.TireR => (int)PositionCategoryIndex.TireF,
            PositionCategoryIndex.BrakeR => (int)PositionCategoryIndex.BrakeF,
            _ => category_index,
        };

    /// <summary>
    /// 0 means no such place here, whereas the search in the other direction answers -1; a caller
    /// must test for the right one.
    /// </summary>
    public static int ConvertTuneUpPositionIndexToPostionId(int index) =>
        (uint)index < TuneupPositionIndexToPositionId.Length ? TuneupPositionIndexToPositionId[index] : 0;

    /// <summary>Wing and intake share a place.</summary>
    public static int ConvertPostionIdToTuneUpPositionIndex(int position_id) =>
        position_id == 34 ? (int)TuneUpPositionIndex.BodyOption : Array.IndexOf(TuneupPositionIndexToPositionId, position_id);

    public static string GetPositionCategoryName(PositionCategoryIndex category_index, bool flag_short)
    {
        int position = ConvertPositionCategoryIndexToPostionId((int)category_index);
        // 0 comes back for Invalid, Num and other values outside the table, and no text is looked
        // up for them.
        if (position == 0)
            return "";
        // Some kinds borrow another's text: 21 uses that of 20 and 23 that of 22, while 1012 to
        // 1015 become 30 to 33, as 1012 - 982 is 30. Rear brakes, 111, keep their own.
        int named = position switch
        {
            21 => 20,
            23 => 22,
            >= 1012 and <= 1015 => position - 982,
            _ => position,
        };
        return TextTable.GetText($"TEXT_ID_POSITION_{(flag_short ? "SHORT_" : "")}{named}");
    }
}
