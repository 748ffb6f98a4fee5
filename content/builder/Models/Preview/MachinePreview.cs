/*
 * Draws whole machines from the library's bodies, either every body on a two-column sheet or one
 * body alone and larger. Run reads the body's name and hands PreviewCommand.Sheet a drawing
 * function for each. Draw starts from the set that Parts gives a body, applies the changes asked
 * for in the name, and picks the view by words found in that same name. Parts also serves the
 * other previews and the fit check.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>
/// Pictures of whole machines: `machines`, `machines-rear`, `machines-low`, `machine:Splinter`, `machine-rear:Heron`; with other
/// parts at some positions: `machine-rear:Heron+30=10600200+157=15300100`.
/// </summary>
internal static class MachinePreview
{
    /// <summary>
    /// Indexed by the body's place in the library, so a body beyond the eighth needs an entry here
    /// before Parts can serve it.
    /// </summary>
    private static readonly int[] ChassisOf = [12000200, 12000100, 12000300, 12000200, 12000100, 12000300, 12000100, 12000200];

    public static void Run(ModelLibrary library, string name, string output)
    {
        // For machine-rear:Heron+30=10600200 this keeps Heron; without a colon it stays null and
        // all bodies are drawn.
        string? only = name.Contains(':') ? name[(name.IndexOf(':') + 1)..].Split('+')[0] : null;
        var bodies = library.Bodies.Bodies.Where(b => only == null || b.Name == only).ToList();
        (int width, int height) = only == null ? (560, 470) : (1000, 800);
        PreviewCommand.Sheet(
            output,
            only == null ? 2 : 1,
            width,
            height,
            [.. bodies.Select(b => (b.Name, (Func<int, int, Picture>)((w, h) => Draw(library, b, name, w, h))))]
        );
    }

    /// <summary>A set of parts for each body that shows much of the catalogue.</summary>
    public static Dictionary<int, int> Parts(ModelLibrary library, BodyDesign body)
    {
        // The body must come from this library: otherwise the index is -1 and the chassis lookup
        // throws.
        int i = Array.IndexOf(library.Bodies.Bodies, body);
        // Keys are positions and values are item ids. The remainders wrap the choice round where
        // there are fewer parts than bodies: for i = 7, position 20 gets 14000100 + 1 * 100 =
        // 14000200.
        return new Dictionary<int, int>
        {
            [1] = ChassisOf[i],
            [2] = body.ItemId,
            [3] = 13100100 + i * 100 % 800,
            [20] = 14000100 + i % 6 * 100,
            [21] = 14100100 + i % 6 * 100,
            [22] = 14200100 + i * 100,
            [23] = 14300100 + i * 100,
            [50] = i % 3 == 2 ? 15000200 : 15000100,
            [52] = 15200100,
            [51] = 15100400,
            [111] = 15700200,
            [120] = 15400100 + i % 4 * 100,
            [150] = 15300100 + i * 100,
            [154] = 15300100 + i * 100,
            [155] = 15300100 + i * 100,
            [171] = 15500100,
        };
    }

    private static Picture Draw(ModelLibrary library, BodyDesign body, string name, int width, int height)
    {
        string only = name.Contains(':') ? name[name.IndexOf(':')..] : "";
        Dictionary<int, int> parts = Parts(library, body);
        // The word is looked for anywhere in the name. These parts go in before the explicit ones,
        // so a part given with a plus sign wins.
        if (name.Contains("full"))
            foreach (
                (int position, int id) in new[]
                {
                    (110, 15700300),
                    (121, 15400100),
                    (122, 15400400),
                    (151, 15300500),
                    (152, 15300300),
                    (153, 15300300),
                    (156, 15300200),
                    (170, 15500300),
                    (172, 15500400),
                }
            )
                parts[position] = id;
        // Each piece after a plus sign is position=id; it replaces the part at that position or
        // adds one.
        foreach (string[]? other in name.Split('+').Skip(1).Select(o => o.Split('=')))
            parts[int.Parse(other[0])] = int.Parse(other[1]);
        bool low = name.Contains("-low");
        // The first word that matches decides, and without any the machine is seen from the front.
        Vector3 from =
            name.Contains("rear") ? new Vector3(.245f, .175f, -.305f)
            : name.Contains("below") ? new Vector3(.2f, -.25f, .2f)
            : name.Contains("side") ? new Vector3(.42f, .05f, .05f)
            : new Vector3(.245f, .175f, .305f);
        // The ground at height 0 is left out from below, because the eye at -.25 would be beneath
        // it.
        var stage = new Stage
        {
            Eye = new Eye(from, new Vector3(.004f, .018f, 0), 25),
            Back = 0xDAD6DA,
            Ground = name.Contains("below") ? null : 0,
            Fine = 2,
        };
        int triangles = 0;
        Picture sticker = library.Stickers.Draw(body);
        foreach ((ModelNode? node, Matrix4x4 world) in new MachineModel(library, parts).Meshes())
        {
            // Low meshes exist for some nodes only, so the others count and draw with their full
            // mesh.
            ModelMesh mesh = low ? node.LowMesh ?? node.Mesh! : node.Mesh!;
            triangles += mesh.TriangleCount;
            if (only.Length > 0)
                Console.WriteLine($"  {node.Parent!.Name}/{node.Name} {mesh.TriangleCount}");
            stage.Add(mesh, world, new Dress(Main: body.Colour(0), Sticker: sticker));
        }
        Console.WriteLine($"{body.Name} {triangles}");
        return stage.Draw(width, height);
    }
}
