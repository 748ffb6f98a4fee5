using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>A gauge like a straight: what is gained runs along it, and a marker rides on its end.</summary>
public abstract class MenuPvpStraight : Component
{
    [SceneData]
    private RectTransform m_arrow = null!;

    [SceneData]
    private RectTransform m_arrow_start_position = null!;

    [SceneData]
    private RectTransform m_arrow_goal_position = null!;

    private float m_ratio;

    public Vector3 GetArrowPosition => m_arrow.Position;

    private protected void Fill(Image gauge, float ratio)
    {
        gauge.FillAmount = m_ratio = Math.Clamp(ratio, 0, 1);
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

public sealed class MenuPvpCourseGauge : MenuPvpStraight
{
    [SceneData]
    private Image m_image_gauge = null!;

    public void SetGaugeValue(float ratio) => Fill(m_image_gauge, ratio);
}

/// <summary>Its second layer shows a bonus, which lies below the first.</summary>
public sealed class MenuPvpCourseGauge2 : MenuPvpStraight
{
    /// <summary>From the lowest up.</summary>
    [SceneData]
    private Image[] m_image_gauges = [];

    public void SetGaugeValue(int index, float ratio)
    {
        if ((uint)index < m_image_gauges.Length)
            Fill(m_image_gauges[^(index + 1)], ratio);
    }
}
