/*
 * Runs the row of tabs and the sheet of entries that opens above it. A touched tab either leaves
 * for its screen at once or opens its menu, where a touched entry leaves; both ways meet in Leave,
 * which lets the screen in front ask the player first and then changes the scene by link name. The
 * selected tab, the tab to return to and the animator's flag are shared by these steps, and
 * ChangeSelect sets them anew for a new screen. After a change of selection UpdateView has to run,
 * because UpdateTopMode draws the tabs, entries, badges and locks from those fields.
 */
using static Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

// The six tabs. Home and the draws open at once, the others open a menu of entries.
public sealed partial class Footer
{
    /// <summary>
    /// The order is shared by s_titles, s_entries and the lists of tab objects in the scene, which
    /// are indexed by these values. The button number of a tab is its value plus 1, so Machine,
    /// with value 3, is button 4.
    /// </summary>
    public enum TopModeButtonType
    {
        Home,
        GrandPrix,
        Race,
        Machine,
        Gasha,
        Shop,
        Num,
        Invalid,
    }

    /// <summary>
    /// ButtonId is what locks and the tutorial know the entry by, Link is a text from
    /// SceneNameList, and Glyph has to be one of s_glyphs.
    /// </summary>
    private sealed record Entry(string TextId, int ButtonId, string Link, string NoteId, string Glyph);

    /// <summary>
    /// The flag tells the animator where to go; the two states tell how far it has come. Code that
    /// needs the menu to stand or to be gone waits for the state, not the flag.
    /// </summary>
    private const string FLAG_SUB_MENU = "FlagSubMenu",
        STATE_IN = "CM_Footer_SubIn",
        STATE_OUT = "CM_Footer_SubOut";

    /// <summary>
    /// The height of the sheet without entries, and what each row of two adds to it.
    /// </summary>
    private const float SHEET_HEAD = 132,
        SHEET_ROW = 148;

    private static readonly string[] s_titles =
    [
        "TEXT_ID_HOME",
        "TEXT_ID_GRAND_PRIX",
        "TEXT_ID_RACE",
        "TEXT_ID_MACHINE",
        "TEXT_ID_GASHA",
        "TEXT_ID_SHOP",
    ];

    /// <summary>
    /// One row for each tab. An empty row means that the tab leaves at once, and its link then has
    /// to be named in Leave. The position in a row is also the index of the button in the scene and
    /// the number its click passes.
    /// </summary>
    private static readonly Entry[][] s_entries =
    [
        [],
        [
            new("TEXT_ID_OFFICIAL_CUP", FOOTER_GREAT_PRIZE_OFFICIAL_CUP, "season_cup", "TEXT_ID_UI_MENU_CUP", "cup"),
            new("TEXT_ID_WORLD", FOOTER_GREAT_PRIZE_WORLD, "world", "TEXT_ID_UI_MENU_WORLD", "globe"),
            new("TEXT_ID_PVP_TITLE", FOOTER_GREAT_PRIZE_PVP, "pvp_course", "TEXT_ID_UI_MENU_PVP", "bolt"),
            new("TEXT_ID_UGC_TITLE", FOOTER_GREAT_PRIZE_UGC, "ugc_map", "TEXT_ID_UI_MENU_STATIONS", "pin"),
            new("TEXT_ID_UGC_MY_STATION", FOOTER_GREAT_PRIZE_UGC_MY_STATION, "ugc_mystation", "TEXT_ID_UI_MENU_MY_STATION", "user"),
            new(
                "TEXT_ID_UGC_HOME_STATION",
                FOOTER_GREAT_PRIZE_UGC_HOME_STATION,
                "ugc_home_station",
                "TEXT_ID_UI_MENU_HOME_STATION",
                "home"
            ),
        ],
        [
            new("TEXT_ID_UI_USER_CUPS", FOOTER_RACE_USER_CUP, "user_cup", "TEXT_ID_UI_MENU_CUPS", "cup"),
            new("TEXT_ID_COURSE_EDIT", FOOTER_RACE_COURSE_EDIT, "course_edit", "TEXT_ID_UI_MENU_COURSES", "wrench"),
            new("TEXT_ID_FRIEND_MATCH", FOOTER_RACE_EVERYONE, "friend_match", "TEXT_ID_UI_MENU_FRIENDS", "race"),
            new("TEXT_ID_TEAM", FOOTER_RACE_TEAM, "team", "TEXT_ID_UI_MENU_TEAM", "team"),
        ],
        [
            new("TEXT_ID_MACHINE_SETTING", FOOTER_MACHINE_SETTING, "setting", "TEXT_ID_UI_MENU_TUNE_UP", "wrench"),
            new("TEXT_ID_DRESSUP", FOOTER_MACHINE_DRESS_UP, "dress_up", "TEXT_ID_UI_MENU_DRESS_UP", "star"),
            new("TEXT_ID_ITEM_LIST", FOOTER_MACHINE_ITEM_LIST, "itemlist", "TEXT_ID_UI_MENU_ITEMS", "list"),
            new("TEXT_ID_WORKSHOP", FOOTER_MACHINE_WORKSHOP, "workshop", "TEXT_ID_UI_MENU_WORKSHOP", "options"),
            new("TEXT_ID_DIAGNOSE", FOOTER_MACHINE_DIAGNOSE, "labo", "TEXT_ID_UI_MENU_DIAGNOSE", "chart"),
        ],
        [],
        [
            new("TEXT_ID_EXCHANGE_SHOP", FOOTER_SHOP_EXCHANGE_SHOP, "exchange_shop", "TEXT_ID_UI_MENU_EXCHANGE", "swap"),
            new("TEXT_ID_SHOP", FOOTER_SHOP_ITEM_SHOP, "shop", "TEXT_ID_UI_MENU_SHOP", "shop"),
        ],
    ];

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private GameObject m_obj_top_mode_base = null!;

    /// <summary>The place of the tabs below the back bar; they themselves lie in front of the open menu.</summary>
    [SceneData]
    private GameObject m_obj_top_mode_room = null!;

    /// <summary>
    /// The look of a tab that isn't selected. It shares its index with m_obj_top_mode_select, and
    /// UpdateTopMode shows one of the two.
    /// </summary>
    [SceneData]
    private List<GameObject?> m_obj_top_mode_button = [];

    [SceneData]
    private List<GameObject?> m_obj_top_mode_select = [];

    [SceneData]
    private TextTableText m_text_top_mode_menu = null!;

    /// <summary>
    /// The places for entries in the sheet. The lists of texts, notes and pictures below go by the
    /// same index, but may be shorter or have gaps.
    /// </summary>
    [SceneData]
    private List<GameObject?> m_obj_top_mode_menu_button = [];

    [SceneData]
    private List<TextTableText?> m_text_top_mode_menu_text = [];

    [SceneData]
    private List<Label?> m_text_top_mode_menu_note = [];

    [SceneData]
    private List<UIImageContainer?> m_image_top_mode_menu = [];

    [SceneData]
    private RectTransform m_obj_top_mode_sheet = null!;
    /// <summary>
    /// The first is the tab that is drawn, which differs from the screen's own while another menu
    /// is open. The second keeps the tab to return to when that menu closes; Invalid means that
    /// there is nothing to return to.
    /// </summary>
    private TopModeButtonType m_select_button_type = TopModeButtonType.Invalid,
        m_prev_select_button_type = TopModeButtonType.Invalid;
    /// <summary>
    /// The entry last chosen, 0 for a tab without menu. ChangeSelect leaves it alone, so the next
    /// screen can still find out which entry led to it.
    /// </summary>
    private int m_select_sub_menu_index = -1;

    /// <summary>
    /// Num and Invalid lie beyond the table and give an empty row, so callers need no test of their
    /// own.
    /// </summary>
    private Entry[] Entries => m_select_button_type < TopModeButtonType.Num ? s_entries[(int)m_select_button_type] : [];
    /// <summary>
    /// True from the moment the menu is asked to open, and false as soon as it is asked to close,
    /// while the sheet may still be moving.
    /// </summary>
    internal bool IsSubMenuOpening => m_animator.GetBool(FLAG_SUB_MENU);

    /// <summary>The menu stands: entries can be chosen.</summary>
    private bool IsSubMenuOpen =>
        m_animator.GetState(0) is var state && state.NameHash == Animator.Hash(STATE_IN) && state.NormalizedTime >= 1;

    public void OnClickButtonTopMode(int tab)
    {
        // The range is tested first, since the lock and the table both go by the number. A locked
        // tab ends here.
        if (tab is < 0 or >= (int)TopModeButtonType.Num || MenuTutorialManager.OnClickedButtonLock(tab + 1))
            return;
        // Home and Gasha have empty rows. For the others, a second touch on the open tab closes
        // its menu, and a touch on another tab changes the contents while the sheet stays up.
        if (s_entries[tab].Length == 0)
            Leave((TopModeButtonType)tab, 0, from_sub_menu: false);
        else if ((int)m_select_button_type == tab && IsSubMenuOpening)
            OnClickButtonTopModeCloseMenu();
        else
            OpenSubMenu((TopModeButtonType)tab);
    }

    private void OpenSubMenu(TopModeButtonType tab)
    {
        m_animator.SetBool(FLAG_SUB_MENU, true);
        // Kept just for the first menu. From a Home screen, opening Race notes Home; going on to
        // Machine leaves that note, so closing returns to Home and not to Race.
        if (m_prev_select_button_type == TopModeButtonType.Invalid)
            m_prev_select_button_type = m_select_button_type;
        m_select_button_type = tab;
        m_info.on_open_sub_menu?.Invoke();
        // The callback reads m_info again when the animation is done, so it reaches the screen
        // that is in front by then.
        if (m_info.on_opened_sub_menu is not null)
            MenuUtility.WaitAnimation(m_animator, STATE_IN, 0, () => m_info.on_opened_sub_menu?.Invoke());
        UpdateView();
    }

    public void OnClickButtonTopModeMenu(int entry)
    {
        // A touch while the sheet is still moving is dropped. The entry is checked against the row
        // before its ButtonId is read.
        if (!IsSubMenuOpen || entry < 0 || entry >= Entries.Length || MenuTutorialManager.OnClickedButtonLock(Entries[entry].ButtonId))
            return;
        Leave(m_select_button_type, entry, from_sub_menu: true);
    }

    /// <summary>The player could go home at once. No lesson needs him here, and the screen has nothing to ask him before, nor a form that he
    /// fills in.</summary>
    public bool IsWayHomeFree =>
        m_info is { prev_clicked_change_scene_button: null, on_execute: null }
        && MenuTutorialManager.GetActiveTutorialId() < 1
        && GetButtonObject(FOOTER_HOME)?.GetComponent<ButtonEx>()?.IsClickable() == true;

    /// <summary>What the screen may ask the player before he goes elsewhere: it answers whether he goes.</summary>
    public Action<Action<bool>>? WhatToAsk => m_info.prev_clicked_change_scene_button;

    /// <summary>The screen may first ask the player.</summary>
    private void Leave(TopModeButtonType tab, int entry, bool from_sub_menu)
    {
        // Kept for a refusal. The answer may come much later, from a dialog, so Go works with
        // these copies and with its parameters, not with what the fields and the button say by
        // then.
        TopModeButtonType old_tab = m_select_button_type;
        int old_entry = m_select_sub_menu_index;
        bool goes_back = ButtonEx.IsGoingBack;
        // Set before the question, but not drawn until it is answered. A refusal has to put both
        // back.
        m_select_button_type = tab;
        m_select_sub_menu_index = entry;
        if (m_info.prev_clicked_change_scene_button is { } ask)
            ask(Go);
        else
            Go(true);

        void Go(bool goes)
        {
            if (goes)
            {
                // Home and Gasha need their own arms because their rows are empty and have no
                // entry 0. GrandPrix with entry 1 gives "world".
                string link = tab switch
                {
                    TopModeButtonType.Home => "pitbox",
                    TopModeButtonType.Gasha => "lottery",
                    _ => s_entries[(int)tab][entry].Link,
                };
                if (goes_back)
                    SoundUtility.PlayMenuSE_TAPCANCEL(); // the first answer counts, also after the screen has asked
                MenuMissionManager.ForgetFirstSteps(); // he goes where he wants to be, and home has a mark for them
                // The sound of a decision is played just when ChangeScene accepts the link.
                if (ChangeScene(link))
                    SoundUtility.PlayMenuSE_NORMALDECIDE();
                if (m_animator.IsAlive())
                    m_animator.SetBool(FLAG_SUB_MENU, false);
                // The new tab is now the real one. A close that is still waiting for its animation
                // would otherwise bring the former tab back.
                m_prev_select_button_type = TopModeButtonType.Invalid;
                UpdateView();
                return;
            }
            // After a refusal from the menu, the sheet closes too, and its end restores the
            // screen's own tab. After a touch on Home or Gasha, an open menu stays as it was.
            m_select_button_type = old_tab;
            m_select_sub_menu_index = old_entry;
            if (from_sub_menu)
                OnClickButtonTopModeCloseMenu();
        }
    }

    public void OnClickButtonTopModeCloseMenu()
    {
        // Both tests are needed. The state alone may still say open just after a close was asked
        // for, and the flag alone is already set while the sheet is coming in.
        if (!IsSubMenuOpen || !IsSubMenuOpening)
            return;
        m_animator.SetBool(FLAG_SUB_MENU, false);
        // The former tab is put back when the sheet is gone, so its entries don't change before
        // the player's eyes.
        MenuUtility.WaitAnimation(m_animator, STATE_OUT, 0, () =>
        {
            // The footer may have been destroyed during the animation.
            if (IsDestroyed)
                return;
            // ChangeSelect clears the note, so a screen that came in meanwhile keeps its tab.
            if (m_prev_select_button_type != TopModeButtonType.Invalid)
                m_select_button_type = m_prev_select_button_type;
            m_prev_select_button_type = TopModeButtonType.Invalid;
            UpdateView();
        });
    }

    /// <summary>
    /// The number is the position in the GrandPrix row, so 0 is "season_cup" and 2 is "pvp_course".
    /// Moving an entry changes what callers are asking for.
    /// </summary>
    public bool IsOnClickedGrandPrixButton(int entry) =>
        m_select_button_type == TopModeButtonType.GrandPrix && m_select_sub_menu_index == entry;

    private void UpdateTopMode()
    {
        bool is_shown = m_select_button_type != TopModeButtonType.Invalid;
        m_obj_top_mode_base.SetActive(is_shown);
        m_obj_top_mode_room.SetActive(is_shown);
        if (!is_shown)
            return;
        int tab = (int)m_select_button_type;
        // The selected tab hides its plain button here and shows its selected one below. Gaps in
        // the lists are passed over.
        for (int i = 0; i < m_obj_top_mode_button.Count; i++)
            m_obj_top_mode_button[i].OrNull()?.SetActive(i != tab);
        for (int i = 0; i < m_obj_top_mode_select.Count; i++)
            m_obj_top_mode_select[i].OrNull()?.SetActive(i == tab);
        // Gifts and missions keep the home tab. Where a back key is shown, it answers the device's.
        foreach (List<GameObject?> keys in (List<GameObject?>[])[m_obj_top_mode_button, m_obj_top_mode_select])
            if (keys.FirstOrDefault()?.GetComponent<ButtonEx>() is { } home)
                home.IsClickOnEscape = m_info is { flag_esc_home: true, on_back: null };
        if (Entries.Length > 0) // else an open sheet keeps what it shows while the next screen is made ready
        {
            m_text_top_mode_menu.text = s_titles[tab];
            for (int i = 0; i < m_obj_top_mode_menu_button.Count; i++)
                ShowEntry(i);
            FitSheet();
        }
        UpdateBadges();
        // The row and the places in the scene may differ in number, so the loop ends with the
        // shorter one.
        for (int i = 0; i < Entries.Length && i < m_obj_top_mode_menu_button.Count; i++)
            MenuTutorialManager.UpdateViewLockObject(m_obj_top_mode_menu_button[i], Entries[i].ButtonId);
        for (int i = 0; i < m_obj_top_mode_button.Count; i++)
            MenuTutorialManager.UpdateViewLockObject(m_obj_top_mode_button[i], i + 1);
    }

    /// <summary>As high as its entries need, two in a row.</summary>
    private void FitSheet()
    {
        // Counts the places that ShowEntry has just left active, so it has to run after it. Adding
        // 1 before halving rounds up: five entries need 3 rows and a height of 132 + 3 * 148 =
        // 576. With none active the height stays.
        int rows = (m_obj_top_mode_menu_button.Count(static entry => entry is { ActiveSelf: true }) + 1) / 2;
        if (rows > 0)
            m_obj_top_mode_sheet.SetHeight(SHEET_HEAD + rows * SHEET_ROW);
    }

    private void ShowEntry(int index)
    {
        // An entry that isn't there leaves a gap instead of moving the later ones up, so the index
        // of a button still fits s_entries when it is touched. Before the user's data has arrived,
        // both stations count as missing.
        Entry? entry = index < Entries.Length && IsThere(Entries[index].ButtonId) ? Entries[index] : null;
        m_obj_top_mode_menu_button[index].OrNull()?.SetActive(entry is not null);
        if (entry is null)
            return;
        if (index < m_text_top_mode_menu_text.Count && m_text_top_mode_menu_text[index] is { } text)
            text.text = entry.TextId;
        if (index < m_text_top_mode_menu_note.Count && m_text_top_mode_menu_note[index] is { } note)
            note.Text = entry.NoteId;
        // A glyph missing from s_glyphs would give -1, so a new one has to be added there at the
        // position of its picture.
        if (index < m_image_top_mode_menu.Count && m_image_top_mode_menu[index] is { } picture)
            picture.Index = Array.IndexOf(s_glyphs, entry.Glyph);
    }

    /// <summary>In the order of the pictures in the scene.</summary>
    private static readonly string[] s_glyphs =
    [
        "cup",
        "globe",
        "bolt",
        "pin",
        "user",
        "home",
        "wrench",
        "race",
        "team",
        "star",
        "list",
        "options",
        "chart",
        "swap",
        "shop",
    ];

    /// <summary>Stations that the player doesn't have can't be visited.</summary>
    private static bool IsThere(int button_id) =>
        button_id switch
        {
            FOOTER_GREAT_PRIZE_UGC_MY_STATION => UserDataHolder.UserInfo.Body?.myStationId > 0,
            FOOTER_GREAT_PRIZE_UGC_HOME_STATION => UserDataHolder.UserInfo.Body?.regularStationId > 0,
            _ => true,
        };

    /// <summary>What the tutorial points at.</summary>
    public GameObject? GetButtonObject(int button_id)
    {
        // A tab has two objects, and the one now active is returned, or null if neither is. Button
        // numbers begin at 1, the lists at 0.
        if (button_id is >= FOOTER_HOME and <= FOOTER_SHOP)
            return new[] { m_obj_top_mode_select, m_obj_top_mode_button }
                .Select(list => button_id - 1 < list.Count ? list[button_id - 1].OrNull() : null)
                .FirstOrDefault(shown => shown is { ActiveSelf: true });
        // These keys are returned whether they are visible or not. Four numbers share the main
        // key, since screens give it different tasks.
        switch (button_id)
        {
            case FUNC_BACK:
                return m_obj_back_mode_button_back;
            case FUNC_PARTS_SETTING:
                return m_obj_back_mode_button_sub_2.GameObject;
            case FUNC_PARTS_OPENED or FUNC_SETTING_DECISION or FUNC_CUSTOMIZE or FUNC_STRENGTHEN:
                return m_back_mode_button_execute.GameObject;
        }
        // Looks just in the row of the selected tab, so the menu has to be on that tab first. Not
        // found is -1, which as uint is larger than the count and gives null.
        int entry = Array.FindIndex(Entries, entry => entry.ButtonId == button_id);
        return (uint)entry < m_obj_top_mode_menu_button.Count ? m_obj_top_mode_menu_button[entry] : null;
    }
}
