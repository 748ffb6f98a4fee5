/*
 * Lists the pieces of work for sceneries and writes them: models and pictures of each scenery,
 * wallpapers for the garage, the things beside each catalogue course, pillars and props. Pieces
 * yields them with a callback each, and a callback reads the tables it needs again through its own
 * build. The shapes come from SceneryTemplates and TrackProps, while the pictures are drawn and
 * named here. Models and pictures meet only by path, such as a scenery's name followed by
 * "/ground", so both sides must keep the same names. Wallpapers go to the bundle "Menu", the rest
 * to "Bg".
 */
using System.Text.Json.Nodes;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>Sceneries, the things beside each course, and pillars for players' own courses: bundle "Bg".</summary>
internal sealed class SceneryStep : Step
{
    private const string Bundle = "Bg",
        Source = "content/models/sceneries.json",
        Tracks = "content/models/track.json",
        Catalogue = "content/race/catalogue.json";

    public override string Name => "scenery";
    public override IReadOnlyList<string> Code => ModelCode.Of("Scenery", "Track", "Drawing");

    /// <summary>
    /// The tables are read here only to learn which pieces there are. The list is lazy, so a broken
    /// table shows when the pieces are enumerated and not at the call.
    /// </summary>
    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        foreach (Scenery scenery in ModelTables.Parse<SceneryTable>(inputs, Source).Sceneries)
        {
            // The callbacks hold on to the name alone and look the scenery up again when they run.
            string name = scenery.Name;
            yield return new Piece(name, build => WriteScenery(build, Find(build, name)), Given: "");
            yield return new Piece(name + " pictures", build => WritePictures(build, Find(build, name)), Given: "");
        }
        yield return new Piece("wallpapers", WriteWallpapers, Given: "");
        // One piece for each course, named by its id, so ids in the catalogue have to be unique.
        foreach (int id in CourseIds(inputs))
            yield return new Piece("course " + id, build => WriteCourse(build, id), Given: "");
        yield return new Piece("pillars", WritePillars, Given: "");
        yield return new Piece("props", WriteProps, Given: "");
    }

    /// <summary>
    /// Names must match exactly, capitals included. With two sceneries of one name the first is
    /// taken, and an unknown name throws.
    /// </summary>
    private static Scenery Find(Inputs inputs, string name) =>
        ModelTables.Parse<SceneryTable>(inputs, Source).Sceneries.First(s => s.Name == name);

    /// <summary>
    /// Keeps the order of the catalogue. A missing "courses" or "courseId" throws instead of giving
    /// an empty list.
    /// </summary>
    private static int[] CourseIds(Inputs inputs) =>
        [.. JsonNode.Parse(inputs.Text(Catalogue))!["courses"]!.AsArray().Select(c => (int)c!["courseId"]!)];

    /// <summary>
    /// One model is built and written under two paths: model 7 would go to 04/007/00 and 05/007/00.
    /// </summary>
    private static void WriteScenery(PieceBuild build, Scenery scenery)
    {
        var writer = new TemplateWriter(build, Bundle);
        ModelNode model = SceneryTemplates.Scenery(scenery);
        // The same place for 3 and 5 lanes.
        writer.Write($"04/{scenery.Model:D3}/00", model);
        writer.Write($"05/{scenery.Model:D3}/00", model);
    }

    private static void WritePictures(PieceBuild build, Scenery scenery)
    {
        string folder = scenery.Name;
        // Each picture becomes a texture, but only the ground and the backdrop get a material as
        // well. The others are reached as textures, through the references in
        // SceneryTemplates.Scenery.
        void Add(string name, Picture picture, bool repeats, bool data = false)
        {
            var texture = picture.ToTexture();
            texture.Repeats = repeats;
            texture.IsData = data;
            texture.Name = $"{folder}/{name}.png";
            build.Bundle(Bundle, texture.Name, texture);
            if (name is not ("ground" or "backdrop"))
                return;
            // Drawn after the track, which hides much of them.
            var material = new Material(name == "ground" ? "Lit" : "Unlit")
            {
                Name = folder + " " + name,
                MainTexture = texture,
                Queue = name == "ground" ? 2100 : 2200,
            };
            if (name == "ground")
                material.Properties.SetVector("_Surface", new(.45f, .35f, 0, 0));
            // SceneryTemplates gives its meshes the materials "<place>/ground" and
            // "<place>/backdrop", so this path has to follow those names.
            build.Bundle(Bundle, $"{folder}/{name}.material", material);
        }
        // Ground and backdrop must repeat, as their meshes use texture coordinates beyond 1: the
        // backdrop's picture goes round three times. The surroundings are a single picture, marked
        // as data and not as colour.
        Add("ground", Grounds.Draw(folder), repeats: true);
        Add("backdrop", Backdrops.Draw(folder), repeats: true);
        Add("surroundings", EnvironmentPicture.Draw(scenery.Around), repeats: false, data: true);
        Add("pattern", FloorPattern.Draw(Scenery.Rgb(scenery.Accent)), repeats: true);
    }

    /// <summary>The same places behind machines in the garage: a picture, and what machines mirror.</summary>
    private static void WriteWallpapers(PieceBuild build)
    {
        const string menu = "Menu";
        Scenery[] places = ModelTables.Parse<SceneryTable>(build, Source).Sceneries;
        // A wallpaper's number is its scenery's place in the table, so reordering sceneries.json
        // gives existing numbers other pictures.
        for (int i = 0; i < places.Length; i++)
        {
            string folder = $"Pitbox/Wallpaper_{i:D3}";
            var around = EnvironmentPicture.Draw(places[i].Around).ToTexture();
            around.Name = folder + "/surroundings.png";
            around.IsData = true;
            build.Bundle(menu, around.Name, around);
            var picture = Backdrops.Draw(places[i].Name).ToTexture();
            picture.Name = folder + "/picture.png";
            build.Bundle(menu, picture.Name, picture);
            // Upright, from the middle.
            float height = picture.Height,
                width = MathF.Min(picture.Width, height * .75f);
            // Cuts out a strip at full height and three quarters as wide, or the whole width if
            // the picture is narrower. A picture of 2048 by 512 gives a strip 384 wide that starts
            // at x = 832.
            build.Bundle(
                menu,
                folder + "/sprite",
                new Sprite(picture, new Rect((picture.Width - width) / 2, 0, width, height)) { Name = places[i].Name }
            );
            // Refers to the surroundings and the sprite by the names under which they were written
            // above.
            build.Bundle(
                menu,
                folder + ".asset",
                new ObjectData { Type = "PitboxWallpaperData" }
                    .With("m_env_texture", new AssetRef(around.Name))
                    .With("m_wallpaper_sprite", new AssetRef(folder + "/sprite"))
            );
        }
    }

    /// <summary>Item of the things beside a catalogue course in a place.</summary>
    private static int ThingsItem(int courseId, int scenery) => 30800000 + courseId % 1000 * 100 + scenery;

    /// <summary>
    /// Checks the catalogue's entry for the course against its geometry and its item number, then
    /// writes the things beside it.
    /// </summary>
    private static void WriteCourse(PieceBuild build, int courseId)
    {
        JsonNode course = JsonNode.Parse(build.Text(Catalogue))!["courses"]!.AsArray().First(c => (int)c!["courseId"]! == courseId)!;
        // A section is a pair of whole numbers, and their order in the catalogue is the order in
        // which the track is laid.
        var layout = new CourseLayout(
            ModelTables.Parse<TrackTable>(build, Tracks),
            course["sections"]!.AsArray().Select(s => ((int)s![0]!, (int)s[1]!))
        );
        // A course must close on itself, within 1 mm and a hundredth of a degree.
        if (layout.GapMetres > .001 || layout.GapDegrees > .01)
            build.Problem(
                Catalogue,
                0,
                $"course {courseId} ends {layout.GapMetres * 1000:f1} mm and {layout.GapDegrees:f1} degrees from its start"
            );
        // The pattern matches only when a crossing was found. The indices count from 0, and the
        // message counts pieces from 1.
        if (layout.FindCrossing(.205) is var (a, b))
            build.Problem(Catalogue, 0, $"course {courseId}: pieces {a + 1} and {b + 1} meet");
        Scenery[] places = ModelTables.Parse<SceneryTable>(build, Source).Sceneries;
        // Gives -1 when no scenery has the model of the course's item. The message below then
        // names the number for place 0, as Math.Max keeps the index valid.
        int place = Array.FindIndex(places, p => p.Model == PartTemplates.Model((int)course["scenery"]!));
        if (place < 0 || (int)course["things"]! != ThingsItem(courseId, place))
            build.Problem(Catalogue, 0, $"course {courseId}: \"things\" must be {ThingsItem(courseId, Math.Max(0, place))}");
        // Written for every place, and not just for the one in the catalogue. Course 1012 in place
        // 2 gets item 30800000 + 12 * 100 + 2 = 30801202, so course ids must differ in their last
        // three digits, and there is room for 100 places.
        for (int i = 0; i < places.Length; i++)
            new TemplateWriter(build, Bundle).Write(
                PartsStep.PathOf(ThingsItem(courseId, i)),
                SceneryTemplates.CourseThings(layout, places[i].Name, courseId)
            );
    }

    private static void WriteProps(PieceBuild build)
    {
        float pitch = (float)ModelTables.Parse<TrackTable>(build, Tracks).LanePitch;
        // Type 6 stands for 3 lanes and type 7 for 5, as in WritePillars. Model 1 for 3 lanes goes
        // to 06/001/00.
        foreach ((int type, int lanes) in new[] { (6, 3), (7, 5) })
        foreach ((int model, ModelNode? root) in TrackProps.All(lanes, pitch))
            new TemplateWriter(build, Bundle).Write($"{type:D2}/{model:D3}/00", root);
    }

    /// <summary>A pillar that stretches down to the floor, for 3 and for 5 lanes.</summary>
    private static void WritePillars(PieceBuild build)
    {
        var paint = new Paint(0, Finish.Skirt, Mark.Accent);
        // Half is the distance of each pillar from the middle. It is close to the lanes * .0575 -
        // .03 of the fixed pillars in SceneryTemplates, which gives .1425 and .2575.
        foreach ((int type, float half) in new[] { (6, .142f), (7, .257f) })
        {
            ModelNode root = new ModelNode("pillar")
                .With("PropObject", ("m_prop_type", 4))
                .With("FlexPillarProp", ("m_offset_top", 0f), ("m_offset_bottom", 0f), ("m_is_use_mesh_volume", true));
            // Puts the same shape on both sides into one mesh. The mesh sits on a child node, so
            // the named node above it carries only the position. Each call adds the next child of
            // the root, so the order of the calls sets the indices.
            ModelNode Part(string name, float y, Func<Soup, Soup> shape)
            {
                var soup = new Soup();
                foreach (float side in new[] { -half, half })
                    soup.AddAt(shape(new Soup()), new System.Numerics.Vector3(side, 0, 0));
                ModelNode node = root.Add(new ModelNode(name) { Position = new System.Numerics.Vector3(0, y, 0) });
                node.Add(new ModelNode("mesh") { Mesh = ModelMesh.From(soup), Material = "track" });
                return node;
            }
            // Child 0 is the foot, child 1 the shaft, which hangs down from the track.
            Part("foot", -.212f, s => s.Lathe([new(.026f, -.008f), new(.026f, -.004f), new(.012f, 0)], 12, paint));
            // The shaft starts at -.012 and is .2 long, so it ends at -.212, just where the top of
            // the foot lies.
            Part("shaft", -.012f, s => s.Lathe([new(.011f, -.2f), new(.011f, 0)], 12, paint));
            new TemplateWriter(build, Bundle).Write($"{type:D2}/901/00", root);
        }
    }
}
