/*
 * Clears the slots of one part after the price in cards has been met, either from the player's
 * stock or with the help of a spare item that is recycled for it. Gather loads the lists and adds
 * the item grid, Setup wires the grid and the panel, and a click there ends in Choose, which sets
 * m_spare. OnClickedButtonReset then compares price and stock and asks for consent, and Clear
 * sends the requests, the sale before the slots. Each way out goes through Return, back to the
 * upgrade list with the parameters this screen was opened with.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

/// <summary>All slots of a part are cleared at once. The cards for it are the player's own; what is missing comes from a spare copy, which
/// is recycled.</summary>
[SceneBehaviour]
public sealed class MenuUpgradeSelectItem : GarageScreen
{
    /// <summary>Below the line that says what to choose.</summary>
    private const float GRID_TOP = 1040;

    [SceneData]
    private Label m_text_how = null!;
    private MenuUpgradeList.ParamInfo m_opening = null!;
    private MenuPitboxSelectItem? m_select_item;
    /// <summary>
    /// Null as long as the player's own cards are to pay alone; Choose is the one place that sets
    /// it.
    /// </summary>
    private ItemInfo? m_spare;

    private protected override SceneID Behind => SceneID.PitboxSelectItem;
    /// <summary>
    /// Looked up anew at each use, so it follows the player's list; callers have to cope with null.
    /// </summary>
    private Item? Part => UserDataHolder.ItemListParts.GetItemDataByInstanceID(m_opening.SelectQivId);

    public static SceneRequest? ChangeScene(MenuUpgradeList.ParamInfo opening) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UpgradeSelectItem, opening);

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Without its opening parameters the screen has no part to work on, so nothing further is
        // asked for.
        if (!needs.Given(arg, out m_opening!))
            return;
        AskForMachine(needs, FindManager(m_opening.Manager));
        needs.Table(UserDataHolder.ItemListCustomizeItem);
        // Put off to a later step because HasCards, which picks the text for an empty grid, counts
        // the cards in the table requested just above.
        needs.Then(() =>
            needs.Scene(
                MenuPitboxSelectItem.AddScene(
                    MenuPitboxSelectItem.SelectType.CustomizeReset,
                    m_opening.SelectQivId,
                    check_list: [],
                    check_active_param: null,
                    m_manager.SortInfoManager,
                    m_manager.QivInfoManager,
                    text_no_item: HasCards ? "TEXT_ID_UI_CLEAR_SLOTS_FREELY" : "TEXT_ID_UI_CLEAR_SLOTS_NO_SPARE",
                    ignore_id_list: // on the table, though not yet saved
                    [.. Current?.machinePartsSettingList.Select(static one => one.parts?.instanceId ?? 0) ?? []]
                )
            )
        );
        needs.Footer(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine)
            {
                on_back = OnClickedButtonClose,
                text_execute = "TEXT_ID_UPGRACE_RESET",
                on_execute = OnClickedButtonReset,
                prev_clicked_change_scene_button = answer =>
                    m_manager.OnPrevClickedChangeSceneButton(answer, "TEXT_ID_CONFIRM_CHANGE_SCENE_EQUIP"),
            }
        );
    }

    protected override void Setup()
    {
        m_select_item = MenuPitboxSelectItem.GetFacade();
        m_select_item.OrNull()?.SetOnClickEvent(OnClickedButtonSelect);
        m_select_item.OrNull()?.SetTop(GRID_TOP);
        TakePanel(MenuStatusMain.SceneType.CustomizeParts, has_preview: false, has_details: false);
        if (Part is { } part)
            Panel?.ChangePartsSetting(
                MenuStatusMain.SceneType.CustomizeParts,
                InfoOf(part),
                item_info_compare: null,
                flag_active: true,
                regulation_details: null,
                regulation_effects: null
            );
        // With enough cards the button works at once; otherwise it waits until Choose has been
        // given a spare.
        CanExecute = HasCards;
        if (HasCards)
            m_text_how.Text = "TEXT_ID_UI_CLEAR_SLOTS_CARDS";
    }

    /// <summary>
    /// One delete card price for each filled slot: a card quantity of 2 and three customizes on the
    /// part make 6. Null when no delete card is found for the part.
    /// </summary>
    private static SimpleItem? CostOf(Item part) =>
        MenuUpgradeList.CardFor(part, CustomizeCardResetType.DELETE) is { } card
            ? new SimpleItem { itemId = card.itemId, quantity = card.quantity * part.customizeList.Count }
            : null;

    private bool HasCards => Part is { } part && CostOf(part) is { } cost && Has(cost);

    /// <summary>
    /// Counts what recycling would bring as if it were owned already. With 4 cards, 1 gained and a
    /// cost of 6, the answer is false.
    /// </summary>
    private static bool Has(SimpleItem cost, int gained = 0) => GetConsumeItemCount(cost.itemId) + gained >= cost.quantity;

    private void OnClickedButtonSelect(ItemInfo info)
    {
        // A second click on the chosen item takes the choice back without a question.
        if (info.InstanceId == m_spare?.InstanceId)
        {
            SoundUtility.PlayMenuSE_TAPCANCEL();
            Choose(spare: null);
            return;
        }
        MenuPitboxManager.CheckConfirmSelectParts(
            MenuPitboxManager.ConfirmType.Recycling,
            "TEXT_ID_RECYCLING_ITEM_CONFIRM",
            info.InstanceId,
            info.ItemId,
            info.Rarity,
            is_chosen =>
            {
                // The answer may come after this screen has gone, and its grid must not be touched
                // then.
                if (is_chosen && !IsDestroyed)
                    Choose(info);
            }
        );
    }

    private void Choose(ItemInfo? spare)
    {
        m_spare = spare;
        DressingIcons.CheckOnly(m_select_item, spare);
        CanExecute = spare is not null || HasCards;
    }

    private void OnClickedButtonReset()
    {
        if (Part is not { } part || CostOf(part) is not { } cost)
            return;
        // Only the yield in the very card that is needed counts; other goods from the recycling
        // don't help. No spare, or no such yield, gives 0.
        int gained = m_spare is null
            ? 0
            : MenuInventoryList
                .getSellItem([m_spare], quantity_list: null, is_storage_list: false)
                ?.Find(one => one.itemId == cost.itemId)
                ?.quantity
                ?? 0;
        string price = TextTable.GetText("TEXT_ID_UI_CLEAR_SLOTS_COST", part.customizeList.Count, GetItemName(cost.itemId), cost.quantity);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The gain is taken off the need first, and the dialog itself subtracts the stock. For a
        // cost of 6, 1 gained and 4 owned it gets 5 and reports 1 missing. With enough cards, a
        // chosen spare goes through the sell list, which shows the price as well; without one a
        // plain yes or no is asked.
        if (!Has(cost, gained))
            MenuUpgradeDialog.openShotageItemDialog(cost.itemId, cost.quantity - gained);
        else if (m_spare is { } spare)
            MenuInventoryList
                .InstantiateSellList([spare], quantity_list: null, () => Clear(spare, part), on_close: null)
                ?.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(price, flag_center: true)));
        else
            InstantiateMessageBoxYesNo(
                price,
                yes =>
                {
                    if (yes && !IsDestroyed)
                        Clear(spare: null, part);
                },
                "TEXT_ID_RESET_CUSTOMIZE"
            )
                ?.WarnOfLoss();
    }

    /// <summary>
    /// Sends the sale, if there is one, and then one delete request per slot. The sale has to come
    /// first, since its cards may be needed to pay for the slots. There is no request for the whole
    /// part, so a failure midway leaves the slots before it cleared.
    /// </summary>
    private void Clear(ItemInfo? spare, Item part)
    {
        // The slot numbers are copied before the first request, so the loop doesn't depend on a
        // list that the answers may change.
        int[] slots = [.. part.customizeList.Select(static one => one.slot)];
        Fetch(
            needs =>
            {
                // A null answer to the sale counts as failure.
                if (spare is not null)
                    needs.Answer(
                        (Action<bool> done) =>
                            m_manager.RequestSellInstanceItem(
                                [new SimpleInstanceItem { instanceItemId = spare.InstanceId, itemId = spare.ItemId }],
                                received => done(received is not null)
                            )
                    );
                // Each deletion is a step of its own. Only true counts as done; null fails just as
                // false does.
                foreach (int slot in slots)
                    needs.Then(() =>
                        needs.Answer(
                            (Action<bool> done) =>
                                m_manager.RequestCustomizeDelete(part.instanceItemId, slot, is_cleared => done(is_cleared == true))
                        )
                    );
            },
            () => InstantiateMessageBoxOk("TEXT_ID_FINISHE_RESET_CUSTOMIZE", Return, "TEXT_ID_RESET_CUSTOMIZE"),
            Return // the player has read why, and sees there which slots are clear
        );
    }

    private void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        Return();
    }

    private void Return() => MenuUpgradeList.ChangeScene(m_opening);
}
