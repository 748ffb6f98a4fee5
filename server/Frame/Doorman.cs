/*
 * Counts tries under a name within whole minutes of the clock. A caller asks IsShut first and
 * calls Count itself when it goes ahead, as asking counts nothing.
 */
using System.Collections.Concurrent;
using System.Net;

namespace Tavrin.Server;

/// <summary>Lets strangers try something only so often a minute. It forgets with the server.</summary>
internal sealed class Doorman(TimeProvider clock)
{
    private const int MostNames = 10_000;

    private readonly ConcurrentDictionary<string, (long Minute, int Count)> m_tries = new();

    /// <summary>One machine, however many addresses its network gives it.</summary>
    public static string NameOf(IPAddress? address)
    {
        if (address is null)
            return "";
        if (address.IsIPv4MappedToIPv6)
            address = address.MapToIPv4();
        byte[] bytes = address.GetAddressBytes();
        return Convert.ToHexString(bytes.AsSpan(0, Math.Min(bytes.Length, 8)));
    }

    private long Minute => clock.GetUtcNow().ToUnixTimeSeconds() / 60;

    public bool IsShut(string name, int most) =>
        m_tries.TryGetValue(name, out (long Minute, int Count) tries) && tries.Minute == Minute && tries.Count >= most;

    public void Count(string name)
    {
        long minute = Minute;
        // Old names aren't removed one by one, so this bound is what limits the table.
        if (m_tries.Count >= MostNames)
            m_tries.Clear();
        m_tries.AddOrUpdate(name, (minute, 1), (_, before) => before.Minute == minute ? (minute, before.Count + 1) : (minute, 1));
    }
}
