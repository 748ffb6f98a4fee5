using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>
/// One entry of a course's section list: a single piece, or a group of them. Its node stands where its start point is, so the
/// next piece's node goes to its end point.
/// </summary>
public interface ISection
{
    void Setup(CourseSection data, byte lane_count);
    Transform GetStartPoint();
    Transform? GetEndPoint();
    QuatTrans GetStartPointLocalQT();
    QuatTrans? GetEndPointQT();

    /// <summary>How many single pieces it stands for.</summary>
    int GetObjectCount();

    /// <summary>Gives it the plain colliders of the course editor.</summary>
    void SwitchColliderForEdit();
    void ReadySectionBound();
    void ResetTransform();
    CourseSection? SectionData { get; }
    byte LaneCount { get; }
    bool IsGroup { get; }

    /// <summary>Moved to close the course.</summary>
    bool IsAdjustToClosedCourse { get; set; }
    GameObject GameObject { get; }
}
