namespace Tavrin.Engine;

/// <summary>
/// Cues of named sheets on one device. Without a device, muted or with a missing sheet every sound still runs its length and ends.
/// </summary>
public sealed partial class SoundMixer(AppOptions options) : IDisposable
{
    public bool IsMuted { get; } = options.IsMuted || options.IsHeadless;

    /// <summary>Makes the cues of a bank playable under a sheet name. False when it can't be read.</summary>
    public bool AddSheet(string sheet, byte[] bank) => false;
    public void RemoveSheet(string sheet) { }
    public bool HasSheet(string sheet) => false;

    /// <summary>Starts a cue. Always returns a playing, also for missing ones.</summary>
    public SoundPlaying Play(string sheet, int cue, SoundStart start = default) => new();
    public SoundPlaying Play(string sheet, string cueName, SoundStart start = default) => new();

    /// <summary>0..1 for "SE", "BGM", "VOICE" and whatever else banks name.</summary>
    public void SetCategoryVolume(string category, float volume) { }
    public float GetCategoryVolume(string category) => 1;
    public void PauseAll(bool paused) { }
    public void StopAll(float fadeSeconds = 0) { }

    internal void Update() { }
    public void Dispose() { }
}

public readonly record struct SoundStart(float Volume = 1, float FadeInSeconds = 0, float StartSeconds = 0, int Block = 0, float PitchCents = 0, string? Selector = null, string? Label = null);

public enum SoundStatus { Playing, Paused, Ended }

/// <summary>One sounding cue.</summary>
public sealed partial class SoundPlaying
{
    public SoundStatus Status => SoundStatus.Ended;
    public bool IsEnded => Status == SoundStatus.Ended;
    public float Seconds => 0;
    public float Volume { get; set; } = 1;
    public float PitchCents { get; set; }
    /// <summary>-1 left to 1 right.</summary>
    public float Pan { get; set; }
    /// <summary>Music: the block that sounds now.</summary>
    public int Block => 0;
    /// <summary>Music: goes on with this block when the current one ends.</summary>
    public void SetNextBlock(int block) { }
    /// <summary>A named value 0..1 that the cue's curves follow.</summary>
    public void SetControl(string name, float value) { }
    public void Pause(bool paused) { }
    public void Stop(float fadeSeconds = 0) { }
}
