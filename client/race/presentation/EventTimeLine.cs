/*
 * Turns the record of a computed race into events by section that the commentary can look up.
 * Parse flattens the records of all lanes into passings sorted by time, and Build walks them once,
 * opening events and ranking machines at sections that have one. The walk relies on the time
 * order: who reaches a section first leads there, and a retirement is known before the lead that
 * it hands on. Build ends by sorting the events by section, because the queries for goal and
 * result look for the finish in the last place.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>
/// The moments of a computed race that are worth a word: who led at each twentieth of it, changes of the lead, machines that left the
/// course, and the last lap. A moment knows the order in which all machines will pass its place.
/// </summary>
public sealed class EventTimeLine
{
    /// <summary>
    /// In milliseconds, like the passage times that it is compared with.
    /// </summary>
    public const int WITH_IN_TIME = 3000,
        START_SECTION = 1;
    private const int Steps = 20;

    public enum EventType : byte
    {
        Progress,
        LeadChange,
        Retire,
        FinalLap,
    }

    /// <summary>
    /// The first lane is the one that caused the event. Only a Retire may hold more, in the order
    /// in which they left.
    /// </summary>
    public sealed record EventInfo(int PassageTime, EventType Type, List<byte> LaneNo);

    /// <summary>Everything that happens at one section of one lap.</summary>
    public sealed class EventData
    {
        public List<EventInfo> EventInfoList { get; } = [];
        public List<byte> Ranking { get; } = [];

        /// <summary>Milliseconds between the first two.</summary>
        public int MargineOf { get; internal set; }
        public int SectionIndex { get; internal init; }
        /// <summary>
        /// Percent of the race in steps of 5; it stays 0 at a section that is no twentieth.
        /// </summary>
        public byte Progress { get; internal set; }

        /// <summary>Whoever led first still leads.</summary>
        public bool PoleTo { get; internal set; }

        internal int Find(Predicate<EventInfo> which) => EventInfoList.FindIndex(which);
    }

    private readonly record struct Passing(int Time, int Section, byte Lane, bool IsRetire, bool IsFinalLap);

    private readonly List<EventData> m_event_data_list = [];

    public byte LaneCount { get; private init; }
    public byte LapCount { get; private init; }
    public int SectionCountOfLap { get; private init; }
    public int SectionCountOfRace { get; private init; }
    public int TotalSectionCount => SectionCountOfLap * LapCount;
    public IReadOnlyList<EventData> Events => m_event_data_list;

    public static EventTimeLine? Parse(RaceResultRecord? record)
    {
        // Null as well for a course without sections or a race without lanes: the first section is
        // needed for the lane count.
        if (record is not { courseData.sectionList: { Count: > 0 } sections, raceRecordList: { Count: > 0 } lanes })
            return null;
        var line = new EventTimeLine
        {
            LaneCount = SectionFactory.GetLaneCount(sections[0].itemId),
            LapCount = (byte)record.laps,
            SectionCountOfLap = sections.Count,
            SectionCountOfRace = lanes.Max(static lane => lane.sectionRecordList.Count),
        };
        line.Build(line.Passings(lanes));
        return line;
    }

    /// <summary>All machines at all sections, as time goes on; at the same moment the lower lane is first.</summary>
    private List<Passing> Passings(List<RaceRecord> lanes)
    {
        // The record index at which the last lap begins: 30 sections and 3 laps give 60. With one
        // lap it is 0, the start itself.
        int final_lap = SectionCountOfLap * (LapCount - 1);
        return
        [
            .. lanes
                .SelectMany(lane =>
                    lane.sectionRecordList.Select(
                        (section, i) =>
                            new Passing(
                                section.passageTime,
                                i,
                                (byte)lane.startLane,
                                RaceUtility.IsCourseOut(section.status),
                                i == final_lap
                            )
                    )
                )
                .OrderBy(static passing => passing.Time)
                .ThenBy(static passing => passing.Section)
                .ThenBy(static passing => passing.Lane),
        ];
    }

    private void Build(List<Passing> passings)
    {
        // The list is sorted, so this is the earliest machine at that section. If none gets there,
        // Find returns a default Passing and the leader is lane 0.
        int leader = passings.Find(static passing => passing.Section == START_SECTION).Lane;
        int step = 0,
            furthest = 0;
        bool is_pole = true,
            has_final_lap = false;
        foreach (Passing passing in passings)
        {
            bool is_there = !passing.IsRetire || passing.Section < TotalSectionCount; // who leaves the last piece never sees the line
            // Lets in only the first machine to reach a section. Section 0 never counts, because
            // furthest begins at 0.
            if (is_there && passing.Section > furthest)
            {
                if (passing.Lane != leader)
                {
                    AddLeadChange(passing, leader);
                    leader = passing.Lane;
                    is_pole = false;
                }
                // A step waits for its exact section, so furthest must go up one by one, as it
                // does while times grow along each lane. With 10 sections in all, steps 0 to 3
                // fall on section 1 and leave its Progress at 15.
                for (; step <= Steps && SectionOf(step) == passing.Section; step++)
                    AddProgress(passing, step * 100 / Steps, is_pole);
                furthest = passing.Section;
            }
            if (passing.IsRetire)
                AddRetire(passing, is_pole);
            if (passing.IsFinalLap && !has_final_lap)
            {
                has_final_lap = true;
                Add(At(passing.Section, is_pole: false), passing, EventType.FinalLap);
            }
            // Comes last, so that an event opened by this very passing exists already and ranks
            // the machine that opened it.
            if (is_there)
                Rank(passing);
        }
        // A lone machine still has its passing time here instead of a gap; the largest number
        // stands for no rival near.
        foreach (EventData data in m_event_data_list)
            if (data.Ranking.Count == 1)
                data.MargineOf = int.MaxValue;
        m_event_data_list.Sort(static (a, b) => a.SectionIndex - b.SectionIndex);
    }

    /// <summary>In a race of few pieces the first steps come together.</summary>
    private int SectionOf(int step) => Math.Max(TotalSectionCount * step / Steps, START_SECTION);

    public EventData? Known(int section)
    {
        foreach (EventData data in m_event_data_list)
            if (data.SectionIndex == section)
                return data;
        return null;
    }

    /// <summary>
    /// There is one EventData for a section: a later event joins it, and is_pole then has no
    /// effect. As no section occurs twice, the final sort has no ties.
    /// </summary>
    private EventData At(int section, bool is_pole)
    {
        if (Known(section) is { } known)
            return known;
        var data = new EventData
        {
            SectionIndex = section,
            PoleTo = is_pole,
            MargineOf = int.MaxValue,
        };
        m_event_data_list.Add(data);
        return data;
    }

    private static void Add(EventData data, Passing passing, EventType type) =>
        data.EventInfoList.Add(new EventInfo(passing.Time, type, [passing.Lane]));

    private void AddProgress(Passing passing, int percent, bool is_pole)
    {
        EventData data = At(passing.Section, is_pole);
        Add(data, passing, EventType.Progress);
        data.Progress = (byte)percent;
        data.PoleTo &= is_pole; // the first leader may have left the course here
    }

    /// <summary>Who loses the lead by leaving the course wasn't overtaken.</summary>
    private void AddLeadChange(Passing passing, int before)
    {
        // Passings come in time order, so a retirement of the old leader is already listed. Build
        // takes over the new leader either way.
        if (m_event_data_list.Exists(data => data.Find(info => info.Type == EventType.Retire && info.LaneNo.Contains((byte)before)) >= 0))
            return;
        Add(At(passing.Section, is_pole: false), passing, EventType.LeadChange);
    }

    /// <summary>Machines that leave the course together are one event.</summary>
    private void AddRetire(Passing passing, bool is_pole)
    {
        EventData data = At(passing.Section, is_pole);
        // The three seconds count from the first machine of the group: after one at 61000, one at
        // 63500 joins it, while one at 64500 opens an event of its own.
        int together = data.Find(info => info.Type == EventType.Retire && info.PassageTime + WITH_IN_TIME >= passing.Time);
        if (together >= 0)
            data.EventInfoList[together].LaneNo.Add(passing.Lane);
        else
            Add(data, passing, EventType.Retire);
    }

    private void Rank(Passing passing)
    {
        // Sections without an event aren't ranked, and a ranking begins with the machine that
        // opened the event at the earliest.
        if (Known(passing.Section) is not { } data)
            return;
        data.Ranking.Add(passing.Lane);
        // Keeps the first machine's time until the second comes: 12000, then 12450 - 12000 = 450.
        // Later machines leave the gap alone.
        if (data.Ranking.Count == 1)
            data.MargineOf = passing.Time;
        if (data.Ranking.Count == 2)
            data.MargineOf = passing.Time - data.MargineOf;
    }

    // What the commentary asks. The index is that of the event that it asked for.

    public EventData? GetEventDataOfFinalLap(out int index) => First(static info => info.Type == EventType.FinalLap, out index);

    /// <summary>
    /// Matches only the first lane of a group, so machines that left together yield their event
    /// once.
    /// </summary>
    public EventData? GetEventDataOfRetire(int lane_no, out int index) =>
        First(info => info.Type == EventType.Retire && info.LaneNo[0] == lane_no, out index);

    /// <summary>
    /// Meant for the lane that led there. For another lane, or a section that is no twentieth, the
    /// result is null and the index -1.
    /// </summary>
    public EventData? GetEventDataOfProgress(int section_index, int lane_no, out int index)
    {
        EventData? data = Known(section_index);
        index = data?.Find(info => info.Type == EventType.Progress && info.LaneNo[0] == lane_no) ?? -1;
        return index < 0 ? null : data;
    }

    /// <summary>Only for the winner.</summary>
    public EventData? GetEventDataOfGoal(int lane_no) =>
        m_event_data_list is [.., { Progress: 100, Ranking: [var winner, ..] } last] && winner == lane_no ? last : null;

    /// <summary>
    /// Never null: if no machine finished, the answer is an event without ranking or infos.
    /// </summary>
    public EventData GetEventDataOfResult() => m_event_data_list is [.., { Progress: 100 } last] ? last : new EventData { Progress = 100 };

    /// <summary>
    /// The braces add the lane to the Ranking list that the new event already has; no list is
    /// assigned.
    /// </summary>
    public static EventData GetEventDataOfSpecialMove(int lane_no) => new() { Ranking = { (byte)lane_no } };

    private EventData? First(Predicate<EventInfo> which, out int index)
    {
        foreach (EventData data in m_event_data_list)
            if ((index = data.Find(which)) >= 0)
                return data;
        index = -1;
        return null;
    }
}
