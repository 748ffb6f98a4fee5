/*
 * Draws the entries of Arg.InfoList so that child i of m_parent_obj_icon shows entry i. ShowIcons,
 * called by UpdateView, gets each icon from IconAt, fills it in SetUp, hides the surplus and has
 * PlaceIcons work out the cell size. OnClicked goes the other way, from an icon's sibling index to
 * its entry, so the children must stay in list order. PlaceIcons also runs when the row's
 * rectangle or FillsWidth changes.
 */
using System.Numerics;
using Tavrin.Protocol;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// The line of icons. They are made when needed, kept, and hidden when there are too many.
public sealed partial class TypePlate
{
    /// <summary>Hidden ones count.</summary>
    public int GetIconCount() => m_parent_obj_icon.ChildCount;

    /// <summary>
    /// Null for an index out of range and for a hidden icon, so a loop up to GetIconCount has to
    /// expect null.
    /// </summary>
    public IconParts? GetIcon(int index) =>
        (uint)index < GetIconCount() && m_parent_obj_icon.GetChild(index) is { GameObject.ActiveSelf: true } icon
            ? icon.GetComponent<IconParts>()
            : null;

    /// <summary>
    /// Reaches hidden icons too, but leaves flag_check in the list alone; the next refresh sets the
    /// marks from there again.
    /// </summary>
    public void SetAllFlagCheck(bool flag)
    {
        for (int i = 0; i < GetIconCount(); i++)
            m_parent_obj_icon.GetChild(i).GetComponent<IconParts>()?.IsChecked = flag;
    }

    private void ShowIcons(Arg arg)
    {
        m_parent_obj_icon.GameObject.SetActive(arg.InfoList.Count > 0);
        for (int i = 0; i < arg.InfoList.Count; i++)
            SetUp(arg, arg.InfoList[i], IconAt(i));
        // When a row goes from five entries to two, children 2 to 4 are hidden and kept for a
        // longer list.
        for (int i = arg.InfoList.Count; i < m_parent_obj_icon.ChildCount; i++)
            m_parent_obj_icon.GetChild(i).GameObject.SetActive(false);
        // Comes last, because icons made just now still need their scale.
        PlaceIcons();
    }

    /// <summary>
    /// Makes at most one icon and adds it at the end, so indexes have to be asked for in rising
    /// order.
    /// </summary>
    private IconParts IconAt(int index)
    {
        if (index < m_parent_obj_icon.ChildCount)
            return m_parent_obj_icon.GetChild(index).GetComponent<IconParts>()!;
        IconParts made = Instantiate(m_obj_icon, m_parent_obj_icon);
        // The listener goes through OnClicked, which reads m_arg at the time of the click, so a
        // kept icon calls the handler of the group now shown.
        if (m_arg!.OnClickIcon is not null)
            made.GameObject.GetOrAddComponent<ButtonEx>().Clicked.SetListener(() => OnClicked(made));
        return made;
    }

    private void SetUp(Arg arg, IconInfo info, IconParts icon)
    {
        icon.GameObject.SetActive(true);
        // The category decides what the icon is told: only parts pass on their pit, requirement
        // and synergy, while parts, unopened items and key items get no hold handler.
        int category = ItemID.GetCategory(info.item_id);
        bool is_part = category == CATEGORY_PARTS,
            is_synergy = is_part && arg.Style is not null && MenuUtility.GetStyleSynergyStylePointByPartsId(arg.Style, info.item_id) > 0;
        MenuUtility.SetupIcon(
            icon,
            arg.FlagName ? MenuUtility.ItemIconType.Name : arg.IconType,
            info.instance_id,
            info.item_id,
            info.rarity,
            is_part ? info.pit : -1,
            info.text,
            info.flag_check,
            !info.flag_non_active,
            category is CATEGORY_PARTS or CATEGORY_UNOPENED or CATEGORY_KEY_ITEM ? null : arg.OnHoldIcon,
            arg.OnClickIcon is null,
            flag_no_frame: false,
            info.awakened_rank,
            category is CATEGORY_PARTS or CATEGORY_UNOPENED ? info.ban : IconParts.BanType.Invalid,
            is_part && info.is_require,
            customize_instance_list: null,
            is_synergy ? "TEXT_ID_SYNERGY_HALF_SIZE" : "",
            is_synergy
        );
    }

    private void OnClicked(IconParts icon)
    {
        if (m_arg is not { OnClickIcon: { } clicked } arg)
            return;
        // An entry with an instance id of 1 or more reports that id, any other its item id:
        // instance 0 of item 1200 reports 1200. An icon beyond the end of the list reports 0 and
        // 0.
        int index = icon.Transform.SiblingIndex;
        if (index >= arg.InfoList.Count)
            clicked(0, 0, icon.GameObject);
        else
            clicked(
                arg.InfoList[index] is { instance_id: >= 1 } part ? part.instance_id : arg.InfoList[index].item_id,
                arg.InfoList[index].rarity,
                icon.GameObject
            );
    }

    /// <summary>
    /// PlaceIcons gives up while the width is 0, so this call is what sizes the icons once the row
    /// has a width.
    /// </summary>
    protected override void OnRectChanged() => PlaceIcons();

    /// <summary>In a grid of the player's things the icons are as large as the width allows.</summary>
    public bool FillsWidth
    {
        get;
        set
        {
            field = value;
            PlaceIcons();
        }
    }

    /// <summary>As large as the template says, smaller where the row is narrow.</summary>
    private void PlaceIcons()
    {
        if (m_parent_obj_icon.GetComponent<GridLayout>() is not { } grid || RectTransform!.Rect.Width is not (> 0 and var width))
            return;
        // At least one column, because the width is divided by it below.
        int columns = Math.Max(1, grid.Columns),
            shown = Math.Min(columns, m_arg?.InfoList.Count ?? 0);
        float most = FillsWidth ? float.MaxValue : IconParts.SIZE * m_obj_icon.Transform.LocalScale.X;
        // A width of 540 with five columns and gaps of 10 leaves (540 - 40) / 5 = 100 for each
        // icon. A template size of 80 caps that at 80, unless FillsWidth lifts the cap.
        float gap = grid.Spacing.X,
            size = Math.Min(most, (width - (columns - 1) * gap) / columns);
        // Three centred icons of 80 with gaps of 10 in a width of 540 start at (540 - 240 - 20) /
        // 2 = 140.
        float left = m_arg is { FlagCenter: true } ? Math.Max(0, (width - shown * size - (shown - 1) * gap) / 2) : 0;
        // Marked only on a real change, so that a call from OnRectChanged does not ask for a new
        // layout each time.
        if (grid.CellSize.X != size || grid.Padding.W != left)
        {
            (grid.CellSize, grid.Padding) = (new Vector2(size), grid.Padding with { W = left });
            grid.MarkForLayout();
        }
        foreach (Transform icon in m_parent_obj_icon.Children)
        {
            if (icon.GetComponent<LayoutElement>() is not { } element || element.Scale == size / IconParts.SIZE)
                continue;
            // The icon is scaled to its cell rather than resized, and the layout element has to
            // hold the same factor as the transform.
            element.Scale = size / IconParts.SIZE;
            icon.LocalScale = new Vector3(element.Scale, element.Scale, 1);
            element.MarkForLayout();
        }
    }
}
