/*
 * Renders a Stage in software. The constructor does all the geometry: it sets up the eye's axes,
 * cuts and projects every model's triangles into one list, and builds a tree for shadow rays if
 * any are wanted. Draw then works through bands of rows in parallel, only reading that shared
 * state. Each band first finds the nearest triangle for its pixels, then colours each pixel once
 * through Shade, or through Behind where nothing was hit. Both ask Sunlight how much of the sun
 * reaches the point.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>Draws a stage: nearest triangle for each pixel, then its colour by the look's shading.</summary>
internal sealed class Rasteriser
{
    /// <summary>
    /// A, B and C hold screen X and Y with 1 / depth as Z. The shares say how much of each corner
    /// of the source triangle lies in A, B and C, since a corner made by the near cut is no vertex
    /// of the mesh.
    /// </summary>
    private readonly record struct Projected(
        Vector3 A,
        Vector3 B,
        Vector3 C,
        int Model,
        int Triangle,
        Vector3 ShareA,
        Vector3 ShareB,
        Vector3 ShareC
    );

    private readonly Stage m_stage;
    private readonly int m_width,
        m_height;
    /// <summary>
    /// Filled only in the constructor. The bands remember a triangle by its index here, so the list
    /// must not change while drawing.
    /// </summary>
    private readonly List<Projected> m_triangles = [];
    private readonly Vector3 m_right,
        m_up,
        m_forward;
    private readonly float m_scale;
    /// <summary>
    /// Null when no shadow rays are asked for; Sunlight then reports full sun everywhere.
    /// </summary>
    private readonly TriangleTree? m_shadow;
    private readonly Vector3 m_sun;

    public Rasteriser(Stage stage, int width, int height)
    {
        m_stage = stage;
        m_width = width;
        m_height = height;
        m_sun = Vector3.Normalize(stage.Light.Sun);
        m_forward = Vector3.Normalize(stage.Eye.At - stage.Eye.From);
        // Eye.Up must not run along the viewing direction, or the cross product vanishes and no
        // right axis can be formed.
        m_right = Vector3.Normalize(Vector3.Cross(stage.Eye.Up, m_forward));
        m_up = Vector3.Cross(m_forward, m_right);
        // Pixels per unit of width at depth 1. Field is the full vertical angle in degrees, so PI
        // / 360 gives half of it in radians: 90 degrees at a height of 200 make 100 / tan 45° =
        // 100.
        m_scale = height / 2f / MathF.Tan(stage.Eye.Field * MathF.PI / 360);
        for (int i = 0; i < stage.Models.Count; i++)
            Project(i);
        if (stage.ShadowRays > 0)
            m_shadow = new TriangleTree(Corners());
    }

    /// <summary>
    /// World positions, three in a row for each triangle. They are neither cut nor sorted by
    /// facing, so things behind the eye still cast shadows.
    /// </summary>
    private List<Vector3> Corners()
    {
        var corners = new List<Vector3>();
        foreach ((ModelMesh? mesh, Matrix4x4 place, Dress _) in m_stage.Models)
        foreach (int i in mesh.Indices)
            corners.Add(Vector3.Transform(mesh.Vertices[i].Position, place));
        return corners;
    }

    private void Project(int model)
    {
        (ModelMesh? mesh, Matrix4x4 place, Dress _) = m_stage.Models[model];
        var seen = new Vector3[mesh.Vertices.Length];
        for (int i = 0; i < seen.Length; i++)
        {
            Vector3 p = Vector3.Transform(mesh.Vertices[i].Position, place) - m_stage.Eye.From;
            // Coordinates seen from the eye: right, up, and depth along the view. The near cut and
            // Screen both work on that depth.
            seen[i] = new Vector3(Vector3.Dot(p, m_right), Vector3.Dot(p, m_up), Vector3.Dot(p, m_forward));
        }
        float near = m_stage.Eye.Near;
        // A mirrored model's triangles face the other way.
        int second = place.GetDeterminant() < 0 ? 2 : 1,
            third = 3 - second;
        // Swapping two corners of a mirrored model restores the turning sense that the area test
        // in DrawBand expects.
        Span<int> corner = [0, second, third];
        // One plane cuts a triangle into four corners at most. The buffers are taken outside the
        // loop so that the stack does not grow with each triangle.
        Span<Vector3> at = stackalloc Vector3[4];
        Span<Vector3> share = stackalloc Vector3[4];
        for (int t = 0; t < mesh.TriangleCount; t++)
        {
            // Cut at the near plane: one corner behind it leaves four, two leave three.
            int count = 0;
            for (int k = 0; k < 3; k++)
            {
                int c = corner[k],
                    d = corner[(k + 1) % 3];
                Vector3 p = seen[mesh.Indices[3 * t + c]],
                    q = seen[mesh.Indices[3 * t + d]];
                Vector3 sp = Unit(c),
                    sq = Unit(d);
                // Both targets use the same slot, because count goes up only after the second
                // index is read.
                if (p.Z >= near)
                    (at[count], share[count++]) = (p, sp);
                if (p.Z >= near == q.Z >= near)
                    continue;
                // The two ends lie on different sides here, so the divisor is not zero. With near
                // = 1, depths .5 and 2.5 give a cut of .25, and the shares are blended by the same
                // amount.
                float cut = (near - p.Z) / (q.Z - p.Z);
                (at[count], share[count++]) = (Vector3.Lerp(p, q, cut), Vector3.Lerp(sp, sq, cut));
            }
            // Splits the outline into a fan from its first corner: four corners give 0-1-2 and
            // 0-2-3, and a triangle wholly behind the plane gives none.
            for (int k = 2; k < count; k++)
                m_triangles.Add(new Projected(Screen(at[0]), Screen(at[k - 1]), Screen(at[k]), model, t, share[0], share[k - 1], share[k]));
        }
    }

    private static Vector3 Unit(int k) =>
        k == 0 ? Vector3.UnitX
        : k == 1 ? Vector3.UnitY
        : Vector3.UnitZ;

    /// <summary>
    /// Y is turned over because rows count downwards. Z becomes 1 / depth, which runs evenly across
    /// the screen as depth itself does not, and is larger for nearer points. The near cut has to
    /// come first to keep the divisor above zero.
    /// </summary>
    private Vector3 Screen(Vector3 p) => new(m_width / 2f + p.X / p.Z * m_scale, m_height / 2f - p.Y / p.Z * m_scale, 1 / p.Z);

    public Picture Draw()
    {
        var picture = new Picture(m_width, m_height);
        const int band = 24;
        // Bands share no rows, so they write to the picture without locks. A height of 100 gives 5
        // bands, the last with 4 rows.
        Parallel.For(0, (m_height + band - 1) / band, b => DrawBand(picture, b * band, Math.Min(m_height, b * band + band)));
        return picture;
    }

    private void DrawBand(Picture picture, int top, int bottom)
    {
        int rows = bottom - top;
        // Zero stands for infinitely far, since the buffer holds 1 / depth.
        float[] depth = new float[rows * m_width];
        int[] hit = new int[rows * m_width];
        var places = new Vector2[rows * m_width];
        Array.Fill(hit, -1);
        for (int i = 0; i < m_triangles.Count; i++)
        {
            (Vector3 a, Vector3 b, Vector3 c, int _, int _, Vector3 _, Vector3 _, Vector3 _) = m_triangles[i];
            // Twice the signed area on screen. Triangles turned away come out negative and flat
            // ones zero, and both are dropped before anything divides by it.
            float area = (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
            if (area <= 0)
                continue;
            // Only rows whose centre, at y + .5, lies within the triangle's height count: from
            // 10.2 to 12.4 these are rows 10 and 11. Columns follow the same rule.
            int y0 = Math.Max(top, (int)MathF.Ceiling(MathF.Min(a.Y, MathF.Min(b.Y, c.Y)) - .5f));
            int y1 = Math.Min(bottom - 1, (int)MathF.Floor(MathF.Max(a.Y, MathF.Max(b.Y, c.Y)) - .5f));
            if (y0 > y1)
                continue;
            int x0 = Math.Max(0, (int)MathF.Ceiling(MathF.Min(a.X, MathF.Min(b.X, c.X)) - .5f));
            int x1 = Math.Min(m_width - 1, (int)MathF.Floor(MathF.Max(a.X, MathF.Max(b.X, c.X)) - .5f));
            for (int y = y0; y <= y1; y++)
            for (int x = x0; x <= x1; x++)
            {
                float px = x + .5f,
                    py = y + .5f;
                // v and w are the weights of corners b and c, and a has the rest. A negative
                // weight or a sum above 1 means the pixel's centre lies outside.
                float v = ((px - a.X) * (c.Y - a.Y) - (py - a.Y) * (c.X - a.X)) / area;
                float w = ((b.X - a.X) * (py - a.Y) - (b.Y - a.Y) * (px - a.X)) / area;
                if (v < 0 || w < 0 || v + w > 1)
                    continue;
                float z = a.Z + (b.Z - a.Z) * v + (c.Z - a.Z) * w;
                int at = (y - top) * m_width + x;
                // At equal depth the triangle that came first in the list stays.
                if (z <= depth[at])
                    continue;
                depth[at] = z;
                hit[at] = i;
                places[at] = new Vector2(v, w);
            }
        }
        // Colouring waits until all triangles are in, so the costly shading and shadow rays are
        // spent only on what is seen.
        for (int y = top; y < bottom; y++)
        for (int x = 0; x < m_width; x++)
        {
            int at = (y - top) * m_width + x;
            Vector4 colour = hit[at] >= 0 ? Shade(m_triangles[hit[at]], places[at], x, y) : Behind(x, y);
            int o = (y * m_width + x) * 4;
            picture.Pixels[o] = ToByte(colour.X);
            picture.Pixels[o + 1] = ToByte(colour.Y);
            picture.Pixels[o + 2] = ToByte(colour.Z);
            picture.Pixels[o + 3] = ToByte(colour.W);
        }
    }

    /// <summary>
    /// Gives the backdrop colour, darkened where the ground lies in shadow. Without a backdrop the
    /// result is transparent, and the ground shows only as black with the shadow's strength as
    /// alpha.
    /// </summary>
    private Vector4 Behind(int x, int y)
    {
        Vector4 back = m_stage.Back is { } rgb ? new Vector4(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255, 255) / 255 : default;
        if (m_stage.Ground is not { } height)
            return back;
        // Reverses Screen for the pixel's centre to find the direction from the eye through it.
        var ray = Vector3.Normalize(
            m_forward + m_right * ((x + .5f - m_width / 2f) / m_scale) + m_up * ((m_height / 2f - y - .5f) / m_scale)
        );
        // Level and rising rays do not meet the ground, and the small margin keeps the division
        // below away from zero.
        if (ray.Y >= -1e-4f)
            return back;
        // The way to the ground is the eye's height above it divided by the ray's fall: a height
        // of 2 and a ray.Y of -.5 give 4.
        Vector3 p = m_stage.Eye.From + ray * ((m_stage.Eye.From.Y - height) / -ray.Y);
        float dark = .55f * (1 - Sunlight(p, Vector3.UnitY, x, y));
        return back.W > 0
            ? back with
            {
                X = back.X * (1 - dark),
                Y = back.Y * (1 - dark),
                Z = back.Z * (1 - dark),
            }
            : new Vector4(0, 0, 0, dark);
    }

    private Vector4 Shade(in Projected triangle, Vector2 place, int x, int y)
    {
        (ModelMesh? mesh, Matrix4x4 world, Dress? dress) = m_stage.Models[triangle.Model];
        // Screen weights are scaled by 1 / depth and divided by their sum to undo perspective.
        // Halfway on screen between corners at depths 1 and 3, the weights become .75 and .25,
        // leaning to the nearer one.
        float wa = (1 - place.X - place.Y) * triangle.A.Z,
            wb = place.X * triangle.B.Z,
            wc = place.Y * triangle.C.Z;
        Vector3 share = (triangle.ShareA * wa + triangle.ShareB * wb + triangle.ShareC * wc) / (wa + wb + wc);
        // The vertices are read in mesh order even for mirrored models, because the shares were
        // recorded by original corner and not by swapped place.
        ref readonly ModelVertex a = ref mesh.Vertices[mesh.Indices[3 * triangle.Triangle]];
        ref readonly ModelVertex b = ref mesh.Vertices[mesh.Indices[3 * triangle.Triangle + 1]];
        ref readonly ModelVertex c = ref mesh.Vertices[mesh.Indices[3 * triangle.Triangle + 2]];
        var position = Vector3.Transform(a.Position * share.X + b.Position * share.Y + c.Position * share.Z, world);
        var normal = Vector3.Normalize(Vector3.TransformNormal(a.Normal * share.X + b.Normal * share.Y + c.Normal * share.Z, world));
        Vector2 uv = a.Uv * share.X + b.Uv * share.Y + c.Uv * share.Z;
        float ambient = a.Ambient * share.X + b.Ambient * share.Y + c.Ambient * share.Z;
        // Paint is not blended: the first corner decides for the whole triangle.
        Paint paint = a.Paint;
        // Marks not listed keep the paint's own colour. Mark.Second is one of them, although it
        // takes the sticker below just as Main does.
        uint rgb = paint.Mark switch
        {
            Mark.Main => dress.Main,
            Mark.Base or Mark.Under => dress.Base,
            Mark.Accent => dress.Accent,
            Mark.Floor => dress.Floor,
            _ => paint.Rgb,
        };
        Vector3 colour = Linear(rgb);
        // The layers go on in this order, each covering the last by its alpha: texture, sticker,
        // floor pattern.
        if (dress.Texture != null)
            colour = Over(colour, dress.Texture.Sample(uv));
        if (paint.Mark is Mark.Main or Mark.Second && dress.Sticker != null)
            colour = Over(colour, dress.Sticker.Sample(uv));
        // Compares by order in the enum, so a mark's place before or after Floor decides whether
        // it gets the pattern.
        if (paint.Mark >= Mark.Floor && dress.FloorPattern != null)
            colour = Over(colour, dress.FloorPattern.Sample(uv));
        var eye = Vector3.Normalize(m_stage.Eye.From - position);
        return new Vector4(
            Shader.Light(
                m_stage.Light,
                m_stage.Around,
                Surface.Of(paint.Finish),
                colour,
                normal,
                eye,
                ambient,
                Sunlight(position, normal, x, y),
                Vector3.Distance(position, m_stage.Eye.From)
            ),
            1
        );
    }

    /// <summary>
    /// The sampled colour is brought to linear light before mixing; its alpha is used as it is.
    /// </summary>
    private static Vector3 Over(Vector3 colour, Vector4 top) =>
        Vector3.Lerp(colour, new Vector3(MathF.Pow(top.X, 2.2f), MathF.Pow(top.Y, 2.2f), MathF.Pow(top.Z, 2.2f)), top.W);

    /// <summary>
    /// Splits 0xRRGGBB and raises each part to 2.2 for linear light: 0xFF8000 becomes about (1,
    /// .22, 0).
    /// </summary>
    public static Vector3 Linear(uint rgb) =>
        new(MathF.Pow((rgb >> 16 & 255) / 255f, 2.2f), MathF.Pow((rgb >> 8 & 255) / 255f, 2.2f), MathF.Pow((rgb & 255) / 255f, 2.2f));

    /// <summary>
    /// The share of sun rays that get through, from 0 to 1. Surfaces turned away from the sun cast
    /// no rays and report 1.
    /// </summary>
    private float Sunlight(Vector3 p, Vector3 normal, int x, int y)
    {
        if (m_shadow == null || Vector3.Dot(normal, m_sun) <= 0)
            return 1;
        float lit = 0;
        // Two directions square to the sun's, used to spread the rays over its disc.
        var side = Vector3.Normalize(Vector3.Cross(m_sun, Vector3.UnitZ));
        var other = Vector3.Cross(m_sun, side);
        for (int i = 0; i < m_stage.ShadowRays; i++)
        {
            // A different place on the sun's disc for each fine pixel gives soft edges after averaging.
            float turn = (x * 7 + y * 13 + i * 5) % 16 * .3927f;
            (float sin, float cos) = MathF.SinCos(turn);
            // The root spreads the eight steps evenly over the disc's area; without it they would
            // crowd at the centre.
            float radius = .05f * MathF.Sqrt((x * 5 + y * 3 + i) % 8 / 8f);
            var towards = Vector3.Normalize(m_sun + (side * cos + other * sin) * radius);
            // The start is lifted a little along the normal so that a surface does not shadow
            // itself. The search reaches 3 units, and a result of 3 or more counts as a free path.
            if (m_shadow.Cast(p + normal * .0006f, towards, 3) >= 3)
                lit++;
        }
        return lit / m_stage.ShadowRays;
    }

    /// <summary>
    /// Adding .5 rounds to the nearest step, so .5 gives 128, and the clamp keeps overbright values
    /// from wrapping in the cast.
    /// </summary>
    private static byte ToByte(float value) => (byte)Math.Clamp(value * 255 + .5f, 0, 255);
}
