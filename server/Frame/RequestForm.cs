using System.Text.Json;

namespace Tavrin.Server;

/// <summary>What no request of a client has, whatever it is about. So nobody can fill the disk with a name.</summary>
internal static class RequestForm
{
    /// <summary>Bytes of one text, as it was sent.</summary>
    public const int LongestText = 4096;

    /// <summary>No text is longer than that, and no list has a hole.</summary>
    public static bool IsSound(ReadOnlySpan<byte> body)
    {
        if (body.Length <= LongestText && body.IndexOf("null"u8) < 0)
            return true;
        Utf8JsonReader reader = new(body);
        // A bit for each level of depth: whether it is a list.
        ulong lists = 0;
        while (reader.Read())
        {
            switch (reader.TokenType)
            {
                case JsonTokenType.StartArray:
                    lists |= 1UL << reader.CurrentDepth;
                    break;
                case JsonTokenType.StartObject:
                    lists &= ~(1UL << reader.CurrentDepth);
                    break;
                case JsonTokenType.Null when reader.CurrentDepth > 0 && (lists >> (reader.CurrentDepth - 1) & 1) != 0:
                case JsonTokenType.String or JsonTokenType.PropertyName when reader.ValueSpan.Length > LongestText:
                    return false;
            }
        }
        return true;
    }
}
