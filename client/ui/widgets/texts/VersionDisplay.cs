/*
 * Destroys the label's object on the first frame; while the label lives, OnUpdate follows the
 * address in the queue setting and writes one of two strings.
 */
namespace Tavrin.Client.Ui;

/// <summary>The address of the server in turn with the revision. Finished games show neither.</summary>
public sealed class VersionDisplay : Component
{
    [SceneData]
    private Label? m_text;

    [SceneData]
    private HTTPQueueSetting? m_queue_setting;
    private string m_rev_string = "",
        m_api_url = "",
        m_api_string = "";

    protected override void OnFirstFrame() => Destroy(m_text.OrNull()?.GameObject);

    protected override void OnUpdate()
    {
        if (!m_text.IsAlive())
            return;
        string api = m_queue_setting?.m_url_description?.api ?? "";
        if (api != m_api_url)
            m_api_url = m_api_string = api;
        // The address shows for the first six of every ten seconds; an empty one leaves the other
        // string throughout.
        m_text.Text = m_api_string.Length > 0 && Math.Floor(App.Current.Clock.RealTime) % 10 < 6 ? m_api_string : m_rev_string;
    }
}
