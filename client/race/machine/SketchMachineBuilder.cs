/*
 * Builds one machine over several frames and then removes itself, so one component serves one
 * build. Begin starts the Build routine, which loads the parts in order and lets Hang attach them
 * to parts already made. The models dictionary, local to that routine, carries the finished parts
 * from one step to the next. MakeReady then adds physics, sound and animation to the root, after
 * which the result goes out as an event and through the callback.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Race;

/// <summary>
/// Hangs the parts of a machine together and makes it ready for a race. A first form, without colours, adjusters and merging:
/// this file goes when the real builder lands.
/// </summary>
public sealed class MachineBuilder : Component
{
    /// <summary>
    /// Maps a position to its parent's position and to the nodes on that parent for the left and
    /// right piece. An empty right name means a single part, and an empty left name hangs the part
    /// on the parent itself, as for the body. Tyres name the same node twice because each side has
    /// its own wheel as parent.
    /// </summary>
    private static readonly Dictionary<int, (int parent, string left, string right)> s_places = new()
    {
        [PositionId.BODY] = (1, "", ""), [PositionId.MOTOR] = (1, "pos_motor", ""),
        [PositionId.FRONT_PLATE] = (1, "pos_plate", ""), [PositionId.SIDE_PLATE] = (1, "pos_plate_s", ""), [PositionId.REAR_PLATE] = (1, "pos_plate_r", ""),
        [PositionId.FRONT_WHEEL] = (1, "pos_wheel_fl", "pos_wheel_fr"), [PositionId.REAR_WHEEL] = (1, "pos_wheel_rl", "pos_wheel_rr"),
        [PositionId.FRONT_TIRE] = (20, "pos_tire", "pos_tire"), [PositionId.REAR_TIRE] = (21, "pos_tire", "pos_tire"),
        [PositionId.BODY_OPTION_WING] = (2, "pos_wing", ""), [PositionId.BODY_OPTION_COWL] = (2, "pos_cowl", ""),
        [PositionId.FRONT_ROLLER_BOTTOM] = (50, "pos_roller_fl", "pos_roller_fr"), [PositionId.REAR_ROLLER_MIDDLE] = (52, "pos_roller_rl", "pos_roller_rr"),
        [PositionId.SIDE_MASSDAMPER] = (51, "pos_massdamper_sl", "pos_massdamper_sr"),
    };

    /// <summary>
    /// True means that the build was started, not that the machine stands. Without machine data
    /// nothing starts, and on_finished is not called.
    /// </summary>
    public bool Begin(int lane_no, Machine? machine_data, bool for_race_build, long short_cut_flag_status, int loop_se_id, Action<int, GameObject?>? on_finished)
    {
        if (machine_data is null) return false;
        StartRoutine(Build(lane_no, machine_data, for_race_build, loop_se_id, on_finished));
        return true;
    }

    private IEnumerator Build(int lane_no, Machine machine, bool for_race_build, int loop_se_id, Action<int, GameObject?>? on_finished)
    {
        var root = new GameObject("Machine" + lane_no);
        root.Transform.SetParent(Transform, keepWorldPlacement: false);
        var models = new Dictionary<int, GameObject?[]>();
        // Parents must be built before what hangs on them, because Hang looks them up in models.
        // Positions 22, 23 and those from 120 up are moved behind the rest: 22 sorts as 1022,
        // after wheel 20, and 151 as 1151, after plate 50.
        foreach (MachinePartsSetting setting in machine.machinePartsSettingList.OrderBy(static s => s.positionId is 22 or 23 or >= 120 ? 1000 + s.positionId : s.positionId))
        {
            int position = setting.positionId;
            // Positions without a place in the table are left out, except the chassis, which hangs
            // on the root and needs no entry.
            if (position != PositionId.CHASSIS && !s_places.ContainsKey(position) || setting.parts is null) continue;
            var made = new GameObject?[2];
            bool is_pair = position != PositionId.CHASSIS && s_places[position].right.Length > 0;
            for (int side = 0; side < (is_pair ? 2 : 1); side++)
            {
                RaceUtility.DecomposeID(setting.parts.partsId, out _, out int type, out int model, out int variation);
                // A refused request leaves this side null and the build goes on without it. Loads
                // run one after another, since the routine waits for each before asking for the
                // next.
                if (RaceAssetBundleAdapter.RequestLoad(ResourceUtility.PartsBundleName, $"{type:D2}/{model:D3}/{variation:D2}{RaceAssetBundleAdapter.TemplateEnding}", null, null) is not { } load) continue;
                while (!load.HasDone) yield return null;
                made[side] = load.Result as GameObject;
                if (made[side] is { } part) Hang(part, position, side, models, root);
            }
            // Stored even if both sides are null; children of such a part then end up on the root.
            // If a position occurs twice, later children hang on the last one.
            models[position] = made;
        }
        // With no part attached the root would have nothing to draw, so it gets a plain box.
        if (root.Transform.ChildCount == 0) AddBox(root);
        // Must come before the event and the callback, so that their receivers get a root that
        // already has its components.
        MakeReady(root, for_race_build, loop_se_id);
        new BuildEventArgs_Machine(lane_no, root).Send(GameObject);
        on_finished?.Invoke(lane_no, root);
        Destroy(this);
    }

    private static void Hang(GameObject part, int position, int side, Dictionary<int, GameObject?[]> models, GameObject root)
    {
        Transform parent = root.Transform;
        if (position != PositionId.CHASSIS)
        {
            (int above, string left, string right) = s_places[position];
            // Prefers the parent on the same side, so a right tyre goes to the right wheel. A
            // single parent has nothing in slot 1, so a right front roller falls back to slot 0,
            // the one front plate, and finds pos_roller_fr there.
            GameObject? holder = models.GetValueOrDefault(above) is { } found ? found[side] ?? found[0] : null;
            string name = side == 0 ? left : right;
            // A missing parent or node is no error: the part then hangs directly on the root.
            parent = (name.Length == 0 ? holder?.Transform : holder?.FindFirstChild(name)?.Transform) ?? root.Transform;
        }
        part.Transform.SetParent(parent, keepWorldPlacement: false);
        // The right wheel is the left model mirrored along X. Its tyre hangs below it and inherits
        // the mirroring, so tyres must not be flipped here again.
        if (side == 1 && position is PositionId.FRONT_WHEEL or PositionId.REAR_WHEEL) part.Transform.LocalScale = new Vector3(-1, 1, 1);
    }

    private static void AddBox(GameObject root)
    {
        var mesh = new Mesh { Name = "box" };
        // Half sizes: the box measures 0.094 by 0.04 by 0.15. Its centre is raised by 0.02 +
        // 0.004, so the underside sits at 0.004 above the root.
        Vector3 h = new(0.047f, 0.02f, 0.075f);
        var positions = new List<Vector3>();
        var normals = new List<Vector3>();
        for (int axis = 0; axis < 3; axis++)
            for (int sign = -1; sign <= 1; sign += 2)
            {
                // Since b is the cross product of n and a, it turns round together with n, which
                // keeps the winding the same relative to the normal on opposite faces. Corners are
                // not shared between faces, so each face has its own flat normal, giving 24
                // vertices.
                Vector3 n = Unit(axis) * sign, a = Unit((axis + 1) % 3), b = Vector3.Cross(n, a);
                foreach ((float u, float v) in new[] { (-1f, -1f), (-1f, 1f), (1f, 1f), (1f, -1f) }) { positions.Add((n + a * u + b * v) * h + new Vector3(0, h.Y + 0.004f, 0)); normals.Add(n); }
            }
        (mesh.Positions, mesh.Normals, mesh.Uvs) = ([.. positions], [.. normals], new Vector2[24]);
        // Two triangles for each group of four corners; face 2 yields 8, 9, 10 and 8, 10, 11.
        mesh.Indices = [.. Enumerable.Range(0, 6).SelectMany(static f => new[] { f * 4, f * 4 + 1, f * 4 + 2, f * 4, f * 4 + 2, f * 4 + 3 })];
        var node = new GameObject("box");
        node.Transform.SetParent(root.Transform, keepWorldPlacement: false);
        node.AddComponent<MeshFilter>().Mesh = mesh;
        node.AddComponent<MeshRenderer>().Material = new Material("Lit") { Name = "box", Color = Color.Parse("E8261C") };

        static Vector3 Unit(int axis) => axis == 0 ? Vector3.UnitX : axis == 1 ? Vector3.UnitY : Vector3.UnitZ;
    }

    private static void MakeReady(GameObject root, bool for_race_build, int loop_se_id)
    {
        var body = root.AddComponent<Rigidbody>();
        (body.UsesGravity, body.IsInterpolated, body.Mass) = (false, true, 0.17f);
        root.AddComponent<BoxCollider>();
        root.AddComponent<MachineShadow>();
        var machine = root.AddComponent<MachineObject>();
        machine.Initialize();
        var sounds = new MachineSEController.Settings();
        sounds.ResetDriveSE(loop_se_id);
        machine.SetSESettings(sounds);
        machine.SetupAnimController();
        root.AddComponent<MachineColliderForCourseOut>();
        machine.Ready(false);
        // Switched off last, once the components are added and the setup calls have run. Whoever
        // asked for a race build has to activate the root; until then CameraController does not
        // follow it.
        if (for_race_build) root.SetActive(false);
    }
}
