/*
 * Shows the banners that are on now, in tabs, and fetches a new list when one of them ends.
 * UpdateView redraws the whole scene from m_banner_list and m_select_tab, so opening, tab clicks
 * and fresh answers set those and then call it. It also works out m_next_end, which OnUpdate
 * watches. Plates are reused from one redraw to the next, and the notification history decides
 * which banners carry the new mark. The footers are hidden while the scene is in front and come
 * back in OnFinished.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Banner;

namespace Tavrin.Client.Menu;

/// <summary>What is on now, as pictures that lead there. What the player hasn't seen yet is marked once.</summary>
[SceneBehaviour]
public sealed class MenuTopBanner : Component
{
    /// <summary>
    /// The position here is the tab index: m_select_tab, m_image_tab_list and m_text_badge count
    /// the same way, so their orders must agree.
    /// </summary>
    private static readonly int[] TabTypeList = [TAB_TYPE_EVENT, TAB_TYPE_ITEM];

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private RectTransform m_parent_obj_list = null!;

    [SceneData]
    private UIImageContainer[] m_image_tab_list = [];

    [SceneData]
    private RectTransform m_obj_side_select = null!;

    [SceneData]
    private Label[] m_text_badge = [];

    [SceneData]
    private UgcFooterController m_ugc_footer_controller = null!;
    private SceneObject m_scene_object = null!;
    private List<Banner> m_banner_list = [];
    private int m_select_tab;

    /// <summary>When the next of them is over.</summary>
    private long m_next_end = long.MaxValue;

    public static SceneRequest? OpenScene(List<Banner>? banner_list) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.TopBanner, banner_list);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_banner_list = arg.FirstOrDefault() as List<Banner> ?? [];
        // HasBanner reads m_banner_list, so the list must be set first. With only item banners on,
        // this gives 1; with none on, -1 is raised to 0.
        m_select_tab = Math.Max(0, Array.FindIndex(TabTypeList, HasBanner));
        HideFooters();
        scene_obj.IsFrontOf = SceneID.Footer;
        PutInFront(SceneID.Footer, SceneID.Pitbox);
        PutInFront(SceneID.HeaderHUDRacerInfo, SceneID.TopBanner);
        m_obj_base.SetActive(true);
        m_animator.Play("CM_SceneIn", 0);
        // The scene may be gone by the time the wait ends, hence the check.
        MenuUtility.WaitCount(3, () =>
        {
            if (!IsDestroyed)
                ScrollToTop();
        });
        UpdateView();
    }

    private static void PutInFront(SceneID scene, SceneID of)
    {
        if (SceneStock.GetSceneObject(scene) is { } found)
            found.IsFrontOf = of;
    }

    /// <summary>
    /// Both ends count as on. A banner closing at 100 still shows at 100, and OnUpdate acts from
    /// 101, so the two comparisons must stay in step.
    /// </summary>
    private static bool IsOn(Banner banner, long now) =>
        banner.bannerType == TYPE_NOTICE_LIST && banner.openedTime <= now && now <= banner.closedTime;

    private bool HasBanner(int tab_type)
    {
        long now = TimeUtility.GetNowUnixTime();
        return m_banner_list.Exists(banner => banner.tabType == tab_type && IsOn(banner, now));
    }

    private void ScrollToTop() => m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = 1 };

    [CalledOnSceneFront]
    private void OnFront() => HideFooters();

    private void HideFooters()
    {
        Footer.GetFacade()?.Inactivate();
        m_ugc_footer_controller.Inactivate();
    }

    [CalledOnSceneFinished]
    private void OnFinished(object? _)
    {
        Footer.GetFacade()?.Activate();
        m_ugc_footer_controller.Activate();
    }

    /// <summary>With the week its events end, and others begin.</summary>
    protected override void OnUpdate()
    {
        // While another scene is active m_next_end is left as it is, so an end that passes
        // meanwhile is handled once this scene is active again.
        if (TimeUtility.GetNowUnixTime() <= m_next_end || !SceneStock.IsActiveScene(SceneID.TopBanner))
            return;
        // Cleared before sending, or each following update would send another request until the
        // answer came. UpdateView sets the next real time.
        m_next_end = long.MaxValue;
        m_scene_object.Send(Api.BannerBannerList, new(), answer =>
        {
            if (IsDestroyed)
                return;
            if (answer is null)
            {
                OnClickedButtonClosed(); // what is known is over, and an empty list would say that nothing is on
                return;
            }
            // Sorted here by orderId; the list handed to OpenScene is shown in the order it came
            // in.
            m_banner_list = [.. answer.bannerList.OrderBy(static banner => banner.orderId)];
            UpdateView();
        });
    }

    private void UpdateView()
    {
        // This method runs many times, but the side select is made only while its parent is empty.
        if (m_obj_side_select.ChildCount == 0)
            SideSelect.Instantiate(
                new SideSelect.Arg(
                    title: "",
                    select_index: 0,
                    ["TEXT_ID_EVENT_LIST"],
                    new_list: null,
                    flag_auto_change_index: false,
                    m_obj_side_select
                )
            );
        for (int i = 0; i < m_image_tab_list.Length; i++)
            m_image_tab_list[i].Index = i == m_select_tab ? 1 : 0;
        long now = TimeUtility.GetNowUnixTime();
        // The earliest closing time among banners on now, in whatever tab: closings of 500 and 300
        // give 300. With none on, the value is long.MaxValue and OnUpdate stays quiet.
        m_next_end = m_banner_list
            .Where(banner => IsOn(banner, now))
            .Select(static banner => (long)banner.closedTime)
            .DefaultIfEmpty(long.MaxValue)
            .Min();
        CacheDataNotificationDialogHistory history = CacheDataHolder.NotificationDialogHistory;
        int[] news = new int[TabTypeList.Length];
        int shown = 0;
        foreach (Banner banner in m_banner_list.Where(banner => IsOn(banner, now)))
        {
            int tab = Array.IndexOf(TabTypeList, banner.tabType);
            if (tab < 0)
                continue;
            // Asked before the banner is added to the history below, so its mark and the badge
            // count still include it in this redraw.
            bool is_new = history.IsShow(banner);
            if (is_new)
                news[tab]++;
            if (tab != m_select_tab)
                continue;
            // The number shown so far doubles as the child index, so it may grow only for banners
            // of the selected tab. An existing plate at that place is refilled instead of making
            // another.
            if (
                shown < m_parent_obj_list.ChildCount
                && m_parent_obj_list.GetChild(shown).GameObject.GetComponent<MenuTopBannerPlate>() is { } plate
            )
            {
                plate.ChangeInfo(banner, is_new);
                plate.GameObject.SetActive(true);
            }
            else
                MenuTopBannerPlate.Instantiate(new MenuTopBannerPlate.Arg(banner, is_new, m_parent_obj_list));
            // Only banners listed on the open tab are recorded. Those on the other tab are counted
            // in its badge and stay new until it is opened.
            if (is_new)
                history.Add(banner);
            shown++;
        }
        // Spare plates are hidden, not destroyed, so a longer list can use them again. With five
        // plates and three banners, children 3 and 4 go dark.
        for (int i = shown; i < m_parent_obj_list.ChildCount; i++)
            m_parent_obj_list.GetChild(i).GameObject.SetActive(false);
        GetComponentInChildren<ListKeeper>(includeInactive: true)
            ?.Say(shown == 0 ? "TEXT_ID_UI_KEEPER_NO_EVENTS" : "TEXT_ID_UI_KEEPER_EVENTS");
        for (int i = 0; i < m_text_badge.Length; i++)
        {
            // A label beyond the known tabs reads 0, and a badge with 0 has its parent hidden.
            int count = news.ElementAtOrDefault(i);
            m_text_badge[i].Text = count.ToString();
            m_text_badge[i].Transform.Parent?.GameObject.SetActive(count >= 1);
        }
        // Saved once after the loop instead of for each banner. Expired entries are discarded
        // first so that the save leaves them out.
        if (!history.IsDirty)
            return;
        history.DiscardExpiredData();
        history.Save();
        history.IsDirty = false;
    }

    public void OnClickedButtonTab(int tab_index)
    {
        // As uint, -1 becomes 4294967295, so one comparison turns away negative and too large
        // indexes alike.
        if (tab_index == m_select_tab || (uint)tab_index >= (uint)m_image_tab_list.Length)
            return;
        m_select_tab = tab_index;
        ScrollToTop();
        UpdateView();
    }

    /// <summary>
    /// Also called by OnUpdate when a refresh brings no answer. The header and footer get their
    /// places back first, and the scene itself closes only after the closing animation, if it still
    /// exists.
    /// </summary>
    public void OnClickedButtonClosed()
    {
        PutInFront(SceneID.HeaderHUDRacerInfo, SceneID.Pitbox);
        PutInFront(SceneID.Footer, SceneID.Pitbox);
        m_scene_object.FinishedArg = true;
        MenuUtility.WaitAnimation(
            m_animator,
            "CM_SceneOut",
            layer_index: 0,
            () =>
            {
                if (!IsDestroyed)
                    m_scene_object.CloseSelfScene();
            },
            flag_start: true
        );
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }
}

/// <summary>A picture that leads somewhere, and how long it is there.</summary>
public sealed class MenuTopBannerPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/TopBanner/MenuTopBannerPlate";

    public sealed class Arg(Banner? banner_info, bool flag_new, RectTransform? parent)
    {
        public Banner? BannerInfo { get; set; } = banner_info;
        public bool FlagNew { get; set; } = flag_new;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Label m_text = null!;

    [SceneData]
    private Image m_image = null!;

    [SceneData]
    private GameObject m_obj_new = null!;
    private Arg? m_arg;

    public static MenuTopBannerPlate? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuTopBannerPlate>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_arg = arg;
        made.UpdateView(arg);
        return made;
    }

    public void ChangeInfo(Banner? banner_info, bool flag_new)
    {
        // A plate that didn't come from Instantiate has no Arg yet. It already has its place, so
        // the parent can stay null.
        m_arg ??= new Arg(banner_info: null, flag_new: false, null);
        m_arg.BannerInfo = banner_info;
        m_arg.FlagNew = flag_new;
        UpdateView(m_arg);
    }

    private void UpdateView(Arg arg)
    {
        m_text.Text = arg.BannerInfo is { } banner ? MenuUtility.GetTextPeriod(banner.openedTime, banner.closedTime) : "";
        // Hidden first, so that a reused plate doesn't go on showing the picture of its previous
        // banner; without an image name it stays hidden.
        m_image.GameObject.SetActive(false);
        if (!string.IsNullOrEmpty(arg.BannerInfo?.image))
            MenuUtility.LoadHomeBannerCreativeSprite(m_image, arg.BannerInfo.image);
        m_obj_new.SetActive(arg.FlagNew);
    }

    public void OnClickedButton()
    {
        // A plate without a banner does nothing, and a locked destination stops here, before any
        // scene change or sound.
        if (
            m_arg?.BannerInfo is not { } banner
            || MenuTutorialManager.OnClickedButtonLock(MenuTutorialManager.ConvertSceneIdToButtonId(banner.changeScene))
        )
            return;
        if (Footer.ChangeScene(banner.changeScene))
            SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
