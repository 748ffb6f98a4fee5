/*
 * Turns a machine record into a finished GameObject over several frames. Begin starts a routine
 * that swaps in the visual parts, lets a MachineSettingBuilder load and attach the models, and for
 * a race also adds the special move, battery, merged meshes, physics, sounds and effects. The
 * result is handed out through an event and a callback, after which the component destroys itself.
 * BuildBudget spreads the work over frames, and Abort stops it and removes what has been made so
 * far.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Race;

/// <summary>Builds a machine for a lane or for a show: its model, merged for the race, with body, sounds and everything that moves. Goes
/// when it is done.</summary>
public sealed class MachineBuilder : Component
{
    /// <summary>
    /// Part ids that count as an empty place, so that a chosen look may fill it; another wing or
    /// cowl on the machine is kept.
    /// </summary>
    private const int NoWing = 10690000,
        NoCowl = 10590000;

    /// <summary>The model's meshes become one for each material.</summary>
    public bool WithCombined { get; set; } = true;
    public bool WithMachineSE { get; set; } = true;

    private Routine? m_build_routine;
    private MachineSettingBuilder? m_setting_builder;
    private GameObject? m_build_root;
    /// <summary>
    /// Cleared and set by the setting builder's two callbacks. It starts true, so the wait after
    /// Setup passes at once if no loading was begun.
    /// </summary>
    private bool m_is_finish_build = true;

    /// <summary>
    /// Returns false for a missing record, and on_finished is then not called. With true the result
    /// comes later, through the event and on_finished.
    /// </summary>
    public bool Begin(
        int lane_no,
        Machine? machine_data,
        bool for_race_build = true,
        long short_cut_flag_status = 0,
        int loop_se_id = 0,
        Action<int, GameObject?>? on_finished = null
    )
    {
        if (machine_data is null)
            return false;
        m_build_routine = StartRoutine(
            procedure_buildMachine(lane_no, machine_data, for_race_build, short_cut_flag_status, loop_se_id, on_finished)
        );
        return true;
    }

    public void Abort()
    {
        // The routine is stopped first so that it can't resume on nodes destroyed below. Neither
        // the event nor on_finished is raised, and the component itself stays.
        m_build_routine?.Stop();
        m_build_routine = null;
        m_setting_builder.OrNull()?.Abort();
        RaceUtility.DestroyNode(m_build_root);
        m_build_root = null;
    }

    protected override void OnDestroyed()
    {
        RaceUtility.DestroyNode(m_build_root);
        m_build_root = null;
    }

    /// <summary>A copy of the machine as it wants to look: parts chosen for their looks take the places of the real ones.</summary>
    public static Machine EditForVisualBody(Machine machine)
    {
        // The list is edited below, so the work is done on a clone and the caller's record stays
        // unchanged.
        Machine copy = machine.DeepClone()!;
        List<MachinePartsSetting> parts = copy.machinePartsSettingList;
        MachineParts? At(int position) => parts.Find(s => s.positionId == position)?.parts;
        // The looks apply just as a set: with a visual chassis but no visual body, the real parts
        // all stay.
        if (At(PositionId.VISUAL_CHASSIS) is not null && At(PositionId.VISUAL_BODY) is not null)
        {
            Replace(PositionId.CHASSIS, PositionId.VISUAL_CHASSIS);
            Replace(PositionId.BODY, PositionId.VISUAL_BODY);
            Replace(PositionId.BODY_OPTION_DRIVER, PositionId.VISUAL_BODY_OPTION_DRIVER);
            Replace(PositionId.BODY_OPTION_LED, PositionId.VISUAL_BODY_OPTION_LED);
            // An absent wing or NoWing gives way to the visual one, while a real wing stays even
            // on a visual body. The cowl follows the same rule.
            if (At(PositionId.BODY_OPTION_WING)?.partsId is null or NoWing)
                Replace(PositionId.BODY_OPTION_WING, PositionId.VISUAL_BODY_OPTION_WING);
            if (At(PositionId.BODY_OPTION_COWL)?.partsId is null or NoCowl)
                Replace(PositionId.BODY_OPTION_COWL, PositionId.VISUAL_BODY_OPTION_COWL);
        }
        // This must come after the replacements, which read their parts from these positions.
        parts.RemoveAll(static s => RaceUtility.IsVisualBodyPartsPosition(s.positionId));
        return copy;

        void Replace(int position, int visual_position)
        {
            // The real part goes even when there is no look for it: a visual body without a visual
            // driver ends up with no driver.
            MachineParts? look = At(visual_position);
            parts.RemoveAll(s => s.positionId == position);
            if (look is not null)
                parts.Add(new MachinePartsSetting { positionId = position, parts = look });
        }
    }

    private IEnumerator procedure_buildMachine(
        int lane_no,
        Machine machine_data,
        bool for_race_build,
        long short_cut_flag_status,
        int loop_se_id,
        Action<int, GameObject?>? on_finished
    )
    {
        // The first wait holds for show builds too; the later waits on the budget are for race
        // builds.
        while (BuildBudget.IsSpent)
            yield return null;
        Machine machine = EditForVisualBody(machine_data);
        m_setting_builder = MachineSettingBuilder.CreateBuilder(
            is_setting_only: false,
            _ => m_is_finish_build = false,
            _ => m_is_finish_build = true
        );
        GameObject result = m_setting_builder.GameObject;
        if (m_build_root == null)
            m_build_root = new GameObject("BuildRoot");
        // Out of everybody's sight until it is whole.
        m_build_root.Transform.Position = new Vector3(100, 0, 0);
        result.Transform.SetParent(m_build_root.Transform, keepWorldPlacement: false);
        m_setting_builder.Setup(
            new MachineSetting
            {
                machineId = machine.machineId,
                name = machine.name,
                machinePartsSettingList = machine.machinePartsSettingList,
            },
            is_setting_only: false
        );
        // The setting builder must have finished in either case; a race build then also waits for
        // budget.
        while (!m_is_finish_build || for_race_build && BuildBudget.IsSpent)
            yield return null;

        // These answers are fetched now because the setting builder is given up further down,
        // while sounds and effects still need them.
        GameObject? chassis = m_setting_builder.GetChassisObject().OrNull();
        bool has_roller = m_setting_builder.HasRollerModel();
        bool has_massdamper = m_setting_builder.HasMassDamperModel();
        RaceUtility.SetBodyCulling(for_race_build);
        GameObject root = result;
        var colliders = new List<GameObject>();
        if (for_race_build)
        {
            // From here root is either the machine itself or the holder that spins; merged meshes
            // and lasers go below it so that they turn along.
            root = AttachSpecialMove(result, chassis, short_cut_flag_status);
            if (chassis?.GetComponent<ChassisPartsController>() is { } controller)
            {
                // The cells must be there before Combine, or they would be left out of the merged
                // mesh.
                controller.SetVisibleBattery(true);
                while (!controller.IsFinishedAttachRequest)
                    yield return null;
            }
            // A race build returns to the origin before merging, while a show build keeps its root
            // at X 100.
            m_build_root.Transform.Position = Vector3.Zero;
            if (chassis is not null)
            {
                // The exchange comes before the merge, which takes the meshes as it finds them.
                LowDetailMesh.ExchangeBelow(chassis);
                if (WithCombined)
                    Combine(chassis, root, colliders);
            }
            Rigidbody body = result.AddComponent<Rigidbody>();
            body.UsesGravity = false;
            body.IsInterpolated = true;
            result.AddComponent<BoxCollider>();
        }
        while (for_race_build && BuildBudget.IsSpent)
            yield return null;
        // The models stay: only the editing ends.
        m_setting_builder.Detach();
        m_setting_builder = null;
        result.AddComponent<MachineShadow>();
        MachineObject machine_object = result.AddComponent<MachineObject>();
        machine_object.Initialize();
        if (for_race_build)
        {
            // CreateSESettings also adds the tyre meshes to colliders, so it has to run before the
            // list is copied for MachineColliderForCourseOut.
            if (WithMachineSE)
                machine_object.SetSESettings(CreateSESettings(result, loop_se_id, has_roller, has_massdamper, colliders));
            if (chassis is not null && RaceUtility.IsEnableEffect())
                LaserEffectController.Instantiate(
                    root.Transform,
                    lane_no,
                    chassis.GetComponentsInChildren<LaserPartsRenderer>(includeInactive: true),
                    chassis.GetComponentsInChildren<LaserEffectColorTag>(includeInactive: true)
                );
            machine_object.SetupAnimController();
            result.AddComponent<MachineColliderForCourseOut>().Initialize([.. colliders]);
        }
        result.GetComponentInChildren<TornadoController>()?.LoadAsset();
        machine_object.Ready(false);
        // A race machine is handed over inactive, and its receiver has to switch it on.
        if (for_race_build)
            result.SetActive(false);
        m_build_routine = null;
        // OnDestroyed takes down BuildRoot with everything below it, so a receiver must move the
        // machine to another parent while it handles the event or callback.
        new BuildEventArgs_Machine(lane_no, result).Send(GameObject);
        on_finished?.Invoke(lane_no, result);
        Destroy(this);
    }

    /// <summary>A node that can be spun as a whole, for lanes whose record holds a special move.</summary>
    private static GameObject AttachSpecialMove(GameObject result, GameObject? chassis, long short_cut_flag_status)
    {
        // Without matching record data, or if the template can't be loaded, the machine itself
        // serves as root and the chassis stays where it is.
        if (
            ResourceUtility.GetSpecialMoveData(short_cut_flag_status)?.AttachComponent != AttachComponent.TornadoController
            || App.Current.Assets.TryLoad<GameObject>("Race/Rail/tornado/TornadoController") is not { } template
        )
            return result;
        var holder = new GameObject("SpecialMove");
        holder.Transform.SetParent(result.Transform, keepWorldPlacement: false);
        Instantiate(template, holder.Transform);
        chassis?.Transform.SetParent(holder.Transform);
        return holder;
    }

    private static void Combine(GameObject chassis, GameObject root, List<GameObject> colliders)
    {
        // Dampers take their race pose before the merge, which would otherwise freeze the old one
        // into the mesh.
        foreach (BodyDamperParts damper in chassis.GetComponentsInChildren<BodyDamperParts>(includeInactive: true))
            damper.AdjustForRace();
        BodyPartsController? body = chassis.GetComponentInChildren<BodyPartsController>(includeInactive: true);
        // A body on springs moves by itself; after a crash the machine may lie on it.
        if (body?.GetComponentInParent<BodyDamperParts>() is not null && body.GetComponentInChildren<MeshFilter>() is { } shell)
            colliders.Add(shell.GameObject);
        using var combiner = new MeshCombinerBuilder();
        combiner.Begin(is_static: false, NotCombinedObject.TAG, 0);
        combiner.Register(chassis);
        if (combiner.End() is not { } combined)
            return;
        // Material properties sit on the renderer and not in the mesh, so the merged renderer that
        // uses the body's material has to be given them again.
        if (
            body?.GetMaterialName() is { } name
            && combined.GetComponentsInChildren<Renderer>().FirstOrDefault(r => r.Material.OrNull()?.Name == name) is { } painted
        )
            painted.Properties = body.GetBodyMaterialProperties();
        combined.Transform.SetParent(root.Transform);
        colliders.AddRange(combined.GetComponentsInChildren<MeshFilter>().Select(static f => f.GameObject));
    }

    private static MachineSEController.Settings CreateSESettings(
        GameObject result,
        int loop_se_id,
        bool has_roller,
        bool has_massdamper,
        List<GameObject> colliders
    )
    {
        var settings = new MachineSEController.Settings { m_has_roller = has_roller, m_has_massdamper = has_massdamper };
        settings.ResetDriveSE(loop_se_id);
        // A missing motor counts as 0, so the result is then MinimumRPM; a motor slower than that
        // is raised to it.
        settings.m_motor_rpm = Math.Max(
            MachineSEController.Settings.MinimumRPM,
            result.GetComponentInChildren<MotorData>(includeInactive: true)?.MotorRPM ?? 0
        );
        foreach (TireMaterialData tire in result.GetComponentsInChildren<TireMaterialData>(includeInactive: true))
        {
            // The highest material value wins: tyres with values 1 and 3 give 3.
            settings.m_tire_material = Math.Max(settings.m_tire_material, (int)tire.Material);
            // The mesh of a tyre lies below its data.
            colliders.AddRange(tire.GetComponentsInChildren<MeshFilter>().Select(static f => f.GameObject));
        }
        return settings;
    }
}
