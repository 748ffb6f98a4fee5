namespace Tavrin.Server;

/// <summary>How a player looks to others.</summary>
internal static class Shown
{
    public static UserDisplayData Display(PlayerDocument player) => new() { trophyId = player.TrophyId, myPlateId = player.PlateId };
}
