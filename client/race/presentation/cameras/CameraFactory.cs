/*
 * Builds cameras for the race, ordinary ones through Create and ones for an event through
 * CreateEventCamera. Both pick a class by an enum value, fetch the matching block from
 * CameraParameters and hand it to the new camera's Initialize, so a new kind needs an entry here
 * and, if it has settings, one there. Null is a regular answer that callers must handle.
 */
using System.Numerics;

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
    public enum CameraType
    {
        BIRDEYE,
        TARGET_CHASE,
        TARGET_FIX,
        TARGET_LOCAL_CHASE,
        PREVIEW_BIRDEYE,
    }

    public static BaseCamera? Create(
        CameraType type,
        Vector3 position,
        Quaternion rotation,
        float field_of_view,
        CameraParameters camera_params,
        params object?[] extra
    )
    {
        BaseCamera? camera = type switch
        {
            CameraType.BIRDEYE => new BirdEyeCamera(),
            CameraType.TARGET_CHASE => new TargetChaseCamera(),
            CameraType.TARGET_FIX => new TargetFixCamera(),
            CameraType.TARGET_LOCAL_CHASE => new TargetLocalChaseCamera(),
            CameraType.PREVIEW_BIRDEYE => new PreviewBirdEyeCamera(),
            _ => null,
        };
        // GetParameter has no block for PREVIEW_BIRDEYE and gives null. The two chase kinds share
        // one block, so a change to it moves both.
        camera?.Initialize(position, rotation, field_of_view, camera_params.GetParameter(type), extra);
        return camera;
    }

    /// <summary>None when there is nothing to film.</summary>
    /// <param name="extra">The course's box, below which no special move is filmed; a place that sees such a move; whether a finish is in slow
    /// motion.</param>
    public static BaseEventCamera? CreateEventCamera(
        Camera current_camera,
        EventCameraType type,
        GameObject? target_object,
        int target_lane,
        Section? section_object,
        CameraParameters camera_params,
        params object?[] extra
    )
    {
        // Entries of extra are found by position. GOAL_SCENE is in slow motion only with exactly
        // three entries, the last being true; TORNADO_SCENE takes the first two where they are
        // present and of the right type, else a default box and no flight.
        BaseEventCamera? camera = type switch
        {
            EventCameraType.RACE_PADDOCK => new RacePaddockCamera(),
            EventCameraType.PRE_START_PADDOCK => new PreStartPaddockCamera(),
            EventCameraType.SWITCH_EVENT => new SwitchEventCamera(),
            EventCameraType.START_EVENT => new StartEventCamera(),
            EventCameraType.START_SCENE => new StartSceneCamera(),
            EventCameraType.GOAL_SCENE => new GoalSceneCamera { IsInSlowMotion = extra is [_, _, true] },
            EventCameraType.COURSE_OUT_SCENE => new CourseOutSceneCamera(),
            EventCameraType.TORNADO_SCENE => new TornadoSceneCamera
            {
                CourseBounds = extra is [Bounds bounds, ..] ? bounds : default,
                Flight = extra is [_, FlightShot flight, ..] ? flight : null,
            },
            _ => null,
        };
        if (camera is null || !camera.Initialize(current_camera, target_object, section_object, camera_params.GetEventParameter(type)))
            return null;
        // Set only after Initialize has succeeded, so Initialize can't rely on the lane.
        camera.TargetLane = target_lane;
        return camera;
    }
}
