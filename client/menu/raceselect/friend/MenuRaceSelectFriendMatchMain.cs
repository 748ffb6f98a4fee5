/*
 * Runs the screen of one friend match room, from waiting for entries to the result. Gather takes
 * over the manager and asks for what the screen needs, and Setup selects the room's race and
 * starts WatchRoom. That routine keeps asking the server, and each answer that still has a room
 * goes through UpdateRoom, which sets keys and texts from Room and Status. OnUpdate runs the
 * countdown between the answers. Room is read anew from the manager at each use, so it may turn
 * null or change its status at any time. When the room is gone, the routine leads back to where
 * the player came from.
 */
using System.Collections;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>The player's room: its course, who has entered, and what comes next. While it is in front it asks the server how the room
/// stands.</summary>
[SceneBehaviour]
public sealed partial class MenuRaceSelectFriendMatchMain : MenuScreen
{
    /// <summary>Milliseconds to the next question while another one of the player's is on its way.</summary>
    private const int NEXT_TRY = 1000;

    [SceneData]
    private Label m_text_course_name = null!;

    [SceneData]
    private RectTransform m_obj_attribute = null!;

    [SceneData]
    private RectTransform m_obj_condition = null!;

    [SceneData]
    private Image m_image_course = null!;

    [SceneData]
    private Label m_text_friend_info = null!;

    [SceneData]
    private GameObject m_obj_friend_close_bottun = null!;

    [SceneData]
    private Label m_text_friend_machine = null!;

    [SceneData]
    private GameObject m_obj_friend_entry_on = null!;

    [SceneData]
    private Label m_text_friend_entry_off = null!;

    [SceneData]
    private GameObject m_obj_friend_entry_result = null!;

    [SceneData]
    private GameObject m_obj_friend_calculate = null!;

    [SceneData]
    private RectTransform m_obj_parent_match = null!;

    [SceneData]
    private GameObject m_obj_friend_invitation_button = null!;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;
    private MenuRaceSelectManager? m_manager;
    private ModelCourse? m_model_course;
    private SelectDialog? m_invitation;
    /// <summary>
    /// Kept by OnBack and OnFront; WatchRoom asks no new question while it is false.
    /// </summary>
    private bool m_flag_front = true;

    /// <summary>
    /// The first room of the manager's list, or null when there is no manager, no list or no room
    /// in it.
    /// </summary>
    private RaceFriendRoom? Room => m_manager?.FriendRoomList?.FirstOrDefault();
    /// <summary>
    /// Without a room the status is the one with the value 0.
    /// </summary>
    private FriendMatchStatus Status => (FriendMatchStatus)(Room?.raceFriendStatus ?? 0);
    private bool IsOpen => Status is FriendMatchStatus.WaitEntry or FriendMatchStatus.WaitStart;

    /// <summary>Only who has entered a machine gets the race to watch.</summary>
    private bool HasRunWithoutPlayer => Status == FriendMatchStatus.Start && m_manager?.UnconfirmedRaceEntryList is { Count: 0 };

    /// <summary>
    /// Passes the manager on as the first scene argument, which Gather picks up. Gives null without
    /// a manager or an active scene.
    /// </summary>
    public static SceneRequest? ChangeScene(MenuRaceSelectManager? manager) =>
        manager is null ? null : SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.FriendMatchMain, manager);

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Falls back to the current manager when the scene was opened without one.
        m_manager = arg.FirstOrDefault() as MenuRaceSelectManager ?? GetInstance();
        m_manager.SceneObject = m_scene_object;
        m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Mode_Everyone_Mode);
        needs.Table(UserDataHolder.MachineList);
        // The course model's scene is shared, so it is only asked for when it isn't there yet.
        if (ModelCourse.GetFacade() is null)
            needs.Scene(ModelCourse.AddScene());
        // A player who came from a station gets no mode key in the footer; GoBack makes the same
        // distinction.
        bool is_from_station = m_manager.PrevManager is MenuRaceSelectFriendMatchTop.CourseParam;
        needs.Footer(new Footer.ChangeSelectInfo(is_from_station ? Footer.TopModeButtonType.Invalid : Footer.TopModeButtonType.Race));
    }

    protected override void Setup()
    {
        // Fetched here and not in Gather, which may only just have asked for its scene.
        m_model_course = ModelCourse.GetFacade();
        // Has to come before UpdateView, which takes the course from SelectRaceInfo.
        if (Room is { } room)
            m_manager!.SelectRaceInfo = FriendRace.RaceIn(room);
        StartRoutine(WatchRoom());
        UpdateView();
    }

    protected override void OnDestroyed() => m_model_course.OrNull()?.Leave(SceneID.FriendMatchMain);

    /// <summary>Asks as often as the server wishes, and never while something lies over the screen.</summary>
    private IEnumerator WatchRoom()
    {
        while (true)
        {
            // This and the next two are new in each round, so a late answer to an earlier question
            // can't change the current wait.
            int interval = NEXT_TRY;
            bool is_over = false;
            double asked = App.Current.Clock.RealTime;
            m_manager!.RequestRaceFriendWait(
                m_manager.SelectFriendMatchRaceUniqueId,
                0,
                0,
                (_, milliseconds, _) =>
                {
                    if (IsDestroyed)
                        return;
                    // The server sets the pace. Without a positive value the wait stays at
                    // NEXT_TRY.
                    if (milliseconds > 0)
                        interval = milliseconds;
                    if (Room is not null)
                    {
                        UpdateRoom();
                        // The check for a length makes this write the settings once and not at
                        // every answer.
                        if (HasRunWithoutPlayer && LocalData.GetInstance() is { RaceFriendUniqueId.Length: > 0 }) // told once is enough
                            LocalData.Change(static settings => settings.RaceFriendUniqueId = "");
                    }
                    else
                        is_over = true;
                },
                is_awaited: false
            );
            // Waits at least one frame, and counts from the question, not from the answer. With an
            // interval of 5000, asked at 8.0 and now 12.0, 4000 have passed and it waits on.
            // Behind another screen it waits however long that takes, unless the room is over.
            do yield return null;
            while (!is_over && (!m_flag_front || (App.Current.Clock.RealTime - asked) * 1000 < interval));
            // The next round needs a room that still exists and an id to ask with. An id that has
            // been emptied ends the watch without a message of its own.
            if (!is_over && !string.IsNullOrEmpty(m_manager.SelectFriendMatchRaceUniqueId))
                continue;
            // Leaving waits until this screen is in front and the dialog root is empty.
            while (!m_flag_front || DialogRoot.GetInstance is { Transform.ChildCount: > 0 }) // an invitation would stand over the next screen
                yield return null;
            if (is_over)
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_FRIEND_MATCH_NO_ROOM", GoBack);
            else
                GoBack(); // the refusal has been told; the key still leads in
            yield break;
        }
    }

    [CalledOnSceneBack]
    public void OnBack() => m_flag_front = false;

    /// <summary>
    /// Draws the view again if the course picture has no sprite, but only while the screen's base
    /// is active.
    /// </summary>
    [CalledOnSceneFront]
    public void OnFront()
    {
        m_flag_front = true;
        if (m_image_course is { Sprite: null } && m_obj_base.ActiveSelf)
            UpdateView();
    }

    // View

    private void UpdateView()
    {
        CourseRecord? course = m_manager?.SelectRaceInfo?.course;
        m_text_course_name.Text = course?.name ?? "";
        AttributeLayout.Show(m_obj_attribute, MenuUtility.GetCourseAttribute(course), AttributeLayout.LayoutType.AttributeL);
        // UpdateView can run more than once, so the child count keeps a second condition from
        // being added.
        if (course?.effect > 0 && m_obj_condition.ChildCount == 0)
            ConditionLayout.Instantiate(new ConditionLayout.Arg(course.effect, m_obj_condition, ConditionLayout.LayoutType.ConditionL));
        m_model_course.OrNull()?.ShowThumbnail(course, SceneID.FriendMatchMain, m_image_course, m_course_image_creator, bg_display: true);
        UpdateRoom();
    }

    /// <summary>
    /// Sets every key and text that depends on the room's state, and copes with a missing room. It
    /// runs at each answer, so it must bear being repeated.
    /// </summary>
    private void UpdateRoom()
    {
        m_obj_friend_close_bottun.SetActive(Room?.isClosedPermission == 1 && Status == FriendMatchStatus.WaitStart); // with a machine in it
        m_text_friend_machine.Text = TextTable.GetText("TEXT_ID_ENTRY_MACHINE", Room?.nowEntryCount ?? 0, Room?.maxEntryCount ?? 0);
        m_obj_friend_entry_on.SetActive(Status == FriendMatchStatus.WaitEntry);
        m_text_friend_entry_off.ShowText(
            Status != FriendMatchStatus.WaitStart
                ? ""
                : TextTable.GetText(Room?.isClosedPermission == 1 ? "TEXT_ID_UI_YOU_GIVE_THE_SIGNAL" : "TEXT_ID_UI_YOU_ARE_IN")
        );
        // The result is offered only to a player with a part in the race. An entry list that is
        // still null doesn't count as having run without the player, so the key is shown then.
        m_obj_friend_entry_result.SetActive(Status == FriendMatchStatus.Start && !HasRunWithoutPlayer);
        m_obj_friend_calculate.SetActive(Status == FriendMatchStatus.CloseEntry);
        // With 3 of 8 machines the invitation is offered; with 8 of 8, or once entries are closed,
        // it isn't.
        bool takes_friends = IsOpen && Room is { } open && open.nowEntryCount < open.maxEntryCount;
        m_obj_friend_invitation_button.SetActive(takes_friends);
        if (!takes_friends)
            m_invitation.OrNull()?.Close(); // nobody whom it reaches could come in
        // Without a room the last code and owner stay on the screen.
        if (Room is not { } room)
            return;
        // Each answer builds the room's code anew, so the old one has to go first.
        m_obj_parent_match.GameObject.RemoveChildren();
        MenuRaceSelectMatchId.Instantiate(new MenuRaceSelectMatchId.Arg(room.ownerName, room.roomCode, m_obj_parent_match));
    }

    protected override void OnUpdate()
    {
        if (m_manager is not { SelectRaceInfo: not null, SelectRaceType: RaceType.FriendMatch })
            return;
        // -1 stands for no countdown and is also what hides the key below once the room isn't
        // open.
        long left = IsOpen ? m_manager.GetRaceStartTimeLimitSecond() : -1;
        m_text_friend_info.ShowText(
            HasRunWithoutPlayer ? TextTable.GetText("TEXT_ID_UI_RAN_WITHOUT_YOU")
            : left < 0 ? ""
            : TextTable.GetText("TEXT_ID_LIMIT_RECEPTION", GetRaceStartTimeLimitText(left, 0))
        );
        // When the time runs out between two answers the key goes at once. An answer that still
        // says WaitStart may show it again, and the next update hides it.
        if (left < 0 && m_obj_friend_close_bottun.ActiveSelf)
            m_obj_friend_close_bottun.SetActive(false);
    }

    // Keys

    public void OnClickedButtonEntry()
    {
        SoundUtility.PlayMenuSE((int)OutGame_SE.Menu_General_Final_Decide);
        // Without a selected race there is nothing to enter, so only the sound is played.
        if (m_manager?.SelectRaceInfo is not null)
            MenuRaceSelectMachine.ChangeScene(m_manager);
    }

    public void OnClickedButtonResult()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The room may have gone since the key was drawn.
        if (Room is not null)
            MenuRaceSelectManageScene.ChangeScene(m_manager, RaceType.FriendMatch);
    }

    /// <summary>The race starts with whoever is in. Friends who are still on their way would be left outside.</summary>
    public void OnClickedButtonCloseEntry()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Asks first when places are free: with 5 of 8 the question names both numbers. A full
        // room goes straight on.
        if (Room is { } room && room.nowEntryCount < room.maxEntryCount)
            MenuUtility.InstantiateMessageBoxYesNo(
                TextTable.GetText("TEXT_ID_UI_START_WITH_FREE_PLACES", room.nowEntryCount, room.maxEntryCount),
                yes =>
                {
                    if (yes)
                        CloseEntry();
                }
            );
        else
            CloseEntry();
    }

    /// <summary>
    /// A successful close is followed by a fresh question about the room, and the changes below are
    /// made on that answer. They go into the manager's data even if the screen has been left; only
    /// the redraw needs it alive.
    /// </summary>
    private void CloseEntry() => m_manager?.RequestRaceFriendClose(m_manager.SelectFriendMatchRaceUniqueId, is_closed =>
        {
            if (is_closed)
                m_manager.RequestRaceFriendWait(m_manager.SelectFriendMatchRaceUniqueId, 0, 0, (_, _, _) =>
                {
                    if (m_manager.SelectRaceInfo is not { } race)
                        return;
                    // Ends the countdown for this race, whatever deadline it had.
                    race.entryDeadlineTimestamp = 0;
                    // If the answer still calls the room open, it is set to CloseEntry here, so
                    // the screen shows the calculation and not the keys for entering. The next
                    // answer may replace this.
                    if (IsOpen && Room is { } room)
                        room.raceFriendStatus = (int)FriendMatchStatus.CloseEntry;
                    if (!IsDestroyed)
                        UpdateRoom();
                });
        });

    public void OnClickedButtonCoursePreview()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_manager?.SelectRaceInfo?.course is { } course)
            MenuRaceSelectPreview.OpenScene(course);
    }

    public void OnClickedButtonRaceInfo()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_manager?.SelectRaceInfo is not { } race)
            return;
        // The race is held from before the request, so the dialog shows the one that was selected
        // when the key was pressed.
        m_manager.RequestRaceDetailInfo(race.raceUniqueId, (detail, error) =>
        {
            // Other errors still open the dialog, only without details. When the station or its
            // course no longer exists, the stored races are marked as out of date and the player
            // is taken to the pit box.
            if (detail is not null || error is not (ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID or ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID))
            {
                InstatiateRaceInfoDialog(m_manager.SelectRaceType, race, detail, m_manager.SeasonInfo);
                return;
            }
            UgcStationDataStockHolder.SetDirtyRaces();
            PitBoxScene.ChangeScene();
        });
    }

    public void OnClickedButtonInvite()
    {
        // Kept so that UpdateRoom can close it once the room takes nobody more.
        if (Room is { } room)
            m_invitation = MenuRaceSelectSNSButton.OpenInvitation(() => SNSBridge.GenerateInvitationTextLine(room.roomCode));
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        GoBack();
    }

    /// <summary>
    /// Used by the close key and by WatchRoom. A player from a station goes back through the object
    /// that brought them, anyone else to the friend match top.
    /// </summary>
    private void GoBack()
    {
        if (m_manager?.PrevManager is MenuRaceSelectFriendMatchTop.CourseParam start)
            start.GoBack();
        else
            MenuRaceSelectFriendMatchTop.ChangeScene(m_manager!);
    }
}
