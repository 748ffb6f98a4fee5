/*
 * Draws the courses of the station's races and keeps the sprites in a list whose positions are the
 * race slot indices. setupCourseThumbnail answers from that list when it can; otherwise it starts
 * a drawing and hands over the sprite later through the callback, for which DrawAllCourses passes
 * applyThumbnail. The list owns its sprites until clearCourseThumbnail disposes them and drops the
 * list.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Pictures of the courses, kept while the station is on the screen.
public sealed partial class UgcStationMain
{
    private const int THUMBNAIL_WIDTH = 1016,
        THUMBNAIL_HEIGHT = 560;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;
    private List<Sprite?>? m_thumbnail_sprite_list;
    private readonly HashSet<int> m_drawing_thumbnails = [];

    private void setupCourseThumbnail(int index, CourseRecord? course, Action<int, Sprite?> on_finished)
    {
        // The callback still runs, with -1 and null: while no race is selected m_select_race_index
        // is -1 too, so applyThumbnail hides both images.
        if (course is null || index < 0)
        {
            on_finished(-1, null);
            return;
        }
        m_thumbnail_sprite_list ??= [];
        // Pads with nulls so that the index exists: index 3 on an empty list leaves four entries.
        while (m_thumbnail_sprite_list.Count <= index)
            m_thumbnail_sprite_list.Add(null);
        if (m_thumbnail_sprite_list[index] is { } known)
        {
            on_finished(index, known);
            return;
        }
        // Add returns false while this index is being drawn. The second caller's callback is then
        // never called; the first one's has to serve.
        if (!m_drawing_thumbnails.Add(index))
            return; // it is on its way
        m_course_image_creator.SetSceneIDAndModelCourse(SceneID.UgcStationMain, m_model_course.OrNull());
        m_course_image_creator.CreateSprite(target: null, course, bg_display: true, THUMBNAIL_WIDTH, THUMBNAIL_HEIGHT, sprite =>
        {
            m_drawing_thumbnails.Remove(index);
            // The list may have been cleared, or begun anew and shorter, while the drawing ran.
            // Nobody would own the sprite then, so it is disposed here.
            if (IsDestroyed || m_thumbnail_sprite_list is not { } list || index >= list.Count)
            {
                sprite.Dispose();
                return;
            }
            list[index].Dispose();
            list[index] = sprite;
            on_finished(index, sprite);
        });
    }

    private void DrawAllCourses()
    {
        List<UgcRaceSlot> slots = UgcUtility.GetCurrentRaceInfoList() ?? [];
        for (int i = 0; i < slots.Count; i++)
            if (slots[i].raceInfo.FirstOrDefault()?.course is { } course)
                setupCourseThumbnail(i, course, applyThumbnail);
    }

    public int GetThumnailQueueSize() => m_course_image_creator.OrNull()?.GetQueueSize() ?? 0;

    private void clearCourseThumbnail()
    {
        m_thumbnail_sprite_list?.ForEach(static sprite => sprite.Dispose());
        m_thumbnail_sprite_list = null;
    }

    private void applyThumbnail(int index, Sprite? sprite)
    {
        // Pictures of other races arrive here as well; only the selected one may touch the panel.
        if (index == m_select_race_index)
        {
            foreach (Image image in (Image[])[m_image_course_thumbnail, m_image_course_bg])
            {
                image.Sprite = sprite;
                image.GameObject.SetActive(sprite is not null);
            }
            if (sprite is not null)
                UgcRaceInfoScene.GetFacade()?.SetCourseThumbnail(sprite);
        }
        UgcRaceList.GetFacade()?.UpdateView();
    }
}
