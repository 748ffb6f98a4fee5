/*
 * Draws a laid-out course with its scenery, either whole from above or from close to a machine on
 * one lane. Read turns the colon-separated words into a Scene, and Draw fills a Stage from it. The
 * course is moved so that the middle of its bounds lies at the origin, and the machine's pose and
 * the eye are worked out in that same shifted space. Three words give the view from above; more
 * than three add the machine.
 */
using System.Numerics;
using System.Text.Json.Nodes;

namespace Tavrin.Content.Models;

/// <summary>`course:1007:stadium` from above; `course:1007:stadium:3:2:0.4` from behind a machine on piece 3, lane 2, at 40 % of
/// it.</summary>
internal static class CoursePreview
{
    /// <summary>
    /// Centre has a height of 0, so subtracting it shifts the course sideways but keeps its
    /// heights; Ground is the lowest point of the layout. Machine is null in the view from above.
    /// </summary>
    public sealed record Scene(
        TrackTable Table,
        CourseLayout Layout,
        Scenery Place,
        Vector3 Centre,
        float Ground,
        Eye Eye,
        Matrix4x4? Machine
    );

    /// <summary>
    /// The first word is not read here. Word 1 is the course id, word 2 the scenery's name, and
    /// words 3 to 5 the piece index, the lane and the share of the way along it. A fourth word
    /// therefore needs the fifth and sixth with it, and an unknown course or scenery makes First
    /// throw.
    /// </summary>
    public static Scene Read(string root, string[] words)
    {
        var table = TrackTable.Read(Path.Combine(root, "content/models/track.json"));
        JsonNode course = JsonNode.Parse(File.ReadAllText(Path.Combine(root, "content/race/catalogue.json")))!["courses"]!
            .AsArray()
            .First(c => (int)c!["courseId"]! == int.Parse(words[1]))!;
        var layout = new CourseLayout(table, course["sections"]!.AsArray().Select(s => ((int)s![0]!, (int)s[1]!)));
        Scenery place = ModelTables
            .Read<SceneryTable>(Path.Combine(root, "content/models/sceneries.json"))
            .Sceneries.First(s => s.Name == words[2]);
        (Vector3 min, Vector3 max) = layout.Bounds();
        var centre = new Vector3((min.X + max.X) / 2, 0, (min.Z + max.Z) / 2);

        Eye eye;
        Matrix4x4? machine = null;
        if (words.Length > 3)
        {
            LaidPiece laid = layout.Pieces[int.Parse(words[3])];
            int lane = int.Parse(words[4]),
                lanes = laid.Piece.Lanes;
            var motion = LaneMotion.Run(laid.Piece, laid.Curve, lane, laid.Mirrored);
            // The share becomes a fractional index into the sampled path: with 11 places, 0.25
            // gives 2.5, which is halfway between places 2 and 3.
            float at = float.Parse(words[5]) * (motion.Places.Length - 1);
            // The cap keeps i + 1 inside the arrays at the very end: with 11 places a share of 1
            // gives at = 10 and i = 9, blended fully to place 10.
            int i = Math.Min((int)at, motion.Places.Length - 2);
            Matrix4x4 piece =
                Matrix4x4.CreateRotationY((float)laid.Yaw)
                * Matrix4x4.CreateTranslation(new Vector3((float)laid.X, (float)laid.Y, (float)laid.Z) - centre);
            // Matrices apply from left to right: the machine is turned, moved to its point on the
            // lane, then carried along with the piece into the shifted course.
            Matrix4x4 pose =
                Matrix4x4.CreateFromQuaternion(Quaternion.Slerp(motion.Turns[i], motion.Turns[i + 1], at - i))
                * Matrix4x4.CreateTranslation(Vector3.Lerp(motion.Places[i], motion.Places[i + 1], at - i))
                * piece;
            machine = pose;
            // Takes a point given relative to the machine into the course, so the eye turns and
            // climbs with the machine.
            Vector3 P(float x, float y, float z) => Vector3.Transform(new Vector3(x, y, z), pose);
            eye =
                words.Length > 6 ? new Eye(P(.35f, .08f, .38f), P(0, .02f, -.02f), 38)
                : lanes == 3 ? new Eye(P(0, .205f, -.43f), P(0, .01f, .33f), 55)
                : new Eye(P(0, .235f, -.50f), P(0, .01f, .36f), 57);
        }
        else
        {
            // The eye backs off in proportion to the longer horizontal side: a course 8.6 long
            // gets size 2, and so an eye twice as far away as one of 4.3.
            float size = MathF.Max(max.X - min.X, max.Z - min.Z) / 4.3f;
            eye = new Eye(new Vector3(-3.9f, 7.6f, -3.9f) * size, Vector3.Zero, 41.5f);
        }
        return new Scene(table, layout, place, centre, min.Y, eye, machine);
    }

    public static Picture Draw(string root, string[] words)
    {
        (TrackTable? table, CourseLayout? layout, Scenery? place, Vector3 centre, float ground, Eye? eye, Matrix4x4? machine) = Read(
            root,
            words
        );
        Dress dress = place.Dress with { FloorPattern = FloorPattern.Draw(Scenery.Rgb(place.Accent)) };
        // The overhead eye stands farther off the larger the course is, so haze is turned off for
        // that view.
        Light light = words.Length > 3 ? place.Light : place.Light with { HazeDensity = 0 };
        var stage = new Stage
        {
            Eye = eye,
            Light = light,
            Around = place.Around,
            Fine = 2,
            Back = 0x808890,
        };
        foreach (LaidPiece laid in layout.Pieces)
            stage.Add(
                ModelMesh.From(new TrackMesher(laid.Piece, laid.Curve, table.LanePitch).Visible()),
                laid.Place * Matrix4x4.CreateTranslation(-centre),
                dress
            );
        foreach (ModelNode? node in SceneryTemplates.Scenery(place).All().Where(n => n.Mesh != null))
        {
            // From above, the other scenery is left out and just the ground stays under the
            // course.
            if (node.Name != "ground" && words.Length == 3)
                continue;
            Picture? texture = node.Name switch
            {
                "ground" => Grounds.Draw(place.Name),
                "backdrop" => Backdrops.Draw(place.Name),
                _ => null,
            };
            // Scenery is not shifted by the centre as the track is; it is only raised or lowered
            // to the lowest point of the course.
            stage.Add(node.Mesh!, node.World * Matrix4x4.CreateTranslation(0, ground, 0), dress with { Texture = texture });
        }
        // These meshes are added without node.World or a centre shift, so their vertices have to
        // lie in the shifted course space already.
        foreach (ModelNode? node in SceneryTemplates.CourseThings(layout, place.Name, int.Parse(words[1])).All().Where(n => n.Mesh != null))
            stage.Add(node.Mesh!, place: null, dress);
        if (machine is { } stand)
        {
            // The machine is the third body with its usual set of parts, drawn with low meshes
            // where a node has one.
            var library = ModelLibrary.Read(root);
            foreach (
                (ModelNode? node, Matrix4x4 world) in new MachineModel(
                    library,
                    MachinePreview.Parts(library, library.Bodies.Bodies[2])
                ).Meshes()
            )
                stage.Add(
                    node.LowMesh ?? node.Mesh!,
                    world * stand,
                    new Dress(Main: library.Bodies.Bodies[2].Colour(0), Sticker: library.Stickers.Draw(library.Bodies.Bodies[2]))
                );
        }
        return stage.Draw(540, 960);
    }
}
