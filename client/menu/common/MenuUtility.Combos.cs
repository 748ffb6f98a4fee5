/*
 * Finds the combinations of parts for which a style grants points and turns them into details for
 * the screen. A style leads through its combination group to rows, and each row leads on to a sort
 * group, which says what parts count, and to a point row with points and rank. Lookups by sort
 * category or part id answer for a single combination. GetStylePointEarninigCondition walks the
 * whole group, lists the parts behind each combination with how far the player has them, and adds
 * the synergies. Results are built anew from the tables and the player's lists on each call.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Combinations of parts that a style rewards.
public static partial class MenuUtility
{
    /// <summary>From this group on a combination asks for positions by name.</summary>
    public static readonly int ID_THRESHOLD_FOR_POSITION_INCLUDE = 500;

    /// <summary>As the player reads them: the best first.</summary>
    private static List<StyleCombinationMaster> CombosOf(StyleMaster style) =>
        [
            .. (MasterDataHolder.MasterDataStyleCombination?.GetDataByGroupId(style.combinationGroupId) ?? [])
                .OrderByDescending(combo => PointOf(combo)?.rank ?? 0)
                .ThenBy(combo => combo.positionGroupId),
        ];

    /// <summary>
    /// Null when there is no point row. The sorting then takes rank 0, the point lookup gives 0,
    /// and the detail builders give no detail.
    /// </summary>
    private static CombinationPointMaster? PointOf(StyleCombinationMaster combo) =>
        MasterDataHolder.MasterDataCombinationPoint?.GetData(combo.combinationPointId);

    /// <summary>
    /// Without the table the sequence is empty, so the combination matches no kind of part and
    /// lists no items.
    /// </summary>
    private static IEnumerable<int> SortIdsOf(StyleCombinationMaster combo) =>
        MasterDataHolder.MasterDataSortCondition is { } table ? table.GetDataByGroupId(combo.sortGroupId).Select(row => row.sortId) : [];

    /// <summary>
    /// Searches in the order of the table, not in the display order of CombosOf, and stops at the
    /// first match. A sort category found in two combinations of a style would therefore count for
    /// the earlier row only.
    /// </summary>
    public static StyleCombinationMaster? GetStyleComboDataBySortCategory(StyleMaster? style, int sort_category) =>
        style is null
            ? null
            : MasterDataHolder
                .MasterDataStyleCombination?.GetDataByGroupId(style.combinationGroupId)
                .Find(combo => SortIdsOf(combo).Any(sort => GetSortCategory(sort) == sort_category));

    /// <summary>
    /// Goes from the part to its sort, from there to the sort category, and so to the combination
    /// and its point row. 0 covers a part outside the combinations as well as a combination without
    /// a point row.
    /// </summary>
    public static int GetStyleComboStylePointByPartsId(StyleMaster? style, int parts_id) =>
        GetStyleComboDataBySortCategory(style, GetSortCategory(GetSortId(parts_id))) is { } combo ? PointOf(combo)?.acquirePoint ?? 0 : 0;

    private static string parseComboConditionString(StyleCombinationMaster? combo)
    {
        if (combo is null)
            return "";
        // The text key is made from the group id, so sort group 12 needs a text whose key ends in
        // _12.
        string sorts = TextTable.GetText("TEXT_ID_STYLE_SORT_CONDITION_GROUP_" + combo.sortGroupId);
        // The threshold itself already names positions: 499 gives the text with sorts and
        // quantity, 500 the one with the position in front. The arguments shift by one between the
        // two texts, so their placeholders don't mean the same.
        return combo.positionGroupId < ID_THRESHOLD_FOR_POSITION_INCLUDE
            ? TextTable.GetText("TEXT_ID_STYLE_COMBO_CONDITION_2", sorts, combo.quantity)
            : TextTable.GetText(
                "TEXT_ID_STYLE_COMBO_CONDITION_1",
                TextTable.GetText("TEXT_ID_STYLE_POSITION_CONDITION_GROUP_" + combo.positionGroupId),
                sorts,
                combo.quantity
            );
    }

    /// <summary>The combination that a kind of part belongs to, and its number on screen from 1; (0, null) for none.</summary>
    public static (int order, StyleComboCoditionDetail? detail) GetStyleComboCoditionDetailBySortCategory(
        StyleMaster? style,
        int sort_category
    )
    {
        if (GetStyleComboDataBySortCategory(style, sort_category) is not { } combo || PointOf(combo) is not { } point)
            return (0, null);
        // The number follows CombosOf, the order GetStylePointEarninigCondition also uses, so the
        // two agree on screen. Index 0 becomes 1, and a miss of -1 becomes 0. The style can't be
        // null here, because the lookup above finds nothing for a null style.
        return (
            CombosOf(style!).FindIndex(other => other.combinationId == combo.combinationId) + 1,
            Describe(combo, point, is_checked_equip: false)
        );
    }

    /// <summary>
    /// Leaves Items to the caller. IsCheckedEquip tells whether machine settings were given at all,
    /// not whether a part is fitted.
    /// </summary>
    private static StyleComboCoditionDetail Describe(StyleCombinationMaster combo, CombinationPointMaster point, bool is_checked_equip) =>
        new()
        {
            AcquirePoint = point.acquirePoint,
            Rank = point.rank,
            PositionGroupId = combo.positionGroupId,
            Quantity = combo.quantity,
            ComboCondition = parseComboConditionString(combo),
            IsCheckedEquip = is_checked_equip,
        };

    /// <summary>
    /// Lists parts by way of their unopened boxes, so a part shows up only if some box opens to it.
    /// HasState ends as 3 for fitted, 2 for owned, 1 for held only in a box and 0 for none.
    /// </summary>
    private static StyleComboCoditionDetail? getStyleComboCoditionDetail(
        StyleCombinationMaster? combo,
        List<MachinePartsSetting>? parts_settings
    )
    {
        if (combo is null || PointOf(combo) is not { } point)
            return null;
        StyleComboCoditionDetail detail = Describe(combo, point, parts_settings is not null);
        IEnumerable<ItemMaster> boxes = SortIdsOf(combo)
            .SelectMany(sort => MasterDataHolder.Item?.GetItemDataBySortId(sort) ?? [])
            .Where(item => item.category == CATEGORY_UNOPENED && !CheckDummyPartsItemId(item.itemId))
            .DistinctBy(item => item.itemId);
        foreach (ItemMaster box in boxes)
        {
            // Different boxes can open to the same part. The first one adds the entry; a later one
            // finds it and can only raise its state.
            int opened = ConvertUnopenedPartsIDtoPartsID(box.itemId);
            if (detail.Items.Find(item => item.Item?.itemId == opened) is not { } entry)
                detail.Items.Add(entry = Look(opened, parts_settings));
            // Boxes are counted by rarity, so rarities 1 to 7 are tried until one is held. Only
            // state 0 is raised, which keeps a box from hiding that the part is owned or fitted.
            if (
                entry.HasState == 0
                && Enumerable.Range(1, 7).Any(rarity => UserDataHolder.ItemListUnopenedParts.GetItemQuantity(box.itemId, rarity) > 0)
            )
                entry.HasState = 1;
        }
        detail.Items = [.. detail.Items.OrderByDescending(item => item.HasState).ThenBy(item => item.Item?.itemId)];
        return detail;
    }

    private static StyleComboCoditionDetail.ComboCoditionItem Look(int parts_id, List<MachinePartsSetting>? parts_settings)
    {
        // Visual positions don't count, and the same part in two other positions gives 2. Without
        // settings the count is 0, so the state rests on the player's items alone.
        int fitted = parts_settings?.Count(setting => !IsVisualPartsPosition(setting.positionId) && setting.parts?.partsId == parts_id)
            ?? 0;
        return new()
        {
            Item = MasterDataHolder.Item?.GetItemData(parts_id),
            Quantity = fitted,
            HasState =
                fitted > 0 ? 3
                : UserDataHolder.ItemList.GetItemQuantity(parts_id) > 0 ? 2
                : 0,
        };
    }

    /// <summary>All ways to earn points for a style, with what a machine has of them.</summary>
    public static StylePointEarninigCondition? GetStylePointEarninigCondition(
        StyleMaster? style,
        List<MachinePartsSetting>? parts_settings = null
    )
    {
        if (style is null)
            return null;
        List<Synergy> fitted = getStyleSynergyByMachineSetting(style, parts_settings),
            offered = getStyleSynergy(style);
        // The offered synergies are the ones shown; the machine's list only lends its counts. An
        // attribute the machine doesn't have is set to 0.
        foreach (Synergy synergy in offered)
            synergy.Count = fitted.Find(found => found.Attribute == synergy.Attribute)?.Count ?? 0;
        return new StylePointEarninigCondition
        {
            ComboConditions = [.. CombosOf(style).Select(combo => getStyleComboCoditionDetail(combo, parts_settings))],
            Synergys = offered,
        };
    }
}
