namespace Tavrin.Client.Ui;

/// <summary>The 3-D picture within a screen gets coarser with the quality that the player has chosen, as the window itself does.</summary>
public sealed class RTQualityScaler : Component
{
    private RenderTextureController? m_rt_controller;

    protected override void OnFirstFrame()
    {
        m_rt_controller = GetComponent<RenderTextureController>();
        m_rt_controller?.ChangeQualityRatioFunc(GetRatio);
    }

    protected override void OnDestroyed() => m_rt_controller.OrNull()?.ChangeQualityRatioFunc(null);

    private static float GetRatio()
    {
        (int current, int highest) = ApplicationSettings.GetResolutionHInfo();
        return current < highest ? (float)current / highest : 1;
    }
}
