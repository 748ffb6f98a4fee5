namespace Tavrin.Client.Menu;

/// <summary>With what every screen of the workshop is opened. Some add to it.</summary>
public record WorkshopOpening
{
    public MenuPitboxManager? Manager { get; init; }

    /// <summary>What the visit has chosen so far.</summary>
    public MenuWorkshopSelectItem.SelectInfo? Selection { get; init; }
}
