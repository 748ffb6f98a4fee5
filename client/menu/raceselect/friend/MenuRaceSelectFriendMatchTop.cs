/*
 * Shows the key of a friend room and leads on from it: to the course list for a new room, or into
 * a room that exists. Gather takes over a manager or makes one, and Setup shows the key and runs
 * the tutorial, after which GoOnFromStation may go straight on. A CourseParam in the manager's
 * PrevManager marks a match begun at a station and decides where the ways back lead. Typed, given
 * and held keys alike end in requestJoin, which opens ConfirmEntry or the room's own scene.
 */
namespace Tavrin.Client.Menu;

/// <summary>Where a friend match begins: type a room's number and join, or make a room of one's own.</summary>
[SceneBehaviour]
public sealed partial class MenuRaceSelectFriendMatchTop : MenuScreen
{
    /// <summary>A match that a station has begun: on a course that is fixed, or in a room that is known.</summary>
    public sealed class CourseParam
    {
        public SceneID SceneId { get; set; }
        public long StationId { get; set; }
        public long UgcId { get; set; }
        /// <summary>
        /// Becomes the raceUniqueId of the one race that MenuRaceSelectTop offers for this start;
        /// Create sends no request while that is empty.
        /// </summary>
        public string UniqueId { get; set; } = "";
        /// <summary>
        /// When set, it goes before RoomCode: GoOnFromStation opens the course list and joins
        /// nothing.
        /// </summary>
        public CourseRecord? Course { get; set; }

        /// <summary>-1 = none.</summary>
        public int RoomCode { get; set; } = -1;

        /// <summary>
        /// Does nothing unless the match came from the station's main scene, so callers needn't ask
        /// first.
        /// </summary>
        public void GoBack()
        {
            if (SceneId == SceneID.UgcStationMain)
                UgcStationMain.ChangeScene(StationId, UgcId);
        }
    }

    /// <summary>
    /// Each ChangeScene fills one of the two; Gather looks at Manager first.
    /// </summary>
    private sealed record Opening
    {
        /// <summary>Of the road that goes on; without it a new one begins.</summary>
        public MenuRaceSelectManager? Manager { get; init; }
        public CourseParam? Start { get; init; }
    }

    [SceneData]
    private Label m_text_room_code = null!;

    [SceneData]
    private GameObject m_obj_create = null!;

    [SceneData]
    private GameObject m_obj_id = null!;

    [SceneData]
    private GameObject m_obj_join = null!;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;
    /// <summary>
    /// Set at the start of Gather. Start reads it, so nothing may ask for Start earlier.
    /// </summary>
    private MenuRaceSelectManager m_manager = null!;
    private ModelCourse? m_model_course;

    /// <summary>
    /// Null when there is no active scene object to leave from.
    /// </summary>
    public static SceneRequest? ChangeScene(MenuRaceSelectManager manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.FriendMatchTop, new Opening { Manager = manager });

    public static SceneRequest? ChangeScene(CourseParam param) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.FriendMatchTop, new Opening { Start = param });

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager
            ?? new MenuRaceSelectManager { SelectRaceType = MenuRaceSelectManager.RaceType.FriendMatch, PrevManager = opening.Start };
        m_manager.SceneObject = m_scene_object;
        // A waiting key is used once: it moves into the selected key and is cleared, so a later
        // visit doesn't overwrite what the player has typed since. A start from a station or a
        // manager held by a room leaves it waiting.
        if (Start is null && m_manager is { IsHeldByRoom: false, NextRoomCode: { } next })
        {
            (m_manager.SelectFriendMatchRaceRoomCode, m_manager.NextRoomCode) = (next, null);
            // OpenSceneRoomCodeNaming compares with InvitedRoomCode so as not to propose this key
            // for a new room. RaceFriendRoomCode changes only while no RaceFriendUniqueId is
            // stored; otherwise it would no longer belong to that id.
            LocalData.Change(settings =>
            {
                settings.InvitedRoomCode = next;
                if (settings.RaceFriendUniqueId.Length == 0)
                    settings.RaceFriendRoomCode = next;
            });
        }
        m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
        // The road here leads by every race that was still to be seen.
        Footer
            .BadgeManager.GetInstance()
            .RemoveBadgeData(Protocol.Definitions.Button.FOOTER_RACE_EVERYONE, Protocol.Definitions.Badge.RULE_USER_CUP_MANY_RACE_RESULT);
        // The scene is added only if no ModelCourse stands yet; Setup then picks up whichever
        // there is.
        if (ModelCourse.GetFacade() is null)
            needs.Scene(ModelCourse.AddScene());
        // Only a start from a station gets a back button of its own here.
        needs.Footer(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race)
            {
                on_back = Start is null ? null : OnClickedButtonClose,
                flag_esc_home = true,
            }
        );
    }

    protected override void Setup()
    {
        m_model_course = ModelCourse.GetFacade();
        UpdateView();
        executeTutorial();
    }

    private CourseParam? Start => m_manager.PrevManager as CourseParam;

    /// <summary>
    /// Leaves under the same SceneID that requestJoin gives for its thumbnail.
    /// </summary>
    protected override void OnDestroyed() => m_model_course.OrNull()?.Leave(SceneID.FriendMatchTop);

    private void UpdateView() =>
        m_text_room_code.Text = MenuRaceSelectManager.GetSelectRoomCodeString(m_manager.SelectFriendMatchRaceRoomCode);

    /// <summary>
    /// GoOnFromStation must wait for the tutorial: it runs at once if none has begun, else when the
    /// tutorial is cleared. The method hands itself to the arrow, so the following step starts from
    /// there.
    /// </summary>
    private void executeTutorial()
    {
        bool has_begun = MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                GameObject? target = button_id switch
                {
                    30200 => m_obj_create,
                    30201 => m_obj_id,
                    30202 => m_obj_join,
                    _ => null,
                };
                MenuTutorialManager.InstantiateViewArrowObject(target, arrow_position, arrow_type, executeTutorial);
                MenuTutorialManager.ClearTutorial(is_cleared =>
                {
                    if (is_cleared)
                        GoOnFromStation();
                });
            }
        );
        if (!has_begun)
            GoOnFromStation();
    }

    /// <summary>
    /// The default RoomCode of -1 joins nothing, while 0 and above do. Without a start the player
    /// chooses by button.
    /// </summary>
    private void GoOnFromStation()
    {
        if (Start is { Course: not null })
            MenuRaceSelectTop.ChangeScene(m_manager);
        else if (Start is { RoomCode: >= 0 } start)
            requestJoin(start.RoomCode);
    }

    private static void AskForCode(string code, Action<string> on_execute, Action? on_cancel = null) =>
        MenuNaming.OpenScene(
            "TEXT_ID_ROOM_KEY",
            MenuRaceSelectManager.RoomCodeDigit,
            code,
            on_execute,
            flag_number: true,
            flag_cancel: true,
            flag_confirm_online: false,
            on_cancel: on_cancel
        );

    public void OnClickedButtonInputFieldId() => TypeCode(on_typed: null);

    /// <summary>
    /// The key is stored and shown before on_typed runs. "0042" becomes 42; text that is no number
    /// leaves the former key as it was and calls nothing.
    /// </summary>
    private void TypeCode(Action<int>? on_typed)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        AskForCode(MenuRaceSelectManager.GetSelectRoomCodeString(m_manager.SelectFriendMatchRaceRoomCode), text =>
        {
            if (!int.TryParse(text, out int code))
                return;
            m_manager.SelectFriendMatchRaceRoomCode = code;
            UpdateView();
            on_typed?.Invoke(code);
        });
    }

    /// <summary>
    /// No key is asked for yet; that follows once a course has been chosen.
    /// </summary>
    public void OnClickedButtonHost()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuRaceSelectTop.ChangeScene(m_manager);
    }

    /// <summary>Who has no key in the field yet types it now.</summary>
    public void OnclickedButtonGuest()
    {
        // 0 stands for an empty field. TypeCode plays the sound itself, hence the return before
        // the one below. It hands the typed key straight to requestJoin, so even a typed 0 doesn't
        // ask again.
        if (m_manager.SelectFriendMatchRaceRoomCode == 0)
        {
            TypeCode(requestJoin);
            return;
        }
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        requestJoin(m_manager.SelectFriendMatchRaceRoomCode);
    }

    public void OnClickedButtonHelp()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.HowToFriendCup);
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        Start?.GoBack();
    }

    /// <summary>
    /// Four answers are told apart: refused, joined but no room in the list, a room past waiting
    /// for entry, and a room that waits for this machine. Only the last opens the question.
    /// </summary>
    private void requestJoin(int room_code) => m_manager.RequestRaceFriendJoin(room_code, is_joined =>
        {
            if (!is_joined)
            {
                Start?.GoBack(); // the refusal has been told
                return;
            }
            if (m_manager.FriendRoomList?.FirstOrDefault() is not { } room)
            {
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROR_JOIN_ROOM_KEY", () => Start?.GoBack());
                return;
            }
            if (room.raceFriendStatus != (int)MenuRaceSelectManager.FriendMatchStatus.WaitEntry)
            {
                // The player's machine is in it. The server says whether its race has run.
                m_manager.SelectFriendMatchRaceRoomCode = room_code;
                // The list from this answer isn't carried into the room's scene.
                m_manager.FriendRoomList = null;
                MenuRaceSelectManageScene.ChangeScene(m_manager, MenuRaceSelectManager.RaceType.FriendMatch);
                return;
            }
            // Declared ahead of the call because the preview's lambda captures it before
            // ConfirmEntry has returned; by the time the player taps, it holds the dialog.
            SelectDialog? dialog = null;
            dialog = ConfirmEntry(
                m_manager,
                room,
                is_host: false,
                SceneID.FriendMatchTop,
                () =>
                {
                    // The dialog is only hidden, not closed, so the same question comes back when
                    // the preview ends. OrNull covers a dialog that has gone meanwhile.
                    dialog.OrNull()?.GameObject.SetActive(false);
                    MenuRaceSelectPreview.OpenScene(room.course)?.AddFinishedEvent(_ => dialog.OrNull()?.GameObject.SetActive(true));
                },
                m_course_image_creator
            );
        });
}
