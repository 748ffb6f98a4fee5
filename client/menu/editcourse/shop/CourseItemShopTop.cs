/*
 * Runs the course shop as a screen from opening to close. OpenScene packs the manager, the section
 * plates and a closing routine into an Opening; Gather unpacks it and asks for the item table and,
 * if needed, the line-up; Setup then builds the plates, the money display and the tabs. From there
 * OnUpdate keeps the money and the plates in step with the player's tables. OnClickedButtonClose
 * saves which offers were seen and plays the way out. Setup needs the manager that Gather stores,
 * and OnUpdate does nothing until Setup is through.
 */
using System.Collections;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

/// <summary>Sells track and sceneries over the editor, and above all what the course on the board is short of.</summary>
[SceneBehaviour]
public sealed partial class CourseItemShopTop : MenuScreen
{
    /// <summary>As the server counts its categories.</summary>
    public enum TabCategory
    {
        /// <summary>
        /// The numbers are cast to and from the category of the line-up, so they must stay as they
        /// are; each value below counts on from here.
        /// </summary>
        Straight = 1,
        Corner,
        Special,
        Changer,
        Ornament,
        Sale,
        BackGround,
        ShortagePurchase,
        /// <summary>
        /// Comes to 9 and is no category: getCourseShopContents takes it as a search through all of
        /// them.
        /// </summary>
        Num,
    }

    private sealed record Opening
    {
        /// <summary>
        /// May be left null; Gather then makes a manager of its own.
        /// </summary>
        public CourseItemShopManager? Manager { get; init; }
        public List<MenuEditCourseEditPlateSection> SectionPlates { get; init; } = [];

        /// <summary>Runs before the shop closes, when something was bought.</summary>
        public IEnumerator? OnFinished { get; init; }
    }

    private const SceneID SCENE_ID = SceneID.CourseItemShop;

    [SceneData]
    private RectTransform m_parent_plate = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private RectTransform m_parent_obj_select_category = null!;

    [SceneData]
    private Image m_image_star_coin = null!;

    [SceneData]
    private Label m_text_star_coin = null!;

    [SceneData]
    private ButtonEx m_button_ex_shortage_purchase = null!;

    [SceneData]
    private GameObject m_obj_sold_out = null!;
    private readonly List<int> m_displayed_new_contents_id_list = [],
        m_displayed_new_section_id_list = [];
    private CourseItemShopManager m_manager = null!;
    private List<MenuEditCourseEditPlateSection> m_course_edit_plate_section_list = [];
    private IEnumerator? m_on_finished_routine;
    private SelectCategory? m_tabs;
    private TabCategory m_select_tab_category = TabCategory.Straight;
    /// <summary>
    /// Null until the sale tab is first shown.
    /// </summary>
    private List<CourseShopContents>? m_pop_course_shop_contents_list;
    /// <summary>
    /// The number now on the label while it runs to the real one. Null means none has been set by
    /// updateUserDate yet, so the first goes up without running.
    /// </summary>
    private int? m_prev_star_coin;
    /// <summary>
    /// The money the plates were last drawn for, as opposed to the running number on the label.
    /// </summary>
    private int m_money_in_view;
    private bool m_has_bought,
        m_is_set_up,
        m_is_vertical_scrollbar_to_top;

    /// <summary>
    /// Gives null when there is no active scene to open the shop from.
    /// </summary>
    public static SceneRequest? OpenScene(
        CourseItemShopManager manager,
        List<MenuEditCourseEditPlateSection> course_edit_plate_section,
        IEnumerator on_finished_routine
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(
                SCENE_ID,
                new Opening
                {
                    Manager = manager,
                    SectionPlates = course_edit_plate_section,
                    OnFinished = on_finished_routine,
                }
            );

    protected override string StateIn => "CM_Dialog_In";
    protected override bool HasBackGround => false;

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager ?? new CourseItemShopManager { SecneObject = m_scene_object };
        m_course_edit_plate_section_list = opening.SectionPlates;
        m_on_finished_routine = opening.OnFinished;
        needs.Table(UserDataHolder.ItemListCourseSection);
        // A manager that has already requested its line-up is reused as it is, which saves a
        // second call.
        if (!m_manager.IsRequestedCourseItemShopLineup)
            needs.Answer((Action<bool> done) => m_manager.RequestCourseItemLineup(done));
    }

    protected override void Setup()
    {
        // Has to come before the plates and tabs are made, or ornaments would get both. It removes
        // them from the manager's own list, so whoever shares the manager no longer finds them
        // either.
        m_manager.CourseItemShopCategoryList.RemoveAll(static category => category.category == (int)TabCategory.Ornament);
        createPlate();
        setupStartCoin();
        setupCategoryButton();
        // Holds the list at its top on each frame until the opening animation is over; after that
        // the player can scroll.
        m_is_vertical_scrollbar_to_top = true;
        setupShortageContents();
        UpdateShortageButton();
        m_is_set_up = true;
        MenuUtility.WaitAnimation(m_animator, StateIn, 0, () => m_is_vertical_scrollbar_to_top = false);
    }

    protected override void OnUpdate()
    {
        if (!m_is_set_up)
            return;
        updateUserDate();
        if (m_is_vertical_scrollbar_to_top)
            m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = 1 };
    }

    // The money runs to its new number.

    /// <summary>What the offers cost.</summary>
    private int Currency =>
        m_manager.CourseItemShopCategoryList.SelectMany(static kind => kind.courseShopContentsList).FirstOrDefault()?.consumeItem?.itemId
        is MONEY_COIN
            ? MONEY_COIN
            : MONEY_FREE_STAR_COIN;

    private void setupStartCoin()
    {
        // The amount is counted in Currency, but the picture for anything other than coins is that
        // of MONEY_STAR_COIN. The first offer of the line-up decides the currency for the whole
        // shop, and an empty line-up falls back to star coins.
        MenuUtility.LoadConsumeIconSprite(m_image_star_coin, Currency is MONEY_COIN ? MONEY_COIN : MONEY_STAR_COIN);
        m_text_star_coin.Text = MenuUtility.GetConsumeItemCount(Currency).ToCommaString();
    }

    /// <summary>
    /// Called each frame. It first sees to it that both tables are up to date, then redraws the
    /// plates if the money has changed, and last moves the label one step.
    /// </summary>
    private void updateUserDate()
    {
        ItemListMoney money = UserDataHolder.ItemListMoney;
        foreach (ItemListCategory table in (ItemListCategory[])[money, UserDataHolder.ItemListCourseSection])
        {
            // A table that is already synchronizing or has failed is not started again, so an
            // error does not cause a new request on each frame.
            if (table.NeedsSynchronize() && !table.IsSynchronizing() && !table.IsSynchronizeError())
                table.Synchronize();
            // Stops until the table is ready, so prices and limits are not worked out from
            // half-renewed data.
            if (!table.IsSynchronized())
                return;
        }
        int owned = MenuUtility.GetConsumeItemCount(Currency);
        if (owned != m_money_in_view)
            updateView(); // other prices can be paid now
        if (m_prev_star_coin == owned)
            return;
        // From 0 to 100 the label shows 50, 75, 87, 93, 96, 98, 99 and 100. The step of at least
        // one is needed because half of 1 is 0 in whole numbers and the last coin would never
        // arrive. A falling amount runs the same way down.
        m_prev_star_coin = getNextDisplayValue(owned, m_prev_star_coin);
        m_text_star_coin.Text = m_prev_star_coin.Value.ToCommaString();
    }

    /// <summary>Half of the way each frame, and at least one.</summary>
    internal static int getNextDisplayValue(int target_value, int? prev_value) =>
        prev_value is { } shown ? shown + Math.Sign(target_value - shown) * Math.Max(Math.Abs(target_value - shown) / 2, 1) : target_value;

    // Leaving

    public void OnClickedButtonTransactionLaw()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.TransactionLaw);
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // Offers and sections are kept in separate lists with separate saves; an empty list is not
        // written.
        if (m_displayed_new_contents_id_list.Count > 0)
            MenuEditCourseManager.SaveCourseEditShopNew(m_displayed_new_contents_id_list);
        if (m_displayed_new_section_id_list.Count > 0)
            MenuEditCourseManager.SaveCourseEditNew(m_displayed_new_section_id_list);
        // The reload is queued ahead of the closing animation, and the scene is closed as the
        // final step.
        Fetch(
            needs =>
            {
                if (m_has_bought && m_on_finished_routine is { } reload)
                    needs.Then(reload);
                needs.Then(MenuUtility.PlayToEnd(m_animator, "CM_Dialog_Out"));
            },
            m_scene_object.CloseSelfScene
        );
    }
}
