using Tavrin.Client.Shell;
using Tavrin.Client.Ui;

namespace Tavrin.Client.Menu;

/// <summary>The bar below every menu: the six places of the game, and over them what the screen in front offers.</summary>
public sealed partial class Footer : Component
{
    public enum TopModeButtonType { Home, GrandPrix, Race, Machine, Gasha, Shop, Num, Invalid }

    /// <summary>What the screen in front wants. A key without action isn't there.</summary>
    public sealed class ChangeSelectInfo(TopModeButtonType button_type)
    {
        public TopModeButtonType button_type = button_type;
        public Action? on_back, on_execute;
        public string text_execute = "";
        public bool flag_esc_home, flag_stop_chat = true;
        /// <summary>Asked before the player leaves by the footer; it answers once, whether to go on.</summary>
        public Action<Action<bool>>? prev_clicked_change_scene_button;
    }

    [SceneData] private GameObject m_obj_top_mode_base = null!;
    [SceneData] private GameObject m_obj_back_mode_plate = null!;
    [SceneData] private GameObject m_obj_back_mode_button_back = null!;
    [SceneData] private GameObject m_obj_back_mode_button_sub = null!;
    [SceneData] private GameObject m_obj_back_mode_button_sub_2 = null!;
    [SceneData] private ButtonEx m_back_mode_button_execute = null!;
    [SceneData] private TextTableText m_text_back_mode_execute = null!;
    private ChangeSelectInfo m_info = new(TopModeButtonType.Invalid);

    public static SceneRequest? AddScene() => SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.Footer);
    public static Footer? GetFacade() => SceneStock.GetSceneObject(SceneID.Footer)?.FindFacade<Footer>();

    public void ChangeSelect(ChangeSelectInfo info)
    {
        m_info = info;
        m_text_back_mode_execute.text = info.text_execute;
        UpdateView();
    }

    /// <summary>The device's back key presses the execute key.</summary>
    public bool ExecuteButtonInvokableOnESC { get => m_back_mode_button_execute.IsClickOnEscape; set => m_back_mode_button_execute.IsClickOnEscape = value; }

    public void RemoveBadgeCache(int button_id, int rule_id) => BadgeManager.GetInstance().RemoveBadgeData(button_id, rule_id);

    public void UpdateView()
    {
        m_obj_top_mode_base.SetActive(m_info.button_type != TopModeButtonType.Invalid);
        m_obj_back_mode_plate.SetActive(m_info.on_back is not null || m_info.on_execute is not null);
        m_obj_back_mode_button_back.SetActive(m_info.on_back is not null);
        m_back_mode_button_execute.GameObject.SetActive(m_info.on_execute is not null);
        m_obj_back_mode_button_sub.SetActive(false);
        m_obj_back_mode_button_sub_2.SetActive(false);
    }

    public void OnClickButtonClose() => m_info.on_back?.Invoke();
    public void OnClickButtonExecute() => m_info.on_execute?.Invoke();

    public void OnClickButtonTopMode(int button_type)
    {
        if (m_info.prev_clicked_change_scene_button is { } ask) ask(may_leave => { if (may_leave) Leave(); });
        else Leave();

        void Leave()
        {
            if (button_type == (int)TopModeButtonType.Home) PitBoxScene.ChangeScene();
            else if (button_type == (int)TopModeButtonType.GrandPrix) MenuRaceSelectManageScene.ChangeScene(null, MenuRaceSelectManager.RaceType.SeasonCup);
            else if (button_type == (int)TopModeButtonType.Race) MenuRaceSelectManageScene.ChangeScene(null, MenuRaceSelectManager.RaceType.FriendMatch);
        }
    }
}
