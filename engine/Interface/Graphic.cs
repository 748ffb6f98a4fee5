using System.Numerics;

namespace Tavrin.Engine;

/// <summary>One corner of a triangle of the interface.</summary>
public record struct UiVertex(Vector2 Position, Color Color, Vector2 Uv);

/// <summary>Changes the triangles of the graphic beside it: gradients, outlines, fades. Text has 6 corners a character, in text order.</summary>
public interface IMeshEffect
{
    void Change(List<UiVertex> triangles);
}

/// <summary>Anything drawn in a canvas.</summary>
public abstract partial class Graphic : Component
{
    [SceneData] private Color m_color = Color.White;
    [SceneData] private bool m_takes_touches = true;
    [SceneData] private Material? m_material;

    public Color Color { get => m_color; set { if (m_color == value) return; m_color = value; MarkDirty(); } }
    public float Alpha { get => m_color.A; set => Color = m_color.WithAlpha(value); }
    /// <summary>Also at alpha 0.</summary>
    public bool TakesTouches { get => m_takes_touches; set => m_takes_touches = value; }
    /// <summary>Null = the plain one.</summary>
    public Material? Material { get => m_material; set { m_material = value; MarkDirty(); } }
    public Canvas? Canvas => GameObject.GetComponentInParent<Canvas>(includeInactive: true);

    /// <summary>Its triangles are made again before the next picture.</summary>
    public void MarkDirty() => IsDirty = true;
    internal bool IsDirty = true;

    /// <summary>Triangles in own coordinates, three corners each.</summary>
    protected internal abstract void Fill(List<UiVertex> triangles);
    protected internal virtual Texture? TextureToDraw => null;

    protected internal override void OnEnabled() => MarkDirty();
    protected internal override void OnRectChanged() => MarkDirty();
}

/// <summary>Draws nothing and still takes touches.</summary>
public sealed class TouchArea : Graphic
{
    protected internal override void Fill(List<UiVertex> triangles) { }
}

public enum FillMode { None, Horizontal, Vertical, Radial }

/// <summary>A sprite: stretched with 9 slices, tiled, or filled to a share.</summary>
public sealed partial class Image : Graphic
{
    [SceneData] private Sprite? m_sprite;
    [SceneData] private float m_fill_amount = 1;
    [SceneData] private FillMode m_fill_mode;
    [SceneData] private bool m_is_tiled;
    [SceneData] private bool m_keeps_aspect;

    public Sprite? Sprite { get => m_sprite; set { if (ReferenceEquals(m_sprite, value)) return; m_sprite = value; MarkDirty(); } }
    public float FillAmount { get => m_fill_amount; set { m_fill_amount = Math.Clamp(value, 0, 1); MarkDirty(); } }
    public FillMode FillMode { get => m_fill_mode; set { m_fill_mode = value; MarkDirty(); } }
    public bool IsTiled { get => m_is_tiled; set { m_is_tiled = value; MarkDirty(); } }
    public bool KeepsAspect { get => m_keeps_aspect; set { m_keeps_aspect = value; MarkDirty(); } }
    public void SetNativeSize() { if (m_sprite is { } s && RectTransform is { } r) r.SetSize(s.Size); }
    protected internal override Texture? TextureToDraw => m_sprite?.Texture;
    protected internal override void Fill(List<UiVertex> triangles) { }
}

/// <summary>Any texture, or a part of it: 3-D views, captures.</summary>
public sealed partial class RawImage : Graphic
{
    [SceneData] private Texture? m_texture;
    [SceneData] private Rect m_uv = new(0, 0, 1, 1);

    public Texture? Texture { get => m_texture; set { m_texture = value; MarkDirty(); } }
    /// <summary>The part that is shown, 0..1 from the bottom left.</summary>
    public Rect Uv { get => m_uv; set { m_uv = value; MarkDirty(); } }
    protected internal override Texture? TextureToDraw => m_texture;
    protected internal override void Fill(List<UiVertex> triangles) { }
}
