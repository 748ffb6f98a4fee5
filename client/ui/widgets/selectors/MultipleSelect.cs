/*
 * Lets the player choose a number between Min and Max by clicking, by holding a key or by jumping
 * to the most. Press is meant to be called again and again during a hold: m_hold_counter counts
 * those calls, and while it is above zero clicks are ignored. Letting go only sets a request, and
 * the next OnUpdate ends the hold. OnChangeValue is raised at each new value, OnExecute once a
 * click or a hold is finished.
 */
namespace Tavrin.Client.Ui;

/// <summary>A count with minus, plus and a key for the most; held keys run faster and faster.</summary>
public sealed class MultipleSelect : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/MultipleSelectLayout";
    /// <summary>
    /// The first call of a hold steps by one, the next nine change nothing, and from then on the
    /// value runs.
    /// </summary>
    private const int SLOW_REPEATS = 10;
    private const double SPEED_BASE = 0.1,
        SPEED_STEP = 50;

    public sealed class Arg
    {
        /// <summary>
        /// Max is raised to Min if it is lower, because Math.Clamp throws when its limits are
        /// crossed.
        /// </summary>
        public Arg(int value, int max, int min = 1, RectTransform? parent = null, bool flag_strengthen = false) =>
            (Value, Max, Min, Parent, FlagStrengthen) = (value, Math.Max(max, min), min, parent, flag_strengthen);

        public int Value { get; set; }
        public int Max { get; set; }
        public int Min { get; set; }

        /// <summary>As many can be paid: the key for the most goes no further, the others do.</summary>
        public int Payable { get; set; } = int.MaxValue;

        /// <summary>Stops at the limits instead of going round.</summary>
        public bool IsLimitStop { get; set; }
        public bool FlagStrengthen { get; set; }
        public RectTransform? Parent { get; set; }
        public EventList<int> OnExecute { get; } = new();
        public EventList<int> OnChangeValue { get; } = new();
    }

    [SceneData]
    private Label m_text_value = null!;

    [SceneData]
    private Label m_text_all = null!;

    [SceneData]
    private GameObject m_lv_obj = null!;

    [SceneData]
    private GameObject[] m_obj_button = [];

    [SceneData]
    private GameObject m_obj_button_max = null!;
    private Arg? m_arg;
    private int m_hold_counter;
    /// <summary>
    /// Running value of a hold with its fraction; the early steps are smaller than one and would be
    /// lost in an int.
    /// </summary>
    private double m_value_float;
    private bool m_flag_request_execute;

    public static MultipleSelect? Instantiate(Arg arg)
    {
        MultipleSelect? made = Widget.Make<MultipleSelect>(TEMPLATE_PATH);
        if (made is null)
            return null;
        made.m_arg = arg;
        made.PlaceBelow(arg.Parent);
        made.UpdateView(arg);
        return made;
    }

    /// <summary>
    /// Shows the new numbers without raising either event, and takes the value as given, without
    /// clamping it.
    /// </summary>
    public void ChangeInfo(int value, int max, int min)
    {
        if (m_arg is null)
            return;
        m_arg.Value = value;
        m_arg.Max = Math.Max(max, min);
        m_arg.Min = min;
        UpdateView(m_arg);
    }

    public GameObject? GetButtonObj(int button_id) => button_id == Definitions.Button.FUNC_MAX ? m_obj_button_max : null;

    /// <summary>
    /// A step is cut at Max, and only a click made at Max goes round: with Max 99, Min 1 and step
    /// 10, 95 gives 99 and the next click gives 1.
    /// </summary>
    public void OnClickedButtonInc(int step) => Click(arg => arg.Value < arg.Max ? Math.Min(arg.Value + step, arg.Max) : arg.Min);

    public void OnClickedButtonDec(int step) => Click(arg => arg.Value > arg.Min ? Math.Max(arg.Value - step, arg.Min) : arg.Max);

    public void OnPressButtonInc() => Press(1);

    public void OnPressButtonDec() => Press(-1);

    /// <summary>
    /// The counter stays above zero until OnUpdate, so a click that arrives together with the
    /// release is still ignored and doesn't count twice.
    /// </summary>
    public void OnPointerUpButton() => m_flag_request_execute |= m_hold_counter > 0;

    public void OnClickedButtonMax()
    {
        if (m_arg is null)
            return;
        // With Min 1 and Max 99, a Payable of 30 gives 30, and a Payable of 0 still gives 1.
        Change(m_arg, Math.Clamp(m_arg.Payable, m_arg.Min, m_arg.Max));
        m_arg.OnExecute.Invoke(m_arg.Value);
    }

    private void Click(Func<Arg, int> next)
    {
        if (m_arg is null || m_hold_counter > 0)
            return; // the press has counted already
        Change(m_arg, next(m_arg));
        m_arg.OnExecute.Invoke(m_arg.Value);
    }

    private void Press(int way)
    {
        if (m_arg is not { } arg)
            return;
        int value = arg.Value;
        if (m_hold_counter == 0)
        {
            value += way;
            if (value > arg.Max)
                value = arg.IsLimitStop ? arg.Max : arg.Min;
            if (value < arg.Min)
                value = arg.IsLimitStop ? arg.Min : arg.Max;
            m_value_float = value;
        }
        else if (m_hold_counter >= SLOW_REPEATS)
        {
            // The step grows tenfold every 50 calls: about 0.16 at the 10th count, 1 at the 50th
            // and 10 at the 100th. The clamp keeps a running value at the limit instead of going
            // round.
            m_value_float = Math.Clamp(m_value_float + way * SPEED_BASE * Math.Pow(10, m_hold_counter / SPEED_STEP), arg.Min, arg.Max);
            value = (int)m_value_float;
        }
        m_hold_counter++;
        if (value != arg.Value)
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Press);
        Change(arg, value);
    }

    private void Change(Arg arg, int value)
    {
        bool changed = arg.Value != value;
        arg.Value = value;
        UpdateView(arg);
        // Raised last, so that listeners find the Arg and the labels already up to date.
        if (changed)
            arg.OnChangeValue.Invoke(value);
    }

    protected override void OnUpdate()
    {
        if (m_hold_counter == 0)
            return;
        // An empty hit list doesn't end the hold; only a first hit outside all the buttons does.
        IReadOnlyList<Graphic> hits = UIRaycastWrapper.GetCurrentTouchRaycast(false);
        // the finger has left
        if (hits.Count > 0 && !Array.Exists(m_obj_button, b => b != null && hits[0].Transform.IsChildOf(b.Transform)))
            m_flag_request_execute = true;
        if (!m_flag_request_execute)
            return;
        // Reset before OnExecute, so that the hold is already over for its listeners.
        m_hold_counter = 0;
        m_flag_request_execute = false;
        m_arg?.OnExecute.Invoke(m_arg.Value);
    }

    private void UpdateView(Arg arg)
    {
        m_text_value.Text = arg.Value.ToCommaString();
        m_text_all.Text = arg.Max.ToCommaString();
        m_lv_obj.SetActive(arg.FlagStrengthen);
        Waits.WaitLayoutForRebuild(m_lv_obj, 0);
    }
}
