using System.Net;
using Microsoft.AspNetCore.Connections;

namespace Tavrin.Server;

/// <summary>Counts the connections that each machine has open. Each takes one of the files that a process may have open, and without any left
/// it ends at once.</summary>
internal sealed class Callers(IPAddress? proxy)
{
    /// <summary>A house full of players has fewer.</summary>
    private const int MostOfOne = 300;

    /// <summary>Also through a proxy, which counts for nobody.</summary>
    public const int Most = 3000;

    private readonly OpenAmounts<string> m_open = new();

    /// <summary>Hangs up on who has too many.</summary>
    public ConnectionDelegate Limit(ConnectionDelegate next) =>
        async connection =>
        {
            if (connection.RemoteEndPoint is not IPEndPoint from || IPAddress.IsLoopback(from.Address) || IsProxy(from.Address))
            {
                await next(connection);
                return;
            }
            string machine = Doorman.NameOf(from.Address);
            try
            {
                if (m_open.Add(machine, 1) <= MostOfOne)
                    await next(connection);
            }
            finally
            {
                m_open.Add(machine, -1);
            }
        };

    /// <summary>The one machine, not its whole network.</summary>
    private bool IsProxy(IPAddress from) => proxy is not null && from.MapToIPv6().Equals(proxy.MapToIPv6());
}
