/*
 * Shows one course with its name, author, picture and keys. Instantiate makes the plate from an
 * Arg, whose type decides in updateView which keys and which battle details are visible. The plate
 * keeps that Arg: ChangeCourse writes new values into it and draws again, and the key handlers
 * pass clicks on to its event lists. The picture comes later through SetupSprite, so the owner has
 * to ask for one and for a new one after each change.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>A course of the team or of a member who offers it, with the keys that belong to it.</summary>
public sealed class TeamCoursePlate : Component
{
    public enum PlateType
    {
        Share,
        Team,
        ShareTeamBattle,
        TeamBattle,
    }

    public const string TEMPLATE_PATH = "Menu/Team/TeamCoursePlate";
    private const string DESCRIPTION = "TEXT_ID_TEAM_BATTLE_COURSE_PLATE_DESCRIPTION_";

    /// <param name="closeat">Until when a battle can be entered.</param>
    public sealed class Arg(
        string name,
        string comment,
        PlateType plate_type,
        RectTransform? parent,
        long closeat = 0,
        bool flag_entry = false
    )
    {
        /// <summary>
        /// Name, comment, closing time and entry may change during the plate's life. Type and
        /// parent are fixed, as the plate is built for them.
        /// </summary>
        public string Name { get; set; } = name;
        public string Comment { get; set; } = comment;
        public PlateType PlateType { get; } = plate_type;
        public RectTransform? Parent { get; } = parent;
        public long Closeat { get; set; } = closeat;
        public bool FlagEntry { get; set; } = flag_entry;
        public EventList OnCoursePreviewSelected { get; } = new();
        public EventList OnTeamCourseSettingsSelected { get; } = new();
        public EventList OnDeleteSelected { get; } = new();
        public EventList OnRankingResetSelected { get; } = new();
        public EventList OnRankingSelected { get; } = new();
    }

    [SceneData]
    private Label m_text_couse_name = null!,
        m_text_course_comment = null!;

    [SceneData]
    private Image m_image_course = null!;

    [SceneData]
    private ButtonEx m_button_course_preview = null!,
        m_button_team_course_settings = null!,
        m_button_delete = null!,
        m_button_ranking_reset = null!,
        m_button_ranking = null!;

    [SceneData]
    private GameObject m_obj_team_battle = null!,
        m_obj_not_entry = null!;

    [SceneData]
    private UIImageContainer m_image_entry_team_battle = null!;

    [SceneData]
    private Label m_text_team_battle_closeat = null!;

    [SceneData]
    private TextTableText m_text_team_battle_description = null!;
    /// <summary>
    /// Set by Instantiate before the first updateView; everything that reads it relies on that.
    /// </summary>
    private Arg m_arg = null!;

    public static TeamCoursePlate? Instantiate(Arg arg)
    {
        TeamCoursePlate? made = Widget.Make<TeamCoursePlate>(TEMPLATE_PATH, arg.Parent);
        if (made is null)
            return null;
        made.m_arg = arg;
        // The image stays hidden until SetupSprite, so no empty frame shows while the picture is
        // being made.
        made.m_image_course.GameObject.SetActive(false);
        made.updateView();
        return made;
    }

    /// <summary>
    /// Writes into the same Arg instead of taking a new one, so the listeners added at the start
    /// stay connected. The picture isn't touched here.
    /// </summary>
    public void ChangeCourse(string name, string comment, long closeat, bool flag_entry)
    {
        m_arg.Name = name;
        m_arg.Comment = comment;
        m_arg.Closeat = closeat;
        m_arg.FlagEntry = flag_entry;
        updateView();
    }

    private void updateView()
    {
        // An offer shows preview and settings, a Team plate shows delete, ranking reset and
        // ranking, and a TeamBattle plate shows none of these five but the battle block.
        bool is_offer = m_arg.PlateType is PlateType.Share or PlateType.ShareTeamBattle,
            is_team = m_arg.PlateType == PlateType.Team,
            is_battle = m_arg.PlateType == PlateType.TeamBattle;
        m_text_couse_name.Text = m_arg.Name;
        m_text_course_comment.Text = m_arg.Comment;
        foreach (ButtonEx key in (ButtonEx[])[m_button_course_preview, m_button_team_course_settings])
            key.GameObject.SetActive(is_offer);
        foreach (ButtonEx key in (ButtonEx[])[m_button_delete, m_button_ranking_reset, m_button_ranking])
            key.GameObject.SetActive(is_team);
        m_obj_team_battle.SetActive(is_battle);
        // Closing time and entry matter only to the battle plate, which is why others can leave
        // them at 0 and false.
        if (!is_battle)
            return;
        // Image, text and notice all follow FlagEntry and must agree: an entry gives index 1, the
        // text ending in ENTRY and no notice.
        m_image_entry_team_battle.Index = m_arg.FlagEntry ? 1 : 0;
        m_text_team_battle_description.text = DESCRIPTION + (m_arg.FlagEntry ? "ENTRY" : "NOT_ENTRY");
        m_obj_not_entry.SetActive(!m_arg.FlagEntry);
        Countdown.Show(m_text_team_battle_closeat, m_arg.Closeat);
    }

    public void SetupSprite(Sprite sprite)
    {
        // Plate and releaser are given the same sprite. GetOrAddComponent keeps it to one releaser
        // when a second picture replaces the first.
        m_image_course.GameObject.GetOrAddComponent<SpriteReleaser>().TargetSprite = m_image_course.Sprite = sprite;
        m_image_course.GameObject.SetActive(true);
    }

    public void SetSettingsButtonInteractable(bool flag) => m_button_team_course_settings.IsInteractable = flag;

    public void SetDeleteButtonInteractable(bool flag) => m_button_delete.IsInteractable = flag;

    /// <summary>
    /// The screen asks for the thumbnail in this size.
    /// </summary>
    public Vector2 GetImageCourseSize() => m_image_course.RectTransform!.Rect.Size;

    public void OnClickedButtonCoursePreview() => m_arg.OnCoursePreviewSelected.Invoke();

    public void OnClickedButtonTeamCourseSettings() => m_arg.OnTeamCourseSettingsSelected.Invoke();

    public void OnClickedButtonDelete() => m_arg.OnDeleteSelected.Invoke();

    public void OnClickedButtonRankingReset() => m_arg.OnRankingResetSelected.Invoke();

    public void OnClickedButtonRanking() => m_arg.OnRankingSelected.Invoke();
}
