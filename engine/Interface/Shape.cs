using System.Numerics;

namespace Tavrin.Engine;

/// <summary>How a picture without 9 slices meets a rectangle of other proportions.</summary>
public enum ImageFit
{
    Contain,
    Stretch,
    Cover,
    CoverLow,
    Mirror,

    /// <summary>A plate: both ends keep their proportions, what lies between them stretches.</summary>
    Ends,
}

/// <summary>One layer of a surface: a sprite or a drawn shape, placed on the rectangle of the image that has it.</summary>
[SceneData]
public sealed class Shape
{
    public Sprite? Sprite;
    public Color Color = Color.White;

    /// <summary>Colour at the lower edge; the same as <see cref="Color"/> = one colour.</summary>
    public Color To = Color.White;
    public Vector2 AnchorMin,
        AnchorMax = Vector2.One;

    /// <summary>Distances of the lower left and the upper right corner from their anchors.</summary>
    public Vector2 OffsetMin,
        OffsetMax;

    /// <summary>Radius of the corners of a drawn shape.</summary>
    public float Round;

    /// <summary>Width of the outline; 0 = filled.</summary>
    public float Line;

    /// <summary>Share of the way round that is drawn, from the top to the right, turned by <see cref="Turn"/> degrees.</summary>
    public float Sweep = 1,
        Turn;
    public bool IsTiled,
        IsFlipped,
        Bleeds;
    public ImageFit Fit;

    /// <summary>A sprite that code sets takes the place of this layer.</summary>
    public bool IsFace;

    public Rect Place(Rect on) => Rect.FromMinMax(on.Min + on.Size * AnchorMin + OffsetMin, on.Min + on.Size * AnchorMax + OffsetMax);
}
