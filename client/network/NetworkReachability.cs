using System.Net.NetworkInformation;

namespace Tavrin.Client.Network;

public static class NetworkReachability
{
    /// <summary>A server on this very machine can be reached without a network.</summary>
    public static bool IsReachable =>
        Uri.TryCreate(DataAsset.Get<HTTPQueueSetting>().json_url, UriKind.Absolute, out Uri? server) && server.IsLoopback
        || NetworkInterface.GetIsNetworkAvailable();
}
