/*
 * Fills the shelf from the shared line-up: setupCategory picks a category and builds the tabs, and
 * updateViewList draws its offers as banners and plates. The choice is kept in m_select_category,
 * so setupCategory has to run before the first updateViewList. Plates are reused from one category
 * to the next rather than made anew. Drawing also raises the flags from which the greeting is put
 * together. ShowWanted scrolls to what the caller's screen needs once the layout has settled.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;
using static Tavrin.Protocol.Definitions.Shop;

namespace Tavrin.Client.Menu;

// Categories, and the offers of the chosen one.
public sealed partial class MenuShopTop
{
    [SceneData]
    private Label m_text_cost_update = null!;

    [SceneData]
    private Image m_image_cost_update = null!;

    [SceneData]
    private RectTransform m_parent_obj_category = null!;

    /// <summary>Banners take the whole width, above all others.</summary>
    [SceneData]
    private RectTransform m_parent_obj_banner = null!;

    [SceneData]
    private RectTransform m_parent_obj_list = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private GameObject m_obj_sold_out = null!;

    [SceneData]
    private GameObject m_obj_price_update = null!;

    [SceneData]
    private GameObject m_obj_update_max = null!,
        m_obj_change = null!;
    /// <summary>
    /// The gap left between the window's upper edge and the plate that ShowWanted scrolls to.
    /// </summary>
    private const float ROOM_ABOVE = 14;
    /// <summary>
    /// ShowWanted measures places on the screen, which are right only after the new plates have
    /// been laid out; Setup waits this long.
    /// </summary>
    private const int FRAMES_TO_LAY_OUT = 2;
    /// <summary>
    /// Holds a category's own number, not its place in the list, so the choice survives a new order
    /// of the line-up. Below 0 nothing has been chosen yet.
    /// </summary>
    private int m_select_category = -1;
    /// <summary>
    /// Raised while offers are drawn and not lowered here, so they tell what has been shown since
    /// the screen opened, not what the current category holds.
    /// </summary>
    private bool m_flag_limited,
        m_flag_new_contents,
        m_flag_recommend;

    /// <summary>The kind of category that the caller's screen is about; below 0 the first one stands open.</summary>
    private int PreselectedType =>
        m_shop_type switch
        {
            ShopType.Labo or ShopType.Dressup or ShopType.Pvp => CATEGORY_TYPE_CONSUME_ITEM,
            ShopType.Upgrade or ShopType.Tradition or ShopType.Awakening => CATEGORY_TYPE_CUSTOMIZE_ITEM,
            _ => -1,
        };

    /// <summary>Whether the caller's screen sends the player for such a thing, and it doesn't stand at the top of the shelf.</summary>
    private bool IsWanted(SimpleItem? item) =>
        item is not null
        && ItemID.GetSubCategory(item.itemId) is var kind
        && m_shop_type switch
        {
            ShopType.Dressup => kind is SUB_CATEGORY_ITEM_SPRAY or SUB_CATEGORY_ITEM_STICKER or SUB_CATEGORY_ITEM_STYLING_MESH,
            ShopType.Tradition or ShopType.Awakening => kind
                is SUB_CATEGORY_CUSTOMIZE_ITEM_OTHER
                    or SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_SUCCESS_RATE_UP
                    or SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_WILD,
            _ => false,
        };

    /// <summary>
    /// Tries three matches, from the closest to the loosest: the very item tried on in the dress-up
    /// screen, then one of its sub-category, then whatever IsWanted accepts for this shop type.
    /// Only the list is searched, not the banners, and with no match the scroll position stays.
    /// </summary>
    private void ShowWanted()
    {
        MenuShopPlate[] plates = m_parent_obj_list.GameObject.GetComponentsInChildren<MenuShopPlate>();
        int tried = (int)((m_prev_manager as MenuDressUpSelectItem.ParamInfo)?.Tried ?? 0),
            kind = ItemID.GetSubCategory(tried);
        MenuShopPlate? wanted = Array.Find(plates, plate => plate.FirstItem?.itemId == tried)
            ?? Array.Find(plates, plate => plate.FirstItem is { } item && ItemID.GetSubCategory(item.itemId) == kind)
            ?? Array.Find(plates, plate => IsWanted(plate.FirstItem));
        if (wanted is null)
            return;
        RectTransform window = m_scroll_rect.Viewport.OrNull() ?? m_scroll_rect.RectTransform!;
        // The height that doesn't fit into the window, which is the whole distance the list can
        // scroll.
        float room = m_scroll_rect.Content!.Rect.Height - window.Rect.Height;
        Rect seen = App.Current.Interface.ScreenPlace(window),
            place = App.Current.Interface.ScreenPlace(wanted.RectTransform!);
        // Turns a distance on the screen into units of the content. If the window is 800 high on
        // the screen and 400 in units, a plate 200 below its top gives 200 / 800 * 400 - 14 = 86.
        // This equals the distance from the top of the content only while the list is scrolled to
        // its top.
        float below = (seen.YMax - place.YMax) / seen.Height * window.Rect.Height - ROOM_ABOVE;
        // 1 is the top and 0 the bottom: 86 of a room of 600 gives about 0.86. The clamp holds
        // plates near either end within the range, and the check on room avoids dividing by zero
        // when everything fits.
        if (room > 0)
            m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = 1 - Math.Clamp(below / room, 0, 1) };
    }

    private void setupCategory()
    {
        List<ShopCategoryData> categories = [.. LineUp.GetLineUp().OrderBy(static category => category.orderId)];
        if (categories.Count == 0)
            return;
        // The last category of the wanted type is taken if there are several; -1 if there is none.
        int wanted = categories.FindLastIndex(category => category.categoryType == PreselectedType);
        // An earlier choice goes first, then the caller's type, then the first category with an
        // offer left.
        int selected =
            m_select_category >= 0 ? categories.FindIndex(category => category.category == m_select_category)
            : wanted >= 0 ? wanted
            : categories.FindIndex(static category => category.shopContentsList.Exists(HasLeft)); // the first shelf with something on it
        // The searches give -1 when the chosen category is gone or everything is sold out; the
        // first tab is opened then.
        selected = Math.Max(0, selected);
        m_select_category = categories[selected].category;

        // The method can run again after the line-up has changed, so the old tabs go before new
        // ones are made.
        m_parent_obj_category.GameObject.RemoveChildren();
        var tabs = new SelectCategory.Arg(
            SelectCategory.CategoryType.Shop,
            [.. categories.Select(static category => category.category)],
            [.. categories.Select(static category => category.categoryName)],
            [.. categories.Select(static category => category.categoryIcon)],
            selected,
            m_parent_obj_category
        );
        tabs.OnSelected.AddListener(OnClickedButtonCategory);
        SelectCategory.Instantiate(tabs);
    }

    public void OnClickedButtonCategory(int category)
    {
        m_select_category = category;
        // The scroll view is shared by the categories and would otherwise keep the position of the
        // last one.
        ScrollToTop();
        updateViewList();
    }

    private void ScrollToTop() => m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = 1 };

    private void updateViewList()
    {
        if (m_manager == null)
            return;
        ShowPriceOfNewOffers(LineUp.GetUpdateConsumeItem());
        ShopCategoryData? category = FindCategory();
        // An offer whose first item is missing or has no positive id is left out. If the chosen
        // category is no longer in the line-up, the list is empty and the sold-out sign appears.
        List<ShopContents> offers = category?.shopContentsList.FindAll(static offer =>
            HasLeft(offer) && offer.itemList?.FirstOrDefault() is { itemId: > 0 }
        )
            ?? [];
        // In other categories no badge is looked up, so their offers don't raise the greeting
        // flags either.
        bool has_badges = category?.categoryType is CATEGORY_TYPE_FOR_A_LIMITED_TIME or CATEGORY_TYPE_PICK_UP;
        // The two filters are opposites, so an offer lands either among the banners or in the
        // list, never in both.
        ShowOffers(m_parent_obj_banner, offers.FindAll(static offer => offer.contentsImage.Length > 0), has_badges);
        ShowOffers(m_parent_obj_list, offers.FindAll(static offer => offer.contentsImage.Length == 0), has_badges);
        m_obj_sold_out.SetActive(offers.Count == 0);
    }

    private void ShowOffers(RectTransform parent, List<ShopContents> offers, bool has_badges)
    {
        // Plates are matched to offers by position. Going from 5 offers to 3 refills plates 0 to
        // 2, and HideFrom is told to begin at 3.
        for (int i = 0; i < offers.Count; i++)
            ShowOffer(parent, i, offers[i], has_badges ? FindPop(offers[i]) : null);
        CellGrid.HideFrom(parent, offers.Count);
        parent.GameObject.SetActive(offers.Count > 0);
    }

    private void ShowPriceOfNewOffers(SimpleItem? price)
    {
        m_text_cost_update.Text = (price?.quantity ?? 0).ToCommaString();
        if (price is not null)
        {
            MenuUtility.LoadConsumeIconSprite(m_image_cost_update, price.itemId);
            MenuShopPlate.ShowPayable(price.itemId, price.quantity, m_obj_price_update);
        }
        // Only a negative quantity means that no further renewal can be had. A missing price and a
        // price of 0 both count as available.
        bool has_left = price is not { quantity: < 0 };
        m_obj_price_update.SetActive(has_left);
        m_obj_update_max.SetActive(!has_left);
        MenuTutorialManager.LookOff(m_obj_change, !has_left); // a touch tells why
    }

    private ShopCategoryData? FindCategory() => LineUp.GetLineUp().Find(category => category.category == m_select_category);

    /// <summary>Whether the player has bought all that there was of these things.</summary>
    internal static bool AreSoldOut(ICollection<int> items)
    {
        List<ShopContents> offers = OffersOf(items);
        // Things that no offer contains are not sold out, just not sold; without the count check
        // an empty list would pass as sold out.
        return offers.Count > 0 && !offers.Exists(HasLeft);
    }

    /// <summary>Much is sold on some days only.</summary>
    internal static bool IsOnSale(int item) => OffersOf([item]).Exists(HasLeft);

    /// <summary>
    /// An offer counts as soon as one of its items matches, so sets are found as well. Categories
    /// aren't compared, and an offer that stands in two of them appears twice, which doesn't alter
    /// the answer of either caller.
    /// </summary>
    private static List<ShopContents> OffersOf(ICollection<int> items) =>
        [
            .. LineUp
                .GetLineUp()
                .SelectMany(static category => category.shopContentsList)
                .Where(offer => offer.itemList?.Exists(item => items.Contains(item.itemId)) == true),
        ];

    /// <summary>
    /// A negative limit means unlimited. With a limit of 3, two purchases leave one and the third
    /// ends the offer.
    /// </summary>
    internal static bool HasLeft(ShopContents offer) => offer.contentsLimit < 0 || offer.buyCount < offer.contentsLimit;

    /// <summary>
    /// If an offer has several badges, the one with the lowest popType wins; null if it has none.
    /// </summary>
    private static ShopPopData? FindPop(ShopContents offer) =>
        LineUp.GetPopContontsIdList().Where(pop => pop.contentsId == offer.contentsId).MinBy(static pop => pop.popType);

    private void ShowOffer(RectTransform parent, int index, ShopContents offer, ShopPopData? pop)
    {
        m_flag_limited |= pop?.popType == POP_TYPE_LIMITED;
        m_flag_new_contents |= pop?.popType == POP_TYPE_NEW_CONTENTS;
        m_flag_recommend |= pop?.popType == POP_TYPE_RECOMMENDATION;
        SimpleItem price = offer.consumeItem ?? new SimpleItem();
        int id = offer.contentsId;
        long limit = pop?.endTime ?? 0;
        // Count is what remains, 5 - 2 = 3 for instance, with -1 for unlimited. The click handlers
        // keep the id and end time rather than the offer itself.
        MenuShopPlate.Arg arg = new()
        {
            Creative = offer.contentsImage,
            Name = offer.contentsName,
            ItemList = offer.itemList,
            ConsumeItemId = price.itemId,
            Price = price.quantity,
            PriceBefore = offer.beforeConsumeItemQuantity,
            SaleValue = pop?.discount ?? 0,
            Count = offer.contentsLimit < 0 ? -1 : offer.contentsLimit - offer.buyCount,
            Poptype = pop?.popType ?? -1,
            Limit = limit,
            Parent = parent,
            OnSelected = () => OnClickedButtonItem(id, limit),
            OnDetail = () => OnClickedButtonDetail(id),
        };
        // A new plate is made only beyond the existing children. This keeps index and child in
        // step as long as offers are drawn from 0 upwards, as ShowOffers does.
        if (index >= parent.ChildCount)
            MenuShopPlate.Instantiate(arg);
        else if (parent.GetChild(index).GetComponent<MenuShopPlate>() is { } plate)
        {
            plate.ChangeItem(arg);
            plate.GameObject.SetActive(true);
        }
    }
}
