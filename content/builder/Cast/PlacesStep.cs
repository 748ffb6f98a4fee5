using Tavrin.Content.Pictures;
using Tavrin.Engine;

namespace Tavrin.Content.Cast;

/// <summary>The places where people talk, full screen.</summary>
internal sealed class PlacesStep : Step
{
    private const string Bundle = "Menu/Talk";

    /// <summary>Where nobody says where.</summary>
    private const string Usual = "workshop", UsualName = "CM_Talk_Bg1";

    public override string Name => "places";

    public override IReadOnlyList<string> Code => [.. base.Code, "content/builder/Pictures"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) => inputs.Find("content/places", "*.svg")
        .Select(path => new Piece(Path.GetFileNameWithoutExtension(path), build => Draw(build, path), Given: path));

    private static void Draw(PieceBuild build, string path)
    {
        string name = Path.GetFileNameWithoutExtension(path);
        Texture texture = PictureFile.Encode(PictureDrawer.Draw(path, build.Bytes(path), 1), 85);
        texture.Name = "Page/" + name;
        build.Bundle(Bundle, texture.Name, texture);
        build.Bundle(Bundle, name + ".png", new Sprite(texture) { Name = name });
        if (name == Usual)
        {
            build.Bundle(Bundle, UsualName + ".png", new Sprite(texture) { Name = UsualName });
        }
    }
}
