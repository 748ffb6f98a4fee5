/*
 * Keeps, for each pair of chat type and room, the time of the newest confirmed post per tab, so
 * that callers can tell whether a post is still unseen. SetConfirmed creates room and tab entries
 * on demand, IsConfirmed compares against them, and DiscardExpiredData drops rooms whose time is
 * over. No method here calls Save itself.
 */
namespace Tavrin.Client.GameData;

public enum ChatType
{
    None,
    UserCup,
    Team,
    UgcStation,
}

public enum ChatTabType
{
    BulletinBoard,
    Topics,
}

/// <summary>The newest post that the player has seen in each chat room and tab.</summary>
public sealed class CacheDataChatConfirmed : CacheDataBaseImpl<CacheDataChatConfirmed.ChatConfirmedBody>
{
    public sealed class ChatConfirmedBody
    {
        public List<ChatConfirmedInfo> m_infos = [];
    }

    public sealed class ChatConfirmedInfo
    {
        public ChatType chatType;
        public long roomId;
        public long durationAt; // until then the entry stays; negative = without end
        public List<TimestampInfo> timestampInfos = [];
    }

    public sealed class TimestampInfo
    {
        public ChatTabType tabType;
        public long lastAt;
    }

    protected override string LOCAL_CACHE_PATH => "4726aed1a0e84b340a75e926e4765fc6";
    protected override bool IsVolatile => false;

    /// <summary>What nobody has looked at isn't confirmed: an invitation waits behind the other tab when a room is opened first.</summary>
    public bool IsConfirmed(ChatType chat_type, long room_id, ChatTabType tab_type, long post_time) =>
        FindTab(FindRoom(chat_type, room_id), tab_type) is { } tab && tab.lastAt >= post_time;

    public void SetConfirmed(ChatType chat_type, long room_id, ChatTabType tab_type, long post_time, long duration_end)
    {
        if (FindRoom(chat_type, room_id) is not { } room)
        {
            // A room without end takes the place of the other rooms of its type: if Team room 5 is
            // stored and Team room 7 arrives with -1, room 5 goes. A room already known skips this
            // and is only updated.
            if (duration_end < 0)
                Body.m_infos.RemoveAll(info => info.chatType == chat_type);
            Body.m_infos.Add(room = new ChatConfirmedInfo { chatType = chat_type, roomId = room_id });
        }
        if (FindTab(room, tab_type) is not { } tab)
            room.timestampInfos.Add(tab = new TimestampInfo { tabType = tab_type });
        tab.lastAt = post_time;
        room.durationAt = duration_end;
    }

    public void DiscardExpiredData()
    {
        long now = TimeUtility.GetNowUnixTime();
        // With now at 1000, an entry ending at 999 goes, while 1000 and -1 stay.
        Body.m_infos.RemoveAll(info => info.durationAt >= 0 && info.durationAt < now);
    }

    private ChatConfirmedInfo? FindRoom(ChatType chat_type, long room_id) =>
        Body.m_infos.Find(info => info.chatType == chat_type && info.roomId == room_id);

    private static TimestampInfo? FindTab(ChatConfirmedInfo? room, ChatTabType tab_type) =>
        room?.timestampInfos.Find(info => info.tabType == tab_type);
}
