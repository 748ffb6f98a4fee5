namespace Tavrin.Client.Race;

/// <summary>Gives one named part of a section's model a paint of its own.</summary>
public sealed class SectionSubColorProperty : Component
{
    [SceneData]
    private string m_target_node_name = "";

    [SceneData]
    private int m_color_id;
    private PropertySet? m_property;

    public Renderer? GetRenderer() =>
        m_target_node_name.Length == 0
            ? null
            : GetComponentInParent<Section>(includeInactive: true)
                ?.SectionModelObject.OrNull()
                ?.FindFirstChild(m_target_node_name)
                ?.GetComponent<Renderer>();

    protected override void OnFirstFrame() => ApplyMaterial();

    public void ApplyMaterial()
    {
        if (GetRenderer() is not { } renderer || !ResourceUtility.GetColor(m_color_id, out Color color, out _))
            return;
        if (m_property is null)
        {
            // The rest of the section shares the values that the part has so far.
            m_property = new PropertySet();
            if (renderer.Properties is { } shared)
                m_property.CopyFrom(shared);
        }
        m_property.SetColor(ResourceUtility.ColorPropertyID, color);
        renderer.Properties = m_property;
    }
}
