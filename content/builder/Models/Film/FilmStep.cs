/*
 * Turns the film, track, scenery and machine tables into an animated stage, the pictures of its
 * places and a data asset that says which cuts a story plays. Pieces hands out the writers; those
 * written here parse the tables they need for themselves and pass nothing to one another. Their
 * results meet only through names and numbers: a place's index in FilmTable.Places is the suffix
 * of the animator states, the name of the picture folder and the EnvMapID of a story. A change to
 * CutIn, to the order of places or to the numbering of lanes must therefore hold for the stage,
 * the places and the stories alike.
 */
using System.Text.Json.Nodes;
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Content.Models;

/// <summary>The film after a draw: its course, its cuts, its racers and its stories. Bundle "Lottery".</summary>
internal sealed class FilmStep : Step
{
    /// <summary>
    /// The tables are parsed into typed records, except Catalogue, which is read as loose JSON
    /// since its machines are looked up by name and their parts by position number.
    /// </summary>
    private const string Bundle = "/Lottery",
        Table = "content/draws/film.json",
        Tracks = "content/models/track.json",
        Places = "content/models/sceneries.json",
        Catalogue = "content/race/catalogue.json";
    /// <summary>
    /// Stage is both the place of the controllers and the path of the finished model. Set keeps its
    /// slash because names are appended directly: place 0 gets the folder "set/0".
    /// </summary>
    private const string Stage = "Data/CastRoots",
        Set = "set/";

    /// <summary>The film sinks its machines by the height at which a race's lanes lie; here they stand on the floor.</summary>
    private const float Lift = .019f;
    /// <summary>
    /// Lanes sets how many lane nodes the stage has and how many links the data lists, so the two
    /// stay equal. Links is the number of the one link group, which the stories name.
    /// </summary>
    private const int Lanes = 3,
        Links = 1;

    public override string Name => "film of draws";
    public override IReadOnlyList<string> Code => ModelCode.Of("Film", "Track", "Scenery", "Drawing");

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        [
            new Piece("stage", WriteStage, Given: ""),
            new Piece("places", WritePlaces, Given: ""),
            new Piece("stories", WriteStories, Given: ""),
            new Piece("effects", FilmEffects.Write, Given: ""),
        ];

    private static FilmTable Read(Inputs inputs) => ModelTables.Parse<FilmTable>(inputs, Table);

    /// <summary>A cut has a form for each place, which differ only in what surrounds them.</summary>
    private static string CutIn(int place, string cut) => $"{cut}_{place}";

    /// <summary>
    /// Makes one layer with a state for each pair of place and shot: 2 places and 5 shots give 10
    /// states. The four controllers of the stage come from the same shots and places, so they agree
    /// in state names and lengths, and a cut named by a story has its state in each of them.
    /// </summary>
    private static AnimatorController Film(string name, FilmShot[] shots, int places, Func<FilmShot, int, AnimationClip> clip) =>
        new()
        {
            Name = name,
            Layers =
            [
                new AnimatorLayer
                {
                    Name = "Base",
                    States =
                    [
                        .. from place in Enumerable.Range(0, places)
                        from shot in shots
                        select new AnimatorState
                        {
                            // The shot "start" in place 1 would become "start_1". The stories
                            // build their CutList with the same method, so the cuts in the film
                            // table must be names of shots that FilmShots.Make returns.
                            Name = CutIn(place, shot.Name),
                            Clip = clip(shot, place),
                            Length = shot.Length,
                        },
                    ],
                },
            ],
        };

    private static void WriteStage(PieceBuild build)
    {
        FilmTable table = Read(build);
        var course = new FilmCourse(ModelTables.Parse<TrackTable>(build, Tracks));
        // Made once and given to all four controllers below, which keeps their cuts in step.
        FilmShot[] shots = FilmShots.Make(course);
        var writer = new TemplateWriter(build, Bundle);
        writer.Controller(Stage, "calls", Film("calls", shots, table.Places.Length, FilmShots.Calls));
        // The racers' and the camera's clips are made from the shot without the place; only the
        // calls and the set receive the place as well.
        writer.Controller(Stage, "racers", Film("racers", shots, table.Places.Length, (shot, _) => FilmShots.Racers(course, shot)));
        writer.Controller(Stage, "camera", Film("camera", shots, table.Places.Length, (shot, _) => FilmShots.Camera(shot)));
        writer.Controller(
            Stage,
            "set",
            Film("set", shots, table.Places.Length, (shot, place) => FilmSet.Cut(shot, place, table.Places.Length))
        );

        // Gives a root its cast number and its animator. The controller is referred to by the
        // short name under which it was written above, so the two strings must match.
        ModelNode Root(string name, int kind, string controller) =>
            new ModelNode(name)
                .With("LotteryCastTag", ("m_cast_type", kind))
                .With("Animator", ("m_controller", new ControllerRef(controller)));
        ModelNode events = Root("events", 3, "calls").With("LotteryEventListener"),
            racers = Root("racers", 0, "racers").With("LotteryCastListener");
        // Lanes count from 1, giving Lane1 to Lane3, the same numbers as LaneNo in the link list
        // of WriteStories.
        for (int lane = 1; lane <= Lanes; lane++)
            racers.Add(new ModelNode("Lane" + lane));
        // The set's root goes in with its tag and animator already on it, and the node that comes
        // back is the one used as the root from here on.
        ModelNode set = FilmSet.Make(course, ModelTables.Parse<SceneryTable>(build, Places), table, Root("set", 1, "set"), Set);
        ModelNode camera = Root("camera", 2, "camera");
        ModelNode eye = camera.Add(new ModelNode("eye")).With("ScaleToFOVCamera").With("CameraRaycasterController");
        eye.Add(new ModelNode("camera"))
            .With("Camera", ("FieldOfView", 50f), ("Near", .012f), ("Far", 20f))
            .With("DepthColorClipCommand", ("m_effect_color", new Color(.02f, 0, .09f, 0)), ("m_threshold", .5f))
            .With("LotteryDepthClipFader", ("m_target_alpha", .8f))
            .With(
                "LotteryBloomComponent",
                ("m_material", new DataRef(TemplateWriter.MaterialPath("bloom"))),
                ("m_parameter_1", new FieldGroup([("Intensity", .5f), ("Threshold", .86f), ("Radius", 5f)])),
                ("m_depth_threshold", false)
            );

        // The same node objects are both referred to by the adapter and added to the stage as
        // children, so its references point into the tree that is written. The order here is not
        // that of the cast numbers: it runs 3, 0, 1, 2. The events root has a field of its own and
        // is left out of the demo animators.
        ModelNode[] roots = [events, racers, set, camera];
        ModelNode stage = new ModelNode("CastRoots").With(
            "LotteryAnimatorAdapter",
            ("m_event_animator", events),
            ("m_demo_animators", new[] { racers, set, camera }),
            ("m_cast_roots", roots)
        );
        foreach (ModelNode root in roots)
            stage.Add(root);
        writer.Write(Stage, stage);
    }

    private static void WritePlaces(PieceBuild build)
    {
        Scenery[] sceneries = ModelTables.Parse<SceneryTable>(build, Places).Sceneries;
        FilmTable table = Read(build);
        var groups = new List<object>();
        // Folders and groups go by index, not by scenery name, so two places may share a scenery
        // and still differ in accent without overwriting each other's pictures. The groups are
        // added in the same order, which makes group 1 belong to place 1.
        for (int i = 0; i < table.Places.Length; i++)
        {
            FilmPlace place = table.Places[i];
            string folder = $"{Set}{i}";
            // Puts a picture into the bundle under the place's folder and returns its path, so
            // that the caller can refer to it. The name "ground" has an effect of its own: it also
            // writes a material that uses the texture.
            string Add(string name, Picture picture, bool repeats, bool data = false)
            {
                var texture = picture.ToTexture();
                texture.Repeats = repeats;
                texture.IsData = data;
                texture.Name = $"{folder}/{name}.png";
                build.Bundle(Bundle, texture.Name, texture);
                if (name == "ground")
                {
                    var material = new Material("Lit")
                    {
                        Name = "film ground",
                        MainTexture = texture,
                        Queue = 2100,
                    };
                    material.Properties.SetVector("_Surface", new(.45f, .35f, 0, 0));
                    build.Bundle(Bundle, $"{folder}/ground.material", material);
                }
                return texture.Name;
            }
            // The ground and the pattern are written without keeping their paths; only the
            // surroundings and the backdrop enter the group below.
            Add("ground", Grounds.Draw(place.Scenery), repeats: true);
            Add("pattern", FloorPattern.Draw(Scenery.Rgb(place.Accent)), repeats: true);
            // The place's scenery must be in the scenery table, for First throws when no name
            // matches. The surroundings are the only picture marked as data, and the only one that
            // does not repeat.
            groups.Add(
                new StructData([
                    (
                        "EnvTexture",
                        new AssetRef(
                            Add(
                                "surroundings",
                                EnvironmentPicture.Draw(sceneries.First(s => s.Name == place.Scenery).Around),
                                repeats: false,
                                data: true
                            )
                        )
                    ),
                    ("BGTextures", new object[] { new AssetRef(Add("backdrop", Backdrops.Draw(place.Scenery), repeats: true)) }),
                ])
            );
        }
        // One backdrop material serves all places and gets no texture here; the asset below names
        // it as the target and lists the pictures by place. Its path must stay the same in both.
        build.Bundle(Bundle, Set + "backdrop.material", new Material("Film") { Name = "film backdrop", Queue = 2200 });
        build.Bundle(
            Bundle,
            Set + "textures.asset",
            new ObjectData { Type = "LotteryBGTextureData" }
                .With("m_target_materials", new object[] { new AssetRef(Set + "backdrop.material") })
                .With("m_bg_texture_groups", groups.ToArray())
        );
    }

    private static StructData Record(params (string, object?)[] fields) => new([.. fields]);

    /// <summary>
    /// Writes each story twice, first with Pickup 1, then with 0, under the same ID, which is its
    /// position in the table counted from 1. Only Pickup and the shutter group differ: a story with
    /// Shutter 2 names group 12 when featured and group 2 otherwise.
    /// </summary>
    private static void WriteStories(PieceBuild build)
    {
        FilmTable table = Read(build);
        JsonNode machines = JsonNode.Parse(build.Text(Catalogue))!["testMachines"]!;
        // Gives a machine as JSON text. Its catalogue entry maps position numbers to part numbers,
        // so the keys must be whole numbers and the name must exist. Only the part under key "2"
        // gets the colour. The machineId is the negated number: the second machine of a group gets
        // -2.
        string MachineOf(string name, int number, int colour) =>
            Json.Write(
                new Machine
                {
                    machineId = -number,
                    name = name,
                    machinePartsSettingList =
                    [
                        .. machines[name]!
                            .AsObject()
                            .Select(part => new MachinePartsSetting
                            {
                                positionId = int.Parse(part.Key),
                                parts = new MachineParts
                                {
                                    partsId = (int)part.Value!,
                                    dressUpList =
                                        part.Key == "2"
                                            ?
                                            [
                                                new MachineDressUp
                                                {
                                                    type = Protocol.Definitions.DressUp.DRESS_UP_TYPE_COLOR,
                                                    value = colour,
                                                },
                                            ]
                                            : [],
                                },
                            }),
                    ],
                }
            );

        // Draws with a featured item have the same stories and lids; the rules keep them apart.
        object[] stories =
        [
            .. from featured in new[] { 1, 0 }
            from story in table.Stories
            select Record(
                ("ID", Array.IndexOf(table.Stories, story) + 1),
                ("Rarity", story.Rarity),
                ("Pickup", featured),
                ("Weight", story.Upto),
                ("StartID", story.Start),
                ("ShutterGroupID", story.Shutter + 10 * featured),
                ("EnvMapID", story.Place),
                ("CastLinkGroupID", Links),
                ("BGMID", story.Music),
                ("EndFadeType", 1),
                ("CutList", story.Cuts.Select(cut => (object)CutIn(story.Place, cut)).ToArray())
            ),
        ];
        // Adds the same 10 as the stories do, so their ShutterGroupID finds its lid; the Ids in
        // the table must stay low enough that the shifted ones meet no others. Others is written
        // once for each kind, whatever the lid's own Pickup: 4 rows give 8 SubShutters. A row
        // needs three numbers.
        object[] lids =
        [
            .. from featured in new[] { 1, 0 }
            from lid in table.Shutters
            select Record(
                ("ID", lid.Id + 10 * featured),
                ("Data", Record(("Rarity", lid.Rarity), ("Pickup", featured), ("ID", lid.Best))),
                (
                    "SubShutters",
                    (
                        from kind in new[] { 0, 1 }
                        from other in lid.Others
                        select (object)Record(
                            ("Data", Record(("Rarity", other[0]), ("Pickup", kind), ("ID", other[1]))),
                            ("Ratio", other[2])
                        )
                    ).ToArray()
                )
            ),
        ];
        // Joins the lists by number. RacerID is the index in Machines plus one, and the link group
        // ties lane n to racer n, so the first machine drives in lane 1. A group therefore needs a
        // machine for each lane, and a colour for each machine, as Colours is read at the same
        // index.
        build.Bundle(
            Bundle,
            "Data/LotteryData.asset",
            new ObjectData { Type = "LotteryMovieData" }
                .With("m_story_list", stories)
                .With("m_shutter_group_list", lids)
                .With(
                    "m_racer_group_list",
                    table
                        .Racers.Select(group =>
                            (object)Record(
                                ("GroupID", group.Group),
                                ("StateSuffix", ""),
                                (
                                    "RacerList",
                                    group
                                        .Machines.Select(
                                            (name, i) =>
                                                (object)Record(
                                                    ("RacerID", i + 1),
                                                    ("MachineText", MachineOf(name, i + 1, group.Colours[i])),
                                                    ("AdjustOffsetY", Lift)
                                                )
                                        )
                                        .ToArray()
                                )
                            )
                        )
                        .ToArray()
                )
                .With(
                    "m_cast_link_group_list",
                    new object[]
                    {
                        Record(
                            ("GroupID", Links),
                            (
                                "CastLinkList",
                                Enumerable.Range(1, Lanes).Select(lane => (object)Record(("LaneNo", lane), ("RacerID", lane))).ToArray()
                            )
                        ),
                    }
                )
                .With(
                    "m_camera_shake_param_list",
                    new object[]
                    {
                        Record(("ID", 1), ("Duration", .3f), ("AmplitudeGain", 1.1f), ("FrequencyGain", 9f), ("IsDecay", true)),
                        Record(("ID", 2), ("Duration", .35f), ("AmplitudeGain", 2f), ("FrequencyGain", 11f), ("IsDecay", true)),
                    }
                )
                .With(
                    "m_object_group_effect_list",
                    new object[]
                    {
                        Record(("ID", 1), ("DataList", new object[] { Record(("CastID", 2), ("EffectID", 1), ("RestrictRacerGroup", 0)) })),
                    }
                )
        );
        // Passes the same group numbers that were written as GroupID above, so the displays follow
        // the racer groups of the table.
        foreach (FilmRacers group in table.Racers)
            FilmEffects.WriteDisplays(build, group.Group);
    }
}
