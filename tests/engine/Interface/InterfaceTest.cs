/*
 * Gives interface tests a canvas root, ways to hang elements under it and a simulated tap, whose
 * place in the window usually comes from Middle.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

/// <summary>A canvas of 1080 x 1920 in a window of half that size.</summary>
public abstract class InterfaceTest : EngineTest
{
    protected readonly GameObject Root;

    protected InterfaceTest() => Root = new GameObject("root", typeof(RectTransform), typeof(Canvas));

    protected T Add<T>(Transform parent, float width = -1, float height = -1, string name = "")
        where T : Component
    {
        var node = new GameObject(name, typeof(RectTransform));
        node.Transform.SetParent(parent, keepWorldPlacement: false);
        // A negative width alone makes the element fill its parent, whatever the height says.
        if (width < 0)
            node.RectTransform!.Fill();
        else
            node.RectTransform!.SetSize(new Vector2(width, height));
        return node.AddComponent<T>();
    }

    protected T Cell<T>(Transform parent, float width, float height)
        where T : Component
    {
        T made = Add<T>(parent, width, height);
        // A layout asks for the preferred size, so the size is given here as well.
        made.AddComponent<LayoutElement>().Preferred = new Vector2(width, height);
        return made;
    }

    protected Vector2 Middle(Component of) => App.Interface.ScreenPlace(of.RectTransform!).Center;

    protected void Tap(Vector2 at)
    {
        // Press and release each get their own frame, so the interface meets them one after the
        // other.
        App.Input.Touch(0, at, TouchPhase.Began);
        Frames(1);
        App.Input.Touch(0, at, TouchPhase.Ended);
        Frames(1);
    }
}
