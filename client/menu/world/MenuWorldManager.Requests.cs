/*
 * Asks the server for what the world menu shows and keeps much of it in the manager's fields. Most
 * requests go through Send and the one m_requests, where a null answer is taken as failure and
 * reaches the callback as false, null or 0. Fields are written before the callback runs, so it can
 * read the new state from the manager. Race rules and mission campaigns are fetched through other
 * managers instead.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Calls to the server: one at a time, a second one is refused at once.
public sealed partial class MenuWorldManager
{
    /// <summary>
    /// A call that needs the answer of another belongs in its callback, as RefleshSelectInfo does
    /// with maps and then stages; sent side by side, the second would be refused.
    /// </summary>
    private readonly SingleRequest m_requests = new();

    /// <summary>The screen that owned it may have gone.</summary>
    private SceneObject? Caller => SceneObject.OrNull() ?? SceneStock.GetActiveSceneObject();

    /// <summary>
    /// The answer may be null, and on_answered has to cope with that. Caller is looked up at each
    /// sending, because the screen may have changed since the last.
    /// </summary>
    private void Send<TRequest, T>(Command<TRequest, T> command, TRequest request, Action<T?> on_answered)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new() => m_requests.Send(Caller, command, request, on_answered);

    public void RequestWorldMapList(Action<bool>? on_received) => Send(Api.RaceWorldMapList, new(), answer =>
        {
            if (answer is not null)
            {
                MapList = [.. (answer.worldMapList ?? []).OrderByDescending(static map => map.raceWorldMapId)];
                BuffEventList = [.. answer.worldBuffEventList ?? []];
                // The chosen map is swapped for its record in the new list, so that its counts and
                // status are fresh. One no longer listed stays as it was here; RefleshSelectInfo
                // looks it up again and settles that.
                SelectMapData = MapList.Find(map => map.raceWorldMapId == SelectMapData?.raceWorldMapId) ?? SelectMapData;
            }
            on_received.SafeInvoke(answer is not null);
        });

    public void RequestWorldStageList(int map_id, Action<bool>? on_received) =>
        Send(Api.RaceWorldStageList, new() { raceWorldMapId = map_id }, answer =>
        {
            if (answer is not null)
            {
                // An answer without stages gives an empty list, not null. Choosing a stage from it
                // is left to whoever asked, as RefleshSelectInfo does with SetSelectStage.
                StageList = [.. answer.worldStageList ?? []];
                BuffEventList = [.. answer.worldBuffEventList ?? []];
            }
            on_received.SafeInvoke(answer is not null);
        });

    public void RequestWorldContinuousStageList(int map_id, Action<bool>? on_received) =>
        Send(Api.RaceWorldContinuousStageList, new() { raceWorldMapId = map_id }, answer =>
        {
            if (answer is not null)
            {
                ContinuousStageList = [.. answer.worldStageList ?? []];
                BuffEventList = [.. answer.worldBuffEventList ?? []];
                // The series' times are replaced together with its stages, and after a failure
                // they stay with the old ones.
                ContinuousLimitedRetireTime = answer.retireTime;
                SeriesPrizeTimes = answer.prizeTimes ?? [];
            }
            on_received.SafeInvoke(answer is not null);
        });

    public void RequestCourseInfo(string race_unique_id, Action<bool>? on_received) =>
        Send(Api.RaceCourseInfo, new() { raceUniqueId = race_unique_id }, answer =>
        {
            // A failure keeps the former course, so the callback's flag tells whether the field is
            // new.
            if (answer is not null)
                SelectStageCourse = answer.course;
            on_received.SafeInvoke(answer is not null);
        });

    public void RequestConverse(string race_unique_id, Action<List<NpcMessage>?, List<SimpleItem>?>? on_received) =>
        Send(Api.RaceWorldConverse, new() { raceUniqueId = race_unique_id }, answer =>
            on_received.SafeInvoke(answer?.messageList, answer?.addItemList)
        );

    /// <summary>
    /// Maps and stages aren't updated here; whoever needs their new state calls RefleshSelectInfo
    /// afterwards.
    /// </summary>
    public void RequestSkipRace(
        string race_unique_id,
        int level,
        int ticket_count,
        Action<AddLevelUpPointInfo?, List<SimpleItem>?>? on_received
    ) =>
        Send(
            Api.RaceWorldSkipRace,
            new()
            {
                raceUniqueId = race_unique_id,
                level = level,
                useSkipTicket = ticket_count,
            },
            answer => on_received.SafeInvoke(answer?.addExpPointInfo, answer?.addItemList)
        );

    public void RequestGetAdvice(int advice_id, Action<bool>? on_received) =>
        Send(Api.RaceWorldGetAdvice, new() { raceAdviceId = advice_id }, answer =>
        {
            // Failure clears the advice here, while RequestPartsAdvice keeps the former one.
            SelectStageAdviceData = answer?.raceAdviceHintsTipsUrl;
            on_received.SafeInvoke(answer is not null);
        });

    /// <summary>What general advice there is, and the own parts that would help a machine on the chosen stage.</summary>
    public void RequestPartsAdvice(
        int advice_id,
        int stage_id,
        long machine_id,
        Action<List<RaceResultAdviceHintsTipsUrl>?>? on_received
    ) =>
        Send(
            Api.RaceWorldGetAdvice,
            new()
            {
                raceAdviceId = advice_id,
                raceWorldStageId = stage_id,
                machineId = machine_id,
            },
            answer =>
            {
                if (answer is not null)
                    SelectStageAdviceData = answer.raceAdviceHintsTipsUrl;
                // Null says that the request failed, an empty list that there is no advice. Hints
                // on parts come first and the general advice last; OfType drops nulls, so two
                // hints without general advice give two entries.
                on_received.SafeInvoke(
                    answer is null
                        ? null
                        : [.. answer.partsHintList.Append(answer.raceAdviceHintsTipsUrl).OfType<RaceResultAdviceHintsTipsUrl>()]
                );
            }
        );

    // Times on a map for a while

    public void RequestTimeAttackRankingOverallRank(
        int map_id,
        int stage_id,
        Action<ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank?>? on_received
    ) => Send(Api.RaceWorldTimeAttackRankingOverallRank, new() { raceWorldStageId = stage_id }, on_received.SafeInvoke);

    public void RequestTimeAttackRankingRemunerationContent(int stage_id, Action<List<RangeRewardItem>?>? on_received) =>
        Send(Api.RaceWorldTimeAttackRankingRemunerationContent, new() { raceWorldStageId = stage_id }, answer =>
            on_received.SafeInvoke(answer?.rewardItemList)
        );

    /// <summary>
    /// A failed request gives 0 too, so 0 can't be read as a place.
    /// </summary>
    public void RequestTimeAttackRankingSelfRank(int stage_id, Action<int>? on_received) =>
        Send(Api.RaceWorldTimeAttackRankingSelfRank, new() { raceWorldStageId = stage_id }, answer =>
            on_received.SafeInvoke(answer?.rank ?? 0)
        );

    /// <summary>The server pays what the place has earned.</summary>
    public void RequestTimeAttackRankingRewardConfirmation(int map_id, int stage_id, Action<List<SimpleItem>?>? on_received) =>
        Send(Api.RaceWorldTimeAttackRankingRewardConfirmation, new() { raceWorldStageId = stage_id }, answer =>
        {
            // The map is looked up when the answer comes, so the record marked is the one in the
            // current list. From then on IsCanConfirmTimeAttackResult is false for it, and
            // SetupLocalBadge no longer counts it as waiting, without the maps being fetched
            // again.
            if (answer is not null && GetTimeAttackData(MapList?.Find(map => map.raceWorldMapId == map_id)) is { } attack)
                attack.status = CONFIRMED;
            on_received.SafeInvoke(answer?.rewardList);
        });

    // Through others

    public void RequestRegulationList(string race_unique_id, Action<bool>? on_received) =>
        MenuRaceSelectManager.RequestRegulationList(race_unique_id, (is_known, parts, effects) =>
        {
            // The two lists change together or not at all. This call doesn't pass through
            // m_requests, so a request running there doesn't refuse it.
            if (is_known)
            {
                SelectStagePartsRegulationList = parts;
                SelectStageEffectRegulationList = effects;
            }
            on_received.SafeInvoke(is_known);
        });

    public void RequestMissionCampaignList(Action<bool>? on_received)
    {
        // The manager is fetched once and kept, but its screen is set at every call, before the
        // request, since the last one may have gone.
        MissionManager ??= MenuMissionManager.GetInstance();
        MissionManager.SceneObject = Caller;
        MissionManager.RequestCampaignList(on_received); // races have changed it since
    }
}
