using System.Collections;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

/// <summary>The player's bodies, or chassis, to be worn for their looks. A tap tries one on.</summary>
[SceneBehaviour]
public sealed class MenuVisualBodySelectItem : Component
{
    public sealed record Argument(VisualBodyManager visual_body_manager, MenuPitboxManager manager, int visualPositionId);

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator m_animator = null!;
    [SceneData] private TextTableText m_item_name_text = null!;

    private DressingRoom? m_room;
    private VisualBodyManager m_visual_body_manager = null!;
    private VisualBodySettingInfo m_entered_visual_body_setting_info = null!;
    private MenuPitboxSelectItem? m_select_item;
    private int m_visual_position_id;
    private bool m_is_trying;

    private int targetPositionId => m_visual_position_id == PositionId.VISUAL_BODY ? PositionId.BODY : PositionId.CHASSIS;
    private VisualBodySettingInfo Choice => m_visual_body_manager.visualBodySetting.currentVisualSettingInfo;
    private bool settingChangedFromEntered => Choice.IsDifferent(m_entered_visual_body_setting_info);

    public static SceneRequest? ChangeScene(MenuPitboxManager manager, VisualBodyManager visual_body_manager, int visual_position_id) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.VisualBodySelectItem,
        new Argument(visual_body_manager, manager, visual_position_id));

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        if (arg is not [Argument given, ..]) return;
        m_room = new DressingRoom(scene_obj, given.manager, OnClickedButtonAr);
        (m_visual_body_manager, m_visual_position_id) = (given.visual_body_manager, given.visualPositionId);
        m_entered_visual_body_setting_info = new(Choice);
        m_obj_base.SetActive(false);
        StartRoutine(LoadWait(m_room));
    }

    private IEnumerator LoadWait(DressingRoom room)
    {
        yield return room.Gather(SceneID.PitboxSelectItem);
        List<long> worn = [.. new[] { Choice.vchassis, Choice.vbody }.OfType<MachineParts>().Select(static parts => parts.instanceId)];
        var kind = targetPositionId == PositionId.BODY ? MenuPitboxSelectItem.SelectType.VisualBody
            : MenuPitboxSelectItem.SelectType.VisualChassis;
        SceneRequest? grid = MenuPitboxSelectItem.AddScene(kind, ConvertPostionIdToPositionCategoryIndex(targetPositionId), worn,
            [targetPositionId], room.Manager.SortInfoManager,
            room.Manager.QivInfoManager, on_unopened_parts_button: OnClickedButtonInventory,
            regulation_details: room.Manager.GetRacePartsRegulationList());
        while (grid is { isDone: false }) yield return null;
        m_select_item = MenuPitboxSelectItem.GetFacade();
        m_select_item.OrNull()?.SetOnClickEvent(OnClickedButtonSelect);
        room.SetKeys(new(Footer.TopModeButtonType.Machine)
        {
            on_back = OnClickedButtonClose, text_execute = "TEXT_ID_VISUALBODY_SELECT_BUTTON", on_execute = OnClickedButtonOK,
            prev_clicked_change_scene_button = OnPrevClickedChangeSceneButton,
        });
        room.ShowMachine(MenuStatusMain.SceneType.OtherDetail, has_details: false);
        m_item_name_text.text = "TEXT_ID_POSITION_" + m_visual_position_id;
        m_obj_base.SetActive(true);
        m_animator.Play("CM_SceneIn");
        UpdateView();
        room.Uncover();
    }

    private void UpdateView() => m_room!.CanExecute = settingChangedFromEntered;

    private void OnClickedButtonSelect(ItemInfo info)
    {
        if (m_is_trying || GetMachineParts(UserDataHolder.ItemListParts.GetItemDataByInstanceID(info.InstanceId)) is not { } parts) return;
        m_is_trying = true;
        m_visual_body_manager.ChangeVisualParts(true, targetPositionId, parts, is_equipped =>
        {
            m_is_trying = false;
            if (!is_equipped || IsDestroyed) return;
            DressingRoom.CheckOnly(m_select_item, info);
            UpdateView();
        });
    }

    private void OnClickedButtonOK()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (settingChangedFromEntered) m_visual_body_manager.SaveVisualBody(GoBack);
        else GoBack();
    }

    private void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (!settingChangedFromEntered) GoBack();
        else InstantiateMessageBoxYesNo("TEXT_ID_CONFIRM_CHANGE_SCENE_VISUAL_EQUIP", drops =>
        {
            if (!drops) return;
            m_room!.Cover();
            m_visual_body_manager.visualBodySetting.UpdateCurrentVisualSettingInfo(m_entered_visual_body_setting_info);
            m_visual_body_manager.UpdateMachineSlot(GoBack);
        });
    }

    private void GoBack() => MenuVisualBody.ChangeScene(m_room!.Manager, MenuVisualBody.BackMode.None, m_visual_body_manager);
    private void OnPrevClickedChangeSceneButton(Action<bool> on_finished) => m_room!.EndLook(m_visual_body_manager, on_finished);
    private void OnClickedButtonAr(MenuPitboxPreview? preview, MachineSetting setting) =>
        m_room!.ToTable(preview, setting, m_visual_body_manager);

    private void OnClickedButtonInventory()
    {
        MenuInventoryList.ChangeScene(m_room!.Manager, MenuInventoryList.TabType.Open, MenuInventoryList.ListType.VisualBody,
            targetPositionId,
            prev_manager: new Argument(m_visual_body_manager, m_room.Manager, m_visual_position_id));
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
    }

    protected override void OnDestroyed() => m_room?.Leave();
}
