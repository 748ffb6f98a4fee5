/*
 * Reads the .tsv files of the content texts, takes the picture name out of each line that has a
 * tag and checks that the game's assets hold it. Names ending in .prefab are loaded as objects,
 * and the others are looked up as textures in a bundle.
 */
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

public sealed partial class TalkTests
{
    /// <summary>A page with a wrong name would only lack its picture, and nobody would be told.</summary>
    [Fact]
    public void Every_picture_in_a_talk_exists()
    {
        using var game = new RunningGame();
        AssetBundleStock stock = game.Scene.AssetBundleStock!;
        // Only the first tag of a line counts. A tab followed by [Ann]<smile:left> gives "smile",
        // as the name ends at the first colon or closing bracket.
        string[] names =
        [
            .. Directory
                .EnumerateFiles(Path.Combine(Here(), "../../content/texts"), "*.tsv")
                .SelectMany(File.ReadLines)
                .Select(static line => Tag().Match(line))
                .Where(static tag => tag.Success)
                .Select(static tag => tag.Groups[1].Value)
                .Distinct(),
        ];
        // Makes sure that the list isn't empty and that the prefab branch below is really used.
        Assert.Contains(names, static name => name.EndsWith(".prefab", StringComparison.Ordinal));
        Assert.All(names, name =>
            Assert.True(
                name.EndsWith(".prefab", StringComparison.Ordinal)
                    ? game.App.Assets.TryLoad<GameObject>("Menu/Talk/" + Path.GetFileNameWithoutExtension(name)) is not null
                    : !stock.GetAssetBundleAddress("Assets/Data/Bundle/xxxxx/Menu/Illust", $"Texture/{name}.png").IsEmpty,
                name
            )
        );
    }

    /// <summary>
    /// The compiler fills in this source file's path, so the texts are found whatever the working
    /// directory is.
    /// </summary>
    private static string Here([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;

    /// <summary>Who speaks, and what is seen.</summary>
    [GeneratedRegex(@"\t\[[^\]]+\]<([^:>]+)")]
    private static partial Regex Tag();
}
