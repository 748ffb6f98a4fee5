/*
 * Lets the player try one item or part at a time on the model, and keeps what is shown apart from
 * what is stored. Gather first puts back what an earlier screen had tried, then reads m_select_id
 * and m_select_id_backup and opens the item list with the choice checked. A tap goes through
 * changeSelectId, which changes the model and then the choice; the execute key goes to ExecuteItem
 * or executeBodyOption. Lights and drivers follow instance ids and the rest item ids, so most
 * steps ask IsBodyOption first.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Client.Menu;

/// <summary>Sprays, stickers, meshes, lights or drivers to choose from. A tap shows one on the machine; the main key makes it
/// stay.</summary>
[SceneBehaviour]
public sealed partial class MenuDressUpSelectItem : DressingScreen
{
    /// <summary>
    /// The first three index s_kinds, so their order must match that table.
    /// </summary>
    public enum MenuType
    {
        Mesh,
        Color,
        Sticker,
        Led,
        Doll,
        Num,
    }

    /// <summary>What the screen opens with; the shop and the inventory keep it to open this screen again.</summary>
    /// <param name="SelectSlotIndex">Which cut a mesh is for.</param>
    /// <param name="DressUpRoom">What the model wore that wasn't applied.</param>
    /// <param name="Tried">What was chosen, as an item or, of lights and drivers, by instance.</param>
    public sealed record ParamInfo(
        MenuPitboxManager? Manager,
        MenuType MenuType,
        int SelectSlotIndex,
        List<DressUp>? DressUpList,
        int LighteningLimit,
        List<MachineDressUp>? DressUpRoom,
        VisualBodyManager? VBManager,
        long Tried = 0
    );

    [SceneData]
    private TextTableText m_text_title = null!;

    [SceneData]
    private Label m_text_choice = null!;

    private ParamInfo? m_given;
    private MenuPitboxSelectItem? m_select_item;

    /// <summary>What the model shows and what the server has: items by their id, lights and drivers by instance; 0 = none, or as from the
    /// box.</summary>
    private long m_select_id,
        m_select_id_backup;

    /// <summary>
    /// Usable only after Gather has set m_given; before that, reading it throws.
    /// </summary>
    private MenuType Menu => m_given!.MenuType;
    private protected override SceneID Behind => SceneID.PitboxSelectItem;
    private protected override VisualBodyManager? Look => m_given!.VBManager;
    /// <summary>
    /// Only a light or driver counts as being tried. Sprays, stickers and meshes that aren't
    /// applied yet give false.
    /// </summary>
    private protected override bool IsTrying => IsBodyOption && m_select_id != m_select_id_backup;
    private bool IsBodyOption => Menu is MenuType.Led or MenuType.Doll;
    private int Position => Menu == MenuType.Led ? BODY_OPTION_LED : BODY_OPTION_DRIVER;
    /// <summary>
    /// Reads the model at the moment of the call, so take it before anything is reset. With a
    /// visual body manager no tried items are recorded, and ChangeDressup does nothing with a null
    /// list.
    /// </summary>
    private ParamInfo WayBack =>
        m_given! with
        {
            DressUpRoom = Look is null ? MenuPitboxManager.GetDressupListDiffarence(Builder?.GetSettingsResult().DeepClone()) : null,
        };

    public static SceneRequest? ChangeScene(
        MenuPitboxManager? manager,
        MenuType menu_type,
        int slot_index,
        List<DressUp>? dress_up_list,
        int lightening_limit,
        List<MachineDressUp>? dress_up_room,
        VisualBodyManager? visual_body_manager
    ) => ChangeScene(new ParamInfo(manager, menu_type, slot_index, dress_up_list, lightening_limit, dress_up_room, visual_body_manager));

    /// <summary>
    /// Null when there is no active scene object to change from.
    /// </summary>
    public static SceneRequest? ChangeScene(ParamInfo opening) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.DressUpSelectItem, opening);

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Opened without a ParamInfo, the screen falls back to colours, with slot -1 and a limit
        // of 0 so that no cut is meant.
        ParamInfo opening =
            arg.FirstOrDefault() as ParamInfo
            ?? new ParamInfo(
                Manager: null,
                MenuType.Color,
                SelectSlotIndex: -1,
                DressUpList: null,
                LighteningLimit: 0,
                DressUpRoom: null,
                VBManager: null
            );
        AskForDressing(needs, opening.Manager);
        m_given = opening with { Manager = m_manager };
        // Runs as a later step, since it reads the machine that AskForDressing asks for.
        needs.Then(() =>
        {
            // Has to come before FindWornItem, which reads the tried item off the model; the other
            // way round, the list would open with the stored item checked.
            ChangeDressup(Builder, m_given.DressUpRoom);
            if (IsBodyOption)
            {
                // Both start equal, so nothing counts as tried until changeSelectId succeeds.
                m_select_id = m_select_id_backup = Builder?.GetPartsSetting(Position)?.parts?.instanceId ?? 0;
                // The part may no longer be in the player's list on coming back from the
                // inventory; then the fitted one stays chosen.
                if (UserDataHolder.ItemListParts.GetItemDataByInstanceID(m_given.Tried) is not null)
                    changeSelectId(m_given.Tried);
            }
            else
            {
                FindWornItem();
                needs.Then(PhotographWorn());
            }
            // Added after the choice is known, because the list is given the id to check. A choice
            // of 0 checks nothing.
            needs.Scene(
                MenuPitboxSelectItem.AddScene(
                    IsBodyOption ? MenuPitboxSelectItem.SelectType.InventoryQiv : MenuPitboxSelectItem.SelectType.DressUp,
                    IsBodyOption ? ConvertPostionIdToPositionCategoryIndex(Position) : Kind.SubCategory,
                    m_select_id > 0 ? [m_select_id] : [],
                    check_active_param: null,
                    m_manager.SortInfoManager,
                    m_manager.QivInfoManager,
                    on_unopened_parts_button: IsBodyOption ? OnClickedButtonInventory : null,
                    text_no_item: IsBodyOption ? "TEXT_ID_UI_NO_BODY_OPTION" : MenuPitboxSelectItem.NOTHING_YET
                )
            );
        });
        needs.Footer(() =>
            new(Footer.TopModeButtonType.Machine)
            {
                on_back = OnClickedButtonClose,
                text_execute = IsBodyOption ? "TEXT_ID_EQUIP_PARTS" : Kind.Execute,
                on_execute = OnClickedButtonExecute,
                text_sub = IsBodyOption ? "TEXT_ID_REMOVE_PARTS" : "",
                on_sub = IsBodyOption ? OnClickedButtonRemove : null,
                prev_clicked_change_scene_button = onPrevClickedChangeSceneButton,
            }
        );
    }

    protected override void Setup()
    {
        m_select_item = MenuPitboxSelectItem.GetFacade();
        m_select_item.OrNull()?.SetOnClickEvent(OnClickedButtonSelect);
        m_text_title.text = IsBodyOption ? "TEXT_ID_POSITION_" + Position : Kind.Title;
        ShowMachine(MenuStatusMain.SceneType.OtherDetail);
        // The lights are shown at the rear; GoBack turns the machine to the chassis again.
        if (Menu == MenuType.Led)
            TurnMachineTo(REAR_PLATE);
        if (Menu == MenuType.Mesh)
            TurnMachineToCut(m_given!.SelectSlotIndex);
        updateView();
    }

    private void updateView()
    {
        // For a light or driver the choice is an instance, so its item id is looked up for the
        // name. An instance that isn't found, or 0, gives item id 0.
        int item_id = IsBodyOption ? UserDataHolder.ItemListParts.GetItemDataByInstanceID(m_select_id)?.itemId ?? 0 : (int)m_select_id;
        m_text_choice.Text = GetItemName(item_id) ?? "";
        // With part 7 stored, choosing 7 leaves the key off and 9 turns it on. An item already
        // applied keeps the key on but pale, so that pressing it can bring up ExecuteItem's
        // explanation.
        CanExecute = m_select_id > 0 && (!IsBodyOption || IsTrying);
        if (IsBodyOption)
            CanRemove = m_select_id > 0;
        else
            Footer.GetFacade()?.IsExecuteButtonPale = IsApplied;
    }

    [CalledOnSceneFront]
    private void OnFront() => m_select_item.OrNull()?.UpdateView();

    private void OnClickedButtonSelect(ItemInfo info)
    {
        long id = IsBodyOption ? info.InstanceId : info.ItemId;
        // A second tap on the same entry must not dress the model again or play the sound.
        if (id == m_select_id)
            return;
        // Must come before the model changes, as this is the "before" picture for the cut-in. A
        // photo already taken is kept, so trying A and then going back to the stored item doesn't
        // replace it.
        if (!IsBodyOption && m_select_id == m_select_id_backup)
            m_before ??= Photograph();
        // The model didn't take the part, so the check mark and texts stay with the old choice.
        if (!changeSelectId(id))
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Setting_Common_Decide);
        DressingIcons.CheckOnly(m_select_item, info);
        updateView();
    }

    /// <summary>
    /// The choice moves only after the model has changed. Items report no failure, so only a light
    /// or driver can give false here.
    /// </summary>
    private bool changeSelectId(long id)
    {
        if (!IsBodyOption)
            Wear(Builder, DressUpType, (int)id);
        else if (!changeBodyOption(id))
            return false;
        m_select_id = id;
        return true;
    }

    private void OnClickedButtonExecute()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // 0 means there is nothing to apply. Taking a part off also ends at 0, which is why
        // OnClickedButtonRemove calls executeBodyOption itself.
        if (m_select_id < 1)
            return;
        if (IsBodyOption)
            executeBodyOption();
        else
            ExecuteItem();
    }

    // Ways out. A light or driver that was only tried always comes off; colours stay for the next dress-up screen.

    private void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // Sets both the model and m_select_id back. Done before GoBack, so the options screen
        // finds the stored part on the machine.
        if (IsBodyOption)
            changeSelectId(m_select_id_backup);
        GoBack();
    }

    private void GoBack()
    {
        List<DressUp>? list = m_given!.DressUpList;
        int limit = m_given.LighteningLimit;
        if (Menu == MenuType.Led)
            TurnMachineTo(CHASSIS);
        // Colours and stickers were opened from the dress-up top, while meshes and body options
        // return to their column of plates, with the same list and limit.
        if (Menu is MenuType.Color or MenuType.Sticker)
            MenuDressUpTop.ChangeScene(m_manager, list, limit);
        else
            MenuDressUpLightening.ChangeScene(
                m_manager,
                IsBodyOption ? MenuDressUpLightening.MenuType.BodyOption : MenuDressUpLightening.MenuType.Mesh,
                list,
                limit,
                Look
            );
    }

    private void onPrevClickedChangeSceneButton(Action<bool> on_finished)
    {
        // Unlike the back key, this way leaves the dress-up screens, so tried colours come off too
        // before EndLook gets the callback.
        applyBackupData();
        EndLook(on_finished);
    }

    private void applyBackupData()
    {
        // Puts back only colours, stickers and meshes; a light or driver is a part at its own
        // position and needs the second step.
        ResetDressupBody(Builder);
        if (IsBodyOption)
            changeSelectId(m_select_id_backup);
    }
}
