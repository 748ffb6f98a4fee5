/*
 * Joins the table of web pages and the JSON of links into one text asset for the game. Each row of
 * the table becomes an object under "pages", while the links go in unchanged under "keys".
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Tavrin.Engine;

namespace Tavrin.Content.Scenes;

/// <summary>What the game must know of the web pages that it opens.</summary>
internal sealed class WebPagesStep : Step
{
    public override string Name => "web pages";

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("pages", Write, Given: "")];

    private static void Write(PieceBuild build)
    {
        var pages = new JsonArray();
        // The first line holds the headings and is skipped, as are empty lines.
        foreach (string line in build.Text("content/web/pages.tsv").Split('\n').Skip(1).Where(line => line.Length > 0))
        {
            string[] cells = line.Split('\t');
            // A row needs at least four cells: page, kind, parameter names parted by spaces,
            // address. With "contact" as the kind only needs_contact_id is true; any other word
            // but "delete" leaves both flags false.
            pages.Add(
                new JsonObject
                {
                    ["page"] = cells[0],
                    ["address"] = cells[3],
                    ["needs_contact_id"] = cells[1] == "contact",
                    ["needs_delete_account_id"] = cells[1] == "delete",
                    ["param_names"] = new JsonArray([
                        .. cells[2].Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => JsonValue.Create(name)),
                    ]),
                }
            );
        }
        JsonNode keys = JsonNode.Parse(build.Text("content/web/links.json"))!;
        build.BuiltIn(
            "Menu/Common/URLList",
            new TextAsset(JsonSerializer.SerializeToUtf8Bytes(new JsonObject { ["keys"] = keys, ["pages"] = pages }))
        );
    }
}
