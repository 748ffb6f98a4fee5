/*
 * Offers one key for each kind of item and one for the storage, and sends the player to the
 * matching list. Gather finds or makes the manager that the next screens are handed, and ties it
 * to this scene and the machine panel. Setup then refreshes the part info and lets a running
 * tutorial point at a button.
 */
namespace Tavrin.Client.Menu;

/// <summary>The way to the player's things: one key a kind, and the storage.</summary>
[SceneBehaviour]
public sealed class MenuInventoryTop : MenuScreen
{
    /// <summary>
    /// Ids by which the tutorial names the two buttons that PointOut can find.
    /// </summary>
    private const int BUTTON_UNOPENED = 90103,
        BUTTON_FOOTER_FIRST = 1;

    [SceneData]
    private GameObject m_obj_button_unopend = null!;

    private MenuPitboxManager? m_manager;

    /// <summary>
    /// The manager travels as the first entry of the array, where Gather picks it up; null is
    /// allowed.
    /// </summary>
    public static SceneRequest? ChangeScene(MenuPitboxManager? manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.Inventory, [manager]);

    protected override void Gather(Needs needs, object?[] arg)
    {
        m_manager = arg.FirstOrDefault() as MenuPitboxManager;
        var panel = MenuPitboxMachineSlot.GetFacade();
        // Without a manager from the caller, the panel's is used again. Its previous scene and
        // manager are cleared, so that no old way back is left in it. One that was handed in keeps
        // them.
        if (m_manager is null && panel?.Manager is { } kept)
        {
            m_manager = kept;
            kept.PrevSceneId = 0;
            kept.PrevManager = null;
        }
        m_manager ??= MenuPitboxManager.Instantiate();
        m_manager.SceneObject = m_scene_object;
        if (m_manager.MachineSlot == null)
            m_manager.MachineSlot = panel;
        m_manager.SetupBgm(true);
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine) { flag_esc_home = true });
    }

    protected override void Setup()
    {
        m_manager!.QivInfoManager?.SetupQivInfo();
        m_manager.ScrollPos = 1;
        PointOut();
    }

    protected override void OnDestroyed() => MenuTutorialManager.DestoryArrow();

    private void PointOut()
    {
        // An id of 0 or less means that no tutorial is active.
        if (MenuTutorialManager.GetActiveTutorialId() > 0)
            MenuTutorialManager.executeTutorial(id =>
                id switch
                {
                    BUTTON_UNOPENED => m_obj_button_unopend,
                    BUTTON_FOOTER_FIRST => Footer.GetFacade()?.GetButtonObject(id),
                    _ => null,
                }
            );
    }

    /// <summary>
    /// The number is a ListType value set on the button. A type without tabs, such as Num or
    /// Invalid, is ignored. Unopened parts start on Open although Detail is their first tab; the
    /// others start on their first, so InventoryConsume opens with Detail.
    /// </summary>
    public void OnClickedButtonCategory(int list_type)
    {
        var type = (MenuInventoryList.ListType)list_type;
        if (m_manager is null || MenuInventoryList.GetTabTypeSetting(type) is not { } tabs)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        MenuInventoryList.ChangeScene(
            m_manager,
            type == MenuInventoryList.ListType.InventoryUnopened ? MenuInventoryList.TabType.Open : tabs[0],
            type
        );
        // The arrow pointed at a button here and has done its work once a list is chosen.
        MenuTutorialManager.DestoryArrow();
    }

    public void OnClickedButtonGarage()
    {
        MenuInventoryGarageTop.ChangeScene(m_manager);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
    }
}
