/*
 * Packs several numbers into one decimal id and takes them apart again, for items, paints and race
 * events. Each Decompose method reverses its Compose method as long as the parts stay within their
 * digits. The course piece lookups read master tables and do without them when they are missing.
 */
namespace Tavrin.Client.Race;

public static partial class RaceUtility
{
    public const int COLOR_ID_SPLIT = 1000;

    /// <summary>
    /// Category 2, type 3, model 45 and variation 6 give 20304506. Type and variation must stay
    /// below 100 and model below 1000, or they spill into the part to their left.
    /// </summary>
    public static int ComposeID(int category, int type, int model, int variation) =>
        category * 10_000_000 + type * 100_000 + model * 100 + variation;

    public static void DecomposeID(int item_id, out int category, out int type, out int model, out int variation) =>
        (category, type, model, variation) = (item_id / 10_000_000, item_id / 100_000 % 100, item_id / 100 % 1000, item_id % 100);

    /// <summary>
    /// Material 12 and colour 34 give 12034, so a colour must stay below 1000.
    /// </summary>
    public static int ComposeColorID(int material, int color) => material * COLOR_ID_SPLIT + color;

    public static void DecomposeColorID(int color_item_id, out int material, out int color) =>
        (material, color) = (color_item_id / COLOR_ID_SPLIT, color_item_id % COLOR_ID_SPLIT);

    public static int ComposeRaceEventType(short category, short event_no, short round) => category * 10_000 + event_no * 100 + round;

    public static void DecomposeRaceEventType(int event_type, out short category, out short event_no, out short round) =>
        (category, event_no, round) = ((short)(event_type / 10_000), (short)(event_type / 100 % 100), (short)(event_type % 100));

    public static bool IsFinalEventRound(short round) => round == 9;

    // Course pieces

    /// <summary>1 = the same model both ways, 2 = has a mirrored model, 3 = one way only, 0 = unknown.</summary>
    public static int GetSectionType(int section_id) => MasterDataHolder.ItemCourseParam?.GetItemCourseParam(section_id)?.sectionType ?? 0;

    /// <summary>
    /// Null when the table is missing or has no rows, but an empty array when it has rows and none
    /// is for this section.
    /// </summary>
    public static int[]? GetGroupSectionList(int section_id) =>
        MasterDataHolder.ItemCourseGroupSection is { Body.Count: > 0 } table
            ? [.. table.Rows.Where(row => row.itemId == section_id).Select(row => row.includeItemId)]
            : null;

    public static int GetGroupSectionCount(int section_id) => GetGroupSectionList(section_id)?.Length ?? 0;
}
