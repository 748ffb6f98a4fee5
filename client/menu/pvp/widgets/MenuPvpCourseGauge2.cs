using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>A gauge like a straight: what is gained runs along it, and a marker rides on its end. A second layer shows a bonus.</summary>
public sealed class MenuPvpCourseGauge2 : Component
{
    [SceneData]
    private RectTransform m_arrow = null!;

    [SceneData]
    private RectTransform m_arrow_start_position = null!;

    [SceneData]
    private RectTransform m_arrow_goal_position = null!;

    [SceneData]
    private Image[] m_image_gauges = [];

    private float m_ratio;

    public Vector3 GetArrowPosition => m_arrow.Position;

    public void SetGaugeValue(int index, float ratio)
    {
        if ((uint)index >= m_image_gauges.Length)
            return;
        ratio = Math.Clamp(ratio, 0, 1);
        m_image_gauges[index].FillAmount = m_ratio = ratio;
        Place();
    }

    /// <summary>The straight has its length only when it has been laid out.</summary>
    protected override void OnLateUpdate() => Place();

    private void Place() =>
        m_arrow.Position = m_arrow.Position with
        {
            X = float.Lerp(m_arrow_start_position.Position.X, m_arrow_goal_position.Position.X, m_ratio),
        };
}
