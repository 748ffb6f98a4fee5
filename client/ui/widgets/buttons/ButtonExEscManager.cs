namespace Tavrin.Client.Ui;

/// <summary>Raises an event when the back key was released and no button or screen has taken it.</summary>
[Order(900)]
public sealed class ButtonExEscManager : Component
{
    private static ButtonExEscManager? s_manager;

    [SceneData, SceneEvent("escape")] private EventList m_on_escape = new();
    private bool m_is_executed_esc;

    public EventList OnEscape => m_on_escape;

    /// <summary>For screens that act on the back key themselves.</summary>
    public static void NotifyExecuteESC()
    {
        if (s_manager != null) s_manager!.m_is_executed_esc = true;
    }

    protected override void OnFirstFrame()
    {
        if (s_manager != null) Destroy(this);
        else s_manager = this;
    }

    protected override void OnLateUpdate()
    {
        if (App.Current.Input.IsBackReleased && !m_is_executed_esc) m_on_escape.Invoke();
        m_is_executed_esc = false;
    }

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(s_manager, this)) s_manager = null;
    }
}
