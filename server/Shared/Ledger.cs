namespace Tavrin.Server;

/// <summary>A number of one item and rarity that a player holds. Id is item id x 10 + rarity; there are no rows of 0.</summary>
public sealed class StackDocument : Document
{
    public int ItemId { get; set; }
    public int Rarity { get; set; }
    public long Quantity { get; set; }

    /// <summary>Unix seconds after which it counts as nothing; 0 is never.</summary>
    public long Until { get; set; }

    /// <summary>When the last of it was obtained.</summary>
    public long Since { get; set; }

    /// <summary>Rarities have one digit. With any other number the id would be that of another item.</summary>
    public static long IdOf(int itemId, int rarity) =>
        rarity is >= 0 and <= MostRarity ? itemId * 10L + rarity : throw new Refusal(ErrorCode.GAME_ITEM_UPDATE_PARAM_ERROR);

    private const int MostRarity = 7;
}

/// <summary>
/// Takes and gives items. Paying is all or nothing. Coins, materials and boxed parts are stacks; a loose part is a
/// document of its own; stamina goes to the player; what exceeds a limit becomes a present.
/// </summary>
public sealed class Ledger(Request request)
{
    private readonly Store m_store = request.Store;

    public long Held(int itemId, int rarity = 1) =>
        m_store.Find<StackDocument>(request.UserId, StackDocument.IdOf(itemId, rarity)) is { } stack && !IsOver(stack) ? stack.Quantity : 0;

    /// <summary>What can be paid with: both kinds of star coins count as one.</summary>
    public long Purse(int itemId, int rarity = 1) =>
        IsStarCoin(itemId) ? Held(Definitions.Item.MONEY_FREE_STAR_COIN) + Held(Definitions.Item.MONEY_STAR_COIN) : Held(itemId, rarity);

    /// <summary>Whether as much more of an item can be kept.</summary>
    public bool HasRoom(int itemId, long quantity, int rarity = 1) =>
        itemId == StaminaRules.ItemId || Held(itemId, rarity) + quantity <= Definitions.Item.MAX_QUANTITY_OF_ITEM;

    /// <summary>Takes all of it or refuses.</summary>
    public void Pay(IEnumerable<SimpleItem> price)
    {
        foreach (SimpleItem item in price)
            Pay(item.itemId, item.quantity, item.rarity);
    }

    public void Pay(int itemId, long quantity, int rarity = 1)
    {
        request.Require(quantity >= 0 && itemId > 0, ErrorCode.GAME_ITEM_UPDATE_PARAM_ERROR);
        if (itemId == StaminaRules.ItemId)
        {
            request.Require(StaminaRules.Now(request.Player, request.Now) >= quantity, ErrorCode.GAME_RACE_NOT_ENOUGH_STAMINA);
            StaminaRules.Add(request.Player, -(int)quantity, request.Now);
            m_store.Save(request.Player);
            return;
        }
        request.Require(
            Purse(itemId, rarity) >= quantity,
            itemId switch
            {
                Definitions.Item.MONEY_COIN => ErrorCode.GAME_ITEM_UPDATE_OUT_OF_QUANTITY_MONEY_COIN,
                _ when IsStarCoin(itemId) => ErrorCode.GAME_ITEM_UPDATE_OUT_OF_QUANTITY_MONEY_STAR_COIN,
                _ => ErrorCode.GAME_ITEM_UPDATE_OUT_OF_QUANTITY,
            }
        );
        if (IsStarCoin(itemId))
        {
            long free = Math.Min(quantity, Held(Definitions.Item.MONEY_FREE_STAR_COIN));
            Take(Definitions.Item.MONEY_FREE_STAR_COIN, free, 1);
            Take(Definitions.Item.MONEY_STAR_COIN, quantity - free, 1);
        }
        else
        {
            Take(itemId, quantity, rarity);
        }
    }

    /// <summary>Gives items and tells what was given.</summary>
    public List<SimpleItem> Give(IEnumerable<SimpleItem> items)
    {
        List<SimpleItem> given = [];
        foreach (SimpleItem item in items)
        {
            Give(item.itemId, item.quantity, item.rarity);
            given.Add(item);
        }
        return given;
    }

    public void Give(int itemId, long quantity, int rarity = 1)
    {
        if (quantity <= 0)
            return;
        if (itemId == StaminaRules.ItemId)
        {
            StaminaRules.Add(request.Player, (int)Math.Min(quantity, StaminaRules.Most), request.Now);
            m_store.Save(request.Player);
            return;
        }
        long id = StackDocument.IdOf(itemId, Math.Max(1, rarity));
        StackDocument? stack = m_store.Find<StackDocument>(request.UserId, id);
        if (stack is null || IsOver(stack))
        {
            stack = new StackDocument
            {
                Owner = request.UserId,
                Id = id,
                ItemId = itemId,
                Rarity = Math.Max(1, rarity),
                Until = itemId == StaminaRules.DayItem ? request.Calendar.Window("day", request.Now).End : 0,
            };
        }
        long room = Math.Max(0, Definitions.Item.MAX_QUANTITY_OF_ITEM - stack.Quantity);
        stack.Quantity += Math.Min(quantity, room);
        stack.Since = request.Now;
        m_store.Save(stack);
        if (quantity > room)
        {
            request.Presents.Send(
                "TEXT_ID_PRESENT_NO_ROOM",
                [
                    new SimpleItem
                    {
                        itemId = itemId,
                        rarity = stack.Rarity,
                        quantity = (int)Math.Min(quantity - room, int.MaxValue),
                    },
                ]
            );
        }
    }

    private bool IsOver(StackDocument stack) => stack.Until != 0 && stack.Until <= request.Now;

    private static bool IsStarCoin(int itemId) => itemId is Definitions.Item.MONEY_STAR_COIN or Definitions.Item.MONEY_FREE_STAR_COIN;

    private void Take(int itemId, long quantity, int rarity)
    {
        if (quantity == 0)
            return;
        StackDocument stack = m_store.Find<StackDocument>(request.UserId, StackDocument.IdOf(itemId, rarity))!;
        stack.Quantity -= quantity;
        if (stack.Quantity == 0)
            m_store.Delete(stack);
        else
            m_store.Save(stack);
    }
}
