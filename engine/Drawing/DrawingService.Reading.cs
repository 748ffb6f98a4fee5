/*
 * Brings pictures from the graphics card into memory, either at once or over several frames.
 * ReadWindow and ReadPixels wait for the card. ReadPixelsAsync has it copy into a buffer, sets a
 * fence behind the copy and lists the reading; DrawFrame calls DeliverReadings, which fetches what
 * is ready and completes its operation. Reads use whichever framebuffer is bound, so binding must
 * come first.
 */
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

public sealed partial class DrawingService
{
    /// <summary>A picture that is on its way back from the graphics card.</summary>
    private readonly record struct Reading(uint Buffer, nint Fence, int Pixels, int Frame, Operation<uint[]> Operation);

    /// <summary>
    /// A reading begun in frame 10 is not looked at before frame 12.
    /// </summary>
    private const int FramesToRead = 2;
    private readonly List<Reading> m_readings = [];

    /// <summary>The whole window's picture after the last frame.</summary>
    public uint[] ReadWindow()
    {
        if (IsOff)
            return new uint[App.Current.Window.Width * App.Current.Window.Height];
        Device.BindWindow();
        uint[] pixels = Read(0, 0, App.Current.Window.Width, App.Current.Window.Height);
        // The bytes come as red, green, blue, alpha, so on a little-endian machine alpha is the
        // top byte: 0x00332211 becomes 0xff332211, fully opaque.
        for (int i = 0; i < pixels.Length; i++)
            pixels[i] |= 0xff000000;
        return pixels;
    }

    internal uint[] ReadPixels(RenderTexture target, int x, int y, int width, int height)
    {
        if (IsOff)
            return new uint[width * height];
        // The rectangle is meant in the size the texture states, hence the picture of full size;
        // it is given back only after the read.
        RenderTexture? whole = BindToRead(target);
        uint[] pixels = Read(x, y, width, height);
        if (whole is not null)
            Device.Temporary.Give(whole);
        Premultiplied.Undo(pixels);
        return pixels;
    }

    /// <summary>The card copies while frames go on; headless runs wait for it, so that it always takes the same number of frames.</summary>
    internal unsafe Operation<uint[]> ReadPixelsAsync(RenderTexture target, int x, int y, int width, int height)
    {
        if (IsOff)
            return App.Current.Background.Run(() => new uint[width * height]);
        GL gl = Device.Gl;
        RenderTexture? whole = BindToRead(target);
        uint buffer = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.PixelPackBuffer, buffer);
        gl.BufferData(BufferTargetARB.PixelPackBuffer, (nuint)(width * height * sizeof(uint)), null, BufferUsageARB.StreamRead);
        // With a pack buffer bound, the null pointer means offset 0 in that buffer, so the call
        // needn't wait for the pixels.
        gl.ReadPixels(x, y, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, null);
        // Left bound, it would make Read's memory address count as an offset into the buffer.
        gl.BindBuffer(BufferTargetARB.PixelPackBuffer, 0);
        // Can go back before the copy is done, since OpenGL carries out later drawing as if after
        // this read.
        if (whole is not null)
            Device.Temporary.Give(whole);
        var operation = new Operation<uint[]>();
        m_readings.Add(
            new Reading(
                buffer,
                gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None),
                width * height,
                App.Current.Clock.FrameNumber,
                operation
            )
        );
        return operation;
    }

    /// <summary>Binds a texture for reading; one that is kept smaller than it says is brought to its size first, in a picture to give
    /// back.</summary>
    private RenderTexture? BindToRead(RenderTexture target)
    {
        RenderTarget kept = Device.TargetOf(target);
        Device.Bind(kept);
        // Null tells the caller that the texture itself is bound and there is nothing to give
        // back.
        if ((kept.Width, kept.Height) == (target.Width, target.Height))
            return null;
        RenderTexture whole = Device.Temporary.Take(target.Width, target.Height);
        Device.Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, kept.Buffer);
        Device.Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, Device.TargetOf(whole).Buffer);
        Device.Gl.BlitFramebuffer(
            0,
            0,
            kept.Width,
            kept.Height,
            0,
            0,
            target.Width,
            target.Height,
            (uint)ClearBufferMask.ColorBufferBit,
            BlitFramebufferFilter.Linear
        );
        // After the blit the smaller framebuffer is still the one bound for reading, so the
        // full-size one must be bound here.
        Device.Bind(Device.TargetOf(whole));
        return whole;
    }

    private unsafe void DeliverReadings()
    {
        GL gl = Device.Gl;
        for (int i = 0; i < m_readings.Count; i++)
        {
            Reading reading = m_readings[i];
            if (App.Current.Clock.FrameNumber < reading.Frame + FramesToRead)
                continue;
            // A timeout of 0 only asks whether the copy is done; if not, the reading stays listed
            // for a later frame. Headless runs skip the question, and fetching the buffer below
            // then waits as long as needed.
            if (!options.IsHeadless && gl.ClientWaitSync(reading.Fence, SyncObjectMask.Bit, 0) == GLEnum.TimeoutExpired)
                continue;
            // Stepping back makes up for the entries that move down, so the next reading isn't
            // skipped.
            m_readings.RemoveAt(i--);
            uint[] pixels = new uint[reading.Pixels];
            gl.BindBuffer(BufferTargetARB.PixelPackBuffer, reading.Buffer);
            fixed (uint* to = pixels)
                gl.GetBufferSubData(BufferTargetARB.PixelPackBuffer, 0, (nuint)(pixels.Length * sizeof(uint)), to);
            gl.BindBuffer(BufferTargetARB.PixelPackBuffer, 0);
            gl.DeleteBuffer(reading.Buffer);
            gl.DeleteSync(reading.Fence);
            Premultiplied.Undo(pixels);
            // Comes last, when the reading is off the list and its buffer and fence are deleted.
            reading.Operation.Complete(pixels);
        }
    }

    /// <summary>
    /// Rows start at the framebuffer's lower edge, as OpenGL counts them, so the first pixel is the
    /// lower left one.
    /// </summary>
    private unsafe uint[] Read(int x, int y, int width, int height)
    {
        uint[] pixels = new uint[width * height];
        fixed (uint* data = pixels)
            Device.Gl.ReadPixels(x, y, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, data);
        return pixels;
    }
}
