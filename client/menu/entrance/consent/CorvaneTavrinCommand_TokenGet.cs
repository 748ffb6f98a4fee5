/*
 * Fetches what a consent flow needs to reach its service: address, key and environment prefix.
 * Request builds the call, and ResponseCheck then fills the properties, which count only once it
 * has returned true.
 */
using System.Text;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Corvane;

/// <summary>Asks the game server for the address of the consent service and the key to it.</summary>
public sealed class CorvaneTavrinCommand_TokenGet : ICorvaneCommand
{
    private const string kAPIName = "/corvane/token";

    public string Url { get; private set; } = "";
    public string Token { get; private set; } = "";
    public string EnvPrefix { get; private set; } = "";

    /// <summary>
    /// One trailing slash is cut from the base address, because the path brings its own. Without a
    /// base address there is nothing to call, and the null makes the flow end with FATAL_ERROR.
    /// </summary>
    public WebRequest? Request(CorvaneCore core) =>
        HTTPQueue.ApiUrl.Length == 0
            ? null
            : HTTPDirectCall.Send(
                (HTTPQueue.ApiUrl.EndsWith('/') ? HTTPQueue.ApiUrl[..^1] : HTTPQueue.ApiUrl) + kAPIName,
                new ApiTavrinRequestCorvaneToken()
            );

    public bool ResponseCheck(CorvaneCore core, WebRequest request)
    {
        if (HTTPDirectCall.Read<ApiTavrinResponseCorvaneToken>(request) is not { responseHeader.errorCode: 0 } answer)
            return false;
        // The key arrives as Base64 over UTF-8 text. Malformed Base64 is reported as a failed
        // check, before address and prefix are taken over.
        try
        {
            Token = Encoding.UTF8.GetString(Convert.FromBase64String(answer.token));
        }
        catch (FormatException)
        {
            return false;
        }
        Url = answer.url;
        EnvPrefix = answer.environment;
        return Token.Length > 0;
    }

    public int GetErrorCode() => ErrorCode.GAME_TOKEN_ERROR;
}
