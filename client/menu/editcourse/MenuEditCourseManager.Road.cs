using Tavrin.Client.Shell;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What a test run takes along from the course editor, and the way back to it.
public sealed partial class MenuEditCourseManager
{
    public Machine? SelectPresetMachine { get; set; }
    public CourseRecord? CompletedCourse { get; set; }
    public CourseRecord? GetCompletedCourse() => CompletedCourse;
}

public sealed partial class MenuEditCourseEdit
{
    public static SceneRequest? ChangeScene(MenuEditCourseManager? manager, bool is_prev_manager) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.CourseEditMain, manager, is_prev_manager);
}
