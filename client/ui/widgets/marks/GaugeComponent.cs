/*
 * Runs a points bar as a chain of steps held in m_update_proc, which OnUpdate calls. A start
 * method sets the first range, update_Gauge moves the bar, and a run that reaches the edge of its
 * range waits for its animation. Finish and update_WaitInvokeEvent then lead to OnEndMaxGauge, or
 * to OnEnd if the bar stopped inside or did not move. After that the step is empty until the owner
 * calls Resume for the next range or Close. SetRun alone fills the start, end and limits of the
 * present run, which the steps share.
 */
namespace Tavrin.Client.Ui;

/// <summary>
/// Counts points up or down on a bar, range by range. At the end of each range it waits for its owner, who calls <see cref="Resume"/>
/// or <see cref="Close"/>. A touch ends the range at once.
/// </summary>
public sealed class GaugeComponent : Component
{
    public readonly record struct GaugeRange(long Minimum, long Maximum);

    /// <summary>
    /// The values are indexes into m_animation_name, so both must keep the same order.
    /// </summary>
    public enum AnimState
    {
        In,
        Minus_Action,
        Plus_Action,
        Max_Effect,
        Out,
    }

    private const string ANIM_STATE_NONE = "None";
    private const float WAIT_BEFORE_EVENT = 0.5f;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RectTransform m_gauge_rect = null!;

    [SceneData]
    private Label m_current_point = null!,
        m_next_point = null!,
        m_text_next = null!;

    [SceneData]
    private string[] m_animation_name = ["Gauge_In", "Gauge_Minus", "Gauge_Plus", "Gauge_Max", "Gauge_Out"];

    [SceneData]
    private Color m_minus_color = Color.FromBytes(238, 26, 48),
        m_plus_color = Color.White;

    public event Action<GaugeComponent>? OnMaxGauge,
        OnEndMaxGauge,
        OnEnd,
        OnClose;

    private Action<GaugeComponent>? m_on_full_skip;
    private Action m_update_proc = static () => { };
    private GaugeRange[] m_gauge_range_list = [];
    private long m_current_index,
        m_target_point,
        m_min_point,
        m_max_point,
        m_start_point,
        m_end_point;
    private float m_duration,
        m_elapse_time;
    private bool m_is_continuous_animation,
        m_is_fullskip,
        m_watches_fullskip;

    public bool IsEnableSkip { get; set; } = true;

    /// <summary>Half a second passes before the end of a range is reported.</summary>
    public bool IsWaitInvokeEvnet { get; set; } = true;

    /// <summary>A state that counts as over from its beginning.</summary>
    public int IgnoreWatchState { get; set; }
    public bool IsMinusAnimation => m_end_point < m_start_point;
    public bool IsClosed => !Enabled;
    /// <summary>
    /// A run without movement does not count, even at the edge. In a range of 0 to 100, 40 to 100
    /// is true, while 100 to 100 and 40 to 70 are false.
    /// </summary>
    private bool HasMovedToBoundary => m_end_point != m_start_point && (m_end_point == m_max_point || m_end_point == m_min_point);

    protected override void OnCreated()
    {
        m_gauge_rect.Pivot = m_gauge_rect.Pivot with { X = 0 }; // it grows from the left
        StopAnimation();
    }

    public void StartGaugeAnimation(long start_point, long target_point, float duration, GaugeRange[]? range_list)
    {
        Prepare(start_point, target_point, duration, range_list);
        StartRun();
    }

    public void StartGaugeAnimationWithWindowIn(long start_point, long target_point, float duration, GaugeRange[]? range_list)
    {
        Prepare(start_point, target_point, duration, range_list);
        ApplyScale();
        // Must come before Play, since it can switch off the animator that Play switches on again.
        StopAnimation();
        Play(AnimState.In);
        SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_ResultWindow);
        m_update_proc = () =>
        {
            if (IsAnimationEnd())
                StartRun();
        };
    }

    private void Prepare(long start_point, long target_point, float duration, GaugeRange[]? range_list)
    {
        m_current_index = 0;
        m_target_point = target_point;
        m_gauge_range_list = range_list ?? [];
        // Without ranges the whole run is one from 0 to the target. The end is held inside the
        // first range: a target of 250 in 0 to 100 stops at 100 and leaves the rest to Resume.
        GaugeRange first = m_gauge_range_list.Length > 0 ? m_gauge_range_list[0] : new GaugeRange(0, target_point);
        SetRun(first, start_point, Math.Max(Math.Min(target_point, first.Maximum), first.Minimum));
        m_duration = duration;
    }

    private void SetRun(GaugeRange range, long start, long end)
    {
        m_min_point = range.Minimum;
        m_max_point = Math.Max(range.Minimum, range.Maximum);
        m_elapse_time = 0;
        m_start_point = Math.Max(start, m_min_point);
        m_end_point = Math.Min(end, m_max_point);
    }

    private void StartRun()
    {
        // With nothing to move, the time is set to its end so that the first update finishes the
        // run.
        m_elapse_time = m_end_point == m_start_point ? Math.Max(0, m_duration) : 0;
        if (m_end_point != m_start_point)
        {
            Play(IsMinusAnimation ? AnimState.Minus_Action : AnimState.Plus_Action);
            m_current_point.Color = IsMinusAnimation ? m_minus_color : m_plus_color;
        }
        ApplyScale();
        m_update_proc = update_Gauge;
    }

    /// <summary>On to the next range; false when there is none.</summary>
    public bool Resume()
    {
        if (++m_current_index >= m_gauge_range_list.Length)
            return false;
        GaugeRange before = m_gauge_range_list[m_current_index - 1],
            next = m_gauge_range_list[m_current_index];
        // How the ranges join tells the direction. 0-100 then 100-300 with a target of 250 runs
        // from 100 up to 250; 100-200 then 0-100 with a target of 50 runs from 100 down to 50.
        if (before.Maximum == next.Minimum)
            SetRun(next, next.Minimum, Math.Min(m_target_point, next.Maximum));
        else
            SetRun(next, next.Maximum, Math.Max(m_target_point, next.Minimum));
        StartRun();
        return true;
    }

    public void Close()
    {
        // Without a name for the closing animation the component goes off at once, and OnClose is
        // not raised.
        if (m_animation_name.Length <= (int)AnimState.Out)
        {
            Enabled = false;
            return;
        }
        Play(AnimState.Out);
        m_update_proc = () =>
        {
            if (!IsAnimationEnd())
                return;
            Enabled = false;
            m_update_proc = static () => { };
            OnClose?.Invoke(this);
        };
    }

    public void SetEnableFullSkip(Action<GaugeComponent> on_full_skip)
    {
        if (m_is_fullskip)
            return;
        m_watches_fullskip = true;
        m_on_full_skip = on_full_skip;
    }

    public void SetIsVisibleCurrentPoint(bool is_visible)
    {
        m_current_point.Enabled = is_visible;
    }

    public void RequestAnimation(int layer, int animation_state_hash)
    {
        m_animator.Enabled = true;
        m_animator.Play(animation_state_hash, layer);
        m_animator.Advance(0);
    }

    public void SetIsContinueAnimation(string param, bool value)
    {
        m_animator.SetBool(param, value);
        m_is_continuous_animation = value;
    }

    private void Play(AnimState state)
    {
        m_animator.Enabled = true;
        m_animator.Play(m_animation_name[(int)state], 0);
        m_animator.Advance(0);
    }

    private void StopAnimation()
    {
        m_current_point.Color = Color.White;
        // A continuous animation is left running between ranges; otherwise the animator rests
        // until the next Play.
        if (!m_is_continuous_animation)
        {
            m_animator.Play(ANIM_STATE_NONE, 0);
            m_animator.Advance(0);
            m_animator.Enabled = false;
        }
        // What stands behind the bar are its effects.
        for (int i = m_gauge_rect.SiblingIndex + 1; i < (m_gauge_rect.Parent?.ChildCount ?? 0); i++)
            m_gauge_rect.Parent!.GetChild(i).GameObject.SetActive(false);
    }

    private bool IsAnimationEnd()
    {
        // The first layer is over after one full play or in the ignored state. A second layer, if
        // there is one, must be empty, in None or played through as well.
        AnimatorStateInfo state = m_animator.GetState();
        if (state.NameHash != IgnoreWatchState && state.NormalizedTime < 1)
            return false;
        return m_animator.LayerCount < 2
            || m_animator.GetState(1) is var second
                && (second.NameHash == 0 || second.IsName(ANIM_STATE_NONE) || second.NormalizedTime >= 1);
    }

    private void ApplyScale()
    {
        // A range without width shows a full bar, which avoids a division by zero. In a range of
        // 100 to 300, a run from 100 to 250 with half its time gone has the value 175 and the
        // scale 0.375.
        float scale = 1;
        if (m_max_point != m_min_point)
        {
            double value =
                m_elapse_time >= m_duration
                    ? m_end_point
                    : m_start_point + (m_end_point - m_start_point) * (double)m_elapse_time / m_duration;
            scale = (float)((value - m_min_point) / (m_max_point - m_min_point));
        }
        m_gauge_rect.LocalScale = m_gauge_rect.LocalScale with { X = scale };
        // At the end the exact point is shown, since one worked back from a float scale can be off
        // by rounding.
        ShowPoints(m_elapse_time >= m_duration ? m_end_point : m_min_point + (long)((m_max_point - m_min_point) * (double)scale));
    }

    private void ShowPoints(long points)
    {
        m_current_point.Text = points.ToCommaString();
        m_next_point.Text = Math.Max(0, m_max_point - points).ToCommaString();
        // Points at the maximum count as being in the next range already. With two ranges and
        // index 1, points below the maximum give 1 < 2, but at the maximum 2 < 2 fails and the
        // other text appears.
        bool has_next = m_current_index + (points < m_max_point ? 0 : 1) < m_gauge_range_list.Length;
        m_next_point.GameObject.SetActive(has_next);
        m_text_next.Text = TextTable.GetText(has_next ? "TEXT_ID_UI_TO_NEXT_REWARD" : "TEXT_ID_GEKISOU_REWARD_ITEM_RESULT");
    }

    private bool IsSkipTouched() => IsEnableSkip && UIRaycastWrapper.GetCurrentTouchRaycast(true).Count > 0;

    protected override void OnUpdate()
    {
        // Comes first because a full skip replaces the step that is about to run.
        if (m_watches_fullskip)
            CheckFullSkip();
        m_update_proc();
    }

    private void CheckFullSkip()
    {
        if (m_end_point == m_target_point)
        {
            m_watches_fullskip = false;
            return;
        }
        // A touch during the opening or an edge effect is remembered and takes effect once
        // update_Gauge is the step.
        m_is_fullskip |= IsSkipTouched();
        if (!m_is_fullskip || m_update_proc != update_Gauge || m_gauge_range_list.Length == 0)
            return;
        m_watches_fullskip = false;
        // Jumps to the last range: 0-100 and 100-300 with a target of 250 give index 1 and a bar
        // at 0.75. The time is set after SetRun, which zeroes it.
        m_current_index = m_gauge_range_list.Length - 1;
        SetRun(m_gauge_range_list[m_current_index], m_gauge_range_list[m_current_index].Minimum, m_target_point);
        m_elapse_time = m_duration;
        m_on_full_skip?.Invoke(this);
        ApplyScale();
        Finish();
    }

    private void update_Gauge()
    {
        m_elapse_time = IsSkipTouched() ? m_duration : m_elapse_time + App.Current.Clock.Delta;
        ApplyScale();
        if (m_elapse_time < m_duration)
        {
            SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_Gage_Reel);
            return;
        }
        if (!HasMovedToBoundary)
        {
            Finish();
            return;
        }
        if (!IsMinusAnimation)
            Play(AnimState.Max_Effect);
        // Resume and Close belong after this event: a step they set from inside it would be
        // replaced by the wait below.
        OnMaxGauge?.Invoke(this);
        m_update_proc = () =>
        {
            if (IsAnimationEnd())
                Finish();
        };
    }

    private void Finish()
    {
        StopAnimation();
        m_elapse_time = 0;
        ShowPoints(m_end_point);
        m_update_proc = update_WaitInvokeEvent;
    }

    private void update_WaitInvokeEvent()
    {
        m_elapse_time += App.Current.Clock.Delta;
        if (IsWaitInvokeEvnet && m_elapse_time < WAIT_BEFORE_EVENT)
            return;
        // Emptied before the event, so that a handler calling Resume or Close can set the next
        // step.
        m_update_proc = static () => { };
        (HasMovedToBoundary ? OnEndMaxGauge : OnEnd)?.Invoke(this);
    }
}
