/*
 * Shows one awakening skill from an Arg that the plate keeps and changes in place. Instantiate
 * passes it to SetArg, which places the plate, draws it and decides whether it takes touches.
 * ChangeInfo writes new values into the same Arg and redraws, while ChangeOnClieked swaps the call
 * and settles touches again. A tap hands the current Arg to that call, for which
 * OnClickedAwakeingSkillPlateDefault, opening the skill's dialog, has a fitting signature.
 */
namespace Tavrin.Client.Menu;

/// <summary>The small plate of one awakening skill, framed by its rank.</summary>
public sealed class AwakeningSkillPlateS : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/AwakeningSkillPlate_S";

    /// <summary>A quantity is shown only above it.</summary>
    private const int QUANTITY_THRESHOLD = 1;
    private const float NOT_AWAKENED_ALPHA = 0.6f;

    /// <param name="skill_id">Below 1 for an empty slot.</param>
    /// <param name="skill_level">Below 1 for a skill not awakened yet.</param>
    public sealed class Arg(
        int skill_rank,
        int skill_id,
        int skill_level,
        int quantity,
        bool flag_visible_level,
        RectTransform? parent = null,
        bool is_ban = false
    )
    {
        public int SkillRank { get; set; } = skill_rank;
        public int SkillId { get; set; } = skill_id;
        public int SkillLevel { get; set; } = skill_level;
        public int Quantity { get; set; } = quantity;
        public bool FlagVisibleLevel { get; set; } = flag_visible_level;
        public bool IsBan { get; set; } = is_ban;
        public RectTransform? Parent { get; set; } = parent;
        /// <summary>
        /// Touches are settled only in SetArg and ChangeOnClieked, so assigning this on an Arg
        /// already in use doesn't make the plate start or stop taking them.
        /// </summary>
        public Action<Arg>? OnClicked { get; set; }
    }

    [SceneData]
    private UIImageContainer m_image_rank = null!;

    [SceneData]
    private Label m_text_skill_name = null!;

    [SceneData]
    private Label m_text_skill_quantity = null!;

    [SceneData]
    private Label m_text_lv = null!;

    [SceneData]
    private GameObject m_obj_ban = null!;
    private Arg? m_arg;

    public static AwakeningSkillPlateS? Instantiate(Arg arg)
    {
        AwakeningSkillPlateS? made = Widget.Make<AwakeningSkillPlateS>(TEMPLATE_PATH);
        made?.SetArg(arg);
        return made;
    }

    private void SetArg(Arg arg)
    {
        // Stored first, because UpdateView and LetTouch both read the field and not the parameter.
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        UpdateView();
        LetTouch();
    }

    public void ChangeInfo(int skill_rank, int skill_id, int skill_level, int quantity, bool flag_visible_level, bool is_ban = false)
    {
        // A plate that never got an Arg makes one here, without a parent or a call. Otherwise the
        // Arg given to Instantiate is itself changed, so its call stays and whoever holds that
        // object sees the new values.
        m_arg ??= new Arg(skill_rank, skill_id, skill_level, quantity, flag_visible_level);
        m_arg.SkillRank = skill_rank;
        m_arg.SkillId = skill_id;
        m_arg.SkillLevel = skill_level;
        m_arg.Quantity = quantity;
        m_arg.FlagVisibleLevel = flag_visible_level;
        m_arg.IsBan = is_ban;
        UpdateView();
    }

    public void ChangeOnClieked(Action<Arg>? on_clicked)
    {
        // The call lives in the Arg, so without one it is dropped; Instantiate or ChangeInfo has
        // to come first.
        if (m_arg is null)
            return;
        m_arg.OnClicked = on_clicked;
        LetTouch();
    }

    /// <summary>A plate without a call lets touches through to what lies below.</summary>
    private void LetTouch()
    {
        bool has_call = m_arg?.OnClicked is not null;
        if (GetComponent<ButtonEx>() is { } button)
            button.Enabled = has_call; // on its first frame it would take them again
        if (GetComponent<Graphic>() is { } plate)
            plate.TakesTouches = has_call;
    }

    public void OnClicked()
    {
        if (m_arg is { } arg)
            arg.OnClicked?.Invoke(arg);
    }

    /// <summary>Explains the skill.</summary>
    public static void OnClickedAwakeingSkillPlateDefault(Arg? arg)
    {
        // A null Arg and an empty slot, whose id is below 1, open no dialog.
        if (arg is not { SkillId: > 0 })
            return;
        MenuStatusDialog.Instantiate(
            new MenuStatusDialog.AwakeningSkillArg(arg.SkillId, skill_group_id: 0, arg.SkillRank, arg.SkillLevel, arg.IsBan)
            {
                OnClickHelp = () =>
                    SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.WebView, URLList.Destination.AwakeningCourseSection),
            }
        );
    }

    private void UpdateView()
    {
        if (m_arg is not { } arg)
            return;
        // Where no level is shown the player chooses what to awaken: nothing is pale there.
        bool has_skill = arg.SkillId > 0,
            is_asleep = has_skill && arg.FlagVisibleLevel && arg.SkillLevel < 1;
        // Index 0 is the frame of an empty slot, and ranks are held within 1 to 3: a rank of 0
        // gives 1, a rank of 5 gives 3.
        m_image_rank.Index = has_skill ? Math.Clamp(arg.SkillRank, 1, 3) : 0;
        m_text_skill_name.Text = has_skill ? MenuUtility.GetAwakeningSkillName(arg.SkillId) : TextTable.GetText("TEXT_ID_NONE");
        m_text_skill_quantity.ShowText(has_skill && arg.Quantity > QUANTITY_THRESHOLD ? MenuUtility.CountText(arg.Quantity) : "");
        // With levels visible, level 0 gives the text for a skill not awakened and level 3 gives
        // "Lv.3". With levels hidden, or without a skill, the text is empty.
        m_text_lv.ShowText(
            is_asleep ? TextTable.GetText("TEXT_ID_UNAWAKED")
            : has_skill && arg.FlagVisibleLevel ? "Lv." + arg.SkillLevel
            : ""
        );
        m_obj_ban.SetActive(has_skill && arg.IsBan);
        // Set on every redraw, also back to 1, since the plate may have been pale for the skill it
        // showed before.
        GameObject.GetOrAddComponent<CanvasGroup>().Alpha = is_asleep ? NOT_AWAKENED_ALPHA : 1;
    }
}
