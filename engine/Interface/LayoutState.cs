using System.Numerics;

namespace Tavrin.Engine;

/// <summary>What an element wants along one axis, in its parent's units.</summary>
internal readonly record struct Wish(float Minimum, float Preferred, float Flexible);

/// <summary>What the layout remembers of a rectangle, so that a change only costs what it touches.</summary>
internal sealed class LayoutState
{
    public Wish Width,
        Height;
    public bool HasWidth,
        HasHeight,
        IsMarked,
        IsDirty = true;

    /// <summary>Size for which the children were placed.</summary>
    public Vector2 Arranged = new(float.NaN);

    public bool Knows(int axis) => axis == 0 ? HasWidth : HasHeight;

    public Wish this[int axis]
    {
        get => axis == 0 ? Width : Height;
        set
        {
            if (axis == 0)
            {
                Width = value;
                HasWidth = true;
            }
            else
            {
                Height = value;
                HasHeight = true;
            }
        }
    }
}
