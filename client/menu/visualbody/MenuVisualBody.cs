using System.Collections;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

/// <summary>The body and chassis that a machine wears only for their looks.</summary>
[SceneBehaviour]
public sealed class MenuVisualBody : Component
{
    /// <summary>None keeps the way back that the edit began with.</summary>
    public enum BackMode { None, DressUp, MenuTuneUpSetting }

    public sealed record Argument(VisualBodyManager? visual_body_manager, MenuPitboxManager? manager, BackMode backMode);

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator m_animator = null!;
    [SceneData] private ButtonEx m_button_remove = null!;
    [SceneData] private ButtonEx m_button_dress_up = null!;
    [SceneData] private RectTransform m_icon_body_parts_parent = null!;
    [SceneData] private RectTransform m_icon_chassis_parts_parent = null!;
    [SceneData] private Label m_text_body = null!;
    [SceneData] private Label m_text_chassis = null!;

    private DressingRoom? m_room;
    private VisualBodyManager m_visual_body_manager = null!;
    private IconParts m_body_icon_parts = null!, m_chassis_icon_parts = null!;

    private VisualBodySetting Setting => m_visual_body_manager.visualBodySetting;
    private MenuPitboxManager Manager => m_visual_body_manager.pitboxManager;

    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, BackMode back_mode, VisualBodyManager? visual_body_manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.VisualBody, new Argument(visual_body_manager, manager, back_mode));

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        var given = arg.FirstOrDefault() as Argument;
        m_room = new DressingRoom(scene_obj, given?.manager, OnClickedButtonAr);
        m_visual_body_manager = given?.visual_body_manager ?? new VisualBodyManager(m_room.Manager);
        if (given is { backMode: not BackMode.None }) m_visual_body_manager.backMode = given.backMode;
        StartRoutine(Wait(m_room));
    }

    private IEnumerator Wait(DressingRoom room)
    {
        m_obj_base.SetActive(false);
        bool is_rental_body_known = false;
        SetupPartsInstanceIdRentalBody(Manager.SceneObject, () => is_rental_body_known = true);
        yield return room.Gather(SceneID.PitboxMachineSlot);
        while (!is_rental_body_known) yield return null;
        room.ShowMachine(MenuStatusMain.SceneType.OtherDetail, has_details: false);
        room.TurnMachineTo(PositionId.CHASSIS);
        (m_body_icon_parts, m_chassis_icon_parts) =
            (DressingRoom.MakeIcon(m_icon_body_parts_parent), DressingRoom.MakeIcon(m_icon_chassis_parts_parent));
        room.SetKeys(new(Footer.TopModeButtonType.Machine)
        {
            on_back = OnClickedButtonClose, text_execute = "TEXT_ID_VISUALBODY_COMPLETION", on_execute = OnClickedOKButton,
            flag_esc_home = true, prev_clicked_change_scene_button = OnPrevClickedChangeSceneButton,
        });
        m_visual_body_manager.EnterEditVisualBody(OnEntered);
        m_obj_base.SetActive(true);
        m_animator.Play("CM_SceneIn");
        UpdateView();
        MenuTutorialManager.executeTutorial(null);
    }

    private void OnEntered()
    {
        m_room!.Uncover();
        if (!m_visual_body_manager.backFromAR) return;
        m_visual_body_manager.SetBackFromAR(false);
        m_room.Panel?.OnClickedButtonPreview();
    }

    private void UpdateView()
    {
        VisualBodySettingInfo choice = Setting.currentVisualSettingInfo;
        Show(m_body_icon_parts, m_text_body, choice.vbody, PositionId.BODY);
        Show(m_chassis_icon_parts, m_text_chassis, choice.vchassis, PositionId.CHASSIS);
        m_room!.CanExecute = Setting.settingChangedFromInitial;
        m_button_remove.IsInteractable = m_button_dress_up.IsInteractable = choice.existsVisualSetting;

        void Show(IconParts icon, Label name, MachineParts? parts, int position)
        {
            if (!choice.existsVisualSetting) parts = null;
            DressingRoom.ShowPart(icon, parts, position, m_visual_body_manager.GetBanType(parts));
            name.Text = parts is null ? TextTable.GetText("TEXT_ID_UI_LOOK_AS_BUILT") : GetItemName(parts.partsId) ?? "";
        }
    }

    private void OnClickedOKButton() => m_visual_body_manager.SaveVisualBody(UpdateView);

    public void OnClickedItemBodyIconParts() => Pick(PositionId.VISUAL_BODY);
    public void OnClickedItemChassisIconParts() => Pick(PositionId.VISUAL_CHASSIS);

    private void Pick(int visual_position)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuVisualBodySelectItem.ChangeScene(Manager, m_visual_body_manager, visual_position);
    }

    public void OnRemoveButton()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Setting_Remove_Part);
        Setting.UpdateCurrentVisualSettingInfo(new VisualBodySettingInfo());
        m_visual_body_manager.UpdateMachineSlot(null);
        UpdateView();
    }

    public void OnDressUpButton()
    {
        if (Setting.currentVisualSettingInfo.vbody is not { } body) return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Options are saved one by one, onto a second body that the server must have by then.
        if (Setting.settingChangedFromInitial) m_visual_body_manager.SaveVisualBody(Open);
        else Open();

        void Open() => Manager.RequestDressUpDressUpList(body.partsId, (list, limit) =>
            MenuDressUpLightening.ChangeScene(Manager, MenuDressUpLightening.MenuType.BodyOption, list, limit, m_visual_body_manager));
    }

    public void OnClickedButtonClose() => Leave("TEXT_ID_VISUALBODY_CAUTION_DESCRIPTION", goes => { if (goes) ExecuteBack(); });
    private void OnPrevClickedChangeSceneButton(Action<bool> on_finished) => Leave("TEXT_ID_CONFIRM_CHANGE_SCENE_VISUAL_BODY", on_finished);

    private void Leave(string question, Action<bool> on_finished)
    {
        if (Setting.settingChangedFromInitial) InstantiateMessageBoxYesNo(question, Answered);
        else Answered(true);

        void Answered(bool goes)
        {
            if (goes) m_room!.EndLook(m_visual_body_manager, on_finished);
            else on_finished(false);
        }
    }

    private void ExecuteBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (m_visual_body_manager.backMode == BackMode.MenuTuneUpSetting) MenuTuneUpSetting.ChangeScene(Manager);
        else MenuDressUpTop.ChangeScene(null, null, 0, false);
    }

    private void OnClickedButtonAr(MenuPitboxPreview? preview, MachineSetting setting) =>
        m_room!.ToTable(preview, setting, m_visual_body_manager);

    protected override void OnDestroyed() => m_room?.Leave();
}
