/*
 * Shows one of three entry faces, picked from the counts given to UpdateView, and passes a tap on
 * whichever is visible to the single onClicked event.
 */
namespace Tavrin.Client.Menu;

/// <summary>Enters the race: as a revenge, for free, or for a ticket.</summary>
public sealed class MenuPvpRaceSelectMachineEntryButton : Component
{
    [SceneData]
    private ButtonEx m_button_free = null!;

    [SceneData]
    private ButtonEx m_button_ticket = null!;

    [SceneData]
    private ButtonEx m_button_revenge = null!;

    [SceneData]
    private Label m_text_max_free = null!;

    [SceneData]
    private Label m_text_num_free = null!;

    public event Action? onClicked;

    protected override void OnCreated()
    {
        foreach (ButtonEx face in new[] { m_button_free, m_button_ticket, m_button_revenge })
            face.Clicked.AddListener(() => onClicked?.Invoke());
    }

    /// <summary>
    /// Exactly one face is left active: revenge wins over free, and the ticket face is what
    /// remains. With three free entries and one revenge the revenge face shows; with zero of both,
    /// the ticket.
    /// </summary>
    public void UpdateView(int free_count, int free_max_count, int revenge_count)
    {
        m_button_revenge.GameObject.SetActive(revenge_count >= 1);
        m_button_free.GameObject.SetActive(revenge_count < 1 && free_count > 0);
        m_button_ticket.GameObject.SetActive(revenge_count < 1 && free_count <= 0);
        m_text_max_free.Text = TextTable.GetText("TEXT_ID_PVP_ENTRY_MAXIMUM", free_max_count);
        m_text_num_free.Text = TextTable.GetText("TEXT_ID_PVP_ENTRY_REMAINING", free_count);
    }
}
