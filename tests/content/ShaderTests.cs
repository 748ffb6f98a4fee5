/*
 * Builds the project's shaders, mounts them from memory in a headless App and asks its drawing
 * part for problems. The pieces are built directly, without a Builder, and gather their results in
 * one PieceBuild. Keywords matter because each set is checked as a variant of its own.
 */
using Tavrin.Content;
using Tavrin.Content.Shaders;
using Tavrin.Engine;

namespace Tavrin.Tests.Content;

public sealed class ShaderTests
{
    /// <summary>Every variant that code switches on.</summary>
    private static readonly Dictionary<string, string[]> s_keywords = new()
    {
        ["Bloom"] = ["USE_TWO_BUFFER DEPTH_THRESHOLD", "FOR_QUALITY_LOW"],
        ["DepthEffect/Post Effect"] = ["FILL", "OUTLINE"],
    };

    [Fact]
    public void All_shaders_of_the_game_compile()
    {
        PieceBuild build = Project.Build();
        foreach (Piece piece in new ShaderStep().Pieces(build))
            piece.Build(build);
        using var app = new App(
            new AppOptions
            {
                IsHeadless = true,
                IsMuted = true,
                Width = 64,
                Height = 64,
            }
        );
        var pack = new AssetPackWriter();
        foreach (Made made in build.Made)
            pack.Add(made.Path, made.Type, made.Data);
        app.Assets.Mount(AssetPack.Open("shaders", pack.ToArray()));
        string[] names = [.. build.Made.Select(m => m.Path["Shaders/".Length..]).Where(n => n != "Finishes")];
        Assert.NotEmpty(names);
        // The empty set comes first, then those listed: Bloom is asked about three times. A null
        // answer means no problem and is dropped by OfType.
        Assert.Empty(
            names
                .SelectMany(n => s_keywords.GetValueOrDefault(n, []).Prepend("").Select(k => app.Drawing.FindShaderProblem(n, k)))
                .OfType<string>()
        );
    }
}
