/*
 * Shows one way to draw as a key and passes on taps and flicks. Instantiate builds the key from an
 * Arg, which stays its only state; ChangeInfo copies another option's values into that same Arg,
 * and UpdateView repaints everything from it. The Arg also holds the rules on steps, limits and
 * affordable draws that the painting and the tap check share. A tap goes out through OnExecute
 * after the checks in OnClickedButton, a flick through OnFlick without them.
 */
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The key of one way to draw: what it costs, how often the player can pay for it, and the step it stands for where draws go by
/// steps.</summary>
public sealed class MenuGashaButton : Component
{
    /// <summary>
    /// Num equals the number of real kinds, so a new kind belongs before it. Instantiate gives
    /// anything but Large the normal layout.
    /// </summary>
    public enum ButtonType
    {
        Normal,
        Large,
        Num,
        Invalid = -1,
    }

    private const string RESOURCE_PATH_NORMAL = "Menu/Gasha/MenuGashaButton",
        RESOURCE_PATH_LARGE = "Menu/Gasha/MenuGashaStepupButton";
    /// <summary>
    /// OTHER_STEP is added to a picture's name for steps whose turn it isn't. FREE_ONCE_A_DAY is
    /// the text id for which ShowBalloon writes no words.
    /// </summary>
    private const string BUNDLE_BUTTON = "Assets/Data/Bundle/xxxxx/Menu/Gasha",
        BUNDLE_POP = "Assets/Data/Bundle/Common/Menu/Gasha",
        OTHER_STEP = "_F",
        FREE_ONCE_A_DAY = "TEXT_ID_GASHA_BALLOON_ONCE_DAY_FREE";
    private const string STATE_ON = "Gasha_stepup_on",
        STATE_OFF = "Gasha_stepup_off";

    /// <summary>
    /// Changeable on purpose, as the key keeps this instance while ChangeInfo overwrites its
    /// values. The defaults of -1 for both step numbers mean a key outside any order of steps.
    /// </summary>
    public sealed class Arg(
        ButtonType button_type,
        int consume_info,
        int consume_price,
        int consume_price_before,
        int limit_type,
        int limit,
        int limit_default,
        string pop_image,
        string pop_text,
        string button_name,
        bool flag_enable,
        bool flag_badge_text,
        RectTransform? parent,
        int step_no = -1,
        int step_no_current = -1,
        Action<Vector2>? on_flick = null
    )
    {
        /// <summary>
        /// Fixed, because the layout was chosen by it when the key was made.
        /// </summary>
        public ButtonType ButtonType { get; } = button_type;

        /// <summary>The currency or ticket.</summary>
        public int ConsumeInfo { get; set; } = consume_info;
        /// <summary>
        /// Below 1 the draw is free.
        /// </summary>
        public int ConsumePrice { get; set; } = consume_price;

        /// <summary>Above 0: there is a discount.</summary>
        public int ConsumePriceBefore { get; set; } = consume_price_before;

        /// <summary>0 = as often as one likes.</summary>
        public int LimitType { get; set; } = limit_type;
        /// <summary>
        /// Draws left; it counts only when LimitType isn't 0.
        /// </summary>
        public int Limit { get; set; } = limit;
        /// <summary>
        /// Only fills the balloon's text; whether one can draw depends on Limit.
        /// </summary>
        public int LimitDefault { get; set; } = limit_default;
        public string PopImage { get; set; } = pop_image;
        public string PopText { get; set; } = pop_text;
        public string ButtonName { get; set; } = button_name;
        public bool FlagEnable { get; set; } = flag_enable;

        /// <summary>The badge tells how many draws the player can pay.</summary>
        public bool FlagBadgeText { get; set; } = flag_badge_text;
        /// <summary>
        /// Counted from 0 and shown from 1; a negative number means no step.
        /// </summary>
        public int StepNo { get; set; } = step_no;
        public int StepNoCurrent { get; set; } = step_no_current;
        public RectTransform? Parent { get; set; } = parent;
        public EventList OnExecute { get; } = new();
        public Action<Vector2>? OnFlick { get; set; } = on_flick;

        /// <summary>
        /// Translates the server's option. Without a consume item, id and price both become 0,
        /// which CountFor takes as free; isDisable is turned round into FlagEnable.
        /// </summary>
        public static Arg Of(
            LotteryExecData option,
            ButtonType button_type,
            bool flag_badge_text,
            RectTransform? parent,
            int step_no = -1,
            int step_no_current = -1,
            Action<Vector2>? on_flick = null
        ) =>
            new(
                button_type,
                option.consumeItem?.itemId ?? 0,
                option.consumeItem?.quantity ?? 0,
                option.beforeDiscount,
                option.execLimitType,
                option.execLimit,
                option.originalExecLimit,
                option.popType,
                option.popTextId,
                option.buttonImage,
                !option.isDisable,
                flag_badge_text,
                parent,
                step_no,
                step_no_current,
                on_flick
            );

        public bool IsStep => StepNo >= 0;
        /// <summary>
        /// Also true for a key without steps, where both numbers are -1, so ask IsStep as well.
        /// </summary>
        public bool IsCurrentStep => StepNo == StepNoCurrent;

        /// <summary>A step that isn't the player's turn: it looks on, and takes flicks only.</summary>
        public bool IsOtherStep => StepNoCurrent >= 0 && StepNo != StepNoCurrent;

        /// <summary>
        /// Says nothing about the player's purse, which is checked at the tap. A limited option
        /// with Limit 0 can't be drawn.
        /// </summary>
        public bool CanDraw => FlagEnable && (LimitType == 0 || Limit > 0);

        /// <summary>How many draws the player can have now.</summary>
        public int CountFor(int owned)
        {
            // With 1250 owned, a price of 300 and a limit of 3, the purse allows 4 and the result
            // is 3. Free draws take the first branch, which also keeps the division from meeting a
            // price of 0: they give the limit, or 1 when there is none.
            int most = LimitType == 0 ? int.MaxValue : Limit;
            return ConsumePrice < 1
                ? LimitType == 0
                    ? 1
                    : Limit
                : Math.Min(owned / ConsumePrice, most);
        }
    }

    [SceneData]
    private GameObject m_obj_button = null!;

    [SceneData]
    private Image m_image_button = null!;

    [SceneData]
    private GameObject m_obj_consume_item = null!;

    [SceneData]
    private Image m_image_consume_item = null!;

    [SceneData]
    private Label m_text_consume_item = null!;

    [SceneData]
    private GameObject m_obj_consume_item_sale = null!;

    [SceneData]
    private Image m_sale_image_consume_item = null!;

    [SceneData]
    private Label m_text_consume_item_base = null!;

    [SceneData]
    private Label m_sale_text_consume_item = null!;

    /// <summary>
    /// Index 0 is the badge with the number, index 1 the one without; ShowBadge lights one at most.
    /// </summary>
    [SceneData]
    private GameObject[] m_obj_badge = [];

    [SceneData]
    private Label? m_text_badge;

    [SceneData]
    private GameObject m_obj_unusable = null!;

    [SceneData]
    private GameObject m_obj_pop = null!;

    [SceneData]
    private Image m_image_pop = null!;

    [SceneData]
    private Label m_text_pop = null!;

    [SceneData]
    private Label? m_text_step;

    [SceneData]
    private GameObject? m_obj_next;

    [SceneData]
    private Animator? m_animator;
    /// <summary>
    /// Null until Instantiate sets it; until then updates, taps and flicks do nothing.
    /// </summary>
    private Arg? m_arg;

    public static MenuGashaButton? Instantiate(Arg arg)
    {
        MenuGashaButton? made = Widget.Make<MenuGashaButton>(
            arg.ButtonType == ButtonType.Large ? RESOURCE_PATH_LARGE : RESOURCE_PATH_NORMAL,
            arg.Parent
        );
        if (made is null)
            return null;
        // Has to be set before UpdateView, which returns at once without it.
        made.m_arg = arg;
        made.UpdateView();
        return made;
    }

    /// <summary>Shows another option; the kind of key and its place stay.</summary>
    public void ChangeInfo(Arg info, Action? on_execute)
    {
        if (m_arg is not { } arg)
            return;
        // Copied one by one, so a new property of Arg that may change has to be added here too.
        // ButtonType and Parent are left out.
        arg.ConsumeInfo = info.ConsumeInfo;
        arg.ConsumePrice = info.ConsumePrice;
        arg.ConsumePriceBefore = info.ConsumePriceBefore;
        arg.LimitType = info.LimitType;
        arg.Limit = info.Limit;
        arg.LimitDefault = info.LimitDefault;
        arg.PopImage = info.PopImage;
        arg.PopText = info.PopText;
        arg.ButtonName = info.ButtonName;
        arg.FlagEnable = info.FlagEnable;
        arg.FlagBadgeText = info.FlagBadgeText;
        arg.StepNo = info.StepNo;
        arg.StepNoCurrent = info.StepNoCurrent;
        arg.OnFlick = info.OnFlick;
        // The listener comes from the parameter; whatever hangs on info.OnExecute is not taken
        // over.
        arg.OnExecute.SetListener(on_execute);
        UpdateView();
    }

    public GameObject? GetButtonObject(int button_id) => button_id == Definitions.Button.FUNC_EXEC_LOTTERY ? m_obj_button : null;

    public void OnClickedButton()
    {
        // Steps stay interactable for the sake of flicks even when nothing can be drawn, so such
        // taps do arrive and have to be stopped here.
        if (m_arg is not { CanDraw: true } arg || arg.IsOtherStep)
            return;
        if (MenuUtility.CheckMoneyItemCount(arg.ConsumeInfo, arg.ConsumePrice, MenuGashaManager.GetGashaTypeName()))
            arg.OnExecute.Invoke();
    }

    /// <summary>So that a key is whole from its first moment on.</summary>
    internal static void FetchPictures(LotteryExecData option, bool is_step)
    {
        // Without an image the sprites are only loaded ahead. The names must be built just as in
        // UpdateView, or the wrong pictures are fetched.
        MenuUtility.LoadSprite(image: null, BUNDLE_BUTTON, "Texture/", option.buttonImage);
        if (is_step)
            MenuUtility.LoadSprite(image: null, BUNDLE_BUTTON, "Texture/", option.buttonImage + OTHER_STEP);
        MenuUtility.LoadConsumeIconSprite(image: null, option.consumeItem?.itemId ?? 0);
    }

    public void OnFlicked(Vector2 direction) => m_arg?.OnFlick?.Invoke(direction);

    public void UpdateView()
    {
        if (m_arg is not { } arg)
            return;
        // Worked out once, so that badge and balloon show the same number.
        int count = arg.CountFor(MenuUtility.GetConsumeItemCount(arg.ConsumeInfo));
        ShowPrice(arg);
        MenuUtility.LoadSprite(m_image_button, BUNDLE_BUTTON, "Texture/", arg.ButtonName + (arg.IsOtherStep ? OTHER_STEP : ""));
        ShowBadge(arg, count);
        ShowBalloon(arg, count);
        ShowStep(arg);
        // Steps that aren't the player's turn have their own picture and don't get this mark.
        m_obj_unusable.SetActive(!arg.CanDraw && !arg.IsOtherStep);
        if (m_obj_button.GetComponent<ButtonEx>() is not { } button)
            return;
        button.IsInteractable = arg.CanDraw || arg.IsStep; // steps can be swiped also when all were drawn
        button.IsEnableFlick = arg.OnFlick is not null;
    }

    private void ShowPrice(Arg arg)
    {
        m_obj_consume_item.SetActive(arg.ConsumePriceBefore < 1);
        m_obj_consume_item_sale.SetActive(arg.ConsumePriceBefore > 0);
        // Both groups get the price, though only one is chosen above, so neither keeps an old
        // number when a discount begins or ends.
        foreach (Label? price in (Label?[])[m_text_consume_item, m_sale_text_consume_item])
            if (price.IsAlive())
                price.Text = arg.ConsumePrice.ToCommaString();
        m_text_consume_item_base.Text = arg.ConsumePriceBefore.ToCommaString();
        MenuUtility.LoadConsumeIconSprite(m_image_consume_item, arg.ConsumeInfo);
        MenuUtility.LoadConsumeIconSprite(m_sale_image_consume_item, arg.ConsumeInfo);
        MenuShopPlate.ShowPayable(arg.ConsumeInfo, arg.ConsumePrice, m_obj_consume_item, m_obj_consume_item_sale);
    }

    private void ShowBadge(Arg arg, int count)
    {
        // -1 matches no index and so hides the badges: nothing can be drawn, or it is another
        // step's turn. Otherwise FlagBadgeText picks the numbered badge.
        int chosen =
            count < 1 || arg.IsStep && !arg.IsCurrentStep ? -1
            : arg.FlagBadgeText ? 0
            : 1;
        for (int i = 0; i < m_obj_badge.Length; i++)
            m_obj_badge[i].SetActive(i == chosen);
        // 99 is still written out; from 100 on the footer's text for large counts takes over.
        if (m_text_badge.IsAlive())
            m_text_badge.Text =
                count < 1 || !arg.FlagBadgeText ? ""
                : count > 99 ? Footer.BadgeManager.TextOptionOver99
                : count.ToString();
    }

    private void ShowBalloon(Arg arg, int count)
    {
        bool has_balloon = arg.PopImage.Length > 0;
        // An empty text and the once-a-day text both leave the label blank, but the balloon itself
        // depends only on its picture. The first placeholder takes what the player can draw now,
        // the second the full limit.
        m_text_pop.Text =
            !has_balloon || arg.PopText.Length == 0 || arg.PopText == FREE_ONCE_A_DAY
                ? ""
                : TextTable
                    .GetText(arg.PopText)
                    .Replace("{GASHA_STRAIGHT_LIMIT}", count.ToString())
                    .Replace("{GASHA_COUNT_LIMIT_DAILY}", arg.LimitDefault.ToString());
        m_obj_pop.SetActive(has_balloon);
        if (has_balloon)
            MenuUtility.LoadSprite(m_image_pop, BUNDLE_POP, "Texture/", arg.PopImage);
    }

    private void ShowStep(Arg arg)
    {
        m_text_step.ShowText(arg.IsStep ? (arg.StepNo + 1).ToString() : "");
        // Marks only the step straight after the current one: with the current step at 1, that is
        // step 2, shown as 3.
        m_obj_next.OrNull()?.SetActive(arg.IsStep && arg.StepNo == arg.StepNoCurrent + 1);
        if (m_animator.IsAlive())
            MenuUtility.WaitActiveObject(
                m_animator.GameObject,
                () =>
                {
                    // Checked again after the wait, since the key may have been hidden meanwhile.
                    // Steps already passed get the off state; the current and later ones, and keys
                    // without steps, get the on state. The numbers are read at this moment, so a
                    // ChangeInfo in between counts.
                    if (m_animator.GameObject.ActiveInHierarchy)
                        m_animator.Play(arg.IsStep && arg.StepNo < arg.StepNoCurrent ? STATE_OFF : STATE_ON);
                },
                wait_count: 3
            );
    }
}
