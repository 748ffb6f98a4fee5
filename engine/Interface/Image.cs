/*
 * Makes the triangles of an image: its surface layers from back to front, then its sprite or,
 * without one, a drawn shape. Graphic.Draw first calls FollowScale, which compares the scale in
 * pixels with the one used last and marks the image dirty when they are too far apart; Fill then
 * runs before the triangles are read. Fill records that scale first, since Paint, PaintShape and
 * the next FollowScale depend on it. UseTexture has to come before the triangles it is meant for,
 * because a run starts at the present count of corners.
 */
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>
/// None ignores the fill amount. For a drawn shape, Horizontal and Vertical shrink the rectangle
/// and Radial becomes the sweep; a sprite is made whole and then cut by ShapeCutter.
/// </summary>
public enum FillMode
{
    None,
    Horizontal,
    Vertical,
    Radial,
}

/// <summary>A sprite: stretched with 9 slices, tiled, or filled to a share. Without a sprite a drawn shape. Behind both may lie a surface
/// of several layers.</summary>
public partial class Image : Graphic
{
    [SceneData]
    private Sprite? m_sprite;

    [SceneData]
    private float m_fill_amount = 1;

    [SceneData]
    private FillMode m_fill_mode;

    [SceneData]
    private bool m_is_tiled;

    [SceneData]
    private bool m_is_flipped;

    [SceneData]
    private ImageFit m_fit;

    /// <summary>
    /// At 0 the corners come from a Clip around it, if FrameOf finds one; a radius above 0 wins
    /// over that Clip.
    /// </summary>
    [SceneData]
    private float m_round;

    [SceneData]
    private float m_line;

    [SceneData]
    private float m_turn;

    [SceneData]
    private bool m_has_gradient;

    /// <summary>
    /// Counts only with m_has_gradient; otherwise the colour at the far end is Color too. The face
    /// of a surface is painted without it.
    /// </summary>
    [SceneData]
    private Color m_to = Color.White;

    [SceneData]
    private Color m_glyph_color = Color.White;

    [SceneData]
    private Shape[] m_surface = [];

    [SceneData]
    private bool m_is_surface;

    [SceneData]
    private bool m_is_empty_without_sprite;

    public Sprite? Sprite
    {
        get => m_sprite;
        set
        {
            if (ReferenceEquals(m_sprite, value))
                return;
            m_sprite = value;
            MarkDirty();
            // Another sprite may change the size it wishes for; the other setters here only need
            // new triangles.
            MarkForLayout();
        }
    }
    public float FillAmount
    {
        get => m_fill_amount;
        set
        {
            // Clamped before the comparison, so setting 1.5 on a full image changes nothing and
            // makes no new triangles.
            value = Math.Clamp(value, 0, 1);
            if (m_fill_amount == value)
                return;
            m_fill_amount = value;
            MarkDirty();
        }
    }
    public FillMode FillMode
    {
        get => m_fill_mode;
        set
        {
            m_fill_mode = value;
            MarkDirty();
        }
    }
    public ImageFit Fit
    {
        get => m_fit;
        set
        {
            m_fit = value;
            MarkDirty();
        }
    }

    /// <summary>Colour for sprites that are one-colour glyphs.</summary>
    public Color GlyphColor
    {
        get => m_glyph_color;
        set
        {
            m_glyph_color = value;
            MarkDirty();
        }
    }

    /// <summary>Layers drawn behind the sprite.</summary>
    public Shape[] Surface
    {
        get => m_surface;
        set
        {
            // Compares the array, not what is in it: a layer replaced inside the same array is
            // noticed only after MarkDirty.
            if (ReferenceEquals(m_surface, value))
                return;
            m_surface = value;
            MarkDirty();
        }
    }

    /// <summary>Stands for its surface only: a sprite that is set replaces the face of it.</summary>
    public bool IsSurface
    {
        get => m_is_surface;
        set
        {
            m_is_surface = value;
            MarkDirty();
        }
    }

    /// <summary>Shapes have soft edges as wide as a pixel: one that was made while it was tiny needs new ones when it has grown.</summary>
    internal void FollowScale(float pixels)
    {
        if (m_surface.Length == 0 && m_sprite is not null)
            return;
        pixels = Math.Max(SMALLEST_SCALE, pixels);
        float much = m_is_thin ? 1.01f : 2; // a line made while its window opened would stay too thick
        // With a drawn scale of 1, new triangles are made above 2 or below 0.5, but for a thin
        // shape already above 1.01 or below about 0.99. Small steps of an animation so cost
        // nothing for ordinary shapes.
        if (pixels > much * m_drawn_scale || pixels < m_drawn_scale / much)
            MarkDirty();
    }

    private const float SMALLEST_SCALE = 0.01f;
    private float m_drawn_scale = 1;
    /// <summary>
    /// Set by PaintShape when a side is under two pixels; narrows the range that FollowScale
    /// tolerates.
    /// </summary>
    private bool m_is_thin;

    protected internal override void Fill(List<UiVertex> triangles)
    {
        if (RectTransform is not { } node)
            return;
        Rect place = GetComponent<Bleed>() is { Enabled: true } ? App.Current.Interface.Bleed(node, node.Rect) : node.Rect;
        Sprite? sprite = m_sprite.OrNull();
        Vector3 scale = node.WorldScale * (Canvas.OrNull()?.ScaleFactor ?? 1);
        // The floor keeps the size of a pixel finite, at most 100 units, even when something is
        // scaled to 0.
        m_drawn_scale = Math.Max(SMALLEST_SCALE, Math.Abs(scale.X));
        // One pixel of the screen in own units: at scale 2 it is 0.5.
        Vector2 pixel = new(1 / m_drawn_scale, 1 / Math.Max(SMALLEST_SCALE, Math.Abs(scale.Y))); // some are stretched one way only
        foreach (Shape layer in m_surface)
        {
            // A layer that bleeds starts from the widened rectangle, then Place puts it in its
            // position there.
            Rect on = layer.Place(layer.Bleeds ? App.Current.Interface.Bleed(node, place) : place);
            if (layer.IsFace && m_is_surface && sprite is not null)
                Paint(triangles, sprite, on, Color, Color, ImageFit.Stretch);
            else if (layer.Sprite.OrNull() is { } picture)
            {
                // The shorter side picks the texture, here and in Paint. Layers are multiplied by
                // Color, so tint and alpha of the image reach its surface too.
                UseTexture(picture.ForSize(Math.Min(on.Width, on.Height)).Texture, triangles);
                ShapePainter.AddSprite(
                    triangles,
                    picture,
                    on,
                    layer.Color * Color,
                    layer.To * Color,
                    layer.IsTiled,
                    layer.IsFlipped,
                    layer.Fit
                );
            }
            else
            {
                UseTexture(texture: null, triangles);
                ShapePainter.AddRound(
                    triangles,
                    on,
                    layer.Round,
                    layer.Line,
                    layer.Sweep,
                    layer.Turn,
                    layer.Color * Color,
                    layer.To * Color,
                    pixel.X
                );
            }
        }
        // As a surface, the sprite shows only through a face layer in the loop above, and no shape
        // is drawn either.
        if (m_is_surface)
            return;
        if (sprite is not null)
            Paint(triangles, sprite, place, Color, m_has_gradient ? m_to : Color, m_fit);
        else if (!m_is_empty_without_sprite)
            PaintShape(triangles, place, pixel);
    }

    private void Paint(List<UiVertex> triangles, Sprite sprite, Rect place, Color top, Color bottom, ImageFit fit)
    {
        if (sprite.IsGlyph)
        {
            top = top * m_glyph_color;
            bottom = bottom * m_glyph_color;
        }
        UseTexture(sprite.ForSize(Math.Min(place.Width, place.Height)).Texture, triangles);
        // What follows reworks only the corners from here on; the layers already in the list stay
        // whole.
        int start = triangles.Count;
        ShapePainter.AddSprite(triangles, sprite, place, top, bottom, m_is_tiled, m_is_flipped, fit);
        // A Clip is looked for only without own corners. Its Cut goes along with its Round; own
        // corners have a Cut of 0.
        Clip? frame = m_round > 0 ? null : FrameOf(place);
        if (m_round > 0 || frame is not null)
            ShapePainter.RoundOff(triangles, start, frame?.Round ?? m_round, frame?.Cut ?? 0, top, bottom, 1 / m_drawn_scale);
        // Comes after the rounding, so the share is taken from the finished outline. A full image
        // needs no cut.
        if (m_fill_mode != FillMode.None && m_fill_amount < 1)
            ShapeCutter.KeepShare(triangles, start, place, m_fill_mode, m_fill_amount, m_turn);
    }

    /// <summary>What it fills and gets its corners from.</summary>
    private Clip? FrameOf(Rect place)
    {
        // Climbs while each parent is as large as the image, within one unit. An image of 200 x 50
        // in a Clip of the same size takes its corners; a parent of 210 x 50 ends the search. The
        // nearest Clip decides, and with a Round of 0 it gives none.
        for (
            Transform? node = RectTransform?.Parent;
            node is RectTransform around && Vector2.Distance(around.Rect.Size, place.Size) < 1;
            node = node.Parent
        )
            if (node.GetComponent<Clip>() is { } frame)
                return frame.Round > 0 ? frame : null;
        return null;
    }

    /// <summary>A line between two pixels' middles would not be drawn at all.</summary>
    private static Rect AtLeastOne(Rect place, Vector2 pixel)
    {
        // Widened about its middle: at X 10 with width 1 and a pixel of 2, it becomes X 9.5 and
        // width 2. A width of 0 stays 0, so an empty shape stays empty.
        if (place.Width > 0 && place.Width < pixel.X)
            place = place with { X = place.X + (place.Width - pixel.X) / 2, Width = pixel.X };
        if (place.Height > 0 && place.Height < pixel.Y)
            place = place with { Y = place.Y + (place.Height - pixel.Y) / 2, Height = pixel.Y };
        return place;
    }

    private void PaintShape(List<UiVertex> triangles, Rect place, Vector2 pixel)
    {
        // Must be asked before the rectangle is changed below, because FrameOf compares its size
        // with the parents'.
        Clip? frame = m_round > 0 ? null : FrameOf(place);
        UseTexture(texture: null, triangles);
        Color to = m_has_gradient ? m_to : Color;
        // The rectangle itself gets shorter while X and Y stay, so a half-full bar has round
        // corners at both ends, whereas a sprite is cut.
        if (m_fill_mode == FillMode.Horizontal)
            place = place with { Width = place.Width * m_fill_amount };
        else if (m_fill_mode == FillMode.Vertical)
            place = place with { Height = place.Height * m_fill_amount };
        else if (m_fill_mode == FillMode.None)
        {
            m_is_thin = place.Width < 2 * pixel.X || place.Height < 2 * pixel.Y;
            place = AtLeastOne(place, pixel);
        }
        ShapePainter.AddRound(
            triangles,
            place,
            frame?.Round ?? m_round,
            m_line,
            m_fill_mode == FillMode.Radial ? m_fill_amount : 1,
            m_turn,
            Color,
            to,
            pixel.X,
            frame?.Cut ?? 0
        );
    }
}
