using System.Collections;
using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

public sealed partial class CourseItemShopTop
{
    /// <param name="on_finished_routine">Runs before the shop closes, when something was bought.</param>
    public static SceneRequest? OpenScene(CourseItemShopManager manager, List<MenuEditCourseEditPlateSection> course_edit_plate_section, IEnumerator on_finished_routine, MenuEditCourseManager menu_edit_course_manager) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.CourseItemShop, manager, course_edit_plate_section, on_finished_routine, menu_edit_course_manager);
}
