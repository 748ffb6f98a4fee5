/*
 * Renders a machine or a course through the game's engine without a window and returns the pixels
 * as a Picture. Draw works in a strict order: build the assets and write the models as templates,
 * pack what was made, mount the pack, place the objects, run frames and read the image back.
 * Because prefabs can be loaded only once the pack is mounted, each branch leaves its placing in a
 * delegate that runs later. Look and AddLight turn the builder's eye and light into engine
 * objects.
 */
using System.Numerics;
using Tavrin.Content.Shaders;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>The same models drawn by the game's engine: `engine:machine:Splinter`, `engine:course:1007:stadium:23:3:0.3`.</summary>
internal static class EnginePreview
{
    public static Picture Draw(string root, string[] words)
    {
        // What gets built is gathered in build.Made, which is later the one source of the pack.
        var build = new PieceBuild(new Sources(root), new Outputs(new Store(Path.Combine(root, ".cache", "content"))));
        foreach (Piece? piece in new SharedAssetsStep().Pieces(build).Concat(new ShaderStep().Pieces(build)))
            piece.Build(build);
        (int width, int height) = words[0] == "machine" ? (800, 640) : (540, 960);
        using var app = new App(
            new AppOptions
            {
                IsHeadless = true,
                Width = width,
                Height = height,
                IsMuted = true,
                Quality = DrawingQuality.Card,
            }
        );
        Camera camera = new GameObject("camera").AddComponent<Camera>();
        // Set by both branches but called only after the mount below; loading a prefab any earlier
        // would find nothing in the pack.
        Action? place = null;
        if (words[0] == "machine")
        {
            var library = ModelLibrary.Read(root);
            BodyDesign design = library.Bodies.Bodies.First(b => b.Name == words[1]);
            new TemplateWriter(build, "Parts").Write("machine", new MachineModel(library, MachinePreview.Parts(library, design)).Root);
            // Any third word moves the eye to negative Z, the same spot MachinePreview uses for
            // its rear view.
            Look(camera, new Vector3(.245f, .175f, words.Length > 2 ? -.305f : .305f), new Vector3(.004f, .018f, 0), 25);
            camera.BackgroundColor = Color.Parse("D8D4D8");
            AddLight(Light.Garage);
            place = () =>
            {
                var sticker = Texture.FromImage(library.Stickers.Draw(design).ToPng());
                sticker.HasMips = true;
                sticker.Filter = TextureFilter.Trilinear;
                foreach (MeshRenderer renderer in Show("machine.prefab").GetComponentsInChildren<MeshRenderer>())
                {
                    // The set is made anew for each renderer, while the sticker texture is one
                    // object shared by them all.
                    renderer.Properties = new PropertySet();
                    renderer.Properties.SetColor("_AlbedoColor", Color.Parse(design.Colours[0]));
                    renderer.Properties.SetTexture("_tColor", sticker);
                }
            };
        }
        else
        {
            CoursePreview.Scene scene = CoursePreview.Read(root, words);
            var writer = new TemplateWriter(build, "Section");
            // A piece that occurs often is written once for each way it is mirrored. The file name
            // made here must match the one that Show asks for below.
            foreach ((TrackPiece Piece, bool Mirrored) kind in scene.Layout.Pieces.Select(p => (p.Piece, p.Mirrored)).Distinct())
                writer.Write($"{kind.Piece.Id}_{kind.Mirrored}", TrackTemplate.Make(scene.Table, kind.Piece, kind.Mirrored ? 1 : 0).Root);
            // The pattern and surroundings textures are loaded below under the scenery's name, and
            // this filter picks the pieces whose names begin with it.
            foreach (Piece? piece in new SceneryStep().Pieces(build).Where(p => p.Name.StartsWith(scene.Place.Name)))
                piece.Build(build);
            writer.Write("things", SceneryTemplates.CourseThings(scene.Layout, scene.Place.Name, 1));
            Look(camera, scene.Eye.From, scene.Eye.At, scene.Eye.Field);
            Engine.Light light = AddLight(scene.Place.Light);
            place = () =>
            {
                SunShadow course = new GameObject("course").AddComponent<SunShadow>();
                foreach (LaidPiece laid in scene.Layout.Pieces)
                {
                    Transform piece = Show($"{laid.Piece.Id}_{laid.Mirrored}.prefab").Transform;
                    // With keepWorldPlacement false the piece is placed relative to the course,
                    // and its own position and rotation are set right after.
                    piece.SetParent(course.Transform, keepWorldPlacement: false);
                    // Position and yaw repeat the matrix that CoursePreview gives the machine's
                    // piece, so the eye from its Scene fits here too.
                    piece.Position = new Vector3((float)laid.X, (float)laid.Y, (float)laid.Z) - scene.Centre;
                    piece.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, (float)laid.Yaw);
                }
                Show("things.prefab").Transform.SetParent(course.Transform, keepWorldPlacement: false);
                // The scenery stays outside the course object that carries the SunShadow. The
                // model number is padded to three digits, so 7 loads 04/007/00.prefab.
                Show($"04/{scene.Place.Model:D3}/00.prefab").Transform.Position = new Vector3(0, scene.Ground, 0);
                PropertySet globals = app.Drawing.Globals;
                globals.SetColor("_SceneryBase", Color.Parse(scene.Place.Base));
                globals.SetColor("_SceneryAccent", Color.Parse(scene.Place.Accent));
                globals.SetColor("_SceneryFloor", Color.Parse(scene.Place.Floor));
                globals.SetTexture("_tPattern", app.Assets.Load<Texture>(scene.Place.Name + "/pattern.png"));
                globals.SetTexture("_tEnv", app.Assets.Load<Texture>(scene.Place.Name + "/surroundings.png"));
                // Bake comes last, after the pieces and things hang under the course and one frame
                // has run.
                app.RunFrame();
                course.Bake(light);
            };
        }
        // All writing and building has to be done by now, since anything made later would be
        // missing from the pack.
        var pack = new AssetPackWriter();
        foreach (Made made in build.Made)
            pack.Add(made.Path, made.Type, made.Data);
        app.Assets.Mount(AssetPack.Open("preview", pack.ToArray()));
        place?.Invoke();
        for (int i = 0; i < 3; i++)
            app.RunFrame();
        uint[] pixels = app.Drawing.ReadWindow();
        // The rows are turned over in the array itself, then the numbers are copied out as bytes,
        // four for each pixel.
        Engine.Pictures.FlipRows(pixels, width, height);
        return new Picture(width, height, System.Runtime.InteropServices.MemoryMarshal.AsBytes(pixels.AsSpan()).ToArray());

        // A path that is not in the mounted pack stops the preview with that path in the
        // exception.
        GameObject Show(string path) =>
            EngineObject.Instantiate(app.Assets.Load<GameObject>(path) ?? throw new FileNotFoundException(path));
    }

    /// <summary>
    /// Turns the camera from facing along positive Z: yaw comes from X and Z, pitch from the
    /// negated height. Looking straight down has d.Y = -1 and so a pitch of 90 degrees. The two
    /// points must differ, or there is no direction to normalise.
    /// </summary>
    private static void Look(Camera camera, Vector3 from, Vector3 at, float field)
    {
        camera.Transform.Position = from;
        var d = Vector3.Normalize(at - from);
        camera.Transform.Rotation = Quaternion.CreateFromYawPitchRoll(MathF.Atan2(d.X, d.Z), MathF.Asin(-d.Y), 0);
        camera.FieldOfView = field;
    }

    private static Engine.Light AddLight(Light light)
    {
        var node = new GameObject("light");
        // The builder's Sun points towards the sun, so it is negated to make the node face the way
        // the light travels.
        Vector3 d = -Vector3.Normalize(light.Sun);
        node.Transform.Rotation = Quaternion.CreateFromYawPitchRoll(MathF.Atan2(d.X, d.Z), MathF.Asin(-d.Y), 0);
        Engine.Light sun = node.AddComponent<Engine.Light>();
        sun.SunColor = light.SunColour;
        sun.SkyColor = light.Sky;
        sun.GroundColor = light.Ground;
        sun.HazeColor = light.Haze;
        sun.Haze = light.HazeDensity;
        return sun;
    }
}
