/*
 * Shows one ranking list for different owners: a world map's time attack, a season's two rankings
 * or a station event. Each ChangeScene overload packs its owner into an Opening; Gather unpacks
 * it, builds the RankingPages and registers the first page and the footer as needs, and Setup
 * fills the screen. The owner travels as a plain object and is read back through typed views, so
 * its class decides where the way back leads. The season's side select swaps the data in the same
 * RankingPages and doesn't open the screen anew.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

/// <summary>The list of every ranking of racers: a map's time attack, a season by class or by time, and an event at a station.</summary>
[SceneBehaviour]
public sealed partial class MenuWorldRanking : MenuScreen
{
    public enum RankingType
    {
        None,
        World,
        Class,
        National,
        UgcTimeAttack,
        Num,
    }

    public enum ScrollTabType
    {
        Top,
        Peripheral,
        Num,
    }

    /// <summary>
    /// The values from 0 up double as indices into SeasonCupRankingTitle and come back from the
    /// side select as such, so both must keep the same order.
    /// </summary>
    public enum SeasonCupRankingType
    {
        Invalid = -1,
        ClassRanking,
        TimeAttackRanking,
        Num,
    }

    public static readonly IReadOnlyList<string> SeasonCupRankingTitle = ["TEXT_ID_SCORE_LEADER_RANKING", "TEXT_ID_TIME_ATTACK_RANKING"];

    public sealed record Opening
    {
        /// <summary>Whose ranking it is; its class goes with the kind.</summary>
        public object? Manager { get; init; }
        public RankingType Type { get; init; }
        public List<RangeRewardItem>? Rewards { get; init; }

        /// <summary>What the player holds already.</summary>
        public List<SimpleItem>? Held { get; init; }
    }

    [SceneData]
    private RectTransform m_obj_side_select = null!;

    private readonly MenuWorldRakingInvite rankingInvite = new();
    private object? m_manager;
    private RankingType m_ranking_type;

    /// <summary>
    /// These views are null unless the owner is of that class, so code that needs one tests the
    /// view and not m_ranking_type.
    /// </summary>
    private MenuWorldManager? WorldManager => m_manager as MenuWorldManager;
    private MenuRaceSelectManager? SeasonManager => m_manager as MenuRaceSelectManager;
    internal UgcRaceInfo? StationRace => m_manager as UgcRaceInfo;
    private bool IsOfSeason => m_ranking_type is RankingType.Class or RankingType.National;

    public static SceneRequest? ChangeScene(MenuWorldManager? manager, ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank? response) =>
        Open(new Opening { Manager = manager, Type = RankingType.World });

    public static SceneRequest? ChangeScene(MenuRaceSelectManager? manager, ApiTavrinResponse? response, RankingType ranking_type) =>
        Open(new Opening { Manager = manager, Type = ranking_type });

    public static SceneRequest? ChangeScene(
        UgcRaceInfo? race_info,
        ApiTavrinResponseUgcTimeAttackRankingOverallRank? response,
        List<RangeRewardItem>? reward_list,
        List<SimpleItem>? held_list
    ) =>
        Open(
            new Opening
            {
                Manager = race_info,
                Type = RankingType.UgcTimeAttack,
                Rewards = reward_list,
                Held = held_list,
            }
        );

    /// <summary>
    /// Null when there is no active scene object; then no change is started.
    /// </summary>
    private static SceneRequest? Open(Opening opening) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.WorldRanking, opening);

    protected override bool TakeWayBack() => ChangeSceneBack(m_manager);

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager;
        m_ranking_type = opening.Type;
        m_reward_list = opening.Rewards;
        m_hold_reward_list = opening.Held;
        // The owner is given this screen's scene object in place of whichever it had before.
        if (WorldManager is { } world)
            world.SceneObject = m_scene_object;
        if (SeasonManager is { } season)
            season.SceneObject = m_scene_object;
        // Must come after m_ranking_type is set, because getRankingData picks the data by it.
        m_pages = new RankingPages(this, m_scroll_rect, requestRanking, updateView, IsOwn) { Data = getRankingData(m_ranking_type) };
        // Load answers true at once if the tab has its rows already; otherwise it asks for page 0
        // and answers false when that fails.
        needs.Answer((Action<bool> done) => m_pages.Load(done));
        needs.Footer(static () => { }); // the key to invite decides what it holds
        // The footer's facade is fetched only in this later step, and filling its keys is a need
        // of its own, so changeFooter has to call done on each of its paths.
        needs.Then(() =>
        {
            m_footer = Footer.GetFacade();
            needs.Answer((Action done) => changeFooter(done));
        });
    }

    protected override void Setup()
    {
        WorldManager?.SetupLocalBadge();
        setupSideSelect();
        updateView();
    }

    private void setupSideSelect()
    {
        m_obj_side_select.GameObject.SetActive(IsOfSeason);
        if (!IsOfSeason)
            return;
        // Class starts the side select at index 0, National at index 1. Other kinds have returned
        // above.
        SeasonCupRankingType shown =
            m_ranking_type == RankingType.Class ? SeasonCupRankingType.ClassRanking : SeasonCupRankingType.TimeAttackRanking;
        var sides = new SideSelect.Arg(title: "", (int)shown, [.. SeasonCupRankingTitle], parent: m_obj_side_select);
        sides.OnChanged.AddListener(index => ChangeSeasonRanking((SeasonCupRankingType)index));
        SideSelect.Instantiate(sides);
    }

    private void ChangeSeasonRanking(SeasonCupRankingType side)
    {
        m_ranking_type = side == SeasonCupRankingType.ClassRanking ? RankingType.Class : RankingType.National;
        // The type changes first, since both the footer's keys and the data below are chosen by
        // it.
        changeFooter(null);
        m_pages.Change(getRankingData(m_ranking_type));
    }

    private void changeFooter(Action? on_finished)
    {
        // Without a living footer there is nothing to fill, yet the callback still runs; otherwise
        // the need in Gather would stay unanswered.
        if (!m_footer.IsAlive())
        {
            on_finished?.Invoke();
            return;
        }
        // The class ranking gets null for the reward key's handler, so the keys are built anew
        // whenever the side changes.
        var keys = new MenuWorldRakingInvite.FooterKeys(
            Footer.TopModeButtonType.GrandPrix,
            OnClickedButtonClose,
            REWARD_TITLE,
            m_ranking_type == RankingType.Class ? null : OnClickedButtonReward,
            onPrevClickedChangeSceneButton
        );
        // The first call sets up the invite and passes the callback on to it. Later calls, as from
        // the side select, only exchange the keys and report back directly.
        if (!rankingInvite.isInitialized)
            rankingInvite.Initialize(m_scene_object, m_footer, keys, m_scroll_rect, on_finished);
        else
        {
            rankingInvite.ChangeFooterButton(m_footer!, keys);
            on_finished?.Invoke();
        }
    }

    private void onPrevClickedChangeSceneButton(Action<bool> answer)
    {
        // The invite is cleared before the answer; true lets the change of scene go on.
        rankingInvite.Clear();
        answer(true);
    }

    private void OnClickedButtonClose()
    {
        ChangeSceneBack(m_manager);
        rankingInvite.Clear();
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }

    /// <summary>To where a ranking belongs; false if that isn't known.</summary>
    internal static bool ChangeSceneBack(object? manager)
    {
        // The owner's class alone picks the target. A world manager without a selected map matches
        // no branch, so the result is false and no scene is changed.
        if (manager is MenuRaceSelectManager season)
            MenuRaceSelectSeasonCupTop.ChangeScene(season, flag_course_info: false, flag_history: false);
        else if (manager is UgcRaceInfo race)
            UgcStationMain.ChangeScene(race, flag_open_race_list: false, flag_race_result_owner_battle: false, is_after_ranking: true);
        else if (manager is MenuWorldManager { SelectMapData: { } map } world)
            backToWorld(world, map);
        else
            return false;
        return true;
    }

    private static void backToWorld(MenuWorldManager world, RaceWorldMap map)
    {
        // Only an open map of an ordinary type returns to its stages. A closed one, or one of the
        // two types excluded below, returns to the choice of maps.
        bool is_open = MenuWorldManager.GetPhase(map) == MenuWorldManager.PhaseType.Open;
        if (is_open && map.worldType is not (WORLD_TYPE_RESTRICTED or WORLD_TYPE_CONTINUOUS_LIMITED))
        {
            // Without time attack data for the map, 0 is passed as the stage.
            MenuWorldSelectStage.ChangeScene(
                world,
                map.raceWorldMapId,
                MenuWorldManager.GetTimeAttackData(map)?.raceWorldStageId ?? 0,
                select_level: 0,
                prev_scene_info: world.SelectPrevSceneInfo
            );
            return;
        }
        // A closed map may not stay selected. The map was handed in as an argument, so its
        // worldType can still be read below after the selection is gone.
        if (!is_open)
            world.SetSelectMap(null);
        MenuWorldSelectMap.ChangeScene(world, unlock_map_id_list: null, map.worldType, prev_scene_info: world.SelectPrevSceneInfo);
    }
}
