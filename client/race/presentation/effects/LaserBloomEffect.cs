/*
 * Makes laser parts glow by recording a fresh command list before each drawing of the camera.
 * Record takes the renderers registered for the frame from LaserBloomRenderSystem, draws those in
 * sight into a texture of their own, shrinks and blurs it, and joins it with a copy of the
 * picture. Strength and radius come from LaserBloomEffectData, plus a sine wave if one is enabled.
 * OnEnabled and OnDisabled must stay a pair, since they take and release the shared render system.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>How strong and wide the glow of laser parts is, and how it pulses.</summary>
public sealed class LaserBloomEffectData : EngineObject
{
    public const string ResourcePath = "Race/Common/SerializeData/LaserBloomEffect";

    public sealed class AnimParameter
    {
        [SceneData]
        public bool IsEnable;

        [SceneData]
        public float Amplitude;

        /// <summary>
        /// Seconds for one full wave; zero or less stops the pulse.
        /// </summary>
        [SceneData]
        public float CycleTime = 1;
    }

    public sealed class BloomParameter
    {
        [SceneData]
        public float Intensity = 1;

        /// <summary>
        /// Divides the picture's size for the blur: 4 means a quarter of the width and height.
        /// Values below 1 count as 1.
        /// </summary>
        [SceneData]
        public float Radius = 4;

        [SceneData]
        public AnimParameter IntensityAnim = new();

        [SceneData]
        public AnimParameter RadiusAnim = new();
    }

    [SceneData]
    private Material? m_material;

    [SceneData]
    private BloomParameter[] m_parameters = [];
    public Material? EffectMaterial => m_material;
    public BloomParameter[] Parameters => m_parameters;

    /// <summary>
    /// As an unsigned number a negative index becomes huge, so one comparison sends both kinds of
    /// bad index to entry 0. The array must not be empty, which OnEnabled checks.
    /// </summary>
    public BloomParameter GetParameter(int index) => m_parameters[(uint)index < (uint)m_parameters.Length ? index : 0];
}

/// <summary>Adds the glow of laser parts to its camera's picture: their meshes alone, blurred, over everything solid.</summary>
public sealed class LaserBloomEffect : Component
{
    private const string kSourceRT_ID = "_SourceTexture",
        kTemporaryRT_ID = "_LaserEffectTempTexture",
        kIntensityID1 = "_Intencity1",
        kRadiusID = "_Radius",
        kSmallRT_ID1 = "_SmallRT1",
        kMiddleRT_ID = "_MiddleRT1",
        kBloomSourceID1 = "_BloomSource1",
        kBloomSourceRT_ID1 = "_BloomSourceRT1";
    private const int kRenderPass_Cross = 1,
        kRenderPass_Gaussian_X = 2,
        kRenderPass_Gaussian_Y = 3,
        kRenderPass_ADD = 4;
    private const CameraMoment kEffectEvent = CameraMoment.BeforeTransparent;

    [SceneData]
    private int m_parameter_index;

    [SceneData]
    private bool m_use_animation = true;
    private readonly List<(Renderer Target, float Distance)> m_render_buffer = [];
    private LaserBloomEffectData? m_effect_data;
    private LaserBloomRenderSystem? m_render_system;
    private Camera? m_camera;
    private CommandList? m_command_buffer;
    private float m_intensity_anim_time,
        m_radius_anim_time;

    protected override void OnEnabled()
    {
        m_effect_data ??= App.Current.Assets.TryLoad<LaserBloomEffectData>(LaserBloomEffectData.ResourcePath);
        // Without material, parameters or camera the component removes itself. m_render_system is
        // still null then, which tells OnDisabled that there is nothing to undo.
        if (m_effect_data?.EffectMaterial is null || m_effect_data.Parameters.Length == 0 || (m_camera ??= GetComponent<Camera>()) is null)
        {
            Destroy(this);
            return;
        }
        m_render_system = LaserBloomRenderSystem.TakeInstance();
        m_command_buffer ??= new CommandList("laser bloom");
        // The list is attached once and may be empty here; Record refills the same list before
        // each drawing.
        m_camera!.AddCommands(kEffectEvent, m_command_buffer);
        m_camera.BeforeDrawing += Record;
    }

    protected override void OnDisabled()
    {
        if (m_render_system is null)
            return;
        if (m_camera != null)
        {
            m_camera.BeforeDrawing -= Record;
            m_camera.RemoveCommands(kEffectEvent, m_command_buffer!);
        }
        LaserBloomRenderSystem.ReleaseInstance(m_render_system);
        // Forgetting it keeps a second call from releasing the shared system twice.
        m_render_system = null;
    }

    protected override void OnDestroyed() => m_command_buffer?.Dispose();

    protected override void OnUpdate() => m_render_system?.CheckRegisterList();

    private void Record()
    {
        CommandList list = m_command_buffer!;
        // Cleared before the early return below, or the last glow would be drawn again when no
        // laser part is in sight.
        list.Clear();
        CollectVisible();
        if (m_render_buffer.Count == 0)
            return;

        list.TakeTemporary(kTemporaryRT_ID, hasDepth: true);
        list.TakeTemporary(kSourceRT_ID);
        // The last pass writes to the camera's target and needs the picture as input, so it reads
        // this copy.
        list.Copy(DrawTarget.Camera, kSourceRT_ID);
        list.SetTarget(kTemporaryRT_ID, takesCameraDepth: true);
        // Colour starts empty so that only laser parts end up in the glow. The camera's depth is
        // kept, so solid things in front can still hide them.
        list.ClearTarget(clearsColor: true, clearsDepth: false, Color.Clear);
        foreach ((Renderer renderer, _) in m_render_buffer)
            list.DrawRenderer(renderer);
        // Materials may draw a halo of their own: one form for races, where bodies are seen from outside only.
        int halo = RaceUtility.IsBodyCulling() ? 1 : 2;
        // Backwards through the list, so the farthest halo comes first and nearer ones lie over
        // it. A material without a pass of that number is skipped: halo 2 needs at least three
        // passes.
        for (int i = m_render_buffer.Count - 1; i >= 0; i--)
            if (m_render_buffer[i].Target.Material?.PassCount > halo)
                list.DrawRenderer(m_render_buffer[i].Target, material: null, halo);

        LaserBloomEffectData.BloomParameter parameter = m_effect_data!.GetParameter(m_parameter_index);
        Material material = m_effect_data.EffectMaterial!;
        list.SetGlobalFloat(kIntensityID1, parameter.Intensity + Animate(ref m_intensity_anim_time, parameter.IntensityAnim));
        // At least 1, even at the low point of the wave, so the division below can neither fail
        // nor give a texture larger than the picture.
        float radius = Math.Max(1, parameter.Radius + Animate(ref m_radius_anim_time, parameter.RadiusAnim));
        Vector2 size = m_camera!.Target.OrNull() is { } target ? new Vector2(target.Width, target.Height) : App.Current.Window.Size;
        // With 1920 x 1080 and a radius of 4 this gives 480 x 270, and the blur textures further
        // down get 960 x 540. The lower limit keeps a tiny target from rounding to zero.
        int width = Math.Max(1, (int)(size.X / radius));
        int height = Math.Max(1, (int)(size.Y / radius));
        list.SetGlobalFloat(kRadiusID, radius);
        list.TakeTemporary(kSmallRT_ID1, width, height);
        list.Copy(kTemporaryRT_ID, kSmallRT_ID1, material, kRenderPass_Cross);
        // Half the radius suits textures of twice the size. The value is set inside the list, so
        // the copy before it still works with the full radius and its place in the order matters.
        list.SetGlobalFloat(kRadiusID, radius * 0.5f);
        list.TakeTemporary(kMiddleRT_ID, width * 2, height * 2);
        list.TakeTemporary(kBloomSourceRT_ID1, width * 2, height * 2);
        list.Copy(kSmallRT_ID1, kMiddleRT_ID, material, kRenderPass_Gaussian_X);
        // The blur runs in two steps, one for each direction, and needs a second texture because a
        // pass can't read the one it writes.
        list.Copy(kMiddleRT_ID, kBloomSourceRT_ID1, material, kRenderPass_Gaussian_Y);
        list.SetGlobalTexture(kBloomSourceID1, kBloomSourceRT_ID1);
        list.Copy(kSourceRT_ID, DrawTarget.Camera, material, kRenderPass_ADD);
        list.ReleaseTemporary(kSmallRT_ID1);
        list.ReleaseTemporary(kMiddleRT_ID);
        list.ReleaseTemporary(kBloomSourceRT_ID1);
        list.ReleaseTemporary(kTemporaryRT_ID);
        list.ReleaseTemporary(kSourceRT_ID);
    }

    /// <summary>Nearest first.</summary>
    private void CollectVisible()
    {
        m_render_buffer.Clear();
        foreach (Renderer renderer in m_render_system!.GetRegisterList())
        {
            // A renderer may have been destroyed or hidden since it registered.
            if (renderer == null || !renderer.GameObject.ActiveInHierarchy)
                continue;
            Bounds bounds = renderer.Bounds;
            Vector3 seen = m_camera!.WorldToViewport(bounds.Center);
            // A margin in viewport units for parts whose centre is outside but whose edge may
            // reach in. Extents of length 0.05 at depth 0.5 allow 0.1, so x may run from -0.1 to
            // 1.1. The floor of 0.01 avoids dividing by zero.
            float reach = bounds.Extents.Length() / Math.Max(0.01f, seen.Z);
            if (seen.Z <= 0 || seen.X < -reach || seen.X > 1 + reach || seen.Y < -reach || seen.Y > 1 + reach)
                continue;
            // The squared distance gives the same order without a root.
            m_render_buffer.Add((renderer, Vector3.DistanceSquared(bounds.Center, m_camera.Transform.Position)));
        }
        m_render_buffer.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
    }

    /// <summary>
    /// Returns what to add to the base value. With a cycle of 2 seconds it is +Amplitude at 0.5 and
    /// -Amplitude at 1.5. The clock moves only when Record gets this far, so the pulse rests while
    /// no laser part is in sight.
    /// </summary>
    private float Animate(ref float clock, LaserBloomEffectData.AnimParameter parameter)
    {
        if (!parameter.IsEnable || !m_use_animation || parameter.CycleTime <= 0)
            return 0;
        clock = (clock + App.Current.Clock.Delta) % parameter.CycleTime;
        return MathF.Sin(MathF.Tau * clock / parameter.CycleTime) * parameter.Amplitude;
    }
}
