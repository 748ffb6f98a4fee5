/*
 * Keeps one machine builder standing in a garage stage and lets menu screens rebuild, turn,
 * photograph and clear it. ChangeMachineSetting creates the builder on first use and reuses it
 * until ClearMachine. A build reports through OnBeginBuild and OnFinishBuild, which keep the
 * waiting flag and hand the result to a stored callback. Turning is either set directly or runs
 * towards a stored target: SetRotation or SetYaw picks it, repeated UpdateRotation calls approach
 * it and FinishRotation jumps to it.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The one 3-D machine behind the menus: built from a setting, turned for the screens that work on it, photographed.</summary>
[SceneBehaviour]
public sealed partial class ModelMachine : Component
{
    public enum FacadeType
    {
        ModelMachine,
        Num,
    }

    private const string NOT_MEASURED = "ExcludeHierarchicalAABB";
    private const float DEFAULT_SPEED = 2;

    private PreviewStage m_stage = null!;
    private SceneObject m_scene_object = null!;
    private Camera? m_camera;

    /// <summary>By position of the tune-up screens: x, y and z of each pattern in a row.</summary>
    [SceneData]
    private float[] m_target_rotations = [];

    /// <summary>
    /// Indexed by tune-up position, each entry names a triple in m_target_rotations: pattern 2
    /// takes the floats at 6, 7 and 8.
    /// </summary>
    [SceneData]
    private int[] m_rotation_patterns = [];

    private bool m_flag_wait_build_machine;
    private Action<GameObject?>? m_on_finished_build_machine;
    private Vector3 m_tuneup_camera_lookat_rotation;

    public MachineSettingBuilder? SettingBuilder { get; private set; }
    public Camera? Camera => m_camera;
    /// <summary>
    /// A divisor, so larger values turn the machine more slowly; 1 reaches the target in a single
    /// UpdateRotation.
    /// </summary>
    public float TuneupMoveSpeed { get; set; } = DEFAULT_SPEED;
    /// <summary>
    /// True also while the builder itself is building, so setting it to false doesn't hide a
    /// running build.
    /// </summary>
    public bool FlagWaitBuildMachine
    {
        get => m_flag_wait_build_machine || SettingBuilder.OrNull()?.IsBuilding == true;
        set => m_flag_wait_build_machine = value;
    }

    public static SceneRequest? AddScene() => SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.MenuMachineModel);

    public static ModelMachine? GetFacade(FacadeType type = FacadeType.ModelMachine) =>
        type == FacadeType.ModelMachine ? SceneStock.GetSceneObject(SceneID.MenuMachineModel)?.FindFacade<ModelMachine>() : null;

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene_obj, object?[] arg) => m_scene_object = scene_obj;

    protected override void OnCreated()
    {
        m_stage = PreviewStage.MakeGarage();
        m_stage.Transform.Position = m_place;
        m_camera = m_stage.Camera;
        m_camera.BeforeDrawing += Mirror;
    }

    /// <summary>
    /// The builder hangs below the stage, so the machine is cleared and its pending callback
    /// dropped before the stage goes.
    /// </summary>
    protected override void OnDestroyed()
    {
        ClearMachine();
        m_stage.Destroy();
    }

    /// <summary>A build that is overtaken by the next never calls back.</summary>
    public bool ChangeMachineSetting(
        MachineSetting? machine_data,
        bool flag_setting_only,
        Action<GameObject?>? on_finished,
        bool with_machine_shadow
    )
    {
        // No setting means no machine: a callback still waiting for a running build is dropped,
        // and the new one is told null at once.
        if (machine_data is null)
        {
            ClearMachine();
            on_finished?.Invoke(null);
            return false;
        }
        PreviewStage.TakeLoader(m_scene_object);
        if (SettingBuilder == null)
        {
            // A new builder gets its handlers here. They take themselves off when they fire, which
            // is why a reused builder needs them added again below.
            SettingBuilder = MachineSettingBuilder.CreateBuilder(is_setting_only: false, OnBeginBuild, OnFinishBuild);
            SettingBuilder.Transform.SetParent(m_stage.Transform, keepWorldPlacement: false);
        }
        else
        {
            if (SettingBuilder!.IsBuilding)
                SettingBuilder.StopBuild(); // what stands there stays until the next one is ready
            // A build that was stopped halfway may have left handlers attached. Adding them again
            // without this would make them fire twice for one build.
            StopListening();
            m_flag_wait_build_machine = false;
            SettingBuilder.OnBeginBuild += OnBeginBuild;
            SettingBuilder.OnFinishBuild += OnFinishBuild;
        }
        m_on_finished_build_machine = on_finished;
        if (with_machine_shadow)
            SettingBuilder.OnFinishBuild += ShowShadow;
        // The builder gets a copy, so whatever it does to its setting doesn't reach the caller's
        // object. The callback and handlers are in place before this call, ready for whenever the
        // build reports.
        SettingBuilder.Setup(machine_data.DeepClone(), flag_setting_only);
        m_camera.OrNull()?.GameObject.SetActive(true);
        return true;
    }

    private void OnBeginBuild(GameObject _)
    {
        SettingBuilder!.OnBeginBuild -= OnBeginBuild;
        m_flag_wait_build_machine = true;
    }

    /// <summary>
    /// The stored callback is emptied before it is invoked. It may therefore start another
    /// ChangeMachineSetting, whose own callback would otherwise be wiped here.
    /// </summary>
    private void OnFinishBuild(GameObject built)
    {
        SettingBuilder!.OnFinishBuild -= OnFinishBuild;
        m_flag_wait_build_machine = false;
        Action<GameObject?>? told = m_on_finished_build_machine;
        m_on_finished_build_machine = null;
        told.SafeInvoke(built);
    }

    private void ShowShadow(GameObject _)
    {
        SettingBuilder!.OnFinishBuild -= ShowShadow;
        SettingBuilder.SetVisibleShadowForPreview(is_visible: true, with_adjust_position: true);
    }

    /// <summary>
    /// Removing a handler that isn't attached does nothing, so this can be called at any stage of a
    /// build.
    /// </summary>
    private void StopListening()
    {
        if (SettingBuilder is not { } builder)
            return;
        builder.OnBeginBuild -= OnBeginBuild;
        builder.OnFinishBuild -= OnFinishBuild;
        builder.OnFinishBuild -= ShowShadow;
    }

    /// <summary>
    /// Abort comes first because it needs the builder to stop it and to take the handlers off.
    /// </summary>
    public bool ClearMachine()
    {
        Abort();
        Destroy(SettingBuilder.OrNull()?.GameObject);
        SettingBuilder = null;
        return true;
    }

    /// <summary>
    /// Drops the waiting callback without calling it. When nothing is being built it leaves
    /// everything as it is.
    /// </summary>
    public void Abort()
    {
        if (!FlagWaitBuildMachine)
            return;
        SettingBuilder.OrNull()?.Abort();
        StopListening();
        m_on_finished_build_machine = null;
        m_flag_wait_build_machine = false;
    }

    /// <param name="flag_earth">Its lowest point rests on the ground.</param>
    public void SetupMachinePosition(bool flag_earth)
    {
        if (SettingBuilder.OrNull()?.GetChassisObject() is not { } chassis)
            return;
        float y = flag_earth
            ? chassis.Transform.LocalPosition.Y - HierarchicalAABB.CalculateBoundVolume(chassis, is_world: true, NOT_MEASURED).Min.Y
            : 0;
        chassis.Transform.LocalPosition = new Vector3(0, y, 0);
    }

    public Sprite? CreateThumbnail(int width, int height)
    {
        if (!m_camera.IsAlive() || SettingBuilder.OrNull()?.GetChassisObject() is not { } chassis)
            return null;
        Bounds bounds = HierarchicalAABB.CalculateBoundVolume(chassis, is_world: true, NOT_MEASURED);
        Color room = m_camera.BackgroundColor;
        // A clear background leaves only the machine in the picture. The room's colour is put back
        // before the result is looked at, so a capture that returns null restores it too.
        m_camera.BackgroundColor = Color.Clear;
        Texture? picture = ObjectSnapshot.CaptureThumbnail(
            chassis,
            bounds,
            m_camera,
            Vector3.Zero,
            ObjectSnapshot.GetDefaultThumnailLayer(),
            width,
            height,
            is_alpha_adjusted: false
        );
        m_camera.BackgroundColor = room;
        return picture is null ? null : new Sprite(picture);
    }

    // Turning

    public void SetRotateYSettingBuilder(float x, float y, float z)
    {
        if (SettingBuilder.IsAlive())
            SettingBuilder.Transform.LocalAngles = new Vector3(x, y, z);
    }

    public void RotateYSettingBuilder(float dx, float dy, float dz)
    {
        if (SettingBuilder.IsAlive())
            SettingBuilder.Transform.LocalAngles = SettingBuilder.Transform.Angles + new Vector3(dx, dy, dz);
    }

    /// <summary>
    /// The names follow the drag, not the axes: x turns the machine about the vertical axis and y
    /// tilts it about the X axis. The right-hand turn applies first, so the tilt keeps its axis
    /// however far the machine has been turned.
    /// </summary>
    public void SetRotateionXY(float rotation_angle_x, float rotation_angle_y)
    {
        if (SettingBuilder.IsAlive())
            SettingBuilder.Transform.LocalRotation =
                Rotations.FromAngles(new Vector3(rotation_angle_y, 0, 0)) * Rotations.FromAngles(new Vector3(0, rotation_angle_x, 0));
    }

    /// <summary>The side on which a position is seen best; the machine turns there by and by.</summary>
    public void SetRotation(int position_id)
    {
        int index = MenuUtility.ConvertPostionIdToTuneUpPositionIndex(position_id);
        // The cast makes a negative index huge, so one comparison catches both ends. An unknown
        // position, or a pattern whose triple runs past the array, leaves the former target in
        // place.
        if ((uint)index >= (uint)m_rotation_patterns.Length || m_rotation_patterns[index] * 3 + 2 >= m_target_rotations.Length)
            return;
        int at = m_rotation_patterns[index] * 3;
        m_tuneup_camera_lookat_rotation = new Vector3(m_target_rotations[at], m_target_rotations[at + 1], m_target_rotations[at + 2]);
    }

    /// <summary>The same for a side that no position stands for.</summary>
    public void SetYaw(float degrees) => m_tuneup_camera_lookat_rotation = new Vector3(0, degrees, 0);

    public void UpdateRotation()
    {
        if (!SettingBuilder.IsAlive())
            return;
        // Each call covers a share of what is left: with speed 2, a target 90 degrees away is
        // approached by 45, then 22.5, then 11.25. The steps shrink without quite arriving, which
        // FinishRotation makes up for.
        Vector3 step = (m_tuneup_camera_lookat_rotation - SettingBuilder.Transform.Angles) / TuneupMoveSpeed;
        RotateYSettingBuilder(step.X, step.Y, step.Z);
    }

    public void FinishRotation()
    {
        if (SettingBuilder.IsAlive())
            SettingBuilder.Transform.LocalAngles = m_tuneup_camera_lookat_rotation;
    }

    // Cutting windows into the body

    public void SetupCameraEffectComponent()
    {
        if (m_camera.IsAlive())
            DepthEffectComponent.Setup(m_camera, is_fill_mode: true, effect_index: 0);
        SettingBuilder.OrNull()?.BeginLighteningEffectMode();
    }

    public void RefreshCameraEffectComponent() => SettingBuilder.OrNull()?.RefreshLighteningEffectMode();

    public void TeardownCameraEffectComponent()
    {
        SettingBuilder.OrNull()?.EndLighteningEffectMode();
        if (m_camera.IsAlive())
            DepthEffectComponent.Teardown(m_camera);
    }
}
