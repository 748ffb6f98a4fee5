/*
 * Makes one tall picture from sections of a scrolling list. Take saves the drawn window, scrolls
 * to each section in turn, waits until it is drawn and cuts it out, then paints the saved window
 * over it so that the scrolling stays unseen. Join stacks the pieces in the order of the sections.
 * Take has to run as a routine, because each cut relies on a finished frame.
 */
using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>One picture of a list that is longer than the screen.</summary>
public static class LongPicture
{
    /// <summary>
    /// Pixels holds Width times Height values, row after row without gaps, beginning with the
    /// bottom row.
    /// </summary>
    private readonly record struct Piece(int Width, int Height, uint[] Pixels);

    /// <summary>What lies around a section and comes along.</summary>
    private static readonly Vector2 s_air = new(20, 7);

    /// <summary>A routine: brings each section into view and joins what the window then shows of them, from the top down. The player sees the
    /// list as it stood.</summary>
    /// <param name="on_taken">None when there was nothing to see.</param>
    public static IEnumerator Take(ScrollView view, IEnumerable<RectTransform> sections, Action<Texture?> on_taken)
    {
        using IDisposable cover = MenuScreen.LockFront();
        TouchEffect? ring = SceneStock.GetSceneObject(SceneID.Resident)?.GetComponentInChildren<TouchEffect>(true);
        // Kept so that the list can return to where the player left it, also when the routine ends
        // early.
        Vector2 place = view.NormalizedPosition;
        var pieces = new List<Piece>();
        var stood = new RenderTexture(App.Current.Window.Width, App.Current.Window.Height, hasDepth: false);
        try
        {
            // The touch effect would otherwise be drawn into the picture.
            if (ring.IsAlive())
                ring.IsEnable = false;
            ring.OrNull()?.ForceStop();
            DialogShade.Lift();
            yield return WaitEndOfFrame.Instance; // drawn, and not yet handed to the screen
            // This must come before the first scroll, since this copy is what the player sees from
            // now on.
            Copy(DrawTarget.Camera, stood);
            foreach (RectTransform section in sections.Where(static one => one.GameObject.ActiveInHierarchy))
            {
                ShowMiddle(view, section);
                yield return WaitEndOfFrame.Instance;
                // The list or the section may have been destroyed during the wait. Leaving here
                // still runs the clean-up below, but on_taken isn't called.
                if (view == null || section == null)
                    yield break;
                // The cut has to come before the copy, which covers the section with the saved
                // window.
                pieces.Add(Cut(section));
                Copy(stood, DrawTarget.Camera);
            }
        }
        finally
        {
            EngineObject.Destroy(stood);
            if (ring.IsAlive())
                ring.IsEnable = true;
            if (view != null)
                view.NormalizedPosition = place;
        }
        // The list is back in its place and the touch effect on again before the caller gets the
        // picture.
        on_taken(Join(pieces));
    }

    private static void Copy(DrawTarget from, DrawTarget to)
    {
        using var commands = new CommandList("long picture");
        commands.Copy(from, to);
        App.Current.Drawing.Run(commands);
    }

    private static void ShowMiddle(ScrollView view, RectTransform section)
    {
        RectTransform content = view.Content!;
        // Without a viewport the view's own height counts. The section's middle is converted to
        // the content's coordinates, so it can be measured from the content's top edge.
        float seen = (view.Viewport.OrNull() ?? view.RectTransform!).Rect.Height,
            room = content.Rect.Height - seen,
            middle = content.InverseTransformPoint(section.TransformPoint(new Vector3(section.Rect.Center, 0))).Y;
        view.StopMoving();
        // Position 1 is the top and 0 the bottom. With content 1000 high and 400 seen, a middle
        // 500 below the top gives (500 - 200) / 600 = 0.5; one only 100 below gives less than 0
        // and is clamped to the top. Content that fits needs no scrolling, and skipping it avoids
        // dividing by zero.
        if (room > 0)
            view.NormalizedPosition = new Vector2(
                view.NormalizedPosition.X,
                1 - Math.Clamp((content.Rect.YMax - middle - seen / 2) / room, 0, 1)
            );
    }

    private static Piece Cut(RectTransform section)
    {
        int window_width = App.Current.Window.Width,
            window_height = App.Current.Window.Height;
        var window = new Vector2(window_width, window_height);
        (int left, int bottom) = OnWindow(section.Rect.Min - s_air);
        (int right, int top) = OnWindow(section.Rect.Max + s_air);
        uint[] seen = App.Current.Drawing.ReadWindow(),
            pixels = new uint[(right - left) * (top - bottom)];
        // Both arrays run from the bottom row up; the source is as wide as the window, the target
        // only as wide as the piece.
        for (int y = bottom; y < top; y++)
            Array.Copy(seen, y * window_width + left, pixels, (y - bottom) * (right - left), right - left);
        return new Piece(right - left, top - bottom, pixels);

        (int, int) OnWindow(Vector2 corner)
        {
            Vector3 at = SceneStock.GetCanvasCamera()!.WorldToViewport(section.TransformPoint(new Vector3(corner, 0)));
            // Viewport coordinates run from 0 to 1 across the window. Clamping keeps the copy
            // inside the window's pixels, so whatever of a section lies outside is cut off.
            var pixel = Vector2.Clamp(new Vector2(at.X, at.Y) * window, Vector2.Zero, window);
            return ((int)pixel.X, (int)pixel.Y);
        }
    }

    /// <summary>Rows count from the bottom.</summary>
    private static Texture? Join(List<Piece> pieces)
    {
        // An empty list gives width 0 instead of an exception, and then no texture is made.
        int width = pieces.Select(static piece => piece.Width).DefaultIfEmpty().Max(),
            height = pieces.Sum(static piece => piece.Height);
        if (width * height == 0)
            return null;
        uint[] pixels = new uint[width * height];
        // Rows count from the bottom, so the first piece has to take the highest ones. Pieces 30
        // and 20 high fill rows 20 to 49 and 0 to 19. A piece narrower than the widest stands at
        // the left, and the pixels to its right stay 0.
        int row = height;
        foreach (Piece piece in pieces)
        {
            row -= piece.Height;
            for (int y = 0; y < piece.Height; y++)
                Array.Copy(piece.Pixels, y * piece.Width, pixels, (row + y) * width, piece.Width);
        }
        return new Texture(width, height, pixels);
    }
}
