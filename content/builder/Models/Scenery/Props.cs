/*
 * Builds small models that give the scene its scale. Pick takes a place and a random source,
 * chooses one thing and returns its shape with the radius to keep free around it. The helpers add
 * their parts to the soup they are given, with y = 0 as the ground and x and z about the origin.
 * Things that must be turned or stacked are first built in a soup of their own and then added
 * through a matrix. Shape and colours follow from the draws on the random source, so adding or
 * reordering a draw changes what later ones give.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>Everyday things of known size, metres, standing at the origin. They tell how small the machines are.</summary>
internal static class Props
{
    /// <summary>A random thing that belongs to the place, with the radius that it needs on the ground.</summary>
    public static (Soup Shape, float Radius) Pick(string place, Random random)
    {
        var soup = new Soup();
        float Between(float from, float to) => from + (to - from) * random.NextSingle();
        uint One(params ReadOnlySpan<uint> colours) => colours[random.Next(colours.Length)];
        switch (place)
        {
            case "shop" or "attic" or "depot":
                switch (random.Next(7))
                {
                    case 0:
                        Block(soup, Vector3.Zero, .1f, One(0x3C8FE0, 0x4FB85C, 0xF0B43A));
                        // The second block stands on the first, at .042, the length of a side, a
                        // little off centre and turned further.
                        Block(soup, new Vector3(.008f, .042f, -.004f), .5f, One(0xE05A4A, 0x8A62D8, 0xF6EFDC));
                        return (soup, .035f);
                    case 1:
                        for (int i = 0; i < 3; i++)
                            Block(
                                soup,
                                new Vector3(i * .052f - .05f, 0, i % 2 * .01f),
                                i * .3f,
                                One(0x3C8FE0, 0xE05A4A, 0x4FB85C, 0xF0B43A)
                            );
                        return (soup, .09f);
                    case 2:
                        Pencil(soup, One(0xF2C12A, 0x3C8FE0, 0xE05A4A));
                        return (soup, .10f);
                    case 3:
                        Books(soup, random);
                        return (soup, .16f);
                    case 4:
                        Mug(soup, One(0x4FB85C, 0xE8E4DA, 0x3C8FE0));
                        return (soup, .07f);
                    case 5:
                        soup.Ball(new Vector3(0, .032f, 0), .032f, 22, new Paint(0xE84A3A, Finish.Rubber));
                        // A stripe round the ball's middle. At .027 and .037 the ball's own radius
                        // is about .0316, so a band at .0326 stands a millimetre proud and isn't
                        // swallowed. The last point repeats the first to close the outline.
                        soup.Lathe(
                            [new(.0326f, .027f), new(.0328f, .032f), new(.0326f, .037f), new(.0326f, .027f)],
                            24,
                            new Paint(0xF6F7F8, Finish.Rubber)
                        );
                        return (soup, .036f);
                    default:
                        soup.Box(new Vector3(0, .009f, 0), new Vector3(.052f, .018f, .022f), .002f, new Paint(0xF4F1EC, Finish.Matt));
                        // The sleeve is .0008 thicker than the rubber in height and depth, so it
                        // stands out .4 mm and their faces don't fall together.
                        soup.Box(
                            new Vector3(.008f, .009f, 0),
                            new Vector3(.034f, .0188f, .0228f),
                            .001f,
                            new Paint(0x2F62B8, Finish.Paper)
                        );
                        return (soup, .032f);
                }
            case "stadium":
                switch (random.Next(4))
                {
                    case 0:
                        // The radius allows for the foot of .034. The lamp head reaches .065 to
                        // each side, but only from .44 m up.
                        Mast(soup);
                        return (soup, .06f);
                    // Two of the four numbers, so a board comes up half the time.
                    case 1 or 2:
                        Board(soup, One(0xE8336A, 0x28C8F0, 0xF2C12A, 0x7A5CF0));
                        return (soup, .18f);
                    default:
                        Cone(soup);
                        return (soup, .025f);
                }
            case "garden":
                switch (random.Next(5))
                {
                    case 0 or 1:
                        Pot(soup, random);
                        return (soup, .10f);
                    case 2:
                        Stones(soup, random);
                        return (soup, .09f);
                    default:
                        Tuft(soup, random, Between(.05f, .09f));
                        return (soup, .05f);
                }
            default:
                // An unknown place stops the build here; a new one needs its case here as well as
                // in Grounds.Draw.
                throw new InvalidDataException($"no things for '{place}'");
        }
    }

    /// <summary>A toy block with a raised square on each side.</summary>
    private static void Block(Soup soup, Vector3 at, float turn, uint colour)
    {
        // Boxes are given by their middle and full size, so a middle at .021 puts a block of .042
        // on the ground.
        Soup one = new Soup().Box(new Vector3(0, .021f, 0), new Vector3(.042f), .002f, new Paint(0xEBD6AE, Finish.Wood));
        var paint = new Paint(colour, Finish.Plain);
        // Each of these three boxes is longer than the block along one axis only, .0428 against
        // .042. It sticks out .4 mm at both ends, so three boxes give all six raised squares.
        one.Box(new Vector3(0, .021f, 0), new Vector3(.0428f, .028f, .028f), .0005f, paint);
        one.Box(new Vector3(0, .021f, 0), new Vector3(.028f, .0428f, .028f), .0005f, paint);
        one.Box(new Vector3(0, .021f, 0), new Vector3(.028f, .028f, .0428f), .0005f, paint);
        // The left matrix works first: the block turns about its own upright axis and then moves.
        // The other way round it would swing about the origin.
        soup.Add(one, Matrix4x4.CreateRotationY(turn) * Matrix4x4.CreateTranslation(at));
    }

    private static void Pencil(Soup soup, uint colour)
    {
        var one = new Soup();
        // The pencil is built upright, from the rubber's end at -.020 to the tip at .171, each
        // piece starting where its neighbour ends.
        one.Lathe([new(.0038f, 0), new(.0038f, .150f)], 6, new Paint(colour, Finish.Plain));
        one.Lathe([new(.0038f, .150f), new(.0012f, .166f)], 6, new Paint(0xE8C898, Finish.Wood));
        one.Lathe([new(.0012f, .166f), new(0, .171f)], 6, new Paint(0x2A2A30, Finish.Plain));
        one.Lathe([new(.0039f, -.010f), new(.0039f, 0)], 10, Paint.Steel);
        one.Lathe([new(.0036f, -.020f), new(.0036f, -.010f)], 10, new Paint(0xE87A8A, Finish.Matt));
        // The quarter turn lays y along z, and the shift by -.075 centres it: -.095 to .096, which
        // fits the radius of .10 in Pick.
        soup.Add(one, Matrix4x4.CreateRotationX(MathF.PI / 2) * Matrix4x4.CreateTranslation(0, .0034f, -.075f));
    }

    private static void Books(Soup soup, Random random)
    {
        float y = 0;
        uint[] covers = [0x3C8FE0, 0x4FA85C, 0xE05A4A, 0x8A62D8, 0xF0B43A];
        // Only the first cover is random and the next two follow in the list, wrapping at 5, so
        // the three always differ: 4 gives 4, 0, 1.
        int first = random.Next(5);
        for (int i = 0; i < 3; i++)
        {
            float thick = .018f + random.NextSingle() * .014f,
                w = .14f + random.NextSingle() * .03f,
                l = .20f + random.NextSingle() * .03f;
            // The pages are .008 shorter than the covers, which leaves 4 mm of overhang at each
            // end. Moved by .003 in x, they end level with the covers on the open side and stay
            // clear of the spine.
            Soup book = new Soup().Box(
                new Vector3(.003f, thick / 2, 0),
                new Vector3(w - .006f, thick - .005f, l - .008f),
                0,
                new Paint(0xF2ECDC, Finish.Paper)
            );
            var cover = new Paint(covers[(first + i) % 5], Finish.Plain);
            book.Box(new Vector3(0, .0013f, 0), new Vector3(w, .0026f, l), .0008f, cover);
            book.Box(new Vector3(0, thick - .0013f, 0), new Vector3(w, .0026f, l), .0008f, cover);
            book.Box(new Vector3(-w / 2 + .0015f, thick / 2, 0), new Vector3(.003f, thick, l), .001f, cover);
            soup.Add(book, Matrix4x4.CreateRotationY(random.NextSingle() * .5f - .25f) * Matrix4x4.CreateTranslation(0, y, 0));
            // The next book lies on this one, so y has to grow by the same thickness that placed
            // the upper cover.
            y += thick;
        }
    }

    private static void Mug(Soup soup, uint colour)
    {
        var paint = new Paint(colour, Finish.Glass);
        // The outline climbs the outside, turns over the rim and goes down the inside to the axis.
        // That gives a wall of about 3.5 mm and a floor at .008.
        soup.Lathe(
            [
                new(.034f, 0),
                new(.040f, .006f),
                new(.041f, .090f),
                new(.0395f, .093f),
                new(.0375f, .090f),
                new(.0365f, .010f),
                new(0, .008f),
            ],
            28,
            paint
        );
        // The drink's edge at .0372 lies just within the inner wall, which is about .0373 wide at
        // that height.
        soup.Lathe([new(.0372f, .078f), new(0, .0785f)], 24, new Paint(0x4A2C18, Finish.Glass));
        var handle = new Vector3[9];
        for (int i = 0; i < 9; i++)
        {
            (float sin, float cos) = MathF.SinCos(MathF.PI * i / 8);
            // Half an ellipse from top to bottom: i = 0 gives (.040, .074), i = 4 the widest point
            // (.064, .048), i = 8 (.040, .022). Both ends start inside the mug's wall, so no gap
            // shows.
            handle[i] = new Vector3(.040f + .024f * sin, .048f + .026f * cos, 0);
        }
        soup.Tube(handle, .0052f, 9, paint);
    }

    private static void Mast(Soup soup)
    {
        var post = new Paint(0x3A4266, Finish.Chassis);
        soup.Cylinder(Vector3.Zero, .034f, .010f, .002f, 14, post);
        soup.Taper(new Vector3(0, .008f, 0), new Vector3(0, .440f, 0), .008f, .005f, 10, post);
        soup.Box(new Vector3(0, .478f, 0), new Vector3(.130f, .076f, .012f), .002f, post);
        for (int i = 0; i < 8; i++)
            foreach (int side in new[] { -1, 1 })
                soup.Box(
                    new Vector3((i % 4 - 1.5f) * .0305f, .461f + i / 4 * .034f, side * .0068f),
                    new Vector3(.025f, .028f, .002f),
                    0,
                    new Paint(0xEAF4FF, Finish.FrontLamp)
                );
    }

    private static void Board(Soup soup, uint colour)
    {
        soup.Box(new Vector3(0, .050f, 0), new Vector3(.320f, .080f, .012f), .002f, new Paint(colour, Finish.Plain));
        foreach (int side in new[] { -1, 1 })
        {
            // side does two jobs: here it picks the front or back face for the white strip, and on
            // the next line the left or right foot.
            soup.Box(new Vector3(0, .050f, side * .0062f), new Vector3(.230f, .030f, .001f), 0, new Paint(0xFFFFFF, Finish.Plain));
            soup.Box(new Vector3(side * .130f, .006f, 0), new Vector3(.014f, .012f, .060f), .002f, new Paint(0x2A3052, Finish.Chassis));
        }
    }

    private static void Cone(Soup soup)
    {
        var orange = new Paint(0xFF6A2A, Finish.Plain);
        soup.Box(new Vector3(0, .002f, 0), new Vector3(.036f, .004f, .036f), .001f, orange);
        // The function gives the paint for each stretch between two points. Stretch 1, from .018
        // to .030, is the white band.
        soup.Lathe([new(.014f, .004f), new(.0105f, .018f), new(.0075f, .030f), new(.003f, .048f)], 16, i =>
            i == 1 ? new Paint(0xF6F7F8, Finish.Plain) : orange
        );
    }

    private static void Pot(Soup soup, Random random)
    {
        var clay = new Paint(0xC4683C, Finish.Matt);
        // Seven points make six stretches; the last, number 5, runs flat from the inner wall to
        // the axis at .084 and is the earth.
        soup.Lathe(
            [new(.042f, 0), new(.058f, .078f), new(.065f, .080f), new(.065f, .096f), new(.057f, .096f), new(.055f, .084f), new(0, .084f)],
            22,
            i => i == 5 ? new Paint(0x4A3424, Finish.Matt) : clay
        );
        uint petals = random.Next(4) switch
        {
            0 => 0xF06A9A,
            1 => 0xF8F4F0,
            2 => 0xF0C83A,
            _ => 0xC87AE0,
        };
        for (int i = 0; i < 9; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * 2.4f);
            // Turning by 2.4 radians, about 137.5 degrees, while r grows spreads the stems in a
            // spiral. They lean outwards from .6 r at the earth to 1.5 r at the top: for i = 8, r
            // is .044 and the stem goes from .026 to .066.
            float r = .012f + .004f * i,
                h = .13f + random.NextSingle() * .06f;
            var top = new Vector3(sin * r * 1.5f, h, cos * r * 1.5f);
            soup.Taper(new Vector3(sin * r * .6f, .084f, cos * r * .6f), top, .0016f, .0012f, 4, new Paint(0x4A8A3A, Finish.Leaf));
            for (int k = 0; k < 5; k++)
            {
                (float ps, float pc) = MathF.SinCos(k * MathF.Tau / 5 + i);
                // Five balls at .0085 round the top, each .0068 in radius, overlap into one
                // flower. Adding i turns each flower differently.
                soup.Ball(top + new Vector3(ps * .0085f, .001f, pc * .0085f), .0068f, 6, new Paint(petals, Finish.Leaf));
            }
            soup.Ball(top + new Vector3(0, .003f, 0), .0052f, 6, new Paint(0xF2B22A, Finish.Matt));
        }
    }

    private static void Stones(Soup soup, Random random)
    {
        for (int i = 0; i < 4; i++)
        {
            Soup stone = new Soup().Ball(
                Vector3.Zero,
                1,
                12,
                new Paint(
                    random.Next(3) switch
                    {
                        0 => 0xA8A49A,
                        1 => 0x8E9094,
                        _ => 0xC0B8A8,
                    },
                    Finish.Matt
                )
            );
            float size = .014f + random.NextSingle() * .026f;
            // A ball of radius 1 is flattened, then turned, then placed; scaling after the turn
            // would skew it. The middle lies at .4 of the size but the half height is .7, so the
            // stone is sunk: at .02 it shows .022 and hides .006.
            soup.Add(
                stone,
                Matrix4x4.CreateScale(size * 1.3f, size * .7f, size)
                    * Matrix4x4.CreateRotationY(random.NextSingle() * 6)
                    * Matrix4x4.CreateTranslation((random.NextSingle() - .5f) * .10f, size * .4f, (random.NextSingle() - .5f) * .10f)
            );
        }
    }

    private static void Tuft(Soup soup, Random random, float height)
    {
        for (int i = 0; i < 16; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * 2.4f);
            // Later blades stand further out and lean more. Blade 0 goes from .004 to .016 from
            // the middle, blade 15 from .025 to .070, so the tips spread well beyond the roots.
            float r = .004f + .0014f * i,
                lean = .012f + .0022f * i,
                h = height * (.6f + .4f * random.NextSingle());
            soup.Taper(
                new Vector3(sin * r, 0, cos * r),
                new Vector3(sin * (r + lean), h, cos * (r + lean)),
                .0034f,
                .0002f,
                3,
                new Paint(random.Next(2) == 0 ? 0x6EA844u : 0x86BC54u, Finish.Leaf)
            );
        }
    }
}
