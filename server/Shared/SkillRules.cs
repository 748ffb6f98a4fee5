/*
 * Defines the race rules that silence skills and applies them to a machine. Two fixed catalogues
 * hold the rules; Find looks ids up in both, and Silence runs each rule it gets over the machine's
 * parts. A rule carries a list of numbers, and a skill is silenced when its kind or rank is among
 * them. Silence changes the parts it is handed, so whoever needs the full skills afterwards has to
 * pass copies.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using static Tavrin.Protocol.Definitions.RaceRegulation;

namespace Tavrin.Server;

/// <summary>What a race may ask for beside <see cref="PartRules"/>: skills that a machine keeps and that have no effect there. Rule 0
/// silences none.</summary>
public static class SkillRules
{
    public const int NoAwakening = 602;

    private const int BestRank = 3;

    public static IReadOnlyList<RaceRegulationEffect> BodySkills { get; } =
    [
        Make(501, EFFECT_TYPE_BODY_SKILL, "No special skills", BODY_SKILL_TYPE_CATEGORY_VALUE_UNIQUE),
        Make(
            502,
            EFFECT_TYPE_BODY_SKILL,
            "No body skills",
            BODY_SKILL_TYPE_CATEGORY_VALUE_UNIQUE,
            BODY_SKILL_TYPE_CATEGORY_VALUE_NOT_UNIQUE
        ),
    ];

    public static IReadOnlyList<RaceRegulationEffect> AwakeningSkills { get; } =
    [
        Make(601, EFFECT_TYPE_AWAKENING_SKILL, "No mystery skills", BestRank),
        Make(NoAwakening, EFFECT_TYPE_AWAKENING_SKILL, "No awakening skills", [.. Enumerable.Range(1, BestRank)]),
    ];

    /// <summary>
    /// The caller chooses the catalogue, so an awakening id such as 602 isn't known among the body
    /// skills. 0 passes with any list.
    /// </summary>
    public static bool IsKnown(IReadOnlyList<RaceRegulationEffect> rules, int id) =>
        id == 0 || rules.Any(rule => rule.raceRegulationGroupId == id);

    /// <summary>
    /// The rules come in the order of the catalogues, not of the ids. Unknown ids and 0 match
    /// nothing, and an id given twice yields its rule once.
    /// </summary>
    public static List<RaceRegulationEffect> Find(IEnumerable<int> ids) =>
        [.. BodySkills.Concat(AwakeningSkills).Where(rule => ids.Contains(rule.raceRegulationGroupId))];

    /// <summary>Takes the silenced skills off a machine that is about to race.</summary>
    public static void Silence(Masters masters, List<MachinePartsSetting> settings, IEnumerable<int> ids)
    {
        foreach (RaceRegulationEffect rule in Find(ids))
        {
            foreach ((int position, MachineParts? part) in settings.Select(static setting => (setting.positionId, setting.parts)))
            {
                if (part is null)
                    continue;
                // Awakening skills go from any part and leave the list shorter. A skill missing
                // from the masters counts as rank 0, which no rule lists, so it stays: 601 takes
                // rank 3 away, 602 ranks 1 to 3.
                if (rule.effectType == EFFECT_TYPE_AWAKENING_SKILL)
                    part.awakeningSkillList =
                    [
                        .. part.awakeningSkillList.Where(slot =>
                            !Names(rule, masters.Find<AwakeningSkillMaster>(slot.skillId)?.skillRank ?? 0)
                        ),
                    ];
                else if (position == Definitions.PositionId.BODY)
                    part.bodySkillList =
                    [
                        .. MachineValues
                            .BodySkillSlots(RaceTables.Default, part)
                            .Select(slot => Names(rule, KindOf(masters, slot)) ? new BodySkillSlot { slot = slot.slot } : slot),
                    ];
            }
        }
    }

    /// <summary>
    /// A skill that the masters don't know counts as not unique, so 502 clears its slot and 501
    /// leaves it.
    /// </summary>
    private static int KindOf(Masters masters, BodySkillSlot slot) =>
        masters.Find<BodySkillMaster>(slot.bodySkillId)?.isUnique == true
            ? BODY_SKILL_TYPE_CATEGORY_VALUE_UNIQUE
            : BODY_SKILL_TYPE_CATEGORY_VALUE_NOT_UNIQUE;

    private static bool Names(RaceRegulationEffect rule, int value) => rule.regulationList.Exists(one => one.regulationValue == value);

    private static RaceRegulationEffect Make(int id, int type, string name, params int[] values) =>
        new()
        {
            raceRegulationGroupId = id,
            name = name,
            effectType = type,
            displayEffectType = type == EFFECT_TYPE_BODY_SKILL ? "Body skills" : "Awakening skills",
            displayRegulationState = name,
            // Whole kinds of body skills and whole ranks of awakening skills have the same type.
            regulationList =
            [
                .. values.Select(static value => new RaceRegulationEffectDetail { regulationType = 1, regulationValue = value }),
            ],
        };
}
