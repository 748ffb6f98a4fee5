/*
 * Builds the canopy, the cockpit opening and the tail as separate meshes fitted to a body's shell.
 * Canopy and Cockpit both come from Dome, which shapes a bubble from the design's numbers and the
 * shell's top line. Tail asks LampPlace where the lamp's middle is and lays out the lamps round
 * it, so the glow and the mesh stay together. Nothing is kept between calls.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>What sits on the shell: canopy or cab, tail lamps and pipes. Millimetres.</summary>
internal static class BodyParts
{
    public static Soup Canopy(BodyDesign design, BodyShell shell, Detail detail) => Dome(design, shell, detail, 1, 1, Paint.Canopy);

    /// <summary>The dark opening that is seen when the canopy is off.</summary>
    public static Soup Cockpit(BodyDesign design, BodyShell shell, Detail detail) => Dome(design, shell, detail, .85f, .68f, Paint.Black);

    /// <summary>
    /// design.Canopy holds, in order: both ends along z, half the width, the height, where along
    /// the length the top lies (0 to 1), and optionally a shift in x and a fixed base height in
    /// place of the shell's top. Size scales length and width, rise the height.
    /// </summary>
    private static Soup Dome(BodyDesign design, BodyShell shell, Detail detail, float size, float rise, Paint paint)
    {
        var soup = new Soup();
        // A body without a canopy gives an empty soup, not null.
        if (design.Canopy is not { } c)
            return soup;
        float half = c[2] * size,
            high = c[3] * rise,
            peak = c[4],
            x = c.Length > 5 ? c[5] : 0;
        // The ends shrink about their middle, so the cockpit stays centred under the canopy: -20
        // and 10 at a size of .85 become -17.75 and 7.75.
        float middle = (c[0] + c[1]) / 2,
            from = middle + (c[0] - middle) * size,
            to = middle + (c[1] - middle) * size;
        int rows = detail == Detail.High ? 12 : 8,
            strips = detail == Detail.High ? 10 : 8;
        Vector3 P(int row, int k)
        {
            float t = (float)row / rows;
            float z = from + (to - from) * t;
            // Rises from 0 to 1 at the peak and falls again, each on a quarter sine: with a peak
            // of .4 both t = .2 and t = .7 give .71. The peak must be above 0, or the first row
            // divides 0 by 0. The floor keeps the ends from shrinking to a single point.
            float s = MathF.Max(.0001f, MathF.Sin(MathF.PI / 2 * (t <= peak ? t / peak : (1 - t) / (1 - peak))));
            float a = MathF.PI * k / strips;
            (float sin, float cos) = MathF.SinCos(a);
            // The sign is taken out and put back because a fractional power of a negative number
            // is NaN. Exponents below 1 make the outline fuller than an ellipse.
            float across = MathF.Sign(cos) * MathF.Pow(MathF.Abs(cos), .75f) * half * MathF.Pow(s, .55f);
            // The sine of the rounded pi comes out slightly below 0 at the last strip, which would
            // make this power NaN without the Max.
            float up = MathF.Pow(MathF.Max(0, sin), .8f) * high * MathF.Pow(s, .8f);
            // The rim starts 1.8 below the surface, so that no gap shows between dome and shell.
            return new Vector3(x + across, (c.Length > 6 ? c[6] : shell.TopAt(z)) - 1.8f + up, z);
        }
        for (int r = 0; r < rows; r++)
        for (int k = 0; k < strips; k++)
            soup.Quad(P(r, k), P(r, k + 1), P(r + 1, k + 1), P(r + 1, k), k == 0 || k == strips - 1 ? Paint.Black : paint);
        // Turns all faces away from a point inside the shell, so the order of corners above does
        // not matter.
        return soup.FaceAwayFrom(new Vector3(x, shell.TopAt((from + to) / 2) - 12, (from + to) / 2), 0);
    }

    /// <summary>The middle of the right tail lamp, which glows while the power is on; a jet has one lamp for both sides.</summary>
    public static Vector3 LampPlace(BodyDesign design, BodyShell shell)
    {
        Vector3[] section = shell.Section(-67);
        float low = section[10].Y,
            deck = shell.DeckAt(-67),
            width = section[9].X,
            y = (deck + low) / 2;
        // Offsets are taken inwards from the shell's widest point, or down from the deck, so lamps
        // follow the body's shape. With a width of 42 an upright lamp is at 37.5.
        return design.Tail switch
        {
            "jet" => new(0, (shell.TopAt(-67) + low) / 2, -71),
            "upright" => new(width - 4.5f, y + 2.5f, -69),
            "line" => new(width - 9, deck - 3.2f, -69),
            "pairs" => new(width - 10, y + 1, -69),
            "slits" => new(width - 9.6f, y + 1, -69),
            "bar" => new(width - 9, deck - 5, -69),
            _ => throw new InvalidDataException($"{design.Name}: unknown tail '{design.Tail}'"),
        };
    }

    /// <summary>Dark tail with pipes and lamps: what the player sees nearly all the time.</summary>
    public static Soup Tail(BodyDesign design, BodyShell shell, Detail detail)
    {
        var soup = new Soup();
        float low = shell.Section(-67)[10].Y;
        // This throws for an unknown tail, which is why the switch below needs no default.
        Vector3 lamp = LampPlace(design, shell);
        int sides = detail == Detail.High ? 14 : 8;
        // Lamps reach from -66.3 to -68.5: sunk .7 into the tail's end at -67, with the rest
        // standing out.
        void Lamp(float x, float y, float w, float h) =>
            soup.Box(new Vector3(x, y, -67.4f), new Vector3(w, h, 2.2f), detail == Detail.High ? .5f : 0, Paint.TailLamp);
        void Disc(float x, float y, float r, Paint paint, float length) =>
            soup.Rod(new Vector3(x, y, -66.6f), new Vector3(x, y, -66.6f - length), r, detail == Detail.High ? r * .12f : 0, sides, paint);
        switch (design.Tail)
        {
            case "jet":
                // Each smaller disc is longer than the one round it, so it shows in front and the
                // larger one remains as a ring.
                Disc(0, lamp.Y, 5.6f, Paint.Steel, 3.2f);
                Disc(0, lamp.Y, 4.2f, Paint.Black, 3.4f);
                Disc(0, lamp.Y, 3.3f, Paint.TailLamp, 3.7f);
                // Returns early: a jet has no exhaust pipes.
                return soup;
            case "upright":
                foreach (int s in new[] { -1, 1 })
                    Lamp(s * lamp.X, lamp.Y, 3.6f, 9);
                break;
            case "line":
                // One strip across both lamp places and 5 beyond each: a lamp at 33 makes it 76
                // wide.
                Lamp(0, lamp.Y, 2 * lamp.X + 10, 1.8f);
                break;
            case "pairs":
                foreach (int s in new[] { -1, 1 })
                {
                    Disc(s * (lamp.X + 3.5f), lamp.Y, 2.9f, Paint.TailLamp, 1.6f);
                    Disc(s * (lamp.X - 3.5f), lamp.Y, 2.9f, Paint.TailLamp, 1.6f);
                }
                break;
            case "slits":
                foreach (int s in new[] { -1, 1 })
                    for (int i = -1; i <= 1; i++)
                        Lamp(s * (lamp.X - 3.6f * i), lamp.Y, 2.1f, 6.5f);
                break;
            case "bar":
                foreach (int s in new[] { -1, 1 })
                    Lamp(s * lamp.X, lamp.Y, 13, 3);
                break;
        }
        foreach (int s in new[] { -1, 1 })
        {
            // The black disc is .15 longer than the steel one, so it reads as the pipe's opening.
            Disc(s * 5.4f, low + 1.6f, 3.1f, Paint.Steel, 4);
            Disc(s * 5.4f, low + 1.6f, 2.1f, Paint.Black, 4.15f);
        }
        return soup;
    }
}
