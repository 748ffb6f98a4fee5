namespace Tavrin.Client.Race;

/// <summary>The colours and the floor pattern that a scenery gives to track without colours of its own.</summary>
public sealed class SceneryColors : Component
{
    [SceneData]
    private Color m_base,
        m_accent,
        m_floor;

    [SceneData]
    private Texture? m_pattern;

    /// <summary>Those that stand now; the youngest counts.</summary>
    private static readonly List<SceneryColors> s_standing = [];

    protected override void OnEnabled()
    {
        s_standing.Add(this);
        Publish();
    }

    protected override void OnDisabled()
    {
        s_standing.Remove(this);
        Publish();
    }

    /// <summary>Track without a scenery looks the same whatever stood before: its pictures are kept.</summary>
    private static void Publish()
    {
        SceneryColors? scenery = s_standing.LastOrDefault();
        PropertySet globals = App.Current.Drawing.Globals;
        globals.SetColor("_SceneryBase", scenery?.m_base ?? Color.Clear);
        globals.SetColor("_SceneryAccent", scenery?.m_accent ?? Color.Clear);
        globals.SetColor("_SceneryFloor", scenery?.m_floor ?? Color.Clear);
        globals.SetTexture("_tPattern", scenery?.m_pattern);
    }
}
