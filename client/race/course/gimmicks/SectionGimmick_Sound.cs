using System.Collections;

namespace Tavrin.Client.Race;

/// <summary>A sound that stands on a piece of track: a fan, a crowd, rain.</summary>
public sealed class SectionGimmick_Sound : SectionGimmick
{
    private const string OutgameCueSheetName = "OutGame";

    /// <summary>Of one kind; more would cut each other off.</summary>
    private const int HEARD_AT_ONCE = 2;
    private const float CLEARLY_NEARER = 0.8f;
    private static readonly List<SectionGimmick_Sound> s_heard = [];

    [SceneData]
    private SectionSEData.SE m_se_type = SectionSEData.SE.None;

    [SceneData]
    private GameObject m_source_node = null!;
    private SoundPlayer? m_sound_player;
    private CameraRaycastAdapter? m_raycaster;
    private Routine? m_routine;

    public override bool IsGroupable => isGroupable();

    private bool isGroupable() => ResourceUtility.GetSectionSEData(m_se_type) is { BankType: SectionSEData.Bank.Machine };

    protected override void onEnableGimmick()
    {
        if (ResourceUtility.GetSectionSEData(m_se_type) is not { } data)
            return;
        if (m_sound_player == null)
            m_sound_player = m_source_node.AddComponent<SoundPlayer>();
        if (data.BankType == SectionSEData.Bank.Machine)
            m_raycaster = m_source_node.AddComponent<CameraRaycastAdapter>();
        m_routine = StartRoutine(delaySoundPlay(data));
        IsEnabled = true;
    }

    private IEnumerator delaySoundPlay(SectionSEData data)
    {
        yield return null;
        if (data.BankType == SectionSEData.Bank.Machine)
            yield return applySoundControlParam(ResourceUtility.MachineSECueSheetName, data.PlaySEID);
        else if (data.BankType == SectionSEData.Bank.Outgame)
            m_sound_player.OrNull()?.PlaySound(OutgameCueSheetName, data.PlaySEID);
    }

    /// <summary>Starts the sound whenever the camera is near enough, and lets it follow the distance.</summary>
    private IEnumerator applySoundControlParam(string cue_sheet_name, int cue_id)
    {
        float max_distance = ResourceUtility.GetSoundControlRatioData().MaxDistance;
        int slot = -1;
        while (true)
        {
            yield return null;
            if (!m_raycaster.IsAlive() || !m_sound_player.IsAlive())
                yield break;
            // Set before a start too: the first moment would be as loud as from beside it.
            m_sound_player.SetControl("Distance", Math.Min(m_raycaster.Distance / max_distance, 1));
            if (!m_sound_player.IsPlaying(slot) && m_raycaster.Distance < max_distance && TakesPlace())
                slot = m_sound_player.PlaySound(cue_sheet_name, cue_id);
        }
    }

    /// <summary>The nearest of a kind are heard. One that is clearly nearer takes the place of the farthest.</summary>
    private bool TakesPlace()
    {
        if (s_heard.Contains(this))
            return true;
        IEnumerable<SectionGimmick_Sound> kin = s_heard.Where(other => other.m_se_type == m_se_type);
        if (kin.Count() >= HEARD_AT_ONCE)
        {
            SectionGimmick_Sound farthest = kin.MaxBy(static other => other.DistanceToCamera)!;
            if (DistanceToCamera > farthest.DistanceToCamera * CLEARLY_NEARER)
                return false;
            s_heard.Remove(farthest);
            farthest.m_sound_player.OrNull()?.StopSoundAll(immediately: false);
        }
        s_heard.Add(this);
        return true;
    }

    private float DistanceToCamera => m_raycaster.OrNull()?.Distance ?? float.MaxValue;

    protected override void onDisableGimmick()
    {
        s_heard.Remove(this);
        StopRoutine(m_routine);
        if (m_sound_player != null)
            Destroy(m_sound_player);
        if (m_raycaster != null)
            Destroy(m_raycaster);
        m_routine = null;
        m_sound_player = null;
        m_raycaster = null;
        IsEnabled = false;
    }
}
