using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>
/// The surroundings as glossy things mirror them: 256 x 256, the square root of a quarter of the radiance. A direction
/// divided by |x| + |y| + |z| gives its place by x and z; what looks down is folded into the corners.
/// </summary>
internal static class EnvironmentPicture
{
    private const int Size = 256;

    public static Picture Draw(Func<Vector3, Vector3> surroundings)
    {
        var picture = new Picture(Size, Size);
        for (int row = 0; row < Size; row++)
        for (int column = 0; column < Size; column++)
        {
            float x = (column + .5f) / Size * 2 - 1,
                z = 1 - (row + .5f) / Size * 2,
                y = 1 - MathF.Abs(x) - MathF.Abs(z);
            if (y < 0)
                (x, z) = ((1 - MathF.Abs(z)) * Sign(x), (1 - MathF.Abs(x)) * Sign(z));
            Vector3 light = surroundings(Vector3.Normalize(new Vector3(x, y, z)));
            int at = (row * Size + column) * 4;
            for (int i = 0; i < 3; i++)
                picture.Pixels[at + i] = (byte)Math.Clamp(MathF.Sqrt(MathF.Max(0, light[i]) / 4) * 255 + .5f, 0, 255);
            picture.Pixels[at + 3] = 255;
        }
        return picture;
    }

    private static float Sign(float value) => value < 0 ? -1 : 1;
}
