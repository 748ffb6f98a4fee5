namespace Tavrin.Client.Menu;

/// <summary>The picture of the ticket that looks into rivals and pays for races.</summary>
public sealed class MenuPvpTicketImage : Component
{
    protected override void OnFirstFrame() => MenuUtility.LoadConsumeIconSprite(GetComponent<Image>(), PvpItemId.GekisouTicket);
}
