namespace Tavrin.Server.Web;

/// <summary>Hands out the bundles and their catalogue, as the content builder packed them. A name is 32 hexadecimal digits and nothing
/// else.</summary>
internal static class AssetFiles
{
    private const int NameLength = 32;

    public static async Task AnswerAsync(GameServer server, HttpContext context, string path)
    {
        // <platform>/Compressed/<name>; both platforms get the same files.
        string[] parts = path.Split('/');
        if (parts is [_, "Compressed", { Length: NameLength } name] && name.All(char.IsAsciiHexDigitLower))
        {
            string file = Path.Combine(Path.GetFullPath(server.Options.Content), "bundles", name);
            if (File.Exists(file))
            {
                // With its length, for the gauge, and in parts, for lines that broke.
                await Results.File(file, "application/octet-stream", enableRangeProcessing: true).ExecuteAsync(context);
                return;
            }
        }
        // Also the answer for the status file: without one, no maintenance is announced.
        context.Response.StatusCode = StatusCodes.Status404NotFound;
    }
}
