/*
 * Shows one cup in a paged dialog, filled once from a SetupParams. Instantiate opens it, and setup
 * builds the page selector, the footer keys, the schedule lines and the record plates, with
 * ShowInfo for the first page. The pages are filled at the start, and setActivePage only switches
 * which one is visible. m_parameter is kept because the click handlers look up their actions there
 * when pressed. Both footer keys close through OnFinished, the main one only if OnMainDestroy is
 * set.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Everything about one cup, on pages: what it asks and gives, when its rounds start, its best times.</summary>
public sealed class UserCupRaceInfoDialog : Component
{
    /// <summary>A cup that is still to be made has no times.</summary>
    public enum RaceInfoType
    {
        Create,
        Entry,
    }

    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupRaceInfoDialog";

    public sealed class SetupParamsInfo
    {
        /// <summary>By place.</summary>
        public List<SimpleItem?> RewardItems = [];
        public string RegulationId = "",
            RegulationBody = "",
            RegulationMotor = "",
            Overview = "";
        public SimpleItem? EntryFee;

        /// <summary>Places that stay free make the prizes smaller.</summary>
        public bool NeedsFullCup;
        public Action? OnRewardDetail,
            OnRegulationBodyDetail,
            OnRegulationMotorDetail;
    }

    public sealed class SetupParams
    {
        public RaceInfoType Type;
        public string Title = "",
            Period = "",
            TextMain = "TEXT_ID_OK";

        /// <summary>Without it there is no second key.</summary>
        public string? TextSub;
        public Action? OnMainButton,
            OnFinished;

        /// <summary>The main key closes the dialog.</summary>
        public bool OnMainDestroy = true;
        public SetupParamsInfo Info = new();
        /// <summary>
        /// Heat is a text id, which UserCupLine looks up; Date is shown as it is.
        /// </summary>
        public List<(string Heat, string Date)> Scedule = [];
        /// <summary>
        /// Needed for a Create dialog too, since setup fills both plates whether or not their page
        /// can be reached.
        /// </summary>
        public required UserCupRecordPlate.Arg Player,
            Course;
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RectTransform m_header_rect = null!,
        m_footer_rect = null!,
        m_schedule = null!;

    [SceneData]
    private Label m_title = null!,
        m_period = null!;

    /// <summary>Information, schedule, times.</summary>
    [SceneData]
    private GameObject[] m_pages = [];

    [SceneData]
    private UserCupRewardIcon[] m_icons = [];

    [SceneData]
    private ButtonEx m_reward_button = null!;

    [SceneData]
    private GameObject m_body_button = null!,
        m_motor_button = null!,
        m_prize_note = null!;

    [SceneData]
    private Label m_text_id = null!,
        m_text_body = null!,
        m_text_motor_rule = null!,
        m_text_entry_fee = null!,
        m_text_overview = null!;

    [SceneData]
    private UserCupRecordPlate m_record_player = null!,
        m_record_course = null!;
    private SetupParams m_parameter = null!;

    public static UserCupRaceInfoDialog? Instantiate(SetupParams parameter)
    {
        UserCupRaceInfoDialog? made = OwnDialog.Open<UserCupRaceInfoDialog>(TEMPLATE_PATH);
        made?.setup(parameter);
        return made;
    }

    private void setup(SetupParams parameter)
    {
        m_parameter = parameter;
        m_title.Text = parameter.Title;
        m_period.Text = parameter.Period;
        List<string> pages = ["TEXT_ID_RACE_INFO", "TEXT_ID_RACE_SCHEDULE"];
        // The entries follow the order of m_pages. Without the third one the selector offers only
        // 0 and 1, so the times page stays hidden.
        if (parameter.Type == RaceInfoType.Entry)
            pages.Add("TEXT_ID_TIME_INFO");
        var pager = new SideSelect.Arg(title: "", 0, pages, parent: m_header_rect);
        pager.OnChanged.AddListener(page =>
        {
            SoundUtility.PlayMenuSE_NORMALDECIDE();
            setActivePage(page);
        });
        SideSelect.Instantiate(pager);

        var keys = new ButtonLayout.Arg(
            ButtonLayout.ButtonLayoutType.Footer,
            parameter.TextMain,
            parameter.TextSub,
            text_check: "",
            m_footer_rect
        );
        keys.OnExecuteMain.AddListener(OnClickedMain);
        keys.OnExecuteSub.AddListener(OnClickedSub);
        ButtonLayout.Instantiate(keys);

        ShowInfo(parameter.Info);
        foreach ((string heat, string date) in parameter.Scedule)
            UserCupLine.Instantiate(heat, date, m_schedule);
        m_record_player.Show(parameter.Player);
        m_record_course.Show(parameter.Course);
        // Must agree with the start index 0 given to the selector above.
        setActivePage(0);
    }

    private void ShowInfo(SetupParamsInfo info)
    {
        // Goes by icons, not by rewards: with three icons and one reward, places 2 and 3 are shown
        // with null, and rewards beyond the last icon are left out.
        for (int i = 0; i < m_icons.Length; i++)
            m_icons[i].Show(info.RewardItems.ElementAtOrDefault(i), i + 1);
        // Without a detail action this key stays visible but can't be pressed, while the body and
        // motor keys are hidden.
        m_reward_button.IsInteractable = info.OnRewardDetail is not null;
        m_prize_note.SetActive(info.NeedsFullCup);
        m_body_button.SetActive(info.OnRegulationBodyDetail is not null);
        m_motor_button.SetActive(info.OnRegulationMotorDetail is not null);
        m_text_id.Text = info.RegulationId;
        m_text_body.Text = info.RegulationBody;
        m_text_motor_rule.Text = info.RegulationMotor;
        m_text_overview.Text = info.Overview;
        // No fee is treated as a quantity of 0, and GetFeeText decides the wording for it.
        m_text_entry_fee.Text = MenuUserCupManager.GetFeeText(info.EntryFee?.quantity ?? 0);
    }

    private void setActivePage(int page)
    {
        for (int i = 0; i < m_pages.Length; i++)
            m_pages[i].SetActive(i == page);
    }

    private void OnClickedMain()
    {
        // The action runs before closing, so it still finds the dialog open. With OnMainDestroy
        // off the dialog stays until something calls OnFinished.
        Open(m_parameter.OnMainButton);
        if (m_parameter.OnMainDestroy)
            OnFinished();
    }

    /// <summary>
    /// Has no action of its own: the caller learns of it through SetupParams.OnFinished, which is
    /// passed on when the main key closes the dialog too.
    /// </summary>
    private void OnClickedSub()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        OnFinished();
    }

    /// <summary>Closes it, also from outside.</summary>
    public void OnFinished() => this.CloseDialog(m_animator, m_parameter.OnFinished);

    public void OnClickInfoRewardDetail() => Open(m_parameter.Info.OnRewardDetail);

    public void OnClickInfoRegulationBodyDetail() => Open(m_parameter.Info.OnRegulationBodyDetail);

    public void OnClickInfoRegulationMotorDetail() => Open(m_parameter.Info.OnRegulationMotorDetail);

    /// <summary>
    /// Plays the sound even when there is no action.
    /// </summary>
    private static void Open(Action? next)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        next?.Invoke();
    }
}
