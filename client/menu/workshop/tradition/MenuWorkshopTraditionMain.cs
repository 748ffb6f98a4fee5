/*
 * Lets the player pick the place on a body that a new skill goes to, and passes the choice on
 * through the shared selection. Setup takes over an earlier choice, and UpdateView redraws
 * everything from m_select_skill_index and the body's current slots. It runs again after a click
 * on an open place and when a buff ends. Deciding stores the place in SelectSlotIndex and goes on
 * to the choice of what to consume; closing resets it and goes back.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>A body and its places for skills: which one shall get a new skill?</summary>
[SceneBehaviour]
public sealed class MenuWorkshopTraditionMain : WorkshopScreen
{
    /// <summary>
    /// BODY_FACTOR turns the rate of a book into that of a body: 10 becomes 100 for place 0, and 5
    /// becomes 50 for places 1 and 2.
    /// </summary>
    private const int SITUATION = 7,
        SIDE_SLOTS_CONFIRM = 70,
        FIRST_SLOT_CONFIRM = 71,
        BODY_FACTOR = 10;

    /// <summary>By place, what one book gives in percent.</summary>
    private static readonly float[] s_book_rates = [10, 5, 5];

    [SceneData]
    private IconParts m_icon = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private MenuWorkshopItemRate[] m_item_rate = [];

    [SceneData]
    private SkillLayout[] m_skill_plate = [];

    [SceneData]
    private Image m_image_tradition_num = null!;

    [SceneData]
    private Label m_text_tradition_num = null!;
    /// <summary>
    /// The place picked on this screen, or -1 for none. It reaches the selection only on deciding.
    /// </summary>
    private int m_select_skill_index = -1;

    /// <summary>It is passed on once.</summary>
    private bool m_is_main_done;

    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, SelectInfo? select_info) =>
        Change(SceneID.WorkshopTraditionMain, new() { Manager = manager, Selection = select_info });

    private protected override bool NeedsBuffs => true;
    /// <summary>
    /// m_select_info may be null here, and the footer then gets no buffs. When a buff runs out,
    /// UpdateView draws the rates again without leaving the screen.
    /// </summary>
    private protected override Footer.ChangeSelectInfo FooterInfo =>
        new(Footer.TopModeButtonType.Machine)
        {
            on_back = OnClickedButtonClose,
            on_execute = OnClickedButtonDecide,
            text_execute = "TEXT_ID_WORKSHOP_DECIDE_TRADITION_SLOT",
            buff_list = m_select_info?.GetActiveBuffList(Buff.BuffCategory.Tradition),
            on_buff_ended = UpdateView,
        };

    protected override void Setup()
    {
        // Coming back from a later step finds the place still in the selection and marks it again;
        // -1 there leaves nothing marked.
        if (m_select_info!.SelectSlotIndex >= 0)
            m_select_skill_index = m_select_info.SelectSlotIndex;
        UpdateView();
        RunTutorial();
    }

    private void UpdateView()
    {
        long instance_id = m_select_info!.BaseInstanceId;
        ShowBase(m_icon);
        m_text_name.Text = MenuUtility.GetItemName(m_select_info.BaseItemInfo?.SimpleItem?.itemId ?? 0) ?? "";
        List<BodySkillSlot>? slots = MenuUtility.GetPartsBodySkillSlotList(instance_id);
        // Found out anew on each redraw, before the code below and the click handler rely on it. A
        // body without slots, or with an empty place 0, counts as not done.
        m_is_main_done = slots?.Find(static slot => slot.slot == 0)?.status == 1;
        for (int i = 0; i < m_item_rate.Length; i++)
            ShowRate(i);
        m_item_rate[0].GameObject.SetActive(!m_is_main_done); // it takes nothing any more
        for (int i = 0; i < m_skill_plate.Length; i++)
            ShowSkill(i, slots?.Find(slot => slot.slot == i));
        m_image_tradition_num.Color = Color.Parse(m_is_main_done ? "#a6a6a6" : "#b7c6c7");
        m_text_tradition_num.Text = TextTable.GetText(m_is_main_done ? "TEXT_ID_TRADITION_END" : "TEXT_ID_FEW_MORE_TIME", 1);
        // The button needs a chosen place. A choice of place 0 carried over from before is ruled
        // out too once the main skill is done.
        if (m_footer.IsAlive())
            m_footer.ExecuteButtonInteractable = m_select_skill_index >= 0 && !(m_is_main_done && m_select_skill_index == 0);
        // A chosen place gives 71, 72 or 73 for places 0, 1 and 2. With none chosen it is 70 if
        // only the side places are left, and otherwise 0.
        m_workshop_mechanic
            .OrNull()
            ?.ChangeSituation(
                SITUATION,
                m_select_skill_index >= 0 ? FIRST_SLOT_CONFIRM + m_select_skill_index
                    : m_is_main_done ? SIDE_SLOTS_CONFIRM
                    : 0
            );
    }

    private void ShowRate(int slot)
    {
        // A plate beyond the table gets a rate of 0 instead of an exception.
        float book = s_book_rates.ElementAtOrDefault(slot);
        var arg = new MenuWorkshopItemRate.Arg(
            slot is 1 or 2 ? MenuWorkshopItemRate.BodySkillType.Assist : MenuWorkshopItemRate.BodySkillType.Main,
            book * BODY_FACTOR,
            book,
            m_select_info!.GetActiveBuffRate(Buff.BuffCategory.Tradition),
            parent: null
        );
        // The handler captures this method's own parameter, so each plate keeps its number;
        // capturing the loop variable of UpdateView would give them all its final value. The Arg
        // is new on each redraw, so handlers don't pile up on it.
        arg.OnClickPlate.AddListener(() => onClickedSkillSlot(slot));
        m_item_rate[slot].SetArg(arg);
    }

    private void ShowSkill(int slot, BodySkillSlot? held)
    {
        // Only place 0 can be shown as done. A side place that already holds a skill stays open,
        // and its skill can be replaced.
        var arg = new SkillLayout.Arg(
            held?.bodySkillId ?? 0,
            parent: null,
            slot == 0 && held?.status == 1,
            slot == m_select_skill_index,
            slot == 0 ? SkillLayout.PlateType.MainSkill : SkillLayout.PlateType.AssistSkill
        );
        arg.OnClickPlate.AddListener(() => onClickedSkillSlot(slot));
        m_skill_plate[slot].SetArg(arg);
    }

    private void onClickedSkillSlot(int index)
    {
        // A finished main skill gets a message and the earlier choice stays. The skill plate of
        // place 0 is still there to be clicked, though its rate plate is hidden.
        if (index == 0 && m_is_main_done)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_TRADITION_MAIN_DONE");
            return;
        }
        m_select_skill_index = index;
        UpdateView();
    }

    public void OnClickedButtonDecide()
    {
        if (m_select_skill_index < 0 || m_select_info is null)
            return;
        // Written before leaving, because the next scene gets this same selection and needs the
        // place from it.
        m_select_info.SelectSlotIndex = m_select_skill_index;
        Leave(
            MenuWorkshopSelectItem.ChangeScene(m_manager, SelectType.TraditionConsume, m_select_info, NO_CATEGORY),
            OutGame_SE.Menu_General_Normal_Decide
        );
    }

    public void OnClickedButtonClose()
    {
        if (m_select_info is not { } info)
            return;
        // Without this, Setup would mark the old place again when the player next comes here with
        // the same selection.
        info.SelectSlotIndex = -1;
        // The body selection is opened only when LeaveToEntrance reports that it hasn't taken the
        // player back.
        if (!LeaveToEntrance(info.SelectPositionId))
            Leave(
                MenuWorkshopSelectItem.ChangeScene(m_manager, SelectType.TraditionBase, info, NO_CATEGORY),
                OutGame_SE.Menu_General_Tap_Cancel
            );
    }
}
