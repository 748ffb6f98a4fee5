/*
 * Draws a single shop offer and passes taps on to the callbacks in its Arg. Instantiate and
 * ChangeItem store the Arg and call Reflesh, which sets the parts one after another: banner, name
 * and price icons, first item, price, count, time and badge. A plate can be given another offer,
 * so each step has to switch parts off as well as on. OnUpdate watches whether the plate lies
 * within its scroll window and reports when it comes into view. Price icons load in the
 * background, with their routines kept in m_loads so that they can be stopped.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Shop;

namespace Tavrin.Client.Menu;

/// <summary>One offer of a shop: what it gives, its price, how many are left. It reports taps and decides nothing.</summary>
public sealed partial class MenuShopPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Shop/MenuShopPlate";
    private const string BUNDLE = "Assets/Data/Bundle/xxxxx/Menu/Shop",
        COLOR_SOLD_OUT = "ff0000";

    /// <summary>
    /// Slots in m_loads. Num sizes that array and has to stay last.
    /// </summary>
    private enum CoroutineId
    {
        ConsumeIcn,
        ConsumeSaleIcn,
        Num,
    }

    [SceneData]
    private Image m_image_banner = null!;

    [SceneData]
    private GameObject m_obj_ordinary = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private IconParts m_icon = null!;

    [SceneData]
    private GameObject m_obj_more = null!;

    /// <summary>
    /// May be missing from a template, so it is tested before use.
    /// </summary>
    [SceneData]
    private Label? m_text_description;

    [SceneData]
    private GameObject m_obj_key = null!;

    [SceneData]
    private GameObject m_obj_price = null!;

    [SceneData]
    private Image m_image_price = null!;

    [SceneData]
    private Label m_text_price = null!;

    [SceneData]
    private GameObject m_obj_sale = null!;

    [SceneData]
    private Image m_image_sale = null!;

    [SceneData]
    private Label m_text_price_before = null!;

    [SceneData]
    private Label m_text_price_sale = null!;

    [SceneData]
    private Label m_text_count = null!;

    [SceneData]
    private GameObject m_obj_time = null!;

    [SceneData]
    private Label m_text_time = null!;

    [SceneData]
    private TextTableText m_text_badge = null!;

    [SceneData]
    private GameObject m_obj_course_sale = null!;

    [SceneData]
    private GameObject m_obj_course_new = null!;
    /// <summary>
    /// One slot for each price icon, so that a new load stops its own predecessor and not the
    /// other's.
    /// </summary>
    private readonly Routine?[] m_loads = new Routine?[(int)CoroutineId.Num];
    private Arg? m_arg;
    /// <summary>
    /// Where the plate stood at the last check; OnUpdate compares with it to notice the moment of
    /// coming into view.
    /// </summary>
    private bool m_is_displayed;

    public static MenuShopPlate? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuShopPlate>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.ChangeItem(arg);
        return made;
    }

    /// <summary>
    /// Gives an existing plate another offer without building a new widget.
    /// </summary>
    public void ChangeItem(Arg arg)
    {
        m_arg = arg;
        Reflesh();
    }

    public void SetNewDraw(bool is_on) => m_obj_course_new.SetActive(is_on);

    /// <summary>
    /// Null before an offer is set, and for an offer without items.
    /// </summary>
    public SimpleItem? FirstItem => m_arg?.ItemList?.FirstOrDefault();

    /// <summary>
    /// -1 before an offer is set, the same value that Arg uses for none.
    /// </summary>
    public int GetCourseShopContentsId() => m_arg?.CourseShopContentsId ?? -1;

    public int GetCourseShopCategoryId() => m_arg?.CourseShopCategoryId ?? -1;

    /// <summary>
    /// An offer without items makes no sound, but OnSelected still runs.
    /// </summary>
    public void OnClickedButton()
    {
        PlayTouch();
        m_arg?.OnSelected?.Invoke();
    }

    public void OnClickedButtonDetail() => m_arg?.OnDetail?.Invoke();

    /// <summary>Only for a whole tap: a finger that moves the list touches offers, too.</summary>
    private void PlayTouch()
    {
        if (m_arg?.ItemList?.FirstOrDefault() is not { } item)
            return;
        SoundUtility.PlayMenuSE(
            ItemID.GetCategory(item.itemId) != Definitions.Item.CATEGORY_UNOPENED
                ? OutGame_SE.Menu_General_Press
                : ItemID.GetSubCategory(item.itemId) switch
                {
                    Definitions.Item.SUB_CATEGORY_UNOPENED_KIT => OutGame_SE.Menu_Shop_Press_Box,
                    Definitions.Item.SUB_CATEGORY_UNOPENED_MOTOR => OutGame_SE.Menu_General_Press,
                    _ => OutGame_SE.Menu_Shop_Press_Pouch,
                }
        );
    }

    /// <summary>
    /// Reports only the step from outside to inside: a plate that stays in view for 100 frames
    /// calls once, and again after it has been scrolled out and back. Without a listener the
    /// position is not worked out at all.
    /// </summary>
    protected override void OnUpdate()
    {
        if (m_arg?.OnDisplayed is not { } displayed)
            return;
        bool was = m_is_displayed;
        m_is_displayed = IsInWindow();
        if (m_is_displayed && !was)
            displayed();
    }

    /// <summary>
    /// A plate that is switched off and on again counts as newly displayed.
    /// </summary>
    protected override void OnDisabled() => m_is_displayed = false;

    /// <summary>
    /// Compares heights only, and part of the plate is enough. In a window from 100 to 500, a plate
    /// from 480 to 560 is in view and one from 500 to 580 is not, as touching edges do not count.
    /// Outside a scroll view it is taken as visible.
    /// </summary>
    private bool IsInWindow()
    {
        if (RectTransform is not { } node || GameObject.GetComponentInParent<ScrollView>()?.RectTransform is not { } window)
            return true;
        Rect own = App.Current.Interface.ScreenPlace(node);
        Rect view = App.Current.Interface.ScreenPlace(window);
        return own.Y < view.YMax && own.YMax > view.Y;
    }

    /// <summary>
    /// Loads still running would otherwise finish for a plate that is gone.
    /// </summary>
    protected override void OnDestroyed()
    {
        for (int i = 0; i < m_loads.Length; i++)
            MenuUtility.StopLoadSprite(ref m_loads[i]);
    }

    /// <summary>
    /// Draws the stored offer anew; does nothing until there is one.
    /// </summary>
    public void Reflesh()
    {
        if (m_arg is not { } arg)
            return;
        ShowBanner(arg.Creative);
        ShowName(arg);
        ShowFirstItem(arg.ItemList);
        ShowPrice(arg);
        ShowCount(arg);
        // A time below 1 means the offer has no reset, and the countdown is not started.
        m_obj_time.SetActive(arg.ResetAt >= 1);
        if (arg.ResetAt >= 1)
            Countdown.Show(m_text_time, arg.ResetAt);
        ShowBadge(arg);
    }

    private void ShowBanner(string creative)
    {
        // An empty name brings the ordinary view and hides the banner; any other hides the
        // ordinary view and loads the banner.
        m_obj_ordinary.SetActive(creative.Length == 0);
        if (creative.Length == 0)
            m_image_banner.GameObject.SetActive(false);
        else
            MenuUtility.LoadSprite(m_image_banner, BUNDLE, "Texture/", creative);
    }

    private void ShowName(Arg arg)
    {
        m_text_name.Text = TextTable.GetText(arg.Name);
        // Called after the text is set, since the parent's TextName, where there is one, is to
        // work with the new name.
        m_text_name.Transform.Parent?.GetComponent<TextName>()?.UpdateView();
        // Both icons are loaded whatever the offer, as ShowPrice decides only later whether the
        // ordinary or the sale block is seen.
        LoadPriceIcon(CoroutineId.ConsumeIcn, m_image_price, arg.ConsumeItemId);
        LoadPriceIcon(CoroutineId.ConsumeSaleIcn, m_image_sale, arg.ConsumeItemId);
    }

    private void LoadPriceIcon(CoroutineId id, Image? image, int item_id)
    {
        if (!image.IsAlive())
            return;
        // Stopped first, or a late sprite of the former offer could land on this one.
        MenuUtility.StopLoadSprite(ref m_loads[(int)id]);
        // Hidden until the sprite is there, so the former currency does not show meanwhile; when
        // loading fails it stays hidden.
        image.GameObject.SetActive(false);
        // The image may be gone by the time the sprite arrives, hence the check inside the
        // callback.
        m_loads[(int)id] = MenuUtility.LoadConsumeIconSprite(image, item_id, sprite =>
            image.OrNull()?.GameObject.SetActive(sprite is not null)
        );
    }

    private void ShowFirstItem(List<SimpleItem>? items)
    {
        SimpleItem? first = items?.FirstOrDefault();
        m_icon.GameObject.SetActive(first is not null);
        if (first is not null)
            MenuUtility.SetupIcon(
                m_icon,
                MenuUtility.ItemIconType.Text,
                instance_id: 0,
                first.itemId,
                first.rarity,
                pit: -1,
                QuantityText(first, 1)
            );
        // Only the first item has an icon; this mark stands for the others, from the second on.
        m_obj_more.SetActive(items is { Count: > 1 });
        // An unopened part is described by the text of the part inside it, so its id is converted
        // before the text id is built.
        if (m_text_description.IsAlive())
            m_text_description.Text = first is null
                ? ""
                : TextTable.GetText("TEXT_ID_ITEM_DESCRIPTION_" + MenuUtility.ConvertUnopenedPartsIDtoPartsID(first.itemId));
    }

    /// <summary>"x5"; tools come one by one and say nothing.</summary>
    internal static string QuantityText(SimpleItem item, int times) =>
        ItemID.GetSubCategory(item.itemId) == Definitions.Item.SUB_CATEGORY_TOOL ? "" : MenuUtility.CountText(item.quantity * times);

    private void ShowPrice(Arg arg)
    {
        // 80 after 100 is a sale. Equal prices, or a PriceBefore left at 0, show the ordinary
        // block.
        bool is_sale = arg.Price < arg.PriceBefore;
        m_obj_price.SetActive(!is_sale);
        m_obj_sale.SetActive(is_sale);
        // The labels of both blocks are filled, though just one block is active.
        m_text_price.Text = arg.Price.ToCommaString();
        m_text_price_sale.Text = arg.Price.ToCommaString();
        m_text_price_before.Text = arg.PriceBefore.ToCommaString();
        // What is sold out is as far away as what costs too much.
        ShowPayable(arg.ConsumeItemId, arg.Count == 0 ? int.MaxValue : arg.Price, m_obj_key);
    }

    /// <summary>Pale where the player has too little.</summary>
    internal static void ShowPayable(int item_id, int price, params ReadOnlySpan<GameObject> shown)
    {
        // Having exactly the price is enough: 100 held for a price of 100 is not pale.
        bool is_too_much = price > MenuUtility.GetConsumeItemCount(item_id);
        foreach (GameObject one in shown)
            MenuTutorialManager.LookOff(one, is_too_much);
    }

    private void ShowCount(Arg arg)
    {
        // Below 0 there is no limit to show; 0 is shown, in the sold-out colour. Course items show
        // no count.
        bool shows = !arg.IsCourseItem && arg.Count >= 0;
        if (shows)
            m_text_count.Text = TextTable.GetText(
                "TEXT_ID_SHOP_QUANTITY",
                MenuUtility.GetColorText(arg.Count.ToCommaString(), arg.Count < 1 ? COLOR_SOLD_OUT : null)
            );
        // The parent is switched, so that whatever surrounds the number goes with it.
        m_text_count.Transform.Parent!.GameObject.SetActive(shows);
    }

    private void ShowBadge(Arg arg)
    {
        // Course items carry picture marks in place of a written badge, so their text is left
        // empty and the badge hidden.
        string text = arg.IsCourseItem ? "" : BadgeText(arg);
        m_text_badge.text = text;
        m_text_badge.Transform.Parent!.GameObject.SetActive(text.Length > 0);
        if (!arg.IsCourseItem)
            return;
        m_obj_course_sale.SetActive(true);
        // Poptype counts from 1 and the children from 0: Poptype 2 lights the second child, and 0
        // lights none.
        foreach (Transform mark in m_obj_course_sale.Transform.Children)
            mark.GameObject.SetActive(mark.SiblingIndex + 1 == arg.Poptype);
    }

    /// <summary>
    /// Some cases give a text id and others finished words. A discount needs a SaleValue above 0,
    /// or there is no badge.
    /// </summary>
    private static string BadgeText(Arg arg) =>
        arg.Poptype switch
        {
            POP_TYPE_LIMITED => MenuUtility.GetTimeLimitText(arg.Limit, flag_second: false),
            POP_TYPE_NEW_CONTENTS => "TEXT_ID_SHOP_POP_NEW",
            POP_TYPE_RECOMMENDATION => "TEXT_ID_SHOP_POP_RECOMMENDATION",
            POP_TYPE_DISCOUNT when arg.SaleValue > 0 => TextTable.GetText("TEXT_ID_SHOP_POP_DISCOUNT", arg.SaleValue),
            _ => "",
        };
}
