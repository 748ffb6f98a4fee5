/*
 * Answers the map by name: the list's name gives the free places, a number gives the symbol of the
 * station there, and anything else ends like a free place. Each text is finished inside
 * WithStoreAsync, and the response is written only after that.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Server.Stations;

/// <summary>What the map asks for without a session: a document for every place, and the list of those that are free.</summary>
internal static class SymbolFiles
{
    public static async Task AnswerAsync(GameServer server, HttpContext context, string name)
    {
        string? text =
            name == Definitions.UgcMap.EMPTY_SYMBOL_LIST_FILE_NAME ? await server.WithStoreAsync(store => FreePlaces(server, store))
            : int.TryParse(name, out int symbolId)
                ? await server.WithStoreAsync(store => Document(server, store, symbolId, context.Request.Query["for"]))
            : null;
        if (text is null)
        {
            // A free place is told by this status.
            context.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }
        context.Response.ContentType = "application/json; charset=UTF-8";
        await context.Response.WriteAsync(text);
    }

    private static string? Document(GameServer server, Store store, int symbolId, string? racer)
    {
        // The request has user 0, so Present can't leave out who asks; Symbol does it by the
        // profile in racer.
        Request request = new(server, store, 0);
        // On doesn't settle guests as Find does, so a player's station shows the counts its log
        // holds.
        return request.Service<Stations>().On(symbolId) is { } station
            ? Json.Write(request.Service<StationRecords>().Symbol(station, racer))
            : null;
    }

    /// <summary>The client takes the number behind each colon.</summary>
    private static string FreePlaces(GameServer server, Store store)
    {
        // All leaves out stations that lost their place, so their symbols are free again.
        HashSet<int> taken = [.. new Request(server, store, 0).Service<Stations>().All.Select(station => station.SymbolId)];
        // Numbered after sorting: free places 12 and 15 give {"0":12,"1":15}, and none give {}.
        return "{"
            + string.Join(
                ',',
                server
                    .Masters.Rows<UgcSymbolMaster>()
                    .Where(symbol => symbol.symbolType == Definitions.Ugc.SYMBOL_TYPE_NORMAL)
                    .Select(symbol => symbol.symbolId)
                    .Where(id => !taken.Contains(id))
                    .Order()
                    .Select((id, i) => $"\"{i}\":{id}")
            )
            + "}";
    }
}
