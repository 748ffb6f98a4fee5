/*
 * Entry screen of the workshop with three ways on: tradition, transplant and awakening. The base
 * class gathers the selection and the active buffs first; Setup then shows the buffs, applies the
 * tutorial's locks to the three buttons and starts the tutorial. A click passes through Go, which
 * checks the lock again before it asks for the next scene, and Leave carries out the departure.
 * Buffs are asked for anew on each new hour.
 */
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;
using static Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

/// <summary>The way into the workshop: hand a skill on, transplant a build, wake a skill.</summary>
[SceneBehaviour]
public sealed class MenuWorkshopTop : WorkshopScreen
{
    private const int SITUATION = 1;

    [SceneData]
    private RectTransform m_obj_buff = null!;

    [SceneData]
    private GameObject m_obj_tradition = null!,
        m_obj_transplant = null!,
        m_obj_awakening = null!;
    private Buff? m_buff;

    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, SelectInfo? select_info) =>
        Change(SceneID.WorkshopTop, new() { Manager = manager, Selection = select_info });

    private protected override UserDataBase[] Tables => [];
    /// <summary>
    /// This makes Gather create a selection when none came along, which is why ShowBuffs can use
    /// m_select_info without a null check.
    /// </summary>
    private protected override bool NeedsBuffs => true;
    protected override string StateIn => "CM_SceneFadeIn";
    private protected override Footer.ChangeSelectInfo FooterInfo => new(Footer.TopModeButtonType.Machine) { flag_esc_home = true };

    protected override void Setup()
    {
        ShowBuffs();
        MenuTutorialManager.UpdateViewLockObject(m_obj_tradition, STATUS_TRADITION);
        MenuTutorialManager.UpdateViewLockObject(m_obj_transplant, STATUS_TRANSPLANT);
        MenuTutorialManager.UpdateViewLockObject(m_obj_awakening, STATUS_AWAKENING);
        m_workshop_mechanic.OrNull()?.ChangeSituation(SITUATION, 0);
        RunTutorial();
    }

    /// <summary>A weekend of better chances may have begun or ended.</summary>
    protected override void OnNewHour() => Fetch(AskForBuffs, ShowBuffs);

    private void ShowBuffs()
    {
        List<Buff.BuffInfo> buffs = m_select_info!.GetActiveBuffList(Buff.BuffCategory.Tradition) ?? [];
        // Made the first time there is a buff to show and refilled from then on, so hourly
        // refreshes don't pile up widgets.
        if (buffs.Count > 0 && !m_buff.IsAlive())
            m_buff = Buff.Instantiate(new Buff.Arg(buffs, m_obj_buff));
        else if (buffs.Count > 0)
            m_buff!.ChangeInfo(buffs);
        // With an empty list the widget is kept but hidden, ready for an hour that has buffs
        // again.
        m_buff.OrNull()?.GameObject.SetActive(buffs.Count > 0);
    }

    public void OnClickedButtonTradition() =>
        Go(STATUS_TRADITION, () => MenuWorkshopSelectItem.ChangeScene(m_manager, SelectType.TraditionBase, m_select_info, NO_CATEGORY));

    public void OnClickedButtonTransplant() =>
        Go(STATUS_TRANSPLANT, () => MenuWorkshopTransplantMain.ChangeScene(m_manager, m_select_info));

    public void OnClickedButtonAwakening() =>
        Go(STATUS_AWAKENING, () => MenuWorkshopSelectItem.ChangeScene(m_manager, SelectType.AwakeningBase, m_select_info, NO_CATEGORY));

    /// <summary>Each way opens with a map of the World, here as on a part's own page.</summary>
    private void Go(int button_id, Func<SceneRequest?> way)
    {
        // The scene is asked for only past the lock, which is why it comes as a function; when
        // that returns null, Leave does nothing and no sound is heard.
        if (!MenuTutorialManager.OnClickedButtonLock(button_id))
            Leave(way(), OutGame_SE.Menu_General_Normal_Decide);
    }

    public void OnClickedButtonClose() => Leave(PitBoxScene.ChangeScene(m_manager), OutGame_SE.Menu_General_Tap_Cancel);

    public void OnClickedButtonHelp()
    {
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.WorkShop);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
