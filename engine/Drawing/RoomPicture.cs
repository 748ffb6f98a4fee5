using System.Numerics;

namespace Tavrin.Engine;

/// <summary>
/// What shines in paint and glass when no surroundings are given: a dark room with three soft panels of light.
/// All directions lie in one square picture, octahedral, stored as the root of a quarter of their light.
/// </summary>
internal static class RoomPicture
{
    private const int Size = 256;
    private const float Edge = 0.05f;

    private readonly record struct Panel(Vector3 Towards, float HalfWidth, float HalfHeight, Vector3 Light);

    private static readonly Panel[] s_panels =
    [
        new(new Vector3(0.45f, 0.9f, -0.25f), 0.42f, 0.22f, new Vector3(1)),
        new(new Vector3(-1, 0.55f, 0.35f), 0.55f, 0.16f, new Vector3(0.55f, 0.62f, 0.75f)),
        new(new Vector3(0.2f, 0.45f, 1), 0.9f, 0.05f, new Vector3(0.5f, 0.46f, 0.4f)),
    ];

    public static Texture Make() =>
        new(Size, Size, MakePixels)
        {
            Name = "room",
            IsData = true,
            HasMips = true,
            Filter = TextureFilter.Trilinear,
        };

    private static uint[] MakePixels()
    {
        uint[] pixels = new uint[Size * Size];
        for (int i = 0; i < pixels.Length; i++)
        {
            Vector3 d = Direction((i % Size + 0.5f) / Size * 2 - 1, (i / Size + 0.5f) / Size * 2 - 1);
            Vector3 light = new(0.03f + 0.02f * Math.Max(d.Y, 0) + 0.08f * MathF.Exp(-d.Y * d.Y * 120));
            foreach (Panel panel in s_panels)
                light = Vector3.Lerp(light, panel.Light, Cover(panel, d));
            pixels[i] = new Color(MathF.Sqrt(light.X), MathF.Sqrt(light.Y), MathF.Sqrt(light.Z)).Packed;
        }
        return pixels;
    }

    /// <summary>The direction that a place -1..1 of the picture stands for.</summary>
    private static Vector3 Direction(float x, float z)
    {
        float y = 1 - Math.Abs(x) - Math.Abs(z);
        if (y < 0)
            (x, z) = ((1 - Math.Abs(z)) * MathF.CopySign(1, x), (1 - Math.Abs(x)) * MathF.CopySign(1, z));
        return Vector3.Normalize(new Vector3(x, y, z));
    }

    private static float Cover(in Panel panel, Vector3 d)
    {
        Vector3 towards = Vector3.Normalize(panel.Towards),
            side = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, towards)),
            up = Vector3.Cross(towards, side);
        float ahead = Vector3.Dot(d, towards);
        return ahead <= 0.05f
            ? 0
            : Fade(Vector3.Dot(d, side) / ahead, panel.HalfWidth) * Fade(Vector3.Dot(d, up) / ahead, panel.HalfHeight);

        static float Fade(float at, float half)
        {
            float t = Math.Clamp((half + Edge - Math.Abs(at)) / (2 * Edge), 0, 1);
            return t * t * (3 - 2 * t);
        }
    }
}
