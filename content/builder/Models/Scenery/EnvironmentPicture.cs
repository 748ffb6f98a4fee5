using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>
/// The surroundings as glossy things mirror them: 256 x 256, the square root of a quarter of the radiance. A direction
/// divided by |x| + |y| + |z| gives its place by x and z; what looks down is folded into the corners.
/// </summary>
static class EnvironmentPicture
{
    const int Size = 256;

    public static Picture Draw(Func<Vector3, Vector3> surroundings)
    {
        var picture = new Picture(Size, Size);
        for (var row = 0; row < Size; row++)
            for (var column = 0; column < Size; column++)
            {
                float x = (column + .5f) / Size * 2 - 1, z = 1 - (row + .5f) / Size * 2, y = 1 - MathF.Abs(x) - MathF.Abs(z);
                if (y < 0) (x, z) = ((1 - MathF.Abs(z)) * Sign(x), (1 - MathF.Abs(x)) * Sign(z));
                var light = surroundings(Vector3.Normalize(new Vector3(x, y, z)));
                var at = (row * Size + column) * 4;
                for (var i = 0; i < 3; i++) picture.Pixels[at + i] =
                    (byte)Math.Clamp(MathF.Sqrt(MathF.Max(0, light[i]) / 4) * 255 + .5f, 0, 255);
                picture.Pixels[at + 3] = 255;
            }
        return picture;
    }

    static float Sign(float value) => value < 0 ? -1 : 1;
}
