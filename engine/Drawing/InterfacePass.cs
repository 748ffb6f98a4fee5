/*
 * Draws a whole interface draw list from one vertex buffer. The constructor records the vertex
 * layout in the vertex array once; each Draw copies the list's corners into a reused array,
 * uploads them and issues one draw call a batch. Batches are taken in list order, and program and
 * screen uniforms are set again only when the shader changes. GL calls in Draw lie between
 * EnterDriver and LeaveDriver.
 */
using System.Numerics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>Draws an <see cref="InterfaceDrawList"/> into the target that is bound.</summary>
internal sealed class InterfacePass
{
    private readonly GraphicsDevice m_device;
    private readonly uint m_array,
        m_buffer;

    /// <summary>The element's texture, over the material's.</summary>
    private readonly PropertySet m_own = new();
    private InterfaceDrawList.UiCorner[] m_corners = [];

    public unsafe InterfacePass(GraphicsDevice device)
    {
        m_device = device;
        GL gl = device.Gl;
        m_array = gl.GenVertexArray();
        m_buffer = gl.GenBuffer();
        gl.BindVertexArray(m_array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_buffer);
        uint size = (uint)sizeof(InterfaceDrawList.UiCorner);
        // Offsets follow UiCorner's memory layout: two floats at byte 0, two at 8, four bytes at
        // 16, which reach the shader as 0 to 1. Changing the struct means changing these.
        gl.VertexAttribPointer(0, 2, VertexAttribPointerType.Float, false, size, (void*)0);
        gl.VertexAttribPointer(1, 2, VertexAttribPointerType.Float, false, size, (void*)8);
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, size, (void*)16);
        for (uint i = 0; i < 3; i++)
            gl.EnableVertexAttribArray(i);
    }

    public unsafe void Draw(InterfaceDrawList list, Vector2 size, PropertySet globals)
    {
        int count = list.CornerCount;
        if (count == 0)
            return;
        // A quarter is spare, so a slowly growing list does not allocate each time: 100 corners
        // make room for 125. Only the first count are uploaded.
        if (m_corners.Length < count)
            m_corners = new InterfaceDrawList.UiCorner[count * 5 / 4];
        list.Write(m_corners);
        GL gl = m_device.Gl;
        m_device.EnterDriver();
        gl.BindVertexArray(m_array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_buffer);
        fixed (void* data = m_corners)
            gl.BufferData(
                BufferTargetARB.ArrayBuffer,
                (nuint)(count * sizeof(InterfaceDrawList.UiCorner)),
                data,
                BufferUsageARB.StreamDraw
            );
        // Without a depth test, later batches cover earlier ones.
        m_device.SetState(cullsBacks: false, testsDepth: false, writesDepth: false, blends: true);

        int start = 0;
        Shader? shader = null;
        foreach (ref readonly InterfaceDrawList.Batch batch in list.Batches)
        {
            Shader wanted = m_device.Shaders.Find(batch.Material?.Shader ?? "UI", batch.Material?.KeywordText ?? "");
            if (wanted != shader)
            {
                shader = wanted;
                gl.UseProgram(shader.Program);
                // Clip space is 2 wide, so at 800 pixels one pixel is 0.0025.
                gl.Uniform2(shader.Location("pixels"), 2 / size.X, 2 / size.Y);
                if (shader.Location("canvas") is >= 0 and int canvas)
                    gl.Uniform3(canvas, size.X / 2, size.Y / 2, 1 / list.PixelsPerUnit);
            }
            m_own.SetTexture("_MainTex", batch.Texture ?? m_device.White);
            shader.Apply(m_device, m_own, batch.Material?.Properties, globals, asLight: false);
            gl.DrawArrays(PrimitiveType.Triangles, start, (uint)batch.CornerCount);
            m_device.DrawCalls++;
            // Batches lie end to end in the buffer, so even an unchanged shader needs this step.
            start += batch.CornerCount;
        }
        m_device.LeaveDriver();
    }
}
