namespace Tavrin.Protocol.Tries;

/// <summary>The code of each character that occurs in a trie's keys.</summary>
public class Codes
{
    /// <summary>Indexed by UTF-16 code unit; 0 means that the character occurs in no key. Entry 0 is the terminator's code.</summary>
    public int[] codes = new int[128];

    public int this[char c]
    {
        get => codes[c];
        set => codes[c] = value;
    }

    public bool ContainsKey(char c) => TryGetValue(c, out _);

    public bool TryGetValue(char c, out int result)
    {
        result = c < codes.Length ? codes[c] : 0;
        return result > 0;
    }
}
