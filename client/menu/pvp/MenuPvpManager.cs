namespace Tavrin.Client.Menu;

/// <summary>What the player's battles share from screen to screen.</summary>
public sealed partial class MenuPvpManager
{
    public MenuPvpResultManager? pvpResultManager { get; init; }
    public MenuPvpRivalManager? pvpRivalManager { get; init; }
}
