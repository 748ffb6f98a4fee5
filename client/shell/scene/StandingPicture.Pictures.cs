using System.Collections;

namespace Tavrin.Client.Shell;

// The pictures themselves: of the window, and of the race for what follows it.
public sealed partial class StandingPicture
{
    private const int BLUR_SCALE = 4;

    private RenderTexture? m_texture,
        m_blurred;
    private bool m_has_ground;

    /// <summary>Without the ring below the finger, which would stand still in it.</summary>
    private IEnumerator Take()
    {
        TouchEffect? ring = SceneStock.GetSceneObject(SceneID.Resident)?.GetComponentInChildren<TouchEffect>(true);
        if (ring.IsAlive())
            ring.IsSeen = false;
        yield return WaitEndOfFrame.Instance;
        CopyWindow();
        if (ring.IsAlive())
            ring.IsSeen = true;
    }

    /// <summary>A frame that wasn't drawn leaves no picture; all else goes on as if there were one.</summary>
    private void CopyWindow()
    {
        if (App.Current.Drawing.SkipsFrames)
        {
            Destroy(m_texture);
            m_texture = null;
            return;
        }
        Fit(ref m_texture, App.Current.Window.Width, App.Current.Window.Height);
        using var commands = new CommandList("standing picture");
        commands.Copy(DrawTarget.Camera, m_texture!);
        App.Current.Drawing.Run(commands);
    }

    /// <summary>Keeps how the race looks now. Before its screen fades.</summary>
    public void KeepRace()
    {
        m_has_ground = false;
        StartRoutine(TakeRace());
    }

    private IEnumerator TakeRace()
    {
        yield return Take();
        if (Camera.Main is { } camera)
            Blur(camera);
    }

    /// <summary>The race alone, without the dark that the last window has left.</summary>
    private void Blur(Camera camera)
    {
        Fit(ref m_blurred, Math.Max(1, App.Current.Window.Width / BLUR_SCALE), Math.Max(1, App.Current.Window.Height / BLUR_SCALE));
        RenderTexture sharp = App.Current.Drawing.TakeTemporary(App.Current.Window.Width, App.Current.Window.Height);
        RenderTexture? target = camera.Target;
        camera.Target = sharp;
        camera.Render();
        camera.Target = target;
        using var commands = new CommandList("race ground");
        commands.SetGlobalFloat("_BlurRadius", 2);
        commands.Copy(DrawTarget.Camera, m_blurred!, new Material("UI/Blur"));
        App.Current.Drawing.Run(commands, sharp);
        App.Current.Drawing.GiveTemporary(sharp);
    }

    /// <summary>Puts the end of the last race into a picture; false before the first race. A screen that stands on it can be seen before
    /// it is ready.</summary>
    /// <param name="is_covered">A page comes first that hides it: until then the race itself is seen.</param>
    public bool ShowRace(RawImage ground, bool is_covered)
    {
        ground.Texture = m_blurred.OrNull();
        m_has_ground = ground.Texture is not null && !is_covered;
        return ground.Texture is not null;
    }

    private static void Fit(ref RenderTexture? texture, int width, int height)
    {
        if (texture is { } standing && (standing.Width, standing.Height) == (width, height))
            return;
        Destroy(texture);
        texture = new RenderTexture(width, height, hasDepth: false);
    }

    protected override void OnDestroyed()
    {
        Destroy(m_texture);
        Destroy(m_blurred);
    }
}
