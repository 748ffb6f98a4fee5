using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The ways to dress the machine's body. What was tried stays on the model from one of them to the next, and comes off on the way
/// out.</summary>
[SceneBehaviour]
public sealed class MenuDressUpTop : Component
{
    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator m_animator = null!;
    [SceneData] private ButtonEx[] m_button_list = [];
    [SceneData] private GameObject m_obj_trying = null!;

    private SceneObject m_scene_object = null!;
    private DressingRoom? m_room;
    private List<DressUp>? m_dress_up_list;
    private int m_lightening_limit;
    private bool m_flag_dressing_room;

    /// <param name="dress_up_list">The cuts that the body offers; none = they are asked for.</param>
    /// <param name="flag_preview">The machine is shown over the whole screen at once.</param>
    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, List<DressUp>? dress_up_list, int lightening_limit,
        bool flag_preview) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.DressUpTop, manager, dress_up_list, lightening_limit, flag_preview);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        if (arg.Length < 4) arg = new object?[4];
        m_room = new DressingRoom(scene_obj, arg[0] as MenuPitboxManager, onClickedButtonAr);
        m_room.Manager.PrevManager = null;
        (m_dress_up_list, m_lightening_limit) = (arg[1] as List<DressUp>, arg[2] as int? ?? 0);
        StartRoutine(wait(m_room, arg[3] is true));
    }

    private IEnumerator wait(DressingRoom room, bool flag_preview)
    {
        m_obj_base.SetActive(false);
        yield return room.Gather(SceneID.PitboxMachineSlot);
        room.SetKeys(new(Footer.TopModeButtonType.Machine) { on_back = OnClickedButtonClose, flag_esc_home = true });
        if (m_dress_up_list is null) AskForCuts(() => setup(room, flag_preview));
        else setup(room, flag_preview);
    }

    private void AskForCuts(Action then)
    {
        (m_dress_up_list, m_lightening_limit) = ([], 0);
        if (m_room!.Body is not { } body) then();
        else m_room.Manager.RequestDressUpDressUpList(body.partsId, (list, limit) =>
        {
            (m_dress_up_list, m_lightening_limit) = (list, limit);
            if (!IsDestroyed) then();
        });
    }

    private void setup(DressingRoom room, bool flag_preview)
    {
        m_obj_base.SetActive(true);
        m_animator.Play("CM_SceneIn");
        room.ShowMachine(MenuStatusMain.SceneType.OtherDetail, has_details: true, has_arrows: true);
        room.TurnMachineTo(Definitions.PositionId.CHASSIS);
        if (room.Panel is { } panel)
        {
            panel.OnClickedButtonArrow = onClickedSlotButtonArrow;
            if (flag_preview) panel.OnClickedButtonPreview();
        }
        updateView();
        executeTutorial();
        room.Uncover();
    }

    private void updateView()
    {
        foreach (ButtonEx button in m_button_list) button.IsInteractable = m_room!.Body is not null;
        m_obj_trying.SetActive(MenuPitboxManager.GetDressupListDiffarence(m_room!.Builder?.GetSettingsResult()) is { Count: > 0 });
    }

    private void onClickedSlotButtonArrow()
    {
        m_room!.Cover();
        AskForCuts(m_room.Uncover);
        updateView();
    }

    public void OnClickedButtonLightening() => ToPlates(MenuDressUpLightening.MenuType.Lightening);
    public void OnClickedButtonMesh() => ToPlates(MenuDressUpLightening.MenuType.Mesh);
    public void OnClickedButtonBodyOption() => ToPlates(MenuDressUpLightening.MenuType.BodyOption);
    public void OnClickedButtonColor() => ToItems(MenuDressUpSelectItem.MenuType.Color);
    public void OnClickedButtonSticker() => ToItems(MenuDressUpSelectItem.MenuType.Sticker);

    private void ToPlates(MenuDressUpLightening.MenuType menu) =>
        GoOn(manager => MenuDressUpLightening.ChangeScene(manager, menu, m_dress_up_list, m_lightening_limit, null));
    private void ToItems(MenuDressUpSelectItem.MenuType menu) =>
        GoOn(manager => MenuDressUpSelectItem.ChangeScene(manager, menu, -1, m_dress_up_list, m_lightening_limit, null, null));

    /// <summary>Told once a machine: what is chosen here isn't seen while a second body covers it.</summary>
    private static long s_told_machine_id;

    private void GoOn(Action<MenuPitboxManager> change_scene)
    {
        if (m_room?.Builder is null) return;
        if (MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is { } machine && machine.machineId != s_told_machine_id
            && new VisualBodySetting(machine.machinePartsSettingList).currentVisualSettingInfo.existsVisualSetting)
        {
            s_told_machine_id = machine.machineId;
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_DRESSUP_BELOW_VISUAL_BODY", () => { if (!IsDestroyed) GoOn(change_scene); });
            return;
        }
        m_flag_dressing_room = true;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        change_scene(m_room.Manager);
    }

    public void OnClickedButtonVisualBody()
    {
        if (m_room?.Builder is not null) MenuVisualBody.ChangeScene(m_room.Manager, MenuVisualBody.BackMode.DressUp, null);
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        PitBoxScene.ChangeScene(m_room?.Manager);
    }

    public void OnClickedButtonHelp()
    {
        openSceneWebView(null);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void openSceneWebView(Action? on_finished)
    {
        if (m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.HowToDressUp1) is { } page)
            page.AddFinishedEvent(_ => on_finished?.Invoke());
        else on_finished?.Invoke();
    }

    private void executeTutorial() => MenuTutorialManager.ExecuteTutorial((_, _, _, flag_web_view) =>
    {
        if (IsDestroyed) return;
        if (flag_web_view) openSceneWebView(executeTutorial);
        MenuTutorialManager.ClearTutorial(null);
    });

    private void onClickedButtonAr(MenuPitboxPreview? preview, MachineSetting setting) => m_room!.ToTable(preview, setting, null);

    protected override void OnDestroyed()
    {
        if (m_room is null) return;
        if (!m_flag_dressing_room) MenuDressUpSelectItem.ResetDressupBody(m_room.Builder);
        if (m_room.Panel is { } panel) panel.OnClickedButtonArrow -= onClickedSlotButtonArrow;
        m_room.Leave();
    }
}
