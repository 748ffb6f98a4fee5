/*
 * Builds the data behind the two scroll lists and fills their rows. setupList reads the key items
 * and the master data, counts the full lists, applies the filter of each kind, and leaves trophies
 * as lines and plates as ids. The two refresh methods turn an index into a row, mark the current
 * choice and hand over selectItem as the callback. After a change of filter or items setupList has
 * to run again, and updateView after it, since that sets the row counts from these lists.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;
using MenuType = Tavrin.Client.Menu.MenuSortSetting.MenuType;
using PlateType = Tavrin.Client.Menu.MenuProfileTrophyLinePlate.PlateType;

namespace Tavrin.Client.Menu;

// The lists: special and event trophies that the player owns, all normal ones, and the owned name plates.
public sealed partial class MenuProfileTrophy
{
    /// <summary>
    /// The values from 0 to 2 are the digit that getTorphyCatgory takes from an item id, so they
    /// can't be renumbered on their own.
    /// </summary>
    public enum TrophyCategory
    {
        Normal,
        Event,
        Special,
        Num,
        Invalid = -1,
    }

    /// <summary>A heading, or up to three trophies.</summary>
    public sealed record TrophyLineInfo(PlateType PlateType, List<SimpleItem> ItemList);

    private readonly SortInfoManager m_sort_info_manager = new();
    private List<TrophyLineInfo> m_trophy_line_info_list = [];
    private List<int> m_myplate_list = [];
    /// <summary>
    /// Totals before the filter, shown beside the number listed.
    /// </summary>
    private int m_list_max_trophy,
        m_list_max_plate;

    /// <summary>
    /// Takes the ten-thousands digit: 720045 % 100000 is 20045, and 20045 / 10000 is 2, Special. A
    /// digit above 2 matches no category.
    /// </summary>
    private static int getTorphyCatgory(int item_id) => item_id % 100000 / 10000;

    /// <summary>Normal trophies have to be earned; of the others only owned ones are listed.</summary>
    public static bool CheckFlagTrophyLocked(int item_id) =>
        getTorphyCatgory(item_id) switch
        {
            (int)TrophyCategory.Event or (int)TrophyCategory.Special => false,
            (int)TrophyCategory.Normal => item_id != DEFAULT_ITEM_TROPHY_ID
                && (UserDataHolder.ItemListKeyItem.GetItemData(item_id)?.quantity ?? 0) < 1,
            _ => true,
        };

    /// <summary>
    /// With no sort info for the type, everything passes.
    /// </summary>
    private bool Accepts(MenuType type, int item_id, int rarity) =>
        m_sort_info_manager.GetSortInfo(type) is not { } info || MenuSortSetting.CheckFilter(item_id, rarity, type, info.Filter);

    private void setupList()
    {
        ItemListKeyItem owned = UserDataHolder.ItemListKeyItem;
        // A lookup gives an empty sequence for a category the player has nothing of, so the uses
        // below need no check.
        ILookup<int, Item> trophies = owned
            .Where(static item => ItemID.GetSubCategory(item.itemId) == SUB_CATEGORY_KEY_ITEM_TROPHY)
            .ToLookup(static item => getTorphyCatgory(item.itemId));
        // Taken from the master data, since unearned ones are listed too; without the table there
        // are none.
        int[] normal =
        [
            .. (MasterDataHolder.MasterDataItemUserDisplayParam?.Rows ?? [])
                .Select(static row => row.itemId)
                .Where(static id =>
                    ItemID.GetSubCategory(id) == SUB_CATEGORY_KEY_ITEM_TROPHY && getTorphyCatgory(id) == (int)TrophyCategory.Normal
                )
                .Order(),
        ];
        // Counted without the filter: 2 special, 3 event and 40 normal make 45, whatever the
        // filter hides.
        m_list_max_trophy = trophies[(int)TrophyCategory.Special].Count() + trophies[(int)TrophyCategory.Event].Count() + normal.Length;
        m_trophy_line_info_list =
        [
            .. Lines(TrophyCategory.Special, Listed(trophies[(int)TrophyCategory.Special])),
            .. Lines(TrophyCategory.Event, Listed(trophies[(int)TrophyCategory.Event])),
            .. Lines(
                TrophyCategory.Normal,
                [
                    .. normal
                        .Where(id => Accepts(MenuType.FilterTrophy, id, 1))
                        .Select(static id => new SimpleItem { itemId = id, rarity = 1 }),
                ]
            ),
        ];

        // The default plate is taken out here and appended below, so it is offered once whether or
        // not the player owns it; hence the + 1. The appended one has no obtainTime set, which
        // puts it behind plates with a later time.
        List<Item> plates =
        [
            .. owned.Where(static item =>
                ItemID.GetSubCategory(item.itemId) == SUB_CATEGORY_KEY_ITEM_MY_PLATE && item.itemId != DEFAULT_ITEM_MY_PLATE_ID
            ),
        ];
        m_list_max_plate = plates.Count + 1;
        m_myplate_list =
        [
            .. InObtainOrder(
                    plates
                        .Append(new Item { itemId = DEFAULT_ITEM_MY_PLATE_ID, rarity = 1 })
                        .Where(item => Accepts(MenuType.FilterMyPlate, item.itemId, item.rarity))
                )
                .Select(static item => item.itemId),
        ];

        List<SimpleItem> Listed(IEnumerable<Item> items) =>
            [
                .. InObtainOrder(items.Where(item => Accepts(MenuType.FilterTrophy, item.itemId, item.rarity)))
                    .Select(static item => new SimpleItem
                    {
                        itemId = item.itemId,
                        rarity = item.rarity,
                        quantity = item.quantity,
                    }),
            ];
    }

    /// <summary>The latest first.</summary>
    internal static IEnumerable<Item> InObtainOrder(IEnumerable<Item> items) =>
        items.OrderByDescending(static item => item.obtainTime).ThenByDescending(static item => item.itemId);

    /// <summary>A heading, then three trophies, two, three, two…</summary>
    internal static IEnumerable<TrophyLineInfo> Lines(TrophyCategory category, List<SimpleItem> trophies)
    {
        // An empty category gets no heading. The heading's id is the default trophy's plus 10000
        // times the category, so Special adds 20000.
        if (trophies.Count > 0)
            yield return new TrophyLineInfo(
                PlateType.Category,
                [new SimpleItem { itemId = DEFAULT_ITEM_TROPHY_ID + (int)category * 10000 }]
            );
        bool is_wide = true;
        // Seven trophies give lines of 3, 2 and 2; the last is still a Trophy3 line, since the
        // type follows the turn and not the number left. Stepping by line.Count keeps the position
        // on the first trophy not yet placed.
        for (int at = 0; at < trophies.Count; is_wide = !is_wide)
        {
            List<SimpleItem> line = [.. trophies.Skip(at).Take(is_wide ? 3 : 2)];
            yield return new TrophyLineInfo(is_wide ? PlateType.Trophy3 : PlateType.Trophy2, line);
            at += line.Count;
        }
    }

    private void refreshIconLineTrophy(int index, GameObject row)
    {
        // A heading takes the same path with its one item. Event trophies pass on their quantity,
        // the others -1.
        if (m_trophy_line_info_list.ElementAtOrDefault(index) is { } line)
            row.GetComponent<MenuProfileTrophyLinePlate>()
                ?.ChangeInfo(
                    line.PlateType,
                    [
                        .. line.ItemList.Select(item => new MenuProfileTrophyLinePlate.TrophyInfo(
                            item.itemId,
                            getTorphyCatgory(item.itemId) == (int)TrophyCategory.Event ? item.quantity : -1,
                            item.itemId == m_select_trophy_id,
                            CheckFlagTrophyLocked(item.itemId)
                        )),
                    ],
                    selectItem
                );
    }

    private void refreshIconLineMyPlate(int index, GameObject row)
    {
        // An index past the filtered list leaves the row as it was.
        if (index < m_myplate_list.Count)
            row.GetComponent<MenuProfileMyPlatePlate>()
                ?.ChangeInfo(m_myplate_list[index], racer_name: "", m_myplate_list[index] == m_select_myplate_id, selectItem);
    }
}
