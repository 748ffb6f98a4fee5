using System.Numerics;

namespace Tavrin.Engine;

/// <summary>One corner of a triangle of the interface.</summary>
public record struct UiVertex(Vector2 Position, Color Color, Vector2 Uv);

/// <summary>Changes the triangles of the graphic beside it: gradients, outlines, fades. Text has 6 corners a character, in text
/// order.</summary>
public interface IMeshEffect
{
    void Change(List<UiVertex> triangles);
}

/// <summary>Anything drawn in a canvas.</summary>
public abstract partial class Graphic : Component
{
    [SceneData]
    private Color m_color = Color.White;

    [SceneData]
    private bool m_takes_touches = true;

    [SceneData]
    private Material? m_material;
    private readonly List<UiVertex> m_triangles = [];
    private readonly List<(int start, Texture? texture)> m_runs = [];
    private Canvas? m_canvas;

    public Color Color
    {
        get => m_color;
        set
        {
            if (m_color == value)
                return;
            m_color = value;
            MarkDirty();
        }
    }
    public float Alpha
    {
        get => m_color.A;
        set => Color = m_color.WithAlpha(value);
    }

    /// <summary>Also at alpha 0.</summary>
    public bool TakesTouches
    {
        get => m_takes_touches;
        set => m_takes_touches = value;
    }

    /// <summary>Null = the plain one.</summary>
    public Material? Material
    {
        get => m_material;
        set
        {
            m_material = value;
            MarkDirty();
        }
    }
    public Canvas? Canvas =>
        m_canvas.IsAlive() && Transform.IsChildOf(m_canvas.Transform)
            ? m_canvas
            : m_canvas = GameObject.GetComponentInParent<Canvas>(includeInactive: true);

    /// <summary>Place in the order of drawing, larger is later; -1 before the first picture and while hidden.</summary>
    public int Depth => App.Current.Interface.IsCurrent(m_seen) ? m_depth : -1;
    private int m_depth;
    private long m_seen;

    /// <summary>The frame whose picture was the first to show it.</summary>
    internal int ShownSince { get; private set; }

    /// <summary>Its triangles are made again before the next picture.</summary>
    public void MarkDirty() => IsDirty = true;

    internal bool IsDirty = true;

    /// <summary>Its wishes for a size may have changed.</summary>
    public void MarkForLayout()
    {
        if (RectTransform is { } rect && !GameObject.IsTemplate)
            App.Current.Interface.MarkForLayout(rect);
    }

    /// <summary>Triangles in own coordinates, three corners each.</summary>
    protected internal abstract void Fill(List<UiVertex> triangles);
    protected internal virtual Texture? TextureToDraw => null;

    protected internal override void OnEnabled()
    {
        MarkDirty();
        MarkForLayout();
    }

    protected internal override void OnRectChanged() => MarkDirty();

    /// <summary>The triangles that follow use another texture.</summary>
    private protected void UseTexture(Texture? texture, List<UiVertex> triangles)
    {
        if (m_runs.Count > 0 && ReferenceEquals(m_runs[^1].texture, texture))
            return;
        if (m_runs.Count > 0 && m_runs[^1].start == triangles.Count)
            m_runs.RemoveAt(m_runs.Count - 1);
        m_runs.Add((triangles.Count, texture));
    }

    /// <summary>As they are drawn, with the effects beside it.</summary>
    public ReadOnlySpan<UiVertex> Triangles
    {
        get
        {
            if (IsDirty)
                Rebuild();
            return System.Runtime.InteropServices.CollectionsMarshal.AsSpan(m_triangles);
        }
    }

    private void Rebuild()
    {
        IsDirty = false;
        m_triangles.Clear();
        m_runs.Clear();
        Guard.Run(this, static g =>
        {
            var graphic = (Graphic)g;
            graphic.Fill(graphic.m_triangles);
        });
        IReadOnlyList<Component> beside = GameObject.Components;
        for (int i = 0; i < beside.Count; i++)
            if (beside[i] is IMeshEffect && beside[i].IsActiveAndEnabled)
                Change((IMeshEffect)beside[i]);
    }

    private void Change(IMeshEffect effect)
    {
        try
        {
            effect.Change(m_triangles);
        }
        catch (Exception e)
        {
            Log.Exception(e, effect.GetType().Name);
        }
    }

    internal void Seen(int depth, long pass)
    {
        if (m_seen != pass - 1)
            ShownSince = App.Current.Clock.FrameNumber;
        (m_depth, m_seen) = (depth, pass);
    }

    /// <summary>Makes the triangles when something changed, and hands them over.</summary>
    internal void Draw(InterfaceDrawList list, in Matrix3x2 toPixels, float alpha, Rect? clip, bool isUpright)
    {
        var label = this as Label;
        label?.FollowScale(new Vector2(toPixels.M11, toPixels.M12).Length());
        (this as Image)?.FollowScale(new Vector2(toPixels.M11, toPixels.M12).Length());
        ReadOnlySpan<UiVertex> all = Triangles;
        if (all.Length == 0 || alpha <= 0)
            return;
        if (label is not null)
        {
            Matrix3x2 place = toPixels;
            // sharp letters
            if (isUpright && toPixels.M11 == label.PixelScale)
            {
                place.M31 = MathF.Round(place.M31);
                place.M32 = MathF.Round(place.M32);
            }
            if (label.Shadow.A > 0)
                label.DrawShadow(list, all, place, alpha, clip);
            list.Add(all, place, alpha, TextureToDraw, m_material, clip);
            return;
        }
        if (m_runs.Count == 0)
        {
            list.Add(all, toPixels, alpha, TextureToDraw, m_material, clip);
            return;
        }
        for (int r = 0; r < m_runs.Count; r++)
        {
            int start = m_runs[r].start,
                end = Math.Min(r + 1 < m_runs.Count ? m_runs[r + 1].start : all.Length, all.Length);
            if (start < end)
                list.Add(all[start..end], toPixels, alpha, m_runs[r].texture, m_material, clip);
        }
    }
}

/// <summary>Draws nothing and still takes touches.</summary>
public class TouchArea : Graphic
{
    protected internal override void Fill(List<UiVertex> triangles) { }
}

/// <summary>Who touches an arrow means what it points at.</summary>
public sealed class TouchPointer : TouchArea
{
    public RectTransform? Target { get; set; }
}

/// <summary>Any texture, or a part of it: 3-D views, captures.</summary>
public partial class RawImage : Graphic
{
    [SceneData]
    private Texture? m_texture;

    [SceneData]
    private Rect m_uv = new(0, 0, 1, 1);

    [SceneData]
    private bool m_covers;

    public Texture? Texture
    {
        get => m_texture;
        set
        {
            if (ReferenceEquals(m_texture, value))
                return;
            m_texture = value;
            MarkDirty();
        }
    }

    /// <summary>The part that is shown, 0..1 from the bottom left.</summary>
    public Rect Uv
    {
        get => m_uv;
        set
        {
            if (m_uv == value)
                return;
            m_uv = value;
            MarkDirty();
        }
    }

    /// <summary>Fills the rectangle and keeps the picture's proportions: what is too much is cut off.</summary>
    public bool Covers
    {
        get => m_covers;
        set
        {
            m_covers = value;
            MarkDirty();
        }
    }
    protected internal override Texture? TextureToDraw => m_texture.OrNull();

    protected internal override void Fill(List<UiVertex> triangles)
    {
        if (!m_texture.IsAlive() || RectTransform is not { } node)
            return;
        Rect place = GetComponent<Bleed>() is { Enabled: true } ? App.Current.Interface.Bleed(node, node.Rect) : node.Rect,
            part = m_uv;
        if (m_covers)
            part = ShapePainter.Cover(part, new Vector2(m_texture.Width, m_texture.Height) * part.Size, place.Size);
        ShapePainter.AddQuad(triangles, place.Min, place.Max, part.Min, part.Max, Color, Color);
    }
}
