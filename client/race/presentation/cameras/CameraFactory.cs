namespace Tavrin.Client.Race;

public enum EventCameraType
{
    RACE_PADDOCK,
    PRE_START_PADDOCK,
    SWITCH_EVENT,
    START_EVENT,
    START_SCENE,
    GOAL_SCENE,
    COURSE_OUT_SCENE,
    TORNADO_SCENE,
}

internal static class CameraFactory
{
    /// <summary>None when there is nothing to film.</summary>
    public static BaseEventCamera? CreateEventCamera(
        EventCameraType type,
        Course course,
        MachineObject? machine,
        Section? section,
        Camera camera,
        FlightShot? flight = null
    ) =>
        type switch
        {
            EventCameraType.RACE_PADDOCK => new RacePaddockCamera(course, sweeps: false),
            EventCameraType.PRE_START_PADDOCK => new RacePaddockCamera(course, sweeps: true),
            EventCameraType.SWITCH_EVENT when machine is not null => new SwitchEventCamera(machine.Transform),
            EventCameraType.START_EVENT when machine is not null => new StartEventCamera(machine.Transform),
            EventCameraType.COURSE_OUT_SCENE when machine is not null && section?.GetEndPoint() is not null => new CourseOutSceneCamera(
                machine,
                section,
                course.GetBackGround()?.GetComponent<BGObject>(),
                camera
            ),
            EventCameraType.TORNADO_SCENE
                when flight is not null && machine?.GetComponentInChildren<TornadoController>(includeInactive: true) is { } move =>
                new TornadoSceneCamera(machine.Transform, move, flight, camera),
            _ => null,
        };
}
