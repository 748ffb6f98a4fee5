/*
 * Writes small fixed lookup tables as six independent pieces, with one writer method to a piece.
 * Colours and offsets are worked out from the JSON sources, while motion, sounds, maps and
 * relations are literals in the code. In all of them Row packs named fields into a StructData,
 * which becomes a field of an ObjectData whose Type names the kind of asset. The offsets go into
 * the Parts bundle, the rest to built-in paths under Shipped. The writers share no state, so their
 * order does not matter.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>Small tables that the race and the garage read beside the models: colours, offsets, spins, what hangs on what.</summary>
internal sealed class DataTablesStep : Step
{
    /// <summary>
    /// WriteColours reads the first two and WriteOffsets the last two, so a change in bodies.json
    /// reaches both pieces.
    /// </summary>
    private const string Colours = "content/models/colours.json",
        Bodies = "content/models/bodies.json",
        Parts = "content/models/parts.json";
    private const string Shipped = "Race/Common/SerializeData/";

    private sealed record ColourRow(int Id, string Name, string Rgb, string Second, int Character);

    /// <summary>
    /// Of Finish, only the alpha that Surface.Alpha gives for it reaches the written table.
    /// </summary>
    private sealed record MaterialRow(int Id, string Name, Finish Finish);

    private sealed record ColourTable(MaterialRow[] Materials, ColourRow[] Colours);

    public override string Name => "model tables";
    public override IReadOnlyList<string> Code => ModelCode.Of("Machines", "Drawing");

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        [
            new Piece("colours", WriteColours, Given: ""),
            new Piece("motion", WriteMotion, Given: ""),
            new Piece("sounds", WriteSounds, Given: ""),
            new Piece("maps", WriteMaps, Given: ""),
            new Piece("relations", WriteRelations, Given: ""),
            new Piece("offsets", WriteOffsets, Given: ""),
        ];

    /// <summary>
    /// Values are boxed as they come, so the type of the literal is the type that is stored: 0f, 0
    /// and (short)1 are three different things here. Keep the suffixes and casts when changing a
    /// number.
    /// </summary>
    private static StructData Row(params List<(string, object?)> fields) => new(fields);

    /// <summary>
    /// Puts two sources into one colour list: first the rows of colours.json under their own IDs,
    /// then one row for each body.
    /// </summary>
    private static void WriteColours(PieceBuild build)
    {
        ColourTable table = ModelTables.Parse<ColourTable>(build, Colours);
        var rows = table
            .Colours.Select(c =>
                Row(
                    ("ID", c.Id),
                    ("Name", c.Name),
                    ("Color1", Color.Parse(c.Rgb)),
                    ("Color2", Color.Parse(c.Second)),
                    ("CharacterColor", c.Character)
                )
            )
            .ToList();
        // Each body's own paint follows; its announcer character is the body's.
        BodyDesign[] bodies = ModelTables.Parse<BodyTable>(build, Bodies).Bodies;
        // The ID counts the place in bodies.json, not the body's Model: the third body gets
        // FirstOwnColour + 2. Moving a body within the file therefore changes its colour ID, and
        // the IDs in colours.json have to stay below or above this run.
        for (int i = 0; i < bodies.Length; i++)
            rows.Add(
                Row(
                    ("ID", BodyTemplate.FirstOwnColour + i),
                    ("Name", bodies[i].Name),
                    ("Color1", Color.Parse(bodies[i].Colours[0])),
                    ("Color2", Color.Parse(bodies[i].Colours[1])),
                    ("CharacterColor", 0)
                )
            );
        // The alpha of a paint names its finish, as in the vertices of models.
        StructData[] materials = table
            .Materials.Select(m => Row(("ID", m.Id), ("Name", m.Name), ("Alpha", Surface.Alpha(m.Finish) / 255f)))
            .ToArray();
        build.BuiltIn(
            Shipped + "MaterialColorTable",
            new ObjectData { Type = "MaterialColorScriptableObject" }
                .With("m_color_tables", rows)
                .With("m_material_tables", materials)
        );
        // A single range covers all materials, from 0 to the highest ID: with IDs 0, 1 and 5
        // MaxValue is 5. Max throws on an empty list, so colours.json needs at least one material.
        build.BuiltIn(
            Shipped + "DecalTypeTable",
            new ObjectData { Type = "ShaderDecalTypeTable" }.With(
                "m_decal_type_list",
                new[] { Row(("MinValue", 0), ("MaxValue", table.Materials.Max(m => m.Id)), ("Type", 2)) }
            )
        );
    }

    private static void WriteMotion(PieceBuild build)
    {
        // Degrees a second, chosen for 60 pictures a second: spokes must not seem to stand still.
        StructData Spin(float speed, float on, float off) =>
            Row(("m_max_angle", speed), ("m_on_transit_time", on), ("m_off_transit_time", off));
        // At 60 pictures a second the wheel moves 1480 / 60, about 24.7 degrees, from one picture
        // to the next, the roller about 31.7 and the fan about 12.7. Check this step against the
        // spacing of the spokes before changing a speed: a step equal to that spacing looks like
        // standstill.
        build.BuiltIn(
            Shipped + "PGAnimDataTable",
            new ObjectData { Type = "PGAnimDataScriptableObject" }
                .With("WheelAnimData", Spin(1480, .5f, 1.2f))
                .With("RollerAnimData", Spin(1900, .08f, .7f))
                .With("SectionFanAnimData", Spin(760, 1.5f, 2))
        );
        // The two numbers cast to short are stored as 16-bit values, AttachComponent as a plain
        // int.
        build.BuiltIn(
            Shipped + "SpecialMoveData",
            new ObjectData { Type = "SpecialMoveDataScriptableObject" }.With(
                "m_special_move_datas",
                new[] { Row(("SpecialMoveID", (short)1), ("HudCutinNo", (short)1), ("AttachComponent", 1)) }
            )
        );
    }

    private static void WriteSounds(PieceBuild build)
    {
        // Bank 0: the sounds of machines and courses. The numbers are its cues.
        StructData Sound(int type, int cue) => Row(("m_bank_type", 0), ("m_se_type", type), ("m_se_id", cue));
        // The bias moves from one value to the other within the given seconds. The air begins at
        // 40, where the ground ends, so the two ranges join: 85 to 40, then 40 to 5.
        StructData Load(float seconds, int from, int to) => Row(("ShiftTime", seconds), ("StartBias", from), ("TargetBias", to));
        // Touching and leaving the fence share both thresholds; only the time differs, .25 against
        // .2.
        StructData Wall(float seconds) => Row(("ShiftTime", seconds), ("Threshold0", .35f), ("Threshold1", .1f));
        build.BuiltIn(
            Shipped + "SEDataTable",
            new ObjectData { Type = "SEDataScriptableObject" }
                .With(
                    "ResistanceData",
                    Row(("OnGround", Load(1.2f, 85, 40)), ("InAerial", Load(1.2f, 40, 5)), ("OnFence", Wall(.25f)), ("OffFence", Wall(.2f)))
                )
                .With("SoundControlRatio", Row(("m_max_distance", 6f)))
                .With("SectionSEList", new[] { Sound(0, 51), Sound(1, 52), Sound(2, 53), Sound(3, 54) })
        );
    }

    private static void WriteMaps(PieceBuild build)
    {
        // Steps are written in the order given, and both callers list them by rising threshold. In
        // the speed map -32768 and 32767 are the limits of a signed 16-bit number, and 32766 lies
        // one below the top, which keeps the last real colour apart from the grey marker.
        ObjectData Map(params (int Threshold, string Rgb)[] steps) =>
            new ObjectData { Type = "SpeedMapColorTable" }.With(
                "m_map_color_list",
                steps.Select(s => Row(("Threshold", s.Threshold), ("MapColor", Color.Parse(s.Rgb)))).ToArray()
            );
        // 100 is the same time as the other machine's; below, one was faster. The ends stand for "not passed".
        build.BuiltIn(
            Shipped + "SpeedMapColorTable",
            Map(
                (-32768, "8A9096"),
                (92, "2B7FFF"),
                (97, "35C4E8"),
                (99, "7CE0C8"),
                (101, "F1F5F3"),
                (103, "FFCF24"),
                (108, "FF8A1E"),
                (32766, "F0402E"),
                (32767, "8A9096")
            )
        );
        // Here too the top two thresholds are neighbours, 999 and 1000, and the last carries the
        // same grey as the ends of the speed map.
        build.BuiltIn(
            Shipped + "DamageMapColorTable",
            Map((50, "F1F5F3"), (150, "8FE0B2"), (300, "FFE98F"), (500, "FFCF24"), (700, "FF8A1E"), (999, "F0402E"), (1000, "8A9096"))
        );
    }

    private static void WriteRelations(PieceBuild build)
    {
        // A child may be a parent in another row, which makes chains: 30 hangs on 2 and itself
        // holds 157. No child stands under two parents; keep it so when adding a row.
        StructData Relation(int parent, params int[] children) => Row(("ParentID", parent), ("Children", children));
        build.BuiltIn(
            Shipped + "PartsRelationList",
            new ObjectData { Type = "PartsRelationList" }.With(
                "m_relation_list",
                new[]
                {
                    // Only one chassis has a nose, a tail and a fifth accessory.
                    Relation(1, 4, 5, 204),
                    Relation(2, 30, 31, 32, 33, 34),
                    Relation(20, 22),
                    Relation(21, 23),
                    Relation(30, 157),
                    Relation(50, 120, 150, 151, 170),
                    Relation(51, 121, 152, 153, 171),
                    Relation(52, 122, 154, 155, 156, 172),
                }
            )
        );
    }

    /// <summary>
    /// Writes five assets into the Parts bundle from bodies.json and parts.json. Most of the values
    /// are the same for all models, so the work lies in listing the right model numbers.
    /// </summary>
    private static void WriteOffsets(PieceBuild build)
    {
        // Serves the assets that have a single field; the visual chassis data has three and calls
        // Bundle itself.
        void Write(string name, string type, string field, object? value) =>
            build.Bundle("Parts", $"Data/{name}.asset", new ObjectData { Type = type }.With(field, value));
        // Sorted by Model, so the order of the entries in the file does not show in the assets.
        BodyDesign[] bodies = ModelTables.Parse<BodyTable>(build, Bodies).Bodies.OrderBy(b => b.Model).ToArray();
        PartTable looks = ModelTables.Parse<PartTable>(build, Parts);
        // All bodies sit at their own height on all chassis: the entries only say that none is lifted.
        Write(
            "BodyOffsetData",
            "BodyOffsetScriptableObject",
            "m_body_offset_datas",
            bodies
                .Select(b =>
                    Row(
                        ("ModelID", b.Model),
                        ("Chassis", looks.Chassis.Select(c => Row(("Chassis", c.Type), ("Offset", 0f))).ToArray()),
                        ("Tires", Array.Empty<object>())
                    )
                )
                .ToArray()
        );
        // The one driver model gets a row for each body, all with the same offset.
        Write(
            "DriverOffsetData",
            "DriverOffsetScriptableObject",
            "m_driver_offset_datas",
            new[]
            {
                Row(
                    ("DriverModelID", 1),
                    ("Bodies", bodies.Select(b => Row(("BodyModelID", b.Model), ("Offset", new Vector3(1, 0, 0)))).ToArray())
                ),
            }
        );
        // Every tyre fits every rim.
        StructData[] Same(IEnumerable<int> models) => [.. models.Order().Select(m => Row(("ModelID", m), ("Diameter", 18.4f)))];
        // Tyres and rims both go through Same, which gives them the one diameter 18.4; a different
        // value on one side would break the rule that all fit together.
        Write(
            "TireDiameterAdjustData",
            "TireDiameterAdjustScriptableObject",
            "m_tire_diameter_adjust_data",
            Row(("Tire", Same(looks.Tyres.Select(t => t.Model))), ("Wheel", Same(looks.Wheels.Select(w => w.Model))))
        );
        // A washer is as high as the roller above it needs: the same for all.
        Write(
            "VisOffsetData",
            "VisOffsetScriptableObject",
            "m_vis_offset_datas",
            looks.Rollers.OrderBy(r => r.Model).Select(r => Row(("ModelID", r.Model), ("Offset", 0f))).ToArray()
        );
        // Dividing an item ID by 100 and keeping three digits leaves its model number: 13100100
        // becomes 131001, then 1. DualMotorID wants that short form, while the Replace fields take
        // whole item IDs. All rear plates of parts.json are listed as dual point plates, and the
        // two empty arrays mean that no side plate or body is named for special treatment.
        build.Bundle(
            "Parts",
            "Data/VisualChassisData.asset",
            new ObjectData { Type = "VisualChassisDataScriptableObject" }
                .With(
                    "m_for_visual_motor_data",
                    Row(
                        ("DualMotorID", new[] { ModelLibrary.DualMotor / 100 % 1000 }),
                        ("ReplaceSingleMotor", 13100100),
                        ("ReplaceDualMotor", ModelLibrary.DualMotor)
                    )
                )
                .With(
                    "m_for_visual_rear_plate_data",
                    Row(
                        ("DualPointPlateID", looks.Plates.Where(p => p.Place == "rear").Select(p => p.Model).Order().ToArray()),
                        ("ReplaceNormalID", 15200100),
                        ("ReplaceWithTopID", 15200100)
                    )
                )
                .With(
                    "m_for_visual_side_plate_and_body_data",
                    Row(("PoleSidePlateID", Array.Empty<int>()), ("DamperBodyID", Array.Empty<int>()))
                )
        );
    }
}
