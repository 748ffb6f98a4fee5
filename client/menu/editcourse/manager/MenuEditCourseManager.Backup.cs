namespace Tavrin.Client.Menu;

// What would be lost by leaving, and what is kept on the device for the case that the game ends in the middle of an edit.
public sealed partial class MenuEditCourseManager
{
    private sealed record EditEndBackupCourseData(CourseRecord CourseData, bool IsTemporary, bool IsRestart);

    private EditEndBackupCourseData? m_end_backup_course_data;

    /// <summary>The course as it stood when the edit began or was last saved.</summary>
    public void SetEndBackupCourseData(CourseRecord course_data, bool is_temporary, bool is_restart) =>
        m_end_backup_course_data = new EditEndBackupCourseData(course_data.DeepClone()!, is_temporary, is_restart);

    /// <param name="start_length_difference">What moving the start there and back may change by rounding.</param>
    public bool IsChangedEndBackupCourseData(CourseRecord course_data, bool is_temporary, int start_length_difference)
    {
        if (m_end_backup_course_data is not { CourseData: { } saved } known)
            return false;
        if (known.IsRestart || known.IsTemporary != is_temporary)
            return true;
        if (saved.name != course_data.name || saved.scenery != course_data.scenery || saved.bgmId != course_data.bgmId)
            return true;
        for (int i = 0; i < Math.Max(saved.xyz.Count, course_data.xyz.Count); i++)
        {
            int difference = Math.Abs(saved.xyz.ElementAtOrDefault(i) - course_data.xyz.ElementAtOrDefault(i));
            if (difference != 0 && difference != start_length_difference)
                return true;
        }
        return !saved
            .sectionList.Select(static one => (one.itemId, one.direction))
            .SequenceEqual(course_data.sectionList.Select(static one => (one.itemId, one.direction)));
    }

    public static bool IsBackupCourseData() => GetBackupCourseData() is { sectionList.Count: > 0 };

    public static CourseRecord? GetBackupCourseData() => CacheDataHolder.CourseEditBackup.Course;

    public static void SaveBackupCourseData(CourseRecord course, bool is_new_board = false)
    {
        CacheDataHolder.CourseEditBackup.Course = course.DeepClone();
        CacheDataHolder.CourseEditBackup.IsNewBoard = is_new_board;
        CacheDataHolder.CourseEditBackup.Save();
    }

    public static void ClearBackupCourse() => SaveBackupCourseData(new CourseRecord());

    // Sections and offers that the player has seen are new no more.

    public static bool IsDisplayedCourseEditNew(int item_id) => CacheDataHolder.CourseEditNew.Contains(item_id);

    public static bool IsDisplayedCourseEditShopNew(int contents_id) => CacheDataHolder.CourseEditNew.ContainsShop(contents_id);

    public static void SaveCourseEditNew(List<int> item_id_list)
    {
        item_id_list.ForEach(CacheDataHolder.CourseEditNew.Add);
        CacheDataHolder.CourseEditNew.Save();
    }

    public static void SaveCourseEditShopNew(List<int> contents_id_list)
    {
        contents_id_list.ForEach(CacheDataHolder.CourseEditNew.AddShop);
        CacheDataHolder.CourseEditNew.Save();
    }
}
