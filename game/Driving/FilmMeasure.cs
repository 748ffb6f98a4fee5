using System.Globalization;
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Racing;

namespace Tavrin.Game.Driving;

/// <summary>Counts what a view shows of races, frame by frame, without drawing.</summary>
public sealed class FilmMeasure(App app, string view, int[] courses, int[] seeds)
{
        public int Run()
    {
        app.Start();
        app.Clock.TargetFrameRate = 60;
        RaceAssetBundleAdapter.IsDirectResources = true;
        RaceManager manager = RaceDirector.Create();
        bool built = false, ended = false;
        manager.OnFinishedBuildRaceData += () => built = true;
        manager.OnEndRace += _ => ended = true;
        Console.WriteLine("course\tseed\tframes\town%\trival%\tnear%\twidth10\twidth50\twidth90\thidden%\tlongestHidden\tcuts\tshortest\tmedian\tlongest\tlineSeen\toff course");
        foreach (int course in courses)
            foreach (int seed in seeds)
            {
                built = ended = false;
                ComputedRace race = ExampleRace.Run(course, (ulong)seed, ["A", "B", "D", "E", "F"]);
                manager.LoadCourseAndRace(race.Record, 0, race.OwnLane, true);
                while (!built) app.RunFrame();
                for (int i = 0; i < 5; i++) app.RunFrame();
                manager.RestoreForReplay();
                manager.ReadyRace();
                manager.SetupOfFinal();
                manager.ChangeStartSceneCamera(race.OwnLane);
                if (view == "side") manager.ChangeTargetCamera(race.OwnLane); else manager.ChangeTargetChaseCamera(race.OwnLane);
                manager.StartRace();
                Count(manager, race, course, seed, () => ended);
                manager.FinallyRace();
            }
        return 0;
    }

    private void Count(RaceManager manager, ComputedRace race, int course, int seed, Func<bool> is_over)
    {
        Camera eye = manager.GetMainCamera()!;
        RailController rail = manager.GetRailController(race.OwnLane)!;
        MachineObject own = manager.GetMachineObject(race.OwnLane)!.GetComponent<MachineObject>()!;
        int[] lanes = [.. race.Record.raceRecordList.Select(r => r.startLane).Where(l => l != race.OwnLane)];
        int frames = 0, seen = 0, rival = 0, near = 0, near_of = 0, hidden = 0, blind = 0, worst = 0, after = 0;
        List<float> widths = [];
        List<float> shots = [];
                double since = app.Clock.UnscaledTime;
        Vector3 last = default; Vector3 way = default; Vector3 last_own = default;
        string crossing = "-"; bool goal = false;
        int out_lane = race.Record.raceRecordList.Find(r => r.startLane == race.OwnLane)!.sectionRecordList[^1].status is var s && RaceUtility.IsCourseOut(s) ? 1 : 0;
        for (int frame = 0; frame < 9000 && after < 60; frame++)
        {
            app.RunFrame();
            bool crossed = own.IsGoalRace;
            if (crossed || is_over() || rail.IsCourseOut) after++;
            Transform at = eye.Transform;
            Vector3 step = (at.Position - last) - (own.Transform.Position - last_own);
            if (frame > 0 && (step.Length() > 0.22f || Vector3.Dot(way, at.Forward) < 0.90f)) { shots.Add((float)(app.Clock.UnscaledTime - since)); since = app.Clock.UnscaledTime; }
            (last, way, last_own) = (at.Position, at.Forward, own.Transform.Position);
            frames++;
            (bool is_in, float width, int blocked) = Look(eye, own);
            if (is_in) { seen++; widths.Add(width); }
            bool is_hidden = !is_in || blocked >= 3;
            if (is_hidden) { hidden++; worst = Math.Max(worst, ++blind); } else blind = 0;
            bool any = false, any_near = false, close = false;
            foreach (int lane in lanes)
            {
                if (manager.GetMachineObject(lane)?.GetComponent<MachineObject>() is not { } other || !other.GameObject.ActiveInHierarchy) continue;
                (bool in_picture, float size, int behind) = Look(eye, other);
                bool visible = in_picture && size > 0.05f && behind < 4;
                float away = Vector3.Distance(other.Transform.Position, own.Transform.Position);
                any |= visible;
                if (away < 1.0f) { close = true; any_near |= visible; }
            }
            if (any) rival++;
            if (close) { near_of++; if (any_near) near++; }
            if (crossed && !goal) { goal = true; crossing = is_in && blocked < 3 ? "yes" : "no"; }
        }
        shots.Add((float)(app.Clock.UnscaledTime - since));
        shots.Sort(); widths.Sort();
        float W(float share) => widths.Count == 0 ? 0 : widths[(int)((widths.Count - 1) * share)] * 100;
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{course}\t{seed}\t{frames}\t{100f * seen / frames:0.0}\t{100f * rival / frames:0}\t{(near_of > 0 ? 100f * near / near_of : -1):0}\t{W(.1f):0}\t{W(.5f):0}\t{W(.9f):0}\t{100f * hidden / frames:0.0}\t{worst}\t{shots.Count - 1}\t{shots[0]:0.00}\t{shots[shots.Count / 2]:0.00}\t{shots[^1]:0.00}\t{crossing}\t{out_lane}"));
    }

    /// <summary>Whether its middle is in the picture, how much of the picture's width it takes, and how many of five points are covered.</summary>
    private (bool is_in, float width, int blocked) Look(Camera eye, MachineObject machine)
    {
        Transform at = machine.Transform;
        Vector3 middle = eye.WorldToViewport(at.Position + at.Up * 0.02f);
        if (middle.Z <= 0 || middle.X is < 0.02f or > 0.98f || middle.Y is < 0.02f or > 0.98f) return (false, 0, 5);
        float left = 1, right = 0;
        int blocked = 0;
        Vector3[] points = [new(0, .04f, 0), new(-.036f, .03f, .04f), new(.036f, .03f, .04f), new(-.036f, .03f, -.04f), new(.036f, .03f, -.04f)];
        foreach (float x in (float[])[-.05f, .05f])
            foreach (float z in (float[])[-.076f, .076f])
            {
                Vector3 p = eye.WorldToViewport(at.TransformPoint(new Vector3(x, .02f, z)));
                (left, right) = (Math.Min(left, p.X), Math.Max(right, p.X));
            }
        foreach (Vector3 point in points)
        {
            Vector3 target = at.TransformPoint(point), way = target - eye.Transform.Position;
            float away = way.Length();
            if (app.Physics.Raycast(eye.Transform.Position, way / away, out _, away - 0.012f, RaceLayer.BGCollideMask | RaceLayer.ThingsMask, hitTriggers: true, ignore: machine.GetComponent<Rigidbody>())) blocked++;
        }
        return (true, right - left, blocked);
    }
}
