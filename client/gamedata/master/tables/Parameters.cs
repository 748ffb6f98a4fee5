/*
 * Gives typed lookups over the tables of item parameters, race parameters and skills. Each class
 * binds MasterDataBaseImpl to one row type and decides which column a key is compared with; Body,
 * Rows, First and All come from that base. Lookups of a single row can give null, so callers have
 * to check. Those for several rows either build a List or pair Body with a key and a matcher
 * struct that decides which rows belong. The classes add no fields of their own.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.GameData;

public sealed class MasterDataItemPartsParam : MasterDataBaseImpl<ItemPartsParamMaster>
{
    /// <summary>
    /// A static lambda can't capture item_id, so the key travels as an argument and no closure is
    /// allocated per call. The other First and All lookups here keep to the same pattern.
    /// </summary>
    public ItemPartsParamMaster? GetItemData(int item_id) => First(item_id, static (row, key) => row.itemId == key);
}

public sealed class MasterDataItemPartsAwakeningParam : MasterDataBaseImpl<ItemPartsAwakeningParamMaster>
{
    public ItemPartsAwakeningParamMaster? GetData(int id) => First(id, static (row, key) => row.itemId == key);
}

public sealed class MasterDataItemRaceParam : MasterDataBaseImpl<ItemRaceParamMaster>
{
    public ItemRaceParamMaster? GetItemRaceParam(int item_id) => First(item_id, static (row, key) => row.itemId == key);
}

public sealed class MasterDataItemRaceParamUnits : MasterDataBaseImpl<ItemRaceParamUnitsMaster>
{
    /// <summary>
    /// The type of the argument picks the overload and with it the column: a string is compared
    /// with raceParam, an int with paramUnitsId. Strings are compared ordinally, so case counts.
    /// </summary>
    public ItemRaceParamUnitsMaster? GetItemRaceParamUnits(string race_param) =>
        First(race_param, static (row, key) => row.raceParam == key);

    public ItemRaceParamUnitsMaster? GetItemRaceParamUnits(int units_id) => First(units_id, static (row, key) => row.paramUnitsId == key);

    /// <summary>Nothing while there is no table.</summary>
    public List<ItemRaceParamUnitsMaster>? GetDataList() => Body is null ? null : [.. Rows];
}

public sealed class MasterDataItemRaceParamBasic : MasterDataBaseImpl<ItemRaceParamBasicMaster>
{
    public ItemRaceParamBasicMaster? GetData(int id) => First(id, static (row, key) => row.raceBasicParamId == key);
}

public sealed class MasterDataItemRaceParamGroup : MasterDataBaseImpl<ItemRaceParamGroupMaster>
{
    /// <summary>
    /// Tests the same column as GetDataByBasicParamId. If three rows share a basic id, this gives a
    /// single one of them and the list gives all three.
    /// </summary>
    public ItemRaceParamGroupMaster? GetData(int id) => First(id, static (row, key) => row.raceBasicParamId == key);

    public List<ItemRaceParamGroupMaster> GetDataByBasicParamId(int basic_param_id) =>
        All(basic_param_id, static (row, key) => row.raceBasicParamId == key);
}

public sealed class MasterDataItemRaceParamBasicMachineRank : MasterDataBaseImpl<ItemRaceParamBasicMachineRankMaster>
{
    public ItemRaceParamBasicMachineRankMaster? GetData(int id) => First(id, static (row, key) => row.raceBasicParamId == key);

    /// <summary>
    /// Builds no list. Body is handed on as it stands, which includes null while there is no table.
    /// </summary>
    public Enumerable<int, BasicParamIdMatcher> GetDataByBasicParamId(int basic_param_id) => new(Body, basic_param_id);

    /// <summary>
    /// As a struct type argument the matcher gets its own compiled code, so the runtime can inline
    /// the test instead of calling a delegate for each row.
    /// </summary>
    public readonly struct BasicParamIdMatcher : IMatcher<int>
    {
        public bool IsMatched(in ItemRaceParamBasicMachineRankMaster data, int key) => data.raceBasicParamId == key;
    }
}

public sealed class MasterDataItemRaceParamBasicPartsRank : MasterDataBaseImpl<ItemRaceParamBasicPartsRankMaster>
{
    public ItemRaceParamBasicPartsRankMaster? GetData(int id) => First(id, static (row, key) => row.raceBasicParamId == key);

    public List<ItemRaceParamBasicPartsRankMaster> GetDataByBasicParamId(int basic_param_id) =>
        All(basic_param_id, static (row, key) => row.raceBasicParamId == key);
}

public sealed class MasterDataItemRaceParamMachineRank : MasterDataBaseImpl<ItemRaceParamMachineRankMaster>
{
    public ItemRaceParamMachineRankMaster? GetData(string id) => First(id, static (row, key) => row.raceParam == key);

    public Enumerable<string, RaceParamMatcher> GetDataSetByRaceParam(string race_param) => new(Body, race_param);

    public readonly struct RaceParamMatcher : IMatcher<string>
    {
        public bool IsMatched(in ItemRaceParamMachineRankMaster data, string key) => data.raceParam == key;
    }
}

public sealed class MasterDataItemRaceParamPartsRank : MasterDataBaseImpl<ItemRaceParamPartsRankMaster>
{
    public ItemRaceParamPartsRankMaster? GetData(string id) => First(id, static (row, key) => row.raceParam == key);

    public Enumerable<string, RaceParamMatcher> GetDataSetByRaceParam(string race_param) => new(Body, race_param);

    public readonly struct RaceParamMatcher : IMatcher<string>
    {
        public bool IsMatched(in ItemRaceParamPartsRankMaster data, string key) => data.raceParam == key;
    }
}

public sealed class MasterDataItemRaceParamPositionCorrect : MasterDataBaseImpl<ItemRaceParamPositionCorrectMaster>
{
    public ItemRaceParamPositionCorrectMaster? GetData(int id) => First(id, static (row, key) => row.positionId == key);

    /// <summary>Fills the given list, so that nobody needs a new one for each position.</summary>
    public List<ItemRaceParamPositionCorrectMaster> GetDataByPositionId(
        int position_id,
        List<ItemRaceParamPositionCorrectMaster>? ret = null
    )
    {
        // A given list is filled in place and returned, so the result of an earlier call with the
        // same list changes too. A new one is made just for null.
        ret ??= [];
        // Without this the rows of the previous position would stay in front: two old rows and
        // three new ones would make five.
        ret.Clear();
        // Without a match the list stays empty; the result is never null.
        ret.AddRange(Rows.Where(row => row.positionId == position_id));
        return ret;
    }
}

public sealed class MasterDataSkill : MasterDataBaseImpl<SkillMaster>
{
    public SkillMaster? GetData(int id) => First(id, static (row, key) => row.skillId == key);

    /// <summary>
    /// Goes by raceParam, while GetData goes by skillId; the two keys aren't interchangeable.
    /// </summary>
    public Enumerable<string, RaceParamMatcher> GetDataSetFromRaceParam(string race_param) => new(Body, race_param);

    public readonly struct RaceParamMatcher : IMatcher<string>
    {
        public bool IsMatched(in SkillMaster data, string key) => data.raceParam == key;
    }
}
