/*
 * Builds two flat unlit marks, a double chevron and a square frame with ticks, as one piece of the
 * build. Chevrons and Room make the shapes, and Add stores each as a material, a mesh and a node
 * tree under one folder. The node finds the other two by path, so the paths in Add must agree with
 * each other.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>Marks of the course editor: the arrow where the next section comes, and the edge of the room for it.</summary>
internal sealed class CourseEditorStep : Step
{
    /// <summary>
    /// Add appends asset names straight to these, so each must end in a slash.
    /// </summary>
    private const string Arrow = "EditCourse/Arrow/",
        Area = "EditCourse/corse_area/";

    /// <summary>Half the side of a scenery's usual room, and where its floor lies below a course.</summary>
    private const float Half = 5,
        Floor = -.009f;

    private static readonly Paint s_white = new(0xFFFFFF, Finish.Plain);

    public override string Name => "course editor";
    public override IReadOnlyList<string> Code => ModelCode.Of("Editor");

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("marks", Write, Given: "")];

    private static void Write(PieceBuild build)
    {
        Add(build, Arrow, "SectionArrow", Chevrons(), Color.Parse("FFCF24").WithAlpha(.92f), 3002);
        Add(build, Area, "PlacementArea", Room(), Color.Parse("0C9483").WithAlpha(.9f), 3001);
    }

    private static void Add(PieceBuild build, string folder, string name, Soup shape, Color color, int queue)
    {
        // One name serves as the material's name, the root node's name, the type of the part on
        // the root and the end of the root's path.
        var material = new Material("Unlit")
        {
            Name = name,
            Queue = queue,
            Color = color,
        };
        material.Properties.SetFloat("_Cull", 0);
        build.BuiltIn(folder + "material", material);
        build.BuiltIn(folder + "mesh", TemplateWriter.ToEngine(ModelMesh.From(shape)));
        var root = new NodeData { Name = name };
        root.Add(name);
        var model = new NodeData { Name = "model" };
        model.Add("MeshFilter").With("m_mesh", new AssetRef(folder + "mesh"));
        model.Add("MeshRenderer").With("m_materials", new object[] { new AssetRef(folder + "material") });
        root.Children.Add(model);
        build.BuiltIn(folder + name, root);
    }

    /// <summary>Two of them, pointing where the track goes on.</summary>
    private static Soup Chevrons()
    {
        const float half = .15f,
            rise = .11f,
            thick = .075f,
            above = .07f;
        var soup = new Soup();
        for (int i = 0; i < 2; i++)
        {
            // The second chevron lies .13 further on, and as an arm is .075 thick along z, a gap
            // of .055 stays between them.
            float z = .06f + i * .13f;
            // Both arms run from the tip on the middle line back to x = -.15 or .15, so the tip
            // points to +z. Mirroring the corners also reverses their winding, so the two arms
            // face opposite ways.
            foreach (int side in new[] { -1, 1 })
                soup.Quad(
                    new Vector3(0, above, z + rise),
                    new Vector3(side * half, above, z),
                    new Vector3(side * half, above, z + thick),
                    new Vector3(0, above, z + rise + thick),
                    s_white
                );
        }
        return soup;
    }

    /// <summary>A frame with marks at each metre.</summary>
    private static Soup Room()
    {
        var soup = new Soup();
        for (int turn = 0; turn < 4; turn++)
        {
            var around = Matrix4x4.CreateRotationY(turn * MathF.PI / 2);
            var side = new Soup();
            // Longer at one end only, from -5 to 5.08: each side fills one corner, and the four
            // meet without overlapping.
            Strip(side, -Half, Half + .08f, Half, Half + .08f);
            for (int metre = -4; metre <= 4; metre++)
                Strip(side, metre - .025f, metre + .025f, Half - .2f, Half);
            soup.Add(side, around);
        }
        return soup;
    }

    /// <summary>
    /// Left must be below right and near below far, or the quad faces the other way.
    /// </summary>
    private static void Strip(Soup soup, float left, float right, float near, float far) =>
        soup.Quad(
            new Vector3(left, Floor, near),
            new Vector3(left, Floor, far),
            new Vector3(right, Floor, far),
            new Vector3(right, Floor, near),
            s_white
        );
}
