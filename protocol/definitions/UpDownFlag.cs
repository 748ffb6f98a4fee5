namespace Tavrin.Protocol.Definitions;

/// <summary>Direction of a change.</summary>
public static class UpDownFlag
{
    public const int NONE = 0;
    public const int UP = 1;
    public const int DOWN = 2;
}
