/*
 * Keeps the lines of the selected tab in step with the scroll list, which knows them only by index
 * and height. AddPosts appends lines and hands over their measured heights, RemovePosts takes
 * lines out of both, and the list calls ShowLine to fill a place. Measuring and showing go through
 * the same Show, so that a height fits what is later drawn.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

// The list of posts. Each day has a line of its own above its first post.
public sealed partial class MenuUserCupEntryChat
{
    /// <summary>
    /// Closer to the end than this counts as being at the end, so that new posts pull the view
    /// along.
    /// </summary>
    private const float NEAR_END = 40;

    /// <param name="IsDate">Only the day of the post is shown.</param>
    private sealed record ChatLine(ChatPostInfo Info, bool IsDate);

    /// <summary>
    /// Index i here is item i of the list: whoever changes one must change the other in the same
    /// step.
    /// </summary>
    private readonly List<ChatLine> m_lines = [];

    private ReuseVariableScrollList List => m_scroll_rect.GetComponent<ReuseVariableScrollList>()!;
    private bool IsAtEnd => List.ScrollLengthFromEnd < NEAR_END;

    /// <summary>
    /// Expects posts in order of time, as a post is compared only with the last line. Two posts of
    /// one day and one of the next give five lines: day, post, post, day, post. A later call for
    /// the same day adds no second day line.
    /// </summary>
    private void AddPosts(IEnumerable<ChatPostInfo> posts)
    {
        int known = m_lines.Count;
        foreach (ChatPostInfo info in posts.Where(info => info.GetCategory() == m_tab_type))
        {
            if (m_lines.LastOrDefault() is not { } last || UserCupChatLine.TimeOf(last.Info).Date != UserCupChatLine.TimeOf(info).Date)
                m_lines.Add(new ChatLine(info, IsDate: true));
            m_lines.Add(new ChatLine(info, IsDate: false));
        }
        if (m_lines.Count > known)
            List.AddItemList(Measure(m_lines[known..]));
    }

    /// <summary>
    /// The height of a post is kept in its info and survives a change of tab. That of a day is not:
    /// its line shares the info of the first post, and the two heights would overwrite each other.
    /// </summary>
    private List<float> Measure(List<ChatLine> lines)
    {
        List<float> heights = [];
        List.CreateTemporaryPlate(place =>
        {
            foreach (ChatLine line in lines)
                heights.Add(line.IsDate ? HeightOf(line, place) : line.Info.PlateHeight ??= HeightOf(line, place));
        });
        return heights;

        float HeightOf(ChatLine line, RectTransform place)
        {
            Show(line, place.GameObject, with_pictures: false);
            // The height is right only after the layout has run with the new content.
            App.Current.Interface.LayoutNow();
            return place.Rect.Height;
        }
    }

    /// <summary>A day goes with its last post.</summary>
    private void RemovePosts(List<long> ids)
    {
        // From the end, so that a removal shifts only lines already visited, and a day is judged
        // after its posts. With a day line and post 7 below it, removing 7 leaves the day as the
        // last line, and it goes next.
        for (int i = m_lines.Count - 1; i >= 0; i--)
        {
            bool is_gone = m_lines[i].IsDate
                ? i == m_lines.Count - 1 || m_lines[i + 1].IsDate
                : ids.Contains(m_lines[i].Info.Post.chatPostId);
            if (!is_gone)
                continue;
            m_lines.RemoveAt(i);
            List.RemoveItemList(i, 1);
        }
    }

    private void ShowLine(int index, GameObject place)
    {
        if (index < m_lines.Count)
            Show(m_lines[index], place, with_pictures: true);
    }

    private void Show(ChatLine line, GameObject place, bool with_pictures)
    {
        ChatPostInfo info = line.Info;
        if (place.GetComponent<UserCupChatLine>()?.Show(info, line.IsDate, !line.IsDate) is not { } plate)
            return;
        plate.Show(info, WayToReply(info.Post), ActionOf(info), WayToAnswered(info), with_pictures);
        plate.ShowMark(MarkOf(info.Post));
        plate.ShowLock(LockOf(info));
    }

    /// <summary>Brings a post into view and lets it flash.</summary>
    private void JumpTo(long post_id)
    {
        // The day line carries the info of its first post and has to be skipped. A post of the
        // other tab isn't found, and nothing moves.
        int index = m_lines.FindIndex(line => !line.IsDate && line.Info.Post.chatPostId == post_id);
        if (index < 0)
            return;
        m_scroll_rect.StopMoving();
        List.SetItemInViewPosition(index);
        // The plate is looked up by post, not by index, after the list has had time to fill its
        // places; the room may be gone by then.
        MenuUtility.WaitCount(2, () =>
        {
            if (!IsDestroyed)
                Array
                    .Find(m_scroll_rect.GetComponentsInChildren<UserCupChatPlate>(), plate => plate.Info.Post.chatPostId == post_id)
                    ?.Highlight();
        });
    }

    public void OnClickedButtonToTop() => MoveTo(Vector2.One);

    public void OnClickedButtonToEnd() => MoveTo(Vector2.Zero);

    private void MoveTo(Vector2 position)
    {
        App.Current.Interface.LayoutNow(); // what stands below the list may just have come
        m_scroll_rect.StopMoving();
        m_scroll_rect.NormalizedPosition = position;
    }
}
