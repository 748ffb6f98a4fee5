/*
 * Shows the status panel for the item picked in the grid and handles the ways that lead out of it.
 * setupStatus makes the panel when it is first needed and afterwards refills or hides it, while
 * OnUpdate clears it once the shown part has left the player's list. The ways to the exchange shop
 * and the world first ask if there are ticks, then let m_manager decide whether the scene may
 * change. They and the way to the team's body hand over the list type, tab and item, so that the
 * list can be found again as it was left.
 */
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

// What is told of one item, and the ways that lead on from it.
public sealed partial class MenuInventoryList
{
    [SceneData]
    private RectTransform m_obj_status = null!;

    private MenuStatusMain? m_status;
    private ItemInfo? m_marked;
    /// <summary>
    /// The last part that OnUpdate has dealt with. The panel is still active while it fades out,
    /// and without this id the same loss would be handled again in the next frames.
    /// </summary>
    private long m_gone_part;

    /// <summary>
    /// Invalid means that this list type has no status panel; setupStatus then hides one left from
    /// another type. Types not named here are treated as lists of unopened items.
    /// </summary>
    private MenuStatusMain.SceneType StatusType =>
        m_select_item_type switch
        {
            ListType.InventoryQiv or ListType.StyleLvOverLimit => m_select_tab_type == TabType.Detail
                ? MenuStatusMain.SceneType.TuneUpSelectParts
                : MenuStatusMain.SceneType.InventryParts,
            ListType.InventoryConsume or ListType.InventoryTool or ListType.InventoryEvolution or ListType.DressUp => MenuStatusMain
                .SceneType
                .Invalid,
            ListType.InventoryGarageOut => MenuStatusMain.SceneType.GarageParts,
            ListType.InventoryGarageIn => MenuStatusMain.SceneType.InventryParts,
            _ => MenuStatusMain.SceneType.InventryUnopend,
        };

    /// <summary>
    /// With null the panel is hidden. The submenu and the mark are brought up to date first,
    /// because they must follow the item even when the method returns early.
    /// </summary>
    private void setupStatus(ItemInfo? item)
    {
        updateViewSubMenu(item);
        MarkShown(item);
        MenuStatusMain.SceneType type = StatusType;
        bool is_shown = item is not null && type != MenuStatusMain.SceneType.Invalid;
        // who ticks many wants to see the grid
        if (m_select_tab_type != TabType.Detail && m_status.OrNull()?.GameObject.ActiveSelf != true)
            return;
        if (m_status.OrNull() is not { } status)
        {
            if (!is_shown)
                return;
            var arg = new MenuStatusMain.Arg(type, item, item_info_compare: null, m_obj_status)
            {
                RegulationDetails = m_manager?.GetRacePartsRegulationList(),
                RegulationEffects = m_manager?.GetRaceEffectRegulationList(),
                PartsUseCounts = m_manager?.GetPartsUseCountList(),
            };
            // The item is read from the panel at the moment of the click. The panel is reused for
            // other items, so the one captured here would soon be out of date.
            arg.OnEvolutionItem.AddListener(wanted =>
            {
                if (m_status.OrNull()?.ItemInfo is { } shown)
                    onClickedButtonEvolutionItem(wanted.type, wanted.param1, wanted.param2, shown);
            });
            m_status = MenuStatusMain.Instantiate(arg);
            m_status?.OnClickedButtonTab(0);
            return;
        }
        if (!is_shown)
        {
            if (status.GameObject.ActiveSelf)
                status.SetActiveAnimation(false, on_finished: null);
            return;
        }
        status.ChangeSceneType(type);
        status.ChangeInfo(item);
        // Only a panel that was hidden starts again at the first tab; one in view keeps the tab
        // the player is reading.
        if (!status.GameObject.ActiveSelf)
            status.OnClickedButtonTab(0);
        status.SetActiveAnimation(true, on_finished: null);
    }

    /// <summary>Two parts of a kind look the same: a mark says which of them is told of.</summary>
    private void MarkShown(ItemInfo? item)
    {
        // Stored before the test, so it is right even where no mark is drawn.
        m_marked = item;
        if (
            m_select_item_type != ListType.InventoryQiv && !IsOpenGroup(m_select_item_type)
            || m_select_tab_type != TabType.Detail
            || m_select_item.OrNull() is not { } grid
        )
            return;
        // Marks are cleared before the new one is set, so that at most one item carries it. An
        // item without an icon can't show the change by itself, hence the redraw.
        grid.SetAllFlagCheck(false);
        item?.SetFlagCheck(true);
        if (item is { Icon: null })
            grid.UpdateView();
    }

    /// <summary>What is told of may have been used up on another device, as a refusal shows.</summary>
    protected override void OnUpdate()
    {
        // Acts only when the parts list is synchronized: during a reload a part may be missing
        // that the player still has. Items without an instance id are left alone, as they can't be
        // looked up this way.
        if (
            m_select_item_type != ListType.InventoryQiv
            || m_select_tab_type != TabType.Detail
            || m_status.OrNull() is not { GameObject.ActiveSelf: true, ItemInfo: { InstanceId: > 0 } shown }
            || shown.InstanceId == m_gone_part
            || !GameData.UserDataHolder.ItemListParts.IsSynchronized()
            || GetItemDataParts(shown.InstanceId) is not null
        )
            return;
        m_gone_part = shown.InstanceId;
        setupStatus(null);
        Relist();
    }

    private void onClickedButtonIconDetail(ItemInfo item)
    {
        var arg = new MenuInventoryInfo.Arg(MenuInventoryInfo.InfoType.Inventory, item);
        // Declared before the listener because the listener closes the panel, while the panel can
        // only be made from the finished arg. It closes only if the scene really changes; after a
        // refusal it stays open.
        MenuInventoryInfo? panel = null;
        arg.OnEvolutionItem.AddListener(wanted => onClickedButtonEvolutionItem(wanted.type, wanted.param1, wanted.param2, item, goes =>
            {
                if (goes)
                    panel.OrNull()?.OnClickedButtonClose();
            }));
        panel = MenuInventoryInfo.Instantiate(arg);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    // To where an evolution item can be had

    private void onClickedButtonEvolutionItem(
        EvolutionAvailableItemObtainType type,
        int param1,
        int param2,
        ItemInfo item,
        Action<bool>? on_finished = null
    )
    {
        // The ticks don't travel to the other scene, so the player is asked only when there are
        // some to lose.
        if (m_select_info_list.Count == 0)
            Go();
        else
            InstantiateMessageBoxYesNo("TEXT_ID_CONFIRM_CHANGE_SCENE_SELECT_INFO", yes =>
            {
                if (yes)
                    Go();
            });

        void Go()
        {
            if (m_manager is null)
                on_finished?.Invoke(false);
            else
                m_manager.OnPrevClickedChangeSceneButton(
                    goes =>
                    {
                        // The tab of the status panel is handed to the manager only once leaving
                        // is certain, and before the scene changes.
                        if (goes)
                            m_manager.KeepPartTab(m_status);
                        // The type decides what the numbers mean: for the exchange shop param1 is
                        // the campaign and param2 is not used, for the world they are map and
                        // stage.
                        if (goes && type == EvolutionAvailableItemObtainType.ExchangeShop)
                            ToExchangeShop(param1, item);
                        else if (goes)
                            ToWorld(param1, param2, item);
                        on_finished?.Invoke(goes);
                    },
                    "TEXT_ID_CONFIRM_CHANGE_SCENE_EQUIP"
                );
        }
    }

    /// <summary>
    /// An owned part is named by its instance id alone, so instance 81234 gives SelectId 81234 and
    /// Rarity 0. An item without an instance, say id 5003 of rarity 5, gives 5003 and 5, since its
    /// id doesn't tell the rarity.
    /// </summary>
    private void ToExchangeShop(int campaign, ItemInfo item) =>
        WaysOfParts.ToExchangeShop(
            SceneID.InventoryList,
            new ParamInfo
            {
                PitboxManager = m_manager,
                ListType = m_select_item_type,
                TabType = m_select_tab_type,
                SelectCategory = IsByKind ? m_select_category_type : ConvertPositionCategoryIndexToPostionId(m_select_category_type),
                SelectId = item.InstanceId > 0 ? item.InstanceId : item.ItemId,
                Rarity = item.InstanceId > 0 ? 0 : item.Rarity,
                PrevManager = m_prev_manager,
            },
            campaign
        );

    /// <summary>
    /// Names the item in the same way as ToExchangeShop, but list type and tab go as plain numbers
    /// and no category goes along.
    /// </summary>
    private void ToWorld(int map, int stage, ItemInfo item)
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        WaysOfParts.ToWorld(
            new MenuWorldManager.PrevSceneInfo
            {
                SceneId = SceneID.InventoryList,
                PitboxManager = m_manager,
                SelectType = (int)m_select_item_type,
                SelectTab = (int)m_select_tab_type,
                PrevManager = m_prev_manager,
                SelectId = item.InstanceId > 0 ? item.InstanceId : item.ItemId,
                Rarity = item.InstanceId > 0 ? 0 : item.Rarity,
            },
            map,
            stage
        );
    }

    // The team's body

    private void OnRentalBodyButton() => WaitSynchronizeUserInfo(m_scene_object, flag_set_dirty: false, () =>
        {
            // Checked only after the user info has been synchronized, since the team may have
            // changed. Below 1 there is no team; if the lock on the team button has already
            // answered, the message is left out.
            if (GameData.UserDataHolder.UserInfo.Body.myTeamId < 1)
            {
                if (!MenuTutorialManager.OnClickedButtonLock(Protocol.Definitions.Button.HOME_TEAM)) // there are no teams to join yet
                    InstantiateMessageBoxOk("TEXT_ID_TEAM_NO_RENTALBODY");
                return;
            }
            // A hidden panel may still hold its last item, so only a visible one counts. Without
            // one, body is null and the id handed over for the return is 0.
            ItemInfo? body = m_status.OrNull() is { GameObject.ActiveSelf: true } status ? status.ItemInfo : null;
            var bodies = new MenuTeamRentalBodyManager(MenuTeamManager.GetInstance())
            {
                selfBodyItem = MenuUtility.GetItemDataParts(PartsInstanceIdRentalBody), // the one that is lent, if no other is shown
            };
            bodies.SetSelfBodyItemFromItemInfo(body);
            bodies.SetBackInventoryList(
                m_manager,
                new MenuTeamRentalBodyManager.BackMenuInventoryListParam
                {
                    listType = m_select_item_type,
                    tabType = m_select_tab_type,
                    selectCategoryType = ConvertPositionCategoryIndexToPostionId(m_select_category_type),
                    selectDetailId = body?.InstanceId ?? 0,
                    prevManager = m_prev_manager,
                    selectItemInfo = body,
                }
            );
            MenuTeamRentalBodySelectItem.ChangeScene(bodies);
        });
}
