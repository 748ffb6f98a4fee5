/*
 * Draws the glow of a small light as two mirrored instances of one mesh, using shape and material
 * from LEDEffectData. Execute must run first: it creates the property block and matrices, takes
 * the offset from the body and finds the raycast adapter. OnLateUpdate then follows the node's
 * placement and draws while the adapter reports the light visible or IsForceVisible is set. Until
 * Execute has succeeded once, the matrix list is null and nothing is drawn.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Shape and look of a small light's glow.</summary>
public sealed class LEDEffectData : EngineObject
{
    [SceneData]
    private Mesh? m_effect_mesh;

    [SceneData]
    private Material? m_effect_material;
    public Mesh? EffectMesh => m_effect_mesh;
    public Material? EffectMaterial => m_effect_material;
}

/// <summary>Two lights left and right of a node, drawn while the camera can see them.</summary>
public sealed class LEDComponent : PartsSettingAdjuster
{
    public enum OcclusionType
    {
        Normal,
        InRace,
    }

    private const int EFFECT_DRAW_COUNT = 2;
    /// <summary>
    /// An X offset up to this value puts both lights in practically one place, so just one is lit.
    /// </summary>
    private const float SINGLE_POINT_X_THRETHOLD = 0.001f;

    [SceneData]
    private Color m_color_1 = new(0.3f, 0.8f, 0, 0);

    [SceneData]
    private Color m_color_2 = new(0.2f, 0.2f, 0, 0);

    [SceneData]
    private Color m_color_3 = new(0.5f, 0, 0, 0);

    [SceneData]
    private LEDEffectData? m_led_data;
    private CameraRaycastAdapter? m_raycast_adapter;
    private PropertySet? m_property_block;
    private Matrix4x4[]? m_draw_matrix_list;
    private readonly Vector3[] m_draw_offset_list = new Vector3[EFFECT_DRAW_COUNT];
    /// <summary>
    /// One value for each instance, 1 for lit and 0 for dark, passed on as _Enable.
    /// </summary>
    private readonly float[] m_enable_list = new float[EFFECT_DRAW_COUNT];
    private Vector3 m_offset = new(0.01f, 0, 0),
        m_scale = Vector3.One;
    private int m_draw_layer = -1;
    private bool m_is_dirty = true,
        m_is_single_point;

    public Color Color1 => m_color_1;
    public Color Color2 => m_color_2;
    public Color Color3 => m_color_3;
    public bool IsForceVisible { get; set; }

    public override void Execute()
    {
        if (m_led_data.OrNull()?.EffectMesh == null || m_led_data!.EffectMaterial == null)
            return;
        m_property_block ??= new PropertySet();
        if (m_raycast_adapter == null && (m_raycast_adapter = GetComponent<CameraRaycastAdapter>()) is { } adapter)
            adapter.IsRequireCalculatePan = false;
        if (m_draw_matrix_list is null)
        {
            m_draw_matrix_list = new Matrix4x4[EFFECT_DRAW_COUNT];
            m_draw_layer = Layers.Find("TransparentFX");
        }
        BodyPartsController? body = GetComponentInParent<BodyPartsController>(includeInactive: true);
        if (body is not null)
        {
            m_offset = body.LEDOffset;
            calcDrawOffset();
        }
        // On a body the glow stands for the light's own mesh.
        if (GetComponent<MeshRenderer>() is { } renderer)
            renderer.Enabled = body is null;
        // Tested after the body has had its chance to replace m_offset. The default X of 0.01 is
        // above the limit and gives two lights; 0.0005 gives one.
        m_is_single_point = m_offset.X <= SINGLE_POINT_X_THRETHOLD;
    }

    private void calcDrawOffset()
    {
        // The scale is already worked in here: an offset of (0.01, 0, 0) at scale 2 gives X 0.02
        // and -0.02.
        m_draw_offset_list[0] = m_offset * m_scale;
        m_draw_offset_list[1] = m_draw_offset_list[0] with { X = -m_draw_offset_list[0].X };
    }

    public void SetEnableDetailRaycast(bool is_enable)
    {
        // Calls that wouldn't change the mode are ignored, so this may be repeated freely.
        if (m_raycast_adapter == null || m_raycast_adapter.IsMultiType == is_enable)
            return;
        if (is_enable)
            m_raycast_adapter.ChangeToMulti(m_draw_offset_list);
        else
            m_raycast_adapter.ChangeToSingle();
    }

    /// <summary>In a race only the scenery hides a light, so that machines passing by don't make it flicker.</summary>
    public void ChangeOcclusionType(OcclusionType type) => m_raycast_adapter.OrNull()?.SetIsOnlyBGRaycast(type == OcclusionType.InRace);

    protected override void OnLateUpdate()
    {
        if (m_draw_matrix_list is null)
            return;
        Transform place = Transform;
        CameraRaycastAdapter? adapter = m_raycast_adapter.OrNull();
        // The offsets depend on the world scale, so a change of it must reach both the draw list
        // and the adapter's ray targets.
        if (!RaceUtility.IsEqualVector(place.WorldScale, m_scale, 1000))
        {
            m_scale = place.WorldScale;
            calcDrawOffset();
            adapter?.ResetMultiOffset(m_draw_offset_list);
        }
        if (!IsForceVisible && adapter is not { IsVisible: true })
            return;
        // With no list for the single lights, both share the overall verdict.
        bool[]? each = IsForceVisible ? null : adapter?.IsVisibleList;
        for (int i = 0; i < EFFECT_DRAW_COUNT; i++)
        {
            // A hidden light is still submitted with _Enable 0, which keeps the instance count
            // fixed. For a single point the second light is dark whatever the rays say.
            m_enable_list[i] = (each is null || each[i]) && !(m_is_single_point && i > 0) ? 1 : 0;
            // System.Numerics applies these from left to right: scale, rotation, then position.
            // The offset already holds the scale and is just rotated here.
            m_draw_matrix_list[i] =
                Matrix4x4.CreateScale(place.WorldScale)
                * Matrix4x4.CreateFromQuaternion(place.Rotation)
                * Matrix4x4.CreateTranslation(place.Position + Vector3.Transform(m_draw_offset_list[i], place.Rotation));
        }
        // The colours go into the block once, before the first draw, while _Enable is refreshed
        // for each draw.
        if (m_is_dirty)
        {
            m_is_dirty = false;
            m_property_block!.SetColor("_Color1", m_color_1);
            m_property_block.SetColor("_Color2", m_color_2);
            m_property_block.SetColor("_Color3", m_color_3);
        }
        m_property_block!.SetFloats("_Enable", m_enable_list);
        App.Current.Drawing.DrawInstances(
            m_led_data!.EffectMesh!,
            m_led_data.EffectMaterial!,
            m_draw_matrix_list,
            Math.Max(0, m_draw_layer),
            m_property_block
        );
    }
}
