/*
 * Searches the loaded scenes for interface nodes by name or label text, and writes the node tree
 * as text. FindTouchable tries names before texts and accepts a node only if the hit test at its
 * centre leads back to it. IsShown is content with a visible label. Both walk the nodes that Nodes
 * yields, while Dump walks the scene roots itself.
 */
using System.Numerics;
using System.Text;
using Tavrin.Engine;

namespace Tavrin.Game.Driving;

/// <summary>Finds what a player would see and touch.</summary>
public static class ScreenSearch
{
    /// <summary>A node by its name, else the one that shows this text; only such that a touch would reach, the topmost first.</summary>
    public static (RectTransform node, Vector2 point)? FindTouchable(App app, string what) =>
        FindTouchable(app, node => node.Name == what)
        ?? FindTouchable(app, node => node.GameObject.GetComponent<Label>() is { IsActiveAndEnabled: true } label && Shows(label, what));

    /// <summary>
    /// Returns the first wanted node that passes the tests, in the order Nodes yields them, or null
    /// when none does.
    /// </summary>
    private static (RectTransform node, Vector2 point)? FindTouchable(App app, Func<RectTransform, bool> is_wanted)
    {
        foreach (RectTransform node in Nodes(app).Where(is_wanted))
        {
            Vector2 point = app.Interface.ScreenPlace(node).Center;
            // Only the centre counts. A node partly on screen is passed over when its centre lies
            // outside the window or outside the clip that holds it.
            if (!new Rect(0, 0, app.Window.Width, app.Window.Height).Contains(point) || IsCutOff(point, node))
                continue;
            var hits = new List<Graphic>();
            app.Interface.ElementsAt(point, hits);
            // The first hit has to belong to the node: it lies within it, contains it, or shares
            // its click handler. The last case covers a button's label when the button's picture,
            // a sibling of the label, is hit instead.
            if (
                hits.Count > 0
                && (
                    hits[0].Transform.IsChildOf(node)
                    || node.IsChildOf(hits[0].Transform)
                    || Handler(hits[0].Transform) is { } a && Handler(node) is { } b && ReferenceEquals(a, b)
                )
            )
                return (node, point);
        }
        return null;

        // A list's row that is scrolled out of it.
        bool IsCutOff(Vector2 point, RectTransform node) =>
            node.GameObject.GetComponentInParent<Clip>() is { RectTransform: { } view } && !app.Interface.ScreenPlace(view).Contains(point);

        static Transform? Handler(Transform at) => at.GameObject.GetComponentInParent<IPointerClick>() is Component c ? c.Transform : null;
    }

    /// <summary>
    /// Asks nothing about position or cover, so a label behind another element still counts; one
    /// faded to an alpha of 0.05 or less does not.
    /// </summary>
    public static bool IsShown(App app, string text) =>
        Nodes(app).Any(n => n.GameObject.GetComponent<Label>() is { IsActiveAndEnabled: true, Alpha: > 0.05f } label && Shows(label, text));

    /// <summary>
    /// A part of the text is enough, and case matters: "Cup" is found in "Cup final" but not in
    /// "cupboard".
    /// </summary>
    public static bool Shows(Label label, string text) =>
        label.Text.Contains(text, StringComparison.Ordinal) || label.ShownText.Contains(text, StringComparison.Ordinal);

    /// <summary>
    /// Inactive roots are dropped with all below them, and nodes without a RectTransform are left
    /// out.
    /// </summary>
    private static IEnumerable<RectTransform> Nodes(App app) =>
        app
            .Scenes.Loaded.SelectMany(s => s.RootObjects)
            .Where(r => r.ActiveInHierarchy)
            .SelectMany(r => r.GetComponentsInChildren<Transform>())
            .OfType<RectTransform>();

    /// <summary>The tree of what is on screen, a node a line.</summary>
    public static string Dump(App app)
    {
        var text = new StringBuilder();
        foreach (Scene scene in app.Scenes.Loaded)
        {
            text.AppendLine($"scene {scene.Name}");
            foreach (GameObject root in scene.RootObjects)
                Write(root, 1);
        }
        return text.ToString();

        void Write(GameObject node, int depth)
        {
            // Returning here leaves out the whole branch, as the children are written further
            // down.
            if (!node.ActiveSelf || node.IsDestroyed)
                return;
            text.Append(' ', depth * 2).Append(node.Name);
            string components = string.Join(
                ' ',
                node.Components.Where(c => c is not Transform && !c.IsDestroyed).Select(c => c.GetType().Name + (c.Enabled ? "" : " (off)"))
            );
            if (components.Length > 0)
                text.Append(" [").Append(components).Append(']');
            // The second half of the condition always holds; it only gives the place a name.
            if (node.RectTransform is { } rect && app.Interface.ScreenPlace(rect) is var place)
                text.Append($" {place.X:0},{place.Y:0} {place.Width:0}x{place.Height:0}");
            // Line breaks become a visible \n, which keeps each node on one line.
            if (node.GetComponent<Label>() is { } label)
                text.Append(" \"").Append(label.ShownText.ReplaceLineEndings("\\n")).Append('"');
            text.AppendLine();
            for (int i = 0; i < node.Transform.ChildCount; i++)
                Write(node.Transform.GetChild(i).GameObject, depth + 1);
        }
    }
}
