using System.Text.Json;
using Tavrin.Protocol;

namespace Tavrin.Content.Tables;

/// <summary>
/// The version list of the tables. A version is drawn from the table's bytes, so it changes exactly when the rows do.
/// </summary>
internal sealed class MasterVersionsStep : Step
{
    public override string Name => "table-versions";

    public override IReadOnlyList<string> After => ["tables"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("versions", Write)];

    private static void Write(PieceBuild build)
    {
        var versions = new List<object>();
        for (int i = 0; i < MasterTables.All.Count; i++)
        {
            string type = MasterTables.All[i].Type;
            if (build.From("tables", $"master/{type}.json") is { } rows)
            {
                versions.Add(
                    new
                    {
                        type,
                        id = i + 1,
                        version = Math.Max(1, Convert.ToInt32(Hashing.Of(rows)[..7], 16)),
                    }
                );
            }
        }
        build.Server("master/versions.json", JsonSerializer.SerializeToUtf8Bytes(versions));
    }
}
