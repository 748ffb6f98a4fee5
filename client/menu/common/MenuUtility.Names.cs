/*
 * Finds display names for items, subcategories and position categories. Each method turns a number
 * into a text id and asks TextTable for the text; positions go through a table that is indexed by
 * the enum.
 */
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

public static partial class MenuUtility
{
    public enum ItemIconType { Rarity, Name, Count, Text, Diameter, CustomizeLevel, StylePoint, Num, Invalid = -1 }

    /// <summary>
    /// The order is tied to s_name_positions: a member added here needs its entry at the same place
    /// there, before Num.
    /// </summary>
    public enum PositionCategoryIndex
    {
        Body, BodyOptionWing, BodyOptionCowl, BodyOptionIntake, Chassis, ChassisN, ChassisT, Motor, Gear, WheelF, TireF, WheelR, TireR, Roller, Stabilizer,
        PlateF, PlateS, PlateR, BrakeF, BrakeR, Weight, Accessory, Driver, Led, Extra, VisualBody, VisualChassis, VisualBodyWing, VisualBodyCowl, VisualBodyDriver, VisualBodyLed,
        Num, Invalid = -1,
    }

    // The first position of each category; rear wheels and tyres and the outer body's options have the names of the plain ones.
    private static readonly int[] s_name_positions = [2, 30, 31, 34, 1, 4, 5, 3, 10, 20, 22, 20, 22, 150, 120, 50, 51, 52, 110, 111, 100, 200, 32, 33, 191, 1010, 1011, 30, 31, 32, 33];

    /// <summary>
    /// Null when the table isn't there or has no such item, so callers supply their own fallback.
    /// </summary>
    public static string? GetItemName(int item_id) => MasterDataHolder.Item?.GetItemData(item_id) is { } row ? TextTable.GetText(row.name) : null;

    public static string GetSubCategoryName(int sub_category, bool flag_short) =>
        sub_category < 1 ? "" : TextTable.GetText($"TEXT_ID_SUB_CATEGORY_{(flag_short ? "SHORT_" : "")}{sub_category}");

    /// <summary>
    /// Invalid becomes huge through the cast and Num lies just past the table, so both give an
    /// empty text. WheelR reads 20 and thus has the name of WheelF.
    /// </summary>
    public static string GetPositionCategoryName(PositionCategoryIndex index, bool flag_short) =>
        (uint)index >= s_name_positions.Length ? "" : TextTable.GetText($"TEXT_ID_POSITION_{(flag_short ? "SHORT_" : "")}{s_name_positions[(int)index]}");

    /// <summary>
    /// True for 820 to 838 and for 807 alone, as "and" binds more tightly than "or".
    /// </summary>
    public static bool CheckItemAwakeningSoul(int sub_category) => sub_category is >= 820 and <= 838 or 807;

    /// <summary>What a course section is good for; empty when there is nothing to say.</summary>
    public static string GetTextSectionAdvice(int base_item_id)
    {
        if (MasterDataHolder.MasterDataRaceCourseParam?.GetData(base_item_id) is not { } row) return "";
        string id = "TEXT_ID_SECTION_ADVICE_" + row.name.ToUpperInvariant(), text = TextTable.GetText(id);
        return text == id ? "" : text;
    }

    public static void ShowSectionAdvice(int base_item_id) => InstantiateMessageBoxOk(GetTextSectionAdvice(base_item_id));
}
