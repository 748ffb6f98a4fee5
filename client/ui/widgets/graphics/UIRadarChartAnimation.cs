/*
 * Moves a chart from its present values to a target at an even pace. StartAnimation takes copies
 * of both ends, and OnUpdate writes the values between them to the chart until the time is up,
 * then calls OnEndAnimation.
 */
namespace Tavrin.Client.Ui;

/// <summary>Moves the values of the chart beside it to others.</summary>
public sealed class UIRadarChartAnimation : Component
{
    private const float MIN_DURATION_TIME = 0.1f,
        MAX_DURATION_TIME = 10;

    public Action? OnEndAnimation;

    [SceneData]
    private float[] m_target_values = [0, 0, 0];

    [SceneData]
    private float m_duration_time = 1;
    private float[] m_current_values = [],
        m_source_values = [];
    private float m_elapse_time = 1;
    private bool m_is_running;

    public void StartAnimation(IReadOnlyList<float>? target, float duration)
    {
        // A refused call changes nothing, so an animation already running goes on.
        if (
            target is null
            || duration < MIN_DURATION_TIME
            || GetComponent<UIRadarChartPolygon>() is not { } chart
            || target.Count < chart.GetValueCount()
        )
            return;
        m_source_values = chart.GetValues();
        // A longer target adds corners that grow from 0: 3 values and a target of 5 start as a, b,
        // c, 0, 0.
        Array.Resize(ref m_source_values, target.Count);
        chart.SetValues(m_source_values);
        m_current_values = chart.GetValues();
        m_target_values = [.. target];
        m_duration_time = Math.Min(duration, MAX_DURATION_TIME);
        m_elapse_time = 0;
        m_is_running = true;
        Enabled = true;
    }

    protected override void OnUpdate()
    {
        if (!m_is_running)
            return;
        // Capped so that the last step falls exactly on the duration.
        m_elapse_time = Math.Min(m_elapse_time + App.Current.Clock.Delta, m_duration_time);
        for (int i = 0; i < m_current_values.Length; i++)
            m_current_values[i] = Easing.Linear(m_elapse_time, m_source_values[i], m_target_values[i], m_duration_time);
        GetComponent<UIRadarChartPolygon>()?.SetValues(m_current_values);
        if (m_elapse_time < m_duration_time)
            return;
        // Cleared before the callback, so that a handler can start the next animation.
        m_is_running = false;
        OnEndAnimation?.Invoke();
    }
}
