namespace Tavrin.Client.Race;

/// <summary>The colours and the floor pattern that a scenery gives to track without colours of its own.</summary>
public sealed class SceneryColors : Component
{
    [SceneData] private Color m_base, m_accent, m_floor;
    [SceneData] private Texture? m_pattern;

    protected override void OnEnabled()
    {
        PropertySet globals = App.Current.Drawing.Globals;
        globals.SetColor("_SceneryBase", m_base);
        globals.SetColor("_SceneryAccent", m_accent);
        globals.SetColor("_SceneryFloor", m_floor);
        globals.SetTexture("_tPattern", m_pattern);
    }
}
