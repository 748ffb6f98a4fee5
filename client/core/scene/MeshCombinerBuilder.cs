/*
 * Bakes many drawn objects into a few larger meshes, grouped by material. Begin opens a session,
 * Register collects each mesh with its world matrix, and End writes them out below a new root and
 * deactivates the sources; Register does nothing outside a session. Matrices are taken at Register
 * time, so moving a source afterwards doesn't change the result, while mesh data is read only in
 * End. Each merged node carries a component that destroys its mesh along with it.
 */
using System.Numerics;

namespace Tavrin.Client.Core;

/// <summary>Merges the meshes of many objects into one for each material. What was merged is hidden.</summary>
public sealed class MeshCombinerBuilder : Disposable
{
    /// <summary>
    /// Doubles as the session flag: null makes Register and End do nothing. An End that finds it
    /// empty leaves the session open; one that merges sets it to null.
    /// </summary>
    private List<GameObject>? m_target_list;
    /// <summary>
    /// One group for each material instance, in order of first registration. A group is created
    /// together with its first entry, so its list isn't empty when End reads it.
    /// </summary>
    private List<(Material material, List<(Mesh mesh, Matrix4x4 place)> entries)> m_materials = [];
    private string m_ignore_tag_name = "";
    private bool m_is_static_object;
    private int m_contains_count = -1;

    /// <param name="contains_count">Most meshes in one; below 1 = no limit.</param>
    public void Begin(bool is_static, string ignore_tag_name, int contains_count)
    {
        m_target_list = [];
        m_materials = [];
        m_is_static_object = is_static;
        m_ignore_tag_name = ignore_tag_name;
        m_contains_count = contains_count;
    }

    /// <summary>Objects with the ignored tag keep their own mesh; what hangs below them is merged all the same.</summary>
    public void Register(GameObject? target)
    {
        if (m_target_list is null || target == null)
            return;
        foreach (MeshFilter filter in target.GetComponentsInChildren<MeshFilter>())
        {
            if (m_ignore_tag_name.Length > 0 && filter.Tag == m_ignore_tag_name)
                continue;
            // What lacks a mesh, a renderer or a material is left out before it reaches
            // m_target_list, so End doesn't hide it.
            if (filter.Mesh.OrNull() is not { } mesh || filter.GetComponent<Renderer>()?.Material.OrNull() is not { } material)
                continue;
            (Material material, List<(Mesh mesh, Matrix4x4 place)> entries) known = m_materials.Find(m =>
                ReferenceEquals(m.material, material)
            );
            // Find gives a default tuple when no group matches, so null entries mean a material
            // not seen before.
            if (known.entries is null)
                m_materials.Add(known = (material, []));
            known.entries.Add((mesh, filter.Transform.LocalToWorld));
            m_target_list.Add(filter.GameObject);
        }
    }

    /// <summary>The merged meshes below one object at the origin; none when nothing was registered.</summary>
    public GameObject? End()
    {
        if (m_target_list is not { Count: > 0 })
            return null;
        var root = new GameObject("Combine Mesh") { IsStatic = m_is_static_object };
        foreach ((Material material, List<(Mesh mesh, Matrix4x4 place)>? entries) in m_materials)
        {
            // Also the step of the loop: 5 entries with a limit of 2 give nodes of 2, 2 and 1, and
            // without a limit the step equals the count, which gives one node.
            int most = m_contains_count < 1 ? entries.Count : m_contains_count;
            for (int i = 0; i < entries.Count; i += most)
            {
                var node = new GameObject(material.Name) { IsStatic = m_is_static_object };
                node.AddComponent<MeshFilter>().Mesh = Merge(entries.GetRange(i, Math.Min(most, entries.Count - i)));
                node.AddComponent<MeshRenderer>().Material = material;
                node.AddComponent<AutoDestroyForCombineMesh>();
                node.Transform.SetParent(root.Transform);
            }
        }
        foreach (GameObject merged in m_target_list)
            merged.SetActive(false);
        m_target_list = null;
        return root;
    }

    protected override void Dispose(bool is_disposing)
    {
        m_target_list = null;
        m_materials = [];
        base.Dispose(is_disposing);
    }

    /// <summary>
    /// Copies all vertices with their place applied, but only the indices that PartOf selects. The
    /// sizes are summed first because the arrays are allocated once.
    /// </summary>
    private static Mesh Merge(List<(Mesh mesh, Matrix4x4 place)> entries)
    {
        int vertices = entries.Sum(e => e.mesh.Positions.Length),
            indices = entries.Sum(e => PartOf(e.mesh).count);
        var all = new Mesh
        {
            Name = "Combined",
            Positions = new Vector3[vertices],
            Normals = new Vector3[vertices],
            Uvs = new Vector2[vertices],
            Extras = new Vector2[vertices],
            Colors = new uint[vertices],
            Indices = new int[indices],
        };
        // Must come before the copying: a mesh without colours leaves its range untouched and so
        // stays opaque white.
        Array.Fill(all.Colors, uint.MaxValue);
        int vertex = 0,
            index = 0;
        foreach ((Mesh mesh, Matrix4x4 place) in entries)
        {
            for (int i = 0; i < mesh.Positions.Length; i++)
                all.Positions[vertex + i] = Vector3.Transform(mesh.Positions[i], place);
            // Runs over the normals' own length. A mesh without normals leaves zeros in its range,
            // and the next mesh still starts at the right vertex.
            for (int i = 0; i < mesh.Normals.Length; i++)
                all.Normals[vertex + i] = Turn(mesh.Normals[i], place);
            mesh.Uvs.CopyTo(all.Uvs, vertex);
            mesh.Extras.CopyTo(all.Extras, vertex);
            mesh.Colors.CopyTo(all.Colors, vertex);
            // Mirrored parts would show their inside.
            bool turned = place.GetDeterminant() < 0;
            (int start, int count) = PartOf(mesh);
            // Indices are shifted by the vertices already written, and a mirrored part swaps the
            // last two corners to reverse the winding. With vertex at 100, the triangle 0, 1, 2
            // becomes 100, 101, 102, or 100, 102, 101 when mirrored.
            for (int i = 0; i < count; i += 3)
            {
                all.Indices[index + i] = mesh.Indices[start + i] + vertex;
                all.Indices[index + i + 1] = mesh.Indices[start + i + (turned ? 2 : 1)] + vertex;
                all.Indices[index + i + 2] = mesh.Indices[start + i + (turned ? 1 : 2)] + vertex;
            }
            vertex += mesh.Positions.Length;
            index += count;
        }
        return all;

        // Only the first part counts when a mesh has parts, otherwise the whole index list. The
        // array size and the copy loop both rely on this, so they agree.
        static (int start, int count) PartOf(Mesh mesh) => mesh.Parts.Length > 0 ? mesh.Parts[0] : (0, mesh.Indices.Length);
        // Scale changes a normal's length, so it is normalized again. One squashed to almost
        // nothing has no usable direction and keeps its untransformed value.
        static Vector3 Turn(Vector3 normal, in Matrix4x4 place) =>
            Vector3.TransformNormal(normal, place) is { } n && n.LengthSquared() > 1e-12f ? Vector3.Normalize(n) : normal;
    }
}

/// <summary>A mesh made at run time goes with its object.</summary>
public sealed class AutoDestroyForCombineMesh : Component
{
    /// <summary>
    /// Merge makes a new mesh for each node, so no other merged node loses its mesh here.
    /// </summary>
    protected override void OnDestroyed() => Destroy(GetComponent<MeshFilter>()?.Mesh);
}
