using System.Globalization;

namespace Tavrin.Engine;

/// <summary>
/// What a run sounded like, as files: the mix, a track for each category, and a list of all cues with their times. For those who can't
/// listen while they play: a headless run is over much sooner than its sound.
/// </summary>
public sealed class SoundRecording : IDisposable
{
    private readonly string m_folder;
    private readonly WaveFile m_mix;
    private readonly Dictionary<string, Track> m_tracks = [];
    private readonly List<(Cue Cue, SoundPlaying Playing)> m_open = [];
    private long m_now;

    internal SoundRecording(string folder)
    {
        m_folder = Directory.CreateDirectory(folder).FullName;
        m_mix = new WaveFile(Path.Combine(m_folder, "mix.wav"), 0);
    }

    /// <param name="End">In seconds, like the start. Null while it sounds.</param>
    public sealed record Cue(string Sheet, int Id, string Name, string Category, bool IsLoop, double Start, double? End = null);

    private sealed record Track(WaveFile File, float[] Samples);

    /// <summary>All cues in the order in which they ended, then those that still sound.</summary>
    public IEnumerable<Cue> Cues => m_ended.Concat(m_open.Select(static one => one.Cue));
    private readonly List<Cue> m_ended = [];

    private double Seconds => (double)m_now / SoundWave.Rate;

    internal void Begin(string sheet, SoundCue cue, SoundPlaying playing)
    {
        Close(one => one == playing); // stopped while it was paused, and at once used again
        m_open.Add(
            (
                new Cue(sheet, cue.Id, cue.Name, cue.Category, cue.IsLoop || cue.Blocks.Exists(static block => block.Next >= 0), Seconds),
                playing
            )
        );
    }

    /// <summary>Where a sound of this category adds its next samples.</summary>
    internal Span<float> TrackOf(string category, int count)
    {
        if (!m_tracks.TryGetValue(category, out Track? track))
            m_tracks[category] = track = new Track(
                new WaveFile(Path.Combine(m_folder, category + ".wav"), m_now),
                new float[SoundMixer.Chunk * 2]
            );
        return track.Samples.AsSpan(0, count * 2);
    }

    /// <summary>Puts the tracks together and writes them.</summary>
    internal void EndChunk(Span<float> output, int count)
    {
        foreach (Track track in m_tracks.Values)
        {
            Span<float> samples = track.Samples.AsSpan(0, count * 2);
            for (int i = 0; i < samples.Length; i++)
                output[i] += samples[i];
            track.File.Write(samples);
            samples.Clear();
        }
        m_now += count;
        Close(static playing => playing.IsEnded);
    }

    internal void Write(ReadOnlySpan<float> mix) => m_mix.Write(mix);

    private void Close(Predicate<SoundPlaying> which)
    {
        for (int i = m_open.Count - 1; i >= 0; i--)
        {
            if (!which(m_open[i].Playing))
                continue;
            m_ended.Add(m_open[i].Cue with { End = Seconds });
            m_open.RemoveAt(i);
        }
    }

    public void Dispose()
    {
        m_mix.Dispose();
        foreach (Track track in m_tracks.Values)
            track.File.Dispose();
        string Line(Cue cue) =>
            string.Create(
                CultureInfo.InvariantCulture,
                $"{cue.Start:0.000}\t{cue.End:0.000}\t{cue.Sheet}\t{cue.Id}\t{cue.Name}\t{cue.Category}\t{(cue.IsLoop ? "loop" : "")}"
            );
        File.WriteAllLines(
            Path.Combine(m_folder, "cues.tsv"),
            ["start\tend\tsheet\tcue\tname\tcategory\tkind", .. Cues.OrderBy(static cue => cue.Start).Select(Line)]
        );
    }
}
