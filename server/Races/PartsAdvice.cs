using Tavrin.Protocol.Machines;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Races;

/// <summary>
/// Finds the one part among the player's own that would help a machine most on a course, by trying them all, and the parts that do so only
/// together: a fast motor may need rollers that hold it.
/// </summary>
public static class PartsAdvice
{
    private const int KnownMachines = 6,
        ChangesToKnown = 4;

    /// <summary>Defeats in a row after which another machine is worth the work.</summary>
    private const int Stuck = 8;

    // A search looks at fewer runs: it asks which machine is better, not how good one is.
    private const int ManyRuns = 60;

    // Nobody notices less.
    private const double LeastGain = 0.05;

    /// <summary>For the machine of a race that was run: the part that would have helped most, and a whole build where that wouldn't have won.
    /// Who keeps losing with a machine that can't be made better is told of another one.</summary>
    /// <returns>The search, which reads nothing more from the store. IsBest: nothing that he has would help, and the machine mostly reaches
    /// the goal.</returns>
    public static Func<(List<RacePartsAdvice> Parts, bool IsBest)>? After(Request request, EntryDocument entry)
    {
        if (request.Store.Find<RaceFilmDocument>(entry.Owner, entry.Id) is not { } film)
            return null;
        RaceResultRecord race = PackedRecord.Unpack<RaceResultRecord>(film.Packed);
        IReadOnlyList<int> rules = request.Service<RaceEntries>().Rules(entry.RaceId);
        if (Bench.Of(request, entry.MachineId, race.courseData!, race.laps, rules) is not { } bench)
            return null;
        bool isStuck = IsStuck(request, entry);
        return () =>
        {
            RacePartsAdvice? best = OnePart(bench);
            if (best is not null && IsEnough(entry, best))
                return ([best], false);
            RacePartsAdvice? build = Together(bench)
                ?? (best is null && isStuck ? LikeTheFastest(request, bench, race.courseData!.courseId) : null);
            return (
                [.. new[] { best, build }.OfType<RacePartsAdvice>()],
                best is null && build is null && bench.Finished >= PartsSearch.UsualFinishes
            );
        };
    }

    /// <summary>Before a race: that part, and a whole build when more of them help.</summary>
    /// <returns>The search, which reads nothing more from the store.</returns>
    public static Func<IEnumerable<RacePartsAdvice>>? Before(
        Request request,
        long machineId,
        Course course,
        int laps,
        IReadOnlyList<int> rules
    ) =>
        Bench.Of(request, machineId, course, laps, rules) is { } bench
            ? () => new[] { OnePart(bench), Together(bench) }.OfType<RacePartsAdvice>()
            : null;

    /// <summary>Who left the track needs to stay on it first.</summary>
    private static bool IsEnough(EntryDocument entry, RacePartsAdvice part) =>
        !entry.HasFinished || entry.OwnRow.time - part.gainMsec < entry.Rows.Where(row => row.time > 0).Min(row => row.time);

    private static bool IsStuck(Request request, EntryDocument entry) =>
        entry.Category == Definitions.RaceCategory.WORLD
        && new WorldProgress(request, entry.At).Stage(WorldRaces.StageOf(entry.RaceId)) is { Lost: >= Stuck } stage
        && stage.LostLevel == entry.Level;

    private static RacePartsAdvice? OnePart(Bench bench)
    {
        PartsSearch search = bench.Start(bench.Own);
        TrialResult before = search.Result;
        return search.Improve(LeastGain) is { } first ? bench.Advice(before, search.Settings, search.Result, first.Position) : null;
    }

    /// <summary>Several parts, each of which has to be worth its change.</summary>
    private static RacePartsAdvice? Together(Bench bench)
    {
        if (bench.Build.Fastest() is not { } best)
            return null;
        TrialResult before = bench.Start(bench.Own).Result;
        RacePartsAdvice advice = bench.Advice(before, best.Settings, best.Result, Definitions.PositionId.MOTOR);
        int parts = advice.machinePartsSettingList.Count;
        return parts > 1 && best.Result.Cost <= before.Cost - LeastGain * parts ? advice : null;
    }

    /// <summary>The machines that are known to be fast on a course, as far as the player has their parts.</summary>
    private static RacePartsAdvice? LikeTheFastest(Request request, Bench bench, int courseId)
    {
        PartsSearch? best = request
            .Server.Rivals.On(courseId)
            .Take(KnownMachines)
            .Select(bench.Like)
            .Where(MachinePositionRules.HasRequirePartsSetting)
            .Select(bench.Start)
            .MinBy(search => search.Result.Cost);
        if (best is null)
            return null;
        for (int i = 0; i < ChangesToKnown && best.Improve(LeastGain, rebuilds: true) is not null; i++) { }
        TrialResult before = bench.Start(bench.Own).Result;
        return best.Result.Cost > before.Cost - LeastGain
            ? null
            : bench.Advice(before, best.Settings, best.Result, Definitions.PositionId.MOTOR);
    }

    public static CourseTrial TrialOn(Course course, int laps) =>
        new(
            RaceCatalogue.Default,
            Track.TryLay(RaceCatalogue.Default, course, out string? problem) ?? throw new InvalidDataException(problem),
            laps
        );

    /// <summary>A machine as it is, and all parts that could be on it.</summary>
    private sealed class Bench(
        Request request,
        MachineDocument machine,
        List<MachinePartsSetting> own,
        CourseTrial trial,
        IReadOnlyList<int> rules
    )
    {
        private readonly MachinePositionRules m_rules = request.Server.PartPlaces;
        private readonly List<PartDocument> m_parts = [.. request.Service<PartBox>().Loose];

        public List<MachinePartsSetting> Own => own;

        /// <summary>Finds the best machine for the race.</summary>
        public AutoBuild Build { get; } =
            new(request, machine, new ApiTavrinRequestMachineBuildMachineSetting { machinePartsSettingList = own }, (trial, rules));

        /// <summary>How often the machine reaches the goal as it is.</summary>
        public double Finished => trial.Run(Start(own).Machine, ManyRuns).Finished;

        /// <summary>Nothing when the machine is gone or can't drive.</summary>
        public static Bench? Of(Request request, long machineId, Course course, int laps, IReadOnlyList<int> rules)
        {
            if (request.Store.Find<MachineDocument>(request.UserId, machineId) is not { } machine)
                return null;
            List<MachinePartsSetting> own =
            [
                .. request
                    .Service<Machines>()
                    .Settings(machine)
                    .Where(setting => !MachinePositions.IsVisualBodyPartsPosition(setting.positionId)),
            ];
            return MachinePositionRules.HasRequirePartsSetting(own) ? new Bench(request, machine, own, TrialOn(course, laps), rules) : null;
        }

        public PartsSearch Start(List<MachinePartsSetting> settings)
        {
            long body = PartAt(settings, Definitions.PositionId.BODY)!.instanceId;
            return new PartsSearch(
                request,
                trial,
                settings,
                m_parts.Find(part => part.Id == body)?.OverLimit ?? 0,
                m_parts,
                safe: AutoBuild.StaysOnTrack,
                rules: rules
            );
        }

        /// <summary>Another machine, built of the player's parts. What he lacks stays away; what every machine needs is his own
        /// then.</summary>
        public List<MachinePartsSetting> Like(MachineSheet other)
        {
            List<MachinePartsSetting> settings = [];
            List<PartDocument> left = [.. m_parts];
            List<RaceRegulationDetail> partRules = PartRules.Find(rules);
            foreach (int position in other.Parts.Select(part => part.Key).Union(MachinePositions.Required).Order())
            {
                int wanted = other.Parts.FirstOrDefault(part => part.Key == position).Value;
                PartDocument? part = left.Find(part => part.ItemId == wanted && PartRules.Allow(partRules, position, wanted))
                    ?? (
                        !MachinePositions.Required.Contains(position)
                            ? null
                            : left.Find(part => part.Id == PartAt(own, position)?.instanceId)
                    );
                if (part is null || !m_rules.Fits(settings, position, part.ItemId, out _))
                    continue;
                left.Remove(part);
                settings.Add(new MachinePartsSetting { positionId = position, parts = PartBox.OnMachine(part) });
            }
            return settings;
        }

        /// <param name="telling">The place whose part is named.</param>
        public RacePartsAdvice Advice(TrialResult before, List<MachinePartsSetting> settings, TrialResult then, int telling) =>
            new()
            {
                machineId = machine.Id,
                machinePartsSettingList =
                [
                    .. settings.Where(setting => setting.parts?.instanceId != PartAt(own, setting.positionId)?.instanceId),
                ],
                purgePositionIdList =
                [
                    .. own.Where(setting => setting.parts is { dummyFlag: 0 })
                        .Select(setting => setting.positionId)
                        .Except(settings.Select(setting => setting.positionId)),
                ],
                itemId = PartAt(settings, telling)?.partsId ?? 0,
                removedItemId = PartAt(own, telling)?.partsId ?? 0,
                gainMsec = before.Finished == 0 ? 0 : (int)Math.Round(Math.Max(0, before.Seconds - then.Seconds) * 1000),
                finishGainBp = (int)Math.Round((then.Finished - before.Finished) * 10000),
            };

        private static MachineParts? PartAt(List<MachinePartsSetting> settings, int position) =>
            settings.Find(setting => setting.positionId == position)?.parts;
    }
}
