/*
 * Builds a furnished room as one node tree, together with the meshes, pictures and materials it
 * refers to by path. Write calls the shape methods, wraps their soups with its local functions and
 * stores the room last, when its children are complete. Things must run before the desk's pictures
 * are drawn, because its list of shades goes into both pictures and also becomes the obstacles.
 * Positions are in metres, with z growing towards the wall behind the desk; DeskPicture's
 * rectangles and the shades are in millimetres from the desk's far left corner.
 */
using System.Numerics;
using SkiaSharp;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>The room in which a machine is put on the table: a desk at its real size, and a floor with room for a machine as large as a
/// car.</summary>
internal sealed class WorkroomStep : Step
{
    private const string Folder = "Menu/Workroom/";
    /// <summary>
    /// Inner faces of the room, 6.4 wide and 15.7 long. Walls puts its boxes outside these bounds.
    /// </summary>
    private const float Left = -3.2f,
        Right = 3.2f,
        Back = -14.2f,
        Front = 1.5f,
        Height = 2.7f,
        DeskTop = .75f;
    /// <summary>
    /// Middle of the desk's top, at the height where machines stand. With a depth of .8 the desk
    /// ends at z = 1.46, .04 short of the wall.
    /// </summary>
    private static readonly Vector3 Desk = new(0, DeskTop, 1.06f);
    private static readonly Vector2 DeskSize = new(1.8f, .8f);

    public override string Name => "workroom";
    public override IReadOnlyList<string> Code => ModelCode.Of("Scenery", "Drawing");

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("workroom", Write, Given: "")];

    private static void Write(PieceBuild build)
    {
        // The default material of Add below, which finds it by this path.
        build.BuiltIn(Folder + "material", new Material("Machine") { Name = "workroom" });
        var room = new NodeData { Name = "workroom" };
        Add("walls", Walls());
        Add("furniture", Furniture());
        (Soup? things, List<SKPoint3>? shades) = Things();
        Add("things", things);
        var desk = SKRect.Create(DeskPicture.Width, DeskPicture.Depth);
        // The rectangle must be the same for drawing and for placing, or the painted shades slip
        // away from the things that throw them. Heights from below: wood -.0015, this picture
        // -.0012, rubber -.0005, mat picture -.0004, machines 0. Keep this order when moving a
        // layer.
        Lay("desk_top", "Lit", DeskPicture.Draw(desk, 2048, shades), OnDesk(desk, -.0012f));
        Lay("mat", "Lit", DeskPicture.Draw(DeskPicture.Mat, 1536, shades), OnDesk(DeskPicture.Mat, -.0004f));
        Lay("back_wall", "Unlit", GarageWall.Picture(), BackWall());
        Add("aim", Aim());
        // Free of furniture. Only the first has room for a machine as large as a car.
        Surface("floor", new Vector3(-.15f, 0, -10.6f), new Vector2(5.6f, 6.4f));
        // Reaches from z = -7.3 to .3 and so ends before the stool, whose foot begins at .36. At x
        // = 2.5 it also stays clear of the shelf at 2.86.
        Surface("floor before the desk", new Vector3(0, 0, -3.5f), new Vector2(5, 7.6f));
        // Spans x from -.80 to .36, between the left legs, which end at -.815, and the drawers,
        // which begin at .38.
        Surface("floor below the desk", new Vector3(-.22f, 0, .7f), new Vector2(1.16f, 1.2f));
        Surface("desk", Desk, DeskSize);
        // Machines stand beside what throws a shade.
        foreach (SKPoint3 shade in shades)
        {
            // Undoes the conversion in Shade: (560, 100, 90) becomes x = -.34, z = .30 and a
            // radius of .09.
            var foot = new Vector3(shade.X / 1000 - DeskSize.X / 2, 0, DeskSize.Y / 2 - shade.Y / 1000);
            var thing = new NodeData { Name = "thing", Position = Desk + foot };
            thing.Add("ARObstacle").With("m_radius", shade.Z / 1000);
            room.Children.Add(thing);
        }
        var light = new NodeData { Name = "light", Rotation = Quaternion.CreateFromYawPitchRoll(.9f, 1.0f, 0) };
        light
            .Add("Light")
            .With("SunColor", new Vector3(1.05f, .98f, .86f))
            .With("SkyColor", new Vector3(.30f, .32f, .35f))
            .With("GroundColor", new Vector3(.20f, .17f, .14f));
        room.Children.Add(light);
        // One metre before the desk's middle and .61 above its top. The far limit of 20 exceeds
        // the room's longest diagonal of about 17, so no corner is cut off.
        var camera = new NodeData { Name = "camera", Position = new Vector3(0, 1.36f, .06f) };
        camera.Add("Camera").With("FieldOfView", 50f).With("Near", .02f).With("Far", 20f).With("Depth", -20f).With("HasHaze", false);
        room.Children.Add(camera);
        // Comes after the last child has been added to the room.
        build.BuiltIn(Folder + "Room", room);

        // Stores the mesh and hangs a node on the room that refers to it. The name is path, mesh
        // and node at once, so a second call with the same name would write to the same path.
        void Add(string name, Soup soup, string material = "material")
        {
            build.BuiltIn(Folder + name, TemplateWriter.ToEngine(ModelMesh.From(soup)));
            var node = new NodeData { Name = name };
            node.Add("MeshFilter").With("m_mesh", new AssetRef(Folder + name));
            node.Add("MeshRenderer").With("m_materials", new object[] { new AssetRef(Folder + material) });
            room.Children.Add(node);
        }

        // Gives the soup a picture of its own. The suffixes keep picture and material apart from
        // the mesh, which takes the bare name; the material's suffix is repeated in the call to
        // Add.
        void Lay(string name, string shader, Picture picture, Soup soup)
        {
            var texture = picture.ToTexture();
            texture.Name = $"{Folder}{name}_picture";
            build.BuiltIn(texture.Name, texture);
            build.BuiltIn($"{Folder}{name}_material", new Material(shader) { Name = name, MainTexture = texture });
            Add(name, soup, name + "_material");
        }

        // Holds only a place and a size, without a mesh; the visible floor and desk come from
        // Walls and Furniture.
        void Surface(string name, Vector3 centre, Vector2 size)
        {
            var node = new NodeData { Name = name + " surface", Position = centre };
            node.Add("ARSurface").With("m_size", size);
            room.Children.Add(node);
        }
    }

    private static Soup Walls()
    {
        var soup = new Soup();
        float width = Right - Left,
            depth = Front - Back,
            middle = (Back + Front) / 2;
        uint[] boards = [0xB98A5A, 0xC29264, 0xAF8152, 0xBC8F60];
        const int planks = 24;
        // Planks are .267 wide less a joint of .003, with their tops at height 0. As 7 leaves 3
        // when divided by 4, the colours run 0, 3, 2, 1, and neighbours differ.
        for (int i = 0; i < planks; i++)
            soup.Box(
                new Vector3(Left + (i + .5f) * width / planks, -.01f, middle),
                new Vector3(width / planks - .003f, .02f, depth),
                .001f,
                new Paint(boards[i * 7 % 4], Finish.Wood)
            );
        soup.Box(new Vector3(0, -.03f, middle), new Vector3(width, .02f, depth), 0, new Paint(0x7A5632, Finish.Wood)); // seen in the joints
        // Moved outwards by half the thickness of .04, so that the inner face lies on Front
        // itself. The same goes for the other three.
        Wall(new Vector3(0, 0, Front + .02f), new Vector3(width, 1, .04f));
        Wall(new Vector3(0, 0, Back - .02f), new Vector3(width, 1, .04f));
        Wall(new Vector3(Left - .02f, 0, middle), new Vector3(.04f, 1, depth));
        Wall(new Vector3(Right + .02f, 0, middle), new Vector3(.04f, 1, depth));
        soup.Box(new Vector3(0, Height + .02f, middle), new Vector3(width, .04f, depth), 0, new Paint(0xF2EEE2, Finish.Matt));
        // Daylight from the left, and the door by which one came.
        soup.Box(new Vector3(Left + .01f, 1.55f, -.6f), new Vector3(.06f, 1.24f, 1.74f), .01f, new Paint(0xF6F3EA, Finish.Plain));
        // The panes stand .01 further into the room than the frame, which would otherwise hide
        // them. Between them .06 of frame is left as a bar.
        foreach (int pane in new[] { -1, 1 })
            soup.Box(
                new Vector3(Left + .03f, 1.55f, -.6f + pane * .41f),
                new Vector3(.04f, 1.1f, .76f),
                0,
                new Paint(0xDDF0FF, Finish.Glow)
            );
        soup.Box(new Vector3(1.7f, 1.02f, Back + .01f), new Vector3(.92f, 2.04f, .05f), .008f, new Paint(0x2C7A6B, Finish.Plain));
        // The knob sits .10 from the leaf's edge and just touches its face at Back + .035.
        soup.Ball(new Vector3(1.34f, 1.0f, Back + .06f), .028f, 14, Paint.Brass);
        return soup;

        // Splits the wall at a height of 1 into a dark lower and a light upper part, 1.7 high,
        // with a rail over the joint that stands out by .006. The Y of size is ignored.
        void Wall(Vector3 foot, Vector3 size)
        {
            soup.Box(foot + new Vector3(0, .5f, 0), size with { Y = 1 }, 0, new Paint(0x2F6E63, Finish.Matt));
            soup.Box(foot + new Vector3(0, 1 + (Height - 1) / 2, 0), size with { Y = Height - 1 }, 0, new Paint(0xEADFC6, Finish.Matt));
            soup.Box(
                foot + new Vector3(0, 1, 0),
                new Vector3(size.X + .012f, .05f, size.Z + .012f),
                .004f,
                new Paint(0xD9A441, Finish.Plain)
            );
        }
    }

    private static Soup Furniture()
    {
        var soup = new Soup();
        var wood = new Paint(0xD2A268, Finish.Wood);
        // A little lower than machines stand, so that their shadow lies on the mat.
        soup.Box(Desk - new Vector3(0, .0215f, 0), new Vector3(DeskSize.X, .04f, DeskSize.Y), .006f, wood);
        foreach (int side in new[] { -1, 1 })
        foreach (int end in new[] { -1, 1 })
            soup.Box(
                new Vector3(side * .84f, (DeskTop - .04f) / 2, Desk.Z + end * .34f),
                new Vector3(.05f, DeskTop - .04f, .05f),
                .005f,
                Paint.Chassis
            );
        for (int i = 0; i < 3; i++)
        {
            // Drawers are .18 high at a spacing of .19, which leaves a joint of .01. The handles
            // are set on the side with the smaller z, facing the room.
            soup.Box(new Vector3(.58f, .60f - i * .19f, Desk.Z), new Vector3(.40f, .18f, .62f), .005f, new Paint(0xE0553F, Finish.Plain));
            soup.Box(new Vector3(.58f, .60f - i * .19f, Desk.Z - .32f), new Vector3(.14f, .018f, .02f), .004f, Paint.Steel);
        }
        soup.Box(Desk + new Vector3(0, -.0020f, -.06f), new Vector3(.62f, .003f, .46f), .0008f, new Paint(0x124A40, Finish.Rubber));
        // A shelf full of kits.
        for (int row = 0; row < 4; row++)
        {
            soup.Box(new Vector3(Right - .17f, .35f + row * .5f, -1.2f), new Vector3(.34f, .03f, 2.4f), .003f, wood);
            // Neighbours are 3 apart in a list of five colours, so five in a row all differ; the
            // row number shifts the sequence, so the kits above one another differ too.
            for (int i = 0; i < 9; i++)
                soup.Box(
                    new Vector3(Right - .19f, .365f + row * .5f + .11f, -2.25f + i * .26f),
                    new Vector3(.24f, .18f + (i + row) % 3 * .03f, .22f),
                    .003f,
                    new Paint(new uint[] { 0x3C8FE0, 0xE05A4A, 0x4FB85C, 0xF0B43A, 0x8A62D8 }[(i * 3 + row) % 5], Finish.Plain)
                );
        }
        // The outline begins and ends at radius 0, which closes the stool below and above.
        soup.Add(
            new Soup().Lathe(
                [
                    new(0, .0f),
                    new(.19f, 0),
                    new(.19f, .03f),
                    new(.03f, .05f),
                    new(.03f, .44f),
                    new(.18f, .46f),
                    new(.18f, .50f),
                    new(0, .505f),
                ],
                30,
                new Paint(0x2B2F36, Finish.Rubber)
            ),
            Matrix4x4.CreateTranslation(-1.25f, 0, .55f)
        );
        return soup;
    }

    /// <summary>A part of the desk's top, in millimetres from its far left corner.</summary>
    private static Soup OnDesk(SKRect part, float above)
    {
        var soup = new Soup();
        // v = 0 is the rectangle's bottom edge, nearest the room, and v = 1 its top edge at the
        // wall, since millimetres count from the far side. A rectangle of 1800 by 800 gives x from
        // -.9 to .9 and z from -.4 to .4.
        Corner At(float u, float v) =>
            new(
                Desk
                    + new Vector3(
                        (part.Left + u * part.Width) / 1000 - DeskSize.X / 2,
                        above,
                        DeskSize.Y / 2 - (part.Bottom - v * part.Height) / 1000
                    ),
                new Vector2(u, v)
            );
        soup.Quad(At(0, 0), At(0, 1), At(1, 1), At(1, 0), new Paint(0xFFFFFF, Finish.Plain));
        return soup;
    }

    /// <summary>The garage's wall at twice its size, on the desk's far edge; the picture's lower third is a mirror image.</summary>
    private static Soup BackWall()
    {
        // The share of the picture's height taken by the mirror image. With a depth half the
        // height it is one third, and the quad shows only what lies above.
        const float half = 1.95f,
            high = 2 * GarageWall.Height,
            foot = GarageWall.Depth / (GarageWall.Depth + GarageWall.Height);
        var soup = new Soup();
        // Lies .01 before the wall's inner face, so that the wall doesn't cover it.
        Corner At(int u, int v) =>
            new(new Vector3((u * 2 - 1) * half, DeskTop + v * high, Front - .01f), new Vector2(u, v == 0 ? foot : 1));
        soup.Quad(At(0, 0), At(0, 1), At(1, 1), At(1, 0), new Paint(0xFFFFFF, Finish.Plain));
        return soup;
    }

    /// <summary>The ring where the machine will stand, one metre wide to each side.</summary>
    private static Soup Aim()
    {
        var soup = new Soup();
        const int sides = 64;
        // For i = sides the angle is a full turn and the point falls on the first one again, so
        // the last quad closes the ring. The height of .02 keeps it above the floor.
        static Vector3 On(int i, float radius)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.Tau / sides);
            return new Vector3(cos * radius, .02f, sin * radius);
        }
        foreach ((float inner, float outer) in new[] { (.93f, 1f), (1.09f, 1.11f) })
            for (int i = 0; i < sides; i++)
                soup.Quad(On(i, inner), On(i + 1, inner), On(i + 1, outer), On(i, outer), new Paint(0xFFCF24, Finish.Glow));
        return soup;
    }

    private static (Soup Things, List<SKPoint3> Shades) Things()
    {
        var soup = new Soup();
        var shades = new List<SKPoint3>();
        // The fixed seed gives the same things on a rebuild. Pick and the turn below draw from one
        // sequence, so a place inserted in the list changes what stands on those after it.
        var random = new Random(5);
        // Metres from the desk's middle, y towards the wall. They must stay within .9 and .4, less
        // the thing's radius, or it hangs over the edge.
        Vector2[] places =
        [
            new(-.16f, .27f),
            new(.06f, .30f),
            new(.27f, .27f),
            new(-.42f, -.02f),
            new(.42f, .06f),
            new(.46f, -.22f),
            new(-.46f, -.26f),
            new(.7f, .2f),
            new(-.7f, .1f),
        ];
        foreach (Vector2 place in places)
        {
            (Soup? thing, float radius) = Props.Pick("shop", random);
            // Turned about its own axis first and then moved; the other way round it would circle
            // the room's origin. The angle is in radians, so 6 is nearly a full turn.
            soup.Add(
                thing,
                Matrix4x4.CreateRotationY(random.NextSingle() * 6) * Matrix4x4.CreateTranslation(Desk + new Vector3(place.X, 0, place.Y))
            );
            Shade(place, radius);
        }
        // The lamp is no pick from Props, so its shade is entered by hand, a little wider than its
        // foot of .075. The place must match foot below.
        Shade(new Vector2(-.34f, .30f), .09f);
        var metal = new Paint(0x2F6E63, Finish.Metallic);
        Vector3 foot = Desk + new Vector3(-.34f, 0, .30f);
        soup.Cylinder(foot, .075f, .018f, .004f, 28, metal);
        soup.Tube(
            [foot, foot + new Vector3(0, .22f, 0), foot + new Vector3(.03f, .36f, -.03f), foot + new Vector3(.13f, .46f, -.10f)],
            .007f,
            10,
            metal
        );
        // The first stretch of the outline is the metal outside; from the rim inwards it glows.
        // The tilt comes before the move to the end of the arm.
        soup.Add(
            new Soup().Lathe([new(.02f, .07f), new(.075f, 0), new(.07f, .001f), new(.0f, .012f)], 26, i =>
                i < 1 ? metal : new Paint(0xFFF2C8, Finish.Glow)
            ),
            Matrix4x4.CreateRotationX(.3f) * Matrix4x4.CreateTranslation(foot + new Vector3(.15f, .39f, -.12f))
        );
        return (soup, shades);

        // Turns metres from the desk's middle into millimetres from its far left corner, the
        // measure that DeskPicture takes: (-.34, .30) with .09 becomes (560, 100, 90). Write turns
        // it back for the obstacles, so change both together.
        void Shade(Vector2 place, float radius) =>
            shades.Add(new SKPoint3((place.X + DeskSize.X / 2) * 1000, (DeskSize.Y / 2 - place.Y) * 1000, radius * 1000));
    }
}
