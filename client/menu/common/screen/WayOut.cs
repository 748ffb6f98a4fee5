namespace Tavrin.Client.Menu;

/// <summary>Out of a screen that can't show what it is for: to the one below it, or home. Without a home to go to, to the title.</summary>
internal static class WayOut
{
    /// <param name="go_back">The screen's own way; it answers whether there is one.</param>
    public static void Take(SceneObject failed, Func<bool>? go_back = null)
    {
        TouchCover.Instance.OrNull()?.DeactivateSceneSetUpCover(failed.SceneID);
        if (ExceptionBoardHolder.HasException || ErrorTransition.IsInProgress)
            return; // its own message leads away
        // A companion takes the screen with it that it belongs to.
        if (SceneStock.IsClosing(failed.SceneID) || SceneStock.GetActiveSceneObject() is not { } screen)
            return;
        TouchCover.Instance.OrNull()?.DeactivateSceneSetUpCover(screen.SceneID);
        if (screen.Is(SceneID.Pitbox) || MenuUtility.GetMachineCount() == 0)
        {
            ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.HttpConnectionUnknownError);
            return;
        }
        if (TouchCover.Instance is { ExceptionallyEnableTouchParent.ChildCount: 0 })
            NetworkDialogs.Current.ShowMessage(TextTable.GetText("TEXT_ID_NETWORK_UNKNOWN_ERROR"));
        if (failed == screen && go_back?.Invoke() == true)
            return;
        if (LiesOverAnother(screen))
            screen.CloseSelfScene();
        else
            PitBoxScene.ChangeScene();
    }

    /// <summary>The hub between screens shows nothing itself.</summary>
    private static bool LiesOverAnother(SceneObject screen) =>
        SceneStock.GetPrevActiveSceneID() is not (0 or SceneID.RaceManageScene or SceneID.FaderScene) and var below
        && below != screen.SceneID
        && SceneStock.Contains(below)
        && !SceneStock.IsClosing(below);
}
