/*
 * Asks the server for what the screens before an entry show and keeps most of the answers in the
 * manager's properties. Plain lists go through AskWhether, which gets a handler that stores the
 * answer and, for some lists, one that sets the property back to null. The caller learns only
 * whether it worked and then reads the property. Requests whose answer is needed whole, such as
 * details, rules and lanes, hand it to the callback instead. RenewCourseOf and
 * RequestRegulationList send through a scene object rather than through the manager's own Send.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What screens show before an entry: lists of races, their details and rules, start lanes, earlier results.
public sealed partial class MenuRaceSelectManager
{
    /// <summary>
    /// List, auto entry and its lane are stored together from one answer. The last handler clears
    /// the list alone, so the two auto entry values keep what an earlier answer said.
    /// </summary>
    public void RequestOfficialRaceList(Action<bool>? on_received) =>
        AskWhether(
            Api.RaceOfficialRaceList,
            new(),
            on_received,
            answer =>
                (OfficialRaceInfoList, IssetAutoEntry, StartLaneAutoEntory) = (
                    answer.raceList,
                    answer.issetAutoEntry,
                    answer.startLaneAutoEntry
                ),
            () => OfficialRaceInfoList = null
        );

    /// <summary>There is no such list.</summary>
    public void RequestUserCupRaceList(Action<bool>? on_received) => on_received?.Invoke(false);

    /// <summary>Adds to what is known already.</summary>
    public void RequestPracticeRaceList(List<int> laps_filter, Action<bool>? on_received) =>
        AskWhether(
            Api.RacePracticeRaceList,
            new() { lapsFilter = laps_filter },
            on_received,
            answer => PracticeRaceInfoList = [.. (PracticeRaceInfoList ?? []).Concat(answer.raceList).OrderBy(static race => race.id)],
            () => PracticeRaceInfoList = null
        );

    /// <summary>
    /// A null list means not known, while an empty one is an answer without races. Screens that
    /// read FriendRaceInfoList have to expect both.
    /// </summary>
    public void RequestFriendRaceList(Action<bool>? on_received) =>
        AskWhether(
            Api.RaceFriendRaceList,
            new(),
            on_received,
            answer => FriendRaceInfoList = answer.raceList,
            () => FriendRaceInfoList = null
        );

    /// <summary>
    /// Groups and display term come from the same answer and are replaced together. No handler
    /// clears them, so after a refused request for another difficulty the former ones are still
    /// there.
    /// </summary>
    public void RequestSingleRaceList(int difficulty_type, Action<bool>? on_received) =>
        AskWhether(Api.RaceSingleRaceList, new() { raceSingleDifficultyType = difficulty_type }, on_received, answer =>
            (SinglePlayGroupInfoList, SinglePlayInfo) = (answer.raceGroupList, answer.displayTerm)
        );

    /// <summary>
    /// Copied into a list of its own, so adding or removing favourites there doesn't alter the
    /// answer.
    /// </summary>
    public void RequestCourseFavoriteList(Action<bool>? on_received) =>
        AskWhether(Api.RaceCourseFavoriteList, new(), on_received, answer => RaceInfoFavoriteList = [.. answer.raceList]);

    /// <summary>Adds the course and its laps to a race that is known by its name alone.</summary>
    public void RequestCourseOf(RaceInfo race, Action<int> on_received) =>
        AskForCode(Api.RaceCourseInfo, new() { raceUniqueId = race.raceUniqueId }, on_received, answer =>
            (race.course, race.laps) = (race.course ?? answer.course, answer.laps)
        );

    /// <summary>The same for a player who has gone on without them.</summary>
    public void RenewCourseOf(RaceInfo race, Action on_known)
    {
        // Needs a scene object at the time of the call. A course the race already has is kept and
        // only a missing one filled in, while the laps are always taken from the answer.
        HTTPConnection call = SceneObject!.Send(Api.RaceCourseInfo, new() { raceUniqueId = race.raceUniqueId }, answer =>
        {
            // Without an answer the race stays as it is and on_known isn't called, so the caller
            // must be able to go on without it.
            if (answer is null)
                return;
            (race.course, race.laps) = (race.course ?? answer.course, answer.laps);
            on_known();
        });
        // Both flags are set on the connection that Send has just returned, so this has to stay
        // directly behind the request.
        call.IsUnawaited = call.IsRefresh = true;
    }

    /// <summary>
    /// The callback gets the answer and a code. When nothing can be sent it gets null together with
    /// SUCCESS_RESULT, so a caller has to test the answer and not the code alone.
    /// </summary>
    public void RequestRaceDetailInfo(string race_id, Action<ApiTavrinResponseRaceDetailInfo?, int>? on_received)
    {
        if (!CanSend)
        {
            on_received?.Invoke(null, ErrorCode.SUCCESS_RESULT);
            return;
        }
        Send(
            Api.RaceDetailInfo,
            new() { raceUniqueId = race_id },
            answer =>
            {
                // Kept before the callback runs, so the callback may already read the rules from
                // the manager. Without a callback the answer isn't kept, and the details held
                // before remain.
                if (on_received is not null)
                    RaceDetailInfo = answer;
                on_received.SafeInvoke(answer, ErrorCode.SUCCESS_RESULT);
            },
            failed => on_received.SafeInvoke(null, CodeOf(failed))
        );
    }

    /// <summary>For screens without a road.</summary>
    public static void RequestRegulationList(
        string race_unique_id,
        Action<bool, List<RaceRegulationDetail>?, List<RaceRegulationEffect>?>? on_recieved
    )
    {
        // Without an active scene nothing is sent and the callback isn't called at all, unlike a
        // failed request, which reports false.
        if (SceneStock.GetActiveSceneObject() is not { } scene)
            return;
        HTTPConnection call = scene.HTTPRequest(Api.RaceRegulationInfo, new() { raceUniqueId = race_unique_id });
        call.OnSuccess.AddListener(done =>
        {
            // A response of another type becomes null here. The callback then still gets true, but
            // with null lists, so callers must check them too.
            var answer = done.Response as ApiTavrinResponseRaceRegulationInfo;
            on_recieved.SafeInvoke(true, answer?.partsRegulationList, answer?.effectRegulationList);
        });
        call.OnError.AddListener(_ => on_recieved.SafeInvoke(false, null, null));
    }

    public void RequestRaceStartLaneList(Action<ApiTavrinResponseRaceStartLaneList?>? on_received) =>
        AskForLanes(Api.RaceStartLaneList, request: null, on_received);

    public void RequestRaceStartLaneSet(int race_category_id, int start_lane, Action<ApiTavrinResponseRaceStartLaneSet?>? on_received) =>
        AskForLanes(Api.RaceStartLaneSet, new() { raceCategoryId = race_category_id, startLane = start_lane }, on_received);

    /// <summary>
    /// Shared by reading and setting the start lane. The callback gets null both when nothing could
    /// be sent and when the request failed; the error listener is added only to a connection that
    /// exists, hence inside the CanSend branch.
    /// </summary>
    private void AskForLanes<TRequest, T>(Command<TRequest, T> command, TRequest? request, Action<T?>? on_received)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        if (CanSend)
            MenuPvpUtility.AddOnErrorListenerToHttp(
                Send(command, request, answer => on_received?.Invoke(answer), _ => on_received?.Invoke(null))
            );
        else
            on_received?.Invoke(null);
    }

    /// <summary>
    /// HistoryList changes only with an answer. After a failed request it still holds the former
    /// history, so the reported bool tells whether it is fresh.
    /// </summary>
    public void RequestRaceResultHistory(Action<bool>? on_received) =>
        AskWhether(Api.RaceResultHistory, new(), on_received, answer => HistoryList = answer.raceResultHistoryList);

    public void RequestPresetMachineList(Action<bool>? on_received) =>
        AskWhether(Api.RaceTestRunPresetMachine, new(), on_received, answer => PresetMachineList = answer.machineList);

    /// <summary>The machine that runs in the season cup by itself; none when there is none yet. A refused question has no answer: the one
    /// that runs would be taken for none.</summary>
    public void RequestOfficialAutoEntryMachineInfo(Action<Machine?, List<CustomizeInstance>?, int> on_received) =>
        AskFor(
            Api.RaceOfficialAutoEntryMachineInfo,
            new(),
            answer =>
            {
                // Three cases: a machine with an id above 0 is handed on with its parts and level
                // count; an answer with no machine or with id 0 reports none; no answer calls
                // nothing.
                if (answer?.machine is { machineId: > 0 } machine)
                    on_received(machine, answer.customizeInstanceList, answer.styleLevelOverLimitCount);
                else if (answer is not null)
                    on_received(null, null, 0);
            },
            static answer => answer
        );

    /// <summary>
    /// The content of the answer isn't used. What counts is that the server accepted the machine,
    /// and that is what the bool reports.
    /// </summary>
    public void RequestOfficialAutoEntrySave(long machine_id, Action<bool>? on_received) =>
        AskWhether(Api.RaceOfficialAutoEntrySave, new() { machineId = machine_id }, on_received, static _ => { });
}
