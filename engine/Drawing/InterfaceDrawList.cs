/*
 * Gathers the interface's triangles for one frame and sorts them into few draw calls. After Clear,
 * each Add moves its triangles to pixels in one shared array, drops what is clear or outside the
 * clip, and hands the rest to Join as one element. Join hangs the element on a recent batch of the
 * same texture and material, or opens a new batch. The elements of a batch are linked by index, so
 * corners stay where Add put them until Write copies them out in drawing order.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Tavrin.Engine;

/// <summary>
/// What the interface draws, in order from back to front, in pixels from the bottom left. Filled anew each frame.
/// Elements with the same texture and material join one draw call when nothing between them lies under them. Clipping is done on the
/// triangles, so it costs no call.
/// </summary>
public sealed class InterfaceDrawList
{
    /// <summary>
    /// Limits how many of the newest batches Join tries, so that the cost of an element does not
    /// grow with the list. Missing an older match only costs a draw call.
    /// </summary>
    private const int LookBack = 24;
    /// <summary>
    /// The arrays are kept from frame to frame and only grow; the counts say how much of them is
    /// valid.
    /// </summary>
    private UiCorner[] m_corners = new UiCorner[4096];
    private Element[] m_elements = new Element[256];
    private Batch[] m_batches = new Batch[32];
    private int m_corner_count,
        m_element_count,
        m_batch_count;

    internal record struct UiCorner(Vector2 Position, Vector2 Uv, uint Color);

    /// <summary>
    /// Next is the index of the following element in the same batch, -1 at the end. Min and Max are
    /// its box in pixels.
    /// </summary>
    private struct Element
    {
        public int Start,
            Count,
            Next;
        public Vector2 Min,
            Max;
    }

    /// <summary>
    /// First and Last are the ends of the chain of elements; Last lets Join append without walking
    /// it. Min and Max enclose all its elements.
    /// </summary>
    internal struct Batch
    {
        public Texture? Texture;
        public Material? Material;
        public int First,
            Last,
            CornerCount;
        public Vector2 Min,
            Max;
    }

    internal ReadOnlySpan<Batch> Batches => m_batches.AsSpan(0, m_batch_count);
    internal int CornerCount => m_corner_count;

    /// <summary>Scale of the canvases, for shaders that work in their units.</summary>
    public float PixelsPerUnit { get; set; } = 1;

    /// <summary>Draw calls that the list takes.</summary>
    public int BatchCount => m_batch_count;

    public void Clear()
    {
        // Batches hold on to textures and materials, so they are wiped to let those be collected.
        // Corners and elements hold no references; setting their counts to 0 is enough.
        Array.Clear(m_batches, 0, m_batch_count);
        m_corner_count = m_element_count = m_batch_count = 0;
    }

    /// <summary>Adds triangles, three corners each.</summary>
    /// <param name="toPixels">From the triangles' coordinates to pixels.</param>
    /// <param name="alpha">Fades all of them.</param>
    /// <param name="texture">Null = white.</param>
    /// <param name="material">Null = the plain one.</param>
    /// <param name="clip">What lies outside is cut off; pixels.</param>
    public void Add(
        ReadOnlySpan<UiVertex> triangles,
        in Matrix3x2 toPixels,
        float alpha = 1,
        Texture? texture = null,
        Material? material = null,
        Rect? clip = null
    )
    {
        // Corners that make no whole triangle are left out: of 8, 6 are used.
        int count = triangles.Length - triangles.Length % 3;
        if (count == 0 || alpha <= 0)
            return;
        if (m_corner_count + count > m_corners.Length)
            Array.Resize(ref m_corners, Math.Max(m_corners.Length * 2, m_corner_count + count));
        // Corners are written behind the counted ones and count only once m_corner_count is
        // raised, so an early return leaves nothing behind.
        int start = m_corner_count;
        Vector2 min = new(float.MaxValue),
            max = new(float.MinValue);
        // Collects the bits of all colours: its top byte is 0 only when each corner's alpha is 0.
        // With a material the triangles are kept even then.
        uint colors = 0;
        for (int i = 0; i < count; i++)
        {
            ref readonly UiVertex v = ref triangles[i];
            var p = Vector2.Transform(v.Position, toPixels);
            min = Vector2.Min(min, p);
            max = Vector2.Max(max, p);
            m_corners[start + i] = new UiCorner(p, v.Uv, (v.Color with { A = v.Color.A * alpha }).Packed);
            colors |= m_corners[start + i].Color;
        }
        // Many a screen waits behind a clear plate that takes touches or will grow dark.
        if (colors >> 24 == 0 && material is null)
            return;
        m_corner_count += count;

        // Triangles wholly inside the clip skip the cutting.
        if (clip is { } inside && (min.X < inside.X || min.Y < inside.Y || max.X > inside.XMax || max.Y > inside.YMax))
        {
            // Boxes that only touch the clip's edge count as outside, and their corners are taken
            // back.
            if (min.X >= inside.XMax || min.Y >= inside.YMax || max.X <= inside.X || max.Y <= inside.Y)
            {
                m_corner_count = start;
                return;
            }
            Cut(start, inside);
            // A slanted triangle can miss the clip although its box meets it, so nothing may be
            // left.
            if (m_corner_count == start)
                return;
            // This box may be larger than what the cut left but never smaller, so the overlap
            // tests in Join err on the careful side.
            min = Vector2.Max(min, inside.Min);
            max = Vector2.Min(max, inside.Max);
        }
        Join(
            new Element
            {
                Start = start,
                Count = m_corner_count - start,
                Next = -1,
                Min = min,
                Max = max,
            },
            texture.OrNull(),
            material.OrNull()
        );
    }

    /// <summary>Copies all corners, batch by batch, in the order in which they are drawn.</summary>
    internal void Write(Span<UiCorner> to)
    {
        // The target needs room for CornerCount corners. A batch starts where the corner counts of
        // those before it end.
        int at = 0;
        foreach (ref readonly Batch batch in Batches)
            for (int e = batch.First; e >= 0; e = m_elements[e].Next)
            {
                m_corners.AsSpan(m_elements[e].Start, m_elements[e].Count).CopyTo(to[at..]);
                at += m_elements[e].Count;
            }
    }

    private void Join(in Element element, Texture? texture, Material? material)
    {
        if (m_element_count == m_elements.Length)
            Array.Resize(ref m_elements, m_element_count * 2);
        int index = m_element_count++;
        m_elements[index] = element;
        // Goes from the newest batch backwards. After A and B, another A joins the first batch if
        // it lies clear of B; otherwise it opens a third.
        for (int b = m_batch_count - 1; b >= 0 && b >= m_batch_count - LookBack; b--)
        {
            ref Batch batch = ref m_batches[b];
            // Tested before any overlap: within a batch the order of adding is kept, so an element
            // may lie on others of its own batch.
            if (ReferenceEquals(batch.Texture, texture) && ReferenceEquals(batch.Material, material))
            {
                m_elements[batch.Last].Next = index;
                batch.Last = index;
                batch.CornerCount += element.Count;
                batch.Min = Vector2.Min(batch.Min, element.Min);
                batch.Max = Vector2.Max(batch.Max, element.Max);
                return;
            }
            // Joining an earlier batch would draw the element under this one, so the search ends.
            // The box of the whole batch is tried first, as it spares walking the chain.
            if (Overlap(batch.Min, batch.Max, element) && LiesOver(batch, element))
                break;
        }
        if (m_batch_count == m_batches.Length)
            Array.Resize(ref m_batches, m_batch_count * 2);
        m_batches[m_batch_count++] = new Batch
        {
            Texture = texture,
            Material = material,
            First = index,
            Last = index,
            CornerCount = element.Count,
            Min = element.Min,
            Max = element.Max,
        };
    }

    private bool LiesOver(in Batch batch, in Element element)
    {
        int looked = 0;
        // After 64 elements it gives up and says yes, which may cost a draw call but never the
        // right order.
        for (int e = batch.First; e >= 0; e = m_elements[e].Next)
            if (++looked > 64 || Overlap(m_elements[e].Min, m_elements[e].Max, element))
                return true;
        return false;
    }

    /// <summary>
    /// Boxes that share just an edge do not overlap: 0..10 and 10..20 can still change their order.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static bool Overlap(Vector2 min, Vector2 max, in Element e) =>
        min.X < e.Max.X && min.Y < e.Max.Y && max.X > e.Min.X && max.Y > e.Min.Y;

    /// <summary>Cuts the triangles from a corner on along the four edges of a rectangle.</summary>
    private void Cut(int start, Rect inside)
    {
        // Each of the four edges adds at most one corner to a convex shape, so a triangle ends
        // with 7 at most.
        Span<UiCorner> a = stackalloc UiCorner[8],
            b = stackalloc UiCorner[8];
        int end = m_corner_count;
        // The result is written over the same range and can outgrow its source, one triangle
        // becoming up to five, so the source is read from a copy.
        UiCorner[] from = System.Buffers.ArrayPool<UiCorner>.Shared.Rent(end - start);
        m_corners.AsSpan(start, end - start).CopyTo(from);
        m_corner_count = start;
        for (int t = 0; t < end - start; t += 3)
        {
            from.AsSpan(t, 3).CopyTo(a);
            // An edge (a, b, c) keeps the points where a * x + b * y + c >= 0; here x >= inside.X.
            // The two spans swap roles with each cut, and after four the result is back in a.
            int count = CutEdge(a, 3, b, new Vector3(1, 0, -inside.X));
            count = CutEdge(b, count, a, new Vector3(-1, 0, inside.XMax));
            count = CutEdge(a, count, b, new Vector3(0, 1, -inside.Y));
            count = CutEdge(b, count, a, new Vector3(0, -1, inside.YMax));
            if (m_corner_count + count * 3 > m_corners.Length)
                Array.Resize(ref m_corners, m_corners.Length * 2);
            // A fan round the first corner: five corners give 0 1 2, 0 2 3 and 0 3 4. Fewer than
            // three give nothing.
            for (int i = 2; i < count; i++)
            {
                m_corners[m_corner_count++] = a[0];
                m_corners[m_corner_count++] = a[i - 1];
                m_corners[m_corner_count++] = a[i];
            }
        }
        System.Buffers.ArrayPool<UiCorner>.Shared.Return(from);
    }

    /// <summary>
    /// Walks round the shape, keeps the corners inside and adds one wherever a side crosses the
    /// edge. Returns how many it wrote.
    /// </summary>
    private static int CutEdge(Span<UiCorner> from, int count, Span<UiCorner> to, Vector3 edge)
    {
        int kept = 0;
        for (int i = 0; i < count; i++)
        {
            ref readonly UiCorner p = ref from[i],
                q = ref from[i + 1 == count ? 0 : i + 1];
            float dp = p.Position.X * edge.X + p.Position.Y * edge.Y + edge.Z,
                dq = q.Position.X * edge.X + q.Position.Y * edge.Y + edge.Z;
            if (dp >= 0)
                to[kept++] = p;
            if (dp >= 0 == dq >= 0)
                continue;
            // The signs differ here, so the divisor is not 0. Distances 3 and -1 give t = 0.75,
            // three quarters of the way from p to q.
            float t = dp / (dp - dq);
            to[kept++] = new UiCorner(Vector2.Lerp(p.Position, q.Position, t), Vector2.Lerp(p.Uv, q.Uv, t), Mix(p.Color, q.Color, t));
        }
        return kept;
    }

    /// <summary>
    /// Equal colours, as in plain plates, skip unpacking and come back bit for bit.
    /// </summary>
    private static uint Mix(uint a, uint b, float t) => a == b ? a : Color.Lerp(Color.FromPacked(a), Color.FromPacked(b), t).Packed;
}
