namespace Tavrin.Engine;

/// <summary>Shows the <see cref="ParticleEffect"/> beside it inside a canvas, in canvas units.</summary>
public sealed class ParticleGraphic : Graphic
{
    private static readonly Texture s_spot = EffectPicture.MakeSpot();

    [SceneData]
    private Texture? m_texture;

    /// <summary>Null = a soft spot.</summary>
    public Texture? Texture
    {
        get => m_texture;
        set
        {
            m_texture = value;
            MarkDirty();
        }
    }
    protected internal override Texture? TextureToDraw => m_texture.OrNull() ?? s_spot;

    protected internal override void OnLateUpdate() => MarkDirty();

    protected internal override void Fill(List<UiVertex> triangles) => GetComponent<ParticleEffect>()?.Fill(triangles);
}
