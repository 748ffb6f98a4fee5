/*
 * Feeds the mixer's sound to an SDL audio device and limits the final samples. Once OpenDevice
 * succeeds, SDL calls Fill when it needs more; Fill finds the mixer through a handle, and Mix runs
 * the playings under m_lock. If opening fails the stream stays null, so HasDevice is false and
 * Update can move the sounds on by the game's clock. Update also calls Mix for a recording.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Tavrin.Engine;

// The device asks for samples on a thread of its own.
public sealed unsafe partial class SoundMixer
{
    private SDL_AudioStream* m_stream;
    private GCHandle m_self;
    private float[] m_output = [];

    private bool HasDevice => m_stream != null;

    private void OpenDevice()
    {
        QuietLibrary();
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            Log.Warning($"no sound: {SDL_GetError()}");
            return;
        }
        // Native code can't hold a reference: the handle is what it passes back to Fill, and it
        // keeps the mixer from being collected until Dispose.
        m_self = GCHandle.Alloc(this);
        var spec = new SDL_AudioSpec
        {
            format = SDL_AUDIO_F32,
            channels = 2,
            freq = SoundWave.Rate,
        };
        m_stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &spec, &Fill, GCHandle.ToIntPtr(m_self));
        if (m_stream == null)
            Log.Warning($"no sound: {SDL_GetError()}");
        else
            SDL_ResumeAudioStreamDevice(m_stream);
    }

    /// <summary>Without a device the system's sound library writes a page of its own; ours is the one line that counts.</summary>
    private static void QuietLibrary()
    {
        if (
            !OperatingSystem.IsLinux()
            || !NativeLibrary.TryLoad("libasound.so.2", out IntPtr library)
            || !NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out IntPtr set)
        )
            return;
        ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<void>, int>)set)(&SayNothing);
    }

    /// <summary>
    /// Declares no arguments though the library passes some: under Cdecl the caller clears them
    /// away.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void SayNothing() { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(IntPtr self, SDL_AudioStream* stream, int needed, int total)
    {
        if (needed <= 0 || GCHandle.FromIntPtr(self).Target is not SoundMixer mixer)
            return;
        // From bytes to pairs of floats, with one more to cover a remainder: 1924 bytes give 241
        // pairs, which are 1928 bytes. The surplus waits in the stream.
        int count = needed / (2 * sizeof(float)) + 1;
        if (mixer.m_output.Length < count * 2)
            mixer.m_output = new float[count * 2];
        Span<float> output = mixer.m_output.AsSpan(0, count * 2);
        mixer.Mix(output);
        fixed (float* samples = output)
            SDL_PutAudioStreamData(stream, (IntPtr)samples, count * 2 * sizeof(float));
    }

    /// <summary>Left and right by turns, never beyond full scale.</summary>
    public void Mix(Span<float> output)
    {
        output.Clear();
        try
        {
            lock (m_lock)
                Run(output, output.Length / 2);
        }
        catch (Exception e)
        {
            Log.Once(LogLevel.Error, $"mixer: {e.Message}"); // an exception must not leave for the device's thread
        }
        foreach (ref float x in output)
        {
            // Divides by the eighth root of 1 + x^8: 0.5 stays about 0.5, 1 becomes 0.92, and 2
            // ends just below 1.
            float power = x * x;
            power *= power;
            x /= MathF.Sqrt(MathF.Sqrt(MathF.Sqrt(1 + power * power)));
        }
    }

    public void Dispose()
    {
        Recording?.Dispose();
        Recording = null;
        // The stream goes before the handle, because Fill needs the handle as long as it can be
        // called.
        if (m_stream != null)
            SDL_DestroyAudioStream(m_stream);
        m_stream = null;
        if (m_self.IsAllocated)
            m_self.Free();
    }
}
