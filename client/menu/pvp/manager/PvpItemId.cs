namespace Tavrin.Client.Menu;

public static class PvpItemId
{
    /// <summary>A second try against the same rival.</summary>
    public const int RevengeFlag = 51202700;

    /// <summary>PvP ticket: pays for a look at a rival, and for races beyond the free ones.</summary>
    public const int GekisouTicket = 51100600;
}
