/*
 * Assembles the node tree of one track piece and the motions of its lanes. Make builds the curve
 * and the meshes in the right-hand form; for the left-hand form it mirrors each mesh and the end
 * pose, and hands the flag on to the helpers that need it. The caller must write the motions under
 * the controller name it passed in, since the root's Animator refers to that name.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>A track piece's template: mesh, colliders, start and end, and a motion for each lane and passage.</summary>
public sealed record TrackTemplate(ModelNode Root, IReadOnlyDictionary<string, LaneMotion> Motions)
{
    /// <summary>
    /// The numbers go into m_lane_change_type as they are, None being 0 and FourFive 4, so the
    /// order must stay.
    /// </summary>
    private enum LaneChange
    {
        None,
        LeftShift,
        RightShift,
        OneTwo,
        FourFive,
    }

    /// <param name="direction">1 = the left-hand form.</param>
    public static TrackTemplate Make(TrackTable table, TrackPiece piece, int direction, string controller = "motion")
    {
        bool mirrored = direction == 1;
        var curve = new TrackCurve(piece, table.LanePitch);
        var mesher = new TrackMesher(piece, curve, table.LanePitch);
        ModelMesh Mesh(Soup soup) => ModelMesh.From(mirrored ? soup.Mirrored() : soup);

        var root = new ModelNode("section");
        // The piece reads start and end from the children of its first renderer.
        ModelNode model = root.Add(new ModelNode("model") { Mesh = Mesh(mesher.Visible()), Material = "track" });
        model.Add(new ModelNode("unit_start"));
        (double x, double y, double z, double yaw) = curve.End;
        // Mirroring across x = 0 turns the sign of x and yaw; height and z stay.
        if (mirrored)
        {
            x = -x;
            yaw = -yaw;
        }
        model.Add(
            new ModelNode("unit_end")
            {
                Position = new Vector3((float)x, (float)y, (float)z),
                Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, (float)yaw),
            }
        );
        model.Add(new ModelNode("contact") { Contact = Mesh(mesher.Contact()), Layer = "BGCollide" });
        ModelNode simple = model.Add(new ModelNode("sc") { IsActive = false });
        foreach (Soup solid in mesher.Simple())
            simple.Add(new ModelNode("solid") { Contact = Mesh(solid) });
        // Gate, fan and flags get the root only now, after model was added, so that model remains
        // its first renderer.
        if (piece.Gate)
            StartGate.Add(root, piece.Lanes, (float)table.LanePitch);
        if (piece.Fan)
            TrackFan.AddBelowGap(root, piece, (float)table.LanePitch);
        if (piece.Flags)
            TrackFlags.Add(root, piece, curve, (float)table.LanePitch, mirrored);

        LaneChange change = piece.Change switch
        {
            "right" => mirrored ? LaneChange.LeftShift : LaneChange.RightShift,
            "12" => LaneChange.OneTwo,
            "45" => LaneChange.FourFive,
            _ => LaneChange.None,
        };
        // On a lane changer the machine keeps to its moving lane exactly.
        int exact = Enumerable
            .Range(1, piece.Lanes)
            .Where(l =>
                TrackCurve.NextLane(piece.Change, piece.Lanes, mirrored ? piece.Lanes + 1 - l : l) != (mirrored ? piece.Lanes + 1 - l : l)
            )
            .Sum(l => 1 << l - 1);
        // The priority is a bit mask with bit l - 1 for each lane l whose number changes: if lanes
        // 1 and 2 swap, it is 1 + 2 = 3. Without a lane change it is 0.
        root.With(
            "Section",
            ("m_reference_model", model),
            ("m_lane_change_type", (int)change),
            ("m_lane_anim_priority", exact),
            ("m_base_color_id", -1),
            ("m_is_enable_lane_move", change == LaneChange.None),
            ("m_is_allow_scale_adjustment", piece.Stretch)
        );
        root.With("Animator", ("m_controller", new ControllerRef(controller)));

        var motions = new Dictionary<string, LaneMotion>();
        for (int lane = 1; lane <= piece.Lanes; lane++)
        {
            // The key is "l", four hex digits and the lane: lane 2 runs under "l00002" and leaves
            // under "l00012".
            motions[$"l{0:x4}{lane}"] = LaneMotion.Run(piece, curve, lane, mirrored);
            motions[$"l{1:x4}{lane}"] = LaneMotion.Leave(piece, curve, lane, mirrored);
        }
        return new TrackTemplate(root, motions);
    }
}
