using Tavrin.Protocol.Machines;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Races;

/// <summary>
/// Finds the one part among the player's own that would help a machine most on a course, by trying them all.
/// </summary>
public static class PartsAdvice
{
    private const int MostChanges = 12;

    // Nobody notices less.
    private const double LeastGain = 0.05;

    /// <summary>For the machine of a race that was run: the part that would have helped most.</summary>
    public static RacePartsAdvice? After(Request request, EntryDocument entry)
    {
        if (request.Store.Find<RaceFilmDocument>(entry.Owner, entry.Id) is not { } film) return null;
        var race = RaceEntries.Unpack(film.Packed);
        return Find(request, entry.MachineId, race.courseData!, race.laps, 1);
    }

    /// <summary>Before a race: that part, and a whole build when more of them help.</summary>
    public static IEnumerable<RacePartsAdvice> Before(Request request, long machineId, Course course, int laps)
    {
        if (Find(request, machineId, course, laps, 1) is not { } best) yield break;
        yield return best;
        if (Find(request, machineId, course, laps, MostChanges) is { machinePartsSettingList.Count: > 1 } build) yield return build;
    }

    /// <summary>One part after the other, each time the best one; nothing when the machine has the best ones already, is gone or can't
    /// drive.</summary>
    private static RacePartsAdvice? Find(Request request, long machineId, Course course, int laps, int most)
    {
        if (request.Store.Find<MachineDocument>(request.UserId, machineId) is not { } machine) return null;
        var (machines, box) = (request.Service<Machines>(), request.Service<PartBox>());
        List<MachinePartsSetting> own = [.. machines.Settings(machine)
            .Where(setting => !MachinePositions.IsVisualBodyPartsPosition(setting.positionId))];
        if (!MachinePositionRules.HasRequirePartsSetting(own)) return null;
        var parts = box.Loose.Where(part => !box.IsUsed(part) || own.Exists(setting => setting.parts?.instanceId == part.Id));
        PartsSearch search = new(request, TrialOn(course, laps), own, machines.OverLimit(machine), parts);

        var before = search.Result;
        SortedDictionary<int, PartDocument> changes = [];
        RacePartsAdvice advice = new() { machineId = machineId };
        while (changes.Count < most && search.Improve(LeastGain) is { Part: { } part } change)
        {
            if (changes.Count == 0) (advice.itemId, advice.removedItemId) =
                (part.ItemId, own.Find(setting => setting.positionId == change.Position)?.parts?.partsId ?? 0);
            changes[change.Position] = part;
        }
        if (changes.Count == 0) return null;
        advice.machinePartsSettingList = [.. changes.Select(change =>
            new MachinePartsSetting { positionId = change.Key, parts = PartBox.OnMachine(change.Value) })];
        advice.gainMsec = before.Finished == 0 ? 0 : (int)Math.Round(Math.Max(0, before.Seconds - search.Result.Seconds) * 1000);
        advice.finishGainBp = (int)Math.Round((search.Result.Finished - before.Finished) * 10000);
        return advice;
    }

    public static CourseTrial TrialOn(Course course, int laps) => new(RaceCatalogue.Default,
        Track.TryLay(RaceCatalogue.Default, RaceRecorder.Laid(course), out var problem) ?? throw new InvalidDataException(problem), laps);
}
