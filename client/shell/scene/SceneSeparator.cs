namespace Tavrin.Client.Shell;

/// <summary>First child of a scene's canvas that has a backdrop of its own; keeps touches from the scenes behind.</summary>
public sealed class SceneSeparator : Component
{
    [SceneData]
    private RawImage m_raw_image = null!;

    public RawImage RawImage => m_raw_image;

    protected override void OnFirstFrame()
    {
        m_raw_image.Enabled = true;
        m_raw_image.TakesTouches = true;
    }
}
