using Tavrin.Protocol;

namespace Tavrin.Client.GameData;

/// <summary>
/// A call for tables, with its outcome. The outcome is read frames after the call has ended, when its connection may be gone.
/// </summary>
internal sealed class MasterDataCall
{
    /// <summary>Sends a command; with an address, the answer is downloaded from there.</summary>
    public delegate MasterDataCall Sender(Command command, ApiTavrinRequest? request, string download_url);

    /// <summary>How calls go out. Tests answer by themselves.</summary>
    public static Sender Send { get; set; } = SendToQueue;

    /// <summary>Ended in any way, also by a queue that was emptied.</summary>
    public bool IsComplete { get; set; }

    /// <summary>Only after a success.</summary>
    public ApiTavrinResponse? Response { get; private set; }

    public event Action<ApiTavrinResponse>? Succeeded;

    public void Succeed(ApiTavrinResponse response)
    {
        Response = response;
        IsComplete = true;
        Succeeded?.Invoke(response);
    }

    private static MasterDataCall SendToQueue(Command command, ApiTavrinRequest? request, string download_url)
    {
        var call = new MasterDataCall();
        HTTPConnection connection = HTTPQueue.EnqueueUntyped(command, request);
        connection.IsForceBackToTitleOnError = true; // whoever waits for tables can't go on without them
        if (download_url != "")
            connection.SetDownloadURL(download_url);
        connection.OnSuccess.AddListener(done => call.Succeed(done.Response!));
        connection.OnComplete.AddListener(_ => call.IsComplete = true);
        connection.OnIgnored.AddListener(_ => call.IsComplete = true);
        return call;
    }
}
