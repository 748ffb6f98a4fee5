/*
 * Keeps the meshes of all objects in two large OpenGL buffers, from which RangeStores hand out
 * ranges. Vertices are copied for each object, because its number is packed into every one;
 * indices are shared through a table by mesh and winding, with a count of users. When no range is
 * long enough, a larger buffer is made, the old bytes are copied over and the vertex array is
 * described again. Indices are stored as the mesh has them, so a draw has to add the first vertex
 * that TakeVertices returned.
 */
using System.Numerics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>
/// The triangles of all objects in one vertex and one index buffer. Each object has its own copy of its mesh, marked with the object's
/// number:
/// so one draw call takes any objects of one look, each with its own place and colours.
/// </summary>
internal sealed unsafe class GeometryStore
{
    private readonly GL m_gl;

    /// <summary>Room for a large scene from the start: growing copies everything and holds a frame up.</summary>
    private readonly RangeStore m_vertices = new(1 << 19),
        m_indices = new(1 << 20);
    /// <summary>
    /// Holds the newest range of each key. An older version's range lives on in the hands of its
    /// users.
    /// </summary>
    private readonly Dictionary<(Mesh mesh, bool mirrored), IndexRange> m_index_ranges = [];
    private uint m_vertex_buffer,
        m_index_buffer;
    /// <summary>
    /// Scratch space for WriteVertices; it grows to the largest mesh and is reused, so its tail may
    /// hold old vertices.
    /// </summary>
    private Vertex[] m_packed = new Vertex[1024];

    /// <summary>
    /// 32 bytes without gaps, uploaded as they lie in memory. Describe repeats the offsets 0, 12,
    /// 16, 24 and 28, so both must change together.
    /// </summary>
    private struct Vertex
    {
        public Vector3 Position;
        public uint Normal;
        public Vector2 Uv;
        public uint Color;
        public uint Extras; // ambient, mark, object number
    }

    /// <summary>
    /// Start and Count are in indices, not bytes. Version is the mesh's at the time of copying;
    /// Users falls to 0 when the last object gives the range back.
    /// </summary>
    public sealed class IndexRange
    {
        public int Start,
            Count,
            Version,
            Users;
    }

    public GeometryStore(GL gl)
    {
        m_gl = gl;
        Array = gl.GenVertexArray();
        m_vertex_buffer = MakeBuffer(m_vertices.Size * sizeof(Vertex), 0, 0);
        m_index_buffer = MakeBuffer(m_indices.Size * sizeof(uint), 0, 0);
        Describe();
    }

    /// <summary>Describes the buffers; bind it to draw.</summary>
    public uint Array { get; }

    /// <summary>Copies a mesh for one object and returns its first vertex.</summary>
    public int TakeVertices(Mesh mesh, int objectNumber)
    {
        int count = mesh.Positions.Length,
            start = m_vertices.Take(count);
        if (start < 0)
        {
            int old = m_vertices.Size;
            // Adds room for the whole mesh at the end even if doubling would not: 524288 with a
            // mesh of 600000 vertices grows to 1124288, not 1048576. The second Take relies on
            // that.
            m_vertices.Grow(Math.Max(old * 2, old + count));
            // The old buffer is deleted in here, so the vertex array must be pointed at the new
            // one before anything is drawn.
            m_vertex_buffer = MakeBuffer(m_vertices.Size * sizeof(Vertex), m_vertex_buffer, old * sizeof(Vertex));
            Describe();
            start = m_vertices.Take(count);
        }
        WriteVertices(mesh, objectNumber, start);
        return start;
    }

    /// <summary>
    /// Writes over a range that is already taken. The mesh must have as many vertices as were taken
    /// at start, or its neighbours are overwritten.
    /// </summary>
    public void WriteVertices(Mesh mesh, int objectNumber, int start)
    {
        int count = mesh.Positions.Length;
        if (m_packed.Length < count)
            m_packed = new Vertex[count];
        // A list whose length differs from the positions counts as missing. Then the normal points
        // up along y, the uv is 0, the colour white, the ambient 255 and the mark 0.
        bool normals = mesh.Normals.Length == count,
            uvs = mesh.Uvs.Length == count,
            extras = mesh.Extras.Length == count,
            colors = mesh.Colors.Length == count;
        // Takes the upper 16 bits, which leaves room for object numbers up to 65535.
        uint number = (uint)objectNumber << 16;
        for (int i = 0; i < count; i++)
        {
            ref Vertex v = ref m_packed[i];
            v.Position = mesh.Positions[i];
            v.Normal = normals ? PackNormal(mesh.Normals[i]) : 511u << 10;
            v.Uv = uvs ? mesh.Uvs[i] : default;
            v.Color = colors ? mesh.Colors[i] : 0xffffffff;
            // Object 3 with extras (0.5, 2) packs to 0x00030280: 3, then mark 2, then ambient 128.
            // The mark has to stay within 0..255, for higher bits would run into the object
            // number.
            v.Extras = number | (extras ? (uint)(Math.Clamp(mesh.Extras[i].X, 0, 1) * 255 + 0.5f) | (uint)mesh.Extras[i].Y << 8 : 255);
        }
        m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_vertex_buffer);
        fixed (Vertex* data = m_packed)
            m_gl.BufferSubData(BufferTargetARB.ArrayBuffer, (nint)start * sizeof(Vertex), (nuint)(count * sizeof(Vertex)), data);
    }

    public void GiveVertices(int start, int count) => m_vertices.Give(start, count);

    /// <summary>The mesh's indices, shared by all objects that show it; turned round for mirrored ones.</summary>
    public IndexRange TakeIndices(Mesh mesh, bool mirrored)
    {
        // A mesh that has changed since gets a new range, even while others still use the old one.
        if (m_index_ranges.TryGetValue((mesh, mirrored), out IndexRange? range) && range.Version == mesh.Version)
        {
            range.Users++;
            return range;
        }
        int count = mesh.Indices.Length,
            start = m_indices.Take(count);
        if (start < 0)
        {
            int old = m_indices.Size;
            m_indices.Grow(Math.Max(old * 2, old + count));
            m_index_buffer = MakeBuffer(m_indices.Size * sizeof(uint), m_index_buffer, old * sizeof(uint));
            Describe();
            start = m_indices.Take(count);
        }
        range = new IndexRange
        {
            Start = start,
            Count = count,
            Version = mesh.Version,
            Users = 1,
        };
        m_index_ranges[(mesh, mirrored)] = range;
        int[] indices = mesh.Indices;
        if (mirrored)
        {
            // The array belongs to the mesh, so a copy is changed. Mirroring reverses the winding;
            // swapping 0 1 2 to 0 2 1 turns it back, so that culling takes the right side.
            indices = (int[])indices.Clone();
            for (int i = 0; i + 2 < indices.Length; i += 3)
                (indices[i + 1], indices[i + 2]) = (indices[i + 2], indices[i + 1]);
        }
        // ElementArrayBuffer would be recorded in whichever vertex array is bound; ArrayBuffer is
        // not.
        m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_index_buffer);
        fixed (int* data = indices)
            m_gl.BufferSubData(BufferTargetARB.ArrayBuffer, (nint)start * sizeof(uint), (nuint)(count * sizeof(uint)), data);
        return range;
    }

    public void GiveIndices(Mesh mesh, bool mirrored, IndexRange range)
    {
        if (--range.Users > 0)
            return;
        m_indices.Give(range.Start, range.Count);
        // The table may hold a newer version's range under the same key by now; that one has to
        // stay.
        if (m_index_ranges.TryGetValue((mesh, mirrored), out IndexRange? current) && ReferenceEquals(current, range))
            m_index_ranges.Remove((mesh, mirrored));
    }

    /// <summary>
    /// Ten signed bits for each part, x lowest: 1 becomes 511, and -1 becomes 513, which is -511 in
    /// two's complement. The top two bits stay 0.
    /// </summary>
    private static uint PackNormal(Vector3 n)
    {
        return Part(n.X) | Part(n.Y) << 10 | Part(n.Z) << 20;
        static uint Part(float v) => (uint)(int)MathF.Round(Math.Clamp(v, -1, 1) * 511) & 1023;
    }

    /// <summary>
    /// Sizes are in bytes. With a from of 0 the buffer starts without contents; otherwise the first
    /// bytes are copied and the old buffer is deleted.
    /// </summary>
    private uint MakeBuffer(int bytes, uint from, int copied)
    {
        uint buffer = m_gl.GenBuffer();
        m_gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, buffer);
        m_gl.BufferData(BufferTargetARB.CopyWriteBuffer, (nuint)bytes, null, BufferUsageARB.StaticDraw);
        if (from == 0)
            return buffer;
        m_gl.BindBuffer(BufferTargetARB.CopyReadBuffer, from);
        m_gl.CopyBufferSubData(CopyBufferSubDataTarget.CopyReadBuffer, CopyBufferSubDataTarget.CopyWriteBuffer, 0, 0, (nuint)copied);
        m_gl.DeleteBuffer(from);
        return buffer;
    }

    private void Describe()
    {
        // Bound first, because the attributes and the index buffer are recorded in the bound
        // vertex array.
        m_gl.BindVertexArray(Array);
        m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_vertex_buffer);
        m_gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, m_index_buffer);
        uint size = (uint)sizeof(Vertex);
        m_gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, size, (void*)0);
        m_gl.VertexAttribPointer(1, 4, (VertexAttribPointerType)GLEnum.Int2101010Rev, true, size, (void*)12);
        m_gl.VertexAttribPointer(2, 2, VertexAttribPointerType.Float, false, size, (void*)16);
        m_gl.VertexAttribPointer(3, 4, VertexAttribPointerType.UnsignedByte, true, size, (void*)24);
        m_gl.VertexAttribIPointer(4, 4, VertexAttribIType.UnsignedByte, size, (void*)28);
        for (uint i = 0; i < 5; i++)
            m_gl.EnableVertexAttribArray(i);
        m_gl.BindVertexArray(0);
    }
}
