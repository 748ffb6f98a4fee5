namespace Tavrin.Engine;

/// <summary>The picture that effects share when they bring none: a soft spot on the left half, a band with soft edges on the right.</summary>
internal static class EffectPicture
{
    private const int Size = 64;
    /// <summary>u of the middle of the band.</summary>
    public const float BandU = 0.75f;

    public static Texture Make()
    {
        var pixels = new uint[Size * 2 * Size];
        for (int y = 0; y < Size; y++)
            for (int x = 0; x < Size; x++)
            {
                float dx = (x + 0.5f) / Size * 2 - 1, dy = (y + 0.5f) / Size * 2 - 1, spot = Math.Max(0, 1 - dx * dx - dy * dy);
                pixels[y * Size * 2 + x] = Alpha(spot * spot);
                pixels[y * Size * 2 + Size + x] = Alpha(Math.Clamp((1 - Math.Abs(dy)) * 6, 0, 1));
            }
        return new Texture(Size * 2, Size, pixels) { Name = "effects" };

        static uint Alpha(float a) => (uint)(a * 255 + 0.5f) << 24 | 0xffffff;
    }
}
