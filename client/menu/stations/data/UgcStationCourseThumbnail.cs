/*
 * Collects the places whose course pictures the rows want, fetches their courses in batches and
 * has the image creator draw them. Request puts a place on the waiting list, Update sends that
 * list as one batch, and OnSuccess hands the courses to Draw, whose callback stores the sprite for
 * TryGetSprite. Initalize must come first, since without a living image creator an answer is
 * thrown away. Update has to be called steadily, as it alone sends requests.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Pictures of the courses at stations, for the rows of a list. Rows ask one by one; the server is asked for many at
/// once.</summary>
public sealed class UgcStationCourseThumbnail : DataAsset
{
    private const int UPDATE_INTERVAL = 30,
        SIZE = 170;
    private HTTPConnection? m_connection;
    private List<int> m_waiting_request_symbol_ids = [],
        m_requesting_symbol_ids = [];
    private readonly List<UgcMapCourseData> m_map_course_data_list = [];
    /// <summary>
    /// No key means not answered yet; a key with null means answered, but without a picture so far.
    /// Either kind of key keeps Request from asking again.
    /// </summary>
    private readonly Dictionary<int, Sprite?> m_thumbnail_sprite = [];
    private CourseImageCreator? m_course_image_creator;
    private int m_update_interval_counter;

    public IReadOnlyList<UgcMapCourseData> MapCourseDataList => m_map_course_data_list;

    public void Initalize(CourseImageCreator? course_image_creator, ModelCourse? model_course, SceneID scene_id)
    {
        m_course_image_creator = course_image_creator;
        course_image_creator.OrNull()?.SetSceneIDAndModelCourse(scene_id, model_course);
        m_waiting_request_symbol_ids = [];
        // An answer that came after the list had closed leaves its places in here; Request would
        // take them for still under way and not ask.
        m_requesting_symbol_ids = [];
    }

    public void Request(int symbol_id)
    {
        if (
            !m_waiting_request_symbol_ids.Contains(symbol_id)
            && !m_requesting_symbol_ids.Contains(symbol_id)
            && !m_thumbnail_sprite.ContainsKey(symbol_id)
        )
            m_waiting_request_symbol_ids.Add(symbol_id);
    }

    /// <summary>No picture: it is still being drawn, or there is no race. The row shows a sign of its own then.</summary>
    public bool TryGetSprite(int symbol_id, out Sprite? sprite) => m_thumbnail_sprite.TryGetValue(symbol_id, out sprite);

    public bool IsSynchronizing() => m_connection is { IsComplete: false };

    public void Update()
    {
        // 30 calls only count and the 31st goes on, so rows that ask in between share one request.
        if (m_update_interval_counter < UPDATE_INTERVAL)
        {
            m_update_interval_counter++;
            return;
        }
        m_update_interval_counter = 0;
        if (m_waiting_request_symbol_ids.Count == 0 || IsSynchronizing())
            return;
        // The waiting list becomes the batch, and a new one takes what rows ask for while it runs.
        m_requesting_symbol_ids = m_waiting_request_symbol_ids;
        m_waiting_request_symbol_ids = [];
        m_connection = HTTPQueue.Enqueue(Api.UgcMapGetStationCourse, new() { symbolIds = [.. m_requesting_symbol_ids] });
        m_connection.IsUnawaited = m_connection.IsRefresh = true; // the player reads on, and misses nothing but a picture
        m_connection.OnSuccess.AddListener(OnSuccess);
        // The failed places are forgotten, not queued again: they are asked for when a row calls
        // Request once more.
        m_connection.OnError.AddListener(_ => (m_requesting_symbol_ids, m_connection) = ([], null));
    }

    private void OnSuccess(HTTPConnection connection)
    {
        m_connection = null;
        if (
            !m_course_image_creator.IsAlive()
            || connection.Response is not ApiTavrinResponseUgcMapGetStationCourse { courseData: { } courses }
        )
            return; // the list has closed: the next one asks anew
        m_map_course_data_list.AddRange(courses);
        courses.ForEach(Draw);
        // Places without a course get their null here, and so do those still being drawn; TryAdd
        // leaves a sprite alone that is there already.
        foreach (int id in m_requesting_symbol_ids)
            m_thumbnail_sprite.TryAdd(id, null);
        m_requesting_symbol_ids = [];
    }

    private void Draw(UgcMapCourseData data)
    {
        if (!m_course_image_creator.IsAlive() || data.courseData is not { } course)
            return;
        m_course_image_creator.CreateSprite(target: null, course, bg_display: true, SIZE, SIZE, sprite =>
        {
            m_requesting_symbol_ids.Remove(data.symbolId);
            m_thumbnail_sprite[data.symbolId] = sprite;
        });
        m_course_image_creator.StartCreateSprite();
    }

    public void Reset()
    {
        m_course_image_creator = null;
        m_map_course_data_list.Clear();
        // The sprites end here, so no row may go on showing one after Reset.
        foreach (Sprite? sprite in m_thumbnail_sprite.Values)
            sprite.Dispose();
        m_thumbnail_sprite.Clear();
        m_waiting_request_symbol_ids = [];
    }
}
