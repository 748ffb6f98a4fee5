/*
 * Builds an animated scene for each kit of the catalogue, with a picture of its parts laid out.
 * Write assembles the machine, and Split breaks it into loose nodes under "table" and returns a
 * list of flights. That list is shared: Contents lays its meshes out for the picture, and Cut
 * turns its start times and directions into the curves of one clip. Curves find their nodes by
 * path, so the names "table", "eye" and "part N" must agree between the scene and the clips. Split
 * has to run before the template is written, because it fills the table.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>For each kit a film of its assembly: parts fly to their places one after another, in three cuts. Bundle "Kit".</summary>
internal sealed class KitsStep : Step
{
    private const string Bundle = "Kit",
        Catalogue = "content/race/catalogue.json";
    /// <summary>
    /// Seconds that a cut runs on after its last part has set off. The part is home after .42,
    /// which leaves .68 to look at the result.
    /// </summary>
    private const float Drop = 1.1f;

    public override string Name => "kits";
    public override IReadOnlyList<string> Code => ModelCode.Of("Machines", "Drawing", "Preview", "Pictures");

    /// <summary>
    /// The kit's own JSON text goes along as the third argument, so what is given to the piece
    /// changes whenever that kit's entry does.
    /// </summary>
    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        Kits(inputs).Select(kit => new Piece((string)kit["name"]!, build => Write(build, (int)kit["id"]!), kit.ToJsonString()));

    /// <summary>
    /// Used twice: to list the pieces, and again in Write to find the kit by its ID.
    /// </summary>
    public static IEnumerable<JsonNode> Kits(Inputs inputs) => JsonNode.Parse(inputs.Text(Catalogue))!["kits"]!.AsArray().Select(k => k!);

    /// <summary>A part with the moment when it arrives, and from where.</summary>
    private sealed record Flight(ModelNode Node, int Cut, float Start, Vector3 From);

    private static void Write(PieceBuild build, int id)
    {
        // Takes the three digits above the last two: an ID ending in 00700 gives "007". Kits must
        // differ in these digits, since all their assets lie under this folder.
        string folder = $"{id / 100 % 1000:D3}";
        var library = new ModelLibrary(build);
        // The machine's keys are slot numbers and its values item IDs; slot 2 holds the body,
        // which must exist in the body table or First throws.
        var parts = Kits(build).First(k => (int)k["id"]! == id)["machine"]!
            .AsObject()
            .ToDictionary(p => int.Parse(p.Key), p => (int)p.Value!);
        BodyDesign body = library.Bodies.Bodies.First(b => b.ItemId == parts[2]);

        var paint = new Material("Machine") { Name = "body_" + folder };
        paint.Properties.SetColor("_AlbedoColor", Color.Parse(body.Colours[0]));
        var sticker = library.Stickers.Draw(body).ToTexture();
        sticker.Name = folder + "/sticker.png";
        build.Bundle(Bundle, sticker.Name, sticker);
        paint.Properties.SetTexture("_tColor", sticker);
        // Split gives this path without its ending to the body meshes, so the two have to change
        // together.
        build.Bundle(Bundle, $"{folder}/body.material", paint);

        // Far below everything else that may stand in the world.
        ModelNode root = new ModelNode("kit") { Position = new Vector3(0, -20, 0) }
            .With("OpenKitModel")
            .With("Animator", ("m_controller", new ControllerRef("film")));
        ModelNode table = root.Add(new ModelNode("table"));
        // From here on the table holds the parts, each as a direct child with its place in the
        // machine as its position.
        List<Flight> flights = Split(new MachineModel(library, parts).Root, folder + "/body", table);
        // The view ends at 5 units while the root lies 20 down, so what stands near the world's
        // origin is out of its reach.
        root.Add(new ModelNode("eye"))
            .With("Camera", ("FieldOfView", 38f), ("LeastAspect", .5625f), ("Near", .02f), ("Far", 5f), ("HasHaze", false));
        root.Add(new ModelNode("light") { Rotation = Quaternion.CreateFromYawPitchRoll(2.6f, .95f, 0) })
            .With(
                "Light",
                ("SunColor", new Vector3(1.9f, 1.82f, 1.7f)),
                ("SkyColor", new Vector3(.5f, .55f, .62f)),
                ("GroundColor", new Vector3(.3f, .3f, .32f))
            );

        var contents = Contents(flights, body, library.Stickers).Shrunk(2).ToTexture();
        contents.Name = folder + "/contents.png";
        build.Bundle(Bundle, contents.Name, contents);
        // The same texture is used again as a sprite, this time under the kit's full ID.
        build.Bundle(Bundle, $"{folder}/Materials/{id}.png", new Sprite(contents) { Name = id.ToString() });

        var writer = new TemplateWriter(build, Bundle);
        writer.Write(folder + "/00", root);
        // The path is that of the template just written, and "film" is the name that the root's
        // Animator refers to.
        writer.Controller(
            folder + "/00",
            "film",
            new AnimatorController
            {
                Name = "film",
                Layers =
                [
                    new AnimatorLayer
                    {
                        Name = "Base",
                        States =
                        [
                            .. Enumerable.Range(1, 3).Select(cut => new AnimatorState { Name = $"Cut_{cut:D2}", Clip = Cut(cut, flights) }),
                        ],
                    },
                ],
            }
        );
    }

    /// <summary>Every part with what hangs on it becomes a node of its own on the table, at its place in the machine.</summary>
    private static List<Flight> Split(ModelNode machine, string bodyMaterial, ModelNode table)
    {
        var flights = new List<Flight>();
        // Next free start time in the first and in the second cut. Parts set off .16 apart in the
        // first, at 0, .16, .32, and .12 apart in the second.
        float first = 0,
            second = 0;
        Take(machine, 1, new Vector3(0, .16f, 0));
        return flights;

        // Gives the part a node on the table, copies its meshes there, and then does the same for
        // the named parts that hang on it, by way of Next. A part is listed before those, so
        // within one cut it also sets off before them.
        void Take(ModelNode part, int cut, Vector3 from)
        {
            // The machine's tree is flattened: the new node takes the part's whole world
            // transform, and the meshes keep their place relative to it. Decompose and Invert need
            // transforms without shear or zero scale for this to hold.
            Matrix4x4 world = part.World;
            Matrix4x4.Decompose(world, out Vector3 scale, out Quaternion turn, out Vector3 place);
            ModelNode home = table.Add(
                new ModelNode($"part {flights.Count + 1}")
                {
                    Position = place,
                    Rotation = turn,
                    Scale = scale,
                }
            );
            float start = cut == 1 ? first : second;
            if (cut == 1)
                first += .16f;
            else
                second += .12f;
            flights.Add(new Flight(home, cut, start, from));
            Matrix4x4.Invert(world, out Matrix4x4 back);
            var later = new List<ModelNode>();
            Collect(part);
            foreach (ModelNode next in later)
                Next(next);

            void Collect(ModelNode node)
            {
                if (node.Mesh != null)
                {
                    // World times the inverse of the part's world leaves the mesh's transform
                    // inside the part, even when several nodes lie between them.
                    Matrix4x4.Decompose(node.World * back, out Vector3 s, out Quaternion r, out Vector3 p);
                    home.Add(
                        new ModelNode(node.Name)
                        {
                            Mesh = node.Mesh,
                            Position = p,
                            Rotation = r,
                            Scale = s,
                            Material = node.Material == "body" ? bodyMaterial : node.Material,
                        }
                    );
                }
                // The whole list of names belongs to the pattern, so the test for a missing mesh
                // applies to all of them. A node that has a mesh stays with its parent even if it
                // is called "wheel"; unnamed groups are searched through.
                foreach (ModelNode child in node.Children)
                    if (child.Mesh == null && child.Name is "motor" or "wheel" or "plate" or "body" or "battery" or "roller" or "damper")
                        later.Add(child);
                    else
                        Collect(child);
            }
        }

        // Chooses cut and direction by name. All directions have some height, so none is zero,
        // which Cut relies on when it normalizes them.
        void Next(ModelNode part)
        {
            Vector3 place = part.World.Translation;
            // Wheels come in from their own side: X above zero from +.16, below zero from -.16.
            int side = MathF.Sign(place.X);
            switch (part.Name)
            {
                case "wheel":
                    Take(part, 1, new Vector3(side * .16f, .02f, 0));
                    break;
                case "motor" or "battery":
                    Take(part, 1, new Vector3(0, .2f, 0));
                    break;
                case "body":
                    Take(part, 2, new Vector3(0, .22f, 0));
                    break;
                // Plates, rollers and dampers come from the end they sit at, front or rear by the
                // sign of Z; one exactly in the middle only drops .03.
                default:
                    Take(part, 2, new Vector3(0, .03f, MathF.Sign(place.Z) * .2f));
                    break;
            }
        }
    }

    /// <summary>All parts laid out in rows, as they lie in the box.</summary>
    private static Picture Contents(List<Flight> flights, BodyDesign body, Stickers stickers)
    {
        const float width = .3f,
            gap = .008f;
        var meshes = new List<(ModelMesh, Matrix4x4)>();
        float x = 0,
            z = 0,
            row = 0;
        // Deepest parts first, so a row is as deep as its first part and little room is lost
        // beside it.
        foreach (Flight? flight in flights.OrderByDescending(f => Box(f).Size.Z).ThenBy(f => f.Cut))
        {
            (Vector3 min, Vector3 size) = Box(flight);
            // Starts a new row when the part would pass the width. After a part of .2, x is .208,
            // and one of .1 would end at .308, so it moves on. The test for x > 0 lets a part
            // wider than the row still be placed, alone.
            if (x > 0 && x + size.X > width)
            {
                x = 0;
                z = z - row - gap;
                row = 0;
            }
            // Moves the low corner of the box to x and the floor, and the box's far side to z, so
            // rows grow towards negative z.
            var place = Matrix4x4.CreateTranslation(new Vector3(x, 0, z - size.Z) - min);
            foreach ((ModelMesh? mesh, Matrix4x4 local) in Meshes(flight))
                meshes.Add((mesh, local * place));
            x += size.X + gap;
            row = MathF.Max(row, size.Z);
        }
        return ModelPicture.Draw(meshes, new Dress(Main: body.Colour(0), Sticker: stickers.Draw(body)), new Vector3(.05f, 1, -.55f));

        // Leaves out the node's position, as the rows give the part a new one; scale and turn stay
        // as in the machine.
        static IEnumerable<(ModelMesh Mesh, Matrix4x4 Place)> Meshes(Flight flight) =>
            flight.Node.Children.Select(c =>
                (c.Mesh!, c.Local * Matrix4x4.CreateScale(flight.Node.Scale) * Matrix4x4.CreateFromQuaternion(flight.Node.Rotation))
            );

        static (Vector3 Min, Vector3 Size) Box(Flight flight)
        {
            // Starts inside out so that the first vertex sets both corners. This needs a part with
            // at least one vertex and coordinates within 9 units.
            Vector3 min = new(9),
                max = new(-9);
            foreach ((ModelMesh? mesh, Matrix4x4 place) in Meshes(flight))
            foreach (ModelVertex vertex in mesh.Vertices)
            {
                var p = Vector3.Transform(vertex.Position, place);
                min = Vector3.Min(min, p);
                max = Vector3.Max(max, p);
            }
            return (min, max - min);
        }
    }

    private static AnimationClip Cut(int cut, List<Flight> flights)
    {
        // With five parts in the first cut the last sets off at .64 and the clip lasts 1.74
        // seconds. No part flies in the third cut, so its length is fixed.
        float length = cut == 3 ? 2.4f : flights.Where(f => f.Cut == cut).Max(f => f.Start) + Drop;
        var curves = new List<AnimationCurve>();
        foreach (Flight flight in flights)
        {
            string path = "table/" + flight.Node.Name;
            Vector3 home = flight.Node.Position,
                size = flight.Node.Scale;
            // Parts of other cuts still need curves, or they would keep no defined state: those
            // already fitted stand at home in full size, those still to come are scaled to zero
            // and thus hidden.
            if (flight.Cut != cut)
            {
                Add(path, "position", (0, home));
                Add(path, "scale", (0, flight.Cut < cut ? size : Vector3.Zero));
                continue;
            }
            // In fast, a little too far, and back: it clicks into place.
            float t = flight.Start;
            Vector3 over = -Vector3.Normalize(flight.From) * .003f;
            // A part starting at .16 waits hidden until then, has come 60 % of the way at .32, is
            // .003 too far at .5 and home at .58. For a start of 0 the first two keys fall on one
            // time, and Add drops the earlier.
            Add(
                path,
                "position",
                (0, home + flight.From),
                (t, home + flight.From),
                (t + .16f, home + flight.From * .4f),
                (t + .34f, home + over),
                (t + .42f, home),
                (length, home)
            );
            Add(path, "scale", (0, Vector3.Zero), (t, Vector3.Zero), (t + .06f, size), (length, size));
        }
        // The table turns on through all cuts; each has an eye of its own.
        float from = cut == 1 ? -.5f
            : cut == 2 ? .3f
            : 1.1f,
            to = from + (cut == 3 ? 1.9f : .7f);
        // In radians the cuts turn from -.5 to .2, from .3 to 1 and from 1.1 to 3, so each begins
        // a little past the end of the one before.
        Turn(
            "table",
            (0, Quaternion.CreateFromAxisAngle(Vector3.UnitY, from)),
            (length / 2, Quaternion.CreateFromAxisAngle(Vector3.UnitY, (from + to) / 2)),
            (length, Quaternion.CreateFromAxisAngle(Vector3.UnitY, to))
        );
        (Vector3 begin, Vector3 end) = cut switch
        {
            1 => (new Vector3(0, .42f, -.46f), new Vector3(0, .34f, -.44f)),
            2 => (new Vector3(.1f, .2f, -.52f), new Vector3(-.06f, .26f, -.48f)),
            _ => (new Vector3(0, .12f, -.4f), new Vector3(0, .22f, -.54f)),
        };
        Add("eye", "position", (0, begin), (length, end));
        Turn("eye", (0, Facing(begin)), (length, Facing(end)));
        return new AnimationClip
        {
            Name = $"Cut_{cut:D2}",
            Length = length,
            Curves = [.. curves],
        };

        // Three numbers for each key lie one after another in Values. Times and Values both go
        // through Distinct, which keeps their counts matched.
        void Add(string path, string property, params (float Time, Vector3 Value)[] keys) =>
            curves.Add(
                new AnimationCurve
                {
                    Path = path,
                    Property = property,
                    Width = 3,
                    Times = [.. Distinct(keys).Select(k => k.Time)],
                    Values = [.. Distinct(keys).SelectMany(k => new[] { k.Value.X, k.Value.Y, k.Value.Z })],
                }
            );

        // Four numbers to a key, and no sifting of equal times, so callers must pass rising ones.
        void Turn(string path, params (float Time, Quaternion Value)[] keys) =>
            curves.Add(
                new AnimationCurve
                {
                    Path = path,
                    Property = "rotation",
                    Width = 4,
                    Times = [.. keys.Select(k => k.Time)],
                    Values = [.. keys.SelectMany(k => new[] { k.Value.X, k.Value.Y, k.Value.Z, k.Value.W })],
                }
            );

        // Of keys at one time the last counts.
        static IEnumerable<(float Time, Vector3 Value)> Distinct((float Time, Vector3 Value)[] keys) =>
            keys.Where((k, i) => i + 1 == keys.Length || keys[i + 1].Time > k.Time);

        // Turns +Z towards a point .02 above the table's middle. A positive pitch tips +Z down,
        // hence the minus: from (0, .12, -.4) the way has Y of about -.243, which gives a pitch of
        // about .245 and no yaw.
        static Quaternion Facing(Vector3 eye)
        {
            var way = Vector3.Normalize(new Vector3(0, .02f, 0) - eye);
            return Quaternion.CreateFromYawPitchRoll(MathF.Atan2(way.X, way.Z), -MathF.Asin(way.Y), 0);
        }
    }
}
