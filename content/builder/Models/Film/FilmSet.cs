/*
 * Builds the film's surroundings under a given root: the track, a node for each place in the film
 * table, and the ball at the end of the course. Cut then makes the clip that shows one place
 * during a shot and moves the ball's lid. Clips reach nodes by path, so the names place0, place1
 * and so on, and ball/lid, must be the same in Make and Cut.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>What stands around the film's racers: the track, the place, and the great ball in which the race ends.</summary>
internal static class FilmSet
{
    /// <summary>
    /// The ball's widths, its dome and its distance from the track scale with this; the heights of
    /// the band and the rim are fixed numbers.
    /// </summary>
    private const float BallRadius = .62f;

    public static ModelNode Make(FilmCourse course, SceneryTable sceneries, FilmTable table, ModelNode root, string folder)
    {
        root.With("LotteryEnvMap", ("m_bg_textures", new DataRef(folder + "textures.asset")));
        root.Add(new ModelNode("track") { Mesh = ModelMesh.From(course.Track()), Material = "track" });
        for (int i = 0; i < table.Places.Length; i++)
        {
            // First throws when no scenery has this name, so a wrong name in the table stops the
            // build here.
            Scenery? scenery = sceneries.Sceneries.First(s => s.Name == table.Places[i].Scenery);
            FilmPlace? look = table.Places[i];
            // The scenery's own model, without what belongs to races.
            ModelNode place = SceneryTemplates.Scenery(scenery);
            // The first place alone starts active; after that the clips from Cut decide.
            ModelNode around = root.Add(new ModelNode("place" + i) { IsActive = i == 0 })
                .With(
                    "SceneryColors",
                    ("m_base", Color.Parse(look.Base)),
                    ("m_accent", Color.Parse(look.Accent)),
                    ("m_floor", Color.Parse(look.Floor)),
                    ("m_pattern", new DataRef($"{folder}{i}/pattern.png"))
                );
            foreach (ModelNode part in place.Children)
            {
                ModelNode copy = part.Copy();
                foreach (ModelNode node in copy.All())
                {
                    node.Parts.RemoveAll(p => p.Type is "SpecifyCullingTag" or "ExcludeHierarchicalAABB");
                    // The ground gets a material for each place, numbered like its pattern, while
                    // the backdrops of all places share one.
                    if (node.Material.EndsWith("/ground", StringComparison.Ordinal))
                        node.Material = $"{folder}{i}/ground";
                    if (node.Material.EndsWith("/backdrop", StringComparison.Ordinal))
                        node.Material = folder + "backdrop";
                }
                around.Add(copy);
            }
        }
        (Vector3 goal, Quaternion heading) = course.At(2, course.Length);
        // The centre lies .8 of the radius, .496, past the end of the middle lane and turns with
        // it, so the ball's near edge reaches .124 back over the track.
        ModelNode ball = root.Add(
            new ModelNode("ball")
            {
                Position = goal + Vector3.Transform(new Vector3(0, -.004f, BallRadius * .8f), heading),
                Rotation = heading,
            }
        );
        // Rim and lid are separate nodes because Cut moves only the lid.
        ball.Add(new ModelNode("rim") { Mesh = ModelMesh.From(Rim()), Material = "parts" });
        ball.Add(new ModelNode("lid") { Mesh = ModelMesh.From(Lid()), Material = "parts" });
        return root;
    }

    /// <summary>A yellow dome with a dark band, light inside.</summary>
    private static Soup Lid()
    {
        const int steps = 16;
        // Sixteen points climb the quarter circle from 0 to 84.4 degrees, and a last one closes
        // the top. It stays .001 off the axis, so the last ring keeps a width.
        Vector2[] dome =
        [
            .. Enumerable
                .Range(0, steps)
                .Select(i => MathF.SinCos(i * MathF.PI / 2 / steps))
                .Select(a => new Vector2(a.Cos, a.Sin) * BallRadius),
            new Vector2(.001f, BallRadius),
        ];
        Soup soup = new Soup().Lathe([new(BallRadius * .9f, 0), .. dome], 64, i =>
            i == 0 ? new Paint(0xFFF6D8, Finish.Glow) : new Paint(0xFFCF24, Finish.Main)
        );
        // The band reaches 1.5 percent beyond the dome's foot, so the shell doesn't hide it.
        return soup.Lathe(
            [new(BallRadius * .95f, .002f), new(BallRadius * 1.015f, .002f), new(BallRadius * 1.015f, .06f), new(BallRadius * .95f, .06f)],
            64,
            new Paint(0x10211F, Finish.Plain)
        );
    }

    private static Soup Rim() =>
        new Soup().Lathe([new(BallRadius * 1.05f, -.03f), new(BallRadius * 1.05f, .004f), new(BallRadius * .98f, .004f)], 64, i =>
            i == 2 ? new Paint(0xFFF6D8, Finish.Glow) : new Paint(0x10211F, Finish.Plain)
        );

    /// <summary>One place is there, and the ball stands open until the racers are in.</summary>
    public static AnimationClip Cut(FilmShot shot, int place, int places)
    {
        // Each place gets a key, also those that are off, so that none stays on from the shot
        // before. With three places and place 1, the values are 0, 1, 0.
        var curves = Enumerable
            .Range(0, places)
            .Select(i => new AnimationCurve
            {
                Path = "place" + i,
                Property = "active",
                Times = [0],
                Values = [i == place ? 1 : 0],
            })
            .ToList();
        const float open = .42f;
        bool closes = shot.Name == "Goal";
        // For the Goal cut of 1.9 seconds, the lid rises from .42 to .47 until 1.60 and is down at
        // 1.78. FilmShots plays that cut's last sound and shake at 1.78, so change these times
        // together.
        float[] times = closes ? [0, shot.Length - .30f, shot.Length - .12f, shot.Length] : [0],
            heights = closes ? [open, open + .05f, .01f, .01f] : [open];
        curves.Add(
            new AnimationCurve
            {
                Path = "ball/lid",
                Property = "position",
                Width = 3,
                Times = times,
                Values = [.. heights.SelectMany(y => new[] { 0, y, 0 })],
            }
        );
        return new AnimationClip
        {
            Name = shot.Name,
            Length = shot.Length,
            Curves = [.. curves],
        };
    }
}
