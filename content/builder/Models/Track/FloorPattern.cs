using System.Numerics;
using SkiaSharp;

namespace Tavrin.Content.Models;

/// <summary>
/// The transparent picture that lies over lane floors: four columns that repeat along the lane (dashes,
/// chevrons, checker, hazard bars) and, in the other four, the sign of the start gate.
/// </summary>
public static class FloorPattern
{
    public const int Columns = 8;
    const int Size = 256;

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
            using var path = arrow.Detach();
            canvas.DrawPath(path, paint);
        }
        canvas.Restore();

        Column(2);
        for (var y = 0; y < 16; y++)
            for (var x = 0; x < 16; x++)
            {
                paint.Color = (x + y) % 2 == 0 ? new SKColor(250, 250, 252, 235) : new SKColor(18, 20, 26, 235);
                canvas.DrawRect(SKRect.Create(x * 16, y * 16, 16, 16), paint);
            }
        canvas.Restore();

        Column(3);
        paint.Color = new SKColor(0xF5, 0xD6, 0x3A, 190);
        for (var y = 0; y < 8; y++) canvas.DrawRect(SKRect.Create(0, y * 32 + 4, Size, 15), paint);
        canvas.Restore();

        canvas.Save();
        canvas.Translate(4 * Size, 0);
        using var font = new SKFont(Fonts.BlackItalic, 72) { Edging = SKFontEdging.Antialias };
        paint.Color = new SKColor(240, 243, 250);
        var width = font.MeasureText("TAVRIN");
        canvas.Translate(2 * Size, 154);
        canvas.Scale(620 / width, 1);
        canvas.DrawText("TAVRIN", 0, 0, SKTextAlign.Center, font, paint);
        canvas.Restore();

        void Guides()
        {
            paint.Color = guide;
            canvas.DrawRect(SKRect.Create(44, 0, 4, Size), paint);
            canvas.DrawRect(SKRect.Create(208, 0, 4, Size), paint);
        }
    });
}
