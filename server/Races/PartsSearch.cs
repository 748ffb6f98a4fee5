using System.Collections.Concurrent;
using Tavrin.Protocol.Machines;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Races;

/// <summary>A machine that gets better by one part after the other: all spare parts are tried at all their places, and the best one
/// stays.</summary>
public sealed class PartsSearch
{
    private const int Runs = 30,
        RunsOfMix = 12,
        Finalists = 10;

    /// <summary>From this share of runs that reach the goal on, a machine mostly stays on the track.</summary>
    public const double UsualFinishes = 0.9;

    // Seconds, more than any race takes.
    private const double Barred = 1000;

    /// <summary>How machines did in a trial, by their values, and what can be made of a build. Searches that share it drive none again, and
    /// go the same way fast.</summary>
    public sealed class Driven
    {
        public Dictionary<string, double> Glances { get; } = [];
        public Dictionary<string, TrialResult> Results { get; } = [];
        internal Dictionary<string, List<(Change Change, double Result)>> Changes { get; } = [];
        internal Dictionary<(string Before, string Then), bool> Safe { get; } = [];

        /// <summary>The same values are the same machine.</summary>
        internal ConcurrentDictionary<string, MachinePhysics> Machines { get; } = [];
    }

    /// <summary>Without a part the place is emptied.</summary>
    public sealed record Change(int Position, PartDocument? Part);

    private readonly CourseTrial m_trial;
    private readonly Driven m_driven;
    private readonly MachinePositionRules m_places;
    private readonly Dictionary<long, PartDocument> m_parts;
    private readonly Func<List<MachinePartsSetting>, double>? m_taste;
    private readonly Func<TrialResult, bool>? m_allowed;
    private readonly Func<MachinePhysics, MachinePhysics, bool>? m_safe;
    private readonly Searches m_searches;
    private readonly Masters m_masters;
    private readonly IReadOnlyList<int> m_rules;
    private readonly List<RaceRegulationDetail> m_part_rules;
    private readonly int m_runs;

    /// <param name="parts">All that the machine may have; what isn't on it is spare. Of spare twins only the best is tried.</param>
    /// <param name="taste">What a build's time is multiplied with: less for what shall be liked better.</param>
    /// <param name="allowed">A build that does like this comes before all others.</param>
    /// <param name="safe">Asked of the machine before and after the best changes, one by one: the first of which it is true is made.</param>
    /// <param name="rules">Of the race that the machine is for: no part comes that they forbid, and it drives there without the skills
    /// that they silence.</param>
    /// <param name="driven">Of other searches with the same trial, rules and parts; what is safe must be the same for all.</param>
    public PartsSearch(
        Request request,
        CourseTrial trial,
        IEnumerable<MachinePartsSetting> settings,
        int overLimit,
        IEnumerable<PartDocument> parts,
        Func<List<MachinePartsSetting>, double>? taste = null,
        Func<TrialResult, bool>? allowed = null,
        Func<MachinePhysics, MachinePhysics, bool>? safe = null,
        IReadOnlyList<int>? rules = null,
        Driven? driven = null
    )
    {
        m_driven = driven ?? new();
        m_trial = trial;
        m_taste = taste;
        m_allowed = allowed;
        m_safe = safe;
        m_searches = request.Server.Searches;
        m_masters = request.Server.Masters;
        m_rules = rules ?? [];
        m_part_rules = PartRules.Find(m_rules);
        m_places = request.Server.PartPlaces;
        Settings = [.. settings];
        OverLimit = overLimit;
        m_parts = parts.OrderByDescending(part => WorthOf(part).Customized).ThenBy(part => part.Id).ToDictionary(part => part.Id);
        // Several courses together even out the luck of each.
        m_runs = trial.Courses == 1 ? Runs : RunsOfMix;
        Result = trial.Run(Build(null), m_runs);
    }

    public List<MachinePartsSetting> Settings { get; private set; }

    public MachinePhysics Machine => Build(null);

    /// <summary>How the machine does as it is now.</summary>
    public TrialResult Result { get; private set; }

    /// <summary>The same in one number, with the taste in it; less is better.</summary>
    public double Cost => CostOf(change: null, Result);

    private int OverLimit { get; set; }

    /// <summary>Makes the best single change; none when nothing helps by at least so many seconds.</summary>
    /// <param name="rebuilds">Places may be emptied, too, and mounted parts may go to other places.</param>
    public Change? Improve(double leastGain, bool rebuilds = false)
    {
        IEnumerable<Change> finalists = Changes(rebuilds)
            .OrderBy(tried => tried.Result * Taste(tried.Change))
            .Select(tried => tried.Change)
            // What keeps a machine on the track makes it slower: at a glance it would come last.
            .Take(Result.Finished < UsualFinishes && m_trial.Courses == 1 ? int.MaxValue : Finalists);
        (Change? best, TrialResult then) = Try(finalists, m_driven.Results, machine => m_trial.Run(machine, m_runs))
            .OrderBy(tried => CostOf(tried.Change, tried.Result))
            .TakeWhile(tried => Helps(tried.Change, tried.Result, leastGain))
            .FirstOrDefault(tried => IsSafe(tried.Change));
        if (best is null)
            return null;
        Make(best);
        Result = then;
        return best;
    }

    /// <summary>What can be changed, and how the machine does then at a glance.</summary>
    private List<(Change Change, double Result)> Changes(bool rebuilds)
    {
        string build = string.Join(
            ' ',
            Settings.Select(setting => $"{setting.positionId}:{setting.parts?.partsId}:{setting.parts?.instanceId}").Prepend($"{rebuilds}")
        );
        if (m_driven.Changes.TryGetValue(build, out List<(Change, double)>? known))
            return known;
        ILookup<bool, PartDocument> parts = m_parts.Values.ToLookup(part => PlaceOf(part) != 0);
        IEnumerable<Change> changes = parts[false].GroupBy(part => part.ItemId).Select(twins => twins.MaxBy(WorthOf)!).SelectMany(Places);
        if (rebuilds)
            changes = changes.Concat(parts[true].SelectMany(Places)).Concat(Removals()).Where(KeepsFrontRoller);
        return m_driven.Changes[build] = Try(changes, m_driven.Glances, m_trial.Glance);
    }

    /// <summary>Of twins the one that is customized most is the best: skills wake at some places only. Then comes what else was done to it;
    /// among equals the rarer one, which can be customized more.</summary>
    internal static (int Customized, int Other, int Rarity) WorthOf(PartDocument part) =>
        (
            part.Customize.Sum(slot => 1 + slot.customizeLevel),
            part.Awakening.Sum(slot => slot.skillLevel) + part.DressUp.Count,
            part.Rarity
        );

    /// <summary>That change costs the machine no more than so many seconds.</summary>
    internal bool IsAsGoodWith(Change change, double leastGain) =>
        CostOf(change, Try([change], m_driven.Results, machine => m_trial.Run(machine, m_runs))[0].Result) <= Cost + leastGain;

    private bool IsSafe(Change change)
    {
        if (m_safe is null)
            return true;
        MachinePhysics before = Build(null, out string old),
            then = Build(change, out string values);
        return m_driven.Safe.TryGetValue((old, values), out bool known) ? known : m_driven.Safe[(old, values)] = m_safe(before, then);
    }

    /// <summary>Many parts differ in their looks alone: of machines with the same values only one is driven.</summary>
    private List<(Change Change, T Result)> Try<T>(IEnumerable<Change> changes, Dictionary<string, T> known, Func<MachinePhysics, T> drive)
    {
        List<(Change Change, string Values, MachinePhysics Machine)> built = m_searches.AtOnce(changes, change =>
        {
            MachinePhysics machine = Build(change, out string values);
            return (change, values, machine);
        });
        IEnumerable<(Change Change, string Values, MachinePhysics Machine)> others = built
            .Where(one => !known.ContainsKey(one.Values))
            .DistinctBy(one => one.Values);
        foreach ((string values, T result) in m_searches.AtOnce(others, one => (one.Values, drive(one.Machine))))
            known[values] = result;
        return [.. built.Select(one => (one.Change, known[one.Values]))];
    }

    /// <summary>Where no machine reaches the goal, the one that gets further is the better one.</summary>
    private bool Helps(Change change, TrialResult then, double leastGain) =>
        then.Finished > 0
            ? CostOf(change, then) <= Cost - leastGain
            : Result.Finished == 0 && m_trial.Glance(Build(change)) < m_trial.Glance(Build(null));

    private void Make(Change change)
    {
        if (change.Position == Definitions.PositionId.BODY)
            OverLimit = change.Part!.OverLimit;
        Settings = With(change);
    }

    private double Taste(Change? change) => m_taste?.Invoke(change is null ? Settings : With(change)) ?? 1;

    private double CostOf(Change? change, TrialResult result) =>
        m_allowed is null || m_allowed(result) ? result.Cost * Taste(change) : result.Cost + Barred;

    /// <summary>Where a part is mounted; 0 for a spare one.</summary>
    private int PlaceOf(PartDocument part) => Settings.Find(setting => setting.parts?.instanceId == part.Id)?.positionId ?? 0;

    private IEnumerable<Change> Places(PartDocument part)
    {
        if (!RaceCatalogue.Default.Parts.TryGetValue(part.ItemId, out CataloguePart? row))
            yield break;
        int from = PlaceOf(part);
        foreach (int position in row.Positions.Where(position => position != from))
        {
            if (!PartRules.Allow(m_part_rules, position, part.ItemId) || !m_places.Fits(Settings, position, part.ItemId, out _))
                continue;
            Change change = new(position, part);
            List<MachinePartsSetting> built = With(change);
            // What hangs on the old part must hang on the new one too.
            if (!m_places.GetDependChildIDList(position).All(child => StillFits(built, child)))
                continue;
            if (
                from != 0
                && !(
                    MachinePositionRules.HasRequirePartsSetting(built)
                    && m_places.GetDependChildIDList(from).All(child => StillFits(built, child))
                )
            )
                continue;
            if (MachinePositionRules.IsValidAccessoryPartsSetting(built) && Machines.HasRoomForLasers(m_masters, built))
                yield return change;
        }
    }

    private IEnumerable<Change> Removals() =>
        Settings
            .Where(setting => setting.parts is { dummyFlag: 0 } && m_places.GetRemoval(Settings, setting.positionId).Count == 1)
            .Select(setting => new Change(setting.positionId, Part: null))
            .Where(change => MachinePositionRules.HasRequirePartsSetting(With(change)));

    /// <summary>Rollers hold wherever they sit, but nobody wants a machine without any in front.</summary>
    private bool KeepsFrontRoller(Change change) => !HasFrontRoller(Settings) || HasFrontRoller(With(change));

    private static bool HasFrontRoller(List<MachinePartsSetting> settings) =>
        settings.Exists(setting =>
            setting.positionId is Definitions.PositionId.FRONT_ROLLER_TOP or Definitions.PositionId.FRONT_ROLLER_BOTTOM
        );

    private bool StillFits(List<MachinePartsSetting> built, int position) =>
        built.Find(setting => setting.positionId == position)?.parts is not { dummyFlag: 0 } parts
        || m_places.Fits(built, position, parts.partsId, out _);

    private List<MachinePartsSetting> With(Change change)
    {
        int from = change.Part is null ? 0 : PlaceOf(change.Part);
        List<MachinePartsSetting> built =
        [
            .. Settings.Where(setting => setting.positionId != change.Position && (from == 0 || setting.positionId != from)),
        ];
        if (change.Part is not null)
            built.Add(new MachinePartsSetting { positionId = change.Position, parts = PartBox.OnMachine(change.Part) });
        // Two mounted parts change places where they can.
        if (
            from != 0
            && Settings.Find(setting => setting.positionId == change.Position)?.parts is { dummyFlag: 0 } other
            && PartRules.Allow(m_part_rules, from, other.partsId)
            && m_places.Fits(built, from, other.partsId, out _)
        )
            built.Add(new MachinePartsSetting { positionId = from, parts = other });
        return [.. built.OrderBy(setting => setting.positionId)];
    }

    private List<MachinePartsSetting> Silenced(List<MachinePartsSetting> settings)
    {
        if (m_rules.Count == 0)
            return settings;
        List<MachinePartsSetting> copies =
        [
            .. settings.Select(setting => new MachinePartsSetting
            {
                positionId = setting.positionId,
                parts = m_parts.TryGetValue(setting.parts?.instanceId ?? 0, out PartDocument? part)
                    ? PartBox.OnMachine(part)
                    : setting.parts,
            }),
        ];
        SkillRules.Silence(m_masters, copies, m_rules);
        return copies;
    }

    private MachinePhysics Build(Change? change) => Build(change, out _);

    /// <param name="values">All that its races hang on, in one text.</param>
    private MachinePhysics Build(Change? change, out string values)
    {
        List<MachinePartsSetting> settings = Silenced(change is null ? Settings : With(change));
        int overLimit = change?.Position == Definitions.PositionId.BODY ? change.Part!.OverLimit : OverLimit;
        List<MachineValue> panel = MachineValues.Of(
            RaceTables.Default,
            settings,
            parts => m_parts.GetValueOrDefault(parts.instanceId)?.Customize,
            [MachineBuild.StandardCells],
            overLimit
        );
        IEnumerable<int> numbers = panel
            .Where(value => value.Total != 0)
            .OrderBy(value => value.Unit.paramUnitsId)
            .SelectMany(value => new[] { value.Unit.paramUnitsId, BitConverter.SingleToInt32Bits(value.Total) });
        IEnumerable<int> awakened = settings
            .SelectMany(setting => setting.parts?.awakeningSkillList ?? [])
            .SelectMany(slot => new[] { slot.skillId, slot.skillLevel });
        values = string.Join(' ', [.. numbers, .. awakened, MachineBuild.HasDrum(settings) ? 1 : 0]);
        return m_driven.Machines.GetOrAdd(values, _ => MachineBuild.OfPlayer(RaceCatalogue.Default, panel, settings));
    }
}
