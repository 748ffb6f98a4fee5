namespace Tavrin.Client.Menu;

/// <summary>The game service as a whole is out of order: its own page says why and for how long.</summary>
public static class NetworkServiceError
{
    /// <summary>False when the service has named no page, or it can't be opened: then a message has to do.</summary>
    /// <param name="on_finished">The player has closed the page.</param>
    public static bool Execute(Action on_finished)
    {
        if (
            HTTPQueue.NoticeUrl.Length == 0
            || SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.WebView, HTTPQueue.NoticeUrl) is not { IsRefused: false } page
        )
            return false;
        page.AddFinishedEvent(_ => on_finished());
        return true;
    }
}
