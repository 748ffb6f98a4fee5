/*
 * Keeps on the device how far chats have been read: for the team the time of a post, for a station
 * its id. Reader and writer of the station mark both go through MarkOf, which has a place for two
 * stations of the user; for others reading gives 0 and saving does nothing.
 */
using StationIndex = Tavrin.Client.GameData.LocalData.UgcStationChatStatusList.StationIndex;

namespace Tavrin.Client.Menu;

// How far the player has read, kept on the device.
public sealed partial class MenuChatManager
{
    public static long GetLocalDataLastTeamChatPostUnixtime() => LocalData.GetInstance()?.TeamChatLastPostUnixtime ?? 0;

    public static void SaveLocalDataLastTeamChatPostUnixtime(long unixtime)
    {
        // The mark only moves forward: with 500 kept, 400 changes nothing.
        if (unixtime > GetLocalDataLastTeamChatPostUnixtime())
            LocalData.Change(settings => settings.TeamChatLastPostUnixtime = unixtime);
    }

    public void SaveLocalDataLastTeamChatPostUnixtime()
    {
        if (SavedChatLastPost is { } post)
            SaveLocalDataLastTeamChatPostUnixtime(post.timestamp);
    }

    public static long GetLocalDataLastUgcStationChatPostId(long station_id) => MarkOf(station_id)?.m_chat_post_id ?? 0;

    public static void SaveLocalDataLastUgcStationChatPostId(long station_id, long post_id)
    {
        // An unchanged id returns early, which spares a save each time the same newest post is
        // reported.
        if (post_id <= 0 || MarkOf(station_id) is not { } mark || mark.m_chat_post_id == post_id)
            return;
        mark.m_chat_post_id = post_id;
        LocalData.Save();
    }

    /// <summary>Only the player's own station and home station are kept.</summary>
    private static LocalData.UgcStationChatStatus? MarkOf(long station_id)
    {
        if (station_id < 1 || UserDataHolder.UserInfo.Body is not { } user || LocalData.GetInstance() is not { } data)
            return null;
        int index =
            station_id == user.myStationId ? (int)StationIndex.MyStation
            : station_id == user.regularStationId ? (int)StationIndex.HomeStation
            : -1;
        if (index < 0)
            return null;
        List<LocalData.UgcStationChatStatus> marks = data.UgcStationChatStatusListData.m_ugc_status_chat_status_list;
        // The home station may be asked for while the list is still empty.
        while (marks.Count <= index)
            marks.Add(new());
        // The place still belongs to a former station, whose mark must not count for this one.
        if (marks[index].m_station_id != station_id)
            marks[index] = new() { m_station_id = station_id };
        return marks[index];
    }
}
