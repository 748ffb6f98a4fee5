/*
 * Keeps the running order and shows it on the plates. Pass records a passage, and AdjustOrderList
 * later sorts m_order_list in place, sets the ranks, calls HandToPlates and clears m_is_dirty.
 * HandToPlates pairs place i with plate i and gets the gaps from DistanceOf, which compares
 * passage times at the same section. Between a passage and the next sort, the list still shows the
 * old order.
 */
using Tavrin.Protocol;

namespace Tavrin.Client.Race;

/// <summary>Who is where: by sections passed, then by time.</summary>
public sealed partial class RaceInRaceHUD
{
    private sealed class OrderData
    {
        /// <summary>
        /// The same object as in m_args.StartList, so times and ranks written here show there too.
        /// </summary>
        public RankData Data = new();

        /// <summary>Sections passed so far; none for who has left the race.</summary>
        public int PassageCount;

        /// <summary>When it had passed so many.</summary>
        public readonly List<long> Passages = new(1024);
        public bool IsGoal,
            IsRetire,
            IsLapped;
        public bool IsAlive => !IsGoal && !IsRetire;
    }

    private readonly List<OrderData> m_order_list = [];
    private string m_retired_text = "",
        m_lapped_text = "";
    private bool m_is_dirty;

    private OrderData? LaneOf(int lane_no)
    {
        foreach (OrderData entry in m_order_list)
            if (entry.Data.LaneNo == lane_no)
                return entry;
        return null;
    }

    private bool IsAliveLane(int lane_no) => LaneOf(lane_no) is { IsAlive: true };

    /// <summary>
    /// Goes by list order, so it is only as fresh as the last sort. Lane 3 gives index 2; 0 also
    /// stands for an empty list or one where all have reached the goal.
    /// </summary>
    private int GetTopRunLaneIndex() => m_order_list.Find(static entry => !entry.IsGoal) is { } top ? top.Data.LaneNo - 1 : 0;

    private void AdjustOrderList()
    {
        m_order_list.Sort(
            static (a, b) =>
                a.PassageCount != b.PassageCount ? b.PassageCount.CompareTo(a.PassageCount)
                : a.Data.ResultTime != b.Data.ResultTime ? a.Data.ResultTime.CompareTo(b.Data.ResultTime)
                : a.Data.LaneNo.CompareTo(b.Data.LaneNo)
        );
        long time_before = 0;
        RankData.Rank rank = RankData.Rank.Rank_1st;
        for (int i = 0; i < m_order_list.Count; i++)
        {
            OrderData entry = m_order_list[i];
            // Entries without time or passages share a rank. At the start all are Rank_1st; once
            // one of four has passed at 2100, it gets 0 and the other three share 1.
            if (entry.Data.ResultTime != time_before || entry.PassageCount != 0)
                rank = entry.Data.ResultRank == RankData.Rank.Retire ? RankData.Rank.Retire : (RankData.Rank)i;
            entry.Data.ResultRank = rank;
            time_before = entry.Data.ResultTime;
        }
        HandToPlates();
        m_is_dirty = false;
    }

    private void HandToPlates()
    {
        if (m_plate_controller is not { OrderPlateList: { Count: > 0 } plates })
            return;
        if (m_args.IsTimeAttack)
        {
            if (m_order_list.Find(static entry => entry.Data.IsOwn) is { } own)
                plates[0].ChangeRankData(own.Data, own.IsGoal);
            return;
        }
        Span<char> room = stackalloc char[RaceTimes.Length];
        long behind = 0;
        for (int i = 0; i < Math.Min(plates.Count, m_order_list.Count); i++)
        {
            OrderData entry = m_order_list[i];
            plates[i].ChangeRankData(entry.Data, entry.IsGoal);
            if (entry.Data.ResultRank == RankData.Rank.Retire)
                plates[i].ShowDistance(entry.Data.LaneNo, entry.IsLapped ? m_lapped_text : m_retired_text);
            else if (entry.PassageCount > 0)
            {
                // Each is measured where it has last passed: who comes behind another is at least as far behind.
                behind = Math.Max(behind, DistanceOf(entry));
                // An entry that was first where it last passed has no gap yet, though another is
                // already a section further. It gets an empty text instead of "+0.000".
                bool was_overtaken = behind == 0 && entry.PassageCount < m_order_list[0].PassageCount; // by how much shows at the next piece
                plates[i]
                    .ShowDistance(
                        entry.Data.LaneNo,
                        i == 0 ? RaceTimes.Write(entry.Data.ResultTime, room)
                            : was_overtaken ? ""
                            : WriteDistance(behind, room)
                    );
            }
        }
    }

    /// <summary>
    /// 1234 gives "+1.234". The result is a view into room, so the next write there overwrites it.
    /// </summary>
    private static ReadOnlySpan<char> WriteDistance(long milliseconds, Span<char> room)
    {
        (milliseconds / 1000.0).TryFormat(room, out int length, "+0.000");
        return room[..length];
    }

    /// <summary>
    /// Count and list must grow together, as DistanceOf reads Passages[PassageCount - 1] of other
    /// entries.
    /// </summary>
    private static void Pass(OrderData entry, long time)
    {
        entry.Data.ResultTime = time;
        entry.PassageCount++;
        entry.Passages.Add(time);
    }

    /// <summary>How far it is behind whoever was first at the same place, of those who are still in the race.</summary>
    private long DistanceOf(OrderData entry)
    {
        long first = entry.Data.ResultTime;
        foreach (OrderData other in m_order_list)
            if (entry.PassageCount > 0 && other.PassageCount >= entry.PassageCount)
                first = Math.Min(first, other.Passages[entry.PassageCount - 1]);
        return entry.Data.ResultTime - first;
    }
}
