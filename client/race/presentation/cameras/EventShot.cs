using System.Numerics;

namespace Tavrin.Client.Race;

public enum EventCameraType { RACE_PADDOCK, PRE_START_PADDOCK, SWITCH_EVENT, START_EVENT, START_SCENE, GOAL_SCENE, COURSE_OUT_SCENE, TORNADO_SCENE }

/// <summary>A short shot in place of the usual camera: one at a time, until it says that it is over or another one takes its place.</summary>
internal abstract class EventShot
{
    protected const float CloseUpField = 45;

    /// <summary>None when there is nothing to film.</summary>
    public static EventShot? Make(EventCameraType type, Course course, MachineObject? machine, Section? section, Camera camera) => type switch
    {
        EventCameraType.RACE_PADDOCK => new PaddockShot(course, sweeps: false),
        EventCameraType.PRE_START_PADDOCK => new PaddockShot(course, sweeps: true),
        EventCameraType.SWITCH_EVENT when machine is not null => new SwitchShot(machine.Transform),
        EventCameraType.START_EVENT when machine is not null => new StartSignalShot(machine.Transform),
        EventCameraType.START_SCENE when machine is not null && section is not null => new StartShot(machine.Transform, section.Transform.Position),
        EventCameraType.GOAL_SCENE when machine is not null && section?.GetEndPoint() is { } end => new GoalShot(machine, end),
        EventCameraType.COURSE_OUT_SCENE when machine is not null && section?.GetEndPoint() is not null => new CourseOutShot(machine, section, camera),
        EventCameraType.TORNADO_SCENE when machine is not null && section?.GetEndPoint() is { } end && machine.GetComponentInChildren<TornadoController>(includeInactive: true) is { } move =>
            new SpecialMoveShot(machine.Transform, move, section.GetStartPoint(), end, course.GetCourseBounds().Min.Y, camera),
        _ => null,
    };

    /// <summary>False: it is over.</summary>
    public abstract bool Film(Camera camera);

    /// <summary>A request that comes meanwhile is dropped.</summary>
    public virtual bool Outlasts(EventCameraType next, MachineObject? machine) => false;

    /// <summary>Undoes what it has done to the race.</summary>
    public virtual void End() { }

    protected static void Look(Camera camera, Vector3 place, Vector3 target, float field_of_view)
    {
        camera.FieldOfView = field_of_view;
        camera.Transform.Position = place;
        camera.Transform.LookAt(target);
    }
}
