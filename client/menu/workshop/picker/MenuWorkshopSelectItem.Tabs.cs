/*
 * Builds the strip of tabs and refills the item grid when another tab is picked. SetupCategory
 * takes the tabs and the one to open from m_select_type, then makes the strip. A click goes to
 * OnClickedButtonCategory, which may ask first, and on to ChangeSelectCategory. They share
 * m_shown_category, read through Tab, which keeps its old value until a change is certain. IsOfTab
 * tells whether an item belongs under a tab.
 */
using Tavrin.Protocol;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// The strip of tabs: kinds of parts, or kinds of material.
public sealed partial class MenuWorkshopSelectItem
{
    private static readonly int[] s_tradition_tabs =
    [
        SUB_CATEGORY_PARTS_BODY,
        SUB_CATEGORY_UNOPENED_BODY,
        SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK,
    ];
    /// <summary>
    /// Mixes main categories, a subcategory and an ItemTab value; IsOfTab has to know how to test
    /// each, so a new kind of entry needs a case there.
    /// </summary>
    private static readonly int[] s_awakening_tabs =
    [
        ItemTab.SOULS,
        CATEGORY_PARTS,
        CATEGORY_UNOPENED,
        SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_WILD,
    ];

    [SceneData]
    private RectTransform m_obj_select_category = null!;
    private SelectCategory? m_select_category;
    private List<int> m_category_list = [];
    private int m_shown_category = NO_CATEGORY;

    private int Tab => m_shown_category;

    private void SetupCategory()
    {
        // A negative wish means that no tab was asked for; the material screens then try the kind
        // of the first chosen item.
        int wished = m_wished_category,
            first = Consumed.FirstOrDefault()?.SimpleItem?.itemId ?? 0;
        switch (m_select_type)
        {
            case SelectType.TraditionConsume:
                m_category_list = [.. s_tradition_tabs];
                if (wished < 0)
                    wished = ItemID.GetSubCategory(first);
                break;
            case SelectType.AwakeningConsume:
                m_category_list = [.. s_awakening_tabs];
                if (wished < 0)
                    wished = ItemID.GetCategory(first);
                break;
            case SelectType.TransplantBase or SelectType.AwakeningBase:
                m_category_list = OwnedPositions();
                wished = PositionToShow(wished);
                break;
            default:
                // Other screens get no strip, and m_shown_category stays as it was.
                return;
        }
        // A kind that isn't in the list gives IndexOf -1, raised to 0, so the first tab opens.
        // With an empty list ElementAtOrDefault gives 0.
        int index = wished < 0 ? 0 : Math.Max(0, m_category_list.IndexOf(wished));
        m_shown_category = m_category_list.ElementAtOrDefault(index);
        var strip = new SelectCategory.Arg(
            Now.Tabs,
            m_category_list,
            category_name_list: null,
            icon_name_list: null,
            index,
            m_obj_select_category
        );
        strip.OnSelected.AddListener(OnClickedButtonCategory);
        m_select_category = SelectCategory.Instantiate(strip);
    }

    private List<int> OwnedPositions()
    {
        Func<int, bool> fits = m_select_type == SelectType.TransplantBase ? CheckEnableTransplant : CheckEnableAwakening;
        // Each kind comes once, in rising order with negative ones at the end: 3, -1, 1, 3 becomes
        // 1, 3, -1.
        return
        [
            .. UserDataHolder
                .ItemListParts.Concat(UserDataHolder.ItemListUnopenedParts)
                .Where(item => item.quantity >= 1 && fits(item.itemId))
                .Select(static item => MenuUtility.PositionCategoryOf(item.itemId))
                .Distinct()
                .OrderBy(static category => category < 0)
                .ThenBy(static category => category),
        ]; // what has no kind of its own stands last
    }

    /// <summary>The base's own kind, unless another one is asked for; then the base is no longer chosen.</summary>
    private int PositionToShow(int wished)
    {
        int own = m_select_info is { HasBase: true } info
            ? MenuUtility.PositionCategoryOf(info.BaseItemInfo!.SimpleItem!.itemId)
            : NO_CATEGORY;
        // Here 0 counts as no wish too, while the material tabs take only a negative number so.
        if (wished <= 0)
            return own;
        // Converted before the comparison, so that own and wished are compared in the form that
        // the tabs use.
        wished = ConvertPositionCategoryIndexRearToFront(wished);
        if (wished != own)
            ClearSelectInfo();
        return wished;
    }

    /// <summary>
    /// An awakening wild item is kept out of SOULS because it has a tab of its own, and could
    /// otherwise show up under both.
    /// </summary>
    internal static bool IsOfTab(int item_id, int tab) =>
        tab switch
        {
            CATEGORY_PARTS or CATEGORY_UNOPENED => ItemID.GetCategory(item_id) == tab,
            SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_WILD => ItemID.GetSubCategory(item_id) == tab, // beside the other souls here
            ItemTab.SOULS => ItemTab.Of(ItemID.GetSubCategory(item_id)) == tab
                && ItemID.GetSubCategory(item_id) != SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_WILD,
            _ => ItemID.GetSubCategory(item_id) == tab,
        };

    public void OnClickedButtonCategory(int category)
    {
        if (m_select_item == null || category == Tab)
            return;
        // The question comes only in a transplant that already has something to give up; elsewhere
        // the tab changes at once.
        if (m_select_type != SelectType.TransplantBase || Consumed.Count == 0)
        {
            ChangeSelectCategory(category);
            return;
        }
        InstantiateMessageBoxYesNo("TEXT_ID_CONFIRM_TRANSPLANT_CHANGE_CATEGORY", is_sure =>
        {
            if (IsDestroyed)
                return;
            // On a no, Tab still holds the old kind, so the strip can be moved back to it.
            if (is_sure)
                ChangeSelectCategory(category);
            else
                m_select_category.OrNull()?.ChangeSelect(m_category_list.IndexOf(Tab), flag_scroll: false);
        });
    }

    private void ChangeSelectCategory(int category)
    {
        m_shown_category = category;
        // Without loose items the choice goes with the tab; otherwise it lasts from tab to tab.
        // This must come before Checked, so that the new grid doesn't mark what is no longer
        // chosen.
        if (!UsesLooseItems)
        {
            ClearSelectInfo();
            SetupStatus(null);
        }
        if (m_select_type == SelectType.AwakeningConsume)
            m_footer.OrNull()?.ChangeSelect(FooterInfo);
        (List<long> ids, List<int> rarities) = Checked();
        m_select_item.OrNull()?.ChangeCategory(GridCategory, ids, rarities, ActiveParams, ignore_id_list: null, text_no_item: NoItemText);
        UpdateView();
    }
}
