using Tavrin.Client.Network;
using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

/// <summary>Out of a screen that can't show what it is for: to the one below it, or home; from home, to the title.</summary>
internal static class WayOut
{
    public static void Take(SceneObject screen)
    {
        TouchCover.Instance.OrNull()?.DeactivateSceneSetUpCover(screen.SceneID);
        if (ExceptionBoardHolder.HasException || ErrorTransition.IsInProgress) return; // its own message leads away
        if (screen.Is(SceneID.Pitbox))
        {
            ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.HttpConnectionUnknownError);
            return;
        }
        if (TouchCover.Instance is { ExceptionallyEnableTouchParent.ChildCount: 0 }) NetworkDialogs.Current.ShowMessage(TextTable.GetText("TEXT_ID_NETWORK_UNKNOWN_ERROR"));
        if (!SceneStock.IsActiveScene(screen.SceneID)) return; // a companion: the screen in front decides for itself
        if (LiesOverAnother(screen)) screen.CloseSelfScene();
        else PitBoxScene.ChangeScene();
    }

    /// <summary>The hub between screens shows nothing itself.</summary>
    private static bool LiesOverAnother(SceneObject screen) => SceneStock.GetPrevActiveSceneID() is not (0 or SceneID.RaceManageScene or SceneID.FaderScene) and var below
        && below != screen.SceneID && SceneStock.Contains(below) && !SceneStock.IsClosing(below);
}
