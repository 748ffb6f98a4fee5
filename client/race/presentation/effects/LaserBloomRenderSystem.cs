/*
 * Passes renderers from those that glow to the cameras that draw the glow, through one shared
 * instance that lives as long as somebody holds it. Renderers register anew for each frame. The
 * first GetRegisterList after CheckRegisterList moves them to a second list, which later callers
 * in that frame share.
 */
namespace Tavrin.Client.Race;

/// <summary>Collects what glows in a frame, for all cameras that draw the glow.</summary>
public sealed class LaserBloomRenderSystem
{
    private const int kInitCapacity = 10;
    private static LaserBloomRenderSystem? s_instance;

    private readonly List<Renderer> m_register_list = new(kInitCapacity),
        m_buffer_list = new(kInitCapacity);
    private int m_ref_count;
    private bool m_is_swaped;

    public static LaserBloomRenderSystem TakeInstance()
    {
        s_instance ??= new LaserBloomRenderSystem();
        s_instance.m_ref_count++;
        return s_instance;
    }

    public static void ReleaseInstance(LaserBloomRenderSystem? target)
    {
        // The count drops only for the current instance; a reference to an older one changes
        // nothing.
        if (target is not null && target == s_instance && --target.m_ref_count <= 0)
            s_instance = null;
    }

    public static void RegisterRenderer(Renderer? target_renderer)
    {
        // While no camera holds the instance, registrations are dropped.
        if (target_renderer is not null && s_instance is not null && RaceUtility.IsEnableEffect())
            s_instance.m_register_list.Add(target_renderer);
    }

    public static void RegisterRenderers(List<Renderer>? target_renderers)
    {
        if (target_renderers is { Count: > 0 } && s_instance is not null && RaceUtility.IsEnableEffect())
            s_instance.m_register_list.AddRange(target_renderers);
    }

    /// <summary>Each one once.</summary>
    public List<Renderer> GetRegisterList()
    {
        if (m_is_swaped)
            return m_buffer_list;
        m_buffer_list.Clear();
        // A renderer registered twice would be drawn twice: A, B, A becomes A, B.
        foreach (Renderer renderer in m_register_list)
            if (!m_buffer_list.Contains(renderer))
                m_buffer_list.Add(renderer);
        // Emptied for the next frame, so whatever stops registering stops glowing.
        m_register_list.Clear();
        m_is_swaped = true;
        return m_buffer_list;
    }

    /// <summary>A new frame begins.</summary>
    public void CheckRegisterList() => m_is_swaped = false;
}
