/*
 * Turns the number of a paint finish into a sticker type by walking a serialized list of ranges,
 * whose order decides where ranges overlap.
 */
namespace Tavrin.Client.Race;

/// <summary>Tells for ranges of paint finishes how stickers lie on them.</summary>
public sealed class ShaderDecalTypeTable : EngineObject
{
    public enum DecalType
    {
        GlassDecal,
        GlassCrystal,
        StandardDecal,
        Crystal,
        StandardCrystal,
    }

    [SceneData]
    public sealed class ShaderDecalTypeData
    {
        public int MinValue,
            MaxValue;
        public DecalType Type;
    }

    [SceneData]
    private ShaderDecalTypeData[] m_decal_type_list = [];

    public float GetDecalType(int material)
    {
        // Both bounds are inclusive: a range from 10 to 20 takes 20 but not 21.
        foreach (ShaderDecalTypeData range in m_decal_type_list)
            if (range.MinValue <= material && material <= range.MaxValue)
                return (float)range.Type;
        return (float)DecalType.StandardDecal;
    }
}
