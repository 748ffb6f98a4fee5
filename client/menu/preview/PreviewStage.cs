using System.Numerics;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>A place in 3-D space that belongs to a scene: a camera that draws into other scenes' views, and light.</summary>
sealed class PreviewStage
{
    private const float FIELD_OF_VIEW = 31.1f, FAR = 60;
    private const int BEFORE_THE_SCREEN = -20;

    private readonly GameObject m_root;

    public Transform Transform => m_root.Transform;
    public Camera Camera { get; }

    public PreviewStage(string name)
    {
        m_root = new GameObject(name);
        Light light = Add<Light>("light");
        light.Transform.Rotation = Rotations.Look(new Vector3(-0.35f, -0.9f, 0.25f), Vector3.UnitY);
        Camera = Add<Camera>("camera");
        (Camera.FieldOfView, Camera.Far, Camera.BackgroundColor, Camera.Depth, Camera.HasHaze) =
            (FIELD_OF_VIEW, FAR, Color.Clear, BEFORE_THE_SCREEN, false);
        // On until a view shows it, it would draw over the screen.
        Camera.GameObject.SetActive(false);
    }

    /// <param name="room">Has a light and a camera of its own.</param>
    public PreviewStage(GameObject room)
    {
        m_root = room;
        Camera = room.GetComponentInChildren<Camera>(true)!;
        Camera.GameObject.SetActive(false);
    }

    public T Add<T>(string name) where T : Component
    {
        var node = new GameObject(name);
        node.Transform.SetParent(m_root.Transform, keepWorldPlacement: false);
        return node.AddComponent<T>();
    }

    /// <summary>Parts and track are loaded for one scene at a time; a race takes the loader along when it ends.</summary>
    public static void TakeLoader(SceneObject scene)
    {
        if (!RaceAssetBundleAdapter.IsInitialized) RaceAssetBundleAdapter.InitialSetup(scene);
    }

    public void Destroy() => EngineObject.Destroy(m_root);
}
