/*
 * Passes a gasha manager on to MenuGashaResultDemo and returns its scene request.
 */
using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

public sealed partial class LotteryMovieSceneManager
{
    public static SceneRequest? ChangeScene(MenuGashaManager manager) => MenuGashaResultDemo.ChangeScene(manager);
}
