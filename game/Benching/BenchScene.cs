/*
 * Builds a small race out of code and BenchShapes meshes, with no scene file, so that Bench has a
 * steady load to draw. The constructor sets the shared scenery colours, the light and the camera,
 * lays the track, adds the machines and the flat display, and bakes the sun's shadow last. After
 * that the caller drives it through Move, which works out the whole picture from the time it is
 * given and keeps nothing from the call before. The machines' transforms in m_machines are what
 * links the two.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Game.Benching;

/// <summary>A ring of 20 track pieces, 5 machines of 30 parts that race on it, a chase camera, and a display of 400 quads and 400
/// characters.</summary>
public sealed class BenchScene
{
    private const int Pieces = 20,
        Machines = 5,
        Lanes = 5;
    private const float Radius = 1.7f,
        LanePitch = 0.115f;
    private readonly Camera m_camera;
    /// <summary>
    /// The lane is the machine's distance from the middle of the track, added to Radius in Move.
    /// </summary>
    private readonly List<(Transform body, Transform[] wheels, float lane)> m_machines = [];

    public BenchScene(App app)
    {
        PropertySet scenery = app.Drawing.Globals;
        scenery.SetColor("_SceneryBase", Color.Parse("E8336A"));
        scenery.SetColor("_SceneryAccent", Color.Parse("28C8F0"));
        scenery.SetColor("_SceneryFloor", Color.Parse("586280"));
        Light light = new GameObject("light").AddComponent<Light>();
        light.Transform.Rotation = Rotations.Look(new Vector3(-0.35f, -0.9f, 0.25f), Vector3.UnitY);
        m_camera = new GameObject("camera").AddComponent<Camera>();
        m_camera.FieldOfView = 57;
        m_camera.BackgroundColor = Color.Parse("262E4A");

        var course = new GameObject("course");
        var track = new Material("Track");
        for (int i = 0; i < Pieces; i++)
        {
            // Each piece gets a mesh of its own with 16 to 20 steps, so no mesh is shared between
            // pieces. It spans 18 degrees, and the turn below puts it where the one before ends:
            // piece 5 begins at 90 degrees.
            Transform piece = Shape(
                "piece",
                BenchShapes.Gutter(Lanes, LanePitch, Radius, MathF.Tau / Pieces, 16 + i % 5),
                track,
                course.Transform
            );
            piece.LocalAngles = new Vector3(0, i * 360f / Pieces, 0);
        }
        for (int i = 0; i < Machines; i++)
            m_machines.Add(BuildMachine(i));
        BuildDisplay();
        // Needs the light already turned and the pieces already under the course. The machines
        // stand outside the course, so they can move without a new bake.
        course.AddComponent<SunShadow>().Bake(light);
    }

    /// <summary>Everything that moves in a race moves here too.</summary>
    public void Move(float seconds)
    {
        for (int i = 0; i < m_machines.Count; i++)
        {
            (Transform body, Transform[] wheels, float lane) = m_machines[i];
            // Machines 0 and 3 share an angle, as do 1 and 4, but their lanes differ. At 0.6
            // radians a second a lap takes about 10.5 s.
            float turn = seconds * 0.6f + i % 3 * 0.08f,
                radius = Radius + lane;
            // The same formula as in BenchShapes.Gutter, so the machines stay on the track. The
            // direction of travel is (sin turn, 0, cos turn), which is why one angle gives both
            // the place and the heading.
            body.LocalPosition = new Vector3(-MathF.Cos(turn) * radius, 0, MathF.Sin(turn) * radius);
            body.LocalAngles = new Vector3(0, turn * 180 / MathF.PI, 0);
            // The remainder keeps the angle within one turn, however long the scene runs.
            foreach (Transform wheel in wheels)
                wheel.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, seconds * 40 % MathF.Tau);
        }
        Transform own = m_machines[Machines / 2].body;
        // Comes after the loop, because it reads where the middle machine stands now. The camera
        // isn't its child and has to be placed anew in each call.
        m_camera.Transform.LocalPosition = own.Position - own.Forward * 0.5f + new Vector3(0, 0.235f, 0);
        m_camera.Transform.LookAt(own.Position + own.Forward * 0.36f + own.Right * 0.05f);
    }

    private static Transform Shape(string name, Mesh mesh, Material material, Transform parent)
    {
        var node = new GameObject(name);
        node.AddComponent<MeshFilter>().Mesh = mesh;
        node.AddComponent<MeshRenderer>().Material = material;
        // The node takes its place from the parent, so callers set local positions and angles
        // afterwards.
        node.Transform.SetParent(parent, keepWorldPlacement: false);
        return node.Transform;
    }

    private static (Transform, Transform[], float) BuildMachine(int number)
    {
        Transform root = new GameObject("machine").Transform;
        var paint = new Material("Machine");
        var own = new PropertySet();
        // There are five colours for five machines: a larger Machines needs more of them, or the
        // index runs out of range.
        own.SetColor("_AlbedoColor", Color.Parse(((string[])["1E62D8", "E8261C", "F2B21B", "37B6A0", "8A3FD1"])[number]));
        var wheels = new Transform[4];
        for (int i = 0; i < wheels.Length; i++)
        {
            wheels[i] = Shape("wheel", BenchShapes.Wheel(0.0135f, 0.0108f, 14), paint, root);
            // Even numbers go to one side and odd ones to the other, the first two at the front.
            // The height equals the wheel's radius, so the wheels touch the ground at 0.
            wheels[i].LocalPosition = new Vector3(i % 2 == 0 ? -0.0395f : 0.0395f, 0.0135f, i < 2 ? 0.04f : -0.04f);
        }
        for (int i = 0; i < 8; i++)
        {
            Transform roller = Shape("roller", BenchShapes.Wheel(0.0064f, 0.0044f, 10), paint, root);
            // Two sides, two ends and two levels make eight. The divisions are whole: roller 6 has
            // i / 4 = 1 and i / 2 % 2 = 1, so it sits on the upper level at the back.
            roller.LocalPosition = new Vector3(
                i % 2 == 0 ? -0.0437f : 0.0437f,
                0.0135f + i / 4 * 0.012f,
                i / 2 % 2 == 0 ? 0.0697f : -0.069f
            );
            roller.LocalAngles = new Vector3(0, 0, 90);
        }
        Transform shell = Shape("body", BenchShapes.Shell(0.036f, 0.034f, 0.066f), paint, root);
        shell.LocalPosition = new Vector3(0, 0.014f, 0);
        // The paint goes on this renderer alone; wheels, rollers and parts keep the material's own
        // colour.
        shell.GetComponent<MeshRenderer>()!.Properties = own;
        for (int i = 0; i < 17; i++)
        {
            Transform part = Shape("part", BenchShapes.Box(new Vector3(0.03f + i % 4 * 0.012f, 0.003f, 0.008f)), paint, root);
            part.LocalPosition = new Vector3(0, 0.008f + i % 3 * 0.002f, -0.066f + i * 0.0083f);
        }
        return (root, wheels, (number - (Machines - 1) / 2f) * LanePitch);
    }

    private static void BuildDisplay()
    {
        var canvas = new GameObject("display", typeof(RectTransform), typeof(Canvas));
        for (int i = 0; i < 400; i++)
            Place(new GameObject("plate", typeof(RectTransform), typeof(Image)), i % 20 * 50, i / 20 * 30, 44, 24, canvas)
                .GetComponent<Image>()!
                .Color = new Color(i % 7 / 7f, 0.3f, 0.8f, 0.35f);
        for (int i = 0; i < 40; i++)
        {
            Label label = Place(new GameObject("text", typeof(RectTransform), typeof(Label)), i % 5 * 200, i / 5 * 72, 190, 40, canvas)
                .GetComponent<Label>()!;
            // Nine characters and the "s" make ten, and 40 labels make 400: label 1 reads
            // "01:07.037s".
            label.Text = $"{i:00}:{i * 7 % 60:00}.{i * 37 % 1000:000}"[..9] + "s";
            label.Size = 30;
        }

        static GameObject Place(GameObject node, float x, float y, float width, float height, GameObject canvas)
        {
            RectTransform rect = node.RectTransform!;
            rect.SetParent(canvas.Transform, keepWorldPlacement: false);
            rect.AnchorMin = rect.AnchorMax = rect.Pivot = Vector2.Zero;
            // Plates and labels get the same offset and so cover the same area: the plates reach
            // from 40 to 1034 across and from 1250 to 1844 in height.
            rect.AnchoredPosition = new Vector2(40 + x, 1250 + y);
            rect.SizeDelta = new Vector2(width, height);
            return node;
        }
    }
}
