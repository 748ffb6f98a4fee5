using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>The room in which the menus show a machine: a workshop wall out of focus, a dark floor that mirrors, two rings of
/// light.</summary>
internal sealed class GarageStep : Step
{
    const string Folder = "Menu/Garage/";
    const float Radius = .62f, Height = .38f;
    const int Sides = 48;

    public override string Name => "garage";
    public override IReadOnlyList<string> Code => ModelCode.Of("Scenery", "Drawing");

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("garage", Write, "")];

    static void Write(PieceBuild build)
    {
        var texture = Wall().ToTexture();
        (texture.Name, texture.Repeats) = (Folder + "wall_picture", true);
        build.BuiltIn(texture.Name, texture);
        build.BuiltIn(Folder + "wall_material", new Material("Unlit") { Name = "garage wall", MainTexture = texture });
        build.BuiltIn(Folder + "floor_material", new Material("GarageFloor") { Name = "garage floor", Queue = 3000 });

        var stage = new NodeData { Name = "garage" };
        Add("wall", ModelMesh.From(Cylinder()));
        Add("floor", ModelMesh.From(Disc()));
        var light = new NodeData { Name = "light", Rotation = Facing(new Vector3(-.50f, -.95f, .45f)) };
        light.Add("Light").With("SunColor", new Vector3(1.90f, 1.82f, 1.70f)).With("SkyColor", new Vector3(.34f, .40f, .50f))
            .With("GroundColor", new Vector3(.16f, .15f, .17f)).With("CullingMask", Mask);
        stage.Children.Add(light);
        var camera = new NodeData { Name = "camera", Position = new Vector3(0, .28f, .36f) };
        camera.Add("Camera").With("Near", .01f).With("Far", 4f).With("Depth", -20f).With("CullingMask", Mask).With("HasHaze", false);
        stage.Children.Add(camera);
        build.BuiltIn(Folder + "Stage", stage);

        void Add(string name, ModelMesh mesh)
        {
            build.BuiltIn(Folder + name, TemplateWriter.ToEngine(mesh));
            var node = new NodeData { Name = name };
            node.Add("MeshFilter").With("m_mesh", new AssetRef(Folder + name));
            node.Add("MeshRenderer").With("m_materials", new object[] { new AssetRef($"{Folder}{name}_material") });
            stage.Children.Add(node);
        }
    }

    /// <summary>All but the courses' colliders: so the garage's light is the one that fits its camera best.</summary>
    static int Mask => ~(1 << Protocol.SceneLayers.Find("BGCollide"));

    static Quaternion Facing(Vector3 direction)
    {
        direction = Vector3.Normalize(direction);
        return Quaternion.CreateFromYawPitchRoll(MathF.Atan2(direction.X, direction.Z), MathF.Asin(-direction.Y), 0);
    }

    static Vector3 On(int i, float r, float y)
    {
        var (sin, cos) = MathF.SinCos(i * MathF.Tau / Sides);
        return new Vector3(sin * r, y, cos * r);
    }

    /// <summary>Seen from inside; the picture goes round twice.</summary>
    static Soup Cylinder()
    {
        var soup = new Soup();
        var white = new Paint(0xFFFFFF, Finish.Plain);
        for (var i = 0; i < Sides; i++)
        {
            Corner C(int k, float y) => new(On(k, Radius, y * Height), new Vector2(k * 2f / Sides, y));
            soup.Quad(C(i, 0), C(i, 1), C(i + 1, 1), C(i + 1, 0), white);
        }
        return soup;
    }

    static Soup Disc()
    {
        var soup = new Soup();
        for (var i = 0; i < Sides; i++) soup.Triangle(Vector3.Zero, On(i, Radius, 0), On(i + 1, Radius, 0),
            new Paint(0xFFFFFF, Finish.Plain));
        return soup;
    }

    /// <summary>Shelves, tools on a board, a poster.</summary>
    static Picture Wall() => Brush.Blurred(Picture.Draw(1024, 256, canvas =>
    {
        var b = new Brush(canvas, 1024, 256, 11);
        b.Fade(0, 256, 0x2C3A5C, 0x24304E);
        for (var bay = 0; bay < 4; bay++)
        {
            float x = bay * 256;
            if (bay % 2 == 1)
            {
                b.Box(x + 20, 14, 216, 176, 0x55698F);
                for (var i = 0; i < 7; i++)
                {
                    float at = x + 44 + i * 26, length = b.Between(60, 130);
                    b.Box(at, 34, 8, length, b.Pick<uint>(0xD84C48, 0xD8B440, 0x3AA8D0, 0xC8CCD4));
                    b.Box(at - 4, 24, 16, 18, 0xD8DCE2, 1, 3);
                }
                continue;
            }
            b.Box(x + 8, 6, 240, 186, 0x35507E);
            for (var row = 0; row < 2; row++)
            {
                float floor = 92 + row * 92;
                for (var at = x + 18; at < x + 210;)
                {
                    float w = b.Between(16, 34), h = b.Between(32, 68);
                    b.Box(at, floor - h, w, h, b.Pick<uint>(0xD0B45A, 0x3CB878, 0xC84C40, 0x5AA0D8, 0xC8A070, 0x3A80C0, 0xE88A3C), 1, 2);
                    b.Box(at + 2, floor - h * .66f, w - 4, h * .26f, 0xF0EEE4, .9f, 1);
                    at += w + b.Between(6, 14);
                }
                b.Box(x + 8, floor, 240, 7, 0x8A6038);
            }
        }
        b.Box(498, 10, 36, 150, 0xE8632A);
        b.Box(0, 200, 1024, 9, 0xD09A38);
        b.Box(0, 209, 1024, 47, 0x1E2440);
    }), 2.6f);
}
