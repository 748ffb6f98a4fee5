/*
 * Checks a part against the rules of a race and names the ground for keeping it out.
 * GetIconPartsBanType puts the checks in order: the part itself, its remaining races, then its
 * body and awakening skills. The skill checks walk the part's slots and compare each with the
 * rules of the matching effect type, which Rules flattens out of the nested lists. Missing rules
 * forbid nothing. SortRegulationType stands apart: it orders the rules of one effect by the
 * priority that GetEffectRegulationPrio works out.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.RaceRegulation;

namespace Tavrin.Client.Menu;

// What a race's rules forbid. The server decides; icons show why beforehand.
public static partial class MenuUtility
{
    /// <summary>
    /// Values of regulationStateFlg: 1 makes the item list the only parts allowed, 2 makes it the
    /// parts forbidden. Other values forbid nothing.
    /// </summary>
    private const int ONLY_THESE = 1,
        NOT_THESE = 2;

    /// <summary>How often a part may still race; parts that are missing in a list have no race left.</summary>
    public sealed class PartsUseCount
    {
        /// <summary>
        /// Compared with an item's instanceItemId, so two copies of the same part are counted
        /// apart.
        /// </summary>
        public long InstanceId { get; set; }
        /// <summary>
        /// Anything below 1 keeps the part out.
        /// </summary>
        public int UseCount { get; set; }
    }

    public static bool IsPartsRegulationViolation(int parts_id, List<RaceRegulationDetail>? regulation_details)
    {
        if (regulation_details is not { Count: > 0 })
            return false;
        // Converting comes first because both the place and the item list are looked up with the
        // converted id.
        parts_id = ConvertUnopenedPartsIDtoPartsID(parts_id);
        int position = ConvertPartsIDtoPositionID(parts_id);
        // Only the first rule that names the place is read, and a place that no rule names is
        // free. With a list of 5 and 6, part 7 is a violation under flag 1 and allowed under flag
        // 2; for part 5 it is the other way round.
        return regulation_details.Find(detail => detail.partsPositionId.Contains(position)) is { } rule
            && rule.regulationStateFlg switch
            {
                ONLY_THESE => !rule.regulationItemIdList.Contains(parts_id),
                NOT_THESE => rule.regulationItemIdList.Contains(parts_id),
                _ => false,
            };
    }

    /// <summary>
    /// One forbidden slot is enough to keep the whole part out. A part without a slot list passes.
    /// </summary>
    public static bool IsBodySkillRegulationViolation(Item? parts, List<RaceRegulationEffect>? regulation_effects) =>
        regulation_effects is { Count: > 0 }
        && GetPartsBodySkillSlotList(parts) is { } slots
        && slots.Exists(slot => IsBodySkillRegulationViolation(slot, regulation_effects));

    /// <summary>
    /// An id of 0 or less counts as no skill and has to drop out first, or a category rule would go
    /// on to sort it as unique or not unique.
    /// </summary>
    public static bool IsBodySkillRegulationViolation(BodySkillSlot? slot, List<RaceRegulationEffect>? regulation_effects) =>
        slot is { bodySkillId: > 0 }
        && Rules(regulation_effects, EFFECT_TYPE_BODY_SKILL)
            .Any(rule =>
                rule.regulationType switch
                {
                    BODY_SKILL_TYPE_SKILL_ID => slot.bodySkillId == rule.regulationValue,
                    BODY_SKILL_TYPE_CATEGORY => rule.regulationValue
                        == (
                            CheckUniqueBodySkillType(slot.bodySkillId)
                                ? BODY_SKILL_TYPE_CATEGORY_VALUE_UNIQUE
                                : BODY_SKILL_TYPE_CATEGORY_VALUE_NOT_UNIQUE
                        ),
                    _ => false,
                }
            );

    public static bool IsAwakeningSkillRegulationViolation(Item? parts, List<RaceRegulationEffect>? regulation_effects) =>
        regulation_effects is { Count: > 0 }
        && GetAwakenedSkillSlotList(parts) is { } slots
        && slots.Exists(slot => IsAwakeningSkillRegulationViolation(slot, regulation_effects));

    /// <summary>
    /// Without the skill table nothing is forbidden, not even by a rule on the bare id. With it, a
    /// skill that has no row gives a null rank, which equals no rule's value.
    /// </summary>
    public static bool IsAwakeningSkillRegulationViolation(AwakeningSkillSlot? slot, List<RaceRegulationEffect>? regulation_effects) =>
        slot is not null
        && MasterDataHolder.MasterDataAwakeningSkill is { } skills
        && Rules(regulation_effects, EFFECT_TYPE_AWAKENING_SKILL)
            .Any(rule =>
                rule.regulationType switch
                {
                    AWAKENING_SKILL_TYPE_SKILL_ID => slot.skillId == rule.regulationValue,
                    AWAKENING_SKILL_TYPE_SKILL_RANK => skills.GetData(slot.skillId)?.skillRank == rule.regulationValue,
                    _ => false,
                }
            );

    /// <summary>
    /// Null lists and null entries drop out here, so the checks need no tests of their own.
    /// Comparing through effect?. is what keeps a null entry from reaching SelectMany.
    /// </summary>
    private static IEnumerable<RaceRegulationEffectDetail> Rules(List<RaceRegulationEffect>? effects, int type) =>
        (effects ?? []).Where(effect => effect?.effectType == type).SelectMany(effect => effect.regulationList ?? []);

    /// <summary>
    /// A null list means that races aren't counted at all. An empty list means that no part has a
    /// race left, because a missing entry reads as 0.
    /// </summary>
    public static bool IsPartsUseCountViolation(Item? parts, List<PartsUseCount>? parts_use_counts) =>
        parts is not null
        && parts_use_counts is not null
        && (parts_use_counts.Find(count => count.InstanceId == parts.instanceItemId)?.UseCount ?? 0) < 1;

    /// <summary>The first reason that keeps a part out.</summary>
    public static IconParts.BanType GetIconPartsBanType(
        Item parts,
        List<RaceRegulationDetail>? regulation_details,
        List<RaceRegulationEffect>? regulation_effects,
        List<PartsUseCount>? parts_use_counts
    ) =>
        IsPartsRegulationViolation(parts.itemId, regulation_details) ? IconParts.BanType.Parts
        : IsPartsUseCountViolation(parts, parts_use_counts) ? IconParts.BanType.UseCount
        : IsBodySkillRegulationViolation(parts, regulation_effects) || IsAwakeningSkillRegulationViolation(parts, regulation_effects)
            ? IconParts.BanType.Effect
        : IconParts.BanType.Invalid;

    /// <summary>
    /// Gives a rule's weight for sorting: the rank of a named awakening skill, the unique or not
    /// unique value of a named body skill, and for type 1 the rule's own value. The detail! marks
    /// hold because a constant pattern can't match a null type; a null effect or detail falls
    /// through to 0.
    /// </summary>
    public static int GetEffectRegulationPrio(RaceRegulationEffect? effect, RaceRegulationEffectDetail? detail) =>
        (effect?.effectType, detail?.regulationType) switch
        {
            (EFFECT_TYPE_AWAKENING_SKILL, AWAKENING_SKILL_TYPE_SKILL_ID) => MasterDataHolder
                .MasterDataAwakeningSkill?.GetData(detail!.regulationValue)
                ?.skillRank
                ?? 0,
            (EFFECT_TYPE_BODY_SKILL, BODY_SKILL_TYPE_SKILL_ID) => CheckUniqueBodySkillType(detail!.regulationValue)
                ? BODY_SKILL_TYPE_CATEGORY_VALUE_UNIQUE
                : BODY_SKILL_TYPE_CATEGORY_VALUE_NOT_UNIQUE,
            (EFFECT_TYPE_AWAKENING_SKILL or EFFECT_TYPE_BODY_SKILL, 1) => detail!.regulationValue,
            _ => 0,
        };

    /// <summary>Whole groups before single skills; the strongest awakening skills first.</summary>
    public static void SortRegulationType(RaceRegulationEffect? effect)
    {
        if (effect?.regulationList is null)
            return;
        // OrderBy runs upwards, so -1 turns it round for awakening skills: ranks 1, 3, 2 become
        // -1, -3, -2 and come out as 3, 2, 1.
        int way = effect.effectType == EFFECT_TYPE_BODY_SKILL ? 1 : -1;
        // Has to be a finished list before the clearing below: OrderBy reads its source only when
        // walked, and would then find it empty.
        List<RaceRegulationEffectDetail> sorted =
        [
            .. effect
                .regulationList.OrderBy(detail => way * GetEffectRegulationPrio(effect, detail))
                .ThenBy(detail => detail.regulationType)
                .ThenBy(detail => detail.regulationValue),
        ];
        // Refills the same list instead of replacing it, so whoever else holds it sees the new
        // order.
        effect.regulationList.Clear();
        effect.regulationList.AddRange(sorted);
    }
}
