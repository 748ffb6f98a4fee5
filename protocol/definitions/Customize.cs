namespace Tavrin.Protocol.Definitions;

/// <summary>Status bits of a customize slot.</summary>
public static class Customize
{
    public const int STATUS_BIT_OK = 1;
    public const int STATUS_BIT_NG_EXEC_LIMIT = 2;
    public const int STATUS_BIT_NG_REQUIRED_LEVEL = 4;
}
