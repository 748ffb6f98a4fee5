using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"stamina/lineup"</summary>
public class ApiTavrinResponseStaminaLineup : ApiTavrinResponse
{
    public List<StaminaLineup> staminaRecoveryList = []; // the ways to recover stamina
}

/// <summary>"stamina/recovery"</summary>
public class ApiTavrinRequestStaminaRecovery : ApiTavrinRequest
{
    public int recoveryId; // the recovery chosen from the lineup
    public int quantity; // how many are used
}

/// <summary>"stamina/recovery"</summary>
public class ApiTavrinResponseStaminaRecovery : ApiTavrinResponse
{
    public Stamina? stamina; // stamina after recovery
}
