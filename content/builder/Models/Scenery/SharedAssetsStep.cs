/*
 * Draws, names and stores the textures, meshes, materials and data objects of the step "shared".
 * Pieces lists the jobs lazily, and a picture is drawn only when its piece's delegate runs with a
 * PieceBuild. Results go out through build.BuiltIn under a path, and other objects find them by an
 * AssetRef with the same path, so a path must be changed at both ends. This holds across pieces
 * too: the garland borrows the material "scenery", which the piece "materials" writes. Sprites
 * supplies the small pictures; the meshes are put together in a Soup and converted by ModelMesh
 * and TemplateWriter.
 */
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>Materials, textures and sprites that ship with the game and that models of all bundles use.</summary>
internal sealed class SharedAssetsStep : Step
{
    /// <summary>
    /// Ends in a slash because names are appended as they are: "fx_dust" becomes
    /// Race/Common/Textures/fx_dust.
    /// </summary>
    private const string Textures = "Race/Common/Textures/";

    /// <summary>Lamps on a cord, to be repeated.</summary>
    public const string Garland = "Race/Common/SerializeData/Garland";
    /// <summary>
    /// Length of one stretch of cord along z. The mesh and the unit size in the data object both
    /// read it, so that repeated stretches meet end to end.
    /// </summary>
    public const float GarlandLength = .46f;

    public override string Name => "shared";
    public override IReadOnlyList<string> Code => ModelCode.Of("Scenery", "Track", "Drawing");

    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        yield return new Piece("materials", WriteMaterials, Given: "");
        yield return new Piece(
            "surroundings",
            build => Add(build, "env_default", EnvironmentPicture.Draw(Surroundings.Studio), isData: true),
            Given: ""
        );
        // Each round of the loop has its own name and draw for the lambda to hold, so the pieces
        // may run later and in another order. The name ends the texture's path as well, so two
        // equal names would write to one path.
        foreach ((string? name, Func<Picture>? draw) in Sprites.All)
            yield return new Piece(name, build => Add(build, name, draw()), Given: "");
        yield return new Piece("machine shadow", WriteShadow, Given: "");
        yield return new Piece("lamp glow", WriteLampGlow, Given: "");
        yield return new Piece("garland", WriteGarland, Given: "");
        yield return new Piece("effects", RaceEffects.Write, Given: "");
    }

    /// <summary>
    /// Goes through PNG bytes, then sets name and sampling before the texture is handed to BuiltIn,
    /// which takes the finished name as its path.
    /// </summary>
    private static void Add(PieceBuild build, string name, Picture picture, bool repeats = false, bool isData = false)
    {
        var texture = Texture.FromImage(picture.ToPng());
        texture.Name = Textures + name;
        texture.Repeats = repeats;
        texture.IsData = isData;
        texture.HasMips = true;
        texture.Filter = TextureFilter.Trilinear;
        build.BuiltIn(texture.Name, texture);
    }

    private static void WriteMaterials(PieceBuild build)
    {
        var pattern = FloorPattern.Draw(0xFF6A2A).ToTexture();
        pattern.Name = Textures + "track_pattern";
        pattern.Repeats = true;
        build.BuiltIn(pattern.Name, pattern);
        // The name serves twice, as the material's own name and as the source of its path. With a
        // null albedo the property is not set at all, which differs from setting white.
        void Write(string name, string shader, Color? albedo = null)
        {
            var material = new Material(shader) { Name = name };
            if (albedo is { } colour)
                material.Properties.SetColor("_AlbedoColor", colour);
            build.BuiltIn(TemplateWriter.MaterialPath(name), material);
        }
        Write("body", "Machine", Color.White);
        Write("parts", "Machine", Color.White);
        // No colour of its own: the scenery's.
        Write("track", "Track", Color.Clear);
        Write("scenery", "Machine", Color.White);
        // Laid over what is chosen or about to be cut out. Green would be the colour of a wooden floor for who can't tell it from red.
        build.BuiltIn(
            TemplateWriter.MaterialPath("chosen"),
            new Material("DepthEffect/Depth Material")
            {
                Name = "chosen",
                Queue = 3000,
                Color = Color.Parse("FFCF24"),
            }
        );
        // One entry of m_effect_data. The colours are parsed into an array in the order given, so
        // swapping the arguments swaps the entries of ColorList.
        StructData Glow(float seconds, float edge, params string[] colours) =>
            new([("ColorList", colours.Select(c => Color.Parse(c)).ToArray()), ("FadeTime", seconds), ("EdgeThick", edge)]);
        // Refers by path to the material "chosen" stored just above.
        build.BuiltIn(
            "Race/Common/SerializeData/DepthEffectData",
            new ObjectData { Type = "DepthEffectData" }
                .With("m_post_effect", "DepthEffect/Post Effect")
                .With("m_depth_material", new AssetRef(TemplateWriter.MaterialPath("chosen")))
                .With("m_effect_data", new[] { Glow(.6f, 2, "FF6A00", "FFF3B8"), Glow(.9f, 2, "062B28", "FFFFFF") })
        );
    }

    private static void WriteLampGlow(PieceBuild build)
    {
        // Half the side of the quad, which is thus .028 wide and high.
        const float half = .014f;
        const string mesh = "Race/Common/Prefabs/lamp_glow_mesh";
        var soup = new Soup();
        // Takes x and y as -1 or 1. The position is scaled by half, while the texture coordinate
        // maps -1 to 0 and 1 to 1, so the picture fills the quad exactly.
        Corner C(float x, float y) =>
            new(new System.Numerics.Vector3(x * half, y * half, 0), new System.Numerics.Vector2(x / 2 + .5f, y / 2 + .5f));
        soup.Quad(C(-1, -1), C(-1, 1), C(1, 1), C(1, -1), new Paint(0, Finish.Glow));
        build.BuiltIn(mesh, TemplateWriter.ToEngine(ModelMesh.From(soup)));
        // Queue numbers here are 3000 for "chosen", 3001 for the machine's shadow and 3002 for
        // this glow; keep their order in mind when changing one.
        build.BuiltIn(TemplateWriter.MaterialPath("lamp_glow"), new Material("Lamp") { Name = "lamp_glow", Queue = 3002 });
        build.BuiltIn(
            BodyTemplate.LampGlow,
            new ObjectData { Type = "LEDEffectData" }
                .With("m_effect_mesh", new AssetRef(mesh))
                .With("m_effect_material", new AssetRef(TemplateWriter.MaterialPath("lamp_glow")))
        );
    }

    private static void WriteGarland(PieceBuild build)
    {
        // How far the cord hangs at its middle, in the same unit as GarlandLength.
        const float sag = .05f;
        var soup = new Soup();
        // Five points on a parabola, at t = 0, .25, .5, .75 and 1, give heights 0, -.0375, -.05,
        // -.0375 and 0. Both ends lie at height 0, so the next copy joins without a step.
        soup.Tube(
            [
                .. Enumerable
                    .Range(0, 5)
                    .Select(i => i / 4f)
                    .Select(t => new System.Numerics.Vector3(0, -4 * sag * t * (1 - t), t * GarlandLength)),
            ],
            .004f,
            4,
            Paint.Black
        );
        // The lowest point of the parabola, (0, -.05, .23), where the lamp hangs. It follows from
        // sag and length and moves with them.
        System.Numerics.Vector3 middle = new(0, -sag, GarlandLength / 2);
        soup.Cylinder(middle - new System.Numerics.Vector3(0, .018f, 0), .009f, .018f, bevel: 0, 6, Paint.Black);
        // The bulb's outline ends at -.016 while the socket's foot is at -.018, so the two overlap
        // by .002 and no gap shows.
        soup.AddAt(
            new Soup().Lathe([new(.002f, -.058f), new(.017f, -.050f), new(.022f, -.036f), new(.009f, -.016f)], 8, Paint.FrontLamp),
            middle
        );
        // Both references are shared by the garland's own object and by the table below, so that
        // the two name the same mesh and material.
        AssetRef mesh = new(Garland + "Mesh"),
            material = new(TemplateWriter.MaterialPath("scenery"));
        build.BuiltIn(Garland + "Mesh", TemplateWriter.ToEngine(ModelMesh.From(soup)));
        build.BuiltIn(
            Garland,
            new ObjectData { Type = "FacadeObjectData" }
                .With("m_mesh", mesh)
                .With("m_material", material)
                .With("m_unit_size", new System.Numerics.Vector3(GarlandLength, 1, GarlandLength))
        );
        build.BuiltIn(
            "Race/Common/SerializeData/FacadeDataTable",
            new ObjectData { Type = "FacadeDataScriptableObject" }.With(
                "m_facade_data_list",
                new[] { new StructData([("m_id", 0), ("m_facade_mesh", mesh), ("m_facade_material", material)]) }
            )
        );
    }

    /// <summary>The soft dark quad under a machine.</summary>
    private static void WriteShadow(PieceBuild build)
    {
        var material = new Material("Unlit")
        {
            Name = "machine_shadow",
            Queue = 3001,
            Color = new Color(0, 0, 0, .62f),
        };
        // The picture with wheel spots; the slim one without them is stored through Sprites.All
        // under a name of its own.
        var texture = Sprites.MachineShadow(true).ToTexture();
        texture.Name = Textures + "static_shadow";
        build.BuiltIn(texture.Name, texture);
        // The texture must be set before the material is handed over in the next line.
        material.MainTexture = texture;
        build.BuiltIn(TemplateWriter.MaterialPath("machine_shadow"), material);
        var soup = new Soup();
        // Half sizes of the quad, giving .113 by .172. MachineShadow lays out its body and wheel
        // spots for these proportions, so change both together.
        const float w = .0565f,
            l = .086f;
        Corner C(float x, float z) =>
            new(new System.Numerics.Vector3(x * w, 0, z * l), new System.Numerics.Vector2(x / 2 + .5f, z / 2 + .5f));
        soup.Quad(C(-1, -1), C(-1, 1), C(1, 1), C(1, -1), new Paint(0, Finish.Matt));
        build.BuiltIn("Race/Common/Prefabs/machine_shadow_mesh", TemplateWriter.ToEngine(ModelMesh.From(soup)));
        var node = new NodeData { Name = "machine_shadow" };
        node.Add("MeshFilter").With("m_mesh", new AssetRef("Race/Common/Prefabs/machine_shadow_mesh"));
        node.Add("MeshRenderer").With("m_materials", new object[] { new AssetRef(TemplateWriter.MaterialPath("machine_shadow")) });
        node.Add("MachineShadowEffect");
        build.BuiltIn("Race/Common/Prefabs/machine_shadow", node);
    }
}
