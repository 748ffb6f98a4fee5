/*
 * Answers what skills an awakened part carries and how much experience a material gives to one of
 * them. Most questions are first turned into a list of AwakeningSkillSlot: an instance id of 1 or
 * more leads to the owned part, and a lower one to the master data of an unopened box. Checks,
 * ranks, ids and levels are then read from that list or from the box's default skills. For feeding
 * a skill, GetAwakeningConsumeExpType classifies the material, and its result and count go into
 * GetAwakeningConsumeExp. The methods keep no state; they read the master tables and the player's
 * items.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Awakening;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Awakened parts carry skills of their own.
public static partial class MenuUtility
{
    public static ItemPartsAwakeningParamMaster? GetItemPartsAwakeningParamMaster(int item_id) =>
        MasterDataHolder.MasterDataItemPartsAwakeningParam?.GetData(item_id);

    /// <summary>By instance, or by the box's id when there is none.</summary>
    public static List<AwakeningSkillSlot>? GetAwakenedSkillSlotList(long parts_instance_id, int item_id, bool is_storage_list = false) =>
        parts_instance_id < 1
            ? GetAwakenedSkillSlotList(GetItemUnopendedPartsParamMaster(item_id))
            : GetAwakenedSkillSlotList(GetItemDataParts(parts_instance_id, is_storage_list));

    /// <summary>What the part has, then empty slots up to what it can have.</summary>
    public static List<AwakeningSkillSlot>? GetAwakenedSkillSlotList(Item? parts)
    {
        if (parts is null)
            return null;
        int category = ItemID.GetCategory(parts.itemId);
        // A box has no skills of its own yet, so its slots come from the master data.
        if (category == CATEGORY_UNOPENED)
            return GetAwakenedSkillSlotList(GetItemUnopendedPartsParamMaster(parts.itemId));
        // Null, not an empty list, tells that this kind of part has no awakening data.
        return category == CATEGORY_PARTS && GetItemPartsAwakeningParamMaster(parts.itemId) is not null
            ? GetAwakenedSkillSlotList(parts.awakeningSkillList, parts.itemId)
            : null;
    }

    /// <summary>These skills, then empty slots up to what such a part can have.</summary>
    public static List<AwakeningSkillSlot> GetAwakenedSkillSlotList(List<AwakeningSkillSlot> skills, int parts_id)
    {
        // A new list, so that the empty slots added below don't end up in the part's own list. The
        // slot objects themselves are shared with it.
        List<AwakeningSkillSlot> slots = [.. skills];
        // With two skills and a maximum of four, slots 2 and 3 are added. Skills beyond the
        // maximum are kept, and a part without data gets no empty slots.
        for (int most = GetItemPartsAwakeningParamMaster(parts_id)?.skillSlotMax ?? 0; slots.Count < most; )
            slots.Add(new AwakeningSkillSlot { slot = slots.Count });
        return slots;
    }

    public static List<AwakeningSkillSlot>? GetAwakenedSkillSlotList(ItemUnopenedPartsParamMaster? unopened)
    {
        if (unopened is null)
            return null;
        // The maximum is recorded for the part inside, so the box's id is converted first.
        int most = GetItemPartsAwakeningParamMaster(ConvertUnopenedPartsIDtoPartsID(unopened.itemId))?.skillSlotMax ?? 0;
        // With a maximum of three and one default skill, slot 0 holds that skill at level 1 and
        // slots 1 and 2 are empty. Default skills beyond the maximum are left out.
        return
        [
            .. Enumerable
                .Range(0, most)
                .Select(i =>
                    i < unopened.defaultSkillIdList.Count
                        ? new AwakeningSkillSlot
                        {
                            slot = i,
                            skillId = unopened.defaultSkillIdList[i],
                            skillLevel = 1,
                        }
                        : new AwakeningSkillSlot { slot = i }
                ),
        ];
    }

    /// <summary>
    /// This asks for the part with is_storage_list set, whereas GetAwakenedSkillSlotList leaves it
    /// off unless told otherwise.
    /// </summary>
    public static bool CheckAwakened(long parts_instance_id, int item_id) =>
        parts_instance_id < 1
            ? CheckAwakened(GetItemUnopendedPartsParamMaster(item_id))
            : CheckAwakened(GetItemDataParts(parts_instance_id, is_storage_list: true));

    /// <summary>
    /// Padded slots have skill id 0, so a list of only empty slots doesn't count as awakened.
    /// </summary>
    public static bool CheckAwakened(List<AwakeningSkillSlot>? slots) => slots?.Exists(slot => slot.skillId > 0) ?? false;

    public static bool CheckAwakened(ItemUnopenedPartsParamMaster? unopened) => unopened is { defaultSkillIdList.Count: > 0 };

    public static bool CheckAwakened(Item? parts) => CheckAwakened(GetAwakenedSkillSlotList(parts));

    /// <summary>
    /// Goes by the number of entries, not by their skill ids.
    /// </summary>
    public static bool CheckAwakened(MachineParts? parts) => parts is { awakeningSkillList.Count: > 0 };

    /// <summary>The highest rank among the skills; -1 without any.</summary>
    public static int GetAwakenedSkillRank(long parts_instance_id, int item_id) =>
        parts_instance_id < 1
            ? GetAwakenedSkillRank(GetItemUnopendedPartsParamMaster(item_id))
            : GetAwakenedSkillRank(GetAwakenedSkillSlotList(parts_instance_id, item_id));

    public static int GetAwakenedSkillRank(List<AwakeningSkillSlot>? slots) => HighestRank(slots?.Select(slot => slot.skillId));

    public static int GetAwakenedSkillRank(ItemUnopenedPartsParamMaster? unopened) => HighestRank(unopened?.defaultSkillIdList);

    public static int GetAwakenedSkillRank(Item? parts) => GetAwakenedSkillRank(GetAwakenedSkillSlotList(parts));

    public static int GetAwakenedSkillRank(MachineParts? parts) => GetAwakenedSkillRank(parts?.awakeningSkillList);

    /// <summary>
    /// Skills without a master row come out as null and are dropped by OfType. Ranks 1 and 3 give
    /// 3; when nothing is left, the default keeps Max from throwing and gives -1.
    /// </summary>
    private static int HighestRank(IEnumerable<int>? skills) =>
        (skills ?? [])
            .Select(skill => MasterDataHolder.MasterDataAwakeningSkill?.GetData(skill))
            .OfType<AwakeningSkillMaster>()
            .Select(row => row.skillRank)
            .DefaultIfEmpty(-1)
            .Max();

    /// <summary>
    /// A box is judged by the part that it holds.
    /// </summary>
    public static bool CheckEnableAwakening(int item_id) =>
        item_id > 0 && GetItemPartsAwakeningParamMaster(ConvertUnopenedPartsIDtoPartsID(item_id)) is { skillSlotMax: > 0 };

    /// <summary>The group whose skills a part can have, or to which a soul's skill belongs.</summary>
    public static int GetAwakeningGroup(int item_id) =>
        ItemID.GetCategory(item_id) switch
        {
            CATEGORY_PARTS or CATEGORY_UNOPENED => GetItemPartsAwakeningParamMaster(ConvertUnopenedPartsIDtoPartsID(item_id))?.skillGroupId
                ?? 0,
            CATEGORY_CUSTOMIZE_ITEM when CheckItemAwakeningSoul(item_id) => MasterDataHolder.MasterDataItemAwakeningSoulParam?.GetData(
                item_id
            )
                is { } soul
                ? MasterDataHolder.MasterDataAwakeningSkill?.GetData(soul.skillId)?.skillGroupId ?? 0
                : 0,
            _ => 0,
        };

    /// <summary>
    /// Reads only the first body that has any rows, then keeps those of the group. A missing table
    /// gives an empty list.
    /// </summary>
    public static List<AwakeningSkillMaster> GetAwakeningSkillDataList(int awakening_group_id) =>
        [
            .. (MasterDataHolder.MasterDataAwakeningSkill?.Body?.FirstOrDefault(body => body.data.Length > 0)?.data ?? []).Where(row =>
                row.skillGroupId == awakening_group_id
            ),
        ];

    public static int GetAwakeningId(long parts_instance_id, int item_id, int slot_index) =>
        GetAwakeningId(GetAwakenedSkillSlotList(parts_instance_id, item_id), slot_index);

    public static int GetAwakeningId(Item? parts, int slot_index) => GetAwakeningId(GetAwakenedSkillSlotList(parts), slot_index);

    /// <summary>
    /// Matches the slot's own number, not its place in the list. Both an empty slot and a missing
    /// one give 0.
    /// </summary>
    public static int GetAwakeningId(List<AwakeningSkillSlot>? slots, int slot_index) =>
        slots?.Find(slot => slot.slot == slot_index)?.skillId ?? 0;

    public static int GetAwakeningLevel(long parts_instance_id, int item_id, int slot_index) =>
        GetAwakeningLevel(GetAwakenedSkillSlotList(parts_instance_id, item_id), slot_index);

    public static int GetAwakeningLevel(Item? parts, int slot_index) => GetAwakeningLevel(GetAwakenedSkillSlotList(parts), slot_index);

    public static int GetAwakeningLevel(List<AwakeningSkillSlot>? slots, int slot_index) =>
        slots?.Find(slot => slot.slot == slot_index)?.skillLevel ?? 0;

    /// <summary>The soul that teaches a skill.</summary>
    public static ItemAwakeningSoulParamMaster? GetAwakeningSoulParam(int skill_id) =>
        skill_id <= 0
            ? null
            : MasterDataHolder.MasterDataItemAwakeningSoulParam?.Rows.LastOrDefault(row =>
                row.soulType == SKILL_SOUL_TYPE_UNIQUE && row.skillId == skill_id
            );

    /// <summary>
    /// Goes from the skill to its effect group and then to the rows of that group; null when the
    /// skill is unknown.
    /// </summary>
    public static List<AwakeningSkillTriggerEffectMaster>? GetAwakeningSkillTriggerEffectList(int awakening_skill_id) =>
        MasterDataHolder.MasterDataAwakeningSkill?.GetData(awakening_skill_id) is { } skill
            ? MasterDataHolder.MasterDataAwakeningSkillTriggerEffect?.GetDataByGroupId(skill.skillTriggerEffectGroupId)
            : null;

    /// <summary>Levels rise in three steps.</summary>
    public static int GetAwakeningLevelStep(int current_level) =>
        current_level < AWAKENING_LEVEL_STEP_2 ? AWAKENING_LEVEL_STEP_2
        : current_level < AWAKENING_LEVEL_STEP_3 ? AWAKENING_LEVEL_STEP_3
        : AWAKENING_LEVEL_STEP_4;

    /// <summary>
    /// The need grows in proportion to the rank: twice the rank needs twice the experience.
    /// step_level has to be one of the three values that GetAwakeningLevelStep returns; any other,
    /// or a rank out of range, gives 0.
    /// </summary>
    public static int GetAwakeningNeedExp(int step_level, int rank) =>
        rank is < SKILL_RANK_NORMAL or > SKILL_RANK_MYSTERY
            ? 0
            : rank
                * step_level switch
                {
                    AWAKENING_LEVEL_STEP_2 => AWAKENING_NEED_EXP_NORMAL_COEFFICIENT_1,
                    AWAKENING_LEVEL_STEP_3 => AWAKENING_NEED_EXP_NORMAL_COEFFICIENT_2,
                    AWAKENING_LEVEL_STEP_4 => AWAKENING_NEED_EXP_NORMAL_COEFFICIENT_3,
                    _ => 0,
                };

    /// <summary>How good a material is for a skill, and how many other skills it carries.</summary>
    public static int GetAwakeningConsumeExpType(
        int target_awakening_id,
        long consume_instance_id,
        int consume_item_id,
        out int awakened_count
    )
    {
        // Stays 0 in every outcome but the last, the only one for which GetAwakeningConsumeExp
        // multiplies by it.
        awakened_count = 0;
        if (target_awakening_id == 0)
            return 0;
        if (ItemID.GetCategory(consume_item_id) is not (CATEGORY_PARTS or CATEGORY_UNOPENED))
            return SoulExpType(target_awakening_id, consume_item_id);
        // A box is read straight from its default skills; an owned part is read through its slots,
        // from which the empty ones must go or they would be counted as skills.
        List<int> skills =
            ItemID.GetCategory(consume_item_id) == CATEGORY_UNOPENED
                ? GetItemUnopendedPartsParamMaster(consume_item_id)?.defaultSkillIdList ?? []
                :
                [
                    .. (GetAwakenedSkillSlotList(consume_instance_id, consume_item_id) ?? [])
                        .Select(slot => slot.skillId)
                        .Where(skill => skill > 0),
                ];
        if (skills.Count == 0)
            return NOT_AWAKENED_PARTS;
        // One matching skill is enough, whatever else the part carries.
        if (skills.Contains(target_awakening_id))
            return MATCH_AWAKENED_PARTS;
        // A part with three other skills gives 3, and so three times the experience of a single
        // one.
        awakened_count = skills.Count;
        return NOT_MATCH_AWAKENED_PARTS;
    }

    private static int SoulExpType(int target_awakening_id, int item_id)
    {
        if (!CheckItemAwakeningSoul(item_id) || MasterDataHolder.MasterDataItemAwakeningSoulParam?.GetData(item_id) is not { } soul)
            return 0;
        // Ordinary souls teach one skill and either match it or not; wild ones are graded by their
        // soul type below.
        if (ItemID.GetSubCategory(item_id) != SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_WILD)
            return soul.skillId == target_awakening_id ? MATCH_SKILL_SOUL : NOT_MATCH_SKILL_SOUL;
        // The soul types run parallel to the consume types, two apart: a type n within the range
        // becomes n + 2. The two sets of constants must keep that distance.
        return soul.soulType is >= SKILL_SOUL_TYPE_ALL_MATCH_LITTLE and <= SKILL_SOUL_TYPE_ALL_MATCH_HUGE ? soul.soulType + 2 : 0;
    }

    /// <summary>
    /// A match fills the whole need at once. Parts with other skills give the row's experience for
    /// each skill, so two skills at 50 give 100; the remaining known types give the row's value
    /// once. A missing row counts as 0, and without the table even a match gives 0.
    /// </summary>
    public static int GetAwakeningConsumeExp(int awakened_type, int awakened_count, int need_exp) =>
        MasterDataHolder.MasterDataAwakeningExp is not { } table
            ? 0
            : awakened_type switch
            {
                MATCH_SKILL_SOUL or MATCH_AWAKENED_PARTS => need_exp,
                NOT_MATCH_AWAKENED_PARTS => awakened_count * (table.GetData(awakened_type)?.exp ?? 0),
                >= ALL_MATCH_SKILL_SOUL_LITTLE and <= NOT_AWAKENED_PARTS or NOT_MATCH_SKILL_SOUL => table.GetData(awakened_type)?.exp ?? 0,
                _ => 0,
            };

    public static string GetAwakeningGroupName(int group_id) => TextTable.GetText("TEXT_ID_AWAKENING_GROUP_" + group_id);

    public static string GetAwakeningSkillName(int skill_id) => TextTable.GetText("TEXT_ID_AWAKENING_NAME_" + skill_id);

    public static string GetAwakeningSkillDescription(int skill_id) => TextTable.GetText("TEXT_ID_AWAKENING_DESCRIPTION_" + skill_id);

    public static string GetAwakeningSkillDetail(int skill_id) => TextTable.GetText("TEXT_ID_AWAKENING_DETAILED_", skill_id.ToString());
}
