/*
 * Builds the plate of a single day in a login bonus. Instantiate makes it from the template and
 * fills it at once through UpdateView, which sets the marks, icon, day and background from the Arg
 * alone. ShowItem draws the first gift and ties a click on its icon to a list of all the day's
 * gifts.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One day of a login bonus.</summary>
public sealed class MenuLoginBonusPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/LoginBonus/MenuLoginBonusPlate";

    /// <summary>A later day, one that is past, today, tomorrow.</summary>
    public enum StateType
    {
        Normal,
        Acquired,
        Get,
        Next,
        Num,
    }

    public enum PlateType
    {
        Normal,
        Rare,
        Num,
    }

    public sealed record Arg(List<SimpleItem>? ItemList, int Day, StateType StateType, PlateType PlateType, RectTransform? Parent);

    [SceneData]
    private Animator? m_animator;

    [SceneData]
    private IconParts m_icon_item = null!;

    [SceneData]
    private GameObject m_obj_acquired = null!;

    [SceneData]
    private GameObject m_obj_get = null!;

    [SceneData]
    private GameObject m_obj_next = null!;

    [SceneData]
    private Label m_text_day = null!;

    [SceneData]
    private Image m_image_plate = null!;

    [SceneData]
    private Sprite[] m_sprite_plate = [];

    [SceneData]
    private GameObject m_obj_badge = null!;

    public Animator? Animator => m_animator;

    public static MenuLoginBonusPlate? Instantiate(Arg arg)
    {
        MenuLoginBonusPlate? made = Widget.Make<MenuLoginBonusPlate>(TEMPLATE_PATH, arg.Parent);
        made?.UpdateView(arg);
        return made;
    }

    private void UpdateView(Arg arg)
    {
        m_obj_acquired.SetActive(arg.StateType == StateType.Acquired);
        m_obj_get.SetActive(arg.StateType == StateType.Get);
        m_obj_next.SetActive(arg.StateType == StateType.Next);
        // A day already acquired is treated as having no gift, which turns off both its icon and
        // its badge below.
        SimpleItem? first = arg.StateType == StateType.Acquired ? null : arg.ItemList?.FirstOrDefault();
        m_icon_item.GameObject.SetActive(first is not null);
        // Only the first gift is drawn, so the badge tells of more: on with three items, off with
        // one.
        m_obj_badge.SetActive(first is not null && arg.ItemList!.Count > 1);
        if (first is not null)
            ShowItem(first, arg.ItemList!);
        // Days count from 1; at 0 or below the label's parent is hidden, and the number with it.
        m_text_day.Transform.Parent?.GameObject.SetActive(arg.Day >= 1);
        m_text_day.Text = arg.Day.ToString();
        // The enum's value is the index into m_sprite_plate; without a sprite there the image is
        // hidden.
        Sprite? plate = m_sprite_plate.ElementAtOrDefault((int)arg.PlateType);
        m_image_plate.GameObject.SetActive(plate is not null);
        if (plate is not null)
            m_image_plate.Sprite = plate;
    }

    private void ShowItem(SimpleItem first, List<SimpleItem> items)
    {
        MenuUtility.SetupIcon(
            m_icon_item,
            MenuUtility.ItemIconType.Text,
            instance_id: 0,
            first.itemId,
            first.rarity,
            pit: -1,
            MenuUtility.CountText(first.quantity)
        );
        if (m_icon_item.GetComponentInChildren<ButtonEx>() is not { } button)
            return;
        // Listeners added earlier are dropped, so that they don't run beside the one added here.
        button.Clicked.RemoveAllListeners();
        button.Clicked.AddListener(() =>
            MenuUtility.InstantiateConfirmItemList(
                "TEXT_ID_LOGIN_BONUS_DETAIL",
                [.. items],
                "TEXT_ID_OK",
                on_main: null,
                text_close: "",
                on_close: null
            )
        );
    }
}
