using System.Numerics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>Draws the picture of a <see cref="SunShadow"/>.</summary>
internal static class ShadowBaker
{
    public static void Bake(GraphicsDevice device, SunShadow shadow, Light light, CameraView view, ScenePass scene, List<DrawItem> casters)
    {
        if (casters.Count == 0) return;
        Vector3 forward = light.Transform.Forward, right = light.Transform.Right, up = light.Transform.Up;
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        float floor = float.MaxValue;
        foreach (DrawItem item in casters)
        {
            var middle = new Vector3(Vector3.Dot(item.Center, right), Vector3.Dot(item.Center, up), Vector3.Dot(item.Center, forward));
            var half = new Vector3(Vector3.Dot(item.Extents, Vector3.Abs(right)), Vector3.Dot(item.Extents, Vector3.Abs(up)), Vector3.Dot(item.Extents, Vector3.Abs(forward)));
            (min, max) = (Vector3.Min(min, middle - half), Vector3.Max(max, middle + half));
            floor = Math.Min(floor, item.Center.Y - item.Extents.Y);
        }
        // A free rim: there the sun shines.
        Vector3 rim = (max - min) * 0.01f + new Vector3(0.01f);
        (min, max) = (min - rim, max + rim);
        Vector3 scale = new Vector3(2) / (max - min), shift = -(max + min) / (max - min);
        Matrix4x4 clip = new(
            right.X * scale.X, up.X * scale.Y, forward.X * scale.Z, 0,
            right.Y * scale.X, up.Y * scale.Y, forward.Y * scale.Z, 0,
            right.Z * scale.X, up.Z * scale.Y, forward.Z * scale.Z, 0,
            shift.X, shift.Y, shift.Z, 1);

        GL gl = device.Gl;
        using var first = new RenderTarget(device, shadow.Size, shadow.Size, hasDepth: true, isFloat: true, format: InternalFormat.R32f);
        var second = new RenderTarget(device, shadow.Size, shadow.Size, hasDepth: false, isFloat: true, format: InternalFormat.R32f);
        view.LookFrom(clip, floor);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, first.Buffer);
        gl.Viewport(0, 0, (uint)shadow.Size, (uint)shadow.Size);
        gl.ClearColor(1, 1, 1, 1);
        gl.DepthMask(true);
        gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        scene.Collect(view, casters);
        scene.DrawSolid(App.Current.Drawing.Globals, null, device.Shaders.Find("Picture/Height"));

        Shader blur = device.Shaders.Find("Picture/ShadowBlur");
        Blur(first.Color, second.Buffer, Vector2.UnitX);
        Blur(second.Color, first.Buffer, Vector2.UnitY);
        uint map = first.TakeColor();
        device.BindForChange(map);
        gl.GenerateMipmap(TextureTarget.Texture2D);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)(device.IsSoftware ? TextureMinFilter.LinearMipmapNearest : TextureMinFilter.LinearMipmapLinear));
        second.Dispose();
        shadow.Set(device, map, clip * Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0.5f), floor);

        void Blur(uint from, uint to, Vector2 along)
        {
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, to);
            gl.UseProgram(blur.Program);
            gl.Uniform2(blur.Location("along"), along.X, along.Y);
            device.BindPicture(blur.Unit("picture"), from);
            device.DrawScreen(blends: false);
        }
    }
}
