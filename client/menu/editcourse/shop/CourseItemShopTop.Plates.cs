/*
 * Builds the offer plates of the shop and decides which of them the chosen tab shows. createPlate
 * makes the plates from the manager's line-up, and updateView later refills them through ArgOf and
 * switches them on or off, so a change of tab makes no new plate. A tab tap goes through
 * OnClickedButtonChangeCourseItemCategory, which stores the tab, scrolls to the top and calls
 * updateView. The line-up has to be loaded and stripped of unwanted categories before createPlate
 * and setupCategoryButton run. Plates report back when they are displayed, and the ids collected
 * then are saved when the shop closes.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// All offers are made once; tabs only show and hide them.
public sealed partial class CourseItemShopTop
{
    /// <summary>
    /// Changer is 4, so categories 1 to 4 count as track sections. This leans on the order of
    /// TabCategory: a new value put before Changer would move the limit.
    /// </summary>
    private const int LAST_SECTION_CATEGORY = (int)TabCategory.Changer;

    private static int Owned(int item_id) => UserDataHolder.ItemListCourseSection.GetItemQuantity(item_id);

    /// <summary>
    /// A scenery can be owned once, anything else up to the manager's limit. Room and the tabs
    /// other than Sale both go by this number.
    /// </summary>
    private static int Ceiling(int category) =>
        category == (int)TabCategory.BackGround ? 1 : MenuEditCourseManager.MAX_CAN_PURCHASE_QUANTITY;

    /// <summary>How often it can still be bought, until there would be too many of one kind.</summary>
    private static int Room(CourseShopContents contents) =>
        contents
            .itemList.Select(item => (Ceiling(contents.category) - Owned(item.itemId)) / Math.Max(1, item.quantity))
            .DefaultIfEmpty()
            .Min();

    /// <summary>
    /// Hidden plates have to be included, or a plate switched off by one tab could never be
    /// switched on again by the next.
    /// </summary>
    private IEnumerable<MenuShopPlate> Plates => m_parent_plate.GameObject.GetComponentsInChildren<MenuShopPlate>(includeInactive: true);

    /// <summary>
    /// Gives null when the line-up has no such category.
    /// </summary>
    private CourseShopCategory? getCourseShopCategory(int select_category) =>
        m_manager.CourseItemShopCategoryList.Find(category => category.category == select_category);

    /// <param name="select_category">Num: wherever it is sold.</param>
    private CourseShopContents? getCourseShopContents(TabCategory select_category, int contents_id)
    {
        // A negative id names no offer, so the search is skipped.
        if (contents_id < 0)
            return null;
        IEnumerable<CourseShopCategory> where =
            select_category == TabCategory.Num
                ? m_manager.CourseItemShopCategoryList
                : [.. m_manager.CourseItemShopCategoryList.Where(category => category.category == (int)select_category)];
        // When an id is sold in several categories, the first one in line-up order wins.
        return where
            .SelectMany(static category => category.courseShopContentsList)
            .FirstOrDefault(contents => contents.contentsId == contents_id);
    }

    /// <summary>
    /// Expects the loaded line-up. The plates start with the current price and room; which of them
    /// are visible is settled by the first updateView, which setupCategoryButton triggers.
    /// </summary>
    private void createPlate()
    {
        foreach (
            CourseShopContents contents in m_manager.CourseItemShopCategoryList.SelectMany(static category =>
                category.courseShopContentsList
            )
        )
        {
            // The && binds tighter than the ||, so an offer is left out when it is not for sale,
            // or when its first item has reached the general limit. An offer with an empty item
            // list passes here and gets a plate without a name. The lower limit for sceneries is
            // not applied here but in updateView.
            if (
                contents.isNotForSale
                || contents.itemList.FirstOrDefault() is { } first && Owned(first.itemId) >= MenuEditCourseManager.MAX_CAN_PURCHASE_QUANTITY
            )
                continue;
            // An offer counts as new until its id has been saved as displayed.
            MenuShopPlate
                .Instantiate(ArgOf(contents))
                ?.SetNewDraw(!MenuEditCourseManager.IsDisplayedCourseEditShopNew(contents.contentsId));
        }
    }

    /// <summary>
    /// Puts together what a plate shows from the offer, its pop data and what the player owns now.
    /// It is called again at each refresh, because price and room can have changed since. The offer
    /// must have a consumeItem, as its price is read without a check.
    /// </summary>
    private MenuShopPlate.Arg ArgOf(CourseShopContents contents)
    {
        // Without pop data the plate gets no old price, no discount and no end time; with it,
        // PriceBefore is the plain quantity and Price what GetPrice makes of it.
        CourseShopPopData? pop = m_manager.GetPopData(contents.contentsId);
        SimpleItem price = contents.consumeItem!;
        SimpleItem? first = contents.itemList.FirstOrDefault();
        return new MenuShopPlate.Arg
        {
            Name = first is null ? "" : MenuUtility.GetItemName(first.itemId) ?? "",
            ItemList = contents.itemList.DeepClone(),
            ConsumeItemId = price.itemId,
            Price = CourseItemShopManager.GetPrice(price.quantity, pop),
            PriceBefore = pop is null ? 0 : price.quantity,
            SaleValue = pop?.discount ?? 0,
            Count = Room(contents),
            Poptype = pop?.popType ?? 0,
            Limit = pop?.endTime ?? 0,
            CourseShopContentsId = contents.contentsId,
            CourseShopCategoryId = contents.category,
            Parent = m_parent_plate,
            OnSelected = () => OnClickedButtonItem(contents.contentsId),
            OnDetail = () => onClickedButtonDetail(contents.contentsId),
            OnDisplayed = () => addDisplayedNewContentsIdList(contents),
        };
    }

    /// <summary>
    /// Refills and filters the existing plates for the current tab. It relies on
    /// m_select_tab_category being set first.
    /// </summary>
    private void updateView()
    {
        // Noted first, because updateUserDate compares against it and would otherwise call this
        // again on each frame.
        m_money_in_view = MenuUtility.GetConsumeItemCount(Currency);
        if (m_select_tab_category == TabCategory.Sale)
        {
            // Built on the first visit to the tab and then reused, so the order of the offers
            // stays the same.
            m_pop_course_shop_contents_list ??= SaleList();
            ShowWhetherSoldOut(m_pop_course_shop_contents_list.Count == 0);
            foreach (MenuShopPlate plate in Plates)
            {
                // Searches every category, and refills plates that are about to be hidden as well.
                // A plate whose offer is gone keeps its old content.
                if (getCourseShopContents(TabCategory.Num, plate.GetCourseShopContentsId()) is { } any)
                    plate.ChangeItem(ArgOf(any));
                plate.GameObject.SetActive(
                    m_pop_course_shop_contents_list.Exists(contents => contents.contentsId == plate.GetCourseShopContentsId())
                );
            }
            return;
        }
        bool has_any = false;
        foreach (MenuShopPlate plate in Plates)
        {
            // An offer may have gone with a new line-up.
            CourseShopContents? contents =
                plate.GetCourseShopCategoryId() == (int)m_select_tab_category
                    ? getCourseShopContents(m_select_tab_category, plate.GetCourseShopContentsId())
                    : null;
            // Needs an offer that still exists, has a first item, and is below the limit. For a
            // scenery owned once that is 1 < 1, so its plate is hidden.
            bool is_shown = contents is { itemList: [{ } first, ..] } && Owned(first.itemId) < Ceiling((int)m_select_tab_category);
            if (is_shown)
                plate.ChangeItem(ArgOf(contents!));
            plate.GameObject.SetActive(is_shown);
            has_any |= is_shown;
        }
        ShowWhetherSoldOut(!has_any);
    }

    /// <summary>
    /// The sign and the keeper's line change together; without a ListKeeper below this object just
    /// the sign changes.
    /// </summary>
    private void ShowWhetherSoldOut(bool is_sold_out)
    {
        m_obj_sold_out.SetActive(is_sold_out);
        GetComponentInChildren<ListKeeper>(includeInactive: true)
            ?.Say(is_sold_out ? "TEXT_ID_UI_KEEPER_TRACK_SOLD" : "TEXT_ID_UI_KEEPER_TRACK");
    }

    /// <summary>What is marked comes first.</summary>
    private List<CourseShopContents> SaleList()
    {
        // A line-up without a sale category gives an empty list, which updateView shows as sold
        // out.
        List<CourseShopContents> sale = getCourseShopCategory((int)TabCategory.Sale)?.courseShopContentsList ?? [];
        // Pop entries that are not in the sale find null and fall out at OfType; Distinct then
        // drops the second mention of an offer. With a sale of A, B, C and pops for C and X, the
        // steps give C, A, B, C and in the end C, A, B.
        return
        [
            .. m_manager
                .CourseItemShopPopDataList.Select(pop => sale.Find(contents => contents.contentsId == pop.contentsId))
                .OfType<CourseShopContents>()
                .Concat(sale)
                .Distinct(),
        ];
    }

    private void setupCategoryButton()
    {
        // The three lists below are read from the same source in the same order, so one index
        // means the same category in each.
        List<CourseShopCategory> categories = m_manager.CourseItemShopCategoryList;
        var arg = new SelectCategory.Arg(
            SelectCategory.CategoryType.Shop,
            [.. categories.Select(static one => one.category)],
            [.. categories.Select(static one => one.categoryName)],
            [.. categories.Select(static one => one.categoryIconImage)],
            select_index: 0,
            m_parent_obj_select_category
        );
        arg.OnSelected.AddListener(OnClickedButtonChangeCourseItemCategory);
        m_tabs = SelectCategory.Instantiate(arg);
        SelectTab(m_select_tab_category);
    }

    /// <summary>
    /// Moves the marked tab and then calls the handler itself, so the plates are updated even when
    /// the tab bar is missing. FindIndex gives -1 for a category that is not on sale.
    /// </summary>
    private void SelectTab(TabCategory category)
    {
        m_tabs
            .OrNull()
            ?.ChangeSelect(m_manager.CourseItemShopCategoryList.FindIndex(one => one.category == (int)category), flag_scroll: true);
        OnClickedButtonChangeCourseItemCategory((int)category);
    }

    public void OnClickedButtonChangeCourseItemCategory(int select_category)
    {
        m_select_tab_category = (TabCategory)select_category;
        m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = 1 };
        updateView();
    }

    /// <summary>
    /// Can be reached more than once for the same plate, hence the checks for ids already noted.
    /// </summary>
    private void addDisplayedNewContentsIdList(CourseShopContents contents)
    {
        if (contents.contentsId < 0)
            return;
        if (!m_displayed_new_contents_id_list.Contains(contents.contentsId))
            m_displayed_new_contents_id_list.Add(contents.contentsId);
        // Sections are noted by item id as well, but just for offers with exactly one item in
        // categories 1 to 4. A bundle marks its offer and none of its items.
        if (
            contents.category <= LAST_SECTION_CATEGORY
            && contents.itemList is [{ } only]
            && !m_displayed_new_section_id_list.Contains(only.itemId)
        )
            m_displayed_new_section_id_list.Add(only.itemId);
    }
}
