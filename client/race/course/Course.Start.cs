/*
 * Loads the start slope, keeps it fitted to the front of the track and takes it away again; it
 * also thins out grouped gimmicks. CreateStartSection starts a load whose callback hangs the slope
 * under the course and aligns it. Until then the handle sits in m_attach_request, and the builder
 * waits on IsFinishedAttachRequest. OnReadyMachineRail then counts in the rails and makes room
 * around the slope, and OnReadyEndOutStartSection gives that room back once the slope is done.
 * Suspending or destroying the slope gives it back too.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The start slope, which stands only until the machines have left it; and the gimmicks of the pieces.</summary>
public sealed partial class Course
{
    private GameObject? m_start_slope;
    /// <summary>
    /// Loads still under way. Null, not an empty list, means that none is left, so the callback
    /// that removes the last handle also drops the list.
    /// </summary>
    private List<IHandle>? m_attach_request;
    private readonly StartSlopeRoom m_slope_room = new();

    public bool IsFinishedAttachRequest => m_attach_request is null;

    public void AbortRequest()
    {
        m_attach_request?.ForEach(static request => request.Abort());
        m_attach_request = null;
    }

    public void CreateStartSection()
    {
        if (GetChildCountOfSections() == 0)
            return;
        if (m_start_slope != null)
        {
            m_start_slope.GetComponent<StartSlopeSection>()?.ResetSlope();
            AdjustPositionOfStartSlope();
            return;
        }
        if (GetSection(0) is not { } first)
            return;
        IHandle? request = SectionFactory.CreateStartSlopeASync(first.LaneCount, handle =>
        {
            m_start_slope = handle.Result as GameObject;
            if (m_start_slope != null)
                m_start_slope.Transform.SetParent(Transform, keepWorldPlacement: false);
            AdjustPositionOfStartSlope();
            m_attach_request?.Remove(handle);
            if (m_attach_request is { Count: 0 })
                m_attach_request = null;
        });
        // A load that is done when the call returns has already had its callback. Listed now,
        // nothing would remove it and the builder would wait forever.
        if (request is { HasDone: false })
            (m_attach_request ??= []).Add(request);
    }

    /// <summary>The slope ends where the first piece begins.</summary>
    public void AdjustPositionOfStartSlope()
    {
        if (GetStartSlopeSection() is not { } slope)
            return;
        // At the origin and unrotated, the slope's world end point is also its offset from its own
        // node. Turned by the track's rotation and subtracted, it puts the end on the sections
        // node: an end at (0, 0, 20) and unrotated track at (5, 0, 0) give (5, 0, -20).
        slope.Transform.SetPositionAndRotation(Vector3.Zero, Quaternion.Identity);
        if (slope.GetEndPointQT() is not { } end)
            return;
        Transform sections = SectionsObject.Transform;
        slope.Transform.SetPositionAndRotation(sections.Position - Vector3.Transform(end.Position, sections.Rotation), sections.Rotation);
    }

    public Section? GetStartSlopeSection() => m_start_slope.OrNull()?.GetComponent<Section>();

    public void DestroyStartSection()
    {
        // The room must be given back before the slope goes. A slope still loading is not reached
        // from here; AbortRequest has to come first, as in CourseBuilder.Abort.
        m_slope_room.Restore();
        RaceUtility.DestroyNode(m_start_slope);
        m_start_slope = null;
    }

    public void SuspendStartSection()
    {
        m_slope_room.Restore();
        m_start_slope.OrNull()?.SetActive(false);
    }

    public void ResumeStartSection() => m_start_slope.OrNull()?.SetActive(true);

    public void OnReadyMachineRail(int rail_count)
    {
        if (m_start_slope.OrNull()?.GetComponent<StartSlopeSection>() is not { } slope)
            return;
        slope.ResetSlope();
        for (int i = 0; i < rail_count; i++)
            slope.IncrementCheckCount();
        m_slope_room.Make(GetStartSlopeSection()!, AllSections.Skip(1));
    }

    public void OnReadyEndOutStartSection()
    {
        if (m_start_slope.OrNull()?.GetComponent<StartSlopeSection>() is not { } slope)
            return;
        slope.ExecuteEndOut();
        if (slope.Enabled)
            m_slope_room.Restore(); // the last machine has left it
    }

    // Gimmicks

    public void EnableGimmick() =>
        Array.ForEach(GetComponentsInChildren<SectionGimmick>(includeInactive: true), static gimmick => gimmick.EnableGimmick());

    public void DisableGimmick() =>
        Array.ForEach(GetComponentsInChildren<SectionGimmick>(includeInactive: true), static gimmick => gimmick.DisableGimmick());

    /// <summary>Neighbouring gimmicks that may stand for each other act as one: only the middle one of each run stays.</summary>
    private void adjustGimmickGroup()
    {
        var links = new List<(SectionGimmick gimmick, int index)>();
        foreach (SectionGimmick gimmick in GetComponentsInChildren<SectionGimmick>(includeInactive: true))
            if (gimmick.IsGroupable && gimmick.GetComponentInParent<Section>(includeInactive: true) is { } section)
                links.Add((gimmick, section.Transform.SiblingIndex));
        if (links.Count == 0)
            return;
        var runs = new List<List<(SectionGimmick gimmick, int index)>>();
        foreach ((SectionGimmick gimmick, int index) link in links.OrderBy(static link => link.index))
        {
            // A gap of more than one piece starts a new run; two gimmicks on the same piece differ
            // by 0 and share one.
            if (runs.Count == 0 || link.index - runs[^1][^1].index > 1)
                runs.Add([]);
            runs[^1].Add(link);
        }
        // Piece 0 follows the last piece, so runs at both ends are joined with the last in front.
        // With 8 pieces and gimmicks on 0, 1, 5, 6 and 7, the runs become 5, 6, 7, 0, 1, and the
        // one on 7 stays.
        if (runs.Count > 1 && runs[0][0].index == 0 && runs[^1][^1].index == GetSectionCount() - 1)
        {
            runs[0].InsertRange(0, runs[^1]);
            runs.RemoveAt(runs.Count - 1);
        }
        foreach (List<(SectionGimmick gimmick, int index)> run in runs)
            for (int i = 0; i < run.Count; i++)
                if (i != run.Count / 2)
                    Destroy(run[i].gimmick);
    }
}
