using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"exchange/exchangeContents"</summary>
public class ApiTavrinRequestExchangeExchangeContents : ApiTavrinRequest
{
    public int contentsId; // the exchange contents chosen
    public int quantity; // how many times it is exchanged
}

/// <summary>"exchange/exchangeContents"</summary>
public class ApiTavrinResponseExchangeExchangeContents : ApiTavrinResponse
{
    public List<SimpleItem> addItemList = []; // items received
}

/// <summary>"exchange/exchangeContentsAndOpenedParts"</summary>
public class ApiTavrinRequestExchangeExchangeContentsAndOpenedParts : ApiTavrinRequest
{
    public int contentsId; // the exchange contents chosen (parts that arrive opened)
    public int quantity; // how many times it is exchanged
}

/// <summary>"exchange/exchangeContentsAndOpenedParts"</summary>
public class ApiTavrinResponseExchangeExchangeContentsAndOpenedParts : ApiTavrinResponse
{
    public List<SimpleItem> addItemList = []; // items received
}

/// <summary>"exchange/lineup"</summary>
public class ApiTavrinRequestExchangeLineup : ApiTavrinRequest
{
    public int categoryId; // the exchange category shown
}

/// <summary>"exchange/lineup"</summary>
public class ApiTavrinResponseExchangeLineup : ApiTavrinResponse
{
    public ExchangeCategory? category; // the category
    public List<SimpleItem> exchangeItemList = []; // the exchange items of this category
    public List<ExchangeContents> exchangeLineup = []; // the contents offered
}

/// <summary>"exchange/top"</summary>
public class ApiTavrinRequestExchangeTop : ApiTavrinRequest;

/// <summary>"exchange/top"</summary>
public class ApiTavrinResponseExchangeTop : ApiTavrinResponse
{
    public List<ExchangeCategory> categoryList = []; // the exchange categories
}
