using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Stands beside the track ahead of the machine, lets it pass, and goes on to the next place.</summary>
internal sealed class TracksideView
{
    private const float Side = 0.5f, Up = 0.32f, Ahead = 1.5f, LetsGo = 1.9f, Shown = 0.3f;
    private Vector3? m_place;
    private int m_count;

    public void Reset() => m_place = null;

    /// <param name="stays">The machine won't come along another place.</param>
    public void Follow(Camera camera, Transform machine, RailController? rail, bool stays)
    {
        if (m_place is not { } place || !stays && Vector3.Distance(place, machine.Position) > LetsGo)
        {
            Vector3 point = rail?.GetPointAhead(Ahead) ?? machine.Position + machine.Forward * Ahead, way = point - machine.Position;
            Vector3 across = Vector3.Cross(Vector3.UnitY, way.LengthSquared() > 1e-6f ? Vector3.Normalize(way) : machine.Forward);
            m_place = place = point + across * (m_count++ % 2 == 0 ? Side : -Side) + new Vector3(0, Up, 0);
        }
        // Far away it looks through a longer lens.
        camera.FieldOfView = Math.Clamp(2 * MathF.Atan(Shown / Vector3.Distance(place, machine.Position)) * 180 / MathF.PI, 16, 48);
        camera.Transform.Position = place;
        camera.Transform.LookAt(machine.Position + new Vector3(0, 0.02f, 0));
    }
}
