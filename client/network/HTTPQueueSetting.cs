using Tavrin.Protocol.Records;

namespace Tavrin.Client.Network;

/// <summary>Where the servers are, and the current session with them.</summary>
public sealed class HTTPQueueSetting : DataAsset
{
    public string m_session = "";

    /// <summary>As the first answer of the session said; 0 = unknown.</summary>
    public int m_server_version;

    /// <summary>The endpoint list's address; everything else follows from its answer.</summary>
    public string json_url = "";

    public UrlJsonInit m_url_description = new();
}
