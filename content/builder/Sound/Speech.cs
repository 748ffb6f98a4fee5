using Tavrin.Content.Tables;

namespace Tavrin.Content.Sound;

/// <summary>Speaks the announcers' lines. Where a line names a lane or a machine it leaves room for any of them.</summary>
internal sealed class Speech
{
    /// <summary>Every name takes this long, so that what follows starts at one time for all.</summary>
    private const double Room = 0.46;
    private const double Level = -20;

    private readonly Mouth m_mouth;
    private readonly Dictionary<string, Mouth.Manner> m_voices = [];
    private readonly Dictionary<string, double> m_gains = [];

    public Speech(Inputs inputs)
    {
        List<Statement> sheet = Statement.ReadAll(inputs, "content/sound/voices.txt");
        m_mouth = new Mouth(sheet.Where(static line => line.Kind != "voice"), Tsv.Read(inputs, "content/sound/words.tsv").Rows);
        foreach (Statement line in sheet.Where(static line => line.Kind == "voice"))
        {
            m_voices[line.Words[1]] = new Mouth.Manner(
                line.Number("pitch"),
                line.Number("range"),
                line.Number("pace"),
                line.Number("size")
            );
        }
    }

    /// <param name="Word">As it stands in the text: {0} or {1}.</param>
    public readonly record struct Gap(string Word, double Seconds);

    public (StereoMix Mix, List<Gap> Gaps) Say(string text, string voice)
    {
        var gaps = new List<Gap>();
        StereoMix mix = m_mouth.Say(text, m_voices[voice], Room, (word, at) => gaps.Add(new Gap(word, at)));
        return (Loudspeaker(mix, voice), gaps);
    }

    public StereoMix Name(string name, string voice) => Loudspeaker(m_mouth.Name(name, m_voices[voice], Room), voice);

    /// <summary>All lines of a voice get the same gain: names are put into them.</summary>
    private double Gain(string voice)
    {
        if (!m_gains.TryGetValue(voice, out double gain))
        {
            StereoMix sample = m_mouth.Say(
                "They're off! The last lap starts now, and nobody is alone.",
                m_voices[voice],
                Room,
                static (_, _) => { }
            );
            m_gains[voice] = gain = Curves.Decibels(Level - Loudness.Peak(Filtered(sample)));
        }
        return gain;
    }

    /// <summary>The small one beside the track. It lifts the consonants over motors and music.</summary>
    private StereoMix Loudspeaker(StereoMix mix, string voice)
    {
        double gain = Gain(voice);
        StereoMix heard = Filtered(mix);
        var sent = new StereoMix();
        for (int i = 0; i < mix.Length; i++)
        {
            float x = (float)(Math.Tanh(heard.Left[i] * gain * 3) / 3);
            (heard.Left[i], heard.Right[i]) = (x, x);
            sent.Add(i, 0.05 * x, 0.05 * x);
        }
        Sound.Room.AddTo(heard, sent, 0.5, mix.Length + Curves.Rate / 4);
        return heard;
    }

    private static StereoMix Filtered(StereoMix mix)
    {
        Filter high = default,
            low = default,
            clear = default;
        high.Tune(220, 0.7);
        low.Tune(9500, 0.7);
        clear.Tune(1500, 0.7);
        var heard = new StereoMix();
        for (int i = 0; i < mix.Length; i++)
        {
            high.Step(mix.Left[i]);
            low.Step(high.High);
            clear.Step(low.Low);
            double x = low.Low + 1.5 * clear.High;
            heard.Add(i, x, x);
        }
        return heard;
    }
}
