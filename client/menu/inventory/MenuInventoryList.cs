using System.Collections;
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuPitboxSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>One list of the player's items, to look at, open, recycle, store or feed into another part. Other screens send the player here for a moment.</summary>
[SceneBehaviour]
public sealed partial class MenuInventoryList : Component
{
    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator? m_animator;

    private SceneObject m_scene_object = null!;
    private MenuPitboxManager? m_manager;
    private MenuPitboxSelectItem? m_select_item;
    private Footer? m_footer;
    private TabType m_select_tab_type = TabType.Invalid;
    private ListType m_select_item_type = ListType.Invalid;
    /// <summary>What the caller asked for.</summary>
    private int m_default_select_category = -1;
    private object? m_prev_manager;
    private int m_storage_count, m_storage_count_max;
    private bool m_has_storage_counts;

    private MenuPitboxSelectItem.ListType GridSize => m_select_item_type is ListType.InventoryQiv or ListType.InventoryGarageOut or ListType.InventoryGarageIn ? MenuPitboxSelectItem.ListType.Normal : MenuPitboxSelectItem.ListType.Large;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        TabType tab = TabType.Detail;
        (long id, int rarity) detail = default;
        if (arg.Length > 6)
        {
            m_manager = arg[0] as MenuPitboxManager;
            tab = arg[1] as TabType? ?? tab;
            m_select_item_type = arg[2] as ListType? ?? m_select_item_type;
            m_default_select_category = arg[3] as int? ?? m_default_select_category;
            detail = (arg[4] as long? ?? 0, arg[5] as int? ?? 0);
            m_prev_manager = arg[6];
        }
        if (m_manager is null)
        {
            MenuPitboxMachineSlot? panel = MenuPitboxMachineSlot.GetFacade();
            m_manager = panel?.Manager ?? MenuPitboxManager.Instantiate();
            if (m_manager.MachineSlot == null) m_manager.MachineSlot = panel;
        }
        m_manager.SceneObject = scene_obj;
        m_manager.SetupBgm(true);
        MenuPitboxMachineSlot.GetFacade()?.Hide();
        StartRoutine(wait(tab, detail.id, detail.rarity));
    }

    protected override void OnDestroyed() => MenuTutorialManager.DestoryArrow();

    [CalledOnSceneFront]
    private void OnFront() => updateView(true, false);

    private IEnumerator wait(TabType tab_type, long detail_id, int detail_rarity)
    {
        if (m_manager is not { } manager) yield break;
        using var cover = new TouchCoverScope(SceneID.InventoryList);
        m_obj_base.SetActive(false);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        bool has_rental_body = true;
        if (m_select_item_type is ListType.InventoryQiv or ListType.InventoryGarageOut)
        {
            has_rental_body = false;
            MenuUtility.SetupPartsInstanceIdRentalBody(m_scene_object, () => has_rental_body = true);
        }
        List<UserDataBase> tables = TablesOf(m_select_item_type);
        m_has_storage_counts = false;
        CountStorage(manager);
        m_scene_object.IsFrontOf = GetSceneId(GridSize);
        SceneRequest? footer = Footer.AddScene();
        var needs = new Needs(m_scene_object);
        needs.Table(tables);
        needs.Until(() => has_rental_body);
        needs.Until(() => m_has_storage_counts);
        needs.Scene(footer);
        yield return needs.Wait();
        if (needs.HasFailed) yield break;
        m_footer = Footer.GetFacade();
        if (footer?.LoadedSceneObject is { } bar) bar.IsFrontOf = SceneID.InventoryList;

        manager.QivInfoManager?.SetupQivInfo();
        setupCategory();
        SceneRequest? grid = AddGrid(manager);
        while (grid is { isDone: false }) yield return null;
        m_select_item = grid is null ? null : GetFacade(list_type: GridSize);
        changeTabType(tab_type);
        setup(detail_id, detail_rarity);
    }

    private List<UserDataBase> TablesOf(ListType type)
    {
        List<UserDataBase> tables = [UserDataHolder.MachineList, UserDataHolder.ItemListParts];
        if (IsOpenGroup(type)) tables.Add(UserDataHolder.ItemListUnopenedParts);
        else if (type == ListType.InventoryConsume) tables.Add(UserDataHolder.ItemListConsumeItem);
        else if (type == ListType.InventoryTool) tables.AddRange([UserDataHolder.ItemListKeyItem, UserDataHolder.ItemListCustomizeItem]);
        else tables.Add(UserDataHolder.ItemListEvolution);
        if (UserDataHolder.StorageItemListStock.Get(GetGarageNumber()) is { } storage) tables.Add(storage);
        return tables;
    }

    /// <summary>A move between places knows their numbers; otherwise the server is asked for all storages together.</summary>
    private void CountStorage(MenuPitboxManager manager)
    {
        if (m_select_item_type is ListType.InventoryGarageOut or ListType.InventoryGarageIn)
        {
            MenuInventoryGarageTop.GarageInfo? storage = m_select_item_type == ListType.InventoryGarageOut ? GetSelectGarageInfo() : GetOtherGarageInfo();
            (m_storage_count, m_storage_count_max, m_has_storage_counts) = (storage?.GarageCurrentCount ?? 0, storage?.GarageMaxCount ?? 0, true);
        }
        else manager.RequestStorageCount(storages =>
            (m_storage_count, m_storage_count_max, m_has_storage_counts) = (storages?.Sum(static one => one.quantity) ?? 0, storages?.Sum(static one => one.maxQuantity) ?? 0, true));
    }

    private SceneRequest? AddGrid(MenuPitboxManager manager) => AddScene(m_select_item_type switch
    {
        ListType.InventoryQiv or ListType.InventoryGarageIn => SelectType.InventoryQiv,
        ListType.InventoryConsume => SelectType.InventoryConsume,
        ListType.InventoryTool => SelectType.InventoryTool,
        ListType.InventoryEvolution => SelectType.InventoryEvolution,
        ListType.InventoryGarageOut => SelectType.InventoryGarage,
        ListType.StyleLvOverLimit => SelectType.StyleAttribute,
        _ => SelectType.InventoryUnopened,
    }, m_select_category_type, null, null, manager.SortInfoManager, manager.QivInfoManager, GridSize, m_select_item_type == ListType.StyleLvOverLimit ? () => changeListType(ListType.SubInventoryUnopened) : null,
        text_no_item: m_select_item_type == ListType.StyleLvOverLimit ? "TEXT_ID_STYLE_LV_OVER_LIMIT_NO_ITEM" : "TEXT_ID_NO_ITEM",
        regulation_details: manager.GetRacePartsRegulationList(), regulation_effects: manager.GetRaceEffectRegulationList(), parts_use_counts: manager.GetPartsUseCountList(), garage_number: GetGarageNumber(),
        ignore_id_list: getIgnoreIdList(), style: getTargetStyleMaster());

    private void setup(long detail_id, int detail_rarity)
    {
        m_obj_base.SetActive(true);
        m_animator.OrNull()?.Play("CM_SceneIn");
        ShowTabs();
        m_select_item?.SetOnClickEvent(OnClickedButtonIcon);
        if (detail_id < 1) updateViewSubMenu(null);
        else MenuUtility.WaitAnimation(m_animator, "CM_SceneIn", 0, () =>
        {
            if (m_select_item?.GetItemInfo(detail_id, detail_rarity) is { } item) setupStatus(item);
        });
        bool has_chosen = Preselect();
        updateView(has_chosen, has_chosen);
        MenuUtility.WaitCount(2, () => { if (!IsDestroyed) executeTutorial(); }); // the icons come with the next frame
    }
}
