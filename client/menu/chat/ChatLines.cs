using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The latest posts of a chat in a few lines, the newest on top. Those that came together move in one after the other.</summary>
internal sealed class ChatLines
{
    public const float SECONDS_A_POST = 2;
    private const int MOST_KEPT = 100;

    /// <summary>Oldest first; the first ones are in the lines.</summary>
    private readonly List<ChatPostInfo> m_posts = [];
    private readonly List<TeamHomeChatPlate> m_plates = [];
    private int m_count;

    public ChatPost? Last => m_posts.LastOrDefault()?.Post;

    public void Make(int count, RectTransform parent)
    {
        while (m_plates.Count < count && TeamHomeChatPlate.Instantiate(parent) is { } made)
            m_plates.Add(made);
        for (int i = 0; i < m_plates.Count; i++)
            m_plates[i].GameObject.SetActive(i < count);
        m_count = count;
    }

    /// <summary>Only what fits: nobody wants to see old posts run by.</summary>
    public void Show(IEnumerable<ChatPostInfo> posts)
    {
        m_posts.Clear();
        m_posts.AddRange(posts.TakeLast(m_count));
    }

    public void Add(IEnumerable<ChatPostInfo> posts)
    {
        m_posts.AddRange(posts);
        if (m_posts.Count > MOST_KEPT)
            m_posts.RemoveRange(0, m_posts.Count - MOST_KEPT);
    }

    public void Clear() => m_posts.Clear();

    public void MoveOn()
    {
        if (m_posts.Count > m_count)
            m_posts.RemoveAt(0);
    }

    public void Draw(List<ChatMemberInfo>? members, string leader_profile_id)
    {
        int newest = Math.Min(m_count, m_posts.Count) - 1;
        for (int i = 0; i < m_plates.Count; i++)
            m_plates[i].UpdatePlate(i <= newest ? m_posts[newest - i] : null, members, leader_profile_id);
    }
}
