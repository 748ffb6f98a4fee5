using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Wishes of an element for its parent's layout; -1 = no wish.</summary>
public sealed class LayoutElement : Component
{
    [SceneData] public Vector2 Minimum = new(-1);
    [SceneData] public Vector2 Preferred = new(-1);
    /// <summary>Share of the room that is left.</summary>
    [SceneData] public Vector2 Flexible = new(-1);
    /// <summary>Lies where its anchors say, outside the line.</summary>
    [SceneData] public bool IsOutside;
}

public enum LineAlign { Start, Center, End, Fill, Baseline }

/// <summary>Places its children; (top, right, bottom, left) padding.</summary>
public abstract class LayoutGroup : Component
{
    [SceneData] public Vector4 Padding;
    [SceneData] public Vector2 Spacing;
    [SceneData] public LineAlign Align;
    [SceneData] public LineAlign Pack;
    /// <summary>Children take their wished size in the line's direction.</summary>
    [SceneData] public bool SizesChildren = true;
}

public sealed class RowLayout : LayoutGroup;
public sealed class ColumnLayout : LayoutGroup;

public sealed class GridLayout : LayoutGroup
{
    [SceneData] public int Columns;
    [SceneData] public Vector2 CellSize = new(100, 100);
}

/// <summary>Takes the size that its content wishes.</summary>
public sealed class SizeFitter : Component
{
    [SceneData] public bool FitsWidth;
    [SceneData] public bool FitsHeight = true;
}

/// <summary>Shows its children only inside its rectangle.</summary>
public sealed class Clip : Component;
