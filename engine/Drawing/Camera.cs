using System.Numerics;

namespace Tavrin.Engine;

public enum ClearMode
{
    Color,
    DepthOnly,
    Nothing,
}

/// <summary>
/// Where command lists run: behind everything, between solid and clear things, over the scene before its edges are smoothed,
/// and over the finished picture (for cameras of the window: with the interface).
/// </summary>
public enum CameraMoment
{
    BeforeOpaque,
    BeforeTransparent,
    AfterTransparent,
    AfterEverything,
}

/// <summary>Looks along its node's forward axis.</summary>
public sealed partial class Camera : Component
{
    /// <summary>Lower is drawn earlier.</summary>
    [SceneData]
    public float Depth;

    /// <summary>Vertical, in degrees.</summary>
    [SceneData]
    public float FieldOfView = 60;

    /// <summary>A picture narrower than this shows as much across as one of this shape, and more above and below. 0 = as little as
    /// there is room for.</summary>
    [SceneData]
    public float LeastAspect;

    [SceneData]
    public float Near = 0.03f;

    [SceneData]
    public float Far = 30;

    [SceneData]
    public bool IsOrthographic;

    /// <summary>Half the height of an orthographic picture.</summary>
    [SceneData]
    public float OrthographicSize = 5;

    [SceneData]
    public int CullingMask = -1;

    [SceneData]
    public ClearMode Clear = ClearMode.Color;

    [SceneData]
    public Color BackgroundColor = Color.Black;

    /// <summary>Far things fade into the light's haze; off for views from high above.</summary>
    [SceneData]
    public bool HasHaze = true;

    /// <summary>Metres before the haze begins.</summary>
    [SceneData]
    public float HazeFrom;

    /// <summary>The strength of a small lamp at the lens, for what is held right before it.</summary>
    [SceneData]
    public float Lamp;

    /// <summary>Null = the window.</summary>
    [SceneData]
    public RenderTexture? Target;

    /// <summary>The first that draws into the window.</summary>
    public static Camera? Main => App.Current.Drawing.Cameras.Where(camera => camera.Target == null).MinBy(camera => camera.Depth);

    public float Aspect =>
        Target.OrNull() is { } t ? (float)t.Width / t.Height : (float)App.Current.Window.Width / App.Current.Window.Height;
    private Vector2 PixelSize => Target.OrNull() is { } t ? new Vector2(t.Width, t.Height) : App.Current.Window.Size;

    public Matrix4x4 View =>
        Rotations.SafeInverse(Matrix4x4.CreateFromQuaternion(Transform.Rotation) * Matrix4x4.CreateTranslation(Transform.Position));
    public Matrix4x4 Projection => ProjectionFor(Aspect);

    internal Matrix4x4 ProjectionFor(float aspect) =>
        IsOrthographic
            ? Matrix4x4.CreateOrthographicLeftHanded(OrthographicSize * 2 * aspect, OrthographicSize * 2, Near, Far)
            : Matrix4x4.CreatePerspectiveFieldOfViewLeftHanded(2 * MathF.Atan(HalfHeightFor(aspect)), aspect, Near, Far);

    /// <summary>Of what is seen a metre ahead.</summary>
    private float HalfHeightFor(float aspect) =>
        MathF.Tan(Math.Clamp(FieldOfView, 0.01f, 179.9f) * MathF.PI / 360) * Math.Max(1, LeastAspect / aspect);

    /// <summary>0..1 across the picture from the bottom left; z = metres ahead.</summary>
    public Vector3 WorldToViewport(Vector3 world)
    {
        var clip = Vector4.Transform(new Vector4(world, 1), View * Projection);
        float w = Math.Abs(clip.W) < 1e-9f ? 1e-9f : clip.W;
        return new Vector3(clip.X / w / 2 + 0.5f, clip.Y / w / 2 + 0.5f, Vector3.Dot(world - Transform.Position, Transform.Forward));
    }

    public Vector3 ViewportToWorld(Vector3 viewport)
    {
        Vector2 half = IsOrthographic
            ? new Vector2(OrthographicSize * Aspect, OrthographicSize)
            : new Vector2(Aspect, 1) * (HalfHeightFor(Aspect) * viewport.Z);
        var local = new Vector3((viewport.X * 2 - 1) * half.X, (viewport.Y * 2 - 1) * half.Y, viewport.Z);
        return Transform.Position + Vector3.Transform(local, Transform.Rotation);
    }

    public Vector3 ScreenToWorld(Vector3 screen) => ViewportToWorld(new Vector3(screen.X / PixelSize.X, screen.Y / PixelSize.Y, screen.Z));

    public (Vector3 origin, Vector3 direction) ScreenToRay(Vector2 screen)
    {
        Vector3 near = ScreenToWorld(new Vector3(screen, Near)),
            far = ScreenToWorld(new Vector3(screen, Far));
        return (near, Vector3.Normalize(far - near));
    }

    /// <summary>Shaders of later moments can read the depth of solid things as "_CameraDepth".</summary>
    public bool HasDepthPicture { get; set; }

    /// <summary>Draws once now, also when disabled; with one shader in place of all others if named.</summary>
    public void Render(string? replacementShader = null) => App.Current.Drawing.DrawOnDemand(this, replacementShader);

    /// <summary>Runs a list of commands each time the camera comes to a moment of its drawing.</summary>
    public void AddCommands(CameraMoment moment, CommandList commands) => Commands.Add((moment, commands));

    public void RemoveCommands(CameraMoment moment, CommandList commands) => Commands.Remove((moment, commands));

    internal List<(CameraMoment moment, CommandList commands)> Commands { get; } = [];

    /// <summary>Before this camera draws, also on demand; the place to fill command lists.</summary>
    public event Action? BeforeDrawing;

    internal void TellBeforeDrawing()
    {
        if (BeforeDrawing is { } listeners)
            Guard.Run(listeners, Name);
    }

    protected internal override void OnEnabled() => App.Current.Drawing.Cameras.Add(this);

    protected internal override void OnDisabled() => App.Current.Drawing.Cameras.Remove(this);
}
