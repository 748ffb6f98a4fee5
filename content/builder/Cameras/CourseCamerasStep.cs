/*
 * Writes the game's camera parameters and, for each course in the catalogue, a server file with
 * the cameras that CameraSearch finds for it. Pieces gives one piece to each course and a last one
 * to the parameters, and they share no state. For a course, Write lays out the sections, adds the
 * things of its scenery, sets the gate and the props in the world through PropsOf, and hands all
 * three to the search. The parameters are a plain translation of JSON into engine values by
 * ValueOf.
 */
using System.Numerics;
using System.Text.Json;
using Tavrin.Content.Models;
using Tavrin.Content.Race;
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Racing;

namespace Tavrin.Content.Cameras;

/// <summary>How the race's cameras move, and where they stand beside the catalogue's courses.</summary>
internal sealed class CourseCamerasStep : Step
{
    /// <summary>What isn't named there stays as the code has it.</summary>
    private const string Parameters = "content/race/cameras.json";
    private const string Tracks = "content/models/track.json",
        Places = "content/models/sceneries.json";

    public override string Name => "course cameras";
    public override IReadOnlyList<string> Code => [.. base.Code, .. ModelCode.Of("Track", "Scenery"), .. RaceModel.Code];

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        RaceCatalogue
            .Default.Courses.Values.Select(static course => new Piece($"{course.CourseId}", build => Write(build, course), Given: ""))
            .Append(new Piece("parameters", WriteParameters, Given: ""));

    private static void WriteParameters(PieceBuild build)
    {
        using var table = JsonDocument.Parse(build.Text(Parameters));
        var parameters = new ObjectData { Type = "CameraParameters" };
        // Each top-level name in the file becomes a field of the object under that same name, so
        // renaming one there renames the field.
        foreach (JsonProperty block in table.RootElement.EnumerateObject())
            parameters.With(block.Name, ValueOf(block.Value));
        build.BuiltIn("Race/Common/SerializeData/CameraParameters", parameters);
    }

    /// <summary>
    /// The shape of the JSON alone decides the engine's type: [1, 2] becomes a Vector2, and any
    /// other array is read as three numbers, so a shorter one throws and a fourth number is
    /// ignored. Objects recurse. Text and null fall through to GetSingle, which throws.
    /// </summary>
    private static object? ValueOf(JsonElement value) =>
        value.ValueKind switch
        {
            JsonValueKind.Object => new StructData([.. value.EnumerateObject().Select(static field => (field.Name, ValueOf(field.Value)))]),
            JsonValueKind.Array when value.GetArrayLength() == 2 => new Vector2(value[0].GetSingle(), value[1].GetSingle()),
            JsonValueKind.Array => new Vector3(value[0].GetSingle(), value[1].GetSingle(), value[2].GetSingle()),
            JsonValueKind.True or JsonValueKind.False => value.GetBoolean(),
            _ => value.GetSingle(),
        };

    private static void Write(PieceBuild build, CatalogueCourse course)
    {
        var layout = new CourseLayout(
            ModelTables.Parse<TrackTable>(build, Tracks),
            course.Sections.Select(static section => (section.ItemId, section.Direction))
        );
        // The catalogue knows the scenery by item number and the table by model, hence the
        // conversion. First throws when no scenery has that model.
        string place = ModelTables
            .Parse<SceneryTable>(build, Places)
            .Sceneries.First(scenery => scenery.Model == PartTemplates.Model(course.Scenery))
            .Name;
        // Each node of a prop is paired with the place of the whole prop, so the search gets the
        // props as single nodes.
        var search = new CameraSearch(
            layout,
            SceneryTemplates.CourseThings(layout, place, course.CourseId),
            PropsOf(course, layout).SelectMany(static prop => prop.Root.All().Select(node => (node, prop.Place)))
        );
        build.Server(CatalogueCourse.CamerasFileOf(course.CourseId), Json.WriteBytes(search.Find()));
    }

    /// <summary>The start gate; flags, boards and onlookers, to the left of a piece's start or to the right of its end.</summary>
    private static IEnumerable<(ModelNode Root, Matrix4x4 Place)> PropsOf(CatalogueCourse course, CourseLayout layout)
    {
        foreach (Models.LaidPiece start in layout.Pieces.Where(static laid => laid.Piece.Gate))
            yield return (StartGate.Add(new ModelNode("start"), start.Piece.Lanes, (float)layout.LanePitch), start.Place);
        // How far a prop stands from the middle of the track; three lanes need less than the wider
        // tracks.
        float aside = course.Lanes == 3 ? 0.2f : 0.32f;
        // Keeps the props whose type is Beside, keyed by model. Two of them with the same model
        // would make ToDictionary throw.
        var models = TrackProps
            .All(course.Lanes, (float)layout.LanePitch)
            .Where(static prop => prop.Root.Parts.Exists(static part => part.Fields.Contains(("m_prop_type", TrackProps.Beside))))
            .ToDictionary(static prop => prop.Model, static prop => prop.Root);
        // A prop is piece index, item number and side, where 0 is left. One whose model isn't
        // among those above is passed over.
        foreach (int[] prop in course.Props)
            if (models.TryGetValue(PartTemplates.Model(prop[1]), out ModelNode? model))
            {
                bool is_left = prop[2] == 0;
                // The end of a piece is the start of the next, so a prop on the right is placed
                // from the following piece. The remainder closes the circuit: with 20 pieces, a
                // right-hand prop of piece 19 stands at piece 0.
                Models.LaidPiece piece = layout.Pieces[(is_left ? prop[0] : prop[0] + 1) % layout.Pieces.Count];
                // These matrices apply from left to right: the prop turns a quarter on itself,
                // moves aside, then turns and moves with the piece. Moving aside after the piece's
                // yaw would shift it along the world's axis instead of across the track.
                yield return (
                    model,
                    Matrix4x4.CreateRotationY(is_left ? -MathF.PI / 2 : MathF.PI / 2)
                        * Matrix4x4.CreateTranslation(is_left ? -aside : aside, 0, 0)
                        * Matrix4x4.CreateRotationY((float)piece.Yaw)
                        * Matrix4x4.CreateTranslation((float)piece.X, (float)piece.Y, (float)piece.Z)
                );
            }
    }
}
