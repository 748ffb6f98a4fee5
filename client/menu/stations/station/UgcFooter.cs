/*
 * Runs the bar at the foot of the station screens: fixed keys for lists, map and own station, and
 * extra keys whose actions the screen in front supplies. A screen calls ChangeInfo, which fills
 * m_actions and shows the keys that have an action; OnClickedButton later looks the action up by
 * ButtonType. UpdateView sets badges and the result balloon and runs again when an event result
 * appears or ends. Other code can reach the bar through UgcFooterController, which the footer
 * enters at initialization and leaves when destroyed.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.UgcStationListContents;
using Button = Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

/// <summary>The bar below all screens of the stations, and the keys that the screen in front puts over it.</summary>
[SceneBehaviour]
public sealed class UgcFooter : Component
{
    /// <summary>
    /// The values are indices into m_actions and also arrive as plain numbers in
    /// OnClickedButton(int), so a new member in the middle shifts the keys. The members from
    /// SubBack up to Num have to be the extra keys, because ChangeInfo looks at that range as a
    /// whole.
    /// </summary>
    public enum ButtonType
    {
        Close,
        Mine,
        Favorite,
        Surge,
        Search,
        Map,
        SubBack,
        Sub1,
        Sub2,
        Sub3,
        SubSwitch,
        Sub,
        Num,
        Invalid,
    }

    /// <summary>
    /// Starts with Invalid at 0, so a badge object at index i belongs to member i + 1.
    /// </summary>
    public enum BadgeIndex
    {
        Invalid,
        MyStation,
        Favorite,
        Surge,
        Search,
        Map,
        Num,
    }

    [SceneData]
    private UgcStationListContents m_list_contents = null!;

    [SceneData]
    private UgcFooterController m_ugc_footer_controller = null!;

    [SceneData]
    private UgcStationDataStock m_ugc_station_data = null!;

    [SceneData]
    private Label m_close_text = null!;

    [SceneData]
    private GameObject m_obj_button_my_station = null!;

    [SceneData]
    private GameObject m_obj_button_map = null!;

    /// <summary>By <see cref="BadgeIndex"/>, without the first.</summary>
    [SceneData]
    private GameObject[] m_badge_display_off = [];

    [SceneData]
    private RectTransform m_obj_balloon_favorite = null!;

    [SceneData]
    private GameObject m_chat_display = null!,
        m_chat_badge_display = null!;

    [SceneData]
    private MenuChatTop m_chat_top = null!;

    [SceneData]
    private GameObject m_sub_plate_obj = null!;

    [SceneData]
    private ButtonEx m_sub_back_button = null!;

    [SceneData]
    private ButtonEx m_sub_button = null!;

    [SceneData]
    private Label m_sub_text = null!;

    [SceneData]
    private ButtonEx m_sub_1_button = null!;

    [SceneData]
    private Label m_sub_1_text = null!;

    [SceneData]
    private ButtonEx m_sub_2_button = null!;

    [SceneData]
    private Label m_sub_2_text = null!;

    [SceneData]
    private ButtonEx m_sub_3_button = null!;

    [SceneData]
    private Label m_sub_3_text = null!;

    [SceneData]
    private ButtonEx m_sub_switch_button = null!;

    [SceneData]
    private Label m_sub_switch_text = null!;
    /// <summary>
    /// Has 12 entries, one for each member before Num. Those from Mine to Map stay null, since
    /// OnClickedButton handles these keys itself.
    /// </summary>
    private readonly Action?[] m_actions = new Action?[(int)ButtonType.Num];
    private Balloon? m_balloon;
    /// <summary>
    /// What UpdateView last showed; OnUpdate compares it with the present state, so the view is
    /// rebuilt only on a change.
    /// </summary>
    private bool m_has_result;

    private static bool HasResult => CacheDataHolder.UgcStationNoticeEvent.HasInResultEvent(TimeUtility.GetNowUnixTime());

    public static SceneRequest? AddScene() => SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.UgcFooter);

    public static UgcFooter? GetFacade() => SceneStock.GetSceneObject(SceneID.UgcFooter)?.FindFacade<UgcFooter>();

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene_obj, object?[] arg)
    {
        // Registered first, then all keys are emptied until a screen brings its own.
        m_ugc_footer_controller.SetTarget(this);
        ChangeInfo(null);
    }

    /// <summary>An event can end while the map stands open.</summary>
    protected override void OnUpdate()
    {
        if (HasResult != m_has_result)
            UpdateView();
    }

    protected override void OnDestroyed() => m_ugc_footer_controller.ResetTarget(this);

    /// <summary>
    /// Replaces the whole set of keys: whatever the caller leaves out is null and hides the key of
    /// the screen before. A screen therefore has to name all its keys in one call.
    /// </summary>
    public void ChangeInfo(
        Action? on_close,
        Action? on_sub_back = null,
        Action? on_sub = null,
        string sub_text = "",
        Action? on_sub_1 = null,
        string sub_1_text = "",
        Action? on_sub_2 = null,
        string sub_2_text = "",
        Action? on_sub_3 = null,
        string sub_3_text = "",
        Action? on_sub_switch = null,
        string sub_switch_text = ""
    )
    {
        m_actions[(int)ButtonType.Close] = on_close;
        // The label says home if there is no second back key and either the way back is the Pitbox
        // or the scene in front isn't UgcStationMain. At UgcStationMain with another BackSceneId
        // it says back. Only the label is decided here; what the key does is on_close.
        bool leads_home =
            on_sub_back is null // else both keys lead one screen back
            && (UgcUtility.BackSceneId == SceneID.Pitbox || SceneStock.GetActiveSceneObject()?.SceneID != SceneID.UgcStationMain);
        m_close_text.Text = TextTable.GetText(leads_home ? "TEXT_ID_HOME" : "TEXT_ID_UI_BACK");
        Set(ButtonType.SubBack, m_sub_back_button, label: null, on_sub_back, text: "");
        Set(ButtonType.Sub1, m_sub_1_button, m_sub_1_text, on_sub_1, sub_1_text);
        Set(ButtonType.Sub2, m_sub_2_button, m_sub_2_text, on_sub_2, sub_2_text);
        Set(ButtonType.Sub3, m_sub_3_button, m_sub_3_text, on_sub_3, sub_3_text);
        Set(ButtonType.SubSwitch, m_sub_switch_button, m_sub_switch_text, on_sub_switch, sub_switch_text);
        Set(ButtonType.Sub, m_sub_button, m_sub_text, on_sub, sub_text);
        // The plate behind the extra keys is needed as soon as one entry from SubBack (6) to Sub
        // (11) has an action.
        m_sub_plate_obj.SetActive(Array.Exists(m_actions[(int)ButtonType.SubBack..], static action => action is not null));
        UpdateView();

        void Set(ButtonType type, ButtonEx button, Label? label, Action? action, string text)
        {
            m_actions[(int)type] = action;
            button.GameObject.SetActive(action is not null);
            // SubBack comes without a label, so there may be none to write to.
            if (label.IsAlive())
                label.Text = text;
        }
    }

    public void UpdateView()
    {
        m_obj_button_my_station.SetActive(m_ugc_station_data.HasMyStation);
        var badges = Footer.BadgeManager.GetInstance();
        // Read once, so that the badge, the balloon and the comparison in OnUpdate rest on the
        // same moment.
        m_has_result = HasResult;
        // Index 0 is MyStation, 1 Favorite and 2 Surge, which lights up for a challenge or a stamp
        // rally. Search and Map fall to the default and stay inactive.
        for (int i = 0; i < m_badge_display_off.Length; i++)
            m_badge_display_off[i]
                .SetActive(
                    (BadgeIndex)(i + 1) switch
                    {
                        BadgeIndex.MyStation => Footer.BadgeManager.CheckBadgeFlagActive(
                            badges.GetBadgeData(
                                Button.FOOTER_GREAT_PRIZE_UGC_MY_STATION,
                                Protocol.Definitions.Badge.UGC_MY_STATION_BBS_LAST_ID,
                                0
                            ),
                            out _
                        ),
                        BadgeIndex.Favorite => m_has_result,
                        BadgeIndex.Surge => IsDisplayBadge(ContentType.Challenge) || IsDisplayBadge(ContentType.StampRally),
                        _ => false,
                    }
                );
        // The balloon goes with the result. As this method runs with every ChangeInfo, the null
        // check keeps a second balloon from being laid over the first; when there is no info for
        // one, the next call tries again.
        if (!m_has_result)
            EngineObject.Destroy(m_balloon.OrNull()?.GameObject);
        else if (
            m_balloon == null
            && Footer.BadgeManager.CreateBalloonInfo(Footer.BadgeManager.CreateBalloonInfoTimeAttackResult(Button.UGC_FOOTER_HOME_STATION))
                is { } info
        )
            m_balloon = Balloon.Instantiate(new Balloon.Arg([info], m_obj_balloon_favorite));
    }

    public void Activate() => GameObject.SetActive(true);

    public void Inactivate() => GameObject.SetActive(false);

    public void ActivateChat() => m_chat_display.SetActive(true);

    public void InactivateChat() => m_chat_display.SetActive(false);

    public void ActivateChatBadge() => m_chat_badge_display.SetActive(true);

    public void InactivateChatBadge() => m_chat_badge_display.SetActive(false);

    /// <summary>What is said at the current station. Its screen brings new posts: the strip needn't ask as well.</summary>
    public void StartChat()
    {
        // The strip can be started again while it is running, so the former chat is stopped first.
        m_chat_top.StopChat();
        m_chat_top.StartUgcStationChat(m_ugc_station_data, _ => m_chat_top.StopPolling());
    }

    public void StopChat() => m_chat_top.StopChat();

    public void UpdateViewChatPost(List<ChatPost> chat_post_list) => m_chat_top.UpdateViewChatPlate(chat_post_list);

    public GameObject? GetButtonObject(int button_id) =>
        button_id switch
        {
            Button.FUNC_BACK => m_sub_back_button.GameObject,
            Button.UGC_FOOTER_MAP => m_obj_button_map,
            Button.UGC_FOOTER_MY_STATION => m_obj_button_my_station,
            _ => null,
        };

    public void OnClickedButton(int tab_type_button_value) => OnClickedButton((ButtonType)tab_type_button_value);

    public void OnClickedButton(ButtonType tab_type)
    {
        // Without an active scene there is nothing to lead away from, so the press is dropped
        // without a sound.
        if (SceneStock.GetActiveSceneObject() is null)
            return;
        switch (tab_type)
        {
            case ButtonType.Close:
                // The lists lie over the screen and are closed first; the screen's own action
                // follows if it has one.
                CloseLists();
                m_actions[(int)ButtonType.Close]?.Invoke();
                break;
            case ButtonType.Mine:
                if (!m_ugc_station_data.HasMyStation)
                    return;
                CloseLists();
                // If the player is already at his own station, closing the lists is enough. This
                // way out skips the sound at the end, as does the one for a missing station.
                if (SceneStock.Contains(SceneID.UgcStationMain) && m_ugc_station_data.CurrentIsMyStation)
                    return;
                m_ugc_station_data.SelectMyStation();
                UgcStationMain.ChangeScene(m_ugc_station_data.MyStationId);
                break;
            case ButtonType.Favorite:
                Toggle(ListGroup.Type.FavoriteGroup, is_banner_view: false);
                break;
            case ButtonType.Surge:
                // Whatever was selected before, the group begins with its first page.
                if (UgcStationList.GetFacade() is null)
                    m_list_contents.SelectContentType = ContentType.Official;
                Toggle(ListGroup.Type.SurgeGroup, is_banner_view: true);
                break;
            case ButtonType.Search:
                Toggle(ListGroup.Type.SearchGroup, is_banner_view: true);
                break;
            case ButtonType.Map:
                GoToMap();
                break;
            default:
                // The cast to uint turns a negative number into a very large one, so a single
                // comparison rejects -1 as well as Num and Invalid. A key without an action still
                // makes its sound.
                if ((uint)tab_type < m_actions.Length)
                    m_actions[(int)tab_type]?.Invoke();
                break;
        }
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
    }

    private static void CloseLists()
    {
        UgcStationList.GetFacade()?.CloseScene();
        UgcOfficialStationList.GetFacade()?.CloseScene();
    }

    /// <summary>
    /// Opens the list when there is none, closes it when its own group is pressed again, and
    /// otherwise switches the open list to the group. is_banner_view matters only for the last
    /// case.
    /// </summary>
    private void Toggle(ListGroup.Type group, bool is_banner_view)
    {
        UgcOfficialStationList.GetFacade()?.CloseScene();
        if (UgcStationList.GetFacade() is not { } list)
            UgcStationList.AddSceneAsSearch(group);
        else if (m_list_contents.SelectGroupType == group && m_list_contents.SelectContentType != ContentType.Map)
            list.CloseScene();
        else
        {
            m_list_contents.SelectGroupType = group;
            // Map is not a page of the group, so it is replaced by the group's default. That is
            // also why a press on the same group doesn't close the list while Map is selected.
            if (m_list_contents.SelectContentType == ContentType.Map)
                m_list_contents.SelectContentType = m_list_contents.GetDefaultContentType(group);
            list.ExtendList(is_animating: true, is_banner_view);
        }
    }

    private static void GoToMap()
    {
        UgcOfficialStationList.GetFacade()?.CloseScene();
        // Fetched before it is closed, because the last branch has to know whether a list was
        // open. On the map, the first press only closes the list; a press without a list goes to
        // the nearest visible symbol.
        var list = UgcStationList.GetFacade();
        list?.CloseScene();
        // Away from the map, the way leads to the station visited last, or to symbol 0 without
        // local data.
        if (UgcMap.GetFacade() is not { } map)
            UgcMap.ChangeSceneToStation(LocalData.GetInstance()?.LastVisitedStationSymbolId ?? 0);
        else if (list is null)
            map.SelectNearestVisibleSymbol();
    }
}

/// <summary>Passes on to the footer that stands at the moment; between screens there is none.</summary>
public sealed class UgcFooterController : DataAsset
{
    /// <summary>
    /// Null while no footer stands; the calls below then do nothing, and GetButtonObject returns
    /// null.
    /// </summary>
    private UgcFooter? m_ugc_footer;

    public void SetTarget(UgcFooter footer) => m_ugc_footer = footer;

    public void ResetTarget(UgcFooter footer)
    {
        // A new footer may have registered before the old one is destroyed. The comparison keeps
        // the old one from removing its successor.
        if (m_ugc_footer == footer)
            m_ugc_footer = null;
    }

    /// <summary>
    /// Passes on the close action alone, so all extra keys are cleared by the footer's defaults.
    /// </summary>
    public void ChangeInfo(Action? on_close) => m_ugc_footer.OrNull()?.ChangeInfo(on_close);

    public void UpdateView() => m_ugc_footer.OrNull()?.UpdateView();

    public void Activate() => m_ugc_footer.OrNull()?.Activate();

    public void Inactivate() => m_ugc_footer.OrNull()?.Inactivate();

    public void ActivateChat() => m_ugc_footer.OrNull()?.ActivateChat();

    public void InactivateChat() => m_ugc_footer.OrNull()?.InactivateChat();

    public void ActivateChatBadge() => m_ugc_footer.OrNull()?.ActivateChatBadge();

    public void InactivateChatBadge() => m_ugc_footer.OrNull()?.InactivateChatBadge();

    public void StartChat() => m_ugc_footer.OrNull()?.StartChat();

    public void StopChat() => m_ugc_footer.OrNull()?.StopChat();

    public void UpdateViewChatPost(List<ChatPost> chat_post_list) => m_ugc_footer.OrNull()?.UpdateViewChatPost(chat_post_list);

    /// <summary>
    /// Gives out just the map and back keys; for the own station's key the answer is null, though
    /// the footer itself knows it.
    /// </summary>
    public GameObject? GetButtonObject(int button_id) =>
        button_id is Button.UGC_FOOTER_MAP or Button.FUNC_BACK ? m_ugc_footer.OrNull()?.GetButtonObject(button_id) : null;
}
