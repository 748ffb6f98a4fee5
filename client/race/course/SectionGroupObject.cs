/*
 * Lets a row of Section components under one object act as a single ISection. Start queries are
 * answered by the first child and end queries by the last, while Setup gives the same data to all
 * of them. Connect then walks the row and joins each child to the one before it, so everything
 * here rests on the order in which GetComponentsInChildren returns them.
 */
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Several pieces in a row that a course names as one.</summary>
public sealed class SectionGroupObject : Component, ISection
{
    private Section[]? m_child_sections;

    /// <summary>
    /// Looked up on first use and then kept, so a child added later is not noticed. At least one is
    /// needed: the start and end queries index into the array.
    /// </summary>
    private Section[] Children => m_child_sections ??= GetComponentsInChildren<Section>(includeInactive: true);

    public CourseSection? SectionData { get; private set; }
    public byte LaneCount { get; private set; } = 3;
    public bool IsGroup => true;
    public bool IsAdjustToClosedCourse { get; set; }

    public void Setup(CourseSection data, byte lane_count)
    {
        SectionData = data;
        LaneCount = lane_count;
        foreach (Section child in Children)
            child.Setup(data, lane_count);
        Connect(resets: false);
    }

    private void Connect(bool resets)
    {
        GameObject? previous = null;
        foreach (Section child in Children)
        {
            if (resets)
                child.ResetTransform();
            // The first child has no predecessor and gets null; for A, B, C the calls are (A,
            // null), (B, A), (C, B).
            CourseBuilder.ConnectSection(child.GameObject, previous);
            previous = child.GameObject;
        }
    }

    public Transform GetStartPoint() => Children[0].GetStartPoint();

    public Transform? GetEndPoint() => Children[^1].GetEndPoint();

    public QuatTrans GetStartPointLocalQT() => Children[0].GetStartPointLocalQT();

    public QuatTrans? GetEndPointQT() => Children[^1].GetEndPointQT();

    public int GetObjectCount() => Children.Length;

    public void SwitchColliderForEdit() => Array.ForEach(Children, static child => child.SwitchColliderForEdit());

    public void ReadySectionBound() => Array.ForEach(Children, static child => child.ReadySectionBound());

    public void ResetTransform()
    {
        Transform.SetPositionAndRotation(Vector3.Zero, Quaternion.Identity);
        Transform.LocalScale = Vector3.One;
        Connect(resets: true);
    }
}
