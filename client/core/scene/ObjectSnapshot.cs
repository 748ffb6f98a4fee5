/*
 * Renders a single object into a texture by putting its renderers on one layer and letting the
 * camera draw only that layer into a temporary canvas. The overloads form a chain: Capture
 * supplies its own camera and layer, the next measures the bounds, another places object and
 * camera around the origin, and the last renders and reads the pixels. Each step puts back what it
 * changed before it returns: positions in one, layers and camera settings in the other. The result
 * is null without a target or when nothing below it has a renderer.
 */
using System.Numerics;

namespace Tavrin.Client.Core;

/// <summary>Takes a picture of one object alone, without anything else in the scene noticing.</summary>
public sealed class ObjectSnapshot : Component
{
    private const string LAYER = "Thumbnail";

    // What shaders leave half clear is shown solid in a corrected picture.
    private const uint ADJUST_ALPHA_MIN = 2,
        ADJUST_ALPHA_MAX = 253;

    /// <summary>
    /// Centred on the origin, where the object is moved for the picture, so the eye can be tested
    /// against it without an offset.
    /// </summary>
    private static readonly Bounds s_camera_move_possible_bounds = new(Vector3.Zero, new Vector3(9, 25, 9));

    [SceneData]
    public Camera? ThumbnailCamera;

    public static int GetDefaultThumnailLayer() => Layers.Find(LAYER);

    /// <summary>Sizes must be powers of two.</summary>
    public Texture? Capture(GameObject? target, int width, int height, bool is_alpha_adjusted)
    {
        if (!ThumbnailCamera.IsAlive() || !MathUtility.IsPowerOfTwo(width) || !MathUtility.IsPowerOfTwo(height))
            return null;
        return CaptureThumbnail(target, ThumbnailCamera, Vector3.Zero, GetDefaultThumnailLayer(), width, height, is_alpha_adjusted);
    }

    /// <summary>From where the object fills the picture; only the camera's direction counts.</summary>
    public static Texture? CaptureThumbnail(
        GameObject? target,
        Camera camera,
        Vector3 look_at_offset,
        int layer,
        int width,
        int height,
        bool is_alpha_adjusted
    ) =>
        CaptureThumbnail(
            target,
            HierarchicalAABB.CalculateBoundVolume(target, is_world: true, HierarchicalAABB.DefaultExcludeTag),
            camera,
            look_at_offset,
            layer,
            width,
            height,
            is_alpha_adjusted
        );

    /// <summary>
    /// The bounds must be in world space, since their centre is subtracted from the target's world
    /// position.
    /// </summary>
    public static Texture? CaptureThumbnail(
        GameObject? target,
        Bounds bounds,
        Camera camera,
        Vector3 look_at_offset,
        int layer,
        int width,
        int height,
        bool is_alpha_adjusted
    ) => CaptureThumbnail(target, bounds, camera, is_distance_corrected: false, look_at_offset, layer, width, height, is_alpha_adjusted);

    /// <summary>With the correction, a camera that would stand far outside comes as near as the room around the object allows.</summary>
    public static Texture? CaptureThumbnail(
        GameObject? target,
        Bounds bounds,
        Camera camera,
        bool is_distance_corrected,
        Vector3 look_at_offset,
        int layer,
        int width,
        int height,
        bool is_alpha_adjusted
    )
    {
        if (target == null)
            return null;
        Vector3 target_place = target.Transform.Position,
            camera_place = camera.Transform.Position;
        Quaternion rotation = camera.Transform.Rotation;
        // The box is centred on the origin because the object will stand there, so the eye comes
        // out relative to it. The offset shifts the eye without turning it, which moves the object
        // the opposite way in the picture.
        Vector3 eye =
            look_at_offset
            + CameraUtility.CalculateKeepInSightPosition(
                CameraUtility.CornersOf(bounds with { Center = Vector3.Zero }),
                rotation,
                camera.FieldOfView / 2,
                CameraUtility.CalculateFovHorizontal(width, height, camera.FieldOfView),
                near_clip: 0
            );
        if (is_distance_corrected)
        {
            Vector3 forward = camera.Transform.Forward;
            // The lower limit of 0 means the eye goes forward or stays: a result of 12 moves it
            // along its view, a negative one leaves it in place.
            eye += forward * Math.Max(0, s_camera_move_possible_bounds.RayEnters(eye, forward));
        }
        // Brings the middle of the box, not the pivot, to the origin. An object at (10, 0, 0) with
        // its bounds centred at (10, 1, 0) goes to (0, -1, 0).
        target.Transform.Position = target_place - bounds.Center;
        camera.Transform.Position = eye;
        Texture? picture = CaptureThumbnail(target, camera, layer, width, height, is_alpha_adjusted);
        target.Transform.Position = target_place;
        camera.Transform.Position = camera_place;
        return picture;
    }

    /// <summary>From where the camera stands.</summary>
    public static Texture? CaptureThumbnail(GameObject? target, Camera camera, int layer, int width, int height, bool is_alpha_adjusted)
    {
        if (target == null)
            return null;
        // An object with several renderers would appear more than once, hence Distinct. Objects
        // without a renderer keep their layer.
        GameObject[] nodes = target.GetComponentsInChildren<Renderer>().Select(renderer => renderer.GameObject).Distinct().ToArray();
        if (nodes.Length == 0)
            return null;

        // Kept in the order of the nodes, as each may have had a different layer; the loop after
        // rendering gives them back by index.
        int[] layers = [.. nodes.Select(node => node.Layer)];
        (int CullingMask, bool Enabled, ClearMode Clear, Color BackgroundColor, RenderTexture? Target) before = (
            camera.CullingMask,
            camera.Enabled,
            camera.Clear,
            camera.BackgroundColor,
            camera.Target
        );
        RenderTexture canvas = App.Current.Drawing.TakeTemporary(width, height);
        foreach (GameObject? node in nodes)
            node.Layer = layer;
        // A mask with a single bit, so layer 8 gives 256. Other objects already on that layer
        // would be drawn too, so it should be one that the scene leaves free.
        camera.CullingMask = 1 << layer;
        camera.Enabled = false;
        camera.Target = canvas;
        if (is_alpha_adjusted)
        {
            camera.Clear = ClearMode.Color;
            camera.BackgroundColor = Color.Black;
        }
        camera.Render();
        // Has to happen before the canvas is given back, because from then on it may serve another
        // picture.
        uint[] pixels = canvas.ReadPixels();

        (camera.CullingMask, camera.Enabled, camera.Clear, camera.BackgroundColor, camera.Target) = before;
        App.Current.Drawing.GiveTemporary(canvas);
        for (int i = 0; i < nodes.Length; i++)
            nodes[i].Layer = layers[i];
        if (is_alpha_adjusted)
            AdjustAlpha(pixels);
        return new Texture(width, height, pixels);
    }

    /// <summary>
    /// Changes the array in place. Alpha is the top byte: 0x80336699 has 128 and becomes
    /// 0xff336699, with its colour unchanged. Both limits are exclusive, so alpha 0 to 2 stays
    /// clear and 253 to 255 stays as it is.
    /// </summary>
    private static void AdjustAlpha(uint[] pixels)
    {
        for (int i = 0; i < pixels.Length; i++)
        {
            if (pixels[i] >> 24 is > ADJUST_ALPHA_MIN and < ADJUST_ALPHA_MAX)
                pixels[i] |= 0xff000000;
        }
    }
}
