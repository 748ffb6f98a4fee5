/*
 * Switches between three faces for the lending state, raises onClick from each of them, and keeps
 * the state and counts for callers to read. SetOn picks the face and SetRentalBodyUsableCount
 * fills in the numbers; neither calls the other.
 */
namespace Tavrin.Client.Menu;

/// <summary>Bodies that the team lends: one is on the machine, there are some, or there are none.</summary>
public sealed class MenuPvpRaceSelectMachineRentalBodyButton : Component
{
    private const float USED_UP = 0.5f;

    [SceneData]
    private ButtonEx m_use_button = null!;

    [SceneData]
    private ButtonEx m_on_button = null!;

    [SceneData]
    private ButtonEx m_off_button = null!;

    [SceneData]
    private Label[] m_text_usable_count = [];

    public event Action? onClick;
    public bool isOn { get; private set; }
    public int usableCount { get; private set; }
    public int usableMaxCount { get; private set; }

    protected override void OnCreated()
    {
        foreach (ButtonEx face in new[] { m_use_button, m_on_button, m_off_button })
            face.Clicked.AddListener(() => onClick?.Invoke());
    }

    /// <summary>
    /// In use wins over usable: with both true only the use face shows, and isOn is false only when
    /// both are false.
    /// </summary>
    public void SetOn(bool use, bool usable)
    {
        isOn = use || usable;
        m_use_button.GameObject.SetActive(use);
        m_on_button.GameObject.SetActive(usable && !use);
        m_off_button.GameObject.SetActive(!isOn);
    }

    public void SetRentalBodyUsableCount(int max, int left)
    {
        usableCount = left;
        usableMaxCount = max;
        // At zero only the look fades; this does not switch the face.
        m_on_button.GameObject.GetOrAddComponent<CanvasGroup>().Alpha = left > 0 ? 1 : USED_UP;
        foreach (Label label in m_text_usable_count)
            label.Text = TextTable.GetText("TEXT_ID_PVP_RENTAL_BUTTON_01", left, max);
    }
}
