/*
 * Computes small white pictures whose shape lies in the alpha channel alone. All pairs a texture
 * name with a function that draws the picture when called. Soft shapes go through Field, directly
 * or by way of Radial, which asks a function for the alpha at every pixel; hard-edged ones are
 * drawn with SkiaSharp through Picture.Draw. Random shapes use fixed seeds, so a rebuild with the
 * same runtime repeats them.
 */
using SkiaSharp;

namespace Tavrin.Content.Models;

/// <summary>Small soft pictures for dust, sparks, streaks, rings and shadows; white, tinted when drawn.</summary>
internal static class Sprites
{
    /// <summary>
    /// The powers are taken of values cut off at 0, because a negative base with a broken exponent
    /// gives NaN and the corners of a square lie beyond r = 1. A higher exponent draws the light
    /// together: at r = .5, 1.6 leaves .33 and 2.6 leaves .16.
    /// </summary>
    public static readonly (string Name, Func<Picture> Draw)[] All =
    [
        ("static_shadow_slim", () => MachineShadow(false)),
        ("fx_dust", () => Radial(64, r => MathF.Pow(MathF.Max(0, 1 - r), 1.6f))),
        ("fx_glow", () => Radial(64, r => MathF.Pow(MathF.Max(0, 1 - r), 2.6f))),
        ("fx_disc", () => Radial(64, r => Surroundings.Smooth(1, .9f, r))),
        ("fx_ring", () => Radial(128, r => Surroundings.Smooth(.14f, .02f, MathF.Abs(r - .84f)))),
        ("fx_streak", () =>
            Field(128, 32, (x, y) => MathF.Pow(MathF.Max(0, 1 - MathF.Abs(y)), 1.5f) * MathF.Pow(MathF.Max(0, 1 - MathF.Abs(x)), .8f))
        ),
        ("fx_spark", () => Field(64, 64, (x, y) =>
            {
                float ax = MathF.Abs(x),
                    ay = MathF.Abs(y);
                // Two crossed rays and a round core. At the centre they add up to 3 and are cut to
                // 1; at (.5, 0) about .5 is left, at (.5, .5) almost nothing.
                return MathF.Min(
                    1,
                    MathF.Max(0, 1 - ax) * MathF.Exp(-ay * 16)
                        + MathF.Max(0, 1 - ay) * MathF.Exp(-ax * 16)
                        + MathF.Exp(-(x * x + y * y) * 30)
                );
            })),
        ("fx_smoke", Smoke),
        ("fx_star", () => Shape(64, 10, 27, 12)),
        ("fx_confetti", () => Picture.Draw(32, 32, c =>
            {
                using var p = new SKPaint { Color = SKColors.White, IsAntialias = true };
                c.DrawRoundRect(SKRect.Create(6, 2, 20, 28), 3, 3, p);
            })),
        ("fx_lines", () => Picture.Draw(512, 512, c =>
            {
                // Thin wedges towards the middle for speed and cut-ins.
                var random = new Random(11);
                using var paint = new SKPaint { IsAntialias = true };
                c.Translate(256, 256);
                for (int i = 0; i < 90; i++)
                {
                    // Turns add up, as the canvas is not restored between wedges. Ninety steps of
                    // at least 4 degrees make 360 or more, so the circle closes without a gap.
                    c.RotateDegrees(4 + random.NextSingle() * .8f);
                    paint.Color = new SKColor(255, 255, 255, (byte)random.Next(70, 200));
                    using var builder = new SKPathBuilder();
                    builder.MoveTo(150 + random.Next(70), 0);
                    // The wide end lies at 380, beyond the corner's distance of about 362 from the
                    // middle, so it falls outside the picture.
                    builder.LineTo(380, -2 - random.NextSingle() * 4);
                    builder.LineTo(380, 2 + random.NextSingle() * 4);
                    builder.Close();
                    using SKPath path = builder.Detach();
                    c.DrawPath(path, paint);
                }
            })),
    ];

    /// <summary>Dark quad with four spots under the wheels; the slim one for a machine without wheels.</summary>
    public static Picture MachineShadow(bool wheels) => Field(128, 192, (x, y) =>
        {
            // Half sizes in units of the quad (113 x 172 mm).
            float w = wheels ? .80f : .52f,
                edge = MathF.Max(MathF.Abs(x) / w, MathF.Abs(y) / .88f);
            // The greater of the two distances makes the body's outline a rectangle. The factor
            // .85 leaves the wheel spots room to be darker.
            float dark = Surroundings.Smooth(1.12f, .45f, edge) * .85f;
            if (wheels)
                foreach (int sx in new[] { -1, 1 })
                foreach (int sy in new[] { -1, 1 })
                {
                    // Distance from the wheel's centre in units of the spot. On the quad .21 and
                    // .16 come to about 12 and 14 mm, so the spot looks nearly round there.
                    float dx = (x - sx * .70f) / .21f,
                        dy = (y - sy * .465f) / .16f;
                    // Takes the darker of body and spot; a sum would overshoot where they overlap.
                    dark = MathF.Max(dark, MathF.Exp(-(dx * dx + dy * dy) * .9f));
                }
            return dark;
        });

    /// <summary>
    /// Here r is 1 at the middle of an edge and about 1.41 in a corner, so alpha must cope with
    /// values above 1.
    /// </summary>
    private static Picture Radial(int size, Func<float, float> alpha) => Field(size, size, (x, y) => alpha(MathF.Sqrt(x * x + y * y)));

    /// <summary>
    /// Calls alpha with x to the right and y upwards, both from -1 to 1 and taken at pixel centres:
    /// a width of 64 runs from -.984 to .984.
    /// </summary>
    private static Picture Field(int width, int height, Func<float, float, float> alpha)
    {
        var picture = new Picture(width, height);
        for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
        {
            int at = (y * width + x) * 4;
            picture.Pixels[at] = picture.Pixels[at + 1] = picture.Pixels[at + 2] = 255;
            // Clamped before the cast, which would otherwise wrap or garble values outside a byte.
            // Adding .5 rounds, so .5 becomes 128.
            picture.Pixels[at + 3] = (byte)(Math.Clamp(alpha((x + .5f) / width * 2 - 1, 1 - (y + .5f) / height * 2), 0, 1) * 255 + .5f);
        }
        return picture;
    }

    private static Picture Smoke()
    {
        // The puffs are fixed by ToArray; without it the query would run anew for every pixel and
        // draw new random numbers.
        var random = new Random(2);
        (float X, float Y, float R)[] puffs = Enumerable
            .Range(0, 12)
            .Select(_ => (X: random.NextSingle() * .9f - .45f, Y: random.NextSingle() * .9f - .45f, R: .25f + random.NextSingle() * .25f))
            .ToArray();
        // Three puff centres on one spot reach the limit of 1. Some puffs stretch past the border,
        // hence the fade by distance from the middle.
        return Field(128, 128, (x, y) =>
            MathF.Min(1, puffs.Sum(p => .34f * MathF.Max(0, 1 - MathF.Sqrt((x - p.X) * (x - p.X) + (y - p.Y) * (y - p.Y)) / p.R)))
            * Surroundings.Smooth(1, .7f, MathF.Sqrt(x * x + y * y))
        );
    }

    /// <summary>
    /// Counts outer and inner corners together, so 10 gives a star of five rays. An odd number
    /// would put two outer corners side by side where the outline closes.
    /// </summary>
    private static Picture Shape(int size, int points, float outer, float inner) => Picture.Draw(size, size, canvas =>
        {
            using var builder = new SKPathBuilder();
            for (int i = 0; i < points; i++)
            {
                (float sin, float cos) = MathF.SinCos(i * MathF.Tau / points);
                float r = i % 2 == 0 ? outer : inner;
                if (i == 0)
                    builder.MoveTo(size / 2f + r * sin, size / 2f - r * cos);
                else
                    builder.LineTo(size / 2f + r * sin, size / 2f - r * cos);
            }
            builder.Close();
            using SKPath path = builder.Detach();
            using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
            canvas.DrawPath(path, paint);
        });
}
