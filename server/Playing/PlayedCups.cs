/*
 * Plays the two competitions beside the story, through commands of the account and the garage.
 * EnterSeasonAsync first settles the races that were run since the last visit, then enters the
 * machine for the coming ones. DuelAsync runs duels one by one until it has enough or the server
 * allows no more. Both remember the machine's parts before they tune for a course and put them
 * back afterwards, so story races go on with the build they had. Each returns its races for the
 * caller's record and moves the clock by the time they took.
 */
using Tavrin.Server.Races;

namespace Tavrin.Server.Playing;

/// <summary>Season cup and duels, as soon as the story has opened them.</summary>
internal sealed class PlayedCups(PlayedAccount account, PlayerKind kind)
{
    private const int SecondsOfMenus = 60,
        ConfirmedAtOnce = 5;

    private readonly PlayedGarage m_garage = new(account, kind);
    /// <summary>
    /// Counts on over sittings and days, so the turns don't start afresh with each visit.
    /// </summary>
    private int m_rival;

    /// <summary>Looks at the races that were run meanwhile and enters the machine as it is now; who tunes does so for the season's
    /// course.</summary>
    public async Task<List<PlayedRace>> EnterSeasonAsync(int day)
    {
        List<PlayedRace> races = [];
        ApiTavrinResponseSeasonInfo season = await account.AskAsync<ApiTavrinResponseSeasonInfo>("season/info");
        foreach (int over in season.requiredConfirmSeasonIdList)
            await account.AskAsync<ApiTavrinResponseSeasonResult>("season/result", new ApiTavrinRequestSeasonResult { seasonId = over });
        // Races are confirmed in runs of up to five, each only after its results have been read:
        // twelve races make runs of 5, 5 and 2.
        foreach (
            RaceEntry[] run in (await account.AskAsync<ApiTavrinResponseRaceUnconfirmed>("race/unconfirmed")).raceUnconfirmedList.Chunk(
                ConfirmedAtOnce
            )
        )
        {
            foreach (RaceEntry entry in run)
            {
                ApiTavrinResponseRaceResultInfo result = await account.AskAsync<ApiTavrinResponseRaceResultInfo>(
                    "race/resultInfo",
                    new ApiTavrinRequestRaceResultInfo { raceEntryId = entry.raceEntryId, raceCategory = entry.raceCategory }
                );
                // The season's number is read from the race's id, and the season plan then tells
                // the course.
                int course = account.Seasons.Season(RaceId.Number<int>(entry.raceUniqueId)).Course.CourseId;
                races.Add(PlayedRace.Of(day, "season", course, result.myPosition, result.raceResultInfoList));
            }
            await account.AskAsync<ApiTavrinResponseRaceConfirmed>(
                "race/confirmed",
                new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = [.. run] }
            );
        }
        string race = (await account.AskAsync<ApiTavrinResponseRaceOfficialRaceList>("race/official/raceList")).raceList[0].raceUniqueId;
        // Taken before any tuning: it gives the machine's id for the entry and the parts to which
        // RestoreAsync returns.
        Machine before = await m_garage.MachineAsync();
        if (kind.Works)
            await m_garage.BuildAsync(race);
        // Saved between building and restoring, so the entry is made while the parts for the
        // season's course are on the machine.
        await account.AskAsync<ApiTavrinResponseRaceOfficialAutoEntrySave>(
            "race/official/autoEntry/save",
            new ApiTavrinRequestRaceOfficialAutoEntrySave { machineId = before.machineId }
        );
        if (kind.Works)
            await m_garage.RestoreAsync(before);
        account.Clock.Wait(SecondsOfMenus);
        return races;
    }

    /// <summary>Some duels, against each of the three on offer by turns.</summary>
    public async Task<List<PlayedRace>> DuelAsync(int day, int most)
    {
        List<PlayedRace> races = [];
        ApiTavrinResponsePvpInfo season = await account.AskAsync<ApiTavrinResponsePvpInfo>("pvp/info");
        foreach (int over in season.requiredConfirmPvpSeasonIdList)
            await account.AskAsync<ApiTavrinResponsePvpResult>("pvp/result", new ApiTavrinRequestPvpResult { pvpSeasonId = over });
        Machine before = await m_garage.MachineAsync();
        // Ends at the first duel that yields nothing, or when enough are run. With most at 0 no
        // duel is begun, as the count is tested first.
        while (races.Count < most && await DuelAsync(day, season.pvpSeasonId, before.machineId) is { } race)
            races.Add(race);
        // Once after all duels is enough: each duel tunes for itself, and both auto build and
        // advice may have changed the parts.
        await m_garage.RestoreAsync(before);
        return races;
    }

    /// <summary>Nothing when he may not race any more today.</summary>
    private async Task<PlayedRace?> DuelAsync(int day, int season, long machine)
    {
        ApiTavrinResponseRacePvpCourseList courses = await account.AskAsync<ApiTavrinResponseRacePvpCourseList>(
            "race/pvp/courseList",
            new ApiTavrinRequestRacePvpCourseList { pvpSeasonId = season }
        );
        // The refusal is tested first because a refused answer may bring no pvpInfo to read.
        if (account.Refusal != 0 || courses.pvpInfo!.remainPlay == 0)
            return null;
        int course = courses.pvpCourseInfoList[0].id;
        List<PvpRivalInfo> rivals = (
            await account.AskAsync<ApiTavrinResponseRacePvpRivalList>(
                "race/pvp/rivalList",
                new ApiTavrinRequestRacePvpRivalList { pvpSeasonId = season, courseId = course }
            )
        ).pvpRivalInfoList;
        // With three rivals on offer, successive duels take 0, 1, 2 and then 0 again.
        await account.AskAsync<ApiTavrinResponseRacePvpReadyRace>(
            "race/pvp/readyRace",
            new ApiTavrinRequestRacePvpReadyRace { pvpSeasonId = season, rivalId = rivals[m_rival++ % rivals.Count].id }
        );
        // Done once the rival is settled but before the entry, so that the duel is run with the
        // parts built for this course.
        if (kind.Works)
            await m_garage.BuildAsync($"pvp:{season}:{course}");
        RaceEntry? entry = (
            await account.AskAsync<ApiTavrinResponseRacePvpEntryRace>(
                "race/pvp/entryRace",
                new ApiTavrinRequestRacePvpEntryRace { pvpSeasonId = season, machineId = (int)machine }
            )
        ).raceEntry;
        if (entry is null)
            return null;
        await account.AskAsync<ApiTavrinResponseRaceStart>(
            "race/start",
            new ApiTavrinRequestRaceStart
            {
                raceEntryId = entry.raceEntryId,
                raceCategory = entry.raceCategory,
                score = PlayedPlayer.Reaction,
            }
        );
        ApiTavrinResponseRacePvpResultInfo result = await ResultAsync();
        // The clock moves by a minute of menus and the length of the race, which is known only
        // from the result.
        account.Clock.Wait(SecondsOfMenus + PlayedRace.SecondsOf(result.raceResultInfoList));
        // Only a duel that wasn't won brings advice. After a change of parts the same result is
        // asked for again, to get advice that fits the machine as it is by then.
        if (result.myPosition != 1)
            await m_garage.ListenAsync(result.raceResultAdviceHintsTipsUrlList, async () =>
                (await ResultAsync()).raceResultAdviceHintsTipsUrlList
            );
        // Consent closes the duel, so it comes after the last look at the result.
        await account.AskAsync<ApiTavrinResponseRacePvpConsentRace>(
            "race/pvp/consentRace",
            new ApiTavrinRequestRacePvpConsentRace
            {
                pvpSeasonId = season,
                raceEntryId = entry.raceEntryId,
                raceCategory = entry.raceCategory,
            }
        );
        return PlayedRace.Of(day, "pvp", course, result.myPosition, result.raceResultInfoList);

        Task<ApiTavrinResponseRacePvpResultInfo> ResultAsync() =>
            account.AskAsync<ApiTavrinResponseRacePvpResultInfo>(
                "race/pvp/resultInfo",
                new ApiTavrinRequestRacePvpResultInfo { raceEntryId = entry.raceEntryId, raceCategory = entry.raceCategory }
            );
    }
}
