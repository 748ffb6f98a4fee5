/*
 * Puts up each view from the content on its own, lets a frame lay it out, and searches the result
 * for keys that are too small, rows that overflow and nodes beyond the window. Look walks the view
 * and its template side by side, since sizes come from the view but the place to report comes from
 * the template. The same walk is done again after the labels have been lengthened. Findings from
 * all views gather in m_found, which also keeps one fault from being reported in both passes.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Game.Checking;

/// <summary>Lays out every scene and widget with its samples, once as it is and once with longer texts, and looks for what has no
/// room.</summary>
public sealed class PictureCheck(App app)
{
    /// <summary>
    /// Sizes are in the units of the layout. With the tolerance, a key passes from 54.5 upwards.
    /// </summary>
    private const float LeastTouch = 56,
        Tolerance = 1.5f,
        Overhang = 16,
        LongerBy = 0.3f;
    /// <summary>
    /// LookForRoom recognizes its earlier findings by this beginning, so its message has to start
    /// with it.
    /// </summary>
    private const string TooLarge = "its content is";
    /// <summary>
    /// A set, so a widget's fault that turns up again with the same words is listed once; sorted,
    /// so the output keeps its order from run to run.
    /// </summary>
    private readonly SortedSet<(string place, string message)> m_found = [];

    public IReadOnlyCollection<(string place, string message)> Run()
    {
        foreach (string path in SceneCheck.Paths(e => e.Kind == "nodes" && e.Path.StartsWith("Views/", StringComparison.Ordinal)))
        {
            if (app.Assets.TryLoad<NodeTemplate>(path) is not { } template)
                continue;
            GameObject view = EngineObject.Instantiate(template.Root);
            // Sizes are known only after a frame has laid the view out. The same holds for the
            // frame after the texts are lengthened.
            app.RunFrame();
            Look(template.Root.Transform, view.Transform, free: false, when: "");
            CheckPrimaryKeys(template.Root.Transform, view.Transform);
            foreach (Label label in view.GetComponentsInChildren<Label>())
                Lengthen(label);
            app.RunFrame();
            Look(template.Root.Transform, view.Transform, free: false, " with texts 30 % longer");
            EngineObject.Destroy(view);
            // Lets the destroyed view go before the next one is put up.
            app.RunFrame();
        }
        return m_found;
    }

    private static void Lengthen(Label label)
    {
        // Texts without a letter, such as numbers, aren't translated and stay as they are. "Start"
        // has 5 characters, 1.5 is rounded up to 2, and it becomes "Startnn".
        if (label.Text.Any(char.IsLetter))
            label.Text += new string('n', (int)MathF.Ceiling(label.Text.Length * LongerBy));
    }

    /// <param name="template">The node that was copied: it knows where it was written.</param>
    /// <param name="free">Below something that clips or bleeds.</param>
    private void Look(Transform template, Transform node, bool free, string when)
    {
        // An inactive node ends the walk here, so nothing below it is looked at.
        if (node is not RectTransform { GameObject.ActiveInHierarchy: true } rect)
            return;
        (string place, string use) = SceneCheck.PlaceOf(template.GameObject);
        Vector2 size = rect.Rect.Size;
        // Asked in the first pass only. The smaller side decides: a key of 200 x 40 is reported.
        if (when.Length == 0 && use.Length > 0 && Math.Min(size.X, size.Y) < LeastTouch - Tolerance)
            m_found.Add((place, $"a key of {size.X:0} x {size.Y:0} is hard to hit"));
        if (node.GameObject.GetComponent<LayoutGroup>() is { } group && group is RowLayout or ColumnLayout)
            LookForRoom(rect, (LayoutGroup)node.GameObject.GetComponent<LayoutGroup>()!, place, when);
        // Set before the test below, so it frees this node as well as its children. Siblings
        // aren't affected, since each call has its own copy.
        free |= node.GameObject.GetComponent<Clip>() is not null || node.GameObject.GetComponent<Bleed>() is not null;
        // A widget that stands beside its owner, such as an arrow above a button, is outside when it is drawn alone.
        free |= node.Parent is { Parent: null } && node.GameObject.GetComponent<Graphic>() is null && IsOutside(rect);
        if (when.Length == 0 && !free && node.GameObject.GetComponent<Graphic>() is not null && IsOutside(rect))
            m_found.Add((place, "stands outside the frame"));
        // Children are paired by their index. Those that one side has beyond the other have no
        // partner and are left out.
        for (int i = 0; i < Math.Min(template.ChildCount, node.ChildCount); i++)
            Look(template.GetChild(i), node.GetChild(i), free, when);
    }

    private void LookForRoom(RectTransform line, LayoutGroup group, string place, string when)
    {
        int axis = group is RowLayout ? 0 : 1;
        float low = float.MaxValue,
            high = float.MinValue;
        // Hidden children and those marked as outside the layout take no room in the line.
        foreach (Transform child in line.Children)
        {
            if (
                child is not RectTransform { GameObject.ActiveInHierarchy: true } part
                || part.GameObject.GetComponent<LayoutElement>() is { IsOutside: true }
            )
                continue;
            Rect own = part.Rect;
            // Both corners are brought into the line's own space, so a child's scale counts.
            Vector3 a = line.InverseTransformPoint(part.TransformPoint(new Vector3(own.Min, 0))),
                b = line.InverseTransformPoint(part.TransformPoint(new Vector3(own.Max, 0)));
            low = Math.Min(low, axis == 0 ? a.X : a.Y);
            high = Math.Max(high, axis == 0 ? b.X : b.Y);
        }
        // The gaps between children count, as only the outermost edges are compared. Children from
        // -10 to 210 in a room of 200 are 20 over. Without children the difference is minus
        // infinity, and nothing is reported.
        float room = axis == 0 ? line.Rect.Width : line.Rect.Height,
            over = high - low - room;
        // A place that was already too large with its own texts isn't reported again with longer
        // ones, so the suffix marks lines that fail only then.
        if (
            over <= Tolerance
            || room <= 0
            || m_found.Any(f => f.place == place && f.message.StartsWith(TooLarge, StringComparison.Ordinal))
        )
            return;
        m_found.Add((place, $"{TooLarge} {MathF.Ceiling(over)} {(axis == 0 ? "wider" : "higher")} than its place{when}"));
    }

    private bool IsOutside(RectTransform node)
    {
        Rect place = app.Interface.ScreenPlace(node);
        // A node without width can't be seen and isn't outside. In a window 1080 wide, a right
        // edge at 1096 still passes and one at 1097 doesn't.
        return place.Width > 0
            && (
                place.X < -Overhang
                || place.Y < -Overhang
                || place.XMax > app.Window.Width + Overhang
                || place.YMax > app.Window.Height + Overhang
            );
    }

    /// <summary>One next step at a time; a plate that takes all touches hides what lies below it.</summary>
    private void CheckPrimaryKeys(Transform template, Transform view)
    {
        var keys = new List<string>();
        Collect(template, view);
        // However many keys are left, one finding is made, at the last of them. A last key that
        // belongs to a sheet is accepted.
        if (keys.Count > 1 && !keys[^1].Contains("/sheets/", StringComparison.Ordinal))
            m_found.Add((keys[^1], $"a second primary key beside the one of {keys[0]}"));

        void Collect(Transform from, Transform node)
        {
            if (!node.GameObject.ActiveInHierarchy)
                return;
            // Relies on the walk going in the order of the children: what was collected so far
            // lies below this plate. Its own key and those after it are added later and stay.
            if (node.GameObject.GetComponent<Bleed>() is not null && node.GameObject.GetComponent<Graphic>() is { TakesTouches: true })
                keys.Clear();
            if (SceneCheck.PlaceOf(from.GameObject) is (var place, "primary"))
                keys.Add(place);
            for (int i = 0; i < Math.Min(from.ChildCount, node.ChildCount); i++)
                Collect(from.GetChild(i), node.GetChild(i));
        }
    }
}
