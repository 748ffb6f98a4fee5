using System.Numerics;

namespace Tavrin.Engine;

/// <summary>A component that says how its object is laid out: a change of it is a change of the layout.</summary>
public abstract class LayoutPart : Component
{
    /// <summary>After fields were changed by code.</summary>
    public void MarkForLayout()
    {
        if (RectTransform is { } rect && !GameObject.IsTemplate)
            App.Current.Interface.MarkForLayout(rect);
    }

    protected internal override void OnEnabled() => MarkForLayout();

    protected internal override void OnDisabled() => MarkForLayout();
}

/// <summary>Wishes of an element for its parent's layout; -1 = no wish.</summary>
public sealed class LayoutElement : LayoutPart
{
    [SceneData]
    public Vector2 Minimum = new(-1);

    [SceneData]
    public Vector2 Preferred = new(-1);

    [SceneData]
    public Vector2 Maximum = new(-1);

    /// <summary>Share of the room that is left.</summary>
    [SceneData]
    public Vector2 Flexible = new(-1);

    /// <summary>Share of the parent's inner size, 0..1.</summary>
    [SceneData]
    public Vector2 Share = new(-1);

    /// <summary>The element is shown at this scale and takes as much room.</summary>
    [SceneData]
    public float Scale = 1;

    /// <summary>Lies where its anchors say, outside the line.</summary>
    [SceneData]
    public bool IsOutside;
}

public enum LineAlign
{
    Start,
    Center,
    End,
    Fill,
    Baseline,
}

/// <summary>Places its children; (top, right, bottom, left) padding.</summary>
public abstract class LayoutGroup : LayoutPart
{
    [SceneData]
    public Vector4 Padding;

    [SceneData]
    public Vector2 Spacing;

    /// <summary>Across the line.</summary>
    [SceneData]
    public LineAlign Align;

    /// <summary>Along the line, when room is left.</summary>
    [SceneData]
    public LineAlign Pack;

    /// <summary>Children take their wished size; otherwise they keep the one they have.</summary>
    [SceneData]
    public bool SizesChildren = true;

    internal float PaddingBefore(int axis) => axis == 0 ? Padding.W : Padding.X;

    internal float PaddingBoth(int axis) => axis == 0 ? Padding.W + Padding.Y : Padding.X + Padding.Z;
}

public sealed class RowLayout : LayoutGroup;

public sealed class ColumnLayout : LayoutGroup;

/// <summary>Rows of cells. Without a cell size the columns share the width and each row is as high as its highest child.</summary>
public sealed class GridLayout : LayoutGroup
{
    /// <summary>0 = as many as fit.</summary>
    [SceneData]
    public int Columns;

    [SceneData]
    public Vector2 CellSize = new(100, 100);
}

/// <summary>Takes the size that its content wishes, and grows away from where it is anchored.</summary>
public sealed class SizeFitter : LayoutPart
{
    [SceneData]
    public bool FitsWidth;

    [SceneData]
    public bool FitsHeight = true;
}

/// <summary>Shows its children only inside its rectangle.</summary>
public sealed class Clip : Component
{
    /// <summary>Shadows may reach this far over the left and right, and the lower and upper edge.</summary>
    [SceneData]
    public Vector2 Margin;

    /// <summary>Pictures and grounds that fill it take its corners: round ones, and at the bottom right a cut.</summary>
    [SceneData]
    public float Round,
        Cut;

    /// <summary>Whose view it is. Asked as it is drawn: rows that have just come are laid out only then.</summary>
    internal ScrollView? List;

    internal bool IsNeeded => List.OrNull()?.CutsOff ?? true;
}
