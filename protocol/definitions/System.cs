namespace Tavrin.Protocol.Definitions;

public static class System
{
    /// <summary>The assets status document on the asset server, asked for with "?serverVersion=".</summary>
    public const string ASSETS_STATUS_FILE_NAME = "4GWcWW6woeTY";
}
