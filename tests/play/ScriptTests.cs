/*
 * Runs each text file in the scripts folder as a test case of its own, which passes when the game
 * returns 0.
 */
using System.Runtime.CompilerServices;
using Tavrin.Engine;
using Tavrin.Game;

namespace Tavrin.Tests.Play;

/// <summary>The whole game, played by the scripts beside this file on an offscreen window.</summary>
public sealed class ScriptTests
{
    /// <summary>
    /// Call it without an argument: the compiler then fills in this source file's path, and the
    /// scripts are found beside it.
    /// </summary>
    private static string Folder([CallerFilePath] string here = "") => Path.Combine(Path.GetDirectoryName(here)!, "scripts");

    public static TheoryData<string> Scripts =>
        [.. Directory.GetFiles(Folder(), "*.txt").Select(file => Path.GetFileNameWithoutExtension(file)!)];

    [Theory, MemberData(nameof(Scripts))]
    public void Plays_to_its_end(string script)
    {
        DataAsset.ReleaseAll();
        using var run = new GameRun(GameOptions.Parse(["--headless", "--script", Path.Combine(Folder(), script + ".txt")]));
        Assert.Equal(0, run.Play());
    }
}
