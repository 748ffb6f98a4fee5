/*
 * Fills three kinds of plate in the evolution dialog: the rarity step, one material, and the total
 * one rise takes. Each plate is made through its Instantiate, which may return null, and gets its
 * content only when ChangeInfo is called; a further call overwrites what is shown. The plates only
 * display: whether the total is covered, and where material can be obtained, is decided by the
 * caller and handed in.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// What the evolution dialog consists of.

/// <summary>The rarity now and afterwards.</summary>
public sealed class MenuUpgradeEvolutionRank : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgradeEvolutionRank";

    [SceneData]
    private IconParts m_icon_now = null!;

    [SceneData]
    private IconParts m_icon_next = null!;

    public static MenuUpgradeEvolutionRank? Instantiate(RectTransform? parent) =>
        Widget.Make<MenuUpgradeEvolutionRank>(TEMPLATE_PATH, parent);

    /// <summary>
    /// Both icons come from the same part, so it must be passed with its rarity from before the
    /// rise: a part at 4 shows 4 and 5. No upper bound is applied here.
    /// </summary>
    public void ChangeInfo(Item part)
    {
        MenuUtility.SetupIcon(
            m_icon_now,
            MenuUtility.ItemIconType.Rarity,
            part.instanceItemId,
            part.itemId,
            part.rarity,
            pit: -1,
            text: ""
        );
        MenuUtility.SetupIcon(
            m_icon_next,
            MenuUtility.ItemIconType.Rarity,
            part.instanceItemId,
            part.itemId,
            part.rarity + 1,
            pit: -1,
            text: ""
        );
    }
}

/// <summary>Material for the evolution: how much of it goes, and how much there is.</summary>
public sealed class MenuUpgradeEvolutionItemPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgradeEvolutionItemPlate";

    [SceneData]
    private IconParts m_icon = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_quantity = null!;

    [SceneData]
    private Label m_text_consume = null!;

    [SceneData]
    private GameObject m_obj_obtain = null!;
    private Action? m_on_click_obtain;

    public static MenuUpgradeEvolutionItemPlate? Instantiate(RectTransform? parent) =>
        Widget.Make<MenuUpgradeEvolutionItemPlate>(TEMPLATE_PATH, parent);

    public void ChangeInfo(ItemMaster? item_master, int consume_count, Action? on_click_obtain)
    {
        // Without master data the plate keeps its earlier texts and its earlier callback.
        if (item_master is null)
            return;
        MenuUtility.SetupIcon(m_icon, MenuUtility.ItemIconType.Rarity, instance_id: 0, item_master.itemId, rarity: 0, pit: -1, text: "");
        m_text_name.Text = TextTable.GetText(item_master.name);
        // The held amount is read at this moment, so a later change in the holder shows only after
        // another ChangeInfo.
        m_text_quantity.Text = UserDataHolder.ItemListEvolution.GetItemQuantity(item_master.itemId).ToCommaString();
        m_text_consume.Text = consume_count.ToCommaString();
        // The obtain object is visible only when there is a callback for it, which keeps
        // OnClickObtain from being a button without effect.
        m_obj_obtain.SetActive(on_click_obtain is not null);
        m_on_click_obtain = on_click_obtain;
    }

    public void OnClickObtain() => m_on_click_obtain?.Invoke();
}

/// <summary>How much one rise takes in all.</summary>
public sealed class MenuUpgradeEvolutionConsumeExpPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgradeEvolutionConsumeExpPlate";
    private const int WILDCARDS = 75_900_000,
        A_KIND = 100_000;

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private Label m_text_quantity = null!;

    [SceneData]
    private Image m_image_icon = null!;

    public static MenuUpgradeEvolutionConsumeExpPlate? Instantiate(RectTransform? parent) =>
        Widget.Make<MenuUpgradeEvolutionConsumeExpPlate>(TEMPLATE_PATH, parent);

    /// <param name="flag_consume_quantity">There is enough.</param>
    public void ChangeInfo(ItemEvolutionLevelMaster evolution_level, bool flag_consume_quantity)
    {
        m_text_title.Text = "TEXT_ID_UI_EVOLUTION_NEEDS";
        string quantity = evolution_level.itemQuantity.ToCommaString();
        // The figure is the amount required, not the amount held; a shortage changes only its
        // colour.
        m_text_quantity.Text = flag_consume_quantity ? quantity : MenuUtility.GetColorText(quantity, "C42A1B");
        int kind = evolution_level.evolutionAvailableType;
        // The icon id is computed from the kind: within the accepted range, a kind of 2 would give
        // 75,900,000 + 200,000 = 76,100,000. Kinds outside the range pass 0 instead of a computed
        // id.
        MenuUtility.LoadConsumeIconSprite(
            m_image_icon,
            kind is >= ItemEvolution.NORMAL and <= ItemEvolution.ADVANCED ? WILDCARDS + kind * A_KIND : 0
        );
    }
}
