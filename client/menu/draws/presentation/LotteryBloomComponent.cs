/*
 * Records a list of drawing commands that adds a glow to the camera's picture, and hangs it on the
 * camera while the component is enabled. OnEnabled records the list anew through Fill and adds it;
 * OnDisabled takes it off but keeps it for the next time, and OnDestroyed disposes of it. Fill
 * copies the picture, lets renderBloomCommand build one blurred layer or two from that copy, and
 * adds them in a last pass. Window size and parameters are read while recording, so changes show
 * at the next enabling.
 */
namespace Tavrin.Client.Menu;

/// <summary>Glow over its camera's picture, in one or two layers.</summary>
public sealed class LotteryBloomComponent : Component
{
    [SceneData]
    public sealed class BloomParameter
    {
        public float Intensity = 1;
        public float Threshold = 0.7f;
        /// <summary>
        /// Divides the window size in renderBloomCommand, so it must be above 0; a larger value
        /// gives smaller buffers.
        /// </summary>
        public float Radius = 4;
    }

    private const string KEYWORD_TWO_BUFFER = "USE_TWO_BUFFER",
        KEYWORD_DEPTH_THRESHOLD = "DEPTH_THRESHOLD";
    /// <summary>
    /// The material's shader is addressed by these names, so their spelling has to match it
    /// exactly.
    /// </summary>
    private const string INTENSITY_ID_1 = "_Intencity1",
        INTENSITY_ID_2 = "_Intencity2",
        THRESHOLD_ID = "_Threshold",
        RADIUS_ID = "_Radius";
    private const string THRESHOLD_RT_ID = "_ThresholdRT",
        SMALL_RT_ID_1 = "_Small1RT",
        SMALL_RT_ID_2 = "_Small2RT",
        MIDDLE_RT_ID = "_MiddleRT1",
        PICTURE_RT_ID = "_PictureRT";
    private const string BLOOM_SOURCE_ID_1 = "_BloomSource1",
        BLOOM_SOURCE_ID_2 = "_BloomSource2",
        BLOOM_SOURCE_RT_ID_1 = "_BloomSourceRT1",
        BLOOM_SOURCE_RT_ID_2 = "_BloomSourceRT2";
    /// <summary>
    /// Pass numbers within the material's shader; their order has to follow the shader's.
    /// </summary>
    private const int RENDER_PASS_THRESHOLD = 0,
        RENDER_PASS_CROSS = 1,
        RENDER_PASS_GAUSSIAN_X = 2,
        RENDER_PASS_GAUSSIAN_Y = 3,
        RENDER_PASS_ADD = 4;
    private const CameraMoment MOMENT = CameraMoment.AfterTransparent;

    [SceneData]
    private Material? m_material;

    [SceneData]
    private BloomParameter m_parameter_1 = new();

    [SceneData]
    private BloomParameter m_parameter_2 = new();

    [SceneData]
    private bool m_use_two_buffer;

    [SceneData]
    private bool m_depth_threshold = true;
    private CommandList? m_command_buffer;

    /// <summary>Clips switch it on.</summary>
    protected override void OnCreated() => Enabled = false;

    protected override void OnEnabled()
    {
        // Without a camera or material no list is made, and the component stays enabled without
        // drawing.
        if (GetComponent<Camera>() is not { } camera || m_material == null)
            return;
        camera.HasDepthPicture = m_depth_threshold;
        m_command_buffer ??= new CommandList("draw glow");
        Fill(m_command_buffer);
        camera.AddCommands(MOMENT, m_command_buffer);
    }

    protected override void OnDisabled()
    {
        if (GetComponent<Camera>() is not { } camera || m_command_buffer is null)
            return;
        camera.RemoveCommands(MOMENT, m_command_buffer);
        camera.HasDepthPicture = false;
    }

    protected override void OnDestroyed() => m_command_buffer?.Dispose();

    private void Fill(CommandList commands)
    {
        int width = App.Current.Window.Width;
        int height = App.Current.Window.Height;
        // The list is reused over several enablings, so the commands of the last one have to go
        // first.
        commands.Clear();
        commands.SetKeyword(m_material!, KEYWORD_TWO_BUFFER, m_use_two_buffer);
        commands.SetKeyword(m_material!, KEYWORD_DEPTH_THRESHOLD, m_depth_threshold);
        commands.TakeTemporary(PICTURE_RT_ID, width, height);
        // The last pass writes to the camera's target and needs the untouched picture as its
        // source, hence this copy.
        commands.Copy(DrawTarget.Camera, PICTURE_RT_ID);
        commands.SetGlobalFloat(INTENSITY_ID_1, m_parameter_1.Intensity);
        renderBloomCommand(commands, BLOOM_SOURCE_RT_ID_1, m_parameter_1, width, height, is_cross: true);
        commands.SetGlobalTexture(BLOOM_SOURCE_ID_1, BLOOM_SOURCE_RT_ID_1);
        if (m_use_two_buffer)
        {
            commands.SetGlobalFloat(INTENSITY_ID_2, m_parameter_2.Intensity);
            renderBloomCommand(commands, BLOOM_SOURCE_RT_ID_2, m_parameter_2, width, height, is_cross: false);
            commands.SetGlobalTexture(BLOOM_SOURCE_ID_2, BLOOM_SOURCE_RT_ID_2);
        }
        // The layers reach this pass as global textures, so their buffers may be released only
        // after it.
        commands.Copy(PICTURE_RT_ID, DrawTarget.Camera, m_material, RENDER_PASS_ADD);
        commands.ReleaseTemporary(PICTURE_RT_ID);
        commands.ReleaseTemporary(BLOOM_SOURCE_RT_ID_1);
        if (m_use_two_buffer)
            commands.ReleaseTemporary(BLOOM_SOURCE_RT_ID_2);
    }

    private void renderBloomCommand(CommandList commands, string output, BloomParameter parameter, int width, int height, bool is_cross)
    {
        // At 1920 x 1080 and radius 4 the small buffers are 480 x 270 and the output is 960 x 540.
        // The cast cuts off fractions: 1366 / 4 gives 341, and so an output width of 682.
        int w = (int)(width / parameter.Radius);
        int h = (int)(height / parameter.Radius);
        // Both layers share these two names, so the values are set within the list, just before
        // the passes of the layer that needs them.
        commands.SetGlobalFloat(THRESHOLD_ID, parameter.Threshold);
        commands.SetGlobalFloat(RADIUS_ID, parameter.Radius);
        commands.TakeTemporary(THRESHOLD_RT_ID, w, h);
        commands.Copy(PICTURE_RT_ID, THRESHOLD_RT_ID, m_material, RENDER_PASS_THRESHOLD);
        commands.TakeTemporary(SMALL_RT_ID_1, w, h);
        // Either branch leaves its result in SMALL_RT_ID_1, where the next step picks it up. The
        // Gaussian way needs a second small buffer, because its Y pass reads what the X pass has
        // written.
        if (is_cross)
            commands.Copy(THRESHOLD_RT_ID, SMALL_RT_ID_1, m_material, RENDER_PASS_CROSS);
        else
        {
            commands.TakeTemporary(SMALL_RT_ID_2, w, h);
            commands.Copy(THRESHOLD_RT_ID, SMALL_RT_ID_2, m_material, RENDER_PASS_GAUSSIAN_X);
            commands.Copy(SMALL_RT_ID_2, SMALL_RT_ID_1, m_material, RENDER_PASS_GAUSSIAN_Y);
            commands.ReleaseTemporary(SMALL_RT_ID_2);
        }
        // The second blur runs in buffers of twice the size with half the radius: 4 becomes 2.
        commands.SetGlobalFloat(RADIUS_ID, parameter.Radius * 0.5f);
        commands.TakeTemporary(MIDDLE_RT_ID, 2 * w, 2 * h);
        commands.TakeTemporary(output, 2 * w, 2 * h);
        commands.Copy(SMALL_RT_ID_1, MIDDLE_RT_ID, m_material, RENDER_PASS_GAUSSIAN_X);
        commands.Copy(MIDDLE_RT_ID, output, m_material, RENDER_PASS_GAUSSIAN_Y);
        // Released here so that the second layer can take the same names again; the output stays
        // for Fill to release.
        foreach (string done in (string[])[THRESHOLD_RT_ID, SMALL_RT_ID_1, MIDDLE_RT_ID])
            commands.ReleaseTemporary(done);
    }
}
