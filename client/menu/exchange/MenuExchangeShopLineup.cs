/*
 * Shows the contents of one category, with the stock left and what the player can pay with, and
 * starts an exchange when a plate is chosen. Gather takes over or creates the manager and requests
 * the lineup if it is missing or over; Setup then wires the list, and UpdateView copies the
 * manager's state to the screen. OnUpdate and OnNewHour watch for the category's end and the daily
 * reset, and go through ReadAgain back to UpdateView. m_contents_list links UpdateView with
 * UpdatePlate, which fills the rows by index.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What one category of the exchange shop still has for the player.</summary>
[SceneBehaviour]
public sealed partial class MenuExchangeShopLineup : MenuScreen
{
    private const SceneID SCENE_ID = SceneID.ExchangeShopLineup;
    private const int PLATES_A_LINE = 3;

    /// <summary>
    /// Compared with the contents' exchangeLimitType; Daily is the one value that changes what this
    /// class does.
    /// </summary>
    private enum LimitType
    {
        None = 0,
        Daily = 1,
        Period = 10,
    }

    public sealed record Opening
    {
        public MenuExchangeShopManager? Manager { get; init; }
        public int CategoryId { get; init; } = -1;
    }

    /// <summary>What the player has to pay with.</summary>
    public sealed class Possession : Component
    {
        [SceneData]
        private Label m_number = null!;

        [SceneData]
        private Image m_image = null!;

        /// <summary>
        /// UpdateView passes null for slots beyond the last means of payment, which hides them.
        /// </summary>
        public void Show(SimpleItem? item)
        {
            GameObject.SetActive(item is not null);
            if (item is null)
                return;
            m_number.Text = MenuUtility.GetConsumeItemCount(item.itemId).ToCommaString();
            MenuUtility.LoadConsumeIconSprite(m_image, item.itemId);
        }
    }

    [SceneData]
    private ExchangeShopCategoryPlate m_category_plate = null!;

    [SceneData]
    private Possession[] m_possession = [];

    [SceneData]
    private ReuseScrollList m_reuse_list = null!;

    [SceneData]
    private GameObject m_obj_sold_out = null!;

    private MenuExchangeShopManager m_manager = null!;
    private int m_select_category;
    /// <summary>
    /// Row indexes count in this list, not in the manager's lineup, which still holds what is used
    /// up.
    /// </summary>
    private List<ExchangeContents> m_contents_list = [];
    /// <summary>
    /// Unix time at which OnUpdate reads again; the maximum means that no end is awaited.
    /// </summary>
    private long m_next_stock = long.MaxValue;

    public static SceneRequest? ChangeScene(MenuExchangeShopManager? manager, int category_id) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SCENE_ID, new Opening { Manager = manager, CategoryId = category_id });

    /// <summary>
    /// A limit of 0 or less means that there is none.
    /// </summary>
    private static bool IsLimited(ExchangeContents contents) => contents.exchangeCountLimit >= 1;

    /// <summary>
    /// Means something under a limit alone: limit 0 with 3 exchanges would give -3, so callers ask
    /// IsLimited first.
    /// </summary>
    private static int LeftOf(ExchangeContents contents) => contents.exchangeCountLimit - contents.exchangeCount;

    /// <summary>
    /// The end itself already counts as over, and so does having no category.
    /// </summary>
    private static bool IsOver(ExchangeCategory? category) => category is null || TimeUtility.GetNowUnixTime() >= category.endAt;

    protected override string StateIn => "CM_SceneFadeIn";
    protected override bool HasBackGround => false;

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager ?? MenuExchangeShopManager.GetInstance();
        // The manager sends its requests with this scene object, so it has to be set before the
        // request below.
        m_manager.SecneObject = m_scene_object;
        m_select_category = opening.CategoryId;
        // A manager that already holds this category, not yet ended, spares the request.
        if (m_manager.LineupCategory?.categoryId != m_select_category || IsOver(m_manager.LineupCategory))
            needs.Answer(done => m_manager.RequestExchangeLineup(m_select_category, done));
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Shop) { on_back = onClickedButtonClose });
        // Put off until the lineup is there, because its items tell which tables are needed. Items
        // of the same item category need one table between them.
        needs.Then(() =>
            needs.Table(
                m_manager
                    .LineupExchangeItemList.Select(static item => ItemID.GetCategory(item.itemId))
                    .Distinct()
                    .Select(UserDataHolder.ItemList.GetItemListCategory)
                    .OfType<UserDataBase>()
            )
        );
    }

    protected override void Setup()
    {
        m_category_plate.GameObject.SetActive(m_manager.LineupCategory is not null);
        // The line length and the row action are in place before UpdateView gives the list its
        // count.
        m_reuse_list.ItemPerLine = PLATES_A_LINE;
        m_reuse_list.OnUpdateItemAction = UpdatePlate;
        UpdateView();
    }

    protected override void OnUpdate()
    {
        if (TimeUtility.GetNowUnixTime() < m_next_stock)
            return;
        m_next_stock = long.MaxValue; // until it has been read
        ReadAgain();
    }

    /// <summary>What is limited by the day is there again.</summary>
    protected override void OnNewHour()
    {
        long now = TimeUtility.GetNowUnixTime();
        // One daily row past its reset is enough to read the whole lineup again.
        if (
            m_manager.LineupExchangeLineup.Exists(contents =>
                contents.exchangeLimitType == (int)LimitType.Daily && contents.nextResetDatetime <= now
            )
        )
            ReadAgain();
    }

    /// <summary>What is used up leaves the list.</summary>
    private void UpdateView()
    {
        m_category_plate.SetupPlate(m_manager.LineupCategory, on_clicked: null);
        // A category that is over must not leave its past end here, or OnUpdate would start
        // another read straight after this one.
        m_next_stock = IsOver(m_manager.LineupCategory) ? long.MaxValue : m_manager.LineupCategory!.endAt;
        m_contents_list = m_manager.LineupExchangeLineup.FindAll(static contents => !IsLimited(contents) || LeftOf(contents) > 0);
        for (int i = 0; i < m_possession.Length; i++)
            m_possession[i].Show(m_manager.LineupExchangeItemList.ElementAtOrDefault(i));
        m_reuse_list.ItemCount = m_contents_list.Count;
        m_obj_sold_out.SetActive(m_contents_list.Count == 0);
    }

    private void UpdatePlate(int index, GameObject row)
    {
        if (m_contents_list.ElementAtOrDefault(index) is not { } contents || row.GetComponentInChildren<MenuShopPlate>() is not { } plate)
            return;
        // Count -1 stands for no limit, ResetAt 0 for no daily reset. The actions hold the
        // contents themselves, not the index, so they keep their target when the list is rebuilt.
        plate.ChangeItem(
            new MenuShopPlate.Arg
            {
                Name = contents.name,
                ItemList = contents.contentsItemList,
                ConsumeItemId = contents.consumeItem?.itemId ?? 0,
                Price = contents.consumeItem?.quantity ?? 0,
                Count = IsLimited(contents) ? LeftOf(contents) : -1,
                Poptype = contents.isNew ? Protocol.Definitions.Shop.POP_TYPE_NEW_CONTENTS : 0,
                ResetAt = contents.exchangeLimitType == (int)LimitType.Daily ? contents.nextResetDatetime : 0,
                OnSelected = () => Select(contents),
                OnDetail = () =>
                {
                    SoundUtility.PlayMenuSE_NORMALDECIDE();
                    MenuShopTop.ShowContents(contents.name, contents.contentsItemList);
                },
            }
        );
    }

    protected override bool TakeWayBack()
    {
        GoBack();
        // True in both cases, because each branch of GoBack has a screen to go to.
        return true;
    }

    private void onClickedButtonClose()
    {
        GoBack();
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);
    }

    private void GoBack()
    {
        // From the season cup the player skips the category screen. Otherwise BackSceneId and
        // PrevManager are handed on, because MenuExchangeShopTop overwrites both in the manager
        // with what it is opened with; left out, it would forget where the player came from.
        if (m_manager.BackSceneId == SceneID.SeasonCupTop)
            MenuRaceSelectSeasonCupTop.ChangeScene(
                m_manager.PrevManager as MenuRaceSelectManager,
                flag_course_info: false,
                flag_history: false
            );
        else
            MenuExchangeShopTop.ChangeScene(m_manager, m_manager.BackSceneId, m_manager.PrevManager);
    }
}
