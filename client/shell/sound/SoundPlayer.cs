namespace Tavrin.Client.Shell;

/// <summary>Plays cues in a fixed number of slots, so that they can be stopped and steered later by slot, cue or the caller's own
/// mark.</summary>
public sealed class SoundPlayer : Component
{
    public const string SysCueSheetName = "sys";
    public const uint NO_CUSTOM_ID = uint.MaxValue;

    private sealed class Playback
    {
        public string CueSheetName = "";
        public int CueId = -1;
        public bool IsVoice;
        public uint CustomId = NO_CUSTOM_ID;
        public SoundPlaying? Playing;
        public bool IsFree => Playing is null || Playing.IsEnded;

        /// <summary>Silent only for a while: nobody sees the window, or time stands still.</summary>
        public bool IsHeld;
    }

    /// <summary>How many sounds at once.</summary>
    [SceneData]
    private int PLAYBACK_LIST_SIZE = 8;

    /// <summary>Of the sounds that it starts, when there are too many of a kind.</summary>
    public float Priority { get; set; }

    private readonly Dictionary<string, float> m_controls = [];
    private readonly Dictionary<string, string> m_labels = [];
    private Playback[]? m_playbacks;
    private SceneObject? m_scene_object;

    private Playback[] Slots => m_playbacks ??= [.. Enumerable.Range(0, PLAYBACK_LIST_SIZE).Select(_ => new Playback())];
    private SceneID SceneId => (m_scene_object ??= SceneObject.Of(GameObject))?.SceneID ?? 0;

    private Playback? SlotAt(int index) => (uint)index < (uint)Slots.Length ? Slots[index] : null;

    /// <summary>The slot, or -1 when all are taken or there is no such sheet. A new voice cuts the player's other voices.</summary>
    public int PlaySound(
        string sheet_name,
        int cue_id,
        bool is_voice = false,
        uint custom_id = NO_CUSTOM_ID,
        int block_index = 0,
        float fade_in_seconds = 0
    )
    {
        int index = Array.FindIndex(Slots, slot => slot.IsFree);
        if (index < 0)
            return -1;
        if (sheet_name.Length == 0)
            sheet_name = SoundStock.GetCueSheetName(cue_id);
        SoundStock.AddCueSheet(sheet_name, SceneId);
        if (!SoundStock.HasCueSheet(sheet_name))
            return -1;
        if (is_voice)
            foreach (Playback voice in Slots)
                if (voice.IsVoice)
                    voice.Playing?.Stop();
        Playback slot = Slots[index];
        slot.CueSheetName = sheet_name;
        slot.CueId = cue_id;
        slot.IsVoice = is_voice;
        slot.CustomId = custom_id;
        slot.Playing = App.Current.Sound.Play(
            sheet_name,
            cue_id,
            new SoundStart(1, FadeInSeconds: fade_in_seconds, Block: block_index, Priority: Priority, Labels: m_labels),
            slot.Playing
        );
        UpdateSoundByPlaybackIndex(index);
        return index;
    }

    /// <summary>Tells a sound the values that were set for the whole player.</summary>
    public void UpdateSoundByPlaybackIndex(int slot)
    {
        if (SlotAt(slot)?.Playing is not { } playing)
            return;
        foreach ((string control, float value) in m_controls)
            playing.SetControl(control, value);
    }

    public int PlaySystemSound(int cue_id, uint custom_id = NO_CUSTOM_ID) => PlaySound(SysCueSheetName, cue_id, custom_id: custom_id);

    public bool IsPlaying(int slot) => SlotAt(slot) is { IsFree: false };

    /// <summary>Something comes or goes.</summary>
    public bool IsFading() => Array.Exists(Slots, slot => slot.Playing is { IsFading: true });

    public bool IsPlayingAnything() => Array.Exists(Slots, slot => !slot.IsFree);

    // The release of a cue lasts 120 ms, an immediate end 5 ms: a wave is never cut.
    private static float ReleaseOf(bool immediately) => immediately ? 0.005f : 0.12f;

    public void StopSoundByPlaybackIndex(int slot, bool immediately) => SlotAt(slot)?.Playing?.Stop(ReleaseOf(immediately));

    public void StopSoundByCueId(int cue_id, bool immediately) => StopAll(slot => slot.CueId == cue_id, immediately);

    public void StopSoundByCustomId(uint custom_id, bool immediately) => StopAll(slot => slot.CustomId == custom_id, immediately);

    public void StopSoundAll(bool immediately) => StopAll(_ => true, immediately);

    /// <summary>What has only just begun ends sooner, as if it had been a mistake.</summary>
    internal void StopFading(int slot, float seconds)
    {
        if (SlotAt(slot)?.Playing is { } playing)
            playing.Stop(Math.Min(seconds, playing.Seconds));
    }

    private void StopAll(Predicate<Playback> which, bool immediately)
    {
        foreach (Playback slot in Slots)
            if (!slot.IsFree && which(slot))
                slot.Playing!.Stop(ReleaseOf(immediately));
    }

    public void PauseSoundByPlaybackIndex(int slot) => SlotAt(slot)?.Playing?.Pause(true);

    public void ResumeSoundByPlaybackIndex(int slot) => SlotAt(slot)?.Playing?.Pause(false);

    public void SetNextBlockIndex(int slot, int block_index) => SlotAt(slot)?.Playing?.SetNextBlock(block_index);

    public int GetCurrentBlockIndex(int slot) => SlotAt(slot)?.Playing?.Block ?? -1;

    /// <summary>A value that the curves of this player's cues follow, now and later.</summary>
    public void SetControl(string name, float value)
    {
        m_controls[name] = value;
        foreach (Playback slot in Slots)
            if (!slot.IsFree)
                slot.Playing!.SetControl(name, value);
    }

    public void SetPitch(int slot, float cents)
    {
        if (SlotAt(slot)?.Playing is { } playing)
            playing.PitchCents = cents;
    }

    /// <summary>Which of a cue's choices is heard, from the next cue on.</summary>
    public void SetSelector(string selector, string label) => m_labels[selector] = label;

    public void RegisterCueSheet(string name) => SoundStock.AddCueSheet(name, SceneId);

    public void UnregisterCueSheet(string name) => SoundStock.RemoveCueSheet(name, SceneId);

    protected override void OnPaused(bool paused) => Hold(paused);

    /// <summary>Silences what sounds now; later just that goes on where it was.</summary>
    public void Hold(bool paused)
    {
        foreach (Playback slot in Slots)
        {
            if (paused ? slot.Playing is not { Status: SoundStatus.Playing } : !slot.IsHeld)
                continue;
            slot.IsHeld = paused;
            slot.Playing!.Pause(paused);
        }
    }

    protected override void OnDestroyed() => StopSoundAll(immediately: false);
}
