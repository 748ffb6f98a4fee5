/*
 * Turns the screen files into pieces and compiles each into assets. Pieces lists the files, leaves
 * out those that only serve others and hands each remaining one to Compile. Compile expands and
 * compiles the source up to twice: as the real scene or widget, which sheets skip, and as a
 * picture with samples, which AsView puts on a canvas of its own. Files are found by bare name, so
 * names have to be unique, and Pieces reports most clashes.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Screens;

/// <summary>
/// Compiles scenes ("Scenes/Footer") and widgets ("Menu/Common/SelectDialog"), and of each a picture with its samples ("Views/Footer").
/// </summary>
public sealed class ScreenStep : Step
{
    /// <summary>Tables name them by number, so that they come with the tables and not with the game.</summary>
    private const string Lights = "Menu/PartsEffect/";

    public override string Name => "screens";
    public override IReadOnlyList<string> Code => ["content/builder/Screens", "content/builder/Pictures", "engine/Assets"];

    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        var seen = new Dictionary<string, string>();
        foreach (string file in inputs.Find(ScreenLibrary.Folder, "*.xml"))
        {
            // Cuts the folder and ".xml": "content/screens/scenes/Footer.xml" gives below
            // "scenes/Footer" and name "Footer".
            string below = file[(ScreenLibrary.Folder.Length + 1)..^4],
                name = Path.GetFileName(below);
            // Looked up before the file itself is added, so it can't be its own twin. TryAdd keeps
            // the first path of a name, as ScreenLibrary does.
            string? twin = seen.GetValueOrDefault(name);
            seen.TryAdd(name, file);
            // Files directly in the folder and those in the kit get no piece, except a kit file
            // with a twin, which needs one to report the clash.
            if (!below.Contains('/') || below.StartsWith("kit/", StringComparison.Ordinal) && twin is null)
                continue;
            yield return new Piece(
                below,
                build =>
                {
                    // The piece "Title" and the scene of that name never meet: no file uses the scene.
                    if (twin is not null && !(below.StartsWith("scenes/", StringComparison.Ordinal) && twin.Contains("/kit/")))
                        build.Problem(file, 0, $"{twin} has the same name");
                    Compile(build, file, below, name);
                },
                twin ?? ""
            );
        }
    }

    private static void Compile(PieceBuild build, string file, string below, string name)
    {
        bool isSheet = below.StartsWith("sheets/", StringComparison.Ordinal),
            isScene = below.StartsWith("scenes/", StringComparison.Ordinal);
        var library = new ScreenLibrary(build);
        var styles = new StyleBook(build, library);
        var motions = new MotionBook(library);
        var sprites = new SpriteNames(build);
        var texts = new TextBook(build, isSheet);
        ScreenFile source = library.Read(file);
        string path = isScene ? "Scenes/" + name : below;
        if (!isSheet && new Expander(library, build, isPicture: false).Expand(source) is { } element)
        {
            if (isScene && element["id"] != name)
                build.Problem(file, 1, $"the scene's id is '{element["id"]}'");
            NodeData nodes = new NodeCompiler(build, styles, motions, sprites, texts, path, isPicture: false).Compile(element);
            new NodeLinks().Resolve(nodes);
            if (below.StartsWith(Lights, StringComparison.Ordinal))
                build.Bundle(Lights[..^1], $"prefab/{name}.prefab", nodes);
            else
                build.BuiltIn(path, nodes);
        }
        if (new Expander(library, build, isPicture: true).Expand(source) is not { } sample)
            return;
        NodeData view = new NodeCompiler(build, styles, motions, sprites, texts, path, isPicture: true).Compile(sample);
        view = AsView(view);
        new NodeLinks().Resolve(view);
        // Only the bare name goes into the path, so two files of one name would claim the same
        // view.
        build.BuiltIn("Views/" + name, view);
    }

    /// <summary>Scenes that stand in a picture of another one lie on its canvas.</summary>
    private static NodeData AsView(NodeData view)
    {
        DropCanvases(view);
        var root = new NodeData
        {
            Name = "view",
            Rect = new RectData { Size = new Vector2(1080, 1920) },
            Children = [view],
        };
        root.Add("Canvas");
        // A view without a rect is stretched over the canvas; others keep their place.
        if (view.Tag.Length > 0 || view.Rect is null)
            (view.Tag, view.Rect) = ("", new RectData { AnchorMin = Vector2.Zero, AnchorMax = Vector2.One });
        return root;
    }

    /// <summary>
    /// Strips the canvas from every scene in the tree, however deep, and stretches its node over
    /// the parent in place of the fixed size. Nodes that had no canvas keep tag and rect.
    /// </summary>
    private static void DropCanvases(NodeData node)
    {
        if (node.Components.RemoveAll(c => c.Type == "Canvas") > 0)
            (node.Tag, node.Rect) = ("", new RectData { AnchorMin = Vector2.Zero, AnchorMax = Vector2.One });
        foreach (NodeData child in node.Children)
            DropCanvases(child);
    }
}
