/*
 * Builds fans from a fixed cage and a separate rotor node, so that the blades can turn while the
 * cage stands still. Add shapes both once, places a fan under the holder for each given place, and
 * then hands the rotors to the turning gimmick on the root, which also carries the sound.
 * AddBelowGap uses Add for jumps, with the fans laid flat to blow upwards, and afterwards gives
 * each one a wind effect.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>Fans that belong to a track piece. They turn and can be heard while a race runs.</summary>
internal static class TrackFan
{
    /// <summary>
    /// Height of the fan's middle above zero, below the gap's edges at .060 and .048.
    /// </summary>
    private const float Depth = .02f;

    /// <summary>One a lane, lying below the gap of a jump.</summary>
    public static void AddBelowGap(ModelNode root, TrackPiece piece, float pitch)
    {
        // The middle of the gap: (.42 + .62) / 2 puts the fans at .52 of the length.
        float along = (float)(piece.Length * (TrackCurve.GapFrom + TrackCurve.GapTo) / 2);
        Add(
            root,
            root,
            Enumerable.Range(0, piece.Lanes).Select(lane => new Vector3((lane - (piece.Lanes - 1) / 2f) * pitch, Depth, along)),
            Quaternion.CreateFromAxisAngle(Vector3.UnitX, -MathF.PI / 2)
        );
        // Finds the fans by name among the root's direct children, which works because the root
        // was also passed as holder above.
        foreach (ModelNode? fan in root.Children.Where(child => child.Name == "fan"))
            fan.With("SectionGimmick_Effect", ("m_target", fan), ("m_effect_obj", new DataRef(RaceEffects.Wind)));
    }

    /// <param name="root">The piece. The fans are heard there, also while their <paramref name="holder"/> is hidden.</param>
    public static void Add(ModelNode root, ModelNode holder, IEnumerable<Vector3> places, Quaternion turned)
    {
        Paint frame = new(0, Finish.Skirt, Mark.Base),
            accent = new(0, Finish.Skirt, Mark.Accent),
            blade = new(0xF6F7F8, Finish.WallTop);
        var forward = Matrix4x4.CreateRotationX(MathF.PI / 2); // shapes stand on y, a fan looks along z
        Soup cage = new Soup().Add(
            new Soup().Lathe(
                [new(.040f, -.007f), new(.043f, -.007f), new(.043f, .007f), new(.040f, .007f), new(.040f, -.007f)],
                28,
                accent
            ),
            forward
        );
        foreach (float turn in new[] { 0f, MathF.PI / 2 })
            cage.Add(
                new Soup().Box(new Vector3(0, 0, .007f), new Vector3(.082f, .0016f, .0016f), 0, frame),
                Matrix4x4.CreateRotationZ(turn + MathF.PI / 4)
            );
        // The foot reaches down to -.053, so a fan set .089 over the gate's beam line stands on
        // the beam's top at .036.
        cage.Box(new Vector3(0, -.047f, 0), new Vector3(.012f, .012f, .010f), .001f, frame);
        Soup rotor = new Soup().Add(new Soup().Cylinder(new Vector3(0, -.005f, 0), .008f, .010f, .002f, 14, accent), forward);
        // Each blade is first pitched about its own length, then swung to 0, 120 or 240 degrees;
        // the other order would tilt the blades unevenly. Tips end at .037, inside the ring's
        // .040.
        for (int i = 0; i < 3; i++)
            rotor.Add(
                new Soup().Box(new Vector3(0, .022f, 0), new Vector3(.019f, .030f, .0012f), .0004f, blade),
                Matrix4x4.CreateRotationY(.5f) * Matrix4x4.CreateRotationZ(i * MathF.Tau / 3)
            );

        // Selecting also adds the nodes, so ToArray makes it happen once, before the gimmick gets
        // the list.
        ModelNode[] rotors = places
            .Select(place =>
            {
                ModelNode fan = holder.Add(
                    new ModelNode("fan")
                    {
                        Position = place,
                        Rotation = turned,
                        Mesh = ModelMesh.From(cage),
                        Material = "track",
                    }
                );
                return fan.Add(new ModelNode("rotor") { Mesh = ModelMesh.From(rotor), Material = "track" });
            })
            .ToArray();
        root.With("SectionGimmick_RotateAnim", ("m_target_list", rotors))
            .With("SectionGimmick_Sound", ("m_se_type", 0), ("m_source_node", root));
    }
}
