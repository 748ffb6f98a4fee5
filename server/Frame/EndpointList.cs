namespace Tavrin.Server;

/// <summary>
/// Tells a client where everything is. The addresses use the host under which the client reached this server, so that
/// other machines on the network can play too.
/// </summary>
internal static class EndpointList
{
    public static byte[] Answer(GameServer server, string address)
    {
        ApiTavrinResponseUrlUrlJson list = new()
        {
            api = address + "/api",
            resource = address + "/resource",
            // The client writes the name right behind it.
            ugcResource = address + "/symbols/",
            web = address + "/web",
            notice = address + "/web/notice",
        };
        list.responseHeader.date = list.responseHeader.timestamp = server.Options.Clock.GetUtcNow().ToUnixTimeSeconds();
        return Json.WriteBytes(list);
    }
}
