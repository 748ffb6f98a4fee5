using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"item/consume"</summary>
public class ApiTavrinRequestItemConsume : ApiTavrinRequest
{
    public List<ConsumeItem> consumeItemList = []; // the items used
}

/// <summary>"item/consume"</summary>
public class ApiTavrinResponseItemConsume : ApiTavrinResponse
{
    public List<Item> addItemList = []; // items received in return
}

/// <summary>"item/evolution"</summary>
public class ApiTavrinRequestItemEvolution : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part evolved
}

/// <summary>"item/evolution"</summary>
public class ApiTavrinResponseItemEvolution : ApiTavrinResponse;

/// <summary>
/// "item/itemList". The whole item list (ItemList table) is fetched header-only; the category and sub-category tables send
/// the request record. The response is the synchronising table's body (user-data tables).
/// </summary>
public class ApiTavrinRequestItemItemList : ApiTavrinRequest
{
    public int category; // Item category of the table being synchronised

    // the sub-categories wanted, as text: the sub-category's decimal number for a sub-category table; the decimal number
    // between curly braces for the parts and unopened-parts tables; for a whole category, the decimal number of every sub-
    // category that needs synchronising, each followed by a comma, concatenated (empty when none)
    public string subCategory = "";
}

/// <summary>"item/itemList"</summary>
public class ApiTavrinResponseItemItemList : ApiTavrinResponse
{
    public List<Item> itemList = []; // the items held
}

/// <summary>"item/sellInstanceItem"</summary>
public class ApiTavrinRequestItemSellInstanceItem : ApiTavrinRequest
{
    public List<SimpleInstanceItem> sellInstanceItemList = []; // the owned parts sold (by instance)
}

/// <summary>"item/sellInstanceItem"</summary>
public class ApiTavrinResponseItemSellInstanceItem : ApiTavrinResponse
{
    public List<Item> addItemList = []; // what the sale yields
}

/// <summary>"item/sellItem"</summary>
public class ApiTavrinRequestItemSellItem : ApiTavrinRequest
{
    public List<SimpleItem> sellItemList = []; // the stackable items sold
}

/// <summary>"item/sellItem"</summary>
public class ApiTavrinResponseItemSellItem : ApiTavrinResponse
{
    public List<Item> addItemList = []; // what the sale yields
}

/// <summary>"item/updateStatus"</summary>
public class ApiTavrinRequestItemUpdateStatus : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part
    public int itemId; // item id of the part
    public int status; // a PARTS_STATUS bit of Item: for a favourite mark the one chosen, or the part's own when clearing
    public int value; // 1 to set the bit, 0 to clear it
}

/// <summary>"item/updateStatus"</summary>
public class ApiTavrinResponseItemUpdateStatus : ApiTavrinResponse
{
    public Item? item; // the item after the change
}
