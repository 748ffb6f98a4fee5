using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>A set of lights for a place, linear colours; the sun points towards the light.</summary>
public sealed record Light(Vector3 Sun, Vector3 SunColour, Vector3 Sky, Vector3 Ground, Vector3 Haze, float HazeDensity)
{
    public static readonly Light Shop = new(
        new(-.55f, .80f, -.30f),
        new(1.75f, 1.58f, 1.30f),
        new(.44f, .46f, .50f),
        new(.32f, .25f, .19f),
        new(.70f, .60f, .50f),
        .12f
    );
    public static readonly Light Stadium = new(
        new(.35f, .90f, -.25f),
        new(1.55f, 1.68f, 1.95f),
        new(.26f, .30f, .52f),
        new(.14f, .14f, .30f),
        new(.03f, .04f, .12f),
        .17f
    );
    public static readonly Light Garden = new(
        new(.50f, .72f, -.42f),
        new(2.05f, 1.86f, 1.50f),
        new(.42f, .51f, .62f),
        new(.24f, .24f, .15f),
        new(.62f, .74f, .78f),
        .09f
    );

    /// <summary>Bright from all sides: dark parts must still read at the size of a thumbnail.</summary>
    public static readonly Light Picture = new(
        new(.35f, .95f, .45f),
        new(2.3f, 2.2f, 2.1f),
        new(1.15f, 1.2f, 1.3f),
        new(.6f, .58f, .6f),
        Vector3.Zero,
        HazeDensity: 0
    );
    public static readonly Light Garage = new(
        new(.50f, .95f, -.45f),
        new(1.90f, 1.82f, 1.70f),
        new(.34f, .40f, .50f),
        new(.16f, .15f, .17f),
        Vector3.Zero,
        HazeDensity: 0
    );
}

/// <summary>The surroundings that glossy things mirror, as radiance by direction.</summary>
public static class Surroundings
{
    /// <summary>A dark room with three soft boxes of light.</summary>
    public static Vector3 Studio(Vector3 d)
    {
        Vector3 room = new Vector3(.10f, .105f, .12f) + new Vector3(.06f) * MathF.Max(0, d.Y);
        room += new Vector3(.30f, .31f, .33f) * MathF.Exp(-MathF.Pow(d.Y / .09f, 2));
        return room
            + new Vector3(3.2f) * Box(d, new(.45f, .9f, -.25f), .42f, .22f)
            + new Vector3(.55f, .62f, .75f) * 2.4f * Box(d, new(-1, .55f, .35f), .55f, .16f)
            + new Vector3(.50f, .46f, .40f) * 3 * Box(d, new(.2f, .45f, 1), .9f, .05f);
    }

    /// <summary>The studio with bright walls, for item pictures.</summary>
    public static Vector3 BrightStudio(Vector3 d) => Studio(d) + new Vector3(.55f, .57f, .62f) * (.6f + .4f * d.Y);

    /// <summary>Night blue with six small lamps in a ring.</summary>
    public static Vector3 Stadium(Vector3 d)
    {
        Vector3 light = new Vector3(.05f, .06f, .16f) + new Vector3(.16f, .12f, .30f) * MathF.Exp(-MathF.Pow((d.Y - .08f) / .14f, 2));
        for (int i = 0; i < 6; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.Tau / 6 + .4f);
            light += new Vector3(3.4f, 3.6f, 4f) * Box(d, new(sin, .75f, cos), .17f, .09f);
        }
        return light;
    }

    /// <summary>Blue sky with clouds and a sun, green below.</summary>
    public static Vector3 Garden(Vector3 d)
    {
        if (d.Y < 0)
            return Vector3.Lerp(new(.30f, .40f, .22f), new(.10f, .16f, .07f), MathF.Min(1, -d.Y * 3));
        var sky = Vector3.Lerp(new(.95f, 1.02f, 1.05f), new(.28f, .50f, .92f), MathF.Pow(d.Y, .6f));
        float cloud = MathF.Sin(d.X * 5 + 1.3f) * MathF.Sin(d.Z * 4.3f + .4f) + .5f * MathF.Sin(d.X * 11 + d.Z * 9);
        sky += new Vector3(.9f) * Smooth(.25f, .9f, cloud) * Smooth(.08f, .3f, d.Y);
        float sun = Vector3.Dot(d, Vector3.Normalize(new Vector3(.50f, .72f, -.42f)));
        return sky + new Vector3(4, 3.7f, 3) * Smooth(.955f, .985f, sun);
    }

    /// <summary>A soft-edged rectangle of light seen in a direction, by its half sizes.</summary>
    private static float Box(Vector3 d, Vector3 towards, float halfWidth, float halfHeight)
    {
        towards = Vector3.Normalize(towards);
        var across = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, towards));
        var up = Vector3.Cross(towards, across);
        float depth = Vector3.Dot(d, towards);
        if (depth <= .01f)
            return 0;
        float x = MathF.Abs(Vector3.Dot(d, across) / depth),
            y = MathF.Abs(Vector3.Dot(d, up) / depth);
        return Smooth(halfWidth + .05f, halfWidth - .05f, x) * Smooth(halfHeight + .05f, halfHeight - .05f, y);
    }

    public static float Smooth(float from, float to, float value)
    {
        float t = Math.Clamp((value - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }
}
