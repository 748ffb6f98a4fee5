/*
 * Carries out the closing of a course on the pieces recorded by Setup. In Default mode, straight
 * pieces are first stretched to use up part of the gap and the pieces are joined again; in each
 * mode the remaining gap is then spread along the course.
 */
using System.Numerics;
using Tavrin.Protocol.Machines;

namespace Tavrin.Client.Race;

public sealed partial class AdjustSection
{
    private void adjustTransform()
    {
        Vector3 diff = m_diff_vector;
        if (m_adjust_mode == AdjustMode.Default)
        {
            Stretch(ref diff);
            relocationSection();
        }
        adjustTransformByPosRotScale(diff);
    }

    private void Stretch(ref Vector3 diff)
    {
        Section[] pieces = [.. m_data.Select(static data => data.Target)];
        foreach (Section piece in pieces[Stretchable(pieces)])
        {
            if (!isScaleAdjustableSection(piece))
                continue;
            Vector3 way = End(piece) - Start(piece);
            // X stays 1, so the track keeps its width.
            piece.Transform.LocalScale *= CourseClosure.Stretch(way, diff) with { X = 1 };
            // Only the growth really achieved is taken off the gap, so the next piece works on
            // what is left.
            diff -= End(piece) - Start(piece) - way;
        }
    }

    private void relocationSection()
    {
        // Runs forward because each piece is put at the end of its predecessor, which must already
        // have moved; the first stays.
        for (int i = 1; i < m_data.Count; i++)
            m_data[i].Target.Transform.Position = End(m_data[i - 1].Target);
    }

    /// <summary>Moves each piece by its share of the gap, and turns and stretches it so that it reaches the next one.</summary>
    private void adjustTransformByPosRotScale(Vector3 diff)
    {
        int count = m_data.Count;
        for (int i = 1; i < count; i++)
        {
            Section piece = m_data[i].Target;
            // With four pieces, pieces 1, 2 and 3 move by 0, 3/4 and 4/4 of the gap. next_share is
            // the share the following piece will get, and 0 after the last, because piece 0 stays
            // put.
            Vector3 share = diff * (i == 1 ? 0 : Math.Min(i + 1, count)) / count,
                next_share = diff * (i + 2 > count ? 0 : i + 2) / count;
            Vector3 start = Start(piece) + share,
                end = End(piece) + share,
                next = Start(m_data[(i + 1) % count].Target) + next_share;
            if (m_adjust_mode != AdjustMode.PositionAndRotationOnly && (end - start).Length() is > 1e-6f and var length)
            {
                float factor = (next - start).Length() / length;
                piece.Transform.LocalScale *= new Vector3(factor, 1, factor);
                // Scaling has moved the end points, so they are read again before the turn is
                // worked out.
                start = Start(piece) + share;
                end = End(piece) + share;
            }
            Quaternion turned = Rotations.FromTo(end - start, next - start) * piece.GetStartPoint().Rotation;
            piece.Transform.SetPositionAndRotation(start, Quaternion.Normalize(turned));
            piece.IsAdjustToClosedCourse = true;
        }
    }
}
