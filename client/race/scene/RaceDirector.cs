/*
 * Builds the node tree of a race in code and returns its manager. The camera and the sound node
 * hang below the race node, so moving or destroying that node takes them along.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The node that carries a race: director, cameras and the machines' knocks.</summary>
public static class RaceDirector
{
    public const string NodeName = "RaceManager";

    public static RaceManager Create(Transform? parent = null)
    {
        var node = new GameObject(NodeName);
        if (parent is not null)
            node.Transform.SetParent(parent, keepWorldPlacement: false);
        var camera = new GameObject("MainCamera");
        camera.Transform.SetParent(node.Transform, keepWorldPlacement: false);
        // Relative to the race node: 1 up and 3 back along Z.
        camera.Transform.LocalPosition = new Vector3(0, 1, -3);
        Camera view = camera.AddComponent<Camera>();
        view.FieldOfView = 54;
        view.Near = 0.03f;
        view.Far = 30;
        view.Depth = -10;
        var knocks = new GameObject("OneShotSE");
        knocks.Transform.SetParent(node.Transform, keepWorldPlacement: false);
        knocks.AddComponent<MachineOneShotSEManager>();
        node.AddComponent<CameraController>();
        // Added last, when the camera, the sound node and the camera controller are already in
        // place.
        return node.AddComponent<RaceManager>();
    }
}
