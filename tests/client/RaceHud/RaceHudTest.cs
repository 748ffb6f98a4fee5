/*
 * Mounts the asset packs that the derived tests load their displays and texts from, before a
 * test's body runs.
 */
using Tavrin.Engine;
using Tavrin.Tests.Client.Ui;

namespace Tavrin.Tests.Client.RaceHud;

/// <summary>The race's displays without a race.</summary>
public abstract class RaceHudTest : WidgetTest
{
    protected RaceHudTest()
    {
        string folder = AppContext.BaseDirectory;
        // Climbs from the output folder to the one with the solution file, because the built packs
        // lie below that.
        while (!File.Exists(Path.Combine(folder, "Tavrin.slnx")))
            folder = Path.GetDirectoryName(folder)!;
        foreach (string pack in new[] { "race displays", "texts" })
            App.Assets.Mount(AssetPack.Open(Path.Combine(folder, "build", "content", "resources", pack + ".pack")));
    }
}
