/*
 * Collects what the grid lists and sorts it into groups, before lines are laid out. Fill clears
 * the old groups, picks the kind of sort key, walks through Listed, drops what doesn't belong and
 * puts the rest into m_item_info_dic under the key from GetSortKey; OrderKeys then settles the
 * order of the groups in m_sort_key_list. SetupLineInfo reads both, so UpdateView has to run after
 * Fill for the result to be seen. What m_select_category means depends on m_select_type: a
 * position category, a subcategory, a tab, or for CustomizeReset the instance ID of a part.
 */
using Tavrin.Protocol;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// What each kind of grid lists: where the things come from, which of them belong, and how they are grouped.
public sealed partial class MenuPitboxSelectItem
{
    /// <summary>
    /// The highest key an int can hold, so matching material comes first once OrderKeys has turned
    /// the order round.
    /// </summary>
    public const int SortKeyAwakeningConsumeItemMatch = int.MaxValue;
    private const int STRENGTHEN_SOULS = SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_WILD,
        BEST_RARITY = 7;

    /// <summary>
    /// Has the same keys as m_sort_key_list, which carries their order. A bucket is made together
    /// with its first item, so none is empty.
    /// </summary>
    private readonly Dictionary<int, List<ItemInfo>> m_item_info_dic = [];
    private readonly List<int> m_sort_key_list = [];
    private TypePlate.SortKeyType m_sort_key_type = TypePlate.SortKeyType.Invalid;

    /// <summary>
    /// A list of fewer than two values counts as not given: [5] yields 0 for index 0, while [5, 8]
    /// yields 5. An index past the end yields 0 too, so 0 can also mean that nothing was passed.
    /// </summary>
    private long Param(int index) => m_check_active_param is { Count: >= 2 } given && index < given.Count ? given[index] : 0;

    /// <summary>
    /// A negative category lets everything through. A rear index is turned into the front one
    /// before it is compared.
    /// </summary>
    private bool IsOfCategory(Item item) =>
        m_select_category < 0 || PositionCategoryOf(item.itemId) == ConvertPositionCategoryIndexRearToFront((int)m_select_category);

    /// <summary>
    /// check_list holds instance IDs for parts and item IDs for things without an instance;
    /// check_list_param gives rarities for the latter, place by place. ignore_id_list is matched by
    /// instance ID.
    /// </summary>
    private void Fill(List<long>? check_list, List<int>? check_list_param, List<long>? ignore_id_list)
    {
        m_item_info_dic.Clear();
        m_scores.Clear();
        m_sort_key_list.Clear();
        // GetSortKey and OrderKeys both go by this, so it must be settled before the first item
        // gets its key.
        m_sort_key_type = m_select_type switch
        {
            SelectType.InventoryUnopened when m_select_category < 0 => TypePlate.SortKeyType.YyMmDd,
            SelectType.TraditionConsume => TypePlate.SortKeyType.SkillId,
            SelectType.Transplant => TypePlate.SortKeyType.TransplantGroup,
            SelectType.AwakeningConsume => TypePlate.SortKeyType.AwakeningExp,
            _ => TypePlate.SortKeyType.SortCategory,
        };
        // Rarities count when there is one for each ID: IDs [a, b] with rarities [3, 5] tick a at
        // 3 and b at 5, but not a at 5. Without rarities, or with another number of them, the item
        // ID alone decides.
        bool is_checked_by_rarity = check_list is not null && check_list.Count == check_list_param?.Count;
        foreach (Item item in Listed())
        {
            // && binds before ||. An empty stack is dropped except in DressUp, whose items are
            // made from master data without a quantity; an ignored ID is dropped whatever the
            // kind.
            if (item.quantity <= 0 && m_select_type != SelectType.DressUp || ignore_id_list?.Contains(item.instanceItemId) == true)
                continue;
            bool is_part = item.instanceItemId > 0;
            int key = GetSortKey(item.instanceItemId, item.itemId, item.rarity);
            // GetSortKey gives 0 when there is no part to awaken, so the grid then stays empty.
            if (m_select_type == SelectType.AwakeningConsume && key < 1)
                continue;
            bool is_checked =
                is_part ? check_list?.Contains(item.instanceItemId) == true
                : is_checked_by_rarity
                    ? Enumerable.Range(0, check_list!.Count).Any(i => check_list[i] == item.itemId && check_list_param![i] == item.rarity)
                : check_list?.Contains(item.itemId) == true;
            IconParts.BanType ban = HasRegulation
                ? GetIconPartsBanType(item, m_given.RegulationDetails, m_given.RegulationEffects, m_given.PartsUseCounts)
                : IconParts.BanType.Invalid;
            // A key enters the list with its first item, so it stands there once however many
            // follow.
            if (!m_item_info_dic.TryGetValue(key, out List<ItemInfo>? bucket))
            {
                m_item_info_dic[key] = bucket = [];
                m_sort_key_list.Add(key);
            }
            bucket.Add(
                is_part
                    ? new ItemInfo(
                        item.instanceItemId,
                        item.itemId,
                        item.rarity,
                        PitOf(item.instanceItemId),
                        GetAwakenedSkillRank(item),
                        is_checked,
                        ban
                    )
                    : new ItemInfo(item.itemId, item.rarity, is_checked, ban)
            );
        }
        // Has to wait for the loop to end, since the transplant order looks into the filled
        // buckets.
        OrderKeys();
        // A stored setting wins, by its caption or else by the view that suits its sorting.
        // Without one the present view stays, and a grid that has none yet takes the first of
        // DispTypes.
        if (m_given.Sorting?.GetSortInfo(SortSettingType) is { } info)
            m_select_disp_type = info.Caption ?? DispTypeForSort(info.Sort); // another category may be sorted otherwise
        else if (m_select_disp_type == ItemIconType.Invalid)
            m_select_disp_type = DispTypes[0];
    }

    /// <summary>
    /// Kinds left out here, such as Transplant, get BanType.Invalid, which SetupLineInfo ranks with
    /// what isn't banned.
    /// </summary>
    private bool HasRegulation =>
        m_select_type
            is SelectType.InventoryUnopened
                or SelectType.InventoryQiv
                or SelectType.TuneupQiv
                or SelectType.TraditionBase
                or SelectType.VisualBody
                or SelectType.VisualChassis
                or SelectType.InventoryGarage
                or SelectType.PairParts
                or SelectType.StyleAttribute;

    /// <summary>The machine that uses a part: the one on the table, if it does, before the others. While that is tuned, it is the build as
    /// it stands there that counts, saved or not: one of a pair that is on already could else be taken off by putting it on the other side.
    /// </summary>
    private int PitOf(long instance_id)
    {
        // -1 stands for no machine: these kinds don't look for one, and without Pits there is
        // nowhere to look.
        if (
            m_select_type is SelectType.CustomizeReset or SelectType.RentalBody or SelectType.InventoryGarage
            || m_given.Pits is not { } pits
        )
            return -1;
        // The saved slots may lag behind the table, so the selected one is skipped among them.
        // With slot 0 selected, a part no longer on the table but saved in slots 0 and 2 gives 2;
        // one saved in slot 0 alone gives -1.
        if (m_tuned_machine is { } tuned)
            return tuned.machinePartsSettingList?.Exists(one => one.parts?.instanceId == instance_id) == true
                ? SelectMachineSlotIndex
                : (pits.DicQivInfo.GetValueOrDefault(instance_id) ?? [])
                    .Where(static slot => slot != SelectMachineSlotIndex)
                    .FirstOrDefault(-1);
        // Asks for the selected machine first, so that a part it shares with another machine is
        // shown as its own.
        int own = m_select_type is SelectType.TuneupQiv or SelectType.VisualBody or SelectType.VisualChassis
            ? pits.GetQivInfo(instance_id, SelectMachineSlotIndex)
            : -1;
        return own >= 0 ? own : pits.GetQivInfo(instance_id);
    }

    private IEnumerable<Item> Listed()
    {
        IEnumerable<Item> parts = UserDataHolder.ItemListParts,
            unopened = UserDataHolder.ItemListUnopenedParts;
        long basis = Param(0);
        // Empty stacks and ignored IDs are left for Fill to drop. DressUp lists things owned or
        // not, since its rows come from master data. Transplant leaves out the basis itself and
        // takes parts with a group above 0, narrowed to the group in Param(1) when that is above
        // 0. StyleAttribute gives nothing when the style has no attribute list. Kinds without an
        // arm, such as InventoryQiv, take the parts of the chosen category.
        return m_select_type switch
        {
            SelectType.InventoryUnopened => unopened.Where(item =>
                m_select_category < 0 ? ItemID.GetSubCategory(item.itemId) != SUB_CATEGORY_UNOPENED_KIT : IsOfCategory(item)
            ),
            SelectType.InventoryConsume or SelectType.InventoryTool => Loose(),
            SelectType.DressUp => (MasterDataHolder.Item?.Rows ?? [])
                .Where(row => ItemID.GetSubCategory(row.itemId) == m_select_category)
                .Select(static row => new Item { itemId = row.itemId, rarity = 1 }),
            SelectType.CustomizeReset => ResetMaterial(parts),
            SelectType.InventoryEvolution => UserDataHolder.ItemListEvolution.Where(item =>
                ItemTab.Of(ItemID.GetSubCategory(item.itemId)) == ItemTab.WILDCARDS
                    ? m_select_category == ItemTab.WILDCARDS
                    : IsOfCategory(item)
            ),
            SelectType.TraditionConsume => TraditionMaterial(parts, unopened, basis, (int)Param(1)),
            SelectType.Transplant => parts.Where(item =>
                item.instanceItemId != basis
                && IsOfCategory(item)
                && GetPartsTransplantGroup(item.itemId) is > 0 and var group
                && (Param(1) <= 0 || group == Param(1))
            ),
            SelectType.InventoryGarage => (GetItemDataListStorage(m_given.GarageNumber) ?? []).Where(IsOfCategory),
            SelectType.VisualBody or SelectType.RentalBody => parts.Where(static item =>
                PositionCategoryOf(item.itemId) == (int)PositionCategoryIndex.Body
            ),
            SelectType.VisualChassis => parts.Where(static item => PositionCategoryOf(item.itemId) == (int)PositionCategoryIndex.Chassis),
            SelectType.AwakeningBase => parts.Where(item => IsOfCategory(item) && CheckEnableAwakening(item.itemId)),
            SelectType.AwakeningConsume => AwakeningMaterial(parts, unopened, basis),
            SelectType.PairParts => parts.Where(item =>
                IsOfCategory(item)
                && MenuPitboxManager.CheckEquipParts((int)Param(0), item.instanceItemId, (int)Param(1), laser_parts_count_limit: -1)
            ),
            SelectType.StyleAttribute => GetStyleAttributeList(m_style) is not { } attributes
                ? []
                : parts.Where(item =>
                    item.rarity >= BEST_RARITY && IsOfCategory(item) && attributes.Contains(GetItemAttribute(item.itemId))
                ),
            _ => parts.Where(IsOfCategory),
        };
    }

    private IEnumerable<Item> Loose()
    {
        // The category decides which store is read; one outside these three lists nothing.
        IEnumerable<Item> source = GetCategory((int)m_select_category) switch
        {
            CATEGORY_KEY_ITEM => UserDataHolder.ItemListKeyItem,
            CATEGORY_CONSUME_ITEM => UserDataHolder.ItemListConsumeItem,
            CATEGORY_CUSTOMIZE_ITEM => UserDataHolder.ItemListCustomizeItem,
            _ => [],
        };
        // A store may feed several tabs, so the tab of each item is compared as well.
        return source.Where(item => ItemTab.Of(ItemID.GetSubCategory(item.itemId)) == m_select_category);
    }

    /// <summary>The same part again, no better and in no machine.</summary>
    private IEnumerable<Item> ResetMaterial(IEnumerable<Item> parts) =>
        UserDataHolder.ItemListParts.GetItemDataByInstanceID(m_select_category) is not { } basis
            ? []
            : parts.Where(item =>
                item.instanceItemId != basis.instanceItemId
                && item.itemId == basis.itemId
                && item.rarity <= basis.rarity
                && (m_given.Pits?.GetQivInfo(item.instanceItemId) ?? -1) < 0
            );

    private IEnumerable<Item> TraditionMaterial(IEnumerable<Item> parts, IEnumerable<Item> unopened, long basis, int slot)
    {
        // 0 when no such slot is found, and IsNew then lets all skills pass.
        int held = GetPartsBodySkillSlotList(basis)?.Find(one => one.slot == slot)?.bodySkillId ?? 0;
        bool IsNew(int skill) => held <= 0 || skill != held;
        // Owned bodies need a skill of at least 1. Unopened bodies and books go by the default
        // skill of their item ID.
        return m_select_category switch
        {
            SUB_CATEGORY_PARTS_BODY => parts.Where(item =>
                item.instanceItemId != basis
                && ItemID.GetSubCategory(item.itemId) == SUB_CATEGORY_PARTS_BODY
                && GetTraditionBodySkillId(item) is >= 1 and var skill
                && IsNew(skill)
            ),
            SUB_CATEGORY_UNOPENED_BODY => unopened.Where(item =>
                ItemID.GetSubCategory(item.itemId) == SUB_CATEGORY_UNOPENED_BODY && IsNew(GetDefaultBodySkillId(item.itemId))
            ),
            SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK => UserDataHolder.ItemListCustomizeItem.Where(item =>
                ItemID.GetSubCategory(item.itemId) == m_select_category && IsNew(GetDefaultBodySkillId(item.itemId))
            ),
            _ => [],
        };
    }

    private IEnumerable<Item> AwakeningMaterial(IEnumerable<Item> parts, IEnumerable<Item> unopened, long basis)
    {
        // Without a part to awaken, or with one that has no awakening group, nothing can serve as
        // material.
        if (UserDataHolder.ItemListParts.GetItemDataByInstanceID(basis) is not { } part || GetAwakeningGroup(part.itemId) <= 0)
            return [];
        // The arms for parts and unopened things don't test whether an item gives experience: Fill
        // drops those whose key is below 1.
        return m_select_category switch
        {
            CATEGORY_PARTS => parts.Where(item => item.instanceItemId != basis),
            CATEGORY_UNOPENED => unopened.Where(static item => ItemID.GetSubCategory(item.itemId) != SUB_CATEGORY_UNOPENED_KIT),
            STRENGTHEN_SOULS => UserDataHolder.ItemListCustomizeItem.Where(static item =>
                ItemID.GetSubCategory(item.itemId) == STRENGTHEN_SOULS
            ),
            _ => UserDataHolder.ItemListCustomizeItem.Where(static item =>
                ItemID.GetSubCategory(item.itemId) != STRENGTHEN_SOULS && CheckItemAwakeningSoul(item.itemId)
            ),
        };
    }

    private int GetSortKey(long instance_id, int item_id, int rarity)
    {
        switch (m_sort_key_type)
        {
            case TypePlate.SortKeyType.SortCategory:
                return GetSortCategory(GetSortId(item_id));
            case TypePlate.SortKeyType.SkillId:
                // Something without an instance has the default skill of its item ID; a part is
                // asked for the skill it would hand on.
                return instance_id < 1 ? GetDefaultBodySkillId(item_id) : GetTraditionBodySkillId(instance_id);
            case TypePlate.SortKeyType.TransplantGroup:
                return GetPartsTransplantGroup(item_id);
            case TypePlate.SortKeyType.YyMmDd:
                // 0 puts a stack that isn't found behind all dated ones, since days are listed
                // newest first.
                if (UserDataHolder.ItemListUnopenedParts.GetItemData(item_id, rarity) is not { } owned)
                    return 0;
                DateTime day = TimeUtility.ConvertLocalFromUnixTime(owned.obtainTime);
                // Year 2000, month 3, day 9 makes 20000309, so the order of the numbers is that of
                // the days, and one local day makes one group.
                return day.Year * 10000 + day.Month * 100 + day.Day;
            case TypePlate.SortKeyType.AwakeningExp:
                if (m_check_active_param is not { Count: >= 2 } || UserDataHolder.ItemListParts.GetItemDataByInstanceID(Param(0)) is null)
                    return 0;
                int type = GetAwakeningConsumeExpType((int)Param(1), instance_id, item_id, out int count);
                // Types 1 and 2 share one key and so one group at the top; the others are grouped
                // by the experience they give.
                return type is 1 or 2 ? SortKeyAwakeningConsumeItemMatch : GetAwakeningConsumeExp(type, count, 0);
            default:
                return 0;
        }
    }

    private void OrderKeys()
    {
        m_sort_key_list.Sort();
        // Newest day and greatest experience come first. Other keys stay ascending here.
        if (m_sort_key_type is TypePlate.SortKeyType.YyMmDd or TypePlate.SortKeyType.AwakeningExp)
            m_sort_key_list.Reverse();
        if (m_sort_key_type != TypePlate.SortKeyType.TransplantGroup)
            return;
        bool is_of_tyres = (PositionCategoryIndex)m_select_category is PositionCategoryIndex.TireF or PositionCategoryIndex.TireR;
        SortInfo? sorting = is_of_tyres ? m_given.Sorting?.GetSortInfo(SortSettingType) : null;
        bool is_by_diameter = sorting?.Sort == MenuSortSetting.ResultType.SortDiameter;
        // Negated values turn the order round: diameters 24 and 26 become -24 and -26, so 26 comes
        // first. The tie-breaks below turn with them.
        int way = is_by_diameter && sorting!.Order == MenuSortSetting.ResultType.OrderDescending ? -1 : 1;
        // false sorts before true, so groups of two or more stand in front whatever the sorting.
        // The key comes last and settles what is still equal.
        List<int> ordered =
        [
            .. m_sort_key_list
                .OrderBy(key => m_item_info_dic[key].Count < 2) // a single part has no partner
                .ThenBy(key => is_by_diameter ? way * GetDiameter(OneOf(key)) : 0)
                .ThenBy(key => way * GetSortCategory(GetSortId(OneOf(key))))
                .ThenBy(key => way * key),
        ];
        // The sorted copy is complete by now. A query not yet run would read the list after it was
        // emptied.
        m_sort_key_list.Clear();
        m_sort_key_list.AddRange(ordered);

        // The first item speaks for its whole group.
        int OneOf(int key) => m_item_info_dic[key][0].ItemId;
    }
}
