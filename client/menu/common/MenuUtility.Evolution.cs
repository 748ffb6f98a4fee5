/*
 * Tells which items serve as evolution material for a part and shows where they can be had.
 * GetEvolutionAvailableItems picks the table for the kind of requirement, and
 * GetActiveItemEvolutionObtainPointMasterList keeps the stages whose level limit has been reached.
 * InstantiateObtainListDialog lets AddPlaces fill a scroll list for each material and falls back
 * to a line of text when no place was added. A tapped place closes the dialog first and only then
 * reaches the caller's callback.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

// Where the material for a part's evolution can be had.
public static partial class MenuUtility
{
    public enum EvolutionAvailableItemObtainType
    {
        World,
        ExchangeShop,
        /// <summary>
        /// Counts the kinds above, so it has to stay last.
        /// </summary>
        Num,
    }

    /// <summary>The items that count for a part under one kind of requirement.</summary>
    public static List<int> GetEvolutionAvailableItems(int evolution_available_type, int parts_id) =>
        evolution_available_type switch
        {
            ItemEvolution.NORMAL =>
            [
                .. (MasterDataHolder.ItemEvolutionAvailable?.Rows ?? [])
                    .Where(row => row.itemId == parts_id)
                    .Select(row => row.availableItemId),
            ],
            ItemEvolution.SPECIAL =>
            [
                .. (MasterDataHolder.ItemEvolutionAvailableSpecial?.Rows ?? [])
                    .Where(row => row.itemId == parts_id)
                    .Select(row => row.availableItemId),
            ],
            ItemEvolution.ADVANCED =>
            [
                .. (MasterDataHolder.ItemEvolutionAvailableAdvanced?.Rows ?? [])
                    .Where(row => row.itemId == parts_id)
                    .Select(row => row.availableItemId),
            ],
            _ => [],
        };

    /// <summary>Stages that are open far enough now.</summary>
    public static List<ItemEvolutionObtainPointMaster>? GetActiveItemEvolutionObtainPointMasterList(int item_id) =>
        MasterDataHolder
            .ItemEvolutionObtainPoint?.GetDataSet(item_id)
            .FindAll(point =>
                MenuWorldManager.GetStageLevelMax(point.worldStageId, TimeUtility.GetNowUnixTime()) >= point.worldLevelRangeMin
            );

    /// <param name="on_obtain">The kind of place, then map and stage, or the shop's campaign.</param>
    public static SelectDialog? InstantiateObtainListDialog(
        List<ObtainPointInfo>? obtain_point_info_list,
        Action<EvolutionAvailableItemObtainType, int, int>? on_obtain,
        Action? on_cancel = null
    )
    {
        if (
            InstantiateSelectDialog("TEXT_ID_EVOLUTION_OBTAIN_DIALOG_TITLE", "TEXT_ID_CLOSE", on_cancel, text_sub: "", on_sub: null)
            is not { } dialog
        )
            return null;
        // Without a list the dialog is still returned, so the caller gets its close button and the
        // cancel callback.
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Normal)) is not { } list)
            return dialog;
        dialog.AddPartsObj(list);
        bool has_any = false;
        // The |= calls AddPlaces for each material, even after one has places. A short-circuiting
        // || would leave out the materials that follow the first hit.
        foreach (ObtainPointInfo info in obtain_point_info_list ?? [])
            has_any |= AddPlaces(list, info, (type, param1, param2) => dialog.Close(() => on_obtain?.Invoke(type, param1, param2)));
        if (has_any)
            return dialog;
        // Each part that is recycled brings its own material.
        bool isOwnMaterial =
            MasterDataHolder.ItemPartsParam?.Rows.Any(part =>
                obtain_point_info_list?.Exists(info => info.ItemId == part.recycleRewardItemId) == true
            ) == true;
        if (InstantiateSpacer(Spacer.SpacerType.Large) is { } space)
            list.AddPlateObj(space.GameObject);
        // The recycling text comes when some part gives one of the asked materials as its recycle
        // reward; otherwise the player reads that there is no place.
        if (
            TextLayout.Instantiate(
                new TextLayout.Arg(
                    isOwnMaterial ? "TEXT_ID_EVOLUTION_OBTAIN_RECYCLING" : "TEXT_ID_EVOLUTION_OBTAIN_NONE",
                    flag_center: true
                )
            ) is
            { } none
        )
            list.AddPlateObj(none.GameObject);
        return dialog;
    }

    /// <summary>
    /// Collects the plates before adding any, so that a material without places leaves no lone
    /// heading in the list. The result tells the caller whether the fallback text is needed.
    /// </summary>
    private static bool AddPlaces(ScrollList list, ObtainPointInfo info, Action<EvolutionAvailableItemObtainType, int, int> on_clicked)
    {
        // A null list ends the search before the shop is looked at, while an empty one still lets
        // the shop plate through.
        if (info.ObtainPointList is null)
            return false;
        List<Component?> plates = [];
        // Only advanced and special material has a shop campaign; 0 means that no shop plate is
        // made.
        int campaign = info.EvolutionAvailableType switch
        {
            ItemEvolution.ADVANCED => ItemEvolution.EXCHANGE_CATEGORY_WILDCARD_ADVANCED,
            ItemEvolution.SPECIAL => ItemEvolution.EXCHANGE_CATEGORY_WILDCARD_SPECIAL,
            _ => 0,
        };
        if (campaign > 0)
            plates.Add(
                MenuPartsGetPlate.Instantiate(campaign, () => on_clicked(EvolutionAvailableItemObtainType.ExchangeShop, campaign, 0))
            );
        long now = TimeUtility.GetNowUnixTime();
        foreach (ItemEvolutionObtainPointMaster point in info.ObtainPointList)
        {
            // A period counts only when both ends are above 0. With 100 to 200, the times 99 and
            // 201 are closed, while 100 and 200 are still open. With one end at 0 the point isn't
            // closed by time.
            bool is_closed =
                point is { openedTimeStamp: > 0, closedTimeStamp: > 0 } && (now < point.openedTimeStamp || now > point.closedTimeStamp);
            // A point also needs a row for its stage; without one it is passed over.
            if (is_closed || MasterDataHolder.RaceWorldStage?.GetWorldStage(point.worldStageId) is null)
                continue;
            plates.Add(
                MenuPartsGetPlate.Instantiate(point, () =>
                    on_clicked(EvolutionAvailableItemObtainType.World, point.worldMapId, point.worldStageId)
                )
            );
        }
        if (plates.Count == 0)
            return false;
        Component? heading = TypePlate.Instantiate(new TypePlate.Arg { TitleText = GetItemName(info.ItemId) ?? "" });
        // The heading goes in front, and OfType drops a heading or plate that couldn't be made, so
        // no null reaches the list.
        foreach (Component row in plates.Prepend(heading).OfType<Component>())
            list.AddPlateObj(row.GameObject);
        return true;
    }
}
