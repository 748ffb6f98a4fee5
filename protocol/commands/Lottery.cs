using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"lottery/execute"</summary>
public class ApiTavrinRequestLotteryExecute : ApiTavrinRequest
{
    public int campaignId; // the draw campaign
    public int campaignInfoId; // the draw chosen within it
    public int execLimitType; // limit type of that draw, as received
    public int execLimit; // limit of that draw, as received
    public int consumeItemQuantity; // quantity of the draw's cost item
}

/// <summary>"lottery/execute"</summary>
public class ApiTavrinResponseLotteryExecute : ApiTavrinResponse
{
    public List<NewItem> addItemList = []; // items drawn
    public List<SimpleItem> bonusItemList = []; // bonus items
}

/// <summary>"lottery/logList"</summary>
public class ApiTavrinRequestLotteryLogList : ApiTavrinRequest;

/// <summary>"lottery/logList"</summary>
public class ApiTavrinResponseLotteryLogList : ApiTavrinResponse
{
    public List<LotteryLog> logList = []; // the draw log
    public int logLimit; // the number of log entries the log holds at most
}

/// <summary>"lottery/lotteryInfo"</summary>
public class ApiTavrinRequestLotteryLotteryInfo : ApiTavrinRequest
{
    public int campaignId; // the draw campaign
}

/// <summary>"lottery/lotteryInfo"</summary>
public class ApiTavrinResponseLotteryLotteryInfo : ApiTavrinResponse
{
    public Lottery? lotteryData; // the campaign
}

/// <summary>"lottery/lotteryList"</summary>
public class ApiTavrinRequestLotteryLotteryList : ApiTavrinRequest;

/// <summary>"lottery/lotteryList"</summary>
public class ApiTavrinResponseLotteryLotteryList : ApiTavrinResponse
{
    public List<Lottery> lotteryList = []; // the draw campaigns open
}
