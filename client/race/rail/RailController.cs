/*
 * Replays one lane of a computed race by moving a locator, the RailPoint, along recorded pieces
 * and steering an attached machine after it. SetupReady must come first, then AttachMachineObject,
 * then StartRailChase or StartAt. The first record is split off for the start slope, so index -1
 * means the slope and index 0 the first piece after it. From then on OnFixedStep updates the
 * travelled distance and runs the update that belongs to m_update_action, while the rail point's
 * end event moves on to the next record. StopRailChase ends a run and puts the machine back at the
 * start.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>
/// Plays one lane of a race that the server has computed. Its locator runs over each piece in the recorded time; the machine's body is
/// steered after it; what the records tell becomes events.
/// </summary>
public sealed partial class RailController : Component
{
    private const string ResourcePath = "Race/Rail/RailController",
        RailPointName = "RailPoint";
    private const float C_SECTION_WIDTH = 0.115f,
        WallThickness = 0.006f,
        IntoWall = 0.002f;
    private const float LongestRollBack = 2.5f,
        BodyStep = 0.1f,
        HeldUp = 0.3f;

    public event Action<int, long>? OnGoalRace;
    public event Action<int, long>? OnCourseOut;
    public event Action<int, int, EventCameraType>? OnEventCamera;
    public event Action<int, int, long>? OnSectionPassing;
    public event Action<int, int>? OnLapPassing;
    public event Action<int, int>? OnInvokeSpecialMoveStarted;
    public event Action<int>? OnInvokeSpecialMoveBeforeStart;

    /// <summary>
    /// Picks the update that OnFixedStep runs. None runs nothing: it holds during the start delay
    /// and after a machine has flown off. CourseOut leads to WaitPowerOff, and that one switches
    /// the component off.
    /// </summary>
    private enum State
    {
        None,
        RailChase,
        CourseOut,
        WaitPowerOff,
        ShortcutRunning,
    }

    private MachineObject? m_machine;
    private Transform? m_physics_transform;
    private Rigidbody? m_machine_physics;
    private RailPoint m_rail_point = null!;
    private Course m_parent_course = null!;
    private List<SectionRecord> m_record_lists = [];
    private SectionRecord m_start_record = new();
    private readonly SectionRecord m_current_record = new();
    /// <summary>
    /// The record index runs on across laps, and past the end of the list during the extra pieces
    /// after the goal; the section index is its remainder by the section count.
    /// </summary>
    private int m_current_record_index = -1,
        m_current_section_index = -1,
        m_start_delay_time;
    private bool m_is_pre_start,
        m_local_behind,
        m_override_behind;
    private State m_update_action;
    private Routine? m_delay_start;
    private TornadoController? m_tornado_controller;
    private LanePath? m_path;
    /// <summary>
    /// Distance after the latest fixed step and after the one before, blended by DrawnDistance. A
    /// jump has to set both, or the picture glides between the two places.
    /// </summary>
    private float m_distance,
        m_old_distance;

    public int StartLaneNo { get; private set; }
    public int CurrentLaneNo { get; private set; }
    public int CurrentySectionIndex => m_current_section_index;
    public int CurrentRecordIndex => m_current_record_index;
    public bool IsCourseOut => RaceUtility.IsCourseOut(m_current_record.status);
    public RailPoint RailPoint => m_rail_point;
    public LanePath Path => m_path ??= new LanePath(m_parent_course, StartLaneNo, m_record_lists.Count);

    /// <summary>How far along its path the machine is in this picture, which lies between two steps.</summary>
    public float DrawnDistance => Enabled ? float.Lerp(m_old_distance, m_distance, App.Current.Clock.StepFraction) : m_distance;

    /// <summary>Where the machine itself is: behind the goal a hill can stop it before it has come to the end of its way.</summary>
    public float BodyDistance
    {
        get
        {
            float drawn = DrawnDistance;
            if (m_machine == null)
                return drawn;
            Vector3 body = m_machine.Transform.Position;
            float nearest = drawn;
            float least = float.MaxValue;
            // Searches only backwards from the locator; of equally near points the one further
            // along the path wins.
            for (float at = drawn; at > drawn - LongestRollBack; at -= BodyStep)
                if (Vector3.DistanceSquared(Path.PointAt(at), body) is var away && away < least)
                {
                    nearest = at;
                    least = away;
                }
            // Refines the sampled point by the body's offset along the path: nearest 10.3 with the
            // body 0.04 ahead of it gives 10.34.
            var ahead = Vector3.Normalize(Path.PointAt(nearest + BodyStep) - Path.PointAt(nearest));
            return nearest + Vector3.Dot(body - Path.PointAt(nearest), ahead);
        }
    }

    /// <summary>Along its path; a run that ends off the course has none to come to.</summary>
    public float GoalDistance => Path.DistanceOf(m_record_lists.Count - 1, 1);
    /// <summary>
    /// A lag over 0.3 counts as held up: a body at 12.0 against 12.5 drawn rests at 12.0. With a
    /// lag of 0.2 the end of the second extra piece is returned, hence Count + 1.
    /// </summary>
    public float RestDistance =>
        BodyDistance is var body && body < DrawnDistance - HeldUp ? body : Path.DistanceOf(m_record_lists.Count + 1, 1);
    public int RecordCount => m_record_lists.Count;
    public int GoalTime => m_record_lists[^1].passageTime;
    public bool EndsOffCourse => RaceUtility.IsCourseOut(m_record_lists[^1].status);

    /// <summary>Enters a piece of its record at once, so many seconds after its beginning, or before it when the number is
    /// negative.</summary>
    public void StartAt(int record_index, float seconds)
    {
        StartRailChase(is_pre_start: false, is_manual_start: true);
        int at = Math.Clamp(record_index, 0, m_record_lists.Count - 1),
            time = EntryTime(at) + (int)(seconds * 1000);
        // A negative offset walks back, a large one forward. Record 3 beginning at 9000 with -0.5
        // s asks for 8500; if record 2 begins at 7000, that one is entered 1.5 s in.
        while (at > 0 && EntryTime(at) > time)
            at--;
        while (at < m_record_lists.Count - 1 && m_record_lists[at].passageTime <= time)
            at++;
        CurrentLaneNo = StartLaneNo;
        // Lane changes of the skipped pieces are made up for, because the clip is chosen by lane.
        for (int i = 0; i < at; i++)
            CurrentLaneNo = m_parent_course.GetSection(i % m_parent_course.GetSectionCount())!.GetNextLaneNo(CurrentLaneNo);
        m_current_record_index = at;
        changeSection(EntryTime(at), (time - EntryTime(at)) / 1000f);
        m_physics_transform?.SetPositionAndRotation(m_rail_point.CachedPosition, m_rail_point.CachedRotation);
        m_rail_rotation = m_rail_point.Transform.Rotation;
        m_distance = m_old_distance = Path.DistanceOf(at, m_rail_point.GetCurrentAnimationTime());
    }

    /// <summary>Until the goal, or until it leaves the course.</summary>
    public float SecondsLeft =>
        m_record_lists.Count == 0 || m_current_record_index < 0 ? float.MaxValue
        : m_current_record_index < m_record_lists.Count ? (GoalTime - Now) / 1000f
        : 0;

    /// <summary>How far it will have come: its record knows.</summary>
    public float DistanceIn(float seconds)
    {
        if (!m_rail_point.Enabled)
            return DrawnDistance;
        int at = m_current_record_index;
        float share = m_rail_point.GetCurrentAnimationTime(),
            takes = 0.2f;
        // Spends the seconds piece by piece: halfway through a 2 s piece 1 s is left, so 1.5 s
        // leads 0.5 s into the next, which begins at share 0.
        for (; at < m_record_lists.Count; at++, share = 0)
        {
            // Index -1 is the slope, lasting from the start delay to the start record's time. The
            // floor of 0.01 s keeps the divisions by takes away from zero.
            takes = Math.Max(
                0.01f,
                (at < 0 ? m_start_record.passageTime - m_start_delay_time : m_record_lists[at].passageTime - EntryTime(at)) / 1000f
            );
            float left = takes * (1 - share);
            if (seconds < left)
                return Path.DistanceOf(at, share + seconds / takes);
            seconds -= left;
        }
        // Past the records it goes on at the last piece's pace, for two lengths of that piece at
        // most.
        return GoalDistance + Path.LengthOf(m_record_lists.Count - 1) * Math.Min(2, share + seconds / takes);
    }

    public static GameObject? Create() => App.Current.Assets.Load<GameObject>(ResourcePath) is { } template ? Instantiate(template) : null;

    protected override void OnCreated() => Enabled = false;

    public void SetupReady(Course parent_course, int lane_no, int start_delay_time, List<SectionRecord> records)
    {
        m_parent_course = parent_course;
        StartLaneNo = CurrentLaneNo = lane_no;
        m_rail_point = GameObject.FindFirstChild(RailPointName)!.GetComponent<RailPoint>()!;
        m_rail_point.OnEndAnimation += onEndAnimation;
        m_current_record_index = m_current_section_index = -1;
        // A deep copy, because the start record is removed and times are shifted later, and the
        // caller's list must not change with them. It has to hold at least the start record.
        m_record_lists = records.DeepClone()!;
        m_start_record = m_record_lists[0];
        m_record_lists.RemoveAt(0);
        m_start_delay_time = start_delay_time;
    }

    /// <summary>Takes the times of another reckoning of the same run; all else stays.</summary>
    public void ReplaceSectionRecord(List<SectionRecord> records)
    {
        // Records are paired by position, and the own list lacks the start record; a list of
        // another length is ignored.
        if (records.Count != m_record_lists.Count + 1)
            return;
        m_start_record.passageTime = records[0].passageTime;
        foreach ((SectionRecord own, SectionRecord other) in m_record_lists.Zip(records.Skip(1)))
            own.passageTime = other.passageTime;
    }

    public void AttachMachineObject(GameObject machine, int lane_no)
    {
        m_machine = machine.GetComponent<MachineObject>();
        if (m_machine is null)
            return;
        m_machine_physics = machine.GetComponent<Rigidbody>();
        m_physics_transform = machine.Transform;
        machine.Transform.SetParent(Transform, keepWorldPlacement: false);
        m_tornado_controller = machine.GetComponentInChildren<TornadoController>(includeInactive: true);
        m_tornado_controller?.Atttach(m_rail_point, m_machine);
        // Just beyond the room that it has: it touches the walls, and hardly has to be pushed out of them.
        float half_width = m_machine.MachineBounds.Extents.X,
            room = (C_SECTION_WIDTH - WallThickness) / 2 - half_width;
        // A half width of 0.03 leaves 0.0245 of room and gives 0.0265. A thin machine is held by
        // the 0.4 share, so 0.01 gives 0.042; one that fills the lane still gets 0.002. The inner
        // Max keeps the upper bound from falling below the lower, on which Clamp throws.
        m_lane_amplitude = Math.Clamp(room + IntoWall, IntoWall, Math.Max(IntoWall, (C_SECTION_WIDTH - half_width) * 0.4f));
        PutAtStart();
    }

    public GameObject? GetAttachedMachineObject() => m_machine.OrNull()?.GameObject;

    /// <summary>The lane departs so late, and everything it does comes as much later.</summary>
    public void AdjustRecordTime(int adjust_time)
    {
        // Start record and list move by the same amount, so a piece keeps its duration: 3000 to
        // 5000 becomes 3500 to 5500 for 500.
        m_start_record.passageTime += adjust_time;
        foreach (SectionRecord record in m_record_lists)
            record.passageTime += adjust_time;
        m_start_delay_time = adjust_time;
    }

    public void OnSecretSkillActivated(byte lane_no, float left_time, List<int> positions)
    {
        if (lane_no == StartLaneNo)
            m_machine.OrNull()?.NotifyAwakening(left_time, is_laser: true, positions);
    }

    /// <summary>The place at the top of the start slope.</summary>
    private void PutAtStart()
    {
        if (m_physics_transform is null || m_parent_course.GetStartSlopeSection() is not { } slope)
            return;
        m_current_record.status = m_current_record.passageTime = 0;
        if (slope.GetAnimationClip(StartLaneNo, m_current_record, is_grounding: true) is not { } clip)
            return;
        (Vector3 position, Quaternion rotation) = RailMotion.SampleBelow(slope.GetForRailPointNode(), clip, 0);
        m_physics_transform.SetPositionAndRotation(position, rotation);
        m_distance = m_old_distance = 0;
    }

    // Running

    public void StartRailChase(bool is_pre_start, bool is_manual_start)
    {
        Enabled = true;
        m_lane_move_param = LaneMoveParam.Fresh;
        m_current_record_index = m_current_section_index = -1;
        CurrentLaneNo = StartLaneNo;
        // A retirement asked for earlier is forgotten here, so SetLocalBehind has to follow the
        // start.
        m_local_behind = m_override_behind = false;
        m_machine?.RestartEffect();
        m_rail_point.Reset();
        m_is_pre_start = is_pre_start;
        m_tornado_controller?.Standby();
        m_delay_start?.Stop();
        Routine routine = StartRoutine(DelayStart(is_manual_start));
        // A manual start meets no yield and can be over before StartRoutine returns; storing it
        // would leave a finished routine behind.
        m_delay_start = routine.IsOver ? null : routine;
    }

    private IEnumerator DelayStart(bool is_manual_start)
    {
        PutAtStart();
        if (m_machine_physics is not null)
            m_machine_physics.Velocity = m_machine_physics.AngularVelocity = Vector3.Zero;
        m_update_action = State.None;
        m_machine?.Ready(true);
        if (m_machine is { IsPowerOn: false })
            m_machine.PowerOn();
        // Time already gone since the departure: a delay of 1.5 s noticed at 1.512, with 0.4 of a
        // 0.01 s step, gives 0.012 - 0.004 = 0.008. A manual start keeps 0.
        float over_time = 0;
        if (!is_manual_start)
        {
            var watch = new RaceUtility.TimeWatch(is_real_time: false);
            float delay = m_start_delay_time / 1000f;
            while (watch.IsWithin(delay))
                yield return null;
            // The locator runs in fixed steps, and those are behind this frame by a part of one.
            over_time = watch.Elapse() - delay - App.Current.Clock.StepFraction * App.Current.Clock.FixedStep;
        }
        m_machine?.StartRacing();
        // Set before the slope is entered: without a slope, changeSection runs at once and may
        // choose another state, which must not be overwritten.
        m_update_action = State.RailChase;
        changeStartSlopeSection(over_time);
        m_rail_rotation = m_rail_point.Transform.Rotation; // the locator has come from elsewhere: that is no bend
        m_delay_start = null;
    }

    /// <summary>Cut off in the middle: the machine is off and hidden.</summary>
    public void SuspendRailChase()
    {
        Enabled = false;
        m_rail_point.Reset();
        HideMachine();
    }

    public void StopRailChase()
    {
        Enabled = false;
        PutAtStart();
        HideMachine();
        m_rail_point.Reset();
        m_current_record_index = m_current_section_index = -1;
        CurrentLaneNo = StartLaneNo;
        m_is_pre_start = false;
    }

    private void HideMachine()
    {
        // A start still waiting would otherwise set the hidden machine racing once its delay runs
        // out. It is stopped even when no machine is attached.
        m_delay_start?.Stop();
        m_delay_start = null;
        if (m_machine == null)
            return;
        m_tornado_controller?.Standby();
        m_machine.PowerOff();
        m_machine.GameObject.SetActive(false);
    }

    public void RestoreForReplay()
    {
        StopRailChase();
        m_machine?.Ready(true);
        m_machine?.Stop();
        switchAction(ActionType.Normal);
        m_path = new LanePath(m_parent_course, StartLaneNo, m_record_lists.Count); // every showing has a start slope of its own
    }

    public void SetupOfFinal()
    {
        long status = m_record_lists.Count > 0 ? m_record_lists[^1].status : 0;
        // True only for a run that leaves the course without being lapped; an empty list counts as
        // status 0.
        m_machine?.OrganizeMachineCollider(RaceUtility.IsCourseOut(status) && !RaceUtility.IsLapBehind(status));
    }

    /// <summary>
    /// Extents are half sizes, so the limit lies one full height of the course below zero: 0.3
    /// gives -0.6.
    /// </summary>
    public void SetupLimitFallOutHeight() => m_limit_fall_out_height = -2 * m_parent_course.GetCourseBounds().Extents.Y;

    /// <summary>A lapped machine retires when another one catches it, not at the end of its record.</summary>
    public void SetLocalBehind() => m_local_behind |= m_record_lists.Count > 0 && RaceUtility.IsLapBehind(m_record_lists[^1].status);

    protected override void OnFixedStep()
    {
        m_old_distance = m_distance;
        if (m_rail_point.Enabled)
            m_distance = Path.DistanceOf(m_current_record_index, m_rail_point.GetCurrentAnimationTime());
        switch (m_update_action)
        {
            case State.RailChase:
                update_RailChase();
                break;
            case State.CourseOut:
                update_CourseOut();
                break;
            case State.WaitPowerOff:
                update_WaitPowerOff();
                break;
            case State.ShortcutRunning:
                update_ShortcutRunning();
                break;
        }
        // Stored last, so that during the updates above it still holds the rotation of the step
        // before.
        m_rail_rotation = m_rail_point.Transform.Rotation;
    }

    private void update_CourseOut()
    {
        m_rail_action!.Adjust(App.Current.Clock.Delta);
        // Goes on once the action has ended, the body has fallen asleep or there is no body at
        // all.
        if (!m_rail_action.IsEnd() && m_machine_physics is { IsAsleep: false })
            return;
        StopBody();
        m_update_action = State.WaitPowerOff;
        m_rail_point.Reset();
    }

    private void update_WaitPowerOff()
    {
        // Cleared again in each step, which holds the machine in place while the action runs out.
        StopBody();
        m_rail_action!.Adjust(App.Current.Clock.Delta);
        if (!m_rail_action.IsEnd())
            return;
        switchAction(ActionType.Normal);
        Enabled = false;
    }

    private void StopBody()
    {
        if (m_machine_physics is not null)
            m_machine_physics.Velocity = Vector3.Zero;
    }
}
