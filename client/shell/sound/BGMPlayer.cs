using System.Collections;

namespace Tavrin.Client.Shell;

/// <summary>Numbers of the music that screens ask for; any other cue of a music sheet may be passed as a number.</summary>
public static class SoundID
{
    public enum BgmID
    {
        TVRN_BGM_Unchanged = -2,
        TVRN_BGM_Stop = -1,
        TVRN_BGM_Title = 0,
        TVRN_BGM_Home = 1,
        TVRN_BGM_Mode_Labo = 2,
        TVRN_BGM_Mode_Shop = 3,
        TVRN_BGM_Mode_Everyone_Mode = 4,
        TVRN_BGM_Mode_Course_Edit = 5,
        TVRN_BGM_Mode_Race_Normal = 6,
        TVRN_BGM_Mode_Race_Event = 7,
        TVRN_BGM_Mode_Gasha = 8,
        TVRN_BGM_Mode_Colabo = 9,
        TVRN_BGM_Race_PreRace = 10,
        TVRN_BGM_Race_World_Cup = 11,
        TVRN_BGM_Race_Collabo_Cup = 12,
        TVRN_BGM_Race_PVP_General = 13,
        TVRN_BGM_Race_PVP_Final = 14,
        TVRN_BGM_Race_TestRun = 15,
        TVRN_BGM_Race_TimeAttack = 17,
        TVRN_BGM_Result_Top = 21,
        TVRN_BGM_Result_Normal = 22,
        TVRN_BGM_Tutrial = 32,
        TVRN_BGM_BoxingStaging = 33,
        TVRN_BGM_Mode_Edit_Cup = 62,
        TVRN_BGM_Gasha_Start = 101,
        TVRN_BGM_Gasha_Result = 102,
    }
}

/// <summary>The one piece of music that plays. It follows the scenes: each screen may name its own.</summary>
public sealed class BGMPlayer : Component
{
    private const int UNCHANGED = (int)SoundID.BgmID.TVRN_BGM_Unchanged,
        STOP = (int)SoundID.BgmID.TVRN_BGM_Stop;
    private const int HOME = (int)SoundID.BgmID.TVRN_BGM_Home;

    // Even a change without a fade must not click, and no piece is cut off.
    private const float SHORTEST_FADE_IN = 0.03f,
        SHORTEST_FADE_OUT = 0.5f;

    private static BGMPlayer? s_instance;
    private static BGMPlayer? Instance => s_instance.OrNull();

    private SoundPlayer m_player = null!;
    private int m_current_bgm_id = -1,
        m_current_bgm_playback_id = -1;

    /// <summary>What sounds, which may be another piece than the one that was asked for.</summary>
    private int m_cue = -1;
    private string m_prev_sheet_name = "";
    private float m_fade_seconds;
    private bool m_waits;

    protected override void OnCreated()
    {
        if (s_instance == null)
            s_instance = this;
        m_player = new GameObject(nameof(BGMPlayer)).AddComponent<SoundPlayer>();
        m_player.Transform.SetParent(Transform, keepWorldPlacement: false);
        SceneStock.OnInitializeEnd.AddListener(FollowScene);
    }

    public static int PlayBGM(int id, string sheet_name = "", int block_index = 0) => Instance?.Play(id, sheet_name, block_index) ?? -1;

    public static void SetNextBlockIndex(int block_index) =>
        Instance?.m_player.SetNextBlockIndex(Instance.m_current_bgm_playback_id, block_index);

    public static int GetCurrentBlockIndex() => Instance?.m_player.GetCurrentBlockIndex(Instance.m_current_bgm_playback_id) ?? -1;

    public static int GetCurrentBgmID() => Instance?.m_current_bgm_id ?? -1;

    /// <summary>Milliseconds of the next change alone.</summary>
    public static void SetNextFadeTime(int milliseconds)
    {
        if (Instance is { } player && milliseconds >= 0)
            player.m_fade_seconds = milliseconds / 1000f;
    }

    /// <summary>A jingle in place of the music, which waits and then goes on where it was. So does another that is asked for meanwhile.</summary>
    public static void PlayInterlude(int jingle)
    {
        if (SoundUtility.GetVolume(SoundUtility.Category.SE) > 0) // else nothing but silence would be heard
            Instance?.StartRoutine(Instance.Interlude(jingle));
    }

    private IEnumerator Interlude(int jingle)
    {
        int played = SoundUtility.PlayJingle(jingle);
        m_waits = true;
        m_player.PauseSoundByPlaybackIndex(m_current_bgm_playback_id);
        while (SoundStock.IsPlayingMenuSE(played))
            yield return null;
        m_waits = false;
        m_player.ResumeSoundByPlaybackIndex(m_current_bgm_playback_id);
    }

    private int Play(int id, string sheet_name, int block_index)
    {
        if (id == UNCHANGED || id == m_current_bgm_id)
            return -1;
        if (sheet_name.Length == 0)
            sheet_name = SoundStock.GetCueSheetName(id);
        m_current_bgm_id = id;
        int cue = id;
        if (id >= 0 && !IsThere(sheet_name))
        {
            sheet_name = SoundStock.GetCueSheetName(HOME);
            cue = HOME;
            block_index = 0;
        }
        if (cue >= 0 && cue == m_cue && m_player.IsPlaying(m_current_bgm_playback_id))
            return m_current_bgm_playback_id;
        m_cue = cue;
        float fade = Math.Max(m_fade_seconds, SHORTEST_FADE_OUT);
        m_player.StopFading(m_current_bgm_playback_id, fade);
        m_current_bgm_playback_id =
            id == STOP
                ? -1
                : m_player.PlaySound(
                    sheet_name,
                    cue,
                    block_index: block_index,
                    fade_in_seconds: Math.Max(m_fade_seconds, SHORTEST_FADE_IN)
                );
        if (m_waits)
            m_player.PauseSoundByPlaybackIndex(m_current_bgm_playback_id);
        m_fade_seconds = 0;
        if (id < 0)
            return -1;
        if (m_prev_sheet_name.Length > 0 && m_prev_sheet_name != sheet_name)
            StartRoutine(ReleaseSheet(m_prev_sheet_name, fade));
        m_prev_sheet_name = sheet_name;
        return m_current_bgm_playback_id;
    }

    /// <summary>Not for a number that nobody has written a piece for, nor while the piece is still being made: then the home screen's is
    /// heard.</summary>
    private bool IsThere(string sheet_name)
    {
        m_player.RegisterCueSheet(sheet_name);
        return SoundStock.HasCueSheet(sheet_name);
    }

    /// <summary>The old sheet goes when its music has faded out.</summary>
    private IEnumerator ReleaseSheet(string name, float fade)
    {
        yield return new WaitRealSeconds(fade + 0.1f);
        if (name != m_prev_sheet_name)
            m_player.UnregisterCueSheet(name);
    }

    private void FollowScene(SceneObject scene)
    {
        if (scene.Manifest is not { EnabledActiveScene: true } manifest || manifest.HasCategoryTag(SceneCategoryTagDefines.TransitPoint))
            return;
        int id = scene.BGMID ?? UNCHANGED;
        if (id != m_current_bgm_id)
            PlayBGM(id, manifest.BGMCueName);
    }
}
