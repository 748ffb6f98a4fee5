/*
 * Builds and runs the palette from which sections and sceneries are chosen. setSectionPlate makes
 * the plates from the manager's stock, and the tabs share one scroll view by showing the plates of
 * one category and hiding the rest. A tap on a section plate goes to addCourse, which places or
 * swaps it, and then marks the plate and fills the detail panel. m_select_plate and
 * m_select_sectin_category hold the choice that marking and panel are drawn from, so they have to
 * be set before MarkPlates and TellChosen run.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// The palette: a tab for each kind of section and one for sceneries, and a plate for each way in which a section can lie.
public sealed partial class MenuEditCourseEdit
{
    /// <summary>
    /// The values index s_tabs and are compared with the Category of a plate, so a change here has
    /// to be made in both places. Num equals the length of s_tabs.
    /// </summary>
    public enum SectinCategory
    {
        Straight = 1,
        Corner = 2,
        Special = 3,
        Changer = 4,
        Ornament = 5,
        Background = 6,
        Num = 7,
    }

    private const int NO_TAB = -1;
    /// <summary>
    /// Tab number by category: Straight (1) has tab 0, Changer (4) tab 3 and Background (6) tab 4,
    /// while Ornament has none. A category given to OnClickedButtonChangeSectionCategory needs a
    /// tab, because NO_TAB is no valid index for the scroll positions.
    /// </summary>
    private static readonly int[] s_tabs = [NO_TAB, 0, 1, 2, 3, NO_TAB, 4];

    [SceneData]
    private ScrollView m_scroll_rect_section_list = null!;

    [SceneData]
    private GameObject m_scroll_rect_back_groud_list = null!;

    [SceneData]
    private RectTransform m_obj_back_ground_list = null!;

    [SceneData]
    private UIImageContainer[] m_section_group_select = [];

    [SceneData]
    private TextTableText[] m_text_section_group = [];

    [SceneData]
    private Label m_select_section_name_text = null!;

    [SceneData]
    private GameObject m_obj_select_section_price = null!;

    [SceneData]
    private Image m_select_section_price_icon = null!;

    [SceneData]
    private Label m_select_section_price_text = null!;
    /// <summary>
    /// The first list holds what lies in the tabbed scroll view, sceneries included; the second
    /// holds the sceneries of the separate background list.
    /// </summary>
    private readonly List<MenuEditCourseEditPlateSection> m_plate_section_list = [],
        m_plate_background_list = [];
    /// <summary>
    /// Indexed by tab number, not by category.
    /// </summary>
    private readonly float[] m_scroll_pos_list = new float[s_tabs.Length];
    private SectinCategory m_select_sectin_category = SectinCategory.Straight;
    private MenuEditCourseEditPlateSection? m_select_plate;
    /// <summary>
    /// Ids of the items whose plates were displayed, null until the first one reports.
    /// </summary>
    private List<int>? m_no_shop_item_display_list;

    private void setSectionPlate()
    {
        removeAllSectionPlate();
        for (int i = 0; i < m_manager.StockSectionItemList.Count; i++)
        {
            CourseItem kind = m_manager.StockSectionItemList[i];
            // Labels are matched to the stock by position, and kinds beyond the last label go
            // without one.
            if (i < m_text_section_group.Length)
                m_text_section_group[i].text = kind.categoryName;
            foreach (SimpleItem item in kind.itemList)
            {
                if (ItemID.GetSubCategory(item.itemId) != SUB_CATEGORY_COURSE_SECTION_3_LANE)
                    continue;
                AddSectionPlate(kind.category, item, 0);
                // A section with a model for the reverse gets a second plate with direction 1, so
                // one item can have two plates.
                if (SectionFactory.HasReverseSectionModel(item.itemId))
                    AddSectionPlate(kind.category, item, 1);
            }
        }
        foreach (SimpleItem item in m_manager.StockBackgroundItemList)
        {
            // Sceneries the player has none of are left out, whereas sections are listed even at
            // zero.
            if (item.quantity < 1 || ItemID.GetSubCategory(item.itemId) != SUB_CATEGORY_COURSE_SECTION_BACK_GROUND_3_LANE)
                continue;
            AddSceneryPlate(item, m_scroll_rect_section_list.Content!, m_plate_section_list);
            AddSceneryPlate(item, m_obj_back_ground_list, m_plate_background_list);
        }
        // The plate chosen before has just been destroyed, so its successor is looked up by
        // section and direction. If there is none, only the frames are drawn.
        if (m_select_plate is { } chosen && FindPlate(chosen.SectionId, chosen.DirectionId) is { } again)
            updateSelectPlateAndName(again);
        else
            MarkPlates();
    }

    private void AddSectionPlate(int category, SimpleItem item, int direction)
    {
        // In the tutorial, gifts are taken off the quantity given to the plate: with 5 in stock
        // and 2 of them gifts it gets 3. SetCount below still gets the full 5.
        int gift = m_is_tutorial ? s_gifts.GetValueOrDefault(item.itemId) : 0;
        var arg = new MenuEditCourseEditPlateSection.Arg(
            m_scroll_rect_section_list.Content!,
            item.itemId,
            direction,
            category,
            item.rarity,
            gift > 0,
            item.quantity - gift
        )
        {
            ShopPrice = ShopInfo(item.itemId)?.GetDiscountPrice() ?? 0,
            OnClickedExecute = onClickButtonSectionPlate,
            OnHoldExecute = onHoldButtonSectionPlate,
            OnDisplayed = addDisplayedSectionList,
        };
        if (MenuEditCourseEditPlateSection.Instantiate(arg) is not { } plate)
            return;
        // Uses are counted by item, whichever way the section lies: two laid one way and one the
        // other make 3 on both plates.
        plate.SetCount(Edited.sectionList.Count(section => section.itemId == item.itemId), item.quantity);
        plate.SetNewDraw(!MenuEditCourseManager.IsDisplayedCourseEditNew(item.itemId));
        m_plate_section_list.Add(plate);
    }

    private void AddSceneryPlate(SimpleItem item, RectTransform parent, List<MenuEditCourseEditPlateSection> list)
    {
        var arg = new MenuEditCourseEditPlateSection.Arg(parent, item.itemId, direction_id: 0, (int)SectinCategory.Background, item.rarity)
        {
            ShopPrice = -1,
            OnClickedExecute = onClickButtonChangeBackGround,
            OnHoldExecute = onHoldButtonSectionPlate,
            OnDisplayed = addDisplayedSectionList,
        };
        if (MenuEditCourseEditPlateSection.Instantiate(arg) is not { } plate)
            return;
        // A scenery is not used up by laying it, so the plate shows no count.
        plate.SetCountDraw(false);
        plate.SetNewDraw(!MenuEditCourseManager.IsDisplayedCourseEditNew(item.itemId));
        list.Add(plate);
    }

    /// <summary>Taken out at once, so that the new ones stand in their places.</summary>
    private void removeAllSectionPlate()
    {
        foreach (MenuEditCourseEditPlateSection plate in m_plate_section_list.Concat(m_plate_background_list))
            RaceUtility.DestroyNode(plate.GameObject);
        // Both lists are emptied with the plates, or FindPlate could return a destroyed one.
        m_plate_section_list.Clear();
        m_plate_background_list.Clear();
    }

    /// <summary>
    /// Hidden plates stay in the list; adjustPlateSectionListHolizontalNormalizePosition relies on
    /// the active flag set here.
    /// </summary>
    private void updateSectionList() =>
        m_plate_section_list.ForEach(plate => plate.GameObject.SetActive(plate.Category == (int)m_select_sectin_category));

    /// <summary>
    /// Searches the tabbed list only. Null if the stock has no such section in that direction.
    /// </summary>
    private MenuEditCourseEditPlateSection? FindPlate(int section_id, int direction) =>
        m_plate_section_list.Find(plate => plate.SectionId == section_id && plate.DirectionId == direction);

    // Tabs. Each remembers how far its list was pulled.

    public void OnClickedButtonChangeSectionCategory(int section_category_type)
    {
        changeScrollSectionAndBackground(false); // the menu may have left the sceneries there
        if (section_category_type == (int)m_select_sectin_category)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        int old_tab = s_tabs[(int)m_select_sectin_category],
            new_tab = s_tabs[section_category_type];
        // Noted before the plates change, because the tabs share one scroll view and its position
        // would then belong to the new list.
        m_scroll_pos_list[old_tab] = m_scroll_rect_section_list.NormalizedPosition.X;
        m_select_sectin_category = (SectinCategory)section_category_type;
        MarkTab(m_select_sectin_category);
        updateSectionList();
        // Changing to or from the sceneries also changes what the detail panel describes.
        TellChosen();
        ScrollTo(m_scroll_pos_list[new_tab]);
    }

    /// <summary>
    /// A category without a tab matches no index, so that no tab is lit.
    /// </summary>
    private void MarkTab(SectinCategory category)
    {
        for (int i = 0; i < m_section_group_select.Length; i++)
            m_section_group_select[i].Index = i == s_tabs[(int)category] ? 1 : 0;
    }

    /// <summary>Once the list is laid out.</summary>
    private void ScrollTo(float position) =>
        waitFrameAction(1, () =>
            m_scroll_rect_section_list.NormalizedPosition = m_scroll_rect_section_list.NormalizedPosition with { X = position }
        );

    private void adjustPlateSectionListHolizontalNormalizePosition(int section_id, int direction_id)
    {
        if (FindPlate(section_id, direction_id) is not { } wanted)
            return;
        List<MenuEditCourseEditPlateSection> shown = m_plate_section_list.FindAll(static plate => plate.GameObject.ActiveSelf);
        // The position runs from 0 for the first plate to 1 for the last: the third of 5 gives 2 /
        // 4 = 0.5. A plate hidden by the current tab gives index -1, which becomes 0. With fewer
        // than two plates the division would be by zero, and there is nothing to scroll.
        if (shown.Count >= 2)
            ScrollTo((float)Math.Max(0, shown.IndexOf(wanted)) / (shown.Count - 1));
    }

    // Plates

    private void onClickButtonSectionPlate(MenuEditCourseEditPlateSection plate)
    {
        bool is_change = m_select_operation_section_mode == OperationSectionMode.Change;
        int active = m_builder.GetActiveIndex();
        // The same section turned round needs no other one.
        bool is_same =
            is_change && active >= 0 && active < Edited.sectionList.Count && Edited.sectionList[active].itemId == plate.SectionId;
        // One more must be in stock than is in use: with 3 owned, a third can be laid, but a
        // fourth is refused as 3 is less than 3 + 1. Plates with IsBuyShop pass without this
        // count.
        if (!plate.IsBuyShop() && !is_same && plate.HasCount < plate.UseCount + 1)
            drawWarningText("TEXT_ID_COURSE_EDIT_NOTIFY_CANT_BUY");
        else
            addCourse(plate.SectionId, plate.DirectionId, is_change);
        // The plate is marked even if the section was refused.
        updateSelectPlateAndName(plate);
    }

    private void onHoldButtonSectionPlate(MenuEditCourseEditPlateSection plate)
    {
        // The camera takes no input while the item's details are open; the callback gives it back.
        m_edit_camera.IsCourseEditInputDisable = true;
        MenuUtility.OnHoldIconDefault(new MenuUtility.ItemInfo(plate.SectionId, plate.Rarity, flag_check: false), () =>
            m_edit_camera.IsCourseEditInputDisable = false
        );
    }

    private void updateSelectPlateAndName(MenuEditCourseEditPlateSection plate)
    {
        m_select_plate = plate;
        MarkPlates();
        TellChosen();
    }

    /// <summary>Beside "Swap" stands what is marked in the list below.</summary>
    private void TellChosen()
    {
        // The separate background list counts as well as the Background tab, since it can be open
        // over another tab. With no plate chosen yet, the panel is filled for section 0.
        if (m_scroll_rect_back_groud_list.ActiveSelf || m_select_sectin_category == SectinCategory.Background)
            updateSectionDetail(Edited.scenery, direction_id: 0);
        else
            updateSectionDetail(m_select_plate?.SectionId ?? 0, m_select_plate?.DirectionId ?? 0);
    }

    /// <summary>The section that was touched last, and the scenery that the course has.</summary>
    private void MarkPlates()
    {
        // A scenery can have a plate in both lists, so it is matched by id and both get the frame.
        // A section is matched by plate, so that its reverse stays unmarked.
        foreach (MenuEditCourseEditPlateSection plate in m_plate_section_list.Concat(m_plate_background_list))
            plate.SetSelectFrame(
                plate.Category == (int)SectinCategory.Background ? plate.SectionId == Edited.scenery : plate == m_select_plate
            );
    }

    private void updateSectionDetail(int section_id, int direction_id)
    {
        m_select_section_name_text.Text = TextTable.GetText(MenuEditCourseManager.GetSectionName(section_id, direction_id) ?? "");
        SectionShopInfo? offer = ShopInfo(section_id);
        int price = offer?.GetDiscountPrice() ?? 0;
        // A price above 0 means there is an offer, so its currency can be read. Without an offer
        // the price is 0 and its display is hidden.
        if (price > 0)
            MenuUtility.LoadConsumeIconSprite(m_select_section_price_icon, offer!.Currency);
        m_obj_select_section_price.SetActive(price > 0);
        m_select_section_price_text.Text = price.ToCommaString();
    }

    // What the player has seen is new no more, from the next edit on.

    private void resettingSectionPlateNew()
    {
        // The marks are asked from the manager, not from m_no_shop_item_display_list, so a plate
        // seen during this edit does not lose its mark by being displayed alone.
        foreach (MenuEditCourseEditPlateSection plate in m_plate_section_list)
            plate.SetNewDraw(!MenuEditCourseManager.IsDisplayedCourseEditNew(plate.SectionId));
    }

    private void addDisplayedSectionList(int section_id)
    {
        m_no_shop_item_display_list ??= [];
        // Several plates can report the same id, such as both directions of one section.
        if (!m_no_shop_item_display_list.Contains(section_id))
            m_no_shop_item_display_list.Add(section_id);
    }

    private void saveDisplayedSection()
    {
        // If no plate was displayed, nothing is written. The list is kept, so a later save passes
        // the earlier ids again.
        if (m_no_shop_item_display_list is { } seen)
            MenuEditCourseManager.SaveCourseEditNew(seen);
    }
}
