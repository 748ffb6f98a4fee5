using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// Works out how much of the sky a course hides above each point of its ground: looks at the ground from 16 directions and
/// takes a share of the light wherever something stands in the way. Workers do it: where the processor stands in for the
/// graphics card, one look at a whole course takes longer than a frame.
/// </summary>
public sealed class GenerateAmbientOcculusion : Component
{
    private const int SAMPLE_COUNT = 16;
    private const float GoldenAngle = 2.3999631f;

    public AmbientPlane? TargetPlane { get; set; }

    /// <summary>What hides the sky.</summary>
    public Occluders? Occluders { get; set; }
    public bool IsFinished { get; private set; }

    /// <summary>Step it once a frame until it ends.</summary>
    public IEnumerator Generate()
    {
        if (TargetPlane != null && Occluders is { } occluders && !App.Current.Drawing.IsOff)
        {
            Matrix4x4 to_grid = TargetPlane.WorldToGrid;
            int side = TargetPlane.Division + 1;
            float ground = TargetPlane.Transform.Position.Y;
            Operation<uint[]> computing = App.Current.Background.Run(() => Compute(occluders, ground, to_grid, side));
            while (!computing.IsDone)
                yield return null;
            if (TargetPlane != null && computing.Result is { } pixels)
                TargetPlane.Apply(pixels);
        }
        IsFinished = true;
    }

    /// <summary>Grey pixels, white where the sky is open.</summary>
    private static uint[] Compute(Occluders occluders, float ground, Matrix4x4 to_grid, int side)
    {
        uint[] pixels = new uint[side * side];
        Parallel.For(
            0,
            SAMPLE_COUNT,
            Workers.Loop,
            () => new float[side * side],
            (sample, _, heights) =>
            {
                // Each point slides down its ray until it meets the ground.
                Vector3 ray = RayDirection(sample);
                Matrix4x4 slide = Matrix4x4.Identity with
                {
                    M21 = -ray.X / ray.Y,
                    M23 = -ray.Z / ray.Y,
                    M41 = ground * ray.X / ray.Y,
                    M43 = ground * ray.Z / ray.Y,
                };
                Array.Clear(heights);
                occluders.DrawHeights(slide * to_grid, heights, side);
                for (int i = 0; i < heights.Length; i++)
                    if (heights[i] > 0)
                        Interlocked.Increment(ref pixels[i]);
                return heights;
            },
            static _ => { }
        );
        foreach (ref uint pixel in pixels.AsSpan())
            pixel = (SAMPLE_COUNT - pixel) * 255 / SAMPLE_COUNT * 0x010101 | 0xff000000;
        return pixels;
    }

    /// <summary>From 30 to about 76 degrees above the horizon, turning by the golden angle.</summary>
    private static Vector3 RayDirection(int sample)
    {
        float d = sample / (float)SAMPLE_COUNT * 0.5f + 0.5f,
            e = MathF.Sqrt(1 - d * d),
            turn = GoldenAngle * sample;
        return new Vector3(e * MathF.Cos(turn), d, e * MathF.Sin(turn));
    }
}
