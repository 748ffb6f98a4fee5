using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Races;

/// <summary>
/// A machine of what the player wants his parts to be good at. It is never slower than the one that stands in the garage, and leaves the
/// track seldom or no more often; where two builds bring as much of the wish, the faster one is taken. The same wish ends at the same
/// machine, however often it is asked for.
/// </summary>
public static class AutoBuild
{
    // In seconds on one course.
    private const double LeastGain = 0.03;

    /// <summary>What one rank more of the wished value is worth, as a share of the time.</summary>
    private const double WorthOfRank = 0.015;

    /// <summary>So much slower a build may be that keeps the machine's own body, and with it its look.</summary>
    private const double WorthOfBody = 0.02;

    private const int RunsElsewhere = 8,
        RunsEverywhere = 40;
    private const double UsualFinishes = 0.9,
        HardlyEver = 0.03,
        Seldom = 0.1;

    // Tight bends, steps, a short landing, one behind the highest speed on five lanes, a long flight: who drives well here does so nearly everywhere.
    private static readonly int[] s_mix = [1001, 1003, 1008, 1009, 1011, 1012];

    private static readonly Lazy<CourseTrial> s_everywhere = new(() =>
        new CourseTrial(
            RaceCatalogue.Default,
            [.. s_mix.Select(id => RaceCatalogue.Default.Courses[id]).Select(course => (course.Track, course.Laps))]
        )
    );

    private static readonly Lazy<CourseTrial[]> s_each = new(() =>
        [.. RaceCatalogue.Default.Courses.Values.Select(course => new CourseTrial(RaceCatalogue.Default, course.Track, course.Laps))]
    );

    private static readonly List<PartsWish> s_bends =
    [
        .. RaceCatalogue
            .Default.Parts.Values.SelectMany(part => part.Positions)
            .Distinct()
            .Select(position => new PartsWish
            {
                positionId = position,
                raceBasicParamId = Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_CORNER_SPEED,
            }),
    ];

    /// <summary>What is made for one race is also driven in others: there it must reach the goal most times, or as often as
    /// before.</summary>
    public static bool StaysOnTrack(MachinePhysics before, MachinePhysics then)
    {
        double finished = Finished(then);
        return finished >= UsualFinishes || finished >= Finished(before);

        static double Finished(MachinePhysics machine) => s_everywhere.Value.Run(machine, RunsElsewhere).Finished;
    }

    /// <summary>The whole machine but its visual body, beside the one that stands in the garage.</summary>
    public static ApiTavrinResponseMachineBuildMachineSetting Of(
        Request request,
        MachineDocument machine,
        ApiTavrinRequestMachineBuildMachineSetting wanted
    )
    {
        List<PartDocument> parts = [.. request.Service<PartBox>().Loose];
        List<MachinePartsSetting> own = [.. request.Service<Machines>().Settings(machine).Where(IsRaced)];
        CourseTrial trial = s_everywhere.Value;
        int courses = s_mix.Length;
        IReadOnlyList<int> rules = [];
        if (wanted.raceUniqueId != "" && request.Service<RaceEntries>().Describe(wanted.raceUniqueId) is { course: { } course } race)
        {
            trial = PartsAdvice.TrialOn(course, race.laps);
            courses = 1;
            rules = request.Service<RaceEntries>().Rules(wanted.raceUniqueId);
        }
        PartsSearch.Driven driven = new();
        MachineParts? body = BodyOf(own);
        List<MachinePartsSetting> allowed = Allowed(request, own, parts, rules);
        parts.RemoveAll(part => part.ItemId == body?.partsId && part.Id != body.instanceId);
        Func<List<MachinePartsSetting>, double> wishes = Taste(request, wanted.partsWishList, parts);

        TrialResult? now = null;
        MachinePhysics? standing = null;
        Dictionary<CourseTrial, double> usual = [];
        if (Search(allowed) is { } garage)
            (now, standing) = (garage.Result, garage.Machine);
        PartsSearch? best = null;
        double least = double.MaxValue;
        Consider(allowed);
        // Where what is wished for alone flies off now and then, a machine for bends is another way to begin.
        if (Consider(Chosen(wishes)) > HardlyEver)
            Consider(Chosen(Taste(request, s_bends, parts)));
        if (best is null)
            return new ApiTavrinResponseMachineBuildMachineSetting { machinePartsSettingList = own };
        TrialResult then = best.Result;
        return new ApiTavrinResponseMachineBuildMachineSetting
        {
            machinePartsSettingList = [.. best.Settings.Select(Kept)],
            gainMsec =
                now is not { Finished: > 0 } || then.Finished == 0
                    ? 0
                    : (int)Math.Round((now.Value.Seconds - then.Seconds) / courses * 1000),
            finishGainBp = now is null ? 0 : (int)Math.Round((then.Finished - now.Value.Finished) * 10000),
        };

        // A twin that brings nothing isn't worth a change.
        MachinePartsSetting Kept(MachinePartsSetting setting) =>
            own.Find(old => old.positionId == setting.positionId) is { parts: { } old } stays
            && old.partsId == setting.parts?.partsId
            && WorkOn(old) >= WorkOn(setting.parts)
            && !best.Settings.Exists(other => other.parts?.instanceId == old.instanceId)
                ? stays
                : setting;

        int WorkOn(MachineParts part) => parts.Find(one => one.Id == part.instanceId)?.Customize.Sum(slot => 1 + slot.customizeLevel) ?? 0;

        // What stands there is considered first: another way to build has to bring more than it. Tells how much more often it leaves the
        // track.
        double Consider(List<MachinePartsSetting> start)
        {
            if (Search(start) is not { } search)
                return 1;
            Climb(search);
            double leaves = LeavesMore(search.Machine),
                cost = search.Cost * (1 + leaves);
            if (leaves <= Seldom && cost < least - LeastGain * courses)
            {
                best = search;
                least = cost;
            }
            return leaves;
        }

        // First without a look at what stands there: who may only get better from the start on doesn't come far.
        List<MachinePartsSetting> Chosen(Func<List<MachinePartsSetting>, double> taste)
        {
            List<MachinePartsSetting> chosen = Allowed(request, Mounted(wanted.machinePartsSettingList, parts), parts, rules);
            if (Search(chosen, taste) is not { } search)
                return chosen;
            Climb(search);
            return search.Settings;
        }

        void Climb(PartsSearch search)
        {
            while (search.Improve(LeastGain * courses, rebuilds: true) is not null) { }
        }

        PartsSearch? Search(List<MachinePartsSetting> settings, Func<List<MachinePartsSetting>, double>? free = null) =>
            MachinePositionRules.HasRequirePartsSetting(settings)
                ? new PartsSearch(
                    request,
                    trial,
                    settings,
                    parts.Find(part => part.Id == BodyOf(settings)!.instanceId)?.OverLimit ?? 0,
                    parts,
                    free ?? (build => wishes(build) * (BodyOf(build)?.instanceId == body?.instanceId ? 1 : 1 + WorthOfBody)),
                    free is null ? IsNoWorse : null,
                    courses == 1 ? StaysOnTrack
                        : free is not null ? null
                        : (_, then) => LeavesMore(then) <= HardlyEver,
                    rules,
                    driven
                )
                : null;

        // What is made for no race in particular may come to any course next: this looks at the one where the track is left most. Six
        // together would hide it.
        double LeavesMore(MachinePhysics then) =>
            courses == 1 || standing is null
                ? 0
                : s_each.Value.Max(course =>
                    course.Run(then, RunsEverywhere).Finished is < 1 and var finished ? Math.Max(UsualOn(course) - finished, 0) : 0
                );

        double UsualOn(CourseTrial course) =>
            usual.TryGetValue(course, out double finished) ? finished : usual[course] = course.Run(standing, RunsEverywhere).Finished;

        bool IsNoWorse(TrialResult then) =>
            now is not { Finished: > 0 } before || (then.Seconds <= before.Seconds && then.Finished >= before.Finished);
    }

    private static MachineParts? BodyOf(List<MachinePartsSetting> settings) =>
        settings.Find(setting => setting.positionId == Definitions.PositionId.BODY)?.parts;

    private static bool IsRaced(MachinePartsSetting setting) => !MachinePositions.IsVisualBodyPartsPosition(setting.positionId);

    /// <summary>The same machine as a race lets it start: another part stands in for each that its rules forbid.</summary>
    private static List<MachinePartsSetting> Allowed(
        Request request,
        List<MachinePartsSetting> settings,
        List<PartDocument> parts,
        IReadOnlyList<int> rules
    )
    {
        List<RaceRegulationDetail> partRules = PartRules.Find(rules);
        if (settings.All(setting => setting.parts is not { } part || PartRules.Allow(partRules, setting.positionId, part.partsId)))
            return settings;
        MachinePositionRules places = request.Server.Groups.OfType<MachineCommands>().Single().Rules;
        List<MachinePartsSetting> allowed = [];
        foreach (MachinePartsSetting setting in settings.OrderBy(setting => setting.positionId))
        {
            IEnumerable<MachineParts> others = parts
                .Where(part => !settings.Exists(used => used.parts?.instanceId == part.Id))
                .Select(PartBox.OnMachine);
            MachineParts? part = others
                .Prepend(setting.parts)
                .OfType<MachineParts>()
                .FirstOrDefault(part =>
                    PartRules.Allow(partRules, setting.positionId, part.partsId)
                    && !allowed.Exists(used => used.parts?.instanceId == part.instanceId && part.instanceId != 0)
                    && places.Fits(allowed, setting.positionId, part.partsId, out _)
                );
            if (part is not null)
                allowed.Add(new MachinePartsSetting { positionId = setting.positionId, parts = part });
        }
        return allowed;
    }

    /// <summary>The more a build's parts bring of what they were wanted for, the less its time counts.</summary>
    private static Func<List<MachinePartsSetting>, double> Taste(Request request, List<PartsWish> wishes, List<PartDocument> parts)
    {
        MachineTables tables = RaceTables.Default;
        var customized = parts.ToDictionary(part => part.Id, part => part.Customize);
        var wished = wishes
            .DistinctBy(wish => wish.positionId)
            .ToDictionary(
                wish => wish.positionId,
                wish =>
                    (
                        Basic: tables.Basics.FirstOrDefault(basic => basic.raceBasicParamId == wish.raceBasicParamId),
                        Rank: request
                            .Server.Masters.Rows<ItemRaceParamBasicMachineRankMaster>()
                            .Where(band => band.raceBasicParamId == wish.raceBasicParamId)
                            .Skip(1)
                            .Select(band => band.raceParamRangeMax - band.raceParamRangeMin + 1)
                            .FirstOrDefault()
                    )
            );
        Dictionary<(int, long), double> known = [];
        return settings => Math.Exp(-WorthOfRank * settings.Sum(Ranks));

        double Ranks(MachinePartsSetting setting)
        {
            if (
                setting.parts is null
                || !wished.TryGetValue(setting.positionId, out (ItemRaceParamBasicMaster? Basic, int Rank) wish)
                || wish is not { Basic: { } basic, Rank: > 0 }
            )
                return 0;
            (int positionId, long instanceId) key = (setting.positionId, setting.parts.instanceId);
            if (!known.TryGetValue(key, out double ranks))
                known[key] = ranks =
                    MachineValues.Basic(
                        tables,
                        basic,
                        MachineValues.OfParts(tables, [setting], part => customized.GetValueOrDefault(part.instanceId), [])
                    ) / wish.Rank;
            return ranks;
        }
    }

    /// <summary>What was chosen, as far as the player has it: for a part that isn't his its twin.</summary>
    private static List<MachinePartsSetting> Mounted(List<MachinePartsSetting> chosen, List<PartDocument> parts)
    {
        List<PartDocument> left = [.. parts];
        List<MachinePartsSetting> settings = [];
        foreach (MachinePartsSetting setting in chosen.Where(IsRaced).DistinctBy(setting => setting.positionId))
        {
            if (setting.parts is not { } wanted)
                continue;
            if (wanted.dummyFlag != 0)
                settings.Add(setting);
            else if ((left.Find(part => part.Id == wanted.instanceId) ?? left.Find(part => part.ItemId == wanted.partsId)) is { } part)
            {
                left.Remove(part);
                settings.Add(new MachinePartsSetting { positionId = setting.positionId, parts = PartBox.OnMachine(part) });
            }
        }
        return settings;
    }
}
