using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>A model alone on a transparent ground, filling the picture, with an ink line around it.</summary>
internal static class ModelPicture
{
    /// <summary>Side length before it is shrunk to the sizes that are shown.</summary>
    public const int Size = 768;

    /// <summary>How much of the picture the model fills, and the width of the ink line around it.</summary>
    private const float Fill = .84f,
        Line = .032f;

    /// <param name="from">Direction towards the eye.</param>
    public static Picture Draw(IEnumerable<(ModelMesh Mesh, Matrix4x4 Place)> meshes, Dress dress, Vector3 from)
    {
        var placed = meshes.ToList();
        const float field = 14;
        from = Vector3.Normalize(from);
        var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, -from));
        var up = Vector3.Cross(-from, right);
        // The eye stands so far away that the model just fits; its middle is that of its outline.
        Vector2 min = new(float.MaxValue),
            max = new(float.MinValue);
        float near = float.MinValue;
        foreach ((ModelMesh? mesh, Matrix4x4 place) in placed)
        foreach (ModelVertex vertex in mesh.Vertices)
        {
            var p = Vector3.Transform(vertex.Position, place);
            var flat = new Vector2(Vector3.Dot(p, right), Vector3.Dot(p, up));
            min = Vector2.Min(min, flat);
            max = Vector2.Max(max, flat);
            near = MathF.Max(near, Vector3.Dot(p, from));
        }
        Vector3 middle = right * (min.X + max.X) / 2 + up * (min.Y + max.Y) / 2;
        float half = MathF.Max(max.X - min.X, max.Y - min.Y) / 2 / Fill;
        float distance = near + half / MathF.Tan(field * MathF.PI / 360);
        var stage = new Stage
        {
            Eye = new Eye(middle + from * distance, middle + from * (distance - 1), field, .001f),
            Light = Light.Picture,
            Around = Surroundings.BrightStudio,
            Fine = 1,
        };
        foreach ((ModelMesh? mesh, Matrix4x4 place) in placed)
            stage.Add(mesh, place, dress);
        return Outlined(stage.Draw(Size, Size), (int)(Size * Line), 0x10211F);
    }

    /// <summary>Grows the silhouette by a round brush and fills it behind the picture.</summary>
    public static Picture Outlined(Picture picture, int radius, uint ink)
    {
        int w = picture.Width,
            h = picture.Height;
        // Distance to the nearest covered pixel, by two passes over rows and columns.
        int[] across = new int[w * h];
        const int far = 1 << 14;
        for (int y = 0; y < h; y++)
        {
            int last = -far;
            for (int x = 0; x < w; x++)
            {
                if (picture.Pixels[(y * w + x) * 4 + 3] > 127)
                    last = x;
                across[y * w + x] = x - last;
            }
            last = 2 * far;
            for (int x = w - 1; x >= 0; x--)
            {
                if (picture.Pixels[(y * w + x) * 4 + 3] > 127)
                    last = x;
                across[y * w + x] = Math.Min(across[y * w + x], last - x);
            }
        }
        var result = new Picture(w, h);
        Parallel.For(0, h, y =>
        {
            for (int x = 0; x < w; x++)
            {
                int nearest = (radius + 2) * (radius + 2);
                for (int dy = -radius - 1; dy <= radius + 1; dy++)
                {
                    if (y + dy < 0 || y + dy >= h)
                        continue;
                    int dx = across[(y + dy) * w + x];
                    if (dx <= radius + 1)
                        nearest = Math.Min(nearest, dx * dx + dy * dy);
                }
                float cover = Math.Clamp(radius + .5f - MathF.Sqrt(nearest), 0, 1);
                int at = (y * w + x) * 4;
                float top = picture.Pixels[at + 3] / 255f,
                    all = top + cover * (1 - top);
                if (all <= 0)
                    continue;
                for (int k = 0; k < 3; k++)
                {
                    uint line = ink >> (16 - 8 * k) & 255;
                    result.Pixels[at + k] = (byte)((picture.Pixels[at + k] * top + line * cover * (1 - top)) / all + .5f);
                }
                result.Pixels[at + 3] = (byte)(all * 255 + .5f);
            }
        });
        return result;
    }
}
