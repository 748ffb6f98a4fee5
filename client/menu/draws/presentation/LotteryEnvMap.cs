/*
 * Swaps the textures of the set for those of a chosen group: one reflection texture, and one
 * background texture for each target material. ChangeEnvMap takes the group from
 * LotteryBGTextureData by its index and applies both kinds. The reflection property is captured at
 * creation and restored at destruction, so the change ends with this component.
 */
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>The pictures of each story's surroundings.</summary>
public sealed class LotteryBGTextureData : EngineObject
{
    [SceneData]
    public sealed class TextureGroup
    {
        /// <summary>What shines back from the machines.</summary>
        public Texture? EnvTexture;

        /// <summary>One for each target material.</summary>
        public List<Texture?> BGTextures = [];
    }

    [SceneData]
    private List<Material> m_target_materials = [];

    [SceneData]
    private List<TextureGroup> m_bg_texture_groups = [];
    public List<Material> TargetMaterials => m_target_materials;
    public List<TextureGroup> BGTextureGroup => m_bg_texture_groups;
}

/// <summary>Dresses the set for a story.</summary>
public sealed class LotteryEnvMap : Component
{
    private const string kPropertyTextureID = "_tAlbedo";

    [SceneData]
    private LotteryBGTextureData? m_bg_textures;
    private readonly ShaderTextureProperty m_texture_property = new("_tEnv");
    /// <summary>
    /// One set for each background position, kept and refilled at later changes; the list grows to
    /// the largest group used.
    /// </summary>
    private readonly List<PropertySet> m_property_blocks = [];

    /// <summary>
    /// Captured before ChangeEnvMap can overwrite the value that OnDestroyed puts back.
    /// </summary>
    protected override void OnCreated() => m_texture_property.Capture();

    protected override void OnDestroyed() => m_texture_property.Restore();

    public void ChangeEnvMap(byte index)
    {
        // An index beyond the groups, or missing data, leaves the present textures as they are.
        if (m_bg_textures?.BGTextureGroup.ElementAtOrDefault(index) is not { } group)
            return;
        m_texture_property.Value = group.EnvTexture;
        m_texture_property.Apply();
        for (int i = 0; i < group.BGTextures.Count; i++)
        {
            if (i >= m_property_blocks.Count)
                m_property_blocks.Add(new PropertySet());
            m_property_blocks[i].SetTexture(kPropertyTextureID, group.BGTextures[i]);
            // Position i in the group belongs to position i in TargetMaterials, so both lists must
            // keep the same order.
            ResourceUtility.ApplyMaterialPropertyBlock(
                GameObject,
                m_property_blocks[i],
                m_bg_textures.TargetMaterials.ElementAtOrDefault(i)?.Name
            );
        }
    }
}
