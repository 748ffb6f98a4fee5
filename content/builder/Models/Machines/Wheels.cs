/*
 * Builds the meshes of wheels and tyres from their looks at two levels of detail. Wheel and Tyre
 * both work around an upright axle: y runs along it, a lathe profile lists pairs of radius and y,
 * and boxes or cylinders are placed out along z and then turned about y. Only the last step,
 * Moved(Outwards), lays the finished soup on its side, so a new return path needs it too. The two
 * methods share the radius Rim, where tyre and wheel meet.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>Looks of a wheel model; see parts.json.</summary>
public sealed record WheelLook
{
    public int Model { get; init; }

    /// <summary>spokes, dish, fins, reel, y or turned.</summary>
    public required string Style { get; init; }
    /// <summary>
    /// How often the spoke, fin or hole of a style repeats around the axle, evenly spread. Left at
    /// 0, the loops add nothing and only the lathed shapes remain.
    /// </summary>
    public int Count { get; init; }
    /// <summary>
    /// Six hex digits without "#", since Convert.ToUInt32 with base 16 throws on that sign.
    /// </summary>
    public required string Colour { get; init; }
    /// <summary>
    /// Measured along the axle. The default gives edges at -5.2 and 5.2, just inside the tyre's
    /// -5.4 and 5.4.
    /// </summary>
    public float Width { get; init; } = 10.4f;
    public string? Laser { get; init; }
}

public sealed record TyreLook
{
    public int Model { get; init; }

    /// <summary>slick, grooves, blocks or foam.</summary>
    public required string Tread { get; init; }
    public string Colour { get; init; } = "1C1C1E";

    /// <summary>Gum, Sponge or Spike: what the running sound is made of.</summary>
    public string Material { get; init; } = "Gum";
    /// <summary>
    /// Null means no ring; otherwise hex digits like Colour.
    /// </summary>
    public string? Stripe { get; init; }
}

/// <summary>
/// Wheels and tyres of the left side, their outside towards negative x; the right side is mirrored when a machine
/// is put together. Millimetres around the axle.
/// </summary>
internal static class Wheels
{
    /// <summary>
    /// Outer radius of the wheel and inner radius of the tyre. A separate value for either would
    /// open a gap or push one into the other.
    /// </summary>
    private const float Rim = 9.2f;
    private const int RIBS = 5;

    /// <summary>The y axis of the lathe laid outwards.</summary>
    private static readonly Matrix4x4 Outwards = Matrix4x4.CreateRotationZ(MathF.PI / 2);

    /// <summary>
    /// Lathes the rim, then adds what the style asks for and last the hub. At low detail the style
    /// decides only the finish, and Count has no effect, because that branch returns before the
    /// switch.
    /// </summary>
    public static Soup Wheel(WheelLook look, Detail detail)
    {
        bool high = detail == Detail.High;
        int sides = high ? 28 : 14;
        var paint = new Paint(Convert.ToUInt32(look.Colour, 16), look.Style == "turned" ? Finish.Steel : Finish.Rim);
        var soup = new Soup();
        // The face is the level to which the styles are built, 2.4 inside the outer edge: a width
        // of 10.4 gives half 5.2 and face 2.8.
        float half = look.Width / 2,
            face = half - 2.4f;
        // The first point is repeated at the end, which closes the profile into a solid ring
        // between the radii 7.5 and 9.2.
        soup.Lathe(
            [
                new(Rim, -half),
                new(Rim, half - .5f),
                new(Rim - .5f, half),
                new(7.9f, half),
                new(7.5f, face - .6f),
                new(7.5f, -half),
                new(Rim, -half),
            ],
            sides,
            paint
        );
        // The low model starts again with an empty soup, so the ring made above is dropped and not
        // drawn twice.
        if (!high)
        {
            // In a race wheels turn: a plain dish in a darker colour reads as spinning spokes.
            soup = new Soup().Lathe(
                [new(0, -half), new(7.5f, -half), new(Rim, -half), new(Rim, half), new(7.7f, half), new(7.5f, face - 1)],
                sides,
                i =>
                    i == 0 ? Paint.Black with { Finish = Finish.Foam } // seen from below it would mirror the sky
                    : i == 1 ? paint with { Finish = Finish.Foam }
                    : i < 5 ? paint
                    : paint with { Rgb = Brush.Mix(0, paint.Rgb, .42f) }
            );
            return soup.Cylinder(new Vector3(0, face - 1.2f, 0), 2.2f, half - face + .6f, bevel: 0, 6, Paint.Steel).Moved(Outwards);
        }
        // Behind the spokes it is dark, so that the chassis doesn't show through.
        soup.Lathe([new(7.6f, -half + 1), new(7.6f, -half + 1.6f)], sides, Paint.Black);
        // Ribs on the inside: who switches a machine on looks at its underside, and sees by them that the wheels turn.
        for (int i = 0; i < RIBS; i++)
            soup.Add(
                new Soup().Box(new Vector3(0, -half + .7f, 4.9f), new Vector3(1.8f, .9f, 5.6f), 0, paint),
                Matrix4x4.CreateRotationY(i * MathF.Tau / RIBS)
            );
        switch (look.Style)
        {
            case "spokes" or "y":
                // Spokes are centred 5 from the axle and 6.2 long, so they run from 1.9 to 8.1.
                // Their ends thus sink into the hub, radius 2.5, and the ring, which begins at
                // 7.5, and no gap shows.
                for (int i = 0; i < look.Count; i++)
                {
                    var turn = Matrix4x4.CreateRotationY(i * MathF.Tau / look.Count);
                    if (look.Style == "spokes")
                        soup.Add(new Soup().Box(new Vector3(0, face - .9f, 5), new Vector3(2, 1.9f, 6.2f), high ? .35f : 0, paint), turn);
                    else
                    {
                        // The stem of the Y, from 1.7 to 5.1 out from the axle.
                        soup.Add(
                            new Soup().Box(new Vector3(0, face - .9f, 3.4f), new Vector3(1.7f, 1.7f, 3.4f), high ? .3f : 0, paint),
                            turn
                        );
                        // The two arms. The matrices apply from left to right: tilt by .72 (about
                        // 41 degrees) to either side, move 4.5 outwards to the end of the stem,
                        // then turn with the stem. With the move before the tilt, the arms would
                        // swing around the axle instead of around the fork.
                        foreach (int s in new[] { -1, 1 })
                            soup.Add(
                                new Soup().Box(new Vector3(0, face - .9f, 1.9f), new Vector3(1.4f, 1.5f, 4.2f), high ? .3f : 0, paint),
                                Matrix4x4.CreateRotationY(s * .72f) * Matrix4x4.CreateTranslation(0, 0, 4.5f) * turn
                            );
                    }
                }
                break;
            case "dish":
                soup.Lathe(
                    [new(7.7f, face - 3), new(7.7f, face - .8f), new(5.6f, face + .4f), new(3, face + .7f), new(0, face + .7f)],
                    sides,
                    paint
                );
                // The holes are black discs that rise slightly above the dish; nothing is cut out
                // of it.
                for (int i = 0; i < look.Count && high; i++)
                    soup.Add(
                        new Soup().Cylinder(new Vector3(0, face + .2f, 5), .75f, .45f, bevel: 0, 8, Paint.Black),
                        Matrix4x4.CreateRotationY(i * MathF.Tau / look.Count)
                    );
                break;
            case "fins":
                // The tilt of .35 (about 20 degrees) is about z, the direction in which the fin
                // still points, so it must come before the turn about y.
                for (int i = 0; i < look.Count; i++)
                    soup.Add(
                        new Soup().Box(new Vector3(0, face - 1.1f, 5), new Vector3(.9f, 2.6f, 6.4f), high ? .25f : 0, paint),
                        Matrix4x4.CreateRotationZ(.35f) * Matrix4x4.CreateRotationY(i * MathF.Tau / look.Count)
                    );
                break;
            case "reel":
                // A flat disc 1.2 below the face. The black holes end at face - 1, which puts them
                // .2 above it and keeps the surfaces from flickering through each other.
                soup.Lathe([new(7.7f, face - 2.4f), new(7.7f, face - 1.2f), new(2, face - 1.2f), new(0, face - 1.2f)], sides, paint);
                for (int i = 0; i < look.Count; i++)
                    soup.Add(
                        new Soup().Cylinder(new Vector3(0, face - 1.3f, 4.9f), 1.7f, .3f, bevel: 0, high ? 12 : 6, Paint.Black),
                        Matrix4x4.CreateRotationY(i * MathF.Tau / look.Count)
                    );
                break;
            case "turned":
                // The profile leaves a sunken ring between the radii 4.2 and 6.2. The black dots
                // at 5.2 with radius .85 cover 4.35 to 6.05 and so stay inside it.
                soup.Lathe(
                    [
                        new(7.7f, face - 2),
                        new(7.7f, face - .2f),
                        new(6.6f, face + .2f),
                        new(6.2f, face - .6f),
                        new(4.2f, face - .6f),
                        new(3.8f, face + .1f),
                        new(0, face + .1f),
                    ],
                    sides,
                    paint
                );
                for (int i = 0; i < look.Count; i++)
                    soup.Add(
                        new Soup().Cylinder(new Vector3(0, face - .7f, 5.2f), .85f, .25f, bevel: 0, high ? 10 : 5, Paint.Black),
                        Matrix4x4.CreateRotationY(i * MathF.Tau / look.Count)
                    );
                break;
            default:
                // Stops the build on a misspelt style; the low model doesn't come this far and so
                // doesn't notice one.
                throw new InvalidDataException($"wheel {look.Model}: unknown style '{look.Style}'");
        }
        // The hub ends at -half + Width - 1.4, that is half - 1.4, which is where the steel nut on
        // the next line begins.
        soup.Cylinder(new Vector3(0, -half, 0), 2.5f, look.Width - 1.4f, high ? .4f : 0, high ? 14 : 8, paint);
        soup.Cylinder(new Vector3(0, half - 1.4f, 0), 1.5f, 1.5f, high ? .25f : 0, 6, Paint.Steel);
        return soup.Moved(Outwards);
    }

    /// <summary>
    /// Tyres of all sizes stand on the same ground, so their outside differs less than their names say.
    /// </summary>
    public static float OuterRadius(float size) => 13.5f + (size / 2 - 13) * .3f;

    /// <summary>
    /// Lathes a closed cross-section from Rim to the outer radius and, for blocks, sets boxes on
    /// it. A size of 26 gives the radius 13.5, and 30 gives only 14.1.
    /// </summary>
    public static Soup Tyre(TyreLook look, float size, Detail detail)
    {
        bool high = detail == Detail.High;
        float r = OuterRadius(size),
            half = 5.4f;
        int sides = high ? 36 : 16;
        Finish finish =
            look.Tread == "foam" ? Finish.Foam
            : look.Tread == "slick" ? Finish.Rubber
            : Finish.Tyre;
        var paint = new Paint(Convert.ToUInt32(look.Colour, 16), finish);
        // Without a stripe the ring gets the tyre's own paint, so the lathe below needs no second
        // case.
        Paint stripe = look.Stripe == null ? paint : new Paint(Convert.ToUInt32(look.Stripe, 16), Finish.Rubber);
        // For blocks this is the ground between them, 1.2 below the running surface.
        float tread = look.Tread == "blocks" ? r - 1.2f : r;
        // The arm for low detail has to stand first, or a low tyre with grooves would get the full
        // profile. The last arm serves slick, foam and blocks alike, which differ only in finish
        // and in the value of tread.
        Vector2[] profile = look.Tread switch
        {
            _ when !high =>
            [
                new(Rim, -half),
                new(tread - 1.2f, -half),
                new(tread, -half + 1.3f),
                new(tread, half - 1.3f),
                new(tread - 1.2f, half),
                new(Rim, half),
                new(Rim, -half),
            ],
            "grooves" =>
            [
                new(Rim, -half),
                new(11.3f, -half),
                new(r - 1.1f, -half + .3f),
                new(r - .3f, -half + .9f),
                new(r, -half + 1.8f),
                new(r, -2.1f),
                new(r - .8f, -1.9f),
                new(r - .8f, -1.2f),
                new(r, -1),
                new(r, 1),
                new(r - .8f, 1.2f),
                new(r - .8f, 1.9f),
                new(r, 2.1f),
                new(r, half - 1.8f),
                new(r - .3f, half - .9f),
                new(r - 1.1f, half - .3f),
                new(11.3f, half),
                new(Rim, half),
                new(Rim, -half),
            ],
            _ =>
            [
                new(Rim, -half),
                new(11.3f, -half),
                new(tread - 1.1f, -half + .3f),
                new(tread - .3f, -half + .9f),
                new(tread, -half + 1.8f),
                new(tread, half - 1.8f),
                new(tread - .3f, half - .9f),
                new(tread - 1.1f, half - .3f),
                new(11.3f, half),
                new(Rim, half),
                new(Rim, -half),
            ],
        };
        // The outer flank can carry a coloured ring.
        int flank = profile.Length - 3;
        // Stretch i joins point i to point i + 1. Low has 7 points, so stretch 4 is the whole
        // flank from the shoulder down to Rim. The high profiles have one more point at 11.3, and
        // one stretch earlier is taken, which leaves the part next to the rim plain. A profile
        // with other points at its end needs this index checked.
        Soup soup = new Soup().Lathe(profile, sides, i => i == flank - (high ? 1 : 0) ? stripe : paint);
        // Each block is centred .8 below the radius and 1.7 high, so it is rooted in the ground
        // and reaches .05 above r. Low detail has fewer but wider blocks.
        if (look.Tread == "blocks")
            for (int i = 0; i < (high ? 18 : 12); i++)
                soup.Add(
                    new Soup().Box(new Vector3(0, 0, r - .8f), new Vector3(high ? 3.1f : 4, 2 * half - 1.2f, 1.7f), high ? .35f : 0, paint),
                    Matrix4x4.CreateRotationY(i * MathF.Tau / (high ? 18 : 12))
                );
        return soup.Moved(Outwards);
    }
}
