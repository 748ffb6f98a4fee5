/*
 * Gathers the master tables into one MachineTables and keeps rank bands by category group and
 * parameter, so that repeated redraws need not search again. Tables reads everything on first use,
 * but keeps the result only once the unit and race parameter tables have rows; until then each
 * access reads afresh. GetPartsParamRankList has its own cache with a similar rule. Neither cache
 * is ever emptied here, so tables that change later are not noticed by this object.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

/// <summary>The master tables as the status screens ask for them, indexed once: every redraw needs every parameter of every part.</summary>
public sealed class StatusFlyweight
{
    /// <summary>
    /// The key holds the item's own group even when the list under it was taken from group 0.
    /// </summary>
    private readonly Dictionary<(int Group, string Param), List<ItemRaceParamPartsRankMaster>> m_rank_lists = [];
    private MachineTables? m_tables;

    /// <summary>What values are computed from, the same on the server.</summary>
    public MachineTables Tables
    {
        get
        {
            if (m_tables is not null)
                return m_tables;
            MachineTables tables = Read();
            // Only these two tables decide whether the set is kept. Another table that is still
            // empty at that moment stays empty in the kept set.
            if (tables.Units.Count > 0 && tables.RaceParams.Count > 0)
                m_tables = tables; // else the tables are still to come
            return tables;
        }
    }

    public IReadOnlyList<CustomizeEffectMaster> GetEffectList(int customize_id, int result_id) =>
        [.. Tables.CustomizeEffects(customize_id, result_id)];

    /// <summary>The rank bands of a parameter for an item's kind; those for all kinds when it has none of its own.</summary>
    public IReadOnlyList<ItemRaceParamPartsRankMaster> GetPartsParamRankList(int item_id, string param_name)
    {
        // An unknown item, or an item table that is not there yet, gives an empty list and leaves
        // the cache alone.
        if (MasterDataHolder.Item?.GetItemData(item_id) is not { } item)
            return [];
        int group = StatusUtility.CategoryGroup(item.subCategory);
        if (m_rank_lists.TryGetValue((group, param_name), out List<ItemRaceParamPartsRankMaster>? known))
            return known;
        ItemRaceParamPartsRankMaster[] rows = MasterDataHolder.ItemRaceParamPartsRank is { } table
            ? [.. table.GetDataSetByRaceParam(param_name)]
            : [];
        List<ItemRaceParamPartsRankMaster> list = [.. rows.Where(row => row.categoryGroupId == group)];
        // If group 3 has no rows for this parameter, the rows of group 0 serve it. An item already
        // in group 0 has nothing further to fall back on.
        if (list.Count == 0 && group != 0)
            list = [.. rows.Where(row => row.categoryGroupId == 0)];
        // No rows at all may mean the table is still to come, so that result is not remembered.
        // Once the parameter has rows, even an empty list for this group is kept.
        if (rows.Length > 0)
            m_rank_lists[(group, param_name)] = list;
        return list;
    }

    public IReadOnlyList<ItemRaceParamUnitsMaster> GetBasicParamList() => StatusUtility.GetBasicParamMasterList();

    private static MachineTables Read() =>
        new()
        {
            Units = Rows(MasterDataHolder.ItemRaceParamUnits),
            RaceParams = Rows(MasterDataHolder.ItemRaceParam),
            PositionCorrects = Rows(MasterDataHolder.MasterDataItemRaceParamPositionCorrect),
            Basics = Rows(MasterDataHolder.MasterDataItemRaceParamBasic),
            BasicGroups = Rows(MasterDataHolder.MasterDataItemRaceParamGroup),
            CustomizeEffectRows = Rows(MasterDataHolder.CustomizeEffect),
            DressUpEffects = Rows(MasterDataHolder.DressUpEffect),
            BodySkills = Rows(MasterDataHolder.BodySkill),
            BodySkillEffectRows = Rows(MasterDataHolder.MasterDataBodySkillEffect),
            BodyParams = Rows(MasterDataHolder.ItemBodyParam),
            PartsParams = Rows(MasterDataHolder.ItemPartsParam),
            Items = Rows(MasterDataHolder.Item),
            Attributes = Rows(MasterDataHolder.MasterDataAttribute),
            AttributeClasses = Rows(MasterDataHolder.MasterDataAttributeClass),
            Styles = Rows(MasterDataHolder.MasterDataStyle),
            StyleEffects = Rows(MasterDataHolder.MasterDataStyleEffect),
            StyleLevels = Rows(MasterDataHolder.MasterDataStyleLevel),
            StyleCombinations = Rows(MasterDataHolder.MasterDataStyleCombination),
            CombinationPoints = Rows(MasterDataHolder.MasterDataCombinationPoint),
            SortConditions = Rows(MasterDataHolder.MasterDataSortCondition),
        };

    /// <summary>
    /// A missing table becomes an empty list, so users of MachineTables need no null checks. The
    /// list is new, but it holds the table's own row objects.
    /// </summary>
    private static List<T> Rows<T>(MasterDataBaseImpl<T>? table)
        where T : class, new() => [.. table?.Rows ?? []];
}
