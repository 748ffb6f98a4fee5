/*
 * Makes an empty grid from a template and appends clickable cells to it in the order of the calls.
 * Instantiate sets the grid's measures once; each cell then reports its index through the shared
 * OnClicked.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>A grid to which the caller adds cells that only take clicks.</summary>
public sealed class GridElementsLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/GridElementsLayout";

    /// <param name="Padding">Top, right, bottom, left.</param>
    public sealed record Arg(Vector4 Padding, Vector2 CellSize, Vector2 Spacing);

    [SceneData]
    private GridLayout m_grid_layout_group = null!;

    /// <summary>
    /// Read at the moment of a click, so it may be set or replaced after cells were added; while it
    /// is null, clicks do nothing.
    /// </summary>
    public Action<int>? OnClicked { get; set; }

    public static GridElementsLayout? Instantiate(Arg arg)
    {
        GridElementsLayout? made = Widget.Make<GridElementsLayout>(TEMPLATE_PATH);
        if (made is null)
            return null;
        made.m_grid_layout_group.Padding = arg.Padding;
        made.m_grid_layout_group.CellSize = arg.CellSize;
        made.m_grid_layout_group.Spacing = arg.Spacing;
        made.m_grid_layout_group.MarkForLayout();
        return made;
    }

    public GameObject AddSpriteElement(int index, float width, float height, Sprite? sprite)
    {
        GameObject made = AddElement(index, width, height);
        made.AddComponent<Image>().Sprite = sprite;
        return made;
    }

    /// <summary>
    /// The index is only what a click reports. It neither decides the cell's place nor is checked
    /// for duplicates, so the caller must keep indexes distinct if it wants to tell cells apart.
    /// </summary>
    public GameObject AddElement(int index, float width, float height)
    {
        var made = new GameObject(name: "", typeof(RectTransform));
        made.AddComponent<LayoutElement>().Preferred = new Vector2(width, height);
        made.AddComponent<Button>().Clicked.AddListener(() => OnClicked?.Invoke(index));
        made.Transform.SetParent(Transform, keepWorldPlacement: false);
        return made;
    }
}
