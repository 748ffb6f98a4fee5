/*
 * Turns two runs into one code per section and paints the sections of the course with it. Register
 * adds runs and SetBaseRecordData sets the own one; ReadyAnalyzeComponent must have put colour
 * changers on the sections before AnalyzeSpeedMap can do anything. Each analysis overwrites the
 * same code array and the same colours, so a caller has to use one result before asking for the
 * next. ReleaseAnalyzeComponent takes the changers off again.
 */
namespace Tavrin.Client.Race;

/// <summary>The sections of a race in colours: the own run beside another one, or its damage.</summary>
public sealed class CourseSpeedMap(int section_count)
{
    /// <summary>
    /// Both lie outside the range that Compare clamps to, -32767 to 32766, so a missing time can't
    /// be mistaken for a ratio.
    /// </summary>
    private const short NO_BASE_TIME = short.MaxValue,
        NO_TARGET_TIME = short.MinValue;

    private readonly List<SpeedMapData> m_record_list = [];
    private readonly short[] m_speed_map = new short[section_count];
    private Section[]? m_section_list;

    /// <summary>The own run.</summary>
    public SpeedMapData? BaseData { get; private set; }

    /// <summary>The other one of the last comparison.</summary>
    public SpeedMapData? TargetData { get; private set; }
    public int DataCount => m_record_list.Count;
    internal IReadOnlyList<short> Codes => m_speed_map;

    /// <summary>One run for each lane: a second one is refused.</summary>
    public bool Register(SpeedMapData? record_data)
    {
        if (record_data is null || GetSpeedMapData(record_data.LaneNo) is not null)
            return false;
        m_record_list.Add(record_data);
        return true;
    }

    /// <summary>
    /// Null keeps the run that was set before instead of clearing it.
    /// </summary>
    public void SetBaseRecordData(SpeedMapData? base_record_data) => BaseData = base_record_data ?? BaseData;

    public SpeedMapData? GetSpeedMapData(byte target_lane_no) => m_record_list.Find(row => row.LaneNo == target_lane_no);

    /// <summary>There is an earlier run of the same racer to compare with.</summary>
    public bool HasDataOfSameBase() => BaseData is { } own && GetSpeedMapData(own.LaneNo) is not null;

    public void ReplaceBaseRacerName(string base_data_name, string target_data_name)
    {
        if (BaseData is not { } own)
            return;
        own.RacerName = base_data_name;
        if (GetSpeedMapData(own.LaneNo) is { } earlier)
            earlier.RacerName = target_data_name;
    }

    public void ReadyAnalyzeComponent(Section[]? section_list)
    {
        if (section_list is null)
            return;
        ReleaseAnalyzeComponent();
        m_section_list = section_list;
        foreach (Section section in section_list)
            section.GameObject.GetOrAddComponent<SectionColorChanger>();
    }

    public void ReleaseAnalyzeComponent()
    {
        // Sections may have been destroyed along with their course, so those are passed over.
        foreach (Section section in m_section_list ?? [])
            if (section != null)
                EngineObject.Destroy(section.GetComponent<SectionColorChanger>());
        m_section_list = null;
    }

    /// <summary>Colours the sections; false when there is nothing to compare.</summary>
    public bool AnalyzeSpeedMap(byte target_lane_no, bool is_damage_map)
    {
        if (m_section_list is null || BaseData is not { } own)
            return false;
        if (is_damage_map)
            for (int i = 0; i < m_speed_map.Length; i++)
                m_speed_map[i] = (short)own.GetDamage(i);
        else
        {
            if (GetSpeedMapData(target_lane_no) is not { } target)
                return false;
            TargetData = target;
            // Own 120 against 100 gives 120, and 90 against 120 gives 75. An own 0 gives 32767
            // whatever the other is; a 0 of the other one alone gives -32768.
            for (int i = 0; i < m_speed_map.Length; i++)
                m_speed_map[i] = Compare(own.GetAverage(i), target.GetAverage(i));
        }
        // Stops at the shorter of both, since the course may have more or fewer sections than
        // section_count; sections beyond that keep their colour.
        for (int i = 0; i < Math.Min(m_section_list.Length, m_speed_map.Length); i++)
        {
            Color color = is_damage_map
                ? ResourceUtility.GetDamageMapColor(m_speed_map[i])
                : ResourceUtility.GetSpeedMapColor(m_speed_map[i]);
            m_section_list[i].GetComponent<SectionColorChanger>()?.ChangeColorRGB(color.R, color.G, color.B);
        }
        return true;
    }

    /// <summary>100 = as fast; more = the own run was slower.</summary>
    private static short Compare(int own, int other) =>
        own == 0 ? NO_BASE_TIME
        : other == 0 ? NO_TARGET_TIME
        : (short)Math.Clamp((float)own / other * 100, NO_TARGET_TIME + 1, NO_BASE_TIME - 1);

    public void ResetSpeedMap()
    {
        // The changers stay on, so the next analysis can colour again.
        foreach (Section section in m_section_list ?? [])
            section.GetComponent<SectionColorChanger>()?.ResetColor();
    }
}
