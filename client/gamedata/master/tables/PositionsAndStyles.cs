/*
 * Answers which machine positions depend on each other, which conditions apply to positions and
 * sorting, and which styles, combinations, effects and levels exist. Lookups pass a key to the
 * base's First or All, or wrap Body with a matcher. The combination and effect tables also
 * override adjustBody to sort each body's rows, and their group lookups rely on that order.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.GameData;

/// <summary>
/// The dependency query is lazy: it reads Rows again each time the result is enumerated, so copy
/// the result if it is needed more than once. It yields direct children only; going deeper takes
/// another call for each child.
/// </summary>
public sealed class MasterDataMachinePositionDependency : MasterDataBaseImpl<MachinePositionDependencyMaster>
{
    /// <summary>The positions whose parts sit on the part of this one.</summary>
    public IEnumerable<int> GetDependencyData(int position_id) =>
        Rows.Where(row => row.positionId == position_id).Select(row => row.childPositionId);
}

public sealed class MasterDataMachinePositionPropriety : MasterDataBaseImpl<MachinePositionProprietyMaster>
{
    public Enumerable<int, GroupIdMatcher> GetproprietyData(int group_id) => new(Body, group_id);

    public readonly struct GroupIdMatcher : IMatcher<int>
    {
        public bool IsMatched(in MachinePositionProprietyMaster data, int key) => data.proprietyGroupId == key;
    }
}

public sealed class MasterDataPositionCondition : MasterDataBaseImpl<PositionConditionMaster>
{
    public PositionConditionMaster? GetData(int id) => First(id, static (row, key) => row.positionConditionId == key);

    /// <summary>
    /// The id here is a group id, not the positionConditionId that GetData takes, though both are
    /// plain ints and the compiler can't tell them apart.
    /// </summary>
    public List<PositionConditionMaster> GetDataByGroupId(int id) => All(id, static (row, key) => row.positionGroupId == key);
}

public sealed class MasterDataSortCondition : MasterDataBaseImpl<SortConditionMaster>
{
    public SortConditionMaster? GetData(int id) => First(id, static (row, key) => row.sortConditionId == key);

    public Enumerable<int, GroupIdMatcher> GetDataByGroupId(int id) => new(Body, id);

    public readonly struct GroupIdMatcher : IMatcher<int>
    {
        public bool IsMatched(in SortConditionMaster data, int key) => data.sortGroupId == key;
    }
}

public sealed class MasterDataStyle : MasterDataBaseImpl<StyleMaster>
{
    public StyleMaster? GetData(int id) => First(id, static (row, key) => row.styleId == key);
}

public sealed class MasterDataStyleCombination : MasterDataBaseImpl<StyleCombinationMaster>
{
    public StyleCombinationMaster? GetData(int id) => First(id, static (row, key) => row.combinationId == key);

    /// <summary>Ascending by id.</summary>
    public List<StyleCombinationMaster> GetDataByGroupId(int id) => All(id, static (row, key) => row.combinationGroupId == key);

    /// <summary>
    /// Sorts by group first and by id within it: (2, 1), (1, 5), (1, 3) become (1, 3), (1, 5), (2,
    /// 1). Each body is sorted on its own, so the order holds within one body and not across
    /// several.
    /// </summary>
    protected override void adjustBody(BodyType body) =>
        body.data = [.. body.data.OrderBy(row => row.combinationGroupId).ThenBy(row => row.combinationId)];
}

public sealed class MasterDataStyleEffect : MasterDataBaseImpl<StyleEffectMaster>
{
    public StyleEffectMaster? GetData(int id) => First(id, static (row, key) => row.styleEffectId == key);

    /// <summary>Ascending by id.</summary>
    public List<StyleEffectMaster> GetDataByGroupId(int id) => All(id, static (row, key) => row.styleEffectGroupId == key);

    /// <summary>
    /// GetDataByGroupId has no sorting of its own, so its ascending order is lost if this step
    /// goes. The sorted rows form a new array that replaces body.data.
    /// </summary>
    protected override void adjustBody(BodyType body) =>
        body.data = [.. body.data.OrderBy(row => row.styleEffectGroupId).ThenBy(row => row.styleEffectId)];
}

public sealed class MasterDataStyleLevel : MasterDataBaseImpl<StyleLevelMaster>
{
    public StyleLevelMaster? GetData(int id) => First(id, static (row, key) => row.styleLevelId == key);

    public List<StyleLevelMaster> GetDataByGroupId(int id) => All(id, static (row, key) => row.styleLevelGroupId == key);
}
