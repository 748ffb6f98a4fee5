using System.Collections.Concurrent;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;

namespace Tavrin.Racing;

/// <summary>One awakened skill of a machine: where it works and what it changes there.</summary>
/// <param name="Position">Where its part sits.</param>
/// <param name="IsLaser">The part glows while the skill works.</param>
public sealed record AwakenedSkill(
    int SkillId,
    int Rank,
    string Trigger,
    int TriggerValue,
    IReadOnlyList<(string Param, int CalcType, int Value)> Effects,
    int Position,
    bool IsLaser
)
{
    private const string OnSection = "_through_start",
        Jump = "jump" + OnSection;

    /// <summary>A jump ends where the machine comes down, which may be some pieces on.</summary>
    public bool LastsInTheAir => Trigger == Jump;

    public bool Works(TrackPiece piece, int lap, int laps) =>
        Trigger switch
        {
            "last_lap" => lap == laps - 1,
            "lap" => lap + 1 == TriggerValue,
            _ => Trigger.EndsWith(OnSection, StringComparison.Ordinal)
                && piece.Section.AsSpan().SequenceEqual(Trigger.AsSpan(0, Trigger.Length - OnSection.Length)),
        };
}

/// <summary>Follows a machine over its course and knows which of its skills are at work, a bit each.</summary>
public sealed class AwakeningWatch(IReadOnlyList<AwakenedSkill> skills, int laps)
{
    private int m_lap = -1,
        m_told;

    public int Active { get; private set; }

    /// <summary>The machine comes to a piece. Answers the skills to announce: each once a lap, however often it awakes.</summary>
    public int Enter(TrackPiece piece, int lap, bool cameFlying)
    {
        if (lap != m_lap)
        {
            m_lap = lap;
            m_told = 0;
        }
        int active = 0;
        for (int i = 0; i < skills.Count; i++)
        {
            if (skills[i].Works(piece, lap, laps) || (cameFlying && (Active & (1 << i)) != 0 && skills[i].LastsInTheAir))
                active |= 1 << i;
        }
        int news = active & ~Active & ~m_told;
        Active = active;
        m_told = m_told | news;
        return news;
    }

    public IEnumerable<AwakenedSkill> Of(int bits) => skills.Where((_, i) => (bits & (1 << i)) != 0);
}

/// <summary>The awakened skills of a machine, and its physics with each set of them at work. Sets are few, sections are many.</summary>
public sealed class AwakenedMachine(IReadOnlyList<AwakenedSkill> skills, IReadOnlyDictionary<string, float> values, RaceConstants constants)
{
    /// <summary>One machine may be tried on several courses at once.</summary>
    private readonly ConcurrentDictionary<int, MachinePhysics> m_machines = [];

    public IReadOnlyList<AwakenedSkill> Skills => skills;

    public MachinePhysics With(int active) => m_machines.GetOrAdd(active, set => new MachinePhysics(name => Value(name, set), constants));

    private double Value(string name, int active)
    {
        float value = values.GetValueOrDefault(name);
        float total = value;
        for (int i = 0; i < skills.Count; i++)
        {
            if ((active & (1 << i)) == 0)
                continue;
            foreach ((string? param, int type, int amount) in skills[i].Effects)
            {
                if (param == name)
                    total += RaceParamCorrection.CalcCorrectionScore(Math.Abs(value), type, amount);
            }
        }
        return total;
    }
}

/// <summary>What each skill does, from the tables that clients describe it by.</summary>
internal static class AwakeningRules
{
    // More never fit on one machine's parts; the sets are kept as bits.
    private const int Most = 30;

    private static readonly Lazy<Dictionary<int, AwakeningSkillMaster>> s_skills = new(() =>
        TableFile.Master<AwakeningSkillMaster>().ToDictionary(skill => skill.skillId)
    );
    private static readonly Lazy<ILookup<int, AwakeningSkillTriggerEffectMaster>> s_pairs = new(() =>
        TableFile.Master<AwakeningSkillTriggerEffectMaster>().ToLookup(pair => pair.skillTriggerEffectGroupId)
    );
    private static readonly Lazy<ILookup<int, AwakeningSkillTriggerMaster>> s_triggers = new(() =>
        TableFile.Master<AwakeningSkillTriggerMaster>().ToLookup(trigger => trigger.skillTriggerGroupId)
    );
    private static readonly Lazy<ILookup<int, AwakeningSkillEffectMaster>> s_effects = new(() =>
        TableFile.Master<AwakeningSkillEffectMaster>().ToLookup(effect => effect.skillEffectGroupId)
    );

    /// <summary>Everything awakened on a machine's parts.</summary>
    public static List<AwakenedSkill> Of(IEnumerable<MachinePartsSetting> settings) =>
        [
            .. settings
                .Where(setting => setting.parts is not null && !MachinePositions.IsVisualBodyPartsPosition(setting.positionId))
                .SelectMany(setting =>
                    setting
                        .parts!.awakeningSkillList.Where(slot => s_skills.Value.ContainsKey(slot.skillId))
                        .SelectMany(slot => Of(slot, setting))
                )
                .Take(Most),
        ];

    private static IEnumerable<AwakenedSkill> Of(AwakeningSkillSlot slot, MachinePartsSetting setting)
    {
        bool isLaser = RaceCatalogue.Default.Parts.TryGetValue(setting.parts!.partsId, out CataloguePart? part) && part.IsLaser;
        AwakeningSkillMaster skill = s_skills.Value[slot.skillId];
        foreach (AwakeningSkillTriggerEffectMaster pair in s_pairs.Value[skill.skillTriggerEffectGroupId])
        {
            if (s_triggers.Value[pair.skillTriggerGroupId].FirstOrDefault() is not { } trigger)
                continue;
            yield return new AwakenedSkill(
                skill.skillId,
                skill.skillRank,
                trigger.triggerType,
                trigger.triggerValue,
                [
                    .. s_effects
                        .Value[pair.skillEffectGroupId]
                        .Select(effect =>
                            (
                                effect.targetParam,
                                effect.raceParamCalcType,
                                effect.calcValue + effect.skillLevelCalcValue * (slot.skillLevel - 1)
                            )
                        ),
                ],
                setting.positionId,
                isLaser
            );
        }
    }
}
