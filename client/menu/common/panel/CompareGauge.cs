namespace Tavrin.Client.Menu;

/// <summary>A gauge that shows what a value has won or lost against another.</summary>
public sealed class CompareGauge : Component
{
    [SceneData]
    private Image m_image_both = null!;

    [SceneData]
    private Image m_image_gain = null!;

    [SceneData]
    private Image m_image_loss = null!;

    /// <summary>Both 0 to 1.</summary>
    public void Show(float value, float compared)
    {
        m_image_both.FillAmount = MathF.Min(value, compared);
        m_image_gain.FillAmount = value > compared ? value : 0;
        m_image_loss.FillAmount = value < compared ? compared : 0;
    }
}
