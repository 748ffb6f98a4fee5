using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// Reads places out of the lane motions of track pieces. Their keys lie at equal times, so a place is found at once, and nothing is
/// allocated however often the motion changes.
/// </summary>
public static class RailMotion
{
    /// <param name="time">0 to 1 over the clip; outside, its ends hold.</param>
    public static (Vector3 position, Quaternion rotation) Sample(AnimationClip clip, double time)
    {
        Vector3 position = Vector3.Zero;
        Quaternion rotation = Quaternion.Identity;
        foreach (AnimationCurve curve in clip.Curves)
        {
            int last = curve.Times.Length - 1;
            if (last < 0)
                continue;
            double at = Math.Clamp(time, 0, 1) * clip.Length;
            int key = Math.Clamp((int)(at / clip.Length * last), 0, Math.Max(0, last - 1));
            while (key > 0 && curve.Times[key] > at)
                key--;
            while (key < last - 1 && curve.Times[key + 1] <= at)
                key++;
            int next = Math.Min(key + 1, last);
            float span = curve.Times[next] - curve.Times[key],
                share = span > 0 ? Math.Clamp((float)((at - curve.Times[key]) / span), 0, 1) : 0;
            float[] v = curve.Values;
            if (curve.Property == "position")
                position = Vector3.Lerp(Place(v, key), Place(v, next), share);
            else if (curve.Property == "rotation")
                rotation = Quaternion.Slerp(Turn(v, key), Turn(v, next), share);
        }
        return (position, rotation);

        static Vector3 Place(float[] v, int key) => new(v[key * 3], v[key * 3 + 1], v[key * 3 + 2]);
        static Quaternion Turn(float[] v, int key) => new(v[key * 4], v[key * 4 + 1], v[key * 4 + 2], v[key * 4 + 3]);
    }

    /// <summary>The same in the world, for a motion that runs in a piece's frame.</summary>
    public static (Vector3 position, Quaternion rotation) SampleBelow(Transform parent, AnimationClip clip, double time)
    {
        (Vector3 position, Quaternion rotation) = Sample(clip, time);
        return (parent.TransformPoint(position), Quaternion.Normalize(parent.Rotation * rotation));
    }
}
