namespace Tavrin.Protocol.Definitions;

/// <summary>What a customize reset card does.</summary>
public static class CustomizeCardResetType
{
    public const int RESET = 1;
    public const int DELETE = 2;
}
