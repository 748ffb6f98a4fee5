using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A screen of the user cups: over the mat, behind the footer. It takes the manager from the screen before, and shows
/// itself.</summary>
public abstract class UserCupScreen : MenuScreen
{
    /// <summary>With what all of them are opened. Some add to it.</summary>
    private protected record Opening
    {
        public MenuUserCupManager? Manager { get; init; }
    }

    private const int FIRST_PLATES = 7,
        SECONDS_BETWEEN_LOOKS = 20;

    /// <summary>Screens that have one show pictures of courses.</summary>
    [SceneData]
    private protected CourseImageCreator? m_course_image_creator;
    private protected MenuUserCupManager m_manager = null!;
    private Routine? m_corutine_thumbnail;
    private long m_next_look;

    private protected abstract Footer.ChangeSelectInfo FooterInfo { get; }

    /// <summary>Reads what the screen gets beside the manager.</summary>
    private protected virtual void ReadOpening(Opening opening) { }

    /// <summary>What the screen shows beside what all of them need.</summary>
    private protected virtual void Ask(Needs needs) { }

    protected override bool ShowsItself => true;

    private protected static SceneRequest? Change(SceneID id, MenuUserCupManager? manager) => Change(id, new Opening { Manager = manager });

    private protected static SceneRequest? Change(SceneID id, Opening opening) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(id, opening);

    private protected static Footer.ChangeSelectInfo BackTo(Action on_back) =>
        new(Footer.TopModeButtonType.Race)
        {
            on_back = () =>
            {
                SoundUtility.PlayMenuSE_TAPCANCEL();
                on_back();
            },
        };

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager ?? MenuUserCupManager.GetInstance();
        m_manager.SceneObject = m_scene_object;
        if (m_manager.EditCourseManager is { } editor)
            editor.SceneObject = m_scene_object;
        ReadOpening(opening);
        if (m_course_image_creator != null && ModelCourse.GetFacade() is null)
            needs.Scene(ModelCourse.AddScene());
        AddBar(needs);
        Ask(needs);
    }

    private protected virtual void AddBar(Needs needs)
    {
        m_scene_object.CloseSceneWithTag(SceneID.UgcFooter);
        needs.Footer(() => FooterInfo);
    }

    protected override void OnDestroyed()
    {
        if (m_course_image_creator is not null && m_scene_object is not null)
            ModelCourse.GetFacade().OrNull()?.Leave(m_scene_object.SceneID);
    }

    /// <summary>What comes next in a cup, and when; 0 for nothing.</summary>
    private protected static (UserCupRaceInfoPlate.ScheduleType Type, long At) NextOf(MinimumUserCup cup)
    {
        UserCupSchedule? next = cup.GetNextUserCupSchedule();
        UserCupRaceInfoPlate.ScheduleType type = UserCupExtentions.GetScheduleType(cup.status, cup.isEntryTournament);
        return (type, next is null ? 0 : next.GetDeadline(type));
    }

    /// <summary>For each frame of a screen that shows the own cups: they are fetched again when a round has closed or been run.</summary>
    private protected void FollowOwnCups(Action on_renewed)
    {
        long now = TimeUtility.GetNowUnixTime();
        if (
            now < m_next_look
            || m_manager?.UserCupListEntry?.Exists(cup => NextOf(cup).At is > 0 and var at && at < now) != true
            || !IsAtRest
        )
            return;
        m_next_look = now + SECONDS_BETWEEN_LOOKS;
        m_manager.RenewEntryList(() =>
        {
            if (this != null)
                on_renewed();
        });
    }

    /// <summary>Gives the plates that have no picture yet theirs, one after the other.</summary>
    /// <param name="on_first">The first ones have their pictures.</param>
    private protected void StartThumbnails(IReadOnlyList<MenuUserCupManager.CoursePlateInfo> plates, Action? on_first = null)
    {
        m_corutine_thumbnail?.Stop();
        m_corutine_thumbnail = StartRoutine(Make());

        IEnumerator Make()
        {
            for (int i = 0; i < plates.Count; i++)
            {
                if (i == FIRST_PLATES)
                    on_first?.Invoke();
                (UserCupCoursePlate plate, CourseRecord course) = plates[i];
                if (plate.Image is not null || ModelCourse.GetFacade() is not { } model)
                    continue;
                yield return model.WaitThumbnail(
                    course,
                    m_scene_object.SceneID,
                    bg_display: false,
                    plate.ImageSizeX,
                    plate.ImageSizeY,
                    plate,
                    plate.SetupSprite,
                    m_course_image_creator
                );
            }
            if (plates.Count <= FIRST_PLATES)
                on_first?.Invoke();
        }
    }

    /// <summary>For who goes from a list to one of its cups.</summary>
    private protected void KeepPlace(ScrollView list) => m_manager.LeftList = (m_scene_object.SceneID, list.NormalizedPosition.Y);

    /// <summary>Back from a cup the list stands where it was.</summary>
    private protected void TakePlace(ScrollView list)
    {
        if (m_manager.LeftList is { } left && left.List == m_scene_object.SceneID)
        {
            App.Current.Interface.LayoutNow();
            list.NormalizedPosition = new Vector2(0, left.Place);
        }
        m_manager.LeftList = null;
    }

    private protected static void Preview(CourseRecord course)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuRaceSelectPreview.OpenScene(course);
    }

    private protected void OpenPage(URLList.Destination page)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.OpenScene(SceneID.WebView, page);
    }
}
