using Tavrin.Protocol.Machines;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Races;

/// <summary>
/// A machine of what the player wants his parts to be good at. It is slower than the one that stands in the garage only where that one
/// often leaves the track, and leaves it seldom or no more often; where two builds bring as much of the wish, the faster one is taken. The
/// same wish ends at the same machine, however often it is asked for. Once it is made, it reads nothing more from the store.
/// </summary>
public sealed class AutoBuild
{
    // In seconds on one course.
    private const double LeastGain = 0.03;

    /// <summary>So much slower a build may be that keeps the machine's own body, and with it its look.</summary>
    private const double WorthOfBody = 0.02;

    private const int RunsElsewhere = 8,
        RunsEverywhere = 40,
        MostSteadied = 4;
    private const double HardlyEver = 0.03,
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

    private static readonly List<PartsWish> s_bends = Everywhere(Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_CORNER_SPEED);

    private static readonly List<PartsWish>[] s_others =
    [
        s_bends,
        Everywhere(Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_STRAIGHT_SPEED),
        Everywhere(Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_DASH),
        Everywhere(Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_DURABILITY),
    ];

    private readonly Request m_request;
    private readonly ApiTavrinRequestMachineBuildMachineSetting m_wanted;
    private readonly CourseTrial m_trial;

    /// <summary>Of the race that the machine is made for, if it is for one.</summary>
    private readonly IReadOnlyList<int> m_rules;
    private readonly List<PartDocument> m_parts;
    private readonly List<MachinePartsSetting> m_own;
    private PartsTaste m_wishes;
    private readonly PartsSearch.Driven m_driven = new();

    /// <summary>The machine that stands in the garage, as the race lets it start. None when it can't drive.</summary>
    private readonly PartsSearch? m_standing;
    private readonly Dictionary<CourseTrial, double> m_usual = [];
    private readonly Dictionary<MachinePhysics, double> m_leaves = [];
    private PartsSearch? m_best;
    private double m_least = double.MaxValue;

    /// <param name="race">What the machine is made for; otherwise the wish names it, or it is made for all courses.</param>
    public AutoBuild(
        Request request,
        MachineDocument machine,
        ApiTavrinRequestMachineBuildMachineSetting wanted,
        (CourseTrial Trial, IReadOnlyList<int> Rules)? race = null
    )
    {
        m_request = request;
        m_wanted = wanted;
        if (
            race is null
            && wanted.raceUniqueId != ""
            && request.Service<RaceEntries>().Describe(wanted.raceUniqueId) is { course: { } course } named
        )
            race = (PartsAdvice.TrialOn(course, named.laps), request.Service<RaceEntries>().Rules(wanted.raceUniqueId));
        (m_trial, m_rules) = race ?? (s_everywhere.Value, []);
        m_parts = [.. request.Service<PartBox>().Loose];
        m_own = [.. request.Service<Machines>().Settings(machine).Where(IsRaced)];
        List<MachinePartsSetting> allowed = Allowed(m_own);
        MachineParts? body = BodyOf(m_own);
        m_parts.RemoveAll(part => part.ItemId == body?.partsId && part.Id != body.instanceId);
        m_wishes = new PartsTaste(request, wanted.partsWishList, m_parts);
        m_standing = Search(allowed);
    }

    private bool IsForRace => m_trial.Courses == 1;

    private double Gain => LeastGain * m_trial.Courses;

    /// <summary>The whole machine but its visual body, beside the one that stands in the garage.</summary>
    public void Find(ApiTavrinResponseMachineBuildMachineSetting answer)
    {
        PartsSearch? best = Best(m_wishes);
        if (best is null || IsOwn(Built(best)))
            best = FastestOfOthers() ?? best;
        if (best is null)
        {
            answer.machinePartsSettingList = m_own;
            return;
        }
        TrialResult? now = m_standing?.Result;
        TrialResult then = best.Result;
        answer.machinePartsSettingList = Built(best);
        answer.gainMsec = now is null ? 0 : (int)Math.Round(then.SecondsLessThan(now.Value) * 1000);
        answer.finishGainBp = (int)Math.Round((then.Finished - (now?.Finished ?? 0)) * 10000);
    }

    /// <summary>The best machine alone, and how it does; none when nothing drives.</summary>
    public (List<MachinePartsSetting> Settings, TrialResult Result)? Fastest() =>
        Best(m_wishes) is { } best ? (Built(best), best.Result) : null;

    private PartsSearch? Best(PartsTaste wishes)
    {
        (m_wishes, m_best, m_least) = (wishes, null, double.MaxValue);
        if (m_standing is not null)
            Consider(m_standing.Settings);
        // With the own body's look in mind a search gets stuck with some garages, without it with others.
        foreach (bool isAnyBodyAsGood in new[] { false, true })
        {
            // A machine for bends is another way to begin: there a fast motor may wait for rollers that hold it.
            Consider(Chosen(wishes, isAnyBodyAsGood));
            Consider(Chosen(new PartsTaste(m_request, s_bends, m_parts), isAnyBodyAsGood));
        }
        return m_best;
    }

    /// <summary>Parts that make the machine faster may lower what is wished for. Where nothing else helps they are better than no
    /// answer.</summary>
    private PartsSearch? FastestOfOthers() =>
        s_others
            .Select(wishes => Best(new PartsTaste(m_request, wishes, m_parts)))
            .OfType<PartsSearch>()
            .Where(search => m_standing is null || search.Result.Cost <= m_standing.Result.Cost - Gain)
            .MinBy(search => search.Result.Cost);

    private bool IsOwn(List<MachinePartsSetting> built) => built.Select(PartAt).ToHashSet().SetEquals(m_own.Select(PartAt));

    private static (int, long?) PartAt(MachinePartsSetting setting) => (setting.positionId, setting.parts?.instanceId);

    private List<MachinePartsSetting> Built(PartsSearch search) => [.. search.Settings.Select(setting => Kept(search, setting))];

    /// <summary>A twin that brings nothing isn't worth a change.</summary>
    private MachinePartsSetting Kept(PartsSearch search, MachinePartsSetting setting) =>
        m_own.Find(old => old.positionId == setting.positionId) is { parts: { } old } stays
        && old.partsId == setting.parts?.partsId
        && !search.Settings.Exists(other => other.parts?.instanceId == old.instanceId)
        && m_parts.Find(part => part.Id == old.instanceId) is { } own
        && PartsSearch.WorthOf(own).CompareTo(WorthOf(setting.parts)) >= 0
        && search.IsAsGoodWith(new PartsSearch.Change(setting.positionId, own), Gain)
            ? stays
            : setting;

    private (int, int, int) WorthOf(MachineParts part) =>
        m_parts.Find(one => one.Id == part.instanceId) is { } owned ? PartsSearch.WorthOf(owned) : default;

    /// <summary>Makes the best of a build. What stands in the garage comes first: another way to build has to bring more than it.</summary>
    private void Consider(List<MachinePartsSetting> start)
    {
        if (Search(start) is not { } search)
            return;
        Climb(search);
        if (LeavesMore(search.Machine) > Seldom && Steadied(search) is { } steadied)
            search = steadied;
        double leaves = LeavesMore(search.Machine),
            cost = search.Cost * (1 + leaves);
        if (leaves <= Seldom && cost < m_least - Gain)
            (m_best, m_least) = (search, cost);
    }

    /// <summary>A fast machine may fly off on one course only. There a part or two keep it on the track, which all courses together hardly
    /// reward.</summary>
    private PartsSearch? Steadied(PartsSearch fast)
    {
        List<MachinePartsSetting> settings = fast.Settings;
        for (int i = 0; i < MostSteadied; i++)
        {
            m_request.Left.ThrowIfCancellationRequested();
            if (Search(settings) is not { } now)
                break;
            if (LeavesMore(now.Machine) <= HardlyEver)
            {
                Climb(now);
                return now;
            }
            PartsSearch there = new(
                m_request,
                s_each.Value.MaxBy(course => UsualOn(course) - course.Run(now.Machine, RunsEverywhere).Finished)!,
                settings,
                m_parts.Find(part => part.Id == BodyOf(settings)!.instanceId)?.OverLimit ?? 0,
                m_parts,
                rules: m_rules
            );
            if (there.Improve(LeastGain, rebuilds: true) is null)
                break;
            settings = there.Settings;
        }
        return null;
    }

    /// <summary>What the player has chosen, improved without a look at what stands in the garage: who may only get better from the start on
    /// doesn't come far.</summary>
    private List<MachinePartsSetting> Chosen(PartsTaste taste, bool isAnyBodyAsGood)
    {
        List<MachinePartsSetting> chosen = Allowed(Mounted());
        if (Search(chosen, taste, isAnyBodyAsGood) is not { } search)
            return chosen;
        Climb(search);
        return search.Settings;
    }

    private void Climb(PartsSearch search)
    {
        while (search.Improve(Gain, rebuilds: true) is not null)
            m_request.Left.ThrowIfCancellationRequested();
    }

    /// <param name="free">Nothing else counts.</param>
    private PartsSearch? Search(List<MachinePartsSetting> settings, PartsTaste? free = null, bool isAnyBodyAsGood = false) =>
        MachinePositionRules.HasRequirePartsSetting(settings)
            ? new PartsSearch(
                m_request,
                m_trial,
                settings,
                m_parts.Find(part => part.Id == BodyOf(settings)!.instanceId)?.OverLimit ?? 0,
                m_parts,
                build => (free ?? m_wishes).Of(build) * (isAnyBodyAsGood ? 1 : WorthOfLook(build)),
                free is null ? IsNoWorse : null,
                IsForRace ? StaysOnTrack
                    : free is not null ? null
                    : (_, then) => LeavesMore(then) <= HardlyEver,
                m_rules,
                m_driven
            )
            : null;

    private double WorthOfLook(List<MachinePartsSetting> build) =>
        BodyOf(build)?.instanceId == BodyOf(m_own)?.instanceId ? 1 : 1 + WorthOfBody;

    private bool IsNoWorse(TrialResult then) =>
        m_standing?.Result is not { Finished: > 0 } now
        || (then.Finished >= now.Finished && (then.Seconds <= now.Seconds || now.Finished < PartsSearch.UsualFinishes));

    /// <summary>What is made for no race in particular may come to any course next: this looks at the one where the track is left most. Six
    /// together would hide it.</summary>
    private double LeavesMore(MachinePhysics then)
    {
        if (IsForRace || m_standing is null)
            return 0;
        if (m_leaves.TryGetValue(then, out double known))
            return known;
        List<double> finished = m_request.Server.Searches.AtOnce(s_each.Value, course => course.Run(then, RunsEverywhere).Finished);
        return m_leaves[then] = s_each
            .Value.Zip(finished)
            .Max(course => course.Second < 1 ? Math.Max(UsualOn(course.First) - course.Second, 0) : 0);
    }

    private double UsualOn(CourseTrial course) =>
        m_usual.TryGetValue(course, out double finished)
            ? finished
            : m_usual[course] = course.Run(m_standing!.Machine, RunsEverywhere).Finished;

    /// <summary>What is made for one race is also driven in others: there it must reach the goal most times, or as often as
    /// before.</summary>
    public static bool StaysOnTrack(MachinePhysics before, MachinePhysics then)
    {
        double finished = Finished(then);
        return finished >= PartsSearch.UsualFinishes || finished >= Finished(before);

        static double Finished(MachinePhysics machine) => s_everywhere.Value.Run(machine, RunsElsewhere).Finished;
    }

    /// <summary>The same wish for every part.</summary>
    private static List<PartsWish> Everywhere(int basic) =>
        [
            .. RaceCatalogue
                .Default.Parts.Values.SelectMany(part => part.Positions)
                .Distinct()
                .Select(position => new PartsWish { positionId = position, raceBasicParamId = basic }),
        ];

    private static MachineParts? BodyOf(List<MachinePartsSetting> settings) =>
        settings.Find(setting => setting.positionId == Definitions.PositionId.BODY)?.parts;

    private static bool IsRaced(MachinePartsSetting setting) => !MachinePositions.IsVisualBodyPartsPosition(setting.positionId);

    /// <summary>The same machine as a race lets it start: another part stands in for each that its rules forbid.</summary>
    private List<MachinePartsSetting> Allowed(List<MachinePartsSetting> settings)
    {
        List<RaceRegulationDetail> partRules = PartRules.Find(m_rules);
        if (settings.All(setting => setting.parts is not { } part || PartRules.Allow(partRules, setting.positionId, part.partsId)))
            return settings;
        MachinePositionRules places = m_request.Server.PartPlaces;
        List<MachinePartsSetting> allowed = [];
        foreach (MachinePartsSetting setting in settings.OrderBy(setting => setting.positionId))
        {
            IEnumerable<MachineParts> others = m_parts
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

    /// <summary>What was chosen, as far as the player has it: for a part that isn't his its twin.</summary>
    private List<MachinePartsSetting> Mounted()
    {
        List<PartDocument> left = [.. m_parts];
        List<MachinePartsSetting> settings = [];
        foreach (MachinePartsSetting setting in m_wanted.machinePartsSettingList.Where(IsRaced).DistinctBy(setting => setting.positionId))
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
