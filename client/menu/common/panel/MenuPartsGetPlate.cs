/*
 * Builds a plate that names a source of material and leads there when tapped. Each Instantiate
 * overload works out a name, a button text id, whether the place is open and which picture fits,
 * then hands these to Make, which creates the widget and writes them into it. NameOf and
 * IsOnceALevel settle the wording for stages from the level range and the kind of reward. A plate
 * is filled once, at creation, and either overload returns null when the widget can't be made.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

/// <summary>A place where material can be had: a stage of a world map, or an exchange shop.</summary>
public sealed class MenuPartsGetPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuPartsGetPlate";

    /// <summary>
    /// The values double as image indices into m_image_plate, so their order must match the images
    /// held there. None lies outside that range and leaves the plate without a picture.
    /// </summary>
    private enum PlateIndexType
    {
        NormalWorld,
        EventWorld,
        Limited,
        ExchangeShop,
        None = -1,
    }

    [SceneData]
    private Label m_stage_name_text = null!;

    [SceneData]
    private GameObject m_image_lock_obj = null!;

    [SceneData]
    private GameObject m_button_plate_shadow_obj = null!;

    [SceneData]
    private ButtonEx m_plate_button = null!;

    [SceneData]
    private Label m_text_button = null!;

    [SceneData]
    private UIImageContainer m_image_plate = null!;

    /// <summary>A stage; locked until the map before it has been cleared.</summary>
    public static MenuPartsGetPlate? Instantiate(ItemEvolutionObtainPointMaster point, Action clicked) =>
        Make(
            NameOf(point),
            "TEXT_ID_GO_TO_STAGE",
            MenuWorldManager.CheckClearNormalWorldMap(point.worldParentMapId),
            MenuWorldManager.ConvertMapIdToWorldType(point.worldMapId) switch
            {
                1 => PlateIndexType.NormalWorld,
                2 => PlateIndexType.EventWorld,
                3 or 4 => PlateIndexType.Limited,
                _ => PlateIndexType.None,
            },
            clicked
        );

    /// <summary>
    /// IsOnceALevel is asked first, and it holds when FIRST_WIN is the one reward type that gives
    /// this item within the level range. Mixed types, no such reward or no level data make it
    /// false, and the name then depends on the lowest level alone.
    /// </summary>
    private static string NameOf(ItemEvolutionObtainPointMaster point)
    {
        string stage = TextTable.GetText("TEXT_ID_WORLD_STAGE_" + point.worldStageId);
        // For first wins, a range of 5 to 5 takes the single-level text and 3 to 5 the range text.
        // Otherwise a minimum of 4 names that level, and a minimum of 1 leaves the bare stage
        // name.
        return IsOnceALevel(point)
                ? TextTable.GetText(
                    point.worldLevelRangeMin == point.worldLevelRangeMax
                        ? "TEXT_ID_UI_WORLD_FIRST_WIN_AT_LEVEL"
                        : "TEXT_ID_UI_WORLD_FIRST_WINS",
                    stage,
                    point.worldLevelRangeMin,
                    point.worldLevelRangeMax
                )
            : point.worldLevelRangeMin > 1 ? TextTable.GetText("TEXT_ID_UI_WORLD_AT_LEVEL", stage, point.worldLevelRangeMin)
            : stage;
    }

    /// <summary>Whoever has won these levels gets no more of it there.</summary>
    private static bool IsOnceALevel(ItemEvolutionObtainPointMaster point) =>
        MenuWorldManager
            .GetStageLevelMaster(point.worldStageId, 0)
            ?.Where(level => level.level >= point.worldLevelRangeMin && level.level <= point.worldLevelRangeMax)
            .SelectMany(static level => level.rewardList)
            .Where(reward => reward.itemId == point.itemId)
            .Select(static reward => reward.raceRewardType)
            .Distinct()
            .ToList()
            is [RaceRewardType.FIRST_WIN];

    /// <summary>An exchange shop, by its campaign.</summary>
    public static MenuPartsGetPlate? Instantiate(int campaign_id, Action clicked) =>
        Make(
            campaign_id switch
            {
                308 => TextTable.GetText("TEXT_ID_OFFICIAL_CUP"),
                450 => TextTable.GetText("TEXT_ID_UI_EXCHANGE_MATERIALS"),
                _ => "",
            },
            "TEXT_ID_GO_TO_EXCHANGE_SHOP",
            is_open: true,
            PlateIndexType.ExchangeShop,
            clicked
        );

    /// <summary>
    /// The button text arrives as a text id and is looked up here, while the name is shown as
    /// given.
    /// </summary>
    private static MenuPartsGetPlate? Make(string name, string button, bool is_open, PlateIndexType plate, Action clicked)
    {
        if (Widget.Make<MenuPartsGetPlate>(TEMPLATE_PATH) is not { } made)
            return null;
        made.m_stage_name_text.Text = name;
        made.m_text_button.Text = is_open ? TextTable.GetText(button) : ""; // the lock takes its place
        made.m_image_lock_obj.SetActive(!is_open);
        made.m_button_plate_shadow_obj.SetActive(!is_open);
        // A closed plate still gets its listener, but the key isn't interactable.
        if (made.m_plate_button is { } key)
        {
            key.IsInteractable = is_open;
            key.Clicked.SetListener(clicked);
        }
        if (made.m_image_plate is not { } picture)
            return made;
        // The cast turns None (-1) into 4294967295, so one comparison rejects both None and an
        // index past the last image.
        bool has_picture = (uint)plate < picture.Count;
        if (has_picture)
            picture.Index = (int)plate;
        picture.GameObject.SetActive(has_picture);
        return made;
    }
}
