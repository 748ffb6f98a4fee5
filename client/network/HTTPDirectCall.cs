using System.Text.Json;
using Tavrin.Protocol;

namespace Tavrin.Client.Network;

/// <summary>The few commands that go past the queue: without a session, and unsigned in both directions.</summary>
public static class HTTPDirectCall
{
    public static WebRequest Send(string address, ApiTavrinRequest request, float time_out_seconds = 30)
    {
        request.requestHeader = new RequestHeader
        {
            appVer = RomData.SendServerFormatRomVersion,
            nonce = MathUtility.RandomLong(),
            timestamp = TimeUtility.GetNowUnixTime(),
        };
        var sending = new WebRequest(address, Json.WriteBytes(request)) { TimeOutSeconds = time_out_seconds };
        sending.SetHeader("accept", sending.ContentType);
        return sending.Send();
    }

    /// <summary>None when there was no answer, or not a readable one.</summary>
    public static T? Read<T>(WebRequest request)
        where T : ApiTavrinResponse, new()
    {
        if (request.Outcome != WebOutcome.Success)
            return null;
        try
        {
            return Json.Read<T>(request.Answer);
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
