/*
 * Shows the analysis of a race in up to five views, which one button steps through, and lets the
 * viewer change the rival. OnInitialize takes the arguments and starts Open, which wires the
 * buttons, chooses the first view, prepares the sections and then calls MakePictures. StepTarget
 * makes the pictures anew and so refreshes the view; OnClickViewSpeed only moves the index and
 * calls ShowView. What is seen follows from View and Content, which depend on the current target,
 * so the stored index alone doesn't tell the view. OnFinished takes the colour changers off the
 * sections.
 */
using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Where the own run was fast, slow or hard on the machine: the course from above in colours, another run beside it, the skills
/// that woke up.</summary>
[SceneBehaviour]
public sealed partial class RaceSpeedMapHUD : Component
{
    /// <summary>
    /// The order counts: the views up to TIME share the speed picture, NextView wraps after DAMAGE,
    /// and the values are also indexes into m_obj_button_speed_view_list.
    /// </summary>
    internal const int TOP_SPEED = 0,
        AVERAGE_SPEED = 1,
        TIME = 2,
        SKILLS = 3,
        DAMAGE = 4;
    private const int REMINDER_RULE_RACE_ANALYSIS = 8;

    /// <summary>So little damage has no colour.</summary>
    private const int UNHARMED = 50;

    [SceneData]
    private RawImage m_speed_raw_image = null!,
        m_damage_raw_image = null!;

    [SceneData]
    private RectTransform m_speed_start_line = null!,
        m_damage_start_line = null!,
        m_log_content = null!;

    [SceneData]
    private SpeedMapRow m_base_row = null!,
        m_target_row = null!;

    [SceneData]
    private Button m_button_previous = null!,
        m_button_next = null!,
        m_button_help = null!,
        m_button_close = null!,
        m_button_view = null!;

    [SceneData]
    private GameObject[] m_obj_button_speed_view_list = [];

    [SceneData]
    private GameObject m_obj_log = null!,
        m_obj_no_log = null!,
        m_obj_legend = null!;

    [SceneData]
    private Label m_text_log_racer = null!,
        m_text_legend_red = null!,
        m_text_legend_blue = null!;

    [SceneData]
    private Label m_text_hint = null!;

    [SceneData]
    private UIImageContainer m_image_legend = null!;

    [SceneData]
    private CanvasGroup m_canvas_group = null!;

    private SceneObject m_scene_object = null!;
    /// <summary>
    /// Stays at these defaults when the scene gets no SceneArgs, so OnFinished can run without
    /// them.
    /// </summary>
    private SceneArgs m_args = new();
    private int m_target_index,
        m_current_view_index;
    private Texture? m_speed_map_image,
        m_damage_map_image;
    private Camera? m_own_camera;

    [CalledOnSceneInitializeEnd]
    private void OnInitialize(SceneObject target_scene, object?[] args)
    {
        m_scene_object = target_scene;
        target_scene.OnFinished.AddListener(OnFinished);
        if (args.Length == 0 || args[0] is not SceneArgs given)
            return;
        m_args = given;
        m_target_index = given.InitialIndex;
        FillLog();
        StartRoutine(Open());
    }

    /// <summary>
    /// Matches a result to a run by lane; null without a run, a list or a match.
    /// </summary>
    private RankData? ResultOf(SpeedMapData? run) => run is null ? null : m_args.RankDataList?.Find(row => row.LaneNo == run.LaneNo);

    private IEnumerator Open()
    {
        m_button_previous.Clicked.SetListener(() => StepTarget(-1));
        m_button_next.Clicked.SetListener(() => StepTarget(1));
        m_button_help.Clicked.SetListener(OnHelp);
        m_button_close.Clicked.SetListener(OnClose);
        m_button_view.Clicked.SetListener(OnClickViewSpeed);
        // The last view, so that the step below lands on the first one on offer: TOP_SPEED for
        // All, TIME for Time_Awake_Damage_Only, SKILLS for Awake_Damage_Only. Awake_Only doesn't
        // step at all, so it is put on SKILLS directly.
        m_current_view_index = DAMAGE;
        if (m_args.DispContent == AnalyzeDispContent.Awake_Only)
        {
            m_button_view.IsInteractable = false;
            m_current_view_index = SKILLS;
        }
        OnClickViewSpeed();
        // Must come before MakePictures: without a list of sections AnalyzeSpeedMap returns false
        // and colours nothing.
        if (m_args.CourseObject is { } course && course != null)
            m_args.SpeedMapData?.ReadyAnalyzeComponent(course.SectionsObject.GetComponentsInChildren<Section>(includeInactive: true));
        m_speed_raw_image.Enabled = m_damage_raw_image.Enabled = false;
        yield return null;
        MakePictures();
        m_speed_raw_image.Enabled = m_damage_raw_image.Enabled = true;
        CacheDataHolder.Reminder.CountUp(REMINDER_RULE_RACE_ANALYSIS);
    }

    private void StepTarget(int step)
    {
        int count = m_args.TargetLaneNoList.Length;
        // The count is added because % keeps the sign: index 0, step -1 and three lanes give 2. No
        // lanes would divide by zero, but the buttons show only for two or more.
        m_target_index = (m_target_index + step + count) % count;
        MakePictures();
    }

    /// <summary>The next view that this analysis offers.</summary>
    internal static int NextView(AnalyzeDispContent content, int view) =>
        content switch
        {
            AnalyzeDispContent.All => (view + 1) % (DAMAGE + 1),
            AnalyzeDispContent.Time_Awake_Damage_Only => view >= DAMAGE ? TIME : view + 1,
            AnalyzeDispContent.Awake_Damage_Only => view >= DAMAGE ? SKILLS : view + 1,
            _ => view,
        };

    /// <summary>Of an earlier run only the times are known.</summary>
    private AnalyzeDispContent Content =>
        m_args is { DispContent: AnalyzeDispContent.All, SpeedMapData: { BaseData: { } own, TargetData: { } other } }
        && own.LaneNo == other.LaneNo
            ? AnalyzeDispContent.Time_Awake_Damage_Only
            : m_args.DispContent;

    /// <summary>Beside an earlier run the time stands in for speeds; the next rival's are shown again.</summary>
    private int View => Content == AnalyzeDispContent.Time_Awake_Damage_Only ? Math.Max(m_current_view_index, TIME) : m_current_view_index;

    private void OnClickViewSpeed()
    {
        // Steps from the view on screen, not from the stored index: beside an earlier run a stored
        // 0 shows as TIME, and stepping from 0 would give 1, which shows as TIME again.
        m_current_view_index = NextView(Content, View);
        ShowView();
    }

    private void ShowView()
    {
        // Worked out afresh each time, since a new target can change it without a tap.
        int view = View;
        bool has_skills = m_args.ActivatedAwakeningSkills is { Count: > 0 };
        m_obj_log.SetActive(view == SKILLS);
        m_log_content.GameObject.SetActive(view == SKILLS && has_skills);
        m_obj_no_log.SetActive(view == SKILLS && !has_skills);
        m_speed_raw_image.GameObject.SetActive(view <= TIME);
        m_damage_raw_image.GameObject.SetActive(view == DAMAGE);
        (m_text_legend_red.Text, m_text_legend_blue.Text) =
            view == DAMAGE
                ? ("TEXT_ID_COLOR_GRAPH_DAMAGE_L", "TEXT_ID_COLOR_GRAPH_DAMAGE_S")
                : ("TEXT_ID_COLOR_GRAPH_SLOW", "TEXT_ID_COLOR_GRAPH_FAST");
        m_image_legend.Index = view == DAMAGE ? 1 : 0;
        for (int i = 0; i < m_obj_button_speed_view_list.Length; i++)
            m_obj_button_speed_view_list[i].SetActive(i == view);
        ShowRows();
    }

    private void ShowRows()
    {
        int view = View;
        // The rival's row lasts up to SKILLS for All and Awake_Only and otherwise ends at TIME; at
        // DAMAGE both rows are gone.
        int last_with_target = Content is AnalyzeDispContent.All or AnalyzeDispContent.Awake_Only ? SKILLS : TIME;
        m_base_row.GameObject.SetActive(view < DAMAGE);
        m_target_row.GameObject.SetActive(m_args.SpeedMapData?.TargetData is not null && view <= last_with_target);
        m_base_row.ShowView(view, ResultOf(m_args.SpeedMapData?.BaseData));
        m_target_row.ShowView(view, ResultOf(m_args.SpeedMapData?.TargetData));
        // Asks the target row, so it has to come after that row was switched above.
        bool has_choice = m_args.TargetLaneNoList.Length > 1 && m_target_row.GameObject.ActiveSelf;
        m_button_previous.GameObject.SetActive(has_choice);
        m_button_next.GameObject.SetActive(has_choice);
        // In the damage view, sections with 50 and 12 count as unharmed and give a hint, while a
        // single 51 prevents it. A run without records gives the hint as well.
        string hint = HintFor(view, m_args.SpeedMapData);
        // A hint takes the place of the legend, and the skills view has no colours to explain.
        m_obj_legend.SetActive(hint.Length == 0 && view != SKILLS);
        m_text_hint.SetActive(hint.Length > 0);
        if (hint.Length > 0)
            m_text_hint.Show(hint);
    }

    /// <summary>A course without any colour says why.</summary>
    internal static string HintFor(int view, CourseSpeedMap? analysis) =>
        analysis?.BaseData is not { } own
            ? ""
            : view switch
            {
                <= TIME when analysis.TargetData is null => "TEXT_ID_UI_NO_EARLIER_RUN",
                DAMAGE when Enumerable.Range(0, own.RecordCount).All(section => own.GetDamage(section) <= UNHARMED) =>
                    "TEXT_ID_UI_NO_DAMAGE",
                _ => "",
            };

    private void FillLog()
    {
        m_text_log_racer.Text = m_args.RankDataList?.Find(static row => row.IsOwn)?.RacerName ?? "";
        RaceResultAwakeningSkillPlate.Instantiate(new RaceResultAwakeningSkillPlate.Arg(m_log_content));
        // Sorts the list from the arguments in place, earliest first; equal times may come in
        // either order.
        m_args.ActivatedAwakeningSkills?.Sort(static (a, b) => a.time.CompareTo(b.time));
        foreach (AwakeningSkillActivation skill in m_args.ActivatedAwakeningSkills ?? [])
            RaceResultAwakeningTime.Instantiate(
                new RaceResultAwakeningTime.Arg(
                    RaceUtility.RaceTimeToString(skill.time),
                    $"TEXT_ID_AWAKENING_NAME_{skill.id}",
                    skill.count,
                    m_log_content
                )
            );
    }

    private void OnHelp()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.AnalyzeRace);
    }

    private void OnClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        m_speed_raw_image.Enabled = m_damage_raw_image.Enabled = false;
        // Gives the colours back while the changers still exist; OnFinished takes those off later.
        m_args.SpeedMapData?.ResetSpeedMap();
        // No more taps while the scene closes, so that a second one doesn't ask for it again.
        m_canvas_group.TakesTouches = false;
        m_scene_object.CloseSelfScene();
    }

    private void OnFinished(object? _)
    {
        // The changers are off before the opener hears of the end through its OnClose.
        m_args.SpeedMapData?.ReleaseAnalyzeComponent();
        m_args.OnClose?.Invoke();
    }
}
