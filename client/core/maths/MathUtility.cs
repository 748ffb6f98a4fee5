/*
 * Offers small vector helpers and the shared random source, which is seeded anew whenever
 * App.Current is another instance.
 */
using System.Numerics;

namespace Tavrin.Client.Core;

public static class MathUtility
{
    public static readonly Vector3 MaxVector3 = new(float.MaxValue);
    public static readonly Vector3 MinVector3 = new(float.MinValue);

    private static App? s_app;
    /// <summary>
    /// Answers only while App.Current is null, as that equals the initial s_app; the first real App
    /// replaces it.
    /// </summary>
    private static Random s_random = new();

    /// <summary>The run's random numbers: the same seed gives the same run. Main thread only.</summary>
    public static Random Random
    {
        get
        {
            if (!ReferenceEquals(s_app, App.Current))
            {
                s_app = App.Current;
                s_random = new Random(s_app.Options.Seed);
            }
            return s_random;
        }
    }

    /// <summary>
    /// The upper bound is exclusive, so long.MaxValue never comes up.
    /// </summary>
    public static long RandomLong() => Random.NextInt64(long.MinValue, long.MaxValue);

    /// <summary>
    /// Gives float.MinValue for an empty list. The result is a distance along the vector only if
    /// that has length 1, as CameraUtility's directions do.
    /// </summary>
    public static float MaxDotVector(IReadOnlyList<Vector3> points, Vector3 vector)
    {
        float max = float.MinValue;
        foreach (Vector3 point in points)
            max = Math.Max(max, Vector3.Dot(point, vector));
        return max;
    }

    public static float MinDotVector(IReadOnlyList<Vector3> points, Vector3 vector)
    {
        float min = float.MaxValue;
        foreach (Vector3 point in points)
            min = Math.Min(min, Vector3.Dot(point, vector));
        return min;
    }

    /// <summary>
    /// False for 0 and for negative numbers.
    /// </summary>
    public static bool IsPowerOfTwo(int n) => BitOperations.IsPow2(n);

    public static Vector3 Vector3Mul(Vector3 a, Vector3 b) => a * b;
}
