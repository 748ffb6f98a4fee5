/*
 * Keeps one block of Stride rows for each object number in an array and mirrors it in a buffer
 * texture. Take hands out a number, SetPlace and SetValue write into its block and mark the table
 * dirty, and Give returns the number for reuse. Upload sends the blocks handed out so far, but
 * only when dirty; Bind attaches the texture to the unit a shader reads.
 */
using System.Numerics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>Place and own values of every drawn object, read by shaders by the object's number. Uploaded once a frame when something
/// changed.</summary>
internal sealed class ObjectTable
{
    public const int Stride = 3 + Shader.MostObjectValues;
    private readonly GL m_gl;
    private readonly uint m_buffer,
        m_texture;
    private readonly Stack<int> m_free = [];
    private Vector4[] m_rows = new Vector4[256 * Stride];
    private int m_count;
    private bool m_is_dirty = true;

    public ObjectTable(GL gl)
    {
        m_gl = gl;
        m_buffer = gl.GenBuffer();
        m_texture = gl.GenTexture();
    }

    public int Take()
    {
        // Returned numbers go first, the latest before others, which keeps the table short. Their
        // rows hold the former values until overwritten.
        if (m_free.TryPop(out int number))
            return number;
        if (m_count == ushort.MaxValue)
            throw new InvalidOperationException("more than 65,535 objects are drawn");
        // At 256 objects the next needs 257 blocks, so the array doubles to 512.
        if ((m_count + 1) * Stride > m_rows.Length)
            Array.Resize(ref m_rows, m_rows.Length * 2);
        return m_count++;
    }

    public void Give(int number) => m_free.Push(number);

    public void SetPlace(int number, in Matrix4x4 m)
    {
        Span<Vector4> rows = m_rows.AsSpan(number * Stride, 3);
        // Each row holds a matrix column, so its dot product with (x, y, z, 1) gives one
        // coordinate; M41, the shift in x, lands in W.
        rows[0] = new Vector4(m.M11, m.M21, m.M31, m.M41);
        rows[1] = new Vector4(m.M12, m.M22, m.M32, m.M42);
        rows[2] = new Vector4(m.M13, m.M23, m.M33, m.M43);
        m_is_dirty = true;
    }

    public void SetValue(int number, int index, Vector4 value)
    {
        // The index must stay below Shader.MostObjectValues, as the next row belongs to the next
        // object.
        m_rows[number * Stride + 3 + index] = value;
        m_is_dirty = true;
    }

    /// <summary>Brings the card's copy up to date and binds it for a shader.</summary>
    public unsafe void Upload()
    {
        if (!m_is_dirty)
            return;
        m_is_dirty = false;
        m_gl.BindBuffer(BufferTargetARB.TextureBuffer, m_buffer);
        fixed (Vector4* rows = m_rows)
            m_gl.BufferData(
                BufferTargetARB.TextureBuffer,
                (nuint)(Math.Max(m_count, 1) * Stride * sizeof(Vector4)),
                rows,
                BufferUsageARB.StreamDraw
            );
        m_gl.ActiveTexture(TextureUnit.Texture15);
        m_gl.BindTexture(TextureTarget.TextureBuffer, m_texture);
        m_gl.TexBuffer(TextureTarget.TextureBuffer, SizedInternalFormat.Rgba32f, m_buffer);
    }

    public void Bind(int unit)
    {
        m_gl.ActiveTexture(TextureUnit.Texture0 + unit);
        m_gl.BindTexture(TextureTarget.TextureBuffer, m_texture);
    }
}
