/*
 * Builds the model trees of sceneries and of the things beside courses, which SceneryStep then
 * writes. Scenery joins components for colours, effects and light with three meshes: the ground, a
 * round backdrop and large things far out. CourseThings scatters small things near a given course
 * and puts pillars under its raised pieces; both steps ask TrackSpots, a cloud of points sampled
 * from the track, where track lies. Random numbers come from fixed seeds and are drawn in a fixed
 * order, so the same input gives the same scene, and an extra draw changes all that follow it.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>Sceneries with ground, backdrop, light and things around; and the things beside each course.</summary>
public static class SceneryTemplates
{
    /// <summary>The ground reaches far beyond the backdrop, for cameras high above.</summary>
    private const float GroundSize = 72,
        Radius = 7.5f,
        Foot = -.12f;

    /// <summary>How often the backdrop's picture goes round.</summary>
    private const int Rounds = 3;

    /// <summary>The ground lies just below the foot of the skirts.</summary>
    public const float GroundLevel = -.0005f;

    /// <summary>
    /// Textures, materials and effects are named by path from the place's name.
    /// SceneryStep.WritePictures and RaceEffects.Write must produce pieces under those names.
    /// </summary>
    public static ModelNode Scenery(Scenery place)
    {
        var root = new ModelNode(place.Name);
        // The radius given to the component is the one with which the backdrop's mesh is built;
        // changing the constant changes both.
        root.With(
            "BGObject",
            ("m_env_texture", new FieldGroup([("m_name", "_tEnv"), ("m_value", new DataRef($"{place.Name}/surroundings.png"))])),
            ("m_laying_area", new Vector3(10, 2.3f, 10)),
            ("m_generate_bg_collide", true),
            ("m_backdrop_radius", Radius)
        );
        root.With(
            "SceneryColors",
            ("m_base", Engine.Color.Parse(place.Base)),
            ("m_accent", Engine.Color.Parse(place.Accent)),
            ("m_floor", Engine.Color.Parse(place.Floor)),
            ("m_pattern", new DataRef($"{place.Name}/pattern.png"))
        );
        // Both paths come from RaceEffects, which writes them only for the places in its table of
        // floors.
        root.With(
            "StageEffectProperty",
            ("m_one_shot_effect", new DataRef(RaceEffects.Landing(place.Name))),
            ("m_loop_effect", new DataRef(RaceEffects.Running(place.Name))),
            ("m_effect_type", 0)
        );
        // The table holds the direction to the sun, and light travels the other way, hence the
        // minus. Inside this class the plain name Scenery means this method in an expression, so
        // the record's helpers are called through Models.
        ModelNode sun = root.Add(new ModelNode("light") { Rotation = Facing(-Models.Scenery.Vector(place.Sun)) });
        sun.With(
            "Light",
            ("SunColor", Models.Scenery.Vector(place.SunColour)),
            ("SkyColor", Models.Scenery.Vector(place.Sky)),
            ("GroundColor", Models.Scenery.Vector(place.Ground)),
            ("HazeColor", Models.Scenery.Vector(place.Haze)),
            ("Haze", place.HazeDensity)
        );

        // A crowd in the stadium; a blower warms the depot.
        if (place.Name is "stadium" or "depot")
            root.With(
                "SectionGimmick_Sound",
                ("m_se_type", place.Name == "stadium" ? 1 : 3),
                ("m_source_node", root.Add(new ModelNode("noise") { Position = new Vector3(0, .6f, 0) }))
            );

        root.Add(new ModelNode("ground") { Mesh = ModelMesh.From(Ground(place)), Material = place.Name + "/ground" });
        // Seen from far above, only the ground is left.
        ModelNode backdrop = root.Add(new ModelNode("surroundings")).With("SpecifyCullingTag").With("ExcludeHierarchicalAABB");
        backdrop.Add(new ModelNode("backdrop") { Mesh = ModelMesh.From(Backdrop(place)), Material = place.Name + "/backdrop" });
        ModelNode things = backdrop.Add(new ModelNode("things") { Mesh = ModelMesh.From(FarThings(place.Name)), Material = "scenery" });
        // Works on the finished mesh of the node, so it has to follow ModelMesh.From.
        AmbientBake.Apply(things.Mesh!, .08f);
        if (place.Name == "stadium")
        {
            // Lamps hang all round the track.
            const float side = 20 * SharedAssetsStep.GarlandLength;
            // The node stands at one corner of a square, half a side back in x and z, so the
            // square is centred on the middle of the place. Its sides are 20 garlands long, and
            // the centimetre added to the drawn length puts it just over that number.
            backdrop
                .Add(new ModelNode("lamps") { Position = new Vector3(-side / 2, 1.2f, -side / 2) })
                .With(
                    "FacadeComponent",
                    ("m_fadace_data", new DataRef(SharedAssetsStep.Garland)),
                    ("m_draw_type", 1),
                    ("m_draw_length_x", side + .01f),
                    ("m_draw_length_z", side + .01f)
                );
        }
        return root;
    }

    /// <summary>
    /// The rotation that turns the z axis to the given direction: yaw from x and z, pitch from the
    /// height. A direction of (0, -.6, .8) gives yaw 0 and a pitch of 36.9 degrees downwards. The
    /// vector may have any length but zero, since it is normalised first.
    /// </summary>
    private static Quaternion Facing(Vector3 direction)
    {
        direction = Vector3.Normalize(direction);
        float pitch = MathF.Asin(-direction.Y);
        return Quaternion.CreateFromYawPitchRoll(MathF.Atan2(direction.X, direction.Z), pitch, 0);
    }

    private static Soup Ground(Scenery place)
    {
        var soup = new Soup();
        // Tiles counts how often the picture repeats from the middle to an edge. With tiles of 2
        // metres, 36 / 2 = 18, and the coordinates run from -18 to 18.
        float h = GroundSize / 2,
            tiles = h / Grounds.TileOf(place.Name);
        Corner C(float x, float z) => new(new Vector3(x * h, GroundLevel, z * h), new Vector2(x * tiles, z * tiles));
        soup.Quad(C(-1, -1), C(-1, 1), C(1, 1), C(1, -1), new Paint(0xFFFFFF, Finish.Plain));
        return soup;
    }

    /// <summary>A cylinder seen from inside, closed by a flat cone.</summary>
    private static Soup Backdrop(Scenery place)
    {
        var soup = new Soup();
        // Must stay a multiple of Rounds for each round of the picture to cover whole sides: 33
        // sides over 3 rounds are 11 sides a picture.
        const int sides = 33;
        // Angle 0 points along z and grows towards x. For i = sides the point falls back on the
        // first one, which closes the ring.
        Vector3 P(int i, float r, float y)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.Tau / sides);
            return new Vector3(sin * r, y, cos * r);
        }
        var white = new Paint(0xFFFFFF, Finish.Glow);
        var lid = new Paint(Models.Scenery.Rgb(place.Lid), Finish.Glow);
        for (int i = 0; i < sides; i++)
        {
            // Runs from 0 to 3 over the whole ring, and the texture repeats, so the last side
            // meets the first without a seam.
            float u0 = (float)i / sides * Rounds,
                u1 = (float)(i + 1) / sides * Rounds;
            Vector3 a = P(i, Radius, Foot),
                b = P(i + 1, Radius, Foot),
                c = P(i + 1, Radius, place.Height),
                d = P(i, Radius, place.Height);
            // Clockwise from the middle: left to right while the angle grows.
            soup.Quad(
                new Corner(a, new(u0, .002f)),
                new Corner(d, new(u0, .998f)),
                new Corner(c, new(u1, .998f)),
                new Corner(b, new(u1, .002f)),
                white
            );
            // The lid rises .9 to a point above the middle. Its corners share one height in the
            // picture, so it shows no upright detail, only the row near the upper edge in the
            // lid's colour. Heights stop at .002 and .998 to keep the repeating picture from
            // blending its top into its bottom.
            soup.Triangle(
                new Corner(d, new(u0, .998f)),
                new Corner(new Vector3(0, place.Height + .9f, 0), new(u0, .998f)),
                new Corner(c, new(u1, .998f)),
                lid
            );
        }
        return soup;
    }

    /// <summary>Large things outside the area where track may lie.</summary>
    private static Soup FarThings(string place)
    {
        // The seed is the length of the name, so a place looks the same in every build.
        var random = new Random(place.Length);
        var soup = new Soup();
        for (int i = 0; i < 22; i++)
        {
            (Soup? thing, float _) = Props.Pick(place, random);
            (float sin, float cos) = MathF.SinCos((i + random.NextSingle() * .7f) * MathF.Tau / 22);
            // From 6 to 6.9 metres out, and so within the backdrop's radius of 7.5.
            float far = 6 + random.NextSingle() * .9f;
            // Applied from left to right: scaled and turned about its own foot, and only then
            // moved out. Moving first would swing it round the middle of the place.
            soup.Add(
                thing,
                Matrix4x4.CreateScale(1.6f)
                    * Matrix4x4.CreateRotationY(random.NextSingle() * 6)
                    * Matrix4x4.CreateTranslation(sin * far, GroundLevel, cos * far)
            );
        }
        return soup;
    }

    /// <summary>Things at random places beside one course, and pillars below its raised pieces.</summary>
    public static ModelNode CourseThings(CourseLayout course, string place, int seed)
    {
        (Vector3 min, Vector3 max) = course.Bounds();
        // Y stays 0, so taking the centre off shifts the course sideways and keeps its heights.
        var centre = new Vector3((min.X + max.X) / 2, 0, (min.Z + max.Z) / 2);
        // Measured from the lowest point of this course, not from 0.
        float ground = min.Y + GroundLevel;
        var track = new TrackSpots(course, centre);
        var random = new Random(seed);
        var things = new Soup();
        var taken = new List<(Vector2 Place, float Radius)>();
        // Stops at 26 things or 900 tries, so a course with little free room simply gets fewer.
        for (int tries = 0; tries < 900 && taken.Count < 26; tries++)
        {
            (Soup? thing, float radius) = Props.Pick(place, random);
            // The area is the course's bounds and .55 metres more on each side, the same .55
            // beyond which a thing counts as too far away.
            var at = new Vector2(
                (random.NextSingle() - .5f) * (max.X - min.X + 1.1f),
                (random.NextSingle() - .5f) * (max.Z - min.Z + 1.1f)
            );
            // Near enough to be seen from the lanes, with room for a machine that comes flying.
            if (track.Distance(at) - radius is < .10f or > .55f || taken.Any(t => Vector2.Distance(t.Place, at) < t.Radius + radius + .45f))
                continue;
            // Reached only if the gap to the track is between .10 and .55 and no other thing is
            // too close. Radii are counted: things of .10 and .15 need .70 between their centres.
            taken.Add((at, radius));
            // The plan's Y is the scene's Z.
            things.Add(thing, Matrix4x4.CreateRotationY(random.NextSingle() * 6) * Matrix4x4.CreateTranslation(at.X, ground, at.Y));
        }
        ModelNode root = new ModelNode("things").With("PropObject", ("m_prop_type", 2)).With("ExcludeHierarchicalAABB");
        ModelNode node = root.Add(new ModelNode("around") { Mesh = ModelMesh.From(things), Material = "scenery" });
        AmbientBake.Apply(node.Mesh!, .08f);
        // May be empty for a flat course, and the node for pillars is then left out.
        Soup pillars = Pillars(course, centre, ground);
        if (pillars.TriangleCount > 0)
            root.Add(new ModelNode("pillars") { Mesh = ModelMesh.From(pillars), Material = "track" });
        return root;
    }

    /// <summary>Two pillars at the start and the middle of each piece more than 60 mm up, unless track passes below.</summary>
    private static Soup Pillars(CourseLayout course, Vector3 centre, float ground)
    {
        var soup = new Soup();
        var paint = new Paint(0, Finish.Skirt, Mark.Accent);
        // Takes the same centre as the pillar tops below, so that both are in the same
        // coordinates.
        var spots = new TrackSpots(course, centre);
        foreach (LaidPiece laid in course.Pieces)
        foreach (double t in new[] { 0, .5 })
        {
            var group = new LaneGroup(1, laid.Piece.Lanes, _ => (0, 0), _ => (1, 1));
            Frame frame = laid.Curve.FrameOf(group, t);
            foreach (int side in new[] { -1, 1 })
            {
                // Just inside the edges and 12 mm below the track: .1425 from the middle for 3
                // lanes, .2575 for 5.
                Vector3 top = Vector3.Transform(frame.At(side * (laid.Piece.Lanes * .0575f - .03f), -.012f), laid.Place) - centre;
                // Looks within 5 cm for track more than 10 cm below the pillar's top. The pillar's
                // own track lies above its top and does not count, and with no track near,
                // LowestNear returns the largest float and the pillar stays.
                if (top.Y - ground < .060f || spots.LowestNear(new Vector2(top.X, top.Z), .05f) < top.Y - .10f)
                    continue;
                Vector3 foot = top with { Y = ground };
                // Pairs of radius and height from the floor up: a wide foot, a thin shaft and a
                // wider head. At the least height of .060 the shaft still ends at .052, above the
                // foot's .012, so the heights keep rising.
                soup.AddAt(
                    new Soup().Lathe(
                        [
                            new(.026f, 0),
                            new(.026f, .004f),
                            new(.011f, .012f),
                            new(.011f, top.Y - ground - .008f),
                            new(.017f, top.Y - ground),
                        ],
                        12,
                        paint
                    ),
                    foot
                );
            }
        }
        return soup;
    }

    /// <summary>Where track lies, for questions about distances; cells of 60 mm.</summary>
    private sealed class TrackSpots
    {
        /// <summary>
        /// Points on the track's surface, relative to the centre given to the constructor; callers
        /// must ask with the same centre taken off.
        /// </summary>
        private readonly List<(Vector2 Place, float Height)> m_spots = [];

        public TrackSpots(CourseLayout course, Vector3 centre)
        {
            foreach (LaidPiece laid in course.Pieces)
            {
                var group = new LaneGroup(1, laid.Piece.Lanes, _ => (0, 0), _ => (1, 1));
                float half = laid.Piece.Lanes * .0575f + .009f;
                // Rows lie at most 5 cm apart along the plan: a piece of .32 metres gets 7 steps
                // and so 8 rows, both ends included.
                int steps = (int)Math.Ceiling(laid.Curve.PlanLength / .05);
                for (int s = 0; s <= steps; s++)
                {
                    Frame frame = laid.Curve.FrameOf(group, (double)s / steps);
                    // Nine points across, from edge to edge. For 3 lanes half is .1815, so they
                    // lie about 4.5 cm apart.
                    for (int k = -4; k <= 4; k++)
                    {
                        Vector3 p = Vector3.Transform(frame.At(half * k / 4, 0), laid.Place) - centre;
                        m_spots.Add((new Vector2(p.X, p.Z), p.Y));
                    }
                }
            }
        }

        /// <summary>
        /// Compares squares and takes one root at the end. The 2 cm taken off allow for track
        /// between the sampled points, so on the track the result can be negative, which
        /// CourseThings rejects as too near.
        /// </summary>
        public float Distance(Vector2 place)
        {
            float nearest = float.MaxValue;
            foreach ((Vector2 spot, float _) in m_spots)
                nearest = MathF.Min(nearest, Vector2.DistanceSquared(spot, place));
            return MathF.Sqrt(nearest) - .02f;
        }

        /// <summary>
        /// Height of the lowest point nearer than the given distance in plan, or float.MaxValue if
        /// there is none, so a test for "lower than" then fails by itself.
        /// </summary>
        public float LowestNear(Vector2 place, float within)
        {
            float lowest = float.MaxValue;
            foreach ((Vector2 spot, float height) in m_spots)
                if (Vector2.DistanceSquared(spot, place) < within * within)
                    lowest = MathF.Min(lowest, height);
            return lowest;
        }
    }
}
