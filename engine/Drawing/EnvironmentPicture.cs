using System.Numerics;

namespace Tavrin.Engine;

/// <summary>
/// What shines in paint and glass: light from all directions in one square picture, octahedral, stored as the root of a quarter of it.
/// </summary>
public static class EnvironmentPicture
{
    private const int Size = 256;

    /// <summary>A soft light panel: direction, half size, how its edges fade.</summary>
    public readonly record struct Panel(Vector3 Towards, Vector2 Half, Vector3 Light, float Edge = 0.05f);

    /// <summary>A dark room with three soft panels: a white one above, a cool one beside, a warm strip behind.</summary>
    public static Texture Room() => Make(
        d => Vector3.Lerp(new Vector3(0.10f), new Vector3(0.16f), d.Y * 0.5f + 0.5f) + new Vector3(0.10f) * MathF.Exp(-d.Y * d.Y * 60),
        new Panel(new Vector3(0.45f, 0.9f, -0.25f), new Vector2(0.42f, 0.22f), new Vector3(1)),
        new Panel(new Vector3(-1, 0.55f, 0.35f), new Vector2(0.55f, 0.16f), new Vector3(0.55f, 0.62f, 0.75f)),
        new Panel(new Vector3(0.2f, 0.45f, 1), new Vector2(0.9f, 0.05f), new Vector3(0.5f, 0.46f, 0.4f)));

    /// <summary>A picture from the light of each direction, 0..1, with panels over it.</summary>
    public static Texture Make(Func<Vector3, Vector3> background, params Panel[] panels)
    {
        var pixels = new uint[Size * Size];
        Parallel.For(0, Size, row =>
        {
            for (int column = 0; column < Size; column++)
            {
                Vector3 d = Direction((column + 0.5f) / Size * 2 - 1, (row + 0.5f) / Size * 2 - 1), light = background(d);
                foreach (Panel panel in panels) light = Vector3.Lerp(light, panel.Light, Cover(panel, d));
                pixels[row * Size + column] = new Color(MathF.Sqrt(light.X), MathF.Sqrt(light.Y), MathF.Sqrt(light.Z)).Packed;
            }
        });
        return new Texture(Size, Size, pixels) { Name = "environment", IsData = true, HasMips = true, Filter = TextureFilter.Trilinear };
    }

    /// <summary>The direction that a place -1..1 of the picture stands for.</summary>
    public static Vector3 Direction(float x, float z)
    {
        float y = 1 - Math.Abs(x) - Math.Abs(z);
        if (y < 0) (x, z) = ((1 - Math.Abs(z)) * MathF.CopySign(1, x), (1 - Math.Abs(x)) * MathF.CopySign(1, z));
        return Vector3.Normalize(new Vector3(x, y, z));
    }

    private static float Cover(Panel panel, Vector3 d)
    {
        Vector3 towards = Vector3.Normalize(panel.Towards), side = Vector3.Normalize(Vector3.Cross(Math.Abs(towards.Y) > 0.99f ? Vector3.UnitX : Vector3.UnitY, towards)), up = Vector3.Cross(towards, side);
        float ahead = Vector3.Dot(d, towards);
        if (ahead <= 0.05f) return 0;
        return Fade(Math.Abs(Vector3.Dot(d, side)) / ahead, panel.Half.X) * Fade(Math.Abs(Vector3.Dot(d, up)) / ahead, panel.Half.Y);

        float Fade(float at, float half)
        {
            float t = Math.Clamp((half + panel.Edge - at) / (2 * panel.Edge), 0, 1);
            return t * t * (3 - 2 * t);
        }
    }
}
