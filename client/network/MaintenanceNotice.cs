using System.Collections;
using Tavrin.Client.Shell;

namespace Tavrin.Client.Network;

/// <summary>The whole service is closed: the player may quit, read about it, or come back to the title and try again.</summary>
internal static class MaintenanceNotice
{
    private const int URL_INFORMATION = 2;

    private static bool s_is_open;

    public static void Reset() => s_is_open = false;

    public static void Show(string message)
    {
        ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.UnderMaintenance);
        if (s_is_open) return;
        s_is_open = true;
        SoundUtility.PlayMenuSE(7);
        NetworkDialogs.Current.AskMaintenance(message, SceneStock.Contains(SceneID.Title), () => App.Current.Quit(), ShowInformation, BackToTitle);
    }

    private static void ShowInformation()
    {
        if (SceneStock.GetActiveSceneObject() is not { } scene) BackToTitle();
        else scene.OpenScene(SceneID.WebView, URL_INFORMATION).AddFinishedEvent(_ => BackToTitle());
    }

    private static void BackToTitle()
    {
        s_is_open = false;
        HTTPQueue.AbortForMasterRequest(); // what was asked for meanwhile belongs to screens that go now
        CoroutineHelper.StartStaticCoroutine(Leave());
    }

    private static IEnumerator Leave()
    {
        ErrorTransition.ReadyTransitionTitle();
        return ErrorTransition.TransitionTitle();
    }
}
