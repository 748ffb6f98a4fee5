namespace Tavrin.Content.Models;

public enum Zone : byte
{
    Skirt,
    Top,
    Wall,
    Floor,
    Under,
}

/// <summary>One point of the cross-section; its zone colours the strip that starts there.</summary>
public readonly record struct ProfilePoint(float X, float Y, float Ambient, Zone Zone, int Lane = 0);

/// <summary>The cross-section of track: floors and walls for any number of lanes, closed below.</summary>
public static class TrackProfile
{
    /// <summary>Outer edge seen from the boundary of the outermost lane, with rim and skirt and as a plain wall. Two plain walls on one
    /// boundary stand in each other: the outside of either is thinner than the inside, or its white would shine through into the next
    /// lane.</summary>
    private static readonly (float X, float Y, float Ambient, Zone Zone, float PlainX)[] Edge =
    [
        (-.0090f, -.0115f, .50f, Zone.Skirt, -.0030f),
        (-.0086f, -.0010f, .85f, Zone.Skirt, -.0030f),
        (-.0042f, .0040f, .72f, Zone.Skirt, -.0030f),
        (-.0036f, .0400f, .62f, Zone.Top, -.0023f),
        (-.0064f, .0420f, .85f, Zone.Top, -.0023f),
        (-.0064f, .0480f, 1, Zone.Top, -.0021f),
        (-.0050f, .0500f, 1, Zone.Top, -.0012f),
        (.0012f, .0500f, 1, Zone.Top, .0012f),
        (.0024f, .0482f, 1, Zone.Wall, .0024f),
        (.0032f, .0040f, .60f, Zone.Floor, .0032f),
    ];

    /// <param name="left">1 with rim and skirt, 0 a plain wall; in between while a lane moves to the edge.</param>
    /// <param name="thicker">Added to every wall on both sides, for a piece that stands over another one.</param>
    public static ProfilePoint[] Make(int lanes, float pitch, float left, float right, float thicker = 0)
    {
        var points = new List<ProfilePoint>();
        float half = lanes * pitch / 2;
        foreach ((float x, float y, float ambient, Zone zone, float plain) in Edge)
            points.Add(new ProfilePoint(-half + plain + (x - plain) * left + (x > 0 ? thicker : -thicker), y, ambient, zone, 1));
        for (int lane = 1; lane <= lanes; lane++)
        {
            float from = -half + (lane - 1) * pitch,
                to = from + pitch;
            points.Add(new(from + .0066f + thicker, 0, .66f, Zone.Floor, lane));
            points.Add(new(from + .0260f, 0, 1, Zone.Floor, lane));
            points.Add(new(to - .0260f, 0, 1, Zone.Floor, lane));
            points.Add(new(to - .0066f - thicker, 0, .66f, Zone.Floor, lane));
            if (lane == lanes)
                break;
            points.Add(new(to - .0032f - thicker, .0040f, .60f, Zone.Wall));
            points.Add(new(to - .0024f - thicker, .0482f, 1, Zone.Top));
            points.Add(new(to - .0012f - thicker, .0500f, 1, Zone.Top));
            points.Add(new(to + .0012f + thicker, .0500f, 1, Zone.Top));
            points.Add(new(to + .0024f + thicker, .0482f, 1, Zone.Wall));
            points.Add(new(to + .0032f + thicker, .0040f, .60f, Zone.Floor, lane + 1));
        }
        // The right edge is the left one mirrored; a strip takes the zone of the point it starts at.
        for (int i = Edge.Length - 1; i >= 0; i--)
        {
            (float x, float y, float ambient, Zone _, float plain) = Edge[i];
            Zone zone = i > 0 ? Edge[i - 1].Zone : Zone.Under;
            points.Add(new(half - plain - (x - plain) * right - (x > 0 ? thicker : -thicker), y, ambient, zone));
        }
        return [.. points];
    }

    /// <summary>The same outline with plain walls and a flat floor, for contacts.</summary>
    public static ProfilePoint[] Contact(int lanes, float pitch, float left, float right)
    {
        var points = new List<ProfilePoint>();
        float half = lanes * pitch / 2;
        points.Add(new(-half - .0030f - .0034f * left, -.0115f, 1, Zone.Wall));
        points.Add(new(-half - .0030f - .0034f * left, .0500f, 1, Zone.Wall));
        points.Add(new(-half + .0020f, .0500f, 1, Zone.Wall));
        points.Add(new(-half + .0032f, 0, 1, Zone.Wall));
        for (int lane = 1; lane < lanes; lane++)
        {
            float at = -half + lane * pitch;
            points.Add(new(at - .0032f, 0, 1, Zone.Wall));
            points.Add(new(at - .0020f, .0500f, 1, Zone.Wall));
            points.Add(new(at + .0020f, .0500f, 1, Zone.Wall));
            points.Add(new(at + .0032f, 0, 1, Zone.Wall));
        }
        points.Add(new(half - .0032f, 0, 1, Zone.Wall));
        points.Add(new(half - .0020f, .0500f, 1, Zone.Wall));
        points.Add(new(half + .0030f + .0034f * right, .0500f, 1, Zone.Wall));
        points.Add(new(half + .0030f + .0034f * right, -.0115f, 1, Zone.Wall));
        return [.. points];
    }
}
