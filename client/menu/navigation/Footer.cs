/*
 * Shows the bar that the screen in front has asked for. A screen hands over a ChangeSelectInfo
 * through ChangeSelect, which keeps it as m_info, clears what the former screen left behind and
 * draws everything with UpdateView. Touches on the keys go straight to the actions in m_info, and
 * the same actions decide which keys are visible. Changes to hints, pale looks or greyed keys have
 * to come after ChangeSelect, since it resets them. The tabs share m_info for their callbacks and
 * for the question before leaving.
 */
namespace Tavrin.Client.Menu;

/// <summary>The bar at the bottom of every menu screen: tabs to everywhere, and above them what the screen in front offers.</summary>
public sealed partial class Footer : Component
{
    /// <summary>What the screen in front wants: its tab, and the keys of the back bar. A key without action isn't there.</summary>
    public sealed class ChangeSelectInfo(TopModeButtonType button_type)
    {
        public TopModeButtonType button_type = button_type;
        /// <summary>
        /// Read both when the bar is drawn and when a key is touched. A screen that sets or clears
        /// one of them later has to call UpdateView, or the key stays as it was drawn.
        /// </summary>
        public Action? on_back,
            on_execute,
            on_sub,
            on_sub_2,
            on_sub_3,
            on_sub_switch;
        public string text_execute = "",
            text_sub = "",
            text_sub_2 = "",
            text_sub_3 = "",
            text_sub_switch = "";

        /// <summary>What has to be open for that key, as a number of <see cref="Protocol.Definitions.Button"/>.</summary>
        public int lock_sub;
        /// <summary>
        /// The first runs as soon as a tab's menu is asked for, the second when the sheet stands.
        /// Going from one open menu to another asks for them again.
        /// </summary>
        public Action? on_open_sub_menu,
            on_opened_sub_menu;

        /// <summary>The device's back key goes home.</summary>
        public bool flag_esc_home;
        /// <summary>
        /// Null and an empty list both take the display of buffs away.
        /// </summary>
        public List<Buff.BuffInfo>? buff_list;
        public Action? on_buff_ended;

        /// <summary>Shown over the back bar.</summary>
        public GameObject? obj_info;
        /// <summary>
        /// Unless a screen sets this to false, taking over the footer stops the chat.
        /// </summary>
        public bool flag_stop_chat = true;

        /// <summary>Asked before the player leaves by the footer; it must answer once, whether to go on.</summary>
        public Action<Action<bool>>? prev_clicked_change_scene_button;
    }

    [SceneData]
    private GameObject m_obj_back_mode_plate = null!;

    [SceneData]
    private GameObject m_obj_back_mode_button_back = null!;

    [SceneData]
    private ButtonEx m_back_mode_button_execute = null!;

    [SceneData]
    private ButtonEx m_obj_back_mode_button_sub = null!;

    [SceneData]
    private ButtonEx m_obj_back_mode_button_sub_2 = null!;

    [SceneData]
    private ButtonEx m_obj_back_mode_button_sub_3 = null!;

    [SceneData]
    private ButtonEx m_obj_back_mode_button_sub_switch = null!;

    [SceneData]
    private TextTableText m_text_back_mode_execute = null!;

    [SceneData]
    private TextTableText m_text_back_mode_sub = null!;

    [SceneData]
    private TextTableText m_text_back_mode_sub_2 = null!;

    [SceneData]
    private TextTableText m_text_back_mode_sub_3 = null!;

    [SceneData]
    private TextTableText m_text_back_mode_sub_switch = null!;

    [SceneData]
    private GameObject m_obj_balloon = null!;

    [SceneData]
    private TextTableText m_text_balloon = null!;

    [SceneData]
    private RectTransform m_obj_info = null!;

    /// <summary>
    /// The place for a single Buff, which ShowBuffs makes, renews or removes.
    /// </summary>
    [SceneData]
    private RectTransform m_obj_buff = null!;
    /// <summary>
    /// Never null, so keys and properties work before the first screen has reported. It is replaced
    /// as a whole: nothing of the former screen's wishes carries over.
    /// </summary>
    private ChangeSelectInfo m_info = new(TopModeButtonType.Invalid);

    /// <summary>That of the screen in front.</summary>
    public TopModeButtonType Tab => m_info.button_type;

    /// <summary>
    /// Null while the footer's scene isn't in stock, so callers have to allow for that.
    /// </summary>
    public static Footer? GetFacade() => SceneStock.GetSceneObject(SceneID.Footer)?.FindFacade<Footer>();

    /// <summary>
    /// The chat lives in the footer's scene and is missing whenever that is.
    /// </summary>
    public static MenuChatTop? GetChatTop() => SceneStock.GetSceneObject(SceneID.Footer)?.FindFacade<MenuChatTop>();

    public static SceneRequest? AddScene() => SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.Footer);

    /// <summary>
    /// Takes the footer over for a new screen. The info is stored first because the drawing at the
    /// end reads it.
    /// </summary>
    public void ChangeSelect(ChangeSelectInfo info)
    {
        m_info = info;
        m_select_button_type = info.button_type;
        // The former screen's tab must not come back when its menu finishes closing.
        m_prev_select_button_type = TopModeButtonType.Invalid;
        m_animator.SetBool(FLAG_SUB_MENU, false); // a menu that is still open belongs to the screen before
        // From here on the keys get their plain state, so that a hint or a greyed key of the
        // former screen doesn't stay. The new screen sets its own after this call.
        BallooneText = "";
        ExecuteButtonInteractable = true;
        IsExecuteButtonPale = false;
        SubButtonInteractable = true;
        Sub2ButtonInteractable = true;
        Sub3ButtonInteractable = true;
        SubSwitchButtonInteractable = true;
        // Taking a child out lowers ChildCount, so the loop takes index 0 until none is left. The
        // objects are taken out, not destroyed.
        while (m_obj_info.ChildCount > 0)
            m_obj_info.GetChild(0).SetParent(null, keepWorldPlacement: false); // its owner still has it, and may give it back
        // With no info object, or one already destroyed, the place stays empty.
        if (info.obj_info.IsAlive())
            info.obj_info.Transform.SetParent(m_obj_info, keepWorldPlacement: false);
        if (info.flag_stop_chat)
            GetChatTop()?.StopChat();
        UpdateView();
    }

    /// <summary>
    /// Draws anew from m_info and the selected tab, and may be called as often as needed.
    /// </summary>
    public void UpdateView()
    {
        UpdateTopMode();
        UpdateBackMode();
    }

    public void Activate() => GameObject.SetActive(true);

    public void Inactivate() => GameObject.SetActive(false);

    /// <summary>A hint over the main key; hidden when empty.</summary>
    public string BallooneText
    {
        set
        {
            // The balloon is hidden together with its text. Null isn't allowed, since the length
            // is read.
            m_obj_balloon.SetActive(value.Length > 0);
            m_text_balloon.text = value;
        }
    }

    public bool ExecuteButtonInteractable
    {
        get => m_back_mode_button_execute.IsInteractable;
        // This really switches the key off, while IsExecuteButtonPale changes just its look and
        // lets touches through.
        set => SetInteractable(m_back_mode_button_execute, value);
    }

    /// <summary>It would refuse, and says why when it is touched.</summary>
    public bool IsExecuteButtonPale
    {
        set => MenuTutorialManager.LookOff(m_back_mode_button_execute.GameObject, value);
    }
    public bool SubButtonInteractable
    {
        set => SetInteractable(m_obj_back_mode_button_sub, value);
    }
    public bool Sub2ButtonInteractable
    {
        set => SetInteractable(m_obj_back_mode_button_sub_2, value);
    }
    public bool Sub3ButtonInteractable
    {
        set => SetInteractable(m_obj_back_mode_button_sub_3, value);
    }
    public bool SubSwitchButtonInteractable
    {
        set => SetInteractable(m_obj_back_mode_button_sub_switch, value);
    }

    /// <summary>The device's back key presses the main key.</summary>
    public bool ExecuteButtonInvokableOnESC
    {
        get => m_back_mode_button_execute.IsClickOnEscape;
        // UpdateBackMode sets this again at each UpdateView, so a value given by a screen lasts
        // until then. Key and touch display are switched together to agree.
        set
        {
            m_back_mode_button_execute.IsClickOnEscape = value;
            KeyTouch.Set(m_back_mode_button_execute.GameObject, value);
        }
    }
    public GameObject? GetButtonBack => m_obj_back_mode_button_back;
    public GameObject? GetButtonSub => m_obj_back_mode_button_sub.GameObject;

    /// <summary>
    /// A key that the scene lacks or that is already destroyed is passed over.
    /// </summary>
    private static void SetInteractable(ButtonEx? button, bool value)
    {
        if (button.IsAlive())
            button.IsInteractable = value;
    }

    /// <summary>
    /// Like the handlers below, it looks the action up at the moment of the touch, so it serves
    /// whatever screen is in front. Without an action nothing happens.
    /// </summary>
    public void OnClickButtonClose() => m_info.on_back?.Invoke();

    public void OnClickButtonExecute() => m_info.on_execute?.Invoke();

    public void OnClickButtonSub() => m_info.on_sub?.Invoke();

    public void OnClickButtonSub2() => m_info.on_sub_2?.Invoke();

    public void OnClickButtonSub3() => m_info.on_sub_3?.Invoke();

    public void OnClickButtonSubSwitch() => m_info.on_sub_switch?.Invoke();

    private void UpdateBackMode()
    {
        // The plate is shown if at least one of the six actions is set. A further key has to be
        // added to this pattern, or the plate would be missing when that key stands alone.
        bool has_any = m_info is not { on_back: null, on_execute: null, on_sub: null, on_sub_2: null, on_sub_3: null, on_sub_switch: null };
        m_obj_back_mode_plate.SetActive(has_any);
        m_obj_back_mode_button_back.SetActive(m_info.on_back is not null);
        Show(m_back_mode_button_execute, m_text_back_mode_execute, m_info.text_execute, m_info.on_execute);
        // Compares the text's name, so a main key with another label doesn't answer the device's
        // key, even where there is no way back.
        ExecuteButtonInvokableOnESC = m_info is { on_back: null, text_execute: "TEXT_ID_OK" }; // the only way on
        Show(m_obj_back_mode_button_sub, m_text_back_mode_sub, m_info.text_sub, m_info.on_sub);
        // Among the keys of the back bar, this one alone takes a lock from the info.
        MenuTutorialManager.UpdateViewLockObject(m_obj_back_mode_button_sub.OrNull()?.GameObject, m_info.lock_sub);
        Show(m_obj_back_mode_button_sub_2, m_text_back_mode_sub_2, m_info.text_sub_2, m_info.on_sub_2);
        Show(m_obj_back_mode_button_sub_3, m_text_back_mode_sub_3, m_info.text_sub_3, m_info.on_sub_3);
        Show(m_obj_back_mode_button_sub_switch, m_text_back_mode_sub_switch, m_info.text_sub_switch, m_info.on_sub_switch);
        ShowBuffs();

        // Visibility depends on the action and not on the text. The label is set on hidden keys
        // too, so no old text is left when one appears.
        static void Show(ButtonEx? button, TextTableText? label, string text, Action? action)
        {
            button.OrNull()?.GameObject.SetActive(action is not null);
            if (label.IsAlive())
                label.text = text;
        }
    }

    /// <summary>
    /// Keeps at most one Buff in its place: removed without a list, renewed if it is already there,
    /// and made otherwise. A redraw therefore doesn't pile them up.
    /// </summary>
    private void ShowBuffs()
    {
        Buff? shown = m_obj_buff.ChildCount > 0 ? m_obj_buff.GetChild(0).GetComponent<Buff>() : null;
        if (m_info.buff_list is not { Count: > 0 } buffs)
            Destroy(shown?.GameObject);
        else if (shown is not null)
            shown.ChangeInfo(buffs);
        else if (Buff.Instantiate(new Buff.Arg(buffs, m_obj_buff)) is { } made)
            made.OnEnded += () => m_info.on_buff_ended?.Invoke();
    }
}
