/*
 * Turns the state of one machine into running and single sounds. Setup comes first, then
 * playStartSe starts the motor and sets m_is_running, without which UpdateParameter, OnUpdate and
 * RaiseEvent do nothing. UpdateParameter feeds the contacts to a ResistanceController and compares
 * the results with stored flags, so that sounds begin and end on changes, while OnUpdate passes
 * place, speed and resistances to the player as controls. stopAllSe clears the flags for the next
 * start.
 */
namespace Tavrin.Client.Race;

/// <summary>The sounds of one machine: motor and tyres as they run, rollers and walls, landings and crashes, all as the race's camera hears
/// them.</summary>
public sealed class MachineSEController : Component
{
    public enum EventType
    {
        COURSE_OUT,
        COURSE_OUT_GROUND,
    }

    public sealed class Settings
    {
        /// <summary>
        /// The floor for the pitch in playStartSe, which is 1200 times the base-2 logarithm of rpm
        /// over UsualRPM: 17000 gives 0, 34000 gives 1200, and 9000 or less gives about -1101.
        /// </summary>
        public const uint MinimumRPM = 9000;
        public uint m_motor_rpm = MinimumRPM;
        public bool m_has_roller,
            m_has_massdamper;
        public int m_tire_material;
        public int DriveCue { get; private set; } = 1;

        public void ResetDriveSE(int cue) => DriveCue = cue;
    }

    private const int LastCue = 41;

    /// <summary>Metres a second at which the control is full.</summary>
    private const float FullSpeed = 5.3f,
        UsualRPM = 17000;
    private static readonly string[] s_tires = ["Gum", "Sponge", "Spike"];

    public bool m_is_suppression_for_start = true;
    /// <summary>
    /// The latest playback id of each cue, indexed by cue number from 0 to LastCue; -1 where none
    /// was started since the last stop.
    /// </summary>
    private readonly int[] m_slots = [.. Enumerable.Repeat(-1, LastCue + 1)];
    private readonly ResistanceController m_resistance = new();
    private Settings m_settings = new();
    private SoundPlayer? m_player;
    private Rigidbody? m_body;
    private bool m_is_running,
        m_was_grounding,
        m_has_started,
        m_rolls_at_wall,
        m_rubs,
        m_spins,
        m_has_crashed,
        m_is_held;

    public void Setup(Settings settings, SoundPlayer player) =>
        (m_settings, m_player, m_body) = (settings, player, GetComponent<Rigidbody>());

    public void playStartSe()
    {
        if (m_is_running || !m_player.IsAlive())
            return;
        m_is_running = true;
        // As an unsigned number -1 becomes 4294967295, so this one test rejects both ends and
        // leaves the selector as it was.
        if ((uint)m_settings.m_tire_material < (uint)s_tires.Length)
            m_player.SetSelector("Tire_Material", s_tires[m_settings.m_tire_material]);
        m_resistance.Initialize(ResourceUtility.GetResistanceData());
        Steer();
        // A faster motor sings higher.
        m_player.SetPitch(Play(m_settings.DriveCue), 1200 * MathF.Log2(Math.Max(m_settings.m_motor_rpm, Settings.MinimumRPM) / UsualRPM));
    }

    public void stopAllSe()
    {
        m_player.OrNull()?.StopSoundAll(immediately: false);
        MachineOneShotSEManager.Instance?.StopAllTarget(GameObject);
        Array.Fill(m_slots, -1);
        m_is_running = m_was_grounding = m_has_started = m_rolls_at_wall = m_rubs = m_spins = m_has_crashed = false;
    }

    /// <summary>
    /// Advances the resistances by the clock's Delta at each call, so it belongs once in a frame;
    /// twice would double the speed of the shifts.
    /// </summary>
    public void UpdateParameter(bool is_grounding, bool is_fence, bool is_special_move)
    {
        if (!m_is_running)
            return;
        m_resistance.Update(is_grounding, is_fence, App.Current.Clock.Delta);
        Follow(Machine_SE.Corner_Add_Sound, m_resistance.IsSideResisted, ref m_rubs);
        Follow(Machine_SE.Machine_Spin, is_special_move, ref m_spins);
        // The flag is not updated during the suppression, so a machine already at the wall when it
        // ends is heard then.
        if (m_settings.m_has_roller && !m_is_suppression_for_start)
        {
            if (m_resistance.IsSideResistedSub && !m_rolls_at_wall)
                PlayOnce(Machine_SE.Scrub_Roller_Sound);
            m_rolls_at_wall = m_resistance.IsSideResistedSub;
        }
        // Only the change from air to ground knocks. The first touch after a start sounds even
        // under suppression; later ones are silent then and not made up for, because
        // m_was_grounding moves on regardless.
        if (is_grounding && !m_was_grounding)
        {
            if (!m_has_started)
                PlayOnce(Machine_SE.Start_Impact_Sound);
            else if (!m_is_suppression_for_start)
                PlayOnce(Machine_SE.Land_Impact_Sound);
            m_has_started = true;
        }
        m_was_grounding = is_grounding;
    }

    /// <summary>Also on the grid, where the machine rests and the camera moves.</summary>
    protected override void OnUpdate()
    {
        if (!m_is_running)
            return;
        Steer();
        // Hold is called only on a change. OnPaused clears the flag, so a clock that still stands
        // holds the player again here.
        if (m_is_held == (App.Current.Clock.TimeScale <= 0))
            return;
        m_is_held = !m_is_held;
        m_player.OrNull()?.Hold(m_is_held); // who explains something has stopped the race
    }

    /// <summary>When the window is seen again, its player lets all go on that was silent.</summary>
    protected override void OnPaused(bool paused) => m_is_held = false;

    public void RaiseEvent(EventType type)
    {
        if (!m_is_running)
            return; // it is put away, or shown under the result
        if (type == EventType.COURSE_OUT)
            PlayOnce(Machine_SE.CourseOut_Impact_Sound);
        else if (!m_has_crashed)
        {
            m_has_crashed = true;
            PlayOnce(Machine_SE.CourseOut_Land_Sound);
        }
    }

    private int Play(int cue) => m_slots[cue] = m_player.OrNull()?.PlaySound(ResourceUtility.MachineSECueSheetName, cue) ?? -1;

    /// <summary>Outside races a machine plays its knocks itself.</summary>
    private void PlayOnce(int cue)
    {
        if (MachineOneShotSEManager.Instance is { } knocks)
            knocks.Play(cue, GameObject);
        else if (m_player.IsAlive() && !m_player.IsPlaying(m_slots[cue]))
            Play(cue);
    }

    /// <summary>
    /// Acts only when the state changes. Switching off pauses rather than stops, so switching on
    /// can go on with the same playback; one that has ended is played afresh.
    /// </summary>
    private void Follow(int cue, bool on, ref bool was_on)
    {
        if (on == was_on)
            return;
        was_on = on;
        if (!m_player.IsAlive())
            return;
        if (!on)
            m_player.PauseSoundByPlaybackIndex(m_slots[cue]);
        else if (m_player.IsPlaying(m_slots[cue]))
            m_player.ResumeSoundByPlaybackIndex(m_slots[cue]);
        else
            Play(cue);
    }

    private void Steer()
    {
        if (m_player == null)
            return;
        SoundControlParamUtility.Locate(m_player, Transform.Position);
        // Level is 0.5, straight up 1, straight down 0; a climb of 30 degrees gives 0.5 + 1/6,
        // about 0.67. The clamp keeps rounding beyond 1 from making Asin answer NaN.
        m_player.SetControl("Course_Slope_State", 0.5f + MathF.Asin(Math.Clamp(Transform.Forward.Y, -1, 1)) / MathF.PI);
        m_player.SetControl("Speed", Math.Min((m_body?.Velocity.Length() ?? 0) / FullSpeed, 1));
        m_player.SetControl("Tire_Resistance", m_was_grounding ? 1 : 0);
        m_player.SetControl("Motor_Speed", m_resistance.GroundResistanceValue);
        m_player.SetControl("Side_Resistance", m_resistance.SideResistanceValue);
    }
}
