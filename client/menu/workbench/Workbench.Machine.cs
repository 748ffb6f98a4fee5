/*
 * Shows a turning machine whose body can be changed with two buttons. SetUpMachine prepares the
 * assets, stage, light and camera, and has to run before anything is built. The buttons only move
 * m_body; TurnMachine, called on each update, sees that it differs from m_built and starts a
 * build. While m_is_building is set no second build starts, so after several quick clicks only the
 * body chosen last is built next.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

public sealed partial class Workbench
{
    /// <summary>
    /// Left out of s_machine because BuildMachine appends this position with the chosen body.
    /// </summary>
    private const int BODY_POSITION = 2;
    private const float TURN_DEGREES = 40;

    /// <summary>Position and part: a first machine of the catalogue.</summary>
    private static readonly (int position, int part)[] s_machine =
    [
        (1, 12000100),
        (3, 13100100),
        (10, 13400100),
        (20, 14000100),
        (21, 14100100),
        (22, 14200100),
        (23, 14300100),
        (50, 15000100),
        (52, 15200100),
        (150, 15300100),
        (154, 15300100),
    ];
    private static readonly (int part, string name)[] s_bodies =
    [
        (10202700, "Splinter"),
        (10201200, "Pebble"),
        (10202200, "Flounder"),
        (10213000, "Bollard"),
    ];

    [SceneData]
    private RenderTextureController m_machine_view = null!;

    [SceneData]
    private Label m_text_machine = null!;
    private GameObject? m_machine;
    private Transform m_stage = null!;
    /// <summary>
    /// Starting at -1, it differs from every body index, so the first update after setup builds a
    /// machine.
    /// </summary>
    private int m_body,
        m_built = -1;
    private bool m_is_building;

    private void SetUpMachine(SceneObject scene)
    {
        RaceAssetBundleAdapter.InitialSetup(scene);
        // Opened by itself, the scene finds all parts in the resources.
        RaceAssetBundleAdapter.IsDirectResources = App.Current.Assets.Exists("Parts/Data/BodyOffsetData");
        m_stage = new GameObject("stage").Transform;
        Light light = new GameObject("light").AddComponent<Light>();
        light.Transform.Rotation = Rotations.Look(new Vector3(-0.35f, -0.9f, 0.25f), Vector3.UnitY);
        light.Transform.SetParent(m_stage);
        Camera camera = new GameObject("camera").AddComponent<Camera>();
        camera.Transform.SetParent(m_stage);
        camera.Transform.Position = new Vector3(0, 0.13f, -0.3f);
        camera.Transform.LookAt(new Vector3(0, 0.02f, 0));
        camera.FieldOfView = 32;
        camera.BackgroundColor = Color.Clear;
        camera.Depth = -20;
        m_machine_view.SetTargetCamera(camera);
    }

    /// <summary>
    /// Adding Length - 1 instead of subtracting 1 keeps the remainder from going negative: with
    /// four bodies, 0 becomes 3 % 4 = 3.
    /// </summary>
    public void OnClickedButtonPreviousBody() => m_body = (m_body + s_bodies.Length - 1) % s_bodies.Length;

    public void OnClickedButtonNextBody() => m_body = (m_body + 1) % s_bodies.Length;

    private void TurnMachine()
    {
        if (m_stage is null)
            return;
        if (m_built != m_body && !m_is_building)
            BuildMachine();
        // The remainder is taken before the cast, so the float stays small: at Time 10, 400 % 360
        // gives 40 degrees.
        if (m_machine.IsAlive())
            m_machine.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(
                Vector3.UnitY,
                (float)(App.Current.Clock.Time * TURN_DEGREES % 360) * MathF.PI / 180
            );
    }

    private void BuildMachine()
    {
        m_is_building = true;
        // Noted before the build starts, so a click during the build makes the two differ again.
        m_built = m_body;
        m_text_machine.Text = s_bodies[m_body].name;
        var machine = new Protocol.Records.Machine
        {
            machineId = 1,
            machinePartsSettingList = [.. s_machine.Append((BODY_POSITION, s_bodies[m_body].part)).Select(Setting)],
        };
        new GameObject("maker")
            .AddComponent<MachineBuilder>()
            .Begin(0, machine, for_race_build: false, on_finished: (_, made) =>
            {
                // The old machine stays in view until this point. If made is null the view is
                // empty, and that body is not tried again until another has been chosen.
                Destroy(m_machine);
                m_machine = made;
                made?.Transform.SetParent(m_stage, keepWorldPlacement: false);
                m_is_building = false;
            });
    }

    /// <summary>
    /// The index from Select makes instanceId unique, even for part 15300100, which is used at two
    /// positions and gets 10 and 11.
    /// </summary>
    private static MachinePartsSetting Setting((int position, int part) at, int number) =>
        new()
        {
            positionId = at.position,
            parts = new MachineParts { instanceId = number + 1, partsId = at.part },
        };

    protected override void OnDestroyed()
    {
        // Without a stage SetUpMachine has not got as far as building one, and there is nothing to
        // destroy.
        if (m_stage is null)
            return;
        Destroy(m_stage.GameObject);
        RaceAssetBundleAdapter.Release();
    }
}
