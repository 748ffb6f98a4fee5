using System.Text;
using System.Text.RegularExpressions;

namespace Tavrin.Content.Tables;

/// <summary>Lists the text ids that code, screens and tables ask for and that have no text.</summary>
internal sealed partial class TextCheckStep : Step
{
    /// <summary>Ends a line of code that shows nothing where there is no text.</summary>
    private const string Optional = "// an optional text";

    private static readonly (string Folder, string Pattern)[] s_askers =
    [
        ("client", "*.cs"),
        ("server", "*.cs"),
        ("content", "*.xml"),
        ("content/tables", "*.tsv"),
        ("content/economy", "*.json"),
    ];

    public override string Name => "text-check";

    public override IReadOnlyList<string> After => ["texts"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        s_askers
            .SelectMany(asker => inputs.Find(asker.Folder, asker.Pattern))
            .Select(path => new Piece(path, build => Check(build, path), Given: path));

    private static void Check(PieceBuild build, string path)
    {
        string[] lines = build.Text(path).Split('\n');
        if (!lines.Any(line => line.Contains("TEXT_ID_")) || build.From("texts", "ids") is not { } known)
            return;
        string[] ids = Encoding.UTF8.GetString(known).Split('\n');
        for (int i = 0; i < lines.Length; i++)
        {
            if (lines[i].EndsWith(Optional, StringComparison.Ordinal))
                continue;
            foreach (Match asked in Id().Matches(lines[i]))
            {
                // What code or a table completes ("TEXT_ID_BGM_" + id, "TEXT_ID_BGM_{0}") needs at least one member.
                bool family = asked.Value.EndsWith('_') || asked.Groups["open"].Success;
                int at = Array.BinarySearch(ids, asked.Groups["id"].Value, StringComparer.Ordinal);
                bool found =
                    at >= 0 || (family && ~at < ids.Length && ids[~at].StartsWith(asked.Groups["id"].Value, StringComparison.Ordinal));
                if (!found)
                {
                    build.Problem(path, i + 1, $"there is no text {asked.Groups["id"].Value}{(family ? "..." : "")}");
                }
            }
        }
    }

    [GeneratedRegex("""(?<![A-Za-z_])(?<id>TEXT_ID_[A-Za-z0-9_]*)(?<open>\{)?""")]
    private static partial Regex Id();
}
