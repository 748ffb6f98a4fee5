using Tavrin.Protocol.Machines;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Races;

/// <summary>
/// Finds the one part among the player's own that would help a machine most on a course, by trying them all.
/// </summary>
public sealed class PartsAdvice
{
    const int Runs = 12, Finalists = 10;

    // A tenth of a second less nobody notices.
    const double LeastGain = 0.05;

    sealed record Change(int Position, PartDocument Part);

    readonly CourseTrial _trial;
    readonly MachineCommands _garage;
    readonly long _machineId;
    readonly int _overLimit;
    readonly List<MachinePartsSetting> _settings;
    readonly Dictionary<long, PartDocument> _parts;
    readonly List<PartDocument> _spare;

    PartsAdvice(Request request, MachineDocument machine, Course course, int laps)
    {
        var machines = request.Service<Machines>();
        var box = request.Service<PartBox>();
        _trial = new CourseTrial(RaceCatalogue.Default, Track.TryLay(RaceCatalogue.Default, RaceRecorder.Laid(course), out var problem) ?? throw new InvalidDataException(problem), laps);
        _garage = request.Server.Groups.OfType<MachineCommands>().Single();
        _machineId = machine.Id;
        _overLimit = machines.OverLimit(machine);
        _settings = [.. machines.Settings(machine).Where(setting => !MachinePositions.IsVisualBodyPartsPosition(setting.positionId))];
        List<PartDocument> loose = [.. box.Loose];
        _parts = loose.ToDictionary(part => part.Id);
        // Of twins the one that most was done to.
        _spare = [.. loose.Where(part => !box.IsUsed(part)).GroupBy(part => part.ItemId).Select(twins => twins.MaxBy(part => part.Customize.Sum(slot => 1 + slot.customizeLevel))!)];
    }

    /// <summary>For the machine of a race that was run; nothing when it is gone or can't drive any more.</summary>
    public static RacePartsAdvice? After(Request request, EntryDocument entry)
    {
        if (request.Store.Find<RaceFilmDocument>(entry.Owner, entry.Id) is not { } film) return null;
        var race = RaceEntries.Unpack(film.Packed);
        return For(request, entry.MachineId, race.courseData!, race.laps);
    }

    public static RacePartsAdvice? For(Request request, long machineId, Course course, int laps)
    {
        if (request.Store.Find<MachineDocument>(request.UserId, machineId) is not { } machine) return null;
        PartsAdvice advice = new(request, machine, course, laps);
        return MachinePositionRules.HasRequirePartsSetting(advice._settings) ? advice.Find() : null;
    }

    /// <summary>The part and what it brings; nothing when the machine has the best ones already.</summary>
    RacePartsAdvice? Find()
    {
        var now = _trial.Run(Build(null), Runs);
        var finalists = _spare.SelectMany(Places).OrderBy(change => _trial.Glance(Build(change))).Take(Finalists);
        var (best, then) = finalists.Select(change => (change, Result: _trial.Run(Build(change), Runs))).OrderBy(tried => tried.Result.Cost).FirstOrDefault();
        if (best is null || then.Cost > now.Cost - LeastGain) return null;
        return new RacePartsAdvice
        {
            machineId = _machineId,
            positionId = best.Position,
            instanceItemId = best.Part.Id,
            itemId = best.Part.ItemId,
            removedItemId = At(best.Position)?.parts?.partsId ?? 0,
            gainMsec = now.Finished == 0 ? 0 : (int)Math.Round(Math.Max(0, now.Seconds - then.Seconds) * 1000),
            finishGainBp = (int)Math.Round((then.Finished - now.Finished) * 10000),
        };
    }

    IEnumerable<Change> Places(PartDocument part)
    {
        if (!RaceCatalogue.Default.Parts.TryGetValue(part.ItemId, out var row)) yield break;
        foreach (var position in row.Positions)
        {
            if (!_garage.Rules.Fits(_settings, position, part.ItemId, out _)) continue;
            var built = With(position, part);
            // What hangs on the old part must hang on the new one too.
            if (!_garage.Rules.GetDependChildIDList(position).All(child => built.Find(setting => setting.positionId == child)?.parts is not { dummyFlag: 0 } hung || _garage.Rules.Fits(built, child, hung.partsId, out _))) continue;
            if (MachinePositionRules.IsValidAccessoryPartsSetting(built) && _garage.HasRoomForLasers(built)) yield return new Change(position, part);
        }
    }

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
