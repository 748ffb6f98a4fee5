namespace Tavrin.Protocol.Tries;

/// <summary>
/// Maps strings to numbers from 0 on without allocating. A node is a pair (base, check); the way from node n on code x leads
/// to node base(n) + x and exists when that node's check is n. A key ends with the terminator twice, and the node behind it
/// holds the complement of the key's number as its base.
/// </summary>
public class DoubleArrayTrie
{
    public static readonly char TERMINATE_CHAR = '\0';

    private const int Root = 1;
    private const int StackLimit = 512;

    /// <summary>Base and check of each node by turns; node 1 is the root.</summary>
    public int[] base_check_list = [];
    public Codes codes = new();

    public int? GetMatchedIndex(string? s) => string.IsNullOrEmpty(s) ? null : GetMatchedIndex(s.AsSpan());

    public int? GetMatchedIndex(ReadOnlySpan<char> s)
    {
        if (GetArrayLength() <= Root)
            return null;
        // Keys come from outside too (paths), so a very long one must not end the stack.
        Span<int> buffer = s.Length + 2 <= StackLimit ? stackalloc int[s.Length + 2] : new int[s.Length + 2];
        for (int i = 0; i < s.Length; i++)
        {
            if (!codes.TryGetValue(s[i], out buffer[i]))
                return null;
        }
        buffer[^2] = buffer[^1] = codes[TERMINATE_CHAR];

        int node = Root;
        foreach (int code in buffer)
        {
            int from = GetBase(base_check_list, node);
            long next = (long)from + code;
            if (from < 0 || next >= GetArrayLength() || GetCheck(base_check_list, (int)next) != node)
                return null;
            node = (int)next;
        }
        int value = GetBase(base_check_list, node);
        return value < 0 ? ~value : null;
    }

    public static int GetBase(int[] base_check, int index) => base_check[index * 2];

    public static int GetCheck(int[] base_check, int index) => base_check[index * 2 + 1];

    public int GetArrayLength() => (base_check_list?.Length ?? 0) / 2;
}
