using System.Text.Json;
using Tavrin.Protocol;

namespace Tavrin.Client.Network;

/// <summary>An answer's record, or none when it could not be read or was not signed by the server.</summary>
internal sealed record HTTPAnswer(ApiTavrinResponse? Response, byte[] Body)
{
    /// <summary>Runs on a worker. A server under maintenance answers without a signature, and so do file servers.</summary>
    public static HTTPAnswer Read(byte[] body, Type type, bool is_download)
    {
        try
        {
            var response = (ApiTavrinResponse)Activator.CreateInstance(type)!;
            bool is_valid =
                Json.Overwrite(body, response)
                && (
                    is_download
                    || response.responseHeader.errorCode == ErrorCode.MAINTENANCE_TYPE_FULL_FUNCTION
                    || HTTPSignature.ValidateSignature(body)
                );
            return new HTTPAnswer(is_valid ? response : null, body);
        }
        catch (JsonException)
        {
            return new HTTPAnswer(Response: null, body);
        }
    }
}
