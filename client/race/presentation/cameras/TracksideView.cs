using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// Stands beside the track ahead of the machine, lets it pass, and goes on to the next place. It looks for places from which the
/// way is in sight; cameras that the course brings along come first.
/// </summary>
internal sealed class TracksideView
{
    private const float Ahead = 1.5f, LetsGo = 1.9f, Shown = 0.3f, Patience = 0.35f, Shake = 0.012f;
    private static readonly (float side, float up)[] s_places = [(0.42f, 0.38f), (0.6f, 0.55f), (0.3f, 0.75f), (1.1f, 1)];

    private Vector3? m_place;
    private CameraPlacementList.CameraPlacement? m_placement;
    private int m_count;
    private float m_hidden, m_time;

    public void Reset() => m_place = null;

    /// <summary>The machine has been out of sight for a moment.</summary>
    public bool IsBlind => m_hidden > Patience;

    /// <param name="placement">A camera of the course that films this piece.</param>
    /// <param name="stays">The machine won't come along another place.</param>
    public void Follow(Camera camera, Transform machine, RailController? rail, CameraPlacementList.CameraPlacement? placement, bool stays)
    {
        bool is_given = placement is { Type: CameraPlacementList.PlacementType.NORMAL or CameraPlacementList.PlacementType.FIX_DIRECTION } && placement.Position != Vector3.Zero;
        if (is_given) m_place = placement!.Position;
        else if (m_place is not { } old || m_placement is not null || !stays && Vector3.Distance(old, machine.Position) > LetsGo || IsBlind) m_place = Choose(machine, rail);
        m_placement = is_given ? placement : null;

        Vector3 place = m_place!.Value, target = machine.Position + new Vector3(0, 0.02f, 0);
        float delta = App.Current.Clock.Delta;
        m_hidden = IsClear(place, target) ? 0 : m_hidden + delta;
        m_time += delta;
        camera.Transform.Position = place;
        if (is_given && placement!.Type == CameraPlacementList.PlacementType.FIX_DIRECTION)
        {
            camera.Transform.Rotation = Rotations.FromAngles(placement.Angle);
            return;
        }
        // Far away it looks through a longer lens. A hand holds it.
        float distance = Vector3.Distance(place, machine.Position);
        camera.FieldOfView = Math.Clamp(2 * MathF.Atan(Shown / distance) * 180 / MathF.PI, 16, 48);
        camera.Transform.LookAt(target + new Vector3(PerlinNoise.Fbm(m_time, 2), PerlinNoise.Fbm(m_time + 50, 2), PerlinNoise.Fbm(m_time + 90, 2)) * Shake);
    }

    private Vector3 Choose(Transform machine, RailController? rail)
    {
        m_hidden = 0;
        Vector3 from = machine.Position + new Vector3(0, 0.015f, 0), to = (rail?.GetPointAhead(Ahead) ?? from + machine.Forward * Ahead) + new Vector3(0, 0.015f, 0), way = to - from;
        Vector3 half = (rail?.GetPointAhead(Ahead / 2) ?? (from + to) / 2) + new Vector3(0, 0.015f, 0);
        Vector3 across = Vector3.Cross(Vector3.UnitY, way.LengthSquared() > 1e-6f ? Vector3.Normalize(way) : machine.Forward);
        float first = m_count++ % 2 == 0 ? 1 : -1;
        foreach ((float side, float up) in s_places)
            for (float sign = first; ; sign = -first)
            {
                Vector3 place = to + across * side * sign + new Vector3(0, up, 0);
                if (IsClear(place, to) && IsClear(place, half) && IsClear(place, from)) return place;
                if (sign != first) break;
            }
        return to + new Vector3(0, 1.1f, 0) + across * first * 0.2f;
    }

    private static bool IsClear(Vector3 place, Vector3 target)
    {
        Vector3 way = target - place;
        float distance = way.Length();
        return !App.Current.Physics.Raycast(place, way / distance, out _, distance - 0.01f, RaceLayer.BGCollideMask);
    }
}
