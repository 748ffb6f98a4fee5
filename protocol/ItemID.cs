namespace Tavrin.Protocol;

/// <summary>
/// Item ids are put together from decimal digits: category (1), sub-category (2), number (3), variation (2). A sub-category value
/// holds its category: 60200100 has category 6 and sub-category 602.
/// </summary>
public static class ItemID
{
    public const int CATEGORY_BASE = 10_000_000;
    public const int SUB_CATEGORY_BASE = 100_000;
    public const int SUB_CATEGORY_COUNT = 100;
    public const int UNIQUE_BASE = 100;
    public const int UNIQUE_COUNT = 1000;
    public const int VARIATION_BASE = 1;
    public const int VARIATION_COUNT = 100;

    public static int GetCategory(int item_id) => item_id / CATEGORY_BASE;

    public static int GetSubCategory(int item_id) => item_id / SUB_CATEGORY_BASE;

    public static int GetUnOpenedSubCategoryFromOpened(int sub_category) => sub_category + 100;

    public static int GetOpenedSubCategoryFromUnOpened(int sub_category) => sub_category - 100;

    public static int GetEvolutionSubCategoryFromParts(int sub_category) => sub_category + 600;

    public static int GetCategoryFirstID(int category) => category * CATEGORY_BASE;

    public static int GetCategoryLastID(int category) => GetCategoryFirstID(category + 1) - 1;

    /// <summary>The sub-category may come with its category or without it.</summary>
    public static int GetSubCategoryFirstID(int category, int sub_category) =>
        GetCategoryFirstID(category) + sub_category % SUB_CATEGORY_COUNT * SUB_CATEGORY_BASE;

    public static int GetSubCategoryLastID(int category, int sub_category) =>
        GetSubCategoryFirstID(category, sub_category) + SUB_CATEGORY_BASE - 1;
}
