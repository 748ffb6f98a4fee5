namespace Tavrin.Protocol.Definitions;

/// <summary>Banner places (home, notice, notice list, draw notice, user content) and banner tab types.</summary>
public static class Banner
{
    public const int TYPE_HOME = 1;
    public const int TYPE_NOTICE = 2;
    public const int TYPE_NOTICE_LIST = 3;
    public const int TYPE_NOTICE_LOTTERY = 4;
    public const int TYPE_UGC = 5;
    public const int TAB_TYPE_ITEM = 1;
    public const int TAB_TYPE_EVENT = 100;
}
