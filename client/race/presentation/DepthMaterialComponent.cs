namespace Tavrin.Client.Race;

/// <summary>How highlighted things look: the material laid over them, and the colours it goes through.</summary>
public sealed class DepthEffectData : EngineObject
{
    public const string ResourcePath = "Race/Common/SerializeData/DepthEffectData";

    public sealed class EffectData
    {
        [SceneData]
        public Color[]? ColorList;

        [SceneData]
        public float FadeTime;

        [SceneData]
        public float EdgeThick;
    }

    /// <summary>Name of the shader.</summary>
    [SceneData]
    private string m_post_effect = "";

    [SceneData]
    private Material? m_depth_material;

    [SceneData]
    private EffectData[]? m_effect_data;

    public string PostEffectShader => m_post_effect;
    public Material? DepthRenderMaterial => m_depth_material;
    public Color[]? EffectColorList => GetEffectData(0).ColorList;
    public float ColorFadeTime => GetEffectData(0).FadeTime;
    public float EdgeThick => GetEffectData(0).EdgeThick;

    public EffectData GetEffectData(int index) => index >= 0 && index < m_effect_data?.Length ? m_effect_data[index] : new EffectData();

    public static DepthEffectData? Load() => App.Current.Assets.TryLoad<DepthEffectData>(ResourcePath);
}

/// <summary>Highlights everything below its node while it is enabled.</summary>
public sealed class DepthMaterialComponent : Component
{
    private static readonly HashSet<DepthMaterialComponent> s_enabled = [];
    private Material? m_material;

    /// <summary>All that is highlighted and can be seen now.</summary>
    internal static IEnumerable<Renderer> Highlighted =>
        s_enabled.SelectMany(static one => one.Targets()).Where(static renderer => renderer.IsActiveAndEnabled);

    /// <summary>Leaves out things that stand on a section. Counts from the next enabling.</summary>
    public bool IsOnlySelfRenderer { get; set; }

    /// <summary>Lights up a section alone: the pillars that carry it would shine through its floor.</summary>
    public static void Highlight(GameObject section)
    {
        DepthMaterialComponent highlight = section.GetOrAddComponent<DepthMaterialComponent>();
        highlight.Enabled = false;
        highlight.IsOnlySelfRenderer = true;
        highlight.Enabled = true;
    }

    protected override void OnEnabled()
    {
        s_enabled.Add(this);
        if (m_material == null)
            m_material = DepthEffectData.Load()?.DepthRenderMaterial;
        if (m_material is not { } material)
            return;
        foreach (Renderer renderer in Targets())
            if (!renderer.Materials.Contains(material))
                renderer.Materials = [.. renderer.Materials, material];
    }

    protected override void OnDisabled()
    {
        s_enabled.Remove(this);
        if (m_material is not { } material)
            return;
        foreach (Renderer renderer in Targets())
        {
            int last = Array.LastIndexOf(renderer.Materials, material);
            if (last >= 0)
                renderer.Materials = [.. renderer.Materials[..last], .. renderer.Materials[(last + 1)..]];
        }
    }

    private IEnumerable<Renderer> Targets() =>
        GameObject
            .GetComponentsInChildren<Renderer>(includeInactive: true)
            .Where(renderer => !IsOnlySelfRenderer || renderer.GameObject.GetComponentInParent<PropObject>(includeInactive: true) is null);
}
