/*
 * Answers questions about a part from its item id, whether the id is of an opened part or of a
 * boxed one. OfPart picks the master table by the item's category and applies the matching reader,
 * and most lookups here are one call to it. GetDiameter and checkEnableCustomize instead convert a
 * boxed id to that of the part first.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// What the tables say about a part, boxed or not.
public static partial class MenuUtility
{
    /// <summary>
    /// Used by GetItemAttribute when no row is found; it still goes through
    /// ConvertStyleIdToAttribute like a real style.
    /// </summary>
    public const int StyleIdInvalid = 990099;

    public enum UpgradeType
    {
        Power,
        Speed,
        Technique,
        Num,
    }

    public static ItemPartsParamMaster? GetItemPartsParamMaster(int item_id) => MasterDataHolder.ItemPartsParam?.GetItemData(item_id);

    /// <summary>
    /// Searches the rows from the start on each call and takes the first match, so avoid it in long
    /// loops.
    /// </summary>
    public static ItemUnopenedPartsParamMaster? GetItemUnopendedPartsParamMaster(int item_id) =>
        MasterDataHolder.UnopenedPartsParam?.Rows.FirstOrDefault(row => row.itemId == item_id);

    /// <summary>
    /// Both readers are needed because the two tables have row types of their own. An item of
    /// another category, a missing row and a missing table all end in otherwise, so a caller can't
    /// tell them apart.
    /// </summary>
    private static int OfPart(
        int item_id,
        Func<ItemPartsParamMaster, int> opened,
        Func<ItemUnopenedPartsParamMaster, int> boxed,
        int otherwise = 0
    ) =>
        ItemID.GetCategory(item_id) switch
        {
            CATEGORY_PARTS => GetItemPartsParamMaster(item_id) is { } row ? opened(row) : otherwise,
            CATEGORY_UNOPENED => GetItemUnopendedPartsParamMaster(item_id) is { } row ? boxed(row) : otherwise,
            _ => otherwise,
        };

    /// <summary>
    /// Reads the opened part's row even for a boxed id. Other items, and parts without a row, give
    /// 0.
    /// </summary>
    public static int GetDiameter(int item_id) =>
        ItemID.GetCategory(item_id) is CATEGORY_PARTS or CATEGORY_UNOPENED
            ? GetItemPartsParamMaster(ConvertUnopenedPartsIDtoPartsID(item_id))?.outerDiameter ?? 0
            : 0;

    public static int GetItemAttribute(int item_id) =>
        ConvertStyleIdToAttribute(OfPart(item_id, row => row.attribute, row => row.attribute, StyleIdInvalid));

    /// <summary>Whether any part but a body has that attribute: those of higher styles are the bodies' own.</summary>
    public static bool HasParts(int attribute) => MasterDataHolder.ItemPartsParam?.Rows.Any(row => row.attribute == attribute) == true;

    public static int GetItemEffectId(int item_id) =>
        OfPart(item_id, row => Effect(row.lotterySeriesId, row.effectColorId), row => Effect(row.lotterySeriesId, row.effectColorId));

    public static int GetItemLotterySeriestId(int item_id) => OfPart(item_id, row => row.lotterySeriesId, row => row.lotterySeriesId);

    /// <summary>The evolution item that a part turns into when it is sold.</summary>
    public static int GetEvolutionItemId(int parts_item_id) =>
        OfPart(parts_item_id, row => row.recycleRewardItemId, row => row.recycleRewardItemId);

    public static bool CheckLaserParts(int item_id) =>
        OfPart(item_id, row => row.specialPartsFlag, row => row.specialPartsFlag) == SPECIAL_PARTS_FLAG_LASER;

    /// <summary>
    /// Joins both numbers into one id: series 12 with colour 5 gives 1205. Without a series the
    /// result is 0, whatever the colour. Colours have to stay below 100, or they would run into the
    /// next series.
    /// </summary>
    private static int Effect(int series, int color) => series < 1 ? 0 : series * 100 + color;

    /// <summary>Cowls, drivers, lights and weights can't be customized.</summary>
    public static bool checkEnableCustomize(int item_id) =>
        MachineSettingPosition(ConvertUnopenedPartsIDtoPartsID(item_id)) is not (0 or 31 or 32 or 33 or 100);

    /// <summary>
    /// Adds up the levels of all slots: 2, 0 and 3 give 5. A null list counts as 0.
    /// </summary>
    public static int GetUpgradeLevel(List<CustomizeSlot>? customize_slot_list) =>
        customize_slot_list?.Sum(slot => slot.customizeLevel) ?? 0;

    public static List<UpgradeType> GetUpgradeList(int parts_type) => [UpgradeType.Power, UpgradeType.Speed, UpgradeType.Technique];

    /// <summary>A machine is called after its body; the last one counts.</summary>
    public static string GetMachineName(List<MachinePartsSetting> machine_setting) =>
        machine_setting.LastOrDefault(setting => setting.positionId == Definitions.PositionId.BODY)?.parts is { } body
            ? TextTable.GetText("TEXT_ID_ITEM_DESINE_NAME_" + body.partsId)
            : "";
}
