using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"awakening/awakeningList"</summary>
public class ApiTavrinRequestAwakeningAwakeningList : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part to awaken
}

/// <summary>"awakening/awakeningList"</summary>
public class ApiTavrinResponseAwakeningAwakeningList : ApiTavrinResponse
{
    public List<Awakening> awakeningList = []; // awakening skills available to the part
    public List<AwakeningEvent> awakeningEvent = []; // awakening events in force
}

/// <summary>"awakening/exec"</summary>
public class ApiTavrinRequestAwakeningExecute : ApiTavrinRequest
{
    public long instanceItemId; // as in "awakening/execute"
    public int slot; // as in "awakening/execute"
    public int skillId; // as in "awakening/execute"
    public List<SimpleItem> consumeItemList = []; // as in "awakening/execute"
    public List<SimpleInstanceItem> consumeInstanceItemList = []; // as in "awakening/execute"
}

/// <summary>"awakening/exec"</summary>
public class ApiTavrinResponseAwakeningExecute : ApiTavrinResponse
{
    public AwakeningSkillSlot? awakeningSkillSlot; // as in "awakening/execute"
}

/// <summary>"awakening/strengthen"</summary>
public class ApiTavrinRequestAwakeningStrengthen : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part
    public int slot; // the awakening slot strengthened
    public List<SimpleItem> consumeItemList = []; // stackable items consumed
    public List<long> consumeInstanceItemIdList = []; // instance ids of the parts consumed
}

/// <summary>"awakening/strengthen"</summary>
public class ApiTavrinResponseAwakeningStrengthen : ApiTavrinResponse
{
    public AwakeningSkillSlot? awakeningSkillSlot; // the slot after strengthening
}
