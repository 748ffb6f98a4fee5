using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>The way into the workshop: hand a skill on, transplant a build, wake a skill.</summary>
[SceneBehaviour]
public sealed class MenuWorkshopTop : WorkshopScreen
{
    private const int SITUATION = 1;

    [SceneData]
    private RectTransform m_obj_buff = null!;
    private Buff? m_buff;

    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, SelectInfo? select_info) =>
        Change(SceneID.WorkshopTop, new() { Manager = manager, Selection = select_info });

    private protected override UserDataBase[] Tables => [];
    private protected override bool NeedsBuffs => true;
    protected override string StateIn => "CM_SceneFadeIn";
    private protected override Footer.ChangeSelectInfo FooterInfo => new(Footer.TopModeButtonType.Machine) { flag_esc_home = true };

    protected override void Setup()
    {
        ShowBuffs();
        m_workshop_mechanic.OrNull()?.ChangeSituation(SITUATION, 0);
        RunTutorial();
    }

    private void ShowBuffs()
    {
        List<Buff.BuffInfo> buffs = m_select_info!.GetActiveBuffList(Buff.BuffCategory.Tradition) ?? [];
        if (buffs.Count > 0 && !m_buff.IsAlive())
            m_buff = Buff.Instantiate(new Buff.Arg(buffs, m_obj_buff));
        else if (buffs.Count > 0)
            m_buff!.ChangeInfo(buffs);
        m_buff.OrNull()?.GameObject.SetActive(buffs.Count > 0);
    }

    public void OnClickedButtonTradition() =>
        Leave(
            MenuWorkshopSelectItem.ChangeScene(m_manager, SelectType.TraditionBase, m_select_info, NO_CATEGORY),
            OutGame_SE.Menu_General_Normal_Decide
        );

    public void OnClickedButtonTransplant() =>
        Leave(MenuWorkshopTransplantMain.ChangeScene(m_manager, m_select_info), OutGame_SE.Menu_General_Normal_Decide);

    public void OnClickedButtonAwakening() =>
        Leave(
            MenuWorkshopSelectItem.ChangeScene(m_manager, SelectType.AwakeningBase, m_select_info, NO_CATEGORY),
            OutGame_SE.Menu_General_Normal_Decide
        );

    public void OnClickedButtonClose() => Leave(PitBoxScene.ChangeScene(m_manager), OutGame_SE.Menu_General_Tap_Cancel);

    public void OnClickedButtonHelp()
    {
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.WorkShop);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
