using Tavrin.Protocol.Master;

namespace Tavrin.Server.Garage;

/// <summary>Raises a part to the next rarity, which also opens a slot for an effect.</summary>
public sealed class EvolutionCommands : CommandGroup
{
    private const int HighestRarity = 7;

    [Command("item/evolution")]
    public ApiTavrinResponseItemEvolution Evolve(Request request, ApiTavrinRequestItemEvolution body)
    {
        PartDocument part = request.Service<PartBox>().Get(body.instanceItemId);
        request.Require(part.Rarity < HighestRarity, ErrorCode.GAME_ITEM_EVOLUTION_LEVEL_LIMIT);
        List<ItemEvolutionLevelMaster> steps = [.. Server.Masters.All<ItemEvolutionLevelMaster>(part.Rarity)];
        request.Require(steps.Count > 0, ErrorCode.GAME_ITEM_EVOLUTION_NOT_FOUND_NEXT_LEVEL);
        // The rarest material first: what may stand in for another isn't used up where the other one would do.
        foreach (ItemEvolutionLevelMaster step in steps.OrderByDescending(step => step.evolutionAvailableType))
            Pay(request, Materials(step.evolutionAvailableType, part.ItemId), step.itemQuantity);
        part.Rarity++;
        part.Evolution++;
        request.Store.Save(part);
        request.Happenings.Raise("evolved", detail: part.ItemId, value: part.Rarity);
        return new ApiTavrinResponseItemEvolution();
    }

    private IEnumerable<int> Materials(int type, int partsId) =>
        type switch
        {
            Definitions.ItemEvolution.SPECIAL => Server
                .Masters.All<ItemEvolutionAvailableSpecialMaster>(partsId)
                .Select(row => row.availableItemId),
            Definitions.ItemEvolution.ADVANCED => Server
                .Masters.All<ItemEvolutionAvailableAdvancedMaster>(partsId)
                .Select(row => row.availableItemId),
            _ => Server.Masters.All<ItemEvolutionAvailableMaster>(partsId).Select(row => row.availableItemId),
        };

    /// <summary>Takes the materials in table order, the part's own one before the common one.</summary>
    private static void Pay(Request request, IEnumerable<int> materials, int quantity)
    {
        foreach (int material in materials)
        {
            int taken = (int)Math.Min(quantity, request.Ledger.Held(material));
            request.Ledger.Pay(material, taken);
            quantity -= taken;
        }
        request.Require(quantity == 0, ErrorCode.GAME_ITEM_EVOLUTION_UNAVAILABLE_EVOLUTION_ITEM);
    }
}
