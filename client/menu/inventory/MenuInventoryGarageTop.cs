/*
 * Opens the screen for moving parts, prepares its data and leads back to where the player came
 * from. ChangeScene packs its arguments into an Opening, which Gather unpacks before asking for
 * the missing parts of a build, the storage counts and the player's table. Setup then relies on
 * those answers: it chooses the missing parts that a storage has, counts the places, reports the
 * parts found nowhere and draws the view. m_move_info holds the places, choices and entrance
 * throughout, and GoBack uses its entrance to pick the next scene.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

/// <summary>Moves parts between the player's list and one storage, both ways at once. A build whose parts lie in a storage sends the player
/// here to fetch them.</summary>
[SceneBehaviour]
public sealed partial class MenuInventoryGarageTop : MenuScreen
{
    /// <summary>
    /// Carries the arguments of ChangeScene to Gather as one object.
    /// </summary>
    private sealed record Opening
    {
        public MenuPitboxManager? Manager { get; init; }
        public MoveInfo MoveInfo { get; init; } = new();

        /// <summary>Parts of a build that aren't in the player's list.</summary>
        public List<PartsPresetData> LostParts { get; init; } = [];
    }

    private MenuPitboxManager? m_manager;
    private MoveInfo m_move_info = new();
    /// <summary>
    /// A copy of what the caller gave. ChooseLostParts takes out what it finds, so afterwards it
    /// holds the parts that no storage has.
    /// </summary>
    private List<PartsPresetData> m_lost_parts_list = [];
    /// <summary>
    /// The last counts the server gave; a failed request leaves them in place.
    /// </summary>
    private List<StorageInfo> m_storage_info_list = [];

    /// <summary>
    /// Without a move_info the screen starts with the player's parts facing the free storage. A
    /// caller that wants another way back, or to keep earlier choices, has to pass its own.
    /// </summary>
    public static SceneRequest? ChangeScene(
        MenuPitboxManager? manager,
        MoveInfo? move_info = null,
        List<PartsPresetData>? lost_parts_list = null
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.ChangeScene(
                SceneID.InventoryGarageTop,
                new Opening
                {
                    Manager = manager,
                    MoveInfo = move_info ?? new MoveInfo(),
                    LostParts = lost_parts_list ?? [],
                }
            );

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        MenuPitboxManager manager = m_manager = opening.Manager ?? MenuPitboxManager.Instantiate();
        m_move_info = opening.MoveInfo;
        m_lost_parts_list = [.. opening.LostParts];
        manager.SceneObject = m_scene_object;
        manager.SetupBgm(true);
        // Entries without a positive instance id can't be looked up and are left out of the
        // request. They stay in m_lost_parts_list.
        List<long> lost = [.. m_lost_parts_list.Select(static part => part.instanceItemId).Where(static id => id > 0)];
        if (lost.Count > 0)
            needs.Answer((Action<bool> done) => manager.RequestStorageExist(lost, found =>
                    {
                        // The found items go into the local storage tables because ChooseLostParts
                        // looks there during Setup. An empty answer counts as success, null as
                        // failure.
                        foreach (StorageItem item in found ?? [])
                            MenuUtility.SetItemDataStorage(Copy(item), item.storageNumber);
                        done(found is not null);
                    }));
        AskForCounts(needs);
        needs.Table(UserDataHolder.ItemListParts);
        needs.Footer(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine)
            {
                on_back = OnClickedButtonClose,
                text_execute = "TEXT_ID_EXECUTE_GARAGE",
                on_execute = OnClickedButtonExecute,
            }
        );
    }

    /// <summary>
    /// Used for opening the screen and again after a refused move. Null reports failure and keeps
    /// the earlier counts.
    /// </summary>
    private void AskForCounts(Needs needs) =>
        needs.Answer(
            (Action<bool> done) =>
                m_manager!.RequestStorageCount(counts =>
                {
                    m_storage_info_list = counts ?? m_storage_info_list;
                    done(counts is not null);
                })
        );

    /// <summary>
    /// Names the tables to be read again: the player's own and that of the storage concerned, which
    /// OfType leaves out if there is none. Recounting comes before drawing because it also drops
    /// chosen parts that are gone.
    /// </summary>
    private void SeeWhatIsLeft(int storage) =>
        SeeWhatIsLeft(
            [UserDataHolder.ItemListParts, .. new[] { UserDataHolder.StorageItemListStock.Get(storage) }.OfType<UserDataBase>()],
            () =>
            {
                CountPlaces();
                UpdateView();
            },
            AskForCounts
        );

    /// <summary>
    /// The storage tables take Item, so the fields are carried over one by one. The storage number
    /// has no place in it and is passed to SetItemDataStorage separately. A field added to both
    /// records has to be added here as well.
    /// </summary>
    private static Item Copy(StorageItem item) =>
        new()
        {
            itemId = item.itemId,
            rarity = item.rarity,
            instanceItemId = item.instanceItemId,
            status = item.status,
            lockQuantity = item.lockQuantity,
            quantity = item.quantity,
            obtainTime = item.obtainTime,
            recyclePrice = item.recyclePrice,
            limitedTime = item.limitedTime,
            baseRarity = item.baseRarity,
            evolutionLevel = item.evolutionLevel,
            dressUpList = item.dressUpList,
            customizeList = item.customizeList,
            bodySkillList = item.bodySkillList,
            awakeningSkillList = item.awakeningSkillList,
        };

    protected override void Setup()
    {
        MenuPitboxManager manager = m_manager!;
        manager.QivInfoManager?.SetupQivInfo();
        // Comes first because it settles which parts are chosen and which are truly missing.
        // CountPlaces then checks the choices against the tables, and UpdateView needs both
        // results.
        ChooseLostParts(manager);
        CountPlaces();
        if (m_lost_parts_list.Count > 0)
            TellOfLostParts();
        UpdateView();
    }

    /// <summary>What a storage has is chosen there; the first such storage is shown.</summary>
    private void ChooseLostParts(MenuPitboxManager manager)
    {
        GarageInfo? first = null;
        // Goes through the storages in the order of GarageTypeInfoList: free, 1, 2. The inner loop
        // runs over a copy because found parts are removed from the list on the way.
        foreach (GarageInfo storage in m_move_info.GarageInfoList.Where(static place => place.GarageType == GarageType.Garage))
        foreach (PartsPresetData lost in m_lost_parts_list.ToArray())
        {
            if (MenuUtility.GetItemDataStorage(lost.instanceItemId, storage.GarageNumber) is not { } item)
                continue;
            (storage.PartsList ??= []).Add(
                new MenuUtility.ItemInfo(
                    item.instanceItemId,
                    item.itemId,
                    item.rarity,
                    pit: -1,
                    MenuUtility.GetAwakenedSkillRank(item),
                    flag_check: false,
                    MenuUtility.GetIconPartsBanType(
                        item,
                        manager.GetRacePartsRegulationList(),
                        manager.GetRaceEffectRegulationList(),
                        manager.GetPartsUseCountList()
                    )
                )
            );
            // Once found, a part isn't looked for in the next storage, so it is chosen in one
            // place at most.
            m_lost_parts_list.Remove(lost);
            // With several parts found in one storage, the position of the last one stays.
            storage.PickedPosition = lost.positionId;
            first ??= storage;
        }
        // If parts lie in storages 1 and 2, both keep their choice and storage 1 is shown on the
        // right. Should it already be on the left, the sides are swapped.
        if (first is not null)
            m_move_info.ChangeGarageType(ListType.ListTo, first);
    }

    /// <summary>
    /// The player's parts are counted from the local table against a fixed limit, the storages from
    /// the server's counts. A storage without an entry gets 0 of 0, so a move that would add to it
    /// is refused for lack of room.
    /// </summary>
    private void CountPlaces()
    {
        foreach (GarageInfo place in m_move_info.GarageInfoList)
        {
            StorageInfo? storage =
                place.GarageType == GarageType.Garage ? m_storage_info_list.Find(one => one.storageNumber == place.GarageNumber) : null;
            (place.GarageCurrentCount, place.GarageMaxCount) =
                place.GarageType == GarageType.ItemListParts
                    ? (UserDataHolder.ItemListParts.Count(), MAX_QUANTITY_OF_INSTANCE_ITEM_QIV)
                    : (storage?.quantity ?? 0, storage?.maxQuantity ?? 0);
            // A choice can outlive its part, for instance while the player was in the item list.
            // Dropping it here keeps it out of the counts and the request.
            place.ForgetLost();
        }
    }

    private void TellOfLostParts()
    {
        if (
            MenuUtility.InstantiateSelectDialog(
                "TEXT_ID_TITLE_CAUTION_LOST_PARTS",
                "TEXT_ID_CLOSE",
                on_execute: null,
                text_sub: "",
                on_sub: null
            )
            is not { } dialog
        )
            return;
        // The warning text goes in before the list, so it is still there if no list can be made.
        dialog.AddPartsObj(MenuUtility.InstantiateTextLeftLayout("TEXT_ID_CAUTION_LOST_PARTS"));
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer(Spacer.SpacerType.Large));
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Normal)) is not { } list)
            return;
        dialog.AddPartsObj(list);
        // The plates name positions and not items, hence the instance id of 0: the part itself
        // wasn't found.
        foreach (PartsPresetData lost in m_lost_parts_list)
            if (
                QivPlate.Instantiate(
                    new QivPlate.Arg(
                        instance_id: 0,
                        pit: -1,
                        lost.positionId,
                        parent: null,
                        text_button: "",
                        text_status: "",
                        is_active_icon: true,
                        flag_position_name_detail: true
                    )
                ) is
                { } plate
            )
                list.AddPlateObj(plate.GameObject);
    }

    public void OnClickedButtonClose()
    {
        GoBack();
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);
    }

    /// <summary>
    /// The same way out as the close button, without its sound.
    /// </summary>
    protected override bool TakeWayBack()
    {
        GoBack();
        return true;
    }

    /// <summary>
    /// The entrance was fixed when the MoveInfo was made or filled by the caller. Num and Invalid
    /// have no case and lead nowhere.
    /// </summary>
    private void GoBack()
    {
        switch (m_move_info.EntranceType)
        {
            case EntranceType.InventoryTop:
                MenuInventoryTop.ChangeScene(m_manager);
                break;
            case EntranceType.InventorPartsList:
                // Taken by type and not by side, since the player may have swapped the sides. What
                // is no longer in the player's list is dropped before the choice goes back to the
                // item list; after a completed move there is none left.
                GarageInfo? own = m_move_info.GetGarageInfo(GarageType.ItemListParts, 0);
                own?.ForgetLost();
                MenuInventoryList.ChangeScene(
                    new MenuInventoryList.ParamInfo
                    {
                        PitboxManager = m_manager,
                        TabType = MenuInventoryList.TabType.GotoGarage,
                        ListType = MenuInventoryList.ListType.InventoryQiv,
                        SelectCategory = own?.PickedPosition ?? -1,
                        Chosen = own?.PartsList,
                    }
                );
                break;
            case EntranceType.Setting:
                MenuTuneUpSetting.ChangeScene(m_manager);
                break;
            case EntranceType.Preset:
                MenuPresetQiv.ChangeScene(m_manager);
                break;
            // The race entrances need their own manager, kept in PrevManager during the visit. One
            // of another type becomes null through the cast.
            case EntranceType.RaceEntry:
                MenuRaceSelectMachine.ChangeScene(m_move_info.PrevManager as MenuRaceSelectManager);
                break;
            case EntranceType.RacePvpEntry:
                MenuPvpRaceSelectMachine.ChangeScene(m_move_info.PrevManager as MenuPvpManager);
                break;
        }
    }

    public void OnClickedButtonHelp()
    {
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.InventoryGarage);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
