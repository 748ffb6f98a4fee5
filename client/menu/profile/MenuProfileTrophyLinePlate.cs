/*
 * Shows one line of the trophy list, either as a category heading or as a row of trophies. The
 * line plate switches on the layout for its type, then hands each trophy and the select callback
 * to one child plate. That plate keeps both, so a later click can report the trophy's id and
 * whether it is locked. A plate that has not been filled yet ignores clicks.
 */
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Menu;

/// <summary>A line of the trophy list.</summary>
public sealed class MenuProfileTrophyLinePlate : Component
{
    public enum PlateType
    {
        Trophy3,
        Trophy2,
        Category,
    }

    /// <param name="Count">-1 = not shown.</param>
    /// <param name="FlagCheck">The chosen one.</param>
    public sealed record TrophyInfo(int TrophyId, int Count, bool FlagCheck, bool FlagLocked);

    [SceneData]
    private RectTransform m_obj_trophy_3 = null!,
        m_obj_trophy_2 = null!;

    [SceneData]
    private GameObject m_obj_category = null!;

    [SceneData]
    private Label m_text_category = null!;

    /// <summary>
    /// For a category, trophies must hold at least one entry and on_select is not used.
    /// </summary>
    public void ChangeInfo(PlateType type, IReadOnlyList<TrophyInfo> trophies, Action<int, bool> on_select)
    {
        m_obj_category.SetActive(type == PlateType.Category);
        m_obj_trophy_3.GameObject.SetActive(type == PlateType.Trophy3);
        m_obj_trophy_2.GameObject.SetActive(type == PlateType.Trophy2);
        if (type == PlateType.Category)
        {
            // The ten-thousands digit of the first trophy's id picks the heading: 1230045 / 10000
            // is 123, and 123 % 10 is 3, so the key ends in 3.
            m_text_category.Text = TextTable.GetText($"TEXT_ID_UI_TROPHIES_{trophies[0].TrophyId / 10000 % 10}");
            return;
        }
        RectTransform places = type == PlateType.Trophy3 ? m_obj_trophy_3 : m_obj_trophy_2;
        // The layout's child count sets how many trophies fit. Two trophies in a layout of three
        // children hide the third child, while entries past the last child are not shown, so the
        // caller has to split the list to match.
        for (int i = 0; i < places.ChildCount; i++)
        {
            places.GetChild(i).GameObject.SetActive(i < trophies.Count);
            if (i < trophies.Count)
                places.GetChild(i).GetComponent<MenuProfileTrophyPlate>()?.ChangeInfo(trophies[i], on_select);
        }
    }
}

/// <summary>A trophy to choose. One that isn't earned yet shows its shape and how to win it.</summary>
public sealed class MenuProfileTrophyPlate : Component
{
    [SceneData]
    private IconParts m_icon = null!;

    [SceneData]
    private Image m_image_trophy_name = null!,
        m_image_shape = null!;

    [SceneData]
    private GameObject m_obj_check = null!,
        m_obj_locked = null!,
        m_obj_trophy_count = null!,
        m_obj_effect = null!;

    [SceneData]
    private Label m_text_trophy_count = null!,
        m_text_how = null!;
    private MenuProfileTrophyLinePlate.TrophyInfo? m_info;
    private Action<int, bool>? m_on_select;

    public void ChangeInfo(MenuProfileTrophyLinePlate.TrophyInfo info, Action<int, bool> on_select)
    {
        m_info = info;
        m_on_select = on_select;
        // Id 0 is replaced by the default trophy for pictures and texts only. m_info keeps the 0,
        // and that is what a click reports.
        int id = info.TrophyId == 0 ? Item.DEFAULT_ITEM_TROPHY_ID : info.TrophyId;
        MenuUtility.SetupIcon(
            m_icon,
            MenuUtility.ItemIconType.Invalid,
            instance_id: 0,
            info.FlagLocked ? 0 : id,
            1,
            pit: -1,
            text: "",
            is_checked: false,
            is_active: true,
            flag_default_click_action: false,
            flag_no_frame: true
        );
        MenuUtility.LoadTrophyNameSprite(m_image_trophy_name, info.FlagLocked ? -1 : id, IconSpriteType.Small);
        // Switched off on each call, so a plate that is filled again with an earned trophy does
        // not keep the shape of a locked one.
        m_image_shape.GameObject.SetActive(false);
        if (info.FlagLocked)
            MenuUtility.LoadIconSprite(m_image_shape, id, IconSpriteType.Large);
        m_text_how.ShowText(info.FlagLocked ? TextTable.GetText($"TEXT_ID_ITEM_DESCRIPTION_{id}") : "");
        // A count of 0 is still shown; only a negative one hides the counter.
        m_obj_trophy_count.SetActive(info.Count >= 0);
        m_text_trophy_count.Text = info.Count.ToCommaString();
        m_obj_check.SetActive(info.FlagCheck);
        m_obj_locked.SetActive(info.FlagLocked);
        m_obj_effect.SetActive(!info.FlagLocked);
    }

    public void OnClickedButton()
    {
        // Locked trophies are reported too, with the flag, so the receiver decides what a click on
        // one means.
        if (m_info is not null)
            m_on_select?.Invoke(m_info.TrophyId, m_info.FlagLocked);
    }
}
