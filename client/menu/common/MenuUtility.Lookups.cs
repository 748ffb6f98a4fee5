/*
 * Turns ids, indexes and records into the names and numbers that menu screens show. Names are
 * mostly found by building a text id from a number and asking TextTable; other results are worked
 * out here or read from the master data. The methods don't depend on one another's order, and a
 * missing record mostly gives an empty text, 0 or -1 instead of an exception. SetConditionState is
 * the exception in kind: it changes a scene object.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Names and numbers of courses, maps, dress-ups and classes.
public static partial class MenuUtility
{
    /// <summary>
    /// Looked up by index in GetDressUpLighteningType, so the order of the entries matters.
    /// </summary>
    private static readonly int[] s_lightening_types = [30, 31, 32, 33];

    public static List<int> GetCourseAttribute(CourseRecord? course) => GetCourseAttribute(course?.attributeList);

    /// <summary>
    /// The result is a new list, empty for null, so a caller may change it without touching the
    /// record's own.
    /// </summary>
    public static List<int> GetCourseAttribute(List<int>? attribute_list) => [.. attribute_list ?? []];

    public static string GetWorldMapNameText(int world_map_id) => TextTable.GetText("TEXT_ID_WORLD_MAP_" + world_map_id);

    public static string GetWorldMapStageNameText(int world_stage_id) => TextTable.GetText("TEXT_ID_WORLD_STAGE_" + world_stage_id);

    /// <summary>What a course section is good for; empty when there is nothing to say.</summary>
    public static string GetTextSectionAdvice(int section_item_id)
    {
        if (MasterDataHolder.MasterDataRaceCourseParam?.GetData(section_item_id) is not { } row)
            return "";
        string id = ("TEXT_ID_SECTION_ADVICE_" + row.name).ToUpperInvariant(),
            text = TextTable.GetText(id);
        return text == id ? "" : text;
    }

    /// <summary>Sprays, stickers and meshes are numbered within their kind.</summary>
    public static int GetDressUpColorId(int value) =>
        value < 1 ? value
        : ItemID.GetSubCategory(value) is SUB_CATEGORY_ITEM_SPRAY or SUB_CATEGORY_ITEM_STICKER or SUB_CATEGORY_ITEM_STYLING_MESH
            ? value % ItemID.SUB_CATEGORY_BASE
        : -1;

    /// <summary>
    /// The cast turns a negative index into a huge number, so one comparison guards both ends.
    /// Index 2 gives 32, while -1 and 4 both give -1.
    /// </summary>
    public static int GetDressUpLighteningType(int index) => (uint)index < s_lightening_types.Length ? s_lightening_types[index] : -1;

    /// <summary>
    /// The index counts from 0 but the text ids from 1: index 0 asks for the text ending in _1.
    /// </summary>
    public static string GetLighteningName(int index) => TextTable.GetText("TEXT_ID_DRESSUP_LIGHTING_NAME_" + (index + 1));

    /// <summary>
    /// Class and level become one number that sorts by class first: class 3 at level 2 gives 32.
    /// This holds only for levels below 10, since level 10 of class 3 would equal level 0 of class
    /// 4. No class gives 0.
    /// </summary>
    public static int GetClassValue(ClassLevel? class_level) => class_level is null ? 0 : class_level.classId * 10 + class_level.level;

    /// <summary>How worn a machine is, in four pictures.</summary>
    public static void SetConditionState(Animator? animator, int condition)
    {
        if (!animator.IsAlive())
            return;
        // The object must be active before Play, because Unity doesn't play an animator on an
        // inactive one.
        animator.GameObject.SetActive(true);
        // From 100 up the state is 0, from 31 to 99 it is 1, from 1 to 30 it is 2, and below 1 it
        // is 3. The arms are tried from the top, so > 99 has to stand before > 30.
        animator.Play(
            "Condition_State"
                + condition switch
                {
                    > 99 => 0,
                    > 30 => 1,
                    < 1 => 3,
                    _ => 2,
                }
        );
    }

    /// <summary>The heading of a group in a sorted list: a text id or a finished text.</summary>
    public static string GetSortCategoryName(int sort_key, TypePlate.SortKeyType sort_key_type) =>
        sort_key_type switch
        {
            TypePlate.SortKeyType.SortCategory => MasterDataHolder
                .ItemSortCategory?.Rows.FirstOrDefault(row => row.sortCategory == sort_key)
                ?.sortCategoryName
                ?? "",
            TypePlate.SortKeyType.YyMmDd => DayName(sort_key % 100_000_000),
            TypePlate.SortKeyType.SkillId => GetBodySkillName(sort_key),
            TypePlate.SortKeyType.TransplantGroup => GetTransplantGroupName(sort_key),
            TypePlate.SortKeyType.AwakeningExp when sort_key == int.MaxValue =>
                $"{GetColorText(TextTable.GetText("TEXT_ID_AWAKENING_MATCH"), "FFC600")} +{TextTable.GetText("TEXT_ID_LEVEL")}1",
            TypePlate.SortKeyType.AwakeningExp => sort_key.ToCommaString() + TextTable.GetText("TEXT_ID_PT"),
            _ => "",
        };

    /// <summary>
    /// Takes a day as year, month and day in eight digits. Today gives a text id, other days a
    /// finished text without the year: a key ending in 0315 gives 03/15.
    /// </summary>
    private static string DayName(int day)
    {
        DateTime today = TimeUtility.ConvertLocalFromUnixTime(TimeUtility.GetNowUnixTime());
        // All eight digits are compared, so the same day of another year isn't called today.
        return day == today.Year * 10000 + today.Month * 100 + today.Day ? "TEXT_ID_TODAY" : $"{day / 100 % 100:D2}/{day % 100:D2}";
    }
}
