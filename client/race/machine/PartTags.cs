using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Height of a spacer under the part that it serves.</summary>
public sealed class VisAdjuster : Component
{
    [SceneData]
    private VisOffsetScriptableObject? m_offset_data;

    public void ApplyOffset(int parts_id)
    {
        if (m_offset_data == null)
            return;
        Transform.LocalPosition = Transform.LocalPosition with { Y = m_offset_data.GetData(parts_id / 100 % 1000)?.Offset ?? 0 };
    }
}

/// <summary>How the copy for the right side is mirrored, and what only one side shows.</summary>
public sealed class MirrorScaleTag : Component
{
    [SceneData]
    private bool m_axis_x;

    [SceneData]
    private bool m_axis_y;

    [SceneData]
    private bool m_axis_z;

    [SceneData]
    private GameObject? m_for_left_node;

    [SceneData]
    private GameObject? m_for_right_node;

    public Vector3 GetMirrorScale() => new(m_axis_x ? -1 : 1, m_axis_y ? -1 : 1, m_axis_z ? -1 : 1);

    public void GetSwitchNode(out GameObject? left_node, out GameObject? right_node) =>
        (left_node, right_node) = (m_for_left_node, m_for_right_node);

    public bool HasVisibleSwitchNode => m_for_left_node != null || m_for_right_node != null;
}

/// <summary>Keeps a mesh that moves out of the machine's merged mesh.</summary>
public sealed class NotCombinedObject : Component
{
    public const string TAG = "NotCombineObject";

    protected override void OnCreated()
    {
        if (GetComponent<MeshFilter>() is not null)
            GameObject.Tag = TAG;
        else
            Destroy(this);
    }
}

/// <summary>The same mesh with far fewer triangles, for races; there it keeps the fine one.</summary>
public sealed class LowDetailMesh : Component
{
    [SceneData]
    private Mesh? m_mesh;

    /// <summary>Every mesh below that has another form takes it: the light one at first, then the fine one again.</summary>
    public static void ExchangeBelow(GameObject target)
    {
        foreach (LowDetailMesh detail in target.GetComponentsInChildren<LowDetailMesh>(includeInactive: true))
            if (detail.m_mesh != null && detail.GetComponent<MeshFilter>() is { } filter)
                (filter.Mesh, detail.m_mesh) = (detail.m_mesh, filter.Mesh);
    }
}
