using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;

namespace Tavrin.Tests.Play;

/// <summary>The shop as it opens from the footer.</summary>
public sealed class ItemShopTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void The_first_shelf_sells_for_less_and_names_what_was_bought()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Give((Protocol.Definitions.Item.MONEY_COIN, 10_000));
        MenuShopTop.ChangeScene(null, MenuShopTop.ShopType.Footer, null);
        m_game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.Shop));
        m_game.See("20 % off");
        m_game.Wait(60);
        int offers = Plates().Count();
        int coins = UserDataHolder.ItemListMoney.Coin;
        MenuShopPlate cheap = Plates().Last();
        cheap.OnClickedButton();
        m_game.Tap("m_image_main");
        m_game.See("Now yours");
        m_game.FramesUntil(() => UserDataHolder.ItemListMoney.Coin < coins && Plates().Count() == offers - 1);

        IEnumerable<MenuShopPlate> Plates() => m_game.Scene.GameObject.GetComponentsInChildren<MenuShopPlate>();
    }
}
