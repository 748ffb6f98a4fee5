/*
 * Builds convex mesh colliders on chosen parts of a machine and switches them on when it has to
 * tumble. Initialize filters the parts and prepares their hulls, PreSetupCollider adds the
 * colliders switched off, and Enable and Disable turn them on and off together with any appended
 * colliders. Enable builds the colliders itself if that has not happened yet, so calling
 * PreSetupCollider beforehand only moves the work to an earlier moment.
 */
namespace Tavrin.Client.Race;

/// <summary>Solid shapes of a machine's parts, for the tumbling after it has left the course.</summary>
public sealed class MachineColliderForCourseOut : Component
{
    private static readonly string[] kExcludeObjectNames = ["parts_common_t"],
        kExcludeShaderNames = ["Body Glass"];
    private readonly List<GameObject> m_target_objects = [];
    private readonly List<Collider> m_append_collider = [];
    private bool m_is_constructed;

    public bool IsValid => m_target_objects.Count > 0;

    public void Initialize(GameObject[]? target_objects)
    {
        if (target_objects is not { Length: > 0 })
            return;
        // Colliders built for an earlier list go first, because isValidObject turns away a part
        // that has a MeshCollider.
        if (m_is_constructed)
            foreach (GameObject target in m_target_objects)
                target.RemoveComponent<MeshCollider>();
        m_is_constructed = false;
        m_target_objects.Clear();
        m_target_objects.AddRange(target_objects.Where(isValidObject));
        foreach (GameObject target in m_target_objects)
            App.Current.Physics.PrepareHull(target.GetComponent<MeshFilter>()!.Mesh!);
    }

    private static bool isValidObject(GameObject target) =>
        target != null
        && target.GetComponent<MeshFilter>()?.Mesh is not null
        && !target.HasComponent<MeshCollider>()
        && target.Name.Length > 0
        && !kExcludeObjectNames.Contains(target.Name)
        && target.GetComponent<Renderer>()?.Material.OrNull() is { } material
        && !kExcludeShaderNames.Any(material.Shader.Contains);

    public void PreSetupCollider()
    {
        if (!IsValid || m_is_constructed)
            return;
        m_is_constructed = true;
        foreach (GameObject target in m_target_objects)
        {
            MeshCollider collider = target.AddComponent<MeshCollider>();
            // Switched off before it gets its mesh, so that it takes no part in physics until
            // Enable.
            collider.Enabled = false;
            collider.Mesh = target.GetComponent<MeshFilter>()!.Mesh;
            collider.IsConvex = true;
        }
    }

    public void Enable()
    {
        // With no accepted parts nothing is switched, not even the appended colliders; the caller
        // keeps its own box solid then.
        if (!IsValid)
            return;
        PreSetupCollider();
        SetEnableCollider(true);
    }

    public void Disable()
    {
        if (m_is_constructed)
            SetEnableCollider(false);
    }

    private void SetEnableCollider(bool enabled)
    {
        // Parts and appended colliders may be destroyed while they are listed, so each is tested
        // before it is touched.
        foreach (GameObject target in m_target_objects)
            if (target != null && target.GetComponent<MeshCollider>() is { } collider)
                collider.Enabled = enabled;
        foreach (Collider collider in m_append_collider)
            if (collider != null)
                collider.Enabled = enabled;
    }

    public void AppendCollider(Collider? collider)
    {
        if (collider != null)
            m_append_collider.Add(collider);
    }

    public void ClearAppendCollider() => m_append_collider.Clear();
}
