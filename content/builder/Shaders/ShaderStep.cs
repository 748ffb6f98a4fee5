using System.Globalization;
using System.Text;
using Tavrin.Content.Models;
using Tavrin.Engine;

namespace Tavrin.Content.Shaders;

/// <summary>The game's own shaders, by the names that materials use, and the table of finishes that they read.</summary>
internal sealed class ShaderStep : Step
{
    private const string Folder = "content/shaders/";

    public override string Name => "shaders";
    public override IReadOnlyList<string> Code => ["content/builder/Shaders", "content/builder/Models/Geometry"];

    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        foreach (string file in inputs.Find("content/shaders", "*.glsl"))
            yield return new Piece(
                file,
                build => build.BuiltIn("Shaders/" + file[Folder.Length..^5], new TextAsset(Encoding.UTF8.GetBytes(build.Text(file)))),
                file
            );
        yield return new Piece(
            "finishes",
            build => build.BuiltIn("Shaders/Finishes", new TextAsset(Encoding.UTF8.GetBytes(Finishes()))),
            Given: ""
        );
    }

    /// <summary>Gloss, reflection, metal and translucency by the number that a vertex colour's alpha names.</summary>
    internal static string Finishes()
    {
        IEnumerable<string> rows = Enum.GetValues<Finish>()
            .Select(f => Surface.Of(f))
            .Select(s => string.Create(CultureInfo.InvariantCulture, $"vec4({s.Gloss}, {s.Reflect}, {s.Metal}, {s.Translucent})"));
        return $"uniform vec4 finishes[{Enum.GetValues<Finish>().Length}] = vec4[]({string.Join(", ", rows)});\nvec4 finish_of(float alpha) {{ return finishes[int(alpha * 255.0 + 0.5) >> 3]; }}\n";
    }
}
