namespace Tavrin.Engine;

/// <summary>The picture that effects share when they bring none: a soft spot on the left half, a band with soft edges on the
/// right.</summary>
internal static class EffectPicture
{
    private const int Size = 64;

    /// <summary>u of the middle of the band.</summary>
    public const float BandU = 0.75f;

    public static Texture Make()
    {
        uint[] pixels = new uint[Size * 2 * Size];
        for (int y = 0; y < Size; y++)
        for (int x = 0; x < Size; x++)
        {
            pixels[y * Size * 2 + x] = Spot(x, y);
            pixels[y * Size * 2 + Size + x] = Alpha(Math.Clamp((1 - Math.Abs((y + 0.5f) / Size * 2 - 1)) * 6, 0, 1));
        }
        return new Texture(Size * 2, Size, pixels) { Name = "effects" };
    }

    private static uint Spot(int x, int y)
    {
        float dx = (x + 0.5f) / Size * 2 - 1,
            dy = (y + 0.5f) / Size * 2 - 1,
            spot = Math.Max(0, 1 - dx * dx - dy * dy);
        return Alpha(spot * spot);
    }

    private static uint Alpha(float a) => (uint)(a * 255 + 0.5f) << 24 | 0xffffff;
}
