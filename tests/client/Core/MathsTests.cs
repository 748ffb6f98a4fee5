/*
 * Checks easing curves, noise and camera placement against values that can be worked out by hand.
 * The camera tests don't compare positions: they turn the box's corners into camera space and
 * measure where these land in the picture. Tolerances are given as decimal places or ranges,
 * because the arithmetic is in floats.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Core;

public class MathsTests : ClientTest
{
    /// <summary>
    /// Values expected at time 0, 2 and 4 of 4, on the way from 10 to 20. Quadratic.In at half time
    /// is 10 + 10 × 0.5² = 12.5. The exponential curves don't quite touch their ends: In starts at
    /// 10 + 10 × 2^-10 = 10.00977.
    /// </summary>
    public static TheoryData<string, Func<float, float, float, float, float>, float, float, float> Curves =>
        new()
        {
            { "Linear", Easing.Linear, 10, 15, 20 },
            { "Quadratic.In", Easing.Quadratic.In, 10, 12.5f, 20 },
            { "Quadratic.Out", Easing.Quadratic.Out, 10, 17.5f, 20 },
            { "Quadratic.InOut", Easing.Quadratic.InOut, 10, 15, 20 },
            { "Cubic.Out", Easing.Cubic.Out, 10, 18.75f, 20 },
            { "Cubic.InOut", Easing.Cubic.InOut, 10, 15, 20 },
            { "Quartic.Out", Easing.Quartic.Out, 10, 19.375f, 20 },
            { "Quintic.In", Easing.Quintic.In, 10, 10.3125f, 20 },
            { "Quintic.Out", Easing.Quintic.Out, 10, 19.6875f, 20 },
            { "Sinusoidal.In", Easing.Sinusoidal.In, 10, 12.929f, 20 },
            { "Sinusoidal.InOut", Easing.Sinusoidal.InOut, 10, 15, 20 },
            { "Exponential.In", Easing.Exponential.In, 10.00977f, 10.3125f, 20 },
            { "Exponential.InOut", Easing.Exponential.InOut, 10.00488f, 15, 19.99512f },
            { "Circular.In", Easing.Circular.In, 10, 11.33975f, 20 },
            { "Circular.InOut", Easing.Circular.InOut, 10, 15, 20 },
        };

    [Theory, MemberData(nameof(Curves))]
    public void Curves_run_from_start_to_target(
        string name,
        Func<float, float, float, float, float> curve,
        float begin,
        float middle,
        float end
    )
    {
        Assert.NotEmpty(name);
        Assert.Equal(begin, curve(0, 10, 20, 4), 3);
        Assert.Equal(middle, curve(2, 10, 20, 4), 3);
        Assert.Equal(end, curve(4, 10, 20, 4), 3);
    }

    [Fact]
    public void Noise_is_zero_on_the_lattice_and_continuous_between()
    {
        // Whole numbers are lattice points, where gradient noise is zero, negative ones included.
        Assert.All(Enumerable.Range(-3, 300), x => Assert.Equal(0, PerlinNoise.Noise(x)));
        Assert.Equal(0, PerlinNoise.Noise(3, -7, 255));
        float before = 0;
        for (float x = 0; x < 300; x += 0.01f)
        {
            float now = PerlinNoise.Noise(x, x / 3, -x / 7);
            Assert.InRange(now, -1, 1);
            // Steps of 0.01 may change the value by 0.1 at most, so a jump at a cell border would
            // show. The start value 0 fits, as the walk begins on a lattice point.
            Assert.InRange(now - before, -0.1f, 0.1f);
            before = now;
        }
        // One octave is the noise at half strength, and no octaves give 0.
        Assert.Equal(PerlinNoise.Noise(0.3f, 0.6f) / 2, PerlinNoise.Fbm(0.3f, 0.6f, 1));
        Assert.Equal(0, PerlinNoise.Fbm(0.3f, 0));
    }

    [Fact]
    public void The_camera_sees_the_whole_box_and_not_much_more()
    {
        // The result is half the horizontal angle: atan(tan 30° × 1080 / 1920) = atan(0.3248) =
        // 17.99°.
        Assert.Equal(17.99f, CameraUtility.CalculateFovHorizontal(1080, 1920, 60), 2);
        var box = new Bounds(new Vector3(3, 1, -2), new Vector3(0.5f, 2, 1));
        Quaternion rotation = Rotations.FromAngles(30, 200, 0);
        Vector3 eye = CameraUtility.CalculateKeepInSightPosition(box, rotation, 60, 0.1f, 1080, 1920);
        Vector3[] inside = CameraUtility
            .CornersOf(box)
            .Select(corner => Vector3.Transform(corner - eye, Quaternion.Inverse(rotation)))
            .ToArray();
        float slope = MathF.Tan(30 * MathF.PI / 180);
        // The share of the half picture that the farthest corner takes, with 1 as the edge. X is
        // scaled by 1920 / 1080 because the picture is narrower than high. Above 1 a corner would
        // be cut off; below 0.8 the camera would stand needlessly far away.
        float used = inside.Max(corner => Math.Max(Math.Abs(corner.Y), Math.Abs(corner.X) * 1920 / 1080) / corner.Z / slope);
        Assert.Equal(8, inside.Distinct().Count());
        Assert.InRange(used, 0.8f, 1.0001f);
    }

    [Fact]
    public void The_camera_keeps_a_box_in_a_part_of_the_picture()
    {
        const float aspect = 0.5f;
        var box = new Bounds(new Vector3(3, 1, -2), new Vector3(2, 0.2f, 1));
        Quaternion rotation = Rotations.FromAngles(90, 0, 0);
        // Limits in picture coordinates, where -1 and 1 are the edges.
        Vector2 min = new(-0.9f, -0.7f),
            max = new(0.6f, 0.2f);
        Vector3 eye = CameraUtility.CalculateKeepInSightPosition(box, rotation, 60, aspect, min, max);
        Vector2[] seen =
        [
            .. CameraUtility
                .CornersOf(box)
                .Select(corner => Vector3.Transform(corner - eye, Quaternion.Inverse(rotation)))
                .Select(static at => new Vector2(at.X / aspect, at.Y) / at.Z / MathF.Tan(30 * MathF.PI / 180)),
        ];
        // From above the box is twice as wide as deep, while the allowed part is 1.5 × 0.5 = 0.75
        // by 0.9, so the width decides. The box touches both side limits and is centred in height,
        // around (-0.7 + 0.2) / 2 = -0.25.
        Assert.Equal(min.X, seen.Min(static at => at.X), 3);
        Assert.Equal(max.X, seen.Max(static at => at.X), 3);
        Assert.All(seen, at => Assert.InRange(at.Y, min.Y, max.Y));
        Assert.Equal((min.Y + max.Y) / 2, (seen.Min(static at => at.Y) + seen.Max(static at => at.Y)) / 2, 2);
    }
}
