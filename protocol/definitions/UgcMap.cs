namespace Tavrin.Protocol.Definitions;

public static class UgcMap
{
    /// <summary>The list of map symbols without a station, below the user-content resource address.</summary>
    public const string EMPTY_SYMBOL_LIST_FILE_NAME = "empty_symbol";
}
