using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Tavrin.Server;

/// <summary>Posts in the rooms "team:n", "cup:n" and "station:n". Numbers rise by one in a room.</summary>
public sealed class Rooms(Request request)
{
    public const int LongestPost = 1000;

    private const int Board = 0,
        Topics = 1,
        LookBack = 20;

    private static readonly JsonSerializerOptions s_json = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
    private readonly Dictionary<string, PlayerDocument?> m_authors = [];

    /// <summary>The newest posts after a number, oldest first.</summary>
    public List<ChatPost> Read(string room, long after, int most) =>
        [.. request.Store.Posts(room, after, most).Select(post => Mine(Json.Read<ChatPost>(post.Body)!, post.Id))];

    /// <summary>The last post of somebody else. What stands after it in the player's name may be news of what he has done elsewhere, so he
    /// needn't have read the room.</summary>
    public ChatPost? News(string room)
    {
        ChatPost? last = Read(room, 0, 1).LastOrDefault();
        return last is { isMine: true } ? Read(room, 0, LookBack).FindLast(static post => !post.isMine) : last;
    }

    public ChatPost Post(string room, ChatPost post) => Post(room, post, request.Now);

    /// <summary>One of the people says something.</summary>
    public void Say(string room, Person person, string text, long at, ChatPost? answered = null) =>
        Post(
            room,
            new ChatPost
            {
                profileId = person.ProfileId,
                userName = person.Name,
                userIconId = person.IconId,
                postType = (int)ChatPostType.Normal,
                postBody = text,
                replyId = answered?.chatPostId ?? 0,
                replyUserName = answered?.userName ?? "",
            },
            at
        );

    private ChatPost Post(string room, ChatPost post, long at)
    {
        post.timestamp = (uint)at;
        post.chatRoomId = long.TryParse(room.AsSpan(room.IndexOf(':') + 1), out long id) ? id : 0;
        post.category = post.postType == (int)ChatPostType.Json ? Topics : Board;
        return Mine(post, request.Store.AddPost(room, at, Json.Write(post)));
    }

    /// <summary>What the server itself reports to a room: a text id with what belongs into it.</summary>
    public void Announce(string room, string type, string textId, Dictionary<string, object> parameters, long? at = null) =>
        Post(room, News(type, textId, parameters), at ?? request.Now);

    /// <summary>The same in the player's name.</summary>
    public ChatPost Tell(string room, string type, string textId, Dictionary<string, object> parameters)
    {
        ChatPost post = News(type, textId, parameters);
        (post.profileId, post.userName, post.userIconId) = (request.Player.ProfileId, request.Player.Name, request.Player.IconId);
        return Post(room, post);
    }

    private static ChatPost News(string type, string textId, Dictionary<string, object> parameters) =>
        new()
        {
            postType = (int)ChatPostType.Json,
            postBody = JsonSerializer.Serialize(
                new
                {
                    type,
                    message = textId,
                    parameters,
                },
                s_json
            ),
        };

    private ChatPost Mine(ChatPost post, long id)
    {
        post.chatPostId = id;
        post.isMine = post.profileId != "" && post.profileId == request.Player.ProfileId;
        post.userName = NameOf(post.profileId, post.userName);
        post.replyUserName = NameOf(post.destinationId, post.replyUserName);
        if (Racer(post.profileId) is { } author)
            post.userIconId = author.IconId;
        if (post.postType == (int)ChatPostType.Json)
            post.postBody = Renewed(post.postBody);
        return post;
    }

    /// <summary>News about a player name him as he is called now.</summary>
    private string Renewed(string news)
    {
        if (
            JsonNode.Parse(news) is not JsonObject told
            || told["parameters"] is not JsonObject values
            || Racer((string?)values["profileId"] ?? "") is not { } about
        )
            return news;
        values["insertText"] = about.Name;
        return told.ToJsonString(s_json);
    }

    /// <summary>A player may have another name since; the people keep theirs.</summary>
    private string NameOf(string profileId, string written) => written.Length == 0 ? written : Racer(profileId)?.Name ?? written;

    private PlayerDocument? Racer(string profileId)
    {
        if (profileId.Length == 0)
            return null;
        if (!m_authors.TryGetValue(profileId, out PlayerDocument? racer))
            m_authors[profileId] = racer = request.Store.FindKey<PlayerDocument>(profileId);
        return racer;
    }
}
