/*
 * Overrides three shader vectors on the neighbouring renderer with values from the scene data. The
 * work is done once, in OnCreated; without a renderer beside it the component does nothing.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Gives the part beside it the fixed shine of woven carbon.</summary>
public sealed class CarbonPartsRenderProperty : Component
{
    private PropertySet? m_material_property;

    [SceneData]
    private Vector4 m_color;

    [SceneData]
    private Vector4 m_diffraction;

    [SceneData]
    private Vector4 m_sub_surface;

    protected override void OnCreated()
    {
        if (m_material_property is not null || GetComponent<Renderer>() is not { } renderer)
            return;
        m_material_property = new PropertySet();
        // Properties already on the renderer are copied first, since the assignment at the end
        // replaces its whole set; the three vectors then win over entries of the same name.
        if (renderer.Properties is { } own)
            m_material_property.CopyFrom(own);
        m_material_property.SetVector(ResourceUtility.ColorPropertyID, m_color);
        m_material_property.SetVector("_DiffractionPrm", m_diffraction);
        m_material_property.SetVector("_SubSurfacePrm", m_sub_surface);
        renderer.Properties = m_material_property;
    }

    protected override void OnDestroyed() => m_material_property = null;
}
