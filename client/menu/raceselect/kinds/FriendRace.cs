using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>A race in a room of friends.</summary>
internal sealed class FriendRace(MenuRaceSelectManager road) : RaceKind<MenuRaceSelectFriendMatchTop.CourseParam>(road)
{
    private RaceFriendRoom? Room => Road.FriendRoomList?.FirstOrDefault();

    public override Footer.TopModeButtonType RoadTab => Footer.TopModeButtonType.Race;

    public override void Prepare(MenuRaceSelectManageScene hub, Action on_ready)
    {
        if (Road.FriendRoomList is not null || string.IsNullOrEmpty(Road.SelectFriendMatchRaceUniqueId))
            on_ready();
        else
            Road.RequestRaceFriendWait(Road.SelectFriendMatchRaceUniqueId, 0, 0, (results, _, _) =>
            {
                if (results is null)
                    Road.FriendRoomList = null;
                on_ready();
            });
    }

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupFriendMatch();

    public override bool ReturnToStart(MenuRaceSelectManageScene hub)
    {
        bool is_invited = TakeInvitation();
        // From the start signal the road leads back to its room, which may have been read before the own machine was in it.
        if (Room is { } room && (Road.IsHeldByRoom || hub.ComesFromRace || !is_invited && !IsOnOtherCourse))
        {
            MenuRaceSelectFriendMatchMain.ChangeScene(Road);
            if (is_invited)
                MenuUtility.InstantiateMessageBoxOk(
                    TextTable.GetText("TEXT_ID_UI_OTHER_ROOM_FIRST", GetSelectRoomCodeString(room.roomCode))
                );
        }
        else if (Start is not null && hub.ComesFromRace && !is_invited)
            Start.GoBack(); // its own race was watched
        else if (Start is { RoomCode: < 0 })
            MenuRaceSelectTop.ChangeScene(Road);
        else
            MenuRaceSelectFriendMatchTop.ChangeScene(Road);
        return true;
    }

    /// <summary>A friend waits in another room, who has called by a link or in a station's chat. True once.</summary>
    private bool TakeInvitation()
    {
        int? invited = Start?.RoomCode;
        if (Start is null)
        {
            invited = UserDataHolder.UserInfo.GetInvitedRoomNo();
            UserDataHolder.UserInfo.ResetInvitedRoomNo(); // or home would lead here again
        }
        if (invited is not (>= 0 and < 10_000) || invited == Road.SelectFriendMatchRaceRoomCode || invited == Road.NextRoomCode)
            return false;
        Road.NextRoomCode = invited;
        return true;
    }

    private bool IsOnOtherCourse =>
        Start?.Course is { } course && (course.profileId, course.courseId) != (Room?.course?.profileId, Room?.course?.courseId);

    public override void PlayMusic() => SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Mode_Everyone_Mode);

    public override void Enter(MenuRaceSelectMachine screen, EntryInfo entry, Machine machine) =>
        screen.executeFriendMatchEntry(Road, entry);

    public override bool GoBack()
    {
        if (Room?.isClosedPermission == 1)
            MenuRaceSelectFriendMatchMain.ChangeScene(Road);
        else
            MenuRaceSelectFriendMatchTop.ChangeScene(Road);
        return true;
    }

    /// <summary>No machine gets in there any more, but its key may lead to another room.</summary>
    public void LeaveRoom()
    {
        if (Start is { SceneId: SceneID.UgcStationMain } start)
            start.GoBack();
        else
        {
            Road.PrevManager = null; // it would join again by itself
            GoBack();
        }
    }

    public override List<RaceInfo>? RacesOf(int category) => Road.FriendRaceInfoList;

    public override long TimeToEnter => TimeToDeadline;

    /// <summary>The room's race, as the screens show it.</summary>
    public static RaceInfo RaceIn(RaceFriendRoom room) =>
        new()
        {
            laps = room.laps,
            name = room.course?.name ?? "",
            raceUniqueId = room.raceUniqueId,
            course = room.course,
            raceCategory = room.raceCategory,
            entryDeadlineTimestamp = room.closeAtTimestamp,
        };
}
