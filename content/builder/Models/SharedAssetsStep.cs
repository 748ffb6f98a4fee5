/*
 * Draws and registers assets that several models use: materials, lookup and sprite textures, and
 * the shadow under a machine. Pieces hands out named delegates, and a picture is drawn only when
 * its delegate runs. Textures are made through Add or StickersStep.ToTexture, and the results go
 * to BuiltIn under a path. The shadow's node refers to its mesh and material by such paths, so a
 * path has to change in all its places together.
 */
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>Materials, textures and sprites that ship with the game and that models of all bundles use.</summary>
internal sealed class SharedAssetsStep : Step
{
    const string Textures = "Race/Common/Textures/";

    public override string Name => "shared";

    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        yield return new Piece("materials", WriteMaterials, "");
        yield return new Piece("surroundings", build => Add(build, "env_default", EnvironmentPicture.Draw(Surroundings.Studio), isData: true), "");
        yield return new Piece("finishes", build => Add(build, "finishes", Finishes(), isData: true, smooth: false), "");
        // The loop's variables are new on each turn, so each delegate keeps its own name and draw
        // function until it runs.
        foreach (var (name, draw) in Sprites.All) yield return new Piece(name, build => Add(build, name, draw()), "");
        yield return new Piece("machine shadow", WriteShadow, "");
    }

    static void Add(PieceBuild build, string name, Picture picture, bool repeats = false, bool isData = false, bool smooth = true)
    {
        var texture = Texture.FromImage(picture.ToPng());
        (texture.Name, texture.Repeats, texture.IsData, texture.HasMips) = (Textures + name, repeats, isData, smooth);
        // Nearest goes with the missing mips set above: in a lookup strip such as finishes,
        // blending would mix one finish's numbers with its neighbour's.
        texture.Filter = smooth ? TextureFilter.Trilinear : TextureFilter.Nearest;
        build.BuiltIn(texture.Name, texture);
    }

    static void WriteMaterials(PieceBuild build)
    {
        var pattern = StickersStep.ToTexture(FloorPattern.Draw(0xFF6A2A));
        (pattern.Name, pattern.Repeats) = (Textures + "track_pattern", true);
        build.BuiltIn(pattern.Name, pattern);
        void Write(string name, string shader, Color? albedo = null, Texture? main = null, string slot = "_MainTex")
        {
            var material = new Material(shader) { Name = name };
            // Without a colour or texture the material keeps the shader's own values, as scenery
            // does.
            if (albedo is { } colour) material.Properties.SetColor("_AlbedoColor", colour);
            if (main != null) material.Properties.SetTexture(slot, main);
            build.BuiltIn(TemplateWriter.MaterialPath(name), material);
        }
        Write("body", "Machine", Color.White);
        Write("parts", "Machine", Color.White);
        // No colour of its own: the scenery's.
        Write("track", "Track", Color.Clear, pattern, "_tPattern");
        Write("scenery", "Scenery");
    }

    /// <summary>Gloss, reflection (1 = 2.55), metal and translucency by finish; a glow is a reflection with gloss 0 and metal 1.</summary>
    static Picture Finishes()
    {
        var picture = new Picture(32, 1);
        // Texel i belongs to the finish numbered i, so Surface.Of has to answer for all 32
        // numbers, and a finish numbered 32 or more would need a wider picture.
        for (var i = 0; i < 32; i++)
        {
            var (gloss, reflect, metal, translucent) = Surface.Of((Finish)i);
            var glows = reflect < 0;
            picture.Pixels[4 * i] = glows ? (byte)0 : (byte)(gloss * 255 + .5f);
            // Steps of .01, so 2.55 is the most a byte holds. The sign only marks a glow: reflect
            // -1.2 gives red 0, green 120 and blue 255.
            picture.Pixels[4 * i + 1] = (byte)(MathF.Abs(reflect) * 100 + .5f);
            // Plain metal ends at 254, which keeps 255 for glows alone.
            picture.Pixels[4 * i + 2] = glows ? (byte)255 : (byte)(metal * 254 + .5f);
            // Alpha 0 would lose the colour in some picture files.
            picture.Pixels[4 * i + 3] = (byte)(55 + translucent * 200);
        }
        return picture;
    }

    /// <summary>The soft dark quad under a machine.</summary>
    static void WriteShadow(PieceBuild build)
    {
        var material = new Material("Shadow") { Name = "machine_shadow", Queue = 3000, Color = new Color(0, 0, 0, .62f) };
        var texture = StickersStep.ToTexture(Sprites.MachineShadow(true));
        texture.Name = Textures + "static_shadow";
        build.BuiltIn(texture.Name, texture);
        material.MainTexture = texture;
        build.BuiltIn(TemplateWriter.MaterialPath("machine_shadow"), material);
        var soup = new Soup();
        const float w = .0565f, l = .086f;
        // x and z are -1 or 1, so w and l are half sizes: the quad measures .113 by .172. Its
        // picture coordinates run from 0 to 1, as -1 / 2 + .5 = 0.
        Corner C(float x, float z) => new(new System.Numerics.Vector3(x * w, 0, z * l), new System.Numerics.Vector2(x / 2 + .5f, z / 2 + .5f));
        soup.Quad(C(-1, -1), C(-1, 1), C(1, 1), C(1, -1), new Paint(0, Finish.Matt));
        build.BuiltIn("Race/Common/Prefabs/machine_shadow_mesh", TemplateWriter.ToEngine(ModelMesh.From(soup)));
        var node = new NodeData { Name = "machine_shadow" };
        // The node holds paths, not objects: they must equal those under which the mesh and the
        // material were registered above.
        node.Add("MeshFilter").With("m_mesh", new AssetRef("Race/Common/Prefabs/machine_shadow_mesh"));
        node.Add("MeshRenderer").With("m_materials", new object[] { new AssetRef(TemplateWriter.MaterialPath("machine_shadow")) });
        node.Add("MachineShadowEffect");
        build.BuiltIn("Race/Common/Prefabs/machine_shadow", node);
    }
}
