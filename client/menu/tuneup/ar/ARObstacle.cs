using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>A thing on a surface of the workroom: machines stand beside it. The node is its foot.</summary>
public sealed class ARObstacle : Component
{
    [SceneData]
    private float m_radius;

    /// <param name="room">How far the machine reaches to all sides.</param>
    public bool IsInTheWay(Vector3 position, float room)
    {
        Vector3 apart = position - Transform.Position;
        return Math.Abs(apart.Y) < m_radius && new Vector2(apart.X, apart.Z).Length() < m_radius + room - .001f;
    }

    /// <summary>The nearest place where the two don't touch.</summary>
    public Vector3 Beside(Vector3 position, float room)
    {
        Vector3 away = (position - Transform.Position) with { Y = 0 };
        away = away.LengthSquared() < 1e-6f ? -Vector3.UnitZ : Vector3.Normalize(away);
        return (Transform.Position + away * (m_radius + room)) with { Y = position.Y };
    }
}
