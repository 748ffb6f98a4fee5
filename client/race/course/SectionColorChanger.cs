namespace Tavrin.Client.Race;

/// <summary>Shows a whole section in one flat colour while it is there.</summary>
public sealed class SectionColorChanger : Component
{
    public static readonly Color DEFAULT_COLOR = new(1, 1, 1, 0.4f);
    private const string NODECAL_SHADER = "Tavrin ES30/BG NoDecal";

    /// <summary>The material that all tinted sections share.</summary>
    private static Material? s_plain;

    private readonly PropertySet m_current_properties = new();
    private readonly List<(Renderer renderer, Material?[] materials, PropertySet? properties)> m_backup = [];
    private bool m_is_ready;

    public Color CurrentColor { get; private set; }

    public void ChangeColorRGB(float r, float g, float b) => ChangeColor(new Color(r, g, b, DEFAULT_COLOR.A));
    public void ResetColor() => ChangeColor(DEFAULT_COLOR);

    public void ChangeColor(Color color)
    {
        Ready();
        CurrentColor = color;
        m_current_properties.SetColor(ResourceUtility.ColorPropertyID, color);
    }

    /// <summary>Takes the section's own look off, its parts with colours of their own included.</summary>
    private void Ready()
    {
        if (m_is_ready) return;
        m_is_ready = true;
        s_plain ??= new Material(NODECAL_SHADER) { Name = "flat section" };
        m_current_properties.SetTexture(ResourceUtility.EnvTexturePropertyID, App.Current.Assets.TryLoad<Texture>(ResourceUtility.DefaultEnvMapPath));
        foreach (Renderer renderer in GetComponentsInChildren<Renderer>())
        {
            if (renderer.GetComponentInParent<PropObject>() is not null) continue;
            m_backup.Add((renderer, renderer.Materials, renderer.Properties));
            renderer.Materials = [s_plain];
            renderer.Properties = m_current_properties;
        }
    }

    protected override void OnDestroyed()
    {
        foreach ((Renderer renderer, Material?[] materials, PropertySet? properties) in m_backup)
            if (renderer != null) (renderer.Materials, renderer.Properties) = (materials, properties);
        m_backup.Clear();
    }
}
