using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

// Ways into the shops.

public sealed partial class MenuShopTop
{
    public enum ShopType { Pvp = 5 }
    public static SceneRequest? ChangeScene(object? manager, ShopType type, object? prev_manager) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.Shop, manager, type, prev_manager);
}

public sealed partial class MenuExchangeShopManager
{
    public object? PrevManager { get; set; }
    public SceneID BackSceneId { get; set; }
    public static MenuExchangeShopManager GetInstance() => new();
}

public sealed partial class MenuExchangeShopLineup
{
    public static SceneRequest? ChangeScene(MenuExchangeShopManager manager, int category_id) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.ExchangeShopLineup, manager, category_id);
}
