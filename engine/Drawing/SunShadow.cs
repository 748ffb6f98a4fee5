using System.Numerics;

namespace Tavrin.Engine;

/// <summary>
/// Soft sun shadows of everything below its node, computed once by <see cref="Bake"/>: a picture seen from the sun that holds the height of
/// what the light meets first.
/// What moves receives these shadows and casts none.
/// </summary>
public sealed class SunShadow : Component
{
    [SceneData]
    public int Size = 2048;
    private PictureUpload? m_map,
        m_coming;

    internal uint Map => m_map?.Name ?? 0;
    internal Matrix4x4 WorldToMap { get; private set; }

    /// <summary>Heights count from here.</summary>
    internal float Floor { get; private set; }

    /// <summary>Works out the shadows of all renderers below, as they stand now, in the direction of a light. Holds the frame up.</summary>
    public void Bake(Light light) => Begin(light, new Occluders(GameObject))?.show();

    /// <summary>The shadows of these casters, worked out by workers; none when there is nothing to wait for.</summary>
    public Operation? BakeAsync(Light light, Occluders casters)
    {
        if (Begin(light, casters) is not var (ready, show))
            return null;
        Operation baking = App.Current.Background.Follow(ready);
        baking.Completed += show;
        return baking;
    }

    private (Task ready, Action show)? Begin(Light light, Occluders casters)
    {
        if (App.Current.Drawing.IsOff || casters.IsEmpty)
            return null;
        var picture = new ShadowPicture(casters, light, Size);
        GraphicsDevice device = App.Current.Drawing.Device;
        m_coming?.Dispose();
        PictureUpload upload = m_coming = new PictureUpload(device, picture.Draw);
        return (upload.Ready, Show);

        void Show()
        {
            if (m_coming != upload)
                return; // another bake came after, or the shadow is gone
            m_map?.Dispose();
            m_map = upload;
            m_coming = null;
            WorldToMap = picture.WorldToMap;
            Floor = picture.Floor;
            upload.Finish();
            GraphicsDevice.SetSampling(
                device.Gl,
                device.IsSoftware ? TextureFilter.Linear : TextureFilter.Trilinear,
                mips: true,
                repeats: false,
                1
            );
        }
    }

    protected internal override void OnEnabled() => App.Current.Drawing.Shadows.Add(this);

    protected internal override void OnDisabled() => App.Current.Drawing.Shadows.Remove(this);

    protected internal override void OnDestroyed()
    {
        m_map?.Dispose();
        m_coming?.Dispose();
        m_map = m_coming = null;
    }
}
