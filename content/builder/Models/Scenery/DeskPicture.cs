/*
 * Paints any part of a desk top at any resolution, with canvas units set to millimetres. Draw sets
 * the scale and offset, then lays down the boards, the printed mat, the shades of the things and
 * last the lamp's glow; that order matters, since each layer lies on the ones before. Stroke draws
 * the grain and grid lines, and Blot all soft shade and light.
 */
using SkiaSharp;

namespace Tavrin.Content.Models;

/// <summary>The top of the workroom's desk as seen from above: boards, the printed cutting mat, the lamp's light, and what the things on
/// it leave in the shade. In millimetres; the player stands at the lower edge.</summary>
internal static class DeskPicture
{
    public const int Width = 1800,
        Depth = 800;
    /// <summary>
    /// Covers x 590 to 1210 and y 230 to 690 in desk millimetres, the same coordinates that part
    /// and shades use.
    /// </summary>
    public static readonly SKRect Mat = SKRect.Create(590, 230, 620, 460);
    private const int Mark = 50,
        Cell = 10;

    /// <param name="part">Of the desk; drawn as finely as the width of the picture allows.</param>
    /// <param name="shades">Of the things: x, y and radius.</param>
    public static Picture Draw(SKRect part, int width, IEnumerable<SKPoint3> shades)
    {
        float scale = width / part.Width;
        int height = (int)(part.Height * scale);
        return Picture.Draw(width, height, canvas =>
        {
            // A point is first moved by the part's corner, then scaled. For the mat at 1240 pixels
            // wide the scale is 2, so desk x 600 lands on pixel 20 and the height is 920.
            canvas.Scale(scale);
            canvas.Translate(-part.Left, -part.Top);
            // The whole desk is painted with one seed whatever part is asked for, so that a part
            // shows the same boards as the full view.
            var b = new Brush(canvas, Width, Depth, 7);
            Boards(b);
            Print(b);
            // The shade is wider than the thing and slips right and down, away from the lamp: a
            // radius of 100 gives a blot of 135, shifted by 30 and 20.
            foreach (SKPoint3 shade in shades)
                Blot(canvas, shade.X + shade.Z * .3f, shade.Y + shade.Z * .2f, shade.Z * 1.35f, 0x120A04, .62f);
            // Plus adds light to what is there, shades included, so it must come after them.
            Blot(canvas, 690, 420, 560, 0xFFDFA8, .34f, SKBlendMode.Plus);
        });
    }

    private static void Boards(Brush b)
    {
        const int board = 160;
        for (int y = 0; y < Depth; y += board)
        {
            b.Box(0, y, Width, board, Brush.Mix(0x8E5E34, 0xA87444, b.Between(0, 1)));
            for (int i = 0; i < 70; i++)
            {
                // Streaks may begin up to 200 left of the desk, so that the grain also runs in
                // over that edge.
                float at = y + b.Between(2, board - 2),
                    from = b.Between(-200, Width);
                Stroke(
                    b.Canvas,
                    from,
                    at,
                    from + b.Between(200, 900),
                    at + b.Between(-4, 4),
                    b.Between(.6f, 2.2f),
                    b.Pick<uint>(0x5C3818, 0x6E4420, 0xC08C56),
                    b.Between(.1f, .3f)
                );
            }
            b.Box(0, y, Width, 1.4f, 0x3A2210, .8f);
        }
        b.Box(0, Depth - 9, Width, 9, 0xE0B07A, .8f);
    }

    private static void Print(Brush b)
    {
        const uint ink = 0x9FE0CE;
        SKRect mat = Mat;
        Blot(b.Canvas, mat.MidX + 4, mat.MidY + 8, mat.Width * .62f, 0x120A04, .5f);
        b.Box(mat.Left, mat.Top, mat.Width, mat.Height, 0x0E3D35, 1, 9);
        // The grid keeps 30 from the mat's edge and measures 560 by 400, which leaves room below
        // for the numbers.
        var grid = SKRect.Inflate(mat, -Cell * 3, -Cell * 3);
        for (float x = grid.Left; x <= grid.Right; x += Cell)
            Line(x, grid.Top, x, grid.Bottom, x - grid.Left);
        for (float y = grid.Top; y <= grid.Bottom; y += Cell)
            Line(grid.Left, y, grid.Right, y, y - grid.Top);
        // Going as far right as up makes this a line at 45 degrees.
        b.Line(grid.Left, grid.Bottom, grid.Left + grid.Height, grid.Top, .9f, ink, .45f);
        using var font = new SKFont(Fonts.BlackItalic, 11);
        using var print = new SKPaint { IsAntialias = true, Color = Brush.Colour(ink, .8f) };
        // One number for each 50 mm: 560 / 50 is 11.2, so they run from 0 to 11.
        for (int i = 0; i * Mark <= grid.Width; i++)
            b.Canvas.DrawText(i.ToString(), grid.Left + i * Mark, grid.Bottom + 18, SKTextAlign.Center, font, print);
        font.Size = 26;
        b.Canvas.DrawText("TAVRIN", grid.Right - 8, grid.Top + 34, SKTextAlign.Right, font, print);

        void Line(float x0, float y0, float x1, float y1, float from)
        {
            // Each fifth line, at 0, 50, 100 and so on from the grid's left or top, is bold; the
            // margin of 1 absorbs float rounding.
            bool isBold = from % Mark < 1;
            Stroke(b.Canvas, x0, y0, x1, y1, isBold ? 1.1f : .5f, ink, isBold ? .55f : .2f);
        }
    }

    private static void Stroke(SKCanvas canvas, float x0, float y0, float x1, float y1, float thick, uint rgb, float alpha)
    {
        using var paint = new SKPaint
        {
            IsAntialias = true,
            StrokeWidth = thick,
            Color = Brush.Colour(rgb, alpha),
        };
        canvas.DrawLine(x0, y0, x1, y1, paint);
    }

    /// <summary>A soft disc of shade or light.</summary>
    private static void Blot(SKCanvas canvas, float x, float y, float radius, uint rgb, float alpha, SKBlendMode mode = SKBlendMode.SrcOver)
    {
        using var paint = new SKPaint { BlendMode = mode };
        // Strength falls from full at the centre to 55% halfway and nothing at the rim, so the
        // circle shows no edge.
        paint.Shader = SKShader.CreateRadialGradient(
            new SKPoint(x, y),
            radius,
            [Brush.Colour(rgb, alpha), Brush.Colour(rgb, alpha * .55f), Brush.Colour(rgb, 0)],
            [0, .5f, 1],
            SKShaderTileMode.Clamp
        );
        canvas.DrawCircle(x, y, radius, paint);
    }
}
