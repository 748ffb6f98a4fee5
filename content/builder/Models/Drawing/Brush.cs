/*
 * Paints antialiased shapes on a canvas whose left and right sides are meant to meet: a shape that
 * crosses one side is drawn again one width away. Box, Disc and Line set up one shared paint and
 * then draw through Wrapped, while Fade covers the full width and needs no second copy. Random
 * numbers come from one seeded generator, so the order of calls decides the result. Blurred stands
 * apart from the instance and works on finished pictures.
 */
using SkiaSharp;

namespace Tavrin.Content.Models;

/// <summary>Short words for painted pictures: filled shapes, soft edges, a picture that wraps around.</summary>
internal sealed class Brush(SKCanvas canvas, int width, int height, int seed)
{
    /// <summary>
    /// Box, Disc and Line each set its colour before they draw. The stroke width stays from the
    /// last Line, which the filled shapes don't use.
    /// </summary>
    private readonly SKPaint m_paint = new() { IsAntialias = true };
    public Random Random { get; } = new(seed);
    public int Width => width;
    public int Height => height;
    public SKCanvas Canvas => canvas;

    /// <summary>
    /// Takes 0xRRGGBB. Alpha is cut, not rounded, so .5 gives 127, and it must lie in 0..1 because
    /// the cast doesn't clamp.
    /// </summary>
    public static SKColor Colour(uint rgb, float alpha = 1) => new((byte)(rgb >> 16), (byte)(rgb >> 8), (byte)rgb, (byte)(alpha * 255));

    public static uint Mix(uint a, uint b, float share)
    {
        // The difference is taken in float, as b's channel may be below a's and would wrap round
        // in uint. From 16 to 32 at a share of .5: 16 + 8 + .5 = 24.5, cut to 24.
        uint Part(int shift) =>
            (uint)Math.Clamp((a >> shift & 255) + ((b >> shift & 255) - (float)(a >> shift & 255)) * share + .5f, 0, 255) << shift;
        return Part(16) | Part(8) | Part(0);
    }

    public float Between(float from, float to) => from + (to - from) * Random.NextSingle();

    public T Pick<T>(params ReadOnlySpan<T> items) => items[Random.Next(items.Length)];

    /// <summary>Draws once, and again shifted by the width when it leaves the picture at a side.</summary>
    public void Wrapped(float x, float w, Action<float> draw)
    {
        draw(x);
        // With a width of 100, a shape at 90 that is 20 wide is drawn at 90 and again at -10.
        if (x + w > width)
            draw(x - width);
        if (x < 0)
            draw(x + width);
    }

    public void Box(float x, float y, float w, float h, uint rgb, float alpha = 1, float round = 0)
    {
        m_paint.Color = Colour(rgb, alpha);
        Wrapped(x, w, at => canvas.DrawRoundRect(SKRect.Create(at, y, w, h), round, round, m_paint));
    }

    public void Disc(float x, float y, float rx, float ry, uint rgb, float alpha = 1)
    {
        m_paint.Color = Colour(rgb, alpha);
        // Wrapped counts from the left edge, so rx is taken off for it and added back to find the
        // centre.
        Wrapped(x - rx, 2 * rx, at => canvas.DrawOval(at + rx, y, rx, ry, m_paint));
    }

    public void Line(float x0, float y0, float x1, float y1, float thick, uint rgb, float alpha = 1)
    {
        m_paint.Color = Colour(rgb, alpha);
        m_paint.StrokeWidth = thick;
        // Taking the left end off both x values leaves their offsets, so the shifted copy keeps
        // the line's slope.
        Wrapped(Math.Min(x0, x1), Math.Abs(x1 - x0) + thick, at =>
            canvas.DrawLine(x0 - Math.Min(x0, x1) + at, y0, x1 - Math.Min(x0, x1) + at, y1, m_paint)
        );
    }

    public void Fade(float y0, float y1, uint from, uint to, float alphaFrom = 1, float alphaTo = 1)
    {
        using var paint = new SKPaint();
        paint.Shader = SKShader.CreateLinearGradient(
            new SKPoint(0, y0),
            new SKPoint(0, y1),
            [Colour(from, alphaFrom), Colour(to, alphaTo)],
            SKShaderTileMode.Clamp
        );
        canvas.DrawRect(0, y0, width, y1 - y0, paint);
    }

    /// <summary>A picture out of focus that still meets itself at its sides.</summary>
    public static Picture Blurred(Picture sharp, float sigma, Picture? glow = null, float glowSigma = 0, float glowShare = 0)
    {
        using SKImage image = sharp.ToImage();
        return Picture.Draw(sharp.Width, sharp.Height, canvas =>
        {
            void Draw(SKImage source, float blur, float alpha, SKBlendMode mode)
            {
                using var paint = new SKPaint
                {
                    ImageFilter = SKImageFilter.CreateBlur(blur, blur, SKShaderTileMode.Clamp),
                    Color = new SKColor(255, 255, 255, (byte)(alpha * 255)),
                    BlendMode = mode,
                };
                // Three copies side by side are blurred as one, so the seam blurs into the other end.
                using var wide = SKSurface.Create(new SKImageInfo(sharp.Width + 256, sharp.Height));
                // The copies start at 128 - Width, 128 and 128 + Width, so each side of the middle
                // one has 128 pixels of its neighbour to blur with.
                for (int i = -1; i <= 1; i++)
                    wide.Canvas.DrawImage(source, 128 + i * sharp.Width, 0, new SKSamplingOptions());
                using SKImage joined = wide.Snapshot();
                // Moving back by 128 puts the middle copy at 0 and the margins outside the canvas.
                canvas.DrawImage(joined, -128, 0, new SKSamplingOptions(), paint);
            }
            Draw(image, sigma, 1, SKBlendMode.SrcOver);
            if (glow == null)
                return;
            using SKImage light = glow.ToImage();
            Draw(light, glowSigma, glowShare, SKBlendMode.Plus);
        });
    }
}
