using System.Text.Json;
using System.Text.RegularExpressions;

namespace Tavrin.Content.Tables;

/// <summary>
/// Lists keys and columns of the economy that no code reads: whoever changes such a number believes that the game has changed. Explanations
/// stand under "notes" or "what". And goals that nobody can reach, because the server counts nothing of that name.
/// </summary>
internal sealed partial class EconomyCheckStep : Step
{
    private const string Economy = "content/economy/economy.json";

    private static readonly string[] s_readers = ["server", "racing", "content/builder"];

    public override string Name => "economy-check";

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece(Economy, Check)];

    private static void Check(PieceBuild build)
    {
        string[] code = [.. s_readers.SelectMany(folder => build.Find(folder, "*.cs")).Select(build.Text)];
        HashSet<string> words = [.. code.SelectMany(file => Word().Matches(file)).Select(word => word.Groups[1].Value)];
        string text = build.Text(Economy);
        using var document = JsonDocument.Parse(text);
        foreach (string path in Unread(document.RootElement, path: "", words, isRead: false))
        {
            string name = path[(path.LastIndexOf('.') + 1)..];
            int line = text[..Math.Max(0, text.IndexOf($"\"{name}\"", StringComparison.Ordinal))].Count(letter => letter == '\n') + 1;
            build.Problem(Economy, line, $"nobody reads {path}");
        }
        string[] lines = text.Split('\n');
        string[] families = [.. words.Where(word => word.EndsWith('{')).Select(word => word[..^1])];
        foreach (string counter in Counters(document.RootElement).Distinct())
        {
            // Without a point it may be the name of something that happens, which isn't counted under it.
            bool isCounted = counter.Contains('.')
                ? words.Contains(counter) || families.Any(family => counter.StartsWith(family, StringComparison.Ordinal))
                : code.Any(file => file.Contains($"tally.Add(\"{counter}\"", StringComparison.Ordinal));
            if (!isCounted)
                build.Problem(Economy, 1 + Array.FindIndex(lines, line => line.Contains($"\"{counter}\"")), $"nobody counts {counter}");
        }
    }

    /// <summary>What the goals of missions and titles watch.</summary>
    private static IEnumerable<string> Counters(JsonElement value)
    {
        if (value.ValueKind != JsonValueKind.Object)
            return [];
        if (!value.TryGetProperty("fields", out JsonElement fields))
            return value.EnumerateObject().SelectMany(member => Counters(member.Value));
        int column = fields.EnumerateArray().Select(field => field.GetString()).ToList().IndexOf("counter");
        return column < 0 ? [] : value.GetProperty("rows").EnumerateArray().Select(row => row[column].GetString()!);
    }

    /// <param name="isRead">Code fetches the whole object, so the names in it stand in the code by themselves.</param>
    private static IEnumerable<string> Unread(JsonElement value, string path, HashSet<string> words, bool isRead)
    {
        if (value.ValueKind != JsonValueKind.Object)
            yield break;
        if (value.TryGetProperty("fields", out JsonElement columns))
            foreach (
                string column in columns.EnumerateArray().Select(column => column.GetString()!).Where(column => !words.Contains(column))
            )
                yield return path + column;
        foreach (JsonProperty member in value.EnumerateObject().Where(member => member.Name is not ("notes" or "what")))
        {
            string full = path + member.Name;
            bool isNamed =
                words.Contains(full)
                || words.Contains(path)
                || (isRead && (words.Contains(member.Name) || int.TryParse(member.Name, out _)));
            if (!isNamed && !words.Any(word => word.StartsWith(full + ".", StringComparison.Ordinal)))
            {
                yield return full;
                continue;
            }
            foreach (string unread in Unread(member.Value, full + ".", words, isNamed))
                yield return unread;
        }
    }

    /// <summary>A text of code, or its beginning up to a value: "race.win", "world.map.{".</summary>
    [GeneratedRegex("\"([A-Za-z0-9_.]+(?:\\{|(?=\")))")]
    private static partial Regex Word();
}
