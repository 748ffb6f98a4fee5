using Tavrin.Client.Shell;
using Tavrin.Client.Ui;

namespace Tavrin.Client.Menu;

/// <summary>The bar below every menu: the six places of the game, and over them what the screen in front offers.</summary>
[SceneBehaviour]
public sealed partial class Footer : Component
{
    public enum TopModeButtonType { Home, GrandPrix, Race, Machine, Gasha, Shop, Num, Invalid }

    [SceneData] private GameObject m_obj_top_mode_base = null!;
    [SceneData] private GameObject m_obj_back_mode_plate = null!;
    [SceneData] private GameObject m_obj_back_mode_button_back = null!;
    [SceneData] private GameObject m_obj_back_mode_button_sub = null!;
    [SceneData] private GameObject m_obj_back_mode_button_sub_2 = null!;
    [SceneData] private ButtonEx m_back_mode_button_execute = null!;
    [SceneData] private TextTableText m_text_back_mode_execute = null!;
    [SceneData] private TextTableText m_text_back_mode_sub = null!;
    [SceneData] private TextTableText m_text_back_mode_sub_2 = null!;
    private Action? m_on_back, m_on_execute, m_on_sub, m_on_sub_2;
    private Action<Action<bool>>? m_leaving;

    public TopModeButtonType SelectButtonType { get; private set; } = TopModeButtonType.Invalid;

    public static SceneRequest? AddScene() => SceneStock.GetSceneObject(SceneID.Footer) is null ? SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.Footer) : null;
    public static Footer? GetFacade() => SceneStock.GetSceneObject(SceneID.Footer)?.FindFacade<Footer>();

    /// <param name="prev_clicked_change_scene_button">Asked before the bar leaves the screen; it answers once whether it may.</param>
    public void ChangeSelect(TopModeButtonType button_type, Action? on_back = null, string text_execute = "", Action? on_execute = null, string text_sub = "", Action? on_sub = null,
        bool flag_esc_home = false, bool flag_stop_chat = true, Action<Action<bool>>? prev_clicked_change_scene_button = null, string text_sub_2 = "", Action? on_sub_2 = null)
    {
        (SelectButtonType, m_leaving) = (button_type, prev_clicked_change_scene_button);
        (m_on_back, m_on_execute, m_on_sub, m_on_sub_2) = (on_back, on_execute, on_sub, on_sub_2);
        (m_text_back_mode_execute.text, m_text_back_mode_sub.text, m_text_back_mode_sub_2.text) = (text_execute, text_sub, text_sub_2);
        UpdateView();
    }

    /// <summary>The device's back key presses the execute key.</summary>
    public bool ExecuteButtonInvokableOnESC { get => m_back_mode_button_execute.IsClickOnEscape; set => m_back_mode_button_execute.IsClickOnEscape = value; }

    public void RemoveBadgeCache(int button_id, int rule_id)
    {
        BadgeManager.GetInstance().RemoveBadgeData(button_id, rule_id);
        UpdateView();
    }

    public void UpdateView()
    {
        m_obj_top_mode_base.SetActive(SelectButtonType != TopModeButtonType.Invalid);
        m_obj_back_mode_plate.SetActive(m_on_back is not null || m_on_execute is not null || m_on_sub is not null || m_on_sub_2 is not null);
        m_obj_back_mode_button_back.SetActive(m_on_back is not null);
        m_back_mode_button_execute.GameObject.SetActive(m_on_execute is not null);
        m_obj_back_mode_button_sub.SetActive(m_on_sub is not null);
        m_obj_back_mode_button_sub_2.SetActive(m_on_sub_2 is not null);
    }
}
