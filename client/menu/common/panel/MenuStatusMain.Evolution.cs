using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

// What a part needs for its next rank, and where to get it.
public sealed partial class MenuStatusMain
{
    private const int HIGHEST_RARITY = 6,
        ANY_PART_MATERIAL = 76000000;

    private void ShowEvolution(Arg arg, MenuUtility.ItemInfo item, ref int row)
    {
        if (
            arg.InfoType != InfoType.Parts && (arg.InfoType != InfoType.UnopenedParts || arg.CustomizeInstance is not null)
            || arg.SceneType == SceneType.PvpRivalDetailOld
        )
            return;
        (ItemMaster? material, ItemEvolutionLevelMaster? level, List<MenuUtility.ObtainPointInfo> places) = GetEvolution(item);
        if (material is null || level is null)
            return;
        if (m_evolution_plate is null)
            AddRow(m_evolution_plate = MenuStatusEvolutionPlate.Instantiate(null));
        if (m_evolution_plate is null)
            return;
        m_evolution_plate.ChangeInfo(material, level);
        m_evolution_plate.TransGetItemEvent = () => ShowObtainList(arg, places);
        PlaceRow(m_evolution_plate, ref row);
    }

    /// <summary>The best material that counts for the part, and the places of all.</summary>
    private static (ItemMaster?, ItemEvolutionLevelMaster?, List<MenuUtility.ObtainPointInfo>) GetEvolution(MenuUtility.ItemInfo item)
    {
        int parts_id = MenuUtility.ConvertUnopenedPartsIDtoPartsID(item.ItemId),
            material = 0;
        ItemEvolutionLevelMaster? used = null;
        List<MenuUtility.ObtainPointInfo> places = [];
        if (parts_id < 1 || item.Rarity > HIGHEST_RARITY)
            return (null, null, places);
        int rarity = Math.Max(1, item.Rarity);
        foreach (
            ItemEvolutionLevelMaster level in (MasterDataHolder.ItemEvolutionLevel?.Rows ?? [])
                .Where(row => row.itemRarity == rarity)
                .OrderByDescending(row => row.evolutionAvailableType)
        )
        {
            List<int> ids = MenuUtility.GetEvolutionAvailableItems(level.evolutionAvailableType, parts_id);
            if (level.evolutionAvailableType != ItemEvolution.NORMAL)
                ids = [.. ids.Take(1)];
            foreach (int id in ids)
            {
                if (
                    material == 0
                    && (
                        level.evolutionAvailableType != ItemEvolution.NORMAL
                        || ItemID.GetSubCategory(id) == Item.SUB_CATEGORY_EVOLUTION_WILDCARD && id != ANY_PART_MATERIAL
                    )
                )
                {
                    material = id;
                    used = level;
                }
                places.Add(
                    new MenuUtility.ObtainPointInfo
                    {
                        EvolutionAvailableType = level.evolutionAvailableType,
                        ItemId = id,
                        ObtainPointList = MenuUtility.GetActiveItemEvolutionObtainPointMasterList(id),
                    }
                );
            }
        }
        if (material == 0 && places.Count > 0)
            (material, used) = (
                places[0].ItemId, // most parts only know their own
                MasterDataHolder.ItemEvolutionLevel?.Rows.FirstOrDefault(row => row.itemRarity == rarity)
            );
        return (MasterDataHolder.Item?.GetItemData(material), used, places);
    }

    private static void ShowObtainList(Arg arg, List<MenuUtility.ObtainPointInfo> places)
    {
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
