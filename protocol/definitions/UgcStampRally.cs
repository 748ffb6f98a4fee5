/*
 * Numbers the kinds of place a stamp rally can refer to, from 1; 0 names none.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Stamp rally place types.</summary>
public static class UgcStampRally
{
    public const int UGC_STAMP_RALLY_WHERE_TYPE_SECTION = 1;
    public const int UGC_STAMP_RALLY_WHERE_TYPE_PREFECTURE = 2;
    public const int UGC_STAMP_RALLY_WHERE_TYPE_SYMBOL = 3;
    public const int UGC_STAMP_RALLY_WHERE_TYPE_MACHINE_SETTING = 4;
}
