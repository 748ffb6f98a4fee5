using System.Numerics;
using Tavrin.Protocol;

namespace Tavrin.Client.Race;

/// <summary>Runs that leave the track for a shortcut: found in the records before the race, handed to the machine's special move.</summary>
public sealed partial class RailController
{
    /// <param name="IsBehindCanceled">The machine is lapped right after: the run isn't shown.</param>
    private sealed record ShortcutRunningData(
        int StartRecordIndex,
        int EndRecordIndex,
        Vector3 ShortcutStartPos,
        Vector3 ShortcutEndPos,
        bool IsBehindCanceled,
        bool IsSuccess
    );

    private readonly List<ShortcutRunningData> m_shortcut_running_datas = [];
    private float m_shortcut_run_time;
    private int m_shortcut_end;

    /// <summary>Of neighbouring marked records the first is the run-up and the last the landing; the machine flies over those
    /// between.</summary>
    public void SetupShortcutRunningData()
    {
        m_shortcut_running_datas.Clear();
        if (m_parent_course.GetSectionCount() == 0)
            return;
        for (int i = 0; i < m_record_lists.Count; i++)
        {
            if (!IsJump(i))
                continue;
            int start = i + 1;
            while (i < m_record_lists.Count - 1 && IsJump(i + 1))
                i++;
            if (i <= start || FindPlace(start, 0) is not { } from || FindPlace(i - 1, 1) is not { } to)
                continue;
            long after = m_record_lists[i].status;
            m_shortcut_running_datas.Add(
                new ShortcutRunningData(start, i - 1, from, to, RaceUtility.IsLapBehind(after), !RaceUtility.IsCourseOut(after))
            );
        }

        bool IsJump(int record) => (m_record_lists[record].status & (long)SectionStatusFlag.SKILL_SHORTCUT_JUMP_1) != 0;
    }

    /// <summary>Lanes change below a flying machine too: it has to come down where its locator will be.</summary>
    private Vector3? FindPlace(int record, float time)
    {
        int lane = StartLaneNo;
        for (int i = 0; i < record; i++)
            lane = SectionOf(i).GetNextLaneNo(lane);
        Section section = SectionOf(record);
        return section.GetAnimationClip(lane, m_record_lists[record], is_grounding: false) is { } clip
            ? RailMotion.SampleBelow(section.GetForRailPointNode(), clip, time).position
            : null;
    }

    private ShortcutRunningData? FindRun(int start_record)
    {
        foreach (ShortcutRunningData run in m_shortcut_running_datas)
            if (run.StartRecordIndex == start_record)
                return run;
        return null;
    }

    private ShortcutRunningData? NextRun
    {
        get
        {
            if (m_tornado_controller is null)
                return null;
            foreach (ShortcutRunningData run in m_shortcut_running_datas)
                if (run.StartRecordIndex > m_current_record_index && !run.IsBehindCanceled)
                    return run;
            return null;
        }
    }

    public float SecondsTo(int record_index) => (EntryTime(record_index) - Now) / 1000;

    /// <summary>Until the run-up of the next special move that is shown.</summary>
    public float SecondsToFlight => NextRun is { } run ? SecondsTo(run.StartRecordIndex - 1) : float.MaxValue;

    internal Flight? NextFlight()
    {
        if (NextRun is not { } run)
            return null;
        int start = run.StartRecordIndex;
        float distance = Path.DistanceOf(start, 0),
            speed = Path.LengthOf(start - 1) / SecondsBetween(start - 2, start - 1);
        Vector3 from = Path.PointAt(distance),
            heading = Vector3.Normalize(from - Path.PointAt(distance - 0.05f));
        return new Flight(
            this,
            start,
            FlightArc.Of(from, heading * speed, heading, run.ShortcutEndPos, SecondsBetween(start - 1, run.EndRecordIndex), run.IsSuccess)
        );
    }

    private float SecondsBetween(int from, int to) =>
        (m_record_lists[to].passageTime - (from < 0 ? m_start_record : m_record_lists[from]).passageTime) / 1000f;

    private void ChangeSpecialMove()
    {
        if (m_tornado_controller is not { } special)
            return;
        int index = m_current_record_index;
        if (FindRun(index) is { } run)
        {
            if (run.IsBehindCanceled)
                return;
            m_shortcut_run_time = SecondsBetween(index - 1, run.EndRecordIndex);
            m_shortcut_end = run.EndRecordIndex;
            m_update_action = State.ShortcutRunning;
            special.Activate(m_shortcut_run_time, run.ShortcutEndPos, SecondsBetween(index - 1, index), run.IsSuccess);
            special.OnRollingStarted -= TellSpecialMove; // a race that was skipped may have left it there
            special.OnRollingStarted += TellSpecialMove;
        }
        else if (FindRun(index + 1) is { } next)
        {
            if (next.IsBehindCanceled)
                return;
            special.Runup(next.ShortcutStartPos, SecondsBetween(index, index + 1));
            OnEventCamera?.Invoke(StartLaneNo, m_current_section_index, EventCameraType.TORNADO_SCENE);
            OnInvokeSpecialMoveBeforeStart?.Invoke(StartLaneNo);
        }
        else if (
            special is { IsActivate: false, IsStandby: false }
            && (m_current_record.status & (long)(SectionStatusFlag.NormalAction | SectionStatusFlag.Additive)) != 0
        )
            special.Abort();
    }

    private void TellSpecialMove() =>
        OnInvokeSpecialMoveStarted?.Invoke(StartLaneNo, ResourceUtility.FindSpecialMoveID(AttachComponent.TornadoController));

    private void update_ShortcutRunning()
    {
        m_shortcut_run_time -= App.Current.Clock.Delta;
        // Not a step before its record ends: a machine whose flight fails would jump to the lane and crash from there.
        if (m_shortcut_run_time < 0 && m_current_record_index > m_shortcut_end)
            m_update_action = State.RailChase;
    }
}
