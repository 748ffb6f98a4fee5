/*
 * Decides which items of a list are shown and in what order. Apply runs each item through
 * CheckFilter and sorts the survivors with Compare, both driven by the SortInfo that the dialog or
 * CreateDefaultSortInfo filled. CheckFilter turns an item's properties into ResultType numbers and
 * looks for them in the filter. Compare goes by the chosen key and falls back to CompareRarity on
 * a tie, while SortObtain has its own path in CompareObtained. SortStatus stands apart: it ranks
 * two parts by one race parameter and uses no setting.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Narrowing and sorting itself.
public static partial class MenuSortSetting
{
    /// <summary>Whether an item is shown: each group of buttons must have the one that fits it.</summary>
    /// <param name="id">A part's instance id for lists of owned parts, else an item id.</param>
    /// <param name="flag_storage">Owned parts are looked up in the storage.</param>
    /// <param name="style_master">The machine's style, for tune-up lists.</param>
    public static bool CheckFilter(
        long id,
        int rarity,
        MenuType menu_type,
        List<ResultType>? filter_list,
        bool flag_storage = false,
        StyleMaster? style_master = null
    )
    {
        // No filter shows everything; an empty one hides whatever the cases below test.
        if (filter_list is null)
            return true;
        switch (menu_type)
        {
            case MenuType.SortQiv or MenuType.SortQivDiameter or MenuType.SortTuneup or MenuType.SortTuneupDiameter:
                bool is_tune_up = menu_type is MenuType.SortTuneup or MenuType.SortTuneupDiameter;
                // Tune-up lists look only among the player's parts, even when flag_storage is set.
                // A part that isn't found is hidden.
                Item? parts =
                    flag_storage && !is_tune_up
                        ? MenuUtility.GetItemDataStorage(id)
                        : UserDataHolder.ItemListParts.GetItemDataByInstanceID(id);
                // Buttons within a group are alternatives, while the groups must all agree. A part
                // with attribute 5 and mark 3 needs both 12 (7 + 5) and 35 (32 + 3) in the filter.
                return parts is not null
                    && filter_list.Contains(AttributeOf(parts.itemId))
                    && filter_list.Contains(ResultType.FilterFavoriteNone + MenuUtility.ConvStatusToFavoriteIndex(parts.status))
                    && (
                        !is_tune_up
                        || filter_list.Contains(
                            IsInCombination(parts.itemId, style_master)
                                ? ResultType.FilterStyleComboTarget
                                : ResultType.FilterStyleComboNotTarget
                        )
                    );
            case MenuType.SortUnopened or MenuType.SortUnopenedDiameter:
                return filter_list.Contains(AttributeOf((int)id));
            case MenuType.SortUnopenedAwakeningConsume:
                // Rarity 3 becomes 0 + 3 - 1 = 2. It has to lie between 1 and 7, since 8 would
                // give 7, which is FilterAttribute0.
                return filter_list.Contains(AttributeOf((int)id)) && filter_list.Contains(ResultType.FilterRarity1 + rarity - 1);
            case MenuType.SortColor:
                // No family means that the item shows whatever is ticked. A paint that the table
                // lacks and whose number within the split is 23 gives 44 + 2 - 1 = 45, red.
                return ColorFamilyOf((int)id) is not { } family || filter_list.Contains(family);
            // An item without a type fails the guard and reaches the default case, so it shows.
            // Types count from 1 here: 1 becomes 62, official games, and 10 becomes 71, UGC.
            case MenuType.FilterTrophy when FilterTypeOf((int)id) is > 0 and var type:
                return filter_list.Contains(ResultType.FilterTrophyTypeOfficialGames + type - 1)
                    && filter_list.Contains(
                        UserDataHolder.ItemList.GetItemQuantity((int)id) > 0 ? ResultType.FilterAcquired : ResultType.FilterUnacquired
                    );
            case MenuType.FilterMyPlate when FilterTypeOf((int)id) is > 0 and var type:
                return filter_list.Contains(ResultType.FilterMyPlateTypeNormal + type - FIRST_PLATE_TYPE);
            // Reached by kinds without filter groups, such as DispQiv and SortDriver, and by
            // trophies and plates without a type.
            default:
                return true;
        }
    }

    /// <summary>As the announcer would call the paint; a number that the table lacks tells it by its tens. None for lights and for "as from
    /// the box": they always show.</summary>
    private static ResultType? ColorFamilyOf(int item_id) =>
        MenuUtility.GetDressUpColorId(item_id) < 1
            ? null
            : (BodyCharacter)ResourceUtility.GetCharacterColor(item_id) switch
            {
                BodyCharacter.INVALID => ResultType.FilterColorMono + item_id % RaceUtility.COLOR_ID_SPLIT / 10 - 1,
                BodyCharacter.Color_Red or BodyCharacter.Color_Pink => ResultType.FilterColorRed,
                BodyCharacter.Color_Orange or BodyCharacter.Color_Brown => ResultType.FilterColorOrange,
                BodyCharacter.Color_Yellow or BodyCharacter.Color_Gold => ResultType.FilterColorYellow,
                BodyCharacter.Color_Green => ResultType.FilterColorGreen,
                BodyCharacter.Color_Blue => ResultType.FilterColorBlue,
                BodyCharacter.Color_Violet => ResultType.FilterColorPurple,
                _ => ResultType.FilterColorMono,
            };

    /// <summary>
    /// The display type that belongs to FilterMyPlateTypeNormal; the others follow in the order of
    /// the enum, so 54 becomes 72 + 3 = 75, special.
    /// </summary>
    private const int FIRST_PLATE_TYPE = 51;

    /// <summary>
    /// Attribute 0 lands on FilterAttribute0 itself, the button for none.
    /// </summary>
    private static ResultType AttributeOf(int item_id) => ResultType.FilterAttribute0 + MenuUtility.GetItemAttribute(item_id);

    /// <summary>
    /// A missing table or row counts as type 0, which the callers' guards take as no type.
    /// </summary>
    private static int FilterTypeOf(int item_id) =>
        MasterDataHolder.MasterDataItemUserDisplayParam?.GetData(item_id)?.userDisplayFilterType ?? 0;

    /// <summary>
    /// The style's combinations are kept by sort category, so the item is first led from its sort
    /// id to its category.
    /// </summary>
    private static bool IsInCombination(int item_id, StyleMaster? style) =>
        MenuUtility.GetStyleComboDataBySortCategory(style, MenuUtility.GetSortCategory(MenuUtility.GetSortId(item_id))) is not null;

    /// <summary>A list as its setting wants it.</summary>
    public static List<MenuUtility.ItemInfo> Apply(
        IEnumerable<MenuUtility.ItemInfo> items,
        MenuType menu_type,
        SortInfo info,
        bool flag_storage = false,
        StyleMaster? style_master = null
    )
    {
        // Must name the same kinds as the first case of CheckFilter, which reads the id as an
        // instance id; the other cases take it as an item id.
        bool is_by_instance =
            menu_type is MenuType.SortQiv or MenuType.SortQivDiameter or MenuType.SortTuneup or MenuType.SortTuneupDiameter;
        List<MenuUtility.ItemInfo> shown =
        [
            .. items.Where(item =>
                CheckFilter(is_by_instance ? item.InstanceId : item.ItemId, item.Rarity, menu_type, info.Filter, flag_storage, style_master)
            ),
        ];
        // List.Sort doesn't keep the order of equal items. Compare therefore ends at the instance
        // id, so that copies of one item still have a settled order. The caller's sequence is left
        // alone.
        shown.Sort((left, right) => Compare(left, right, info.Sort, info.Order));
        return shown;
    }

    /// <summary>Below 0: the left one stands first.</summary>
    public static int Compare(MenuUtility.ItemInfo left, MenuUtility.ItemInfo right, ResultType sort, ResultType order)
    {
        // Any order but OrderDescending counts as ascending, Invalid included.
        int sign = order == ResultType.OrderDescending ? -1 : 1;
        // Has to leave before the sign is applied to everything: items that the player lacks stay
        // last in both orders.
        if (sort == ResultType.SortObtain)
            return CompareObtained(left, right, sign);
        if (sort == ResultType.SortFavorite && MarkOf(left) > 0 != MarkOf(right) > 0)
            return MarkOf(left) > 0 ? -1 : 1; // they are what the player looks for, whatever the order
        // SortRarity has no case of its own: it gives 0 and is decided by CompareRarity, as are
        // unknown keys and Invalid.
        int result = sort switch
        {
            ResultType.SortCustomizeLevel => MenuUtility
                .GetUpgradeLevel(Data(left)?.customizeList)
                .CompareTo(MenuUtility.GetUpgradeLevel(Data(right)?.customizeList)),
            ResultType.SortFavorite => MarkOf(left).CompareTo(MarkOf(right)),
            ResultType.SortQuantity => (Data(left)?.quantity ?? 0).CompareTo(Data(right)?.quantity ?? 0),
            ResultType.SortDiameter => MenuUtility.GetDiameter(left.ItemId).CompareTo(MenuUtility.GetDiameter(right.ItemId)),
            ResultType.SortColor => (left.ItemId % RaceUtility.COLOR_ID_SPLIT).CompareTo(right.ItemId % RaceUtility.COLOR_ID_SPLIT),
            ResultType.SortItemId => left.ItemId.CompareTo(right.ItemId),
            _ => 0,
        };
        // The sign also turns the tie-break. Descending puts the higher rarity first and, of two
        // copies, the one with a negative Pit; ascending reverses both.
        return sign * (result != 0 ? result : CompareRarity(left, right));
    }

    /// <summary>
    /// Null when there is no such item, so callers supply their own fallback. It is looked up anew
    /// for each comparison.
    /// </summary>
    private static Item? Data(MenuUtility.ItemInfo item) => MenuUtility.GetItemData(item.ItemId, item.Rarity, item.InstanceId);

    /// <summary>Of two that are alike, the one that no machine uses is the better choice.</summary>
    private static int CompareRarity(MenuUtility.ItemInfo left, MenuUtility.ItemInfo right) =>
        (left.Rarity, left.ItemId, left.Pit < 0, left.InstanceId).CompareTo((right.Rarity, right.ItemId, right.Pit < 0, right.InstanceId));

    private static int MarkOf(MenuUtility.ItemInfo item) => MenuUtility.ConvStatusToFavoriteIndex(Data(item)?.status ?? 0);

    /// <summary>What the player doesn't have comes last, whatever the order.</summary>
    private static int CompareObtained(MenuUtility.ItemInfo left, MenuUtility.ItemInfo right, int sign)
    {
        Item? a = Data(left);
        Item? b = Data(right);
        // Returned without the sign, so the item without data goes behind the other in either
        // order. If both lack data, rarity decides, ascending.
        if (a is null || b is null)
            return a is null && b is null ? CompareRarity(left, right)
                : a is null ? 1
                : -1;
        int result = a.obtainTime.CompareTo(b.obtainTime);
        // Descending puts the latest first: times 200 and 100 compare as 1, and the sign makes it
        // -1, so the left one leads.
        return sign * (result != 0 ? result : CompareRarity(left, right));
    }

    /// <summary>The better value of one race parameter stands first: automatic setting picks by it.</summary>
    public static int SortStatus(Item? left, Item? right, ItemRaceParamUnitsMaster? unit)
    {
        // Anything missing gives 0, no preference.
        if (
            left is null
            || right is null
            || unit is null
            || MasterDataHolder.ItemRaceParam?.GetItemRaceParam(left.itemId) is not { } a
            || MasterDataHolder.ItemRaceParam.GetItemRaceParam(right.itemId) is not { } b
        )
            return 0;
        // Right is compared with left, so the higher value leads: with 30 on the left and 50 on
        // the right the result is above 0 and the right one goes first. Each part's customizing
        // and dress-up count towards its value.
        return StatusUtility
            .GetStatusCorrectionNum(b, unit, right.customizeList, right.dressUpList)
            .CompareTo(StatusUtility.GetStatusCorrectionNum(a, unit, left.customizeList, left.dressUpList));
    }
}
