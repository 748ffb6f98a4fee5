/*
 * Turns course records into piece nodes and answers questions about item ids. CreateASync checks
 * the record and requests the template for its id and direction; instantiateSection then clones
 * the template and sets the clone up with the lane count read from the id. Prefetch requests the
 * same paths ahead of time, so both must build them alike. CreateStartSlopeASync takes the same
 * way with a record of its own.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Makes track pieces from their item ids.</summary>
public static class SectionFactory
{
    public const int C_SECTION_CATEGORY = 3,
        C_TYPE_3LANE_ID = 1,
        C_TYPE_5LANE_ID = 2,
        C_START_SLOPE_ID = 0,
        C_GROUP_ID = 600,
        C_EDIT_SECTION_SP_ID = 30110199;

    /// <summary>
    /// An id of neither type gives 0, which callers have to expect.
    /// </summary>
    public static byte GetLaneCount(int section_id)
    {
        RaceUtility.DecomposeID(section_id, out _, out int type, out _, out _);
        return type switch
        {
            C_TYPE_3LANE_ID => 3,
            C_TYPE_5LANE_ID => 5,
            _ => 0,
        };
    }

    public static bool IsGroupSection(int section_id)
    {
        RaceUtility.DecomposeID(section_id, out _, out _, out int model, out _);
        // Whole-number division drops the last two digits, so models 600 to 699 are groups: 612 /
        // 100 * 100 is 600.
        return model / 100 * 100 == C_GROUP_ID;
    }

    public static int GetGroupSectionCount(int section_id) => IsGroupSection(section_id) ? RaceUtility.GetGroupSectionCount(section_id) : 1;

    public static bool HasReverseSectionModel(int section_id) => RaceUtility.GetSectionType(section_id) == 2;

    public static bool IsReversibleSection(int section_id) => RaceUtility.GetSectionType(section_id) != 3;

    public static bool IsStartSectionForCourseEdit(CourseSection? data) => data?.itemId == C_EDIT_SECTION_SP_ID;

    /// <summary>
    /// Everything but five lanes gets the second id, ids of unknown type included.
    /// </summary>
    public static int GetDummyExtensionSectionItemId(int section_item_id) => GetLaneCount(section_item_id) == 5 ? 30210000 : 30110100;

    /// <summary>
    /// Tells whether the piece can be reversed, but changes the record only for type 2, where
    /// direction 0 becomes 1 and both 1 and 2 step on to 0 and 1. Type 1 answers true with its
    /// record untouched.
    /// </summary>
    public static bool ReverseSectionData(ref CourseSection? data)
    {
        if (data is null)
            return false;
        int type = RaceUtility.GetSectionType(data.itemId);
        if (type == 2)
            data.direction = (data.direction + 1) % 2;
        return type is 1 or 2;
    }

    /// <summary>A piece on its way; none for an entry that can't be one, or without a loader.</summary>
    public static IHandle? CreateASync(CourseSection? data, string bundle_name, Action<IHandle>? on_finished)
    {
        // A refused record returns null at once and on_finished isn't called, so a caller that
        // waits for the callback must check the handle.
        if (data is null || data.itemId < 0 || data.direction is < 0 or > 2)
            return null;
        return RaceAssetBundleAdapter.RequestLoad(
            bundle_name,
            RaceAssetBundleAdapter.PathOf(data.itemId, $"_{data.direction}"),
            template => instantiateSection(template, data),
            on_finished
        );
    }

    /// <summary>Has the templates of all pieces loaded side by side.</summary>
    public static void Prefetch(IEnumerable<CourseSection> sections, string bundle_name)
    {
        // The filter follows the checks in CreateASync, and a piece that the course repeats is
        // requested once for each direction.
        foreach (
            (int id, int direction) in sections
                .Where(static s => s.itemId >= 0 && s.direction is >= 0 and <= 2)
                .Select(static s => (s.itemId, s.direction))
                .Distinct()
        )
            RaceAssetBundleAdapter.Prefetch(bundle_name, RaceAssetBundleAdapter.PathOf(id, $"_{direction}"));
    }

    public static IHandle? CreateStartSlopeASync(int lane_count, Action<IHandle>? on_finished)
    {
        if (lane_count is not (3 or 5))
            return null;
        var data = new CourseSection
        {
            itemId = RaceUtility.ComposeID(C_SECTION_CATEGORY, lane_count == 3 ? C_TYPE_3LANE_ID : C_TYPE_5LANE_ID, C_START_SLOPE_ID, 0),
        };
        // The component is added before the caller's callback runs, so the callback can count on
        // it. If no piece was made, the callback still runs.
        return CreateASync(data, ResourceUtility.SectionBundleName, handle =>
        {
            (handle.Result as GameObject).OrNull()?.AddComponent<StartSlopeSection>();
            on_finished?.Invoke(handle);
        });
    }

    private static GameObject? instantiateSection(GameObject? template, CourseSection data)
    {
        if (template == null || template.GetComponent<ISection>() is null)
            return null;
        GameObject made = EngineObject.Instantiate(template);
        ISection? section = made.GetComponent<ISection>();
        // Tested on the clone and not on the template, because Section looks up its end point in
        // OnCreated. Without an end the next piece would have no place to go, so the clone is
        // destroyed and the result is null.
        if (section?.GetEndPoint() is null)
        {
            EngineObject.Destroy(made);
            return null;
        }
        section.Setup(data, GetLaneCount(data.itemId));
        return made;
    }
}
