/*
 * Fills the tabs, the list of maps and the turning pictures of running events. SetupScroll ties
 * the list to the maps of m_select_tab, and UpdateView redraws badges, texts and pictures from the
 * manager's MapList, so a change of tab sets the field first and then calls both. SetupBanner
 * starts loading a picture for each running event, and those that arrive join m_sprite_list_banner
 * and are drawn at once. Time and flicks move the two picture indices; a tap on a picture goes
 * into its map through OnClickedSelectMap.
 */
using System.Numerics;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Button;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// Tabs, the list below them and the pictures above.
public sealed partial class MenuWorldSelectMap
{
    private const int BANNER_SECONDS = 5,
        TURN_LAYER = 1;
    /// <summary>
    /// The tab that each tab picture belongs to; Limited has two, at 2 and 3. UpdateView reads it
    /// by the picture's index, so it must be at least as long as m_image_tab.
    /// </summary>
    private static readonly TabType[] s_tabs = [TabType.Normal, TabType.Event, TabType.Limited, TabType.Limited];

    [SceneData]
    private ReuseScrollList m_scroll = null!;

    [SceneData]
    private RectTransform m_obj_parent = null!;

    [SceneData]
    private Image[] m_image_tab = [];

    /// <summary>Not selected, selected.</summary>
    [SceneData]
    private Sprite[] m_sprite_tab = [];

    [SceneData]
    private GameObject[] m_obj_tab = [];

    [SceneData]
    private GameObject[] m_obj_badge = [];

    [SceneData]
    private Label[] m_text_badge = [];

    [SceneData]
    private RectTransform m_obj_buff = null!;

    [SceneData]
    private GameObject m_obj_non_stage = null!;

    [SceneData]
    private TextTableText m_text_non_state = null!;

    // The last picture and the current one.
    [SceneData]
    private GameObject[] m_obj_banner = [];

    [SceneData]
    private ButtonEx[] m_button_banner = [];

    [SceneData]
    private Image[] m_image_banner = [];

    [SceneData]
    private Label[] m_text_event = [];

    [SceneData]
    private GameObject[] m_obj_event_plate = [];

    [SceneData]
    private GameObject m_obj_banner_page_on = null!;

    [SceneData]
    private GameObject m_obj_banner_page_off = null!;
    /// <summary>
    /// Index i here and in m_banner_map_list mean the same event, so both must be added to
    /// together. The default picture is the exception: it has a sprite and no map.
    /// </summary>
    private readonly List<Sprite> m_sprite_list_banner = [];
    private readonly List<RaceWorldMap> m_banner_map_list = [];
    /// <summary>
    /// The first is drawn in slot 0 and the second, the current picture, in slot 1; the turning
    /// animation plays over both.
    /// </summary>
    private int m_select_index_banner_prev,
        m_select_index_banner_next;
    private long m_change_banner_unixtime;

    /// <summary>
    /// Evaluated anew at each use, so it follows the manager's current list; a list not yet there
    /// counts as empty.
    /// </summary>
    private IEnumerable<RaceWorldMap> MapsOn(TabType tab) =>
        (m_manager?.MapList ?? []).Where(map => ConvertWorldTypeToWorldTabType(map.worldType) == tab);

    private IEnumerable<RaceWorldMap> MapsOnTab => MapsOn(m_select_tab);
    /// <summary>
    /// Only lines that are active now. The list reuses its lines, so a map scrolled out of sight
    /// may have no plate, and GetMapPlate then gives null.
    /// </summary>
    private IEnumerable<MenuWorldSelectMapPlate> Plates =>
        m_obj_parent
            .Children.Where(static line => line.GameObject.ActiveSelf)
            .Select(static line => line.GameObject.GetComponent<MenuWorldSelectMapPlate>())
            .OfType<MenuWorldSelectMapPlate>();

    private MenuWorldSelectMapPlate? GetMapPlate(int map_id) => Plates.FirstOrDefault(plate => plate.WorldMapId == map_id);

    private void SetupScroll()
    {
        // A copy, kept by the action below, so that line numbers and ItemCount go on matching even
        // if the manager's list is sorted or replaced. After such a change or a new tab this
        // method must run again to show it.
        List<RaceWorldMap> maps = [.. MapsOnTab];
        m_scroll.OnUpdateItemAction = (line, item) =>
        {
            if (item.GetComponent<MenuWorldSelectMapPlate>() is not { } plate)
                return;
            plate.ChangeInfo(maps[line]);
            plate.SetOnSelected(OnClickedSelectMap);
            plate.SetOnMission(OnClickedButtonMission);
        };
        m_scroll.ItemCount = maps.Count;
        // Calling this method loses the player's place in the list; OnNewHour saves and restores
        // it for that reason.
        m_scroll.ScrollPos = 1;
    }

    private void UpdateView()
    {
        if (m_manager?.MapList is null)
            return;
        bool is_locked = MenuTutorialManager.CheckButtonLock(WORLD_TAB_EVENT);
        for (int i = 0; i < m_image_tab.Length; i++)
        {
            // Index 1 is the selected look. Without a sprite the picture is switched off rather
            // than shown blank.
            Sprite? sprite = m_sprite_tab.ElementAtOrDefault(s_tabs[i] == m_select_tab ? 1 : 0);
            m_image_tab[i].Sprite = sprite;
            m_image_tab[i].GameObject.SetActive(sprite is not null);
            // A map that is new and also has a result counts once. The second picture of Limited,
            // at index 3, equals TabType.Num and so stays at 0, as do all while the event tab is
            // locked.
            int news =
                i < (int)TabType.Num && !is_locked
                    ? MapsOn((TabType)i)
                        .Count(static map => MenuWorldManager.IsNew(map) || MenuWorldManager.IsCanConfirmTimeAttackResult(map))
                    : 0;
            // The badge arrays may be shorter than the row of tab pictures, so each is checked for
            // itself.
            if (i < m_obj_badge.Length)
                m_obj_badge[i].SetActive(news >= 1);
            if (i < m_text_badge.Length)
                m_text_badge[i].Text = news.ToString();
        }
        m_obj_buff.ShowBuffs(m_manager.GetActiveBuffList(true));
        m_scroll.Refresh();
        m_obj_non_stage.SetActive(!MapsOnTab.Any());
        GetComponentInChildren<ListKeeper>(includeInactive: true)
            ?.Say(
                m_select_tab switch
                {
                    TabType.Event => "TEXT_ID_UI_KEEPER_FAIRS",
                    TabType.Limited => "TEXT_ID_UI_KEEPER_ERRANDS",
                    _ when MenuWorldManager.GetNextStage().name.Length == 0 => "TEXT_ID_UI_KEEPER_WORLD_WON",
                    _ => "TEXT_ID_UI_KEEPER_WORLD",
                }
            );
        m_text_non_state.text = m_select_tab == TabType.Limited ? "TEXT_ID_WORLD_NO_STAGE" : "TEXT_ID_WORLD_NO_MAP";
        if (m_select_tab == TabType.Event)
            KnowTheFair();
        UpdateViewBanner();
        MenuTutorialManager.UpdateViewLockObject(m_obj_tab.ElementAtOrDefault((int)TabType.Event), WORLD_TAB_EVENT);
        MenuTutorialManager.UpdateViewLockObject(m_obj_tab.ElementAtOrDefault((int)TabType.Limited), WORLD_TAB_LIMITED);
    }

    /// <summary>Who has seen the fair isn't told at home any more that it is open.</summary>
    private static void KnowTheFair()
    {
        // Takes the notices that lead to the event tab and that IsShow still lets through, and
        // notes each in the history. UpdateView calls this only while that tab is selected.
        CacheDataNotificationDialogHistory history = CacheDataHolder.NotificationDialogHistory;
        foreach (Banner notice in DataAsset.Get<BannerList>().List ?? [])
            if (
                notice.bannerType == Definitions.Banner.TYPE_NOTICE
                && notice.changeScene == Footer.GetSceneName(Footer.SceneNameType.WorldEvent)
                && history.IsShow(notice)
            )
            {
                history.Add(notice);
                history.Save(); // he may end the game here
            }
    }

    public void OnClickedButtonTab(int index)
    {
        var tab = (TabType)index;
        // The tab already shown is ruled out before IsLocked is asked, because IsLocked also tells
        // the player about the lock.
        if (m_manager is null || tab == m_select_tab || IsLocked(tab))
            return;
        // Has to be set before the two calls below, which both read it through MapsOnTab.
        m_select_tab = tab;
        SetupScroll();
        UpdateView();
    }

    // Pictures of what is on

    private void SetupBanner()
    {
        m_sprite_list_banner.Clear();
        m_banner_map_list.Clear();
        m_select_index_banner_prev = m_select_index_banner_next = 0;
        long now = m_change_banner_unixtime = TimeUtility.GetNowUnixTime();
        // Only limited-time types with both an opening and a closing time count; a time of 0 means
        // there is none and leaves the map out. Both end points are included.
        List<RaceWorldMap> running =
        [
            .. (m_manager!.MapList ?? []).Where(map =>
                map.worldType is >= WORLD_TYPE_EVENT and <= WORLD_TYPE_CONTINUOUS_LIMITED
                && MenuWorldManager.GetUnixtimeOpened(map) is not 0 and var opened
                && MenuWorldManager.GetUnixtimeClosed(map) is not 0 and var closed
                && opened <= now
                && now <= closed
            ),
        ];
        // Counted before the loads start, since an answer might come at once. With 3 events and
        // one failed picture it falls to 0 with 2 maps in the list, so no default is loaded; if
        // all 3 fail, the last answer loads it.
        int waiting = running.Count;
        if (waiting == 0)
            LoadDefaultBanner();
        foreach (RaceWorldMap map in running)
            MenuUtility.LoadWorldCreativeSprite(image: null, map.bannerId, sprite =>
            {
                if (IsDestroyed)
                    return;
                if (sprite.IsAlive())
                {
                    // Pictures stand in the order they arrive, which need not be that of the
                    // running list.
                    m_sprite_list_banner.Add(sprite);
                    m_banner_map_list.Add(map);
                    UpdateViewBanner();
                }
                // The countdown comes first in the condition, so that it happens for failed
                // pictures as well as good ones.
                if (--waiting == 0 && m_banner_map_list.Count == 0)
                    LoadDefaultBanner();
            });
    }

    private void LoadDefaultBanner() => MenuUtility.LoadWorldCreativeSprite(image: null, DefaultBannerName, sprite =>
        {
            if (IsDestroyed || !sprite.IsAlive())
                return;
            m_sprite_list_banner.Add(sprite);
            UpdateViewBanner();
        });

    private void UpdateViewBanner()
    {
        UpdateViewBannerImage(0, m_select_index_banner_prev);
        UpdateViewBannerImage(1, m_select_index_banner_next);
        MenuUtility.UpdateViewNavi(m_obj_banner_page_on, m_obj_banner_page_off, m_sprite_list_banner.Count, m_select_index_banner_next);
    }

    private void UpdateViewBannerImage(int slot, int index)
    {
        // Before the first picture arrives both slots are hidden; with a single one both indices
        // are 0 and both slots hold it.
        bool exists = index < m_sprite_list_banner.Count;
        m_obj_banner[slot].SetActive(exists);
        if (!exists)
            return;
        m_button_banner[slot].IsEnableFlick = true;
        m_image_banner[slot].Sprite = m_sprite_list_banner[index];
        // Null for the default picture, which has no entry in the map list. The period and its
        // plate are shown only when both times are known.
        RaceWorldMap? map = m_banner_map_list.ElementAtOrDefault(index);
        long opened = MenuWorldManager.GetUnixtimeOpened(map);
        long closed = MenuWorldManager.GetUnixtimeClosed(map);
        m_text_event[slot].ShowText(opened != 0 && closed != 0 ? MenuUtility.GetTextPeriod(opened, closed) : "");
        m_obj_event_plate[slot].SetActive(opened != 0 && closed != 0);
    }

    protected override void OnUpdate()
    {
        // The comparison is strict: after a turn at 100 the next comes at 106, not 105. A lone
        // default picture has no map and doesn't turn.
        if (m_banner_map_list.Count > 1 && TimeUtility.GetNowUnixTime() - m_change_banner_unixtime > BANNER_SECONDS)
            TurnBanner(1);
    }

    private void TurnBanner(int way)
    {
        int count = m_sprite_list_banner.Count;
        if (count < 2)
            return;
        m_animator!.Play(way > 0 ? "Banner_R" : "Banner_L", TURN_LAYER);
        m_select_index_banner_prev = m_select_index_banner_next;
        // Adding count keeps the left side from going negative: with 3 pictures, 0 and way -1 give
        // 2 % 3 = 2, while 2 and way 1 give 6 % 3 = 0.
        m_select_index_banner_next = (m_select_index_banner_next + way + count) % count;
        UpdateViewBanner();
        // Restarted by flicks as well, so a picture turned by hand stays its full time.
        m_change_banner_unixtime = TimeUtility.GetNowUnixTime();
    }

    public void OnFlickBanner(Vector2 way)
    {
        // Only flicks at least as wide as they are high count: (-5, 2) passes with 4 <= 25 and
        // goes to the next picture, (5, 2) to the last one, and (1, 4) is ignored with 16 > 1.
        if (way.Y * way.Y <= way.X * way.X)
            TurnBanner(way.X > 0 ? -1 : 1);
    }

    public void OnClickedButtonBanner()
    {
        if (m_banner_map_list.ElementAtOrDefault(m_select_index_banner_next) is not { } map)
            return;
        TabType tab = ConvertWorldTypeToWorldTabType(map.worldType);
        // Asked here too, because OnClickedButtonTab returns nothing and the map would otherwise
        // be entered although its tab stayed shut.
        if (IsLocked(tab))
            return;
        OnClickedButtonTab((int)tab);
        OnClickedSelectMap(map);
    }
}
