using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The player's courses, the one being edited, and what the editor needs for it. Screens hand it on to each other.</summary>
public sealed partial class MenuEditCourseManager
{
    public const int MAX_CAN_PURCHASE_QUANTITY = 150;
    private const int SHARE_COURSE_ID = 20001;

    [Flags]
    public enum CourseStatus
    {
        Completed = 1,
    }

    /// <summary>Courses by slot, in the order of the screen.</summary>
    private sealed class SlotTable
    {
        public readonly Dictionary<int, CourseInfo> Infos = [];
        public readonly List<int> Ids = [];

        public void Add(int id, CourseInfo info)
        {
            if (!Infos.ContainsKey(id))
                Ids.Add(id);
            Infos[id] = info;
        }
    }

    private readonly SlotTable m_slots = new();

    /// <summary>The made-up courses of the lesson.</summary>
    private SlotTable? m_tutorial_slots;
    private CourseRecord? m_completed_course;

    public static MenuEditCourseManager GetInstance() => new();

    /// <summary>Calls to the server go through the screen that uses the manager now.</summary>
    public SceneObject? SceneObject { get; set; }

    /// <summary>To the screen that sent the player here because it needs a course.</summary>
    public Action? WayBack { get; set; }
    public bool IsTutorialCourse { get; set; }
    public CourseInfo? CourseEdit { get; set; }
    public bool IsExistResumeData { get; private set; }

    /// <summary>The edit goes on from where the last one broke off.</summary>
    public bool IsRestartBackupData { get; set; }
    public List<CourseItem> StockSectionItemList { get; private set; } = [];
    public List<SimpleItem> StockAccessoryItemList { get; private set; } = [];
    public List<SimpleItem> StockBackgroundItemList { get; private set; } = [];
    public List<CourseRecord> PresetCourseList { get; private set; } = [];
    public List<Machine>? PresetMachineList { get; private set; }

    /// <summary>Runs the test.</summary>
    public Machine? SelectPresetMachine { get; set; }

    /// <summary>Where the edit goes on after the test run.</summary>
    public MenuEditCourseEdit.Bench? LeftBench { get; set; }

    private SlotTable Slots => IsTutorialCourse ? m_tutorial_slots ??= new SlotTable() : m_slots;
    public List<int> CourseList => Slots.Ids;
    private IEnumerable<CourseInfo> Infos => Slots.Ids.Select(id => Slots.Infos[id]);

    public CourseInfo? GetCourseInfo(int course_id) => Slots.Infos.GetValueOrDefault(course_id);

    public static bool IsCompletedCourse(CourseRecord course) => (course.status & (int)CourseStatus.Completed) != 0;

    public List<CourseInfo> GetMyCourseInfoList(bool completed_only) =>
        [.. Infos.Where(info => info.Type == CourseInfo.CourseType.MyCourse && (!completed_only || IsCompletedCourse(info.Course)))];

    public CourseInfo? GetTestCourseInfo() => Infos.FirstOrDefault(static info => info.Type == CourseInfo.CourseType.TestCourse);

    public CourseInfo? GetShareCourseInfo(bool empty_slot_enabled) =>
        Infos.FirstOrDefault(info => info.Type == CourseInfo.CourseType.ShareCourse && (empty_slot_enabled || !info.IsEmptySlot));

    /// <summary>The team sees a copy of one's own course.</summary>
    public void SetShareCourseInfo(int base_course_id)
    {
        if (GetCourseInfo(base_course_id) is not { } source)
            return;
        if (GetShareCourseInfo(true) is not { } shared)
        {
            shared = new CourseInfo(source.Course) { CourseId = SHARE_COURSE_ID };
            Slots.Add(SHARE_COURSE_ID, shared);
            return;
        }
        int id = shared.CourseId;
        shared.Set(source.Course);
        shared.CourseId = id;
    }

    /// <summary>Test races run on a copy too.</summary>
    public void SetTestCourseInfo(int base_course_id)
    {
        if (GetCourseInfo(base_course_id) is not { } source || GetTestCourseInfo() is not { } test)
            return;
        int id = test.CourseId;
        test.Set(source.Course);
        (test.CourseId, test.Course.isTestCourse) = (id, true);
    }

    /// <summary>The lesson begins with a free place.</summary>
    public void SetupTutorialMyCourseInfo()
    {
        foreach (int id in Slots.Ids)
        {
            if (Slots.Infos[id].Type != CourseInfo.CourseType.MyCourse)
                continue;
            Slots.Infos[id] = new CourseInfo(new CourseRecord { courseId = id });
            return;
        }
    }

    public void SetupCourseEditInfo(CourseRecord? course)
    {
        if (CourseEdit is null)
            CourseEdit = new CourseInfo(course);
        else
            CourseEdit.Set(course);
        CourseEdit.UseEditorPlace();
    }

    public void SetupCourseEditInfo(int course_id) => SetupCourseEditInfo(GetCourseInfo(course_id)?.Course);

    // What a test run takes along

    public void SetCompletedCourse(CourseRecord in_course) => m_completed_course = in_course.DeepClone();

    public void ResetCompletedCourse() => m_completed_course?.sectionList.Clear();

    public CourseRecord? GetCompletedCourse() => m_completed_course;

    /// <summary>Both directions of a section are called the same.</summary>
    public static string? GetSectionName(int item_id, int direction) => MenuUtility.GetItemName(item_id);
}
