/*
 * Turns a category value into the asset name of its picture and the text id or name of its
 * caption. GetIconName and GetName both switch on the strip's CategoryType, because the same
 * number is read differently in each kind of strip, and ShowPlate calls both for a plate it draws.
 * Picture names are built by WithBase, except a shop's, which come ready from Arg by index. An
 * empty string stands for no picture or no caption.
 */
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

public sealed partial class SelectCategory
{
    private const string ASSET_NAME_BASE_CM_ICN = "CM_Icn",
        ASSET_NAME_BASE_CM_ICN_UNOPENED = "Unopened",
        AssetNameTraditionBook = "TraditionBook";
    /// <summary>
    /// The plain Parts picture belongs to CATEGORY_UNOPENED, while CATEGORY_PARTS gets PartsOpen,
    /// so the two are easily swapped.
    /// </summary>
    private const string AssetNameParts = "PartsOpen",
        AssetNameUnopenedParts = "Parts",
        AssetNameAwakeningSoulWildcard = "AllAwakening";
    private const int CategoryObtain = -1;

    /// <summary>
    /// Indexed by the position value, so the empty entries (2, 3 and 28) must stay: taking one out
    /// would shift the pictures of all later positions. Positions that repeat a name share a
    /// picture, as 9 and 11 do with Wheel.
    /// </summary>
    private static readonly string[] ASSET_NAME_POSITION =
    [
        "Body",
        "BodyOption",
        "",
        "",
        "Chassis",
        "ChassisNose",
        "ChassisTail",
        "Motor",
        "Gear",
        "Wheel",
        "Tire",
        "Wheel",
        "Tire",
        "Roller",
        "Stabilizer",
        "StayF",
        "StayS",
        "StayR",
        "BrakeF",
        "BrakeR",
        "Weight",
        "Accessory",
        "Doll",
        "Diode",
        "Extra",
        "Body",
        "Chassis",
        "BodyOption",
        "",
        "Doll",
        "Diode",
        "Weight",
    ];

    /// <summary>Name of the picture of a position's category; -1 stands for all of them.</summary>
    public static string GetAssetNamePositionCategoryIcon(int index) =>
        index switch
        {
            CategoryObtain => WithBase("All"),
            ItemTab.WILDCARDS => GetAssetNameSubCategoryIcon(index),
            _ => WithBase((uint)index < ASSET_NAME_POSITION.Length ? ASSET_NAME_POSITION[index] : ""),
        };

    public static string GetAssetNameSubCategoryIcon(int sub_category) => WithBase(ItemTab.PictureOf(sub_category));

    /// <summary>
    /// Gear becomes CM_IcnGear. An empty name stays empty, since ShowPlate loads whatever is not
    /// empty and would ask for the bare prefix.
    /// </summary>
    private static string WithBase(string name) => name.Length > 0 ? ASSET_NAME_BASE_CM_ICN + name : "";

    /// <summary>
    /// Only a shop goes by index, the place in the strip; the others go by value. The unopened
    /// body's name is put together from two parts: CM_IcnBodyUnopened.
    /// </summary>
    private static string GetIconName(Arg arg, int index, int value) =>
        arg.CategoryType switch
        {
            CategoryType.Position => GetAssetNamePositionCategoryIcon(value),
            CategoryType.ItemSubCategory => GetAssetNameSubCategoryIcon(value),
            CategoryType.Shop => index < arg.IconNameList.Count ? arg.IconNameList[index] : "",
            CategoryType.Skill => WithBase(
                value switch
                {
                    SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK => AssetNameTraditionBook,
                    SUB_CATEGORY_UNOPENED_BODY => ASSET_NAME_POSITION[0] + ASSET_NAME_BASE_CM_ICN_UNOPENED,
                    SUB_CATEGORY_PARTS_BODY => ASSET_NAME_POSITION[0],
                    _ => "",
                }
            ),
            CategoryType.Awakening => WithBase(
                value switch
                {
                    CATEGORY_PARTS => AssetNameParts,
                    CATEGORY_UNOPENED => AssetNameUnopenedParts,
                    SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_WILD => AssetNameAwakeningSoulWildcard,
                    ItemTab.SOULS => ItemTab.PictureOf(value),
                    _ => "",
                }
            ),
            _ => "",
        };

    /// <summary>
    /// For positions, the all value and the wildcards are tested first, so neither is cast to
    /// PositionCategoryIndex. A shop with fewer names than categories shows empty captions for the
    /// rest.
    /// </summary>
    private static string GetName(Arg arg, int index, int value) =>
        arg.CategoryType switch
        {
            CategoryType.Position => value == CategoryObtain ? "TEXT_ID_UI_ALL"
            : value == ItemTab.WILDCARDS ? MenuUtility.GetSubCategoryName(value, flag_short: true)
            : MenuUtility.GetPositionCategoryName((MenuUtility.PositionCategoryIndex)value, flag_short: true),
            CategoryType.ItemSubCategory => MenuUtility.GetSubCategoryName(value, flag_short: true),
            CategoryType.Shop => index < arg.CategoryNameList.Count ? arg.CategoryNameList[index] : "",
            CategoryType.Skill => value switch
            {
                SUB_CATEGORY_PARTS_BODY => MenuUtility.GetPositionCategoryName(MenuUtility.PositionCategoryIndex.Body, flag_short: true),
                SUB_CATEGORY_UNOPENED_BODY => "TEXT_ID_CATEGORY_SHORT_" + CATEGORY_UNOPENED, // beside the bodies
                _ => MenuUtility.GetSubCategoryName(value, flag_short: true),
            },
            CategoryType.Awakening => value switch
            {
                CATEGORY_PARTS or CATEGORY_UNOPENED => "TEXT_ID_CATEGORY_SHORT_" + value,
                SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_WILD => "TEXT_ID_STRENGTHEN_SOUL",
                ItemTab.SOULS => "TEXT_ID_AWAKENING_SOUL",
                _ => "",
            },
            _ => "",
        };
}
