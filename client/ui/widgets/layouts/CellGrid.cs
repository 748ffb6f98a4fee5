using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>What grids of small buttons share: cells are made when they are missing, kept and hidden when there are too many.</summary>
internal static class CellGrid
{
    public const float WIDTH_NARROW = 160,
        WIDTH_WIDE = 200;

    /// <summary>Four, seven or eight cells stand four in a row.</summary>
    public static float WidthFor(int count) => count is 4 or 7 or 8 ? WIDTH_NARROW : WIDTH_WIDE;

    public static void SetCellSize(RectTransform parent, float width, float height)
    {
        if (parent.GetComponent<GridLayout>() is not { } grid)
            return;
        grid.CellSize = new Vector2(width, height > 0 ? height : grid.CellSize.Y);
        grid.MarkForLayout();
    }

    /// <summary>The cell with its click going to the call; null without a template or a button.</summary>
    public static GameObject? Cell(RectTransform parent, GameObject? template, int index, Action clicked)
    {
        GameObject? cell = index < parent.ChildCount ? parent.GetChild(index).GameObject : null;
        if (cell is null)
        {
            if (!template.IsAlive())
                return null;
            cell = EngineObject.Instantiate(template, parent);
            cell.Transform.LocalScale = Vector3.One;
        }
        cell.SetActive(true);
        if (cell.GetComponent<Button>() is not { } button)
            return null;
        button.Clicked.SetListener(clicked);
        return cell;
    }

    public static void HideFrom(RectTransform parent, int count)
    {
        for (int i = count; i < parent.ChildCount; i++)
            parent.GetChild(i).GameObject.SetActive(false);
    }

    /// <summary>The template lies in the grid's first place or beside it; there it must not be shown by itself.</summary>
    public static T? Child<T>(GameObject cell, int index)
        where T : class => index < cell.Transform.ChildCount ? cell.Transform.GetChild(index).GetComponent<T>() : null;
}
