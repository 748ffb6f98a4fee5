/*
 * Takes a race from its computed record through its start report to the closing that pays it out.
 * RequestRacePreResult repeats itself until the server has the record, and PreResultFailed sorts
 * out its errors. RequestRaceUnconfirmed gathers the races still open, splitting those of the
 * season from the rest. RequestRaceConfirmed closes entries batch by batch, gathers the answers in
 * ConfirmedRaceResult and keeps a note of the batch under way through OpenResult.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// A race from its record to its payment.
public sealed partial class MenuRaceSelectManager
{
    /// <summary>
    /// ASK_AGAIN is compared with retryAfter and isn't a time; how long to wait comes from
    /// waitPollingMilliSecond. CONFIRMED_AT_ONCE is the most entries one closing request carries.
    /// </summary>
    private const int ASK_AGAIN = 1,
        CONFIRMED_AT_ONCE = 5;

    /// <summary>Asks for the computed race until the server has it. Nobody can touch anything meanwhile.</summary>
    public void RequestRacePreResult(
        long race_entry_id,
        int race_category,
        StartType start_type,
        int request_count,
        Action<int, ApiTavrinResponseRacePreResult?>? on_recieved
    )
    {
        // Checked again on each repeat, so a wait that ends when sending is no longer possible
        // finishes with ERROR_RESULT instead of going on.
        if (!CanSend)
        {
            on_recieved?.Invoke(ErrorCode.ERROR_RESULT, null);
            return;
        }
        Send(
            Api.RacePreResult,
            new()
            {
                raceEntryId = race_entry_id,
                raceCategory = (uint)race_category,
                startType = (int)start_type,
                requestCount = request_count,
            },
            answer =>
            {
                // Any other value ends the polling and hands the answer over.
                if (answer.retryAfter != ASK_AGAIN)
                {
                    on_recieved.SafeInvoke(ErrorCode.SUCCESS_RESULT, answer);
                    return;
                }
                // The same request goes out again after the wait, with its count raised by one: a
                // first call with 1 is followed by 2, then 3. The callback travels along and is
                // called once, at the end.
                MenuScreen.WaitLocked(SceneID.RaceManageScene, answer.waitPollingMilliSecond, () =>
                    RequestRacePreResult(race_entry_id, race_category, start_type, request_count + 1, on_recieved)
                );
            },
            failed => PreResultFailed(failed, race_category, on_recieved)
        );
    }

    private static void PreResultFailed(HTTPConnection failed, int race_category, Action<int, ApiTavrinResponseRacePreResult?>? on_recieved)
    {
        switch (failed.Result)
        {
            // With the station gone the player is told and the battle is left. The callback isn't
            // called, so the caller must not wait for it to clean up.
            case ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID or ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID:
                TellThatStationIsGone(failed);
                StationBattleRace.HasLeft(failed.Result);
                break;
            default:
                // The caller hears first; only then is the connection marked to lead back to the
                // title. That mark is for the three UGC categories and a missing result alone,
                // other errors leave it untouched.
                on_recieved.SafeInvoke(CodeOf(failed), null);
                if (
                    failed.Result == ErrorCode.GAME_RACE_NOT_FOUND_RESULT
                    && race_category is RaceCategory.UGC_FREE or RaceCategory.UGC_BATTLE or RaceCategory.UGC_TEST
                )
                    failed.IsForceBackToTitleOnError = true;
                break;
        }
    }

    /// <summary>Reports the start of a race that nobody watches.</summary>
    public void RequestRaceStart(long race_entry_id, int race_category, long score, Action<ApiTavrinResponseRaceStart?>? on_received) =>
        Send(
            Api.RaceStart,
            new()
            {
                raceEntryId = race_entry_id,
                raceCategory = race_category,
                score = score,
            },
            answer => on_received.SafeInvoke(answer),
            _ => on_received.SafeInvoke(null)
        );

    public void RequestRaceResultInfo(long entry_id, int category_id, Action<ApiTavrinResponseRaceResultInfo?>? on_received) =>
        AskFor(Api.RaceResultInfo, new() { raceEntryId = entry_id, raceCategory = category_id }, on_received, static answer => answer);

    /// <summary>Races that ran while the player was away. Those of the season are watched together.</summary>
    public void RequestRaceUnconfirmed(Action<bool>? on_received) =>
        AskWhether(
            Api.RaceUnconfirmed,
            new(),
            on_received,
            answer =>
            {
                // Only season races go into these two lists; entries of other categories end up in
                // LeftRaceEntryList.
                UnconfirmedRaceEntryList = answer.raceUnconfirmedList.FindAll(static one => one.raceCategory == RaceCategory.OFFICIAL);
                UnconfirmedRaceResultList = answer.raceUnconfirmedResultList.FindAll(static one =>
                    one.raceCategory == RaceCategory.OFFICIAL
                );
                WaitingStartRaceEntryList = answer.raceWaitingStartList;
                // Joins the server's open races outside the season with those the device still
                // remembers. A remembered race is dropped if the server lists its id in any
                // category: with season race 10 and another race 11 from the server, and 10, 11
                // and 12 on the device, the result is 11 and 12. The reset handler below doesn't
                // touch this list.
                LeftRaceEntryList =
                [
                    .. answer.raceUnconfirmedList.Where(static one => one.raceCategory != RaceCategory.OFFICIAL),
                    .. (LocalData.GetInstance()?.UntoldRaces ?? []).ExceptBy(
                        answer.raceUnconfirmedList.Select(static one => one.raceEntryId),
                        static one => one.raceEntryId
                    ),
                ];
            },
            () => (UnconfirmedRaceEntryList, UnconfirmedRaceResultList, WaitingStartRaceEntryList) = (null, null, null)
        );

    /// <summary>Closes races and takes what they pay, a few at a time. The answers come together in <see
    /// cref="ConfirmedRaceResult"/>.</summary>
    public void RequestRaceConfirmed(List<RaceEntry>? entry_list, Action<bool, int>? on_received)
    {
        // An empty or null list reports false with code 0, just as when nothing can be sent.
        if (!CanSend || entry_list is not { Count: > 0 })
        {
            on_received?.Invoke(false, 0);
            return;
        }
        // With 12 entries the batches are 5, 5 and 2. Both lists are copies, so the caller may
        // change its own meanwhile.
        List<RaceEntry> now = [.. entry_list.Take(CONFIRMED_AT_ONCE)],
            later = [.. entry_list.Skip(CONFIRMED_AT_ONCE)];
        // Noted before the request leaves. If the game ends before the answer comes, the batch is
        // still on record.
        OpenResult.RememberRaces(now);
        Send(
            Api.RaceConfirmed,
            new() { raceUnconfirmedList = now },
            answer =>
            {
                // The first batch creates the result and later ones are merged into it. Nothing
                // here empties it, so a result left from an earlier call is carried on.
                if (ConfirmedRaceResult is { } result)
                    result.Marge(now, answer);
                else
                    ConfirmedRaceResult = new RaceConfirmedResult(now, answer);
                // Other windows open before the one of a new level, and the game may be closed at any of them.
                if (ConfirmedRaceResult.AddExpPointInfo is { } exp && exp.level > exp.oldLevel)
                    ExpGetDialog.Remember(exp);
                // Find stops at the first race that cleared a map, so at most one is remembered
                // per batch.
                if (answer.raceResultList.Find(static race => race.clearedWorldMapId > 0) is { } clearing)
                {
                    MenuWorldClear.Remember(clearing.clearedWorldMapId);
                    DataAsset.Get<BannerList>().SetDirty(); // home recommends what is open
                }
                // The note is dropped only now, after the new level and the cleared map have been
                // remembered. Dropped earlier, a game closed in between would lose them.
                OpenResult.RememberRaces();
                // The next batch starts only after this one is stored, and the callback comes
                // once, after the last. If a later batch fails it reports false, although
                // ConfirmedRaceResult already holds the batches before it.
                if (later.Count > 0)
                    RequestRaceConfirmed(later, on_received);
                else
                    on_received.SafeInvoke(true, ErrorCode.SUCCESS_RESULT);
            },
            failed =>
            {
                // Without a header no reply arrived, and the server may or may not have closed the
                // races. The note stays in that case.
                if (failed.Header is not null)
                    OpenResult.RememberRaces(); // refused: the server keeps it open
                on_received.SafeInvoke(false, CodeOf(failed));
            }
        );
    }
}
