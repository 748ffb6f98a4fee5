/*
 * Reads the skills of bodies and tradition books, and decides which parts can pass skills or
 * qualities on. GetPartsBodySkillSlotList finds a part and hands it to GetItemBodySkillSlotList,
 * which lays out the slots and fills gaps with the default skill or nothing. Slot 0 is the main
 * one: it takes the default skill and is the one passed on. Ids of unopened boxes are converted to
 * part ids before most checks, so a box is treated like its content.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Bodies carry three skills; books and other parts pass qualities on.
public static partial class MenuUtility
{
    /// <summary>
    /// MAX_SLOT is the highest slot number, and numbering starts at 0, so there is one slot more.
    /// </summary>
    private const int BODY_SKILL_SLOTS = Definitions.BodySkill.MAX_SLOT + 1;

    /// <summary>The skill that a body or a tradition book comes with; 0 for none.</summary>
    public static int GetDefaultBodySkillId(int item_id) =>
        ItemID.GetSubCategory(item_id) switch
        {
            SUB_CATEGORY_PARTS_BODY or SUB_CATEGORY_UNOPENED_BODY => MasterDataHolder
                .ItemBodyParam?.GetItemBodyParam(ConvertUnopenedPartsIDtoPartsID(item_id))
                ?.bodySkillId
                ?? 0,
            SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK => MasterDataHolder.BodySkill?.GetData(item_id)?.bodySkillId ?? 0,
            _ => 0,
        };

    /// <summary>The slots as they are shown, filled from the given ones; null for what has no body skills.</summary>
    public static List<BodySkillSlot>? GetItemBodySkillSlotList(int item_id, List<BodySkillSlot>? marge_body_skill_slot_list)
    {
        // After this a box has the id of its part, so the switch needs no case for unopened
        // bodies.
        item_id = ConvertUnopenedPartsIDtoPartsID(item_id);
        // If only slot 1 is given, with skill 12, a body gets its default skill in slot 0, skill
        // 12 in slot 1 and 0 in any further slot. The slots are new objects, so changing them
        // leaves the given ones alone. A book has a single slot with its own skill and ignores the
        // given list.
        return ItemID.GetSubCategory(item_id) switch
        {
            SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK => [new BodySkillSlot { bodySkillId = GetDefaultBodySkillId(item_id) }],
            SUB_CATEGORY_PARTS_BODY =>
            [
                .. Enumerable
                    .Range(0, BODY_SKILL_SLOTS)
                    .Select(i =>
                        marge_body_skill_slot_list?.Find(slot => slot.slot == i) is { } given
                            ? new BodySkillSlot
                            {
                                slot = i,
                                bodySkillId = given.bodySkillId,
                                status = given.status,
                            }
                            : new BodySkillSlot { slot = i, bodySkillId = i == 0 ? GetDefaultBodySkillId(item_id) : 0 }
                    ),
            ],
            _ => null,
        };
    }

    public static List<BodySkillSlot>? GetPartsBodySkillSlotList(
        long instance_id,
        List<BodySkillSlot>? marge_body_skill_slot_list = null,
        bool is_storage_list = false
    ) => instance_id < 1 ? null : GetPartsBodySkillSlotList(GetItemDataParts(instance_id, is_storage_list), marge_body_skill_slot_list);

    /// <summary>
    /// A given list replaces the part's own slots altogether; the two are not merged. Only null
    /// falls back to the part's list, while an empty one shows the defaults.
    /// </summary>
    public static List<BodySkillSlot>? GetPartsBodySkillSlotList(Item? parts, List<BodySkillSlot>? marge_body_skill_slot_list = null) =>
        parts is null ? null : GetItemBodySkillSlotList(parts.itemId, marge_body_skill_slot_list ?? parts.bodySkillList);

    public static bool CheckUniqueBodySkillType(int skill_id) =>
        MasterDataHolder.BodySkill?.GetDataByBodySkillId(skill_id)?.isUnique ?? false;

    /// <summary>The skill that a part passes on when it is used up for another.</summary>
    public static int GetTraditionBodySkillId(long instance_id) =>
        GetTraditionBodySkillId(UserDataHolder.ItemListParts.GetItemDataByInstanceID(instance_id));

    /// <summary>
    /// Slot 0 decides if it exists and its id isn't negative, so a stored 0 is returned as 0. A
    /// missing slot or a negative id falls back to the default of the item.
    /// </summary>
    public static int GetTraditionBodySkillId(Item? parts) =>
        parts is null ? 0
        : parts.bodySkillList.Find(slot => slot.slot == 0) is { bodySkillId: >= 0 } main ? main.bodySkillId
        : GetDefaultBodySkillId(parts.itemId);

    public static bool CheckEnableTradition(int item_id) =>
        ItemID.GetSubCategory(ConvertUnopenedPartsIDtoPartsID(item_id)) == SUB_CATEGORY_PARTS_BODY;

    /// <summary>
    /// Counts the slots that no tradition has filled. A null list leaves them all free, and the
    /// result never goes below 0.
    /// </summary>
    public static int GetNotTraditionSlotCount(List<BodySkillSlot>? slot_list) =>
        Math.Max(0, BODY_SKILL_SLOTS - (slot_list?.Count(slot => slot.status == Definitions.BodySkill.BODY_SKILL_STATUS_TRADITIONED) ?? 0));

    /// <summary>
    /// 0 means that the part belongs to no group, which CheckEnableTransplant takes as a refusal.
    /// </summary>
    public static int GetPartsTransplantGroup(int item_id) =>
        GetItemPartsParamMaster(ConvertUnopenedPartsIDtoPartsID(item_id))?.transplantGroupId ?? 0;

    /// <summary>Dampers and weights never take part.</summary>
    public static bool CheckEnableTransplant(int item_id) =>
        ItemID.GetSubCategory(ConvertUnopenedPartsIDtoPartsID(item_id))
            is SUB_CATEGORY_PARTS_BODY
                or (>= SUB_CATEGORY_PARTS_BODY_OPTION_COWL and <= SUB_CATEGORY_PARTS_BODY_OPTION_INTAKE)
                or (>= SUB_CATEGORY_PARTS_CHASSIS and <= SUB_CATEGORY_PARTS_SPLIT_TAIL)
                or (>= SUB_CATEGORY_PARTS_WHEEL_FRONT and <= SUB_CATEGORY_PARTS_TIRE_REAR)
                or (>= SUB_CATEGORY_PARTS_FRONT_PLATE and <= SUB_CATEGORY_PARTS_STABILIZER)
                or SUB_CATEGORY_PARTS_BRAKE
                or SUB_CATEGORY_PARTS_EXTRA_PARTS
        && GetPartsTransplantGroup(item_id) > 0;

    /// <summary>A text id.</summary>
    public static string GetTransplantGroupName(int group_id) => "TEXT_ID_ITEM_TRANSPLANT_GROUP_" + group_id;

    /// <summary>
    /// The id is padded to three digits: 7 becomes 007, while longer ids stay whole.
    /// </summary>
    public static string GetBodySkillName(int skill_id) => TextTable.GetText($"TEXT_ID_SKILL_{skill_id:D3}");

    public static string GetBodySkillDescription(int skill_id) => TextTable.GetText($"TEXT_ID_SKILL_DESCRIPTION_{skill_id:D3}");
}
