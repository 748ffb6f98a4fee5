using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>The room in which a machine is put on the table: a desk at its real size, and a floor with room for a machine as large as a
/// car.</summary>
internal sealed class WorkroomStep : Step
{
    const string Folder = "Menu/Workroom/";
    const float Left = -3.2f, Right = 3.2f, Back = -12.2f, Front = 1.5f, Height = 2.7f, DeskTop = .75f;
    static readonly Vector3 Desk = new(0, DeskTop, 1.06f);
    static readonly Vector2 DeskSize = new(1.8f, .8f);

    public override string Name => "workroom";
    public override IReadOnlyList<string> Code => ModelCode.Of("Scenery", "Drawing");

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("workroom", Write, "")];

    static void Write(PieceBuild build)
    {
        build.BuiltIn(Folder + "material", new Material("Machine") { Name = "workroom" });
        var room = new NodeData { Name = "workroom" };
        Add("walls", Walls());
        Add("furniture", Furniture());
        Add("things", Things());
        // Free of furniture
        Surface("floor", new Vector3(-.15f, 0, -8.6f), new Vector2(5.6f, 6.4f));
        Surface("desk", Desk, DeskSize);
        var light = new NodeData { Name = "light", Rotation = Quaternion.CreateFromYawPitchRoll(.9f, 1.0f, 0) };
        light.Add("Light").With("SunColor", new Vector3(1.05f, .98f, .86f)).With("SkyColor", new Vector3(.30f, .32f, .35f))
            .With("GroundColor", new Vector3(.20f, .17f, .14f));
        room.Children.Add(light);
        var camera = new NodeData { Name = "camera", Position = new Vector3(0, 1.36f, .06f) };
        camera.Add("Camera").With("FieldOfView", 50f).With("Near", .02f).With("Far", 20f).With("Depth", -20f).With("HasHaze", false);
        room.Children.Add(camera);
        build.BuiltIn(Folder + "Room", room);

        void Add(string name, Soup soup)
        {
            build.BuiltIn(Folder + name, TemplateWriter.ToEngine(ModelMesh.From(soup)));
            var node = new NodeData { Name = name };
            node.Add("MeshFilter").With("m_mesh", new AssetRef(Folder + name));
            node.Add("MeshRenderer").With("m_materials", new object[] { new AssetRef(Folder + "material") });
            room.Children.Add(node);
        }

        void Surface(string name, Vector3 centre, Vector2 size)
        {
            var node = new NodeData { Name = name + " surface", Position = centre };
            node.Add("ARSurface").With("m_size", size);
            room.Children.Add(node);
        }
    }

    static Soup Walls()
    {
        var soup = new Soup();
        float width = Right - Left, depth = Front - Back, middle = (Back + Front) / 2;
        uint[] boards = [0xB98A5A, 0xC29264, 0xAF8152, 0xBC8F60];
        const int planks = 24;
        for (var i = 0; i < planks; i++)
            soup.Box(new Vector3(Left + (i + .5f) * width / planks, -.01f, middle), new Vector3(width / planks - .003f, .02f, depth), .001f,
            new Paint(boards[i * 7 % 4], Finish.Wood));
        Wall(new Vector3(0, 0, Front + .02f), new Vector3(width, 1, .04f));
        Wall(new Vector3(0, 0, Back - .02f), new Vector3(width, 1, .04f));
        Wall(new Vector3(Left - .02f, 0, middle), new Vector3(.04f, 1, depth));
        Wall(new Vector3(Right + .02f, 0, middle), new Vector3(.04f, 1, depth));
        soup.Box(new Vector3(0, Height + .02f, middle), new Vector3(width, .04f, depth), 0, new Paint(0xF2EEE2, Finish.Matt));
        // Daylight from the left, and the door by which one came.
        soup.Box(new Vector3(Left + .01f, 1.55f, -.6f), new Vector3(.06f, 1.24f, 1.74f), .01f, new Paint(0xF6F3EA, Finish.Plain));
        foreach (var pane in new[] { -1, 1 }) soup.Box(new Vector3(Left + .03f, 1.55f, -.6f + pane * .41f), new Vector3(.04f, 1.1f, .76f),
            0, new Paint(0xDDF0FF, Finish.Glow));
        soup.Box(new Vector3(1.7f, 1.02f, Back + .01f), new Vector3(.92f, 2.04f, .05f), .008f, new Paint(0x2C7A6B, Finish.Plain));
        soup.Ball(new Vector3(1.34f, 1.0f, Back + .06f), .028f, 14, Paint.Brass);
        return soup;

        void Wall(Vector3 foot, Vector3 size)
        {
            soup.Box(foot + new Vector3(0, .5f, 0), size with { Y = 1 }, 0, new Paint(0x2F6E63, Finish.Matt));
            soup.Box(foot + new Vector3(0, 1 + (Height - 1) / 2, 0), size with { Y = Height - 1 }, 0, new Paint(0xEADFC6, Finish.Matt));
            soup.Box(foot + new Vector3(0, 1, 0), new Vector3(size.X + .012f, .05f, size.Z + .012f), .004f,
                new Paint(0xD9A441, Finish.Plain));
        }
    }

    static Soup Furniture()
    {
        var soup = new Soup();
        var wood = new Paint(0xD2A268, Finish.Wood);
        soup.Box(Desk - new Vector3(0, .02f, 0), new Vector3(DeskSize.X, .04f, DeskSize.Y), .006f, wood);
        foreach (var side in new[] { -1, 1 })
            foreach (var end in new[] { -1, 1 })
                soup.Box(new Vector3(side * .84f, (DeskTop - .04f) / 2, Desk.Z + end * .34f), new Vector3(.05f, DeskTop - .04f, .05f),
                .005f, Paint.Chassis);
        for (var i = 0; i < 3; i++)
        {
            soup.Box(new Vector3(.58f, .60f - i * .19f, Desk.Z), new Vector3(.40f, .18f, .62f), .005f, new Paint(0xE0553F, Finish.Plain));
            soup.Box(new Vector3(.58f, .60f - i * .19f, Desk.Z - .32f), new Vector3(.14f, .018f, .02f), .004f, Paint.Steel);
        }
        // The cutting mat lies flat enough to race on.
        soup.Box(Desk + new Vector3(0, -.0008f, -.06f), new Vector3(.62f, .003f, .46f), .0008f, new Paint(0x1F6F5C, Finish.Rubber));
        for (var i = 0; i < 12; i++) soup.Box(Desk + new Vector3(-.275f + i * .05f, .0008f, -.06f), new Vector3(.0012f, .0002f, .40f), 0,
            new Paint(0x7FC4B2, Finish.Matt));
        for (var i = 0; i < 9; i++) soup.Box(Desk + new Vector3(0, .0008f, -.26f + i * .05f), new Vector3(.55f, .0002f, .0012f), 0,
            new Paint(0x7FC4B2, Finish.Matt));
        // Tools on their board.
        soup.Box(new Vector3(0, 1.34f, Front - .012f), new Vector3(1.7f, .72f, .024f), .004f, new Paint(0xF0B43A, Finish.Plain));
        uint[] handles = [0xE0553F, 0x2F62B8, 0x1F6F5C, 0x2A2A30];
        for (var i = 0; i < 11; i++)
        {
            float x = -.72f + i * .144f, length = .14f + i * 5 % 4 * .04f;
            soup.Rod(new Vector3(x, 1.60f - length, Front - .04f), new Vector3(x, 1.60f, Front - .04f), .016f, .004f, 12,
                new Paint(handles[i % 4], Finish.Rubber));
            soup.Rod(new Vector3(x, 1.60f - length * 2, Front - .04f), new Vector3(x, 1.60f - length, Front - .04f), .005f, .001f, 10,
                Paint.Steel);
        }
        // A shelf full of kits.
        for (var row = 0; row < 4; row++)
        {
            soup.Box(new Vector3(Right - .17f, .35f + row * .5f, -1.2f), new Vector3(.34f, .03f, 2.4f), .003f, wood);
            for (var i = 0; i < 9; i++)
                soup.Box(new Vector3(Right - .19f, .365f + row * .5f + .11f, -2.25f + i * .26f),
                new Vector3(.24f, .18f + (i + row) % 3 * .03f, .22f), .003f,
                    new Paint(new uint[] { 0x3C8FE0, 0xE05A4A, 0x4FB85C, 0xF0B43A, 0x8A62D8 }[(i * 3 + row) % 5], Finish.Plain));
        }
        soup.Add(new Soup().Lathe([new(0, .0f), new(.19f, 0), new(.19f, .03f), new(.03f, .05f), new(.03f, .44f), new(.18f, .46f),
            new(.18f, .50f), new(0, .505f)], 30, new Paint(0x2B2F36, Finish.Rubber)),
            Matrix4x4.CreateTranslation(-1.25f, 0, .55f));
        return soup;
    }

    static Soup Things()
    {
        var soup = new Soup();
        var random = new Random(5);
        Vector2[] places = [new(-.16f, .27f), new(.06f, .30f), new(.27f, .27f), new(-.42f, -.02f), new(.42f, .06f), new(.46f, -.22f),
            new(-.46f, -.26f), new(.7f, .2f), new(-.7f, .1f)];
        foreach (var place in places)
        {
            var (thing, _) = Props.Pick("shop", random);
            soup.Add(thing, Matrix4x4.CreateRotationY(random.NextSingle() * 6)
                * Matrix4x4.CreateTranslation(Desk + new Vector3(place.X, 0, place.Y)));
        }
        var metal = new Paint(0x2F6E63, Finish.Metallic);
        var foot = Desk + new Vector3(-.34f, 0, .30f);
        soup.Cylinder(foot, .075f, .018f, .004f, 28, metal);
        soup.Tube([foot, foot + new Vector3(0, .22f, 0), foot + new Vector3(.03f, .36f, -.03f), foot + new Vector3(.13f, .46f, -.10f)],
            .007f, 10, metal);
        soup.Add(new Soup().Lathe([new(.02f, .07f), new(.075f, 0), new(.07f, .001f), new(.0f, .012f)], 26, i => i < 1 ? metal
            : new Paint(0xFFF2C8, Finish.Glow)),
            Matrix4x4.CreateRotationX(.3f) * Matrix4x4.CreateTranslation(foot + new Vector3(.15f, .39f, -.12f)));
        return soup;
    }
}
