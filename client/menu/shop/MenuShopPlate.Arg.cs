using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

public sealed partial class MenuShopPlate
{
    public sealed class Arg(
        string creative,
        string name,
        List<SimpleItem>? item_list,
        int consume_item_id,
        int price,
        int price_before,
        int sale_value,
        int count,
        int pop_type,
        long limit,
        RectTransform? parent,
        bool is_course_item = false,
        int course_shop_contents_id = -1,
        int course_shop_category_id = -1,
        long reset_at = 0
    )
    {
        /// <summary>A banner in place of the item; empty for most offers.</summary>
        public string Creative { get; set; } = creative;
        public string Name { get; set; } = name;
        public List<SimpleItem>? ItemList { get; set; } = item_list;
        public int ConsumeItemId { get; set; } = consume_item_id;
        public int Price { get; set; } = price;

        /// <summary>Above the price: a sale.</summary>
        public int PriceBefore { get; set; } = price_before;

        /// <summary>Percent.</summary>
        public int SaleValue { get; set; } = sale_value;

        /// <summary>Below 0: as many as one likes.</summary>
        public int Count { get; set; } = count;
        public int Poptype { get; set; } = pop_type;
        public long Limit { get; set; } = limit;
        public long ResetAt { get; set; } = reset_at;
        public bool IsCourseItem { get; set; } = is_course_item;
        public int CourseShopContentsId { get; set; } = course_shop_contents_id;
        public int CourseShopCategoryId { get; set; } = course_shop_category_id;
        public RectTransform? Parent { get; set; } = parent;
        public EventList OnSelected { get; } = new();
        public EventList OnDetail { get; } = new();
        public Action? OnDisplayed { get; set; }
    }
}
