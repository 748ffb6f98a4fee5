namespace Tavrin.Protocol.Commands;

/// <summary>"transplant/execute"</summary>
public class ApiTavrinRequestTransplantExecute : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part receiving
    public long consumeInstanceItemId; // instance id of the part consumed
}

/// <summary>"transplant/execute"</summary>
public class ApiTavrinResponseTransplantExecute : ApiTavrinResponse;
