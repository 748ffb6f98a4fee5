/*
 * Shows one bonus of a list at a time and moves on to the next every few seconds. Instantiate
 * hands over the list, and OnUpdate does nothing before that. Each update first drops ended
 * bonuses, then may start a turn through the animator, then refreshes the time left. The list in
 * m_arg and m_active_buff_index together decide what is shown, so code that changes one must keep
 * the other in step.
 */
namespace Tavrin.Client.Ui;

/// <summary>The bonuses that are active for the player, one after the other, and how long each holds.</summary>
public sealed class Buff : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/Buff";
    /// <summary>
    /// 15 days: the time left is shown only from then on.
    /// </summary>
    private const int ViewTimeSecond = 15 * 24 * 3600,
        TURN_SECONDS = 2,
        STAMINA_HALF = Definitions.World.BUFF_TYPE_STAMINA_HALF;

    public enum BuffCategory
    {
        Invalid = -1,
        World,
        Tradition,
        Num,
    }

    public sealed class BuffInfo
    {
        public BuffCategory BuffCategory;

        /// <summary>Its value counts in hundredths: 150 is half as much again.</summary>
        public int BuffType,
            Value;
        public string ContentsDir = "";

        /// <summary>Below 1 = without end.</summary>
        public long ClosedTimestamp;
        /// <summary>
        /// The end itself counts as over: with a timestamp of 1000 the bonus is gone at 1000, not
        /// at 1001.
        /// </summary>
        public bool IsOver => ClosedTimestamp >= 1 && ClosedTimestamp <= TimeUtility.GetNowUnixTime();
    }

    public sealed class Arg(List<BuffInfo> buff_list, RectTransform? parent)
    {
        public List<BuffInfo> BuffList { get; set; } = buff_list;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text = null!;

    [SceneData]
    private GameObject m_obj_time = null!;

    [SceneData]
    private Label m_text_time = null!;
    private Arg? m_arg;
    private int m_active_buff_index;
    private long m_unixtime_buff;

    /// <summary>A bonus is over: costs and rewards beside it must be shown anew.</summary>
    public event Action? OnEnded;

    /// <summary>
    /// Null when the list is empty or the index lies outside it.
    /// </summary>
    private BuffInfo? Shown => m_arg?.BuffList.ElementAtOrDefault(m_active_buff_index);

    public static Buff? Instantiate(Arg arg)
    {
        Buff? made = Widget.Make<Buff>(TEMPLATE_PATH, arg.Parent);
        if (made is null)
            return null;
        made.m_arg = arg;
        made.m_unixtime_buff = TimeUtility.GetNowUnixTime();
        made.UpdateView();
        return made;
    }

    public void ChangeInfo(List<BuffInfo> buff_list)
    {
        if (m_arg is null)
            return;
        m_arg.BuffList = buff_list;
        // The place in the list is kept, not the bonus: after a change the same index may show
        // another one.
        if (m_active_buff_index >= buff_list.Count)
            m_active_buff_index = 0;
        UpdateView();
    }

    protected override void OnUpdate()
    {
        if (m_arg is null)
            return;
        long now = TimeUtility.GetNowUnixTime();
        ForgetEnded();
        // Both times are whole numbers, so a difference above 2 means a turn starts at 3.
        if (now - m_unixtime_buff > TURN_SECONDS && m_arg.BuffList.Count > 1)
        {
            // Set before the wait, or the following updates would trigger the change again. The
            // callback sets it once more so that the new bonus gets its full time.
            m_unixtime_buff = now;
            m_animator.SetTrigger("TriggerChange");
            Waits.WaitAnimation(m_animator, "BuffFont_Out", 1, () =>
            {
                // This runs later, when the widget may be gone or the list empty; a count of 0
                // would make the remainder below throw.
                if (IsDestroyed || m_arg.BuffList.Count == 0)
                    return;
                m_active_buff_index = (m_active_buff_index + 1) % m_arg.BuffList.Count;
                m_unixtime_buff = TimeUtility.GetNowUnixTime();
                UpdateView();
            });
        }
        UpdateViewClosedTime();
    }

    private void ForgetEnded()
    {
        if (!m_arg!.BuffList.Exists(static buff => buff.IsOver))
            return;
        // Remembered as an object because indices shift when others leave. If A, B, C shows C and
        // A ends, C is found at 1. If the shown one has ended itself, -1 becomes 0 and the first
        // is shown.
        BuffInfo? shown = Shown;
        m_arg.BuffList = m_arg.BuffList.FindAll(static buff => !buff.IsOver);
        m_active_buff_index = Math.Max(0, m_arg.BuffList.FindIndex(buff => buff == shown));
        UpdateView();
        OnEnded?.Invoke();
    }

    private void UpdateView()
    {
        GameObject.SetActive(m_arg?.BuffList.Count > 0);
        m_text.Text = Shown is { } buff ? TextOf(buff) : "";
        UpdateViewClosedTime();
    }

    /// <summary>
    /// The stamina case must stand before the general world case, as its text takes no number. The
    /// others get the value with one decimal: 150 gives 1.5.
    /// </summary>
    private static string TextOf(BuffInfo buff) =>
        buff.BuffCategory switch
        {
            BuffCategory.World when buff.BuffType == STAMINA_HALF => TextTable.GetText("TEXT_ID_WORLD_BUFF_" + STAMINA_HALF),
            BuffCategory.World => TextTable.GetText("TEXT_ID_WORLD_BUFF_" + buff.BuffType, (buff.Value / 100f).ToString("F1")),
            BuffCategory.Tradition => TextTable.GetText("TEXT_ID_TRADITION_BUFF_" + buff.BuffType, (buff.Value / 100f).ToString("F1")),
            _ => "",
        };

    private void UpdateViewClosedTime()
    {
        bool is_shown = Shown is { ClosedTimestamp: >= 1 and var closed } && TimeLimit.GetLeftLimitSecond(closed) <= ViewTimeSecond;
        m_obj_time.SetActive(is_shown);
        m_text_time.Text = is_shown ? TimeLimit.GetTimeLimitText(Shown!.ClosedTimestamp, flag_second: false) : "";
    }

    public void OnClickedButtonWeb()
    {
        if (Shown is not { } buff || SceneStock.GetActiveSceneObject() is not { } scene)
            return;
        scene.OpenScene(SceneID.WebView, URLList.Destination.WorldBuff, buff.ContentsDir);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
