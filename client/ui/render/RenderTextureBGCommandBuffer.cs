/*
 * Records a command list that paints a textured rectangle before a camera's opaque objects. The
 * component doesn't know the camera: while enabled it registers with the RenderTextureController
 * beside it, which calls JoinCamera and LeaveCamera as cameras change. SetupBuffer records the
 * list anew when the screen turns or the texture is replaced.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>A picture that fills the view behind everything that a camera draws.</summary>
public sealed class RenderTextureBGCommandBuffer : Component
{
    public enum BGType
    {
        FullScreenTexture,
    }

    [SceneData]
    private Texture? m_bg_texture;

    [SceneData]
    private Material? m_bg_material;
    private CommandList? m_command_buffer;
    private Mesh? m_bg_mesh;

    protected override void OnCreated()
    {
        // The event is static and would keep this component reachable, so OnDestroyed has to take
        // the handler off again.
        ScreenOrientationController.OnChangeOrientaion += OnTurned;
        SetupBuffer();
    }

    protected override void OnEnabled() => GetComponent<RenderTextureController>()?.SetBGCommandBuffer(this);

    protected override void OnDisabled() => GetComponent<RenderTextureController>()?.SetBGCommandBuffer(null);

    private void OnTurned(ScreenOrientationController.OrientationType _, ScreenOrientation __) => SetupBuffer();

    /// <summary>
    /// Ignored unless both are given. Registering again at the end lets a camera join a list that
    /// didn't exist before; the controller takes the old registration off first, so the list isn't
    /// added twice.
    /// </summary>
    public void ChangeScreenTexture(Texture? texture, Material? material)
    {
        if (texture == null || material == null)
            return;
        m_bg_texture = texture;
        m_bg_material = material;
        SetupBuffer();
        OnEnabled();
    }

    internal void JoinCamera(Camera camera)
    {
        if (m_command_buffer is not null)
            camera.AddCommands(CameraMoment.BeforeOpaque, m_command_buffer);
    }

    internal void LeaveCamera(Camera camera)
    {
        if (m_command_buffer is not null)
            camera.RemoveCommands(CameraMoment.BeforeOpaque, m_command_buffer);
    }

    private void SetupBuffer()
    {
        if (m_bg_texture == null || m_bg_material == null)
            return;
        // The same list is cleared and filled again rather than replaced, because LeaveCamera must
        // remove the very object that JoinCamera added.
        m_command_buffer ??= new CommandList("background");
        Destroy(m_bg_mesh);
        m_bg_mesh = new Mesh
        {
            Positions = [new(-1, -1, 0), new(-1, 1, 0), new(1, -1, 0), new(1, 1, 0)],
            Uvs = [new(0, 0), new(0, 1), new(1, 0), new(1, 1)],
            Indices = [0, 1, 2, 1, 3, 2],
        };
        m_bg_material!.MainTexture = m_bg_texture;
        Window window = App.Current.Window;
        // The shorter side is stretched beyond the view so that a square texture covers the window
        // undistorted. At 1920 x 1080 the scale is (1, 1.78): the width fits, and top and bottom
        // are cut off.
        Vector3 scale =
            window.Height < window.Width
                ? new Vector3(1, (float)window.Width / window.Height, 1)
                : new Vector3((float)window.Height / window.Width, 1, 1);
        m_command_buffer.Clear();
        m_command_buffer.SetTarget(DrawTarget.Camera);
        m_command_buffer.SetView(Matrix4x4.Identity, Matrix4x4.CreateOrthographicOffCenterLeftHanded(-1, 1, -1, 1, 0, 1));
        m_command_buffer.DrawMesh(m_bg_mesh, Matrix4x4.CreateScale(scale), m_bg_material);
        // Depth is cleared after the rectangle is drawn, so it can't hide what the camera draws
        // next; the colour stays.
        m_command_buffer.ClearTarget(clearsColor: false, clearsDepth: true);
    }

    protected override void OnDestroyed()
    {
        ScreenOrientationController.OnChangeOrientaion -= OnTurned;
        Destroy(m_bg_mesh);
        m_command_buffer?.Dispose();
    }
}
