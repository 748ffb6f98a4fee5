using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>A level surface of the workroom on which a machine can stand. The node is its middle.</summary>
public sealed class ARSurface : Component
{
    /// <summary>Along x and z.</summary>
    [SceneData]
    private Vector2 m_size;

    /// <returns>How far along the ray its upper side is hit; endless when it isn't.</returns>
    /// <param name="is_endless">Its level counts beyond its edges, too.</param>
    public float Hit(Vector3 origin, Vector3 direction, bool is_endless)
    {
        float distance = (Transform.Position.Y - origin.Y) / direction.Y;
        if (direction.Y >= 0 || distance <= 0)
            return float.PositiveInfinity;
        var at = Vector3.Abs(origin + direction * distance - Transform.Position);
        return is_endless || at.X <= m_size.X / 2 && at.Z <= m_size.Y / 2 ? distance : float.PositiveInfinity;
    }

    /// <param name="room">How far the thing reaches to all sides.</param>
    public bool HasRoom(float room) => Math.Min(m_size.X, m_size.Y) >= 2 * room;

    /// <summary>The nearest place where it doesn't stand out over the edge.</summary>
    public Vector3 Within(Vector3 position, float room)
    {
        var reach = new Vector3(m_size.X / 2 - room, 0, m_size.Y / 2 - room);
        return Vector3.Clamp(position, Transform.Position - reach, Transform.Position + reach);
    }
}
