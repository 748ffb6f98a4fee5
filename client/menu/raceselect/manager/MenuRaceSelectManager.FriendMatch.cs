/*
 * Creates, joins, polls and closes the room of a friend match and keeps the manager's picture of
 * it current. Answers put the server's list into FriendRoomList, and Room reads the first entry
 * from there, so the list has to be stored before Room is asked. Create and join go through
 * TakeRoom; polling goes through Refresh, which fills gaps from the values kept earlier. When a
 * poll brings no room, or fails in a way that doesn't look passing, ForgetRoom clears the kept id
 * and owner.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The room of a friend match. The device remembers it, so that a player who left the game finds it again.
public sealed partial class MenuRaceSelectManager
{
    /// <summary>
    /// Worked out on each read, so replacing FriendRoomList changes the room at once. A null or
    /// empty list gives null.
    /// </summary>
    private RaceFriendRoom? Room => FriendRoomList?.FirstOrDefault();

    /// <summary>Only a room with machines in it keeps the player from other ones, and only until its race has run.</summary>
    public bool IsHeldByRoom => Room is { nowEntryCount: > 0, raceFriendStatus: not (int)FriendMatchStatus.Start };

    public void RequestRaceFriendCreate(int room_code, string race_unique_id, Action<int>? on_received) =>
        AskForCode(Api.RaceFriendCreate, new() { roomCode = room_code, raceUniqueId = race_unique_id }, on_received, answer =>
            saveRaceFriendCreate(answer.raceFriendRoomList)
        );

    /// <summary>
    /// Beyond what TakeRoom keeps, a created room leaves its code in memory, where Refresh needs
    /// it, and its code and id in the local settings. An answer without a room changes neither.
    /// </summary>
    private void saveRaceFriendCreate(List<RaceFriendRoom>? room_list)
    {
        if (TakeRoom(room_list) is not { } room)
            return;
        SelectFriendMatchRaceRoomCode = room.roomCode;
        LocalData.Change(settings => (settings.RaceFriendRoomCode, settings.RaceFriendUniqueId) = (room.roomCode, room.raceUniqueId));
    }

    public void RequestRaceFriendJoin(int room_code, Action<bool>? on_received) =>
        AskWhether(Api.RaceFriendJoin, new() { roomCode = room_code }, on_received, answer => TakeRoom(answer.raceFriendRoomList));

    /// <summary>
    /// Shared by create and join. The list is replaced even when it holds no room, but then the
    /// selected id, owner and deadline stay as they were and the caller gets null. The room code
    /// and the local settings are left to saveRaceFriendCreate.
    /// </summary>
    private RaceFriendRoom? TakeRoom(List<RaceFriendRoom>? room_list)
    {
        FriendRoomList = room_list;
        if (Room is not { } room)
            return null;
        SelectFriendMatchRaceUniqueId = room.raceUniqueId;
        SelectFriendMatchOwnerName = room.ownerName;
        if (SelectRaceInfo is { } race)
            race.entryDeadlineTimestamp = room.closeAtTimestamp;
        return room;
    }

    public void RequestRaceFriendClose(string? race_unique_id, Action<bool>? on_received)
    {
        // Being answered and being closed are two things: an answer with isClose 0 still reports
        // false. This relies on the answer handler running before the one that reports, because
        // the flag is carried between them.
        bool is_closed = false;
        AskWhether(
            Api.RaceFriendClose,
            new() { raceUniqueId = race_unique_id ?? "" },
            is_answered => on_received.SafeInvoke(is_answered && is_closed),
            answer => is_closed = answer.isClose == 1
        );
    }

    /// <summary>Asks once how the room stands. The answer says when to ask again, and brings the race when there is one.</summary>
    /// <param name="is_awaited">False: the player may go on meanwhile.</param>
    public void RequestRaceFriendWait(
        string? race_unique_id,
        int entry_count,
        int timeout,
        Action<List<RaceResultRecord>?, int, List<AwakeningSkillActivation>?>? on_received,
        bool is_awaited = true
    )
    {
        // Nothing is sent without a race id. The caller hears at once, before this method returns,
        // with the same null, 0, null that a failed poll gives.
        if (!CanSend || string.IsNullOrEmpty(race_unique_id))
        {
            on_received?.Invoke(null, 0, null);
            return;
        }
        HTTPConnection call = Send(
            Api.RaceFriendWait,
            new()
            {
                raceUniqueId = race_unique_id,
                entryCount = entry_count,
                timeout = timeout,
            },
            answer =>
            {
                // Has to come first, since Room reads this list. Both branches below judge the
                // room of this answer, not the one before.
                FriendRoomList = answer.raceFriendRoomList;
                if (Room is { } room)
                    Refresh(room);
                else
                    ForgetRoom();
                WaitingStartRaceEntryList = answer.raceWaitingStartList;
                UnconfirmedRaceEntryList = answer.raceEntryList;
                // The skills handed on belong to the first result alone, matched by raceResultId.
                // They are null when there is no result or no row with its id.
                RaceResultRecord? first = answer.raceResultDataList.FirstOrDefault();
                on_received.SafeInvoke(
                    answer.raceResultDataList,
                    answer.waitPollingMilliSecond,
                    first is null
                        ? null
                        : answer.raceResultAnalyzeWaitList.Find(row => row.raceResultId == first.raceResultId)?.awakeningSkillAcvList
                );
            },
            failed => WaitFailed(failed, on_received),
            is_alone: is_awaited
        );
        if (!is_awaited)
            call.AskInPassing();
    }

    private void Refresh(RaceFriendRoom room)
    {
        // The kept code replaces whatever the answer carries. The owner's name goes both ways: an
        // empty one is filled from the kept name, a filled one renews it.
        room.roomCode = SelectFriendMatchRaceRoomCode;
        if (string.IsNullOrEmpty(room.ownerName))
            room.ownerName = SelectFriendMatchOwnerName ?? "";
        else
            SelectFriendMatchOwnerName = room.ownerName;
        if (SelectRaceInfo is { } race)
            race.entryDeadlineTimestamp = room.closeAtTimestamp;
    }

    private void WaitFailed(HTTPConnection failed, Action<List<RaceResultRecord>?, int, List<AwakeningSkillActivation>?>? on_received)
    {
        // The room is forgotten before the callback runs, so a caller that reads the selected id
        // there finds it empty already.
        int code = CodeOf(failed);
        // The room is still there after a dead line, an update or a maintenance.
        if (
            failed is { IsNetworkError: false, IsServerVersionError: false, IsInMaintenance: false }
            && code != ErrorCode.APP_VERSION_PERMISSION_ERROR
        )
            ForgetRoom();
        // With the station gone the player is taken to another scene and the callback isn't
        // called. Callers can't count on hearing of each failure.
        if (code is ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID or ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID)
        {
            UgcStationDataStockHolder.SetDirtyRaces();
            PitBoxScene.ChangeScene();
        }
        else
            on_received.SafeInvoke(null, 0, null);
    }

    internal void ForgetRoom()
    {
        // Only the id and the owner are cleared. FriendRoomList and the room codes, in memory and
        // in the settings, stay as they are.
        SelectFriendMatchRaceUniqueId = "";
        SelectFriendMatchOwnerName = "";
        LocalData.Change(static settings => settings.RaceFriendUniqueId = "");
    }
}
