namespace Tavrin.Protocol;

/// <summary>The number that leads to a cup: up to eight digits, or one of these.</summary>
public static class CupKey
{
    public const int OpenToAll = -1;
    public const int Last = 99_999_999;

    /// <summary>The cup has a key, but its reader isn't in it.</summary>
    public const int Secret = Last + 1;
}
