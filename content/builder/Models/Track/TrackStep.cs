/*
 * Turns the track table into templates and animator controllers in the bundle "Section". Pieces
 * offers one unit of work for each row that has items and one more for the groups; each unit
 * parses the table again through its own build. Both paths let TrackTemplate.Make build the nodes
 * and motions, then write them under the path that PathOf derives from item id and direction.
 */
namespace Tavrin.Content.Models;

/// <summary>Track pieces for the bundle "Section", a piece for each row of the track table.</summary>
internal sealed class TrackStep : Step
{
    private const string Source = "content/models/track.json";

    public override string Name => "track";
    public override IReadOnlyList<string> Code => ModelCode.Of("Track");

    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        TrackTable table = ModelTables.Parse<TrackTable>(inputs, Source);
        // A row without items has no path to be written to, so it yields nothing here.
        foreach (TrackPiece? piece in table.Pieces.Where(p => p.Items.Length > 0))
            yield return new Piece(piece.Id, build => Write(build, piece.Id), Given: "");
        yield return new Piece("groups", WriteGroups, Given: "");
    }

    /// <summary>"01/101/00_0" for item 30110100 in direction 0.</summary>
    public static string PathOf(int id, int direction) => $"{id / 100000 % 100:D2}/{id / 100 % 1000:D3}/{id % 100:D2}_{direction}";

    private static void Write(PieceBuild build, string id)
    {
        TrackTable table = ModelTables.Parse<TrackTable>(build, Source);
        TrackPiece piece = table.Pieces.First(p => p.Id == id);
        for (int direction = 0; direction <= (piece.Mirrored ? 1 : 0); direction++)
        {
            // Made once a direction and written for each item: two items on a mirrored piece give
            // four templates.
            var template = TrackTemplate.Make(table, piece, direction);
            foreach (int item in piece.Items)
            {
                var writer = new TemplateWriter(build, "Section");
                Write(writer, PathOf(item, direction), template);
                if (!piece.Flags)
                    continue;
                // TrackFlags.Add refers to both names in either direction, so both controllers
                // must lie at the item's path.
                foreach ((string? side, int way) in new[] { ("_left", 1), ("_right", -1) })
                    writer.Controller(PathOf(item, direction), TrackFlags.Controller + side, TrackFlags.Swing(TrackFlags.Controller, way));
            }
        }
    }

    private static void Write(TemplateWriter writer, string path, TrackTemplate template)
    {
        writer.Write(path, template.Root);
        // "motion" is also the default controller name in TrackTemplate.Make; change both
        // together.
        writer.Controller(path, "motion", TrackControllers.Motion(template.Motions));
    }

    /// <summary>Several pieces in a row under one item.</summary>
    private static void WriteGroups(PieceBuild build)
    {
        TrackTable table = ModelTables.Parse<TrackTable>(build, Source);
        foreach (TrackGroup group in table.Groups)
            for (int direction = 0; direction < 2; direction++)
            {
                ModelNode root = new ModelNode("sections").With("SectionGroupObject");
                string path = PathOf(group.Id, direction);
                var writer = new TemplateWriter(build, "Section");
                foreach (int[] member in direction == 0 ? group.Members : group.Mirrored)
                {
                    // Counted before the member is added, so the names run motion1, motion2 and so
                    // on. Make puts the same name into the member's Animator, which keeps the
                    // members' motions apart under one path.
                    string motion = "motion" + (root.Children.Count + 1);
                    var template = TrackTemplate.Make(table, table.ByItem(member[0]), member[1], motion);
                    root.Add(template.Root);
                    writer.Controller(path, motion, TrackControllers.Motion(template.Motions));
                }
                writer.Write(path, root);
            }
    }
}
