/*
 * Prepares the inherited App with the widget assembly and the built packs, and gives derived tests
 * a canvas as the root of their widgets. Add hangs a new component below that root, Middle finds
 * its centre through the interface, and Tap turns the centre into a press and a release, each
 * followed by frames. The packs must have been built before, as the constructor opens them from
 * build/content/resources.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Ui;

/// <summary>Real templates on a canvas, without pictures.</summary>
public abstract class WidgetTest : ClientTest
{
    protected readonly RectTransform Root;

    protected WidgetTest()
    {
        App.AddComponentAssembly(typeof(Widget).Assembly);
        string packs = Path.Combine(Folder(), "build", "content", "resources");
        foreach (string pack in new[] { "pictures", "screens" })
            App.Assets.Mount(AssetPack.Open(Path.Combine(packs, pack + ".pack")));
        App.Clock.TargetFrameRate = 30;
        Root = new GameObject("root", typeof(RectTransform), typeof(Canvas)).RectTransform!;
        Frames(10); // past the moment in which no button answers
    }

    private static string Folder()
    {
        string folder = AppContext.BaseDirectory;
        // Climbs from the folder of the binaries to the one that holds Tavrin.slnx.
        while (!File.Exists(Path.Combine(folder, "Tavrin.slnx")))
            folder = Path.GetDirectoryName(folder)!;
        return folder;
    }

    protected T Add<T>(Transform? parent = null, float width = 400, float height = 100)
        where T : Component
    {
        var node = new GameObject(typeof(T).Name, typeof(RectTransform));
        node.Transform.SetParent(parent ?? Root, keepWorldPlacement: false);
        node.RectTransform!.SetSize(new Vector2(width, height));
        return node.AddComponent<T>();
    }

    protected Vector2 Middle(Component of) => App.Interface.ScreenPlace(of.RectTransform!).Center;

    protected void Touch(Vector2 at, TouchPhase phase, int frames = 1)
    {
        App.Input.Touch(0, at, phase);
        Frames(frames);
    }

    protected void Tap(Component target, int frames = 8)
    {
        // Taken once, before the press, so the release lands on the same point even if the press
        // moves the target.
        Vector2 at = Middle(target);
        Touch(at, TouchPhase.Began);
        Touch(at, TouchPhase.Ended, frames);
    }

    /// <summary>
    /// Of several labels with the same text the last in the list is tapped; with none, Last throws.
    /// </summary>
    protected void Tap(string text, int frames = 8) =>
        Tap(Root.GameObject.GetComponentsInChildren<Label>().Last(l => l.ShownText == text), frames);
}
