namespace Tavrin.Client.Menu;

/// <summary>A gauge that shows what a value has won or lost against another.</summary>
public sealed class CompareGauge : Component
{
    [SceneData]
    private Image? m_image_both;

    [SceneData]
    private Image? m_image_gain;

    [SceneData]
    private Image? m_image_loss;

    /// <summary>Both 0 to 1.</summary>
    public void Show(float value, float compared)
    {
        if (m_image_both.IsAlive())
            m_image_both.FillAmount = MathF.Min(value, compared);
        if (m_image_gain.IsAlive())
            m_image_gain.FillAmount = value > compared ? value : 0;
        if (m_image_loss.IsAlive())
            m_image_loss.FillAmount = value < compared ? compared : 0;
    }
}
