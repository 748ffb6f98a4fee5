using System.Text.Json;
using Tavrin.Protocol.Machines;

namespace Tavrin.Server.Races;

/// <summary>One of the catalogue's rivals at a level that may lie between two.</summary>
public readonly record struct RivalChoice(int StageId, int Rival, double Level);

/// <summary>The made-up racers' machines: who is how fast where, and their records for a race.</summary>
public sealed class RivalBook
{
    /// <summary>Shown on everybody who is no player.</summary>
    public const int NpcTrophy = Definitions.Item.DEFAULT_ITEM_NPC_TROPHY_ID;

    /// <summary>Motor skills that rivals have awoken. The very best also carry a Whirl Drum.</summary>
    private static readonly int[] s_awakened = [0, 301, 302, 302];

    private const int WithDrum = 3;

    private readonly RaceCatalogue m_catalogue = RaceCatalogue.Default;
    private readonly ILookup<int, (RivalChoice Rival, double Time)> m_times;

    public RivalBook(string contentFolder)
    {
        m_times = m_catalogue
            .Courses.Keys.SelectMany(course =>
                JsonSerializer
                    .Deserialize<RivalTimes[]>(File.ReadAllBytes(Path.Combine(contentFolder, "server", RivalTimes.FileOf(course))))!
                    .SelectMany(rival =>
                        rival.Seconds.Select(
                            (time, level) => (Course: course, Rival: new RivalChoice(rival.StageId, rival.Rival, level + 1), Time: time)
                        )
                    )
            )
            .ToLookup(static row => row.Course, static row => (row.Rival, row.Time));
    }

    /// <summary>The machines whose usual time on a course comes nearest to some times; no machine twice.</summary>
    public List<RivalChoice> Nearest(int courseId, IEnumerable<double> times)
    {
        List<RivalChoice> chosen = [];
        foreach (double time in times)
        {
            chosen.Add(
                m_times[courseId]
                    .Where(row => !chosen.Any(before => before.StageId == row.Rival.StageId && before.Rival == row.Rival.Rival))
                    .MinBy(row => Math.Abs(row.Time - time))
                    .Rival
            );
        }
        return chosen;
    }

    /// <summary>The machine to show beside a person's time: parts alone come so near to it. At a high level a bare kit is as fast, which
    /// would teach nobody anything.</summary>
    public (CatalogueRival Rival, int PartsRarity) Shown(int courseId, double time)
    {
        RivalChoice choice = m_times[courseId].Where(static row => row.Rival.Level == 1).MinBy(row => Math.Abs(row.Time - time)).Rival;
        CatalogueStage stage = m_catalogue.Stages[choice.StageId];
        return (stage.Rivals[choice.Rival], stage.PartsRarity);
    }

    /// <summary>What a machine of the first level usually needs.</summary>
    public double TimeOf(int courseId, int stageId, int rival) =>
        m_times[courseId].First(row => row.Rival == new RivalChoice(stageId, rival, 1)).Time;

    /// <summary>What the best of them usually needs at its highest level.</summary>
    public double FastestOn(int courseId) => m_times[courseId].Min(static row => row.Time);

    /// <summary>Every machine that is known on a course, the fastest first.</summary>
    public IEnumerable<MachineSheet> On(int courseId) =>
        m_times[courseId]
            .Where(row => row.Rival.Level == 1)
            .OrderBy(row => row.Time)
            .Select(row => m_catalogue.Stages[row.Rival.StageId].Rivals[row.Rival.Rival].Machine);

    /// <summary>How far a rival of some strength has come with awakening; 0 = not at all.</summary>
    public static int AwakenedAt(double strength) =>
        strength >= 1.12 ? WithDrum
        : strength >= 1.05 ? 2
        : strength >= 0.84 ? 1
        : 0;

    /// <summary>A rival ready to start. The racer may be another: stages keep their faces while their machines change.</summary>
    public Starter Make(
        RivalChoice choice,
        bool jumpCourse,
        (int Min, int Max) reaction,
        CatalogueRival? face = null,
        int battery = MachineBuild.StandardCells,
        int awakened = 0
    )
    {
        CatalogueStage stage = m_catalogue.Stages[choice.StageId];
        CatalogueRival rival = stage.Rivals[choice.Rival];
        face ??= rival;
        List<MachinePartsSetting> settings = MachineBuild.Settings(rival.Machine, stage.PartsRarity);
        // They drive without body skills; an explicit empty slot tells status panels so, too.
        settings.First(setting => setting.positionId == Definitions.PositionId.BODY).parts!.bodySkillList = [new BodySkillSlot()];
        if (awakened > 0)
            settings.First(setting => setting.positionId == Definitions.PositionId.MOTOR).parts!.awakeningSkillList =
            [
                new AwakeningSkillSlot { skillId = s_awakened[awakened], skillLevel = 1 },
            ];
        if (awakened == WithDrum && !settings.Exists(setting => setting.positionId == Definitions.PositionId.EXTRA_PARTS))
            settings.Add(
                new MachinePartsSetting
                {
                    positionId = Definitions.PositionId.EXTRA_PARTS,
                    parts = new MachineParts { partsId = ShortWay.Drum, rarity = stage.PartsRarity },
                }
            );
        List<MachineValue> values = MachineValues.OfParts(RaceTables.Default, settings, _ => null, [battery]);
        // The score beside his name is that of a machine as fast as his.
        foreach (MachineValue value in values)
            value.Correction += MachineBuild.AtLevel(m_catalogue, value.Unit.raceParam, value.Total, choice.Level) - value.Total;
        Machine machine = new()
        {
            machineId = face.MachineId,
            name = rival.MachineName,
            calcBasicParams = MachineValues.CalcBasicParams(RaceTables.Default, values),
            machinePartsSettingList = settings,
            addParamItemIdList = [battery],
            classLevel = new ClassLevel(),
            userDisplayData = new UserDisplayData
            {
                trophyId = NpcTrophy,
                trophyCount = 1,
                myPlateId = Definitions.Item.DEFAULT_ITEM_MY_PLATE_ID,
            },
        };
        return new Starter(machine, face.Name, MachineBuild.OfRival(m_catalogue, settings, battery, choice.Level, jumpCourse))
        {
            Reaction = reaction,
            Values = values,
        };
    }
}
