namespace Tavrin.Client.Race;

/// <summary>What a tyre is made of, for its sound, and how large it is, for the body above it.</summary>
public sealed class TireMaterialData : Component
{
    public enum Type : byte
    {
        Gum,
        Sponge,
        Spike,
    }

    public enum DiameterType : byte
    {
        Small,
        Large,
        SuperHeight,
    }

    [SceneData]
    private Type m_material;

    [SceneData]
    private DiameterType m_diameter;

    public Type Material => m_material;
    public DiameterType Diameter => m_diameter;
}
