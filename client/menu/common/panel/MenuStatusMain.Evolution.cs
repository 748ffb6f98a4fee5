/*
 * Adds one row with the material to collect for a part's next rank, and opens the list of places
 * that give it. ShowEvolution decides whether the row applies, GetEvolution picks the need from
 * master data and the player's item counts, and the row's event leads to ShowObtainList. The
 * counts are read from UserDataHolder as they stand, which is why UpdateEtc synchronizes the
 * evolution items before it fills the rows.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

// What a part needs for its next rank, and where to get it.
public sealed partial class MenuStatusMain
{
    private const int HIGHEST_RARITY = 6;

    private void ShowEvolution(Arg arg, MenuUtility.ItemInfo item, ref int row)
    {
        // The && binds first: parts pass, unopened parts pass only without customize data, and
        // other types leave here.
        if (
            arg.InfoType != InfoType.Parts && (arg.InfoType != InfoType.UnopenedParts || arg.CustomizeInstance is not null)
            || arg.SceneType == SceneType.PvpRivalDetailOld
            || arg.UserType == UserType.Other // only its owner evolves it
        )
            return;
        (ItemMaster? material, ItemEvolutionLevelMaster? level, int owned, List<MenuUtility.ObtainPointInfo> places) = GetEvolution(item);
        if (material is null || level is null)
            return;
        if (m_evolution_plate is null)
            AddRow(m_evolution_plate = MenuStatusEvolutionPlate.Instantiate(null));
        if (m_evolution_plate is null)
            return;
        m_evolution_plate.ChangeInfo(material, level, owned);
        // Assigned, not added, so a reused plate opens the places of the current item and not
        // those of an earlier one.
        m_evolution_plate.TransGetItemEvent = () => ShowObtainList(arg, places);
        PlaceRow(m_evolution_plate, ref row);
    }

    /// <summary>The first of the next rank's needs that isn't met, else the first of all, and the places of every material.</summary>
    private static (ItemMaster?, ItemEvolutionLevelMaster?, int Owned, List<MenuUtility.ObtainPointInfo>) GetEvolution(
        MenuUtility.ItemInfo item
    )
    {
        int parts_id = MenuUtility.ConvertUnopenedPartsIDtoPartsID(item.ItemId),
            material = 0,
            owned = 0;
        ItemEvolutionLevelMaster? need = null;
        List<MenuUtility.ObtainPointInfo> places = [];
        // The limit itself still passes: rarity 6 is looked up, 7 is not. Below, a rarity of 0 or
        // less is read as 1.
        if (parts_id < 1 || item.Rarity > HIGHEST_RARITY)
            return (null, null, 0, places);
        int rarity = Math.Max(1, item.Rarity);
        // The order matters: the highest type comes first and is the one shown when all needs are
        // met.
        foreach (
            ItemEvolutionLevelMaster level in (MasterDataHolder.ItemEvolutionLevel?.Rows ?? [])
                .Where(row => row.itemRarity == rarity)
                .OrderByDescending(row => row.evolutionAvailableType)
        )
        {
            List<int> ids = MenuUtility.GetEvolutionAvailableItems(level.evolutionAvailableType, parts_id);
            int counting = ids.Sum(static id => UserDataHolder.ItemListEvolution.GetItemQuantity(id));
            // The first need with any items is taken, then replaced only if it is met and the new
            // one isn't. With 5 of 5 owned, a following need at 4 of 10 takes over; with 3 of 5
            // the first stays. Once an unmet need is held, nothing replaces it.
            if (ids.Count > 0 && (need is null || owned >= need.itemQuantity && counting < level.itemQuantity))
                (material, need, owned) = (ids[0], level, counting);
            // Cuts the list for the places only; the owned count above has already summed all ids.
            if (level.evolutionAvailableType != ItemEvolution.NORMAL)
                ids = [.. ids.Take(1)];
            places.AddRange(
                ids.Select(id => new MenuUtility.ObtainPointInfo
                {
                    EvolutionAvailableType = level.evolutionAvailableType,
                    ItemId = id,
                    ObtainPointList = MenuUtility.GetActiveItemEvolutionObtainPointMasterList(id),
                })
            );
        }
        // If no need was found, material is still 0 and need is null, and the null need makes
        // ShowEvolution leave.
        return (MasterDataHolder.Item?.GetItemData(material), need, owned, places);
    }

    private static void ShowObtainList(Arg arg, List<MenuUtility.ObtainPointInfo> places)
    {
        // Following a place means leaving the screen, so only these scenes allow it, and never
        // with a rental body; elsewhere a message is shown instead.
        bool can_leave =
            arg.RentalBodyInstanceId <= 0
            && arg.SceneType
                is SceneType.TuneUpMachine
                    or SceneType.TuneUpSelectParts
                    or SceneType.InventoryInfo
                    or SceneType.InventryParts
                    or SceneType.InventryUnopend;
        if (can_leave)
            MenuUtility.InstantiateObtainListDialog(places, (type, param1, param2) => arg.OnEvolutionItem.Invoke((type, param1, param2)));
        else
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ATTENTION_JUMP");
    }
}
