/*
 * Lets players read and write in rooms named by a word and an id. Fetching and posting both begin
 * with Enter, which finds the group that keeps rooms of that word and lets it refuse the player or
 * update the room. Fetches then take posts from Rooms; posting goes on to Write, which checks
 * body, addressee and pace before Rooms gets the post. Invitations to cups are refreshed when a
 * team or station room is read, so they show the cup as it is at the fetch.
 */
using System.Text.Json.Nodes;
using Tavrin.Server.Cups;

namespace Tavrin.Server.Profiles;

/// <summary>A group whose things have a room to talk in: teams, cups, stations. The word begins the room's name ("team:12").</summary>
public interface IRooms
{
    /// <summary>
    /// Enter compares this with "team", "cup" and "station" and takes the first group that matches.
    /// Write builds the room's name from it, while the fetches spell the same prefix out, so the
    /// two must change together.
    /// </summary>
    string Word { get; }

    /// <summary>Refuses when the player may not read there, or not write. Otherwise brings the room up to date.</summary>
    void Enter(Request request, long id, bool writes);

    /// <summary>A room that isn't for the player is an empty one to him: its door may stand on a screen that he may see.</summary>
    bool Hears(Request request, long id) => true;

    /// <summary>Whether somebody can be written to there.</summary>
    bool Holds(Request request, long id, string profileId) => true;

    /// <summary>Minutes until the room closes; 0 where it never does.</summary>
    int MinutesLeft(Request request, long id) => 0;
}

/// <summary>Talk in the rooms of teams, cups and stations.</summary>
public sealed class ChatCommands : CommandGroup
{
    /// <summary>Of what people write and of the news each; they stand in two lists.</summary>
    private const int MostPosts = 100;

    /// <summary>Posts of one player in a room within a minute, and in all rooms on a day.</summary>
    private const int MostAMinute = 20,
        MostADay = 1000;

    /// <summary>How many posts an answer may lie behind what it answers.</summary>
    private const int LookBack = 1000;

    /// <summary>
    /// In seconds, like request.Now: thirty days. Tidy subtracts it from now to get the time before
    /// which posts are dropped.
    /// </summary>
    private const long KeptFor = 30 * 86400;
    private const int PollMilliseconds = 20_000;
    private const int ProfileIdLength = 10;

    [Command("chat/team/fetch", Reads = true)]
    public ApiTavrinResponseChatTeamFetch ReadTeam(Request request, ApiTavrinRequestChatTeamFetch body)
    {
        Enter(request, "team", body.teamId, writes: false);
        Rooms rooms = request.Service<Rooms>();
        // Min throws on an empty list, so that case is answered first. Read leaves out the id it
        // starts from, hence the - 1: for the ids 250 and 900 it reads on from 249, at most 1000
        // posts, and those two are picked out.
        return new ApiTavrinResponseChatTeamFetch
        {
            newChatPostList = Newest(rooms, $"team:{body.teamId}", body.lastGetChatPostId).ConvertAll(post => Renew(request, post)),
            appendFetchChatPostList =
                body.appendFetchChatPostIdList.Count == 0
                    ? []
                    : rooms
                        .Read($"team:{body.teamId}", body.appendFetchChatPostIdList.Min() - 1, LookBack)
                        .FindAll(post => body.appendFetchChatPostIdList.Contains(post.chatPostId))
                        .ConvertAll(post => Renew(request, post)),
            waitPollingMilliSecond = PollMilliseconds,
            fetchPostMax = 2 * MostPosts,
        };
    }

    [Command("chat/team/post")]
    public ApiTavrinResponseChatTeamPost WriteTeam(Request request, ApiTavrinRequestChatTeamPost body)
    {
        IRooms keeper = Enter(request, "team", body.teamId, writes: true);
        return new ApiTavrinResponseChatTeamPost
        {
            chatPost = Write(request, keeper, body.teamId, body.postType, body.postBody, body.destinationId, body.replyId),
        };
    }

    [Command("chat/userCup/fetch", Reads = true)]
    public ApiTavrinResponseChatUserCupFetch ReadCup(Request request, ApiTavrinRequestChatUserCupFetch body)
    {
        IRooms keeper = Enter(request, "cup", body.userCupId, writes: false);
        // Where Hears says no, the list is empty but the answer still carries the remaining
        // minutes; refusing outright is left to Enter.
        return new ApiTavrinResponseChatUserCupFetch
        {
            newChatPostList = keeper.Hears(request, body.userCupId)
                ? Newest(request.Service<Rooms>(), $"cup:{body.userCupId}", body.lastGetChatPostId)
                : [],
            remainTimeMinute = keeper.MinutesLeft(request, body.userCupId),
            fetchPostMax = 2 * MostPosts,
        };
    }

    [Command("chat/userCup/post")]
    public ApiTavrinResponseChatUserCupPost WriteCup(Request request, ApiTavrinRequestChatUserCupPost body)
    {
        IRooms keeper = Enter(request, "cup", body.userCupId, writes: true);
        return new ApiTavrinResponseChatUserCupPost
        {
            chatPost = Write(request, keeper, body.userCupId, body.postType, body.postBody, body.destinationId, body.replyId),
        };
    }

    [Command("chat/station/fetch", Reads = true)]
    public ApiTavrinResponseChatStationFetch ReadStation(Request request, ApiTavrinRequestChatStationFetch body)
    {
        Enter(request, "station", body.stationId, writes: false);
        return new ApiTavrinResponseChatStationFetch
        {
            newChatPostList = Newest(request.Service<Rooms>(), $"station:{body.stationId}", body.lastGetChatPostId)
                .ConvertAll(post => Renew(request, post)),
            fetchPostMax = 2 * MostPosts,
        };
    }

    [Command("chat/station/post")]
    public ApiTavrinResponseChatStationPost WriteStation(Request request, ApiTavrinRequestChatStationPost body)
    {
        IRooms keeper = Enter(request, "station", body.stationId, writes: true);
        return new ApiTavrinResponseChatStationPost
        {
            chatPost = Write(request, keeper, body.stationId, body.postType, body.postBody, body.destinationId, body.replyId),
        };
    }

    public override bool Tidy(Request request)
    {
        request.Store.DropPosts(request.Now - KeptFor);
        return false;
    }

    /// <summary>However much people write, the last news stay, and the other way round.</summary>
    private static List<ChatPost> Newest(Rooms rooms, string room, long after)
    {
        // Fewer than 100 posts mean that the limit cut nothing off. Otherwise up to 1000 are read
        // and the last 100 of each category kept: of 300 written posts and 5 news, 105 remain.
        // Grouping puts them in order of category, so they are sorted by id again.
        List<ChatPost> posts = rooms.Read(room, after, MostPosts);
        return posts.Count < MostPosts
            ? posts
            :
            [
                .. rooms
                    .Read(room, after, LookBack)
                    .GroupBy(static post => post.category)
                    .SelectMany(static kind => kind.TakeLast(MostPosts))
                    .OrderBy(static post => post.chatPostId),
            ];
    }

    private IRooms Enter(Request request, string word, long id, bool writes)
    {
        IRooms? keeper = Server.Groups.OfType<IRooms>().FirstOrDefault(keeper => keeper.Word == word);
        // From here on keeper isn't null. It is asked before the caller touches the room, so a
        // refusal leaves nothing read or posted, and a fetch sees what the keeper brought up to
        // date.
        request.Require(keeper is not null, ErrorCode.GAME_CHAT_CLOSED_ROOM);
        keeper.Enter(request, id, writes);
        return keeper;
    }

    /// <summary>
    /// The checks that change nothing come before the daily count, so a post refused for its body,
    /// the form of its addressee or its haste doesn't use up the day.
    /// </summary>
    private ChatPost Write(Request request, IRooms keeper, long id, int type, string text, string destination, long replyTo)
    {
        string room = $"{keeper.Word}:{id}";
        request.Require(!Texts.IsBlank(text), ErrorCode.GAME_CHAT_POST_BODY_IS_EMPTY);
        // A number that is no ChatPostType also ends in the last arm and is refused.
        request.Require(
            (ChatPostType)type switch
            {
                ChatPostType.Normal => text.Length <= Rooms.LongestPost && Texts.IsAllowedInTalk(text),
                ChatPostType.Stamp => ChatStamp.IsName(text),
                // News and invitations are the game's own words.
                _ => false,
            },
            ErrorCode.GAME_CHAT_POST_BODY_CONTAINS_NGWORD
        );
        // An empty destination addresses nobody in particular. Otherwise the form is tested before
        // Holds is asked, so the keeper gets only ids of ten ASCII digits.
        request.Require(
            destination == ""
                || destination.Length == ProfileIdLength && destination.All(char.IsAsciiDigit) && keeper.Holds(request, id, destination),
            ErrorCode.GAME_CHAT_DESTINATION_USER_IS_NOT_IN_THIS_CHAT
        );
        Rooms rooms = request.Service<Rooms>();
        // The player's posts of the last 60 seconds are counted before this one is stored: with 19
        // it passes, with 20 it is refused.
        if (rooms.Read(room, 0, MostPosts).Count(post => post.isMine && post.timestamp > request.Now - 60) >= MostAMinute)
            throw new Refusal(ErrorCode.GAME_CHAT_POST_BODY_CONTAINS_NGWORD, "You write faster than anybody reads. Wait a moment. ");
        // Use counts this post too, so the comparison is > and not >=: the 1000th of the day
        // passes, the 1001st doesn't.
        if (request.Counters.Use("posts", request.Today) > MostADay)
            throw new Refusal(ErrorCode.GAME_CHAT_POST_BODY_CONTAINS_NGWORD, "You have written enough for today. Go on tomorrow. ");
        // Read starts after the given id, so for an answer to post 57 it gets 56. If that post
        // isn't within reach, answered is null and the text is still posted, with replyId 0.
        ChatPost? answered = replyTo == 0 ? null : rooms.Read(room, replyTo - 1, LookBack).Find(post => post.chatPostId == replyTo);
        PlayerDocument player = request.Player;
        // NameOf is asked only when no answered post gives a name, and it can still refuse an
        // unknown destination.
        return rooms.Post(
            room,
            new ChatPost
            {
                profileId = player.ProfileId,
                userName = player.Name,
                userIconId = player.IconId,
                postType = type,
                postBody = text,
                destinationId = destination,
                replyId = answered?.chatPostId ?? 0,
                replyUserName = answered?.userName ?? NameOf(request, destination),
            }
        );
    }

    /// <summary>An invitation says whether its cup still takes machines.</summary>
    private static ChatPost Renew(Request request, ChatPost post)
    {
        // The type is tested first because JsonNode.Parse throws on text that isn't JSON. Write
        // refuses this type, so what players write isn't parsed here. News without a whole number
        // as userCupId is returned untouched.
        if (
            post.postType != (int)ChatPostType.Json
            || JsonNode.Parse(post.postBody) is not JsonObject news
            || news["parameters"] is not JsonObject values
            || values["userCupId"] is not JsonValue id
            || !id.TryGetValue(out long number)
        )
            return post;
        Cups.Cups cups = request.Service<Cups.Cups>();
        // A cup that can't be found counts as closed, like one that is full or no longer open.
        values["isAcceptEntry"] = cups.Find(number) is { } cup && cups.Status(cup) == CupStatus.Open && cups.HasRoom(cup);
        // values is a node inside news, so writing out news includes the new flag.
        post.postBody = news.ToJsonString();
        return post;
    }

    private string NameOf(Request request, string profileId)
    {
        if (profileId == "")
            return "";
        // Server.People is asked first, then the stored players; null from both means that nobody
        // bears this id.
        string? name = Server.People.Find(profileId)?.Name ?? request.Store.FindKey<PlayerDocument>(profileId)?.Name;
        request.Require(name is not null, ErrorCode.GAME_CHAT_DESTINATION_USER_IS_NOT_IN_THIS_CHAT);
        return name;
    }
}
