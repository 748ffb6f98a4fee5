namespace Tavrin.Client.Menu;

public sealed partial class SelectCategory
{
    private const string ASSET_NAME_BASE_CM_ICN = "CM_Icn", ASSET_NAME_BASE_CM_ICN_UNOPENED = "Unopened",
    AssetNameTraditionBook = "TraditionBook";
    private const string AssetNameParts = "PartsOpen", AssetNameUnopenedParts = "Parts", AssetNameAwakeningSoulWildcard = "AllAwakening";
    private const int CategoryObtain = -1;

    private static readonly string[] ASSET_NAME_POSITION =
    [
        "Body", "BodyOption", "", "", "Chassis", "ChassisNose", "ChassisTail", "Motor", "Gear", "Wheel", "Tire", "Wheel", "Tire", "Roller",
            "Stabilizer", "StayF", "StayS", "StayR",
        "BrakeF", "BrakeR", "Weight", "Accessory", "Doll", "Diode", "Extra", "Body", "Chassis", "BodyOption", "", "Doll", "Diode", "Weight",
    ];

    private static readonly Dictionary<int, string> s_sub_category_names = new()
    {
        [502] = "Battery", [801] = "UpGradeKit", [504] = "Dressup", [505] = "Sticker", [506] = "Mesh", [401] = "Craft", [510] = "Ticket",
        [760] = "Shard", [520] = "",
        [201] = "Kit", [511] = "Ticket", [512] = "Event", [301] = "Section", [302] = "Section", [303] = "BackGround", [304] = "BackGround",
            [305] = "BackGround",
        [306] = "BackGround", [307] = "BackGround", [308] = "BackGround", [399] = "Section", [513] = "Event", [402] = "Trophy",
            [403] = "MyPlate", [820] = "Awakening",
    };

    /// <summary>Name of the picture of a position's category; -1 stands for all of them.</summary>
    public static string GetAssetNamePositionCategoryIcon(int index) => index switch
    {
        CategoryObtain => WithBase("All"),
        760 => GetAssetNameSubCategoryIcon(760),
        _ => WithBase((uint)index < ASSET_NAME_POSITION.Length ? ASSET_NAME_POSITION[index] : ""),
    };

    public static string GetAssetNameSubCategoryIcon(int sub_category) => WithBase(SubCategoryName(sub_category));

    private static string SubCategoryName(int value)
    {
        int folded = value switch { 521 => 520, 761 or 762 => 760, >= 801 and <= 806 => 801, _ => MenuUtility.CheckItemAwakeningSoul(value)
            ? 820 : value };
        return s_sub_category_names.GetValueOrDefault(folded, "");
    }

    private static string WithBase(string name) => name.Length > 0 ? ASSET_NAME_BASE_CM_ICN + name : "";

    private static string GetIconName(Arg arg, int index, int value) => arg.CategoryType switch
    {
        CategoryType.Position => GetAssetNamePositionCategoryIcon(value),
        CategoryType.ItemSubCategory => GetAssetNameSubCategoryIcon(value),
        CategoryType.Shop => index < arg.IconNameList.Count ? arg.IconNameList[index] : "",
        CategoryType.Skill => WithBase(value switch { 805 => AssetNameTraditionBook,
            202 => ASSET_NAME_POSITION[0] + ASSET_NAME_BASE_CM_ICN_UNOPENED, 102 => ASSET_NAME_POSITION[0], _ => "" }),
        CategoryType.Awakening => WithBase(value switch { 1 => AssetNameParts, 2 => AssetNameUnopenedParts, 807 =>
            AssetNameAwakeningSoulWildcard, 820 => SubCategoryName(820), _ => "" }),
        _ => "",
    };

    private static string GetName(Arg arg, int index, int value) => arg.CategoryType switch
    {
        CategoryType.Position => value == CategoryObtain ? "TEXT_ID_UI_ALL" : value == 760 ? MenuUtility.GetSubCategoryName(value, true)
            : MenuUtility.GetPositionCategoryName((MenuUtility.PositionCategoryIndex)value, true),
        CategoryType.ItemSubCategory => MenuUtility.GetSubCategoryName(value, true),
        CategoryType.Shop => index < arg.CategoryNameList.Count ? arg.CategoryNameList[index] : "",
        CategoryType.Skill => value == 102 ? MenuUtility.GetPositionCategoryName(MenuUtility.PositionCategoryIndex.Body, true)
            : MenuUtility.GetSubCategoryName(value, true),
        CategoryType.Awakening => value switch { 1 => "TEXT_ID_CATEGORY_SHORT_1", 2 => "TEXT_ID_CATEGORY_SHORT_2",
            807 => "TEXT_ID_STRENGTHEN_SOUL", 820 => "TEXT_ID_AWAKENING_SOUL", _ => "" },
        _ => "",
    };
}
