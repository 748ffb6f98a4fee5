/*
 * Measures an assembled machine and reports each fault as a line of text. Faults first takes the
 * bounds of all meshes in world space and compares them with the lane, then casts rays against the
 * body's triangles to find inner parts that stick out. Home tells to which kind of part a mesh
 * belongs. Lengths are in metres and only the messages turn them into millimetres. The checks run
 * while the result is enumerated.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>Says what is wrong with the way a machine's parts sit together.</summary>
public static class MachineFit
{
    /// <summary>Half the free width of a lane, and the room below the lane changer's bridge.</summary>
    public const float HalfLane = .0545f,
        Highest = .075f;

    public static IEnumerable<string> Faults(MachineModel machine)
    {
        var meshes = machine.Meshes().Select(m => (m.Node, m.World, Home: Home(m.Node))).ToList();
        // The bounds start inside out, so the first vertex replaces both; with no mesh at all none
        // of the three size checks reports anything.
        Vector3 min = new(float.MaxValue),
            max = new(float.MinValue);
        foreach ((ModelNode? node, Matrix4x4 world, string _) in meshes)
        foreach (ModelVertex vertex in node.Mesh!.Vertices)
        {
            var p = Vector3.Transform(vertex.Position, world);
            min = Vector3.Min(min, p);
            max = Vector3.Max(max, p);
        }
        // One side past the limit is enough. A machine from -.055 to .055 is reported as 110.0 mm
        // wide.
        if (max.X > HalfLane || min.X < -HalfLane)
            yield return $"{(max.X - min.X) * 1000:f1} mm wide: touches both walls";
        if (max.Y > Highest)
            yield return $"{max.Y * 1000:f1} mm high";
        if (min.Y < -.0011f)
            yield return $"reaches {-min.Y * 1000:f1} mm into the ground";

        // The names form one pattern, so the condition on Home holds for all four of them. The
        // wing is left out: a part below it doesn't count as covered.
        var body = meshes.Where(m => m.Home == "body" && m.Node.Name is "shell" or "panel" or "cowl" or "trim").ToList();
        var corners = body.SelectMany(m => m.Node.Mesh!.Indices.Select(i => Vector3.Transform(m.Node.Mesh!.Vertices[i].Position, m.World)))
            .ToList();
        var shell = new TriangleTree(corners);
        foreach ((ModelNode? node, Matrix4x4 world, string? home) in meshes.Where(m => m.Home is "chassis" or "motor" or "battery"))
        {
            float worst = 0;
            Vector3 at = default;
            foreach (ModelVertex vertex in node.Mesh!.Vertices)
            {
                var p = Vector3.Transform(vertex.Position, world);
                // Cast gives the distance to the body, and a result below the length asked for is
                // a hit. Low points are skipped, as are those with body above them within 100 mm.
                if (p.Y < .011f || shell.Cast(p, Vector3.UnitY, .1f) < .1f)
                    continue;
                // Nothing above but body below: it stands out of the shell.
                float above = shell.Cast(p, -Vector3.UnitY, .02f);
                // A point 3 mm above the cowl misses upwards and gets .003 downwards, so it stands
                // 3.0 mm out. A point beside the body hits nothing either way and isn't counted.
                if (above < .02f && above > worst)
                {
                    worst = above;
                    at = p;
                }
            }
            if (worst > .0004f)
                yield return $"{home} ({node.Name}) stands {worst * 1000:f1} mm out of the body at {at * 1000:f0}";
        }
    }

    private static string Home(ModelNode node)
    {
        // The nearest listed name wins, starting with the node itself: a roller hung on the body's
        // wing counts as a roller, not as body. A name missing from the list falls to the next
        // listed ancestor.
        for (ModelNode? at = node; at != null; at = at.Parent)
            if (
                at.Name
                is "body"
                    or "motor"
                    or "battery"
                    or "chassis"
                    or "wheel"
                    or "tyre"
                    or "plate"
                    or "roller"
                    or "post"
                    or "damper"
                    or "pad"
                    or "spacer"
                    or "extra"
            )
                return at.Name;
        return "";
    }
}
