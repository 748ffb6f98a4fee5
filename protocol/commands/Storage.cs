using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"storage/count"</summary>
public class ApiTavrinRequestStorageCount : ApiTavrinRequest;

/// <summary>"storage/count"</summary>
public class ApiTavrinResponseStorageCount : ApiTavrinResponse
{
    public List<StorageInfo> storageInfo = []; // fill state of each storage
}

/// <summary>"storage/exist"</summary>
public class ApiTavrinRequestStorageExist : ApiTavrinRequest
{
    public List<long> instanceItemId = []; // instance ids of the parts asked about
}

/// <summary>"storage/exist"</summary>
public class ApiTavrinResponseStorageExist : ApiTavrinResponse
{
    public List<StorageItem> itemList = []; // which of them lie in a storage
}

/// <summary>"storage/inOut"</summary>
public class ApiTavrinRequestStorageInOut : ApiTavrinRequest
{
    public List<SimpleInstanceItem> inItemList = []; // parts moved into the storage
    public List<SimpleInstanceItem> outItemList = []; // parts taken out of it
    public int storageNumber; // the storage: 1 to STORAGE_NUMBER_MAX 2, or STORAGE_NUMBER_FREE 101 (Item enumeration)
}

/// <summary>"storage/inOut"</summary>
public class ApiTavrinResponseStorageInOut : ApiTavrinResponse;

/// <summary>"storage/itemList". Sent by the storage table of one storage.</summary>
public class ApiTavrinRequestStorageItemList : ApiTavrinRequest
{
    public int storageNumber; // the storage whose contents the table holds
}

/// <summary>"storage/itemList"</summary>
public class ApiTavrinResponseStorageItemList : ApiTavrinResponse
{
    public List<Item> itemList = []; // the storage's contents
}

/// <summary>"storage/sellInstanceItem"</summary>
public class ApiTavrinRequestStorageSellInstanceItem : ApiTavrinRequest
{
    public List<SimpleInstanceItem> sellInstanceItemList = []; // stored parts sold
}

/// <summary>"storage/sellInstanceItem"</summary>
public class ApiTavrinResponseStorageSellInstanceItem : ApiTavrinResponse
{
    public List<Item> addItemList = []; // what the sale yields
}

/// <summary>"storage/updateStatus"</summary>
public class ApiTavrinRequestStorageUpdateStatus : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the stored part
    public int itemId; // item id of the stored part
    public int status; // the status bit changed, as in "item/updateStatus"
    public int value; // the new value
}

/// <summary>"storage/updateStatus"</summary>
public class ApiTavrinResponseStorageUpdateStatus : ApiTavrinResponse
{
    public Item? item; // the item after the change
}
