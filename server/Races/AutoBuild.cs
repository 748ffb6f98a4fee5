using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Races;

/// <summary>
/// A machine of what the player wants his parts to be good at. It leaves the track no more often than it must, and where two builds
/// bring as much of the wish, the faster one is taken. The same wish ends at the same machine, however often it is asked for.
/// </summary>
public static class AutoBuild
{
    // In seconds on one course.
    private const double LeastGain = 0.1;

    /// <summary>What one rank more of the wished value is worth, as a share of the time.</summary>
    private const double WorthOfRank = 0.015;

    // Tight bends, ripples and landings on five lanes, a long flight: who drives well here does so nearly everywhere.
    private static readonly int[] s_mix = [1001, 1010, 1012];

    private static readonly Lazy<CourseTrial> s_everywhere = new(() =>
        new CourseTrial(
            RaceCatalogue.Default,
            [
                .. s_mix
                    .Select(id => RaceCatalogue.Default.Courses[id])
                    .Select(course => (Track.TryLay(RaceCatalogue.Default, course.Sections, out _)!, course.Laps)),
            ]
        )
    );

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
        if (wanted.raceUniqueId != "" && request.Service<RaceEntries>().Describe(wanted.raceUniqueId) is { course: { } course } race)
            (trial, courses) = (PartsAdvice.TrialOn(course, race.laps), 1);
        Func<List<MachinePartsSetting>, double> taste = Taste(request, wanted.partsWishList, parts);

        TrialResult? now = Search(own)?.Result;
        if (Search(Mounted(wanted.machinePartsSettingList, parts)) is not { } search)
            return new ApiTavrinResponseMachineBuildMachineSetting { machinePartsSettingList = own };
        while (search.Improve(LeastGain * courses, mayEmpty: true) is not null) { }
        TrialResult then = search.Result;
        return new ApiTavrinResponseMachineBuildMachineSetting
        {
            machinePartsSettingList = search.Settings,
            gainMsec =
                now is not { Finished: > 0 } || then.Finished == 0
                    ? 0
                    : (int)Math.Round((now.Value.Seconds - then.Seconds) / courses * 1000),
            finishGainBp = now is null ? 0 : (int)Math.Round((then.Finished - now.Value.Finished) * 10000),
        };

        PartsSearch? Search(List<MachinePartsSetting> settings)
        {
            if (!MachinePositionRules.HasRequirePartsSetting(settings))
                return null;
            long body = settings.Find(setting => setting.positionId == Definitions.PositionId.BODY)!.parts!.instanceId;
            return new PartsSearch(request, trial, settings, parts.Find(part => part.Id == body)?.OverLimit ?? 0, parts, taste);
        }
    }

    private static bool IsRaced(MachinePartsSetting setting) => !MachinePositions.IsVisualBodyPartsPosition(setting.positionId);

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
