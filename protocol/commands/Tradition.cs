using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"tradition/buffEventList"</summary>
public class ApiTavrinRequestTraditionBuffEventList : ApiTavrinRequest;

/// <summary>"tradition/buffEventList"</summary>
public class ApiTavrinResponseTraditionBuffEventList : ApiTavrinResponse
{
    public List<TraditionBuffEvent> buffEventList = []; // tradition buff events in force
}

/// <summary>"tradition/execute"</summary>
public class ApiTavrinRequestTraditionExecute : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the body receiving the skill
    public int slot; // the body-skill slot
    public int bodySkillId; // the body skill carried over

    // instance ids of the chosen items of sub-category 102 (SUB_CATEGORY_PARTS_BODY)
    public List<long> consumeInstanceItemIdList = [];
    public List<SimpleItem> consumeUnopenedBodyList = []; // not set by the client

    // the chosen items of sub-category 805 (SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK)
    public List<SimpleItem> consumeTraditionBookList = [];

    // the success-rate item: one entry of item id 80600100, rarity 1 and the quantity chosen when that quantity is above
    // 0; otherwise an empty list
    public List<SimpleItem> successRateUpItemList = [];
    public int buffValue; // the tradition buff value of the dialog
    public int successRate; // the success rate the dialog computed, clamped to 0..1000
}

/// <summary>"tradition/execute"</summary>
public class ApiTavrinResponseTraditionExecute : ApiTavrinResponse
{
    public int result; // RESULT_FAILURE 0 or RESULT_SUCCESS 1 (Tradition enumeration)
    public BodySkillSlot? bodySkillSlot; // the slot after the attempt
}
