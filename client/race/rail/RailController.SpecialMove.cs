using System.Numerics;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Runs that leave the track for a shortcut: found in the records before the race, handed to the machine's special move.</summary>
public sealed partial class RailController
{
    private sealed class ShortcutRunningData
    {
        public int LaneNo, StartRecordIndex, EndRecordIndex;
        public Vector3 ShortcutStartPos, ShortcutEndPos;
        /// <summary>The machine is lapped right after: the run isn't shown.</summary>
        public bool IsBehindCanceled;
        public bool IsSuccess;
    }

    private readonly List<ShortcutRunningData> m_shortcut_running_datas = [];
    private float m_shortcut_run_time;

    public void SetupShortcutRunningData()
    {
        m_shortcut_running_datas.Clear();
        int count = m_parent_course.GetSectionCount(), lane = StartLaneNo;
        if (count == 0) return;
        for (int i = 0; i < m_record_lists.Count; i++)
        {
            lane = m_parent_course.GetSection(i % count)!.GetNextLaneNo(lane);
            if (!IsJump(i)) continue;
            int start = i + 1;
            while (i < m_record_lists.Count - 1 && IsJump(i + 1)) i++;
            int after = Math.Min(i + 1, m_record_lists.Count - 1);
            long status = m_record_lists[after].status;
            m_shortcut_running_datas.Add(new ShortcutRunningData
            {
                LaneNo = lane, StartRecordIndex = start, EndRecordIndex = Math.Max(start, after - 1), IsBehindCanceled = RaceUtility.IsLapBehind(status), IsSuccess = !RaceUtility.IsCourseOut(status),
            });
            i = after;
        }
        foreach (ShortcutRunningData run in m_shortcut_running_datas)
        {
            if (run.EndRecordIndex >= m_record_lists.Count || FindPlace(run.StartRecordIndex, 0) is not { } from) continue;
            run.ShortcutStartPos = from;
            run.ShortcutEndPos = FindPlace(run.EndRecordIndex, 1) ?? Vector3.Zero;

            Vector3? FindPlace(int record, float time)
            {
                Section section = m_parent_course.GetSection(record % count)!;
                return section.GetAnimationClip(run.LaneNo, m_record_lists[record], false) is { } clip ? RailMotion.SampleBelow(section.GetForRailPointNode(), clip, time).position : null;
            }
        }

        bool IsJump(int record) => (m_record_lists[record].status & (long)SectionStatusFlag.SKILL_SHORTCUT_JUMP_1) != 0;
    }

    private ShortcutRunningData? FindRun(int start_record)
    {
        foreach (ShortcutRunningData run in m_shortcut_running_datas)
            if (run.StartRecordIndex == start_record) return run;
        return null;
    }

    private float SecondsBetween(int from, int to) => (m_record_lists[to].passageTime - (from < 0 ? m_start_record : m_record_lists[from]).passageTime) / 1000f;

    private void ChangeSpecialMove()
    {
        if (m_tornado_controller is not { } special) return;
        int index = m_current_record_index;
        if (FindRun(index) is { } run)
        {
            if (run.IsBehindCanceled) return;
            m_shortcut_run_time = SecondsBetween(index - 1, run.EndRecordIndex);
            m_update_action = State.ShortcutRunning;
            special.Activate(m_shortcut_run_time, run.ShortcutEndPos, SecondsBetween(index - 1, index), run.IsSuccess);
            int id = ResourceUtility.FindSpecialMoveID(AttachComponent.TornadoController);
            special.OnRollingStarted += () => OnInvokeSpecialMoveStarted?.Invoke(StartLaneNo, id);
        }
        else if (FindRun(index + 1) is { } next)
        {
            if (next.IsBehindCanceled) return;
            special.Runup(next.ShortcutStartPos, SecondsBetween(index, index + 1));
            OnEventCamera?.Invoke(StartLaneNo, m_current_section_index, EventCameraType.TORNADO_SCENE);
            OnInvokeSpecialMoveBeforeStart?.Invoke(StartLaneNo);
        }
        else if (special is { IsActivate: false, IsStandby: false } && (m_current_record.status & (long)(SectionStatusFlag.NormalAction | SectionStatusFlag.Additive)) != 0) special.Abort();
    }

    private void update_ShortcutRunning()
    {
        m_shortcut_run_time -= App.Current.Clock.Delta;
        if (m_shortcut_run_time < 0) m_update_action = State.RailChase;
    }
}
