using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"shop/buyContents"</summary>
public class ApiTavrinRequestShopBuyContents : ApiTavrinRequest
{
    public int templateContentsId; // the shop contents bought
    public int category; // the shop category
    public int quantity; // how many are bought
}

/// <summary>"shop/buyContents"</summary>
public class ApiTavrinResponseShopBuyContents : ApiTavrinResponse
{
    public List<SimpleItem> addItemList = []; // items received
}

/// <summary>"shop/buyContentsAndOpenedParts"</summary>
public class ApiTavrinRequestShopBuyContentsAndOpenedParts : ApiTavrinRequest
{
    public int templateContentsId; // the shop contents bought (parts that arrive opened)
    public int category; // the shop category
    public int quantity; // how many are bought
}

/// <summary>"shop/buyContentsAndOpenedParts"</summary>
public class ApiTavrinResponseShopBuyContentsAndOpenedParts : ApiTavrinResponse
{
    public List<SimpleItem> addItemList = []; // items received
}

/// <summary>"shop/lineup". Sent by the shop-lineup table with no request record of its own.</summary>
public class ApiTavrinResponseShopLineup : ApiTavrinResponse
{
    public List<ShopCategoryData> shopLineup = []; // the lineup per shop category

    // next automatic lineup change (unix seconds); the cached lineup stays valid while the request time is before it
    public long autoUpdateTime;
    public SimpleItem? shopUpdateConsumeItem; // the item paid for a manual lineup change
    public List<ShopUpdateConsumeItem> shopUpdateConsumeItemList = []; // the items that can pay for a lineup change
    public List<ShopPopData> shopPopContentsIdList = []; // contents marked with a pop-up label
}

/// <summary>"shop/updateLineup"</summary>
public class ApiTavrinRequestShopUpdateLineup : ApiTavrinRequest;

/// <summary>"shop/updateLineup"</summary>
public class ApiTavrinResponseShopUpdateLineup : ApiTavrinResponse;
