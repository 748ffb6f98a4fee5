/*
 * Compares the client's source code with the tables of texts, without running the client.
 * Sources() reads the .cs files below client and Texts() the .tsv files in content/texts, both
 * found from Root(). Regular expressions pick text names and GetText calls out of the code, so
 * only names written as literals are seen. Each test collects its findings in a query that must be
 * empty, and a failure therefore lists the file and name of what is wrong.
 */
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Tavrin.Tests.Client.GameData;

/// <summary>What the code asks of the texts: that they are there, and have a place for every value that it hands over.</summary>
public sealed partial class TextCallTests
{
    /// <summary>
    /// The group "more" tells that the literal is only the beginning of a name: it matches when the
    /// string ends and a plus follows, as in "TEXT_ID_A" + n, or when a brace opens inside it.
    /// </summary>
    [GeneratedRegex(@"""(TEXT_ID\w*)(?<more>""\s*\+|\{)?")]
    private static partial Regex Id();

    [GeneratedRegex(@"\bGetText\(""(TEXT_ID\w*)""")]
    private static partial Regex Call();

    /// <summary>
    /// Takes only the digits after the brace, so a place with a format, such as {0:N0}, counts too.
    /// </summary>
    [GeneratedRegex(@"\{(\d+)")]
    private static partial Regex Place();

    /// <summary>
    /// Finds a text named inside another one. The capital letter it requires keeps numbered places
    /// like {0} out.
    /// </summary>
    [GeneratedRegex(@"\{(\w*[A-Z]\w*)\}")]
    private static partial Regex Other();

    /// <summary>
    /// The compiler fills in the path of this source file, and the root lies three folders above
    /// its own. The tests therefore need the source tree where it was when they were built.
    /// </summary>
    private static string Root([CallerFilePath] string here = "") =>
        Path.GetFullPath(Path.Combine(Path.GetDirectoryName(here)!, "../../.."));

    /// <summary>With the places that a text leaves out on purpose: its row says which are "not shown".</summary>
    private static Dictionary<string, string> Texts() =>
        Directory
            .GetFiles(Path.Combine(Root(), "content/texts"), "*.tsv")
            .SelectMany(static file => File.ReadLines(file).Skip(1))
            .Select(static line => line.Split('\t'))
            .Where(static row => row.Length > 1)
            .DistinctBy(static row => row[0])
            .ToDictionary(
                static row => row[0],
                static row => row is [_, _, _, var values, ..] && values.Contains("not shown") ? row[1] + values : row[1]
            );

    private static IEnumerable<(string name, string text)> Sources() =>
        Directory
            .GetFiles(Path.Combine(Root(), "client"), "*.cs", SearchOption.AllDirectories)
            .Select(static file => (Path.GetRelativePath(Root(), file), File.ReadAllText(file)));

    [Fact]
    public void Texts_that_the_code_names_are_there()
    {
        // The beginning of a name passes if at least one text starts with it; a whole name must be
        // there exactly.
        Dictionary<string, string> texts = Texts();
        Assert.Empty(
            from source in Sources()
            from id in Id().Matches(source.text)
            let name = id.Groups[1].Value
            // the rest of some names is a number, or a word that comes at run time
            let isBeginning = id.Groups["more"].Success || name.EndsWith('_')
            where isBeginning ? !texts.Keys.Any(text => text.StartsWith(name, StringComparison.Ordinal)) : !texts.ContainsKey(name)
            select $"{source.name}: {name}"
        );
    }

    [Fact]
    public void Texts_have_a_place_for_every_value()
    {
        // What a text needs is its highest place number plus one, not how many places it has: "{1}
        // of {0} and {0}" needs 2, and a text without places 0. Texts named inside it are put in
        // first, one level deep, so that their places count as well.
        Dictionary<string, string> texts = Texts();
        Assert.Empty(
            from source in Sources()
            from call in Call().Matches(source.text)
            let id = call.Groups[1].Value
            where texts.ContainsKey(id)
            let places = Place()
                .Matches(Other().Replace(texts[id], other => texts.GetValueOrDefault(other.Groups[1].Value, "")))
                .Select(static place => int.Parse(place.Groups[1].Value) + 1)
                .DefaultIfEmpty()
                .Max()
            let values = Values(source.text, call.Index + call.Length)
            where values != places
            select $"{source.name}: {id} has {places} places for {values} values"
        );
    }

    /// <summary>How many arguments follow, up to the call's end.</summary>
    private static int Values(string text, int at)
    {
        // Starts right behind the name and stops at the bracket that closes the call, where depth
        // falls to -1. In ", Format(a, b), c)" the first and last commas count, while the one
        // inside Format lies at depth 1, which gives 2.
        int values = 0;
        for (int depth = 0; depth >= 0; at++)
            switch (text[at])
            {
                case '(' or '[' or '{':
                    depth++;
                    break;
                case ')' or ']' or '}':
                    depth--;
                    break;
                case ',' when depth == 0:
                    values++;
                    break;
                case '"':
                    // Jumps to the closing quote, so that commas and brackets inside a string are
                    // not counted; the loop then steps past it.
                    at = text.IndexOf('"', at + 1);
                    break;
            }
        return values;
    }
}
