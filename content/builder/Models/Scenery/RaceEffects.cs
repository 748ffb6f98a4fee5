/*
 * Builds the effects seen around machines in a race, and the data objects that go with them, and
 * hands them to a PieceBuild as nodes, materials and objects. Write is the way in: it makes the
 * shared effect materials, then the machine's own sparks and streaks, a landing and a running
 * cloud for each floor, water and wind, and then calls WriteLines, WriteLaser and
 * WriteSpecialMove. Particles turns a ParticleLook into a node by copying its properties by name.
 * Pieces refer to one another by path, so the paths from Landing, Running, Water, Wind and
 * TemplateWriter.MaterialPath must be the same where a piece is written and where it is used.
 */
using System.Numerics;
using System.Reflection;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>Effects on machines in a race. Sizes in metres, speeds in metres a second.</summary>
internal static partial class RaceEffects
{
    /// <summary>
    /// Folder and Textures are prefixes of paths for BuiltIn; Bundle names the bundle that takes
    /// the laser pieces.
    /// </summary>
    private const string Folder = "Race/Common/Prefabs/",
        Textures = "Race/Common/Textures/",
        Bundle = "RaceEffect";

    /// <summary>What the floor of a place throws up: colour of the cloud, its cover, and how much of it.</summary>
    private static readonly (string Place, string Colour, float Cover, float Amount)[] Floors =
    [
        ("shop", "FFF4E0", .55f, 1),
        ("stadium", "D8E2FF", .42f, .9f),
        ("garden", "D8C8A0", .60f, 1.3f),
        ("depot", "E4E6E8", .55f, 1),
        ("attic", "F0D8B8", .62f, 1.2f),
    ];

    /// <summary>
    /// A piece exists under this path only for a place with a row in Floors. SceneryTemplates
    /// builds the same path from the scenery's name, so a new scenery needs a row here with exactly
    /// that name.
    /// </summary>
    public static string Landing(string place) => Folder + "fx_landing_" + place;

    /// <summary>
    /// Bound to Floors in the same way as Landing; the loop in Write fills both paths from one row.
    /// </summary>
    public static string Running(string place) => Folder + "fx_running_" + place;

    public const string Water = Folder + "fx_water",
        Wind = Folder + "fx_wind";

    /// <summary>
    /// Materials are registered under short names, and Particles and the trails refer to them by
    /// those names. A name changed in one place only leaves a reference to a path that this method
    /// does not write.
    /// </summary>
    public static void Write(PieceBuild build)
    {
        // Four pictures serve five materials: ribbon and streak both draw fx_streak and differ
        // only in whether their light is added.
        Material("glow", "fx_glow", adds: true);
        // They cover what is behind: added light would be lost on a bright floor.
        Material("spark", "fx_spark", adds: false);
        Material("dust", "fx_dust", adds: false);
        Material("ribbon", "fx_streak", adds: false);
        Material("streak", "fx_streak", adds: true);

        // The order in which children are added below matters, because MachineSparks refers to
        // them by number.
        var machine = new NodeData { Name = "fx_machine" };
        machine.Children.Add(
            Particles(
                "sparks",
                "spark",
                new()
                {
                    Burst = 26,
                    PerSecond = 0,
                    Duration = .05f,
                    IsLooping = false,
                    PlaysAtStart = false,
                    Life = new(.12f, .32f),
                    Speed = new(.7f, 2.6f),
                    Size = new(.0032f, .0056f),
                    EndSize = .5f,
                    SpreadDegrees = 42,
                    Gravity = 5,
                    Stretch = .013f,
                    StartColor = new(1, .86f, .4f, 1),
                    EndColor = new(1, .42f, .06f, .2f),
                }
            )
        );
        // The glow hangs under the sparks instead of beside them, which puts it between the sparks
        // and the streaks in the count of nodes. It is one particle without speed that lives for
        // less than a tenth of a second.
        machine
            .Children[0]
            .Children.Add(
                Particles(
                    "contact",
                    "glow",
                    new()
                    {
                        Burst = 1,
                        PerSecond = 0,
                        Duration = .05f,
                        IsLooping = false,
                        PlaysAtStart = false,
                        Life = new(.06f, .08f),
                        Speed = Vector2.Zero,
                        Size = new(.040f, .048f),
                        EndSize = 1.3f,
                        StartColor = new(1, .55f, .15f, .8f),
                        EndColor = new(1, .4f, .1f, 0),
                    }
                )
            );
        // Left before right: the references to nodes 3 and 4 below rely on it.
        foreach (string? name in new[] { "streak_l", "streak_r" })
        {
            var streak = new NodeData { Name = name };
            streak
                .Add("TrailRenderer")
                .With("Seconds", .075f)
                .With("Width", .012f)
                .With("Color", new Color(1, 1, 1))
                .With("m_materials", new object[] { new AssetRef(TemplateWriter.MaterialPath("ribbon")) });
            machine.Children.Add(streak);
        }
        // The numbers count nodes depth first with the root as 0: sparks 1, contact 2, streak_l 3,
        // streak_r 4. A node added or moved before any of these shifts the numbers, and they must
        // then be changed here too.
        machine.Add("MachineSparks").With("m_sparks", new NodeRef(1)).With("m_streak_l", new NodeRef(3)).With("m_streak_r", new NodeRef(4));
        build.BuiltIn(Folder + "fx_machine", machine);

        // Each row gives two pieces, and its amount scales the number of particles. For the
        // stadium, .9 gives a burst of (int)6.3 = 6 on each side when landing, and 44 * .9 = 39.6
        // particles a second on each side when running. The cast cuts off the fraction, so small
        // changes of the amount may leave the burst as it was.
        foreach ((string? place, string? colour, float cover, float amount) in Floors)
        {
            // Cover replaces the alpha that comes from parsing. The end keeps the same colour with
            // alpha 0, so a cloud fades out without a shift of hue.
            Color start = Color.Parse(colour) with { A = cover },
                end = start with { A = 0 };
            // The root holds no component of its own; it only joins two clouds mirrored about the
            // machine's middle, at x = -.035 and .035. A landing cloud starts at 1.8 times the
            // floor's cover, so the stadium's .42 becomes .756.
            var landing = new NodeData { Name = "landing" };
            foreach (int side in new[] { -1, 1 })
                landing.Children.Add(
                    Particles(
                        "cloud",
                        "dust",
                        new()
                        {
                            Burst = (int)(7 * amount),
                            PerSecond = 0,
                            Duration = .05f,
                            IsLooping = false,
                            PlaysAtStart = false,
                            Life = new(.25f, .5f),
                            Speed = new(.1f, .45f),
                            Size = new(.018f, .036f),
                            EndSize = 2,
                            SpreadDegrees = 70,
                            Gravity = -.1f,
                            StartColor = start with { A = cover * 1.8f },
                            EndColor = end,
                        },
                        new Vector3(side * .035f, .014f, -.01f)
                    )
                );
            build.BuiltIn(Landing(place), landing);
            // Unlike the landing, this has no burst and loops at a steady rate, with the plain
            // cover as its starting alpha. It sits further back, at z = -.065.
            var running = new NodeData { Name = "running" };
            foreach (int side in new[] { -1, 1 })
                running.Children.Add(
                    Particles(
                        "dust",
                        "dust",
                        new()
                        {
                            Burst = 0,
                            PerSecond = 44 * amount,
                            Duration = 1,
                            IsLooping = true,
                            PlaysAtStart = false,
                            Life = new(.14f, .30f),
                            Speed = new(.05f, .25f),
                            Size = new(.018f, .032f),
                            EndSize = 2.4f,
                            SpreadDegrees = 40,
                            Gravity = -.05f,
                            StartColor = start,
                            EndColor = end,
                        },
                        new Vector3(side * .037f, .014f, -.065f)
                    )
                );
            build.BuiltIn(Running(place), running);
        }
        // Here the particle node is itself the root of the piece, with no parent around it. Burst
        // is not set and stays 0, so the flow comes from PerSecond alone.
        build.BuiltIn(
            Water,
            Particles(
                "water",
                "spark",
                new()
                {
                    PerSecond = 220,
                    Duration = 1,
                    IsLooping = true,
                    PlaysAtStart = false,
                    Life = new(.45f, .6f),
                    Speed = new(1.1f, 1.9f),
                    Size = new(.005f, .009f),
                    EndSize = 1.4f,
                    SpreadDegrees = 24,
                    Gravity = 5,
                    Stretch = .016f,
                    StartColor = new(.36f, .70f, .95f, 1),
                    EndColor = new(.62f, .86f, 1, .5f),
                }
            )
        );
        // Uses the additive streak material, and leaves EndSize at its default of 1 and Gravity at
        // 0.
        build.BuiltIn(
            Wind,
            Particles(
                "wind",
                "streak",
                new()
                {
                    PerSecond = 26,
                    Duration = 1,
                    IsLooping = true,
                    PlaysAtStart = false,
                    Life = new(.18f, .32f),
                    Speed = new(.7f, 1.3f),
                    Size = new(.004f, .007f),
                    SpreadDegrees = 9,
                    Stretch = .05f,
                    StartColor = new(1, 1, 1, .7f),
                    EndColor = new(1, 1, 1, 0),
                }
            )
        );
        // Keeps the two field names in one place, as both ranges below need the same shape. Call
        // it with the lower speed first.
        static StructData Speeds(float min, float max) => new([("m_min_speed", min), ("m_max_speed", max)]);
        // The ranges overlap between 1.5 and 1.6 metres a second: the one for single effects ends
        // just after the one for loops has begun.
        build.BuiltIn(
            "Race/Common/SerializeData/MachineEffectData",
            new ObjectData { Type = "MachineEffectDataObject" }
                .With("m_one_shot_data", Speeds(.35f, 1.6f))
                .With("m_loop_data", Speeds(1.5f, 4.5f))
        );
        // These write under paths of their own, but WriteLaser uses the streak and glow materials
        // made above.
        WriteLines(build);
        WriteLaser(build);
        WriteSpecialMove(build);

        // Draws the sprite of that name afresh on each call. First throws if Sprites.All has no
        // sprite with the name, so a misspelt texture stops the build of this piece.
        void Material(string name, string texture, bool adds)
        {
            // The textures are pieces of their own: the material names them.
            var picture = Sprites.All.First(s => s.Name == texture).Draw().ToTexture();
            // The name must be the full path of the texture piece, since the material finds its
            // picture by it.
            picture.Name = Textures + texture;
            var material = new Material("Effect") { Name = name, MainTexture = picture };
            material.Properties.SetFloat("_Additive", adds ? 1 : 0);
            build.BuiltIn(TemplateWriter.MaterialPath(name), material);
        }
    }

    /// <summary>
    /// Makes one node with a ParticleEffect on it. The rotation is nullable because a default
    /// Quaternion is all zeros, which is no rotation; null becomes the identity instead.
    /// </summary>
    private static NodeData Particles(string name, string material, ParticleLook look, Vector3 place = default, Quaternion? way = null)
    {
        var node = new NodeData
        {
            Name = name,
            Position = place,
            Rotation = way ?? Quaternion.Identity,
        };
        ComponentData effect = node.Add("ParticleEffect")
            .With("m_materials", new object[] { new AssetRef(TemplateWriter.MaterialPath(material)) });
        // Writes every public property of the look under its own name, those left at their
        // defaults included. A property that is renamed or added in ParticleLook therefore changes
        // the written data without a change here.
        foreach (PropertyInfo field in typeof(ParticleLook).GetProperties())
            effect.With(field.Name, field.GetValue(look));
        return node;
    }

    /// <summary>Named as the fields of the engine's particle effect.</summary>
    private sealed record ParticleLook
    {
        /// <summary>
        /// These names end up in the data through reflection, so treat them as part of the format.
        /// Values left out of an initialiser are written too, as zero or as the default given here.
        /// </summary>
        public int Burst { get; init; }
        public float PerSecond { get; init; }
        public float Duration { get; init; }
        public bool IsLooping { get; init; }
        public bool PlaysAtStart { get; init; }
        /// <summary>
        /// True unless a look says otherwise, so leaving it out does not mean false as it does for
        /// the other switches.
        /// </summary>
        public bool IsInWorld { get; init; } = true;
        /// <summary>
        /// For life, speed and size, X holds the lower and Y the upper end of a range: new(.12f,
        /// .32f) is .12 to .32.
        /// </summary>
        public Vector2 Life { get; init; }
        public Vector2 Speed { get; init; }
        public Vector2 Size { get; init; }
        /// <summary>
        /// A factor on the size and not a length: 1 keeps the size, 2 doubles it by the end of a
        /// particle's life.
        /// </summary>
        public float EndSize { get; init; } = 1;
        public float SpreadDegrees { get; init; }
        public float Gravity { get; init; }
        public float Stretch { get; init; }
        public Color StartColor { get; init; }
        public Color EndColor { get; init; }
    }

    /// <summary>A flat ring of thin wedges that point to the middle, for moments of great speed.</summary>
    private static void WriteLines(PieceBuild build)
    {
        var soup = new Soup();
        // The fixed seed gives the same ring on every build. The numbers are drawn in the order
        // angle, half, reach, and another order would give another ring.
        var chance = new Random(7);
        for (int i = 0; i < 64; i++)
        {
            // The circle has 64 slots of 5.625 degrees, and a wedge starts up to .7 of a slot into
            // its own, so the ring looks uneven but has no large holes. Half is an angle in
            // radians, from .006 to .018; reach puts the tip between .34 and .64 from the middle.
            float angle = (i + (float)chance.NextDouble() * .7f) * MathF.Tau / 64,
                half = .006f + .012f * (float)chance.NextDouble(),
                reach = .34f + .3f * (float)chance.NextDouble();
            Vector3 At(float a, float r) => new(MathF.Cos(a) * r, MathF.Sin(a) * r, .5f);
            // The tip lies on the wedge's axis, while both outer corners lie at radius 1.1, so the
            // wedge narrows towards the middle.
            Vector3 tip = At(angle, reach),
                left = At(angle - half, 1.1f),
                right = At(angle + half, 1.1f);
            // The tip is given twice, which folds the four corners into a triangle.
            soup.Quad(tip, left, right, tip, new Paint(0xFFFFFF, Finish.Plain));
        }
        // Mesh, material and node are three pieces joined by path: the node below refers to the
        // other two by the same strings under which they are written.
        build.BuiltIn(Folder + "fx_circlelines_mesh", TemplateWriter.ToEngine(ModelMesh.From(soup)));
        // Unlit at alpha .35, so what lies behind stays visible. Queue 3000 is higher than the
        // 2100 and 2200 that SceneryStep gives to grounds and backdrops.
        build.BuiltIn(
            TemplateWriter.MaterialPath("lines"),
            new Material("Unlit")
            {
                Name = "lines",
                Queue = 3000,
                Color = new Color(1, 1, 1, .35f),
            }
        );
        var node = new NodeData { Name = "fx_circlelines" };
        node.Add("MeshFilter").With("m_mesh", new AssetRef(Folder + "fx_circlelines_mesh"));
        node.Add("MeshRenderer").With("m_materials", new object[] { new AssetRef(TemplateWriter.MaterialPath("lines")) });
        build.BuiltIn(Folder + "fx_circlelines", node);
    }

    /// <summary>The light behind machines with laser parts, and the glow of the parts themselves.</summary>
    private static void WriteLaser(PieceBuild build)
    {
        // Paths inside the bundle. Each is used twice, to write the prefab and to refer to it from
        // LaserEffectData, and the constants keep the two equal.
        const string trail = "Prefab/laser_trail.prefab",
            flare = "Prefab/laser_awakening.prefab";
        var light = new NodeData { Name = "laser_trail" };
        // Two thin trails, mirrored at 3 cm from the middle and behind it. They use the additive
        // streak, where the machine's own streaks use the covering ribbon.
        foreach (int side in new[] { -1, 1 })
        {
            var ribbon = new NodeData { Name = "ribbon", Position = new Vector3(side * .03f, .018f, -.06f) };
            ribbon
                .Add("TrailRenderer")
                .With("Seconds", .12f)
                .With("Width", .006f)
                .With("Color", new Color(1, 1, 1, .8f))
                .With("m_materials", new object[] { new AssetRef(TemplateWriter.MaterialPath("streak")) });
            light.Children.Add(ribbon);
        }
        build.Bundle(Bundle, trail, light);
        var burst = new NodeData { Name = "laser_awakening" };
        // A burst of 12 and then a steady 60 a second while it plays. It does not play at the
        // start, so something has to set it going.
        burst.Children.Add(
            Particles(
                "flare",
                "glow",
                new()
                {
                    Burst = 12,
                    PerSecond = 60,
                    Duration = 1,
                    IsLooping = true,
                    PlaysAtStart = false,
                    Life = new(.12f, .3f),
                    Speed = new(.1f, .5f),
                    Size = new(.004f, .012f),
                    EndSize = .2f,
                    SpreadDegrees = 180,
                    StartColor = Color.White,
                    EndColor = new(1, 1, 1, 0),
                },
                new Vector3(0, .02f, 0)
            )
        );
        build.Bundle(Bundle, flare, burst);
        // Lanes from the left; then the part that lends its colour: body, wing, rollers from the front.
        string[] lanes = ["F0402E", "2B7FFF", "22B35C", "FFCF24", "8A4DFF"];
        // The order within both lists carries meaning: colours go by lane from the left, and part
        // positions by which of them is asked first. Sorting either would change what players see.
        build.Bundle(
            Bundle,
            "Data/LaserEffectData.asset",
            new ObjectData { Type = "LaserEffectData" }
                .With("m_awakening_effect", new AssetRef(flare))
                .With("m_trail_effect", new AssetRef(trail))
                .With("m_color_list", lanes.Select(c => Color.Parse(c)).ToArray())
                .With("m_position_priority_list", new[] { 2, 30, 50, 51, 52, 150, 151, 152, 153, 154, 155, 156, 157, 20, 21, 1 })
        );
        // Derives the switch from the amplitude, so the two cannot disagree: Pulse(.35f, 1.2f) is
        // enabled, Pulse(0, 1) is not and keeps the radius steady.
        static StructData Pulse(float amplitude, float seconds) =>
            new([("IsEnable", amplitude > 0), ("Amplitude", amplitude), ("CycleTime", seconds)]);
        // Written under the same path that m_material refers to just below.
        build.BuiltIn(TemplateWriter.MaterialPath("bloom"), new Material("Bloom") { Name = "bloom" });
        build.BuiltIn(
            "Race/Common/SerializeData/LaserBloomEffect",
            new ObjectData { Type = "LaserBloomEffectData" }
                .With("m_material", new AssetRef(TemplateWriter.MaterialPath("bloom")))
                .With(
                    "m_parameters",
                    new[]
                    {
                        new StructData([
                            ("Intensity", 1.4f),
                            ("Radius", 6f),
                            ("IntensityAnim", Pulse(.35f, 1.2f)),
                            ("RadiusAnim", Pulse(0, 1)),
                        ]),
                    }
                )
        );
    }
}
