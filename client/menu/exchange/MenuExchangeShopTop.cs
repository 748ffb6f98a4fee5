/*
 * Lists the exchange categories of the chosen tab and leads to the lineup of the one that is
 * clicked. Gather takes over or creates the manager, stores the way back in it and reads the
 * categories if they are missing or one has ended. Setup and later reads call ShowTabs first,
 * which settles the tabs and the selection, and then UpdateView, which sets the row count that
 * UpdatePlate serves. The selected tab lives in the manager, so it is still chosen when the player
 * returns from a lineup with the same manager.
 */
namespace Tavrin.Client.Menu;

/// <summary>The exchange shop's categories, on tabs when there are several kinds.</summary>
[SceneBehaviour]
public sealed class MenuExchangeShopTop : MenuScreen
{
    private const SceneID SCENE_ID = SceneID.ExchangeShopTop;

    private sealed record Opening
    {
        public MenuExchangeShopManager? Manager { get; init; }
        /// <summary>
        /// This screen as its own origin stands for having no way back.
        /// </summary>
        public SceneID BackSceneId { get; init; } = SCENE_ID;
        public object? PrevManager { get; init; }
    }

    [SceneData]
    private GameObject m_obj_tab = null!;

    [SceneData]
    private Image[] m_tab_image = [];

    /// <summary>Chosen, and not.</summary>
    [SceneData]
    private Sprite[] m_tab_sprite = [];

    [SceneData]
    private ReuseScrollList m_reuse_list = null!;

    [SceneData]
    private GameObject m_obj_sold_out = null!;

    [SceneData]
    private ItemList m_item_list = null!;

    private MenuExchangeShopManager m_manager = null!;
    /// <summary>
    /// Tab types in ascending order; the place in this list is also the index of the tab's image.
    /// </summary>
    private List<int> orderby_valid_tab_list = [];
    /// <summary>
    /// UpdateView takes it from the manager's NextStock; OnUpdate reads again once it is reached.
    /// </summary>
    private long m_next_stock = long.MaxValue;

    /// <summary>
    /// Null when no scene object is active. Without a manager, Gather creates one, which holds no
    /// categories and so has to read them.
    /// </summary>
    public static SceneRequest? ChangeScene(
        MenuExchangeShopManager? manager,
        SceneID back_scene_id = SCENE_ID,
        object? prev_manager = null
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.ChangeScene(
                SCENE_ID,
                new Opening
                {
                    Manager = manager,
                    BackSceneId = back_scene_id,
                    PrevManager = prev_manager,
                }
            );

    protected override string StateIn => "CM_SceneFadeIn";
    protected override bool HasBackGround => false;

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager ?? MenuExchangeShopManager.GetInstance();
        m_manager.SecneObject = m_scene_object;
        // Overwritten at each opening, so whoever comes back here with the same manager must pass
        // both values again.
        m_manager.BackSceneId = opening.BackSceneId;
        m_manager.PrevManager = opening.PrevManager;
        // With a manager that has read before, no request is needed until the next category ends.
        if (m_manager.GetAllCategoryList() is null || TimeUtility.GetNowUnixTime() >= m_manager.NextStock)
            Read(needs);
        // Decides the back key, its room and what escape does. A scene added here also needs a way
        // in GoBack.
        bool has_way_back =
            m_manager.BackSceneId
            is SceneID.InventoryList
                or SceneID.TuneUpSetting
                or SceneID.TuneUpSettingList
                or SceneID.UpgradeList
                or SceneID.SeasonCupTop;
        needs.Footer(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Shop)
            {
                on_back = has_way_back ? OnClickedButtonClose : null,
                flag_esc_home = !has_way_back,
            }
        );
        if (has_way_back)
            MakeRoomForBackKey();
    }

    private void Read(Needs needs)
    {
        // Set before the request, because its answer synchronizes the tables of this list and the
        // tabs are filtered by it.
        m_manager.ItemList = m_item_list;
        needs.Answer(m_manager.RequestExchangeTop);
    }

    protected override void OnUpdate()
    {
        if (TimeUtility.GetNowUnixTime() < m_next_stock)
            return;
        m_next_stock = long.MaxValue; // until it has been read
        Fetch(Read, () =>
        {
            // New categories can bring or remove tabs, so these are settled again before the rows.
            ShowTabs();
            UpdateView();
        });
    }

    protected override void Setup()
    {
        // Goes before UpdateView, which needs the sorted tabs and a selection that is among them.
        ShowTabs();
        m_reuse_list.OnUpdateItemAction = UpdatePlate;
        UpdateView();
    }

    private void ShowTabs()
    {
        // Tabs 3, 1, 2 from the server, with nothing visible in 2, become 1, 3.
        orderby_valid_tab_list = [.. m_manager.ValidTabList.Where(tab => m_manager.GetTabCategoryList(tab).Count > 0).Order()];
        if (!orderby_valid_tab_list.Contains(m_manager.SelectedTabType)) // its last means of payment were spent
            m_manager.SelectedTabType = orderby_valid_tab_list.FirstOrDefault();
        m_obj_tab.SetActive(orderby_valid_tab_list.Count >= 2);
        for (int i = 0; i < m_tab_image.Length; i++)
        {
            // Images beyond the last tab are hidden.
            m_tab_image[i].GameObject.SetActive(i < orderby_valid_tab_list.Count);
            if (i < orderby_valid_tab_list.Count && m_tab_image[i].GetComponentInChildren<Label>(includeInactive: true) is { } name)
                name.Text = m_manager.GetTabName(orderby_valid_tab_list[i]);
        }
    }

    private void UpdateView()
    {
        int count = m_manager.GetTabCategoryList(m_manager.SelectedTabType).Count;
        m_reuse_list.ItemCount = count;
        m_next_stock = m_manager.NextStock;
        m_obj_sold_out.SetActive(count == 0);
        // Stops at the shorter of the two, as there may be more images than tabs or the reverse.
        for (int i = 0; i < Math.Min(orderby_valid_tab_list.Count, m_tab_image.Length); i++)
        {
            bool is_selected = orderby_valid_tab_list[i] == m_manager.SelectedTabType;
            m_tab_image[i].Sprite = m_tab_sprite[is_selected ? 0 : 1];
            // The chosen tab's button is off, so it cannot be chosen a second time.
            if (m_tab_image[i].GetComponent<ButtonEx>() is { } button)
                button.Enabled = !is_selected;
        }
    }

    private void UpdatePlate(int index, GameObject row)
    {
        // The list is filtered anew at each call, so an index may have lost its category; the row
        // then stays as it is.
        if (m_manager.GetTabCategoryList(m_manager.SelectedTabType)[index] is not { } category)
            return;
        row.GetComponentInChildren<ExchangeShopCategoryPlate>()
            ?.SetupPlate(category, () =>
            {
                // Hands on the same manager, which lets the lineup return here with the way back
                // intact.
                MenuExchangeShopLineup.ChangeScene(m_manager, category.categoryId);
                SoundUtility.PlayMenuSE_NORMALDECIDE();
            });
    }

    public void OnTabClicked(int index)
    {
        // The index is a place, not a tab type: with tabs 1 and 3, index 1 selects 3.
        if (index >= orderby_valid_tab_list.Count)
            return;
        m_manager.SelectedTabType = orderby_valid_tab_list[index];
        m_reuse_list.ScrollPos = 1;
        UpdateView();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    protected override bool TakeWayBack() => GoBack();

    public void OnClickedButtonClose()
    {
        GoBack();
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);
    }

    /// <summary>To the screen that led here; false when the player came by the footer.</summary>
    private bool GoBack()
    {
        switch (m_manager.BackSceneId)
        {
            // Tried before the plain case below: with its parameters the same list opens again,
            // without them the player lands on the inventory's top screen.
            case SceneID.InventoryList when m_manager.PrevManager is MenuInventoryList.ParamInfo list:
                MenuInventoryList.ChangeScene(list);
                return true;
            case SceneID.InventoryList:
                MenuInventoryTop.ChangeScene(null);
                return true;
            case SceneID.TuneUpSetting:
                MenuTuneUpSetting.ChangeScene(m_manager.PrevManager as MenuPitboxManager);
                return true;
            case SceneID.SeasonCupTop:
                MenuRaceSelectSeasonCupTop.ChangeScene(
                    m_manager.PrevManager as MenuRaceSelectManager,
                    flag_course_info: false,
                    flag_history: false
                );
                return true;
            default:
                // Takes the remaining origins, among them TuneUpSettingList and UpgradeList, and
                // lets Return decide the result.
                return WaysOfParts.Return(m_manager.PrevManager);
        }
    }
}
