/*
 * Places a prop at one end of the piece it belongs to. AttachSection hangs the prop on the piece,
 * then ApplyLocation works out an offset and a turn from the prop's type, its side and the piece's
 * lane count, and moves it on to the start or end point. LocationType is read only at that moment,
 * so set it before attaching; SwitchLocation flips it and places the prop again.
 */
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>A thing that a course record places on a piece: beside the track, over it, below it; or one for the whole course.</summary>
public sealed class PropObject : Component
{
    public enum PropObjectType
    {
        Side,
        Gate,
        Group,
        StartSignal,
        PillarProp,
    }

    /// <summary>
    /// SwitchLocation swaps the two sides with 1 - LocationType, so they must keep the values 0 and
    /// 1.
    /// </summary>
    public enum PropLocationType
    {
        PropGroup = -1,
        LeftOrFront = 0,
        RightOrBack = 1,
    }

    private const float WIDTH_OF_3LANE = 0.2f,
        WIDTH_OF_5LANE = 0.32f,
        DEPTH_OF_3LANE = 0.01f,
        DEPTH_OF_5LANE = 0.01f,
        HEIGHT_OF_3LANE = 0,
        HEIGHT_OF_5LANE = 0.025f;

    [SceneData]
    private PropObjectType m_prop_type;

    public CourseAccessory? Data { get; set; }
    public PropLocationType LocationType { get; set; }
    public PropObjectType PropType => m_prop_type;
    public bool IsGroupType => m_prop_type == PropObjectType.Group;

    public Section? GetParentSection() => GetComponentInParent<Section>(includeInactive: true);

    public void AttachSection(Section? section)
    {
        if (section == null)
            return;
        // The piece has to be the parent first, because ApplyLocation finds it by searching
        // upwards from this node.
        Transform.SetParent(section.Transform);
        ApplyLocation();
    }

    public void DetachSection() => Transform.SetParent(null);

    public void SwitchLocation()
    {
        if (LocationType is PropLocationType.LeftOrFront or PropLocationType.RightOrBack)
            LocationType = 1 - LocationType;
        ApplyLocation();
    }

    /// <summary>Stands it at the start or the end of its piece.</summary>
    public void ApplyLocation()
    {
        if (LocationType == PropLocationType.PropGroup)
            return;
        // Looked up before the prop is unhooked below, since afterwards there is no parent left to
        // search. Without a piece the lane count is 0, and so are width, depth and height.
        Section? section = GetParentSection();
        int lanes = section?.LaneCount ?? 0;
        Transform.SetParent(null);
        (float width, float depth, float height) = lanes switch
        {
            3 => (WIDTH_OF_3LANE, DEPTH_OF_3LANE, HEIGHT_OF_3LANE),
            5 => (WIDTH_OF_5LANE, DEPTH_OF_5LANE, HEIGHT_OF_5LANE),
            _ => (0, 0, 0),
        };
        bool first = LocationType == PropLocationType.LeftOrFront,
            second = LocationType == PropLocationType.RightOrBack;
        if (m_prop_type is PropObjectType.PillarProp or PropObjectType.Group)
            Put(Vector3.Zero, 0);
        else if (first || second)
            switch (m_prop_type)
            {
                case PropObjectType.Side:
                    // On three lanes LeftOrFront gives x -0.2 and a turn of -90; on five lanes
                    // RightOrBack gives x 0.32, y -0.025 and a turn of 90.
                    Put(new Vector3(first ? -width : width, -height, 0), first ? -90 : 90);
                    break;
                case PropObjectType.Gate:
                    Put(new Vector3(0, -height, first ? depth : -depth), 0);
                    break;
                case PropObjectType.StartSignal:
                    // With the depth of 0.01 this comes to x -0.36 turned by -20, or x 1.21 turned
                    // by 20.
                    Put(new Vector3(first ? -0.35f - depth : depth + 1.2f, 0, 1), first ? -20 : 20);
                    break;
            }
        if (section is null)
            return;
        // A start signal hangs on the start point whichever side it is on, so its side changes
        // just the offset above.
        Transform? anchor =
            m_prop_type == PropObjectType.StartSignal || first ? section.GetStartPoint()
            : second ? section.GetEndPoint()
            : null;
        // The pose was set while the prop had no parent; not keeping the world placement makes
        // those same numbers count from the anchor.
        if (anchor is not null)
            Transform.SetParent(anchor, keepWorldPlacement: false);

        void Put(Vector3 position, float yaw) => Transform.SetLocalPositionAndRotation(position, Rotations.FromAngles(0, yaw, 0));
    }
}
