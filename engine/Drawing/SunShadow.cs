using System.Numerics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>
/// Soft sun shadows of everything below its node, computed once by <see cref="Bake"/>: a picture seen from the sun that holds the height of what the light meets first.
/// What moves receives these shadows and casts none.
/// </summary>
public sealed class SunShadow : Component
{
    [SceneData] public int Size = 2048;
    /// <summary>Which layers cast.</summary>
    [SceneData] public int CullingMask = -1;
    private uint m_map;
    private GraphicsDevice? m_device;

    internal uint Map => m_device is { IsGone: false } ? m_map : 0;
    internal Matrix4x4 WorldToMap { get; private set; }
    /// <summary>Heights count from here.</summary>
    internal float Floor { get; private set; }

    /// <summary>Draws the shadows of all renderers below, as they stand now, in the direction of a light.</summary>
    public void Bake(Light light) => App.Current.Drawing.BakeShadow(this, light, atOnce: true);

    /// <summary>The same over some frames; what casts must stand still and stay until it is done.</summary>
    public Operation BakeAsync(Light light) => App.Current.Drawing.BakeShadow(this, light, atOnce: false);

    internal void Set(GraphicsDevice device, uint map, in Matrix4x4 worldToMap, float floor)
    {
        Free();
        (m_device, m_map, WorldToMap, Floor) = (device, map, worldToMap, floor);
    }

    private void Free()
    {
        if (Map != 0) m_device!.Gl.DeleteTexture(m_map);
        m_map = 0;
    }

    protected internal override void OnEnabled() => App.Current.Drawing.Shadows.Add(this);
    protected internal override void OnDisabled() => App.Current.Drawing.Shadows.Remove(this);
    protected internal override void OnDestroyed() => Free();
}
