/*
 * Cuts two kinds of ribbon into bands for EffectCorners: LineRenderer from a given array of
 * points, TrailRenderer from places its node went through. Fill hands over one band for each pair
 * of neighbouring points, with direction, width and colour at both ends, and bands that meet get
 * equal values there. The trail gathers its points in OnLateUpdate and ages them by the app's
 * clock, so its Fill draws what earlier updates left.
 */
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>A ribbon through points.</summary>
public sealed class LineRenderer : Renderer
{
    [SceneData]
    public Vector3[] Points = [];

    [SceneData]
    public float StartWidth = 0.01f;

    [SceneData]
    public float EndWidth = 0.01f;

    [SceneData]
    public Color StartColor = Color.White;

    [SceneData]
    public Color EndColor = Color.White;

    [SceneData]
    public bool IsInWorld = true;

    public override Bounds Bounds
    {
        get
        {
            if (Points.Length == 0)
                return new Bounds(Transform.Position, Vector3.Zero);
            var box = new Bounds(Points[0], Vector3.Zero);
            foreach (Vector3 p in Points)
                box = box.Include(p);
            return IsInWorld ? box : box.Transform(Transform.LocalToWorld);
        }
    }

    internal void Fill(EffectCorners corners)
    {
        int last = Points.Length - 1;
        for (int i = 0; i < last; i++)
        {
            // With 3 points last is 2, so the first band runs from 0 to 0.5 and the second from
            // 0.5 to 1. With one point or none the loop doesn't run, which keeps last = 0 out of
            // the division.
            float t = i / (float)last,
                next = (i + 1f) / last;
            corners.Band(
                At(i),
                At(i + 1),
                At(i + 1) - At(i - 1),
                At(i + 2) - At(i),
                StartWidth + (EndWidth - StartWidth) * t,
                StartWidth + (EndWidth - StartWidth) * next,
                Color.Lerp(StartColor, EndColor, t),
                Color.Lerp(StartColor, EndColor, next)
            );
        }

        Vector3 At(int index)
        {
            // Clamping repeats the end points, so the direction at an end is that of its one
            // segment, while inner points take the line between both neighbours.
            Vector3 p = Points[Math.Clamp(index, 0, last)];
            return IsInWorld ? p : Transform.TransformPoint(p);
        }
    }
}

/// <summary>A ribbon along the way its node took; it thins out towards its end.</summary>
public sealed partial class TrailRenderer : Renderer
{
    private const int MostPoints = 64;

    [SceneData]
    public float Seconds = 0.2f;

    [SceneData]
    public float Width = 0.01f;

    [SceneData]
    public Color Color = Color.White;
    private readonly (Vector3 at, double time)[] m_points = new (Vector3, double)[MostPoints]; // newest last
    private int m_count;

    public bool IsEmitting { get; set; } = true;

    public override Bounds Bounds
    {
        get
        {
            var box = new Bounds(Transform.Position, Vector3.Zero);
            for (int i = 0; i < m_count; i++)
                box = box.Include(m_points[i].at);
            return box;
        }
    }

    public void ClearTrail() => m_count = 0;

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        ClearTrail();
    }

    protected internal override void OnLateUpdate()
    {
        double now = App.Current.Clock.Time;
        int gone = 0;
        // Points lie oldest first, so the count stops at the first one still young enough. This
        // comes before the IsEmitting test, so a trail that stopped emitting still fades away.
        while (gone < m_count && now - m_points[gone].time > Seconds)
            gone++;
        Drop(gone);
        if (!IsEmitting)
            return;
        Vector3 at = Transform.Position;
        // Steps under a tenth of the width are left out, 0.001 at Width 0.01; both sides are
        // squared to spare a root.
        if (m_count > 0 && Vector3.DistanceSquared(m_points[m_count - 1].at, at) < Width * Width * 0.01f)
            return;
        if (m_count == MostPoints)
            Drop(1);
        m_points[m_count++] = (at, now);
    }

    internal void Fill(EffectCorners corners)
    {
        double now = App.Current.Clock.Time;
        for (int i = 0; i + 1 < m_count; i++)
        {
            float from = Left(i),
                to = Left(i + 1);
            corners.Band(
                m_points[i].at,
                m_points[i + 1].at,
                At(i + 1) - At(i - 1),
                At(i + 2) - At(i),
                Width * from,
                Width * to,
                Color.WithAlpha(Color.A * from),
                Color.WithAlpha(Color.A * to)
            );
        }

        Vector3 At(int index) => m_points[Math.Clamp(index, 0, m_count - 1)].at;
        // 1 for a point just taken, 0 at the end of its time: with Seconds 0.2 an age of 0.05
        // gives 0.75.
        float Left(int index) => Seconds <= 0 ? 0 : Math.Clamp(1 - (float)(now - m_points[index].time) / Seconds, 0, 1);
    }

    private void Drop(int count)
    {
        if (count == 0)
            return;
        Array.Copy(m_points, count, m_points, 0, m_count - count);
        m_count -= count;
    }
}
