/*
 * Tells clients the version of each master table, and sends the text of the few tables they name
 * by id.
 */
namespace Tavrin.Server.Account;

/// <summary>Hands out the master tables.</summary>
public sealed class ParameterCommands : CommandGroup
{
    private const int MostTables = 3;

    [Command("parameter/version", Reads = true)]
    public ApiTavrinResponseParameterVersion Versions(Request request) =>
        new() { version = [.. Server.Masters.Versions.Select(table => new VersionInfo { id = table.id, version = table.version })] };

    /// <summary>Strangers may ask, and each answer takes as long as a race.</summary>
    [Command("parameter/master", Reads = true, Effort = Effort.Race)]
    public ApiTavrinResponseParameterMaster Tables(Request request, ApiTavrinRequestParameterMaster body)
    {
        // Counts the ids as they were sent: [7, 7, 7, 7] is refused although it names one table.
        request.Require(body.idList.Count <= MostTables, ErrorCode.VALIDATION_ERROR);
        // Goes through the server's tables, not the ids sent: an unknown id is left out without an
        // error, and one sent twice brings its table once.
        return new ApiTavrinResponseParameterMaster
        {
            masterList =
            [
                .. Server
                    .Masters.Versions.Where(table => body.idList.Contains(table.id))
                    .Select(table => new Master
                    {
                        type = table.type,
                        id = table.id,
                        response = Server.Masters.Text(table.type),
                    }),
            ],
        };
    }
}
