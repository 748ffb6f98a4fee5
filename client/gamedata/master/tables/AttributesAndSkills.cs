/*
 * Tables of attributes and skills, searched by the ids in their rows. The lookups hand a key and a
 * test to the base class: First gives one row or null, All a list, and OfOneBody a list that may
 * be null. The tests are static and get the key as an argument, so a call creates no closure.
 * Where a table has both an id and a group id, the method's name tells which one it wants.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.GameData;

public sealed class MasterDataAttribute : MasterDataBaseImpl<AttributeMaster>
{
    public AttributeMaster? GetData(int id) => First(id, static (row, key) => row.attributeId == key);
}

public sealed class MasterDataAttributeClass : MasterDataBaseImpl<AttributeClassMaster>
{
    public AttributeClassMaster? GetData(int id) => First(id, static (row, key) => row.attributeClassId == key);
}

public sealed class MasterDataCombinationPoint : MasterDataBaseImpl<CombinationPointMaster>
{
    public CombinationPointMaster? GetData(int id) => First(id, static (row, key) => row.combinationPointId == key);
}

/// <summary>
/// The key is a calculation type, and GetData returns one row for it, even if several rows share
/// that type.
/// </summary>
public sealed class MasterDataAwakeningExp : MasterDataBaseImpl<AwakeningExpMaster>
{
    public AwakeningExpMaster? GetData(int calc_type) => First(calc_type, static (row, key) => row.calculationType == key);
}

public sealed class MasterDataAwakeningSkill : MasterDataBaseImpl<AwakeningSkillMaster>
{
    public AwakeningSkillMaster? GetData(int id) => First(id, static (row, key) => row.skillId == key);
}

public sealed class MasterDataAwakeningSkillTriggerEffect : MasterDataBaseImpl<AwakeningSkillTriggerEffectMaster>
{
    public AwakeningSkillTriggerEffectMaster? GetData(int id) => First(id, static (row, key) => row.skillTriggerEffectId == key);

    /// <summary>
    /// Unlike the lists that come from All, this one may be null, so test it before a loop. The key
    /// is the group's id; GetData above takes the id of a single row.
    /// </summary>
    public List<AwakeningSkillTriggerEffectMaster>? GetDataByGroupId(int group_id) =>
        OfOneBody(group_id, static (row, key) => row.skillTriggerEffectGroupId == key);
}

public sealed class MasterDataAwakeningSkillTrigger : MasterDataBaseImpl<AwakeningSkillTriggerMaster>
{
    public AwakeningSkillTriggerMaster? GetData(int id) => First(id, static (row, key) => row.skillTriggerId == key);

    public List<AwakeningSkillTriggerMaster>? GetDataByTriggerGroupId(int group_id) =>
        OfOneBody(group_id, static (row, key) => row.skillTriggerGroupId == key);
}

public sealed class MasterDataAwakeningSkillEffect : MasterDataBaseImpl<AwakeningSkillEffectMaster>
{
    public AwakeningSkillEffectMaster? GetData(int id) => First(id, static (row, key) => row.skillEffectId == key);

    /// <summary>
    /// Makes no list: the table's Body, which may be null, goes with the key to an Enumerable that
    /// picks rows by GroupIdMatcher.
    /// </summary>
    public Enumerable<int, GroupIdMatcher> GetDataByGroupId(int group_id) => new(Body, group_id);

    /// <summary>
    /// A struct, so that the runtime compiles the enumeration for exactly this test and can call it
    /// without boxing.
    /// </summary>
    public readonly struct GroupIdMatcher : IMatcher<int>
    {
        public bool IsMatched(in AwakeningSkillEffectMaster data, int key) => data.skillEffectGroupId == key;
    }
}

public sealed class MasterDataAwakeningStrengthenKit : MasterDataBaseImpl<AwakeningStrengthenKitMaster>
{
    public AwakeningStrengthenKitMaster? GetData(int skill_id) => First(skill_id, static (row, key) => row.skillId == key);

    /// <summary>
    /// Uses the same key as GetData, which gives only one of these rows. Take the list when a skill
    /// has several kits.
    /// </summary>
    public List<AwakeningStrengthenKitMaster> GetStrengthenList(int skill_id) => All(skill_id, static (row, key) => row.skillId == key);
}

public sealed class MasterDataAwakeningStrengthenKitLevel : MasterDataBaseImpl<AwakeningStrengthenKitLevelMaster>
{
    public AwakeningStrengthenKitLevelMaster? GetData(int id) => First(id, static (row, key) => row.awakeningLevelId == key);

    /// <summary>
    /// The rows that share one awakeningLevelId; that id names a set of rows here, and GetData
    /// picks a single one from it.
    /// </summary>
    public List<AwakeningStrengthenKitLevelMaster> GetStrengthenLevelList(int awakening_level_id) =>
        All(awakening_level_id, static (row, key) => row.awakeningLevelId == key);
}

public sealed class MasterDataItemAwakeningSoulParam : MasterDataBaseImpl<ItemAwakeningSoulParamMaster>
{
    public ItemAwakeningSoulParamMaster? GetData(int item_id) => First(item_id, static (row, key) => row.itemId == key);
}

public sealed class MasterDataBodySkill : MasterDataBaseImpl<BodySkillMaster>
{
    /// <summary>The skill of a tradition book; by its own id see below.</summary>
    public BodySkillMaster? GetData(int id) => First(id, static (row, key) => row.traditionItemId == key);

    /// <summary>
    /// The two ids of a row are both ints: one with traditionItemId 700 and bodySkillId 7 is found
    /// here by 7 and in GetData by 700.
    /// </summary>
    public BodySkillMaster? GetDataByBodySkillId(int body_skill_id) => First(body_skill_id, static (row, key) => row.bodySkillId == key);
}

public sealed class MasterDataBodySkillEffect : MasterDataBaseImpl<BodySkillEffectMaster>
{
    /// <summary>
    /// In spite of its plain name the id is that of a group, as in GetDataByGroupId; this gives one
    /// effect of the group and the other method all of them.
    /// </summary>
    public BodySkillEffectMaster? GetData(int id) => First(id, static (row, key) => row.bodySkillEffectGroupId == key);

    public List<BodySkillEffectMaster> GetDataByGroupId(int id) => All(id, static (row, key) => row.bodySkillEffectGroupId == key);
}
