/*
 * Paints a wide, blurred panorama for each of five named places. Draw picks the place by name;
 * each place's method hands Paint a seed and a list of brush strokes, and passes the finished
 * picture through Brush.Blurred. Strokes run from back to front, since later ones cover earlier
 * ones, and each painting closes with a veil of Haze over everything. Only the stadium paints a
 * second picture, of its lights alone, and gives both to the blur.
 */
using SkiaSharp;

namespace Tavrin.Content.Models;

/// <summary>The far surroundings of each place, painted out of focus on a picture that wraps around.</summary>
internal static class Backdrops
{
    /// <summary>
    /// The paintings rely on this width: 8 bays of 256, 16 steps of 128 or 64 steps of 32 fill it
    /// exactly, so the patterns meet where the picture wraps. The steps of 128 and 32 are written
    /// out as numbers and would not follow a change here.
    /// </summary>
    public const int Width = 2048,
        Height = 512;

    /// <summary>
    /// Names must match exactly, case included; an unknown one throws rather than giving an empty
    /// picture.
    /// </summary>
    public static Picture Draw(string place) =>
        place switch
        {
            "shop" => Shop(),
            "stadium" => Stadium(),
            "garden" => Garden(),
            "depot" => Depot(),
            "attic" => Attic(),
            _ => throw new InvalidDataException($"no backdrop for '{place}'"),
        };

    /// <summary>
    /// Gives the sharp picture; the callers blur it. Each painting passes a seed of its own, from 3
    /// to 8, to the brush that supplies its varied sizes, places and colours.
    /// </summary>
    private static Picture Paint(int seed, Action<Brush> paint) =>
        Picture.Draw(Width, Height, canvas => paint(new Brush(canvas, Width, Height, seed)));

    /// <summary>
    /// Fills the whole canvas with one half-transparent colour, so it has to come last: anything
    /// painted after it would stand out at full contrast. The share runs from .10 in the garden to
    /// .30 in the shop.
    /// </summary>
    private static void Haze(Brush b, uint rgb, float share) => b.Canvas.DrawColor(Brush.Colour(rgb, share), SKBlendMode.SrcOver);

    private static Picture Shop() => Brush.Blurred(Paint(3, b =>
            {
                b.Fade(0, Height, 0xF0E6D6, 0xD8C4A8);
                // Windows and shelves take turns; the shelves stand on the floor.
                const int bays = 8,
                    bay = Width / bays;
                for (int i = 0; i < bays; i++)
                {
                    float x = i * bay;
                    // Bays 3 and 7 become windows, the other six shelves.
                    if (i % 4 == 3)
                    {
                        b.Box(x + 20, 60, bay - 40, 300, 0x9A7A5C, 1, 6);
                        // Six panes in three columns and two rows: k % 3 picks the column and k /
                        // 3 the row, so k = 5 lands at x + 160, y 214 and ends at 348, inside the
                        // frame's lower edge at 360.
                        for (int k = 0; k < 6; k++)
                            b.Box(x + 32 + k % 3 * 64, 72 + k / 3 * 142, 58, 134, 0xFBFBF2, 1, 2);
                        b.Box(x + 10, 366, bay - 20, 12, 0x8A6A4C);
                        b.Box(x + 24, 392, bay - 48, 92, 0xC9AE8C);
                        continue;
                    }
                    // Reaches from 96 down to 496, just where the floor strip painted at the end
                    // begins.
                    b.Box(x + 6, 96, bay - 12, Height - 112, 0x6E5138);
                    for (int row = 0; row < 5; row++)
                    {
                        // Goods stand on floor and grow upwards from it. The fifth shelf has its
                        // floor at 108 + 4 * 76 + 66 = 478, and its board ends at 487, above the
                        // foot of the case.
                        float top = 108 + row * 76,
                            floor = top + 66;
                        b.Box(x + 14, top, bay - 28, 66, 0x543C28);
                        for (float at = x + 20; at < x + bay - 50; )
                        {
                            float w = b.Between(24, 74),
                                h = b.Between(30, 58);
                            // Goods that would pass the end of the shelf are left out, not cut, so
                            // a shelf may end in a gap.
                            if (at + w > x + bay - 20)
                                break;
                            uint colour = b.Pick<uint>(
                                0x3C7FD0,
                                0xE05A4A,
                                0xE8B23A,
                                0x4FA85C,
                                0xC2569A,
                                0x54B8C8,
                                0xE88A3C,
                                0x7A62C8,
                                0xD8B890
                            );
                            b.Box(at, floor - h, w, h, colour, 1, 2);
                            // A pale label, centred across the goods: .18 of the width stays free
                            // on either side of its .64.
                            b.Box(at + w * .18f, floor - h * .66f, w * .64f, h * .3f, 0xF6F2E6, .92f, 1);
                            at += w + b.Between(2, 10);
                        }
                        b.Box(x + 10, floor, bay - 20, 9, 0x8A6846);
                    }
                }
                b.Box(0, Height - 16, Width, 16, 0xA8835E);
                Haze(b, 0xD8C8B0, .30f);
            }), 2.6f);

    private static Picture Stadium()
    {
        // Holds only what glows, the lamps and the advertising boards, at nearly the same places
        // as in the main picture: lamps at 34 to 46 against 32 to 46 there, boards at 452 to 486
        // against 450 to 488. Move both together, or the glow parts from its source.
        Picture lights = Paint(5, b =>
        {
            for (int i = 0; i < 24; i++)
                b.Box(i * Width / 24f + 18, 34, 46, 12, 0xDDEBFF, 1, 4);
            for (int i = 0; i < 16; i++)
                b.Box(i * 128, 452, 122, 34, b.Pick<uint>(0xE8336A, 0x28C8F0, 0xF2C12A, 0x7A5CF0), .6f);
        });
        return Brush.Blurred(Paint(4, b =>
            {
                b.Fade(0, Height, 0x0A0D26, 0x1C2054);
                for (int stand = 0; stand < 5; stand++)
                {
                    // Five stands of 78 each fill the height from 60 to 450, where the boards
                    // begin.
                    int top = 60 + stand * 78;
                    b.Fade(top, top + 78, 0x20265E, 0x141842);
                    b.Box(0, top + 66, Width, 8, 0x3A4288);
                    // The crowd: 2300 small discs for each stand, with centres between 4 and 62
                    // below its top, so that they stay above the rail at 66.
                    for (int i = 0; i < 2300; i++)
                    {
                        uint colour = b.Pick<uint>(0xF2E6D8, 0xE05A6A, 0x5AB0F0, 0xF0C040, 0xB88AF0, 0x8AA0D0, 0xD8DCF0, 0x60D0A0);
                        float size = b.Between(1.6f, 3.6f);
                        b.Disc(b.Between(0, Width), top + b.Between(4, 62), size, size * 1.15f, colour, b.Between(.35f, 1));
                    }
                    // Every second stand shifts its pillars by half a step of 64, so they do not
                    // line up from top to bottom.
                    for (int i = 0; i < 16; i++)
                        b.Box(i * 128 + (stand % 2) * 64, top, 7, 66, 0x0E1234, .8f);
                }
                // The lamps stand 2048 / 24 = 85.33 apart; dividing by a float keeps that
                // fraction.
                for (int i = 0; i < 24; i++)
                    b.Box(i * Width / 24f + 18, 32, 46, 14, 0xF4F8FF, 1, 4);
                for (int i = 0; i < 16; i++)
                {
                    uint colour = b.Pick<uint>(0xE8336A, 0x28C8F0, 0xF2C12A, 0x7A5CF0, 0x2FD676);
                    b.Box(i * 128 + 2, 450, 124, 38, colour);
                    b.Box(i * 128 + 22, 462, 84, 13, 0xFFFFFF, .85f, 3);
                }
                b.Box(0, 488, Width, 24, 0x1A1E48);
                Haze(b, 0x20264E, .20f);
            }), 2.6f, lights, 22, .60f);
    }

    private static Picture Garden() => Brush.Blurred(Paint(6, b =>
            {
                // The sky may stop at 380, because the body of the farthest hedge covers
                // everything from 308 down.
                b.Fade(0, 380, 0x7EB8E8, 0xE6F2F4);
                for (int i = 0; i < 26; i++)
                {
                    float x = b.Between(0, Width),
                        y = b.Between(40, 250);
                    // One cloud is six flat, faint discs scattered around a common centre; where
                    // they overlap, the white grows denser.
                    for (int k = 0; k < 6; k++)
                        b.Disc(x + b.Between(-60, 60), y + b.Between(-12, 10), b.Between(24, 62), b.Between(10, 24), 0xFFFFFF, .34f);
                }
                // Three rows of hedges, the nearest lightest.
                foreach (
                    (float level, uint colour, float size, int count) in new[]
                    {
                        (300f, 0x4C7E5Eu, 78f, 34),
                        (352f, 0x5E9A58u, 60f, 46),
                        (408f, 0x7CBC58u, 44f, 64),
                    }
                )
                {
                    // Disc centres shift by at most .4 of a step, so neighbours are never more
                    // than 1.8 steps apart. In the far row that is about 108, less than twice the
                    // smallest radius of 62, so the tops join without gaps across.
                    for (int i = 0; i < count; i++)
                        b.Disc(
                            (i + b.Between(-.4f, .4f)) * Width / count,
                            level + b.Between(-14, 14),
                            size * b.Between(.8f, 1.3f),
                            size * b.Between(.6f, .95f),
                            Brush.Mix(colour, 0x2E5A3C, b.Between(0, .25f))
                        );
                    // Fills the hedge below its row of discs. It runs 8 past the bottom of the
                    // picture, and the next, nearer row paints over it.
                    b.Box(0, level + 8, Width, Height - level, colour);
                }
                for (int i = 0; i < 620; i++)
                {
                    float y = b.Between(404, 486);
                    b.Disc(
                        b.Between(0, Width),
                        y,
                        b.Between(3, 7),
                        b.Between(2.4f, 5),
                        b.Pick<uint>(0xF06A9A, 0xF8F4F0, 0xF0C83A, 0xC87AE0, 0xE84A4A, 0xF4A0C0),
                        .92f
                    );
                }
                // The fence comes after the flowers so that it stands in front of them; its posts
                // end at 484, where the strip of grass begins.
                for (int i = 0; i < 16; i++)
                    b.Box(i * 128 + 52, 372, 15, 112, 0xF2EEE2, 1, 4);
                foreach (float y in new[] { 392f, 432 })
                    b.Box(0, y, Width, 11, 0xF2EEE2);
                b.Box(0, 484, Width, 28, 0x8CC060);
                Haze(b, 0xC8DEDE, .10f);
            }), 2.6f);

    private static Picture Depot() => Brush.Blurred(Paint(7, b =>
            {
                b.Fade(0, Height, 0x7E8C98, 0xC2CACE);
                const int bays = 8,
                    bay = Width / bays;
                for (int i = 0; i < bays; i++)
                {
                    float x = i * bay;
                    b.Box(x + 70, 40, 116, 14, 0xFFFFFF, 1, 5);
                    // Bays 1 and 5 are doors. The continue below skips their racks and also the
                    // blue upright at their left edge.
                    if (i % 4 == 1)
                    {
                        // A roller door.
                        b.Box(x + 10, 118, bay - 20, Height - 134, 0x3E4C58);
                        b.Box(x + 20, 128, bay - 40, Height - 144, 0xF0B62E);
                        for (int y = 140; y < Height - 20; y += 16)
                            b.Box(x + 20, y, bay - 40, 3, 0x8A5E10, .4f);
                        b.Disc(x + bay / 2f, 250, 46, 46, 0xFFFFFF);
                        continue;
                    }
                    // Shelf floors lie 96 apart and a beam is 11 thick, which leaves 85 for boxes
                    // of at most 78, so no box reaches the beam above.
                    for (int row = 0; row < 4; row++)
                    {
                        int floor = 190 + row * 96;
                        for (float at = x + 12; at < x + bay - 60; )
                        {
                            float w = b.Between(42, 92),
                                h = b.Between(42, 78);
                            if (at + w > x + bay - 10)
                                break;
                            b.Box(at, floor - h, w, h, b.Pick<uint>(0xC98E52, 0xB0713C, 0x3F78A8, 0xDCCBA2, 0x4E9060, 0xD8503E), 1, 3);
                            b.Box(at + w * .2f, floor - h * .6f, w * .6f, h * .22f, 0xF6F2E6, .8f, 1);
                            at += w + b.Between(3, 12);
                        }
                        b.Box(x, floor, bay, 11, 0xE86A28);
                    }
                    // Painted after the boxes and beams of its bay, to stand in front of them; the
                    // floor strip later covers its last 2.
                    b.Box(x - 6, 96, 13, Height - 110, 0x2C5688);
                }
                b.Box(0, Height - 16, Width, 16, 0x828A90);
                Haze(b, 0xC8D0D4, .26f);
            }), 2.6f);

    private static Picture Attic() => Brush.Blurred(Paint(8, b =>
            {
                b.Fade(0, Height, 0x5E3C2C, 0xB07A54);
                for (int i = 0; i < 64; i++)
                    b.Line(i * 32, 0, i * 32, Height, 2, 0x3A241A, .35f);
                const int bays = 8,
                    bay = Width / bays;
                for (int i = 0; i < bays; i++)
                {
                    float x = i * bay,
                        middle = x + bay / 2f;
                    // Every second bay has a window: a dark disc of radius 96, a glowing one of 84
                    // inside it, and two bars as long as the glow is wide.
                    if (i % 2 == 0)
                    {
                        // Evening sun in a round window.
                        b.Disc(middle, 180, 96, 96, 0x3E261C);
                        b.Disc(middle, 180, 84, 84, 0xFFB85C);
                        b.Disc(middle, 206, 72, 52, 0xFFE9B0, .85f);
                        b.Box(middle - 4, 96, 8, 168, 0x3E261C);
                        b.Box(middle - 84, 176, 168, 8, 0x3E261C);
                    }
                    for (float at = x + 14; at < x + bay - 50; )
                    {
                        // Under a window the pile is at most 150 high, so its top stays at 346 or
                        // lower, clear of the frame that ends at 276. Elsewhere it may rise to
                        // 290.
                        float w = b.Between(54, 112),
                            h = b.Between(50, i % 2 == 0 ? 150 : 290);
                        // Unlike the shop's goods, the last piece is cut to fit. The loop runs
                        // only while at is below x + 206, so more than 42 of width remains, and
                        // the step after it ends the loop.
                        if (at + w > x + bay - 8)
                            w = x + bay - 8 - at;
                        b.Box(
                            at,
                            Height - 16 - h,
                            w,
                            h,
                            b.Pick<uint>(0x96503E, 0xC8924E, 0x4C7486, 0xC4B492, 0x74508A, 0x3E8474, 0xB8463C),
                            1,
                            4
                        );
                        b.Box(at, Height - 16 - h * .62f, w, 9, 0x2E1C16, .5f);
                        at += w + b.Between(4, 14);
                    }
                    // A post centred on the line between two bays; the cross beam painted after
                    // the loop runs over all of them.
                    b.Box(x - 11, 0, 22, Height, 0x4A2E20);
                }
                b.Box(0, 44, Width, 20, 0x4A2E20);
                b.Box(0, Height - 16, Width, 16, 0x8A5E40);
                Haze(b, 0xE6B080, .20f);
            }), 2.6f);
}
