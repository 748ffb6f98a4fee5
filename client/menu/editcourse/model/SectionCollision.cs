/*
 * Settles once whether the section at SectionIndex runs into another one. Contacts and the update
 * race for HitCheck while it is None: a contact that isn't excused makes it Hit, and an update
 * that still finds None makes it NotHit. The verdict then stays until HitCheck is set to None
 * again.
 */
namespace Tavrin.Client.Race;

/// <summary>Stands on a section for one change and tells whether another one runs into it.</summary>
public sealed class SectionCollision : Component
{
    public enum HitResult
    {
        None,
        Hit,
        NotHit,
    }

    public int SectionIndex { get; set; }
    public HitResult HitCheck { get; set; }

    protected override void OnUpdate()
    {
        if (HitCheck == HitResult.None)
            HitCheck = HitResult.NotHit;
    }

    protected override void OnContactEnter(Collider other) => Check(other);

    protected override void OnContactStay(Collider other) => Check(other);

    private void Check(Collider collider)
    {
        if (HitCheck != HitResult.None || collider.GetComponent<BGObject>() is not null)
            return;
        // The group is looked for first, since a piece inside it has its place within the group as
        // sibling index, not its place in the course.
        ISection? other = collider.GetComponentInParent<SectionGroupObject>(includeInactive: true)
            ?? (ISection?)collider.GetComponentInParent<Section>(includeInactive: true);
        if (other is null)
            return;
        int index = other.GameObject.Transform.SiblingIndex;
        if (index == SectionIndex)
            return;
        // the last section meets the start
        if (
            index == 0
            && (
                GetComponent<ISection>()?.GetEndPoint() is not { } end
                || RaceUtility.IsEqualPositionAndForward(other.GetStartPoint(), end, other.IsAdjustToClosedCourse)
            )
        )
            return;
        if (Math.Abs(index - SectionIndex) == 1 && SectionJoints.IsAtJoint(collider, other))
            return;
        HitCheck = HitResult.Hit;
    }
}
