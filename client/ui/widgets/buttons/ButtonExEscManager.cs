namespace Tavrin.Client.Ui;

/// <summary>Raises an event when the back key was released and no button or screen has taken it.</summary>
[Order(900)]
public sealed class ButtonExEscManager : Component
{
    private static ButtonExEscManager? s_manager;

    [SceneData, SceneEvent("escape")]
    private EventList m_on_escape = new();

    public EventList OnEscape => m_on_escape;

    /// <summary>For screens that act on the back key themselves.</summary>
    public static void NotifyExecuteESC() => App.Current.Input.TakeBack();

    protected override void OnFirstFrame()
    {
        if (s_manager != null)
            Destroy(this);
        else
            s_manager = this;
    }

    protected override void OnLateUpdate()
    {
        // Right after a click, and while a screen comes or goes, the key only comes too early.
        if (
            App.Current.Input.TakeBack()
            && ButtonEx.IsValidTime()
            && !SceneStock.IsLoadingScene
            && !SceneStock.IsClosingScene
            && !StandingPicture.IsOldSeen
        )
            m_on_escape.Invoke();
    }

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(s_manager, this))
            s_manager = null;
    }
}
