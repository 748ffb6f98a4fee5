using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>One way to film a machine. Places are metres to its right, above its lane and ahead of it along the lane: so a shot takes every
/// bend.</summary>
/// <param name="Seconds">Real ones: slow motion doesn't make it longer.</param>
public sealed record Shot(string Name, Vector3 From, Vector3 To, float Field, float Seconds)
{
    /// <summary>Seconds: for less than that nobody cuts to another picture.</summary>
    public const float Shortest = 1.25f;

    /// <summary>How high the machine stands in the picture: plates hang above, bands cross the middle, the announcer speaks below.</summary>
    public const float UsualHeight = 0.36f;

    private const float Bend = 0.9f,
        Rise = 1.1f,
        MostAside = 0.22f,
        Middle = 0.02f,
        Narrowest = 14,
        WidestAspect = 1.2f;

    public float Height { get; init; } = UsualHeight;

    /// <summary>A place on the lane to stand at, in place of riding with the machine.</summary>
    public float? Stand { get; init; }

    /// <summary>Metres that the picture shows from its left to its right side at the machine; 0 = the field stays as it is.</summary>
    public float Shown { get; init; }

    /// <summary>How far away, in metres, a rival still belongs into the picture.</summary>
    public float Reach { get; init; } = Rivals.Reach;

    /// <summary>Of a machine that rolls out after its goal.</summary>
    public bool IsAtRest { get; init; }
    public Shot Mirrored => this with { From = From with { X = -From.X }, To = To with { X = -To.X } };

    /// <param name="share">0 to 1 of the shot.</param>
    public Vector3 EyeAt(LanePath path, float distance, float share)
    {
        var aside = Vector3.Lerp(From, To, share * share * (3 - 2 * share));
        if (Stand is { } stand)
            distance = stand;
        float at = distance + aside.Z;
        Vector3 place = path.PointAt(at),
            way = path.PointAt(at + 0.2f) - path.PointAt(at - 0.2f);
        float length = MathF.Sqrt(way.X * way.X + way.Z * way.Z);
        Vector3 right = length > 1e-4f ? new Vector3(way.Z, 0, -way.X) / length : Vector3.UnitX;
        // In bends walls come between: it looks over them.
        float bend = Stand is null ? 1 - Vector3.Distance(path.PointAt(distance - Bend), path.PointAt(distance + Bend)) / (2 * Bend) : 0;
        return place with { Y = (place.Y + path.PointAt(distance).Y) / 2 + aside.Y + Rise * Math.Max(0, bend) } + right * aside.X;
    }

    public float FieldAt(float away, float aspect) => Shown > 0 ? FieldFor(Shown, away, aspect, Field) : Field;

    /// <summary>The lens that shows so many metres from left to right, so far away. A wide window shows more: else it would cut off the
    /// ends of a machine that drives up or down the picture.</summary>
    public static float FieldFor(float shown, float away, float aspect, float widest, float narrowest = Narrowest) =>
        Math.Clamp(2 * MathF.Atan(shown / Math.Min(aspect, WidestAspect) / 2 / away) * 180 / MathF.PI, narrowest, widest);

    /// <param name="share">0 to 1 of the shot.</param>
    /// <param name="rival">Drawn into the picture as far as the own machine stays well inside.</param>
    internal CameraPose Film(RailController rail, Transform filmed, float aspect, float share, Vector3? rival, SoftTurn turn)
    {
        Vector3 eye = EyeAt(rail.Path, IsAtRest ? rail.BodyDistance : rail.DrawnDistance, share),
            machine = filmed.Position + new Vector3(0, Middle, 0);
        return Aim(eye, machine, aspect, FieldAt(Vector3.Distance(eye, machine), aspect), Height, rival, turn);
    }

    /// <param name="height">Where the machine stands in the picture, 0 to 1.</param>
    internal static CameraPose Aim(
        Vector3 eye,
        Vector3 machine,
        float aspect,
        float field,
        float height,
        Vector3? rival = null,
        SoftTurn? turn = null
    )
    {
        Quaternion straight = Rotations.Look(machine - eye, Vector3.UnitY);
        float half = MathF.Tan(field * MathF.PI / 360),
            aside = 0,
            most = MostAside * 2 * half * aspect;
        if (rival is { } other && Vector3.Transform(other - eye, Quaternion.Conjugate(straight)) is { Z: > 0.1f } seen)
        {
            float angle = MathF.Atan(seen.X / seen.Z);
            aside = Math.Clamp(angle / 2, -most, most);
            if (Math.Abs(angle - aside) > MathF.Atan(half * aspect))
                aside = 0; // still outside
        }
        aside = turn?.Follow(aside) ?? aside;
        return new CameraPose(eye, Rotations.FromAngles(0, aside * 180 / MathF.PI, 0) * straight * Tilt(height, half), field);
    }

    /// <summary>For a lens that looks straight at the machine.</summary>
    /// <param name="height">Where the machine stands in the picture, 0 to 1.</param>
    /// <param name="half">Half of the picture's height, one metre away.</param>
    internal static Quaternion Tilt(float height, float half) =>
        Rotations.FromAngles(-MathF.Atan((1 - 2 * height) * half) * 180 / MathF.PI, 0, 0);
}

/// <summary>The lens turns softly from one rival to another, however often they change places.</summary>
internal sealed class SoftTurn
{
    /// <summary>Real seconds.</summary>
    private const float Delay = 0.1f;
    private float? m_angle;

    /// <summary>After a cut it looks there at once.</summary>
    public void Reset() => m_angle = null;

    public float Follow(float angle)
    {
        m_angle = m_angle is { } old ? float.Lerp(old, angle, 1 - MathF.Exp(-App.Current.Clock.UnscaledDelta / Delay)) : angle;
        return m_angle.Value;
    }
}
