/*
 * Shows the races of a series side by side, each with times, a number and a picture, and opens the
 * preview of the chosen course. UpdateViewContinuousCourse fills the texts at once, while
 * SetupCourseThumbnail orders pictures that arrive later through callbacks. The list of sprites
 * both owns them and marks the current batch, so ClearCourseThumbnail disposes them and makes late
 * arrivals recognisable. After a preview the course model may have to be loaded again before the
 * picture creator is set up anew.
 */
using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Courses of a series with their pictures, and the ride round the one that is chosen.
public sealed partial class MenuWorldStageInfo
{
    private const int THUMBNAIL = 256;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;

    [SceneData]
    private GameObject m_obj_continuous = null!;

    [SceneData]
    private GameObject[] m_obj_course = [];

    [SceneData]
    private Image[] m_image_course = [];

    [SceneData]
    private Label[] m_text_race_no = [];

    [SceneData]
    private Label[] m_text_course_top = [];

    [SceneData]
    private Label[] m_text_course_best = [];

    [SceneData]
    private GameObject[] m_obj_course_select = [];

    [SceneData]
    private GameObject m_obj_total_record = null!;

    [SceneData]
    private GameObject m_obj_total_top = null!;

    [SceneData]
    private Label m_text_total_top = null!;

    [SceneData]
    private Label m_text_total_best = null!;
    /// <summary>
    /// Owns the sprites made for the pictures; null when there is no current batch.
    /// </summary>
    private List<Sprite>? m_thumbnail_sprite_list;

    private void UpdateViewContinuousCourse(bool is_ranked)
    {
        List<RaceWorldContinuousStage>? series = m_manager.ContinuousStageList;
        // Null means that the stage is no series, and both the courses and the total are hidden.
        m_obj_continuous.SetActive(series is not null);
        m_obj_total_record.SetActive(series is not null);
        if (series is null)
            return;
        for (int i = 0; i < m_obj_course.Length; i++)
        {
            // Slots count from 0 and stageNo from 1, so slot 0 looks for stage 1. A slot without a
            // stage is hidden.
            RaceWorldContinuousStage? stage = series.Find(one => one.stageNo == i + 1);
            m_obj_course[i].SetActive(stage is not null);
            if (stage is null)
                continue;
            m_text_race_no[i].Text = TextTable.GetText("TEXT_ID_RACE_NO", i + 1);
            m_text_course_top[i].ShowText(is_ranked ? TextTable.GetText("TEXT_ID_TOP_TIME") + " " + TimeText(stage.topRecord) : "");
            m_text_course_best[i].Text = TextTable.GetText("TEXT_ID_MY_BEST_TIME") + " " + TimeText(stage.myBestRecord);
            // With no stage selected the comparison is with null, and no course is marked.
            m_obj_course_select[i].SetActive(m_manager.SelectContinuousStageData?.stageNo == stage.stageNo);
        }
        m_obj_total_top.SetActive(is_ranked);
        // A record of 0 or less counts as missing and makes the whole sum 0: 61000 and 62000 give
        // 123000, but 61000 and 0 give 0. Summing as long keeps several int times from
        // overflowing.
        m_text_total_top.Text = TimeText(Total(series, static stage => stage.topRecord));
        m_text_total_best.Text = TimeText(Total(series, static stage => stage.myBestRecord));
    }

    /// <summary>Nothing while a part of it is missing.</summary>
    private static long Total(List<RaceWorldContinuousStage> series, Func<RaceWorldContinuousStage, int> time) =>
        series.TrueForAll(stage => time(stage) > 0) ? series.Sum(stage => (long)time(stage)) : 0;

    private void SetupCourseThumbnail()
    {
        m_course_image_creator.SetSceneIDAndModelCourse(SceneID.WorldStageInfo, model_course: null);
        if (m_manager.ContinuousStageList is not { } series || m_image_course.Length == 0)
            return;
        // Clears the old sprites before a new list takes their place. The local variable keeps
        // this batch, so that callbacks can compare it with the field.
        ClearCourseThumbnail();
        List<Sprite> made = m_thumbnail_sprite_list = [];
        for (int i = 0; i < Math.Min(series.Count, m_image_course.Length); i++)
        {
            Image image = m_image_course[i];
            // Hidden until its picture arrives, so that a course without one, or a failed one,
            // shows no stale image.
            image.GameObject.SetActive(false);
            if (series[i].course is { } course)
                m_course_image_creator.CreateSprite(target: null, course, THUMBNAIL, THUMBNAIL, sprite =>
                {
                    if (sprite is null)
                        return;
                    // The field has changed since this picture was ordered, so nobody else would
                    // dispose the sprite: it is released here and not shown.
                    if (!ReferenceEquals(made, m_thumbnail_sprite_list))
                    {
                        sprite.Dispose();
                        return;
                    }
                    made.Add(sprite);
                    image.Sprite = sprite;
                    image.GameObject.SetActive(true);
                });
        }
    }

    private void ClearCourseThumbnail()
    {
        m_thumbnail_sprite_list?.ForEach(static sprite => sprite.Dispose());
        m_thumbnail_sprite_list = null;
    }

    public void OnClickedButtonPreview()
    {
        // A course already known opens at once, otherwise it is requested first and opened when
        // the answer comes. The sound follows in both cases, without waiting for the answer; with
        // no stage or a failed event check there is none.
        if (m_manager.SelectStageCourse is { } course)
            OpenPreview(course);
        else if (m_manager.SelectStageData is { } stage && m_manager.CheckActiveEvent())
            m_manager.RequestCourseInfo(stage.raceUniqueId, is_received =>
            {
                // SelectStageCourse is read again here, because it was null when the request went
                // out.
                if (is_received && !IsDestroyed)
                    OpenPreview(m_manager.SelectStageCourse);
            });
        else
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void OpenPreview(Course? course) =>
        MenuRaceSelectPreview.OpenScene(course)?.AddFinishedEvent(_ => StartRoutine(AfterPreview()));

    /// <summary>The preview may have taken the photographer's scene along.</summary>
    private IEnumerator AfterPreview()
    {
        // The check for the model has to wait until the preview has left the stock, since the
        // model may vanish along with it.
        while (SceneStock.Contains(SceneID.RaceSelectPreview))
            yield return null;
        if (m_model_course == null)
        {
            // The facade can be fetched only after the scene has been added.
            yield return ModelCourse.AddScene();
            m_model_course = ModelCourse.GetFacade();
        }
        // Repeats the setup from SetupCourseThumbnail, so the creator works for this screen again
        // after the preview.
        m_course_image_creator.SetSceneIDAndModelCourse(SceneID.WorldStageInfo, model_course: null);
    }
}
