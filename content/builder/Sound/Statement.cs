/*
 * Splits the text of a sound file into statements that other code asks for words and values.
 * ReadAll cuts off remarks, drops empty lines and keeps the line number, counted from 1, so that
 * Wrong can name the place. The constructor sorts what is left into plain words, whose order
 * counts, and values found by key.
 */
namespace Tavrin.Content.Sound;

/// <summary>One line of a sound file: words, and among them "key=value" in any order.</summary>
internal sealed class Statement
{
    private readonly Dictionary<string, string> m_values = [];

    private Statement(string path, int line, string text)
    {
        Path = path;
        Line = line;
        Text = text;
        var words = new List<string>();
        foreach (string word in text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
        {
            // Only a sign behind at least one letter makes a value. A lone "=" stays a word, which
            // "sec B = A" relies on. If a key comes twice, the later value wins.
            int at = word.IndexOf('=');
            if (at > 0)
            {
                m_values[word[..at]] = word[(at + 1)..];
            }
            else
            {
                words.Add(word);
            }
        }
        Words = words;
    }

    public string Path { get; }
    public int Line { get; }

    /// <summary>Without the remark.</summary>
    public string Text { get; }
    public IReadOnlyList<string> Words { get; }
    public string Kind => Words.Count > 0 ? Words[0] : "";

    public static List<Statement> ReadAll(Inputs inputs, string path)
    {
        var statements = new List<Statement>();
        foreach ((int index, string line) in inputs.Text(path).Split('\n').Index())
        {
            string text = line.Split("//")[0].Trim();
            if (text != "")
                statements.Add(new Statement(path, index + 1, text));
        }
        return statements;
    }

    public bool Has(string key) => m_values.ContainsKey(key);

    public string Get(string key, string otherwise = "") => m_values.GetValueOrDefault(key, otherwise);

    /// <summary>
    /// The default stands in for a missing key only; a value that is there but is no number throws.
    /// </summary>
    public double Number(string key, double otherwise = 0) => m_values.TryGetValue(key, out string? text) ? Parse(text) : otherwise;

    public double NumberAt(int word) => Words.Count > word ? Parse(Words[word]) : throw Wrong("a number is missing");

    public double Parse(string text) => double.TryParse(text, out double value) ? value : throw Wrong($"\"{text}\" is no number");

    /// <summary>
    /// Returns the exception and leaves the throwing to the caller, so it can stand in a "throw"
    /// within an expression.
    /// </summary>
    public ContentException Wrong(string message) => new(Path, Line, message);
}
