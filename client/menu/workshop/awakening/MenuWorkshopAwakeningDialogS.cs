/*
 * Fills a small panel with an awakening skill's name, its effect text at one level against
 * another, and a button for its track sections. Instantiate makes the panel from its template and
 * passes the values to ChangeInfo, which can be called again to show another skill in the same
 * panel. ChangeInfo also keeps the section list that OnClickedButton hands to the section dialog
 * later.
 */
using static Tavrin.Client.Menu.StatusUtility;

namespace Tavrin.Client.Menu;

/// <summary>What an awakening skill does and when, with the way to the track pieces that wake it.</summary>
public sealed class MenuWorkshopAwakeningDialogS : Component
{
    public const string TEMPLATE_PATH = "Menu/Workshop/MenuWorkshopAwakeningDialogS";
    private const string FLAG_ACTIVE = "FlagActive";

    /// <param name="LevelCmp">The level it is compared with.</param>
    public sealed record Arg(AwakeningStatusType AwakeningStatusType, int AwakeningSkillId, int Level, int LevelCmp, RectTransform? Parent);

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_description = null!;

    [SceneData]
    private GameObject m_obj_section_button = null!;
    /// <summary>
    /// Written by ChangeInfo through ref and may be null. Null and empty both hide the button that
    /// would open it.
    /// </summary>
    private List<AwakeningTriggerSectionInfo>? m_section_list;

    public static MenuWorkshopAwakeningDialogS? Instantiate(Arg arg)
    {
        MenuWorkshopAwakeningDialogS? made = Widget.Make<MenuWorkshopAwakeningDialogS>(TEMPLATE_PATH, arg.Parent);
        made?.ChangeInfo(arg.AwakeningStatusType, arg.AwakeningSkillId, arg.Level, arg.LevelCmp);
        return made;
    }

    public void ChangeInfo(AwakeningStatusType awakening_status_type, int awakening_skill_id, int level, int level_cmp)
    {
        // An id below 1 changes nothing, so the panel keeps its last text, sections and scroll
        // position while it leaves.
        if (awakening_skill_id < 1)
            return; // it is on its way out
        string text = "";
        GetAwakeningSkillStatusInfo(awakening_status_type, awakening_skill_id, level, level_cmp, ref text, ref m_section_list);
        m_text_name.Text = MenuUtility.GetAwakeningSkillName(awakening_skill_id);
        m_text_description.Text = text.Trim();
        m_obj_section_button.SetActive(m_section_list is { Count: > 0 });
        // The scroll reset is put off by a count of two, after the new text is set. The panel may
        // be gone by then, hence the check on IsDestroyed.
        MenuUtility.WaitCount(2, () =>
        {
            if (!IsDestroyed)
                ResetNormalezePosition();
        });
    }

    public void ResetNormalezePosition() => m_scroll_rect.NormalizedPosition = System.Numerics.Vector2.UnitY;

    public void SetAnimationFlag(bool flag) => m_animator.SetBool(FLAG_ACTIVE, flag);

    public void OnClickedButton()
    {
        MenuUtility.InstantiateAwakeningSKillSectionDialog(m_section_list);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
