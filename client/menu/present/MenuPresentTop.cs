/*
 * Shows the waiting presents and the log as two sides of one list, and lets the player filter,
 * sort and take presents. Gather loads the filters and then the first page before Setup builds the
 * side choice. After that, actions go to MenuPresentManager, which holds the lists; the callbacks
 * check that the screen still exists and then call UpdateView, which redraws whichever side is
 * shown from those lists. Taking presents makes the log stale, which m_flag_change_log remembers
 * until the log is fetched again.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuPresentManager;

namespace Tavrin.Client.Menu;

/// <summary>The box of presents, and on its other side what was taken out.</summary>
[SceneBehaviour]
public sealed class MenuPresentTop : MenuScreen
{
    /// <summary>
    /// With fewer presents than this after taking one, the next page is fetched without waiting for
    /// a scroll.
    /// </summary>
    private const int SHOWN_AT_ONCE = 12;

    [SceneData]
    private RectTransform m_parent_obj_select = null!;

    [SceneData]
    private RectTransform m_parent_obj_list = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private TextTableText m_text_no_present = null!;

    [SceneData]
    private GameObject m_obj_sort_button = null!;

    [SceneData]
    private TextTableText m_text_title = null!;

    [SceneData]
    private TextTableText m_text_info = null!;

    [SceneData]
    private ButtonEx m_button_all = null!;
    private MenuPresentManager m_manager = null!;
    private SideSelect? m_select;
    private DataType m_present_type;
    /// <summary>
    /// True while the log must be fetched from its beginning: at the start, after presents were
    /// taken, and after a fetch that failed.
    /// </summary>
    private bool m_flag_change_log;

    public static SceneRequest? ChangeScene() => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.Present);

    protected override void Gather(Needs needs, object?[] arg)
    {
        // The manager refuses requests without a scene object, so it is set before the first one.
        m_manager = new MenuPresentManager { SceneObject = m_scene_object };
        needs.Answer(
            (Action<bool> done) =>
                m_manager.RequestFilterList(_ =>
                {
                    // The presents are asked for by filter id, so they wait for the filters.
                    // Without filters, done still has to be called, or the need would stay
                    // unanswered.
                    if (m_manager.FilterList is { } filters)
                        m_manager.RequestPresentList(
                            [.. filters.Select(static filter => filter.filterId)],
                            m_manager.RequestedOrder,
                            flag_reset: true,
                            done
                        );
                    else
                        done(false);
                })
        );
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Home) { flag_esc_home = true });
    }

    protected override void Setup()
    {
        var select = new SideSelect.Arg(
            title: "",
            select_index: 0,
            ["TEXT_ID_PRESENT", "TEXT_ID_PRESENT_LOG"],
            new_list: null,
            flag_auto_change_index: true,
            m_parent_obj_select
        );
        // Entry 1 is the second label, the log.
        select.OnChanged.AddListener(entry =>
        {
            if (entry == 1)
                ShowLog();
            else
                Show(DataType.Present);
        });
        m_select = SideSelect.Instantiate(select);
        m_flag_change_log = true;
        UpdateView();
    }

    // Sides

    private void Show(DataType side)
    {
        // Y = 1 is the top; the two sides share one scroll view, so the position of the other side
        // mustn't remain.
        m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = 1 };
        m_present_type = side;
        UpdateView();
    }

    private void ShowLog()
    {
        // A log that is still up to date is shown without a request.
        if (!m_flag_change_log)
            Show(DataType.Log);
        else
            m_manager.RequestPresentReceivedLog(flag_reset: true, is_received =>
            {
                if (IsDestroyed)
                    return;
                // A failed fetch leaves the flag set, so the next try asks again. The choice has
                // already jumped to the log by then and is put back to the box.
                m_flag_change_log = !is_received;
                if (is_received)
                    Show(DataType.Log);
                else
                    m_select.OrNull()?.ChangeIndex(0); // the box stays
            });
    }

    /// <summary>No gift is left out. A choice of none counts as one of all.</summary>
    private bool HasAllKinds =>
        m_manager.RequestedFilterList.Count is 0 || m_manager.RequestedFilterList.Count == m_manager.FilterList?.Count;

    /// <summary>
    /// Can be called at any time after a change: it draws from the manager's lists and requests no
    /// presents.
    /// </summary>
    private void UpdateView()
    {
        bool is_log = m_present_type == DataType.Log;
        List<Present> presents = is_log ? m_manager.PresentListLog : m_manager.PresentList;
        m_text_title.text = is_log ? "TEXT_ID_PRESENT_LOG" : "TEXT_ID_PRESENT";
        m_text_info.text = is_log ? "TEXT_ID_PRESENT_INFO_LOG" : "TEXT_ID_PRESENT_INFO";
        // An empty box and an empty selection are different news: the third text tells that only
        // the chosen kinds are missing.
        m_text_no_present.text =
            is_log ? "TEXT_ID_NO_PRESENT_LOG"
            : HasAllKinds ? "TEXT_ID_NO_PRESENT"
            : "TEXT_ID_UI_NO_GIFTS_OF_KIND";
        m_text_no_present.GameObject.SetActive(presents.Count == 0);
        if (GetComponentInChildren<ListKeeper>(includeInactive: true) is { } keeper)
        {
            keeper.Say(is_log ? "TEXT_ID_UI_KEEPER_GIFTS_LOG" : "TEXT_ID_UI_KEEPER_GIFTS");
            keeper.CanLead = is_log || HasAllKinds;
        }
        m_obj_sort_button.SetActive(!is_log);
        m_button_all.GameObject.SetActive(!is_log);
        m_button_all.IsInteractable = presents.Count > 0;
        // Plate i shows present i. Existing plates are refilled, and new ones are made only past
        // the end.
        for (int i = 0; i < presents.Count; i++)
            ShowPlate(i, presents[i], is_log);
        // Spare plates are hidden and kept for later: with 12 plates and 9 presents, places 9 to
        // 11 are switched off.
        for (int i = presents.Count; i < m_parent_obj_list.ChildCount; i++)
            m_parent_obj_list.GetChild(i).GameObject.SetActive(false);
        // The badge goes only when the whole box is empty; an empty list under a filter says
        // nothing about the other kinds.
        if (!is_log && presents.Count == 0 && HasAllKinds)
            m_footer.OrNull()?.RemoveBadgeCache(Definitions.Button.HOME_MENU_PRESENT, Definitions.Badge.RULE_PRESENT_NOT_RECEIVED_COUNT);
    }

    private void ShowPlate(int place, Present present, bool is_log)
    {
        // The time means something else on each side: when it was taken in the log, until when it
        // waits in the box.
        MenuPresentPlate.Arg arg = new()
        {
            DataType = m_present_type,
            PresentId = present.userPresentId,
            TextId = present.titleTextId,
            TextIdOptionList = present.titleTextOption,
            Title = present.title,
            ItemId = present.itemId,
            Rarity = present.rarity,
            ItemCount = present.quantity,
            UnixTime = is_log ? present.receivedAt : present.closedAt,
            Parent = m_parent_obj_list,
            OnSelected = OnClickedButtonRecieve,
        };
        // UpdateView counts places upwards from 0, so a new plate is added at just the place it
        // stands for.
        if (place >= m_parent_obj_list.ChildCount)
            MenuPresentPlate.Instantiate(arg);
        else if (m_parent_obj_list.GetChild(place).GetComponent<MenuPresentPlate>() is { } plate)
        {
            plate.ChangeItem(arg);
            plate.GameObject.SetActive(true);
        }
    }

    /// <summary>The next page comes when the last plate does.</summary>
    public void OnChangededScrollPosition()
    {
        int count = (m_present_type == DataType.Log ? m_manager.PresentListLog : m_manager.PresentList).Count;
        // Y runs from 1 at the top to 0 at the bottom. With 20 presents the next page is asked for
        // below 0.05, about one plate from the end. Scrolling on meanwhile does no harm, because a
        // busy or finished manager refuses.
        if (count > 0 && m_scroll_rect.NormalizedPosition.Y < 1f / count)
            RequestNextPage();
    }

    private void RequestNextPage()
    {
        // Null and the requested order repeat the current selection, so the manager adds a page
        // and doesn't start anew.
        if (m_present_type == DataType.Log)
            m_manager.RequestPresentReceivedLog(flag_reset: false, Received);
        else
            m_manager.RequestPresentList(filter_id_list: null, m_manager.RequestedOrder, flag_reset: false, Received);

        void Received(bool is_received)
        {
            if (is_received && !IsDestroyed)
                UpdateView();
        }
    }

    // Taking out

    public void OnClickedButtonRecieve(long present_id)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Null means the call failed or was refused, and nothing changes. An empty list means the
        // server answered but didn't give the present, and SayWhy finds out the reason.
        m_manager.RequestPresentReceived([present_id], received =>
        {
            if (received is null || IsDestroyed)
                return;
            if (received.Count > 0)
            {
                ShowReceived(received, 0);
                if (m_manager.PresentList.Count < SHOWN_AT_ONCE)
                    RequestNextPage(); // a list that fits can't be pulled to its end
            }
            else if (m_manager.GetPresent(present_id) is { } present)
                SayWhy(present);
        });
    }

    /// <summary>It didn't fit in, or it has gone: its time is over, or it was taken on another device.</summary>
    private void SayWhy(Present present)
    {
        // Remembered before the reload, which replaces the list.
        int place = m_manager.PresentList.IndexOf(present);
        // Brings back just the first page, so a present missing from it may still exist further
        // on.
        m_manager.RequestPresentList(filter_id_list: null, m_manager.RequestedOrder, flag_reset: true, is_received =>
        {
            if (IsDestroyed)
                return;
            if (is_received)
                UpdateView();
            // It may also stand on a later page.
            bool is_gone =
                m_manager.GetPresent(present.userPresentId) is null && (m_manager.HasWholeList || place < m_manager.PresentList.Count);
            // A present that stood at place 25 and is missing after a reload of 20 isn't called
            // gone unless the list is whole; one from place 5 is. If the reload failed, the old
            // list still holds it, and the message says it couldn't be received.
            Refuse(is_gone ? "TEXT_ID_PRESENT_ERROR_CLOSE" : "TEXT_ID_NOT_RECEIVE_PRESENT");
        });
    }

    public void OnClickedButtonRecieveAll()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_manager.RequestPresentReceivedAll(
            (received, left) =>
            {
                if (received is null || IsDestroyed)
                    return;
                if (received.Count > 0)
                    ShowReceived(received, left);
                else
                {
                    // Nothing was taken, but the manager has reloaded the list, so it may look
                    // different now.
                    UpdateView();
                    // Nothing taken and nothing left means the presents were gone already;
                    // otherwise they are still there but couldn't be received.
                    Refuse(left < 1 ? "TEXT_ID_PRESENT_ERROR_CLOSE" : "TEXT_ID_PRESENT_ERROR");
                }
            }
        );
    }

    private static void Refuse(string text) => MenuUtility.InstantiateMessageBoxOk(text, flag_error_se: true);

    private void ShowReceived(List<Present> received, int left)
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Home_Getting_Present);
        // The log lacks these presents now, so it is fetched anew when it is next opened.
        m_flag_change_log = true;
        List<SimpleItem> items =
        [
            .. received.Select(static present => new SimpleItem
            {
                itemId = present.itemId,
                rarity = present.rarity,
                quantity = present.quantity,
            }),
        ];
        string message =
            TextTable.GetText("TEXT_ID_PRESENT_ACCEPT") + (left > 0 ? "\n" + TextTable.GetText("TEXT_ID_PRESENT_ERROR_ALL", left) : "");
        bool has_money = false;
        // SetDirty has to run for every item. The |= always evaluates its right side, whereas ||
        // would skip the call once money was found.
        foreach (SimpleItem item in items)
            has_money |= MenuUtility.SetDirty(item.itemId) == Definitions.Item.CATEGORY_MONEY;
        SelectDialog? window = MenuUtility.InstantiateRewardList(
            items,
            () =>
            {
                if (has_money)
                    UserDataHolder.ItemListMoney.Synchronize();
            },
            SelectDialog.DialogType.Normal,
            parent: null,
            message,
            "TEXT_ID_PRESENT"
        );
        // Behind the window: an empty list would be seen before it.
        window?.OnOpened.AddListener(Renew);
        window?.OnMainButton.AddListener(Renew);
        // Without a window no listener would renew the list, so it is done here.
        if (window is null)
            UpdateView();
        // Presents have left the box, so the count behind the badge is asked for again and the
        // footer redrawn from the answer.
        Footer
            .BadgeManager.GetInstance()
            .RequestBadgeList(m_scene_object, [Definitions.Badge.RULE_PRESENT_NOT_RECEIVED_COUNT], _ => m_footer.OrNull()?.UpdateView());

        // The window can outlive the screen, hence the check.
        void Renew()
        {
            if (!IsDestroyed)
                UpdateView();
        }
    }

    // What is shown, and in which order

    public void OnClickedButtonSort()
    {
        // Without filters there is nothing to choose from, and no dialog opens.
        if (m_manager.FilterList is not { } filters)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        var arg = new SelectDialog.Arg("TEXT_ID_PRESENT_FILTER", "TEXT_ID_OK", "TEXT_ID_CANCEL", check_button_text: "TEXT_ID_ALL_CHECK");
        if (SelectDialog.Instantiate(arg) is not { } dialog)
            return;
        // The boxes follow the order of FilterList and start with the current selection ticked.
        // The answer is read back by position, so that order must stay the same in both places.
        var shown = CheckBox.Instantiate(
            new CheckBox.Arg(
                [.. filters.Select(static filter => filter.filterName)],
                [.. filters.Select(filter => m_manager.RequestedFilterList.Contains(filter.filterId))],
                flag_multi: true,
                parent: null
            )
        );
        // The number of the choice is the value of OrderType, so the labels must stand in the
        // order of that enum: newest first is 0, oldest first is 1.
        var order = CheckBox.Choose(["TEXT_ID_ORDER_NEW", "TEXT_ID_ORDER_OLD"], (int)m_manager.RequestedOrder);
        dialog.AddPartsObj(TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleL, TextTable.GetText("TEXT_ID_FILTER"))));
        dialog.AddPartsObj(shown);
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        dialog.AddPartsObj(TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleL, TextTable.GetText("TEXT_ID_ORDER"))));
        dialog.AddPartsObj(order);
        arg.OnCheckButton.AddListener(() => shown.OrNull()?.SetCheckFlag(index: -1, true));
        arg.OnMainButton.AddListener(() =>
        {
            // A missing check box gives an empty list, and places past its end count as not
            // ticked. If nothing is ticked, no ids are sent, which HasAllKinds treats as all
            // kinds.
            List<bool> chosen = shown?.GetCheckList() ?? [];
            // Whatever isn't clearly the oldest-first choice, a missing control included, becomes
            // newest first.
            OrderType wanted = order?.Chosen == (int)OrderType.Ascending ? OrderType.Ascending : OrderType.Descending;
            // The reset makes OK fetch again even if the choice is unchanged.
            m_manager.RequestPresentList(
                [.. filters.Where((_, i) => chosen.ElementAtOrDefault(i)).Select(static filter => filter.filterId)],
                wanted,
                flag_reset: true,
                is_received =>
                {
                    // If the call fails, the old list and selection stay in view, since the
                    // manager hasn't replaced them.
                    if (is_received && !IsDestroyed)
                        Show(DataType.Present); // from its beginning
                }
            );
        });
    }
}
