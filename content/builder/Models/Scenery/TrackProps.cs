/*
 * Builds the models of track props in code, numbered 1 to 6 by All. Shapes are collected in a
 * Soup, and Prop turns one into a root node with the component PropObject and a child "model" that
 * carries the mesh. Stand, Sprinkler and StartSignal then hang further components and nodes on
 * that root, so Prop must come first. The caller's lane count and pitch set the arch's width, and
 * five lanes also change the ground height that is passed down.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>
/// Things that a course places at single pieces. Those beside the track stand turned: z leads away from it and x along it, so that
/// they show themselves to machines from either side.
/// </summary>
internal static class TrackProps
{
    /// <summary>
    /// These numbers are written into m_prop_type as they are, so changing one changes the data and
    /// not just the code.
    /// </summary>
    public const int Beside = 0;
    private const int Over = 1,
        Signal = 3;

    /// <summary>The ground, seen from the floor of a lane.</summary>
    private const float Ground = -.0125f;

    /// <summary>
    /// These two give 0 for the colour and carry a Mark instead, while the two below have fixed
    /// colours.
    /// </summary>
    private static readonly Paint s_base = new(0, Finish.Skirt, Mark.Base),
        s_accent = new(0, Finish.Skirt, Mark.Accent),
        s_white = new(0xF6F7F8, Finish.WallTop),
        s_dark = new(0x20242C, Finish.Chassis);

    /// <summary>By model number, for a track of some lanes.</summary>
    public static IEnumerable<(int Model, ModelNode Root)> All(int lanes, float pitch)
    {
        // On five lanes all but signals hang a little lower.
        float ground = lanes == 5 ? Ground + .025f : Ground;
        // Half the width of all lanes plus .034. The tube's radius is .017, so its inner side
        // keeps .017 clear of the outermost lane's edge.
        yield return (1, Prop("arch", Over, Arch(lanes * pitch / 2 + .034f, ground)));
        yield return (2, Prop("flag", Beside, Flag(ground)));
        yield return (3, Prop("arrows", Beside, Arrows(ground)));
        yield return (4, Stand(ground));
        yield return (5, Sprinkler(ground));
        yield return (6, StartSignal());
    }

    /// <summary>
    /// The mesh is shaded once, here. Nodes added to the root later are not, and "model" stays the
    /// first child, which Stand relies on.
    /// </summary>
    private static ModelNode Prop(string name, int kind, Soup shape)
    {
        ModelNode root = new ModelNode(name).With("PropObject", ("m_prop_type", kind));
        ModelNode model = root.Add(new ModelNode("model") { Mesh = ModelMesh.From(shape), Material = "track" });
        AmbientBake.Apply(model.Mesh!, .08f);
        return root;
    }

    /// <summary>Blown up like a tyre, in two colours; high enough for a camera that follows a machine.</summary>
    private static Soup Arch(float half, float ground)
    {
        // Must be a multiple of 4, since a tube spans four parts. 28 gives seven tubes, and with
        // an odd count both feet have the base colour.
        const int parts = 28;
        const float rise = .36f;
        // The small exponent bulges the half circle: at i = 7, .707 becomes .89 for width and
        // height alike. The sign is taken off before the power and put back after, because a
        // negative base gives NaN; for the same reason a sine that rounds to just below 0 at the
        // last point is raised to 0.
        Vector3 At(int i)
        {
            (float sin, float cos) = MathF.SinCos(MathF.PI * i / parts);
            // Steep at the sides and flat on top.
            return new(-half * MathF.Sign(cos) * MathF.Pow(MathF.Abs(cos), .34f), ground + rise * MathF.Pow(MathF.Max(0, sin), .34f), 0);
        }
        var soup = new Soup();
        // Takes five points for four parts, so that neighbouring tubes share their end point and
        // leave no gap.
        for (int i = 0; i < parts; i += 4)
            soup.Tube([.. Enumerable.Range(i, 5).Select(At)], .017f, 12, i / 4 % 2 == 0 ? s_base : s_accent);
        // Raised by half its height of .012, so the foot plate stands on the ground.
        foreach (int side in new[] { -1, 1 })
            soup.Box(new Vector3(side * half, ground + .006f, 0), new Vector3(.044f, .012f, .060f), .003f, s_dark);
        return soup;
    }

    private static Soup Flag(float ground)
    {
        // Only the pole's foot follows the ground; its top and the cloth keep fixed heights.
        Soup soup = new Soup().Taper(new Vector3(0, ground, .022f), new Vector3(0, .262f, .022f), .0026f, .0016f, 8, s_white);
        soup.Cylinder(new Vector3(0, ground, .022f), .017f, .008f, .002f, 14, s_dark);
        soup.Fin(
            [new(.024f, .056f), new(.072f, .072f), new(.078f, .190f), new(.060f, .242f), new(.024f, .260f)],
            .0016f,
            bevel: 0,
            0,
            lean: 0,
            s_accent
        );
        // Its .0022 against the cloth's .0016 lets the stripe stand out on both faces; equal
        // values would put the faces in one plane.
        soup.Fin([new(.0238f, .112f), new(.0755f, .124f), new(.077f, .154f), new(.0238f, .142f)], .0022f, bevel: 0, 0, lean: 0, s_white);
        return soup;
    }

    /// <summary>Tells where the track bends to: always to the side on which it lies.</summary>
    private static Soup Arrows(float ground)
    {
        Soup soup = new Soup().Box(new Vector3(0, .082f, .085f), new Vector3(.008f, .064f, .150f), .002f, s_dark);
        // Centre and height are worked out from two ends, ground and .052. The board begins at
        // .050, so the posts reach .002 into it.
        foreach (float z in new[] { .035f, .135f })
            soup.Box(new Vector3(0, (.052f + ground) / 2, z), new Vector3(.007f, .052f - ground, .007f), .001f, s_white);
        for (int i = 0; i < 3; i++)
        {
            // Tips lie at z = .020, .064 and .108 and point to smaller z, towards the track. The
            // last arrow ends at .150, which leaves .010 of board at either end.
            float tip = .020f + i * .044f;
            soup.Fin(
                [
                    new(tip, .082f),
                    new(tip + .026f, .108f),
                    new(tip + .042f, .108f),
                    new(tip + .016f, .082f),
                    new(tip + .042f, .056f),
                    new(tip + .026f, .056f),
                ],
                .0096f,
                bevel: 0,
                0,
                lean: 0,
                s_accent
            );
        }
        return soup;
    }

    /// <summary>Two steps with onlookers, who can be heard.</summary>
    private static ModelNode Stand(float ground)
    {
        var soup = new Soup();
        uint[] shirts = [0xF0402E, 0xFFCF24, 0x2B7FFF, 0x22B35C, 0xF6F7F8, 0x8A4DFF];
        for (int step = 0; step < 2; step++)
        {
            // The steps are .034 deep and as far apart, so they touch; the rear one is .020
            // higher.
            float z = .040f + step * .034f,
                top = ground + .018f + step * .020f;
            soup.Box(new Vector3(0, (top + ground) / 2, z), new Vector3(.230f, top - ground, .034f), .002f, s_base);
            for (int i = 0; i < 6; i++)
            {
                // Six places from -.09 to .09, shifted by up to .012 so that the rows don't look
                // ruled. The outermost, at .102, still stands on the step, which ends at .115.
                var foot = new Vector3((i - 2.5f) * .036f + (step + i % 2) * .006f, top, z);
                // As 5 and 6 share no divisor, a row wears all six colours once: 0, 5, 4, 3, 2, 1
                // in front and 2, 1, 0, 5, 4, 3 behind.
                var shirt = new Paint(shirts[(i * 5 + step * 2) % 6], Finish.Matt);
                soup.Taper(foot, foot + new Vector3(0, .026f, 0), .0085f, .0055f, 8, shirt);
                soup.Ball(foot + new Vector3(0, .032f, 0), .0072f, 8, new Paint(i % 3 == 1 ? 0x9A6440u : 0xE8B890u, Finish.Matt));
            }
        }
        ModelNode root = Prop("stand", Beside, soup);
        // The first child is the model that Prop added; it is the source of the sound.
        return root.With("SectionGimmick_Sound", ("m_se_type", 1), ("m_source_node", root.Children[0]));
    }

    /// <summary>Waters the grass beside the track; one hears it rain.</summary>
    private static ModelNode Sprinkler(float ground)
    {
        Soup soup = new Soup().Cylinder(new Vector3(0, ground, .05f), .022f, .008f, .002f, 16, s_dark);
        soup.Taper(new Vector3(0, ground, .05f), new Vector3(0, .052f, .05f), .006f, .005f, 10, s_accent);
        soup.Rod(new Vector3(0, .054f, .034f), new Vector3(0, .060f, .078f), .005f, .001f, 10, Paint.Brass);
        ModelNode root = Prop("sprinkler", Beside, soup);
        // Sits just past the nozzle's end. The turn of -.95 radians about x brings the node's z
        // axis to about (0, .81, .58), up and away from the track. Effect and sound share this
        // node.
        ModelNode jet = root.Add(
            new ModelNode("jet")
            {
                Position = new Vector3(0, .062f, .080f),
                Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, -.95f),
            }
        );
        return root.With("SectionGimmick_Effect", ("m_target", jet), ("m_effect_obj", new DataRef(RaceEffects.Water)))
            .With("SectionGimmick_Sound", ("m_se_type", 2), ("m_source_node", jet));
    }

    /// <summary>Three red lamps that go out when three blue ones begin to shine. It looks back at the machines.</summary>
    private static ModelNode StartSignal()
    {
        // Uses the constant Ground, so the signal stays the same on five lanes. The post ends at
        // .200, inside the box that begins at .192.
        Soup soup = new Soup().Taper(new Vector3(0, Ground, 0), new Vector3(0, .200f, 0), .007f, .006f, 10, s_base);
        soup.Cylinder(new Vector3(0, Ground, 0), .030f, .010f, .002f, 16, s_dark);
        soup.Box(new Vector3(0, .240f, 0), new Vector3(.150f, .096f, .022f), .004f, s_dark);
        soup.Box(new Vector3(0, .292f, 0), new Vector3(.158f, .008f, .034f), .002f, s_accent);
        // The turn lays the cylinder's axis along -z, and only then is it moved to the box's face
        // at z = -.011; the other order would swing it about the origin. Unlit and lit lamps both
        // come from here and so match in shape and place.
        Soup Lamps(float y, Paint paint)
        {
            var lamps = new Soup();
            for (int i = -1; i <= 1; i++)
                lamps.Add(
                    new Soup().Cylinder(Vector3.Zero, .0165f, .005f, .0015f, 18, paint),
                    Matrix4x4.CreateRotationX(-MathF.PI / 2) * Matrix4x4.CreateTranslation(i * .046f, y, -.011f)
                );
            return lamps;
        }
        const float red = .261f,
            blue = .219f;
        // The unlit lamps belong to the body's mesh and remain when the lit ones are switched off.
        soup.Add(Lamps(red, new Paint(0x4A1410, Finish.Canopy)).Add(Lamps(blue, new Paint(0x10304A, Finish.Canopy))));
        ModelNode root = Prop("start signal", Signal, soup);
        // Adds a node to the root as a side effect and returns it. It starts inactive and lies
        // .0008 in front of the unlit lamps, so that the two faces don't fall into one plane.
        ModelNode Lit(string name, float y, uint colour) =>
            root.Add(
                new ModelNode(name)
                {
                    IsActive = false,
                    Material = "track",
                    Position = new Vector3(0, 0, -.0008f),
                    Mesh = ModelMesh.From(Lamps(y, new Paint(colour, Finish.TailLamp))),
                }
            );
        return root.With("PropStartSignal", ("m_red", Lit("red", red, 0xFF2A1A)), ("m_blue", Lit("blue", blue, 0x38B8E8)));
    }
}
