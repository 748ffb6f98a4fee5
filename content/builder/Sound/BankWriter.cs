/*
 * Fills one SoundBank. The constructor reads the controls and categories from mixer.txt, in the
 * order of its lines; then waves made with Encode go in through Add, and ToAsset writes out the
 * whole.
 */
using Tavrin.Engine;

namespace Tavrin.Content.Sound;

/// <summary>Puts waves and what they belong to into a bank.</summary>
internal sealed class BankWriter
{
    private const int Bitrate = 96000;

    private readonly SoundBank m_bank;

    public BankWriter(Inputs inputs, string sheet)
    {
        m_bank = new SoundBank { Sheet = sheet };
        foreach (Statement line in Statement.ReadAll(inputs, "content/sound/mixer.txt"))
        {
            // Whatever is not a control is read as a category.
            if (line.Kind == "control")
            {
                m_bank.Controls.Add(new SoundControl(line.Words[2], (int)line.NumberAt(1), (float)line.Number("start")));
                continue;
            }
            // "down" lists pairs such as "music:0.5,voice:0.8", and each needs its colon. An empty
            // list ducks nothing.
            m_bank.Categories.Add(
                new SoundCategory
                {
                    Name = line.Words[1],
                    Volume = line.Get("volume"),
                    Level = (float)line.Number("level"),
                    Voices = (int)line.Number("voices"),
                    Rank = (int)line.Number("rank"),
                    Ducked =
                    [
                        .. line.Get("down")
                            .Split(',', StringSplitOptions.RemoveEmptyEntries)
                            .Select(word => word.Split(':'))
                            .Select(word => (word[0], (float)line.Parse(word[1]))),
                    ],
                }
            );
        }
    }

    public SoundBank Bank => m_bank;

    /// <summary>
    /// Holds the bank as it is at this moment, so it has to come after the last Add.
    /// </summary>
    public TextAsset ToAsset() => new(m_bank.ToArray());

    /// <summary>
    /// A target other than the three named ones becomes Pan without an error.
    /// </summary>
    public static SoundCurve Curve(CueSheet.CurveLine line) =>
        new()
        {
            Layer = line.Layer,
            Target = line.Target switch
            {
                "vol" => SoundCurveTarget.Volume,
                "pitch" => SoundCurveTarget.Pitch,
                "lp" => SoundCurveTarget.LowPass,
                _ => SoundCurveTarget.Pan,
            },
            Control = line.Control,
            Points = [.. line.Points.Select(point => ((float)point.At, (float)point.Value))],
        };

    /// <summary>
    /// Returns the wave's index, which holds only while waves are appended and not removed or
    /// reordered.
    /// </summary>
    public int Add(SoundWave wave)
    {
        m_bank.Waves.Add(wave);
        return m_bank.Waves.Count - 1;
    }

    /// <summary>
    /// Takes just the first Length samples of each side, as the buffers may be longer.
    /// </summary>
    public static SoundWave Encode(StereoMix mix, bool isLoop, int bitrate = Bitrate) =>
        SoundWave.Encode(mix.Left.AsSpan(0, mix.Length), mix.Right.AsSpan(0, mix.Length), bitrate, isLoop);
}
