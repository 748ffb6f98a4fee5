using System.Globalization;

namespace Tavrin.Client.Shell;

/// <summary>Key of a bundle: its label of 32 hexadecimal digits as a number.</summary>
public readonly record struct Key128(UInt128 Value)
{
    public bool IsSet => Value != UInt128.Zero;

    /// <summary>The number 0 for a text that is no label.</summary>
    public static Key128 Parse(string label) =>
        label.Length == 32 && UInt128.TryParse(label, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out UInt128 value)
            ? new Key128(value)
            : default;

    public override string ToString() => Hash128Extension.ToStringWithCache(this);
}

/// <summary>Labels of keys, made once a key: every file name and address of a bundle goes through here.</summary>
public static class Hash128Extension
{
    private static readonly Dictionary<Key128, string> s_hash_to_string = [];

    public static Key128 Parse(string label) => Key128.Parse(label);

    public static string ToStringWithCache(this Key128 key)
    {
        lock (s_hash_to_string)
            return s_hash_to_string.TryGetValue(key, out string? text)
                ? text
                : s_hash_to_string[key] = key.Value.ToString("x32", CultureInfo.InvariantCulture);
    }
}
