using SkiaSharp;

namespace Tavrin.Content.Models;

/// <summary>
/// Transparent sticker pictures, 512 x 512. The left half lies over the body as seen from above, nose up; the right
/// half holds a strip for each side. All bodies share this layout.
/// </summary>
public static class Stickers
{
    const float Size = 512;

    /// <summary>Names of the stickers that players buy, by number from 1.</summary>
    public static readonly string[] Names =
        ["stripe", "twin", "number", "lightning", "checkers", "bird", "flame", "stars", "shark", "dots", "band", "signature"];

    /// <summary>Number of the sticker that a body comes with.</summary>
    public const int Own = 99;

    public static Picture Draw(BodyDesign design) => Picture.Draw((int)Size, (int)Size, canvas =>
    {
        var pen = new Pen(canvas, Convert.ToUInt32(design.Livery.Ink, 16));
        switch (design.Livery.Kind)
        {
            case "stripes":
                pen.Band(-5.6f, 4.2f, 67, -67);
                pen.Band(5.6f, 4.2f, 67, -67);
                pen.Disc(0, 19, 8.5f);
                break;
            case "name":
                pen.Text("TAVRIN", 0, 38, 12);
                pen.Band(-30, 2, 60, -20);
                pen.Band(30, 2, 60, -20);
                break;
            case "arrows":
                for (var i = 0; i < 3; i++) pen.Arrow(0, 42 - i * 34, 44 - i * 3, 30, 9);
                break;
            case "checks":
                for (var row = 0; row < 14; row++)
                    for (var column = -5; column < 5; column++)
                        if ((row + column & 1) == 0 && Math.Abs(column + .5f) * 5.4f < 12 + row * 1.4f)
                        pen.Box(column * 5.4f, 6 - row * 5.4f, 5.4f, 5.4f);
                for (var row = 0; row < 3; row++)
                    for (var column = -3; column < 3; column++)
                        if ((row + column & 1) == 0) pen.Box(column * 5.4f, 50 - row * 5.4f, 5.4f, 5.4f);
                break;
            case "lines":
                foreach (var x in new[] { -8f, -5.5f, 5.5f, 8f }) pen.Band(x, .8f, 60, -60);
                foreach (var side in new[] { -1, 1 }) pen.SideBand(side, 16, 1.3f);
                break;
            case "slant":
                for (var i = 0; i < 5; i++)
                    foreach (var side in new[] { -1, 1 }) pen.Line(side * (20 + i * 5.5f), 60 - i * 4, side * (34 + i * 3.2f), -62, 2.4f);
                break;
            case "tiger":
                for (var i = 0; i < 9; i++)
                    foreach (var side in new[] { -1, 1 })
                    {
                        pen.Claw(side * 50, 54 - i * 13, side * (19 + i % 3 * 4), 46 - i * 13, 5.5f);
                        pen.SideClaw(side, 56 - i * 13, 5);
                    }
                pen.Disc(0, -46, 7.5f, 0xF6F7F8);
                break;
            case "chevrons":
                for (var i = 0; i < 4; i++) pen.Arrow(0, 58 - i * 9, 80, 26, 3);
                pen.Arrow(0, -30, 60, 24, 7);
                break;
            default:
                throw new InvalidDataException($"{design.Name}: unknown livery '{design.Livery.Kind}'");
        }
        var number = design.Livery.Number.ToString();
        switch (design.Livery.Kind)
        {
            case "stripes": pen.Text(number, 0, 15, 13, 0x14181E); break;
            case "tiger": pen.Text(number, 0, -49.5f, 11, 0x14181E); break;
            case "lines": pen.Text(number, 0, 22, 9, 0x14181E); break;
            case "checks": break;
            default: pen.Text(number, 0, -8, 10); break;
        }
        pen.SideText("TAVRIN", design.Livery.Kind == "tiger" ? 0xF6F7F8u : design.Name == "Pebble" ? design.Colour(0) : 0xFFFFFFu);
        pen.Gaps();
    });

    public static Picture Draw(int number) => Picture.Draw((int)Size, (int)Size, canvas =>
    {
        var pen = new Pen(canvas, 0xFFFFFF);
        switch (Names[number - 1])
        {
            case "stripe": pen.Band(0, 13, 70, -70); pen.Band(-9.5f, 1.4f, 70, -70); pen.Band(9.5f, 1.4f, 70, -70); break;
            case "twin": pen.Band(-8, 8, 70, -70); pen.Band(8, 8, 70, -70); break;
            case "number":
                // Before and behind the canopy: no place is free on all bodies.
                foreach (var z in new[] { 24f, -46 })
                {
                    pen.Disc(0, z, 13);
                    pen.Text("7", 0, z - 7, 20, 0x14181E);
                }
                foreach (var side in new[] { -1, 1 }) pen.SideDisc(side, 0, 8, "7");
                break;
            case "lightning":
                pen.Ink(0xFFD23A);
                foreach (var side in new[] { -1, 1 }) pen.Shape([(side * 10, 66), (side * 34, 22), (side * 22, 22), (side * 44, -30),
                    (side * 26, -8), (side * 34, -8), (side * 20, -50), (side * 14, 6), (side * 24, 6)]);
                break;
            case "checkers":
                for (var row = 0; row < 6; row++)
                    for (var column = -9; column < 9; column++)
                        if ((row + column & 1) == 0) { pen.Box(column * 6, -12 - row * 6, 6, 6); pen.Box(column * 6, 64 - row * 6, 6, 6); }
                break;
            case "bird":
                pen.Shape([(0, 34), (6, 20), (24, 26), (48, 8), (24, 12), (9, 4), (12, -18), (0, -8), (-12, -18), (-9, 4), (-24, 12),
                    (-48, 8), (-24, 26), (-6, 20)]);
                break;
            case "flame":
                foreach (var (ink, scale) in new[] { (0xFF5A1Au, 1f), (0xFFC21Au, .62f) })
                {
                    pen.Ink(ink);
                    for (var i = -4; i <= 4; i++)
                    {
                        var reach = (58 + (i & 1) * 26) * scale;
                        pen.Shape([(i * 11 - 7, 70), (i * 11 - 6, 60 - reach * .5f), (i * 11 + (i & 1) * 4 - 2, 64 - reach),
                            (i * 11 + 5, 60 - reach * .45f), (i * 11 + 7, 70)]);
                    }
                }
                break;
            case "stars":
                var random = new Random(8);
                for (var i = 0; i < 34; i++) pen.Star(random.NextSingle() * 92 - 46, random.NextSingle() * 124 - 62,
                    2.2f + random.NextSingle() * 4.2f);
                break;
            case "shark":
                pen.Ink(0xE8261C);
                foreach (var side in new[] { -1, 1 }) pen.SideShape(side, [(60, 10), (44, 8), (20, 18), (44, 24), (60, 20)]);
                pen.Ink(0xFFFFFF);
                foreach (var side in new[] { -1, 1 })
                    for (var i = 0; i < 5; i++) pen.SideShape(side, [(58 - i * 7, 20 + i), (55 - i * 7, 14 + i), (52 - i * 7, 21 + i)]);
                pen.Disc(-13, 44, 4.5f);
                pen.Disc(13, 44, 4.5f);
                pen.Disc(-13, 45, 2, 0x14181E);
                pen.Disc(13, 45, 2, 0x14181E);
                break;
            case "dots":
                for (var row = 0; row < 12; row++)
                    for (var column = -4; column <= 4; column++) pen.Disc(column * 12 + (row & 1) * 6, 64 - row * 11.5f, 3.1f);
                break;
            case "band":
                pen.Ink(0x2B7FFF);
                pen.Box(-60, 20, 120, 16);
                pen.Ink(0xFFFFFF);
                pen.Box(-60, 2, 120, 5);
                pen.Text("TAVRIN", 0, 8, 9);
                break;
            default:
                pen.Text("Tavrin", 0, 26, 15);
                pen.Line(-25, 21, 27, 24, 1.4f);
                break;
        }
        if (Names[number - 1] != "number") pen.SideText("TAVRIN", 0xFFFFFF); // it stands where the name would
        pen.Gaps();
    });

    /// <summary>Draws in the body's own millimetres: x to the right, z to the nose, y up on the sides.</summary>
    sealed class Pen(SKCanvas canvas, uint ink)
    {
        readonly SKPaint m_paint = new() { IsAntialias = true, Color = Colour(ink) };

        static SKColor Colour(uint rgb) => new((byte)(rgb >> 16), (byte)(rgb >> 8), (byte)rgb);
        static SKPoint Top(float x, float z) => new((.25f + x / 220) * Size, (1 - (z + 70) / 140) * Size);
        static SKPoint Side(int side, float z, float y) =>
            new(((side < 0 ? .5f : .75f) + .25f * y / 50) * Size, (1 - (z + 70) / 140) * Size);

        public void Ink(uint rgb) => m_paint.Color = Colour(rgb);

        void Fill(IEnumerable<SKPoint> points, bool top)
        {
            using var builder = new SKPathBuilder();
            var first = true;
            foreach (var p in points)
            {
                if (first) builder.MoveTo(p); else builder.LineTo(p);
                first = false;
            }
            builder.Close();
            using var path = builder.Detach();
            canvas.Save();
            // The two halves must not run into one another.
            canvas.ClipRect(top ? SKRect.Create(0, 0, Size / 2 - 1, Size) : SKRect.Create(Size / 2 + 1, 0, Size / 2 - 1, Size));
            canvas.DrawPath(path, m_paint);
            canvas.Restore();
        }

        public void Shape((float X, float Z)[] points) => Fill(points.Select(p => Top(p.X, p.Z)), true);
        public void SideShape(int side, (float Z, float Y)[] points) => Fill(points.Select(p => Side(side, p.Z, p.Y)), false);
        public void Box(float x, float z, float w, float h) => Shape([(x, z), (x + w, z), (x + w, z - h), (x, z - h)]);
        public void Band(float x, float w, float from, float to) =>
            Shape([(x - w / 2, from), (x + w / 2, from), (x + w / 2, to), (x - w / 2, to)]);
        public void SideBand(int side, float y, float h) => SideShape(side, [(70, y), (70, y + h), (-70, y + h), (-70, y)]);

        public void Line(float x0, float z0, float x1, float z1, float w) =>
            Shape([(x0 - w / 2, z0), (x0 + w / 2, z0), (x1 + w / 2, z1), (x1 - w / 2, z1)]);
        public void Claw(float x0, float z0, float x1, float z1, float w) =>
            Shape([(x0, z0), ((x0 + x1) / 2, (z0 + z1) / 2 + w * .7f), (x1, z1), ((x0 + x1) / 2, (z0 + z1) / 2 - w * .5f), (x0, z0 - w)]);
        public void SideClaw(int side, float z, float w) => SideShape(side, [(z, 40), (z - w, 40), (z - w * 1.2f, 12), (z - w * .2f, 26)]);

        public void Arrow(float x, float tip, float w, float h, float thick)
            => Shape([(x, tip), (x + w / 2, tip - h), (x + w / 2, tip - h - thick), (x, tip - thick), (x - w / 2, tip - h - thick),
            (x - w / 2, tip - h)]);

        public void Star(float x, float z, float r) => Shape([.. Enumerable.Range(0, 10).Select(i =>
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 5);
            var radius = i % 2 == 0 ? r : r * .42f;
            return (x + radius * sin, z + radius * cos);
        })]);

        public void Disc(float x, float z, float r, uint? rgb = null)
        {
            var before = m_paint.Color;
            if (rgb is { } other) Ink(other);
            Shape([.. Enumerable.Range(0, 40).Select(i => (x + r * MathF.Cos(i * MathF.Tau / 40), z + r * MathF.Sin(i * MathF.Tau / 40)))]);
            m_paint.Color = before;
        }

        public void SideDisc(int side, float z, float r, string text)
        {
            SideShape(side, [.. Enumerable.Range(0, 40)
                .Select(i => (z + r * MathF.Cos(i * MathF.Tau / 40), 18 + r * MathF.Sin(i * MathF.Tau / 40)))]);
            WriteSide(side, text, z, 13.5f, 13, 0x14181E);
        }

        /// <summary>Reads from behind the machine; z is the line that the letters stand on.</summary>
        public void Text(string text, float x, float z, float height, uint? rgb = null)
        {
            var before = m_paint.Color;
            if (rgb is { } other) Ink(other);
            using var font = new SKFont(Fonts.BlackItalic, 100) { Edging = SKFontEdging.Antialias };
            canvas.Save();
            var at = Top(x, z);
            canvas.Translate(at.X, at.Y);
            canvas.Scale(Size / 220 * height / 71, Size / 140 * height / 71);
            canvas.DrawText(text, 0, 0, SKTextAlign.Center, font, m_paint);
            canvas.Restore();
            m_paint.Color = before;
        }

        public void SideText(string text, uint rgb)
        {
            foreach (var side in new[] { -1, 1 }) WriteSide(side, text, 0, 11.5f, 6, rgb);
        }

        void WriteSide(int side, string text, float z, float y, float height, uint rgb)
        {
            var before = m_paint.Color;
            Ink(rgb);
            using var font = new SKFont(Fonts.BlackItalic, 100) { Edging = SKFontEdging.Antialias };
            var at = Side(side, z, y);
            // Up on the side is to the right in the picture; letters run to the tail on the left side, to the nose on the right one.
            float up = Size * .25f / 50 * height / 71, along = Size / 140 * height / 71 * (side < 0 ? 1 : -1);
            canvas.Save();
            canvas.Concat(new SKMatrix(0, -up, at.X, along, 0, at.Y, 0, 0, 1));
            canvas.DrawText(text, 0, 0, SKTextAlign.Center, font, m_paint);
            canvas.Restore();
            m_paint.Color = before;
        }

        /// <summary>Thin dark lines that read as gaps between panels.</summary>
        public void Gaps()
        {
            m_paint.Color = new SKColor(0, 0, 0, 110);
            foreach (var z in new[] { 57f, 24, -25 })
            {
                Box(-60, z + .28f, 120, .55f);
                foreach (var side in new[] { -1, 1 }) SideShape(side, [(z + .28f, 0), (z + .28f, 50), (z - .28f, 50), (z - .28f, 0)]);
            }
        }
    }
}
