/*
 * Shows a row of buttons, one for each entry of a ButtonInfo list, and runs the entry's callback
 * when its button is pressed. Instantiate and both ChangeInfo overloads work on the list held in
 * the shared Arg and then call updateView, which puts entry i on slot i of several parallel scene
 * arrays. OnClickedButton looks up the same list by index, so the index that a button sends has to
 * match its slot.
 */
namespace Tavrin.Client.Menu;

/// <summary>What can be done with a part to make it better, a small key for each way.</summary>
public sealed partial class MenuPitboxSubMenu : Component
{
    public const string PREFAB_PATH = "Menu/Pitbox/MenuPitboxSubMenu";
    private const int BUTTON_CUSTOMIZE = 80011;

    /// <summary>
    /// The number of a value picks the sprite in m_sprite_button and its upper-cased name ends the
    /// text key, so reordering or renaming values changes pictures and texts.
    /// </summary>
    public enum ButtonType
    {
        Transplant,
        Tradition,
        Customize,
        Evolution,
        Awakening,
        StyleLvOverLimit,
        Num,
    }

    public sealed class ButtonInfo
    {
        public ButtonType ButtonType { get; set; }
        public Action? OnButton { get; set; }
        public bool FlagIntaractable { get; set; }

        /// <summary>The player has what it takes.</summary>
        public bool FlagActiveBadge { get; set; }

        /// <summary>Opened later in the game; 0 = open.</summary>
        public int UnlockButtonId { get; set; }
    }

    [SceneData]
    private GameObject[] m_obj_button = [];

    [SceneData]
    private ButtonEx[] m_button = [];

    [SceneData]
    private Image[] m_image_button = [];

    [SceneData]
    private Sprite[] m_sprite_button = [];

    [SceneData]
    private TextTableText[] m_text_button = [];

    [SceneData]
    private GameObject[] m_obj_badge = [];
    private Arg? m_arg;

    public static MenuPitboxSubMenu? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuPitboxSubMenu>(PREFAB_PATH, arg.Parent) is not { } made)
            return null;
        // Has to be set before updateView, which reads m_arg without a null check.
        made.m_arg = arg;
        made.updateView();
        return made;
    }

    public void ChangeInfo(List<ButtonInfo> button_info_list)
    {
        if (m_arg is null)
            return;
        // A copy, so later changes to the caller's list do not reach the buttons.
        m_arg.ButtonInfoList = [.. button_info_list];
        updateView();
    }

    public void ChangeInfo(
        MenuUtility.PositionCategoryIndex position_category_index,
        MenuUtility.ItemInfo? item_info,
        Action? on_customize,
        Action? on_evolution,
        Action? on_tradition,
        Action? on_transplant,
        Action? on_awakening,
        Action? on_style_lv_over_limit
    )
    {
        if (m_arg is null)
            return;
        m_arg.SetupButtonInfoList(
            position_category_index,
            item_info,
            on_customize,
            on_evolution,
            on_tradition,
            on_transplant,
            on_awakening,
            on_style_lv_over_limit
        );
        updateView();
    }

    private void updateView()
    {
        // Slots without an entry are hidden: with five slots and three entries, slots 3 and 4 go
        // dark. Entries beyond the last slot are not shown.
        for (int i = 0; i < m_obj_button.Length; i++)
        {
            ButtonInfo? info = m_arg!.ButtonInfoList.ElementAtOrDefault(i);
            m_obj_button[i].SetActive(info is not null);
            if (info is null)
                continue;
            m_image_button[i].Sprite = m_sprite_button[(int)info.ButtonType];
            // The text array may be shorter than the button array; the other arrays are indexed
            // without such a check and must cover each slot in use.
            if (i < m_text_button.Length)
                m_text_button[i].text = "TEXT_ID_UI_WAY_" + info.ButtonType.ToString().ToUpperInvariant();
            m_button[i].IsInteractable = info.FlagIntaractable;
            m_obj_badge[i].SetActive(info.FlagActiveBadge);
            // A slot can get a different entry on the next update, so a lock left by the former
            // one has to be removed when the new one is open.
            if (info.UnlockButtonId != 0)
                MenuTutorialManager.UpdateViewLockObject(m_obj_button[i], info.UnlockButtonId);
            else
                MenuTutorialManager.DestroyLockObject(m_obj_button[i]);
        }
    }

    public void OnClickedButton(int index)
    {
        if (m_arg?.ButtonInfoList.ElementAtOrDefault(index) is not { OnButton: { } clicked } info)
            return;
        // A locked entry asks the tutorial manager first, and its callback runs only if that
        // returns false.
        if (info.UnlockButtonId == 0 || !MenuTutorialManager.OnClickedButtonLock(info.UnlockButtonId))
            clicked();
    }

    /// <summary>What lessons point at.</summary>
    public GameObject? GetButtonObject(int button_id) =>
        button_id != BUTTON_CUSTOMIZE
            ? null
            : m_obj_button.ElementAtOrDefault(
                m_arg?.ButtonInfoList.FindIndex(static info => info.ButtonType == ButtonType.Customize) ?? -1
            );
}
