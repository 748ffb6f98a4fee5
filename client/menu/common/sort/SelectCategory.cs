/*
 * Shows one plate per entry of a list of category values and keeps track of the chosen one.
 * Instantiate stores the Arg, which UpdateView, the scrolling and the click handler then share and
 * which holds the current list and selection. The plate at child index i stands for list entry i;
 * hidden entries keep an inactive plate so that this holds. A click runs ChangeSelect, scrolls the
 * plate into view and then raises OnSelected.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>A strip of categories with pictures and names; one is chosen.</summary>
public sealed partial class SelectCategory : Component
{
    public enum CategoryType
    {
        Position,
        ItemSubCategory,
        Shop,
        Skill,
        Awakening,
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// The order of the children inside a plate; ShowPlate finds them by these indexes, so the
    /// template must match.
    /// </summary>
    public enum PlatePartsIndex
    {
        EffectObj,
        Image,
        Text,
        Num,
    }

    public const string TEMPLATE_PATH = "Menu/Common/SelectCategory";

    /// <summary>
    /// Held by reference, not copied: ChangeList and ChangeSelect write the new list and index back
    /// into the caller's object.
    /// </summary>
    public sealed class Arg(
        CategoryType category_type,
        List<int> list,
        List<string>? category_name_list,
        List<string>? icon_name_list,
        int select_index,
        RectTransform? parent
    )
    {
        public CategoryType CategoryType { get; set; } = category_type;
        public List<int>? List { get; set; } = list;
        public List<string> CategoryNameList { get; set; } = category_name_list ?? [];
        public List<string> IconNameList { get; set; } = icon_name_list ?? [];
        public int SelectIndex { get; set; } = select_index;
        public RectTransform? Parent { get; set; } = parent;

        /// <summary>Carries the value of the chosen category.</summary>
        public EventList<int> OnSelected { get; } = new();
    }

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private RectTransform m_obj_parent = null!;
    private Arg? m_arg;

    /// <summary>0 = left, 1 = right.</summary>
    public float ScrollPos
    {
        get => m_scroll_rect.NormalizedPosition.X;
        set { m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { X = value }; }
    }

    /// <summary>
    /// Gives the value, not the index, and -1 when there is no list or the index lies outside it.
    /// </summary>
    public int SelectType => m_arg?.List is { } list && (uint)m_arg.SelectIndex < list.Count ? list[m_arg.SelectIndex] : -1;

    public static SelectCategory? Instantiate(Arg arg)
    {
        SelectCategory? made = Widget.Make<SelectCategory>(TEMPLATE_PATH);
        if (made is null)
            return null;
        // The argument has to be set before UpdateView, which returns at once without it.
        made.m_arg = arg;
        made.PlaceBelow(arg.Parent);
        made.UpdateView();
        made.ScrollToSelection();
        return made;
    }

    /// <summary>The list comes back sorted.</summary>
    public void ChangeList(List<int> list, int select_index, bool flag_scroll)
    {
        if (m_arg is null)
            return;
        // Sorts the caller's own list in place, and select_index counts in the sorted order: for
        // 5, -1, 3 index 0 chooses -1.
        list.Sort();
        m_arg.List = list;
        ChangeSelect(select_index, flag_scroll);
    }

    public void ChangeSelect(int select_index, bool flag_scroll)
    {
        if (m_arg?.List is not { } list)
            return;
        // An index outside the list falls back to the first entry; the cast turns a negative one
        // into a huge number, so one comparison covers both ends.
        m_arg.SelectIndex = (uint)select_index < list.Count ? select_index : 0;
        UpdateView();
        if (flag_scroll)
            ScrollToSelection();
    }

    private void ScrollToSelection()
    {
        MenuUtility.WaitActiveObject(m_scroll_rect.GameObject, () => MenuUtility.WaitCount(2, () =>
                {
                    // Checked again because this runs later, when the component may be gone or the
                    // list changed; the index is read here, so the latest selection counts.
                    if (this != null && m_arg is { } arg && arg.SelectIndex < m_obj_parent.ChildCount)
                        BringIntoView((RectTransform)m_obj_parent.GetChild(arg.SelectIndex), in_middle: true);
                }), wait_count: 10);
    }

    /// <summary>A plate that was touched where the edge cuts it comes wholly into the strip.</summary>
    private void BringIntoView(RectTransform plate, bool in_middle = false)
    {
        // Offsets run from the strip's left edge. With a view of 300, a content of 1000 and a
        // plate of width 100 at left 450, way is 700 and last is 250. Any offset from 250 to 450
        // shows the whole plate and is kept; offset 0 moves to 250. Centred, it is 350, so
        // ScrollPos becomes 0.5.
        float view = (m_scroll_rect.Viewport.OrNull() ?? m_scroll_rect.RectTransform!).Rect.Width,
            way = m_obj_parent.Rect.Width - view,
            left = plate.LocalPosition.X + plate.Rect.X - m_obj_parent.Rect.X,
            last = left + plate.Rect.Width - view; // from here on its right edge is seen
        // Content that fits the view has nothing to scroll, and the test also keeps the division
        // from meeting zero.
        if (way > 0)
            ScrollPos = Math.Clamp(in_middle ? (left + last) / 2 : Math.Min(left, Math.Max(ScrollPos * way, last)), 0, way) / way;
    }

    private void UpdateView()
    {
        // Child 0 is the template for further plates, so without it nothing can be drawn.
        if (m_arg is not { List: { } list } arg || m_obj_parent.ChildCount == 0)
            return;
        for (int i = 0; i < list.Count; i++)
        {
            GameObject plate = (i < m_obj_parent.ChildCount ? m_obj_parent.GetChild(i) : Copy()).GameObject;
            plate.SetActive(!IsHidden(arg.CategoryType, list[i]));
            if (plate.ActiveSelf)
                ShowPlate(arg, plate, i, list[i]);
        }
        CellGrid.HideFrom(m_obj_parent, list.Count);
    }

    private Transform Copy()
    {
        // The copy takes over child 0's state, such as its highlight; UpdateView and ShowPlate set
        // that anew right after.
        Transform copy = Instantiate(m_obj_parent.GetChild(0), m_obj_parent);
        copy.LocalScale = Vector3.One;
        return copy;
    }

    private void ShowPlate(Arg arg, GameObject plate, int index, int value)
    {
        string icon = GetIconName(arg, index, value),
            name = GetName(arg, index, value);
        if (icon.Length > 0)
            MenuUtility.LoadCommonSprite(CellGrid.Child<Image>(plate, (int)PlatePartsIndex.Image), icon);
        CellGrid.Child<Label>(plate, (int)PlatePartsIndex.Text).ShowText(name);
        plate.Transform.GetChild((int)PlatePartsIndex.EffectObj).GameObject.SetActive(index == arg.SelectIndex);
        plate
            .GetComponent<Button>()
            ?.Clicked.SetListener(() =>
            {
                // The index is read at the click from the plate's place among its siblings, which
                // equals its place in the list.
                int clicked = plate.Transform.SiblingIndex;
                // The selection changes before OnSelected is raised, so listeners already read the
                // new SelectType. No scrolling is asked for here, as that would centre the plate;
                // BringIntoView moves only as far as needed.
                ChangeSelect(clicked, flag_scroll: false);
                BringIntoView(plate.RectTransform!);
                arg.OnSelected.Invoke(arg.List![clicked]);
            });
    }

    /// <summary>
    /// Positions 11 and 12 have the same pictures as 9 and 10 in ASSET_NAME_POSITION. The ranges
    /// include both ends.
    /// </summary>
    private static bool IsHidden(CategoryType type, int value) =>
        type switch
        {
            CategoryType.ItemSubCategory => value is 521 or 761 or 762 or (>= 802 and <= 807) or (>= 821 and <= 838),
            CategoryType.Position => value is 11 or 12,
            _ => false,
        };
}
