/*
 * Shows the result of a timed run on a team's course: laps, total, speeds, and the player's and
 * the course's records with the gap to them. OnInitializeEnd reads the arguments, fills the labels
 * through ShowPostButton, ShowRun and ShowRecords, and then calls Open of ResultScreen, which runs
 * the animation, camera and buttons. The button handlers lead back into ResultScreen through Leave
 * and OpenAnalysis. m_is_retire is set before the labels are filled, because all three of those
 * methods read it.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>A run on a team's course: laps, the own best and the team's record beside it.</summary>
[SceneBehaviour]
public sealed partial class RaceTeamCourseTimeAttackResultHUD : ResultScreen
{
    public const SceneID SCENE_ID = SceneID.RaceTeamCourseTimeAttackResultHUD;

    [SceneData]
    private RectTransform m_parent_title_bar = null!,
        m_parent_result_button = null!;

    [SceneData]
    private TeamLapRow[] m_lap_time_objects_list = [];

    [SceneData]
    private TeamRecordRow m_my_beset_record_objects = null!,
        m_course_record_objects = null!;

    [SceneData]
    private Label m_text_total_time = null!,
        m_text_retire = null!,
        m_text_maxmum_speed = null!,
        m_text_average_speed = null!;

    [SceneData]
    private GameObject m_obj_retire = null!,
        m_obj_speeds = null!;

    [SceneData]
    private ButtonExSE m_button_race_result_post_to_team_bbs = null!;

    private SceneArgs m_args = new();
    private bool m_is_retire;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        m_args = args.Length > 0 && args[0] is SceneArgs given ? given : new SceneArgs();
        // Has to be set before Open, which uncovers it. Anything other than a FadeTrigger in
        // second place counts as none.
        m_fader = args.Length > 1 ? args[1] as FadeTrigger : null;
        RankData? own = m_args.ResultList.Find(static row => row.IsOwn);
        // Without an own row this is false, and the run is shown as finished.
        m_is_retire = own?.ResultRank == RankData.Rank.Retire;
        ShowPostButton();
        ShowRun(own);
        ShowRecords();
        RaceTitleBar.Instantiate(new RaceTitleBar.SetupParams { Title = m_args.RaceName, Parent = m_parent_title_bar });
        Open(
            new RaceResultButton.SetupParams
            {
                Parent = m_parent_result_button,
                ParentScene = scene,
                OnReplay = OnClickedButtonReplay,
                OnNextScene = OnClickedButtonNext,
                onRaceAnalyze = DisplayAnalyze,
                DisableAdvice = true,
                RaceResultAdviceHintsTipsUrlList = m_args.RaceResultAdviceHintsTipsUrlList,
            },
            m_args.Manager.OrNull(),
            m_args.ResultList
        );
        RaceUtility.Result.PlayResultBGM(own, m_args.ResultBgmType);
        m_args.Manager.OrNull()?.GetLiveSequencer()?.RequestRaceResult(!m_is_retire, m_args.IsNewMyBsetRecord);
    }

    private void ShowPostButton()
    {
        // A retired run can't be posted, so its button is hidden; one already posted keeps the
        // button visible but disabled.
        m_button_race_result_post_to_team_bbs.GameObject.SetActive(!m_is_retire && m_args.IsPostToTeamBSS);
        m_button_race_result_post_to_team_bbs.IsInteractable = !m_args.IsRaceResultPostedToBBS;
        m_button_race_result_post_to_team_bbs.Clicked.SetListener(() =>
        {
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
            // The button is passed along so that the callback can change it, for instance once the
            // post is made.
            m_args.OnClickedButtonRaceResultPostToTeamBBS?.Invoke(m_button_race_result_post_to_team_bbs);
        });
    }

    private void ShowRun(RankData? own)
    {
        for (int i = 0; i < m_lap_time_objects_list.Length; i++)
        {
            // The shorter of the two limits counts: with LaneNum 3 and two times listed, the third
            // row is hidden. This also keeps the index below within LapTimeList.
            bool is_shown = i < Math.Min(m_args.LaneNum, m_args.LapTimeList.Count);
            m_lap_time_objects_list[i].GameObject.SetActive(is_shown);
            if (is_shown)
                ShowTime(
                    m_lap_time_objects_list[i].TextTime,
                    m_lap_time_objects_list[i].TextRetire,
                    m_args.LapTimeList[i],
                    m_args.LapTimeList[i] > 0
                );
        }
        m_text_total_time.Show(RaceUtility.RaceTimeToString(m_args.TotalTime));
        m_text_total_time.SetActive(!m_is_retire);
        m_obj_retire.SetActive(m_is_retire);
        m_text_retire.Transform.Parent!.GameObject.SetActive(m_is_retire);
        // The reason is looked up only for a retired run, from the advice trigger and the own row.
        if (m_is_retire)
            m_text_retire.Text = RaceUtility.GetTextDataForRetire(
                RaceUtility.Result.GetRetireReason(m_args.RaceResultAdviceTriggerId, own)
            );
        m_text_maxmum_speed.ShowSpeed(m_args.MaxSpeed);
        m_text_average_speed.ShowSpeed(m_args.AverageSpeed);
        m_obj_speeds.SetActive(!m_is_retire);
    }

    private void ShowRecords()
    {
        // The older own time is the last saved one, if there is one and saving isn't manual.
        // Otherwise it is the best time in the player's row of the earlier ranking, or null
        // without such a row, which ShowRecord treats as a first time.
        ShowRecord(
            m_my_beset_record_objects,
            m_args.LastTimeRecord < 1 || m_args.IsManualSave
                ? m_args.BeforeTeamRankingList.Find(static row => row.isMine)?.bestTime
                : m_args.LastTimeRecord,
            m_args.ThisTimeRecord < 1 ? m_args.AfterTeamRankingList.Find(static row => row.isMine)?.bestTime : m_args.LastTimeRecord,
            m_args.IsNewMyBsetRecord
        );
        // The course record is the time of rank 1, looked for in the team's list first and in the
        // battle's list if that has no such row.
        ShowRecord(
            m_course_record_objects,
            CourseRecord(m_args.BeforeTeamRankingList, m_args.BeforeTeamBattleHijackRaceResultRanking),
            CourseRecord(m_args.AfterTeamRankingList, m_args.AfterTeamBattleHijackRaceResultRanking),
            m_args.IsNewCourseRecord
        );
    }

    /// <summary>In a battle all its teams race on the course.</summary>
    private static int? CourseRecord(List<TeamRanking> of_team, List<TeamBattleHijackRaceResultRanking> of_battle) =>
        of_team.Find(static row => row.rank == 1)?.bestTime ?? of_battle.Find(static row => row.rank == 1)?.bestTime;

    /// <summary>
    /// Chooses the time and the gap for one record row. With an old time of 90500 ms and a new
    /// record of 89000 ms, the row shows 89000 as a time and the gap of 1500 with a minus.
    /// </summary>
    private void ShowRecord(TeamRecordRow row, int? old, int? now, bool is_new_record)
    {
        // -1 gives the text for no time, which stays when there is neither an old time nor a new
        // record.
        string time = RaceUtility.RaceTimeToString(-1),
            difference = ""; // nothing stands beside a first time
        if (old is null)
        {
            // A first record has nothing to be compared with, so the time stands without a gap.
            if (is_new_record && !m_is_retire)
                time = RaceUtility.RaceTimeToString(m_args.TotalTime);
        }
        else if (now is null || m_is_retire)
            time = RaceUtility.RaceTimeToString(old.Value);
        else
        {
            // On a new record the run's own total is shown and now is not used.
            time = RaceUtility.RaceTimeToString(is_new_record ? m_args.TotalTime : now.Value);
            // The gap is measured from this run to the old time even when no record was set, so a
            // slower run shows a plus. An equal time leaves it empty.
            if (m_args.TotalTime != old)
                difference = Difference(m_args.TotalTime, old.Value);
        }
        row.Show(time, difference, is_new_record && !m_is_retire);
    }

    private void OnClickedButtonReplay()
    {
        // Replay waits until the opening animation is over, and does nothing once leaving has
        // begun.
        if (IsIdle && !IsPanelLocked)
            Leave(wants_replay: true, with_cue: true);
    }

    private void OnClickedButtonNext()
    {
        if (IsPanelLocked)
            return;
        Leave(wants_replay: false, with_cue: true);
        // Darkens the view for the dialogs that may follow, to the shade that the podium dialog
        // defines.
        DialogShade.Rise(RaceResultRankDialog.DARK);
    }

    private void DisplayAnalyze() =>
        OpenAnalysis(
            m_args.Manager,
            m_args.AnalyzeData,
            m_args.ResultList,
            m_args.ActivatedAwakeningSkills,
            RaceSpeedMapHUD.AnalyzeDispContent.Awake_Damage_Only
        );
}

/// <summary>One lap.</summary>
public sealed class TeamLapRow : Component
{
    /// <summary>
    /// Two labels for the same spot; ShowTime switches one on and the other off.
    /// </summary>
    [SceneData]
    private Label m_text_time = null!,
        m_text_no_time = null!;
    public Label TextTime => m_text_time;
    public Label TextRetire => m_text_no_time;
}

/// <summary>A best time with how far this run is from it.</summary>
public sealed class TeamRecordRow : Component
{
    [SceneData]
    private Label m_text_time = null!,
        m_text_difference = null!;

    [SceneData]
    private GameObject m_new_record = null!;

    /// <summary>
    /// An empty difference clears the label, so nothing remains from an earlier call.
    /// </summary>
    public void Show(string time, string difference, bool is_new_record)
    {
        m_text_time.Text = time;
        m_text_difference.Text = difference;
        m_new_record.SetActive(is_new_record);
    }
}
