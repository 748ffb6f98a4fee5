using System.Text.Json;
using System.Text.RegularExpressions;

namespace Tavrin.Content.Tables;

/// <summary>
/// Lists keys of the economy that no code reads: whoever changes such a number believes that the game has changed. Explanations
/// stand under "notes" or "what".
/// </summary>
internal sealed partial class EconomyCheckStep : Step
{
    private const string Economy = "content/economy/economy.json";

    private static readonly string[] s_readers = ["server", "racing", "content/builder"];

    public override string Name => "economy-check";

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece(Economy, Check)];

    private static void Check(PieceBuild build)
    {
        HashSet<string> words =
        [
            .. s_readers
                .SelectMany(folder => build.Find(folder, "*.cs"))
                .SelectMany(path => Word().Matches(build.Text(path)))
                .Select(word => word.Groups[1].Value),
        ];
        string text = build.Text(Economy);
        using var document = JsonDocument.Parse(text);
        foreach (string path in Unread(document.RootElement, path: "", words, isRead: false))
        {
            string name = path[(path.LastIndexOf('.') + 1)..];
            int line = text[..Math.Max(0, text.IndexOf($"\"{name}\":", StringComparison.Ordinal))].Count(letter => letter == '\n') + 1;
            build.Problem(Economy, line, $"nobody reads {path}");
        }
    }

    /// <param name="isRead">Code fetches the whole object, so the names in it stand in the code by themselves.</param>
    private static IEnumerable<string> Unread(JsonElement value, string path, HashSet<string> words, bool isRead)
    {
        if (value.ValueKind != JsonValueKind.Object)
            yield break;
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

    [GeneratedRegex("\"([A-Za-z0-9_.]+)\"")]
    private static partial Regex Word();
}
