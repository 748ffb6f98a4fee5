/*
 * Draws over a camera's picture with command lists that are attached while a component is enabled.
 * DepthEffectComponent records its list anew before each drawing: the highlighted renderers go
 * into a mask texture, and the effect's material then redraws the picture with it.
 * DepthEffectColorFader drives it from frame to frame: it sets colour and thickness, then calls
 * Apply, without which changed settings don't reach the material. DepthColorClipCommand works
 * apart from these two, with a list recorded on enabling that lays one coloured quad over the
 * picture.
 */
namespace Tavrin.Client.Race;

/// <summary>Outlines or fills in its camera's picture what is highlighted, as far as nothing covers it.</summary>
public sealed class DepthEffectComponent : Component
{
    private const string COLOR_ID = "_tColor",
        THRESHOLD_ID = "_tThreshold",
        THICK_ID = "_tThick",
        MARKED_ID = "_tMarked",
        TEMP_TEXTURE_ID = "_PostEffectTempTexture",
        MARKED_TEXTURE_ID = "_MarkedTempTexture";
    private const string KEYWORD_OUTLINE = "OUTLINE",
        KEYWORD_FILL = "FILL";

    /// <summary>The pass of the highlight's material that draws the bare shape.</summary>
    private const int SHAPE = 1;

    /// <summary>Before the interface, which the window's last moment would colour too.</summary>
    private const CameraMoment COMMAND_ATTACH_EVENT = CameraMoment.AfterTransparent;

    private Color m_effect_color = Color.White;
    private float m_threshold = 0.01f,
        m_outline_thick = 1;
    private bool m_is_fill_mode,
        m_is_dirty,
        m_with_keyword = true;
    private Material? m_post_fx_material,
        m_depth_material;
    private Camera? m_camera;
    private CommandList? m_command_buffer;

    public Color EffectColor
    {
        get => m_effect_color;
        // The setters only note a change; Push later writes all settings together, so several
        // changes in a frame cost one transfer.
        set => (m_effect_color, m_is_dirty) = (value, true);
    }
    public float Threshold
    {
        get => m_threshold;
        // Zero, negative numbers and NaN become 0.01, so the material never gets a threshold of
        // zero or less.
        set => (m_threshold, m_is_dirty) = (value > 0 ? value : 0.01f, true);
    }
    public float OutlineThick
    {
        get => m_outline_thick;
        set => (m_outline_thick, m_is_dirty) = (Math.Max(0, value), true);
    }
    public bool IsFillMode
    {
        get => m_is_fill_mode;
        set => (m_is_fill_mode, m_is_dirty, m_with_keyword) = (value, true, true);
    }

    /// <summary>With colours that change, as the settings name them by this number.</summary>
    public static void Setup(Camera camera, bool is_fill_mode, int effect_index)
    {
        // May be called again for the same camera: the components are reused, and the fader's next
        // update shows the new mode through Apply.
        camera.GameObject.GetOrAddComponent<DepthEffectComponent>().IsFillMode = is_fill_mode;
        camera.GameObject.GetOrAddComponent<DepthEffectColorFader>().EffectIndex = effect_index;
    }

    public static void Teardown(Camera camera)
    {
        camera.GameObject.RemoveComponent<DepthEffectColorFader>();
        camera.GameObject.RemoveComponent<DepthEffectComponent>();
    }

    protected override void OnFirstFrame()
    {
        // Without a camera, effect data, a shader name or the highlight's material nothing is
        // made. m_command_buffer then stays null, which makes OnEnabled and OnDisabled return at
        // once.
        if (
            (m_camera = GetComponent<Camera>()) is null
            || DepthEffectData.Load() is not { PostEffectShader: { Length: > 0 } shader, DepthRenderMaterial: { } depth_material }
        )
            return;
        m_depth_material = depth_material;
        m_post_fx_material = new Material(shader);
        // Writes what was set before the material existed. It can't depend on m_is_dirty, since an
        // earlier Apply would have cleared that without reaching a material.
        Push();
        m_command_buffer = new CommandList("depth effect");
        // An OnEnabled that came before the list existed returned without attaching it, so it is
        // called again now.
        OnEnabled();
    }

    /// <summary>Shows changed settings.</summary>
    public void Apply()
    {
        if (m_is_dirty)
            Push();
    }

    private void Push()
    {
        m_is_dirty = false;
        if (m_post_fx_material is not { } material)
            return;
        material.Properties.SetColor(COLOR_ID, m_effect_color);
        material.Properties.SetFloat(THRESHOLD_ID, m_threshold);
        material.Properties.SetFloat(THICK_ID, m_outline_thick);
        if (!m_with_keyword)
            return;
        (string on, string off) = m_is_fill_mode ? (KEYWORD_FILL, KEYWORD_OUTLINE) : (KEYWORD_OUTLINE, KEYWORD_FILL);
        material.Keywords.Add(on);
        material.Keywords.Remove(off);
    }

    /// <summary>
    /// Runs before each drawing of the camera, because the set of highlighted renderers may change
    /// from frame to frame while the attached list stays the same object.
    /// </summary>
    private void Record()
    {
        CommandList list = m_command_buffer!;
        list.Clear();
        // The shift binds tighter than the &: for layer 3 the culling mask is tested against 1 <<
        // 3 = 8. A renderer on a layer that this camera leaves out gets no highlight here.
        Renderer[] marked = [.. DepthMaterialComponent.Highlighted.Where(one => (m_camera!.CullingMask & 1 << one.GameObject.Layer) != 0)];
        // The list was cleared above, so with nothing marked it draws nothing and the picture
        // stays as it is.
        if (marked.Length == 0)
            return;
        list.TakeTemporary(MARKED_TEXTURE_ID, hasDepth: true);
        // The mask is drawn against the camera's own depth, which is how nearer things hide a
        // shape. Clearing the depth along with the colour would let covered parts show.
        list.SetTarget(MARKED_TEXTURE_ID, takesCameraDepth: true);
        list.ClearTarget(clearsColor: true, clearsDepth: false, Color.Clear);
        foreach (Renderer renderer in marked)
            list.DrawRenderer(renderer, m_depth_material, SHAPE);
        list.SetGlobalTexture(MARKED_ID, MARKED_TEXTURE_ID);
        // The material has to read the picture that it overwrites, so it reads from a copy and
        // writes to the camera.
        list.TakeTemporary(TEMP_TEXTURE_ID);
        list.Copy(DrawTarget.Camera, TEMP_TEXTURE_ID);
        list.Copy(TEMP_TEXTURE_ID, DrawTarget.Camera, m_post_fx_material);
        list.ReleaseTemporary(TEMP_TEXTURE_ID);
        list.ReleaseTemporary(MARKED_TEXTURE_ID);
    }

    protected override void OnEnabled()
    {
        if (m_command_buffer is null || m_camera == null)
            return;
        // Detaches first, so that a second call can't attach the list or the handler twice.
        OnDisabled();
        m_camera.AddCommands(COMMAND_ATTACH_EVENT, m_command_buffer);
        m_camera.BeforeDrawing += Record;
    }

    protected override void OnDisabled()
    {
        if (m_command_buffer is null || m_camera == null)
            return;
        m_camera.BeforeDrawing -= Record;
        m_camera.RemoveCommands(COMMAND_ATTACH_EVENT, m_command_buffer);
    }

    protected override void OnDestroyed()
    {
        // Only the material made here is destroyed; m_depth_material comes from the loaded effect
        // data, which DepthMaterialComponent uses too.
        Destroy(m_post_fx_material);
        m_command_buffer?.Dispose();
    }
}

/// <summary>Takes the depth effect of its camera through the colours of the settings, round and round.</summary>
public sealed class DepthEffectColorFader : Component
{
    private DepthEffectComponent? m_depth_effect_component;
    private DepthEffectData? m_effect_data;
    private Color m_source_color,
        m_target_color;
    private int m_color_index,
        m_effect_index;
    private float m_elapsed;

    public int EffectIndex
    {
        get => m_effect_index;
        set
        {
            // A negative number leaves the last index in place. One beyond the data is kept, and
            // GetEffectData answers it with an empty EffectData that has no colours.
            if (value >= 0)
                m_effect_index = value;
        }
    }
    private DepthEffectData.EffectData Effect => m_effect_data!.GetEffectData(m_effect_index);

    protected override void OnFirstFrame()
    {
        m_depth_effect_component = GetComponent<DepthEffectComponent>();
        m_effect_data = DepthEffectData.Load();
        // Without data or colours the effect itself leaves the camera as well; otherwise it would
        // stay there in its default white.
        if (m_effect_data is null || Effect.ColorList is not { Length: > 0 } colors)
        {
            GameObject.RemoveComponent<DepthEffectComponent>();
            Enabled = false;
            return;
        }
        m_source_color = colors[0];
        TakeNext();
    }

    private void TakeNext()
    {
        m_elapsed = 0;
        Color[] colors = Effect.ColorList!;
        // Wraps round: with three colours the targets go 1, 2, 0, 1. With a single colour target
        // and source are the same, and the picture keeps it.
        m_color_index = (m_color_index + 1) % colors.Length;
        m_target_color = colors[m_color_index];
    }

    protected override void OnUpdate()
    {
        if (m_depth_effect_component == null || m_effect_data is null)
            return;
        m_elapsed += App.Current.Clock.Delta;
        Color color = m_target_color;
        // A FadeTime of zero never gets to the division: each frame then shows its target and
        // takes the next. Time beyond the end of a fade is dropped, as TakeNext starts again from
        // zero.
        if (m_elapsed < Effect.FadeTime)
            color = Color.Lerp(m_source_color, m_target_color, m_elapsed / Effect.FadeTime);
        else
        {
            m_source_color = m_target_color;
            TakeNext();
        }
        m_depth_effect_component.EffectColor = color;
        m_depth_effect_component.OutlineThick = Effect.EdgeThick;
        m_depth_effect_component.Apply();
    }
}

/// <summary>Lays a colour over everything that lies farther from its camera than a threshold, softly.</summary>
public sealed class DepthColorClipCommand : Component
{
    private const string SHADER_PATH = "DepthEffect/Depth Clip Color",
        THRESHOLD_ID = "_Threshold";
    private const CameraMoment BUFFER_EVENT = CameraMoment.BeforeTransparent;

    [SceneData]
    private Color m_effect_color = Color.Black;

    /// <summary>Metres.</summary>
    [SceneData]
    private float m_threshold = 1;
    private CommandList? m_command_buffer;
    private Camera? m_camera;
    private Mesh? m_draw_mesh;
    private Material? m_material;

    public Color EffectColor
    {
        get => m_effect_color;
        set => SetParameter(value, m_threshold);
    }

    /// <summary>
    /// Values set before the first enabling are only kept; OnEnabled sends them once the material
    /// exists.
    /// </summary>
    public void SetParameter(Color effect_color, float threshold)
    {
        m_effect_color = effect_color;
        m_threshold = threshold;
        if (m_material == null)
            return;
        m_material.Color = effect_color;
        m_material.Properties.SetFloat(THRESHOLD_ID, threshold);
    }

    protected override void OnEnabled()
    {
        if ((m_camera = GetComponent<Camera>()) is null)
            return;
        // Mesh, material and list are made once and outlive disabling; OnDestroyed frees them.
        m_draw_mesh ??= new Mesh
        {
            Positions = [new(-1, -1, 0), new(-1, 1, 0), new(1, -1, 0), new(1, 1, 0)],
            Uvs = [new(0, 0), new(0, 1), new(1, 0), new(1, 1)],
            Indices = [0, 1, 2, 1, 3, 2],
        };
        m_material ??= new Material(SHADER_PATH) { Queue = 3000 };
        SetParameter(m_effect_color, m_threshold);
        m_command_buffer ??= new CommandList("depth colour");
        m_command_buffer.Clear();
        // With no view or model transform and an orthographic range from -1 to 1, the corners of
        // the quad fall on the corners of the picture, wherever the camera stands.
        m_command_buffer.SetView(
            System.Numerics.Matrix4x4.Identity,
            System.Numerics.Matrix4x4.CreateOrthographicOffCenterLeftHanded(-1, 1, -1, 1, 0, 1)
        );
        m_command_buffer.DrawMesh(m_draw_mesh, System.Numerics.Matrix4x4.Identity, m_material);
        m_camera.AddCommands(BUFFER_EVENT, m_command_buffer);
        m_camera.HasDepthPicture = true;
    }

    protected override void OnDisabled()
    {
        if (m_command_buffer is null || m_camera == null)
            return;
        m_camera.RemoveCommands(BUFFER_EVENT, m_command_buffer);
        m_camera.HasDepthPicture = false;
    }

    protected override void OnDestroyed()
    {
        m_command_buffer?.Dispose();
        Destroy(m_material);
        Destroy(m_draw_mesh);
    }
}
