/*
 * Fills a fixed number of chat lines from two stores: the list on screen and a queue of posts
 * still to come. ShowNewest replaces the list and empties the queue, while Append only queues;
 * OnUpdate then moves one queued post to the top whenever the pause has run out. setChatText draws
 * the lines from the list and the owner's id, so it has to follow a change to either.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The latest posts of a cup's chat, the newest on top. Those that came together move in one after the other.</summary>
public sealed class UserCupChatStrip : Component
{
    private enum Speaker
    {
        /// <summary>
        /// The value is used as the picture's Index, so the order here must match the pictures in
        /// the containers.
        /// </summary>
        Entrant,
        Owner,
        Player,
        News,
    }

    private const int CHAT_POST_KEEP_MAX = 100;
    private const float CHAT_TEXT_CHANGE_SECONDS = 2;

    /// <summary>One of each for a line.</summary>
    [SceneData]
    private UIImageContainer[] m_image_chat_speaker = [];

    [SceneData]
    private Label[] m_text_chat_name = [],
        m_text_chat_body = [];

    [SceneData]
    private Label m_obj_silent = null!;
    private readonly Queue<ChatPostInfo> m_waiting = [];

    /// <summary>Newest first.</summary>
    private List<ChatPostInfo> m_shown = [];
    private string m_owner_profile_id = "";
    /// <summary>
    /// Goes on falling below zero while nothing waits, so the first post after a quiet spell
    /// appears at once.
    /// </summary>
    private float m_rest_seconds;

    public ChatPost? LastPost => (m_waiting.LastOrDefault() ?? m_shown.FirstOrDefault())?.Post;

    /// <summary>What stands there as long as there is nothing to read.</summary>
    public string Silence
    {
        set => m_obj_silent.Text = value;
    }

    protected override void OnCreated()
    {
        // Comes first because, with an empty list, it turns on the silence label that the next
        // line hides.
        setChatText();
        m_obj_silent.GameObject.SetActive(false); // that isn't known yet
    }

    /// <param name="posts">Oldest first.</param>
    public void ShowNewest(List<ChatPostInfo> posts, string owner_profile_id)
    {
        m_waiting.Clear();
        // With three lines, posts 1 to 5 become 5, 4, 3.
        m_shown = [.. posts.TakeLast(m_text_chat_body.Length).Reverse()];
        m_owner_profile_id = owner_profile_id;
        setChatText();
    }

    public void Append(List<ChatPostInfo> posts)
    {
        posts.ForEach(m_waiting.Enqueue);
        // The oldest waiting posts give way: of 105, the first 5 are dropped without being shown.
        while (m_waiting.Count > CHAT_POST_KEEP_MAX)
            m_waiting.Dequeue();
    }

    protected override void OnUpdate()
    {
        m_rest_seconds -= App.Current.Clock.Delta;
        if (m_rest_seconds > 0 || !m_waiting.TryDequeue(out ChatPostInfo? next))
            return;
        m_rest_seconds = CHAT_TEXT_CHANGE_SECONDS;
        m_shown = [next, .. m_shown.Take(m_text_chat_body.Length - 1)];
        setChatText();
    }

    private void setChatText()
    {
        m_obj_silent.GameObject.SetActive(m_shown.Count == 0);
        for (int line = 0; line < m_text_chat_body.Length; line++)
        {
            ChatPostInfo? info = m_shown.ElementAtOrDefault(line);
            m_text_chat_body[line].Text = info?.GetMessageOneLine() ?? "";
            m_text_chat_name[line].Text =
                info is null ? ""
                : SpeakerOf(info) == Speaker.News ? TextTable.GetText("TEXT_ID_TEAM_BBS_TEAM_FIXED_NAME")
                : info.Post.userName;
            m_image_chat_speaker[line].GameObject.SetActive(info is not null);
            if (info is not null)
                m_image_chat_speaker[line].Index = (int)SpeakerOf(info);
        }
    }

    /// <summary>
    /// The order decides: a topic is news whoever wrote it, and an owner sees his own posts as the
    /// player's, not as the owner's.
    /// </summary>
    private Speaker SpeakerOf(ChatPostInfo info) =>
        info.GetCategory() == ChatTabType.Topics ? Speaker.News
        : info.Post.isMine ? Speaker.Player
        : info.Post.profileId == m_owner_profile_id ? Speaker.Owner
        : Speaker.Entrant;
}
