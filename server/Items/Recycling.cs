/*
 * Works out what recycled parts yield and gives it as one sum per item. Take does the whole for
 * parts of a player: it checks and deletes each, gathers its yield in m_gain and ends with Pay.
 * Callers without part documents gather with Add and AddSouls and then call Pay themselves. Pay
 * leaves m_gain filled, so one object serves for one payment.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Server.Items;

/// <summary>What parts are worth when they are recycled: coins, their own evolution material and reset cards.</summary>
internal sealed class Recycling(Request request)
{
    private readonly Masters m_masters = request.Server.Masters;
    private readonly Dictionary<int, int> m_gain = [];

    /// <summary>Takes unwrapped parts, all or none, and pays for them.</summary>
    public List<Item> Take(IEnumerable<SimpleInstanceItem> parts, bool stored)
    {
        PartBox box = request.Service<PartBox>();
        // A refusal may come after earlier parts were deleted, so all or none rests on a refused
        // request keeping none of its changes.
        foreach (SimpleInstanceItem item in parts)
        {
            PartDocument part = box.Get(item.instanceItemId);
            // Reads as (part.Storage != 0) == stored: a call for stored parts refuses loose ones,
            // and the other way round.
            request.Require(part.Storage != 0 == stored, ErrorCode.GAME_ITEM_NOT_FOUND);
            request.Require(!box.IsBound(part), ErrorCode.GAME_ITEM_SALE_CAN_NOT_USES_ITEM);
            ItemPartsParamMaster? row = m_masters.Find<ItemPartsParamMaster>(part.ItemId);
            // The present rarity counts, not BaseRarity. A part without a master row yields
            // neither coins nor material, but may still bring reset cards and souls.
            Add(ItemID.GetSubCategory(part.ItemId), part.Rarity, row?.recycleRewardItemId ?? 0, row?.recycleAddCoinQuantity ?? 0, 1);
            AddSouls(part.Awakening.Select(slot => slot.skillId), 1);
            request.Store.Delete(part);
        }
        return Pay();
    }

    public void Add(int subCategory, int rarity, int materialId, int coins, int quantity)
    {
        Add(Definitions.Item.MONEY_COIN, coins * quantity);
        // Coins don't depend on this row, so they are added before; a rarity without a row yields
        // coins only.
        if (m_masters.Find<ItemRarityRecycleEvolutionExpMaster>(rarity) is not { } worth)
            return;
        Add(materialId, worth.rewardQuantity * quantity);
        // The sub category leads to a group, and the first reset card of that group is the one
        // given. A gap on the way ends in 0, which adds nothing.
        int group = m_masters.Find<ItemCategoryGroupMaster>(subCategory)?.categoryGroupId ?? 0;
        int card = m_masters.All<CustomizeResetCardMaster>(group).FirstOrDefault()?.itemId ?? 0;
        Add(card, worth.rewardResetCardQuantity * quantity);
    }

    /// <summary>The soul of an awakened skill isn't lost with the part.</summary>
    public void AddSouls(IEnumerable<int> skills, int quantity)
    {
        foreach (int skill in skills)
            Add(m_masters.Rows<ItemAwakeningSoulParamMaster>().FirstOrDefault(soul => soul.skillId == skill)?.itemId ?? 0, quantity);
    }

    /// <summary>Gives what has come together and lists it.</summary>
    public List<Item> Pay()
    {
        List<Item> items = [];
        foreach ((int itemId, int quantity) in m_gain)
        {
            request.Ledger.Give(itemId, quantity);
            items.Add(
                new Item
                {
                    itemId = itemId,
                    rarity = 1,
                    quantity = quantity,
                    obtainTime = request.Now,
                }
            );
        }
        return items;
    }

    /// <summary>
    /// Callers pass 0 for whatever they didn't find; dropping it here spares them the checks and
    /// keeps empty entries out of the payment.
    /// </summary>
    private void Add(int itemId, int quantity)
    {
        if (itemId > 0 && quantity > 0)
            m_gain[itemId] = m_gain.GetValueOrDefault(itemId) + quantity;
    }
}
