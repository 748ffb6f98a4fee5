/*
 * Compares the track that is shown with the catalogue by which races are computed, and checks that
 * pieces join without gaps. The first test sets lengths and lanes of both tables side by side, the
 * second follows each lane's motion to the end of its piece, and the third lays whole courses. All
 * of them share one track table and one catalogue, read from the project's content folder.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using Tavrin.Content.Models;

namespace Tavrin.Tests.Content.Models;

public sealed class TrackTests
{
    private static readonly string s_root = Project.Root;
    private static readonly TrackTable s_table = TrackTable.Read(Path.Combine(s_root, "content/models/track.json"));
    private static readonly JsonNode s_catalogue = JsonNode.Parse(File.ReadAllText(Path.Combine(s_root, "content/race/catalogue.json")))!;

    [Fact]
    public void Races_are_computed_on_the_lanes_that_are_shown()
    {
        foreach (JsonNode? row in s_catalogue["pieces"]!.AsArray())
        {
            int id = (int)row!["id"]!;
            TrackPiece piece = s_table.ByItem(id);
            var curve = new TrackCurve(piece, s_table.LanePitch);
            Assert.Equal((int)row["lanes"]!, piece.Lanes);
            // A row without "change" counts as an empty text, to match a piece that changes no
            // lane.
            Assert.Equal((string?)row["change"] ?? "", piece.Change);
            Assert.Equal((int)row["sectionType"]! == 2, piece.Mirrored);
            Assert.Equal((double)row["length"]!, curve.PlanLength, 0.0002);
            for (int lane = 1; lane <= piece.Lanes; lane++)
                Assert.Equal((double)row["laneLength"]![lane - 1]!, curve.LaneLength(lane), 0.001);
        }
    }

    [Fact]
    public void A_motion_ends_where_the_next_piece_takes_the_lane_over()
    {
        // Mirrored pieces are tested in both directions, the others only in direction 0.
        foreach (TrackPiece piece in s_table.Pieces)
            for (int direction = 0; direction <= (piece.Mirrored ? 1 : 0); direction++)
            {
                var template = TrackTemplate.Make(s_table, piece, direction);
                ModelNode end = template.Root.Find("unit_end")!;
                for (int lane = 1; lane <= piece.Lanes; lane++)
                {
                    LaneMotion motion = template.Motions[$"l0000{lane}"];
                    int mirrored = piece.Lanes + 1 - lane;
                    // In direction 1 the lanes count from the other side. Of three lanes, lane 1
                    // is asked for as lane 3, and the answer is turned back in the same way: 3
                    // becomes 1 again.
                    int next =
                        direction == 0
                            ? TrackCurve.NextLane(piece.Change, piece.Lanes, lane)
                            : piece.Lanes + 1 - TrackCurve.NextLane(piece.Change, piece.Lanes, mirrored);
                    // The middle of a lane, measured from the middle of the piece: of three lanes,
                    // lane 1 lies at -0.115, lane 2 at 0 and lane 3 at 0.115.
                    Vector3 Middle(int of) => new((of - (piece.Lanes + 1) / 2f) * 0.115f, 0, 0);
                    string where = $"{piece.Id} lane {lane} direction {direction}";
                    Assert.True(Vector3.Distance(Middle(lane), motion.Places[0]) < 0.0002f, where);
                    // The start of the next lane is moved by unit_end, where the next piece is
                    // attached; the motion must arrive at just that point or the machine would
                    // jump at the joint.
                    Assert.True(Vector3.Distance(Vector3.Transform(Middle(next), end.Local), motion.Places[^1]) < 0.0002f, where);
                    // A quaternion and its negative are the same rotation, hence the absolute
                    // value.
                    Assert.True(MathF.Abs(Quaternion.Dot(end.Rotation, motion.Turns[^1])) > 0.99999f, where);
                    // Even speed: no key is nearer to the one before than half the usual step.
                    float[] steps = [.. motion.Places.Zip(motion.Places.Skip(1), Vector3.Distance)];
                    // The shortest step must be more than 80 % of the longest: beside a step of
                    // 0.1, one of 0.09 passes and one of 0.07 fails.
                    Assert.True(steps.Min() > steps.Max() * 0.8f, where);
                }
            }
    }

    [Fact]
    public void Every_course_closes_and_a_crossing_is_found()
    {
        foreach (JsonNode? course in s_catalogue["courses"]!.AsArray())
        {
            var layout = new CourseLayout(s_table, course!["sections"]!.AsArray().Select(s => ((int)s![0]!, (int)s[1]!)));
            Assert.True(
                layout.GapMetres < 0.001 && layout.GapDegrees < 0.01,
                $"course {course["courseId"]} ends {layout.GapMetres} m from its start"
            );
            Assert.Null(layout.FindCrossing(0.205));
        }
        // Three right corners and a straight run back into the first piece; raised by a slope it passes over it.
        (int, int)[] flat = [(30110100, 0), (30110100, 0), (30120300, 0), (30120300, 0), (30120300, 0), (30110100, 0), (30110100, 0)];
        Assert.NotNull(new CourseLayout(s_table, flat).FindCrossing(0.205));
        (int, int)[] raised =
        [
            (30110100, 0),
            (30110100, 0),
            (30110100, 0),
            (30120300, 0),
            (30130100, 0),
            (30120300, 0),
            (30110200, 0),
            (30120300, 0),
            (30110100, 0),
            (30110100, 0),
            (30110100, 0),
        ];
        // The pair guards both sides: a search that finds nothing fails on the flat course, and
        // one that ignores height fails on this one.
        Assert.Null(new CourseLayout(s_table, raised).FindCrossing(0.205));
    }
}
