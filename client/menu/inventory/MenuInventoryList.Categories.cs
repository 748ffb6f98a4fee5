/*
 * Builds the row of category buttons for the item grid and keeps it in step with what the player
 * owns. Collect works out the categories for the current list type, setupCategory builds the row
 * from them and picks the first choice, and RenewCategories compares a fresh result with the
 * stored one after items have changed. A choice goes through OnClickedButtonCategory, which stores
 * it in m_select_category_type and has the grid show it. Depending on the list type, a category
 * number means a position or a tab of item kinds.
 */
using Tavrin.Protocol;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// The strip of categories: only those in which the player has something. Rear wheels and tyres stand with the front ones.
public sealed partial class MenuInventoryList
{
    /// <summary>
    /// ALL is a button only where Collect adds it; in setupCategory it also stands for no
    /// particular wish. BEST_RARITY is the lowest rarity that counts for StyleLvOverLimit, not the
    /// only one.
    /// </summary>
    private const int ALL = -1,
        BEST_RARITY = 7;

    [SceneData]
    private RectTransform m_parent_obj_select_category = null!;

    private SelectCategory? m_select_category;
    private List<int> m_category_list = [];
    private int m_select_category_type = ALL;

    /// <summary>
    /// Decides how a category number is to be read. Tabs of item kinds are used as they are, while
    /// positions have to be converted to and from position ids when they enter or leave this
    /// screen.
    /// </summary>
    private bool IsByKind => m_select_item_type is ListType.InventoryConsume or ListType.InventoryTool;

    /// <summary>
    /// Defined by exclusion: a new ListType counts as one of parts until it is named here or in
    /// IsByKind.
    /// </summary>
    private bool ListsParts => !IsByKind && m_select_item_type != ListType.InventoryEvolution;

    private static int CategoryOf(Item item) => PositionCategoryOf(item.itemId);

    private static bool IsWildcard(Item item) => ItemTab.Of(ItemID.GetSubCategory(item.itemId)) == ItemTab.WILDCARDS;

    private void setupCategory()
    {
        m_category_list = Collect();
        int wanted = IsByKind ? m_default_select_category : AskedPosition();
        if (wanted == ALL && m_category_list.Count > 0)
            wanted = m_category_list[0];
        int index = m_category_list.IndexOf(wanted);
        // Button and stored category must agree. With [2, 5, 8] and 5 wanted, index is 1 and 5 is
        // kept; with 6 wanted, index is -1, so the category becomes 2 and Math.Max below picks
        // button 0, which is the same one.
        m_select_category_type =
            index >= 0 ? wanted
            : m_category_list.Count > 0 ? m_category_list[0]
            : m_select_item_type is ListType.InventoryGarageOut or ListType.InventoryEvolution ? ALL // an empty list isn't one of bodies
            : 0;
        if (m_select_category.IsAlive())
            Destroy(m_select_category.GameObject);
        var arg = new SelectCategory.Arg(
            IsByKind ? SelectCategory.CategoryType.ItemSubCategory : SelectCategory.CategoryType.Position,
            m_category_list,
            category_name_list: null,
            icon_name_list: null,
            Math.Max(0, index),
            m_parent_obj_select_category
        );
        arg.OnSelected.AddListener(OnClickedButtonCategory);
        m_select_category = SelectCategory.Instantiate(arg);
    }

    /// <summary>
    /// Turns the position id asked for by the opener into a category of the strip. The wildcards
    /// are tested before the conversion because a tab number is not a position id and must come
    /// through unchanged.
    /// </summary>
    private int AskedPosition() =>
        m_select_item_type switch
        {
            ListType.OpenQiv => ALL,
            ListType.InventoryEvolution when m_default_select_category == ItemTab.WILDCARDS => ItemTab.WILDCARDS,
            _ when m_default_select_category <= 0 => ALL,
            _ => ConvertPositionCategoryIndexRearToFront(ConvertPostionIdToPositionCategoryIndex(m_default_select_category)),
        };

    /// <summary>
    /// Gives the categories in the order of the buttons, without duplicates: positions 7, 2, 7
    /// become [2, 7]. The fixed order matters, since RenewCategories compares two results element
    /// by element.
    /// </summary>
    private List<int> Collect()
    {
        ItemListParts parts = UserDataHolder.ItemListParts;
        switch (m_select_item_type)
        {
            case ListType.InventoryQiv or ListType.InventoryGarageIn:
                return Sorted(parts.Select(CategoryOf));
            case ListType.InventoryGarageOut:
                return Sorted((GetGarageItemList() ?? []).Select(CategoryOf));
            case ListType.InventoryConsume:
                return Sorted(
                    UserDataHolder
                        .ItemListConsumeItem.Select(static item => ItemID.GetSubCategory(item.itemId))
                        .Where(ItemTab.IsOfConsumables)
                        .Select(ItemTab.Of)
                );
            case ListType.InventoryTool:
                List<int> tools = Sorted(
                    UserDataHolder
                        .ItemListCustomizeItem.Select(static item => ItemTab.Of(ItemID.GetSubCategory(item.itemId)))
                        .Where(static tab => tab is ItemTab.CUSTOMIZE_CARDS or ItemTab.SOULS)
                );
                // Added after the sort, so it stands last whatever its number is.
                if (UserDataHolder.ItemListKeyItem.Any(static item => ItemID.GetSubCategory(item.itemId) == SUB_CATEGORY_TOOL))
                    tools.Add(SUB_CATEGORY_TOOL);
                return tools;
            case ListType.InventoryEvolution:
                ItemListEvolution shards = UserDataHolder.ItemListEvolution;
                return
                [
                    .. shards.Any(IsWildcard) ? [ItemTab.WILDCARDS] : Array.Empty<int>(),
                    .. Sorted(shards.Where(static item => !IsWildcard(item)).Select(CategoryOf)),
                ];
            case ListType.StyleLvOverLimit:
                return GetStyleAttributeList(getTargetStyleMaster()) is not { } attributes
                    ? []
                    : Sorted(
                        parts
                            .Where(item =>
                                item.rarity >= BEST_RARITY
                                && attributes.Contains(GetItemAttribute(item.itemId))
                                && getIgnoreIdList()?.Contains(item.instanceItemId) != true
                            )
                            .Select(CategoryOf)
                    );
            default:
                // ALL is there even if nothing matches, so this strip is never empty. An entry
                // with quantity 0 doesn't keep its category.
                return
                [
                    ALL,
                    .. Sorted(
                        UserDataHolder
                            .ItemListUnopenedParts.Where(item =>
                                item.quantity > 0
                                && ItemID.GetSubCategory(item.itemId) != SUB_CATEGORY_UNOPENED_KIT
                                && (m_select_item_type != ListType.AwakeningBase || CheckEnableAwakening(item.itemId))
                            )
                            .Select(CategoryOf)
                    ),
                ];
        }

        static List<int> Sorted(IEnumerable<int> found) => [.. found.Distinct().Order()];
    }

    /// <summary>A category of which nothing is left leaves the strip. Who looked at it sees all, or what has taken its place.</summary>
    /// <returns>The grid shows another category now.</returns>
    private bool RenewCategories()
    {
        List<int> left = Collect();
        if (left.SequenceEqual(m_category_list))
            return false;
        int place = m_category_list.IndexOf(m_select_category_type),
            index = left.IndexOf(m_select_category_type);
        bool is_gone = index < 0;
        // The neighbour that moved up is chosen: from [2, 5, 8] with 5 gone, place 1 now holds 8.
        // If the last one, 8, goes, place 2 is clamped to 1 and gives 5.
        if (is_gone)
            index = left.Contains(ALL) ? 0 : Math.Clamp(place, 0, Math.Max(0, left.Count - 1));
        m_category_list = left;
        m_select_category.OrNull()?.ChangeList(left, index, flag_scroll: is_gone);
        // False also when the strip has changed but the choice still stands; the caller then has
        // to refresh the grid itself.
        if (!is_gone || left.Count == 0) // an empty grid says why there is nothing
            return false;
        OnClickedButtonCategory(left[index]);
        return true;
    }

    /// <summary>What is ticked stays so.</summary>
    public void OnClickedButtonCategory(int category)
    {
        if (m_select_item is null)
            return;
        m_select_category_type = category;
        // Ids and rarities are two lists in the same order, one pair for each tick, because an
        // unopened item is only told apart by both.
        m_select_item.ChangeCategory(
            category,
            [.. m_select_info_list.Select(static one => one.Id)],
            [.. m_select_info_list.Select(static one => one.Rarity)],
            check_active_param: null,
            getIgnoreIdList()
        );
        updateViewSubMenu(null);
        updateViewFooter();
        updateView();
    }
}
