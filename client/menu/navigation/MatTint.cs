namespace Tavrin.Client.Menu;

/// <summary>The colour that the upper part of the mat has for each tab of the footer. Where none is chosen, the last one stays.</summary>
public sealed class MatTint : Component
{
    private const float SECONDS = 0.4f;

    private static Footer.TopModeButtonType s_tab;

    [SceneData]
    private List<CanvasGroup?> m_tints = [];

    protected override void OnCreated() => Fade(1);

    protected override void OnLateUpdate() => Fade(App.Current.Clock.Delta / SECONDS);

    private void Fade(float step)
    {
        if (Footer.GetFacade()?.Tab is { } tab and < Footer.TopModeButtonType.Num)
            s_tab = tab;
        for (int i = 0; i < m_tints.Count; i++)
            m_tints[i]?.Alpha = Math.Clamp(m_tints[i]!.Alpha + (i == (int)s_tab ? step : -step), 0, 1);
    }
}
