/*
 * Lets the player pick the body he lends, take the lent one back, or leave without a change.
 * Gather receives the manager from the calling screen, restores the choice it kept and adds the
 * pitbox list as a further scene; Setup then hooks the list's clicks and builds the status view.
 * Clicks and the remove button change only selectedBodyItem, and the footer follows it through
 * UpdateKeys. The server hears of the choice when OK is pressed, and selfBodyItem is written once
 * it has agreed. Return leads out by the manager's backMode.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using BackMode = Tavrin.Client.Menu.MenuTeamRentalBodyManager.BackMode;

namespace Tavrin.Client.Menu;

/// <summary>The choice of the body that the player lends to the team, or of none.</summary>
[SceneBehaviour]
public sealed class MenuTeamRentalBodySelectItem : MenuScreen
{
    [SceneData]
    private RectTransform m_obj_info = null!;
    private readonly MenuPitboxManager m_pitbox_manager = MenuPitboxManager.Instantiate();
    /// <summary>
    /// Set in Gather, before anything here reads it; the other methods rely on it not being null.
    /// </summary>
    private MenuTeamRentalBodyManager m_team_rentalbody_manager = null!;
    private MenuStatusMain? m_status;
    private MenuPitboxSelectItem? m_select_item;

    /// <summary>None takes the body back.</summary>
    private Item? selectedBodyItem;

    /// <summary>
    /// Compares instance ids, so two nulls count as equal: nothing lent and nothing chosen is no
    /// change. With 7 lent, choosing 7 gives false, and choosing 9 or removing the body gives true.
    /// </summary>
    private bool settingChangedFromEntered => selectedBodyItem?.instanceItemId != m_team_rentalbody_manager.selfBodyItem?.instanceItemId;

    /// <summary>
    /// The manager travels as the first scene argument, where Gather looks for it. The result is
    /// null when no scene object is active.
    /// </summary>
    public static SceneRequest? ChangeScene(MenuTeamRentalBodyManager? manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamRentalBodySelectItem, manager);

    protected override void Gather(Needs needs, object?[] arg)
    {
        m_pitbox_manager.SceneObject = m_scene_object;
        m_scene_object.IsFrontOf = SceneID.PitboxSelectItem;
        // A missing argument or one of another type leads to a new manager, so the field is filled
        // either way.
        m_team_rentalbody_manager = arg.FirstOrDefault() as MenuTeamRentalBodyManager ?? new(MenuTeamManager.GetInstance());
        // Takes up what OpenInventory left with KeepChoice, so a visit to the inventory needn't
        // cost the player his choice.
        selectedBodyItem = m_team_rentalbody_manager.TakeChoice();
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListParts, UserDataHolder.ItemListUnopenedParts);
        // Not earlier: the grid of the list that the player comes from would be taken for this one's.
        needs.Then(() =>
            needs.Scene(
                MenuPitboxSelectItem.AddScene(
                    MenuPitboxSelectItem.SelectType.RentalBody,
                    select_category: 0,
                    selectedBodyItem is null ? [] : [selectedBodyItem.instanceItemId],
                    [Definitions.PositionId.BODY],
                    m_pitbox_manager.SortInfoManager,
                    m_pitbox_manager.QivInfoManager,
                    on_unopened_parts_button: OpenInventory
                )
            )
        );
        // The remove button only empties the choice; it is OK that sends it, be it a body or none.
        needs.Footer(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race)
            {
                on_back = OnClickedButtonBack,
                text_execute = "TEXT_ID_OK",
                on_execute = OnClickedButtonExecute,
                text_sub = "TEXT_ID_REMOVE_PARTS",
                on_sub = OnClickedButtonRemove,
            }
        );
    }

    protected override void Setup()
    {
        // The list is added as a scene in Gather, so it can be fetched only now, and may still be
        // null.
        m_select_item = MenuPitboxSelectItem.GetFacade();
        m_select_item?.SetOnClickEvent(OnSelected);
        if (m_team_rentalbody_manager.backMenuInventoryListParam?.selectItemInfo is { } chosen)
            Check(chosen.InstanceId);
        m_status = MenuStatusMain.Instantiate(
            new MenuStatusMain.Arg(
                MenuStatusMain.SceneType.RegistRentalBody,
                MenuTeamRentalBodyManager.GetItemToItemInfo(selectedBodyItem, flag_check: true),
                item_info_compare: null,
                m_obj_info
            )
        );
        m_status?.OnClickedButtonTab(0);
        UpdateKeys();
    }

    /// <summary>
    /// Has to run after each change of selectedBodyItem. Remove needs a choice; OK needs a choice
    /// or a lent body. With 7 lent and the choice removed, OK stays on and will delete the loan;
    /// with neither, there is nothing to send and it is off.
    /// </summary>
    private void UpdateKeys()
    {
        if (Footer.GetFacade() is not { } footer)
            return;
        footer.SubButtonInteractable = selectedBodyItem is not null;
        footer.ExecuteButtonInteractable = (selectedBodyItem ?? m_team_rentalbody_manager.selfBodyItem) is not null;
    }

    /// <summary>
    /// Clears all ticks before it sets one, so at most one body is ticked. An id of 0 only clears,
    /// which is how the remove button uses it. The choice itself isn't touched here.
    /// </summary>
    private void Check(long instance_id)
    {
        m_select_item.OrNull()?.SetAllFlagCheck(false);
        if (instance_id > 0)
            m_select_item.OrNull()?.GetItemInfo(instance_id, 0)?.SetFlagCheck(true);
    }

    private void OnSelected(MenuUtility.ItemInfo? info)
    {
        if (info is null)
            return;
        // The list hands over display info only; the request needs the item's own record, which is
        // found by its instance id.
        selectedBodyItem = UserDataHolder.ItemListParts.GetItemDataByInstanceID(info.InstanceId);
        m_status.OrNull()?.ChangeInfo(info);
        Check(info.InstanceId);
        UpdateKeys();
    }

    private void OnClickedButtonRemove()
    {
        selectedBodyItem = null;
        Check(0);
        m_status.OrNull()?.OnClickedButtonTab(0);
        m_status.OrNull()?.ChangeInfo((MenuUtility.ItemInfo?)null);
        UpdateKeys();
    }

    /// <summary>
    /// A chosen body is set and confirmed with a message before the screen is left; no choice means
    /// the loan is deleted, and the player leaves without a message.
    /// </summary>
    private void OnClickedButtonExecute()
    {
        if (selectedBodyItem is { } body)
            Send(Api.TeamRentalSet, new() { instanceItemId = body.instanceItemId, itemId = body.itemId }, () =>
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TEAMREPAIR_RENTAL_DECISION", Return)
            );
        else
            Send(Api.TeamRentalDelete, new(), Return);
    }

    /// <summary>What has failed isn't told as done: the player stays and can try again.</summary>
    private void Send<TRequest, T>(Command<TRequest, T> command, TRequest request, Action after)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        HTTPConnection call = m_scene_object.HTTPRequest(command, request);
        call.OnSuccess.AddListener(_ =>
        {
            // Written before after() runs, so the screen that Return opens already finds the new
            // loan in the manager.
            m_team_rentalbody_manager.selfBodyItem = selectedBodyItem;
            // 0 stands for no lent body.
            MenuUtility.PartsInstanceIdRentalBody = selectedBodyItem?.instanceItemId ?? 0;
            after();
        });
        call.OnError.AddListener(failed =>
        {
            // Done for each failure, since the cached user data may no longer match the server's,
            // his team above all.
            UserDataHolder.UserInfo.SetDirty();
            if (failed.Result != ErrorCode.GAME_TEAM_DOES_NOT_USER_HAS_JOINING_TEAM)
                return;
            // He has just read that he is no longer in the team: the list of its bodies would only say it again.
            if (m_team_rentalbody_manager.backMode == BackMode.None)
                MenuTeamTop.ChangeScene(m_team_rentalbody_manager.menuTeamManager, flag_auto_home: false);
            else
                Return();
        });
    }

    private void OpenInventory()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        // Must come before the change of scene: the choice lives only in this screen's field, and
        // Gather takes it back from the manager.
        m_team_rentalbody_manager.KeepChoice(selectedBodyItem);
        MenuInventoryList.ChangeScene(
            m_pitbox_manager,
            MenuInventoryList.TabType.Open,
            MenuInventoryList.ListType.TeamRentalBodySelectItem,
            Definitions.PositionId.BODY,
            detail_id: 0,
            detail_rarity: 0,
            m_team_rentalbody_manager
        );
    }

    public void OnClickedButtonHelp() => m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.RentalBody);

    /// <summary>
    /// Leaving sends nothing, so a changed choice would be lost; that is why it asks first. On "no"
    /// the player stays with his choice.
    /// </summary>
    private void OnClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (settingChangedFromEntered)
            MenuUtility
                .InstantiateMessageBoxYesNo("TEXT_ID_TEAMREPAIR_RENTAL_CONFIRM", yes =>
                {
                    if (yes)
                        Return();
                })
                ?.WarnOfLoss();
        else
            Return();
    }

    /// <summary>
    /// Used after success, on back and after some failures, so it neither sends nor stores
    /// anything.
    /// </summary>
    private void Return()
    {
        switch (m_team_rentalbody_manager.backMode)
        {
            case BackMode.MenuTuneUpSettingList:
                MenuTuneUpSettingList.ChangeScene(m_team_rentalbody_manager.backPitboxManager, Definitions.PositionId.BODY);
                break;
            // Without the stored list parameters the inventory couldn't be reopened at its old
            // place, so the case doesn't match and the default is taken.
            case BackMode.MenuInventoryList when m_team_rentalbody_manager.backMenuInventoryListParam is { } list:
                MenuInventoryList.ChangeScene(
                    m_team_rentalbody_manager.backPitboxManager,
                    list.tabType,
                    list.listType,
                    list.selectCategoryType,
                    list.selectDetailId,
                    detail_rarity: 0,
                    list.prevManager
                );
                break;
            default:
                // Also the way out for BackMode.None.
                MenuTeamRentalBody.ChangeScene(m_team_rentalbody_manager, team_manager: null);
                break;
        }
    }
}
