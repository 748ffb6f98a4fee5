namespace Tavrin.Protocol;

/// <summary>The pictures that can be posted in place of words, numbered from 1.</summary>
public static class ChatStamp
{
    public const int Count = 24;

    public static string NameOf(int number) => $"stamp_{number:D5}";

    public static bool IsName(string text) => Enumerable.Range(1, Count).Any(number => NameOf(number) == text);
}
