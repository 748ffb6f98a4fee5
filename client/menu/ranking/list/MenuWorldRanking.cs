using System.Collections;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

/// <summary>The list of every ranking of racers: a map's time attack, a season by class or by time, and an event at a station.</summary>
[SceneBehaviour]
public sealed partial class MenuWorldRanking : Component
{
    public enum RankingType { None, World, Class, National, UgcTimeAttack, Num }
    public enum ScrollTabType { Top, Peripheral, Num }
    public enum SeasonCupRankingType { Invalid = -1, ClassRanking, TimeAttackRanking, Num }

    public static readonly IReadOnlyList<string> SeasonCupRankingTitle = ["TEXT_ID_SCORE_LEADER_RANKING", "TEXT_ID_TIME_ATTACK_RANKING"];

    private const int ARGUMENTS = 5;

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator m_animator = null!;
    [SceneData] private RectTransform m_obj_side_select = null!;

    private readonly MenuWorldRakingInvite rankingInvite = new();
    private SceneObject m_scene_object = null!;
    private TouchCoverScope? m_touch_cover;
    private Footer? m_footer;
    /// <summary>Whose ranking it is; its class goes with the kind.</summary>
    private object? m_manager;
    private RankingType m_ranking_type;

    private MenuWorldManager? WorldManager => m_manager as MenuWorldManager;
    private MenuRaceSelectManager? SeasonManager => m_manager as MenuRaceSelectManager;
    private UgcRaceInfo? StationRace => m_manager as UgcRaceInfo;
    private bool IsOfSeason => m_ranking_type is RankingType.Class or RankingType.National;

    public static SceneRequest? ChangeScene(MenuWorldManager? manager, ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank? response) => Open(manager, response, RankingType.World, null, null);
    public static SceneRequest? ChangeScene(MenuRaceSelectManager? manager, ApiTavrinResponse? response, RankingType ranking_type) => Open(manager, response, ranking_type, null, null);

    public static SceneRequest? ChangeScene(UgcRaceInfo? race_info, ApiTavrinResponseUgcTimeAttackRankingOverallRank? response, List<RangeRewardItem>? reward_list, List<SimpleItem>? held_list) =>
        Open(race_info, response, RankingType.UgcTimeAttack, reward_list, held_list);

    private static SceneRequest? Open(object? manager, ApiTavrinResponse? response, RankingType ranking_type, List<RangeRewardItem>? reward_list, List<SimpleItem>? held_list) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.WorldRanking, manager, response, ranking_type, reward_list, held_list);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        if (arg.Length < ARGUMENTS || arg[0] is null) return;
        (m_manager, m_ranking_type) = (arg[0], arg[2] as RankingType? ?? RankingType.None);
        (m_reward_list, m_hold_reward_list) = (arg[3] as List<RangeRewardItem>, arg[4] as List<SimpleItem>);
        if (WorldManager is { } world) world.SceneObject = scene_obj;
        if (SeasonManager is { } season) season.SceneObject = scene_obj;
        m_touch_cover = new TouchCoverScope(SceneID.WorldRanking);
        StartRoutine(wait());
    }

    protected override void OnDestroyed() => m_touch_cover?.Dispose();

    private IEnumerator wait()
    {
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        SceneRequest? footer = Footer.AddScene();
        bool? has_ranks = null;
        requestRanking(ScrollTabType.Top, Direction.First, 0, is_known => has_ranks = is_known);
        while (footer is { isDone: false }) yield return null;
        m_footer = Footer.GetFacade();
        if (SceneStock.GetSceneObject(SceneID.Footer) is { } bar) bar.IsFrontOf = SceneID.WorldRanking;
        yield return MenuUtility.Until(changeFooter);
        while (has_ranks is null) yield return null;
        if (has_ranks == true) yield return setup();
        else if (!ErrorTransition.IsInProgress) OnClickedButtonClose();
        m_touch_cover?.Dispose();
    }

    private IEnumerator setup()
    {
        m_obj_base.SetActive(true);
        WorldManager?.SetupLocalBadge();
        setupSideSelect();
        updateView();
        yield return MenuUtility.PlayToEnd(m_animator, "CM_SceneIn");
    }

    private void setupSideSelect()
    {
        m_obj_side_select.GameObject.SetActive(IsOfSeason);
        if (!IsOfSeason) return;
        SeasonCupRankingType shown = m_ranking_type == RankingType.Class ? SeasonCupRankingType.ClassRanking : SeasonCupRankingType.TimeAttackRanking;
        var sides = new SideSelect.Arg("", (int)shown, [.. SeasonCupRankingTitle], parent: m_obj_side_select);
        sides.OnChanged.AddListener(index => ChangeSeasonRanking((SeasonCupRankingType)index));
        SideSelect.Instantiate(sides);
    }

    private void ChangeSeasonRanking(SeasonCupRankingType side)
    {
        m_ranking_type = side == SeasonCupRankingType.ClassRanking ? RankingType.Class : RankingType.National;
        m_prev_normalized_position = 1;
        WhenTabIsLoaded(() =>
        {
            changeFooter(null);
            updateView();
            MoveList(setupScrollListNormalize);
        });
    }

    private void changeFooter(Action? on_finished)
    {
        if (m_footer == null)
        {
            on_finished?.Invoke();
            return;
        }
        var keys = new MenuWorldRakingInvite.FooterKeys(Footer.TopModeButtonType.GrandPrix, OnClickedButtonClose, REWARD_TITLE,
            m_ranking_type == RankingType.Class ? null : OnClickedButtonReward, onPrevClickedChangeSceneButton);
        if (!rankingInvite.isInitialized) rankingInvite.Initialize(m_scene_object, m_footer!, keys, m_scroll_rect, on_finished);
        else
        {
            rankingInvite.ChangeFooterButton(m_footer!, keys);
            on_finished?.Invoke();
        }
    }

    private void onPrevClickedChangeSceneButton(Action<bool> answer)
    {
        rankingInvite.Clear();
        answer(true);
    }

    private void OnClickedButtonClose()
    {
        if (SeasonManager is { } season) MenuRaceSelectSeasonCupTop.ChangeScene(season, false, false);
        else if (StationRace is { } race) UgcStationMain.ChangeScene(race, false, false);
        else if (WorldManager is { } world) backToWorld(world);
        rankingInvite.Clear();
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }

    private static void backToWorld(MenuWorldManager world)
    {
        if (world.SelectMapData is not { } map) return;
        bool is_open = MenuWorldManager.GetPhase(map) == MenuWorldManager.PhaseType.Open;
        if (is_open && map.worldType is not (WORLD_TYPE_RESTRICTED or WORLD_TYPE_CONTINUOUS_LIMITED))
        {
            MenuWorldSelectStage.ChangeScene(world, map.raceWorldMapId, MenuWorldManager.GetTimeAttackData(map)?.raceWorldStageId ?? 0, 0, prev_scene_info: world.SelectPrevSceneInfo);
            return;
        }
        if (!is_open) world.SetSelectMap(null);
        MenuWorldSelectMap.ChangeScene(world, null, map.worldType, prev_scene_info: world.SelectPrevSceneInfo);
    }
}
