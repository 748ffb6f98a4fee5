/*
 * Fills the screen on which a machine is chosen for a race: its texts, the score to beat, the
 * course picture, the cost of entry, the battery switch and the marks of its rules. updateView
 * draws it from the manager's selected race and its Kind, and is called again after changes such
 * as a flipped battery switch or a renewed course. OnUpdate does what depends on time: it notices
 * a changed number of batteries, writes the time left and asks again for a missing course. The
 * battery choice itself lives in the manager, so it is not lost with this screen.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// The race, what it costs, the battery, the marks of its rules.
public sealed partial class MenuRaceSelectMachine
{
    /// <summary>
    /// The first two are looked up in the list from GetRegulationCategoryList. The third is added
    /// to a Unix time, so it counts seconds.
    /// </summary>
    private const int PARTS_RULES = 1,
        EFFECT_RULES = 2,
        SECONDS_BETWEEN_LOOKS = 20;

    [SceneData]
    private Label m_text_race_name_test = null!;

    [SceneData]
    private Label m_text_season_test = null!;

    [SceneData]
    private Label m_text_start_time_test = null!;

    [SceneData]
    private Label m_text_description = null!;

    /// <summary>The course, where the race's own data tell of it.</summary>
    [SceneData]
    private RectTransform m_obj_attribute = null!;

    [SceneData]
    private Label m_text_course_laps = null!;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;

    [SceneData]
    private Image m_image_course = null!;

    /// <summary>The score to beat beside the own one; only stages of the world know it.</summary>
    [SceneData]
    private GameObject m_obj_target = null!;

    [SceneData]
    private Label m_text_target = null!;

    [SceneData]
    private Label m_text_own = null!;

    [SceneData]
    private GameObject m_image_enough = null!;

    /// <summary>
    /// Held so that OnDestroyed can dispose of the sprite that the image shows.
    /// </summary>
    private Sprite? m_course_picture;
    /// <summary>
    /// Set with the first course that is shown and not cleared again, so repeated calls of
    /// updateView do not make the picture anew.
    /// </summary>
    private bool m_has_asked_picture;
    /// <summary>
    /// Set by Gather from the answer to the course request. While it is true, LookForCourse goes on
    /// asking.
    /// </summary>
    private bool m_lacks_course;
    /// <summary>
    /// The Unix time before which LookForCourse stays quiet. It starts at 0, so it does not hold
    /// back the first look.
    /// </summary>
    private long m_next_look;

    [SceneData]
    private RectTransform m_obj_gats_layout = null!;

    [SceneData]
    private RectTransform m_obj_buff = null!;

    [SceneData]
    private GameObject m_obj_enable_battery = null!;

    [SceneData]
    private GameObject m_obj_disable_battery = null!;

    [SceneData]
    private Label m_text_battery = null!;

    [SceneData]
    private UIImageContainer? m_image_battery;

    [SceneData]
    private Animator m_animator_battery = null!;

    [SceneData]
    private GameObject m_obj_battery = null!;

    [SceneData]
    private GameObject m_obj_entry = null!;

    [SceneData]
    private Label m_text_entry = null!;

    [SceneData]
    private GameObject m_obj_setting = null!;

    [SceneData]
    private GameObject m_obj_regulation_button = null!;

    [SceneData]
    private GameObject m_obj_parts_regulation = null!;

    [SceneData]
    private GameObject m_obj_effect_regulation = null!;

    [SceneData]
    private GameObject m_obj_best_machine = null!;

    [SceneData]
    private GameObject m_obj_advice_button = null!;

    /// <summary>
    /// Can be called as often as needed, since each step overwrites or reuses what is there.
    /// Without a manager or a selected race the screen keeps what it showed before.
    /// </summary>
    private void updateView()
    {
        if (m_manager?.SelectRaceInfo is not { } race)
            return;
        UpdateRace(race);
        m_text_entry.Text = TextTable.GetText(Kind.EntryText);
        UpdateCost(Kind.Cost);
        UpdateBattery();
        // No list counts as an empty one and hides the button and both marks. A list with only 2
        // shows the button and the mark for effects, but not the one for parts.
        List<int> rules = GetRegulationCategoryList() ?? [];
        m_obj_regulation_button.SetActive(rules.Contains(PARTS_RULES) || rules.Contains(EFFECT_RULES));
        m_obj_parts_regulation.SetActive(rules.Contains(PARTS_RULES));
        m_obj_effect_regulation.SetActive(rules.Contains(EFFECT_RULES));
        m_obj_best_machine.SetActive(Kind.KeepsBestMachines);
        // The button looks off while no best machine is on record. The record is sought by the
        // station's race if that id is not 0, otherwise by the course.
        MenuTutorialManager.LookOff(
            m_obj_best_machine,
            Kind.BestMachineStationRace != 0
                ? CacheDataHolder.BestMachineUgc.GetBestMachineUgcSettingDescription(Kind.BestMachineStationRace) is null
                : CacheDataHolder.BestMachine.GetBestMachineSettingDescription(Kind.BestMachineCourse) is null
        );
        m_machine_slot.OrNull()?.UpdateView();
    }

    private void UpdateRace(RaceInfo race)
    {
        RaceKind kind = Kind;
        m_text_race_name_test.Text = kind.TitleOf(race);
        m_text_season_test.ShowText(kind.Period);
        m_text_description.ShowText(kind.Description);
        ShowTarget(kind.TargetScore);
        // The race's own course goes before the one of its kind. If both are null, ShowCourse
        // leaves its flag alone, so a later update can still bring the picture.
        CourseRecord? course = race.course ?? kind.Course;
        ShowCourse(course);
        m_text_course_laps.ShowText(race.laps > 0 ? TextTable.GetText("TEXT_ID_UI_LAPS", race.laps) : "");
        m_obj_advice_button.SetActive(kind.HasAdvice);
        // The attributes are added only to an empty parent, otherwise each update would put
        // another set beside the first.
        if (m_obj_attribute.ChildCount == 0)
            AttributeLayout.Show(m_obj_attribute, MenuUtility.GetCourseAttribute(course));
    }

    /// <summary>
    /// A target of 0 or less hides the block and leaves its labels untouched. Otherwise the
    /// selected machine's score is shown beside it, coloured by whether it reaches the target.
    /// </summary>
    private void ShowTarget(int target)
    {
        m_obj_target.SetActive(target > 0);
        if (target <= 0)
            return;
        string own = MenuPitboxMachineSlot.ScoreOf(MenuUtility.SelectMachineSlotIndex);
        m_text_target.Text = target.ToCommaString();
        m_text_own.Text = own;
        // The own score comes as text, so it is read back with thousands separators allowed:
        // "12,345" gives 12345, which is enough for a target of 12000. Text that is no number
        // counts as not enough.
        bool is_enough =
            int.TryParse(
                own,
                System.Globalization.NumberStyles.AllowThousands,
                System.Globalization.CultureInfo.InvariantCulture,
                out int score
            )
            && score >= target;
        m_text_own.Color = Color.Parse(is_enough ? "#137A3B" : "#C42A1B");
        m_image_enough.SetActive(is_enough);
    }

    private void ShowCourse(CourseRecord? course)
    {
        if (course is null || m_has_asked_picture)
            return;
        // Set before the scene is loaded, not when the picture arrives, so that an update in
        // between does not ask a second time.
        m_has_asked_picture = true;
        // Hidden until the sprite is there, and it stays hidden if the result is null.
        m_image_course.GameObject.SetActive(false);
        // The picture needs the ModelCourse scene. If that is missing it is added first, and Ask
        // runs when loading ends.
        if (ModelCourse.GetFacade() is null)
            ModelCourse.AddScene()?.OnLoadEnd.AddListener(_ => Ask());
        else
            Ask();

        void Ask()
        {
            // Loading may end after this screen has been destroyed, and then there is no image
            // left to fill.
            if (IsDestroyed)
                return;
            m_course_image_creator.SetSceneIDAndModelCourse(SceneID.RaceSelectMachine, model_course: null);
            m_course_image_creator.CreateSprite(m_image_course, course, 240, 176, sprite =>
            {
                m_course_picture = sprite;
                m_image_course.Sprite = sprite;
                m_image_course.GameObject.SetActive(sprite is not null);
            });
            m_course_image_creator.StartCreateSprite();
        }
    }

    /// <summary>
    /// Shows the full price beside the one lowered by buffs; without buffs both are equal. The buff
    /// and the price line are sought as first children of their parents and refilled, so repeated
    /// calls do not pile up copies.
    /// </summary>
    private void UpdateCost(EntryCost cost)
    {
        Buff? buff = m_obj_buff.ChildCount > 0 ? m_obj_buff.GetChild(0).GameObject.GetComponent<Buff>() : null;
        int less = cost.Amount;
        if (cost.Buffs is { Count: > 0 } buffs)
        {
            // OnEnded is hooked up only when the buff is made, so refilling it adds no second
            // listener. The listener reads Kind.Cost afresh, because the cost passed in here is
            // out of date by then.
            if (buff.IsAlive())
                buff.ChangeInfo(buffs);
            else if ((buff = Buff.Instantiate(new Buff.Arg(buffs, m_obj_buff))) is not null)
                buff.OnEnded += () => UpdateCost(Kind.Cost);
            less = MenuWorldManager.CalcConsumeCost(cost.Item, cost.Amount, buffs);
        }
        // Without buffs an existing display is hidden rather than destroyed, ready for the next
        // call that has some.
        buff.OrNull()?.GameObject.SetActive(cost.Buffs is { Count: > 0 });

        m_obj_gats_layout.GameObject.SetActive(cost.Amount > 0);
        if (cost.Amount <= 0)
            return;
        if (m_obj_gats_layout.ChildCount > 0 && m_obj_gats_layout.GetChild(0).GameObject.GetComponent<GatsLayout>() is { } line)
            line.ChangeInfo(cost.Item, cost.Amount, less, flag_text_color_white: true);
        else
            GatsLayout.Instantiate(new GatsLayout.Arg(cost.Item, cost.Amount, less, flag_text_color_white: true, m_obj_gats_layout));
    }

    // The battery

    private static int OwnedBatteries => MenuUtility.GetConsumeItemCount(BatteryItemIdPower);

    /// <summary>
    /// The number at the last UpdateBattery, which OnUpdate compares with the present one.
    /// </summary>
    private int m_shown_batteries;

    private void UpdateBattery()
    {
        m_shown_batteries = OwnedBatteries;
        // This can only take the choice back, not make it: with 0 batteries true becomes false,
        // with 3 it stays as the player left it.
        m_manager!.UsesBattery &= m_shown_batteries > 0;
        bool can_choose = Kind.CanChooseBattery;
        m_obj_battery.GetComponent<ButtonEx>()!.IsInteractable = can_choose;
        m_obj_enable_battery.SetActive(can_choose);
        m_obj_disable_battery.SetActive(!can_choose);
        MenuTutorialManager.LookOff(m_obj_enable_battery, m_shown_batteries < 1); // a touch tells where there are more
        m_text_battery.Text = $"{TextTable.GetText("TEXT_ID_UI_YOU_HAVE")} {m_shown_batteries.ToCommaString()}";
        if (m_image_battery.IsAlive())
            m_image_battery.Index = m_manager!.UsesBattery ? 1 : 0;
        m_animator_battery.SetBool("FlagUse", m_manager!.UsesBattery);
    }

    /// <summary>
    /// Flips the choice in the manager and redraws the screen. Without a battery the choice stays
    /// as it is and a message names the missing item.
    /// </summary>
    public void OnClickedButtonBattery()
    {
        if (OwnedBatteries < 1)
        {
            MenuUtility.InstantiateMessageBoxOk(
                TextTable.GetText("TEXT_ID_ATTENTION_PURCHASE_SHOP", MenuUtility.GetItemName(BatteryItemIdPower)),
                flag_error_se: true
            );
            return;
        }
        m_manager!.UsesBattery = !m_manager.UsesBattery;
        updateView();
        // Read again after updateView, which may have taken the choice back. Switching the battery
        // off plays no sound here.
        if (m_manager.UsesBattery)
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_set_Battery_Decide);
    }

    // The time left

    protected override void OnUpdate()
    {
        if (m_manager?.SelectRaceInfo is not { } race || !m_obj_base.ActiveSelf)
            return;
        if (m_shown_batteries != OwnedBatteries)
            UpdateBattery(); // used up on another device, as a refusal tells
        string text = Kind.TimeLeft(race);
        m_text_start_time_test.Text = text;
        // The label's parent is switched, not just the label, so that everything in it goes when
        // Kind.TimeLeft gives an empty text.
        m_text_start_time_test.Transform.Parent!.GameObject.SetActive(text.Length > 0);
        LookForCourse(race);
    }

    /// <summary>When the server has refused it: first as soon as the player has read so.</summary>
    private void LookForCourse(RaceInfo race)
    {
        long now = TimeUtility.GetNowUnixTime();
        if (!m_lacks_course || now < m_next_look || !IsAtRest)
            return;
        // Moved on before the request is sent, so the following frames do not send it again: after
        // a look at 1000 the next is possible at 1020.
        m_next_look = now + SECONDS_BETWEEN_LOOKS;
        m_manager!.RenewCourseOf(race, () =>
        {
            m_lacks_course = false;
            // The answer can arrive after the screen is gone.
            if (this != null)
                updateView();
        });
    }
}
