/*
 * Draws what surrounds the grid from m_select_info: icons of the chosen things, the rate strip,
 * the status panel and the footer. UpdateView redraws icons and rate after the choice has changed,
 * while ListAnew first has the grid set up its list again with the marks restored. OnUpdate
 * compares the choice with the execute button by itself, so code that changes the choice need not
 * switch the button. The strip and the panel are made on first need and kept in m_rate and
 * m_status, so either may be absent.
 */
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

// Around the grid: the chosen things, how likely or how far they bring it, the panel of the last one touched, the footer.
public sealed partial class MenuWorkshopSelectItem
{
    [SceneData]
    private RectTransform m_obj_info = null!;

    [SceneData]
    private GameObject m_obj_object_item = null!;

    [SceneData]
    private GameObject m_obj_select_item = null!;

    /// <summary>
    /// Place i shows entry i of Consumed, and a click on it removes by the same index.
    /// </summary>
    [SceneData]
    private IconParts[] m_icon_list = [];
    private MenuWorkshopRate? m_rate;
    private MenuStatusMain? m_status;

    private protected override bool CoversMechanic => m_status.OrNull() is { GameObject.ActiveSelf: true };

    /// <summary>
    /// Reading this has an effect: in the TraditionConsume step it makes the rate strip if there is
    /// none, and hands it to the footer. The automatic choice is offered only in the
    /// AwakeningConsume step on the tab of wrapped things.
    /// </summary>
    private protected override Footer.ChangeSelectInfo FooterInfo
    {
        get
        {
            bool is_tradition = m_select_type is SelectType.TraditionBase or SelectType.TraditionConsume,
                chooses_alone = m_select_type == SelectType.AwakeningConsume && Tab == Protocol.Definitions.Item.CATEGORY_UNOPENED;
            if (m_select_type == SelectType.TraditionConsume && m_rate == null)
            {
                m_rate = MenuWorkshopRate.Instantiate(null);
                UpdateViewRate();
            }
            return new(Footer.TopModeButtonType.Machine)
            {
                on_back = OnClickedButtonClose,
                on_execute = OnClickedButtonDecide,
                text_execute = Now.Decide,
                text_sub = chooses_alone ? "TEXT_ID_WORKSHOP_AWAKENING_CONSUME_ITEM_AUTO_SELECT" : "",
                on_sub = chooses_alone ? OnClickedButtonAwakeningConsumeItemAutoSelect : null,
                buff_list = is_tradition ? m_select_info?.GetActiveBuffList(Buff.BuffCategory.Tradition) : null,
                on_buff_ended = UpdateViewRate,
                obj_info = m_rate.OrNull()?.GameObject,
            };
        }
    }

    [CalledOnSceneFront]
    private void OnFront()
    {
        // The footer gets a newly read FooterInfo, so its buff list is current when the scene
        // comes to the front.
        if (m_select_type != SelectType.TraditionConsume || !m_footer.IsAlive())
            return;
        m_footer.ChangeSelect(FooterInfo);
        UpdateViewRate();
    }

    /// <summary>The key that goes on is dark while nothing is chosen.</summary>
    protected override void OnUpdate()
    {
        base.OnUpdate();
        // The button is left alone in the AwakeningConsume step and while another scene is active.
        if (!m_footer.IsAlive() || m_select_type == SelectType.AwakeningConsume || !SceneStock.IsActiveScene(SceneID.WorkshopSelectItem))
            return;
        // The two consume steps handled here need material; the remaining steps need a base.
        bool has_choice = m_select_type is SelectType.TraditionConsume or SelectType.TransplantConsume
            ? Consumed.Count > 0
            : m_select_info is { HasBase: true };
        // Written only when it differs, since this check repeats with each update.
        if (m_footer.ExecuteButtonInteractable != has_choice)
            m_footer.ExecuteButtonInteractable = has_choice;
    }

    /// <summary>Things of the player's have come or gone. What is chosen stays marked.</summary>
    private void ListAnew()
    {
        (List<long> ids, List<int> rarities) = Checked();
        // Ids and rarities come from the selection and not from the old marks, so the marks
        // survive a rebuilt list.
        m_select_item.OrNull()?.SetupList(ids, rarities, ignore_id_list: null);
        m_select_item.OrNull()?.SetParam(ActiveParams);
        // The panel closes, since the thing it shows may be among those that have gone.
        SetupStatus(null);
        UpdateView();
    }

    private void UpdateView()
    {
        UpdateViewSelectItem();
        UpdateViewRate();
        updateViewAwakeningExp();
        // Comes last because it reads the active states of the inner panels: the frame shows if
        // either of them does.
        m_obj_object_item.SetActive(m_obj_select_item.ActiveSelf || m_obj_awakening.ActiveSelf);
    }

    private void UpdateViewRate()
    {
        // FooterInfo makes the strip; until then there is nothing to fill.
        if (!m_rate.IsAlive())
            return;
        if (m_select_info is { } info)
            m_rate.ChangeInfo(info.GetTraditionRate(), info.GetActiveBuffRate(Buff.BuffCategory.Tradition), is_display_buff_rate: true);
        else
            m_rate.ChangeInfo(0, buff_value: -1, is_display_buff_rate: true);
    }

    private void UpdateViewSelectItem()
    {
        bool is_shown = m_select_type == SelectType.TraditionConsume && Consumed.Count > 0;
        m_obj_select_item.SetActive(is_shown);
        if (!is_shown)
            return;
        for (int i = 0; i < m_icon_list.Length; i++)
        {
            // Places past the end of the list get null and are hidden: with one thing chosen,
            // place 0 shows and place 1 does not.
            SelectItemInfo? chosen = Consumed.ElementAtOrDefault(i);
            m_icon_list[i].GameObject.SetActive(chosen?.SimpleItem is not null);
            if (chosen?.SimpleItem is not { } item)
                continue;
            // An instance id marks a single part, which shows its awakened rank where a stack
            // shows its count.
            bool is_part = chosen.InstanceId >= 1;
            // The listener needs its own copy: the loop variable is shared by the closures and
            // would have its end value by the time of a click.
            int index = i;
            SetupIcon(
                m_icon_list[i],
                ItemIconType.Text,
                chosen.InstanceId,
                item.itemId,
                item.rarity,
                pit: -1,
                is_part ? "" : CountText(item.quantity),
                is_checked: false,
                is_active: true,
                flag_default_click_action: false,
                awakened_rank: is_part ? GetAwakenedSkillRank(chosen.InstanceId, item.itemId) : -1
            );
            m_icon_list[i].GetComponent<ButtonEx>()?.Clicked.SetListener(() => OnClickedButtonRemoveSelectItem(index));
        }
    }

    /// <summary>The same as touching it in the grid; what another tab has just goes.</summary>
    public void OnClickedButtonRemoveSelectItem(int index)
    {
        if (Consumed.ElementAtOrDefault(index) is not { } chosen || chosen.InstanceId < 1 && chosen.SimpleItem is null)
            return;
        // Looked up as Checked names things: parts by instance id, stacks by item id and rarity.
        ItemInfo? shown = m_select_item
            .OrNull()
            ?.GetItemInfo(chosen.InstanceId >= 1 ? chosen.InstanceId : chosen.SimpleItem!.itemId, chosen.SimpleItem?.rarity ?? 0);
        // Going through the grid's item keeps the usual questions and, for a larger stack, the
        // count dialog. What the grid does not list is removed whole, without a question.
        if (shown is not null)
        {
            OnClickedButtonSelectItem(shown);
            return;
        }
        Consumed.RemoveAt(index);
        m_select_item.OrNull()?.SetParam(ActiveParams);
        UpdateView();
    }

    /// <summary>
    /// The step's own tab is chosen only if the panel was absent, hidden or showing something of
    /// type Other; otherwise the player's tab stays. That state is read before ChangeInfo puts the
    /// new item in. Null hides the panel but keeps it for the next touch.
    /// </summary>
    private void SetupStatus(ItemInfo? item)
    {
        if (item is null)
        {
            m_status.OrNull()?.SetActiveAnimation(false, on_finished: null);
            return;
        }
        // a book has no tabs, so after it none is chosen either
        bool opens = !m_status.IsAlive() || !m_status.GameObject.ActiveSelf || m_status.SelectInfoType == MenuStatusMain.InfoType.Other;
        if (!m_status.IsAlive())
            m_status = MenuStatusMain.Instantiate(
                new MenuStatusMain.Arg(MenuStatusMain.SceneType.WorkshopParts, item, item_info_compare: null, m_obj_info)
            );
        else
            m_status.ChangeInfo(item);
        if (opens)
            m_status.OrNull()?.OnClickedButtonTab(Now.StatusTab);
        if (m_obj_info.GameObject.GetComponentInParent<ScrollView>() is { } window)
            window.NormalizedPosition = System.Numerics.Vector2.UnitY; // another part begins with its name
        m_status.OrNull()?.SetActiveAnimation(true, on_finished: null);
    }
}
