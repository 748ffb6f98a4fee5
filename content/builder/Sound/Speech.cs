namespace Tavrin.Content.Sound;

/// <summary>Speaks an announcer's lines. Where a line names a lane or a machine it leaves room for any of them.</summary>
internal sealed class Speech
{
    /// <summary>Every name takes this long, so that what follows starts at one time for all.</summary>
    private const double Room = 0.46;
    private const double Level = -20;

    /// <summary>All lines of a voice get the same gain: names are put into them.</summary>
    private const string Sample = "They're off! The last lap starts now, and nobody is alone.";

    private readonly Diction m_diction;
    private readonly Mouth m_mouth;
    private readonly double m_pace,
        m_gain;

    public Speech(Inputs inputs, string voice)
    {
        Statement manner = ReadSheet(inputs)[true].First(line => line.Words[1] == voice);
        m_diction = ReadDiction(inputs);
        m_mouth = new Mouth(manner.Number("pitch"), manner.Number("range"), manner.Number("size"));
        m_pace = manner.Number("pace");
        m_gain = Curves.Decibels(Level - Loudness.Peak(Filtered(m_mouth.Speak(m_diction.Read(Sample, m_pace, Room)))));
    }

    /// <summary>The voices, and the sounds that they share.</summary>
    private static ILookup<bool, Statement> ReadSheet(Inputs inputs) =>
        Statement.ReadAll(inputs, "content/sound/voices.txt").ToLookup(static line => line.Kind == "voice");

    public static Diction ReadDiction(Inputs inputs) => new(inputs, ReadSheet(inputs)[false]);

    public (StereoMix Mix, List<Utterance.Gap> Gaps) Say(string text)
    {
        Utterance said = m_diction.Read(text, m_pace, Room);
        return (Loudspeaker(m_mouth.Speak(said)), said.Gaps);
    }

    public StereoMix Name(string name) => Loudspeaker(m_mouth.Speak(m_diction.ReadName(name, m_pace, Room)));

    /// <summary>The small one beside the track. It lifts the consonants over motors and music.</summary>
    private StereoMix Loudspeaker(StereoMix mix)
    {
        StereoMix heard = Filtered(mix);
        var sent = new StereoMix();
        for (int i = 0; i < mix.Length; i++)
        {
            float x = (float)(Math.Tanh(heard.Left[i] * m_gain * 3) / 3);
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
