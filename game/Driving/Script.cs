using System.Globalization;

namespace Tavrin.Game.Driving;

/// <summary>One line of a play script.</summary>
public sealed record Step(int Line, string Verb, string[] Words, string Rest)
{
    public float Number(int index, float otherwise = float.NaN)
    {
        if (index >= Words.Length)
            return float.IsNaN(otherwise) ? throw new FormatException($"line {Line}: {Verb} needs more numbers") : otherwise;
        return float.TryParse(Words[index], NumberStyles.Float, CultureInfo.InvariantCulture, out float value)
            ? value
            : throw new FormatException($"line {Line}: '{Words[index]}' is no number");
    }
}

/// <summary>
/// What a player does, a step a line; "#" begins a comment.
/// wait scene [s] | tap name or shown text | touch x y | drag x1 y1 x2 y2 s | type text | key name | pause s | later hours | refuse percent |
/// expect text | shot file | dump
/// Places are canvas units from the top left, as in the design's pictures.
/// </summary>
public sealed record Script(string File, IReadOnlyList<Step> Steps)
{
    private static readonly string[] s_verbs =
    [
        "wait",
        "tap",
        "touch",
        "drag",
        "type",
        "key",
        "pause",
        "later",
        "refuse",
        "expect",
        "shot",
        "dump",
    ];

    public static Script Load(string file)
    {
        var steps = new List<Step>();
        string[] lines = System.IO.File.ReadAllLines(file);
        for (int i = 0; i < lines.Length; i++)
        {
            string line = lines[i].Trim();
            if (line.Length == 0 || line[0] == '#')
                continue;
            string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (!s_verbs.Contains(words[0]))
                throw new FormatException($"{file}:{i + 1}: unknown step '{words[0]}'; there are {string.Join(", ", s_verbs)}");
            steps.Add(new Step(i + 1, words[0], words[1..], line[words[0].Length..].Trim()));
        }
        return new Script(file, steps);
    }
}
