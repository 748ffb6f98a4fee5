/*
 * Watches contacts between sections through a kinematic body and remembers the first one that
 * isn't excused. Ready clears the memory, contacts reported after it may set it again, and
 * HasCollide reads it. SectionJoints decides whether a touch lies at an end of the touched
 * section, which is what excuses neighbours.
 */
namespace Tavrin.Client.Race;

/// <summary>Finds out within one physics step whether a section runs into another one. Where neighbours join, and where the loop closes,
/// they may touch.</summary>
public sealed class SectionCollisionCheckerForEdit : Component
{
    private bool m_has_collide;
    private Rigidbody? m_body;

    public bool HasCollide() => m_has_collide;

    public int GetSiblingIndex() => Transform.SiblingIndex;

    public void Ready() => m_has_collide = false;

    protected override void OnCreated()
    {
        // Contacts are reported for a body; being kinematic and without gravity, it leaves the
        // section where the editor put it.
        m_body = GameObject.GetOrAddComponent<Rigidbody>();
        m_body.IsKinematic = true;
        m_body.UsesGravity = false;
        m_body.MeetsTriggers = true;
        m_body.IsInterpolated = false;
    }

    protected override void OnDestroyed() => Destroy(m_body);

    protected override void OnContactEnter(Collider other) => Check(other);

    protected override void OnContactStay(Collider other) => Check(other);

    private void Check(Collider collider)
    {
        if (m_has_collide || collider.GetComponentInParent<SectionCollisionCheckerForEdit>(includeInactive: true) is not { } other)
            return;
        int a = GetSiblingIndex(),
            b = other.GetSiblingIndex();
        if (a == b)
            return;
        if (Math.Abs(a - b) <= 1 && SectionJoints.IsAtJoint(collider, other.GetComponent<ISection>()))
            return;
        if (a == 0 || b == 0)
        {
            // Index 0 may be on either side of the contact: with a = 0 and b = 7, this one is the
            // start and the other must end where it begins.
            ISection? first = (a == 0 ? this : other).GetComponent<ISection>(),
                last = (a == 0 ? other : this).GetComponent<ISection>();
            if (
                first is not null
                && last?.GetEndPoint() is { } end
                && RaceUtility.IsEqualPositionAndForward(first.GetStartPoint(), end, first.IsAdjustToClosedCourse)
            )
                return;
        }
        m_has_collide = true;
    }
}

internal static class SectionJoints
{
    private const float MILLIMETRE = 1000;

    /// <summary>Whether a touched piece is the first or the last one of its section, so that the touch lies where neighbours
    /// join.</summary>
    public static bool IsAtJoint(Collider touched, ISection? section)
    {
        if (section is null || touched.GetComponentInParent<Section>(includeInactive: true) is not { } piece)
            return false;
        // A single section is its own piece, so its start matches itself and each touch passes. In
        // a group of three pieces, touching the middle one doesn't.
        return RaceUtility.IsEqualVector(piece.GetStartPoint().Position, section.GetStartPoint().Position, MILLIMETRE)
            || piece.GetEndPoint() is { } end
                && section.GetEndPoint() is { } last
                && RaceUtility.IsEqualVector(end.Position, last.Position, MILLIMETRE);
    }
}
