using System.Numerics;
using SkiaSharp;

namespace Tavrin.Content.Models;

/// <summary>
/// The transparent picture that lies over lane floors: four columns that repeat along the lane (dashes,
/// chevrons, checker, kerbs), the sign of the start gate, the underside, and what is printed on floors.
/// </summary>
public static class FloorPattern
{
    public const int Columns = 12;

    /// <summary>The column that lies below track: one goes across all lanes.</summary>
    public const int Under = 8;
    private const int Size = 256,
        Prints = 9,
        Half = Size / 2;

    private static readonly string[] s_names = ["LONGDAY", "GREYHOUND"];

    public static (Vector2 From, Vector2 To) Number(int number) => Print((number - 1) * Half, 0, Half);

    public static (Vector2 From, Vector2 To) Name(int index) => Print(index * 3 * Half, Half, 3 * Half);

    /// <summary>A part of the prints in pixels, with an edge around it that stays out.</summary>
    private static (Vector2, Vector2) Print(int left, int top, int width)
    {
        const float edge = 5;
        float x = Prints * Size + left,
            all = Columns * Size;
        return (new((x + edge) / all, 1 - (top + Half - edge) / Size), new((x + width - edge) / all, 1 - (top + edge) / Size));
    }

    /// <summary>Place on the gate's sign, left to right and bottom to top. A flat band, like the sign itself: a taller one would be blurred
    /// along with its height.</summary>
    public static Vector2 Sign(float x, float y) => new((4.02f + 3.96f * x) / Columns, .36f + .28f * y);

    public static Picture Draw(uint accent) => Picture.Draw(Size * Columns, Size, canvas =>
        {
            using var paint = new SKPaint { IsAntialias = true };
            void Column(int index)
            {
                canvas.Save();
                canvas.ClipRect(SKRect.Create(index * Size, 0, Size, Size));
                canvas.Translate(index * Size, 0);
            }
            var guide = new SKColor(255, 255, 255, 95);

            Column(0);
            paint.Color = new SKColor(30, 36, 52, 80);
            canvas.DrawRoundRect(SKRect.Create(113, 70, 30, 116), 3, 3, paint);
            Guides();
            canvas.Restore();

            Column(1);
            paint.Color = new SKColor((byte)(accent >> 16), (byte)(accent >> 8), (byte)accent, 205);
            using (var arrow = new SKPathBuilder())
            {
                // The lane runs up the picture, so the tip is on top.
                arrow.MoveTo(128, 46);
                arrow.LineTo(222, 148);
                arrow.LineTo(222, 204);
                arrow.LineTo(128, 102);
                arrow.LineTo(34, 204);
                arrow.LineTo(34, 148);
                arrow.Close();
                using SKPath path = arrow.Detach();
                canvas.DrawPath(path, paint);
            }
            canvas.Restore();

            Column(2);
            for (int y = 0; y < 16; y++)
            for (int x = 0; x < 16; x++)
            {
                paint.Color = (x + y) % 2 == 0 ? new SKColor(250, 250, 252, 235) : new SKColor(18, 20, 26, 235);
                canvas.DrawRect(SKRect.Create(x * 16, y * 16, 16, 16), paint);
            }
            canvas.Restore();

            // Kerbs along both walls: bars across the whole lane would flicker from a low camera.
            Column(3);
            const float kerb = 46,
                block = Size / 4f;
            foreach (bool isRight in new[] { false, true })
            {
                canvas.Save();
                if (isRight)
                    canvas.Scale(-1, 1, Half, 0);
                paint.Color = new SKColor(0x1C, 0x22, 0x30, 210);
                canvas.DrawRect(SKRect.Create(0, 0, kerb, Size), paint);
                paint.Color = new SKColor(0xFF, 0xC8, 0x24, 240);
                for (int i = -1; i < 4; i++)
                {
                    using var slant = new SKPathBuilder();
                    slant.MoveTo(0, i * block + kerb);
                    slant.LineTo(kerb, i * block);
                    slant.LineTo(kerb, (i + .5f) * block);
                    slant.LineTo(0, (i + .5f) * block + kerb);
                    slant.Close();
                    using SKPath path = slant.Detach();
                    canvas.DrawPath(path, paint);
                }
                canvas.Restore();
            }
            canvas.Restore();

            // Hollow below, with ribs.
            Column(Under);
            paint.Color = new SKColor(8, 12, 24, 120);
            const float rib = 5,
                cell = Size / 6f;
            for (float left = rib; left < Size; left += cell)
            {
                canvas.DrawRoundRect(SKRect.Create(left, 16, cell - 2 * rib, Size - 32), rib, 2 * rib, paint);
                canvas.DrawRect(SKRect.Create(left, 16, cell - 2 * rib, 26), paint);
            }
            canvas.Restore();

            canvas.Save();
            canvas.Translate(Prints * Size, 0);
            paint.Color = new SKColor(250, 250, 252, 150);
            using (var large = new SKFont(Fonts.BlackItalic, 132) { Edging = SKFontEdging.Antialias })
                for (int number = 0; number < 5; number++)
                    canvas.DrawText((number + 1).ToString(), (number + .48f) * Half, 112, SKTextAlign.Center, large, paint);
            using (var small = new SKFont(Fonts.BlackItalic, 96) { Edging = SKFontEdging.Antialias })
                for (int i = 0; i < s_names.Length; i++)
                {
                    canvas.Save();
                    canvas.Translate((i + .5f) * 3 * Half, Size - 28);
                    canvas.Scale(350 / small.MeasureText(s_names[i]), 1);
                    canvas.DrawText(s_names[i], 0, 0, SKTextAlign.Center, small, paint);
                    canvas.Restore();
                }
            // Worn off in places by all who have driven over them.
            using (
                var worn = new SKPaint
                {
                    BlendMode = SKBlendMode.DstOut,
                    Color = new SKColor(0, 0, 0, 150),
                    IsAntialias = true,
                }
            )
                for (int i = 0, at = 17; i < 90; i++, at = at * 73 % 3001)
                    canvas.DrawRect(SKRect.Create(at % (3 * Size), at * 7 % Size, 2 + at % 3, 14 + at % 40), worn);
            canvas.Restore();

            canvas.Save();
            canvas.Translate(4 * Size, 0);
            using var font = new SKFont(Fonts.BlackItalic, 72) { Edging = SKFontEdging.Antialias };
            paint.Color = new SKColor(240, 243, 250);
            float width = font.MeasureText("TAVRIN");
            canvas.Translate(2 * Size, 154);
            canvas.Scale(620 / width, 1);
            canvas.DrawText("TAVRIN", 0, 0, SKTextAlign.Center, font, paint);
            canvas.Restore();

            void Guides()
            {
                // Wheels have left their rubber here.
                paint.Color = new SKColor(20, 24, 34, 26);
                foreach (int x in new[] { 28, 200 })
                    canvas.DrawRect(SKRect.Create(x, 0, 28, Size), paint);
                paint.Color = guide;
                canvas.DrawRect(SKRect.Create(44, 0, 4, Size), paint);
                canvas.DrawRect(SKRect.Create(208, 0, 4, Size), paint);
            }
        });
}
