namespace Tavrin.Client.Menu;

/// <summary>The colour that the upper part of the mat has for each tab of the footer. Where none is chosen, the last one stays.</summary>
public sealed class MatTint : Component
{
    private const float SECONDS = 0.4f,
        FULL_UNTIL = 250,
        GONE_AT = 820;

    private static Footer.TopModeButtonType s_tab;

    [SceneData]
    private List<CanvasGroup?> m_tints = [];

    /// <summary>It isn't the mat itself: it is as strong as the mat is behind its upper edge.</summary>
    [SceneData]
    private bool m_is_edge;

    private float[] m_shares = [];

    protected override void OnCreated()
    {
        m_shares = new float[m_tints.Count];
        Fade(1);
    }

    protected override void OnLateUpdate() => Fade(App.Current.Clock.Delta / SECONDS);

    private void Fade(float step)
    {
        if (Footer.GetFacade()?.Tab is { } tab and < Footer.TopModeButtonType.Num)
            s_tab = tab;
        else if (SceneStock.Contains(SceneID.UgcFooter))
            s_tab = Footer.TopModeButtonType.Home; // the stations have a bar of their own
        float strength = m_is_edge ? StrengthBehind(RectTransform!) : 1;
        for (int i = 0; i < m_shares.Length; i++)
        {
            m_shares[i] = Math.Clamp(m_shares[i] + (i == (int)s_tab ? step : -step), 0, 1);
            m_tints[i]?.Alpha = m_shares[i] * strength;
        }
    }

    private static float StrengthBehind(RectTransform edge)
    {
        Rect place = App.Current.Interface.ScreenPlace(edge);
        float depth = (App.Current.Window.Height - place.YMax) * edge.Rect.Width / Math.Max(1, place.Width);
        return Math.Clamp((GONE_AT - depth) / (GONE_AT - FULL_UNTIL), 0, 1);
    }
}
