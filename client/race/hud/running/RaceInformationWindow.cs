/*
 * Shows the lines of the live sequencer in a window that slides in and out. Setup subscribes
 * SetInformationText, which calls Display and sets text and face. update_DisplayInformation keeps
 * the window up until the line is done, and update_WaitOut then disables the component, so
 * OnUpdate rests until Display enables it again.
 */
namespace Tavrin.Client.Race;

/// <summary>What the announcer says, in writing, with the announcer's face.</summary>
public sealed class RaceInformationWindow : Component
{
    private const int INFORMATION_LAYER = 2;
    private const string In = "RaceInRace_InfoIn",
        Out = "RaceInRace_InfoOut";

    /// <summary>Seconds that a line can be read at least: a special move hides how it begins.</summary>
    private const float LeastRead = 2;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_info_text = null!;

    [SceneData]
    private RectTransform m_illust_node = null!;

    private LiveEventSequencer? m_live_sequencer;
    private UIImageContainer? m_image_container;
    private string m_text_id_suffix = "";
    private Action? m_update_action;
    private float m_read;

    public void Setup(LiveEventSequencer? live_sequencer, GameObject? illust_pack, string text_id_suffix)
    {
        m_live_sequencer = live_sequencer;
        if (live_sequencer == null)
            return;
        live_sequencer.OnTrackText += SetInformationText;
        m_text_id_suffix = text_id_suffix;
        // Without a pack the texts still come, as the subscription is already made; only the face
        // is missing.
        if (illust_pack == null)
            return;
        illust_pack.Transform.SetParent(m_illust_node, keepWorldPlacement: false);
        m_image_container = illust_pack.GetComponentInChildren<UIImageContainer>(includeInactive: true);
    }

    protected override void OnFirstFrame()
    {
        // A line that arrived before the first frame has already set an action and must not be
        // hidden.
        if (m_update_action is not null)
            return;
        m_animator.PlayNow(Out, INFORMATION_LAYER, 1);
        m_update_action = update_WaitOut;
    }

    public void SetInformationText(int image_index, int text_id, List<string> parameters)
    {
        Display();
        // Each line starts its own reading time, even when the window is already standing.
        m_read = 0;
        m_info_text.Text = TextTable.GetText(ResourceUtility.ConvertTextID(text_id) + m_text_id_suffix, [.. parameters]);
        if (m_image_container != null)
            m_image_container.Index = image_index;
    }

    /// <summary>A line that follows another finds the window standing.</summary>
    public void Display()
    {
        if (m_update_action is null || !m_animator.GetState(INFORMATION_LAYER).IsName(In))
            m_animator.PlayNow(In, INFORMATION_LAYER);
        Enabled = true;
        m_update_action = update_DisplayInformation;
    }

    protected override void OnUpdate() => m_update_action?.Invoke();

    private void update_DisplayInformation()
    {
        if (!m_animator.GetState(INFORMATION_LAYER).IsName(In))
            m_animator.PlayNow(In, INFORMATION_LAYER, 1); // it was hidden, and its motions have begun anew
        // Unscaled, so the time also counts while the race is slowed or stopped.
        m_read += App.Current.Clock.UnscaledDelta;
        // All three must be over: the slide in, the sequencer and the reading time. If the
        // sequencer stops after 1.2 seconds the line stays for 2; if it plays for 5, it stays for
        // 5.
        if (!m_animator.HasEnded(INFORMATION_LAYER) || m_live_sequencer is { IsPlaying: true } || m_read < LeastRead)
            return;
        m_animator.PlayNow(Out, INFORMATION_LAYER);
        m_update_action = update_WaitOut;
    }

    private void update_WaitOut()
    {
        if (m_animator.HasEnded(INFORMATION_LAYER))
            Enabled = false;
    }

    protected override void OnDestroyed()
    {
        if (m_live_sequencer != null)
            m_live_sequencer.OnTrackText -= SetInformationText;
    }
}
