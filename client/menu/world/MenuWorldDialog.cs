/*
 * Shows a window for the world's maps with a title, up to two keys and sections that the caller
 * adds after Instantiate. SetArg fills in the texts, the ticket selector and the keys, then starts
 * the opening animation, whose end invokes OnOpened. Either key leads to Close, which marks the
 * window as closing, plays the animation, invokes that key's event and destroys the window.
 * UseThicketCount follows the selector and drives the costs that SetActiveSkip and ShowCost
 * display.
 */
using System.Collections;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The window of the world's maps: items, challenges with what they pay, or the tickets that skip a race.</summary>
public sealed class MenuWorldDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/World/MenuWorldDialog";
    /// <summary>
    /// Limits one use, even when the player holds more tickets.
    /// </summary>
    public const int SkipThicketMax = 50;

    /// <param name="button_text">A text or its id; without one there is no such key.</param>
    /// <param name="consume_item">What one use costs.</param>
    public sealed class Arg(
        string title,
        string map_name,
        string button_text,
        string sub_button_text = "",
        SimpleItem? consume_item = null,
        bool flag_button_se = true,
        bool flag_sub_button_se = true,
        List<Buff.BuffInfo>? buff_list = null,
        RectTransform? parent = null
    )
    {
        public string Title { get; set; } = title;
        public string MapName { get; set; } = map_name;
        /// <summary>
        /// ShowCost replaces this list with a shorter one when buffs are over.
        /// </summary>
        public List<Buff.BuffInfo>? BuffList { get; set; } = buff_list;
        public string ButtonText { get; set; } = button_text;
        public string SubButtonText { get; set; } = sub_button_text;
        public SimpleItem? ConsumeItem { get; set; } = consume_item;
        public bool FlagButtonSe { get; set; } = flag_button_se;
        public bool FlagSubButtonSe { get; set; } = flag_sub_button_se;
        public RectTransform? Parent { get; set; } = parent;

        /// <summary>Tickets that are chosen at first.</summary>
        public int TicketCount { get; set; } = 1;
        /// <summary>
        /// Invoked at the end of the opening animation; the stars of newly met challenges and the
        /// touch area of TakeAnyTouch wait for it.
        /// </summary>
        public EventList OnOpened { get; } = new();
        public EventList OnMainButton { get; } = new();
        public EventList OnSubButton { get; } = new();
        /// <summary>
        /// Invoked from OnDestroyed, so it comes however the window goes; after a key it follows
        /// that key's own event.
        /// </summary>
        public EventList OnClosed { get; } = new();

        public Arg SetParent(RectTransform? parent)
        {
            Parent = parent;
            return this;
        }
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private TextTableText m_title_text = null!;

    [SceneData]
    private TextTableText m_map_name_text = null!;

    [SceneData]
    private RectTransform m_parent_obj_base = null!;

    [SceneData]
    private GameObject m_obj_item = null!;

    [SceneData]
    private RectTransform m_obj_item_parts = null!;

    [SceneData]
    private GameObject m_obj_item_plate = null!;

    [SceneData]
    private GameObject m_obj_challenge = null!;

    [SceneData]
    private RectTransform[] m_obj_challenge_parts = [];

    [SceneData]
    private GameObject m_obj_skip = null!;

    [SceneData]
    private RectTransform m_obj_skip_multi_select = null!;

    [SceneData]
    private RectTransform m_obj_skip_buff = null!;

    [SceneData]
    private Image m_image_skip_icon = null!;

    [SceneData]
    private Image m_image_skip_icon_s = null!;

    [SceneData]
    private Image m_image_skip_icon_plate = null!;

    [SceneData]
    private Label m_text_skip_name = null!;

    [SceneData]
    private Label m_text_skip_cost = null!;

    [SceneData]
    private Label m_text_skip_has = null!;

    [SceneData]
    private RectTransform m_obj_gats_layout = null!;

    [SceneData]
    private ButtonEx m_obj_button_main = null!;

    [SceneData]
    private TextTableText m_text_button_main = null!;

    [SceneData]
    private ButtonEx m_obj_button_sub = null!;

    [SceneData]
    private TextTableText m_text_button_sub = null!;
    private Arg? m_arg;
    private MultipleSelect? m_select;
    /// <summary>
    /// Unscaled clock time until which the main key is held back; at 0 it answers at once.
    /// </summary>
    private double m_read_until;
    /// <summary>
    /// Set by the first early press, so that further ones don't queue a second answer.
    /// </summary>
    private bool m_is_still_read;

    /// <summary>Tickets to be used.</summary>
    public int UseThicketCount { get; private set; }

    private static int Tickets => MenuUtility.GetConsumeItemCount(MenuWorldManager.ItemIdSkipThicket);

    public static MenuWorldDialog? Instantiate(Arg arg)
    {
        MenuWorldDialog? made = Widget.Make<MenuWorldDialog>(TEMPLATE_PATH, arg.Parent.OrNull() ?? DialogRoot.GetInstance?.Transform);
        made?.SetArg(arg);
        return made;
    }

    public static void Destroy(MenuWorldDialog? dialog) => EngineObject.Destroy(dialog.OrNull()?.GameObject);

    private void SetArg(Arg arg)
    {
        // Stored first, because SetupSelect takes the initial number of tickets from it.
        m_arg = arg;
        (m_title_text.text, m_map_name_text.text) = (arg.Title, arg.MapName);
        SetupSelect();
        SetupButton(m_obj_button_sub, m_text_button_sub, arg.SubButtonText, takes_back_key: true);
        // The back key belongs to the sub key; the main key takes it only when there is no sub
        // key.
        SetupButton(m_obj_button_main, m_text_button_main, arg.ButtonText, arg.SubButtonText.Length == 0);
        KeyTouch.Set(m_obj_button_main.GameObject, m_obj_button_main.IsClickOnEscape);
        MenuUtility.WaitAnimation(m_animator, "CM_Dialog_In", layer_index: 0, arg.OnOpened.Invoke, flag_wait_start: false);
    }

    private static void SetupButton(ButtonEx button, TextTableText label, string text, bool takes_back_key)
    {
        button.GameObject.SetActive(text.Length > 0);
        button.IsClickOnEscape = takes_back_key && text.Length > 0;
        label.text = text;
    }

    private void SetupSelect()
    {
        // With 80 tickets the highest choice is 50, with 3 it is 3. With none, the count and both
        // limits become 0, so the lowest choice never exceeds the highest.
        int max = Math.Min(Tickets, SkipThicketMax);
        UseThicketCount = Math.Min(m_arg?.TicketCount ?? 1, max);
        if (m_select.IsAlive())
        {
            m_select.ChangeInfo(UseThicketCount, max, Math.Min(1, max));
            return;
        }
        var select = new MultipleSelect.Arg(UseThicketCount, max, Math.Min(1, max), m_obj_skip_multi_select);
        select.OnChangeValue.AddListener(count =>
        {
            // The count has to be stored before the redraw, which reads it for the number of
            // tickets and the costs.
            UseThicketCount = count;
            SetActiveSkip(true);
        });
        m_select = MultipleSelect.Instantiate(select);
    }

    protected override void OnDestroyed() => m_arg?.OnClosed.Invoke();

    /// <summary>Who presses at once still sees what it tells: the answer counts a moment later.</summary>
    public void OnClickedButtonMain()
    {
        // With m_read_until at 12.0 and the clock at 11.4, the answer follows after about 600
        // milliseconds, and presses in between are dropped.
        double left = m_read_until - App.Current.Clock.UnscaledTime;
        if (left <= 0)
            AnswerMain();
        else if (!m_is_still_read)
        {
            m_is_still_read = true;
            MenuUtility.WaitMilliSecond((int)(left * 1000), AnswerMain);
        }
    }

    private void AnswerMain()
    {
        // A delayed answer may find the window destroyed or already closing through the sub key,
        // so both are checked again here.
        if (IsDestroyed || m_arg is not { } arg || IsClosing)
            return;
        if (arg.FlagButtonSe)
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        Close(arg.OnMainButton);
    }

    /// <summary>
    /// This key isn't held back by the reading time. Pressed while a main answer is pending, it
    /// wins, because AnswerMain then finds the window closing.
    /// </summary>
    public void OnClickedButtonSub()
    {
        if (m_arg is not { } arg || IsClosing)
            return;
        if (arg.FlagSubButtonSe)
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);
        Close(arg.OnSubButton);
    }

    /// <summary>Once it stands, a touch beside the main key is one on it: for what is only there to be read.</summary>
    public void TakeAnyTouch()
    {
        // The time to read runs from this call, not from the end of the opening animation. Touches
        // beside the key go through OnClickedButtonMain and are held back in the same way.
        m_read_until = App.Current.Clock.UnscaledTime + SelectDialog.SECONDS_TO_READ;
        m_arg?.OnOpened.AddListener(() =>
        {
            if (!IsDestroyed)
                TouchAnywhere.Add(GameObject, OnClickedButtonMain);
        });
    }

    /// <summary>
    /// The animator's own parameter is the only record of this state; Close sets it, and both
    /// answers check it.
    /// </summary>
    private bool IsClosing => m_animator.GetBool("FlagClose");

    private void Close(EventList answer)
    {
        // Set before the animation starts, so that a second press during it finds the window
        // closing and only the first answer counts.
        m_animator.SetBool("FlagClose", true);
        MenuUtility.WaitAnimation(m_animator, "CM_Dialog_Out", 0, () =>
        {
            if (IsDestroyed)
                return;
            // The answer comes before Destroy, so its listeners still find the window and can read
            // UseThicketCount from it.
            Guard.Run(answer.Invoke, "closed world dialog");
            EngineObject.Destroy(GameObject);
        });
    }

    // Sections

    public void AddPartsItem(List<SimpleItem>? items)
    {
        if (items is not { Count: > 0 })
            return;
        m_obj_item.SetActive(true);
        int shown = 0;
        // Null entries are skipped and take up no plate.
        foreach (SimpleItem item in items.OfType<SimpleItem>())
        {
            // Plates already in the layout are used first, and the template is copied only when
            // they run out: 3 items on 2 plates make one copy.
            GameObject plate =
                shown < m_obj_item_parts.ChildCount
                    ? m_obj_item_parts.GetChild(shown).GameObject
                    : Instantiate(m_obj_item_plate, m_obj_item_parts);
            // A plate needs a first child that holds the icon and a second with the name. One with
            // fewer is hidden but still counted, so the next item moves on to the next plate.
            bool fits = plate.Transform.ChildCount >= 2;
            if (fits)
            {
                MenuUtility.SetupIcon(
                    plate.Transform.GetChild(0).GetChild(0).GetComponent<IconParts>(),
                    MenuUtility.ItemIconType.Text,
                    instance_id: 0,
                    item.itemId,
                    item.rarity,
                    pit: -1,
                    MenuUtility.CountText(item.quantity)
                );
                plate.Transform.GetChild(1).GetComponent<Label>()!.Text = MenuUtility.GetItemName(item.itemId) ?? "";
            }
            plate.SetActive(fits);
            shown++;
        }
        // Plates beyond the last item are hidden, or they would show what they held before.
        for (int i = shown; i < m_obj_item_parts.ChildCount; i++)
            m_obj_item_parts.GetChild(i).GameObject.SetActive(false);
    }

    /// <summary>Those that were met between the two levels are celebrated.</summary>
    public void AddPartsChallenge(List<RaceWorldStageChallengeMaster>? challenges, int old_level, int new_level)
    {
        if (challenges is null)
            return;
        m_obj_challenge.SetActive(true);
        // The loop runs over the places in the layout: challenges beyond them get no row, and
        // places without a challenge are hidden.
        for (int i = 0; i < m_obj_challenge_parts.Length; i++)
        {
            RaceWorldStageChallengeMaster? row = challenges.ElementAtOrDefault(i);
            m_obj_challenge_parts[i].GameObject.SetActive(row is not null);
            if (row is null)
                continue;
            // Whether it is met is judged by the old level, so a challenge that was just won
            // appears without its star and gets it once the window stands.
            var reward = MenuWorldChallengeReward.Instantiate(
                new MenuWorldChallengeReward.Arg(row.level, row.rewardList, old_level >= row.level, m_obj_challenge_parts[i])
            );
            // Only levels above the old and up to the new one go on. With challenges at 1, 2 and
            // 3, an old level of 1 and a new one of 2, the first has its star already, the second
            // gets it now and the third stays without.
            if (old_level >= row.level || row.level > new_level)
                continue;
            m_arg?.OnOpened.AddListener(() => reward.OrNull()?.StartGetAcnimation(null));
            foreach (SimpleItem item in row.rewardList ?? [])
                MenuUtility.SetDirty(item.itemId);
        }
    }

    public void AddPartsObj(GameObject? part)
    {
        if (!part.IsAlive())
            return;
        part.Transform.SetParent(m_parent_obj_base, keepWorldPlacement: false);
        StartRoutine(Resize());
    }

    public void RemoveParts(int index)
    {
        if (GetPartsObject(index) is not { } part)
            return;
        // The part is detached, not destroyed, and the parts after it move down by one index.
        part.Transform.SetParent(null);
        StartRoutine(Resize());
    }

    /// <summary>
    /// As an unsigned number, -1 becomes 4294967295, so one comparison refuses negative indexes as
    /// well as those past the end.
    /// </summary>
    public GameObject? GetPartsObject(int index) =>
        (uint)index < (uint)m_parent_obj_base.ChildCount ? m_parent_obj_base.GetChild(index).GameObject : null;

    /// <summary>The window takes the height of its content once it stands.</summary>
    private IEnumerator Resize()
    {
        // Checked once a frame until the animator's current state is at least half through; only
        // then is the layout marked.
        while (m_animator.GetState().NormalizedTime < 0.5f)
            yield return null;
        App.Current.Interface.MarkForLayout(m_parent_obj_base);
    }

    /// <summary>The tickets that skip a race, and what the chosen number costs.</summary>
    public void SetActiveSkip(bool flag_active)
    {
        if (m_arg is not { } arg)
            return;
        int tickets = Tickets,
            item = MenuWorldManager.ItemIdSkipThicket;
        // Without tickets the section stays hidden even when asked for, but the cost below is
        // drawn in either case.
        m_obj_skip.SetActive(flag_active && tickets > 0);
        if (m_obj_skip.ActiveSelf)
        {
            MenuUtility.LoadIconSprite(m_image_skip_icon, item, IconSpriteType.Small);
            MenuUtility.LoadConsumeIconSprite(m_image_skip_icon_s, item);
            MenuUtility.LoadCommonSprite(m_image_skip_icon_plate, "CM_IcnPlate99");
            m_text_skip_name.Text = TextTable.GetText("TEXT_ID_CONSUME") + MenuUtility.GetItemName(item);
            m_text_skip_cost.Text = UseThicketCount.ToCommaString();
            m_text_skip_has.Text = tickets.ToCommaString();
        }
        ShowCost(arg);
    }

    private void ShowCost(Arg arg)
    {
        // Without a consume item, both item and cost are 0 and the cost layout is hidden further
        // down.
        int item = arg.ConsumeItem?.itemId ?? 0,
            cost = arg.ConsumeItem?.quantity ?? 0,
            less = MenuWorldManager.CalcConsumeCost(item, cost, arg.BuffList);
        // The callback drops the buffs that are over and draws again, so the reduced price is
        // worked out from those that remain.
        m_obj_skip_buff.ShowBuffs(arg.BuffList, () =>
        {
            arg.BuffList = arg.BuffList?.FindAll(static buff => !buff.IsOver);
            ShowCost(arg);
        });
        m_obj_gats_layout.GameObject.SetActive(arg.ConsumeItem is not null);
        // Both prices are for a single use and grow with the tickets: 10 reduced to 8, with 3
        // tickets, is shown as 30 and 24.
        if (arg.ConsumeItem is not null)
            m_obj_gats_layout.ShowCost(item, cost * UseThicketCount, less * UseThicketCount, is_white: false);
    }
}
