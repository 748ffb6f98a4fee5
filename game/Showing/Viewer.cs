/*
 * Opens what options.Open names and then runs a script, takes a picture or hands over to the app's
 * own loop. Run treats a path under Scenes/ that exists as a scene with its code; anything else
 * goes through Find and is instantiated as a template. Both ways end in Show, whose result is the
 * exit code.
 */
using Tavrin.Engine;
using Tavrin.Game.Driving;

namespace Tavrin.Game.Showing;

/// <summary>Shows one scene, widget or model by itself, in a window or as a picture.</summary>
public sealed class Viewer(App app, GameOptions options)
{
    private const string ScenePrefix = "Scenes/";
    private const int FramesToSettle = 90;

    public int Run()
    {
        if (options.Open.StartsWith(ScenePrefix, StringComparison.Ordinal) && app.Assets.Exists(options.Open))
        {
            // A scene with its code, without a server; what the game downloads is at hand.
            ContentFolder.MountBundles(app);
            app.Start();
            // The prefix has 7 characters, so "Scenes/Home" is loaded as "Home".
            app.Scenes.LoadAsync(options.Open[ScenePrefix.Length..]);
            return Show();
        }
        if (Find() is null)
            ContentFolder.MountBundles(app); // models are downloaded: "Parts/02/027/00", "Section/01/101/00_0"
        // Searched again because the bundles mounted above can add paths; a name that is still
        // unknown gives exit code 1.
        if (Find() is not { } path || app.Assets.Load<GameObject>(path) is not { } template)
        {
            Console.Error.WriteLine($"there is no scene, widget or model '{options.Open}'");
            return 1;
        }
        GameObject shown = EngineObject.Instantiate(template);
        // Only something without a RectTransform and with a mesh goes on the stage; widgets are
        // left as they are.
        if (shown.RectTransform is null && shown.GetComponentInChildren<MeshRenderer>() is not null)
            ModelStage.Show(shown);
        return Show();
    }

    /// <summary>
    /// The first hit wins: a view goes before the exact path, and built-in nodes, matched by ending
    /// and without regard to case, come last.
    /// </summary>
    private string? Find() =>
        new[] { "Views/" + options.Open, options.Open, "Scenes/" + options.Open, options.Open + ".prefab" }.FirstOrDefault(
            app.Assets.Exists
        )
        ?? app.Assets.BuiltIn.Where(e => e.Kind == "nodes" && e.Path.EndsWith("/" + options.Open, StringComparison.OrdinalIgnoreCase))
            .Select(e => e.Path)
            .FirstOrDefault();

    private int Show()
    {
        // A script result other than 0 ends the run here, before a picture is taken.
        if (options.Script.Length > 0 && ScriptRunner.Run(app, options.Script) is var failed and not 0)
            return failed;
        // Without a picture to take, a finished script ends the program with 0; with neither, the
        // app runs on.
        if (options.Shot.Length == 0)
            return options.Script.Length > 0 ? 0 : app.Run();
        // The picture is read only after 90 frames have run.
        for (int i = 0; i < FramesToSettle; i++)
            app.RunFrame();
        File.WriteAllBytes(options.Shot, Pictures.EncodePng(app.Drawing.ReadWindow(), app.Window.Width, app.Window.Height));
        return 0;
    }
}
