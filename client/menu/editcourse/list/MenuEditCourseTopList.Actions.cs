/*
 * Carries out what the buttons on a course plate ask for: edit, set as test course, share with the
 * team and delete. A plate's sibling index is turned into a course id by CourseAt; a question
 * follows, then a request to the manager, and after a success the plate is renewed before the done
 * message shows. Editing runs as a routine, since it may have to wait for a dialog. Refused test
 * and share requests go through ShowAnewIfChanged, which can reload the screen. Renewing a plate
 * stops the picture routine, and Finish starts it again.
 */
using System.Collections;
using Tavrin.Protocol.Commands;
using CourseInfo = Tavrin.Client.Menu.MenuEditCourseManager.CourseInfo;
using CourseType = Tavrin.Client.Menu.MenuEditCourseManager.CourseInfo.CourseType;

namespace Tavrin.Client.Menu;

// What the keys of a plate do.
public sealed partial class MenuEditCourseTopList
{
    /// <summary>
    /// Lane 0 stands for a random start; 1 to TEST_LANES are the lanes that can be named.
    /// </summary>
    private const int RANDOM_LANE = 0,
        TEST_LANES = 3;

    /// <summary>
    /// Set while a course is being opened. OnClickedButtonEdit turns clicks down as long as it is
    /// set, so every way out of waitCourseEdit has to reach the callback that clears it.
    /// </summary>
    private Routine? m_corutine_course_edit;

    /// <summary>
    /// Gives null for an index outside the list, so that callers can drop the action. With 5
    /// courses, index 4 gives the last id and index 5 gives null.
    /// </summary>
    private int? CourseAt(int sibling_index) =>
        sibling_index >= 0 && sibling_index < Manager.CourseList.Count ? Manager.CourseList[sibling_index] : null;

    // Editing

    private void OnClickedButtonEdit(CoursePlate plate)
    {
        if (m_corutine_course_edit is not null || CourseAt(plate.Transform.SiblingIndex) is not { } id)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        Routine opening = StartRoutine(waitCourseEdit(id, (is_ready, is_preset) =>
            {
                // Cleared before the check, so a cancelled or refused opening also frees the
                // buttons.
                m_corutine_course_edit = null;
                if (!is_ready)
                    return;
                if (is_preset)
                    MenuEditCoursePresetCourseSelect.ChangeScene(m_manager);
                else
                    MenuEditCourseEdit.ChangeScene(m_manager, is_prev_manager: false);
            }));
        // A course that needs no question calls back before the first yield, so the routine may be
        // over already when StartRoutine returns. Storing it then would leave the field set after
        // its callback had cleared it, and no plate could be edited any more.
        if (!opening.IsOver)
            m_corutine_course_edit = opening;
    }

    /// <summary>A free place first asks what to begin with.</summary>
    /// <param name="callback">Whether the course is ready for the next screen, and whether that is the choice of ready courses.</param>
    private IEnumerator waitCourseEdit(int course_id, Action<bool, bool> callback)
    {
        // A place that is taken, or one the manager has no info for, needs no question and goes
        // straight on.
        if (Manager.GetCourseInfo(course_id) is not { IsEmptySlot: true })
        {
            Manager.SetupCourseEditInfo(course_id);
            callback(true, false);
            yield break;
        }
        (bool is_ready, bool is_preset)? answer = null;
        var arg = new SelectDialog.Arg(
            "TEXT_ID_MY_COURSE_PRESET_COURSE_TITLE",
            "TEXT_ID_MY_COURSE_PRESET_COURSE_CONFIRM_BUTTON1",
            "TEXT_ID_MY_COURSE_PRESET_COURSE_CONFIRM_BUTTON2"
        );
        arg.OnMainButton.AddListener(() =>
        {
            Manager.SetupCourseEditInfo(course_id);
            answer = (true, true);
        });
        // An empty board has to be requested first, so the answer stays null, and the loop below
        // keeps waiting, until the result is in. A refusal ends as not ready, and the list is
        // shown anew if the place has changed.
        arg.OnSubButton.AddListener(() => Manager.RequestCreateNewCourse(course_id, 0, is_made =>
            {
                answer = (is_made, false);
                if (!is_made)
                    ShowAnewIfChanged(course_id);
            }));
        // Without a dialog nobody could ever answer, so the callback is run here to free the edit
        // buttons.
        if (SelectDialog.Instantiate(arg) is not { } dialog)
        {
            callback(false, false);
            yield break;
        }
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer(Spacer.SpacerType.Large));
        dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(TextTable.GetText("TEXT_ID_MY_COURSE_PRESET_COURSE_CONFIRM_1"))));
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer(Spacer.SpacerType.Large));
        if (m_tutorial_state == TutorialState.MyCourse)
            dialog.OnOpened.AddListener(() => changeTutorialMyCourse03(dialog));
        else if (dialog.GetButtonObject(Definitions.Button.FUNC_NO)?.GetComponentInChildren<ButtonEx>(true) is { } empty_board)
            empty_board.IsClickOnEscape = false; // an empty board is no way back: it takes the place
        while (answer is null)
        {
            // TakeBack comes last, so the key is taken just while the dialog is open and can be
            // closed by it. In the first lesson this loop does not ask for it. The answer is set
            // when the dialog has closed, not when the key is pressed.
            if (m_tutorial_state != TutorialState.MyCourse && dialog.IsAlive() && dialog.FlagOpened && App.Current.Input.TakeBack())
            {
                SoundUtility.PlayMenuSE_TAPCANCEL();
                dialog.Close(() => answer = (false, false));
            }
            yield return null;
        }
        callback(answer.Value.is_ready, answer.Value.is_preset);
    }

    // Test course

    private void onClickedButtonTestCourse(int sibling_index)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The lesson skips the choice of a lane and takes the random one; its next step waits
        // until the question is open.
        if (m_tutorial_state == TutorialState.AfterEdit)
        {
            if (openSetTestCourseCaution(sibling_index, RANDOM_LANE) is { } caution)
                caution.OnOpened.AddListener(() => changeTutorialAfterEdit03(caution));
            return;
        }
        // Declared before the call because the handler inside needs the dialog to close it. The
        // closing is handed on as on_set, so a no to the question leaves the lanes open for
        // another choice.
        SelectDialog? lanes = null;
        lanes = InstantiateChooseStartLaneDialog(
            (is_chosen, lane) =>
            {
                if (is_chosen)
                    openSetTestCourseCaution(sibling_index, lane, () => lanes.OrNull()?.Close());
            },
            null
        );
    }

    private static string getStartTestLaneTextID(int test_start_lane_no) =>
        test_start_lane_no == RANDOM_LANE
            ? "TEXT_ID_CHOOSE_START_LANE_DIALOG_LANE_RANDOM"
            : $"TEXT_ID_CHOOSE_START_LANE_DIALOG_LANE_{test_start_lane_no}";

    /// <summary>Stays open below the question that follows, for who says no to it.</summary>
    private static SelectDialog? InstantiateChooseStartLaneDialog(Action<bool, int> on_selected, RectTransform? parent)
    {
        var arg = new SelectDialog.Arg(
            TextTable.GetText("TEXT_ID_CHOOSE_START_LANE_DIALOG_TITLE"),
            button_text: null,
            "TEXT_ID_CANCEL",
            parent: parent,
            flag_button_auto_close: true
        );
        arg.OnSubButton.AddListener(() => on_selected(false, RANDOM_LANE));
        if (SelectDialog.Instantiate(arg) is not { } dialog)
            return null;
        string body = TextTable.GetText("TEXT_ID_CHOOSE_START_LANE_DIALOG_BODY");
        if (body.Length > 0)
            dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(body, flag_center: true)));
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        // Gives the rows 1, 2, 3 and then 0, so the random lane stands last.
        foreach (int lane in Enumerable.Range(1, TEST_LANES).Append(RANDOM_LANE))
        {
            var row = new ButtonLayout.Arg(
                ButtonLayout.ButtonLayoutType.Normal,
                TextTable.GetText(getStartTestLaneTextID(lane)),
                sprite_id_main: 1
            );
            row.OnExecuteMain.AddListener(() => on_selected(true, lane));
            dialog.AddPartsObj(ButtonLayout.Instantiate(row));
        }
        return dialog;
    }

    /// <summary>
    /// Returns the question so that the lesson can go on from its opening. on_set runs when the
    /// course is set, and also after a refusal if the list has to be shown anew.
    /// </summary>
    private SelectDialog? openSetTestCourseCaution(int sibling_index, int test_start_lane_no, Action? on_set = null)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        string message = TextTable.GetText(
            "TEXT_ID_MY_COURSE_TEST_COURSE_CAUTION_1_WITH_LANE",
            TextTable.GetText(getStartTestLaneTextID(test_start_lane_no))
        );
        return MenuUtility.InstantiateMessageBoxYesNo(
            message,
            yes =>
            {
                // The id is looked up at the moment of the yes, so an index that no longer fits
                // sends nothing.
                if (!yes || CourseAt(sibling_index) is not { } id)
                    return;
                Manager.RequestTestCourse(id, test_start_lane_no, is_set =>
                {
                    if (!is_set)
                    {
                        ShowAnewIfChanged(id, on_set);
                        return;
                    }
                    on_set?.Invoke();
                    Manager.SetTestCourseInfo(id);
                    // The plate is renewed before the message, and the lesson goes on when that
                    // message is closed.
                    updateTestCoursePlate(() => Finish("TEXT_ID_MY_COURSE_SET_TO_TEST_COURSE_DONE", () =>
                        {
                            if (m_tutorial_state == TutorialState.AfterEdit)
                                changeTutorialAfterEdit04();
                        }));
                });
            },
            "TEXT_ID_MY_COURSE_SET_TO_TEST_COURSE"
        );
    }

    /// <summary>After a refusal: a course that was made or deleted on another device changes the list.</summary>
    private void ShowAnewIfChanged(int id, Action? close_question = null) => Manager.WhenPlaceHasChanged(id, () =>
        {
            if (IsDestroyed)
                return;
            close_question?.Invoke();
            // Opens the same screen again with the same manager; Gather then requests the list
            // once more.
            ChangeScene(m_manager);
        });

    private void Finish(string message, Action? on_closed = null)
    {
        startCreateThumbnails();
        MenuUtility.InstantiateMessageBoxOk(message, on_closed);
    }

    private void updateTestCoursePlate(Action on_finished) =>
        Fetch(
            needs =>
            {
                // The arguments of the answer are ignored: the next step reads the course from the
                // manager and leaves the plate alone when there is none.
                needs.Answer((Action done) => Manager.RequestGetTestCourse((_, _) => done()));
                needs.Then(() =>
                {
                    if (Manager.GetTestCourseInfo() is not { } test || LastPlate(m_test_course_parent_obj_) is not { } plate)
                        return;
                    plate.SetDeleteButtonInteractable(test.EditedAt != 0);
                    RenewPlate(needs, plate, test);
                });
            },
            on_finished
        );

    private void RenewPlate(Needs needs, CoursePlate plate, CourseInfo info)
    {
        // Stopped so that the routine does not draw with the same model at the same time. It is
        // not started again here; that is left to Finish.
        m_corutine_thumbnail?.Stop();
        // Taken out of the set first, since CreateCourseThumbnail draws nothing for a plate that
        // is in it.
        m_is_course_thumbnails.Remove(plate);
        needs.Answer((Action done) => CreateCourseThumbnail(info, plate, picture =>
                {
                    // The plate can go while its picture is drawn. done is called in either case,
                    // or the waiting would not end.
                    if (!plate.IsDestroyed)
                        Rewrite(plate, info.Course, picture);
                    done();
                }));
    }

    // The team's view

    private void onClickedButtonShareCourse(int sibling_index)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The team id is read in the callback, after the user info is synchronized; an id below 1
        // means no team.
        MenuUtility.WaitSynchronizeUserInfo(m_scene_object, flag_set_dirty: false, () =>
        {
            if (IsDestroyed)
                return;
            if (UserDataHolder.UserInfo.Body.myTeamId < 1)
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_TEAM_NONE");
            else
                AskToShare(sibling_index);
        });
    }

    private void AskToShare(int sibling_index) =>
        MenuUtility.InstantiateMessageBoxYesNo(
            "TEXT_ID_MY_COURSE_SHARE_TO_TC_CONFIRM",
            yes =>
            {
                if (!yes || CourseAt(sibling_index) is not { } id)
                    return;
                Manager.RequestMyCourseSetTeamCourse(id, is_shared =>
                {
                    if (!is_shared)
                    {
                        ShowAnewIfChanged(id);
                        return;
                    }
                    Manager.SetShareCourseInfo(id);
                    updateShareCoursePlate(() => Finish("TEXT_ID_MY_COURSE_SHARE_TO_TC_DONE"));
                });
            },
            "TEXT_ID_MY_COURSE_SHARE_TO_TC_TITLE"
        );

    private void updateShareCoursePlate(Action on_finished) =>
        Fetch(
            needs =>
            {
                // Serves both sharing and deleting: with no shared course the plate is removed,
                // otherwise one is made if it is missing and then renewed.
                if (Manager.GetShareCourseInfo(false) is not { } shared)
                {
                    destroyCoursePanel(m_share_course_parent_obj_);
                    return;
                }
                if (LastPlate(m_share_course_parent_obj_) is null)
                    CreatePlate(shared);
                if (LastPlate(m_share_course_parent_obj_) is { } plate)
                    RenewPlate(needs, plate, shared);
            },
            on_finished
        );

    // Deleting

    private void onClickedButtonDelete(int sibling_index, CourseType course_type)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        (string message, string title, string done) = course_type switch
        {
            CourseType.TestCourse => (
                "TEXT_ID_MY_COURSE_DELETE_TEST_COURSE_CAUTION_1",
                "TEXT_ID_MY_COURSE_DELETE_TEST_COURSE_TITLE_1",
                "TEXT_ID_MY_COURSE_DELETE_TEST_COURSE_DONE"
            ),
            CourseType.ShareCourse => (
                "TEXT_ID_MY_COURSE_DELETE_SHARE_COURSE_CONFIRM",
                "TEXT_ID_MY_COURSE_DELETE_SHARE_COURSE_TITLE",
                "TEXT_ID_MY_COURSE_DELETE_SHARE_COURSE_DONE"
            ),
            _ => ("TEXT_ID_MY_COURSE_DELETE_CAUTION_1", "TEXT_ID_MY_COURSE_DELETE_TITLE", "TEXT_ID_MY_COURSE_DELETE_DONE"),
        };
        // Own courses need a valid place before the question is shown. The test and shared plates
        // pass 0, which is not used for them.
        if (course_type == CourseType.MyCourse && CourseAt(sibling_index) is null)
            return;
        SelectDialog? question = MenuUtility.InstantiateMessageBoxYesNo(
            message,
            yes =>
            {
                if (!yes)
                    return;
                if (course_type == CourseType.TestCourse)
                    Manager.RequestDeleteTestCourse(is_gone =>
                    {
                        if (is_gone)
                            updateTestCoursePlate(() => Finish(done));
                    });
                else if (course_type == CourseType.ShareCourse)
                    Manager.RequestMyCourseDeleteTeamCourse(is_gone =>
                    {
                        if (is_gone)
                            updateShareCoursePlate(() => Finish(done));
                    });
                else if (CourseAt(sibling_index) is { } id)
                    Manager.RequestDelete(id, (is_gone, info) =>
                    {
                        if (is_gone)
                            ShowDeleted(sibling_index, info, done);
                    });
            },
            title
        );
        if (course_type == CourseType.MyCourse) // the others are copies
            question?.WarnOfLoss();
    }

    /// <summary>
    /// The plate stays where it is and takes on the place's new info, so the sibling indexes of the
    /// plates behind it still fit the list. Without info or plate just the message is shown.
    /// </summary>
    private void ShowDeleted(int sibling_index, CourseInfo? info, string done)
    {
        if (
            info is not null
            && sibling_index < m_parent_obj.ChildCount
            && m_parent_obj.GetChild(sibling_index).GameObject.GetComponent<CoursePlate>() is { } plate
        )
        {
            plate.SetupSprite(null);
            Rewrite(plate, info.Course, picture: null);
            SetupMyCourse(plate, info);
        }
        MenuUtility.InstantiateMessageBoxOk(done);
    }
}
