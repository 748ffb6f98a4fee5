/*
 * Turns a chat record into what screens can show. ChatPostInfo wraps one ChatPost and, when its
 * postType is Json, parses postBody into a ChatPostBodyJson, which picks the text and says whether
 * an invitation can still be taken up. The parsed form is derived from the body, so a changed body
 * has to go through SetPostBody to keep the two in step. A body that can't be parsed leaves Json
 * null, and the message is then empty.
 */
using System.Text.Json;
using Tavrin.Client.Race;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the game itself writes into a chat: a text with values, maybe with something to tap.</summary>
public sealed class ChatPostBodyJson
{
    public enum JsonType
    {
        /// <summary>
        /// Stands for a type text that matches no other member; such a post counts as accepting and
        /// shows its message like the plain announcements.
        /// </summary>
        _unknown_,
        inviteUserCup,
        teamAnnounce,
        userCupAnnounce,
        timeAttackResult,
        teamBattleAnnounce,
        inviteFriendRace,
        inviteUgcRace,
        ugcAnnounce,
    }

    public sealed class ChatPostParam
    {
        public string profileId = "",
            userName = "",
            courseName = "",
            insertText = "";
        public int userCupId,
            roomCode;
        public bool isAcceptEntry;
        public long time,
            recordTime,
            raceEntryId,
            ugcId,
            startAt,
            finishAt;
    }

    public string type = "";
    public string message = "";
    public ChatPostParam parameters = new();

    /// <summary>
    /// Member names are compared with the text as they are written, capitals included:
    /// "teamAnnounce" is found, "TeamAnnounce" gives _unknown_.
    /// </summary>
    public JsonType GetJsonType() => Enum.TryParse(type, out JsonType known) ? known : JsonType._unknown_;

    /// <summary>What it invites to can be entered now.</summary>
    public bool IsAccepting =>
        GetJsonType() switch
        {
            JsonType.inviteUserCup => parameters.isAcceptEntry,
            JsonType.inviteUgcRace or JsonType.inviteFriendRace => IsRaceOpen,
            _ => true,
        };

    /// <summary>Rooms, and some races of stations, are there for a time only.</summary>
    public bool IsRaceOpen =>
        parameters.startAt < 1
        || parameters.finishAt < 1
        || TimeUtility.GetNowUnixTime() is var now && parameters.startAt < now && now < parameters.finishAt;

    /// <param name="user_name">Who invites.</param>
    public string GetConvertMessage(string user_name) =>
        GetJsonType() switch
        {
            JsonType.inviteUserCup or JsonType.inviteFriendRace => TextTable.GetText(message, user_name),
            JsonType.timeAttackResult => TextTable.GetText(
                "TEXT_ID_TEAM_BBS_TEAM_COURSE_NAME_AND_TIME",
                parameters.courseName,
                RaceUtility.RaceTimeToString(parameters.recordTime)
            ),
            _ => parameters.insertText.Length > 0 ? TextTable.GetText(message, parameters.insertText) : TextTable.GetText(message),
        };
}

/// <summary>A post as screens hold it.</summary>
public sealed class ChatPostInfo
{
    /// <summary>
    /// The body classes hold public fields, which the serializer skips without IncludeFields. A
    /// null for a text or for parameters raises a JsonException instead of reaching code that reads
    /// its Length.
    /// </summary>
    private static readonly JsonSerializerOptions s_json = new() { IncludeFields = true, RespectNullableAnnotations = true };

    public ChatPost Post { get; }
    public ChatPostBodyJson? Json { get; private set; }

    /// <summary>Once a screen has measured its plate.</summary>
    public float? PlateHeight { get; set; }

    public ChatPostInfo(ChatPost? post)
    {
        // A missing record becomes a normal post, so Post is never null for the screens.
        Post = post ?? new ChatPost { postType = (int)ChatPostType.Normal };
        Json = GetChatPostBodyJson(Post);
    }

    public static ChatPostBodyJson? GetChatPostBodyJson(ChatPost post)
    {
        if (post.postType != (int)ChatPostType.Json)
            return null;
        try
        {
            return JsonSerializer.Deserialize<ChatPostBodyJson>(post.postBody, s_json);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    public void SetPostBody(string body)
    {
        // Changes the record itself, so whoever holds the same ChatPost sees the new text too; the
        // parsed form must follow it.
        Post.postBody = body;
        Json = GetChatPostBodyJson(Post);
    }

    /// <summary>Empty for news that can't be read.</summary>
    public string GetMessage() => Post.postType == (int)ChatPostType.Json ? Json?.GetConvertMessage(Post.userName) ?? "" : Post.postBody;

    /// <summary>For previews that must not wrap.</summary>
    public string GetMessageOneLine() =>
        Post.postType == (int)ChatPostType.Stamp
            ? TextTable.GetText("TEXT_ID_TEAM_BBS_ONELINE_CHAT_STAMP")
            : GetMessage().Replace("\r", "").Replace('\n', ' ').Replace(' ', '\u00A0');

    /// <summary>
    /// A number that ChatTabType doesn't define falls back to the bulletin board.
    /// </summary>
    public ChatTabType GetCategory() => Enum.IsDefined((ChatTabType)Post.category) ? (ChatTabType)Post.category : ChatTabType.BulletinBoard;

    /// <summary>An invitation can be taken up or run out later.</summary>
    public bool IsUpdateCheckRequired =>
        Json?.GetJsonType()
            is ChatPostBodyJson.JsonType.inviteUserCup
                or ChatPostBodyJson.JsonType.inviteFriendRace
                or ChatPostBodyJson.JsonType.inviteUgcRace;
}
