using Tavrin.Client.Ui;

namespace Tavrin.Client.Menu;

/// <summary>One of the minor numbers: only its rank, and which way body skills move it.</summary>
public sealed class MenuStatusParameterInfo : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusParameterInfo";

    [SceneData] private Label? m_text_name;
    [SceneData] private UIImageContainer? m_rank_image;
    [SceneData] private GameObject? m_obj_no_rank;
    [SceneData] private GameObject? m_image_up;
    [SceneData] private GameObject? m_image_down;
    private readonly EventList m_on_click = new();

    public static MenuStatusParameterInfo? Instantiate(RectTransform? parent) => Widget.Make<MenuStatusParameterInfo>(TEMPLATE_PATH, parent);

    public void ChangeValue(StatusViewInfo info, Action? clicked)
    {
        m_on_click.SetListener(clicked);
        if (m_text_name != null) m_text_name!.Text = MenuStatusParameterPlate.NameOf(info);
        m_rank_image.ShowRank(info.RaceParamRank);
        m_obj_no_rank.OrNull()?.SetActive(info.RaceParamRank == 0);
        float skills = info.BodySkillCorrectionNum - info.CorrectionNum;
        m_image_up.OrNull()?.SetActive(skills > 0);
        m_image_down.OrNull()?.SetActive(skills < 0);
    }

    public void OnClickedButton() => m_on_click.Invoke();
}
