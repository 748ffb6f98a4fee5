/*
 * Shows a list of IconInfo in a row of icon parts, which ChangePlate fills, lengthens when the
 * list needs more and hides where it needs fewer.
 */
using Tavrin.Client.Ui;

namespace Tavrin.Client.Menu;

/// <summary>A line of up to five item icons.</summary>
public sealed partial class TypePlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/TypePlate";

    /// <summary>One icon: the item and the text below it.</summary>
    public sealed class IconInfo
    {
        public int ItemId, Rarity, Count;
        public string Text = "";
        public bool IsChecked;
    }

    [SceneData] private IconParts[] m_obj_icon = [];
    private List<IconInfo> m_icon_list = [];

    public static TypePlate? Instantiate(List<IconInfo> icon_list, Transform? parent)
    {
        TypePlate? made = Widget.Make<TypePlate>(TEMPLATE_PATH, parent);
        made?.ChangePlate(icon_list);
        return made;
    }

    public void ChangePlate(List<IconInfo> icon_list)
    {
        // The caller's list itself is kept: later changes to it alter GetIconCount at once, but
        // the icons only with the next ChangePlate.
        m_icon_list = icon_list;
        // Missing icons are copied from the first, so 5 icons and a list of 7 make two more;
        // without a first there is nothing to copy.
        for (int i = m_obj_icon.Length; i < icon_list.Count && m_obj_icon.Length > 0; i++)
            m_obj_icon = [.. m_obj_icon, Instantiate(m_obj_icon[0], m_obj_icon[0].Transform.Parent)];
        for (int i = 0; i < m_obj_icon.Length; i++)
        {
            m_obj_icon[i].GameObject.SetActive(i < icon_list.Count);
            if (i < icon_list.Count) m_obj_icon[i].Show(icon_list[i]);
        }
    }

    public int GetIconCount() => m_icon_list.Count;
    /// <summary>
    /// The cast turns a negative index into a huge number, so one comparison rejects both ends.
    /// </summary>
    public IconParts? GetIcon(int index) => (uint)index < m_icon_list.Count && index < m_obj_icon.Length ? m_obj_icon[index] : null;
}
