/*
 * Shows the player's courses as plates and takes one of them into the cup being made. Setup builds
 * the plates and keeps the screen locked until the first pictures are there. Choose stores the
 * course id in the manager's CreateInfo, which outlives this screen, and goes on to the detail
 * settings.
 */
namespace Tavrin.Client.Menu;

/// <summary>The second step towards a cup: one of the player's finished courses.</summary>
[SceneBehaviour]
public sealed class MenuUserCupCreateCourseSelect : UserCupCreateScreen
{
    [SceneData]
    private RectTransform m_content = null!;
    private readonly List<MenuUserCupManager.CoursePlateInfo> m_course_plate_lsit = [];

    /// <summary>Found once the screen is shown.</summary>
    private ScrollView List => m_content.GetComponentInParent<ScrollView>()!;

    private protected override Footer.ChangeSelectInfo FooterInfo => BackTo(() => MenuUserCupCreatePlanSelect.ChangeScene(m_manager));

    public static SceneRequest? ChangeScene(MenuUserCupManager manager) => Change(SceneID.UserCupCreateCourseSelect, manager);

    protected override void Setup()
    {
        foreach (CourseRecord course in m_manager.EditCourseManager?.GetMyCourseInfoList(true).Select(static info => info.Course) ?? [])
        {
            var arg = new UserCupCoursePlate.Arg(course.name, m_content, () => Choose(course), () => Preview(course));
            if (UserCupCoursePlate.Instantiate(arg) is { } plate)
                m_course_plate_lsit.Add(new(plate, course));
        }
        // StartThumbnails calls back after seven plates, or at the end if there are no more than
        // seven. An empty list therefore unlocks the screen too.
        Lock(true);
        StartThumbnails(m_course_plate_lsit, () =>
        {
            // Must come before TakePlace, which needs the scroll view that List finds.
            Show();
            TakePlace(List);
            Lock(false);
        });
    }

    private void Choose(CourseRecord course)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_manager.CreateInfo.CourseId = course.courseId;
        KeepPlace(List);
        MenuUserCupCreateDetailSetting.ChangeScene(m_manager);
    }
}
