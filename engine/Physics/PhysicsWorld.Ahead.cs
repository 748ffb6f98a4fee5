using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Shapes that workers make before somebody asks for them, so that no frame has to wait.</summary>
public sealed partial class PhysicsWorld
{
    /// <summary>The triangles of a collider where it stands now. Null when they are there already or it has none.</summary>
    public Operation? Prepare(Collider collider)
    {
        foreach (BakedShape shape in m_shapes)
            if (ReferenceEquals(shape.Collider, collider))
                return shape.RefreshAhead();
        return null;
    }

    /// <summary>The hull of a mesh that will become a solid body.</summary>
    public void PrepareHull(Mesh mesh)
    {
        if (mesh.Hull is not null || mesh.Positions.Length == 0)
            return;
        int version = mesh.Version;
        Vector3[] points = mesh.Positions;
        Operation<Vector3[]> work = App.Current.Background.Run(() => BakedShape.HullOf(points));
        work.Completed += () =>
        {
            if (mesh.Version == version)
                mesh.Hull ??= work.Result;
        };
    }
}
