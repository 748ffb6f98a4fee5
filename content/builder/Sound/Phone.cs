namespace Tavrin.Content.Sound;

internal enum PhoneKind
{
    Vowel,
    Nasal,
    Glide,
    Breath,
    Hiss,
    Stop,
}

/// <summary>One sound of speech: shapes of the mouth, and what goes through it in dB.</summary>
/// <param name="From">Three formants in Hz; <paramref name="To"/> at its end.</param>
/// <param name="Share">How far it takes over the neighbour's shape where they meet.</param>
internal sealed record Phone(
    string Sign,
    PhoneKind Kind,
    double Seconds,
    double[] From,
    double[] To,
    double Share,
    double Voice,
    double Breath,
    double Noise,
    double NoiseAt,
    double NoiseWidth
)
{
    public const double Silent = -99;

    public bool HasVoice => Voice > Silent;
    public bool HasBreath => Breath > Silent;

    /// <summary>Lines are explained in voices.txt.</summary>
    public static Phone Read(Statement line)
    {
        bool isVowel = line.Kind == "vowel";
        double[] n = [.. line.Words.Skip(isVowel ? 2 : 3).Select(line.Parse)];
        return isVowel
            ? new Phone(
                line.Words[1],
                PhoneKind.Vowel,
                n[0] / 1000,
                n[1..4],
                n[4..7],
                Share: 0,
                Voice: 0,
                Silent,
                Silent,
                NoiseAt: 0,
                NoiseWidth: 0
            )
            : new Phone(
                line.Words[1],
                Enum.Parse<PhoneKind>(line.Words[2], ignoreCase: true),
                n[0] / 1000,
                n[1..4],
                n[1..4],
                n[4],
                n[5],
                n[6],
                n[7],
                n[8],
                n[9]
            );
    }
}
