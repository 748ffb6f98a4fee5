/*
 * Composes and checks the item ids of sceneries and props, and requests their objects from asset
 * bundles. CreateBGASync and CreatePropASync only start a request and return its handle; the
 * object is instantiated in the callback once the template has arrived. Prefetch builds its paths
 * from ids in the same way, so it can run ahead of them.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Makes sceneries and the things beside the track from their item ids.</summary>
public static class BGObjectFactory
{
    public const int ITEM_CATEGORY_BG = 3,
        ITEM_TYPE_BG3 = 4,
        ITEM_TYPE_BG5 = 5,
        ITEM_TYPE_PROP_3 = 6,
        ITEM_TYPE_PROP_5 = 7,
        ITEM_TYPE_PROP_G = 8;

    /// <summary>Any id becomes one of a scenery; one of another kind takes the form for the course's lanes.</summary>
    public static int AdjustBGObjectID(int bg_id, int section_id)
    {
        RaceUtility.DecomposeID(bg_id, out _, out int type, out int model, out int variation);
        // A scenery type is kept as it is. Otherwise the section decides: three lanes give type 4,
        // any other count gives type 5, while model and variation carry over.
        if (type is not (ITEM_TYPE_BG3 or ITEM_TYPE_BG5))
            type = SectionFactory.GetLaneCount(section_id) == 3 ? ITEM_TYPE_BG3 : ITEM_TYPE_BG5;
        return RaceUtility.ComposeID(ITEM_CATEGORY_BG, type, model, variation);
    }

    /// <summary>
    /// Type numbers count only within category 3; an id of another category gives -1, which matches
    /// none of the types.
    /// </summary>
    private static int TypeOf(int id)
    {
        RaceUtility.DecomposeID(id, out int category, out int type, out _, out _);
        return category == ITEM_CATEGORY_BG ? type : -1;
    }

    public static bool IsValidBGObjectID(int id) => TypeOf(id) is ITEM_TYPE_BG3 or ITEM_TYPE_BG5;

    /// <summary>
    /// Group props pass here too, so IsPropGroupObjectID is needed to tell them apart.
    /// </summary>
    public static bool IsValidPropObjectID(int id) => TypeOf(id) is ITEM_TYPE_PROP_3 or ITEM_TYPE_PROP_5 or ITEM_TYPE_PROP_G;

    public static bool IsPropGroupObjectID(int id) => TypeOf(id) == ITEM_TYPE_PROP_G;

    /// <summary>For a course that is driven the other way round.</summary>
    public static void ReversePropData(ref CourseAccessory? data, int section_count)
    {
        // Null and values other than 0 and 1 leave the record untouched, index included.
        if (data?.value is not (0 or 1))
            return;
        data.value = 1 - data.value;
        // Mirrors the position along the course: of 10 sections, index 2 becomes 7. A count of 0
        // swaps only the value and keeps the index.
        if (section_count != 0)
            data.index = section_count - data.index - 1;
    }

    /// <summary>
    /// A negative id means no scenery: nothing is requested and the caller gets null instead of a
    /// handle.
    /// </summary>
    public static IHandle? CreateBGASync(int bg_id, string bundle_name)
    {
        if (bg_id < 0)
            return null;
        return RaceAssetBundleAdapter.RequestLoad(
            bundle_name,
            RaceAssetBundleAdapter.PathOf(bg_id),
            static template =>
            {
                if (template == null)
                    return null;
                GameObject made = EngineObject.Instantiate(template);
                made.IsStatic = true;
                return made;
            },
            on_finished: null
        );
    }

    public static IHandle? CreatePropASync(int prop_id, int location_type, Action<IHandle>? on_finished)
    {
        if (prop_id < 0)
            return null;
        return RaceAssetBundleAdapter.RequestLoad(
            ResourceUtility.BGObjectBundleName,
            RaceAssetBundleAdapter.PathOf(prop_id),
            template =>
            {
                if (template == null)
                    return null;
                GameObject made = EngineObject.Instantiate(template);
                // The prop needs its PropObject to hold the location and record set below, so an
                // instance without one is destroyed and the load yields null.
                if (made.GetComponent<PropObject>() is not { } prop)
                {
                    EngineObject.Destroy(made);
                    return null;
                }
                prop.LocationType = (PropObject.PropLocationType)location_type;
                // The new record has index -1, as no section is known here; value repeats the
                // location type.
                prop.Data = new CourseAccessory
                {
                    index = -1,
                    itemId = prop_id,
                    value = location_type,
                };
                made.IsStatic = true;
                return made;
            },
            on_finished
        );
    }

    /// <summary>Has sceneries and props loaded while the track is still being built.</summary>
    public static void Prefetch(IEnumerable<int> ids, string bundle_name)
    {
        // Negative ids are dropped and repeated ones requested once.
        foreach (int id in ids.Where(static id => id >= 0).Distinct())
            RaceAssetBundleAdapter.Prefetch(bundle_name, RaceAssetBundleAdapter.PathOf(id));
    }
}
