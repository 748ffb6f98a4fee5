namespace Tavrin.Client.Menu;

public static partial class MenuUtility
{
    public static void InstantiateEvolutionDialog(ItemInfo? item_info, MenuPitboxManager? manager, Action? on_execute, Action<ItemInfo?>? on_finish, Action<EvolutionAvailableItemObtainType, int, int>? on_obtain) { }
}
