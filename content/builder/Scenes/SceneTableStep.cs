using System.Text.Json;
using System.Text.RegularExpressions;
using Tavrin.Engine;

namespace Tavrin.Content.Scenes;

/// <summary>What each scene needs and how it behaves. The table speaks in names of the game's code, which therefore must know them.</summary>
internal sealed partial class SceneTableStep : Step
{
    private const string Source = "content/scenes/scenes.json",
        Numbers = "client/shell/scene/SceneID.cs",
        Reader = "client/shell/scene/SceneManifest.cs";

    private static readonly string[] s_named =
    [
        "name",
        "scene_tags",
        "use_scenes_define",
        "use_scenes_with_tag_define",
        "preload_scenes",
        "canvas_sorting_order",
        "background_kind",
    ];

    public override string Name => "scene table";

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("table", Write, Given: "")];

    private static void Write(PieceBuild build)
    {
        string table = build.Text(Source),
            reader = build.Text(Reader);
        HashSet<string> known = [.. Member().Matches(build.Text(Numbers) + reader).Select(member => member.Groups[1].Value)];
        using var document = JsonDocument.Parse(table);
        foreach (JsonElement scene in document.RootElement.EnumerateArray())
        {
            string name = scene.GetProperty("name").GetString()!;
            int line = table[..table.IndexOf($"\"name\": \"{name}\"", StringComparison.Ordinal)].Count(letter => letter == '\n') + 1;
            foreach (JsonProperty field in scene.EnumerateObject())
            {
                if (!reader.Contains($"\"{field.Name}\""))
                    build.Problem(Source, line, $"{name}: nobody reads {field.Name}");
                if (!s_named.Contains(field.Name))
                    continue;
                JsonElement[] words = field.Value.ValueKind == JsonValueKind.Array ? [.. field.Value.EnumerateArray()] : [field.Value];
                if (Array.Find(words, word => !known.Contains(word.GetString()!)) is { ValueKind: JsonValueKind.String } unknown)
                    throw new ContentException(Source, line, $"{field.Name}: {unknown} stands neither in {Numbers} nor in {Reader}");
            }
        }
        build.BuiltIn("Scene/SceneTable", new TextAsset(build.Bytes(Source)));
    }

    /// <summary>A value of an enumeration.</summary>
    [GeneratedRegex(@"^\s+(\w+) = -?\d+,", RegexOptions.Multiline)]
    private static partial Regex Member();
}
