/*
 * Clears the interface's selection if the button holds it, and otherwise tells the button directly
 * that it is deselected.
 */
namespace Tavrin.Client.Ui;

/// <summary>Lets motions take the selection off the button beside it.</summary>
public sealed class ButtonEvent : Component
{
    private Button? m_target_button;

    public void OnForceDeselect()
    {
        // Looked up again if the remembered button is gone.
        m_target_button = m_target_button.OrNull() ?? GetComponent<Button>();
        if (m_target_button is null)
            return;
        if (ReferenceEquals(App.Current.Interface.Selected, m_target_button.GameObject))
            App.Current.Interface.Select(null);
        else
            m_target_button.OnDeselected();
    }
}
