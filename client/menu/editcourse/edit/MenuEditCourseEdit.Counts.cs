/*
 * Keeps the editor's figures on track sections: how many are laid, how many the player lacks and
 * what they cost. updateSectionUseCount recounts the edited course into m_use_section_info and
 * then refreshes the plates and labels, so it has to run after each change to the sections or the
 * stock. setShopItemLineup fills the price list that ShopInfo searches. The purchase button opens
 * the shop and has the count redone after the reload.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// How much track the course takes, how much of it is missing, and what the shop asks for it.
public sealed partial class MenuEditCourseEdit
{
    /// <summary>
    /// Holds two different measures: use counts single sections, while DicSectionCount counts
    /// entries. Two entries of an item that is a group of 3 give 6 in use, but 2 in the dictionary.
    /// </summary>
    public sealed class UseSctionInfo
    {
        public int use,
            max = EDIT_SECTION_MAX;

        /// <summary>Entries of the course by item.</summary>
        public Dictionary<int, int> DicSectionCount { get; } = [];

        /// <summary>
        /// Reaching the maximum exactly is allowed: with 98 of 100 in use, adding 2 fits and adding
        /// 3 is over.
        /// </summary>
        public bool IsOver(int add) => use + add > max;
    }

    public sealed record SectionShopInfo(int ItemId, int Category, int Price, int Currency, int Discount, bool IsNotForSale)
    {
        /// <summary>
        /// Multiplies before dividing, as whole numbers would otherwise lose the discount, and
        /// rounds down: 10 off 55 gives 4950 / 100 = 49. A 0 can also mean that the item isn't for
        /// sale.
        /// </summary>
        public int GetDiscountPrice() => IsNotForSale ? 0 : (100 - Discount) * Price / 100;
    }

    private const int LAST_SECTION_CATEGORY = 4;
    private static readonly Color NotPossessedTextOutoineColorBlack = new(0, 0, 0, 0.5f),
        NotPossessedTextOutoineColorWhite = new(1, 1, 1, 0.5f);

    [SceneData]
    private Label m_text_use_count = null!;

    [SceneData]
    private Label m_text_not_have = null!;

    [SceneData]
    private Label m_text_not_have_count = null!;
    private readonly UseSctionInfo m_use_section_info = new();
    private readonly List<SectionShopInfo> m_section_shop_info = [];

    /// <summary>
    /// Null for an item that isn't in the lineup, such as one sold only in bundles.
    /// </summary>
    private SectionShopInfo? ShopInfo(int section_id) => m_section_shop_info.Find(info => info.ItemId == section_id);

    private void updateSectionUseCount()
    {
        Dictionary<int, int> counts = m_use_section_info.DicSectionCount;
        // Counted from scratch each time, so removed sections leave nothing behind.
        counts.Clear();
        m_use_section_info.use = 0;
        foreach (CourseSection section in Edited.sectionList)
        {
            counts[section.itemId] = counts.GetValueOrDefault(section.itemId) + 1;
            m_use_section_info.use += SectionFactory.GetGroupSectionCount(section.itemId);
        }
        // Plates whose item is no longer on the course are set to 0 through the default value.
        foreach (MenuEditCourseEditPlateSection plate in m_plate_section_list)
            plate.SetCount(counts.GetValueOrDefault(plate.SectionId), plate.HasCount);
        m_text_use_count.Text = $"{m_use_section_info.use}/{m_use_section_info.max}";
        // Must follow the count, since the missing number is worked out from the dictionary filled
        // above.
        updateViewNotHaveText();
    }

    /// <summary>
    /// Each item is compared by itself, so a surplus of one can't cover another: 5 used with 3
    /// owned and 1 used with 4 owned make 2 missing. An item without a stock entry adds 0.
    /// </summary>
    private int getNotPossessSectionNum() =>
        m_use_section_info.DicSectionCount.Sum(used =>
            m_manager.StockSectionItemList.SelectMany(static kind => kind.itemList).FirstOrDefault(item => item.itemId == used.Key)
                is { } owned
                ? Math.Max(0, used.Value - owned.quantity)
                : 0
        );

    private void updateViewNotHaveText()
    {
        int missing = getNotPossessSectionNum();
        Show(m_text_not_have, TextTable.GetText("TEXT_ID_COURSE_EDIT_NOT_POSSESS"));
        Show(m_text_not_have_count, missing.ToString());

        void Show(Label label, string text)
        {
            // A label without an outline still gets its text and colour.
            if (label.GetComponent<UIBoxOutline>() is { } outline)
                outline.EffectColor = missing < 1 ? NotPossessedTextOutoineColorBlack : NotPossessedTextOutoineColorWhite;
            label.Text = MenuUtility.GetColorText(text, missing > 0 ? MenuUtility.MISSING_COLOR : null);
        }
    }

    // The shop

    /// <summary>Single sections can be laid before they are bought.</summary>
    private void setShopItemLineup()
    {
        m_section_shop_info.Clear();
        // Lets through only contents with exactly one item of quantity 1, paid in one of the three
        // coin currencies. A pack of 5, or a piece paid for with another item, gets no entry, as
        // its price isn't that of a single section. Without pop data the discount is 0.
        foreach (
            CourseShopContents contents in m_item_shop_manager
                .CourseItemShopCategoryList.Where(static kind => kind.category <= LAST_SECTION_CATEGORY)
                .SelectMany(static kind => kind.courseShopContentsList)
        )
            if (
                contents is
                { itemList: [{ quantity: 1 } item], consumeItem: { itemId: MONEY_COIN or MONEY_FREE_STAR_COIN or MONEY_STAR_COIN } price }
            )
                m_section_shop_info.Add(
                    new SectionShopInfo(
                        item.itemId,
                        contents.category,
                        price.quantity,
                        price.itemId,
                        m_item_shop_manager.GetPopData(contents.contentsId)?.discount ?? 0,
                        contents.isNotForSale
                    )
                );
    }

    public void OnClickedButtonPurchase()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        onClickedButtonPurchase();
    }

    private void onClickedButtonPurchase()
    {
        // Keeps touches meant for the shop from moving the board beneath it; the finished event
        // gives the input back.
        m_edit_camera.IsCourseEditInputDisable = true;
        CourseItemShopTop
            .OpenScene(m_item_shop_manager, m_plate_section_list, waitReload(_ => updateSectionUseCount()))
            ?.AddFinishedEvent(_ => m_edit_camera.IsCourseEditInputDisable = false);
    }
}
