/*
 * Lets the player choose the announcing voice and switch two race settings. Each button changes
 * Settings and calls Changed, which saves, plays the sound and comes back to ShowAll, so the
 * pictures are drawn from the stored values and not from the press.
 */
namespace Tavrin.Client.Menu;

/// <summary>Who announces races, and what is shown around them.</summary>
[SceneBehaviour]
public sealed class OptionRace : OptionSettings
{
    [SceneData]
    private Image[] m_course_out_image = [];

    [SceneData]
    private Image[] m_auto_open_dialog_image = [];

    /// <summary>First the mark of the chosen one, then the button.</summary>
    [SceneData]
    private RectTransform m_parent_mc_orvek = null!;

    [SceneData]
    private RectTransform m_parent_kv_herald = null!;

    protected override void ShowAll()
    {
        m_course_out_image.Show(Settings.IsCourseOutEvent);
        m_auto_open_dialog_image.Show(Settings.IsAutoOpenAdviceDialog);
        // Each row compares the setting for itself. A voice type other than these two would leave
        // both rows showing their button and neither mark.
        ShowVoice(m_parent_mc_orvek, Settings.VoiceType == VoiceType.MC_ORVEK);
        ShowVoice(m_parent_kv_herald, Settings.VoiceType == VoiceType.KV_HERALD);
    }

    private static void ShowVoice(RectTransform row, bool is_chosen)
    {
        // Both children are reached by position, so a row with fewer than two is left as it is and
        // doesn't raise an error.
        if (row.ChildCount < 2)
            return;
        row.GetChild(0).GameObject.SetActive(is_chosen);
        row.GetChild(1).GameObject.SetActive(!is_chosen);
    }

    private void Choose(VoiceType voice)
    {
        Settings.VoiceType = voice;
        Changed();
    }

    public void OnVoiceTypeMCOrvek() => Choose(VoiceType.MC_ORVEK);

    public void OnVoiceTypeKVHerald() => Choose(VoiceType.KV_HERALD);

    public void OnCourseOutOnOff()
    {
        Settings.IsCourseOutEvent = !Settings.IsCourseOutEvent;
        Changed();
    }

    public void OnAutoOpenAdviceDialogOnOff()
    {
        Settings.IsAutoOpenAdviceDialog = !Settings.IsAutoOpenAdviceDialog;
        Changed();
    }
}
