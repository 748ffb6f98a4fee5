/*
 * Shows one minor parameter as a name, a rank picture and a mark for the pull of body skills.
 * ChangeValue may be called again on the same object, as the parameter panel does at a refresh: it
 * swaps the tap listener and redraws the line. OnClickedButton only passes the tap on to that
 * listener.
 */
namespace Tavrin.Client.Menu;

/// <summary>One of the minor numbers: only its rank, and which way body skills move it.</summary>
public sealed class MenuStatusParameterInfo : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusParameterInfo";
    private const int LESS_IS_BETTER = 2;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private UIImageContainer m_rank_image = null!;

    [SceneData]
    private GameObject m_obj_no_rank = null!;

    /// <summary>For the better and for the worse; each has a picture for more and one for less.</summary>
    [SceneData]
    private UIImageContainer m_image_up = null!,
        m_image_down = null!;
    private readonly EventList m_on_click = new();

    public static MenuStatusParameterInfo? Instantiate(RectTransform? parent) =>
        Widget.Make<MenuStatusParameterInfo>(TEMPLATE_PATH, parent);

    public void ChangeValue(StatusViewInfo info, Action? clicked)
    {
        m_on_click.SetListener(clicked);
        this.AnswerTaps(clicked is not null);
        m_text_name.Text = MenuStatusParameterPlate.NameOf(info);
        m_rank_image.ShowDetailRank(info.RaceParamRank);
        m_obj_no_rank.SetActive(info.RaceParamRank == 0);
        // Zero hides both marks. Going from 10 to 8 where less is better gives -2, so the up mark
        // shows.
        float skills = info.BodySkillCorrectionNum - info.CorrectionNum;
        bool less_is_better = info.ItemRaceParamUnits.assessmentType2 == LESS_IS_BETTER;
        ShowMark(m_image_up, less_is_better ? skills < 0 : skills > 0);
        ShowMark(m_image_down, less_is_better ? skills > 0 : skills < 0);

        void ShowMark(UIImageContainer? mark, bool is_shown)
        {
            mark.OrNull()?.GameObject.SetActive(is_shown);
            // The picture follows the direction of the number, not its worth: 0 for more, 1 for
            // less.
            if (is_shown && mark.IsAlive())
                mark.Index = skills > 0 ? 0 : 1;
        }
    }

    public void OnClickedButton() => m_on_click.Invoke();
}
