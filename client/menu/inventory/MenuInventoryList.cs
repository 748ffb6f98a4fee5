/*
 * Opens the list and holds the state that its other methods share: manager, list type, tab,
 * caller's record and storage counts. Gather reads the ParamInfo and asks for tables, answers and
 * the grid's scene; Setup then finds that grid, picks the tab and shows the item or ticks that the
 * caller wanted. The list type must be set before anything else is asked for, because footer,
 * tables, counts and grid all depend on it. Storage counts come from the move's own info or from
 * the server, and a failed count is repeated quietly from updateView.
 */
using static Tavrin.Client.Menu.MenuPitboxSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>One list of the player's items, to look at, open, recycle, store or feed into another part. Other screens send the player here
/// for a moment.</summary>
[SceneBehaviour]
public sealed partial class MenuInventoryList : MenuScreen
{
    private MenuPitboxManager? m_manager;
    private MenuPitboxSelectItem? m_select_item;
    private TabType m_select_tab_type = TabType.Invalid;
    private ListType m_select_item_type = ListType.Invalid;

    /// <summary>What the caller asked for.</summary>
    private int m_default_select_category = -1;
    /// <summary>
    /// An object, because callers hand in records of different types; the way back is found by
    /// testing for them.
    /// </summary>
    private object? m_prev_manager;
    /// <summary>
    /// Parts in storage and the room there. A maximum of 0 means not counted, and updateView hides
    /// the numbers.
    /// </summary>
    private int m_storage_count,
        m_storage_count_max;
    /// <summary>
    /// True while a repeated count is under way, so that redraws in the meantime don't send more.
    /// </summary>
    private bool m_is_counting_again;
    /// <summary>
    /// Kept from Gather, since Setup needs its tab and item once the grid exists.
    /// </summary>
    private ParamInfo m_opening = new();

    private bool MovesBetweenPlaces => m_select_item_type is ListType.InventoryGarageOut or ListType.InventoryGarageIn;

    /// <summary>
    /// Used both to ask for the grid's scene and to find the grid in Setup, so the list type has to
    /// give the same size at both times.
    /// </summary>
    private MenuPitboxSelectItem.ListType GridSize =>
        m_select_item_type is ListType.InventoryQiv or ListType.InventoryGarageOut or ListType.InventoryGarageIn
            ? MenuPitboxSelectItem.ListType.Normal
            : MenuPitboxSelectItem.ListType.Large;

    protected override void Gather(Needs needs, object?[] arg)
    {
        m_opening = arg.Read<ParamInfo>();
        m_manager = m_opening.PitboxManager;
        m_prev_manager = m_opening.PrevManager;
        m_select_item_type = m_opening.ListType;
        m_default_select_category = m_opening.SelectCategory;
        // A caller without a manager gets the one that the machine panel holds, or else a new one.
        // Either way it is tied to the panel if it has none yet.
        if (m_manager is null)
        {
            var panel = MenuPitboxMachineSlot.GetFacade();
            m_manager = panel?.Manager ?? MenuPitboxManager.Instantiate();
            if (m_manager.MachineSlot == null)
                m_manager.MachineSlot = panel;
        }
        m_manager.SceneObject = m_scene_object;
        m_manager.SetupBgm(true);
        MenuPitboxMachineSlot.GetFacade()?.Hide();
        // FooterLook reads the list type, so this can't come before it is set.
        needs.Footer(FooterLook);
        AskForList(needs);
    }

    protected override void OnDestroyed() => MenuTutorialManager.DestoryArrow();

    /// <summary>
    /// Things may have changed while another scene was in front, so the grid is updated along with
    /// the counts.
    /// </summary>
    [CalledOnSceneFront]
    private void OnFront() => updateView(true);

    private void AskForList(Needs needs)
    {
        MenuPitboxManager manager = m_manager!;
        if (m_select_item_type is ListType.InventoryQiv or ListType.InventoryGarageOut)
            needs.Answer((Action done) => MenuUtility.SetupPartsInstanceIdRentalBody(m_scene_object, done));
        needs.Table(TablesOf(m_select_item_type));
        CountStorage(needs, manager);
        m_scene_object.IsFrontOf = GetSceneId(GridSize);
        // Order counts here: AddGrid hands the grid the QivInfoManager and the category, so both
        // are set up before it is called.
        needs.Then(() =>
        {
            FindPartsOfMachines();
            setupCategory();
            needs.Scene(AddGrid(manager));
        });
    }

    /// <summary>Machines are built elsewhere, too.</summary>
    private void FindPartsOfMachines()
    {
        // Marked as dirty first, so that SetupQivInfo doesn't settle for what it already knows.
        m_manager?.QivInfoManager?.IsDirtyQivInfo = true;
        m_manager?.QivInfoManager?.SetupQivInfo();
    }

    /// <summary>
    /// Machines and parts are needed by all lists, then one group by type. The evolution items are
    /// the fallback, so InventoryQiv and StyleLvOverLimit get them too. A storage is added if one
    /// is found for the current garage number.
    /// </summary>
    private List<UserDataBase> TablesOf(ListType type)
    {
        List<UserDataBase> tables = [UserDataHolder.MachineList, UserDataHolder.ItemListParts];
        if (IsOpenGroup(type))
            tables.Add(UserDataHolder.ItemListUnopenedParts);
        else if (type == ListType.InventoryConsume)
            tables.Add(UserDataHolder.ItemListConsumeItem);
        else if (type == ListType.InventoryTool)
            tables.AddRange([UserDataHolder.ItemListKeyItem, UserDataHolder.ItemListCustomizeItem]);
        else
            tables.Add(UserDataHolder.ItemListEvolution);
        if (UserDataHolder.StorageItemListStock.Get(GetGarageNumber()) is { } storage)
            tables.Add(storage);
        return tables;
    }

    /// <summary>A move between places knows their numbers; otherwise the server is asked for all storages together.</summary>
    private void CountStorage(Needs needs, MenuPitboxManager manager)
    {
        if (MovesBetweenPlaces)
        {
            // Taking out counts the chosen storage, putting in counts the other one, where the
            // parts would go. Without info both numbers become 0.
            MenuInventoryGarageTop.GarageInfo? storage =
                m_select_item_type == ListType.InventoryGarageOut ? GetSelectGarageInfo() : GetOtherGarageInfo();
            m_storage_count = storage?.GarageCurrentCount ?? 0;
            m_storage_count_max = storage?.GarageMaxCount ?? 0;
        }
        else
            needs.Answer((Action done) => CountAllStorages(manager, done));
    }

    /// <summary>
    /// No answer gives 0 and 0, which updateView takes as not counted. done is called in that case
    /// too, so whoever waits for it goes on.
    /// </summary>
    private HTTPConnection? CountAllStorages(MenuPitboxManager manager, Action done) =>
        manager.RequestStorageCount(storages =>
        {
            m_storage_count = storages?.Sum(static one => one.quantity) ?? 0;
            m_storage_count_max = storages?.Sum(static one => one.maxQuantity) ?? 0;
            done();
        });

    /// <summary>The server refused to count: it is asked again whenever the player does something here, and he isn't told of it.</summary>
    private void CountStorageAgain()
    {
        // One count at a time, and none for a move between places, whose numbers come from
        // GarageInfo.
        if (m_is_counting_again || MovesBetweenPlaces || m_manager is not { } manager)
            return;
        m_is_counting_again = true;
        HTTPConnection? call = CountAllStorages(manager, () =>
        {
            m_is_counting_again = false;
            // A redraw after another failure would find the maximum still 0 and ask again at once,
            // without end. So after a failure it waits for the next redraw from elsewhere.
            if (m_storage_count_max > 0 && !IsDestroyed)
                updateView();
        });
        call?.AskInPassing();
        call?.IsRefresh = true;
    }

    /// <summary>
    /// Turns the list type into what the grid is to show. InventoryGarageIn shares the type of
    /// InventoryQiv, as parts to be stored are picked from the same inventory. StyleLvOverLimit
    /// alone passes a callback, which turns this list to the unopened parts.
    /// </summary>
    private SceneRequest? AddGrid(MenuPitboxManager manager) =>
        AddScene(
            m_select_item_type switch
            {
                ListType.InventoryQiv or ListType.InventoryGarageIn => SelectType.InventoryQiv,
                ListType.InventoryConsume => SelectType.InventoryConsume,
                ListType.InventoryTool => SelectType.InventoryTool,
                ListType.InventoryEvolution => SelectType.InventoryEvolution,
                ListType.InventoryGarageOut => SelectType.InventoryGarage,
                ListType.StyleLvOverLimit => SelectType.StyleAttribute,
                _ => SelectType.InventoryUnopened,
            },
            m_select_category_type,
            check_list: null,
            check_active_param: null,
            manager.SortInfoManager,
            manager.QivInfoManager,
            GridSize,
            m_select_item_type == ListType.StyleLvOverLimit ? () => changeListType(ListType.SubInventoryUnopened) : null,
            text_no_item: m_select_item_type switch
            {
                ListType.StyleLvOverLimit => "TEXT_ID_STYLE_LV_OVER_LIMIT_NO_ITEM",
                ListType.InventoryGarageOut => "TEXT_ID_UI_STORAGE_EMPTY",
                _ => NOTHING_YET,
            },
            regulation_details: manager.GetRacePartsRegulationList(),
            regulation_effects: manager.GetRaceEffectRegulationList(),
            parts_use_counts: manager.GetPartsUseCountList(),
            garage_number: GetGarageNumber(),
            ignore_id_list: getIgnoreIdList(),
            style: getTargetStyleMaster()
        );

    protected override void Setup()
    {
        // The grid comes first, because changeTabType redraws, and the steps after it talk to the
        // grid.
        m_select_item = GetFacade(list_type: GridSize);
        changeTabType(m_opening.TabType);
        ShowTabs();
        m_select_item?.SetOnClickEvent(OnClickedButtonIcon);
        m_select_item
            ?.GetComponentInChildren<ListKeeper>(includeInactive: true)
            ?.Say(
                m_select_item_type == ListType.StyleLvOverLimit ? "TEXT_ID_UI_KEEPER_STYLE_LIMIT"
                : ListsParts ? "TEXT_ID_UI_KEEPER_PARTS"
                : "TEXT_ID_UI_KEEPER_SUPPLIES"
            );
        // Ids start at 1, so 0 means that no item was asked for. Otherwise the details wait for
        // the scene's entry animation, and nothing is shown if the grid doesn't have the item.
        if (m_opening.SelectId < 1)
            updateViewSubMenu(null);
        else
            MenuUtility.WaitAnimation(m_animator, "CM_SceneIn", 0, () =>
            {
                if (m_select_item?.GetItemInfo(m_opening.SelectId, m_opening.Rarity) is not { } item)
                    return;
                m_select_item.Choose(item);
                setupStatus(item);
                m_manager?.OpenKeptPartTab(m_status);
            });
        // Has to follow changeTabType, which clears the selection and would take these ticks away.
        // If something was ticked, the grid is updated with both flags so that it shows.
        bool has_chosen = Preselect();
        updateView(has_chosen, has_chosen);
        MenuUtility.WaitCount(2, () =>
        {
            if (!IsDestroyed)
                executeTutorial();
        }); // the icons come with the next frame
    }
}
