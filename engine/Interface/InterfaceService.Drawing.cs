/*
 * Turns the laid-out canvases into one flat list of visible graphics, then draws from it and finds
 * what lies under a point. Layout calls CollectVisible once the nodes have their places; Collect
 * goes down each canvas, handing opacity, touch permission and clipping from parent to child. Draw
 * reads the list from its start, so later entries cover earlier ones, while the searches for
 * touches read it from its end. The list stays as it is until the next CollectVisible, so its
 * readers check again for graphics that have been destroyed or switched off since.
 */
using System.Numerics;

namespace Tavrin.Engine;

public sealed partial class InterfaceService
{
    /// <summary>A graphic as it is shown in this frame, in the order of drawing.</summary>
    private struct Visible
    {
        public Graphic Graphic;
        public Canvas Canvas;
        public float Alpha;
        public bool TakesTouches;
        /// <summary>
        /// In window pixels from the bottom left, as ScreenPlace gives them; null where no clip
        /// above the node is in force.
        /// </summary>
        public Rect? Clip;
    }

    /// <summary>
    /// Only the first m_visible_count entries count. It grows when full and never shrinks.
    /// </summary>
    private Visible[] m_visible = new Visible[512];
    private int m_visible_count;
    /// <summary>
    /// Starts at 1 and only rises, so a graphic that has kept a pass of 0 is never taken for
    /// current.
    /// </summary>
    private long m_pass = 1;

    internal bool IsCurrent(long pass) => pass == m_pass;

    /// <summary>Walks all canvases from back to front and notes what is there to see and to touch.</summary>
    private void CollectVisible()
    {
        SortCanvases();
        // Drops the references of the last pass, which would otherwise keep destroyed graphics in
        // memory behind a shorter list.
        Array.Clear(m_visible, 0, m_visible_count);
        m_visible_count = 0;
        m_pass++;
        for (int i = 0; i < m_canvases.Count; i++)
        {
            Canvas canvas = m_canvases[i];
            if (canvas.RectTransform is { } root && !canvas.IsDestroyed)
                Collect(root, canvas, 1, touches: true, clip: null, canvas.WindowSize.X <= root.Rect.Width + 1);
        }
    }

    /// <summary>A stable order, without allocating: few canvases change their place in a frame.</summary>
    private void SortCanvases()
    {
        // The strict comparison keeps canvases of equal order as they stood; with <= they would go
        // on swapping.
        for (int i = 1; i < m_canvases.Count; i++)
        for (int j = i; j > 0 && m_canvases[j].SortingOrder < m_canvases[j - 1].SortingOrder; j--)
            (m_canvases[j], m_canvases[j - 1]) = (m_canvases[j - 1], m_canvases[j]);
    }

    /// <summary>
    /// The state comes in by value: what a component changes here holds for this node and its
    /// children, not for its siblings. roams switches off the skipping of nodes beside the canvas;
    /// it starts as true where the window is no wider than the canvas, since no strip beside it
    /// could show them.
    /// </summary>
    private void Collect(RectTransform node, Canvas canvas, float alpha, bool touches, Rect? clip, bool roams)
    {
        bool clips = false;
        Vector2 margin = default;
        List<Component> components = node.GameObject.ComponentList;
        for (int i = 0; i < components.Count; i++)
        {
            Component component = components[i];
            if (!component.Enabled || component.IsDestroyed)
                continue;
            switch (component)
            {
                // Inside a group of 0.5, another of 0.5 gives 0.25; if the inner one ignores its
                // parents it gives 0.5, and its own word on touches counts alone.
                case CanvasGroup group:
                    (alpha, touches) = group.IgnoresParents
                        ? (group.Alpha, group.TakesTouches)
                        : (alpha * group.Alpha, touches && group.TakesTouches);
                    break;
                case Tavrin.Engine.Bleed bleed:
                    // The |= evaluates its right side even when roams is already true, so Follow
                    // runs for every enabled Bleed that the walk comes to.
                    roams |= bleed.Follow(node) || !IsBeside(node, canvas); // bands fly past the window's edge, and may end before it
                    break;
                case Roams:
                    roams = true;
                    break;
                case Clip c:
                    clips = c.IsNeeded;
                    margin = c.Margin;
                    break;
                case Canvas own when !ReferenceEquals(own, canvas):
                    return; // draws itself, in its own order
            }
        }
        // Only the node's own graphics are left out; its children are still walked, as they may
        // reach into the canvas.
        bool isParked = !roams && IsBeside(node, canvas);
        for (int i = 0; i < components.Count && !isParked; i++) // a text can stand on a surface of the same node
        {
            if (components[i] is not Graphic { Enabled: true, IsDestroyed: false } graphic)
                continue;
            if (m_visible_count == m_visible.Length)
                Array.Resize(ref m_visible, m_visible_count * 2);
            // The index must be that of the slot filled next. It is good only while IsCurrent
            // accepts the pass given with it.
            graphic.Seen(m_visible_count, m_pass);
            m_visible[m_visible_count++] = new Visible
            {
                Graphic = graphic,
                Canvas = canvas,
                Alpha = alpha,
                TakesTouches = touches,
                Clip = clip,
            };
        }
        // Comes after the node's own graphics were noted: they keep the outer clip, and only the
        // children get the narrower one.
        if (clips)
        {
            Rect own = ScreenPlace(node);
            margin *= canvas.ScaleFactor;
            own = Rect.FromMinMax(own.Min - margin, own.Max + margin);
            // The overlap of both clips. The outer Max keeps it from turning inside out: 0 to 100
            // within 150 to 200 gives 150 to 150, which is empty.
            clip = clip is { } outer
                ? Rect.FromMinMax(
                    Vector2.Max(own.Min, outer.Min),
                    Vector2.Max(Vector2.Max(own.Min, outer.Min), Vector2.Min(own.Max, outer.Max))
                )
                : own;
        }
        for (int i = 0; i < node.ChildCount; i++)
            if (node.GetChild(i) is RectTransform child && child.GameObject.ActiveInHierarchy && !child.IsDestroyed)
                Collect(child, canvas, alpha, touches, clip, roams);
    }

    /// <summary>Wholly to the left or right of the canvas.</summary>
    private static bool IsBeside(RectTransform node, Canvas canvas)
    {
        // Canvas roots stand at the origin, so the sides lie at half the width: on a canvas 1000
        // wide, a node from 500 to 700 is beside it and one from 499 is not. Min and Max also
        // serve mirrored nodes, whose corners change sides.
        Rect own = node.Rect;
        float a = node.TransformPoint(new Vector3(own.Min, 0)).X,
            b = node.TransformPoint(new Vector3(own.Max, 0)).X,
            edge = canvas.RectTransform!.Rect.Width / 2;
        return Math.Min(a, b) >= edge || Math.Max(a, b) <= -edge;
    }

    /// <summary>Adds all triangles of the frame, back to front.</summary>
    internal void Draw(InterfaceDrawList list)
    {
        int generation = Glyphs.Generation;
        AddVisible(list);
        if (Glyphs.Generation == generation)
            return;
        list.Clear(); // the page of glyphs was full and started again: texts that had been added before would stand empty
        AddVisible(list);
    }

    private void AddVisible(InterfaceDrawList list)
    {
        for (int i = 0; i < m_visible_count; i++)
        {
            ref Visible v = ref m_visible[i];
            if (v.Graphic.IsDestroyed)
                continue;
            ref readonly Matrix4x4 world = ref v.Graphic.Transform.LocalToWorld;
            // Set anew for each element before it draws, since neighbours in the list can belong
            // to canvases of different scale.
            float scale = list.PixelsPerUnit = v.Canvas.ScaleFactor;
            Vector2 middle = m_window_size / 2;
            // Moves the origin from the middle of the window to its bottom left and drops the
            // depth. At scale 2 in a window of 800 by 600, the point (10, 0) lands on (420, 300).
            var toPixels = new Matrix3x2(
                world.M11 * scale,
                world.M12 * scale,
                world.M21 * scale,
                world.M22 * scale,
                world.M41 * scale + middle.X,
                world.M42 * scale + middle.Y
            );
            // The last argument is true when the node is neither turned nor skewed, so its edges
            // run along the pixels.
            v.Graphic.Draw(list, toPixels, v.Alpha, v.Clip, world.M12 == 0 && world.M21 == 0);
        }
    }

    /// <summary>All elements under a point of the screen that take touches, topmost first.</summary>
    public void ElementsAt(Vector2 screen, List<Graphic> found)
    {
        // Adds to the list without clearing it first.
        for (int i = m_visible_count - 1; i >= 0; i--)
        {
            ref Visible v = ref m_visible[i];
            if (
                v.Graphic is not TouchPointer
                && CanBeHit(v, screen)
                && v.Graphic.RectTransform is { } node
                && Contains(node, v.Canvas, screen)
            )
                found.Add(v.Graphic);
        }
    }

    /// <summary>
    /// Asks about permission and clip only; whether the point is in the element's rectangle is for
    /// Contains to say.
    /// </summary>
    private static bool CanBeHit(in Visible v, Vector2 screen) =>
        v.TakesTouches && v.Graphic.IsActiveAndEnabled && v.Graphic.TakesTouches && (v.Clip is not { } clip || clip.Contains(screen));

    /// <summary>
    /// The way of AddVisible backwards: from pixels to canvas units around the middle, then into
    /// the node. least widens small places evenly on both sides: 40 by 100 with a least of 76 grows
    /// by 18 left and right and by nothing above and below, so it is felt as 76 by 100.
    /// </summary>
    private bool Contains(RectTransform node, Canvas canvas, Vector2 screen, float least = 0)
    {
        Vector2 world = (screen - m_window_size / 2) / canvas.ScaleFactor;
        Vector3 local = node.InverseTransformPoint(new Vector3(world, node.Position.Z));
        Rect place = node.GameObject.GetComponent<Bleed>() is null ? node.Rect : Bleed(node, node.Rect);
        var more = Vector2.Max((new Vector2(least) - place.Size) / 2, Vector2.Zero);
        return Rect.FromMinMax(place.Min - more, place.Max + more).Contains(new Vector2(local.X, local.Y));
    }

    /// <summary>A rectangle in a node's coordinates, run on to the window's edge wherever it touches the canvas's.</summary>
    internal Rect Bleed(RectTransform node, Rect place)
    {
        if (node.GameObject.GetComponentInParent<Canvas>(includeInactive: true) is not { RectTransform: { } root } canvas)
            return place;
        Vector2 half = canvas.WindowSize / 2,
            edge = root.Rect.Size / 2;
        Vector3 low = node.TransformPoint(new Vector3(place.Min, 0)),
            high = node.TransformPoint(new Vector3(place.Max, 0));
        // An edge within one unit of the canvas's counts as touching it. With a canvas 1000 wide
        // in a window of 1200 units, a left edge at -500 goes to -600. The Min keeps an edge that
        // already lies further out where it is.
        if (low.X <= -edge.X + 1)
            low.X = Math.Min(low.X, -half.X);
        if (low.Y <= -edge.Y + 1)
            low.Y = Math.Min(low.Y, -half.Y);
        if (high.X >= edge.X - 1)
            high.X = Math.Max(high.X, half.X);
        if (high.Y >= edge.Y - 1)
            high.Y = Math.Max(high.Y, half.Y);
        Vector3 a = node.InverseTransformPoint(low),
            b = node.InverseTransformPoint(high);
        return Rect.FromMinMax(new Vector2(a.X, a.Y), new Vector2(b.X, b.Y));
    }
}
