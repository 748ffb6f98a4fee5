/*
 * Presents a place in a season or a team battle, then leads on, past a list of rewards if there
 * are some, to the next screen. A season opens it with a complete result; a battle brings place
 * and points, or a rank of 0 that makes Gather request the period's result. Setup leaves at once
 * if the answer's code says that the battle has moved on. Otherwise the setup coroutine fills the
 * texts, plays an entry chosen by the place and only then offers OK. The class of m_result_info,
 * not the ranking type, decides which of the texts and rewards apply.
 */
using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Where the player has ended in a season, or the player's team in a round or a period of its battle.</summary>
[SceneBehaviour]
public sealed class MenuRankingResult : MenuScreen
{
    public enum RankingType
    {
        Invalid = -1,
        TeamBattle,
        SeasonCup,
        Num,
    }

    public sealed record Opening
    {
        public RankingType Type { get; init; } = RankingType.Invalid;
        public object? Manager { get; init; }

        /// <summary>Up to here a place is a good one.</summary>
        public int HigherRank { get; init; }

        /// <summary>Of a round, not of a whole period.</summary>
        public bool IsSimple { get; init; }

        /// <summary>0 = the screen asks for the period's result.</summary>
        public int Rank { get; init; }
        public int Point { get; init; }
        public ApiTavrinResponseSeasonResult? Season { get; init; }
    }

    /// <summary>
    /// Places 1 to LAST_MEDAL are shown as a picture instead of a number. SEASON_HIGHER_RANK is the
    /// limit for a season; a battle's caller passes its own.
    /// </summary>
    private const int LAST_MEDAL = 3,
        SEASON_HIGHER_RANK = 10;

    /// <summary>The first place's; those of the second, the third, the best and all others follow it.</summary>
    private const int FIRST_TROPHY = 40220009;

    [SceneData]
    private Celebration m_celebration = null!;

    [SceneData]
    private GameObject m_image_title = null!;

    [SceneData]
    private Label m_text_title = null!,
        m_text_period = null!,
        m_text_team_name = null!;

    [SceneData]
    private Image m_image_emblem = null!,
        m_image_trophy = null!;

    [SceneData]
    private TextTableText m_text_rank_title = null!,
        m_text_point_title = null!;

    [SceneData]
    private UIImageContainer m_image_rank = null!,
        m_top_banner = null!;

    [SceneData]
    private Label m_text_rank = null!,
        m_text_point = null!,
        m_text_time = null!;

    private RankingType m_ranking_type = RankingType.Invalid;
    /// <summary>
    /// m_code keeps its default of 0 unless Gather has sent a request. m_rank and m_point start
    /// from the opening and are overwritten by the answer to that request.
    /// </summary>
    private int m_higher_rank,
        m_rank,
        m_point,
        m_code;
    private bool m_flag_simple;
    /// <summary>
    /// m_result_info holds a season's response or the answer for a battle's period. It stays null
    /// for a battle opened with a known rank, so no rewards are shown then.
    /// </summary>
    private object? m_manager,
        m_result_info;

    private MenuTeamManager? TeamManager => m_manager as MenuTeamManager;

    /// <param name="flag_simple">Of a round, not of a whole period.</param>
    /// <param name="rank">0 = the screen asks for the period's result.</param>
    public static SceneRequest? ChangeScene(
        RankingType ranking_type,
        int higher_rank,
        object manager,
        bool flag_simple,
        int rank,
        int point
    ) =>
        Open(
            new Opening
            {
                Type = ranking_type,
                HigherRank = higher_rank,
                Manager = manager,
                IsSimple = flag_simple,
                Rank = rank,
                Point = point,
            }
        );

    /// <summary>
    /// The place is copied out of the result, so that entry and trophy are chosen the same way as
    /// for a battle. A rank of 0 triggers no request here, as the manager isn't a MenuTeamManager.
    /// </summary>
    public static SceneRequest? ChangeScene(
        RankingType ranking_type,
        MenuRaceSelectManager manager,
        ApiTavrinResponseSeasonResult result
    ) =>
        Open(
            new Opening
            {
                Type = ranking_type,
                HigherRank = SEASON_HIGHER_RANK,
                Manager = manager,
                Rank = result.rank,
                Season = result,
            }
        );

    private static SceneRequest? Open(Opening opening) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.RankingResult, opening);

    /// <summary>
    /// Goes with the setup coroutine, which turns m_obj_base on itself once the celebration has
    /// been awaited.
    /// </summary>
    protected override bool ShowsItself => true;

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_ranking_type = opening.Type;
        m_higher_rank = opening.HigherRank;
        m_manager = opening.Manager;
        m_flag_simple = opening.IsSimple;
        m_rank = opening.Rank;
        m_point = opening.Point;
        m_result_info = opening.Season;
        if (TeamManager is { } own)
            own.SceneObject = m_scene_object;
        // A footer without OK, so that the screen can't be closed through it before the entry has
        // ended.
        needs.Footer(() => ShowFooter(null));
        // A request needs all three: no place yet, a team manager and its current battle. If one
        // is missing the opening's values stand, and a rank of 0 ends up as "--".
        if (m_rank == 0 && TeamManager is { TeamBattleTop: { } round } team)
            needs.Answer((Action<bool> done) => team.RequestTeamBattlePeriodResult(round.periodId, (answered, result) =>
                    {
                        // The code has to be stored before done is called, because HasMovedOn
                        // reads it. A missing result thus counts as a failure, except when the
                        // battle has moved on: then the screen may open, since Setup leaves it at
                        // once.
                        m_code = answered;
                        m_result_info = result;
                        m_rank = result?.rank ?? 0;
                        m_point = result?.point ?? 0;
                        done(result is not null || HasMovedOn); // a place that nobody knows isn't "no place"
                    }));
    }

    /// <summary>The battle has another period or round meanwhile.</summary>
    private bool HasMovedOn => MenuTeamManager.CheckErrorCodeChangeTeamBattlePhase(m_code);

    protected override void Setup()
    {
        // Nothing is filled or played in this case; the team's top screen takes over.
        if (HasMovedOn)
            MenuTeamTop.ChangeScene(TeamManager, flag_auto_home: false);
        else
            StartRoutine(setup());
    }

    private IEnumerator setup()
    {
        yield return m_celebration.Await();
        m_celebration.Honour(m_flag_simple ? 0 : m_rank); // a round isn't the whole battle yet
        m_obj_base.SetActive(true);
        // Only the answer for a period begins an OpenResult. It is ended in onClickedButtonClose,
        // after the rewards.
        if (m_result_info is TeamBattleHijackPeriodResult period)
            OpenResult.Begin(
                "TEXT_ID_TEAM_BATTLE",
                OpenResult.PlaceIn(TextTable.GetText("TEXT_ID_COURS", period.periodNo), period.rank),
                period.addItemList
            );
        // The season is tested first because it brings its own texts; a battle takes them from the
        // manager and from m_point.
        if (m_result_info is ApiTavrinResponseSeasonResult season)
            ShowSeason(season);
        else if (TeamManager is { } team)
            ShowTeam(team);
        // Place 2 sets picture 2 and leaves the text empty. Place 4 sets picture 0 and writes the
        // number; place 0 sets picture 0 and writes "--".
        bool has_medal = m_rank is >= 1 and <= LAST_MEDAL;
        m_image_rank.Index = has_medal ? m_rank : 0;
        m_text_rank.ShowText(
            has_medal ? ""
            : m_rank < 1 ? "--"
            : m_rank.ToCommaString()
        );
        // The wait keeps the OK key away until the entry has played to its end.
        yield return MenuUtility.PlayToEnd(m_animator, GetEntryState(m_rank, m_higher_rank, m_flag_simple));
        ShowFooter(onClickedButtonFooter);
    }

    /// <summary>The better the place, the greater the show.</summary>
    public static string GetEntryState(int rank, int higher_rank, bool flag_simple)
    {
        // With a higher rank of 10, places 1 to 3 give IN1, 4 to 10 give IN2, and 0 or 11 give
        // IN3. Medals are tested before the limit, so a place of 3 keeps IN1 even if higher_rank
        // is less than 3.
        if (rank is >= 1 and <= LAST_MEDAL)
            return flag_simple ? "RankingResult_Round_IN1" : "RankingResult_IN1";
        // This state is the same for a round and a period, so flag_simple plays no part.
        if (rank < 1 || rank > higher_rank)
            return "RankingResult_IN3";
        return flag_simple ? "RankingResult_Round_IN2" : "RankingResult_IN2";
    }

    /// <summary>
    /// The offsets are 0 to 2 for the medals, 3 up to the higher rank and 4 for the rest. With a
    /// higher rank of 10, place 2 gives 40220010, place 7 gives 40220012, and place 11 or no place
    /// gives 40220013.
    /// </summary>
    public static int GetTrophyId(int rank, int higher_rank) =>
        FIRST_TROPHY
        + (
            rank is >= 1 and <= LAST_MEDAL ? rank - 1
            : rank > 0 && rank <= higher_rank ? LAST_MEDAL
            : LAST_MEDAL + 1
        );

    /// <summary>
    /// A season shows the best time where a battle shows points, and a trophy where a battle shows
    /// the team's emblem.
    /// </summary>
    private void ShowSeason(ApiTavrinResponseSeasonResult season)
    {
        m_top_banner.Index = 1;
        m_text_title.ShowText(TextTable.GetText(season.raceName));
        m_text_period.ShowText(MenuRaceSelectSeasonCupTop.PeriodOf(season.seasonDisplayNumber, season.firstAt, season.lastAt));
        m_text_team_name.Text = season.userName;
        m_text_rank_title.text = "TEXT_ID_TIME_ATTACK_RANKING";
        m_text_point_title.text = "TEXT_ID_BEST_RECORD";
        m_text_time.ShowText(RaceUtility.RaceTimeToString(season.bestTime));
        MenuUtility.LoadIconSprite(m_image_trophy, GetTrophyId(m_rank, m_higher_rank), IconSpriteType.Small);
    }

    private void ShowTeam(MenuTeamManager manager)
    {
        m_top_banner.Index = 0;
        m_text_point.ShowText(m_point.ToCommaString());
        // Without team data the name and the emblem are left as they are; the points above don't
        // depend on it.
        if (manager.TeamInfo is { } team)
        {
            m_text_team_name.Text = team.name;
            m_image_emblem.GameObject.SetActive(true);
            MenuTeamManager.InstantiateTeamEmblem(m_image_emblem, team.emblem, team.shortName, TeamEmblemPlate.EmblemSize.Middle);
        }
        // The titles and dates below come from the current battle, so they stay untouched when
        // there is none.
        if (manager.TeamBattleTop is not { } round)
            return;
        // The title image and the title text exclude each other: a whole period shows the image
        // and empty texts, a round shows its number and dates.
        m_image_title.SetActive(!m_flag_simple);
        m_text_title.ShowText(m_flag_simple ? MenuTeamManager.GetTextPeriodAndRound(round.periodNo, round.roundNo) : "");
        m_text_period.ShowText(m_flag_simple ? MenuUtility.GetTextPeriod(round.roundOpenedAt, round.roundClosedAt) : "");
        m_text_rank_title.text = m_flag_simple ? "TEXT_ID_TEAM_BATTLE_RANNKING_ALL_PROVISIONAL" : "TEXT_ID_TEAM_BATTLE_RANKING_ALL";
        m_text_point_title.text = m_flag_simple
            ? "TEXT_ID_TEAM_BATTLE_RANKING_POINT_TITLE_ROUND"
            : "TEXT_ID_TEAM_BATTLE_RANKING_POINT_TITLE_FINAL";
    }

    /// <summary>
    /// Null gives an empty caption and no handler, which takes the key away. Without a footer
    /// nothing happens.
    /// </summary>
    private static void ShowFooter(Action? on_ok) =>
        Footer
            .GetFacade()
            ?.ChangeSelect(
                new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Invalid)
                {
                    text_execute = on_ok is null ? "" : "TEXT_ID_OK",
                    on_execute = on_ok,
                }
            );

    private void onClickedButtonFooter()
    {
        // Emptied first, so that OK can't be pressed again while the result leaves.
        ShowFooter(null);
        m_animator!.Play("RankingResult_OUT");
        // Only a period's result with at least one item goes on to the dialog. A season, a round
        // or an empty list closes right away.
        if (m_result_info is not TeamBattleHijackPeriodResult { addItemList: { Count: > 0 } rewards })
        {
            onClickedButtonClose();
            return;
        }
        rewards.ForEach(static item => MenuUtility.SetDirty(item.itemId));
        // Closing is handed to the dialog as its callback. If no dialog could be made it is called
        // directly, as otherwise nothing would lead off this screen.
        if (
            MenuUtility.InstantiateRewardList(
                rewards,
                onClickedButtonClose,
                SelectDialog.DialogType.Reward,
                title: "TEXT_ID_UI_REWARD_RANKING"
            ) is
            { } dialog
        )
            dialog.LeadOn(); // the result has left, and below is nothing to see
        else
            onClickedButtonClose();
    }

    private void onClickedButtonClose()
    {
        // Runs for each kind of result, before the next screen is chosen.
        OpenResult.End();
        if (m_ranking_type == RankingType.TeamBattle)
            MenuTeamBattlePhaseInfo.ChangeScene(TeamManager, flag_entry_effect: false);
        else if (m_manager is MenuRaceSelectManager hub)
            MenuRaceSelectSeasonCupInfo.ChangeScene(hub, !hub.FlagBoot, 0);
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }
}
