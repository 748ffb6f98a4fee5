/*
 * Draws the square floor picture for a named place and tells how many metres it spans. Draw picks
 * the painter by name, and each painter lays a ground colour first, then random marks, then joints
 * or lines, since later strokes cover earlier ones. Whatever crosses an edge has to go on at the
 * opposite one, so the painters either draw through the brush or keep clear of the edges. Sizes
 * are in pixels, and TileOf sets what they come to on the floor.
 */
using SkiaSharp;

namespace Tavrin.Content.Models;

/// <summary>Floor tiles, 1024 x 1024, that repeat without a seam.</summary>
internal static class Grounds
{
    public const int Size = 1024;

    public static Picture Draw(string place) => Picture.Draw(Size, Size, canvas =>
        {
            // The last number depends only on the length of the name, so a place gets the same one
            // at each build: 4 * 17 = 68 for the shop, and 85 for both attic and depot.
            var b = new Brush(canvas, Size, Size, place.Length * 17);
            switch (place)
            {
                case "shop":
                    Planks(b);
                    break;
                case "stadium":
                    Hall(b);
                    break;
                case "garden":
                    Slabs(b);
                    break;
                case "depot":
                    Concrete(b);
                    break;
                case "attic":
                    Planks(b);
                    // The attic has the shop's planks under a brown film over the whole canvas, so
                    // a change to Planks shows in both.
                    b.Canvas.DrawColor(Brush.Colour(0x5A2E18, .34f), SKBlendMode.SrcOver);
                    break;
                default:
                    throw new InvalidDataException($"no ground for '{place}'");
            }
        });

    /// <summary>Side length of a tile in metres.</summary>
    public static float TileOf(string place) =>
        place switch
        {
            "shop" or "attic" => 1.20f,
            "stadium" => 1.44f,
            _ => 1.35f,
        };

    /// <summary>Wooden planks 0.15 x 0.60; they differ little, or the floor would fight with the track.</summary>
    private static void Planks(Brush b)
    {
        // With TileOf at 1.20 m, a plank of 1024 / 8 = 128 by 512 pixels comes to .15 by .60 m.
        // Both places that use planks need the same tile size for that.
        const int rows = 8,
            length = Size / 2,
            high = Size / rows;
        for (int row = 0; row < rows; row++)
        for (int k = 0; k < 2; k++)
        {
            // Each row is shifted by 190 so that the end joints don't line up. Row 3 starts at 570
            // and its second plank at 1082 % 1024 = 58; the first one runs over the right edge and
            // has to return at the left.
            float x = (k * length + row * 190) % Size,
                y = row * high;
            uint wood = Brush.Mix(0xA48264, b.Pick<uint>(0xB29072, 0x957252, 0xA9876A), b.Between(0, .5f));
            b.Box(x, y, length, high, wood);
            for (int i = 0; i < 46; i++)
            {
                float at = y + b.Between(4, high - 4);
                // A grain line starts in the plank's left half and ends in the right one. It stays
                // at least 2 pixels inside the long edges, even with its slant.
                b.Line(
                    x + b.Between(0, length * .5f),
                    at,
                    x + b.Between(length * .5f, length),
                    at + b.Between(-2, 2),
                    b.Between(.6f, 1.6f),
                    0x7A5630,
                    b.Between(.05f, .16f)
                );
            }
            b.Box(x, y, length, 2.4f, 0xDCC4A4, .45f);
            b.Box(x, y + high - 2.6f, length, 2.6f, 0x5A3E22, .65f);
            // Only the left end gets a joint, as the next plank's left end closes this one.
            b.Box(x, y, 2.4f, high, 0x5A3E22, .6f);
        }
    }

    private static void Hall(Brush b)
    {
        b.Box(0, 0, Size, Size, 0x262E4A);
        for (int i = 0; i < 9000; i++)
            b.Disc(b.Between(0, Size), b.Between(0, Size), .9f, .9f, b.Pick<uint>(0x3A4468, 0x1C2238, 0x4A5680), .5f);
        b.Box(0, Size / 2 - 2, Size, 4, 0x4A5A92, .75f);
        b.Box(Size / 2 - 2, 0, 4, Size, 0x4A5A92, .75f);
        using var ring = new SKPaint
        {
            IsAntialias = true,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = 4,
            Color = Brush.Colour(0x4A5A92, .7f),
        };
        // Drawn straight on the canvas, which does not wrap. That works because the larger ring,
        // 236 about the middle at 512, stays well inside the tile.
        b.Canvas.DrawCircle(Size / 2f, Size / 2f, 210, ring);
        ring.StrokeWidth = 2;
        b.Canvas.DrawCircle(Size / 2f, Size / 2f, 236, ring);
    }

    /// <summary>Worn plates with joints.</summary>
    private static void Concrete(Brush b)
    {
        b.Box(0, 0, Size, Size, 0x8E9496);
        for (int i = 0; i < 7000; i++)
            b.Disc(
                b.Between(0, Size),
                b.Between(0, Size),
                b.Between(.6f, 2.4f),
                b.Between(.6f, 2),
                b.Pick<uint>(0x7E8486, 0xA2A8AA, 0x747A7E),
                .4f
            );
        // Joints at 0 and 512 make two plates each way, .675 m wide at 1.35 m a tile. None is
        // drawn at 1024, where the next tile brings its own.
        foreach (float at in new[] { 0f, Size / 2f })
        {
            b.Box(0, at, Size, 4, 0x5E6468, .8f);
            b.Box(at, 0, 4, Size, 0x5E6468, .8f);
        }
    }

    private static void Slabs(Brush b)
    {
        // Grass covers the whole tile, and the slabs laid on it later leave it showing only in the
        // gaps.
        b.Box(0, 0, Size, Size, 0x466C30);
        for (int i = 0; i < 5200; i++)
        {
            float x = b.Between(0, Size),
                y = b.Between(0, Size),
                turn = b.Between(0, MathF.Tau),
                l = b.Between(7, 17);
            b.Line(x, y, x + MathF.Cos(turn) * l, y + MathF.Sin(turn) * l, 2, b.Pick<uint>(0x74A044, 0x385A26, 0x5A8638, 0x2E4C20), .8f);
        }
        const float pitch = Size / 3f,
            gap = 16;
        for (int i = 0; i < 9; i++)
        {
            // Half a gap on each side of a slab makes a full one of 16 between neighbours, across
            // the tile's edge too. Slab 5 is in column 2, row 1: x = 682.7 + 8 = 690.7 and y =
            // 341.3 + 8 = 349.3.
            float x = i % 3 * pitch + gap / 2,
                y = i / 3 * pitch + gap / 2,
                w = pitch - gap;
            uint stone = Brush.Mix(0xABA088, b.Pick<uint>(0x9A8F78, 0xB8AE98, 0xA39C8E), b.Between(0, .6f));
            b.Box(x, y + 3, w, w, 0x5A5040, .5f, 13);
            b.Box(x, y, w, w, stone, 1, 13);
            b.Canvas.Save();
            // Keeps specks of up to 7 pixels' radius off the grass. Clips only ever shrink, so
            // without the Restore the next slab's specks would be cut away.
            b.Canvas.ClipRect(SKRect.Create(x + 3, y + 3, w - 6, w - 6));
            for (int k = 0; k < 120; k++)
                b.Disc(
                    x + b.Between(0, w),
                    y + b.Between(0, w),
                    b.Between(1, 7),
                    b.Between(1, 5),
                    b.Pick<uint>(0x8A7E66, 0xC8C0AE, 0x7C725E),
                    b.Between(.12f, .34f)
                );
            b.Canvas.Restore();
        }
    }
}
