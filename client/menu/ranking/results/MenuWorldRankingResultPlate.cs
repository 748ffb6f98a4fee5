/*
 * Presents the outcome of a finished time attack, either on a world map or at a player's station,
 * and then hands over to the full ranking. ChangeScene packs its arguments into an Opening, which
 * Gather unpacks before it asks for the ranking, then the rewards, then the result scene behind
 * this one. Setup starts Tell, which waits for Present and moves on with the answers already
 * fetched. Both kinds share one manager field and one response field; the typed properties cast
 * them, and the cast that is not null decides the branch.
 */
using System.Collections;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A time attack is over, on a map or at a station: the best ten, the player's own place, the rewards. Then comes the whole
/// ranking.</summary>
[SceneBehaviour]
public sealed partial class MenuWorldRankingResultPlate : MenuScreen
{
    public enum ResultType
    {
        Invalid = -1,
        WorldTimeAttack,
        UgcTimeAttack,
        Num,
    }

    private ResultType m_result_type = ResultType.Invalid;
    /// <summary>
    /// Typed as object since each holds one of two unrelated classes. Read them through the casting
    /// properties below, which give null for the other kind.
    /// </summary>
    private object? m_manager,
        m_result_response;
    private bool m_flag_owner;

    /// <summary>The player's own rewards; none when they could not be asked for.</summary>
    private List<SimpleItem>? m_reward_list_ranker;
    /// <summary>
    /// Filled by the station's branch of RequestRewards alone; on a world map it stays null.
    /// </summary>
    private List<SimpleItem>? m_reward_list_owner;
    /// <summary>
    /// Also from the station's answer alone, and handed on to the whole ranking so that it need not
    /// ask again.
    /// </summary>
    private List<RangeRewardItem>? m_range_reward_item_list;

    private MenuWorldManager? WorldManager => m_manager as MenuWorldManager;
    internal UgcRaceInfo? UgcRaceInfo => m_manager as UgcRaceInfo;
    private ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank? WorldTimeAttackResultResponse =>
        m_result_response as ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank;
    private ApiTavrinResponseUgcTimeAttackRankingOverallRank? UgcTimeAttackResultResponse =>
        m_result_response as ApiTavrinResponseUgcTimeAttackRankingOverallRank;

    /// <summary>
    /// Empty rather than null before an answer has come or when it failed, so callers can loop
    /// without a check.
    /// </summary>
    private List<TimeAttackRank> Ranks =>
        WorldTimeAttackResultResponse?.timeAttackRankList ?? UgcTimeAttackResultResponse?.timeAttackRankList ?? [];
    private TimeAttackRank? OwnRank => WorldTimeAttackResultResponse?.ownTimeAttackRank ?? UgcTimeAttackResultResponse?.ownTimeAttackRank;
    /// <summary>
    /// A world's title is a text id and is looked up; a station's is the name of its first time
    /// attack, used as it stands, or "" when there is none.
    /// </summary>
    private string EventTitle =>
        WorldTimeAttackResultResponse is { } world
            ? TextTable.GetText(world.eventTitle)
            : UgcRaceInfo?.timeAttack.FirstOrDefault()?.name ?? "";

    private sealed record Opening(ResultType Type, object? Manager, bool IsOwner);

    /// <param name="manager">The world's manager with the map selected, or the station's race.</param>
    /// <param name="flag_owner">The station is the player's.</param>
    public static SceneRequest? ChangeScene(ResultType type, object? manager, bool flag_owner) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.WorldRankingResultPlate, new Opening(type, manager, flag_owner));

    protected override bool ShowsItself => true;

    protected override bool TakeWayBack() => MenuWorldRanking.ChangeSceneBack(m_manager);

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Without a proper Opening nothing is requested and the fields keep their defaults.
        if (!needs.Given<Opening>(arg, out Opening? opening))
            return;
        (m_result_type, m_manager, m_flag_owner) = opening;
        // Has to follow the assignment above, as WorldManager is only a cast of m_manager.
        if (WorldManager is { } world)
            world.SceneObject = m_scene_object;
        m_scene_object.CloseSceneWithTag(SceneID.Footer);
        // RequestRanking calls back on failure too, so success is judged by whether a response was
        // stored.
        needs.Answer((Action<bool> done) => RequestRanking(() => done(m_result_response is not null)));
        // A map pays when it is asked, so only once there is a result to show with it.
        needs.Then(() => needs.Answer((Action<bool> done) => RequestRewards(() => done(m_reward_list_ranker is not null))));
        // EventTitle is read inside the step, once the ranking has answered. Read earlier, a
        // world's response would still be null and the title "".
        needs.Then(() => needs.Scene(MenuWorldRankingResult.AddScene(EventTitle)));
    }

    protected override void Setup()
    {
        m_scene_object.IsFrontOf = SceneID.WorldRankingResult;
        m_result_bg = MenuWorldRankingResult.GetFacade();
        StartRoutine(Tell());
    }

    /// <summary>
    /// The result scene stays open until Present has ended. The next scene then gets the response
    /// already held, for a station together with its reward ranges and the host's rewards.
    /// </summary>
    private IEnumerator Tell()
    {
        yield return Present();
        m_scene_object.CloseSceneWithTag(SceneID.WorldRankingResult);
        if (WorldManager is { } world)
            MenuWorldRanking.ChangeScene(world, WorldTimeAttackResultResponse);
        else
            MenuWorldRanking.ChangeScene(UgcRaceInfo, UgcTimeAttackResultResponse, m_range_reward_item_list, m_reward_list_owner);
    }

    /// <summary>
    /// Runs done on each path. With neither a station nor a selected map that has a time attack it
    /// does so at once, and the response stays null, which Gather reports as a failure.
    /// </summary>
    private void RequestRanking(Action done)
    {
        if (UgcRaceInfo is { } race)
            UgcUtility.RequestUgcTimeAttackRankingOverallRank(race.ugcId, (_, answer) => Take(answer));
        else if (WorldManager is { SelectMapData: { } map } world && MenuWorldManager.GetTimeAttackData(map) is { } attack)
            world.RequestTimeAttackRankingOverallRank(map.raceWorldMapId, attack.raceWorldStageId, Take);
        else
            done();

        void Take(object? answer)
        {
            m_result_response = answer;
            done();
        }
    }

    /// <summary>
    /// Picks its branch as RequestRanking does. A world's answer is already the player's own list,
    /// while a station's holds ranges from which the player's has to be found.
    /// </summary>
    private void RequestRewards(Action done)
    {
        if (UgcRaceInfo is { } race)
            UgcUtility.RequestUgcTimeAttackRankingRemunerationContent(race.ugcId, (_, answer) =>
            {
                m_range_reward_item_list = answer?.rewardItemList;
                m_reward_list_owner = answer?.holdRewardItemList;
                // Needs the ranking's answer, hence the order in Gather. Place 5 with ranges 1 to
                // 3 and 4 to 10 gets the second; without a place the rank is 0, which neither
                // contains.
                int rank = OwnRank?.rank ?? 0;
                // Null means the request failed, an empty list that no range fits the place.
                // Gather tells them apart by null alone, so a player without rewards still passes.
                Take(
                    answer is null
                        ? null
                        : answer.rewardItemList.Find(range => range.minValue <= rank && rank <= range.maxValue)?.simpleItemList ?? []
                );
            });
        else if (WorldManager is { SelectMapData: { } map } world && MenuWorldManager.GetTimeAttackData(map) is { } attack)
            world.RequestTimeAttackRankingRewardConfirmation(map.raceWorldMapId, attack.raceWorldStageId, Take);
        else
            done();

        void Take(List<SimpleItem>? rewards)
        {
            m_reward_list_ranker = rewards;
            done();
        }
    }
}
