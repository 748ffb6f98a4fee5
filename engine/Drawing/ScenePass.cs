/*
 * Draws what one view sees out of the buffers that DrawItems shares among meshes. Collect picks
 * the visible items, gives each a 64-bit key and sorts by it; DrawSolid and DrawTransparent then
 * walk the two stretches of that order and join neighbours of equal Signature into one call.
 * Collect has to run first for each view, since both draw from its arrays. DrawOne stands apart
 * and draws a single item without them.
 */
using System.Numerics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>Draws the items that a view sees: solid ones from near to far by look, small before large, clear ones from far to near, in as
/// few calls as their looks allow.</summary>
internal sealed class ScenePass(GraphicsDevice device, DrawItems items)
{
    /// <summary>Small things mostly stand before large ones, as machines do on their track: drawn first, they spare what they hide. From
    /// this on a thing is large: the square of half the way through it.</summary>
    private const float Large = 0.02f;
    private ulong[] m_keys = new ulong[256];
    private DrawItem[] m_visible = new DrawItem[256];
    /// <summary>
    /// After sorting, the first m_solid items are drawn as solid and the rest up to m_count as
    /// clear. This rests on clear items having a higher Queue than solid ones, since Queue leads
    /// the key.
    /// </summary>
    private int m_solid,
        m_count;
    private uint[] m_counts = new uint[256];
    private nint[] m_offsets = new nint[256];
    private int[] m_bases = new int[256];

    public bool IsEmpty => m_count == 0;

    /// <summary>Finds and sorts what the view sees.</summary>
    public void Collect(CameraView view, List<DrawItem> all)
    {
        m_count = m_solid = 0;
        if (m_keys.Length < all.Count)
        {
            // Old contents needn't be copied, as they are filled anew; the extra half keeps slow
            // growth from allocating each time.
            int size = all.Count * 3 / 2;
            m_keys = new ulong[size];
            m_visible = new DrawItem[size];
            m_counts = new uint[size];
            m_offsets = new nint[size];
            m_bases = new int[size];
        }
        for (int i = 0; i < all.Count; i++)
        {
            DrawItem item = all[i];
            // An item that waits may have no indices yet, so it passes and is uploaded below.
            if ((view.Mask & 1 << item.Layer) == 0 || item.IndexCount == 0 && !item.Waits || !view.Sees(item.Center, item.Extents))
                continue;
            if (item.Waits)
                items.Upload(item);
            // Depth along the view axis, negative behind the eye. Adding 1000 below keeps centres
            // up to that far behind it positive, as sorting by bits needs.
            item.Distance = Vector3.Dot(item.Center - view.Eye, view.Forward);
            // Positive floats sort like their bits.
            ulong distance = BitConverter.SingleToUInt32Bits(Math.Max(item.Distance + 1000, 0));
            // Queue takes the top 13 bits. For clear items 16 bits of SortingOrder follow, moved
            // so that -1 becomes 32767 and 0 becomes 32768, then 31 bits of distance, turned round
            // so that far comes first.
            ulong key = (ulong)Math.Clamp(item.Queue, 0, 8191) << 51;
            if (item.IsTransparent)
                key |= (ulong)Math.Clamp(item.SortingOrder + 32768, 0, 65535) << 35 | 0x7fffffff - (distance & 0x7fffffff);
            else
            {
                m_solid++;
                if (item.Extents.LengthSquared() > Large)
                    key |= 1UL << 50;
                // 26 bits of Look stand above 24 bits of distance, so equal looks lie side by side
                // and can share a call; near before far holds within one look. Distance loses its
                // lowest 7 bits to fit.
                key |= (ulong)(item.Look & 0x3ffffff) << 24 | distance >> 7 & 0xffffff;
            }
            m_keys[m_count] = key;
            m_visible[m_count++] = item;
        }
        m_keys.AsSpan(0, m_count).Sort(m_visible.AsSpan(0, m_count));
    }

    public void DrawSolid(PropertySet globals, SunShadow? shadow, Shader? replacement = null) =>
        Draw(start: 0, m_solid, globals, shadow, replacement);

    public void DrawTransparent(PropertySet globals, SunShadow? shadow, Shader? replacement = null) =>
        Draw(m_solid, m_count, globals, shadow, replacement);

    /// <summary>One item, with another material if given.</summary>
    public unsafe void DrawOne(DrawItem item, Material? material, int pass, PropertySet globals)
    {
        if (item.Waits)
            items.Upload(item);
        GL gl = device.Gl;
        items.Objects.Upload();
        gl.BindVertexArray(items.Geometry.Array);
        Material? look = material ?? item.Material.OrNull();
        // Without a given material, pass 0 takes the shader the item already has; other cases look
        // one up by the material's shader, keywords and pass.
        Shader shader =
            look is null || material is null && pass == 0 ? item.Shader! : device.Shaders.Find(look.Shader, look.KeywordText, pass);
        Use(shader, shadow: null);
        shader.Apply(device, item.Properties, look?.Properties, globals, asLight: true);
        bool blends = material is null ? item.IsTransparent : material.Queue >= 3000;
        device.SetState(!item.IsTwoSided, !item.HasNoDepthTest, !item.HasNoDepthWrite && !blends, blends);
        gl.DrawElementsBaseVertex(
            PrimitiveType.Triangles,
            (uint)item.IndexCount,
            DrawElementsType.UnsignedInt,
            (void*)((nint)item.FirstIndex * sizeof(uint)),
            item.FirstVertex
        );
        device.DrawCalls++;
    }

    private void Use(Shader shader, SunShadow? shadow)
    {
        device.Gl.UseProgram(shader.Program);
        if (shader.Unit("objects") is >= 0 and int table)
            items.Objects.Bind(table);
        // Without a shadow a white picture is bound, so the sampler doesn't read what was left in
        // that unit.
        if (shader.Unit("sun_shadow") is >= 0 and int unit)
            device.BindPicture(unit, shadow is not null ? shadow.Map : device.NameOf(device.White, asLight: false));
    }

    private unsafe void Draw(int start, int end, PropertySet globals, SunShadow? shadow, Shader? replacement)
    {
        if (start == end)
            return;
        GL gl = device.Gl;
        device.EnterDriver();
        items.Objects.Upload();
        gl.BindVertexArray(items.Geometry.Array);
        device.LeaveDriver();
        Shader? shader = null;
        fixed (uint* counts = m_counts)
        fixed (nint* offsets = m_offsets)
        fixed (int* bases = m_bases)
            while (start < end)
            {
                // Starts a run: signatures A A B A give three calls. A replacement shader takes
                // the whole stretch in one, with the values and state of its first item.
                DrawItem first = m_visible[start];
                int length = 0;
                do
                {
                    DrawItem item = m_visible[start++];
                    m_counts[length] = (uint)item.IndexCount;
                    // In bytes, as GL wants it: first index 6 becomes 24.
                    m_offsets[length] = (nint)item.FirstIndex * sizeof(uint);
                    m_bases[length++] = item.FirstVertex;
                } while (start < end && (replacement is not null || m_visible[start].Signature == first.Signature));

                device.EnterDriver();
                Shader wanted = replacement ?? first.Shader!;
                if (wanted != shader)
                {
                    shader = wanted;
                    Use(shader, shadow);
                }
                shader.Apply(device, first.Properties, first.Material.OrNull()?.Properties, globals, asLight: true);
                device.SetState(
                    cullsBacks: !first.IsTwoSided,
                    testsDepth: !first.HasNoDepthTest,
                    writesDepth: !first.HasNoDepthWrite,
                    blends: first.IsTransparent
                );
                gl.MultiDrawElementsBaseVertex(
                    PrimitiveType.Triangles,
                    counts,
                    DrawElementsType.UnsignedInt,
                    (void**)offsets,
                    (uint)length,
                    bases
                );
                device.DrawCalls++;
                device.LeaveDriver();
            }
    }
}
