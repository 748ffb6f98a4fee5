/*
 * Keeps one world box around all track pieces and hands out the stored one while nothing has
 * changed. GetCourseBounds compares its own node's place with the one last measured, so a move of
 * the whole track is noticed, but a piece that is added, removed or moved by itself needs
 * SetDirty.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The box around all pieces, measured again only when they have moved.</summary>
public sealed class CourseBoundVolume : Component
{
    private Quaternion m_watch_rotation = Quaternion.Identity;
    private Vector3 m_watch_position;
    private bool m_is_dirty = true;

    public Bounds CapsuleBound { get; private set; }

    public void SetDirty() => m_is_dirty = true;

    public Bounds GetCourseBounds()
    {
        // The dot product is taken without its sign because q and -q are the same turn; the limit
        // lets about 0.16 degrees pass.
        if (
            !m_is_dirty
            && Vector3.DistanceSquared(Transform.Position, m_watch_position) < 1e-10f
            && Math.Abs(Quaternion.Dot(Transform.Rotation, m_watch_rotation)) > 0.999999f
        )
            return CapsuleBound;
        foreach (Transform piece in Transform.Children)
            piece.GameObject.GetComponent<ISection>()?.ReadySectionBound();
        // The box starts inside out, so if no piece gives a size, min stays above max and the
        // result is the default box.
        Vector3 min = MathUtility.MaxVector3,
            max = MathUtility.MinVector3;
        foreach (SectionBoundVolume piece in GetComponentsInChildren<SectionBoundVolume>())
        {
            Bounds bounds = piece.RecalcSectionBounds();
            if (bounds.Extents.X < 0)
                continue; // nothing to measure
            min = Vector3.Min(min, bounds.Min);
            max = Vector3.Max(max, bounds.Max);
        }
        CapsuleBound = min.X > max.X ? default : Bounds.FromMinMax(min, max);
        m_watch_position = Transform.Position;
        m_watch_rotation = Transform.Rotation;
        m_is_dirty = false;
        return CapsuleBound;
    }
}
