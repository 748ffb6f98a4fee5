/*
 * Fills the result screen of a run for time in one pass. OnInitialized stores the arguments,
 * writes speeds and skill count into the own rows, hands the buttons, manager and rows to Open,
 * and then lets ShowTimes and ShowRest set the labels from m_args. Own and Rival are searched in
 * the row list again at each use, so they follow that list. Afterwards the button callbacks take
 * over; leaving, replaying and the detail entry do nothing unless the screen is idle and its panel
 * unlocked.
 */
using RaceKind = Tavrin.Client.Race.RaceSceneArgs.Type;

namespace Tavrin.Client.Race;

/// <summary>The result of a run for time: laps, total, the best so far.</summary>
[SceneBehaviour]
public sealed partial class RacePracticeResultHUD : ResultScreen
{
    // Places of a row's parts
    private const int TIME = 1,
        NO_TIME = 2,
        NEW_RECORD = 2,
        DIFFERENCE = 4;

    [SceneData]
    private RectTransform m_title_text = null!,
        m_button_area = null!,
        m_total_record_field = null!,
        m_bestrecord_field = null!;

    [SceneData]
    private RectTransform[] m_lap_field = [];

    [SceneData]
    private UIImageContainer m_rank_image_list = null!;

    [SceneData]
    private GameObject m_obj_retire = null!,
        m_obj_rival = null!,
        m_obj_speeds = null!;

    [SceneData]
    private Label m_text_retire = null!,
        m_text_retire_place = null!,
        m_text_rival = null!,
        m_text_rival_time = null!,
        m_text_rival_difference = null!,
        m_text_max_speed = null!,
        m_text_average_speed = null!;

    private SceneArgs m_args = new();

    private bool IsCourseEdit => m_args.RaceSceneType == RaceKind.COURSE_EDIT_TEST_RUN;
    private RankData? Own => m_args.ResultList.Find(static row => row.IsOwn);

    /// <summary>At a station its keeper runs along.</summary>
    private RankData? Rival => Own is null ? null : m_args.ResultList.Find(static row => !row.IsOwn);
    /// <summary>
    /// Either sign is enough: an advice id of 0 with a total of -1 is trouble, and so is a non-zero
    /// id with a valid total.
    /// </summary>
    private bool HasTrouble => m_args.RaceResultAdviceTriggerId != 0 || m_args.TotalTime < 0;

    private int Trouble => RaceUtility.Result.GetRetireReason(m_args.RaceResultAdviceTriggerId, Own);

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        // The arguments go by position: the run's data first, the fade second. A missing or
        // differently typed entry leaves the defaults or no fade.
        m_args = args.Length > 0 && args[0] is SceneArgs given ? given : new SceneArgs();
        m_fader = args.Length > 1 ? args[1] as FadeTrigger : null;
        // FindAll returns a new list holding the same row objects, so these writes reach
        // ResultList itself. They come before Open and the analysis, which receive that list.
        foreach (RankData row in m_args.ResultList.FindAll(static row => row.IsOwn))
        {
            row.AverageSpeed = m_args.AverageSpeed;
            row.MaxSpeed = m_args.MaxSpeed;
            // Without a skill list the row keeps the count it came with.
            if (m_args.ActivatedAwakeningSkills is { } skills)
                row.AwakeningSkillActvCount = skills.Sum(static skill => skill.count);
        }
        RaceTitleBar.Instantiate(new RaceTitleBar.SetupParams { Title = m_args.RaceName, Parent = m_title_text });
        // The analysis key is withheld without map data and on a course edit test run, the advice
        // key unless there is at least one hint.
        Open(
            new RaceResultButton.SetupParams
            {
                Parent = m_button_area,
                ParentScene = scene,
                OnReplay = OnReplay,
                OnNextScene = OnNextScene,
                onRaceAnalyze = DisplayAnalyze,
                DisableRaceAnalyze = m_args.AnalyzeData is null || IsCourseEdit,
                DisableRegisterBestMachine = m_args.DisableRegisterBestMachine,
                OnRegisterBestMachine = m_args.DisableRegisterBestMachine ? null : OnRegisterBestMachine,
                DisableAdvice = m_args.RaceResultAdviceHintsTipsUrl is not { Count: > 0 },
                RaceResultAdviceHintsTipsUrlList = m_args.RaceResultAdviceHintsTipsUrl,
            },
            m_args.Manager.OrNull(),
            m_args.ResultList
        );
        ShowTimes();
        ShowRest();
        RaceUtility.Result.PlayResultBGM(Own, m_args.ResultBgmType);
        m_args.Manager.OrNull()?.GetLiveSequencer()?.RequestRaceResult(m_args.TotalTime != -1, m_args.IsNewRecord);
    }

    /// <summary>
    /// Gives null when the row has too few children or the child carries no Label, so layouts may
    /// leave parts out.
    /// </summary>
    private static Label? Part(RectTransform row, int index) =>
        index < row.ChildCount ? row.GetChild(index).GameObject.GetComponent<Label>() : null;

    private void ShowTimes()
    {
        // The layout fixes how many laps can be seen. With 5 fields and 3 laps the last 2 fields
        // are switched off; laps beyond the last field aren't shown.
        for (int i = 0; i < m_lap_field.Length; i++)
        {
            bool is_shown = i < m_args.LapTimes.Count;
            m_lap_field[i].GameObject.SetActive(is_shown);
            if (is_shown)
                ShowTime(Part(m_lap_field[i], TIME), Part(m_lap_field[i], NO_TIME), m_args.LapTimes[i], m_args.LapTimes[i] >= 0);
        }
        ShowTime(Part(m_total_record_field, TIME), Part(m_total_record_field, NO_TIME), m_args.TotalTime, m_args.TotalTime >= 0);
        ShowRival();
        // Practice at a station keeps no times; one from a race there is worth seeing.
        bool has_best =
            m_args.RaceSceneType is not (RaceKind.COURSE_EDIT_TEST_RUN or RaceKind.TEAM_BATTLE_TEST_RUN)
            && (m_args.RaceSceneType is not (RaceKind.UGC_FREE_BATTLE or RaceKind.UGC_TEST_RUN) || m_args.CurrentCourseRecord > 0);
        // The two kinds named first hide the row whatever the record is. The two UGC kinds show it
        // only for a record above 0, so -1 hides it. Any other kind shows it even at -1.
        m_bestrecord_field.GameObject.SetActive(has_best);
        if (!has_best)
            return;
        // CurrentCourseRecord still holds the time from before the run. With a total of 60500
        // against 61000 and IsNewRecord set, the row shows 60500 while the difference below is
        // taken between 60500 and 61000.
        Part(m_bestrecord_field, TIME)
            .Show(RaceUtility.RaceTimeToString(m_args.IsNewRecord ? m_args.TotalTime : m_args.CurrentCourseRecord));
        // In this row place 2 is the mark of a new record; in lap and total rows the same index is
        // the label for a missing time.
        m_bestrecord_field.GetChild(NEW_RECORD).GameObject.SetActive(m_args.IsNewRecord);
        Part(m_bestrecord_field, DIFFERENCE)
            .Show(
                m_args.CurrentCourseRecord < 1 ? "" // nothing stands beside a first time
                : m_args.TotalTime < 1 ? RaceUtility.RaceTimeToString(-1)
                : Difference(m_args.TotalTime, m_args.CurrentCourseRecord)
            );
    }

    private void ShowRival()
    {
        // Rival is null without an own row too, so a list of strangers alone shows no rival.
        m_obj_rival.SetActive(Rival is not null);
        if (Rival is not { } rival)
            return;
        m_text_rival.Text = rival.RacerName;
        // A time of 0 or less counts as not finished, and the reason for retiring takes the place
        // of the time.
        bool has_finished = rival.ResultTime > 0;
        m_text_rival_time.Text = has_finished
            ? RaceUtility.RaceTimeToString(rival.ResultTime)
            : RaceUtility.GetTextDataForRetirePlate(rival.RetireReason);
        // The rival is checked first: without a rival time the difference stays empty, even if the
        // own run failed too.
        m_text_rival_difference.Text =
            !has_finished ? ""
            : m_args.TotalTime < 1 ? RaceUtility.RaceTimeToString(-1)
            : Difference(m_args.TotalTime, rival.ResultTime);
    }

    private void ShowRest()
    {
        m_obj_retire.SetActive(HasTrouble);
        if (HasTrouble)
        {
            m_text_retire_place.Text = RaceUtility.GetTextDataForRetirePlate(Trouble);
            m_text_retire.Text = RaceUtility.GetTextDataForRetire(Trouble);
        }
        m_rank_image_list.Hide();
        // A place means something only among at least two rows, and a retired own row has none; in
        // those cases the image stays hidden from the call above.
        if (Own is { ResultRank: not RankData.Rank.Retire and var rank } && m_args.ResultList.Count > 1)
            m_rank_image_list.Show((int)rank);
        // After trouble the speeds still show if some speed was reached.
        m_obj_speeds.SetActive(!HasTrouble || m_args.MaxSpeed > 0);
        m_text_max_speed.ShowSpeed(m_args.MaxSpeed);
        m_text_average_speed.ShowSpeed(m_args.AverageSpeed);
        // Without an own row the two speed labels are hidden again, except on a course edit test
        // run. This has to follow the ShowSpeed calls to have the last word.
        if (IsCourseEdit || Own is not null)
            return;
        m_text_max_speed.Hide();
        m_text_average_speed.Hide();
    }

    private void OnNextScene()
    {
        if (IsIdle && !IsPanelLocked)
            Leave(wants_replay: false, with_cue: true);
    }

    private void OnReplay()
    {
        if (IsIdle && !IsPanelLocked)
            Leave(wants_replay: true, with_cue: false);
    }

    /// <summary>
    /// The kind of run narrows what the analysis displays: a UGC_TEST_RUN, for example, gets
    /// Awake_Damage_Only, and kinds not listed get everything.
    /// </summary>
    private void DisplayAnalyze() =>
        OpenAnalysis(
            m_args.Manager,
            m_args.AnalyzeData,
            m_args.ResultList,
            m_args.ActivatedAwakeningSkills,
            m_args.RaceSceneType switch
            {
                RaceKind.TEST_RUN or RaceKind.TEAM_BATTLE_TEST_RUN => RaceSpeedMapHUD.AnalyzeDispContent.Time_Awake_Damage_Only,
                RaceKind.UGC_FREE_BATTLE or RaceKind.UGC_TEST_RUN => RaceSpeedMapHUD.AnalyzeDispContent.Awake_Damage_Only,
                _ => RaceSpeedMapHUD.AnalyzeDispContent.All,
            }
        );

    /// <summary>
    /// These arguments carry no course id, so 0 is passed. Nothing is offered when the rows have no
    /// own entry or SettingList has no setting at its index.
    /// </summary>
    private void OnRegisterBestMachine() =>
        RaceResultHUD.OpenRegisterBestMachimeDialog(m_args.ResultList, m_args.SettingList, m_args.UgcIdForBestMachineRegister, 0);

    /// <summary>For layouts that offer the analysis among details.</summary>
    public void onClickDetail()
    {
        if (!IsIdle || IsPanelLocked)
            return;
        // Both locks are set before the chooser opens, so the keys beneath can't start a second
        // window.
        m_result_buttons!.IsLock = true;
        m_canvas_group.TakesTouches = false;
        // There is a single option, so the chosen index is ignored.
        MessageBox.Choose("TEXT_ID_DETAIL", ["TEXT_ID_RACE_ANALYZE"], _ => DisplayAnalyze(), OnCloseAnalyze);
    }
}
