/*
 * Builds the menu's room as engine assets: a wall cylinder, a floor disc, their materials, a light
 * and a camera. Write registers the texture and materials under one folder, then gathers four
 * child nodes in a stage node and registers that last. Nodes refer to meshes and materials by
 * path, so the names must agree. Cylinder and Disc make the shapes from the same ring of points
 * that On computes.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>The room in which the menus show a machine: a workshop wall out of focus, a dark floor that mirrors, two rings of
/// light.</summary>
internal sealed class GarageStep : Step
{
    private const string Folder = "Menu/Garage/";
    private const float Radius = .62f,
        Height = GarageWall.Height,
        Depth = GarageWall.Depth;
    /// <summary>
    /// Wall and floor share this count and the radius, so the floor's rim meets the wall corner for
    /// corner.
    /// </summary>
    private const int Sides = 48;

    public override string Name => "garage";
    public override IReadOnlyList<string> Code => ModelCode.Of("Scenery", "Drawing");

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("garage", Write, Given: "")];

    private static void Write(PieceBuild build)
    {
        var texture = GarageWall.Picture().ToTexture();
        texture.Name = Folder + "wall_picture";
        // The wall's u runs from .5 to 2.5, so the picture has to repeat.
        texture.Repeats = true;
        build.BuiltIn(texture.Name, texture);
        build.BuiltIn(Folder + "wall_material", new Material("Unlit") { Name = "garage wall", MainTexture = texture });
        build.BuiltIn(Folder + "floor_material", new Material("GarageFloor") { Name = "garage floor", Queue = 3000 });

        var stage = new NodeData { Name = "garage" };
        Add("wall", ModelMesh.From(Cylinder()));
        Add("floor", ModelMesh.From(Disc()));
        var light = new NodeData { Name = "light", Rotation = Facing(new Vector3(-.50f, -.95f, .45f)) };
        light
            .Add("Light")
            .With("SunColor", new Vector3(1.90f, 1.82f, 1.70f))
            .With("SkyColor", new Vector3(.34f, .40f, .50f))
            .With("GroundColor", new Vector3(.16f, .15f, .17f))
            .With("CullingMask", Mask);
        stage.Children.Add(light);
        // Stands inside the cylinder, .36 from the axis where the wall is at .62; the far plane of
        // 4 lies well beyond the opposite wall.
        var camera = new NodeData { Name = "camera", Position = new Vector3(0, .28f, .36f) };
        camera
            .Add("Camera")
            .With("LeastAspect", .5625f)
            .With("Near", .01f)
            .With("Far", 4f)
            .With("Depth", -20f)
            .With("CullingMask", Mask)
            .With("HasHaze", false);
        stage.Children.Add(camera);
        build.BuiltIn(Folder + "Stage", stage);

        // Expects a material already named after the part, such as wall_material for wall; a new
        // part needs one registered above.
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
    private static int Mask => ~(1 << Protocol.SceneLayers.Find("BGCollide"));

    /// <summary>
    /// Turns +Z onto the direction. Normalising keeps Asin within its range: (-.50, -.95, .45)
    /// gives a yaw of about -48 degrees and a pitch of about 55.
    /// </summary>
    private static Quaternion Facing(Vector3 direction)
    {
        direction = Vector3.Normalize(direction);
        return Quaternion.CreateFromYawPitchRoll(MathF.Atan2(direction.X, direction.Z), MathF.Asin(-direction.Y), 0);
    }

    /// <summary>
    /// Step 0 points along +Z and step 12 along +X; step 48 comes back to the start and closes the
    /// ring.
    /// </summary>
    private static Vector3 On(int i, float r, float y)
    {
        (float sin, float cos) = MathF.SinCos(i * MathF.Tau / Sides);
        return new Vector3(sin * r, y, cos * r);
    }

    /// <summary>Seen from inside; the picture goes round twice, its middle behind the machine. Its lower part hangs below the floor,
    /// as what the floor mirrors.</summary>
    private static Soup Cylinder()
    {
        var soup = new Soup();
        var white = new Paint(0xFFFFFF, Finish.Plain);
        for (int i = 0; i < Sides; i++)
        {
            // At v = 0 the corner lies at -Depth, at v = 1 at Height. The picture's middle falls
            // on k = 0 and, with u = 1.5, on k = 24, so it shows at both +Z and -Z.
            Corner C(int k, float v) => new(On(k, Radius, v * (Height + Depth) - Depth), new Vector2(.5f + k * 2f / Sides, v));
            soup.Quad(C(i, 0), C(i, 1), C(i + 1, 1), C(i + 1, 0), white);
        }
        return soup;
    }

    /// <summary>
    /// A fan of 48 triangles around the centre at height 0, the level at which the wall's mirrored
    /// lower part begins.
    /// </summary>
    private static Soup Disc()
    {
        var soup = new Soup();
        for (int i = 0; i < Sides; i++)
            soup.Triangle(Vector3.Zero, On(i, Radius, 0), On(i + 1, Radius, 0), new Paint(0xFFFFFF, Finish.Plain));
        return soup;
    }
}
