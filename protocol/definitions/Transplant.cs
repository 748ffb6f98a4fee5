namespace Tavrin.Protocol.Definitions;

/// <summary>The transplant group id that means none.</summary>
public static class Transplant
{
    public const int NO_TRANSPLANT_GROUP_ID = 0;
}
