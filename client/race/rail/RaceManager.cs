/*
 * Builds one race from the server's record and then answers for its lanes, machines, cameras and
 * sequencers. LoadCourseAndRace clears the last race, makes a rail controller per lane, and starts
 * a course builder and a machine builder per lane. The builders report through OnEndBuild, which
 * joins their results to the lanes, while WaitForBuilders polls until no builder component is left
 * and then raises OnFinishedBuildRaceData. These steps share the lane list, so a rail has to be in
 * it before its machine is reported.
 */
using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>
/// Directs one race: builds course, lanes and machines from the server's record, lets them run, and tells displays, commentary and
/// cameras what happens.
/// </summary>
public sealed partial class RaceManager : Component, IBuildEvent
{
    private const int OneShotPlayers = 10;

    private CameraController? m_camera_controller;
    private LiveEventSequencer? m_live_sequencer;
    private AwakeningSequencer? m_awakening_sequencer;
    private RaceEffectManger? m_effect_manager;
    private Course m_course = null!;
    /// <summary>
    /// In the order of the record's lanes. A lane whose node could not be made is missing, so an
    /// index here is no lane number.
    /// </summary>
    private readonly List<RailController> m_lane_rail = [];
    private readonly RaceTimer m_race_timer = new();
    private int m_run_machine_count;
    private bool m_is_pre_race;

    public event Action? OnStartBuildRaceData,
        OnFinishedBuildRaceData,
        OnSpecialMoveStarted,
        OnSpecialMoveBeforeStart;
    public event Action<bool>? OnStartRace,
        OnEndRace;
    public event Action<int, long>? OnLaneGoal,
        OnLaneCourseOut;
    public event Action<int, int, long>? OnLaneSectionPassing;
    public event Action<int, int>? OnLaneLapPassing;
    public event Action<List<byte>, bool>? OnRequestRankList;

    /// <summary>The lane that the player watches; -1 before a race is loaded.</summary>
    public int LookAtLaneNo { get; set; } = -1;

    protected override void OnCreated()
    {
        var node = new GameObject("Course");
        m_course = node.AddComponent<Course>();
        node.Transform.SetParent(Transform, keepWorldPlacement: false);
        m_camera_controller = GetComponent<CameraController>();
    }

    protected override void OnFirstFrame()
    {
        GetSequencers();
        RaceUtility.RaceMainCamera = Transform.Find("MainCamera")?.GetComponent<Camera>();
        GetComponentInChildren<MachineOneShotSEManager>(includeInactive: true)?.Initialize(OneShotPlayers);
    }

    /// <summary>
    /// May run more than once and keeps what it has already found or added. LoadCourseAndRace calls
    /// it as well as OnFirstFrame, so a race can be loaded before the first frame.
    /// </summary>
    private void GetSequencers()
    {
        m_camera_controller ??= GetComponent<CameraController>();
        m_live_sequencer ??= AddComponent<LiveEventSequencer>();
        m_awakening_sequencer ??= AddComponent<AwakeningSequencer>();
        m_effect_manager ??= AddComponent<RaceEffectManger>();
    }

    protected override void OnUpdate() => m_race_timer.Update();

    protected override void OnDestroyed()
    {
        // Camera reference and time scale are static and outlive the component, so they would
        // otherwise carry over into whatever comes next.
        RaceUtility.RaceMainCamera = null;
        RaceUtility.ResetTimeScale();
        m_lane_rail.Clear();
    }

    // Building

    public void LoadCourseAndRace(RaceResultRecord race_data, int race_event_type, int high_priority_lane_no, bool is_disable_live = true)
    {
        GetSequencers();
        m_lane_rail.Clear();
        m_effect_manager!.ClearEffect();
        App.Current.Physics.PrepareTumbling();
        m_course.RemoveAllSections();
        m_course.GameObject.RemoveChildrenHasComponent<RailController>();
        LookAtLaneNo = high_priority_lane_no;

        // A builder that refuses to begin is destroyed here, and so are the machine builders
        // below: WaitForBuilders waits for their components to go, and one left behind would keep
        // it waiting for good.
        CourseBuilder course_builder = AddComponent<CourseBuilder>();
        if (
            !course_builder.Begin(
                m_course,
                race_data.courseData,
                for_race_build: true,
                is_create_bgobject: true,
                is_check_buld_dummy_section: true,
                on_finished: null
            )
        )
            Destroy(course_builder);
        var running_sounds = new LoopSEShuffleBox();
        running_sounds.RegisterDefault();
        running_sounds.Ready();
        foreach (RaceRecord lane in race_data.raceRecordList)
        {
            if (RailController.Create() is not { } node)
                continue;
            node.Transform.SetParent(m_course.Transform, keepWorldPlacement: false);
            RailController rail = node.GetComponent<RailController>()!;
            rail.SetupReady(m_course, lane.startLane, lane.startMsec, lane.sectionRecordList);
            Listen(rail);
            // In the list before its machine builder begins, so that OnEndBuild finds the lane
            // however soon the machine is reported.
            m_lane_rail.Add(rail);
            // The builder works on a copy of the machine's data, so nothing it changes reaches
            // race_data or another lane with the same machineIndex.
            MachineBuilder machine_builder = AddComponent<MachineBuilder>();
            int cue = running_sounds.Get(lane.startLane == high_priority_lane_no);
            if (
                !machine_builder.Begin(
                    lane.startLane,
                    race_data.machineList[lane.machineIndex].DeepClone(),
                    for_race_build: true,
                    lane.shortCutFlagStatus,
                    cue
                )
            )
                Destroy(machine_builder);
        }
        if (!is_disable_live)
        {
            m_live_sequencer!.Setup(race_data, race_event_type);
            // The sequencer is kept from race to race; taking the handler off first leaves it
            // hooked up once, not once per load.
            m_live_sequencer.OnRequestRankList -= AskForRanks;
            m_live_sequencer.OnRequestRankList += AskForRanks;
        }
        m_awakening_sequencer!.Setup(race_data);
        OnStartBuildRaceData?.Invoke();
        StartRoutine(WaitForBuilders());
    }

    private void AskForRanks(List<byte> ranks, bool includes_finished) => OnRequestRankList?.Invoke(ranks, includes_finished);

    private IEnumerator WaitForBuilders()
    {
        // The first look comes a fixed step after loading, so the finish is not announced from
        // within LoadCourseAndRace, even when there was nothing to wait for.
        do yield return new WaitSeconds(App.Current.Clock.FixedStep);
        while (GetComponent<CourseBuilder>() is not null || GetComponent<MachineBuilder>() is not null);
        foreach (RailController rail in m_lane_rail)
            m_effect_manager!.ReadyMachineEffect(rail.GetAttachedMachineObject());
        OnFinishedBuildRaceData?.Invoke();
    }

    public void OnEndBuild(BuildEventArgs args)
    {
        switch (args)
        {
            case BuildEventArgs_Course:
                m_camera_controller?.InitializeMainCamera(
                    m_course.SectionsObject,
                    id => m_live_sequencer?.RequestClimaxChallenge(id),
                    id => m_live_sequencer?.RequestClimaxClear(id)
                );
                m_effect_manager?.RegisterStageEffect(
                    m_course.GetBackGround()?.GetComponentInChildren<StageEffectProperty>(includeInactive: true)?.GetData()
                );
                // Left until the course is reported as finished; SetupReady runs while it may
                // still be under construction.
                m_lane_rail.ForEach(static rail => rail.SetupShortcutRunningData());
                break;
            case BuildEventArgs_Machine machine:
                foreach (RailController rail in m_lane_rail)
                {
                    if (rail.StartLaneNo != machine.LaneNo)
                        continue;
                    rail.AttachMachineObject(machine.TargetMachine, LookAtLaneNo);
                    if (m_awakening_sequencer is { } awakenings)
                        awakenings.OnSecretSkillActivated += rail.OnSecretSkillActivated;
                }
                break;
        }
    }

    // What others ask for

    public Course GetCourse() => m_course;

    internal List<RailController> Rails => m_lane_rail;

    public LiveEventSequencer? GetLiveSequencer() => m_live_sequencer;

    public AwakeningSequencer? GetAwakeningSequencer() => m_awakening_sequencer;

    public RaceEffectManger? GetEffectManager() => m_effect_manager;

    public RaceTimer GetTimer() => m_race_timer;

    /// <summary>
    /// Counts rails, not machines: it is complete when LoadCourseAndRace returns, even if machines
    /// are still being built.
    /// </summary>
    public int GetMachineCount() => m_lane_rail.Count;

    public GameObject? GetMachineObject(int lane_no) => GetRailController(lane_no)?.GetAttachedMachineObject();

    public int GetSectionIndex(int lane_no) => GetRailController(lane_no)?.CurrentySectionIndex ?? -1;

    public Camera? GetMainCamera() => m_camera_controller?.GetMainCamera();

    public Camera? GetTemporaryCamera() => m_camera_controller?.GetTemporaryCamera();

    /// <summary>
    /// Searches by starting lane, not by CurrentLaneNo: a machine that began in lane 2 is found
    /// with 2 after it has changed lanes. Gives null when no rail matches, as for -1 before a race
    /// is loaded.
    /// </summary>
    public RailController? GetRailController(int lane_no)
    {
        foreach (RailController rail in m_lane_rail)
            if (rail.StartLaneNo == lane_no)
                return rail;
        return null;
    }
}
