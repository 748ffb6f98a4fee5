/*
 * Builds the mesh of a roller plate and holds the points where rollers and dampers sit on it. Make
 * takes the paint from Kind and the shape from Place, then adds sheet, screws, holes and trim to
 * one soup through small local functions. Front and rear sheets are drawn as a right half and
 * completed by Both, while the side plate consists of two separate pads. The outlines and the
 * fixed points share one set of coordinates, so a change to one must be checked against the other.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

public sealed record PlateLook
{
    public int Model { get; init; }

    /// <summary>front, side or rear.</summary>
    public required string Place { get; init; }

    /// <summary>fibre, carbon, steel, bracket or skid.</summary>
    public required string Kind { get; init; }
}

/// <summary>The plates that carry rollers, posts and dampers. Millimetres around their own locator.</summary>
internal static class Plates
{
    public const float Thickness = 1.8f;

    // Places on the right side, seen from the plate's own locator; the left ones are mirrored.
    /// <summary>Front: a roller on the plate, one under it with the post's foot, and a damper before the nose.</summary>
    public static readonly Vector3 FrontTop = new(43.7f, 4.7f, 11.7f),
        FrontBottom = new(43.7f, -3.5f, 11.7f),
        FrontDamper = new(29, .9f, 14.6f);

    /// <summary>Rear: on the pole, on the plate, under it, and a damper behind the tail.</summary>
    public static readonly Vector3 RearTop = new(44, 18.7f, -10),
        RearMiddle = new(44, 4.7f, -10),
        RearBottom = new(44, -.5f, -10),
        RearDamper = new(28, .9f, -14.8f);

    /// <summary>Side: both rollers under the plate, one behind the other, since most bodies reach down to it.</summary>
    public static readonly Vector3 SideTop = new(43.7f, -3.2f, -9.5f),
        SideBottom = new(43.7f, -3.2f, 9.5f),
        SideDamper = new(38.2f, .9f, 0);

    public static Soup Make(PlateLook look, Detail detail)
    {
        bool high = detail == Detail.High;
        // "fibre" and unknown kinds fall through to Paint.Plate without an error, whereas an
        // unknown Place throws further down.
        Paint paint = look.Kind switch
        {
            "carbon" => new Paint(0x15171B, Finish.Pearl),
            "steel" => new Paint(0xC9CFD6, Finish.Steel),
            "skid" => new Paint(0x3A4654, Finish.Plate),
            "bracket" => new Paint(0x2F343C, Finish.Plate),
            _ => Paint.Plate,
        };
        var soup = new Soup();
        float bevel = high ? .3f : 0;
        // Sheets grow upwards from the height they are placed at. Starting at -.9 puts the locator
        // in the middle of the thickness, with the upper face at y = .9, which the code below
        // writes as -under.
        float under = -Thickness / 2;
        void Flat(Vector2[] half, float y) => soup.AddAt(new Soup().Plate(Both(half), Thickness, bevel, paint), new Vector3(0, y, 0));
        // Nothing is cut out: a hole is a thin black disc that starts .05 inside the sheet and
        // ends .1 above it, so it does not flicker against the upper face.
        void Hole(float x, float z, float r = 1.1f)
        {
            if (!high)
                return;
            // A hole on the centre line is drawn once, since its mirror image would fall on the
            // same spot. The front list with x = 0, 10, 20 and 30 thus gives seven discs.
            foreach (int s in x == 0 ? [1] : new[] { -1, 1 })
                soup.Cylinder(new Vector3(s * x, -under - .05f, z), r, .15f, bevel: 0, 8, Paint.Black);
        }
        // Draws a mirrored pair of six-sided heads that stand .8 above the sheet. There is no case
        // for x = 0 as in Hole, so x should stay off the centre line.
        void Screw(float x, float z)
        {
            if (high)
                foreach (int s in new[] { -1, 1 })
                    soup.Cylinder(new Vector3(s * x, -under, z), 1.5f, .8f, .25f, 6, Paint.Steel);
        }
        switch (look.Place)
        {
            case "front":
                // The outline starts on the centre line at the front edge, runs out around the tip
                // and comes back to the centre line behind. Both needs that order. The tip must
                // keep material around x = 43.7, z = 11.7, where FrontTop and FrontBottom place
                // the rollers; at that x the steel sheet reaches from about z = 7.1 to 15.3.
                Flat(
                    look.Kind == "steel"
                        ?
                        [
                            new(0, 6),
                            new(14, 6.6f),
                            new(20, 10),
                            new(23, 18.6f),
                            new(34, 19.4f),
                            new(38, 15.8f),
                            new(47, 15),
                            new(48.6f, 11),
                            new(46, 7.6f),
                            new(38, 6),
                            new(27, 2),
                            new(17, -1),
                            new(12, -8),
                            new(0, -8),
                        ]
                        :
                        [
                            new(0, 8.6f),
                            new(15, 8.6f),
                            new(20, 12),
                            new(23, 19),
                            new(34, 20),
                            new(38, 16.4f),
                            new(47, 15.4f),
                            new(48.6f, 11),
                            new(46, 7),
                            new(37, 5.4f),
                            new(26, 0),
                            new(16, -3),
                            new(11, -9),
                            new(0, -9),
                        ],
                    under
                );
                // A bent bar over the steel plate: its ends rest at y = 1, where the radius of 1.3
                // sinks them into the sheet, and its middle runs at y = 4.6.
                if (look.Kind == "steel")
                    soup.Tube(
                        [new(-21, 1, 8.6f), new(-18, 4.6f, 10), new(18, 4.6f, 10), new(21, 1, 8.6f)],
                        1.3f,
                        high ? 10 : 6,
                        Paint.Steel
                    );
                foreach ((float x, float z) in new[] { (0f, 3f), (10f, 4f), (20f, 5.2f), (30f, 7.6f) })
                    Hole(x, z);
                Screw(7, -5);
                break;
            case "rear":
                Flat(
                    [
                        new(0, -7),
                        new(16, -7.5f),
                        new(19, -11),
                        new(22, -19),
                        new(33, -20),
                        new(38, -15.2f),
                        new(47, -13.6f),
                        new(48.8f, -9.6f),
                        new(46, -5.6f),
                        new(37, -4),
                        new(26, 0),
                        new(15, 3),
                        new(11, 8),
                        new(0, 8),
                    ],
                    under
                );
                foreach ((float x, float z) in new[] { (0f, -2f), (10f, -2.6f), (20f, -4f), (30f, -6.4f) })
                    Hole(x, z);
                Screw(7, 4);
                // The poles take x, z and height from RearTop and so follow it when it moves. They
                // rise from -.9 to 21.2, which is 2.5 above RearTop, while a roller centred there
                // reaches 2.2 above it.
                foreach (int s in new[] { -1, 1 })
                    soup.Cylinder(new Vector3(s * RearTop.X, under, RearTop.Z), 1.25f, RearTop.Y + 3.4f, bevel: 0, 8, Paint.Steel);
                break;
            case "side":
                // The pads start at x = 25 and do not touch the centre line. Both would join them
                // into one sheet across the machine, so they are mirrored through s and added
                // separately. Mirroring reverses the direction of the outline, so Plate is handed
                // outlines that run either way round.
                foreach (int s in new[] { -1, 1 })
                {
                    Vector2[] pad =
                    [
                        new(25, -15),
                        new(38, -15),
                        new(46.5f, -7),
                        new(47.6f, 9),
                        new(45, 12.6f),
                        new(40, 13),
                        new(33, 15),
                        new(25, 15),
                    ];
                    soup.AddAt(
                        new Soup().Plate([.. pad.Select(p => new Vector2(p.X * s, p.Y))], Thickness, bevel, paint),
                        new Vector3(0, under, 0)
                    );
                }
                Screw(29, -9);
                Screw(29, 9);
                break;
            default:
                throw new InvalidDataException($"plate {look.Model}: unknown place '{look.Place}'");
        }
        // The stripes are .12 thick and centred .05 above the upper face, so their lower side is
        // buried by .01 and their top stands clear of the sheet. At the rear z is negative because
        // that plate reaches backwards.
        if (look.Kind == "carbon" && high)
            // Woven stripes catch the light crosswise.
            foreach (int s in new[] { -1, 1 })
                soup.Box(
                    new Vector3(s * 22, -under + .05f, look.Place == "rear" ? -3.6f : 4.4f),
                    new Vector3(13, .12f, 1.1f),
                    0,
                    new Paint(0x8A929C, Finish.Metallic)
                );
        // Unlike the carbon stripes, this block is drawn at low detail too, just without its
        // bevel.
        if (look.Kind == "skid")
            soup.Box(
                new Vector3(0, under - 1, look.Place == "rear" ? -3 : 3),
                new Vector3(30, 1.6f, 7),
                high ? .5f : 0,
                new Paint(0xE8B23A, Finish.Plain)
            );
        return soup;
    }

    /// <summary>The right half of an outline with its mirror image.</summary>
    private static Vector2[] Both(Vector2[] half)
    {
        // Keeps the right half and walks back through it with x negated, so the loop closes at its
        // first point. Points at x = 0 are not copied, as they would be doubled: the 14 front
        // points, two of them on the centre line, become 26. The half must begin and end at x = 0.
        var all = new List<Vector2>(half);
        for (int i = half.Length - 1; i >= 0; i--)
            if (half[i].X > 0)
                all.Add(half[i] with { X = -half[i].X });
        return [.. all];
    }
}
