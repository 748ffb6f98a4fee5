using Tavrin.Client.Shell;

namespace Tavrin.Client.Race;

/// <summary>The sounds of one machine: motor, rolling, landings.</summary>
public sealed class MachineSEController : Component
{
    public enum EventType { COURSE_OUT, COURSE_OUT_GROUND }

    public sealed class Settings
    {
        public const uint MinimumRPM = 9000;
        public uint m_motor_rpm = MinimumRPM;
        public bool m_has_roller, m_has_massdamper;
        public int m_tire_material;
        public int DriveCue { get; private set; } = 1;
        public void ResetDriveSE(int cue) => DriveCue = cue;
    }

    public bool m_is_suppression_for_start;
    private Settings m_settings = new();
    private SoundPlayer? m_player;
    private int m_drive_slot = -1;

    public void Setup(Settings settings, SoundPlayer player) => (m_settings, m_player) = (settings, player);
    public void playStartSe() => m_drive_slot = m_player.OrNull()?.PlaySound(ResourceUtility.MachineSECueSheetName, m_settings.DriveCue) ?? -1;

    public void stopAllSe()
    {
        m_player.OrNull()?.StopSoundAll(immediately: true);
        m_drive_slot = -1;
    }

    public void UpdateParameter(bool is_grounding, bool is_fence, bool is_special_move) { }
    public void RaiseEvent(EventType type) { }
}
