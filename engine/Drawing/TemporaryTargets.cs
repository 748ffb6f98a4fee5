/*
 * Lends out render textures and keeps the returned ones in one free list for reuse. Take removes a
 * texture from the list, so it has a single borrower until Give puts it back with the current
 * frame number. Sweep destroys what has lain idle too long.
 */
namespace Tavrin.Engine;

/// <summary>Pictures that are needed for a moment, kept for the next time.</summary>
internal sealed class TemporaryTargets(GraphicsDevice device)
{
    private const int FramesKept = 30;
    private readonly List<(RenderTexture texture, int frame)> m_free = [];

    public RenderTexture Take(int width, int height, bool hasDepth = false)
    {
        for (int i = 0; i < m_free.Count; i++)
        {
            RenderTexture texture = m_free[i].texture;
            if ((texture.Width, texture.Height, texture.HasDepth) != (width, height, hasDepth))
                continue;
            m_free.RemoveAt(i);
            return texture;
        }
        var made = new RenderTexture(width, height, hasDepth) { Name = "temporary" };
        device.TargetOf(made);
        return made;
    }

    public void Give(RenderTexture texture) => m_free.Add((texture, App.Current.Clock.FrameNumber));

    /// <summary>Frees what nobody took for a while.</summary>
    public void Sweep()
    {
        int frame = App.Current.Clock.FrameNumber;
        // Backwards, so that a removal shifts only entries already checked.
        for (int i = m_free.Count - 1; i >= 0; i--)
        {
            // Given back in frame 100, a texture stays through 129 and goes from 130 on.
            if (frame - m_free[i].frame < FramesKept)
                continue;
            EngineObject.Destroy(m_free[i].texture);
            m_free.RemoveAt(i);
        }
    }
}
