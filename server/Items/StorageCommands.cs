/*
 * Moves parts between the part box and the storages, and lists what is stored. Where a part lies
 * is told by its Storage number alone, so moving rewrites that number and filling levels are
 * counted from the parts. Start reads the storage numbers and their sizes from the economy. Move
 * makes its changes first and checks the limits on the result, so it relies on a refused request
 * keeping none of them.
 */
namespace Tavrin.Server.Items;

/// <summary>Storages keep parts out of the way. There are three, each with its own size.</summary>
public sealed class StorageCommands : CommandGroup
{
    /// <summary>
    /// From the number of a storage to how many parts it holds. Move refuses numbers that aren't in
    /// here.
    /// </summary>
    private Dictionary<int, int> m_sizes = [];

    /// <summary>
    /// The names in the JSON object are the storage numbers: "2": 50 gives storage 2 room for 50
    /// parts. A name that isn't a number stops the start with an exception.
    /// </summary>
    public override void Start() =>
        m_sizes = Server
            .Economy.Value("player.storage")
            .EnumerateObject()
            .ToDictionary(storage => int.Parse(storage.Name), storage => storage.Value.GetInt32());

    [Command("storage/count", Reads = true)]
    public ApiTavrinResponseStorageCount Count(Request request)
    {
        // A lookup answers an unknown key with an empty group, so a storage without parts counts 0
        // instead of failing.
        ILookup<int, PartDocument> stored = request.Store.All<PartDocument>(request.UserId).ToLookup(part => part.Storage);
        return new ApiTavrinResponseStorageCount
        {
            storageInfo =
            [
                .. m_sizes.Select(storage => new StorageInfo
                {
                    storageNumber = storage.Key,
                    maxQuantity = storage.Value,
                    quantity = stored[storage.Key].Count(),
                }),
            ],
        };
    }

    [Command("storage/itemList", Reads = true)]
    public ApiTavrinResponseStorageItemList List(Request request, ApiTavrinRequestStorageItemList body)
    {
        PartBox box = request.Service<PartBox>();
        // Asking for storage 0 gives an empty list, not the part box.
        return new ApiTavrinResponseStorageItemList
        {
            itemList =
            [
                .. request
                    .Store.All<PartDocument>(request.UserId)
                    .Where(part => part.Storage != 0 && part.Storage == body.storageNumber)
                    .OrderBy(part => part.ItemId)
                    .Select(box.Record),
            ],
        };
    }

    [Command("storage/exist", Reads = true)]
    public ApiTavrinResponseStorageExist Exist(Request request, ApiTavrinRequestStorageExist body)
    {
        PartBox box = request.Service<PartBox>();
        // Ids of loose parts, and ids that aren't among the player's parts, are left out, so the
        // answer holds just those that lie in some storage, each with its number.
        HashSet<long> asked = [.. body.instanceItemId];
        return new ApiTavrinResponseStorageExist
        {
            itemList =
            [
                .. request
                    .Store.All<PartDocument>(request.UserId)
                    .Where(part => part.Storage != 0 && asked.Contains(part.Id))
                    .Select(part => Stored(box.Record(part), part.Storage)),
            ],
        };
    }

    [Command("storage/inOut")]
    public ApiTavrinResponseStorageInOut Move(Request request, ApiTavrinRequestStorageInOut body)
    {
        request.Require(m_sizes.TryGetValue(body.storageNumber, out int size), ErrorCode.GAME_ITEM_UPDATE_PARAM_ERROR);
        PartBox box = request.Service<PartBox>();
        foreach (SimpleInstanceItem item in body.outItemList)
        {
            PartDocument part = box.Get(item.instanceItemId);
            // A part that is already in the box passes and is saved unchanged; one in a different
            // storage is refused. The same holds below for the way in.
            request.Require(part.Storage == body.storageNumber || part.Storage == 0, ErrorCode.GAME_ITEM_NOT_FOUND);
            Put(part, 0);
        }
        // Runs after the way out, so a part named in both lists ends up in the storage.
        foreach (SimpleInstanceItem item in body.inItemList)
        {
            PartDocument part = box.Get(item.instanceItemId);
            request.Require(part.Storage == body.storageNumber || part.Storage == 0, ErrorCode.GAME_ITEM_NOT_FOUND);
            // Asked on the way in only: a bound part may come out of a storage but not go into
            // one.
            request.Require(!box.IsBound(part), ErrorCode.GAME_ITEM_STORAGE_CAN_NOT_MOVE_USES_ITEM);
            Put(part, body.storageNumber);
        }
        // Both sides may be full and still swap.
        List<PartDocument> parts = request.Store.All<PartDocument>(request.UserId);
        // Counts after the moves, so the parts saved above are included. In a full storage of 50,
        // three out and three in leave 50 and pass; one in with none out makes 51 and is refused.
        request.Require(parts.Count(part => part.Storage == body.storageNumber) <= size, ErrorCode.GAME_ITEM_STORAGE_ITEM_QUANTITY_LIMIT);
        request.Require(parts.Count(part => part.Storage == 0) <= PartBox.Most, ErrorCode.GAME_ITEM_INSTANCE_ITEM_QUANTITY_LIMIT);
        return new ApiTavrinResponseStorageInOut();

        void Put(PartDocument part, int storage)
        {
            part.Storage = storage;
            request.Store.Save(part);
        }
    }

    /// <summary>
    /// Copies field by field, so a field that is added to Item and wanted in the storage lists has
    /// to be added here, too.
    /// </summary>
    private static StorageItem Stored(Item item, int storage) =>
        new()
        {
            itemId = item.itemId,
            rarity = item.rarity,
            instanceItemId = item.instanceItemId,
            status = item.status,
            quantity = item.quantity,
            obtainTime = item.obtainTime,
            recyclePrice = item.recyclePrice,
            baseRarity = item.baseRarity,
            evolutionLevel = item.evolutionLevel,
            dressUpList = item.dressUpList,
            customizeList = item.customizeList,
            bodySkillList = item.bodySkillList,
            awakeningSkillList = item.awakeningSkillList,
            storageNumber = storage,
        };
}
