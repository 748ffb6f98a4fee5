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
/// wait scene [s] | tap name or shown text | touch x y | drag x1 y1 x2 y2 s | down x y | move x y s | up | wheel x y turns | type text |
/// key name | pause s | later hours | refuse percent | expect text | shot file | dump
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
        "down",
        "move",
        "up",
        "wheel",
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
            if (line.Length > 0 && line[0] != '#')
                steps.Add(Read(file, i + 1, line));
        }
        return new Script(file, steps);
    }

    public static Step Read(string file, int number, string line)
    {
        string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length == 0 || !s_verbs.Contains(words[0]))
            throw new FormatException($"{file}:{number}: unknown step '{line}'; there are {string.Join(", ", s_verbs)}");
        return new Step(number, words[0], words[1..], line[words[0].Length..].Trim());
    }
}
