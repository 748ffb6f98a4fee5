using System.Numerics;

namespace Tavrin.Content.Models;

public sealed record ChassisLook
{
    public int Model { get; init; }

    /// <summary>keel, truss, sled or trio.</summary>
    public required string Kind { get; init; }

    /// <summary>Number of the chassis type, which decides the layout of motor and cells.</summary>
    public int Type { get; init; }
    public string Colour { get; init; } = "2B2F36";
    public string Accent { get; init; } = "F3E23A";
}

/// <summary>
/// The four chassis. All share the places of wheels, plates and body; motor, gears and cells lie behind, in the
/// middle or in front. A trio is only the middle: nose and tail are pieces of their own. Millimetres, on the ground between the axles.
/// </summary>
internal sealed class Chassis
{
    private readonly Detail m_detail;
    private readonly Paint m_paint,
        m_accent;

    public Soup Frame { get; } = new();
    public Vector3 Motor { get; }

    /// <summary>Middle of the cells; they lie to both sides of it.</summary>
    public Vector3 Cells { get; }
    public Vector3 Gear { get; }

    public Chassis(ChassisLook look, Detail detail)
    {
        m_detail = detail;
        m_paint = new Paint(Convert.ToUInt32(look.Colour, 16), Finish.Chassis);
        m_accent = new Paint(Convert.ToUInt32(look.Accent, 16), Finish.Gear);
        (Motor, Gear, Cells) = look.Kind switch
        {
            "keel" => (new Vector3(0, 15, -46), new Vector3(15, 12, -34), new Vector3(0, 13, 4)),
            "truss" or "trio" => (new Vector3(0, 15, 0), new Vector3(15, 12, -24), new Vector3(0, 12, 0)),
            "sled" => (new Vector3(0, 13.8f, 30), new Vector3(15, 12, 24), new Vector3(0, 13, -8)),
            _ => throw new InvalidDataException($"chassis {look.Model}: unknown kind '{look.Kind}'"),
        };
        switch (look.Kind)
        {
            case "keel":
                Keel();
                break;
            case "truss":
                Truss();
                break;
            case "trio":
                Middle();
                break;
            default:
                Sled();
                break;
        }
        if (look.Kind != "trio")
            Ends();
        Gears();
    }

    private float Chamfer => m_detail == Detail.High ? .7f : 0;

    private void Box(float x, float y, float z, float w, float h, float d, Paint? paint = null) =>
        Frame.Box(new Vector3(x, y, z), new Vector3(w, h, d), Chamfer, paint ?? m_paint);

    private void Pair(float x, float y, float z, float w, float h, float d, Paint? paint = null)
    {
        Box(x, y, z, w, h, d, paint);
        Box(-x, y, z, w, h, d, paint);
    }

    private void Floor(Vector2[] right, float y, float thickness)
    {
        Vector2[] outline = [.. right, .. right.Reverse().Select(p => new Vector2(-p.X, p.Y))];
        Frame.AddAt(new Soup().Plate(outline, thickness, m_detail == Detail.High ? .5f : 0, m_paint), new Vector3(0, y, 0));
        Underside(y);
    }

    /// <summary>What the hand sees that turns the machine over to switch it on: cells between ribs, the motor's lid, screws.</summary>
    private void Underside(float floor)
    {
        Paint rib = new(0x5C6674, Finish.Chassis),
            cell = new(0x4D9BFF, Finish.Plain);
        if (m_detail == Detail.Low)
            Pair(8.2f, floor - .1f, Cells.Z, 9.4f, .6f, 48, cell);
        else
            foreach (int s in new[] { -1, 1 })
            {
                Frame.Rod(
                    new Vector3(s * 8.2f, floor + 6.1f, Cells.Z - 24),
                    new Vector3(s * 8.2f, floor + 6.1f, Cells.Z + 12),
                    7,
                    .5f,
                    20,
                    cell
                );
                Frame.Rod(
                    new Vector3(s * 8.2f, floor + 6.1f, Cells.Z + 12),
                    new Vector3(s * 8.2f, floor + 6.1f, Cells.Z + 24),
                    7,
                    .5f,
                    20,
                    Paint.Brass
                );
            }
        Pair(14.2f, floor - .5f, Cells.Z, 1.4f, 1.4f, 52, rib);
        Box(0, floor - .5f, Cells.Z, 4, 1.4f, 52, rib);
        for (int i = -2; i <= 2; i++)
            Box(0, floor - .5f, Cells.Z + i * 12.4f, 29, 1.4f, 2.4f, rib);
        if (Math.Abs(Motor.Z - Cells.Z) > 20)
        {
            int side = Math.Sign(Motor.Z - Cells.Z);
            for (int i = 0; i < 3; i++)
                Box(0, floor - .3f, Cells.Z + side * (32 + 4.6f * i), 20, 1, 2.6f, m_accent);
        }
        if (m_detail == Detail.Low)
            return;
        foreach (float z in new[] { -24.8f, 24.8f })
        foreach (int s in new[] { -1, 1 })
            Frame.Rod(
                new Vector3(s * 14.2f, floor - 1.6f, Cells.Z + z),
                new Vector3(s * 14.2f, floor, Cells.Z + z),
                1.5f,
                bevel: 0,
                8,
                Paint.Steel
            );
    }

    /// <summary>A tray with a waist, motor behind.</summary>
    private void Keel()
    {
        Floor(
            [new(11, 55), new(16, 50), new(17, 28), new(16, -24), new(13, -31), new(14, -38), new(17, -43), new(17, -54), new(12, -58)],
            3.6f,
            1.8f
        );
        Pair(16.3f, 9, 3, 1.6f, 9.5f, 50);
        Pair(12.8f, 8.5f, -33, 1.6f, 8, 12);
        Box(0, 8, 29.5f, 31, 8, 1.6f);
        Box(0, 8, -22.5f, 31, 8, 1.6f);
        // Side wings with ribs carry the side plates.
        Pair(22.5f, 5.2f, 0, 13, 1.8f, 26);
        for (int i = -1; i <= 1; i++)
            Pair(22.5f, 7.2f, i * 11, 11, 3, 1.4f);
        Pair(15.4f, 12, -47, 1.6f, 12, 14);
        Frame.Rod(new Vector3(-13.2f, 6.5f, -30), new Vector3(-13.2f, 6.5f, 33), .9f, bevel: 0, 6, Paint.Steel);
    }

    /// <summary>Two rails and nine cross bars, motor in the middle.</summary>
    private void Truss()
    {
        Pair(20.5f, 7, 0, 3, 6, 62);
        Pair(8.6f, 6, 0, 1.8f, 4, 104);
        for (int i = 0; i < 9; i++)
        {
            float z = (i - 4) * 12.4f;
            Box(0, 4.6f, z, MathF.Abs(z) > 34 ? 26 : 44, 2, 3.2f);
        }
        foreach (int s in new[] { -1, 1 })
        foreach (int t in new[] { -1, 1 })
            Frame.Rod(new Vector3(s * 20, 6.4f, t * 30), new Vector3(s * 9, 6.2f, t * 50), 1.3f, bevel: 0, 6, m_paint);
        Pair(26, 5.4f, 0, 9, 1.8f, 28);
        Box(0, 7.5f, 9.8f, 24, 5, 1.6f);
        Box(0, 7.5f, -9.8f, 24, 5, 1.6f);
        if (m_detail == Detail.Low)
            return;
        // What shows from below: the motor in its cradle, ribs, screws.
        Frame.Rod(new Vector3(-7.4f, 10, 0), new Vector3(7.4f, 10, 0), 5.8f, .6f, 20, new Paint(0xB9C0C8, Finish.Motor));
        Pair(5.6f, 6.6f, 0, 1.2f, 5, 9, m_accent);
        for (int i = -1; i <= 1; i++)
            Pair(26, 4.2f, i * 9, 8, 1.2f, 1.6f, m_accent);
        foreach (float z in new[] { -24.8f, 0, 24.8f })
        foreach (int s in new[] { -1, 1 })
            Frame.Rod(new Vector3(s * 20.5f, 2.9f, z), new Vector3(s * 20.5f, 4, z), 1.4f, bevel: 0, 8, Paint.Steel);
    }

    /// <summary>A short strong box round motor and cells, with a flange at each end.</summary>
    private void Middle()
    {
        Floor([new(15, ChassisEnds.Joint), new(21, 25), new(24, 19), new(24, -19), new(21, -25), new(15, -ChassisEnds.Joint)], 3.3f, 1.8f);
        Pair(22.6f, 7, 0, 1.8f, 7, 42);
        Pair(28.5f, 5.4f, 0, 10, 1.8f, 27);
        for (int i = -1; i <= 1; i++)
            Pair(28, 7, i * 11, 9, 2, 1.4f, m_accent);
        foreach (int s in new[] { -1, 1 })
        {
            Box(0, 7.5f, s * 9.8f, 24, 5, 1.6f);
            Box(0, 7, s * (ChassisEnds.Joint - 1.6f), 30, 6, 3, m_accent);
            if (m_detail == Detail.High)
                Pair(7.6f, Cells.Y, s * 26.6f, 5, 5, .6f, Paint.Brass);
        }
    }

    /// <summary>A flat pan with skids along its sides, motor in front.</summary>
    private void Sled()
    {
        Floor(
            [
                new(12, 56),
                new(18, 50),
                new(18, 26),
                new(28, 20),
                new(31, 8),
                new(31, -8),
                new(28, -20),
                new(17, -26),
                new(17, -50),
                new(12, -57),
            ],
            3.4f,
            1.8f
        );
        Pair(30.5f, 5, 0, 2.6f, 4.2f, 22, m_accent);
        Pair(16.2f, 9, -8, 1.6f, 9.5f, 48);
        Box(0, 8, 17.6f, 31, 8, 1.6f);
        Box(0, 8, -33.5f, 31, 8, 1.6f);
        Pair(15.6f, 10.5f, 31, 1.6f, 12, 14);
        for (int i = 0; i < 4; i++)
            Pair(24, 5.9f, -12 + 8 * i, 9, 1.4f, 1.6f);
    }

    /// <summary>What all have: axle blocks, mounts for the plates, the catch of the body.</summary>
    private void Ends()
    {
        foreach (float z in new[] { -40f, 40f })
        {
            Pair(27, 13.5f, z, 9, 5.6f, 6);
            Pair(21, 9, z, 5, 7.5f, 5);
            Pair(14, 6, z, 14, 2.4f, 6);
            if (m_detail == Detail.High)
                foreach (int s in new[] { -1, 1 })
                    Frame.Rod(new Vector3(s * 30.8f, 13.5f, z), new Vector3(s * 32.4f, 13.5f, z), 2.6f, bevel: 0, 12, Paint.Brass);
        }
        Box(0, 6, 55, 22, 3.4f, 9);
        Box(0, 7, -57, 22, 4.4f, 8);
        if (m_detail == Detail.High)
        {
            Pair(7, 8.2f, 54, 3.4f, 1.4f, 3.4f, Paint.Steel);
            Pair(7, 9.6f, -56, 3.4f, 1, 3.4f, Paint.Steel);
            // Contact plates beside the cells.
            Pair(7.6f, Cells.Y, Cells.Z + 27.2f, 5, 6, .6f, Paint.Brass);
            Pair(7.6f, Cells.Y, Cells.Z - 27.2f, 5, 6, .6f, Paint.Brass);
        }
    }

    private void Gears()
    {
        var lay = Matrix4x4.CreateRotationZ(MathF.PI / 2);
        Frame.Add(
            SmallParts.Gear(5.8f, 16, 2.4f, m_accent, m_detail).Moved(lay * Matrix4x4.CreateTranslation(Gear.X + 1.2f, Gear.Y, Gear.Z))
        );
        foreach (float z in new[] { -40f, 40f })
            Frame.Add(
                SmallParts
                    .Gear(5.2f, 14, 2.2f, m_accent, m_detail)
                    .Moved(lay * Matrix4x4.CreateTranslation(z > 0 ? 24.6f : 20.5f, 13.5f, z))
            );
    }

    /// <summary>An axle with its ends, around its own middle.</summary>
    public static Soup Shaft(Detail detail) =>
        new Soup().Rod(new Vector3(-37, 0, 0), new Vector3(37, 0, 0), 1, bevel: 0, detail == Detail.High ? 10 : 6, Paint.Steel);

    /// <summary>The hook that holds the body, around the chassis's origin.</summary>
    public Soup BodyCatch()
    {
        var soup = new Soup();
        soup.Box(new Vector3(0, 9, 52.5f), new Vector3(5, 5, 2), Chamfer, m_accent);
        soup.Box(new Vector3(0, 10, -60.5f), new Vector3(9, 5.5f, 2), Chamfer, m_accent);
        return soup;
    }

    /// <summary>The sliding knob of the power switch, below the chassis, with ribs for the finger.</summary>
    public Soup SwitchKnob()
    {
        var red = new Paint(0xF0402E, Finish.Gear);
        Soup soup = new Soup().Box(new Vector3(0, -.5f, 0), new Vector3(5, 2.2f, 5), Chamfer, red);
        for (int i = -1; i <= 1; i++)
            soup.Box(new Vector3(i * 1.3f, -1.8f, 0), new Vector3(.6f, .8f, 3.8f), 0, i == 0 ? new Paint(0xF6F7F8, Finish.Gear) : red);
        return soup;
    }

    /// <summary>What the knob slides in; the end that it leaves is green.</summary>
    public static Soup SwitchSlot() =>
        new Soup()
            .Box(new Vector3(-3, .1f, 0), new Vector3(14, 1.2f, 7.6f), .4f, new Paint(0x5C6674, Finish.Chassis))
            .Box(new Vector3(-3, -.3f, 0), new Vector3(12, .7f, 5.8f), 0, Paint.Black)
            .Box(new Vector3(0, -.4f, 0), new Vector3(4, .7f, 4), 0, new Paint(0x22B35C, Finish.Plain));

    public Soup SideBumper()
    {
        var soup = new Soup();
        foreach (int s in new[] { -1, 1 })
            soup.Box(new Vector3(s * 28.5f, -1.6f, 0), new Vector3(6, 1.4f, 22), Chamfer, m_paint);
        return soup;
    }

    /// <summary>A little above what hangs at the same place: from below they would flicker.</summary>
    public Soup RearBumper() => new Soup().Box(new Vector3(0, -1.75f, -1), new Vector3(20, 1.7f, 9), Chamfer, m_paint);
}
