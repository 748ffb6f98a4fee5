/*
 * Builds the meshes of the small parts from their looks, with y as the upright axis of rollers,
 * posts and dampers. The public methods work alone and return a new Soup, with Detail deciding how
 * many sides, bevels and extras it gets. A damper comes in two meshes, DamperPin and DamperWeight,
 * whose heights must fit each other. Motor and Cell shape their bodies along y and then turn them
 * to lie across or along the machine. Colours given as text are read as hexadecimal, so a leading
 * "#" throws.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

public sealed record RollerLook
{
    public int Model { get; init; }

    /// <summary>Diameter in its name; rollers of all sizes reach nearly as far.</summary>
    public float Size { get; init; } = 13;
    public required string Colour { get; init; }

    /// <summary>plastic, rubber or metal.</summary>
    public string Kind { get; init; } = "plastic";
    public bool Tilted { get; init; }
    public string? Laser { get; init; }

    /// <summary>
    /// Flattens the difference between sizes: 13 gives 6.6 and 19 gives 7.68, so six more in the
    /// name add about one to the radius instead of three.
    /// </summary>
    public float Radius => 6.6f + (Size - 13) * .18f;
}

public sealed record PostLook
{
    public int Model { get; init; }

    /// <summary>ball, long, smooth or wide.</summary>
    public required string Head { get; init; }
    public required string Colour { get; init; }
}

public sealed record DamperLook
{
    public int Model { get; init; }

    /// <summary>bob, tall, arm, slab or pendant.</summary>
    public required string Kind { get; init; }
    public string? Laser { get; init; }
}

/// <summary>Rollers, posts, dampers, pads, motors and cells. Millimetres around the point by which each hangs.</summary>
internal static class SmallParts
{
    public static Soup Roller(RollerLook look, Detail detail)
    {
        bool high = detail == Detail.High;
        // The value h is half the height: the roller runs from y = -2.2 to 2.2 around its fixing
        // point.
        float r = look.Radius,
            h = 2.2f;
        int sides = high ? 24 : 10;
        // An unknown Kind is no error here and gets the plastic finish, while unknown post heads
        // and damper weights throw.
        var paint = new Paint(
            Convert.ToUInt32(look.Colour, 16),
            look.Kind switch
            {
                "metal" => Finish.Steel,
                "rubber" => Finish.Rubber,
                _ => Finish.Roller,
            }
        );
        var soup = new Soup();
        // A tilted roller narrows upwards. With Size 13 the lower rim has radius 6.6 and the upper
        // one 5.7.
        float top = look.Tilted ? r - .9f : r;
        // The high profile ends where it begins, at radius 3.1, which leaves a bore through the
        // middle, and its point at y = 0 lies .7 further in to form a groove. The low one has
        // three strips, the first two in the roller's paint and the hub in steel. It returns at
        // once, so the tyre, bearing and axle below belong to high detail.
        if (high)
            soup.Lathe(
                [
                    new(3.1f, -h),
                    new(r - .5f, -h),
                    new(r, -h + .5f),
                    new(r, -.9f),
                    new((r + top) / 2 - .7f, 0),
                    new(top, .9f),
                    new(top, h - .5f),
                    new(top - .5f, h),
                    new(3.1f, h),
                    new(3.1f, -h),
                ],
                sides,
                paint
            );
        else
            return soup.Lathe([new(r, -h), new(top, h), new(3, h), new(2.8f, h + .3f)], sides, i => i < 2 ? paint : Paint.Steel);
        // The rubber ring stands .45 beyond the body, so a rubber roller reaches further than
        // Radius says: 7.05 for Size 13. Its inner edge lies .2 inside the rim so that no gap
        // shows.
        if (look.Kind == "rubber")
            soup.Lathe(
                [new(r - .2f, -1.2f), new(r + .45f, -.8f), new(r + .45f, .8f), new(r - .2f, 1.2f), new(r - .2f, -1.2f)],
                sides,
                new Paint(0x2A2A2E, Finish.Tyre)
            );
        soup.Lathe([new(3.2f, -h + .5f), new(3.2f, h - .5f)], sides, Paint.Steel);
        if (high)
            soup.Lathe(
                [new(2.5f, h - .5f), new(2.3f, h - .2f), new(1.4f, h - .2f), new(1.2f, h - .4f)],
                sides,
                new Paint(0x9AA2AC, Finish.Steel)
            );
        // The axle runs from y = -2.9 to 3.4, so it shows .7 below the roller and 1.2 above it.
        return soup.Cylinder(new Vector3(0, -h - .7f, 0), 1.05f, 2 * h + 1.9f, high ? .3f : 0, 6, Paint.Steel);
    }

    /// <summary>A pole through plate and roller, with a head above that leans on the wall when the machine tips.</summary>
    public static Soup Post(PostLook look, Detail detail)
    {
        bool high = detail == Detail.High;
        int sides = high ? 16 : 8;
        var paint = new Paint(Convert.ToUInt32(look.Colour, 16), look.Head == "smooth" ? Finish.Steel : Finish.Roller);
        // The pole ends at y = 17.6. The heads below begin between 16.8 and 17.2, so they overlap
        // it; a shorter pole or a higher head would leave the head floating.
        Soup soup = new Soup().Cylinder(new Vector3(0, -1, 0), look.Head == "long" ? 1.3f : 1, 18.6f, bevel: 0, high ? 10 : 6, Paint.Steel);
        switch (look.Head)
        {
            case "ball":
                soup.Ball(new Vector3(0, 19.2f, 0), 2.4f, sides, paint);
                break;
            case "long":
                soup.Lathe([new(1.6f, 16.9f), new(2.5f, 17.7f), new(2.5f, 22), new(1.4f, 23)], sides, paint);
                break;
            case "smooth":
                soup.Lathe([new(1.3f, 17), new(2.3f, 18), new(2.3f, 19.8f), new(.9f, 21.2f)], sides, paint);
                break;
            case "wide":
                soup.Lathe([new(1.8f, 17.2f), new(4.2f, 18), new(4.2f, 19.2f), new(2.6f, 20.2f), new(0, 20.6f)], sides, paint);
                break;
            default:
                throw new InvalidDataException($"post {look.Model}: unknown head '{look.Head}'");
        }
        return soup;
    }

    /// <summary>The still part of a damper: pin and foot.</summary>
    public static Soup DamperPin(DamperLook look, Detail detail)
    {
        // The pin ends at 14.6 for "tall" and at 11 for the rest, and the stop on top starts
        // slightly lower, at 14.2 or 10.8, so that the two overlap. Both choices test the same
        // kind and must change together.
        Soup soup = new Soup().Cylinder(new Vector3(0, -1.4f, 0), .9f, look.Kind == "tall" ? 16 : 12.4f, bevel: 0, 6, Paint.Steel);
        // This stop bounds the room for the weight. Measured from the same origin, "tall" is 12
        // high and has 2.2 left below the stop, and "bob" is 9 high and has 1.8. A taller weight
        // needs a longer pin.
        soup.Cylinder(new Vector3(0, look.Kind == "tall" ? 14.2f : 10.8f, 0), 1.7f, 1.1f, bevel: 0, 6, Paint.Steel);
        if (look.Kind == "arm")
            soup.Box(new Vector3(0, -.2f, 0), new Vector3(15, 1.2f, 4.4f), detail == Detail.High ? .3f : 0, Paint.Plate);
        return soup;
    }

    /// <summary>The weight that moves up and down.</summary>
    public static Soup DamperWeight(DamperLook look, Detail detail)
    {
        bool high = detail == Detail.High;
        int sides = high ? 18 : 9;
        var soup = new Soup();
        switch (look.Kind)
        {
            case "bob":
                soup.Cylinder(Vector3.Zero, 5.2f, 9, high ? .6f : 0, sides, Paint.Brass);
                break;
            case "tall":
                soup.Lathe(
                    [new(3.6f, 0), new(4.4f, .7f), new(4.4f, 5), new(3.8f, 5.6f), new(4.4f, 6.2f), new(4.4f, 11.2f), new(3.6f, 12)],
                    sides,
                    Paint.Steel
                );
                break;
            case "pendant":
                soup.Lathe(
                    [new(2, 0), new(4.2f, .7f), new(5.3f, 2.4f), new(5.2f, 4.6f), new(4, 6.8f), new(3.9f, 8.7f), new(3, 9.2f)],
                    sides,
                    new Paint(0x16181D, Finish.Pearl)
                );
                break;
            case "arm":
                // Two weights of radius 3 at x = 5.2 and -5.2 leave the pin free between them, and
                // the bar across joins them. They start at y = .6, just above the foot from
                // DamperPin, which ends at .4.
                foreach (int s in new[] { -1, 1 })
                    soup.Cylinder(new Vector3(s * 5.2f, .6f, 0), 3, 6, high ? .5f : 0, sides, Paint.Brass);
                soup.Box(new Vector3(0, 4, 0), new Vector3(11, 1.4f, 2.6f), high ? .3f : 0, Paint.Steel);
                break;
            case "slab":
                soup.Box(new Vector3(0, 3, 0), new Vector3(13, 5.2f, 9), high ? .9f : 0, Paint.Brass);
                break;
            default:
                throw new InvalidDataException($"damper {look.Model}: unknown kind '{look.Kind}'");
        }
        return soup;
    }

    /// <summary>A strip of foam below a plate.</summary>
    public static Soup Pad(PadLook look, Detail detail) =>
        new Soup().Box(
            new Vector3(0, -look.Thickness / 2, 0),
            new Vector3(34, look.Thickness, 6.5f),
            detail == Detail.High ? .5f : 0,
            new Paint(Convert.ToUInt32(look.Colour, 16), Finish.Foam)
        );

    /// <summary>A flat-sided can lying across the machine, with a coloured end bell and a pinion.</summary>
    /// <param name="bothEnds">A short one with a pinion at each end, for chassis with the motor in the middle.</param>
    public static Soup Motor(MotorLook look, bool bothEnds, Detail detail)
    {
        // Both colours are read before the detail is looked at, so a malformed bell colour fails
        // at low detail too, where the box shows the can's colour alone.
        uint bell = Convert.ToUInt32(look.Bell, 16),
            can = Convert.ToUInt32(look.Can, 16);
        bool high = detail == Detail.High;
        var soup = new Soup();
        // In a race the body hides nearly all of it.
        if (!high)
            return soup.Box(
                new Vector3(bothEnds ? 0 : 1, 0, 0),
                new Vector3(bothEnds ? 14 : 20, 10.4f, 13),
                0,
                new Paint(can, Finish.Motor)
            );
        var section = new List<Vector2>();
        const float r = 7,
            flat = 5.2f;
        int steps = high ? 7 : 3;
        // Round before and behind, flat above and below.
        float from = MathF.Asin(flat / r);
        // Each pass adds one arc, front first and then the same arc turned by half a circle. With
        // flat / r = 5.2 / 7 the arcs span about 48 degrees to either side, and the straight lines
        // between their ends become the flats at heights 5.2 and -5.2. The points come out in
        // order around the outline, as a polygon needs.
        foreach (int s in new[] { 1, -1 })
            for (int i = 0; i <= steps; i++)
            {
                (float sin, float cos) = MathF.SinCos(-from + 2 * from * i / steps);
                section.Add(new Vector2(s * r * cos, s * r * sin));
            }
        // This quarter turn takes +y to -x and the plate's x to the height, which is why Slice
        // swaps the two coordinates of the section. A slice therefore begins at its right end and
        // runs to the left.
        var turn = Matrix4x4.CreateRotationZ(MathF.PI / 2);
        // The plate lies in x-z and grows along y; laid on its side it runs across the machine.
        Soup Slice(float start, float length, float scale, Paint paint) =>
            new Soup()
                .Plate([.. section.Select(p => new Vector2(p.Y, p.X) * scale)], length, high ? .5f : 0, paint)
                .Moved(turn * Matrix4x4.CreateTranslation(start, 0, 0));
        // The single can runs from x = 9.5 to -7 and its bell starts at -6.8, so they overlap by
        // .2. The short can ends at -3 and its bell starts at -2.8. Keep this overlap when
        // changing a length.
        soup.Add(bothEnds ? Slice(7, 10, 1, new Paint(can, Finish.Motor)) : Slice(9.5f, 16.5f, 1, new Paint(can, Finish.Motor)));
        soup.Add(bothEnds ? Slice(-2.8f, 4, .97f, new Paint(bell, Finish.Gear)) : Slice(-6.8f, 4.6f, .97f, new Paint(bell, Finish.Gear)));
        soup.Rod(new Vector3(-14, 0, 0), new Vector3(bothEnds ? 16 : 13, 0, 0), .8f, bevel: 0, 6, Paint.Steel);
        // The pinion is 3 thick and also grows to the left, so it fills x = 12.4 to 15.4. The
        // second one starts at -12.4 and ends at -15.4, which makes the pair symmetric. A new
        // thickness in Pinion would need new offsets here.
        soup.Add(Pinion(detail).Moved(turn * Matrix4x4.CreateTranslation(15.4f, 0, 0)));
        if (bothEnds)
            soup.Add(Pinion(detail).Moved(turn * Matrix4x4.CreateTranslation(-12.4f, 0, 0)));
        if (!bothEnds)
            soup.Rod(new Vector3(9.4f, 0, 0), new Vector3(10.6f, 0, 0), 2.4f, bevel: 0, high ? 12 : 6, Paint.Brass);
        return soup;
    }

    private static Soup Pinion(Detail detail) => Gear(2.4f, 8, 3, new Paint(0xE0B050, Finish.Brass), detail);

    /// <summary>A toothed wheel around y, from its lower side.</summary>
    public static Soup Gear(float radius, int teeth, float thickness, Paint paint, Detail detail)
    {
        if (detail == Detail.Low)
            return new Soup().Cylinder(Vector3.Zero, radius, thickness, bevel: 0, 8, paint);
        // Four points make a tooth: root, tip, tip, root. The second and fourth are shifted by .2
        // of a step, which narrows the tip and gives both flanks the same slope. With 8 teeth a
        // step is 11.25 degrees, so the first tip runs from 13.5 to 22.5 degrees, and with radius
        // 2.4 the roots lie at about 2.02.
        var outline = new Vector2[teeth * 4];
        for (int i = 0; i < outline.Length; i++)
        {
            float r = i % 4 is 1 or 2 ? radius : radius * .84f;
            (float sin, float cos) = MathF.SinCos((i + (i % 4 is 1 or 3 ? .2f : 0)) * MathF.Tau / outline.Length);
            outline[i] = new Vector2(r * cos, r * sin);
        }
        return new Soup().Plate(outline, thickness, 0, paint);
    }

    /// <summary>One battery cell along the machine, its cap to the front.</summary>
    public static Soup Cell(uint colour, float radius, Detail detail)
    {
        const int sides = 20;
        var body = new Paint(colour, Finish.Battery);
        // The low box has a fixed size and ignores radius.
        if (detail == Detail.Low)
            return new Soup().Box(Vector3.Zero, new Vector3(11, 11, 50), 0, body);
        var band = new Paint(0xE0B050, Finish.Brass);
        // The wall has a point at y = 12 although it runs straight on there, because paint is
        // chosen per strip between two points: strips 0 and 1 are body, 2 and 3 the band, and the
        // rest steel. Adding or removing a point shifts these numbers. The radius must stay above
        // 2.5, or the shoulder would fall inside the cap.
        Soup soup = new Soup().Lathe(
            [
                new(radius - .4f, -25),
                new(radius, -24.5f),
                new(radius, 12),
                new(radius, 24),
                new(radius - .5f, 24.4f),
                new(2, 24.4f),
                new(2, 25.2f),
                new(0, 25.2f),
            ],
            sides,
            i =>
                i is 2 or 3 ? band
                : i >= 4 ? Paint.Steel
                : body
        );
        // The turn takes +y to +z, so the cap at y = 25.2 ends up at the front.
        return soup.Moved(Matrix4x4.CreateRotationX(MathF.PI / 2));
    }
}
