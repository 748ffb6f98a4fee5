namespace Tavrin.Protocol.Definitions;

/// <summary>Version kinds (a plain enumeration without constants).</summary>
public enum Version
{
    TYPE_SERVER_VERSION = 1,
    TYPE_MASTER_VERSION = 2,
    TYPE_APP_CUTBACK_VERSION = 3,
    TYPE_TERMS_VERSION = 4,
}
