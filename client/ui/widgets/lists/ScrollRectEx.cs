/*
 * Raises an event list after each drag call has gone to the base scroll view. Listeners of
 * onBeginDrag and onEndDrag thus run once the view has handled the same pointer event.
 */
namespace Tavrin.Client.Ui;

/// <summary>A scroll view that tells when a drag begins and ends.</summary>
[Alias("ScrollView")]
public sealed class ScrollRectEx : ScrollView
{
    [SceneData, SceneEvent("begindrag")]
    private EventList<PointerEvent> m_on_begin_drag = new();

    [SceneData, SceneEvent("enddrag")]
    private EventList<PointerEvent> m_on_end_drag = new();

    public EventList<PointerEvent> onBeginDrag => m_on_begin_drag;
    public EventList<PointerEvent> onEndDrag => m_on_end_drag;

    public override void OnBeginDrag(PointerEvent e)
    {
        base.OnBeginDrag(e);
        m_on_begin_drag.Invoke(e);
    }

    public override void OnEndDrag(PointerEvent e)
    {
        base.OnEndDrag(e);
        m_on_end_drag.Invoke(e);
    }
}
