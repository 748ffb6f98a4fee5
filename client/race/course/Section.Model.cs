/*
 * Builds a piece when its node is created: finds or instantiates the model, looks up its start and
 * end points, gathers or makes the colliders, reads the clips and sets the colour. A piece that
 * already has child nodes counts as built, and its colliders are taken as they are; otherwise
 * m_reference_model is hung below a new holder node. GetStartPoint, GetEndPoint and ResetTransform
 * rely on the fields filled here.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>How a piece sets itself up while it is being made: ends, colliders, rail node, colour.</summary>
public sealed partial class Section
{
    /// <summary>
    /// Stays null while the start point has no turn; the piece's own node serves then.
    /// </summary>
    private Transform? m_rail_node;

    /// <summary>The node in whose frame the lane motions run.</summary>
    public Transform GetForRailPointNode() => m_rail_node ?? Transform;

    protected override void OnCreated()
    {
        if (SectionModelObject != null)
            return;
        bool is_embedded = Transform.ChildCount > 0;
        // For a piece with children the model is the node of the first renderer found, so the end
        // points are looked up below that node.
        GameObject? model = is_embedded ? GetComponentInChildren<Renderer>()?.GameObject : Instantiate(m_reference_model);
        if (model == null)
            return;
        if (PropertyBlock is not null)
            return;
        if (model.GetComponentInChildren<Renderer>() is not { } renderer)
        {
            RaceUtility.DestroyNode(model);
            return;
        }
        SectionModelObject = model;
        PropertyBlock = new PropertySet();
        if (renderer.Properties is { } known)
            PropertyBlock.CopyFrom(known);
        m_end_point = model.Transform.Find(EndPointName);
        m_start_point = model.Transform.Find(StartPointName) ?? model.Transform;

        // Read before the model is hung up, because hanging it cancels this turn; it is needed
        // again below for the piece itself.
        Quaternion rotation = m_start_point.Rotation,
            back = Quaternion.Inverse(rotation);
        m_colliders.Clear();
        if (is_embedded)
            TakeColliders();
        else
            MakeColliders(model, Vector3.Transform(-m_start_point.Position, back), back);
        if (!RaceUtility.IsIdentitiQuaternion(rotation))
        {
            // The piece takes on the start point's turn a few steps below. This node carries the
            // inverse, so the two cancel out and lane motions run in an unturned frame.
            m_rail_node = new GameObject("rail_node").Transform;
            m_rail_node.LocalRotation = back;
            m_rail_node.SetParent(Transform, keepWorldPlacement: false);
        }
        SimpleColliderNode = model.FindFirstChild(SIMPLE_COLLIDER_NAME);
        ReadClips();
        m_init_rotation = rotation;
        Transform.Rotation = rotation;
        ApplyBaseColor(renderer);
    }

    private static bool IsSimple(Transform node) => node.Parent?.Name == SIMPLE_COLLIDER_NAME;

    private void TakeColliders()
    {
        // Simple colliders stay out of the list, because SwitchColliderForEdit switches the listed
        // ones off and uses the simple ones in their place.
        foreach (MeshCollider collider in GetComponentsInChildren<MeshCollider>())
            if (!IsSimple(collider.Transform))
                m_colliders.Add(collider);
    }

    /// <summary>Hangs the model so that its start point comes to lie on this node, and gives its meshes colliders.</summary>
    private void MakeColliders(GameObject model, Vector3 position, Quaternion rotation)
    {
        var holder = new GameObject("collider") { Layer = RaceLayer.BGCollide };
        // Undoes the start point's own pose: an unturned start point at (0, 0, 2) puts the holder
        // at (0, 0, -2), so the start comes to lie at 0.
        holder.Transform.SetLocalPositionAndRotation(position, rotation);
        holder.Transform.SetParent(Transform, keepWorldPlacement: false);
        model.Transform.SetParent(holder.Transform, keepWorldPlacement: false);
        MeshFilter[] filters = model.GetComponentsInChildren<MeshFilter>();
        for (int i = 0; i < filters.Length; i++)
        {
            // The first mesh gets its collider on the holder, whatever its own layer is. Later
            // meshes get one on their own node, and only if they lie on the BGCollide layer and
            // aren't simple colliders.
            GameObject node = i == 0 ? holder : filters[i].GameObject;
            if (i > 0 && (IsSimple(node.Transform) || node.Layer != RaceLayer.BGCollide))
                continue;
            MeshCollider collider = node.AddComponent<MeshCollider>();
            collider.Mesh = filters[i].Mesh;
            m_colliders.Add(collider);
        }
    }

    /// <summary>A piece without a colour of its own takes its material's, and that one the scenery's.</summary>
    private void ApplyBaseColor(Renderer renderer)
    {
        // With neither a known colour id nor a material the piece turns magenta.
        if (!ResourceUtility.GetColor(m_base_color_id, out Color color, out _))
            color = renderer.Material.OrNull()?.Properties.GetColor(ResourceUtility.ColorPropertyID) ?? new Color(1, 0, 1);
        PropertyBlock!.SetColor(ResourceUtility.ColorPropertyID, color);
        ResourceUtility.ApplyMaterialPropertyBlock(GameObject, PropertyBlock, GetMaterialName());
    }
}
