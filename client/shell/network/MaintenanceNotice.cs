using System.Collections;

namespace Tavrin.Client.Shell;

/// <summary>The service is closed, or a part of it. Of the whole: the player may quit, read about it, or try again from the
/// title.</summary>
internal static class MaintenanceNotice
{
    private static bool s_is_open,
        s_is_tried_again;
    private static EngineObject? s_dialog;

    /// <summary>Nobody can answer any more.</summary>
    public static bool IsSweptAway => s_is_open && s_dialog is { IsDestroyed: true };

    public static void Reset() => (s_is_open, s_is_tried_again, s_dialog) = (false, false, null);

    /// <summary>Who tries again has tapped already: the title asks once it stands, and goes on by itself.</summary>
    public static bool TakeTap()
    {
        if (!s_is_tried_again || ErrorTransition.IsInProgress)
            return false;
        s_is_tried_again = false;
        return true;
    }

    /// <param name="can_try_again">Otherwise the way leads to the title and ends there.</param>
    public static void Show(string message, bool can_try_again)
    {
        ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.UnderMaintenance);
        if (s_is_open && !IsSweptAway)
            return;
        s_is_open = true;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Error);
        s_dialog = NetworkDialogs.Current.AskMaintenance(
            message,
            can_try_again,
            static () => App.Current.Quit(),
            () => ShowInformation(can_try_again),
            () => BackToTitle(can_try_again)
        );
    }

    /// <summary>One feature is closed: back to the garage, and everything else goes on.</summary>
    public static void ShowClosedFeature(string message)
    {
        if (ExceptionBoardHolder.HasException)
            return;
        ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.UnderMaintenance);
        s_is_open = true;
        s_dialog = NetworkDialogs.Current.ShowMessage(message, LeaveFeature);
    }

    public static void LeaveFeature()
    {
        Reset();
        if (SceneStock.GetActiveSceneObject() is { } scene)
        {
            if (!SceneStock.Contains(SceneID.Pitbox))
                scene.FadeScene(SceneID.Pitbox);
            else if (!scene.Is(SceneID.Pitbox))
                scene.CloseSelfScene();
        }
        ExceptionBoardHolder.NotifyExceptionRecovery();
    }

    private static void ShowInformation(bool tries_again)
    {
        BackToTitle(tries_again: false);
        CoroutineHelper.StartStaticCoroutine(OpenInformation(tries_again));
    }

    /// <summary>At the title: where the notice came, a screen may still wait for an answer and take no touches.</summary>
    private static IEnumerator OpenInformation(bool tries_again)
    {
        while (ErrorTransition.IsInProgress)
            yield return null;
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(SceneID.WebView, URLList.Destination.Information)
            .AddFinishedEvent(_ => s_is_tried_again = tries_again);
    }

    private static void BackToTitle(bool tries_again)
    {
        Reset();
        s_is_tried_again = tries_again;
        HTTPQueue.AbortForMasterRequest(); // what was asked for meanwhile belongs to screens that go now
        CoroutineHelper.StartStaticCoroutine(Leave());
    }

    private static IEnumerator Leave()
    {
        ErrorTransition.ReadyTransitionTitle();
        return ErrorTransition.TransitionTitle();
    }
}
