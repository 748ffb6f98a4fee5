/*
 * Answers for one track piece: where it starts and ends, how many lanes it has, which prop hangs
 * on it and which lanes take priority. OnCreated fills in the ends, the colliders and the model;
 * Setup then adds the course record and the lane count. Until Setup has run, SectionData is null
 * and LaneCount is 3.
 */
using System.Numerics;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>
/// The lane tests shift Lane1 or CO_Lane1 by the lane number less one, so each group of five must
/// stay consecutive bits in lane order.
/// </summary>
[Flags]
public enum LaneAnimPriorityType : short
{
    None = 0,
    Lane1 = 1,
    Lane2 = 2,
    Lane3 = 4,
    Lane4 = 8,
    Lane5 = 16,
    CO_Lane1 = 32,
    CO_Lane2 = 64,
    CO_Lane3 = 128,
    CO_Lane4 = 256,
    CO_Lane5 = 512,
}

/// <summary>One track piece: its ends, its colliders, and a motion for each lane and way of passing.</summary>
public sealed partial class Section : Component, ISection
{
    public const string SIMPLE_COLLIDER_NAME = "sc",
        StartPointName = "unit_start",
        EndPointName = "unit_end";

    [SceneData]
    private GameObject m_reference_model = null!;

    [SceneData]
    private LCType m_lane_change_type;

    [SceneData]
    private LaneAnimPriorityType m_lane_anim_priority;

    [SceneData]
    private int m_base_color_id;

    [SceneData]
    private bool m_is_enable_lane_move;

    [SceneData]
    private bool m_is_allow_scale_adjustment;

    private readonly List<MeshCollider> m_colliders = [];
    private Transform m_start_point = null!;
    private Transform? m_end_point;
    private Quaternion m_init_rotation = Quaternion.Identity;

    public CourseSection? SectionData { get; private set; }
    public byte LaneCount { get; private set; } = 3;
    public bool IsGroup => false;
    public bool IsAdjustToClosedCourse { get; set; }
    public LCType LaneChangeType => m_lane_change_type;
    public bool IsEnableLaneMove => m_is_enable_lane_move;
    public bool IsAllowScaleAdjustment => m_is_allow_scale_adjustment;
    public PropertySet? PropertyBlock { get; private set; }
    public GameObject? SimpleColliderNode { get; private set; }
    public GameObject? SectionModelObject { get; private set; }

    public void Setup(CourseSection data, byte lane_count)
    {
        SectionData = data;
        LaneCount = lane_count;
        if (GetComponent<Animator>() is { } animator)
            animator.Enabled = false;
        Enabled = false;
    }

    public Transform GetStartPoint() => m_start_point;

    /// <summary>
    /// Null when the model has no end node; SectionFactory discards such a piece.
    /// </summary>
    public Transform? GetEndPoint() => m_end_point.OrNull();

    /// <summary>
    /// Gives the pose in the world, like GetEndPointQT, and not relative to the piece.
    /// </summary>
    public QuatTrans GetStartPointLocalQT() => QuatTrans.Of(m_start_point);

    public QuatTrans? GetEndPointQT() => GetEndPoint() is { } end ? QuatTrans.Of(end) : null;

    public int GetObjectCount() => 1;

    public void ReadySectionBound() => GameObject.GetOrAddComponent<SectionBoundVolume>();

    public void ResetTransform()
    {
        // The turn goes back to the one OnCreated took from the start point, not to none: the
        // holder and the rail node are set up against it.
        Transform.SetPositionAndRotation(Vector3.Zero, m_init_rotation);
        Transform.LocalScale = Vector3.One;
    }

    public void SwitchColliderForEdit()
    {
        // If the model brings simple colliders, they take over and the detailed ones are switched
        // off; otherwise the detailed ones become convex triggers themselves.
        if (SimpleColliderNode != null)
        {
            foreach (MeshCollider collider in m_colliders)
                collider.Enabled = false;
            // Inactive colliders are included, since their node is switched on only after they
            // have been set up.
            foreach (MeshCollider solid in SimpleColliderNode.GetComponentsInChildren<MeshCollider>(includeInactive: true))
            {
                solid.GameObject.Layer = RaceLayer.BGCollide;
                solid.IsConvex = true;
                solid.IsTrigger = true;
            }
            SimpleColliderNode.SetActive(true);
            return;
        }
        foreach (MeshCollider collider in m_colliders)
            collider.IsConvex = collider.IsTrigger = true;
    }

    /// <summary>The lane on which a machine leaves the piece.</summary>
    public int GetNextLaneNo(int current_no) => LaneChange.GetNextLaneNo(m_lane_change_type, current_no, LaneCount);

    /// <summary>
    /// Lanes count from 1 to 5. Lane 3 tests 1 &lt;&lt; 2 = 4, which is Lane3; a 6 would give 32
    /// and test CO_Lane1 instead.
    /// </summary>
    public bool IsAnimPriorityLane(int lane_no) =>
        (m_lane_anim_priority & (LaneAnimPriorityType)((int)LaneAnimPriorityType.Lane1 << lane_no - 1)) != 0;

    /// <summary>
    /// Works like IsAnimPriorityLane, five bits higher: lane 2 tests 32 &lt;&lt; 1 = 64, which is
    /// CO_Lane2.
    /// </summary>
    public bool IsCouseOutAnimPriorityLane(int lane_no) =>
        (m_lane_anim_priority & (LaneAnimPriorityType)((int)LaneAnimPriorityType.CO_Lane1 << lane_no - 1)) != 0;

    public string? GetMaterialName() => SectionModelObject.OrNull()?.GetComponentInChildren<Renderer>()?.Material.OrNull()?.Name;

    /// <summary>
    /// Searches the whole piece, because a placed prop hangs on the start or end point and not on
    /// the piece's node. Hidden props count too, so PropManageList.AttachObject won't put a second
    /// one beside them.
    /// </summary>
    public PropObject? GetAttachedProp() => GetComponentInChildren<PropObject>(includeInactive: true);
}
