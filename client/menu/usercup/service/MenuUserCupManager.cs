using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Asks the server about the cups that racers hold, and keeps the answers. One is made for each visit and goes from screen to
/// screen.</summary>
public sealed partial class MenuUserCupManager
{
    public const float DefaultPollingSecond = 20;

    private SceneObject? m_scene_object;
    private SingleRequest m_request = new();
    private readonly Dictionary<int, MatchResultListCache> m_round_result_list_enter_home = [];

    /// <summary>Through which it sends. What the screen before was still waiting for doesn't hold up the next one.</summary>
    public SceneObject? SceneObject
    {
        get => m_scene_object.OrNull() ?? SceneStock.GetActiveSceneObject();
        set => (m_scene_object, m_request) = (value, new SingleRequest());
    }

    public CourseParam? CourseParam { get; set; }

    /// <summary>The cup that the player looks at.</summary>
    public UserCup? UserCupEnterHome { get; set; }
    public List<UserCupEntry>? UserCupEnterHomeEntryList { get; set; }
    public float HomePollingSecond { get; private set; } = DefaultPollingSecond;
    public List<int>? FilterCapacityList { get; private set; }
    public List<MinimumUserCup>? UserCupListSearch { get; set; }

    /// <summary>Entered or held.</summary>
    public List<MinimumUserCup>? UserCupListEntry { get; set; }

    /// <summary>In how many cups the player may be a guest at once.</summary>
    public int UserCupEntryLimitCount { get; set; }

    /// <summary>A cup that is over holds no place, also while its prizes wait.</summary>
    internal int GuestCount => UserCupListEntry?.Count(static cup => !cup.isOwner && !cup.IsFinished()) ?? 0;
    internal bool HasNoPlaceLeft => GuestCount >= UserCupEntryLimitCount;
    public List<MinimumUserCup>? UserCupListHistory { get; set; }

    /// <summary>For who came to a cup from outside the cups: from the cup itself, or from the list that has it once he is in.</summary>
    internal Action? WayBack { get; set; }

    /// <summary>Where a list stood when a cup was opened from it; 1 = its top.</summary>
    internal (SceneID List, float Place)? LeftList { get; set; }

    /// <summary>Races that this visit has shown, or has tried to.</summary>
    public HashSet<long> TriedFilms { get; } = [];

    public static MenuUserCupManager GetInstance() => new();

    /// <summary>The player has read why he gets no news, and isn't told again while it stays so.</summary>
    private bool m_is_refusal_told;

    /// <summary>For what only looks: it runs beside the others.</summary>
    private void Look<TRequest, T>(Command<TRequest, T> command, TRequest request, Action<T?> answered, bool is_awaited = true)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        if (SceneObject is not { } scene)
        {
            answered(null);
            return;
        }
        HTTPConnection call = scene.Send(command, request, answered);
        if (is_awaited)
            return;
        call.AskInPassing();
        call.IsToldByCaller = m_is_refusal_told;
        call.OnSuccess.AddListener(_ => m_is_refusal_told = false);
        call.OnError.AddListener(failed => m_is_refusal_told |= !failed.IsNetworkError);
    }

    /// <summary>A failed list is an empty one; a refused one stays as it was.</summary>
    private void AskForList<TRequest, T>(Command<TRequest, T> command, TRequest request, Action<T?> keep, Action<bool>? on_recieved)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        if (m_request.IsBusy)
            on_recieved?.Invoke(false);
        else
            m_request.Send(SceneObject, command, request, answer =>
            {
                keep(answer);
                on_recieved.SafeInvoke(answer is not null);
            });
    }

    // Lists

    public void RequestUserCupSearchFilterList(Action<bool>? on_recieved) =>
        m_request.Send(SceneObject, Api.UserCupFilterList, new(), answer =>
        {
            if (answer is not null)
            {
                FilterCapacityList = answer.filterCapacityList;
                setRegulationList(answer.regulationDetailBodyList, answer.regulationDetailMotorList);
            }
            on_recieved.SafeInvoke(answer is not null);
        });

    public void RequestUserCupSearch(ApiTavrinRequestUserCupSimpleSearch request, Action<bool>? on_recieved) =>
        AskForList(Api.UserCupSimpleSearch, request, answer => UserCupListSearch = answer?.userCupList ?? [], on_recieved);

    public void RequestUserCupEntryList(Action<bool>? on_recieved) =>
        AskForList(
            Api.UserCupSimpleEntryList,
            new(),
            answer => (UserCupEntryLimitCount, UserCupListEntry) = (answer?.entryLimitCount ?? 0, answer?.userCupList ?? []),
            on_recieved
        );

    /// <summary>While the player looks at them. Without an answer they stay as they are, and nothing is told.</summary>
    public void RenewEntryList(Action on_renewed)
    {
        if (SceneObject is not { } scene)
            return;
        HTTPConnection call = scene.Send(Api.UserCupSimpleEntryList, new(), answer =>
        {
            if (answer is null)
                return;
            (UserCupEntryLimitCount, UserCupListEntry) = (answer.entryLimitCount, answer.userCupList);
            on_renewed();
        });
        call.IsUnawaited = call.IsRefresh = true;
    }

    public void RequestUserCupHistoryList(Action<bool>? on_recieved) =>
        AskForList(
            Api.UserCupSimpleHistoryList,
            new(),
            answer => UserCupListHistory = [.. (answer?.userCupList ?? []).OrderByDescending(static cup => cup.endAt)],
            on_recieved
        );

    /// <summary>What was found keeps only cups that the player can still enter.</summary>
    private void updateSearchList(int user_cup_id, UserCup? now)
    {
        if (UserCupListSearch?.Find(cup => cup.userCupId == user_cup_id) is not { } found)
            return;
        if (
            now is { status: (int)CupStatus.TournamentEntry, isEntryTournament: false, isOwner: false }
            && now.entryCount < found.plan?.capacity
        )
            found.entryCount = now.entryCount;
        else
            UserCupListSearch.Remove(found);
    }

    // Single cups

    public void RequestUserCupGet(int usercup_id, Action<UserCup?>? on_recieved) =>
        Look(Api.UserCupGet, new() { userCupId = usercup_id }, answer =>
        {
            if (answer is not null)
                HomePollingSecond = answer.waitPollingMilliSecond >= 1 ? answer.waitPollingMilliSecond / 1000f : DefaultPollingSecond;
            on_recieved.SafeInvoke(answer?.userCup);
        });

    public void RequestUserCupGetByRoomId(int room_id, Action<bool>? on_recieved) =>
        m_request.Send(SceneObject, Api.UserCupGetByRoomId, new() { roomId = room_id }, answer =>
        {
            UserCupEnterHome = answer?.userCup ?? UserCupEnterHome;
            on_recieved.SafeInvoke(answer?.userCup is not null);
        });

    public void RequestUserCupGetByUserId(string profile_id, Action<List<UserCup>?>? on_recieved) =>
        m_request.Send(SceneObject, Api.UserCupGetByUserId, new() { profileId = profile_id }, answer =>
            on_recieved.SafeInvoke(answer?.userCupList)
        );

    public void RequestUserCupFetch(List<int> usercup_id_list, Action<List<UserCup>?>? on_recieved) =>
        Look(Api.UserCupFetch, new() { userCupIdList = usercup_id_list }, answer => on_recieved.SafeInvoke(answer?.userCupList));

    public void RequestUserCupPolling(int usercup_id, Action<ApiTavrinResponseUserCupPolling?> on_recieved) =>
        Look(Api.UserCupPolling, new() { userCupId = usercup_id }, on_recieved, is_awaited: false);

    public void RequestUserCupEntryUserList(int usercup_id, Action on_recieved) =>
        Look(Api.UserCupEntryUserList, new() { userCupId = usercup_id }, answer =>
        {
            UserCupEnterHomeEntryList = answer?.entryList; // never those of the cup before
            on_recieved.SafeInvoke();
        });

    public void RequestUserCupRaceResult(int usercup_id, int round, Action<List<UserCupMatchResult>?>? on_recieved) =>
        Look(Api.UserCupRaceResult, new() { userCupId = usercup_id, round = round }, answer =>
            on_recieved.SafeInvoke(answer?.matchResultList)
        );

    public void RequestUserCupInviteTeam(int usercup_id, Action<bool>? on_recieved) =>
        m_request.Send(SceneObject, Api.UserCupInviteTeam, new() { userCupId = usercup_id }, answer =>
            on_recieved.SafeInvoke(answer is not null)
        );

    public void RequestUserCupReceiveReward(int usercup_id, Action<ApiTavrinResponseUserCupReceiveReward?>? on_recieved) =>
        m_request.Send(SceneObject, Api.UserCupReceiveReward, new() { userCupId = usercup_id }, answer => on_recieved.SafeInvoke(answer));

    // The cup that the player looks at

    public void RequestUserCupGetHome(Action<bool>? on_recieved)
    {
        if (UserCupEnterHome is not { userCupId: var id })
            on_recieved?.Invoke(false);
        else
            RequestUserCupGet(id, cup =>
            {
                UserCupEnterHome = cup ?? UserCupEnterHome; // it is asked for again
                updateSearchList(id, cup);
                on_recieved.SafeInvoke(cup is not null);
            });
    }

    /// <summary>Writes what has changed into the record that the screens hold.</summary>
    public void RequestUserCupPollingHome(Action<bool>? on_recieved)
    {
        if (UserCupEnterHome is not { } cup)
            on_recieved?.Invoke(false);
        else
            RequestUserCupPolling(cup.userCupId, now =>
            {
                if (now is not null)
                {
                    cup.status = now.status;
                    cup.startAt = (int)now.startAt;
                    cup.endAt = (int)now.endAt;
                    cup.remainEntryTimeMinutes = now.remainEntryTimeMinutes;
                    cup.isEntryTournament = now.isEntryTournament;
                    cup.isEntryNextRace = now.isEntryNextRace;
                    cup.isAbleReceiveReward = now.isAbleReceiveReward;
                    cup.round = now.round;
                    cup.roundText = now.roundText;
                    cup.confirmedRound = now.confirmedRound;
                    cup.scheduleList = now.scheduleList;
                    cup.latestChatPost = now.latestChatPost;
                    cup.entryCount = now.entryCount;
                    cup.bestEntry = now.bestEntry;
                    updateSearchList(cup.userCupId, cup); // no answer says nothing about the cup
                }
                on_recieved.SafeInvoke(now is not null);
            });
    }

    public void RequestUserCupRaceResultHome(int round, Action<List<UserCupMatchResult>?> on_recieved)
    {
        if (UserCupEnterHome is not { } cup || round < 1 || round > cup.roundMax)
        {
            on_recieved(null);
            return;
        }
        if (!m_round_result_list_enter_home.TryGetValue(round, out MatchResultListCache? cache))
            m_round_result_list_enter_home[round] = cache = new MatchResultListCache();
        if (cache.GetMatchResultList(cup) is { } known)
            on_recieved(known);
        else
            RequestUserCupRaceResult(cup.userCupId, round, matches =>
            {
                if (matches is { Count: > 0 }) // one that is still to be run has them soon
                    cache.SetMatchResultList(cup, round, matches);
                on_recieved.SafeInvoke(matches);
            });
    }

    /// <summary>Null when the player didn't run in that round.</summary>
    public void RequestOwnRace(int round, Action<UserCupRaceResultInfo?> on_recieved) => RequestUserCupRaceResultHome(round, matches =>
        {
            string? own = UserCupEnterHome.GetMyEntry()?.profileId;
            on_recieved.SafeInvoke(
                matches
                    ?.SelectMany(match =>
                        match
                            .raceResultList.Where(racer => racer.profileId == own)
                            .Select(racer => new UserCupRaceResultInfo(racer, round, match.raceResultList.Count))
                    )
                    .FirstOrDefault()
            );
        });

    // Ways

    /// <summary>False when the player didn't come from a station.</summary>
    internal bool ReturnToStation() =>
        CourseParam is { SceneId: SceneID.UgcStationMain } start && UgcStationMain.ChangeScene(start.StationId, start.UgcId) is not null;

    /// <summary>From the lists: to where the player came from, else to the cups' first screen.</summary>
    internal void LeaveList()
    {
        if (WayBack is { } way_back)
            way_back();
        else if (!ReturnToStation())
            MenuUserCupTop.ChangeScene(this);
    }

    /// <summary>A racer holds one cup at a time: who has one goes there instead of making another.</summary>
    public bool ChangeSceneOwnCup() =>
        UserCupListEntry?.Find(static cup => cup.isOwner) is { } own && MenuUserCupEntryTop.ChangeScene(this, own.userCupId) is not null;
}
