using System.Text.Json;
using System.Text.Json.Nodes;
using Tavrin.Engine;

namespace Tavrin.Content.Scenes;

/// <summary>The manifests of all scenes, without what only people read.</summary>
internal sealed class SceneTableStep : Step
{
    private const string Source = "content/scenes/scenes.json";
    private static readonly string[] s_fields = ["id", "component", "manifest", "animator", "works_behind"];

    public override string Name => "scene table";

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("table", Write, Given: "")];

    private static void Write(PieceBuild build)
    {
        JsonNode table = JsonNode.Parse(build.Text(Source)) ?? throw new ContentException(Source, 1, "the scene table is empty");
        var scenes = new JsonArray();
        foreach (JsonObject scene in table["scenes"]!.AsArray().OfType<JsonObject>())
        {
            var kept = new JsonObject();
            foreach (string field in s_fields)
                if (scene[field] is { } value)
                    kept[field] = value.DeepClone();
            scenes.Add(kept);
        }
        build.BuiltIn("Scene/SceneTable", new TextAsset(JsonSerializer.SerializeToUtf8Bytes(new JsonObject { ["scenes"] = scenes })));
    }
}
