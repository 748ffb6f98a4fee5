namespace Tavrin.Client.Race;

/// <summary>The ground below a course with the shade that the course throws on it.</summary>
public sealed class AmbientPlane : Component
{
    public float Width { get; set; } = 100;
    public float Height { get; set; } = 100;
    /// <summary>Cells a side; the picture has one point more.</summary>
    public int Division { get; set; } = 255;
    public Texture? Texture { get; set; }
}
