/*
 * Keeps track of what is selected in the inventory list and sends clicks to the action of the open
 * tab. A click on an icon goes through OnClickedButtonIcon to selectMultipleItem, which has
 * checkEnableSelectIcon approve it, asks for a number if several pieces are owned, and stores the
 * result with setSelectInfo. OnClickedButtonExecute then starts opening, selling, moving or
 * raising with that selection. What an entry's id means depends on the list type, so the selection
 * can't be carried over between lists of items and lists of instances.
 */
using static Tavrin.Client.Menu.MenuUtility;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// What the player has ticked. The list is the truth, the marks on the icons follow it.
public sealed partial class MenuInventoryList
{
    /// <summary>
    /// An entry is identified by Id and Rarity together. setSelectInfo adds entries with a count of
    /// at least 1 and removes them when the count falls below that.
    /// </summary>
    private readonly List<SelectInfo> m_select_info_list = [];

    /// <summary>What a move had chosen before the player came here.</summary>
    private readonly List<SelectInfo> m_prev_select_info_list = [];

    /// <summary>
    /// In these lists an entry's id is an instance id, in the others an item id. IdOf and Owned
    /// both rely on this, so a new list type of single parts has to be added here.
    /// </summary>
    private bool IsOfInstances =>
        m_select_item_type
            is ListType.InventoryQiv
                or ListType.InventoryGarageOut
                or ListType.InventoryGarageIn
                or ListType.StyleLvOverLimit;
    /// <summary>
    /// Compares sizes first, then ids; order and counts play no part. Against an earlier 5, 7 the
    /// selection 7, 5 is the same, while 5, 9 is different.
    /// </summary>
    private bool HasOtherSelection =>
        m_select_info_list.Count != m_prev_select_info_list.Count
        || m_select_info_list.Exists(one => !m_prev_select_info_list.Exists(before => before.Id == one.Id));

    private long IdOf(ItemInfo item) => IsOfInstances ? item.InstanceId : item.ItemId;

    private SelectInfo? getSelectInfo(long id, int rarity) => m_select_info_list.Find(one => one.Id == id && one.Rarity == rarity);

    /// <summary>
    /// Clears the list and the marks together, since neither follows the other by itself.
    /// </summary>
    private void ClearSelection()
    {
        m_select_info_list.Clear();
        m_select_item?.SetAllFlagCheck(false);
    }

    /// <summary>What has gone, or is in a machine by now, can't be given away.</summary>
    private void ForgetLost()
    {
        FindPartsOfMachines();
        // Lowers counts to what is still owned before anything is removed: 5 chosen with 3 owned
        // becomes 3, and with none owned becomes 0, which IsLost then catches.
        foreach (SelectInfo one in m_select_info_list)
            one.Count = Math.Min(one.Count, Owned(one.Id, one.Rarity)?.quantity ?? 0);
        m_select_info_list.RemoveAll(IsLost);
        m_prev_select_info_list.RemoveAll(IsLost);

        // A part counts as lost when a machine number of 0 or more is found for it. If there is no
        // manager to ask, the comparison with null is false and the part stays.
        bool IsLost(SelectInfo one) =>
            one.Count < 1 || Owned(one.Id, one.Rarity) is null || IsOfInstances && m_manager?.QivInfoManager?.GetQivInfo(one.Id) >= 0;
    }

    /// <summary>
    /// null means the thing is no longer owned. For instances the id alone decides and the rarity
    /// is ignored.
    /// </summary>
    private Item? Owned(long id, int rarity) => IsOfInstances ? GetItemDataParts(id) : GetItemData((int)id, rarity);

    /// <summary>
    /// The status panel follows the click whatever the tab; the switch then decides whether the
    /// click also opens details or changes the selection. Combinations without a case do nothing
    /// more.
    /// </summary>
    private void OnClickedButtonIcon(ItemInfo? item)
    {
        if (item is null)
            return;
        setupStatus(item);
        switch (m_select_tab_type)
        {
            case TabType.Detail
                when m_select_item_type
                    is ListType.InventoryConsume
                        or ListType.InventoryTool
                        or ListType.InventoryEvolution
                        or ListType.DressUp
                        or ListType.InventoryGarageOut
                        or ListType.InventoryGarageIn
                        or ListType.StyleLvOverLimit:
                onClickedButtonIconDetail(item);
                break;
            case TabType.Open when IsOpenGroup(m_select_item_type):
            case TabType.Garage
            or TabType.GotoGarage
                when m_select_item_type is ListType.InventoryQiv or ListType.InventoryGarageOut or ListType.InventoryGarageIn:
                selectMultipleItem(item);
                break;
            // Asks first when the part is already chosen for a move. This applies to ticking,
            // since an entry that is already selected fails the first condition and can be
            // unticked without a question. The case has to stand before the general one for the
            // same tab.
            case TabType.Recycling
                when getSelectInfo(IdOf(item), item.Rarity) is null && m_prev_select_info_list.Exists(one => one.Id == item.InstanceId):
                InstantiateMessageBoxYesNo("TEXT_ID_CONFIRM_RECYCLING_MOVED_ITEM", yes =>
                {
                    if (yes)
                        selectMultipleItem(item);
                });
                break;
            case TabType.Recycling:
                selectMultipleItem(item);
                break;
            // The part being raised can't be used as its own material, so a click on it stops at
            // the status panel.
            case TabType.StyleLvOverLimit when m_prev_manager is StyleLvOverLimitParam param && param.TargetInstanceId != item.InstanceId:
                selectMultipleItem(item);
                break;
        }
    }

    /// <summary>
    /// When raising a style each part uses up one step, so the steps left are the limit.
    /// </summary>
    private int MostSelected => m_select_item_type == ListType.StyleLvOverLimit ? getStyleLvOverLimitMax() : SelectIconMax;

    /// <summary>
    /// Decides whether a click may change the selection and reports through on_checked, possibly
    /// only after the player has answered a message. Callers therefore have to look up their data
    /// again inside the callback.
    /// </summary>
    private void checkEnableSelectIcon(ItemInfo item, Action<bool> on_checked)
    {
        // What is already selected passes at once; otherwise it couldn't be unticked or changed
        // when the limit is reached.
        if (getSelectInfo(IdOf(item), item.Rarity) is not null)
        {
            on_checked(true);
            return;
        }
        // With a limit of 10 and 10 entries an eleventh is refused here. A limit of 0 or less
        // gives no message; selectMultipleItem stops on it without a word.
        if (MostSelected is > 0 and var most && m_select_info_list.Count >= most) // before anything is asked about it
        {
            InstantiateMessageBoxOk("TEXT_ID_SELECT_ITEM_MAX", () => on_checked(false), flag_error_se: true);
            return;
        }
        // The rental id has to be at least 1 before it is compared, or an item with instance id 0
        // would match a missing rental.
        bool is_equipped = item.Pit >= 0,
            is_rented = PartsInstanceIdRentalBody >= 1 && item.InstanceId == PartsInstanceIdRentalBody;
        (string equipped, string rented, MenuPitboxManager.ConfirmType asks, string question) = m_select_tab_type switch
        {
            TabType.Garage or TabType.GotoGarage => (
                "TEXT_ID_DISABLE_GARAGE_EQUIPED_PARTS",
                "TEXT_ID_RENTAL_DISABLE_GARAGE_EQUIPED_PARTS",
                MenuPitboxManager.ConfirmType.Invalid,
                ""
            ),
            TabType.Recycling => (
                "TEXT_ID_DISABLE_RECYCLING",
                "TEXT_ID_RENTAL_DISABLE_RECYCLING",
                MenuPitboxManager.ConfirmType.Recycling,
                "TEXT_ID_RECYCLING_ITEM_CONFIRM"
            ),
            TabType.StyleLvOverLimit => (
                "TEXT_ID_DISABLE_STYLE_LV_OVER_LIMIT_CONSUME",
                "TEXT_ID_RENTAL_DISABLESTYLE_LV_OVER_LIMIT_CONSUME",
                MenuPitboxManager.ConfirmType.SytleLvOverLimitConsume,
                "TEXT_ID_STYLE_LV_OVER_LIMIT_CONFIRM"
            ),
            _ => ("", "", MenuPitboxManager.ConfirmType.Invalid, ""),
        };
        // Being in use outranks being rented, so a part that is both gets the text naming its use.
        string refusal =
            is_equipped && item.InstanceId > 0 ? UsedByText(equipped, item.InstanceId)
            : is_rented ? rented
            : "";
        // A refusal ends in false after its message. Otherwise the confirmation check gets the
        // callback and decides about the answer.
        if (refusal.Length > 0)
            InstantiateMessageBoxOk(refusal, () => on_checked(false), flag_error_se: true);
        else
            MenuPitboxManager.CheckConfirmSelectParts(asks, question, item.InstanceId, item.ItemId, item.Rarity, on_checked);
    }

    private void selectMultipleItem(ItemInfo item, Action? on_selected = null) => checkEnableSelectIcon(item, is_allowed =>
        {
            // Read inside the callback because the player may have taken time to answer, and the
            // item or the list may be gone by then.
            Item? owned = Owned(IdOf(item), item.Rarity);
            int maximum = MostSelected;
            if (!is_allowed || owned is null || maximum <= 0 || IsDestroyed)
                return;
            int current = getSelectInfo(IdOf(item), item.Rarity)?.Count ?? 0;
            // A single piece needs no number, so the click toggles it: 0 becomes 1, and 1 becomes
            // 0.
            if (owned.quantity < 2)
            {
                setSelectInfo(item, current == 0 ? 1 : 0, flag_mark: true, maximum);
                on_selected?.Invoke();
                executeTutorial();
                updateView();
                return;
            }
            // The choice starts at the present count, or at 1 for something not selected yet.
            // on_selected also runs when the player cancels.
            AskForCount(
                item,
                owned.quantity,
                Math.Max(1, current),
                count =>
                {
                    setSelectInfo(item, count, flag_mark: true, maximum);
                    on_selected?.Invoke();
                    updateView();
                },
                on_selected
            );
        });

    private static void AskForCount(ItemInfo item, int owned, int current, Action<int> on_chosen, Action? on_cancel)
    {
        // OK and the change listener share this variable, so OK hands over the last value set, or
        // the starting value if nothing was moved.
        int count = current;
        if (
            InstantiateSelectDialog(GetItemName(item.ItemId), "TEXT_ID_OK", () => on_chosen(count), "TEXT_ID_CANCEL", on_cancel)
            is not { } dialog
        )
            return;
        dialog.AddPartsObj(
            TypePlate.Instantiate(
                new TypePlate.Arg
                {
                    IconType = ItemIconType.Rarity,
                    InfoList =
                    [
                        new TypePlate.IconInfo(
                            item.InstanceId,
                            item.ItemId,
                            item.Rarity,
                            pit: -1,
                            upgrade: 0,
                            flag_check: false,
                            flag_non_active: false,
                            text: "",
                            item.Awakenedrank,
                            IconParts.BanType.Invalid
                        ),
                    ],
                    FlagCenter = true,
                }
            )
        );
        var arg = new MultipleSelect.Arg(current, owned, 0);
        arg.OnChangeValue.AddListener(value => count = value);
        dialog.AddPartsObj(MultipleSelect.Instantiate(arg));
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuTutorialManager.ForciblyClearTutorial();
    }

    /// <summary>
    /// Sets the count outright and doesn't add to it. A count below 1 removes the entry, and
    /// removing something that isn't selected does nothing to the list.
    /// </summary>
    private void setSelectInfo(ItemInfo? item, int count, bool flag_mark, int maximum)
    {
        if (item is null)
            return;
        SelectInfo? entry = getSelectInfo(IdOf(item), item.Rarity);
        if (count >= 1)
        {
            // The limit counts entries and not pieces, so 30 pieces of one item take one place.
            // Changing an existing entry is allowed even when the list is full. The refusal
            // returns before the icon's mark is touched.
            if (entry is null && m_select_info_list.Count >= maximum)
            {
                InstantiateMessageBoxOk("TEXT_ID_SELECT_ITEM_MAX", flag_error_se: true);
                return;
            }
            if (entry is null)
                m_select_info_list.Add(entry = new SelectInfo { Id = IdOf(item), Rarity = item.Rarity });
            entry.Count = count;
        }
        else if (entry is not null)
            m_select_info_list.Remove(entry);
        // Comes last, so the mark shows what the list now holds.
        if (flag_mark)
            item.SetFlagCheck(count >= 1);
    }

    /// <summary>
    /// Starts the action of the open tab on the current selection. Recycling splits by list type
    /// because counted items and single parts are sold with different requests.
    /// </summary>
    public void OnClickedButtonExecute()
    {
        switch (m_select_tab_type)
        {
            case TabType.Open:
                executeOpenItem();
                break;
            case TabType.Recycling when IsOpenGroup(m_select_item_type):
                requestSellItem();
                break;
            case TabType.Recycling
                when m_select_item_type is ListType.InventoryQiv or ListType.InventoryGarageOut or ListType.InventoryGarageIn:
                requestSellInstanceItem();
                break;
            case TabType.Garage or TabType.GotoGarage:
                executeGarage();
                break;
            case TabType.StyleLvOverLimit:
                // Closes the list once no steps are left: with 2 steps and 2 parts used the limit
                // is 0. If steps remain or the raise failed, the list stays open.
                executeStyleLvOverLimit(is_raised =>
                {
                    if (is_raised && getStyleLvOverLimitMax() < 1)
                        OnClickedButtonClose();
                });
                break;
        }
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
