using System.Net;

namespace Tavrin.Server;

/// <summary>How a server is started.</summary>
public sealed record ServerOptions
{
    /// <summary>Where it listens. Port 0 takes a free one; another host than loopback lets other machines in.</summary>
    public string Listen { get; init; } = "http://127.0.0.1:0";

    /// <summary>File with the certificate and its key, as text, for an https address.</summary>
    public string Certificate { get; init; } = "";

    /// <summary>Another machine through which players come. Who they are stands in the headers that it adds; one on this machine is
    /// known.</summary>
    public IPAddress? Proxy { get; init; }

    /// <summary>Folder of the player data. Empty: kept in memory only and gone with the server.</summary>
    public string Data { get; init; } = "";

    /// <summary>What a player copies to keep everything. Empty: the server runs alone, and its data are all there is.</summary>
    public string PlayersFolder { get; init; } = "";

    /// <summary>Folder that the content builder wrote: master tables and bundles.</summary>
    public string Content { get; init; } = "";

    /// <summary>The server's only clock. A game run by a script hands over its own.</summary>
    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <summary>The process is the server's own: Ctrl-C and the system's wish to end stop it in order. Beside a game they stay the
    /// game's.</summary>
    public bool OwnsProcess { get; init; }

    /// <summary>Seed of a new world; 0 takes a random one. A world that exists keeps the seed it was made with.</summary>
    public ulong Seed { get; init; }
}
