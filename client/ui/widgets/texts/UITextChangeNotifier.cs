/*
 * Compares the label's text with a stored copy at each layout notice and invokes the event list
 * only when they differ.
 */
namespace Tavrin.Client.Ui;

/// <summary>Tells when the text of the label beside it has changed.</summary>
public sealed class UITextChangeNotifier : Component
{
    [SceneData, SceneEvent("change")]
    private EventList m_on_change_text = new();
    private Label? m_target_text;
    private string m_stored_text = "";

    public EventList OnChangeText => m_on_change_text;

    protected override void OnCreated()
    {
        m_target_text = GetComponent<Label>();
        if (m_target_text is null)
            return;
        m_target_text.LayoutDirty += OnLayoutDirty;
        m_stored_text = m_target_text.Text;
    }

    protected override void OnDestroyed()
    {
        if (m_target_text is not null)
            m_target_text.LayoutDirty -= OnLayoutDirty;
    }

    private void OnLayoutDirty()
    {
        // A change while disabled is not stored, so a later notice can still report it.
        if (!IsActiveAndEnabled || !m_target_text.IsAlive() || m_target_text.Text == m_stored_text)
            return;
        // Stored before the call, so that a listener causing another notice with the same text
        // does not set it off again.
        m_stored_text = m_target_text.Text;
        m_on_change_text.Invoke();
    }
}
