/*
 * Owns the render texture that links a camera to a RawImage. Size changes, turns, a new quality
 * function and each late update lead to CheckRefreshTexture, which works out the wanted size and
 * replaces the texture only if that differs. The camera and the background commands may be set in
 * either order, before or after the first frame; each setter connects whatever is there already.
 * Whenever a texture is replaced, canvas and camera are moved to the new one together.
 */
using System.Numerics;
using OrientationType = Tavrin.Client.Ui.ScreenOrientationController.OrientationType;

namespace Tavrin.Client.Ui;

/// <summary>Shows what a camera sees in the picture beside it: its texture follows the place that the picture fills in the window, up to a
/// limit.</summary>
[StandsOn(typeof(RawImage))]
public sealed class RenderTextureController : Component
{
    private const int LEAST_CAP = 15,
        USUAL_HEIGHT = 720;

    [SceneData]
    private RawImage m_render_canvas = null!;

    [SceneData]
    private int m_image_height_resolution = 1440;

    [SceneData]
    private bool m_is_enable_cap_resolution = true;
    private int m_image_width_resolution,
        m_width,
        m_height;
    /// <summary>
    /// Set once SetMaxResolution has been accepted. From then on the width limit is no longer
    /// derived from the picture's shape, nor the height limit from the window.
    /// </summary>
    private bool m_has_own_limits;
    private RenderTexture? m_render_texture;
    private RenderTextureBGCommandBuffer? m_bg_command_buffer;
    private Camera? m_target_camera;
    private Func<float>? m_get_quality_ratio;
    private OrientationType m_startup_orientation,
        m_current_orientation;
    private bool m_has_started;

    public RawImage RenderCanvas => m_render_canvas;

    /// <summary>A point of the window, in pixels of the picture.</summary>
    public Vector2 ToPicture(Vector2 screen)
    {
        Rect place = App.Current.Interface.ScreenPlace(RectTransform!);
        return (screen - place.Min) / Vector2.Max(place.Size, Vector2.One) * new Vector2(m_width, m_height);
    }

    private Rect Place => App.Current.Interface.DrawnRect(RectTransform!);

    /// <summary>Finer than the window shows would be wasted.</summary>
    private int HeightLimit =>
        m_has_own_limits
            ? m_image_height_resolution
            : Math.Min(m_image_height_resolution, Math.Max(USUAL_HEIGHT, App.Current.Window.Height));

    public float QualityRatio => m_get_quality_ratio?.Invoke() ?? 1;

    protected override void OnFirstFrame()
    {
        m_startup_orientation = m_current_orientation = ScreenOrientationController.CurrentOrientationType;
        // The layout has to be settled before the rectangle is read, or the first texture would
        // get its shape from an outdated one.
        App.Current.Interface.LayoutNow();
        Rect place = Place;
        if (!m_has_own_limits)
            m_image_width_resolution = (int)(place.Width / Math.Max(1, place.Height) * HeightLimit);
        (m_width, m_height) = ((int)(QualityRatio * m_image_width_resolution), (int)(QualityRatio * HeightLimit));
        m_has_started = true;
        RefreshRenderTexture();
    }

    protected override void OnEnabled() => ScreenOrientationController.OnChangeOrientaion += OnTurned;

    protected override void OnDisabled() => ScreenOrientationController.OnChangeOrientaion -= OnTurned;

    protected override void OnRectChanged() => CheckRefreshTexture();

    /// <summary>The window can grow without the picture's own rectangle.</summary>
    protected override void OnLateUpdate() => CheckRefreshTexture();

    private void OnTurned(OrientationType _, ScreenOrientation now)
    {
        m_current_orientation = ScreenOrientationController.ConvertOrientationType(now);
        CheckRefreshTexture();
    }

    /// <summary>
    /// The old camera is released completely before the new one is taken, so it neither draws into
    /// this texture nor keeps the background. Null just detaches. Before the first texture exists
    /// the target is null; RefreshRenderTexture sets it later.
    /// </summary>
    public void SetTargetCamera(Camera? camera)
    {
        if (m_target_camera.IsAlive())
        {
            m_target_camera.Target = null;
            m_bg_command_buffer.OrNull()?.LeaveCamera(m_target_camera);
        }
        m_target_camera = camera;
        if (!camera.IsAlive())
            return;
        m_bg_command_buffer.OrNull()?.JoinCamera(camera);
        camera.Target = m_render_texture;
    }

    /// <summary>
    /// The old commands must leave while the field still refers to them.
    /// </summary>
    public void SetBGCommandBuffer(RenderTextureBGCommandBuffer? buffer)
    {
        if (m_target_camera.IsAlive())
            m_bg_command_buffer.OrNull()?.LeaveCamera(m_target_camera);
        m_bg_command_buffer = buffer;
        if (m_target_camera.IsAlive())
            buffer.OrNull()?.JoinCamera(m_target_camera);
    }

    /// <summary>
    /// Limits of 15 or less on either side are ignored, as are the ones already in force.
    /// </summary>
    public void SetMaxResolution(int width, int height)
    {
        if (width <= LEAST_CAP || height <= LEAST_CAP || (width, height) == (m_image_width_resolution, m_image_height_resolution))
            return;
        m_image_width_resolution = width;
        m_image_height_resolution = height;
        m_has_own_limits = true;
        ResetTextureDescription();
        RefreshRenderTexture();
    }

    /// <summary>
    /// Null brings back the full ratio of 1.
    /// </summary>
    public void ChangeQualityRatioFunc(Func<float>? ratio)
    {
        m_get_quality_ratio = ratio;
        CheckRefreshTexture();
    }

    private void CheckRefreshTexture()
    {
        // Before the first frame neither the starting orientation nor the layout is known, so a
        // size worked out then would mean nothing.
        if (!m_has_started || !IsActiveAndEnabled || m_render_canvas == null)
            return;
        (int, int) old = (m_width, m_height);
        ResetTextureDescription();
        if (old != (m_width, m_height))
            RefreshRenderTexture();
    }

    /// <summary>The limits are meant for the way the screen stood at the start.</summary>
    private void ResetTextureDescription()
    {
        Rect place = Place;
        // A collapsed rectangle keeps the last size, so the texture isn't rebuilt for it.
        if (place.Width < 1 || place.Height < 1)
            return;
        bool turned = m_current_orientation != m_startup_orientation;
        float width = place.Width;
        float height = place.Height;
        // Sides are swapped to compare them with limits given for the starting orientation, and
        // the result is swapped back below.
        if (turned)
            (width, height) = (height, width);
        if (!m_has_own_limits)
            m_image_width_resolution = (int)(width / height * HeightLimit);
        // One factor for both sides: the picture keeps its shape.
        float share =
            (m_is_enable_cap_resolution ? Math.Min(1, Math.Min(m_image_width_resolution / width, HeightLimit / height)) : 1) * QualityRatio;
        m_width = (int)MathF.Round(width * share);
        m_height = (int)MathF.Round(height * share);
        if (turned)
            (m_width, m_height) = (m_height, m_width);
    }

    private void RefreshRenderTexture()
    {
        ReleaseRenderTexture();
        m_render_texture = new RenderTexture(Math.Max(1, m_width), Math.Max(1, m_height));
        m_render_canvas.Texture = m_render_texture;
        if (m_target_camera.IsAlive())
            m_target_camera.Target = m_render_texture;
    }

    private void ReleaseRenderTexture()
    {
        if (m_render_texture is null)
            return;
        // A camera that has been given another target in the meantime keeps it. Camera and canvas
        // let go before the texture is destroyed, so neither is left holding a dead one.
        if (m_target_camera.IsAlive() && ReferenceEquals(m_target_camera.Target, m_render_texture))
            m_target_camera.Target = null;
        if (m_render_canvas != null)
            m_render_canvas.Texture = null;
        Destroy(m_render_texture);
        m_render_texture = null;
    }

    protected override void OnDestroyed()
    {
        SetBGCommandBuffer(null);
        ReleaseRenderTexture();
    }
}
