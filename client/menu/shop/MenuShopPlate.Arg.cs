using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

public sealed partial class MenuShopPlate
{
    /// <summary>An offer.</summary>
    public sealed class Arg
    {
        /// <summary>A banner in place of the item; empty for most offers.</summary>
        public string Creative { get; init; } = "";
        public required string Name { get; init; }
        public List<SimpleItem>? ItemList { get; init; }
        public int ConsumeItemId { get; init; }
        public int Price { get; init; }

        /// <summary>Above the price: a sale.</summary>
        public int PriceBefore { get; init; }

        /// <summary>Percent.</summary>
        public int SaleValue { get; init; }

        /// <summary>Below 0: as many as one likes.</summary>
        public int Count { get; init; } = -1;
        public int Poptype { get; init; }
        public long Limit { get; init; }
        public long ResetAt { get; init; }
        public bool IsCourseItem { get; init; }
        public int CourseShopContentsId { get; init; } = -1;
        public int CourseShopCategoryId { get; init; } = -1;
        public RectTransform? Parent { get; init; }
        public Action? OnSelected { get; init; }
        public Action? OnDetail { get; init; }
        public Action? OnDisplayed { get; init; }
    }
}
