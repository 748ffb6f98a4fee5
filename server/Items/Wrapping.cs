using Tavrin.Protocol.Master;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Items;

/// <summary>Unwraps packages into parts, and kits into a machine of their parts.</summary>
public sealed class Wrapping(Request request)
{
    private readonly Masters m_masters = request.Server.Masters;
    private readonly PartBox m_box = request.Service<PartBox>();

    /// <summary>Item ids of what is in a package.</summary>
    public IEnumerable<int> Parts(int packageId) => m_masters.All<ItemUnopenedContentsMaster>(packageId).Select(row => row.contentsItemId);

    /// <summary>How many parts come out of a package.</summary>
    public int PartsIn(int packageId) => m_masters.All<ItemUnopenedContentsMaster>(packageId).Sum(row => Math.Max(1, row.quantity));

    /// <summary>Of these packages, those of which the player has something, wrapped or opened.</summary>
    public HashSet<int> Owned(IEnumerable<int> packages)
    {
        HashSet<int> items =
        [
            .. request.Store.All<StackDocument>(request.UserId).Where(stack => stack.Quantity > 0).Select(stack => stack.ItemId),
            .. request.Store.All<PartDocument>(request.UserId).Select(part => part.ItemId),
        ];
        return [.. packages.Where(package => items.Contains(package) || Parts(package).Any(items.Contains))];
    }

    /// <summary>Of these items, the packages of which the player has nothing: they are marked as new.</summary>
    public HashSet<int> Lacking(IReadOnlyCollection<int> items) => [.. items.Except(Owned(items)).Where(item => PartsIn(item) > 0)];

    /// <summary>Refuses when there is no room for what a number of packages holds.</summary>
    private void RequireRoom(int parts) =>
        request.Require(parts == 0 || m_box.Loose.Count() + parts <= PartBox.Most, ErrorCode.GAME_ITEM_CONSUME_EFFECT_UNOPENED_PARTS);

    /// <summary>Gives items of which every wrapped part is opened at once, and lists what came out.</summary>
    public List<SimpleItem> GiveOpened(IEnumerable<SimpleItem> items)
    {
        List<SimpleItem> given = [];
        foreach (SimpleItem item in items)
        {
            if (PartsIn(item.itemId) == 0)
            {
                given.AddRange(request.Ledger.Give([item]));
                continue;
            }
            given.AddRange(
                Open(item.itemId, item.rarity, item.quantity)
                    .Select(part => new SimpleItem
                    {
                        itemId = part.ItemId,
                        quantity = 1,
                        rarity = part.Rarity,
                    })
            );
        }
        return given;
    }

    /// <summary>Makes the parts of packages that have been paid for already.</summary>
    public List<PartDocument> Open(int packageId, int rarity, int quantity)
    {
        List<ItemUnopenedContentsMaster> contents = [.. m_masters.All<ItemUnopenedContentsMaster>(packageId)];
        request.Require(contents.Count > 0, ErrorCode.GAME_ITEM_UPDATE_PARAM_ERROR);
        RequireRoom(PartsIn(packageId) * quantity);
        IReadOnlyList<int> awakened = m_masters.Find<ItemUnopenedPartsParamMaster>(packageId)?.defaultSkillIdList ?? [];
        List<PartDocument> parts = [];
        for (int i = 0; i < quantity; i++)
        {
            SortedDictionary<int, long> positions = [];
            foreach (ItemUnopenedContentsMaster row in contents)
            {
                for (int n = 0; n < Math.Max(1, row.quantity); n++)
                {
                    PartDocument part = m_box.Make(row.contentsItemId, rarity, awakened);
                    positions.TryAdd(row.positionId, part.Id);
                    parts.Add(part);
                }
            }
            if (ItemID.GetSubCategory(packageId) == Definitions.Item.SUB_CATEGORY_UNOPENED_KIT)
                request.Service<Machines>().Make(positions);
        }
        request.Happenings.Raise("opened", quantity, packageId, rarity);
        return parts;
    }
}
