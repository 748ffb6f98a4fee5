using System.Collections;
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;

namespace Tavrin.Client.Menu;

/// <summary>A screen of the user cups: over the mat, behind the footer. It takes the manager from the screen before and shows itself when its data is there.</summary>
public abstract class UserCupScreen : Component
{
    [SceneData] private protected GameObject m_obj_base = null!;
    [SceneData] private protected Animator? m_animator;
    /// <summary>Screens that have one show pictures of courses.</summary>
    [SceneData] private protected CourseImageCreator? m_course_image_creator;
    private protected SceneObject m_scene_object = null!;
    private protected MenuUserCupManager m_manager = null!;
    private Routine? m_corutine_thumbnail;

    private protected abstract Footer.ChangeSelectInfo FooterInfo { get; }
    private protected virtual void ReadArguments(object?[] arg) { }
    /// <summary>What to fetch while the footer comes. Input is locked meanwhile.</summary>
    private protected virtual IEnumerator Prepare() { yield break; }
    /// <summary>Everything is there. The screen stays hidden until it calls <see cref="Show"/>.</summary>
    private protected abstract void Setup();

    private protected static SceneRequest? Change(SceneID id, params object?[] arg) => SceneStock.GetActiveSceneObject()?.ChangeScene(id, arg);
    private protected static Footer.ChangeSelectInfo BackTo(Action on_back) => new(Footer.TopModeButtonType.Race)
    {
        on_back = () =>
        {
            SoundUtility.PlayMenuSE_TAPCANCEL();
            on_back();
        },
    };

    [CalledOnSceneInitializeEnd]
    private protected void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_manager = arg.OfType<MenuUserCupManager>().FirstOrDefault() ?? MenuUserCupManager.GetInstance();
        m_manager.SceneObject = scene_obj;
        if (m_manager.EditCourseManager is { } editor) editor.SceneObject = scene_obj;
        m_obj_base.SetActive(false);
        ReadArguments(arg);
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        using var cover = new TouchCoverScope(m_scene_object.SceneID);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        SceneRequest? model = m_course_image_creator != null && ModelCourse.GetFacade() is null ? ModelCourse.AddScene() : null, footer = AddFooter();
        yield return Prepare();
        while (footer is { isDone: false } || model is { isDone: false }) yield return null;
        SetFooter();
        if (footer?.LoadedSceneObject is { } bar) bar.IsFrontOf = m_scene_object.SceneID;
        yield return null;
        if (!ErrorTransition.IsInProgress) Setup();
    }

    private protected virtual SceneRequest? AddFooter()
    {
        m_scene_object.CloseSceneWithTag(SceneID.UgcFooter);
        return Footer.AddScene();
    }

    private protected virtual void SetFooter() => Footer.GetFacade()?.ChangeSelect(FooterInfo);

    private protected void Show()
    {
        if (m_obj_base.ActiveSelf) return;
        m_obj_base.SetActive(true);
        m_animator.OrNull()?.Play("CM_SceneIn");
        App.Current.Interface.LayoutNow();
    }

    protected override void OnDestroyed()
    {
        if (m_course_image_creator is not null && m_scene_object is not null) ModelCourse.GetFacade().OrNull()?.Leave(m_scene_object.SceneID);
    }

    private protected static IEnumerator Synchronized(UserDataBase table)
    {
        if (table.NeedsSynchronize()) table.Synchronize();
        while (!table.IsSynchronized() && !ErrorTransition.IsInProgress) yield return null;
    }

    /// <summary>Gives the plates that have no picture yet theirs, one after the other.</summary>
    private protected void StartThumbnails(IReadOnlyList<MenuUserCupManager.CoursePlateInfo> plates)
    {
        m_corutine_thumbnail?.Stop();
        m_corutine_thumbnail = StartRoutine(Make());

        IEnumerator Make()
        {
            foreach ((UserCupCoursePlate plate, CourseRecord course) in plates)
            {
                if (plate.Image is not null || ModelCourse.GetFacade() is not { } model) continue;
                yield return MenuUtility.Until(done => model.CreateThumbnailByCourseImageCreator(course, m_scene_object.SceneID, false, plate.ImageSizeX, plate.ImageSizeY, picture =>
                {
                    if (plate.IsDestroyed) picture.Dispose();
                    else plate.SetupSprite(picture);
                    done();
                }, m_course_image_creator));
            }
        }
    }

    /// <summary>The preview needs the model that the pictures are made with, so they go on afterwards.</summary>
    private protected void Preview(CourseRecord course, IReadOnlyList<MenuUserCupManager.CoursePlateInfo> plates)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_corutine_thumbnail?.Stop();
        MenuRaceSelectPreview.OpenScene(course)?.AddFinishedEvent(_ => { if (this != null) StartThumbnails(plates); });
    }

    private protected void OpenPage(URLList.Destination page)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.OpenScene(SceneID.WebView, page);
    }
}
