using Tavrin.Client.GameData;
using Tavrin.Client.Menu;
using Tavrin.Client.Shell;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

/// <summary>What star coins are for: an offer of the shop, and a draw with its film.</summary>
public sealed class DrawTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    private void Go(SceneID scene) => m_game.FramesUntil(() => SceneStock.IsActiveScene(scene) && TouchCover.Instance is { IsSceneSetUpLocked: false });

    private void TouchMiddle()
    {
        m_game.App.Input.Touch(0, m_game.App.Window.Size / 2, TouchPhase.Began);
        m_game.App.RunFrame();
        m_game.App.Input.Touch(0, m_game.App.Window.Size / 2, TouchPhase.Ended);
        m_game.App.RunFrame();
    }

    [Fact]
    public void A_draw_shows_its_film_and_what_came_out()
    {
        m_game.LogInWithMachine();
        int faults = Log.Errors;
        MenuGashaTop.ChangeScene(null);
        Go(SceneID.GashaTop);
        m_game.FramesUntil(() => UserDataHolder.ItemListMoney.StarCoin > 0);
        int coins = UserDataHolder.ItemListMoney.StarCoin;
        m_game.Tap("m_image_button");
        m_game.Tap("OK");
        Go(SceneID.LotterySwitchHUD);
        m_game.Wait(120);
        TouchMiddle();
        m_game.FramesUntil(() => SceneStock.Contains(SceneID.LotteryMovieHUD));
        m_game.Tap("Skip");
        Go(SceneID.GashaResultDemo);
        m_game.Tap("Skip");
        Go(SceneID.GashaResult);
        m_game.FramesUntil(() => UserDataHolder.ItemListMoney.StarCoin < coins);
        Assert.Equal(faults, Log.Errors);
    }
}
