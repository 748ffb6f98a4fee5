/*
 * Drives the two lists that share one scroll area: the slots of the part, and the customizes an
 * empty slot can take. changeSelectType swaps them, and the two select methods store the choice,
 * set the footer to match and call updateView, which creates missing plates and refreshes existing
 * ones. The footer buttons and plate buttons open MenuUpgradeDialog, whose callbacks bring the
 * local records up to date, run TakeSlots where slots have changed and select again.
 * m_select_type, m_select_slot and m_select_customize are the state everything here depends on.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Customize;
using Customize = Tavrin.Protocol.Records.Customize;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// The two lists: the slots, and what an empty one can take.
public sealed partial class MenuUpgradeList
{
    /// <summary>
    /// Slots 0 to 5 get the bulk button beside the single one; a higher slot gets only the single
    /// one.
    /// </summary>
    private const int LAST_BULK_SLOT = 5,
        ROOM_FOR_BALLOON = 60;

    /// <summary>
    /// A null result is how an empty slot is recognized throughout; the list holds filled slots
    /// only.
    /// </summary>
    private CustomizeSlot? SlotOf(int slot) => m_customaize_slot_list.Find(one => one.slot == slot);

    /// <summary>
    /// A placeholder for plates and for the bulk dialog. It is not added to m_customaize_slot_list,
    /// so SlotOf still reports the slot as empty.
    /// </summary>
    private static CustomizeSlot Empty(int slot) => new() { slot = slot, customizeId = -1 };

    /// <summary>
    /// Does nothing when the list is already on show. A caller that needs a redraw in that case has
    /// to call updateView itself, as the evolution callback does.
    /// </summary>
    private void changeSelectType(SelectType type)
    {
        if (type == m_select_type)
            return;
        // Each plate is detached before it is destroyed, because the loop ends only when
        // ChildCount falls. PlateAt also finds plates by child index, so a leftover of the other
        // kind would sit in the place of a new one.
        while (m_obj_parent.ChildCount > 0)
        {
            GameObject plate = m_obj_parent.GetChild(0).GameObject;
            plate.Transform.SetParent(null);
            Destroy(plate);
        }
        // Must be set before the select calls below, since they end in updateView, which decides
        // by this field which list to build.
        m_select_type = type;
        m_scroll_rect.NormalizedPosition = System.Numerics.Vector2.One;
        if (type == SelectType.SelectCustomize)
            OnClickedButtonSelectCustomize(m_select_customize);
        else
            OnClickedButtonSelectSlot(m_select_slot, is_update_parts_setting_view: true);
        // The first two entries need no scrolling, and neither does a missing choice, whose index
        // is -1. For the others the wait gives the new plates time to be laid out before their
        // position is read.
        int chosen = type == SelectType.SelectCustomize ? Offered.FindIndex(one => one == m_select_customize) : m_select_slot;
        if (chosen > 1)
            WaitCount(2, () => BringIntoView(chosen));
    }

    /// <summary>The list begins at its top unless the chosen plate lies below the view.</summary>
    private void BringIntoView(int index)
    {
        if (IsDestroyed || index >= m_obj_parent.ChildCount || m_obj_parent.GetChild(index) is not RectTransform plate)
            return;
        // The distance from the top of the content to the lower edge of the plate. With 500 here
        // and a view 400 high, 500 + 60 - 400 = 160 has to lie above the view for the plate and
        // its margin to be visible.
        float bottom = m_obj_parent.Rect.YMax - plate.LocalPosition.Y - plate.Rect.Y;
        m_scroll_rect.HeightAbove = bottom + ROOM_FOR_BALLOON - m_scroll_rect.RectTransform!.Rect.Height;
    }

    /// <summary>
    /// Serves clicks as well as refreshes from code: selecting the same slot again rebuilds footer
    /// and plates, and -1 clears the selection.
    /// </summary>
    public void OnClickedButtonSelectSlot(int slot, bool is_update_parts_setting_view)
    {
        // m_rarity is the number of open slots: with 4, slots 0 to 3 can be filled and an empty
        // slot 4 is refused. A filled slot beyond that number can still be selected.
        if (slot >= m_rarity && SlotOf(slot) is null && m_select_slot >= 0 && m_select_slot != slot)
        {
            InstantiateMessageBoxOk("TEXT_ID_CUSTOMIZE_ERROR_RARITY", flag_error_se: true); // what is chosen stays so
            return;
        }
        // Both fields are set before the footer and the view, which read them. The chosen
        // customize is dropped because what is offered depends on the slot.
        m_select_slot = slot;
        m_select_customize = null;
        if (SlotOf(slot) is { } filled)
        {
            // A slot that has reached its strengthening limit stays selected, but the footer has
            // nothing to execute.
            if (CanStrengthen(filled))
                SetFooter("TEXT_ID_STRENGTHEN", OnClickedButtonUpgrade, "TEXT_ID_STRENGTHEN_BULK", onClickedButtonStrengthenBulk);
            else
                SetFooter(text_execute: "", on_execute: null);
        }
        else if (slot >= 0 && slot < m_rarity)
            SetFooter("TEXT_ID_CUSTOMIZE", () => WithCustomizes(OnClickedButtonCustomize), balloon: EventText);
        else
        {
            // Reached with -1, or with a locked empty slot that the check at the top let through,
            // for example because nothing was selected. Only the locked slot brings up the
            // message.
            m_select_slot = -1;
            if (slot >= 0)
                InstantiateMessageBoxOk("TEXT_ID_CUSTOMIZE_ERROR_RARITY", flag_error_se: true);
            SetFooter(text_execute: "", on_execute: null);
        }
        updateView(is_update_parts_setting_view);
    }

    private static bool CanStrengthen(CustomizeSlot slot) => slot.customizeLevel < StrengthenLimit(StrengthenRows(slot.customizeId));

    /// <summary>Which result is likelier now.</summary>
    private string EventText
    {
        get
        {
            // Only the first event in the list counts; outside its opening time the balloon text
            // is empty.
            if (
                m_customize_event_list.FirstOrDefault() is not { } running
                || !TimeUtility.IsValidTime(running.openedTime, running.closedTime)
            )
                return "";
            // An event without a weight buff falls to the plain success text too.
            string grade = running.customizeWeightUpBuff?.resultId switch
            {
                3 => "TEXT_ID_SUCCESS_SUPER",
                2 => "TEXT_ID_SUCCESS_GREAT",
                _ => "TEXT_ID_SUCCESS",
            };
            return TextTable.GetText("TEXT_ID_SUCCESS_UP_BALLON", TextTable.GetText(grade));
        }
    }

    private void updateView(bool is_update_parts_setting_view)
    {
        if (IsDestroyed)
            return;
        if (is_update_parts_setting_view)
            updatePartsSettingView();
        if (m_select_type == SelectType.SelectSlot)
            updateViewSelectSlot();
        else if (m_select_type == SelectType.SelectCustomize)
            updateViewSelectCustomize();
    }

    /// <summary>
    /// Null tells the caller to create the plate. This works because plates are created in index
    /// order, so child i always belongs to entry i; a negative index is not caught.
    /// </summary>
    private T? PlateAt<T>(int index)
        where T : Component => index < m_obj_parent.ChildCount ? m_obj_parent.GetChild(index).GetComponent<T>() : null;

    private void updateViewSelectSlot()
    {
        m_text_list_name.text = "TEXT_ID_CUSTOMIZE";
        for (int i = 0; i < SLOTS; i++)
        {
            CustomizeSlot slot = SlotOf(i) ?? Empty(i);
            MenuUpgradeSlotPlate? plate = PlateAt<MenuUpgradeSlotPlate>(i);
            // Handlers are attached once, when the plate is created, and they take the slot from
            // the plate's own event argument. Later passes reuse the plate and only call
            // ChangeSlot, which avoids adding a second listener.
            if (plate is null)
            {
                var arg = new MenuUpgradeSlotPlate.Arg(slot, flag_slot_button: false, m_obj_parent)
                {
                    IsEnableDeleteCustomize = true,
                    OnDeleteCustomize = filled => WithCustomizes(() => onClickedButtonDeleteCustomize(filled)),
                    OnResetCustomize = filled => WithCustomizes(() => onClickedButtonCustomizeReset(filled)),
                };
                arg.OnSelected.AddListener(chosen =>
                {
                    SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Press);
                    OnClickedButtonSelectSlot(chosen, is_update_parts_setting_view: false);
                    GoOnWithLesson();
                });
                plate = MenuUpgradeSlotPlate.Instantiate(arg, small_flag: false);
            }
            // The required level is the lowest among the customizes offered for this slot: 20, 10
            // and 30 give 10, and no offers give 0. The detail callback is passed anew on each
            // update so that it refers to the current slot record.
            plate?.ChangeSlot(
                slot,
                i == m_select_slot,
                i >= m_rarity,
                flag_click_event: true,
                _ => MenuStatusMain.ShowCustomizeDetail(slot.customizeId),
                required_level: OfferedFor(i).Select(static one => one.requiredLevel).DefaultIfEmpty(0).Min()
            );
        }
    }

    /// <summary>The last slot has customizes of its own.</summary>
    private List<Customize> OfferedFor(int slot)
    {
        // Until a customize list is present nothing is offered, which also makes the required
        // level of each slot 0.
        if (m_customize_list is null)
            return [];
        // Customizes limited to this slot replace the general ones entirely; those with a negative
        // limitedSlot are offered only if the slot has none of its own.
        List<Customize> own = m_customize_list.FindAll(one => one.limitedSlot == slot);
        return own.Count > 0 ? own : m_customize_list.FindAll(static one => one.limitedSlot < 0);
    }

    private List<Customize> Offered => OfferedFor(m_select_slot);

    private void updateViewSelectCustomize()
    {
        m_text_list_name.text = "TEXT_ID_CUSTOMIZE_LIST";
        List<Customize> offered = Offered;
        for (int i = 0; i < offered.Count; i++)
        {
            Customize customize = offered[i];
            MenuUpgradeCustomizePlate? plate = PlateAt<MenuUpgradeCustomizePlate>(i);
            if (plate is null)
            {
                var arg = new MenuUpgradeCustomizePlate.Arg(customize, flag_selected: false, m_obj_parent, flag_view_customize: false);
                arg.OnSelected.AddListener(chosen =>
                {
                    SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Press);
                    OnClickedButtonSelectCustomize(chosen);
                    GoOnWithLesson();
                });
                plate = MenuUpgradeCustomizePlate.Instantiate(arg, is_small: false);
            }
            // The mark is set by id, so it also holds for another record instance of the same
            // customize.
            plate?.ChangeCustomize(
                customize,
                customize.customizeId == m_select_customize?.customizeId,
                static shown => MenuStatusMain.ShowCustomizeDetail(shown.customizeId),
                flag_tutorial: false
            );
        }
        // Plates beyond the offers are hidden, not destroyed: with 8 plates and 5 offers, children
        // 5 to 7 disappear from view.
        for (int i = offered.Count; i < m_obj_parent.ChildCount; i++)
            m_obj_parent.GetChild(i).GameObject.SetActive(false);
    }

    /// <summary>
    /// The switch has to come first: it puts the scroll position back to the top and creates the
    /// plates that the lesson then scrolls to and points at.
    /// </summary>
    public void OnClickedButtonCustomize()
    {
        changeSelectType(SelectType.SelectCustomize);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        ScrollToLesson();
        GoOnWithLesson();
    }

    /// <summary>
    /// Null means nothing chosen. A customize whose execution limit is used up is treated the same
    /// way, so it is never kept as the choice and no execute handler can act on it.
    /// </summary>
    public void OnClickedButtonSelectCustomize(Customize? customize)
    {
        bool is_usable = customize is not null && (customize.status & STATUS_BIT_NG_EXEC_LIMIT) == 0;
        m_select_customize = is_usable ? customize : null;
        if (m_select_slot <= LAST_BULK_SLOT)
            SetFooter(
                "TEXT_ID_CUSTOMIZE",
                OnClickedButtonExecuteCustomize,
                "TEXT_ID_CUSTOMIZE_BULK",
                onClickedButtonCustomizeBulk,
                EventText
            );
        else
            SetFooter("TEXT_ID_CUSTOMIZE", OnClickedButtonExecuteCustomize, balloon: EventText);
        // Comes after SetFooter, which sets up the buttons being switched off here. The footer
        // stays visible with its texts, but nothing can be executed without a usable choice.
        if (!is_usable && m_footer.IsAlive())
        {
            m_footer.ExecuteButtonInteractable = false;
            m_footer.Sub3ButtonInteractable = false;
        }
        updateView(false);
    }

    // Customizing

    private ParamInfo Context(int slot) =>
        new()
        {
            Manager = m_manager,
            PositionId = m_select_position_id,
            SelectQivId = m_select_qiv_id,
            MenuType = m_menu_type,
            SelectSlot = slot,
            OffersEffects = m_select_type == SelectType.SelectCustomize,
            CustomizeId = m_select_customize?.customizeId ?? 0,
            MachineSettingTuneupDefault = m_machine_setting_tuneup_default,
            MachineSetting = m_manager.MachineSettingBuilder?.GetSettingsResult() ?? m_machine_setting,
        };

    /// <summary>
    /// Checks the kits first and opens the dialog only if they suffice; the dialog's callback then
    /// updates the list.
    /// </summary>
    public void OnClickedButtonExecuteCustomize()
    {
        if (m_select_customize is not { } customize)
            return;
        // The customize taught in the lesson skips the check, so a player without kits is not sent
        // to the shop in the middle of it. Otherwise a single kit in short supply is enough to
        // offer the shop.
        if (
            !IsTaught(Tutorial.CUSTOMIZE, Part, customize.customizeId)
            && customize.consumeItemList.Exists(static kit => GetConsumeItemCount(kit.itemId) < kit.quantity)
        )
        {
            OfferShop(customize.consumeItemList, OnClickedButtonShop);
            return;
        }
        MenuUpgradeDialog.OpenScene(
            m_manager,
            Context(m_select_slot),
            customize,
            m_customize_event_list,
            m_customize_weightup_item_list,
            (slot, is_remodel) =>
            {
                // A null slot means that nothing was customized, so the customize list stays open
                // and is only redrawn.
                if (slot is null)
                {
                    updateView(false);
                    return;
                }
                // The switch selects the slot through SlotOf and redraws from
                // m_customaize_slot_list, so whatever TakeSlots brings in must be there first;
                // otherwise the filled slot would still be handled as empty.
                CountDown(customize, 1);
                TakeSlots();
                changeSelectType(SelectType.SelectSlot);
                // A remodel goes straight on to the reset dialog for the slot just filled, which
                // is still the selected one.
                if (is_remodel)
                    OnClickedButtonCustomizeReset();
                else
                    WhenInFront(() => executeTutorial()); // the next lesson begins with the filled slot
            }
        );
    }

    /// <summary>Names what is missing as the shop sells it, and leads there unless that is sold out.</summary>
    internal static void OfferShop(IEnumerable<SimpleItem> costs, Action to_shop, string text = "TEXT_ID_ATTENTION_CONSUME_ITEM")
    {
        // Costs are added up per item before comparing: entries of 3 and 4 for one item need 7, so
        // holding 5 counts as missing even though each entry alone would be covered. The name
        // shown uses the summed need.
        var missing = costs
            .GroupBy(static cost => cost.itemId, static cost => cost.quantity)
            .Where(static cost => GetConsumeItemCount(cost.Key) < cost.Sum())
            .ToDictionary(static cost => cost.Key, static cost => cost.Sum());
        // A caller can come here with nothing missing; the message then names the kit category in
        // general.
        string what =
            missing.Count > 0
                ? string.Join(", ", missing.Select(static lack => GetTextLack(lack.Key, lack.Value)))
                : GetSubCategoryName(KITS, flag_short: false);
        // The line-up is marked dirty and synchronized before the sold-out test, so that the test
        // does not rely on an earlier state of the shop.
        WaitSynchronize(UserDataHolder.ShopLineUp, flag_set_dirty: true, () =>
        {
            if (MenuShopTop.AreSoldOut(missing.Keys))
                InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_UI_SOLD_OUT_TODAY", what), flag_error_se: true);
            else
                InstantiateMessageBoxYesNo(TextTable.GetText(text, what), yes =>
                {
                    if (yes)
                        to_shop();
                })
                    ?.TakeReturn();
        });
    }

    private const int KITS = Protocol.Definitions.Item.SUB_CATEGORY_CUSTOMIZE_ITEM_CUSTOMIZE_KIT;

    /// <summary>
    /// Keeps the local record in step after a dialog has used the customize. A default limit of
    /// zero or less means uses are not counted; with 3 left, 3 uses bring it to 0 and block further
    /// selection.
    /// </summary>
    private static void CountDown(Customize customize, int times)
    {
        if (customize.defaultExecLimit <= 0)
            return;
        customize.execLimit -= times;
        if (customize.execLimit <= 0)
            customize.status = STATUS_BIT_NG_EXEC_LIMIT;
    }

    private void onClickedButtonCustomizeBulk()
    {
        if (m_select_customize is not { } customize)
            return;
        // Candidates start at the chosen slot and wrap around, leaving out the last slot. With six
        // such slots, slot 4 chosen, 5 open and slot 1 filled, the order is 4, 0, 2, 3, so the
        // chosen slot is served first.
        List<CustomizeSlot> empty =
        [
            .. Enumerable
                .Range(0, SLOTS - 1)
                .Select(i => (i + m_select_slot) % (SLOTS - 1))
                .Where(slot => slot < m_rarity && SlotOf(slot) is null)
                .Select(Empty),
        ];
        MenuUpgradeDialog.OpenScene(
            m_manager,
            Context(m_select_slot),
            customize,
            m_customize_event_list,
            m_customize_weightup_item_list,
            empty,
            slots =>
            {
                if (slots is null)
                {
                    updateView(false);
                    return;
                }
                // One use is counted for each slot the dialog returns, which can differ from the
                // number of candidates handed in.
                CountDown(customize, slots.Count);
                TakeSlots();
                changeSelectType(SelectType.SelectSlot);
            }
        );
    }

    // Cards

    internal static CustomizeResetCardMaster? CardFor(Item? part, int reset_type) =>
        part is null || MasterDataHolder.ItemCategoryGroup?.GetDataFromSubCategory(ItemID.GetSubCategory(part.itemId)) is not { } group
            ? null
            : MasterDataHolder.CustomizeResetCard?.Rows.FirstOrDefault(row =>
                row.categoryGroupId == group.categoryGroupId && row.resetType == reset_type
            );

    /// <summary>
    /// Works on the selected slot and does nothing if it is empty.
    /// </summary>
    public void OnClickedButtonCustomizeReset()
    {
        if (SlotOf(m_select_slot) is { } slot)
            onClickedButtonCustomizeReset(slot);
    }

    private void onClickedButtonCustomizeReset(CustomizeSlot slot)
    {
        // The button on a plate can belong to a slot other than the selected one, so the selection
        // is moved there before the dialog opens over it.
        OnClickedButtonSelectSlot(slot.slot, is_update_parts_setting_view: false);
        MenuUpgradeDialog.OpenScene(
            m_manager,
            Context(slot.slot),
            In(slot),
            m_customize_event_list,
            m_customize_weightup_item_list,
            slot,
            CardFor(Part, CustomizeCardResetType.RESET),
            delete_customize_master: null,
            (answered, is_remodel) =>
            {
                if (answered is null)
                    return;
                // The entry is looked up again by slot number, because the list can have been
                // replaced while the dialog was open. Only the result is taken over; customize and
                // level stay as they are.
                if (SlotOf(answered.slot) is { } own)
                    own.result = answered.result;
                OnClickedButtonSelectSlot(answered.slot, is_update_parts_setting_view: true);
                // A remodel opens the same dialog again on the current entry, and this repeats
                // until the answer comes without one.
                if (is_remodel && SlotOf(answered.slot) is { } again)
                    onClickedButtonCustomizeReset(again);
            }
        );
    }

    /// <summary>
    /// Null when there is no list, or when the filled customize is not among those in it.
    /// </summary>
    private Customize? In(CustomizeSlot slot) => m_customize_list?.Find(one => one.customizeId == slot.customizeId);

    private void onClickedButtonDeleteCustomize(CustomizeSlot slot)
    {
        // Looked up before the dialog opens and kept, so that the callback spends the same card
        // the dialog was given. Here the card goes in as the delete card and the reset card is
        // null, the reverse of the reset call.
        CustomizeResetCardMaster? card = CardFor(Part, CustomizeCardResetType.DELETE);
        OnClickedButtonSelectSlot(slot.slot, is_update_parts_setting_view: false);
        MenuUpgradeDialog.OpenScene(
            m_manager,
            Context(slot.slot),
            In(slot),
            m_customize_event_list,
            [],
            slot,
            reset_card_master: null,
            card,
            (cleared, _) =>
            {
                // Without an answer nothing was deleted, so neither the card nor the slot is
                // touched.
                if (cleared is null || card is null)
                    return;
                MenuUpgradeDialog.Spend(card.itemId, card.quantity);
                // Deleting gives one use back: a limit that was down to 0 becomes 1 and the
                // blocking bit gives way to STATUS_BIT_OK, so the customize can be chosen again.
                if (In(slot) is { } customize)
                {
                    customize.execLimit++;
                    if ((customize.status & STATUS_BIT_NG_EXEC_LIMIT) != 0)
                        customize.status = STATUS_BIT_OK;
                }
                // The effect is removed from the part before TakeSlots and the new selection.
                // SlotOf must no longer find it, so that the footer offers customizing for the
                // emptied slot instead of strengthening.
                if (Part is { } part)
                {
                    part.customizeList.RemoveAll(one => one.slot == cleared.slot);
                    UserDataHolder.ItemListParts.SetDirty(part.itemId);
                }
                TakeSlots();
                OnClickedButtonSelectSlot(cleared.slot, is_update_parts_setting_view: true);
            }
        );
    }

    public void OnClickedButtonReset()
    {
        MenuUpgradeSelectItem.ChangeScene(Context(m_select_slot));
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    // Other ways

    public void OnClickedButtonEvolution() =>
        InstantiateEvolutionDialog(
            ShownPart,
            m_manager,
            on_execute: null,
            evolved =>
            {
                // Null means no evolution took place. The list itself can also be gone by the time
                // the answer arrives.
                if (evolved is null || IsDestroyed)
                    return;
                // The machine settings hold part records of their own, so the new rarity is copied
                // into those with the same instance id. Without a builder there is nothing to copy
                // into.
                foreach (MachinePartsSetting one in m_manager.MachineSettingBuilder?.GetSettingsResult()?.machinePartsSettingList ?? [])
                    if (one.parts?.instanceId == evolved.InstanceId)
                        one.parts.rarity = evolved.Rarity;
                TakeSlots();
                changeSelectType(SelectType.SelectSlot);
                // Needed as well as the switch, which returns early if the slot list is already on
                // show; the changed rarity also affects the parts view and which slots are open.
                updateView(true);
            },
            OnEvolutionItem
        );

    /// <summary>To where the material can be had. The way back leads here again, to the machine as it is stored then.</summary>
    private void OnEvolutionItem(EvolutionAvailableItemObtainType type, int param1, int param2) =>
        LeaveBuild(goes =>
        {
            // The player can stay, and then neither the sound nor a scene change follows.
            if (!goes)
                return;
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
            // The copy keeps the selection, so the way back finds the same position and slot,
            // while both machine settings are cleared.
            ParamInfo back = Context(m_select_slot) with { MachineSetting = null, MachineSettingTuneupDefault = null };
            // The exchange shop needs only the first parameter, the world both. A type other than
            // these two opens nothing.
            if (type == EvolutionAvailableItemObtainType.ExchangeShop)
                WaysOfParts.ToExchangeShop(Shell.SceneID.UpgradeList, back, param1);
            else if (type == EvolutionAvailableItemObtainType.World)
                WaysOfParts.ToWorld(
                    new MenuWorldManager.PrevSceneInfo
                    {
                        SceneId = Shell.SceneID.UpgradeList,
                        PitboxManager = m_manager,
                        PrevManager = back,
                    },
                    param1,
                    param2
                );
        });

    /// <summary>
    /// Unlike the way to the evolution material, this hands over the full context, including the
    /// machine settings as they are built now.
    /// </summary>
    public void OnClickedButtonShop() => MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Upgrade, Context(m_select_slot));

    public void OnClickedButtonHelp() => OpenPage(URLList.Destination.HowToSetting4);

    public void OnClickedButtonAdvice() => OpenPage(URLList.Destination.RecommendCustomize);

    private void OpenPage(URLList.Destination page)
    {
        m_scene_object.OpenScene(SceneID.WebView, page);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
