using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>How one machine ran through each section.</summary>
public sealed class SpeedMapData
{
    /// <summary>The damage of a section that was never reached.</summary>
    public const int NOT_REACHED = 1000;

    private struct SectionData
    {
        public int TotalRecord,
            RecordCount,
            AverageRecord,
            Damage;
    }

    private SectionData[] m_section_records = [];
    private string m_racer_name = "";

    public byte LaneNo { get; set; }

    /// <summary>Where the run began: an earlier one of the same racer stands under the lane of his run now.</summary>
    public int StartLane { get; set; }
    public string RacerName
    {
        get => m_racer_name;
        set
        {
            if (!string.IsNullOrEmpty(value))
                m_racer_name = value;
        }
    }
    public int RecordCount => m_section_records.Length;

    /// <summary>Milliseconds; negative when the run ended beside the track.</summary>
    public long RaceTime { get; set; }
    public int AwakeningCount { get; set; }

    public int GetAverage(int section_index) => m_section_records[section_index].AverageRecord;

    public int GetDamage(int section_index) => m_section_records[section_index].Damage;

    /// <param name="section_records">The first one is the start; without any the row stays empty.</param>
    public void SetData(int section_count, byte lane_no, string racer_name, List<SectionRecord> section_records)
    {
        m_section_records = new SectionData[section_count];
        LaneNo = lane_no;
        m_racer_name = racer_name;
        RaceTime = 0;
        if (section_count == 0 || section_records.Count == 0)
            return;
        for (int i = 1; i < section_records.Count; i++)
        {
            ref SectionData section = ref m_section_records[(i - 1) % section_count];
            section.TotalRecord += section_records[i].passageTime - section_records[i - 1].passageTime;
            section.Damage = section_records[i].damage;
            section.RecordCount++;
        }
        for (int i = section_records.Count - 1; i < section_count; i++)
            m_section_records[i].Damage = NOT_REACHED;
        foreach (ref SectionData section in m_section_records.AsSpan())
            if (section.RecordCount != 0)
                section.AverageRecord = section.TotalRecord / section.RecordCount;
        SectionRecord last = section_records[^1];
        RaceTime = RaceUtility.IsCourseOut(last.status) ? -last.passageTime : last.passageTime;
    }
}
