/*
 * Draws the full-screen backgrounds of conversations, one piece for each SVG in the folder of
 * places. Draw encodes the picture once and puts it into the talk bundle under the file's own
 * name, then again under each further name that s_names lists for that place. The sprites differ
 * in name and path but share a single texture.
 */
using Tavrin.Content.Pictures;
using Tavrin.Engine;

namespace Tavrin.Content.Cast;

/// <summary>The places where people talk, full screen.</summary>
internal sealed class PlacesStep : Step
{
    private const string Bundle = "Menu/Talk";

    /// <summary>Names under which screens ask for a place: where nobody says where, the workshop, the item shop, the diagnosis.</summary>
    private static readonly (string Place, string Path)[] s_names =
    [
        ("workshop", "CM_Talk_Bg1"),
        ("workshop", "Texture/Workshop_Bg"),
        ("toyshop", "Texture/Shop_Bg"),
        ("laboratory", "Texture/Labo_Bg"),
    ];

    public override string Name => "places";

    public override IReadOnlyList<string> Code => [.. base.Code, "content/builder/Pictures"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        inputs
            .Find("content/places", "*.svg")
            .Select(path => new Piece(Path.GetFileNameWithoutExtension(path), build => Draw(build, path), Given: path));

    private static void Draw(PieceBuild build, string path)
    {
        string name = Path.GetFileNameWithoutExtension(path);
        Texture texture = PictureFile.Encode(PictureDrawer.Draw(path, build.Bytes(path), 1), 85);
        texture.Name = "Page/" + name;
        build.Bundle(Bundle, texture.Name, texture);
        build.Bundle(Bundle, name + ".png", new Sprite(texture) { Name = name });
        // A place can have several further names or none: "workshop" gets two more sprites, a
        // place missing from the list gets no more.
        foreach ((_, string other) in s_names.Where(other => other.Place == name))
        {
            // The path in the bundle keeps its folder, while the sprite's name is just the last
            // part: Texture/Shop_Bg.png holds a sprite named Shop_Bg.
            build.Bundle(Bundle, other + ".png", new Sprite(texture) { Name = Path.GetFileName(other) });
        }
    }
}
