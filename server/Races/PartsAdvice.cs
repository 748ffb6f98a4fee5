using Tavrin.Protocol.Machines;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Races;

/// <summary>
/// Finds the one part among the player's own that would help a machine most on a course, by trying them all.
/// </summary>
public sealed class PartsAdvice
{
    const int Runs = 12, Finalists = 10, MostChanges = 12;

    // Nobody notices less.
    const double LeastGain = 0.05;

    sealed record Change(int Position, PartDocument Part);

    readonly CourseTrial _trial;
    readonly MachineCommands _garage;
    readonly long _machineId;
    int _overLimit;
    List<MachinePartsSetting> _settings;
    readonly Dictionary<long, PartDocument> _parts;
    /// <summary>Parts on no machine; of twins first those that most was done to.</summary>
    readonly List<PartDocument> _spare;

    PartsAdvice(Request request, MachineDocument machine, Course course, int laps)
    {
        var machines = request.Service<Machines>();
        var box = request.Service<PartBox>();
        var track = Track.TryLay(RaceCatalogue.Default, RaceRecorder.Laid(course), out var problem) ?? throw new InvalidDataException(problem);
        _trial = new CourseTrial(RaceCatalogue.Default, track, laps);
        _garage = request.Server.Groups.OfType<MachineCommands>().Single();
        _machineId = machine.Id;
        _overLimit = machines.OverLimit(machine);
        _settings = [.. machines.Settings(machine).Where(setting => !MachinePositions.IsVisualBodyPartsPosition(setting.positionId))];
        List<PartDocument> loose = [.. box.Loose];
        _parts = loose.ToDictionary(part => part.Id);
        _spare = [.. loose.Where(part => !box.IsUsed(part)).OrderByDescending(part => part.Customize.Sum(slot => 1 + slot.customizeLevel)).ThenBy(part => part.Id)];
    }

    /// <summary>For the machine of a race that was run: the part that would have helped most.</summary>
    public static RacePartsAdvice? After(Request request, EntryDocument entry)
    {
        if (request.Store.Find<RaceFilmDocument>(entry.Owner, entry.Id) is not { } film) return null;
        var race = RaceEntries.Unpack(film.Packed);
        return For(request, entry.MachineId, race.courseData!, race.laps)?.Find(1);
    }

    /// <summary>Before a race: that part, and a whole build when more of them help.</summary>
    public static IEnumerable<RacePartsAdvice> Before(Request request, long machineId, Course course, int laps)
    {
        if (For(request, machineId, course, laps) is not { } advice || advice.Find(1) is not { } best) yield break;
        yield return best;
        if (advice.Find(MostChanges) is { machinePartsSettingList.Count: > 1 } build) yield return build;
    }

    /// <summary>Nothing when the machine is gone or can't drive.</summary>
    static PartsAdvice? For(Request request, long machineId, Course course, int laps)
    {
        if (request.Store.Find<MachineDocument>(request.UserId, machineId) is not { } machine) return null;
        PartsAdvice advice = new(request, machine, course, laps);
        return MachinePositionRules.HasRequirePartsSetting(advice._settings) ? advice : null;
    }

    /// <summary>One part after the other, each time the best one; nothing when the machine has the best ones already.</summary>
    RacePartsAdvice? Find(int most)
    {
        var (settings, spare, overLimit) = (_settings, _spare.ToList(), _overLimit);
        var before = _trial.Run(Build(null), Runs);
        var now = before;
        SortedDictionary<int, PartDocument> changes = [];
        RacePartsAdvice advice = new() { machineId = _machineId };
        while (changes.Count < most && Best(now) is var (change, then))
        {
            if (changes.Count == 0) (advice.itemId, advice.removedItemId) = (change.Part.ItemId, At(change.Position)?.parts?.partsId ?? 0);
            changes[change.Position] = change.Part;
            if (change.Position == Definitions.PositionId.BODY) _overLimit = change.Part.OverLimit;
            _settings = With(change.Position, change.Part);
            _spare.Remove(change.Part);
            now = then;
        }
        // The next question is about the same machine.
        (_settings, _overLimit) = (settings, overLimit);
        _spare.Clear();
        _spare.AddRange(spare);
        if (changes.Count == 0) return null;
        advice.machinePartsSettingList = [.. changes.Select(change => new MachinePartsSetting { positionId = change.Key, parts = PartBox.OnMachine(change.Value) })];
        advice.gainMsec = before.Finished == 0 ? 0 : (int)Math.Round(Math.Max(0, before.Seconds - now.Seconds) * 1000);
        advice.finishGainBp = (int)Math.Round((now.Finished - before.Finished) * 10000);
        return advice;
    }

    (Change Change, TrialResult Result)? Best(TrialResult now)
    {
        var finalists = _spare.DistinctBy(part => part.ItemId).SelectMany(Places).OrderBy(change => _trial.Glance(Build(change))).Take(Finalists);
        var (best, then) = finalists.Select(change => (change, Result: _trial.Run(Build(change), Runs))).OrderBy(tried => tried.Result.Cost).FirstOrDefault();
        return best is null || then.Cost > now.Cost - LeastGain ? null : (best, then);
    }

    IEnumerable<Change> Places(PartDocument part)
    {
        if (!RaceCatalogue.Default.Parts.TryGetValue(part.ItemId, out var row)) yield break;
        foreach (var position in row.Positions)
        {
            if (!_garage.Rules.Fits(_settings, position, part.ItemId, out _)) continue;
            var built = With(position, part);
            // What hangs on the old part must hang on the new one too.
            if (!_garage.Rules.GetDependChildIDList(position).All(child => StillFits(built, child))) continue;
            if (MachinePositionRules.IsValidAccessoryPartsSetting(built) && _garage.HasRoomForLasers(built)) yield return new Change(position, part);
        }
    }

    bool StillFits(List<MachinePartsSetting> built, int position) =>
        built.Find(setting => setting.positionId == position)?.parts is not { dummyFlag: 0 } parts || _garage.Rules.Fits(built, position, parts.partsId, out _);

    List<MachinePartsSetting> With(int position, PartDocument part) =>
        [.. _settings.Where(setting => setting.positionId != position).Append(new MachinePartsSetting { positionId = position, parts = PartBox.OnMachine(part) }).OrderBy(setting => setting.positionId)];

    MachinePartsSetting? At(int position) => _settings.Find(setting => setting.positionId == position);

    MachinePhysics Build(Change? change)
    {
        var settings = change is null ? _settings : With(change.Position, change.Part);
        var overLimit = change?.Position == Definitions.PositionId.BODY ? change.Part.OverLimit : _overLimit;
        var values = MachineValues.Of(RaceTables.Default, settings, parts => _parts.GetValueOrDefault(parts.instanceId)?.Customize, [MachineBuild.StandardCells], overLimit);
        return MachineBuild.OfPlayer(RaceCatalogue.Default, values, settings);
    }
}
