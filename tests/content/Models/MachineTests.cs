/*
 * Checks the machine models against the real tables of the project: whether parts fit together,
 * whether meshes are sound and light, and whether bodies have holes. The library and the catalogue
 * are read once and shared by the tests, which only read them. The first test draws sets of parts
 * and strips them by the catalogue's rules before MachineFit judges them; the others go through
 * the parts, kits and bodies themselves.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using Tavrin.Content.Models;

namespace Tavrin.Tests.Content.Models;

public sealed class MachineTests
{
    private static readonly ModelLibrary s_library = ModelLibrary.Read(Project.Root, bakes: false);
    private static readonly JsonNode s_catalogue = JsonNode.Parse(
        File.ReadAllText(Path.Combine(Project.Root, "content/race/catalogue.json"))
    )!;

    [Fact]
    public void Any_legal_set_of_parts_fits_the_lane_and_stays_inside_its_body()
    {
        // Lists the part ids under each position that they may take, so a part with two positions
        // appears twice. The sorted keys keep the random draws below in a fixed order.
        var byPosition = new SortedDictionary<int, List<int>>();
        foreach (JsonNode? part in s_catalogue["parts"]!.AsArray())
        foreach (JsonNode? position in part!["positions"]!.AsArray())
        {
            if (!byPosition.TryGetValue((int)position!, out List<int>? ids))
                byPosition[(int)position!] = ids = [];
            ids.Add((int)part["id"]!);
        }
        var carries = s_catalogue["plateCarries"]!
            .AsArray()
            .ToDictionary(p => (int)p![0]!, p => p![1]!.AsArray().Select(c => (int)c!).ToHashSet());
        // A fixed seed gives the same 48 sets in each run, so a failure can be repeated.
        var random = new Random(4);
        int[] always = [1, 2, 3, 10, 20, 21, 22, 23];
        for (int i = 0; i < 48; i++)
        {
            var parts = new Dictionary<int, int>();
            foreach ((int position, List<int> ids) in byPosition)
                if (always.Contains(position) || random.Next(3) > 0)
                    parts[position] = ids[random.Next(ids.Count)];
            // Each body on each chassis comes up; what has no plate or chassis to hang on is left out.
            parts[2] = byPosition[2][i % 8];
            // The body changes with each turn and the chassis after every eight: i = 13 pairs body
            // 5 with chassis 1. So 48 turns cover eight bodies on up to six chassis.
            parts[1] = byPosition[1][i / 8 % byPosition[1].Count];
            foreach (JsonNode? row in s_catalogue["chassisOpens"]!.AsArray())
                if ((int)row![0]! != parts[1])
                    foreach (JsonNode? position in row[1]!.AsArray())
                        parts.Remove((int)position!);
            // Comes after the chassis rule, because a plate that was removed there must take its
            // children with it.
            foreach ((int plate, HashSet<int> children) in carries)
                if (!parts.ContainsKey(plate))
                    foreach (int child in children)
                        parts.Remove(child);
            Assert.Empty(MachineFit.Faults(new MachineModel(s_library, parts)).Select(fault => $"{string.Join(' ', parts)}: {fault}"));
        }
    }

    [Fact]
    public void Models_are_sound_and_light_enough_for_five_machines()
    {
        foreach (int id in s_library.PartIds)
        foreach (ModelNode node in s_library.Part(id)!.All().Where(n => n.Mesh != null))
        {
            Assert.Empty(node.Children);
            // The squared length is finite only if all three coordinates are, so one check finds
            // NaN and infinity in any of them.
            Assert.All(node.Mesh!.Vertices, v =>
                Assert.True(float.IsFinite(v.Position.LengthSquared()) && MathF.Abs(v.Normal.Length() - 1) < 0.01f, $"{id} {node.Name}")
            );
        }
        foreach (JsonNode? kit in s_catalogue["kits"]!.AsArray())
        {
            var parts = kit!["machine"]!.AsObject().ToDictionary(p => int.Parse(p.Key), p => (int)p.Value!);
            // Counts the low mesh where a node has one and the full mesh otherwise.
            int triangles = new MachineModel(s_library, parts).Meshes().Sum(m => (m.Node.LowMesh ?? m.Node.Mesh!).TriangleCount);
            Assert.InRange(triangles, 1000, 6000);
        }
    }

    [Fact]
    public void Panels_close_the_holes_that_they_leave()
    {
        foreach (BodyDesign design in s_library.Bodies.Bodies)
        {
            var body = Body.Make(s_library.Bodies, design, Detail.High);
            // Holds the shell without the panels, so a ray can't be stopped by the panel from
            // which it starts.
            var shell = new TriangleTree([.. body.Shell.Corners.Select(c => c.Position)]);
            foreach (Soup panel in body.Panels)
            {
                Assert.True(panel.TriangleCount > 0, design.Name);
                // Below every panel lies the black skin: nobody looks through the body.
                for (int i = 0; i < panel.TriangleCount; i++)
                {
                    Vector3 a = panel.Corners[3 * i].Position,
                        b = panel.Corners[3 * i + 1].Position,
                        c = panel.Corners[3 * i + 2].Position;
                    Vector3 inwards = -Vector3.Normalize(Vector3.Cross(b - a, c - a));
                    // The ray starts at the middle of the triangle and goes against its normal. A
                    // result of 4 or more means that no shell was met within reach, which is a
                    // hole.
                    Assert.True(shell.Cast((a + b + c) / 3, inwards, 4) < 4, $"{design.Name}: a hole at {a}");
                }
            }
        }
    }
}
