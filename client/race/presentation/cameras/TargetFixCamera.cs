using System.Numerics;
using Placement = Tavrin.Client.Race.CameraPlacementList.CameraPlacement;
using PlacementType = Tavrin.Client.Race.CameraPlacementList.PlacementType;

namespace Tavrin.Client.Race;

/// <summary>Stands where the course has put a camera, and turns after the machine. A hand holds it.</summary>
internal sealed class TargetFixCamera
{
    /// <summary>Half the height of the picture at the machine, in metres.</summary>
    private const float Shown = 0.36f,
        Shake = 0.012f;
    private const float Patience = 0.2f,
        INTERPOLATE_TIME = 1,
        FixedField = 45,
        LongestLens = 13,
        WidestLens = 48;
    private static readonly Vector3 s_roof = new(0, 0.045f, 0),
        s_flank = new(0, 0.022f, 0);

    private readonly ObjectInterporator m_interporator = new();
    private Vector3? m_place;
    private Vector3 m_prev_position;
    private float m_hidden,
        m_time,
        m_interpolate_elapse = INTERPOLATE_TIME;

    public void Reset()
    {
        (m_place, m_hidden) = (null, 0);
        m_interporator.Initialize();
    }

    /// <summary>The machine has been out of sight for a moment.</summary>
    public bool IsBlind => m_hidden > Patience;

    public void Follow(Camera camera, Transform machine, Placement placement)
    {
        if (placement.Type == PlacementType.FIX_DIRECTION)
        {
            (camera.FieldOfView, m_hidden) = (FixedField, 0); // it isn't meant to see the machine all the time
            camera.Transform.SetPositionAndRotation(placement.Position, Rotations.FromAngles(placement.Angle));
            return;
        }
        if (m_place != placement.Position)
        {
            (m_prev_position, m_interpolate_elapse) = (
                m_place ?? default,
                placement.IsInterpolate && m_place is not null ? 0 : INTERPOLATE_TIME
            );
            m_place = placement.Position;
        }
        float delta = App.Current.Clock.Delta;
        m_interpolate_elapse += delta;
        m_time += delta;
        Vector3 place = placement.Position,
            target = m_interporator.Calculate(machine) + s_flank;
        if (m_interpolate_elapse < INTERPOLATE_TIME)
            place = Rotations.Slerp(m_prev_position, place, m_interpolate_elapse / INTERPOLATE_TIME);
        m_hidden = Sight.IsClear(place, machine.Position + s_roof) ? 0 : m_hidden + delta;

        // Far away it looks through a longer lens.
        camera.FieldOfView = Math.Clamp(2 * MathF.Atan(Shown / Vector3.Distance(place, target)) * 180 / MathF.PI, LongestLens, WidestLens);
        camera.Transform.Position = place;
        camera.Transform.LookAt(
            target + new Vector3(PerlinNoise.Fbm(m_time, 2), PerlinNoise.Fbm(m_time + 50, 2), PerlinNoise.Fbm(m_time + 90, 2)) * Shake
        );
    }
}
