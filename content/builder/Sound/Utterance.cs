namespace Tavrin.Content.Sound;

/// <summary>What is to be said, in time: which sounds, where the voice rises, and where it rests. Times are in seconds.</summary>
internal sealed class Utterance
{
    private const double AccentWidth = 0.13,
        Tail = 0.18;

    /// <summary>Some sounds are several stretches: a closed mouth, a burst, breath.</summary>
    public sealed record Stretch(Phone Phone, double Start, double Length, double Voice, double Breath, double Noise)
    {
        public double End => Start + Length;
    }

    /// <summary>Room for a name that is put in when the line is played.</summary>
    /// <param name="Word">As it stands in the text: {0} or {1}.</param>
    public readonly record struct Gap(string Word, double Seconds);

    private readonly List<double> m_accents = [];
    private readonly List<(double At, char Mark)> m_rests = [];

    public List<Stretch> Stretches { get; private set; } = [];
    public List<Gap> Gaps { get; } = [];
    public double Length { get; private set; }

    public void Add(Phone phone, double length, double voice, double breath = Phone.Silent, double noise = Phone.Silent)
    {
        Stretches.Add(new Stretch(phone, Length, length, voice, breath, noise));
        Length += length;
    }

    public void Wait(double seconds) => Length += seconds;

    public void Accent(double at) => m_accents.Add(at);

    public void Leave(string word, double room)
    {
        Gaps.Add(new Gap(word, Length));
        Wait(room);
    }

    /// <summary>A comma, or the end of a sentence.</summary>
    public void Rest(char mark, double seconds)
    {
        m_rests.Add((Length, mark));
        Wait(seconds);
    }

    /// <summary>The same in another time, with the voice of something that goes on.</summary>
    public void Fit(double seconds)
    {
        double scale = seconds / Length;
        Stretches = [.. Stretches.Select(part => part with { Start = part.Start * scale, Length = part.Length * scale })];
        for (int i = 0; i < m_accents.Count; i++)
            m_accents[i] *= scale;
        Length = seconds;
        m_rests.Add((seconds + 0.4, ','));
    }

    /// <summary>The melody, in semitones: it falls from rest to rest, and rises with the accents.</summary>
    public double MelodyAt(double time)
    {
        int next = m_rests.FindIndex(rest => time <= rest.At + 0.05);
        (double end, char mark) = m_rests[next < 0 ? ^1 : next];
        double begin = next switch
        {
            0 => 0,
            < 0 => m_rests.Count > 1 ? m_rests[^2].At : 0,
            _ => m_rests[next - 1].At,
        };
        double semitones = 2 - 4 * Math.Clamp((time - begin) / Math.Max(0.1, end - begin), 0, 1);
        foreach (double accent in m_accents)
            semitones += 3 * Math.Max(0, 1 - Math.Pow((time - accent) / AccentWidth, 2));
        return semitones
            + (mark == '!' ? 2 : 0)
            + Math.Clamp(1 - (end - time) / Tail, 0, 1)
                * mark switch
                {
                    '?' => 7,
                    ',' => 2,
                    _ => -4,
                };
    }
}
