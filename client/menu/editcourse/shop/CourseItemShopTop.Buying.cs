/*
 * Takes a click on an offer or on the shortage button through to a finished order.
 * requestBuycontents picks the contents and opens the confirm dialog, whose OK leads to Buy or
 * BuyShortage; both check the money and hand over to Order. Order sends nothing on an outdated
 * lineup, and after a purchase it updates the counts on the editor's plates. The shortage list is
 * derived from those plates and the lineup, so it has to be rebuilt when they change.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Orders, and what they change on the board.
public sealed partial class CourseItemShopTop
{
    private const string TITLE = "TEXT_ID_SHOP";

    /// <summary>The sections that the course uses beyond what there is, each with the number missing.</summary>
    private readonly List<CourseShopContents> m_shortage_contents_list = [];

    public bool IsShortage() => m_shortage_contents_list.Count > 0;

    public void SetButtonInteractableShortagePurchaseButton(bool flag) => m_button_ex_shortage_purchase.IsInteractable = flag;

    private void UpdateShortageButton() => SetButtonInteractableShortagePurchaseButton(IsShortage());

    /// <summary>
    /// Only adds to the list, so the list must be cleared before a second run. Sections that no
    /// offer sells on its own are left out.
    /// </summary>
    private void setupShortageContents()
    {
        foreach (
            MenuEditCourseEditPlateSection plate in m_course_edit_plate_section_list.Where(static plate => plate.HasCount < plate.UseCount)
        )
        {
            CourseShopContents? sold = m_manager
                .CourseItemShopCategoryList.SelectMany(static category => category.courseShopContentsList)
                .FirstOrDefault(contents => contents.itemList is [{ } only] && only.itemId == plate.SectionId);
            // Both directions of a section are one thing to buy.
            if (
                sold is null
                || SectionFactory.HasReverseSectionModel(plate.SectionId)
                    && m_shortage_contents_list.Exists(entry => entry.contentsId == sold.contentsId)
            )
                continue;
            // Copied, because the next step overwrites a quantity that would otherwise change in
            // the lineup as well.
            CourseShopContents missing = sold.DeepClone()!;
            // With 5 used and 2 owned this is 3. From here on the quantity is the number to buy,
            // and both the total and the order read it so.
            missing.itemList[0].quantity = plate.UseCount - plate.HasCount;
            m_shortage_contents_list.Add(missing);
        }
    }

    /// <summary>
    /// The discount is cut to whole coins for one piece and then multiplied: 55 at 10 percent off
    /// is 49, so three cost 147, not 148.
    /// </summary>
    private int TotalOf(CourseShopContents contents, int count) =>
        count * CourseItemShopManager.GetPrice(contents.consumeItem!.quantity, m_manager.GetPopData(contents.contentsId));

    private int ShortageTotal => m_shortage_contents_list.Sum(entry => TotalOf(entry, entry.itemList[0].quantity));

    private void OnClickedButtonItem(int contents_id) =>
        requestBuycontents(getCourseShopContents(m_select_tab_category, contents_id), is_shortage: false);

    public void OnClickedButtonShortagePurchase()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        requestBuycontents(contents: null, is_shortage: true);
    }

    private void requestBuycontents(CourseShopContents? contents, bool is_shortage)
    {
        // Puts the missing sections together as one offer for the dialog, with id and currency of
        // the first. The order itself is made from the list, entry by entry.
        if (is_shortage && m_shortage_contents_list.FirstOrDefault() is { } first)
            contents = new CourseShopContents
            {
                contentsId = first.contentsId,
                category = first.category,
                consumeItem = first.consumeItem,
                itemList = [.. m_shortage_contents_list.SelectMany(static entry => entry.itemList)],
            };
        // Ends here when there is no such offer, nothing is missing or the offer is empty.
        if (contents is not { itemList: [{ } item, ..] })
            return;
        // Only a single piece is stopped this early; for packs and sets the dialog checks the
        // limit.
        if (contents.itemList.Count == 1 && item.quantity == 1 && Owned(item.itemId) >= MenuEditCourseManager.MAX_CAN_PURCHASE_QUANTITY)
            MenuUtility.InstantiateMessageBoxOk(
                "TEXT_ID_COURSE_EDIT_BUY_OVER_LIMIT_QUANTITY",
                on_finished: null,
                "TEXT_ID_COURSE_EDIT_BUY"
            );
        else
            createConfirmDialogBuy(contents, is_shortage);
    }

    private void Buy(CourseShopContents contents, int count)
    {
        // A count below 1 ends it before the money is looked at.
        if (count < 1 || !MenuUtility.CheckMoneyItemCount(contents.consumeItem!.itemId, TotalOf(contents, count), TITLE))
            return;
        Order([new CourseShopContentsOrder { contentsId = contents.contentsId, quantity = count }]);
    }

    private void BuyShortage()
    {
        // The money is checked once for the sum, since the entries go out together in one order.
        if (MenuUtility.CheckMoneyItemCount(Currency, ShortageTotal, TITLE))
            Order([
                .. m_shortage_contents_list.Select(static entry => new CourseShopContentsOrder
                {
                    contentsId = entry.contentsId,
                    quantity = entry.itemList[0].quantity,
                }),
            ]);
    }

    private void Order(List<CourseShopContentsOrder> order)
    {
        if (!m_manager.IsRequestedCourseItemShopLineup)
        {
            // Nobody pays another price than he has seen.
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_SHOP_LIST_UPDATE", ReadAgain, flag_error_se: true);
            return;
        }
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_Shop_Buy_Decide);
        m_manager.RequestBuyContents(order, is_bought =>
        {
            // The answer can come after the shop was closed; then its plates and views must not be
            // touched.
            if (IsDestroyed)
                return;
            if (!is_bought)
            {
                ReadAgain();
                return;
            }
            // Runs before the message, so that the view drawn after it already has the new counts
            // and shortages.
            updateCourseEditPlate();
            m_has_bought = true;
            UserDataHolder.ItemListMoney.SetDirty();
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_COURSE_EDIT_BUY_DONE", updateView);
        });
    }

    /// <summary>Other prices hold now. The player stays where he is.</summary>
    private void ReadAgain() =>
        m_manager.RequestCourseItemLineup(is_known =>
        {
            // If the request fails, the lineup and the view stay as they were.
            if (!is_known || IsDestroyed)
                return;
            m_pop_course_shop_contents_list = null;
            updateView();
        });

    /// <summary>A sale ends while the shop stands open.</summary>
    protected override void OnNewHour()
    {
        // An empty lineup counts as outdated too, so one that failed to load is asked for again
        // here.
        if (!m_manager.IsRequestedCourseItemShopLineup)
            ReadAgain();
    }

    private void updateCourseEditPlate()
    {
        foreach (SimpleItem item in m_manager.AddItemList)
        {
            // More than one plate can show the same section, and each of them gets the new count.
            foreach (
                MenuEditCourseEditPlateSection plate in m_course_edit_plate_section_list.Where(plate => plate.SectionId == item.itemId)
            )
                plate.SetCount(plate.UseCount, plate.HasCount + item.quantity);
            MenuUtility.SetDirty(item.itemId);
        }
        // Rebuilt from the new counts: with 5 used, 2 owned and 3 bought, the entry is gone.
        m_shortage_contents_list.Clear();
        setupShortageContents();
        // The shortage tab would have nothing left to show.
        if (!IsShortage() && m_select_tab_category == TabCategory.ShortagePurchase)
            SelectTab(TabCategory.Straight);
        UpdateShortageButton();
    }
}
