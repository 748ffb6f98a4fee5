using System.Numerics;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>A place in 3-D space that belongs to a scene: a camera that draws into other scenes' views, and light.</summary>
internal sealed class PreviewStage
{
    private const string GARAGE = "Menu/Garage/Stage";
    private const float FIELD_OF_VIEW = 31.1f,
        FAR = 60;
    private const int BEFORE_THE_SCREEN = -20;

    private readonly GameObject m_root;

    public Transform Transform => m_root.Transform;
    public Camera Camera { get; }

    /// <summary>The layers that it shows and lights; all at first. Other light and the shadows of a course stay outside.</summary>
    public int Layers
    {
        set => Camera.CullingMask = m_root.GetComponentInChildren<Light>(true)!.CullingMask = value;
    }

    public PreviewStage(string name)
    {
        m_root = new GameObject(name);
        Light light = Add<Light>("light");
        light.Transform.Rotation = Rotations.Look(new Vector3(-0.35f, -0.9f, 0.25f), Vector3.UnitY);
        Camera = Add<Camera>("camera");
        Camera.FieldOfView = FIELD_OF_VIEW;
        Camera.Far = FAR;
        Camera.BackgroundColor = Color.Clear;
        Camera.Depth = BEFORE_THE_SCREEN;
        Camera.HasHaze = false;
        // On until a view shows it, it would draw over the screen.
        Camera.GameObject.SetActive(false);
    }

    /// <param name="room">Has a light and a camera of its own.</param>
    private PreviewStage(GameObject room)
    {
        m_root = room;
        Camera = room.GetComponentInChildren<Camera>(true)!;
        Camera.GameObject.SetActive(false);
    }

    /// <summary>The workshop in which machines are looked at.</summary>
    public static PreviewStage MakeGarage() =>
        App.Current.Assets.Load<GameObject>(GARAGE) is { } room
            ? new PreviewStage(EngineObject.Instantiate(room))
            : new PreviewStage("garage");

    public T Add<T>(string name)
        where T : Component
    {
        var node = new GameObject(name);
        node.Transform.SetParent(m_root.Transform, keepWorldPlacement: false);
        return node.AddComponent<T>();
    }

    /// <summary>The garage's floor lets what hangs below it shine through: what stands on it, upside down. It belongs to the room, so a
    /// camera that sees nothing but the thing doesn't see it. For every picture anew.</summary>
    public void Mirror(GameObject? thing)
    {
        if (!thing.IsAlive())
            return;
        var mirror = Matrix4x4.CreateReflection(new Plane(Vector3.UnitY, -Transform.Position.Y));
        foreach (MeshRenderer part in thing.GetComponentsInChildren<MeshRenderer>())
            if (part is { Enabled: true, Material: { Queue: < 3000 } material } && part.GetComponent<MeshFilter>()?.Mesh is { } mesh)
                App.Current.Drawing.DrawMesh(mesh, material, part.Transform.LocalToWorld * mirror, properties: part.Properties);
    }

    /// <summary>Parts and track are loaded for one scene at a time; a race takes the loader along when it ends.</summary>
    public static void TakeLoader(SceneObject scene)
    {
        if (!RaceAssetBundleAdapter.IsInitialized)
            RaceAssetBundleAdapter.InitialSetup(scene);
    }

    public void Destroy() => EngineObject.Destroy(m_root);
}
