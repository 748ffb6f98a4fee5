/*
 * Plays a list of cues on a given SoundPlayer by polling. Setup supplies player and bank; Play
 * starts the first cue and enables the component, and OnUpdate then asks IsEnd, which reports a
 * finished cue and starts the next. When none follows, the state is reset and OnEndPlay is raised.
 * Between sequences m_playback_id is -1 and the component is disabled.
 */
namespace Tavrin.Client.Race;

/// <summary>Plays cues one after another; each may name lanes and machines, which choose what is heard in it.</summary>
public sealed class SESequencePlayer : Component
{
    /// <summary>
    /// The names run crosswise: the SELECTOR_LABEL_ constants name the selectors, and the SELECTOR_
    /// constants below form the labels set on them.
    /// </summary>
    public const string SELECTOR_LABEL_COURSE_NAME = "Announce_Course_Name_{0}",
        SELECTOR_LABEL_COURSE_NUMBER = "Announce_Course_Number_{0}",
        SELECTOR_LABEL_MACHINE_NAME = "Machine_Name";
    public const string SELECTOR_COURSE_NAME = "Course_Name_{0}",
        SELECTOR_COURSE_NUMBER = "Course_Number_{0}",
        SELECTOR_MACHINE_NAME = "RD_{0:D3}";

    /// <summary>A lane or a machine's character, with the word for it.</summary>
    public readonly record struct SelectorData(short Value, string Text);

    public sealed record SEData(int ID, int TextID, VoiceImageType ImageID, VoiceSelector SelectorType, List<SelectorData>? SelectorList);

    private SoundPlayer? m_se_player;
    private string m_bank_name = "";
    private List<SEData>? m_se_datas;
    private int m_current_index,
        m_playback_id = -1;

    public event Action<VoiceImageType, int, List<SelectorData>?>? OnStartTrackText;
    public event Action? OnEndTrack,
        OnEndPlay;

    public bool IsPlaying() => m_playback_id != -1;

    protected override void OnCreated() => Reset();

    public void Setup(SoundPlayer? se_player, string bank_name)
    {
        if (se_player == null || bank_name.Length == 0)
            return;
        m_se_player = se_player;
        m_bank_name = bank_name;
        Reset();
    }

    /// <summary>False when nothing is heard: then there is no end to report either.</summary>
    /// <param name="sub_se_id">Sounds once together with the first cue; -1 for none.</param>
    public bool Play(List<SEData>? se_datas, int sub_se_id)
    {
        if (se_datas is not { Count: > 0 } || m_se_player == null)
            return false;
        // Reports the end of a sequence that is cut off before the new one takes its place.
        StopCurrent();
        Reset();
        m_se_datas = se_datas;
        if (!PlaySe())
        {
            Reset();
            return false;
        }
        Enabled = true;
        // Its playback id is not kept, so the end of the sequence depends on the listed cues
        // alone.
        if (sub_se_id >= 0)
            m_se_player.PlaySound(m_bank_name, sub_se_id, is_voice: true);
        return true;
    }

    public void Stop()
    {
        StopCurrent();
        Reset();
    }

    protected override void OnUpdate()
    {
        if (!IsEnd())
            return;
        // Reset comes before the event, so that a listener may call Play in it without having its
        // new sequence wiped.
        Reset();
        OnEndPlay?.Invoke();
    }

    protected override void OnDestroyed() => (m_se_player, OnEndTrack, OnEndPlay) = (null, null, null);

    private void Reset() => (m_se_datas, m_current_index, m_playback_id, Enabled) = (null, 0, -1, false);

    private void StopCurrent()
    {
        if (m_se_player == null || !IsPlaying())
            return;
        m_se_player.StopSoundByPlaybackIndex(m_playback_id, immediately: false);
        OnEndPlay?.Invoke();
    }

    /// <summary>
    /// More than a question: it also moves on to the next cue. After the last of three cues the
    /// index becomes 3, PlaySe answers false and the sequence is over. A cue whose PlaySound
    /// answers -1 ends it as well, with the rest unplayed.
    /// </summary>
    private bool IsEnd()
    {
        if (m_se_player == null || m_se_datas is null || !IsPlaying())
            return true;
        if (m_se_player.IsPlaying(m_playback_id))
            return false;
        OnEndTrack?.Invoke();
        m_current_index++;
        m_playback_id = -1;
        return !PlaySe();
    }

    private bool PlaySe()
    {
        if (m_se_datas is null || m_current_index >= m_se_datas.Count)
            return false;
        SEData cue = m_se_datas[m_current_index];
        // Selectors are set before PlaySound, so that the cue starts with them.
        if (cue.SelectorList is { } named)
            ApplySelector(cue.SelectorType, named);
        m_playback_id = m_se_player!.PlaySound(m_bank_name, cue.ID);
        OnStartTrackText?.Invoke(cue.ImageID, cue.TextID, cue.SelectorList);
        return IsPlaying();
    }

    private void ApplySelector(VoiceSelector type, List<SelectorData> named)
    {
        switch (type)
        {
            case VoiceSelector.LaneNo or VoiceSelector.LaneNo_Next when named.Count > 0:
                Choose(SELECTOR_LABEL_COURSE_NAME, 1, SELECTOR_COURSE_NAME, named[0]);
                Choose(SELECTOR_LABEL_COURSE_NUMBER, 1, SELECTOR_COURSE_NUMBER, named[0]);
                if (named.Count > 1)
                    Choose(SELECTOR_LABEL_MACHINE_NAME, 0, SELECTOR_MACHINE_NAME, named[1]);
                break;
            // Earlier lanes are given by number and the last by name: 2, 4, 5 sets
            // Announce_Course_Number_1 to Course_Number_2, Announce_Course_Number_2 to
            // Course_Number_4 and Announce_Course_Name_1 to Course_Name_5.
            case VoiceSelector.LaneList when named.Count > 0:
                for (int i = 0; i < named.Count - 1; i++)
                    Choose(SELECTOR_LABEL_COURSE_NUMBER, i + 1, SELECTOR_COURSE_NUMBER, named[i]);
                Choose(SELECTOR_LABEL_COURSE_NAME, 1, SELECTOR_COURSE_NAME, named[^1]);
                break;
            case VoiceSelector.LaneNameList:
                for (int i = 0; i < named.Count; i++)
                    Choose(SELECTOR_LABEL_COURSE_NAME, i + 1, SELECTOR_COURSE_NAME, named[i]);
                break;
        }
    }

    /// <summary>
    /// Machine_Name has no placeholder, so the place is ignored for it; a value of 7 gives the
    /// label RD_007.
    /// </summary>
    private void Choose(string selector, int place, string label, SelectorData named) =>
        m_se_player!.SetSelector(string.Format(selector, place), string.Format(label, named.Value));
}
