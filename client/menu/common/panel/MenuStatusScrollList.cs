/*
 * Holds the rows of a status tab in a scroll view and trims its own height so that the panel fits
 * its window. Instantiate makes the list and later scrolls it to the top; callers then add, hide
 * or take out rows, which are the children of the content object. OnLateUpdate compares window,
 * panel and list and rewrites the preferred height when it is off.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>A tab's rows; whoever fills it keeps them.</summary>
public sealed class MenuStatusScrollList : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusScrollList";
    private const float LEAST = 160;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private RectTransform m_obj_content = null!;
    private LayoutElement? m_size;
    private float m_height;

    public static MenuStatusScrollList? Instantiate(RectTransform? parent)
    {
        MenuStatusScrollList? made = Widget.Make<MenuStatusScrollList>(TEMPLATE_PATH, parent);
        // by then the rows are laid out
        MenuUtility.WaitCount(3, () => made.OrNull()?.ScrollToTop());
        return made;
    }

    public void ScrollToTop() => m_scroll_rect.OrNull()?.NormalizedPosition = new Vector2(0, 1);

    protected override void OnCreated()
    {
        m_size = GetComponent<LayoutElement>();
        // Kept as the upper bound, because OnLateUpdate overwrites Preferred.Y.
        m_height = m_size?.Preferred.Y ?? 0;
    }

    /// <summary>Where the panel lies in a smaller window, the rows end with the window: fingers move them, not the panel.</summary>
    protected override void OnLateUpdate()
    {
        if (
            m_size is not { } size
            || GetComponentInParent<MenuStatusMain>()?.RectTransform is not { } panel
            || panel.GameObject.GetComponentInParent<ScrollView>()?.RectTransform is not { } window
        )
            return;
        // What the panel needs besides the list is taken off the window: window 600, panel 900 and
        // list 500 leave 600 - 400 = 200. A window of 500 would leave 100, which is raised to 160.
        float height = Math.Clamp(window.Rect.Height - (panel.Rect.Height - RectTransform!.Rect.Height), LEAST, m_height);
        // Differences under 1 are ignored, so a settled list doesn't ask for a new layout.
        if (Math.Abs(size.Preferred.Y - height) < 1)
            return;
        size.Preferred.Y = height;
        size.MarkForLayout();
    }

    public void AddPartsObj(Component? row)
    {
        if (!row.IsAlive())
            return;
        row.Transform.SetParent(m_obj_content, keepWorldPlacement: false);
        row.Transform.LocalScale = Vector3.One;
    }

    /// <summary>The row lives on elsewhere.</summary>
    public void RemoveParts(int index) => GetPartsObject(index)?.Transform.SetParent(null, keepWorldPlacement: false);

    public void RemoveAllParts()
    {
        // Runs from the last row, so the indexes still to come hold even if a child leaves at
        // once.
        for (int i = GetCountPartsObject() - 1; i >= 0; i--)
            Destroy(GetPartsObject(i)!);
    }

    public void HideAllParts()
    {
        for (int i = 0; i < GetCountPartsObject(); i++)
            GetPartsObject(i)!.SetActive(false);
    }

    /// <summary>
    /// The cast turns a negative index into a huge number, so one comparison rejects both ends: -1
    /// gives null.
    /// </summary>
    public GameObject? GetPartsObject(int index) => (uint)index < GetCountPartsObject() ? m_obj_content.GetChild(index).GameObject : null;

    public int GetCountPartsObject() => m_obj_content.ChildCount;
}
