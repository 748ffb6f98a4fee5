/*
 * Lets the player try out a trophy and a name plate, and saves the pair on request. The choice
 * lives in m_select_trophy_id and m_select_myplate_id, which start from the saved data; selectItem
 * changes them and updateView draws saved and chosen plates. setupList must run before updateView,
 * which takes its counts from the lists. The choice is sent in OnClickedButtonExecute, which
 * closes the scene once the server has accepted; OnClickedButtonClose asks first if a change would
 * be lost.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

/// <summary>Which trophy and name plate stand beside the player's name. The choice is sent when the player decides.</summary>
[SceneBehaviour]
public sealed partial class MenuProfileTrophy : MenuScreen
{
    /// <summary>
    /// The values are positions in m_tab_buttons and come back as the argument of
    /// OnClickedButtonTab.
    /// </summary>
    public enum TabType
    {
        Trophy,
        MyPlate,
    }

    /// <summary>
    /// Which set of previews updateView shows; the other set is switched off.
    /// </summary>
    public enum DispType
    {
        RacerPlate,
        NamePlate,
    }

    [SceneData]
    private ButtonEx[] m_tab_buttons = [];

    [SceneData]
    private ReuseScrollList m_reuse_scroll_trophy = null!,
        m_reuse_scroll_myplate = null!;

    /// <summary>As it is, and as chosen.</summary>
    [SceneData]
    private UserCupRacerPlate[] m_race_plate_list = [];

    [SceneData]
    private RectTransform[] m_name_plate_list = [];

    /// <summary>Listed, all.</summary>
    [SceneData]
    private Label[] m_text_filter_button = [];

    /// <summary>When the filter leaves nothing.</summary>
    [SceneData]
    private GameObject m_obj_no_item = null!;

    [SceneData]
    private Label m_text_disp_button = null!;

    private sealed record Opening
    {
        public MenuProfileManager? Manager { get; init; }

        /// <summary>Stands on the racer's plate.</summary>
        public string MachineName { get; init; } = "";

        /// <summary>After a new choice has been saved.</summary>
        public Action? OnChange { get; init; }
    }

    private const float HEADING = 64,
        TROPHIES = 240;

    private MenuProfileManager m_manager = null!;
    private string m_machine_name = "";
    private Action? m_on_change_trophy;
    private DispType m_select_disptype;
    private TabType m_select_tab_type;
    /// <summary>
    /// Tabs whose list has already been brought to the choice; ShowChosen skips them.
    /// </summary>
    private readonly HashSet<TabType> m_opened_tabs = [];
    private int m_select_trophy_id,
        m_select_myplate_id;

    private static UserInfo Player => UserDataHolder.UserInfo;
    /// <summary>
    /// With nothing saved, each read gives a new object, so a value written into it would be lost.
    /// </summary>
    private static UserDisplayData Saved => Player.Body.userDisplayData ?? new UserDisplayData();
    /// <summary>
    /// True without saved data, whatever is chosen, so closing then asks nothing.
    /// OnClickedButtonExecute tests for null itself, so that a first choice is still sent.
    /// </summary>
    private bool IsUnchanged =>
        Player.Body.userDisplayData is null || Saved.trophyId == m_select_trophy_id && Saved.myPlateId == m_select_myplate_id;

    public static SceneRequest? OpenScene(MenuProfileManager? manager, string machine_name, Action? on_change) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(
                SceneID.ProfileTrophy,
                new Opening
                {
                    Manager = manager,
                    MachineName = machine_name,
                    OnChange = on_change,
                }
            );

    protected override bool HasBackGround => false;

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager ?? MenuProfileManager.GetInstance();
        m_manager.SceneObject = m_scene_object;
        m_machine_name = opening.MachineName;
        m_on_change_trophy = opening.OnChange;
        if (SceneStock.GetSceneObject(SceneID.HeaderHUDRacerInfo) is { } header)
            header.IsFrontOf = SceneID.ProfileTrophy;
        // setupList reads the owned trophies and plates from this table.
        needs.Table(UserDataHolder.ItemListKeyItem);
    }

    protected override void Setup()
    {
        m_reuse_scroll_trophy.OnUpdateItemAction = refreshIconLineTrophy;
        // Headings are lower than lines of trophies; an index past the list counts as a line of
        // trophies.
        m_reuse_scroll_trophy.HeightOfLine = line =>
            m_trophy_line_info_list.ElementAtOrDefault(line) is { PlateType: MenuProfileTrophyLinePlate.PlateType.Category }
                ? HEADING
                : TROPHIES;
        m_reuse_scroll_myplate.OnUpdateItemAction = refreshIconLineMyPlate;
        (m_select_trophy_id, m_select_myplate_id) = (Saved.trophyId, Saved.myPlateId);
        // The choice is set above and the lists are built here, because updateView reads both.
        setupList();
        updateView();
        ShowChosen();
    }

    [CalledOnSceneFront]
    private void OnFront()
    {
        m_manager.SceneObject = m_scene_object;
        // Items may have changed while another screen was in front, so a table that needs it is
        // synchronised before the lists are built from it.
        if (UserDataHolder.ItemListKeyItem.NeedsSynchronize())
            MenuUtility.WaitSynchronizeItem(m_scene_object, CATEGORY_KEY_ITEM, flag_set_dirty: true, Refresh);
        else
            Refresh();
    }

    private void Refresh()
    {
        // The synchronisation can end after this screen was destroyed, and then there is nothing
        // left to draw.
        if (this == null)
            return;
        setupList();
        updateView();
    }

    private void updateView()
    {
        bool is_racer = m_select_disptype == DispType.RacerPlate;
        // In this array and in m_name_plate_list, index 1 shows the choice and any other index the
        // saved pair; Shown makes the difference.
        for (int i = 0; i < m_race_plate_list.Length; i++)
        {
            m_race_plate_list[i].GameObject.SetActive(is_racer);
            if (is_racer)
                m_race_plate_list[i]
                    .ChangeParameter(
                        new UserCupRacerPlate.SetupParams
                        {
                            IsInVisibleTimeRanking = true,
                            IsInVisibleRaceOrder = true,
                            Data = new UserCupEntry
                            {
                                userName = Player.Body.name,
                                machine = new Machine { name = m_machine_name, userDisplayData = Shown(i) },
                            },
                        }
                    );
        }
        for (int i = 0; i < m_name_plate_list.Length; i++)
        {
            m_name_plate_list[i].GameObject.SetActive(!is_racer);
            UserDisplayData shown = Shown(i);
            // The first pass instantiates the plate and later ones change it, so that plates don't
            // pile up under the parent.
            if (m_name_plate_list[i].GetComponentInChildren<MyPlate>(true) is { } plate)
                plate.ChangeInfo(shown.myPlateId, shown.trophyId, Player.Body.name);
            else
                MyPlate.Instantiate(new MyPlate.Arg(shown.myPlateId, shown.trophyId, Player.Body.name, m_name_plate_list[i]));
        }
        for (int i = 0; i < m_tab_buttons.Length; i++)
            m_tab_buttons[i].GetComponentInChildren<UIImageContainer>()!.Index = i == (int)m_select_tab_type ? 0 : 1;

        bool is_trophy = m_select_tab_type == TabType.Trophy;
        m_reuse_scroll_trophy.GameObject.SetActive(is_trophy);
        m_reuse_scroll_myplate.GameObject.SetActive(!is_trophy);
        // The hidden list keeps its old count; changing tabs runs this method again and brings it
        // up to date.
        if (is_trophy)
            m_reuse_scroll_trophy.ItemCount = m_trophy_line_info_list.Count;
        else
            m_reuse_scroll_myplate.ItemCount = m_myplate_list.Count;
        // Trophies are counted, not lines: four special trophies make a heading and lines of 3 and
        // 1, so ItemCount is 3 but 4 are listed.
        int listed = is_trophy
            ? m_trophy_line_info_list
                .Where(static line => line.PlateType != MenuProfileTrophyLinePlate.PlateType.Category)
                .Sum(static line => line.ItemList.Count)
            : m_myplate_list.Count;
        m_obj_no_item.SetActive(listed == 0);
        m_text_filter_button[0].Text = listed.ToString();
        m_text_filter_button[1].Text = (is_trophy ? m_list_max_trophy : m_list_max_plate).ToString();
        m_text_disp_button.Text = TextTable.GetText(is_racer ? "TEXT_ID_DISP_RACE_PLATE" : "TEXT_ID_DISP_NAME_PLATE");

        UserDisplayData Shown(int index) =>
            index == 1 ? new UserDisplayData { trophyId = m_select_trophy_id, myPlateId = m_select_myplate_id } : Saved;
    }

    private void selectItem(int item_id, bool flag_locked)
    {
        // Both lists call back here with an item id, so the open tab tells which kind it is. A
        // locked trophy goes to OnHoldIconDefault and the earlier choice stays.
        if (m_select_tab_type == TabType.MyPlate)
            m_select_myplate_id = item_id;
        else if (flag_locked)
            MenuUtility.OnHoldIconDefault(new MenuUtility.ItemInfo(item_id, 1, flag_check: false));
        else
            m_select_trophy_id = item_id;
        updateView();
    }

    public void OnClickedButtonTab(int index)
    {
        // A press on the tab already open does nothing, without even a sound.
        if (index == (int)m_select_tab_type)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        m_select_tab_type = (TabType)index;
        updateView();
        ShowChosen();
    }

    /// <summary>A tab opens where its choice stands, which may be far down, and then keeps its place.</summary>
    private void ShowChosen()
    {
        // Kept in a local, as the player may have changed tabs by the time the callback runs.
        TabType tab = m_select_tab_type;
        // Add returns false for a tab opened before, so its scroll position isn't touched again.
        if (!m_opened_tabs.Add(tab))
            return;
        MenuUtility.WaitCount(2, () =>
        {
            if (IsDestroyed)
                return;
            // Headings are passed over because the Normal heading has the default trophy's own id
            // and would be found before the trophy itself. A choice that the filter hides gives -1
            // in either list.
            if (tab == TabType.MyPlate)
                m_reuse_scroll_myplate.BringIntoView(m_myplate_list.IndexOf(m_select_myplate_id));
            else
                m_reuse_scroll_trophy.BringIntoView(
                    m_trophy_line_info_list.FindIndex(line =>
                        line.PlateType != MenuProfileTrophyLinePlate.PlateType.Category
                        && line.ItemList.Exists(item => item.itemId == m_select_trophy_id)
                    )
                );
        });
    }

    public void OnClickedButtonDispChange()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        m_select_disptype = m_select_disptype == DispType.RacerPlate ? DispType.NamePlate : DispType.RacerPlate;
        updateView();
    }

    public void OnClickedButtonSort()
    {
        MenuSortSetting.MenuType type =
            m_select_tab_type == TabType.Trophy ? MenuSortSetting.MenuType.FilterTrophy : MenuSortSetting.MenuType.FilterMyPlate;
        // The answer comes through the callback, and null leaves filter and lists alone. A new
        // filter is stored before Refresh, since setupList reads it through Accepts. A choice that
        // it hides stays chosen.
        MenuSortSetting.InstantiateSortDialog(type, m_sort_info_manager.GetSortInfo(type)!, chosen =>
        {
            if (chosen is null)
                return;
            m_sort_info_manager.SetSortInfo(type, chosen);
            Refresh();
            (m_select_tab_type == TabType.Trophy ? m_reuse_scroll_trophy : m_reuse_scroll_myplate).ScrollPos = 1;
        });
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }

    public void OnClickedButtonExecute()
    {
        // With saved data and no change there is nothing to send, so the scene just closes.
        if (Player.Body.userDisplayData is not null && IsUnchanged)
        {
            Close(OutGame_SE.Menu_General_Final_Decide);
            return;
        }
        // An id of 0 is sent as the default trophy, which is exempt from the ownership check
        // below.
        int trophy_id = m_select_trophy_id == 0 ? DEFAULT_ITEM_TROPHY_ID : m_select_trophy_id;
        if (trophy_id != DEFAULT_ITEM_TROPHY_ID && UserDataHolder.ItemList.GetItemQuantity(trophy_id) < 1)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TROPHY_ERROR_ACQUIRED_COUNT");
            return;
        }
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        // The user info is marked dirty even after a refusal, which arrives as null and leaves the
        // scene open with the choice kept. On success the answer is stored before
        // m_on_change_trophy runs, so the opener already reads the new pair.
        m_manager.RequestUserProfileChangeTrophy(trophy_id, m_select_myplate_id, saved =>
        {
            Player.SetDirty();
            if (saved is null)
                return;
            Player.Body.userDisplayData = saved;
            m_on_change_trophy.SafeInvoke();
            // The scene may have gone while the answer was on its way, hence OrNull.
            m_scene_object.OrNull()?.CloseSelfScene();
        });
    }

    public void OnClickedButtonClose()
    {
        // A no to the question leaves both the scene and the choice as they are.
        if (IsUnchanged)
            Close(OutGame_SE.Menu_General_Tap_Cancel);
        else
            MenuUtility
                .InstantiateMessageBoxYesNo("TEXT_ID_TROPHY_CONFIRM_CANCEL_CHANGE", is_yes =>
                {
                    if (is_yes)
                        Close(OutGame_SE.Menu_General_Tap_Cancel);
                })
                ?.WarnOfLoss();
    }

    private void Close(int cue)
    {
        m_scene_object.CloseSelfScene();
        SoundUtility.PlayMenuSE(cue);
    }
}
