/*
 * Holds the data and components for the light of laser parts: effect objects, colours, the
 * precedence of positions and the meshes that glow. When a part is created,
 * LaserPartsColorController gives the LaserPartsRenderer meshes below it one colour, and each of
 * those hands its renderer to LaserBloomRenderSystem on update. LaserEffectData and
 * LaserEffectColorTag only carry values for other code to read.
 */
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>The looks of the light behind machines with laser parts.</summary>
public sealed class LaserEffectData : EngineObject
{
    public const string AssetPath = "Data/LaserEffectData.asset";

    [SceneData]
    private GameObject? m_awakening_effect;

    [SceneData]
    private GameObject? m_trail_effect;

    [SceneData]
    private Color[] m_color_list = [];

    [SceneData]
    private PositionId.Enum[] m_position_priority_list = [];

    public GameObject? AwakeningEffect => m_awakening_effect;
    public GameObject? TrailEffect => m_trail_effect;
    public Color[] ColorList => m_color_list;

    /// <summary>
    /// A smaller number goes first. In a list of two ids the second gives 1, and an id that isn't
    /// listed gives int.MaxValue, so it ranks behind the listed ones.
    /// </summary>
    public int GetPositionPriority(PositionId.Enum target_id) =>
        Array.IndexOf(m_position_priority_list, target_id) is >= 0 and var found ? found : int.MaxValue;

    public int GetPositionPriority(int target_id) => GetPositionPriority((PositionId.Enum)target_id);
}

/// <summary>The colour that a laser part gives to the light behind its machine.</summary>
public sealed class LaserEffectColorTag : Component
{
    [SceneData]
    private Color m_effect_color = Color.White;
    public Color EffectColor => m_effect_color;
    public int SettingPosition { get; set; }
}

/// <summary>Marks a mesh that glows.</summary>
public sealed class LaserPartsRenderer : PartsSettingAdjuster
{
    private Renderer? m_renderer;

    /// <summary>
    /// Looked up at first use and then kept; while none is found, each call looks again.
    /// </summary>
    public Renderer? GetRenderer() => m_renderer ??= GetComponent<Renderer>();

    public override void Execute() => LaserBloomRenderSystem.RegisterRenderer(GetRenderer());

    protected override void OnUpdate() => Execute();
}

/// <summary>Colours the glowing meshes of a part.</summary>
public sealed class LaserPartsColorController : Component
{
    [SceneData]
    private Color m_parts_color = Color.White;
    private PropertySet? m_property_block;

    protected override void OnCreated()
    {
        foreach (LaserPartsRenderer part in GetComponentsInChildren<LaserPartsRenderer>(includeInactive: true))
        {
            part.GameObject.GetOrAddComponent<NotCombinedObject>();
            // One set serves all meshes of the part, and a part without glowing meshes makes none.
            if (m_property_block is null)
            {
                m_property_block = new PropertySet();
                m_property_block.SetColor(ResourceUtility.ColorPropertyID, m_parts_color);
            }
            if (part.GetRenderer() is { } renderer)
                renderer.Properties = m_property_block;
        }
    }
}
