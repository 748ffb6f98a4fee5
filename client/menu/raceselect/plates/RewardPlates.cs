/*
 * Shows rewards as plates of three kinds: for miles, for a level, and for something found. Each
 * Instantiate makes the widget and, if that succeeds, has Show fill it from its Arg. Show is
 * private and runs just that once, so changed figures need a new plate. The item id leads to both
 * the name and the icon, while rarity and count come from the caller.
 */
namespace Tavrin.Client.Menu;

/// <summary>A season's reward and the miles it takes.</summary>
public sealed class MenuRaceSelectMileRewardPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectMileRewardPlate";

    public sealed record Arg(long Mile, int RewardItemId, int RewardItemRarity, int Count, RectTransform? Parent);

    [SceneData]
    private Label m_text_mile = null!;

    [SceneData]
    private Label m_text_reward = null!;

    [SceneData]
    private IconParts m_icon = null!;

    public static MenuRaceSelectMileRewardPlate? Instantiate(Arg arg)
    {
        MenuRaceSelectMileRewardPlate? made = Widget.Make<MenuRaceSelectMileRewardPlate>(TEMPLATE_PATH, arg.Parent);
        made?.Show(arg);
        return made;
    }

    private void Show(Arg arg)
    {
        // The number comes first and the unit after it, the reverse of the level plate.
        m_text_mile.Text = arg.Mile.ToCommaString() + TextTable.GetText("TEXT_ID_MILE");
        // An item without a name leaves the label blank, but its icon is still set up below.
        m_text_reward.Text = MenuUtility.GetItemName(arg.RewardItemId) ?? "";
        // This plate has no label for the count, so the count goes onto the icon as its text.
        MenuUtility.SetupIcon(
            m_icon,
            MenuUtility.ItemIconType.Text,
            instance_id: 0,
            arg.RewardItemId,
            arg.RewardItemRarity,
            pit: -1,
            MenuUtility.CountText(arg.Count)
        );
    }
}

/// <summary>A reward for a level.</summary>
public sealed class MenuRaceSelectRewardPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectRewardPlate";

    /// <summary>
    /// Rarity is supplied by the caller along with the id and is not looked up here, so the two
    /// must belong together.
    /// </summary>
    public sealed record Arg(int Level, int RewardItemId, int RewardItemRarity, int Count, RectTransform? Parent);

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private Label m_text_reward = null!;

    [SceneData]
    private IconParts m_icon = null!;

    public static MenuRaceSelectRewardPlate? Instantiate(Arg arg)
    {
        MenuRaceSelectRewardPlate? made = Widget.Make<MenuRaceSelectRewardPlate>(TEMPLATE_PATH, arg.Parent);
        made?.Show(arg);
        return made;
    }

    private void Show(Arg arg)
    {
        // The level is appended directly to the text, so any space between them has to be part of
        // the text itself.
        m_text_title.Text = TextTable.GetText("TEXT_ID_LEVEL") + arg.Level;
        m_text_reward.Text = MenuUtility.GetItemName(arg.RewardItemId) ?? "";
        // As on the mile plate, the icon carries the count.
        MenuUtility.SetupIcon(
            m_icon,
            MenuUtility.ItemIconType.Text,
            instance_id: 0,
            arg.RewardItemId,
            arg.RewardItemRarity,
            pit: -1,
            MenuUtility.CountText(arg.Count)
        );
    }
}

/// <summary>Something found on the way.</summary>
public sealed class MenuRaceSelectTreasureLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectTreasureLayout";

    /// <summary>
    /// Name is shown as given, without a text lookup; the item's own name is found from Itemid and
    /// has a separate label.
    /// </summary>
    public sealed record Arg(string Name, int Itemid, int Rarity, int Count, RectTransform? Parent);

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_item_name = null!;

    [SceneData]
    private Label m_text_count = null!;

    [SceneData]
    private IconParts m_icon = null!;

    public static MenuRaceSelectTreasureLayout? Instantiate(Arg arg)
    {
        MenuRaceSelectTreasureLayout? made = Widget.Make<MenuRaceSelectTreasureLayout>(TEMPLATE_PATH, arg.Parent);
        made?.Show(arg);
        return made;
    }

    private void Show(Arg arg)
    {
        m_text_name.Text = arg.Name;
        m_text_item_name.Text = MenuUtility.GetItemName(arg.Itemid) ?? "";
        // The count has its own label here, which is why the icon below gets an empty text:
        // otherwise the number would appear twice.
        m_text_count.Text = MenuUtility.CountText(arg.Count);
        // Uses the Rarity icon type, where the two reward plates use Text.
        MenuUtility.SetupIcon(m_icon, MenuUtility.ItemIconType.Rarity, instance_id: 0, arg.Itemid, arg.Rarity, pit: -1, text: "");
    }
}
