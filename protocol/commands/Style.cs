namespace Tavrin.Protocol.Commands;

/// <summary>"style/overLimit"</summary>
public class ApiTavrinRequestStyleOverLimit : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part whose style-level limit is raised
    public List<long> consumeInstanceItemIdList = []; // instance ids of the parts consumed
}

/// <summary>"style/overLimit"</summary>
public class ApiTavrinResponseStyleOverLimit : ApiTavrinResponse;
