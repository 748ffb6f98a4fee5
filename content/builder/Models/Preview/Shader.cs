/*
 * Computes the colour of one point from light, surface and viewing direction. Light adds up
 * diffuse light, the sun's highlight, the mirrored surroundings and a rim of sky light, blends in
 * haze and hands the sum to Tone, which turns it into a display colour. Blurred supplies the
 * mirrored part by asking the caller's surroundings function in one or five directions. Nothing is
 * kept between calls.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>The look's shading of one point, the same sums that the game's shader makes.</summary>
internal static class Shader
{
    public static Vector3 Light(
        Light light,
        Func<Vector3, Vector3> surroundings,
        Surface surface,
        Vector3 colour,
        Vector3 n,
        Vector3 v,
        float a,
        float sunlit,
        float distance
    )
    {
        (float gloss, float reflect, float metal, float translucent) = surface;
        // A negative reflect marks a surface that shines by itself: its size is the brightness, so
        // -2 doubles the colour, and neither sun, surroundings nor haze is applied.
        if (reflect < 0)
            return Tone(colour * -reflect);
        var sun = Vector3.Normalize(light.Sun);
        float nl = Vector3.Dot(n, sun),
            nv = Math.Clamp(Vector3.Dot(n, v), 0, 1);
        Vector3 ambient = Vector3.Lerp(light.Ground, light.Sky, n.Y / 2 + .5f) * a;
        float sunlight = MathF.Max(nl, 0) * sunlit;
        Vector3 sum =
            colour
            * (1 - metal)
            * (ambient + light.SunColour * (sunlight * (.35f + .65f * a) + .35f * translucent * a * MathF.Max(.3f - nl, 0)));
        var tint = Vector3.Lerp(Vector3.One, colour, metal);
        float f0 = .045f + (1 - .045f) * metal;
        float fresnel = f0 + (1 - f0) * gloss * MathF.Pow(1 - nv, 5);
        var half = Vector3.Normalize(sun + v);
        // Gloss 0 gives exponent 1, a broad sheen, and gloss 1 gives 2048, a pinpoint; (e + 8) /
        // 25 below brightens the highlight as it narrows.
        float e = MathF.Pow(2, 11 * gloss);
        sum +=
            tint
            * light.SunColour
            * (reflect * sunlight * MathF.Pow(MathF.Max(0, Vector3.Dot(n, half)), e) * (e + 8) / 25 * .16f * (4 * f0 + .3f));
        var mirrored = Vector3.Normalize(2 * Vector3.Dot(n, v) * n - v);
        sum += tint * Blurred(surroundings, mirrored, 1 - gloss) * (fresnel * reflect * (a + (1 - a) * .15f));
        sum += light.Sky * (MathF.Pow(1 - nv, 3) * .22f * a * (n.Y / 2 + .5f));
        if (light.HazeDensity > 0)
            sum = Vector3.Lerp(sum, light.Haze, 1 - MathF.Exp(-MathF.Pow(distance * light.HazeDensity, 1.5f)));
        return Tone(sum);
    }

    /// <summary>Rough surfaces mirror a blurred picture; a few spread directions stand in for it.</summary>
    private static Vector3 Blurred(Func<Vector3, Vector3> surroundings, Vector3 d, float rough)
    {
        if (rough < .08f)
            return surroundings(d);
        // The helper axis must not run along d, or the cross product would be zero and normalising
        // it would give NaN.
        var side = Vector3.Normalize(Vector3.Cross(MathF.Abs(d.Y) < .9f ? Vector3.UnitY : Vector3.UnitX, d));
        var other = Vector3.Cross(d, side);
        float spread = rough * .8f;
        return (
                surroundings(d)
                + surroundings(Vector3.Normalize(d + side * spread))
                + surroundings(Vector3.Normalize(d - side * spread))
                + surroundings(Vector3.Normalize(d + other * spread))
                + surroundings(Vector3.Normalize(d - other * spread))
            ) / 5;
    }

    private static Vector3 Tone(Vector3 colour)
    {
        Vector3 x = colour * .8f;
        // For large inputs the curve tends to 2.51 / 2.43, about 1.03, hence the clamp after it.
        x = x * (x * 2.51f + new Vector3(.03f)) / (x * (x * 2.43f + new Vector3(.59f)) + new Vector3(.14f));
        x = Vector3.Clamp(x, Vector3.Zero, Vector3.One);
        x = new Vector3(MathF.Pow(x.X, 1 / 2.2f), MathF.Pow(x.Y, 1 / 2.2f), MathF.Pow(x.Z, 1 / 2.2f));
        float grey = Vector3.Dot(x, new Vector3(.30f, .59f, .11f));
        // Moves each channel 16% further from grey without clamping again: (1, 0, 0) becomes about
        // (1.11, -.05, -.05).
        return new Vector3(grey) + (x - new Vector3(grey)) * 1.16f;
    }
}
