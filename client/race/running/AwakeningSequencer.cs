/*
 * Sorts a race's awakenings into a timeline beforehand and raises them as events while the lanes
 * pass their records. Setup has to come first; until it succeeds, RequestAwakeningBySectionPassing
 * does nothing. A request looks up its lane and record index, raises OnAwakeningActivated for
 * ordinary skills and OnSecretSkillActivated for a laser one. The laser's duration is rounded to
 * fixed steps with the help of the seconds that the lane still has left, which requests add to and
 * OnUpdate counts down.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Announces awakened skills when a lane comes to where its record marks them.</summary>
public sealed class AwakeningSequencer : Component
{
    /// <summary>How long it lasts in seconds, and at which parts it shows.</summary>
    public readonly record struct AwakeningEffect(AwakeningSkillRank AwakeningRank, float LeftTime, List<int> Positions)
    {
        public bool IsLaserSecretSkill => AwakeningRank == AwakeningSkillRank.LaserEnable;
    }

    /// <summary>All awakenings of a race, each at the record before its own.</summary>
    public sealed class AwakeningTimeLine
    {
        private readonly record struct TimelineData(byte LaneNo, int RecordIndex, AwakeningEffect AwakeningEffect);

        private List<TimelineData> m_timeline_datas = [];

        public static AwakeningTimeLine? Parse(RaceResultRecord? record)
        {
            // Without course sections or lanes there is no timeline, and Setup returns false. A
            // race that merely has no awakenings gives an empty timeline, and Setup returns true.
            if (record?.courseData?.sectionList is not { Count: > 0 } || record.raceRecordList is not { Count: > 0 })
                return null;
            var entries = new List<TimelineData>();
            foreach (RaceRecord lane in record.raceRecordList)
                for (int i = 0; i < lane.sectionRecordList.Count; i++)
                {
                    SectionRecord section = lane.sectionRecordList[i];
                    AwakeningSkillRank rank = RaceUtility.GetSectionStatusForAwakening(section.status);
                    if (rank != AwakeningSkillRank.None)
                        Add(rank);
                    // Tested apart from the rank above, since one status can hold both and then
                    // adds two entries.
                    if (RaceUtility.GetSectionStatusForLaserAwakening(section.status))
                        Add(AwakeningSkillRank.LaserEnable);

                    // The duration is the time between the record before and this one: passages at
                    // 10000 and 12500 give 2.5 seconds, and the first record counts from 0. An
                    // awakening of record 4 is filed under 3, so it starts as that stretch begins
                    // and not when it is over. Records 0 and 1 both land on 0.
                    void Add(AwakeningSkillRank kind)
                    {
                        float seconds = (section.passageTime - (i > 0 ? lane.sectionRecordList[i - 1].passageTime : 0)) / 1000f;
                        entries.Add(
                            new TimelineData((byte)lane.startLane, Math.Max(0, i - 1), new AwakeningEffect(kind, seconds, section.ids))
                        );
                    }
                }
            // GetAwakeningEffects stops at the first higher index, so it would miss entries
            // without this order.
            return new AwakeningTimeLine
            {
                m_timeline_datas = [.. entries.OrderBy(static e => e.RecordIndex).ThenBy(static e => e.LaneNo)],
            };
        }

        public List<AwakeningEffect> GetAwakeningEffects(int record_index, byte lane_no)
        {
            var found = new List<AwakeningEffect>();
            foreach (TimelineData data in m_timeline_datas)
            {
                if (data.RecordIndex > record_index)
                    break;
                if (data.RecordIndex == record_index && data.LaneNo == lane_no)
                    found.Add(data.AwakeningEffect);
            }
            return found;
        }

        internal bool Has(int record_index, byte lane_no)
        {
            foreach (TimelineData data in m_timeline_datas)
                if (data.RecordIndex == record_index && data.LaneNo == lane_no)
                    return true;
            return false;
        }
    }

    private AwakeningTimeLine? m_awakening_timeline;
    /// <summary>
    /// Seconds of laser effects still to run, by lane; a lane without an entry has none.
    /// </summary>
    private readonly Dictionary<byte, float> m_left_time_adjust_timer = [];

    public Action<byte, AwakeningSkillRank>? OnAwakeningActivated { get; set; }

    /// <summary>Lane, seconds, part positions.</summary>
    public Action<byte, float, List<int>>? OnSecretSkillActivated { get; set; }

    public bool Setup(RaceResultRecord? record) => (m_awakening_timeline = AwakeningTimeLine.Parse(record)) is not null;

    public void RequestAwakeningBySectionPassing(int record_index, byte lane_no, int passage_time)
    {
        // Has is asked first so that a passing without an awakening builds no list.
        if (m_awakening_timeline is not { } timeline || !timeline.Has(record_index, lane_no))
            return;
        List<AwakeningEffect> effects = timeline.GetAwakeningEffects(record_index, lane_no);
        foreach (AwakeningEffect effect in effects)
            if (!effect.IsLaserSecretSkill)
                OnAwakeningActivated?.Invoke(lane_no, effect.AwakeningRank);
        int laser = effects.FindIndex(static effect => effect.IsLaserSecretSkill);
        if (laser < 0)
            return;
        // With a step of 0.02, an effect of 0.05 seconds is 2.5 steps long. A lane with nothing
        // left gets 3 steps, 0.06 seconds; one with more than 0.04 seconds left gets 2, which
        // makes up for earlier rounding up.
        float step = App.Current.Clock.FixedStep,
            left = m_left_time_adjust_timer.GetValueOrDefault(lane_no),
            steps = effects[laser].LeftTime / step;
        // Whole steps, so that one awakening after the other shows no gap.
        float life = step * (left > 2 * step ? MathF.Floor(steps) : MathF.Ceiling(steps));
        // Added and not replaced, because the earlier effect's remainder still runs.
        m_left_time_adjust_timer[lane_no] = left + life;
        OnSecretSkillActivated?.Invoke(lane_no, life, effects[laser].Positions);
    }

    protected override void OnUpdate()
    {
        if (m_left_time_adjust_timer.Count == 0)
            return;
        float delta = App.Current.Clock.Delta;
        // Counts down lanes 0 to 5 only. A remainder smaller than the frame is removed, so it
        // cannot turn negative: at 0.016 a frame, 0.04 goes to 0.024, then 0.008, then away.
        for (byte lane = 0; lane <= 5; lane++)
        {
            if (!m_left_time_adjust_timer.TryGetValue(lane, out float left) || left <= 0)
                continue;
            if (left < delta)
                m_left_time_adjust_timer.Remove(lane);
            else
                m_left_time_adjust_timer[lane] = left - delta;
        }
    }

    protected override void OnDestroyed()
    {
        // Without the timeline a late request returns at once, and dropping the handlers releases
        // their owners.
        m_awakening_timeline = null;
        OnAwakeningActivated = null;
        OnSecretSkillActivated = null;
    }
}
