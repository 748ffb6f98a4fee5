/*
 * Computes a box in world space around a piece from the vertices of its meshes.
 * RecalcSectionBounds collects the meshes on its first call and keeps them, then places each
 * vertex by its node's present transform, so call it again once the piece has moved. Nodes marked
 * with ExcludeHierarchicalAABB are left out while collecting.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Marks what doesn't count when things are measured.</summary>
public sealed class ExcludeHierarchicalAABB : Component
{
    public const string TAG = "ExcludeHierarchicalAABB";

    protected override void OnCreated() => GameObject.Tag = TAG;
}

/// <summary>Measures a piece by the corners of its meshes, where it stands now.</summary>
public sealed class SectionBoundVolume : Component
{
    private (Transform node, Vector3[] vertices)[]? m_bound_mesh_datas;

    public Bounds CapsuleBound { get; set; }

    public Bounds RecalcSectionBounds()
    {
        // Meshes or marks added after the first call have no effect on the result.
        m_bound_mesh_datas ??= CollectMeshData();
        // The box starts inside out, so that the first vertex sets both corners.
        Vector3 min = MathUtility.MaxVector3,
            max = MathUtility.MinVector3;
        foreach ((Transform node, Vector3[] vertices) in m_bound_mesh_datas)
        {
            Matrix4x4 place = node.LocalToWorld;
            // Placing the single vertices, rather than a finished box, keeps the result tight when
            // the piece is turned.
            foreach (Vector3 vertex in vertices)
            {
                var at = Vector3.Transform(vertex, place);
                min = Vector3.Min(min, at);
                max = Vector3.Max(max, at);
            }
        }
        // Without meshes the corners would still be inside out, so a box of size MinVector3 at the
        // origin is returned instead.
        return CapsuleBound =
            m_bound_mesh_datas.Length == 0 ? new Bounds(Vector3.Zero, MathUtility.MinVector3) : Bounds.FromMinMax(min, max);
    }

    private (Transform, Vector3[])[] CollectMeshData()
    {
        // Simple colliders, where a piece has them, are measured in place of the whole piece.
        GameObject measured = GetComponent<Section>()?.SimpleColliderNode.OrNull() ?? GameObject;
        var meshes = new List<(Transform, Vector3[])>();
        // Plain colliders have no meshes to see: they are measured by what they collide with.
        foreach (
            MeshCollider collider in measured == GameObject ? [] : measured.GetComponentsInChildren<MeshCollider>(includeInactive: true)
        )
            Add(collider.Transform, collider.Mesh);
        foreach (MeshFilter filter in measured.GetComponentsInChildren<MeshFilter>(includeInactive: true))
            Add(filter.Transform, filter.Mesh);
        return [.. meshes];

        void Add(Transform node, Mesh? mesh)
        {
            if (mesh != null && node.GameObject.GetComponentInParent<ExcludeHierarchicalAABB>(includeInactive: true) is null)
                meshes.Add((node, mesh.Positions));
        }
    }
}
