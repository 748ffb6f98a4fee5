/*
 * Places a camera behind and above a machine on each call of Follow. Heading, height and tilt are
 * kept between calls and drawn towards the machine's by Share, while its horizontal place is taken
 * over at once. After Reset the next call starts from the machine's own heading and height, with
 * the camera upright.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Behind and above the watched machine, looking along its lane.</summary>
internal sealed class ChaseView
{
    private const float HeadingDelay = 0.07f, HeightDelay = 0.12f, Lean = 0.45f;

    private Vector3 m_heading, m_up = Vector3.UnitY;
    private float m_height;
    private bool m_is_fresh = true;

    public void Reset() => m_is_fresh = true;

    public void Follow(Camera camera, Transform machine, RailController? rail, int lanes)
    {
        (float behind, float above, float ahead, float field) = lanes == 5 ? (0.50f, 0.235f, 0.36f, 57f) : (0.43f, 0.205f, 0.33f, 55f);
        float delta = App.Current.Clock.Delta;
        // In a tight curve a delay alone would lose the machine: the heading looks as far ahead as it lags behind.
        Vector3 straight = machine.Position + machine.Forward * ahead, lane = rail?.GetPointAhead(ahead) ?? straight;
        Vector3 forward = lane - machine.Position, flat = new(forward.X, 0, forward.Z);
        // A lane that runs straight up or down has no direction on the ground; the last heading
        // stays, because normalising next to nothing gives no usable one.
        flat = flat.LengthSquared() > 1e-4f ? Vector3.Normalize(flat) : m_heading;
        if (m_is_fresh) (m_heading, m_height, m_up, m_is_fresh) = (flat, machine.Position.Y, Vector3.UnitY, false);
        m_heading = Vector3.Normalize(Rotations.Slerp(m_heading, flat, Share(delta, HeadingDelay)) + new Vector3(0, 0, 1e-7f));
        m_height += (machine.Position.Y - m_height) * Share(delta, HeightDelay);
        m_up = Vector3.Normalize(Vector3.Lerp(m_up, Vector3.Lerp(Vector3.UnitY, machine.Up, Lean), Share(delta, HeadingDelay)));

        camera.FieldOfView = field;
        camera.Transform.Position = machine.Position with { Y = m_height } - m_heading * behind + new Vector3(0, above, 0);
        camera.Transform.LookAt(Vector3.Lerp(straight, lane, 0.6f) + new Vector3(0, 0.01f, 0), m_up);
    }

    /// <summary>
    /// Independent of the frame rate: after one delay about 63 % of the way is done, in one frame
    /// or in ten.
    /// </summary>
    private static float Share(float delta, float delay) => 1 - MathF.Exp(-delta / delay);
}
