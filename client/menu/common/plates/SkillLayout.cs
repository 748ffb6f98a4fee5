/*
 * Shows one body skill on a plate, with its name and, where the template has them, a description,
 * title, button and marks. Instantiate picks the template from the Arg and calls SetArg, which
 * stores the Arg, places the plate and connects the click. The Change methods write into the
 * stored Arg and redraw through UpdateView; before SetArg they do nothing.
 */
namespace Tavrin.Client.Menu;

/// <summary>The plate of one body skill.</summary>
public sealed class SkillLayout : Component
{
    public enum PlateType
    {
        MainSkill,
        AssistSkill,
        Num,
    }

    public const string TEMPLATE_PATH = "Menu/Common/SkillLayout",
        TEMPLATE_PATH_ASSIST = "Menu/Common/SkillLayout_Assist",
        TEMPLATE_PATH_SMALL = "Menu/Common/SkillLayout_Small";

    /// <param name="skill_id">Below 1 for none.</param>
    /// <param name="is_small">Only a name.</param>
    public sealed class Arg(
        int skill_id,
        RectTransform? parent,
        bool is_done = false,
        bool is_check = false,
        PlateType plate_type = PlateType.MainSkill,
        bool is_main_skill_s = false,
        bool is_ban = false,
        bool is_small = false
    )
    {
        public PlateType PlateType { get; set; } = plate_type;
        public int SkillId { get; set; } = skill_id;
        public RectTransform? Parent { get; set; } = parent;
        public EventList OnClickPlate { get; } = new();
        public bool IsDone { get; set; } = is_done;
        public bool IsCheck { get; set; } = is_check;
        public bool IsMainSkillS { get; set; } = is_main_skill_s;
        public bool IsBan { get; set; } = is_ban;
        public bool IsSmall { get; set; } = is_small;
    }

    [SceneData]
    private TextTableText m_text_skill_name = null!;

    /// <summary>
    /// The nullable fields from here on are checked before use, so a template may lack those
    /// objects. The others are used unchecked and must be present in each template.
    /// </summary>
    [SceneData]
    private TextTableText? m_text_skill_description;

    [SceneData]
    private TextTableText? m_text_title;

    [SceneData]
    private ButtonEx? m_button_plate;

    [SceneData]
    private GameObject m_obj_done_mark = null!;

    [SceneData]
    private GameObject? m_obj_done_plate;

    [SceneData]
    private GameObject m_obj_check = null!;

    [SceneData]
    private GameObject? m_obj_ban;

    [SceneData]
    private Image? m_image_plate;

    [SceneData]
    private Sprite? m_sprite_plate;
    private Arg? m_arg;

    public static SkillLayout? Instantiate(Arg arg)
    {
        // The assist type is tested first, so an assist plate gets its own template even when
        // IsSmall is set. The choice falls only here: changing PlateType or IsSmall in the Arg
        // later doesn't swap the template.
        SkillLayout? made = Widget.Make<SkillLayout>(
            arg.PlateType == PlateType.AssistSkill ? TEMPLATE_PATH_ASSIST
            : arg.IsSmall ? TEMPLATE_PATH_SMALL
            : TEMPLATE_PATH
        );
        made?.SetArg(arg);
        return made;
    }

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        // The handler reads m_arg at the moment of the click, so it reaches the listeners of the
        // Arg that is stored by then.
        m_button_plate.OrNull()?.Clicked.SetListener(() => m_arg.OnClickPlate.Invoke());
        UpdateView();
    }

    public void ChangeSkill(int skill_id)
    {
        if (m_arg is null)
            return;
        m_arg.SkillId = skill_id;
        UpdateView();
    }

    public void ChangeSkill(int skill_id, bool is_done, bool is_ban, Action? on_click)
    {
        if (m_arg is null)
            return;
        // The marks and the click listener are set first, because ChangeSkill at the end draws the
        // plate, and so one redraw covers them all.
        m_arg.IsDone = is_done;
        m_arg.IsBan = is_ban;
        m_arg.OnClickPlate.SetListener(on_click);
        ChangeSkill(skill_id);
    }

    public void ChangeIsCheck(bool is_check)
    {
        if (m_arg is null)
            return;
        m_arg.IsCheck = is_check;
        UpdateView();
    }

    private void UpdateView()
    {
        if (m_arg is not { } arg)
            return;
        // An id below 1 stands for an empty slot, which shows the "none" text and an empty
        // description without looking up a skill.
        m_text_skill_name.text = arg.SkillId < 1 ? "TEXT_ID_NONE" : MenuUtility.GetBodySkillName(arg.SkillId);
        if (m_text_skill_description.IsAlive())
            m_text_skill_description.text = arg.SkillId < 1 ? "" : MenuUtility.GetBodySkillDescription(arg.SkillId);
        // Only main skills show the done marks; an assist plate with IsDone set still hides them.
        bool shows_done = arg is { IsDone: true, PlateType: PlateType.MainSkill };
        m_obj_done_plate.OrNull()?.SetActive(shows_done);
        m_obj_done_mark.SetActive(shows_done);
        m_obj_check.SetActive(arg.IsCheck);
        m_obj_ban.OrNull()?.SetActive(arg.IsBan);
        // What follows concerns the plate picture and title alone. For plates without this flag
        // both are left untouched.
        if (!arg.IsMainSkillS)
            return;
        if (m_image_plate.IsAlive() && m_sprite_plate is not null)
            m_image_plate.Sprite = m_sprite_plate;
        if (m_text_title.IsAlive())
            m_text_title.text = TextTable.GetText("TEXT_ID_BODY_SKILL");
    }
}
