/*
 * Places the camera that follows a machine. Turn gathers finger input into yaw, pitch and
 * nearness; Follow sets up a delayed view from behind and then swings it around the machine by
 * those values. After Reset or Restore the next Follow jumps into place. Turn has to be called
 * without fingers too, because a flick runs out there.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Behind and above the watched machine, looking along its lane. Fingers turn it around the machine and bring it nearer.</summary>
internal sealed class ChaseView
{
    private const float HeadingDelay = 0.07f, HeightDelay = 0.12f, Lean = 0.45f;
    private const float YawPerPixel = 0.3f, PitchPerPixel = 0.2f, ZoomPerPixel = 0.002f, Flick = 0.9f;

    private Vector3 m_heading, m_up = Vector3.UnitY;
    private float m_height, m_yaw, m_yaw_speed, m_pitch, m_nearness = 1;
    private bool m_is_fresh = true;

    /// <summary>Starts behind the machine without gliding there.</summary>
    public void Reset() => m_is_fresh = true;

    /// <summary>Also forgets what fingers have done.</summary>
    public void Restore() => (m_is_fresh, m_yaw, m_yaw_speed, m_pitch, m_nearness) = (true, 0, 0, 0, 1);

    public void Turn(in InputController.InputData fingers)
    {
        if (fingers.IsZoom) m_nearness = Math.Clamp(m_nearness - fingers.ZoomDiff * ZoomPerPixel, 0.55f, 2.5f);
        else if (fingers.IsMove)
        {
            m_pitch = Math.Clamp(m_pitch - fingers.MoveDiff.Y * PitchPerPixel, -12, 55);
            // 10 pixels turn by 3 degrees in this call, then by 2.7, 2.43 and so on once the
            // finger lifts. A finger held still stops it.
            m_yaw_speed = fingers.MoveDiff.X * YawPerPixel;
        }
        else if (fingers.IsInput) m_yaw_speed = 0;
        m_yaw = (m_yaw + m_yaw_speed) % 360;
        m_yaw_speed *= Flick;
    }

    public void Follow(Camera camera, Transform machine, RailController? rail, int lanes)
    {
        (float behind, float above, float ahead, float field) = lanes == 5 ? (0.50f, 0.235f, 0.36f, 57f) : (0.43f, 0.205f, 0.33f, 55f);
        float delta = App.Current.Clock.Delta;
        // In a tight curve a delay alone would lose the machine: the heading looks as far ahead as it lags behind.
        Vector3 straight = machine.Position + machine.Forward * ahead, lane = rail?.GetPointAhead(ahead) ?? straight;
        Vector3 forward = lane - machine.Position, flat = new(forward.X, 0, forward.Z);
        // A nearly vertical direction has no usable flat part, so the old heading stays.
        flat = flat.LengthSquared() > 1e-4f ? Vector3.Normalize(flat) : m_heading;
        // A fresh view takes over the current values, which leaves the delays below nothing to
        // catch up with.
        if (m_is_fresh) (m_heading, m_height, m_up, m_is_fresh) = (flat, machine.Position.Y, Vector3.UnitY, false);
        // The tiny Z keeps Normalize from dividing by zero if the blend comes out as zero.
        m_heading = Vector3.Normalize(Rotations.Slerp(m_heading, flat, Share(delta, HeadingDelay)) + new Vector3(0, 0, 1e-7f));
        m_height += (machine.Position.Y - m_height) * Share(delta, HeightDelay);
        m_up = Vector3.Normalize(Vector3.Lerp(m_up, Vector3.Lerp(Vector3.UnitY, machine.Up, Lean), Share(delta, HeadingDelay)));

        camera.FieldOfView = field;
        Vector3 center = machine.Position with { Y = m_height }, target = Vector3.Lerp(straight, lane, 0.6f) + new Vector3(0, 0.01f, 0);
        camera.Transform.Position = center - m_heading * behind + new Vector3(0, above, 0);
        camera.Transform.LookAt(target, m_up);
        if (Math.Abs(m_yaw) < 0.01f && m_pitch == 0 && m_nearness == 1) return;
        // Pitch acts first, around the sideways axis of the heading, then yaw around the vertical.
        // Place and rotation get the same turn, so the view swings around the machine and not away
        // from it.
        Quaternion turn = Rotations.FromAngles(new Vector3(0, m_yaw, 0)) * Rotations.AngleAxis(m_pitch, Vector3.Cross(Vector3.UnitY, m_heading));
        camera.Transform.SetPositionAndRotation(center + Vector3.Transform(camera.Transform.Position - center, turn) * m_nearness, turn * camera.Transform.Rotation);
    }

    /// <summary>
    /// Share of the gap to close in this step, about 63 percent when delta equals delay. Two half
    /// steps leave the same gap as one whole, so the frame rate doesn't change the delay.
    /// </summary>
    private static float Share(float delta, float delay) => 1 - MathF.Exp(-delta / delay);
}
