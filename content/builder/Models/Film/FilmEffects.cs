/*
 * Writes the film's effect nodes into the lottery bundle, with the tables that give each node a
 * number. Write makes the speed lines and the glow, each with a table of its own. WriteDisplays
 * makes a table for one group that points at nodes under the menu's paths. Both end in Dictionary,
 * which pairs each ID with a reference to its node.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>Lights and lines of the film, and the numbers by which its clips call them.</summary>
internal static class FilmEffects
{
    private const string Bundle = "/Lottery";

    public static void Write(PieceBuild build)
    {
        // Speed lines around the picture.
        var lines = new NodeData { Name = "lines", Scale = new Vector3(.42f, .62f, 1) };
        lines.Add("MeshFilter").With("m_mesh", new AssetRef("Race/Common/Prefabs/fx_circlelines_mesh"));
        lines.Add("MeshRenderer").With("m_materials", new object[] { new AssetRef(TemplateWriter.MaterialPath("lines")) });
        var view = new NodeData { Name = "speed" };
        view.Children.Add(lines);
        build.Bundle(Bundle, "fx/lines.prefab", view);
        // Keep this ID in step with LinesEffect in FilmShots, the number with which the Run cut
        // starts the lines.
        Dictionary(build, "Data/FX_000.asset", (1, "fx/lines.prefab"));

        var glow = new NodeData { Name = "glow" };
        glow.Children.Add(Trail("stars", "spark", 90, .012f, .03f, new Color(1, .9f, .5f)));
        glow.Children.Add(Trail("light", "glow", 60, .03f, .06f, new Color(1, .7f, .2f, .5f)));
        // One ribbon on each side, .068 apart and a little behind the node's origin, as +z is the
        // way ahead on the course.
        foreach (int side in new[] { -1, 1 })
        {
            var ribbon = new NodeData { Name = "ribbon", Position = new Vector3(side * .034f, .02f, -.06f) };
            ribbon
                .Add("TrailRenderer")
                .With("Seconds", .22f)
                .With("Width", .012f)
                .With("Color", new Color(1, .82f, .3f, .9f))
                .With("m_materials", new object[] { new AssetRef(TemplateWriter.MaterialPath("streak")) });
            glow.Children.Add(ribbon);
        }
        build.Bundle(Bundle, "fx/glow.prefab", glow);
        Dictionary(build, "Data/FX_001.asset", (1, "fx/glow.prefab"));
    }

    /// <summary>
    /// Makes a looping particle node just behind the origin. The end colour is the start colour
    /// with an alpha of 0, so particles fade out without changing hue. Rate and life bound the
    /// crowd: 90 a second for at most .6 seconds is about 54 at once.
    /// </summary>
    private static NodeData Trail(string name, string material, float perSecond, float least, float most, Color color)
    {
        var node = new NodeData { Name = name, Position = new Vector3(0, .02f, -.05f) };
        node.Add("ParticleEffect")
            .With("m_materials", new object[] { new AssetRef(TemplateWriter.MaterialPath(material)) })
            .With("PerSecond", perSecond)
            .With("Duration", 1f)
            .With("IsLooping", true)
            .With("PlaysAtStart", true)
            .With("Life", new Vector2(.25f, .6f))
            .With("Speed", new Vector2(.05f, .35f))
            .With("Size", new Vector2(least, most))
            .With("EndSize", .2f)
            .With("SpreadDegrees", 180f)
            .With("StartColor", color)
            .With("EndColor", color with { A = 0 });
        return node;
    }

    /// <summary>The start's display and the cut-ins; they are the same for all racers.</summary>
    public static void WriteDisplays(PieceBuild build, int group) =>
        Dictionary(
            build,
            $"Data/HUD_{group:D3}.asset",
            (0, "Menu/Gasha/FilmStart"),
            (1, "Menu/Gasha/FilmCutInGreat"),
            (2, "Menu/Gasha/FilmCutInStar")
        );

    /// <summary>
    /// Paths go into the references as given, whether they lie in this bundle or under the menu.
    /// IDs should be unique within a table, and the entries keep the order in which they are
    /// passed.
    /// </summary>
    private static void Dictionary(PieceBuild build, string path, params (int Id, string Node)[] entries) =>
        build.Bundle(
            Bundle,
            path,
            new ObjectData { Type = "LotteryObjectDictionary" }.With(
                "m_object_list",
                entries.Select(entry => (object)new StructData([("ID", entry.Id), ("Node", new AssetRef(entry.Node))])).ToArray()
            )
        );
}
