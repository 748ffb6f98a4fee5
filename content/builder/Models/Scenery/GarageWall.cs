/*
 * Paints the garage's back wall as a strip of four bays, with a darkened mirror image of its lower
 * half underneath. Picture runs Draw on two fresh instances, one for the colours and one for the
 * lamps, and blurs the results into one. Box and Light do nothing in the lamp pass while Lamp
 * draws in both, so the bay methods run the same steps either way. Their random draws thus keep
 * the same order, which holds each glow on its lamp; a draw made in only one pass could shift them
 * apart.
 */
using SkiaSharp;

namespace Tavrin.Content.Models;

/// <summary>The garage's wall: a workshop in the evening, with kits and cups on lit shelves, tools on their boards and the town behind a
/// window. It is drawn twice, for its colours and for the lamps alone, which glow; then it is put out of focus.</summary>
internal sealed class GarageWall
{
    /// <summary>Metres above the floor, and of the mirror image below it.</summary>
    public const float Height = .487f,
        Depth = Height / 2;
    /// <summary>
    /// In pixels. Four bays of 512 fill the width of 2048, and Wall stands for Height, so a pixel
    /// is .487 / 512 m, or .95 mm. The shelf values are the heights of the boards' undersides.
    /// </summary>
    private const int Width = 2048,
        Wall = 512,
        Bay = 512,
        LowShelf = 118,
        HighShelf = 272;
    /// <summary>
    /// The mirror image is made from the wall that is already blurred, so MirrorFocus comes on top
    /// of Focus.
    /// </summary>
    private const float Focus = 3,
        MirrorFocus = 5;
    private const uint Warm = 0xFFCF8E,
        Dark = 0x0A1018;
    /// <summary>
    /// Kit looks for 0xF0EEE4 by value, so a change to that colour here is needed there too.
    /// </summary>
    private static readonly uint[] s_kits = [0xE8402C, 0xF2B21B, 0x2E7FD8, 0x37B6A0, 0x8A3FD1, 0xF0EEE4, 0xE4672E, 0x2E9E5F];

    private readonly Brush m_brush;
    private readonly bool m_is_glow;

    private GarageWall(SKCanvas canvas, bool isGlow) => (m_brush, m_is_glow) = (new Brush(canvas, Width, Wall, 11), isGlow);

    public static Picture Picture()
    {
        // Models.Picture is the type; plain Picture would mean this class's own method here.
        Picture Drawn(bool isGlow) => Models.Picture.Draw(Width, Wall, canvas => new GarageWall(canvas, isGlow).Draw());
        Picture wall = Brush.Blurred(Drawn(false), Focus, Drawn(true), 24, .65f);
        using SKImage sharp = wall.ToImage(),
            soft = Brush.Blurred(wall, MirrorFocus).ToImage();
        // The wall and half of it again: 512 + 256 = 768 rows, in the proportion of Height to
        // Depth. Both images are disposed when the method ends, so they must be drawn before Draw
        // returns.
        return Models.Picture.Draw(Width, Wall * 3 / 2, canvas =>
        {
            canvas.DrawImage(sharp, 0, 0, new SKSamplingOptions());
            canvas.Save();
            // Flips about the row y = 512, so a point 100 above the floor line lands at 612. The
            // picture ends at 768, which leaves only the lowest 256 rows of the wall in the
            // mirror.
            canvas.Scale(1, -1, 0, Wall);
            canvas.DrawImage(soft, 0, 0, new SKSamplingOptions());
            canvas.Restore();
            new Brush(canvas, Width, Wall, 0).Fade(Wall, Wall * 3 / 2, Dark, Dark, .15f);
        });
    }

    private void Draw()
    {
        if (!m_is_glow)
            m_brush.Fade(0, Wall, 0x0E1828, 0x1A3646);
        for (int bay = 0; bay < 4; bay++)
        {
            // The lefts are -256, 256, 768 and 1280. Bay 0 thus lies across the picture's edge,
            // with its middle at x = 0, and its drawing has to come out at both ends.
            float left = bay * Bay - Bay / 2;
            switch (bay)
            {
                case 0:
                    Window(left);
                    break;
                case 2:
                    Shelves(left);
                    break;
                default:
                    Tools(left, bay == 1);
                    break;
            }
            // A post on the bay's left border, drawn after the bay so that it covers what reaches
            // over. The one at -256 also closes bay 3, which ends at 1792 = 2048 - 256.
            Box(left - 9, 400, 18, 400, 0x101A26);
        }
        if (!m_is_glow)
            m_brush.Fade(Wall - 12, Wall, Dark, Dark, alphaFrom: 0, .8f);
    }

    // Heights are measured from the floor; a pixel is about a millimetre.

    private void Box(float x, float top, float w, float h, uint rgb, float round = 0, float alpha = 1)
    {
        // Turns a height above the floor into a canvas row, then fills h downwards: top 400 with h
        // 400 ends on the floor. The brush takes alpha before round, the other way about from this
        // method.
        if (!m_is_glow)
            m_brush.Box(x, Wall - top, w, h, rgb, alpha, round);
    }

    /// <summary>With a bright side and a dark one.</summary>
    private void Thing(float x, float foot, float w, float h, uint rgb, float round = 2)
    {
        Box(x, foot + h, w, h, rgb, round);
        // The dark side covers the right 28 %, the bright strip runs from 8 % to 24 %. Both lie
        // over the body, so they tint whatever colour it has.
        Box(x + w * .72f, foot + h, w * .28f, h, 0x06101C, round, .3f);
        Box(x + w * .08f, foot + h, w * .16f, h, 0xFFFFFF, round, .2f);
    }

    private void Lamp(float x, float y, float w, float h, uint rgb, float alpha = 1)
    {
        // The lamp pass takes the plain colour, the colour pass one mixed with white. Rounding by
        // h / 2 gives the ends a half circle.
        m_brush.Box(x, Wall - y, w, h, m_is_glow ? rgb : Brush.Mix(rgb, 0xFFFFFF, .2f), alpha, h / 2);
    }

    /// <summary>What a lamp throws on the wall below it.</summary>
    private void Light(float x, float top, float w, float h)
    {
        if (m_is_glow)
            return;
        using var paint = new SKPaint();
        paint.Shader = SKShader.CreateLinearGradient(
            new SKPoint(0, Wall - top),
            new SKPoint(0, Wall - top + h),
            [Brush.Colour(Warm, .4f), Brush.Colour(Warm, .12f), Brush.Colour(Warm, 0)],
            [0, .4f, 1],
            SKShaderTileMode.Clamp
        );
        // Wrapped supplies the x of each copy, as a plain DrawRect would stop at the picture's
        // edge. The gradient runs only in y, so one paint serves at any x.
        m_brush.Wrapped(x, w, at => m_brush.Canvas.DrawRect(at, Wall - top, w, h, paint));
    }

    private void Shelf(float x, float y, float w)
    {
        // Light comes first, so that board and lamp lie over it. The board fills y to y + 11,
        // hence goods stand at y + 11, and the lamp hangs just under it.
        Light(x, y, w, 110);
        Box(x, y + 11, w, 11, 0x8E5E30);
        Box(x, y + 11, w, 3, 0xD89C5C);
        Lamp(x + 18, y - 1, w - 36, 5, Warm);
    }

    private void Shelves(float left)
    {
        foreach (float y in new float[] { LowShelf, HighShelf })
        {
            Shelf(left + 12, y, Bay - 24);
            // Each thing moves x on by its own width and a gap, so the loop has no step of its
            // own.
            for (float x = left + 26; x < left + Bay - 90; )
            {
                if (m_brush.Random.Next(4) == 0)
                {
                    Cup(x + 4, y + 11);
                    x += 62;
                }
                else
                {
                    float w = m_brush.Between(52, 92);
                    Kit(x, y + 11, w, m_brush.Between(58, 88));
                    x += w + m_brush.Between(5, 16);
                }
            }
        }
        // The row on the floor has to fit under the low shelf's lamp, whose lower edge is at 118 -
        // 1 - 5 = 112. The tallest things here are pens, up to 86.
        for (float x = left + 24; x < left + Bay - 80; )
            switch (m_brush.Random.Next(5))
            {
                case 0:
                    Spray(x);
                    x += 32;
                    break;
                case 1:
                    Pens(x);
                    x += 52;
                    break;
                case 2:
                    float w = m_brush.Between(60, 84);
                    Kit(x, 0, w, m_brush.Between(34, 50));
                    x += w + 8;
                    break;
                default:
                    Paint(x);
                    x += m_brush.Between(29, 36);
                    break;
            }
    }

    private void Kit(float x, float foot, float w, float h)
    {
        // The car on the box is cream, except on the cream box, where it would vanish and is red
        // instead.
        uint rgb = s_kits[m_brush.Random.Next(s_kits.Length)],
            car = rgb == 0xF0EEE4 ? 0xE8402Cu : 0xF6F3EA;
        Thing(x, foot, w, h, rgb);
        Box(x, foot + h * .34f, w, h * .34f, 0x101820);
        Box(x + 6, foot + h * .24f, w * .6f, h * .12f, 0xF6F3EA);
        Box(x + w * .16f, foot + h * .62f, w * .68f, h * .14f, car, 3);
        Box(x + w * .34f, foot + h * .74f, w * .3f, h * .14f, car, 4);
    }

    private void Cup(float x, float foot)
    {
        Box(x + 12, foot + 12, 26, 12, 0x2A2018, 2);
        // The stem spans 10 to 32 and so reaches 2 into both the foot, which ends at 12, and the
        // bowl, which starts at 30.
        Box(x + 21, foot + 32, 8, 22, 0xC8922A);
        Thing(x + 6, foot + 30, 38, 36, 0xF2C040, 9);
        Box(x, foot + 62, 50, 7, 0xF2C040, 3);
    }

    private void Spray(float x)
    {
        Thing(x, foot: 0, 26, 60, s_kits[m_brush.Random.Next(s_kits.Length)], 4);
        Thing(x + 4, 60, 18, 13, 0xD8DEE2, 4);
    }

    private void Paint(float x)
    {
        float h = m_brush.Between(20, 28);
        Thing(x, foot: 0, 25, h, s_kits[m_brush.Random.Next(s_kits.Length)], 4);
        Thing(x + 1, h, 23, 7, 0xD8DEE2);
    }

    private void Pens(float x)
    {
        // Drawn before their pot, which hides the lower ends. Even the highest pen, with its top
        // at 86, starts at 36, below the pot's rim at 42.
        for (int i = 0; i < 5; i++)
            Box(x + 5 + i * 7, m_brush.Between(58, 86), 5, 50, s_kits[m_brush.Random.Next(s_kits.Length)], 2);
        Thing(x, foot: 0, 42, 42, 0x37505E, 4);
    }

    private void Tools(float left, bool hasPoster)
    {
        Box(left + 24, 372, Bay - 48, 292, 0x214854, 6);
        Light(left + 24, 372, Bay - 48, 150);
        Lamp(left + 60, 378, Bay - 120, 6, Warm);
        if (hasPoster)
        {
            Box(left + 300, 344, 150, 216, 0xC8501F, 4);
            Box(left + 300, 220, 150, 46, 0xE0B830);
            Box(left + 322, 300, 106, 26, 0xE8E4DA, 8);
            Box(left + 350, 318, 50, 26, 0xE8E4DA, 8);
        }
        // With the poster, which starts at 300, the tools stop at 252 and there are six; without
        // it they run on to 412 and there are ten.
        for (float x = left + 52; x < left + (hasPoster ? 280 : Bay - 60); x += 40)
        {
            float length = m_brush.Between(50, 110);
            // The handle hangs from 330 and the shaft below it is twice as long. For a length of
            // 100 the handle fills 280 to 330 and the shaft 180 to 280.
            Thing(x, 330 - length * .5f, 15, length * .5f, m_brush.Pick<uint>(0xE8402C, 0xF2B21B, 0x2E7FD8, 0x37B6A0), 6);
            Box(x + 5, 330 - length * .5f, 6, length, 0xC8D2DA, 2);
        }
        for (float x = left + 40; x < left + Bay - 90; x += m_brush.Between(60, 130))
            Kit(x, 0, m_brush.Between(56, 90), m_brush.Between(36, 60));
    }

    private void Window(float left)
    {
        Box(left + 40, 400, Bay - 80, 290, 0x3A2A20, 6);
        Box(left + 54, 388, Bay - 108, 266, 0x16345E);
        Box(left + 54, 230, Bay - 108, 108, 0x0E2340);
        // The town's lamps, some of them above its dark outline, which ends at 230. The crossbar
        // comes after them and covers those behind it.
        for (int i = 0; i < 46; i++)
            Lamp(
                left + m_brush.Between(62, Bay - 78),
                m_brush.Between(132, 250),
                7,
                7,
                m_brush.Pick<uint>(0xFFC46A, 0xFF8A5A, 0x8AD8FF, 0xFFE6B0),
                .9f
            );
        Box(left + Bay / 2 - 6, 388, 12, 266, 0x3A2A20);
        Shelf(left + 30, 100, Bay - 60);
        for (float x = left + 50; x < left + Bay - 60; x += m_brush.Between(34, 60))
            Paint(x);
    }
}
