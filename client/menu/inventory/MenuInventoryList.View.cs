/*
 * Keeps all that surrounds the grid in step with the chosen tab, list type and ticks. A tap on a
 * tab goes through Change, which asks first if something is ticked, then changeTabType sets the
 * new state and redraws footer and counts. updateView is the common redraw and may be called at
 * any time; it also asks again for storage counts that are missing. OnLateUpdate settles the
 * layout each frame, from whether the details in m_status are showing. The tutorial at the end
 * finds the buttons that its arrows point at.
 */
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// What can be done here (tabs), the footer's keys, and the counts.
public sealed partial class MenuInventoryList
{
    /// <summary>
    /// The grid starts at 252 + the head's height + 16: a head 100 high puts it at 368.
    /// </summary>
    private const int HEAD_TOP = 252,
        GAP = 16;

    [SceneData]
    private RectTransform m_parent_obj_select_tab = null!;

    [SceneData]
    private TextTableText m_text_title = null!;

    [SceneData]
    private Label m_text_parts_count = null!;

    [SceneData]
    private Label m_text_parts_max = null!;

    [SceneData]
    private Label m_text_garage_parts_count = null!;

    [SceneData]
    private Label m_text_garage_parts_max = null!;

    [SceneData]
    private GameObject m_obj_possetion_item = null!;

    [SceneData]
    private GameObject m_obj_stored = null!;

    [SceneData]
    private UIImageContainer m_image_select_garage = null!;

    /// <summary>All that stands above the grid.</summary>
    [SceneData]
    private RectTransform m_obj_head = null!;

    [SceneData]
    private ButtonEx[] m_button_tab = [];

    /// <summary>
    /// Buttons and tab types are paired by index, and buttons beyond the list's tabs are hidden.
    /// InventoryQiv has three tabs; InventoryConsume has just Detail, so the whole row disappears.
    /// The image index is 0 for the current tab and 1 for the others.
    /// </summary>
    private void ShowTabs()
    {
        TabType[] tabs = GetTabTypeSetting(m_select_item_type) ?? [];
        m_parent_obj_select_tab.GameObject.SetActive(tabs.Length > 1); // nothing to choose, nothing to show
        for (int i = 0; i < m_button_tab.Length; i++)
        {
            m_button_tab[i].GameObject.SetActive(i < tabs.Length);
            if (i >= tabs.Length)
                continue;
            m_button_tab[i].GetComponentInChildren<Label>(true)!.Text = TextTable.GetText(TabTypeName[(int)tabs[i]]);
            m_button_tab[i].GetComponentInChildren<UIImageContainer>(true)!.Index = tabs[i] == m_select_tab_type ? 0 : 1;
        }
    }

    /// <summary>
    /// The index is the button's place in the row and so its place in GetTabTypeSetting's array. A
    /// tap on the current tab does nothing, which also spares the ticks.
    /// </summary>
    public void OnClickedButtonTab(int index)
    {
        if (GetTabTypeSetting(m_select_item_type)?.ElementAtOrDefault(index) == m_select_tab_type)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Change(index);
    }

    /// <summary>Another action forgets what was ticked for this one.</summary>
    private void Change(int index)
    {
        if (GetTabTypeSetting(m_select_item_type) is not { } tabs)
            return;
        // With nothing ticked there is nothing to lose, so the tab changes without a question.
        // Otherwise a no leaves both tab and ticks as they are.
        if (m_select_info_list.Count == 0)
        {
            Go();
            executeTutorial();
        }
        else
            MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_CONFIRM_CHANGE_OPERATION", yes =>
            {
                if (yes)
                    Go();
            });

        void Go()
        {
            // The tab has to change first, because ShowTabs and OfferTwins both read
            // m_select_tab_type.
            changeTabType(tabs[index]);
            ShowTabs();
            OfferTwins();
        }
    }

    /// <summary>
    /// The same tab again returns early and keeps the ticks. The field starts as Invalid, so the
    /// first call from Setup gets through and draws the footer. The new type is stored before the
    /// redraws, since they read it.
    /// </summary>
    private void changeTabType(TabType tab_type)
    {
        if (tab_type == m_select_tab_type)
            return;
        m_select_tab_type = tab_type;
        ClearSelection();
        setupStatus(null);
        updateViewFooter();
        updateView();
    }

    private void updateViewFooter() => m_footer?.ChangeSelect(FooterLook());

    /// <summary>
    /// Depends on tab, list type and category, so it is asked for anew when the tab changes. An
    /// empty execute text goes with a null handler: the Detail tab gives both. Gather asks for it
    /// before Setup has picked a tab, so at that point there is no execute action either.
    /// </summary>
    private Footer.ChangeSelectInfo FooterLook()
    {
        string execute = m_select_tab_type switch
        {
            TabType.Recycling or TabType.Garage or TabType.GotoGarage => TabTypeName[(int)m_select_tab_type],
            TabType.Open when IsOpenGroup(m_select_item_type) => TabTypeName[(int)TabType.Open],
            TabType.StyleLvOverLimit when m_select_item_type == ListType.StyleLvOverLimit => "TEXT_ID_STYLE_LV_OVER_LIMIT_EXECUT_BUTTON",
            _ => "",
        };
        // The second key is offered for bodies in the player's own parts; elsewhere its text,
        // handler and lock are all left empty.
        bool is_of_bodies =
            m_select_item_type == ListType.InventoryQiv && m_select_category_type == (int)MenuUtility.PositionCategoryIndex.Body;
        return new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine)
        {
            on_back = OnClickedButtonClose,
            text_execute = execute,
            on_execute = execute.Length > 0 ? OnClickedButtonExecute : null,
            text_sub = is_of_bodies ? "TEXT_ID_RENTAL_BODY_REGISTOR" : "",
            on_sub = is_of_bodies ? OnRentalBodyButton : null,
            lock_sub = is_of_bodies ? Protocol.Definitions.Button.HOME_TEAM : 0,
            prev_clicked_change_scene_button = m_select_item_type is ListType.TuneUp or ListType.StyleLvOverLimit
                ? onPrevClickedChangeSceneButton
                : null,
        };
    }

    /// <summary>It says when there is no more room.</summary>
    private static string CountOf(int count, int most) =>
        MenuUtility.GetColorText(count.ToCommaString(), count >= most && most > 0 ? MenuUtility.MISSING_COLOR : null);

    /// <summary>
    /// The first flag has the grid updated as well, and the second is passed on to it; without the
    /// first, the second has no effect. Counts, title and footer are redrawn either way.
    /// </summary>
    private void updateView(bool flag_update_list = false, bool flag_setup_list = false)
    {
        if (flag_update_list)
            m_select_item?.UpdateView(flag_setup_list);
        m_obj_possetion_item.SetActive(ListsParts);
        // A maximum of 0 means that the storages aren't counted. Their numbers stay hidden then,
        // and a new count is asked for, which calls back here once it succeeds.
        bool is_counted = m_storage_count_max > 0;
        m_obj_stored.SetActive(ListsParts && is_counted);
        if (ListsParts && !is_counted)
            CountStorageAgain();
        m_text_title.text = GetGarageNumber() is > 0 and int storage_number ? "TEXT_ID_GARAGE_" + storage_number : "TEXT_ID_UI_INVENTORY";
        m_text_parts_count.Text = CountOf(MenuUtility.GetPartsCount(), MAX_QUANTITY_OF_INSTANCE_ITEM_QIV);
        m_text_parts_max.Text = MAX_QUANTITY_OF_INSTANCE_ITEM_QIV.ToCommaString();
        m_text_garage_parts_count.Text = CountOf(m_storage_count, m_storage_count_max);
        m_text_garage_parts_max.Text = m_storage_count_max.ToCommaString();
        m_image_select_garage.GameObject.SetActive(m_select_item_type is ListType.InventoryGarageOut or ListType.InventoryGarageIn);
        // Index 0 stands for no storage: a list that isn't InventoryGarageOut, or one without
        // storage info. The free storage has 1, and the numbered ones follow one higher, so garage
        // 1 has index 2.
        m_image_select_garage.Index =
            m_select_item_type == ListType.InventoryGarageOut && GetSelectGarageInfo() is { } storage
                ? storage.GarageNumber == STORAGE_NUMBER_FREE
                    ? 1
                    : storage.GarageNumber + 1
                : 0;
        // The execute key needs a selection. On the Garage tab HasOtherSelection decides,
        // elsewhere any ticked entry will do.
        if (m_footer is not null)
            m_footer.ExecuteButtonInteractable = m_select_tab_type == TabType.Garage ? HasOtherSelection : m_select_info_list.Count > 0;
        m_status.OrNull()?.UpdateView();
    }

    /// <summary>The grid begins below the head, which grows when it tells of an item.</summary>
    protected override void OnLateUpdate()
    {
        if (m_select_item.OrNull() is not { } grid || !m_obj_base.ActiveSelf)
            return;
        // Details and category row must be opposites. If both are active or both inactive, the
        // state has changed since the last frame and a new layout is due.
        bool tells = m_status.OrNull()?.GameObject.ActiveSelf == true,
            has_changed = m_parent_obj_select_category.GameObject.ActiveSelf == tells;
        m_parent_obj_select_category.GameObject.SetActive(!tells); // both together leave no room for the grid
        if (!tells)
            m_obj_sub_menu.GameObject.SetActive(false);
        // Details may be closed from elsewhere; the mark on their item is taken off here, once, as
        // it is skipped when m_marked is null.
        if (!tells && m_marked is not null)
            MarkShown(null);
        if (has_changed)
            App.Current.Interface.LayoutNow(); // the grid moves with the head, not a frame later
        grid.SetTop(HEAD_TOP + m_obj_head.Rect.Height + GAP);
    }

    /// <summary>
    /// The arrow's callback runs this again with the default arguments, so the tutorial can go on
    /// to its next step without the dialog.
    /// </summary>
    private void executeTutorial(Footer.SceneNameParam param = Footer.SceneNameParam.Invalid, SelectDialog? dialog = null) =>
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                MenuTutorialManager.InstantiateViewArrowObject(ButtonOf(button_id, dialog), arrow_position, arrow_type, () =>
                    executeTutorial()
                );
                MenuTutorialManager.ClearTutorial(null);
            },
            dialog,
            param
        );

    /// <summary>
    /// The id decides who is asked for the object: dialog, footer, grid or this screen. An id not
    /// listed here, or an owner that isn't there, gives null.
    /// </summary>
    private GameObject? ButtonOf(int button_id, SelectDialog? dialog) =>
        button_id switch
        {
            80000 => dialog.OrNull()?.GetButtonObject(button_id),
            80002 or 80005 or 1 or 3 or 4 or 5 or 6 or 200 => m_footer?.GetButtonObject(button_id),
            90000 => m_select_item?.GetButtonObject(button_id),
            90104 => m_obj_possetion_item,
            _ => null,
        };
}
