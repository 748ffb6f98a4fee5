using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

public sealed partial class MenuWorkshopSelectItem
{
    /// <summary>Something chosen to be used up: an item, and which one if it is a part.</summary>
    public sealed record SelectItemInfo(SimpleItem? SimpleItem, long InstanceId);
}
