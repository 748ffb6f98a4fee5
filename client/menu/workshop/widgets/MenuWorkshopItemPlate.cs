/*
 * Draws one place of the transplant screen, filled or empty, and passes taps back to that screen.
 * ChangeInfo keeps the part and both callbacks in fields, then UpdateView redraws everything from
 * them. Later events, such as a tap, a long press or a sprite that has finished loading, read the
 * same fields and so act on the latest part.
 */
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Client.Menu.MenuWorkshopTransplantMain;

namespace Tavrin.Client.Menu;

/// <summary>One of the two parts of a transplant: the one that stays, or the one that is used up.</summary>
public sealed class MenuWorkshopItemPlate : Component
{
    [SceneData]
    private Label m_text_item_name = null!;

    [SceneData]
    private Label m_text_item_detail = null!;

    [SceneData]
    private IconParts m_icon_parts = null!;

    [SceneData]
    private Image m_image_hidden = null!;

    [SceneData]
    private GameObject m_obj_choice = null!;

    [SceneData]
    private GameObject m_button_select = null!;

    [SceneData]
    private GameObject m_button_select_off = null!;

    [SceneData]
    private GameObject m_button_detail = null!;

    [SceneData]
    private GameObject m_button_detail_off = null!;
    private IconIndexType m_icon_index_type;
    private ItemInfo? m_item;
    private bool m_flag_select;
    private Action? m_on_select,
        m_on_detail;

    /// <summary>Its panel is open.</summary>
    public bool Choice
    {
        set => m_obj_choice.SetActive(value);
    }

    /// <param name="item">None shows an empty place.</param>
    /// <param name="flag_select">A part can be chosen.</param>
    public void ChangeInfo(IconIndexType icon_index_type, ItemInfo? item, bool flag_select, Action? on_select, Action? on_detail)
    {
        m_icon_index_type = icon_index_type;
        m_item = item;
        m_flag_select = flag_select;
        m_on_select = on_select;
        m_on_detail = on_detail;
        UpdateView();
    }

    /// <summary>
    /// m_flag_select doesn't stop this: a tap on the icon of the source's place still reaches the
    /// screen when there is no base, and the screen answers with a message.
    /// </summary>
    public void OnClickedSelect() => m_on_select?.Invoke();

    public void OnClickedDetail() => m_on_detail?.Invoke();

    private void UpdateView()
    {
        bool is_chosen = m_item is not null;
        // An empty place passes 0 for the IDs and the rarity, and -1 for pit and rank.
        SetupIcon(
            m_icon_parts,
            ItemIconType.Rarity,
            m_item?.InstanceId ?? 0,
            m_item?.ItemId ?? 0,
            m_item?.Rarity ?? 0,
            m_item?.Pit ?? -1,
            text: "",
            is_checked: false,
            is_active: true,
            _ => OnHold(),
            awakened_rank: m_item?.Awakenedrank ?? -1
        );
        m_icon_parts.GetComponent<ButtonEx>()?.Clicked.SetListener(OnClickedSelect);
        LoadCommonSprite(m_image_hidden, "CM_Unselected", _ =>
        {
            // The sprite may arrive after the plate has gone or has been filled anew, so the image
            // and m_item are both looked at again here.
            if (m_image_hidden != null)
                m_image_hidden.GameObject.SetActive(m_item is null);
        });
        // Set at once as well, so the cover is right while the sprite is still loading.
        m_image_hidden.GameObject.SetActive(!is_chosen);
        m_text_item_name.Text = m_item is null ? "" : GetItemName(m_item.ItemId) ?? "";
        bool is_base = m_icon_index_type == IconIndexType.BaseParts;
        m_text_item_detail.Text = TextTable.GetText(
            is_chosen
                ? is_base
                    ? "TEXT_ID_BASE_DETAIL"
                    : "TEXT_ID_CONSUME_DETAIL"
                : is_base
                    ? "TEXT_ID_BASE_EMPTY_DETAIL"
                    : "TEXT_ID_CONSUME_EMPTY_DETAIL"
        );
        // Of each pair of buttons one is on and the other off. Selecting follows the flag, the
        // detail follows whether there is a part.
        m_button_select.SetActive(m_flag_select);
        m_button_select_off.SetActive(!m_flag_select);
        m_button_detail.SetActive(is_chosen);
        m_button_detail_off.SetActive(!is_chosen);
    }

    private void OnHold()
    {
        // An empty place has no detail to show, so holding it does the same as tapping it.
        if (m_item is null)
            OnClickedSelect();
        else
            OnHoldIconDefault(m_item);
    }
}
