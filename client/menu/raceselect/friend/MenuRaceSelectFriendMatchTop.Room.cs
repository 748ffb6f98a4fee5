/*
 * Makes a friend room and asks the last question before a machine is entered.
 * OpenSceneRoomCodeNaming asks for the key, a yes/no box confirms it, and Create sends the request
 * and sorts the answers; a declined or refused key leads back to the naming with the text kept. A
 * new room goes on to ConfirmEntry, one where machines already wait goes to OfferRoom.
 * ConfirmEntry serves requestJoin as well, with is_host false. What the next scenes need travels
 * in the MenuRaceSelectManager.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// A new room, and the question before a machine is entered in one.
public sealed partial class MenuRaceSelectFriendMatchTop
{
    private const int PICTURE = 256;

    /// <summary>The number of a new room, on the course that the manager holds.</summary>
    public static void OpenSceneRoomCodeNaming(
        MenuRaceSelectManager manager,
        string? default_text,
        CourseImageCreator? course_image_creator
    )
    {
        // The key that the manager still holds is proposed again; 0 means that none has been
        // chosen. && binds tighter than ||, so the isClosedPermission test counts only together
        // with the room's own key.
        int known = manager.SelectFriendMatchRaceRoomCode;
        if (
            known == LocalData.GetInstance()?.InvitedRoomCode
            || manager.FriendRoomList?.FirstOrDefault() is { isClosedPermission: 0 } friends && friends.roomCode == known
        )
            known = 0; // that room stands, so its key would be refused
        // A default_text wins over the held key, even an empty one, as only null is passed over.
        // Next excludes its upper bound, so the random key lies in 1 to 9999.
        string first = default_text
            ?? MenuRaceSelectManager.GetSelectRoomCodeString(known > 0 ? known : MathUtility.Random.Next(1, 10_000)); // 0000 would be everybody's first key
        // On cancel only a match begun at a station has somewhere to go back to; otherwise nothing
        // is called.
        AskForCode(first, Take, () => (manager.PrevManager as CourseParam)?.GoBack());

        void Take(string text)
        {
            // Text that is no number, an empty one included, asks again with the first proposal
            // and not with what was typed.
            if (!int.TryParse(text, out int code))
            {
                OpenSceneRoomCodeNaming(manager, first, course_image_creator);
                return;
            }
            // The lane count is taken from the first section of the chosen course; without a
            // course or section it is looked up for item 0.
            MenuUtility
                .InstantiateMessageBoxYesNo(
                    TextTable.GetText(
                        "TEXT_ID_CONFIRM_CREATE_ROOM",
                        MenuRaceSelectManager.GetSelectRoomCodeString(code),
                        SectionFactory.GetLaneCount(manager.SelectRaceInfo?.course?.sectionList.FirstOrDefault()?.itemId ?? 0)
                    ),
                    yes =>
                    {
                        // A No reopens the naming with the typed text, so the player can correct
                        // it rather than start over.
                        if (yes)
                            Create(manager, code, course_image_creator);
                        else
                            OpenSceneRoomCodeNaming(manager, text, course_image_creator);
                    },
                    "TEXT_ID_CREATE_ROOM"
                )
                .OrNull()
                ?.TakeReturn();
        }
    }

    /// <summary>
    /// Nothing is sent unless a race with a non-empty raceUniqueId is chosen; a null race fails the
    /// same pattern.
    /// </summary>
    private static void Create(MenuRaceSelectManager manager, int room_code, CourseImageCreator? course_image_creator)
    {
        if (manager.SelectRaceInfo is not { raceUniqueId.Length: > 0 } race)
            return;
        // Of the two success cases, the one with nowEntryCount above 0 has to be tested first,
        // because the other matches any room. A success with no room in the list falls to the last
        // branch and asks for a key again.
        manager.RequestRaceFriendCreate(room_code, race.raceUniqueId, error =>
        {
            if (error == ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID)
                UgcMap.ChangeScene();
            else if (error == ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID)
            {
                // The slot list is marked before the way back, so the mark is set by the time the
                // station's scene is asked for.
                UgcStationDataStockHolder.GetInstance().RaceSlotList.SetDirty();
                (manager.PrevManager as CourseParam)?.GoBack();
            }
            else if (error == ErrorCode.SUCCESS_RESULT && manager.FriendRoomList?.FirstOrDefault() is { nowEntryCount: > 0 } before)
                OfferRoom(manager, before);
            else if (error == ErrorCode.SUCCESS_RESULT && manager.FriendRoomList?.FirstOrDefault() is { } room)
            {
                // The chosen race takes on the id and category of the room that now stands. Should
                // the player confirm, Enter replaces it with the race built from the room.
                race.raceUniqueId = room.raceUniqueId;
                race.raceCategory = room.raceCategory;
                ConfirmEntry(manager, room, is_host: true, SceneID.RaceSelect, on_preview: null, course_image_creator);
            }
            else
                OpenSceneRoomCodeNaming(manager, MenuRaceSelectManager.GetSelectRoomCodeString(room_code), course_image_creator); // the refusal has been told
        });
    }

    /// <summary>Machines wait in the host's last room: there is no new one until it has raced.</summary>
    private static void OfferRoom(MenuRaceSelectManager manager, RaceFriendRoom room)
    {
        // The key is set before the question, so it stays in the manager after a No too.
        manager.SelectFriendMatchRaceRoomCode = room.roomCode;
        string code = MenuRaceSelectManager.GetSelectRoomCodeString(room.roomCode);
        MenuUtility.InstantiateMessageBoxYesNo(
            TextTable.GetText("TEXT_ID_UI_ROOM_WAITS", code, room.nowEntryCount, room.course?.name),
            yes =>
            {
                if (yes)
                    MenuRaceSelectManageScene.ChangeScene(manager, MenuRaceSelectManager.RaceType.FriendMatch);
            }
        );
    }

    /// <summary>
    /// Returns null, with nothing shown, when the room has no course or the dialog can't be made.
    /// The caller needs the returned dialog only to hide it during a preview.
    /// </summary>
    private static SelectDialog? ConfirmEntry(
        MenuRaceSelectManager manager,
        RaceFriendRoom room,
        bool is_host,
        SceneID scene,
        Action? on_preview,
        CourseImageCreator? course_image_creator
    )
    {
        if (room.course is not { } course)
            return null;
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            is_host ? "TEXT_ID_CREATE_ROOM" : "TEXT_ID_FRIEND_MATCH",
            "TEXT_ID_EXECUTE_ENTRY",
            Enter,
            "TEXT_ID_CANCEL",
            () =>
            {
                // The host's room stands already.
                if (is_host)
                    MenuRaceSelectManageScene.ChangeScene(manager, MenuRaceSelectManager.RaceType.FriendMatch);
                else
                    (manager.PrevManager as CourseParam)?.GoBack();
            }
        );
        if (dialog is null)
            return null;
        dialog.TakeReturn();
        dialog.AddPartsObj(
            TextLayout.Instantiate(
                new TextLayout.Arg(is_host ? "TEXT_ID_RESULT_CREATE_ROOM" : "TEXT_ID_RESULT_SEARCH_ROOM", flag_center: true)
            )
        );
        // The plate starts without an image; the thumbnail below brings it later.
        var plate = CoursePlate.Instantiate(
            new CoursePlate.Arg(
                course.name,
                course.comment,
                MenuUtility.GetCourseAttribute(course),
                course.effect,
                image: null,
                parent: null,
                on_preview
            )
        );
        dialog.AddPartsObj(plate);
        dialog.AddPartsObj(MenuRaceSelectMatchId.Instantiate(new MenuRaceSelectMatchId.Arg(room.ownerName, room.roomCode, Parent: null)));
        dialog.AddPartsObj(
            TextLayout.Instantiate(
                new TextLayout.Arg(is_host ? "TEXT_ID_CONFIRM_ENTRY_HOST" : "TEXT_ID_CONFIRM_ENTRY_GUEST", flag_center: true)
            )
        );
        // Asked for last, when the plate already stands in the dialog. Without a ModelCourse the
        // dialog simply keeps a plate without a picture.
        ModelCourse
            .GetFacade()
            ?.CreateThumbnail(
                course,
                scene,
                PICTURE,
                PICTURE,
                sprite =>
                {
                    // The picture may come after the dialog has been closed. Then no plate takes
                    // it over, so it has to be disposed of here.
                    if (!plate.IsAlive())
                        sprite.Dispose();
                    else
                        plate.SetupSprite(sprite);
                },
                course_image_creator
            );
        return dialog;

        // Race and key are set before the change of scene, since the machine scene is handed
        // nothing but the manager.
        void Enter()
        {
            manager.SelectRaceInfo = FriendRace.RaceIn(room);
            manager.SelectFriendMatchRaceRoomCode = room.roomCode;
            MenuRaceSelectMachine.ChangeScene(manager);
        }
    }
}
