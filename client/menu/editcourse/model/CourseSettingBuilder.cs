using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>
/// The course editor's model: owns the course record, keeps the track in space in step with it and remembers every change. Callers
/// wait until <see cref="IsExecutingBuild"/> is over before the next operation.
/// </summary>
public sealed partial class CourseSettingBuilder : Component
{
    private const int CAPACITY_SECTION = 40,
        CAPACITY_PROP = 10;

    private CourseRecord? m_result;
    private Course? m_build_object;
    private RaceObjectCache? m_section_object_cache,
        m_prop_object_cache;
    private AdjustSection? m_adjust_section;
    private int m_active_index = -1;

    public void Ready(Course? course)
    {
        resetInternalSetting();
        if (course == null)
            return;
        m_build_object = course;
        m_adjust_section = GameObject.GetOrAddComponent<AdjustSection>();
        if (m_section_object_cache is null)
            initConstruct();
    }

    private void initConstruct()
    {
        m_result = new CourseRecord();
        m_command_history = new GapBuffer<ICommand>();
        OnChangeActive += OnChangeActive_Default;
        m_now_scenery = -1;
        m_section_object_cache = new RaceObjectCache(createSectionBridge, GameObject, CAPACITY_SECTION);
        m_prop_object_cache = new RaceObjectCache(createPropBride, GameObject, CAPACITY_PROP);
    }

    protected override void OnDestroyed()
    {
        m_section_object_cache?.Dispose();
        m_prop_object_cache?.Dispose();
    }

    /// <summary>From here on the caller's own record is edited.</summary>
    public void SetSetting(CourseRecord course_data)
    {
        resetInternalSetting();
        m_result = course_data;
        executeBuildCourse();
    }

    public CourseRecord? GetResult() => m_result;

    public void ClearAll()
    {
        resetInternalSetting();
        if (m_result is null)
            return;
        m_result.scenery = 0;
        m_result.sectionList.Clear();
        m_result.accessoryList.Clear();
        m_result.cameraList.Clear();
        executeBuildCourse();
    }

    public int GetSectionCount() => m_result?.sectionList.Count ?? 0;

    public int GetActiveIndex() => m_active_index;

    public GameObject? GetActiveSection() => m_active_object.OrNull();

    public string CourseName
    {
        get => m_result?.name ?? "";
        set
        {
            if (m_result is not null)
                m_result.name = value;
        }
    }
    public string CourseDescription
    {
        get => m_result?.comment ?? "";
        set
        {
            if (m_result is not null)
                m_result.comment = value;
        }
    }
    public int CourseBGM
    {
        get => m_result?.bgmId ?? 0;
        set
        {
            if (m_result is not null)
                m_result.bgmId = value;
        }
    }

    // What commands work on. Sections count as entries of the record; accessories count single pieces, of which a group has several.

    internal List<CourseSection> Sections => m_result!.sectionList;
    internal List<CourseAccessory> Accessories => m_result!.accessoryList;
    internal CourseRecord Record => m_result!;
    internal int ActiveIndex
    {
        get => m_active_index;
        set => m_active_index = value;
    }
    private bool HasActiveSection => m_result is not null && m_active_index >= 0 && m_active_index < Sections.Count;

    /// <summary>How many single pieces lie before an entry: the first of its own has that number.</summary>
    internal int CountPiecesBefore(int index) =>
        Sections.Take(index).Sum(static section => SectionFactory.GetGroupSectionCount(section.itemId));

    internal CourseAccessory? FindAccessory(int single_index) => Accessories.Find(accessory => accessory.index == single_index);

    internal void ShiftAccessories(int from, int by)
    {
        foreach (CourseAccessory accessory in Accessories)
            if (accessory.index >= from)
                accessory.index += by;
    }
}
