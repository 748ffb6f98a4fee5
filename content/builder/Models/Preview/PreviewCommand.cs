/*
 * Chooses by name what to preview and writes the result as PNG, apart from the fit check, which
 * prints its findings. Run tries the names from top to bottom and the first match returns, so a
 * new name must not begin with a prefix tested earlier. Many branches hand Sheet a list of named
 * drawing functions, which it calls one by one while it paints the grid. Engine and course
 * previews yield one Picture, saved by the local Save.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using SkiaSharp;
using Tavrin.Protocol;

namespace Tavrin.Content.Models;

/// <summary>`preview name out.png`: draws one model or a sheet of models.</summary>
public static class PreviewCommand
{
    /// <summary>
    /// Expects the name and the output path in that order. Returns 0 once a branch has matched and
    /// finished, and 1 for an unknown name.
    /// </summary>
    public static int Run(string root, string[] args)
    {
        string name = args[0];
        string output = args[1];
        var table = TrackTable.Read(Path.Combine(root, "content", "models", "track.json"));
        if (name.StartsWith("track"))
        {
            // Only a final 5 asks for five lanes; any other name that begins with track shows the
            // three-lane pieces.
            int lanes = name.EndsWith('5') ? 5 : 3;
            var pieces = table.Pieces.Where(p => p.Lanes == lanes).ToList();
            Sheet(
                output,
                3,
                360,
                320,
                pieces.Select(p => (p.Id, (Func<int, int, Picture>)((w, h) => TrackPicture(table, p, w, h)))).ToList()
            );
            return 0;
        }
        if (name.StartsWith("machines") || name.StartsWith("machine"))
        {
            MachinePreview.Run(ModelLibrary.Read(root), name, output);
            return 0;
        }
        if (name.StartsWith("engine:"))
            return Save(EnginePreview.Draw(root, name.Split(':')[1..]));
        // The first word stays in here, while the engine branch cuts off its own. Both therefore
        // pass the course words at the same places, which CoursePreview.Read relies on.
        if (name.StartsWith("course:"))
            return Save(CoursePreview.Draw(root, name.Split(':')));
        // Tries combinations of parts and prints one line for each fault found; no picture is
        // written to the output path.
        if (name == "fit")
        {
            var library = ModelLibrary.Read(root, bakes: false);
            // Each body on each chassis, with all that may stand out: wings, extra parts, noses and tails by turns.
            int[] wings = Of(6),
                extras = Of(81),
                noses = Of(21),
                tails = Of(22);
            foreach (BodyDesign body in library.Bodies.Bodies)
            foreach (int chassis in Of(20))
                for (int i = 0; i < extras.Length; i++)
                {
                    // The set is built afresh each time, so parts put on in one round cannot
                    // linger in the next.
                    Dictionary<int, int> parts = MachinePreview.Parts(library, body);
                    (parts[1], parts[30], parts[157], parts[191]) = (chassis, wings[i % wings.Length], 15300500, extras[i]);
                    // Just this chassis gets a nose and a tail. The tail moves on at every second
                    // step, so with two noses each tail meets both: i = 0 and 1 share the first
                    // tail, 2 and 3 the next.
                    if (chassis == 12000400)
                        (parts[4], parts[5]) = (noses[i % noses.Length], tails[i / 2 % tails.Length]);
                    foreach (string fault in MachineFit.Faults(new MachineModel(library, parts)))
                        Console.WriteLine($"{body.Name} {chassis} {parts[30]} {parts[191]}: {fault}");
                }
            // Ids of one part type, limited to item category 1.
            int[] Of(int type) => [.. library.PartIds.Where(id => PartTemplates.Type(id) == type && ItemID.GetCategory(id) == 1)];
            return 0;
        }
        if (name.StartsWith("parts:"))
        {
            // Item pictures as the menus show them, of the parts whose id begins so: parts:130,106.
            var library = ModelLibrary.Read(root);
            // Ids become the keys, so they must be unique, and a chosen part without an entry here
            // throws while the cells are listed.
            var names = JsonNode.Parse(File.ReadAllText(Path.Combine(root, "content/race/catalogue.json")))!["parts"]!
                .AsArray()
                .ToDictionary(p => (int)p!["id"]!, p => (string)p!["name"]!);
            // The ids are compared as decimal text: 130 picks every part whose id starts with
            // those digits. Several starts are parted by commas, and one match is enough.
            var ids = library.PartIds.Where(id => name[6..].Split(',').Any(start => id.ToString().StartsWith(start))).ToList();
            // Fewer than six parts make a sheet just as wide as they need.
            Sheet(
                output,
                Math.Min(6, ids.Count),
                256,
                280,
                [.. ids.Select(id => (names[id], (Func<int, int, Picture>)((_, _) => PartPictures.Part(library, id).Shrunk(3))))]
            );
            return 0;
        }
        if (name == "items")
        {
            var inputs = Inputs.At(root);
            var drawing = new ItemDrawing(inputs);
            Sheet(
                output,
                14,
                100,
                100,
                [.. drawing.Ids.Select(id => ("", (Func<int, int, Picture>)((_, _) => drawing.Draw(id)!.Shrunk(8))))]
            );
            return 0;
        }
        if (name == "places")
        {
            string[] places = ["shop", "stadium", "garden", "depot", "attic"];
            Sheet(output, 1, 1024, 256, [.. places.Select(p => (p, (Func<int, int, Picture>)((_, _) => Backdrops.Draw(p).Shrunk(2))))]);
            // Writes a second file: out.png is joined by out-grounds.png. The path has to contain
            // .png for the two names to differ.
            Sheet(
                output.Replace(".png", "-grounds.png"),
                3,
                512,
                512,
                [.. places.Select(p => (p, (Func<int, int, Picture>)((_, _) => Grounds.Draw(p).Shrunk(2))))]
            );
            return 0;
        }
        if (name == "stickers")
        {
            var library = ModelLibrary.Read(root);
            // The bodies' own stickers come first under their names, then the sticker files
            // without names. Files are numbered from 1, so index 0 is drawn as 1.
            Sheet(
                output,
                5,
                512,
                512,
                [
                    .. library.Bodies.Bodies.Select(b => (b.Name, (Func<int, int, Picture>)((_, _) => library.Stickers.Draw(b)))),
                    .. library.Stickers.Files.Select((_, i) => ("", (Func<int, int, Picture>)((_, _) => library.Stickers.Draw(i + 1)))),
                ]
            );
            return 0;
        }
        // Tried last: the whole name must equal the id of a track piece.
        if (table.Pieces.FirstOrDefault(p => p.Id == name) is { } piece)
        {
            File.WriteAllBytes(output, TrackPicture(table, piece, 1000, 900).ToPng());
            return 0;
        }
        Console.Error.WriteLine($"nothing to preview under '{name}'");
        return 1;

        int Save(Picture picture)
        {
            File.WriteAllBytes(output, picture.ToPng());
            return 0;
        }
    }

    private static Picture TrackPicture(TrackTable table, TrackPiece piece, int width, int height)
    {
        var mesh = ModelMesh.From(new TrackMesher(piece, new TrackCurve(piece, table.LanePitch), table.LanePitch).Visible());
        (Vector3 min, Vector3 max) = mesh.Bounds();
        Vector3 middle = (min + max) / 2;
        float size = Vector3.Distance(min, max);
        Dress dress = piece.Lanes == 3 ? Dress.Shop : Dress.Stadium;
        dress = dress with { FloorPattern = FloorPattern.Draw(dress.Accent) };
        // The eye's distance follows the diagonal of the mesh's bounds, so short and long pieces
        // fill about the same share of the picture. A diagonal of 1 puts the eye at (-.992, 1.2,
        // -.992) from the middle.
        var stage = new Stage
        {
            Eye = new Eye(middle + new Vector3(-.62f, .75f, -.62f) * size * 1.6f, middle, 32),
            Back = 0xC9CED6,
            Ground = -.012f,
            Light = Light.Garage,
            Fine = 2,
        };
        return stage.Add(mesh, place: null, dress).Draw(width, height);
    }

    /// <summary>Many pictures in rows, each with its name.</summary>
    public static void Sheet(string output, int columns, int width, int height, List<(string Name, Func<int, int, Picture> Draw)> cells)
    {
        // Rounds up so that a partly filled last row still has room: 7 cells in 3 columns give (7
        // + 2) / 3 = 3 rows.
        int rows = (cells.Count + columns - 1) / columns;
        var sheet = Picture.Draw(columns * width, rows * height, canvas =>
        {
            using var font = new SKFont(Fonts.BlackItalic, 16);
            using var paint = new SKPaint { Color = new SKColor(30, 34, 44), IsAntialias = true };
            for (int i = 0; i < cells.Count; i++)
            {
                using SKImage image = cells[i].Draw(width, height).ToImage();
                // Cells fill row by row: in 3 columns, cell 4 stands in the second column of the
                // second row.
                float x = i % columns * width,
                    y = i / columns * height;
                // The image keeps its own size, so a drawing larger than its cell runs into the
                // neighbours.
                canvas.DrawImage(image, x, y, new SKSamplingOptions(SKFilterMode.Linear));
                // Drawn after the image, because the name lies on top of the picture near its
                // lower edge.
                canvas.DrawText(cells[i].Name, x + 10, y + height - 12, SKTextAlign.Left, font, paint);
            }
        });
        File.WriteAllBytes(output, sheet.ToPng());
    }
}
