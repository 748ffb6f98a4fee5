using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Shell;

/// <summary>Takes the picture of the whole screen, small and blurred, as a backdrop for what comes in front. The screen itself is blurred
/// until it is taken.</summary>
public sealed class BlurImage : Component
{
    private const int BLUR_COUNT = 2,
        DOWN_SAMPLE_BLUR = 4;
    private const uint PLAIN = 0xff303030;
    private Texture? m_texture;
    private CommandList? m_command_buffer;
    private RenderTexture? m_copy_texture;

    /// <summary>Called with the texture and the share of it that holds the picture. Set it in the frame of the start.</summary>
    public Action<Texture, Vector2>? OnGenerated { get; set; }

    public static BlurImage StartGenerate(GameObject target)
    {
        BlurImage made = target.AddComponent<BlurImage>();
        made.StartRoutine(made.Generate());
        return made;
    }

    private IEnumerator Generate()
    {
        DrawingService drawing = App.Current.Drawing;
        int width = Math.Max(1, App.Current.Window.Width / DOWN_SAMPLE_BLUR),
            height = Math.Max(1, App.Current.Window.Height / DOWN_SAMPLE_BLUR);
        m_copy_texture = new RenderTexture(width, height, hasDepth: false);
        m_command_buffer = Record(m_copy_texture);
        DialogShade.Lift();
        yield return WaitEndOfFrame.Instance;
        drawing.Run(m_command_buffer);
        Operation<uint[]> reading = m_copy_texture.ReadPixelsAsync();
        while (!reading.IsDone)
        {
            yield return WaitEndOfFrame.Instance;
            drawing.Run(m_command_buffer); // also in the last frame: who waits shows the picture in the next one
        }
        Release();
        // Whoever waits shows nothing before it has a picture: a plain one will do.
        uint[] pixels = reading.Result ?? [.. Enumerable.Repeat(PLAIN, width * height)];
        Destroy(m_texture);
        m_texture = new Texture(PowerOfTwo(width), PowerOfTwo(height));
        // The last row and column go on into the unused rest, or its colour would shine in at the edge.
        for (int row = 0; row < Math.Min(height + 1, m_texture.Height); row++)
        {
            Span<uint> to = m_texture.Pixels.AsSpan(row * m_texture.Width, m_texture.Width);
            pixels.AsSpan(Math.Min(row, height - 1) * width, width).CopyTo(to);
            if (width < to.Length)
                to[width] = to[width - 1];
        }
        OnGenerated?.Invoke(m_texture, new Vector2((float)width / m_texture.Width, (float)height / m_texture.Height));
    }

    private static CommandList Record(RenderTexture result)
    {
        var blur = new Material("UI/Blur");
        var commands = new CommandList("blur");
        for (int pass = 1; pass <= BLUR_COUNT; pass++)
        {
            commands.SetGlobalFloat("_BlurRadius", pass);
            commands.TakeTemporary("_Copy");
            commands.Copy(DrawTarget.Camera, "_Copy");
            commands.TakeTemporary("_Blured", -DOWN_SAMPLE_BLUR, -DOWN_SAMPLE_BLUR);
            commands.Copy("_Copy", "_Blured", blur);
            commands.ReleaseTemporary("_Copy");
            commands.Copy("_Blured", DrawTarget.Camera);
            if (pass == BLUR_COUNT)
                commands.Copy("_Blured", result);
            commands.ReleaseTemporary("_Blured");
        }
        return commands;
    }

    private void Release()
    {
        if (m_command_buffer is null)
            return;
        m_command_buffer.Dispose();
        m_command_buffer = null;
        Destroy(m_copy_texture);
    }

    private static int PowerOfTwo(int value) => (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(4, value));

    protected override void OnDestroyed()
    {
        Release();
        Destroy(m_texture);
    }
}
