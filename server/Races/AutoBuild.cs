using Tavrin.Protocol.Machines;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Races;

/// <summary>
/// A machine that the workshop chose by what its parts promise, changed until it drives well. What was chosen stays wherever another part
/// would gain little.
/// </summary>
public static class AutoBuild
{
    private const int MostChanges = 16;

    // In seconds on one course.
    private const double LeastGain = 0.15;

    // Tight bends, ripples and landings on five lanes, a long flight: who drives well here does so nearly everywhere.
    private static readonly int[] s_mix = [1001, 1010, 1012];

    private static readonly Lazy<CourseTrial> s_everywhere = new(() => new CourseTrial(RaceCatalogue.Default,
        [.. s_mix.Select(id => RaceCatalogue.Default.Courses[id])
            .Select(course => (Track.TryLay(RaceCatalogue.Default, course.Sections, out _)!, course.Laps))]));

    /// <summary>The whole machine but its visual body. Never one that does worse than the machine as it stands in the garage.</summary>
    public static List<MachinePartsSetting> Of(Request request, MachineDocument machine, List<MachinePartsSetting> chosen, string raceId)
    {
        var machines = request.Service<Machines>();
        var elsewhere = machines.All.Where(other => other.Id != machine.Id).SelectMany(other => other.Positions.Values).ToHashSet();
        var parts = request.Service<PartBox>().Loose.Where(part => !elsewhere.Contains(part.Id)).ToList();
        List<MachinePartsSetting> own = [.. machines.Settings(machine).Where(IsRaced)];
        var trial = s_everywhere.Value;
        var courses = s_mix.Length;
        if (raceId != "" && request.Service<RaceEntries>().Describe(raceId) is { course: { } course } race)
            (trial, courses) = (PartsAdvice.TrialOn(course, race.laps), 1);

        var built = Improve(Mounted(chosen, parts));
        if (!MachinePositionRules.HasRequirePartsSetting(own)) return built?.Settings ?? own;
        if (built is not null && built.Result.Cost <= new PartsSearch(request, trial, own, machines.OverLimit(machine), parts).Result.Cost)
            return built.Settings;
        return Improve(own)!.Settings;

        PartsSearch? Improve(List<MachinePartsSetting> settings)
        {
            if (!MachinePositionRules.HasRequirePartsSetting(settings)) return null;
            var body = settings.Find(setting => setting.positionId == Definitions.PositionId.BODY)!.parts!.instanceId;
            PartsSearch search = new(request, trial, settings, parts.Find(part => part.Id == body)?.OverLimit ?? 0, parts);
            for (var i = 0; i < MostChanges && search.Improve(LeastGain * courses, mayEmpty: true) is not null; i++) { }
            return search;
        }
    }

    private static bool IsRaced(MachinePartsSetting setting) => !MachinePositions.IsVisualBodyPartsPosition(setting.positionId);

    /// <summary>What was chosen, as far as this machine can have it: for a part on another machine its spare twin.</summary>
    private static List<MachinePartsSetting> Mounted(List<MachinePartsSetting> chosen, List<PartDocument> parts)
    {
        List<PartDocument> left = [.. parts];
        List<MachinePartsSetting> settings = [];
        foreach (var setting in chosen.Where(IsRaced).DistinctBy(setting => setting.positionId))
        {
            if (setting.parts is not { } wanted) continue;
            if (wanted.dummyFlag != 0) settings.Add(setting);
            else if ((left.Find(part => part.Id == wanted.instanceId) ?? left.Find(part => part.ItemId == wanted.partsId)) is { } part)
            {
                left.Remove(part);
                settings.Add(new MachinePartsSetting { positionId = setting.positionId, parts = PartBox.OnMachine(part) });
            }
        }
        return settings;
    }
}
