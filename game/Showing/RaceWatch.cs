using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Game.Showing;

/// <summary>What a view has shown of a whole race: on the way to the own goal or crash, in the special move, and from then on until all
/// machines rest.</summary>
/// <param name="After">By lane: the picture turns to others.</param>
/// <param name="Missed">How many others came home unseen behind the own machine.</param>
/// <param name="IsCrossingSeen">True also without a goal.</param>
public sealed record RaceWatch(RaceSight Way, RaceSight Flight, RaceSight?[] After, int Missed, bool IsCrossingSeen, bool HasCrashed)
{
    private const int LongestRace = 12000;

    /// <summary>Runs a race that is ready.</summary>
    /// <param name="is_automatic">The view "Auto"; else the one that follows the machine.</param>
    public static RaceWatch Run(App app, RaceManager manager, int own_lane, bool is_automatic)
    {
        bool is_over = false;
        void End(bool _) => is_over = true;
        manager.OnEndRace += End;
        manager.ChangeStartSceneCamera(own_lane);
        if (is_automatic)
            manager.ChangeTargetCamera(own_lane);
        else
            manager.ChangeTargetChaseCamera(own_lane);
        manager.StartRace();
        MachineObject own = manager.GetMachineObject(own_lane)!.GetComponent<MachineObject>()!;
        RailController rail = manager.GetRailController(own_lane)!;
        CameraController cameras = manager.GetComponent<CameraController>()!;
        TornadoController? move = own.GetComponentInChildren<TornadoController>(includeInactive: true);
        RaceSight way = new(manager, own_lane);
        RaceSight flight = new(manager, own_lane);
        var after = new RaceSight?[6];
        bool has_left = false;
        bool is_crossing_seen = rail.EndsOffCourse;
        int missed = 0;
        var home = new HashSet<int>();
        for (int frame = 0; frame < LongestRace && !(is_over && manager.IsAllMachinePowerOff()); frame++)
        {
            app.RunFrame();
            int[] came = [.. OthersAtLine(manager, own_lane, home)];
            if (!own.IsGoalRace && !rail.IsCourseOut)
            {
                (cameras.IsEnableTornadoSceneCamera() || move is { IsStandby: false } ? flight : way).Look();
                continue;
            }
            if (is_automatic && (own.IsGoalRace || !own.IsPowerOn))
                TurnToOthers(manager);
            missed += came.Count(lane => !IsSeen(manager, lane));
            RaceSight seen = after[cameras.FilmedLane] ??= new RaceSight(manager, cameras.FilmedLane);
            seen.Look();
            if (!has_left)
                is_crossing_seen |= seen is { IsOwnSeen: true, IsWheelSeen: true };
            has_left = true;
        }
        manager.OnEndRace -= End;
        manager.FinallyRace();
        cameras.ForceStopEventCamera();
        return new RaceWatch(way, flight, after, missed, is_crossing_seen, rail.EndsOffCourse);
    }

    /// <summary>Who has come to the goal since the last picture.</summary>
    private static IEnumerable<int> OthersAtLine(RaceManager manager, int own_lane, HashSet<int> home) =>
        Enumerable
            .Range(1, 5)
            .Where(lane =>
                lane != own_lane && manager.GetMachineObject(lane)?.GetComponent<MachineObject>() is { IsGoalRace: true } && home.Add(lane)
            );

    private static bool IsSeen(RaceManager manager, int lane)
    {
        var sight = new RaceSight(manager, lane);
        sight.Look();
        return sight.IsOwnSeen;
    }

    /// <summary>As the display does.</summary>
    private static void TurnToOthers(RaceManager manager)
    {
        int lane = 0;
        float distance = 0;
        for (int i = 1; i <= 5; i++)
            if (
                manager.GetRailController(i) is { IsCourseOut: false } rail
                && rail.DrawnDistance > distance
                && manager.GetMachineObject(i)?.GetComponent<MachineObject>() is { IsGoalRace: false }
            )
            {
                lane = i;
                distance = rail.DrawnDistance;
            }
        manager.ChangeTargetCamera(lane);
    }
}
