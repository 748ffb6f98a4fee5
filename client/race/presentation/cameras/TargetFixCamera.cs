using System.Numerics;
using Placement = Tavrin.Client.Race.CameraPlacementList.CameraPlacement;
using PlacementType = Tavrin.Client.Race.CameraPlacementList.PlacementType;

namespace Tavrin.Client.Race;

/// <summary>
/// Stands beside the track ahead of the machine, lets it come and pass, and goes on to the next place. It looks for places from which
/// that whole stretch is in sight; cameras that the course brings along come first.
/// </summary>
internal sealed class TargetFixCamera
{
    /// <summary>Metres: filmed from one place, and half the height of the picture at the machine.</summary>
    private const float Stretch = 8, Shown = 0.36f, Shake = 0.012f;
    private const float Patience = 0.2f, INTERPOLATE_TIME = 1, FixedField = 45;
    private const int Looks = 16;
    /// <summary>The better ones first. Lower down, walls hide the machine at the ends of a stretch.</summary>
    private static readonly (float side, float up)[] s_places = [(0.8f, 0.85f), (1.2f, 1.3f), (0.7f, 1.5f), (1.4f, 2)];
    /// <summary>What has to be in sight, and what should be.</summary>
    private static readonly Vector3 s_roof = new(0, 0.045f, 0), s_flank = new(0, 0.022f, 0);

    private readonly ObjectInterporator m_interporator = new();
    private Vector3? m_place;
    private Vector3 m_prev_position;
    private Placement? m_placement;
    private int m_count;
    private float m_from, m_hidden, m_time, m_interpolate_elapse = INTERPOLATE_TIME;

    public void Reset()
    {
        (m_place, m_placement, m_hidden) = (null, null, 0);
        m_interporator.Initialize();
    }

    /// <summary>The machine has been out of sight for a moment.</summary>
    public bool IsBlind => m_hidden > Patience;

    /// <param name="placement">A camera of the course that films this piece.</param>
    public void Follow(Camera camera, Transform machine, RailController rail, Placement? placement)
    {
        float delta = App.Current.Clock.Delta;
        TakePlace(rail, placement is { Type: PlacementType.FIX_DIRECTION } or { IsNormalPositionCamera: true } ? placement : null);
        if (m_placement is { Type: PlacementType.FIX_DIRECTION } given)
        {
            (camera.FieldOfView, m_hidden) = (FixedField, 0); // it isn't meant to see the machine all the time
            camera.Transform.SetPositionAndRotation(given.Position, Rotations.FromAngles(given.Angle));
            return;
        }
        m_interpolate_elapse += delta;
        m_time += delta;
        Vector3 place = m_place!.Value, target = m_interporator.Calculate(machine) + s_flank;
        if (m_interpolate_elapse < INTERPOLATE_TIME) place = Rotations.Slerp(m_prev_position, place, m_interpolate_elapse / INTERPOLATE_TIME);
        m_hidden = IsClear(place, machine.Position + s_roof) ? 0 : m_hidden + delta;

        // Far away it looks through a longer lens. A hand holds it.
        camera.FieldOfView = Math.Clamp(2 * MathF.Atan(Shown / Vector3.Distance(place, target)) * 180 / MathF.PI, 13, 48);
        camera.Transform.Position = place;
        camera.Transform.LookAt(target + new Vector3(PerlinNoise.Fbm(m_time, 2), PerlinNoise.Fbm(m_time + 50, 2), PerlinNoise.Fbm(m_time + 90, 2)) * Shake);
    }

    private void TakePlace(RailController rail, Placement? given)
    {
        if (given is not null && m_place != given.Position)
        {
            (m_prev_position, m_interpolate_elapse) = (m_place ?? default, given.IsInterpolate && m_place is not null ? 0 : INTERPOLATE_TIME);
            m_place = given.Position;
        }
        // Another machine that is watched from now on may be in the same stretch.
        float come = rail.DrawnDistance - m_from;
        if (given is null && (m_place is null || m_placement is not null || come < -1 || come > Stretch && !rail.IsCourseOut))
        {
            (m_from, m_interpolate_elapse) = (rail.DrawnDistance, INTERPOLATE_TIME);
            m_place = Choose(rail.Path);
        }
        m_placement = given;
    }

    private Vector3 Choose(LanePath path)
    {
        Span<Vector3> way = stackalloc Vector3[Looks];
        for (int i = 0; i < Looks; i++) way[i] = path.PointAt(m_from + Stretch * i / (Looks - 1)) + s_flank;
        Vector3 middle = way[Looks / 2], across = Vector3.Cross(Vector3.UnitY, way[Looks / 2 + 1] - way[Looks / 2 - 1]), best = middle + Vector3.UnitY;
        across = across.LengthSquared() > 1e-6f ? Vector3.Normalize(across) : Vector3.UnitX;
        int fewest = Looks;
        m_count++;
        for (int i = 0; i < 2 * s_places.Length && fewest > 0; i++)
        {
            (float side, float up) = s_places[i / 2];
            Vector3 place = middle + across * ((i + m_count) % 2 == 0 ? side : -side) + new Vector3(0, up, 0);
            int hidden = 0;
            for (int look = 0; look < Looks && hidden < fewest; look++)
                if (!IsClear(place, way[look]) || IsBelow(place, way[look])) hidden++;
            if (hidden < fewest) (best, fewest) = (place, hidden);
        }
        return best;
    }

    /// <summary>The picture would turn over as the machine passes underneath.</summary>
    private static bool IsBelow(Vector3 place, Vector3 point) => ((place - point) with { Y = 0 }).Length() < 0.45f;

    public static bool IsClear(Vector3 place, Vector3 target)
    {
        Vector3 way = target - place;
        float distance = way.Length();
        return distance < 0.01f || !App.Current.Physics.Raycast(place, way / distance, out _, distance - 0.01f, RaceLayer.BGCollideMask);
    }
}
