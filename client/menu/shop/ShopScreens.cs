/*
 * Opens the exchange shop's lineup for one category from the active scene; null when none is
 * active.
 */
using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

// Ways into the exchange shop.

public sealed partial class MenuExchangeShopLineup
{
    public static SceneRequest? ChangeScene(MenuExchangeShopManager manager, int category_id) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.ExchangeShopLineup, manager, category_id);
}
