/*
 * Decides whether the course on the board goes out as a finished course or as a draft, sends it,
 * and closes the editor. The leave key, and the save key unless sections are short, have
 * ChangeStartSection move the start before m_builder checks the course. The moved start stays on
 * the board while a valid course is saved or compared; for a draft RollbackTestTransaction takes
 * it back first. saveMyCourse sends the request and records what was saved, and the exit check
 * compares the board with that record before it asks or goes straight to closeEdit.
 */
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

// Saving and leaving. A finished course is sent with its start at the end; the board keeps the editor's order. What isn't finished is saved
// as a draft.
public sealed partial class MenuEditCourseEdit
{
    /// <summary>
    /// The order here is the order of the lines the player reads. A status without an entry adds no
    /// line, though the course still counts as not valid.
    /// </summary>
    private static readonly (CheckStatus status, string cause)[] s_causes =
    [
        (CheckStatus.SECTION_CROSS, "TEXT_ID_COURSE_EDIT_SAVE_ERROR_CAUSE_1"),
        (CheckStatus.IMPOSSIBLE_TO_RUN, "TEXT_ID_COURSE_EDIT_SAVE_ERROR_CAUSE_3"),
        (CheckStatus.NO_BGOBJECT, "TEXT_ID_COURSE_EDIT_SAVE_ERROR_CAUSE_4"),
        (CheckStatus.AREA_OVER, "TEXT_ID_COURSE_EDIT_SAVE_ERROR_CAUSE_5"),
        (CheckStatus.ASYNC_COURSE, "TEXT_ID_COURSE_EDIT_SAVE_ERROR_CAUSE_6"),
        (CheckStatus.NOT_CIRCUIT, "TEXT_ID_COURSE_EDIT_SAVE_ERROR_CAUSE_7"),
    ];

    [SceneData]
    private ButtonEx m_front_save_button = null!;

    [SceneData]
    private ButtonEx m_front_end_edit_button = null!;

    /// <summary>The course uses more of a section than the player has.</summary>
    private bool IsShort => m_plate_section_list.Exists(static plate => plate.HasCount < plate.UseCount);

    private static string Lines(params IEnumerable<string> ids) => string.Join('\n', ids.Select(static id => TextTable.GetText(id)));

    /// <summary>
    /// The status is a set of flags, so several causes can show at once: SECTION_CROSS together
    /// with NOT_CIRCUIT gives the text of CAUSE_1, a line break, then that of CAUSE_7. With no
    /// match the result is empty.
    /// </summary>
    internal static string CausesOf(CheckStatus status) =>
        Lines([.. s_causes.Where(one => (status & one.status) != 0).Select(static one => one.cause)]);

    // Saving

    private void onClickedButtonSave()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // A command still running on the board would change the course under the check, so the tap
        // ends here after its sound.
        if (isExecuteCommand())
            return;
        // With sections missing a finished save is ruled out before the builder is asked, so only
        // the draft or the shop is offered.
        if (IsShort)
            setSaveDialog();
        else
            checkBeforeSaving();
    }

    /// <summary>A draft, or off to the shop.</summary>
    private void setSaveDialog()
    {
        var arg = new SelectDialog.Arg(
            "TEXT_ID_COURSE_EDIT_SAVE",
            "TEXT_ID_COURSE_EDIT_TEMP_SAVE_BUTTON",
            "TEXT_ID_CANCEL",
            flag_button_auto_close: true
        );
        arg.OnMainButton.AddListener(() =>
            saveMyCourse(
                is_temporary: true,
                TextTable.GetText("TEXT_ID_COURSE_EDIT_TEMP_SAVE_DONE"),
                callback_save_finish: null,
                callback_box_ok_finish: null
            )
        );
        if (SelectDialog.Instantiate(arg) is not { } dialog)
            return;
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer(Spacer.SpacerType.Large));
        dialog.AddPartsObj(
            TextLayout.Instantiate(
                new TextLayout.Arg(
                    Lines("TEXT_ID_COURSE_EDIT_SAVE_CAUTION_1", "TEXT_ID_COURSE_EDIT_SAVE_CAUTION_2", "TEXT_ID_COURSE_EDIT_SAVE_CAUTION_6")
                )
            )
        );
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer(Spacer.SpacerType.Large));
        var shop = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Large, "TEXT_ID_COURSE_EDIT_SAVE_BUTTON");
        shop.OnExecuteMain.AddListener(() =>
        {
            SoundUtility.PlayMenuSE_NORMALDECIDE();
            // The purchase is handed to Close rather than called here, so this dialog is on its
            // way out before the shop is opened.
            dialog.Close(onClickedButtonPurchase);
        });
        dialog.AddPartsObj(ButtonLayout.Instantiate(shop));
    }

    /// <summary>
    /// Works on the result of ChangeStartSection, so everything that needs the moved start sits in
    /// the callback. It doesn't look at IsShort; the save key does that beforehand, while the
    /// lesson comes here directly.
    /// </summary>
    private void checkBeforeSaving() => ChangeStartSection(is_reverse: false, () =>
        {
            CheckStatus status = m_builder.CheckValid(true);
            if (status == CheckStatus.VALID)
            {
                saveMyCourse(
                    is_temporary: false,
                    TextTable.GetText("TEXT_ID_COURSE_EDIT_NORMAL_SAVE_DONE"),
                    _ =>
                    {
                        // The rollback waits for the answer to the request, because the finished
                        // course has to keep its moved start until it has been sent. It runs after
                        // a failed save too, so the editor's order comes back either way.
                        m_builder.RollbackTestTransaction();
                        if (!m_is_tutorial)
                            return;
                        // The lesson leaves by the normal exit check, but only once the rollback
                        // has been rebuilt, since that check moves the start again.
                        WhenBuilt(checkCourseEditExit);
                        GameData.UserDataHolder.UserInfo.SetDirty();
                    },
                    callback_box_ok_finish: null
                );
                return;
            }
            // The text is put together while the status is at hand and is shown only after the
            // draft has been saved.
            string text = string.Join(
                '\n',
                TextTable.GetText("TEXT_ID_COURSE_EDIT_SAVE_CAUTION_ERROR"),
                CausesOf(status),
                TextTable.GetText("TEXT_ID_COURSE_EDIT_SAVE_CAUTION_2")
            );
            // A draft keeps the editor's order, so here the rollback comes before the save, and
            // WhenBuilt holds the save until the board has been rebuilt.
            m_builder.RollbackTestTransaction();
            WhenBuilt(() => saveMyCourse(is_temporary: true, text, callback_save_finish: null, m_is_tutorial ? closeEdit : null));
        });

    /// <summary>
    /// Shared by drafts and finished courses. callback_box_ok_finish runs only after a successful
    /// save, while callback_save_finish runs after a failed one as well and doesn't wait for the
    /// message box to be closed.
    /// </summary>
    private void saveMyCourse(bool is_temporary, string text, Action<bool>? callback_save_finish, Action? callback_box_ok_finish) =>
        m_manager.RequestSave(Edited.courseId, is_temporary, is_saved =>
        {
            if (is_saved)
            {
                // Recorded before callback_save_finish can roll the start back, so the record of a
                // finished course holds the moved start, the same state in which the exit check
                // compares it.
                m_manager.SetEndBackupCourseData(Edited, is_temporary, is_restart: false);
                MenuEditCourseManager.ClearBackupCourse();
                // The lesson shows no message box, so what would follow its OK key is run at once.
                if (m_is_tutorial)
                    callback_box_ok_finish?.Invoke();
                else
                    MenuUtility.InstantiateMessageBoxOk(text, callback_box_ok_finish, flag_message_center: !is_temporary);
            }
            callback_save_finish?.Invoke(is_saved);
        });

    // Leaving

    private void onClickedButtonEndEdit()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        checkCourseEditExit();
    }

    /// <summary>Asks only when something would be lost.</summary>
    private void checkCourseEditExit()
    {
        // Either reason is enough for a draft: missing sections here, or a failed check below. A
        // course that passes the check but uses 5 of a section where the player has 4 is still a
        // draft.
        bool is_temporary = IsShort;
        ChangeStartSection(is_reverse: false, () =>
        {
            if (m_builder.CheckValid(true) != CheckStatus.VALID)
                is_temporary = true;
            if (!is_temporary)
            {
                // Asked with the start still moved, to match the record of a finished save; the
                // draft branch below compares in the editor's order.
                Ask();
                return;
            }
            m_builder.RollbackTestTransaction();
            WhenBuilt(Ask);
        });

        void Ask()
        {
            if (m_manager.IsChangedEndBackupCourseData(Edited, is_temporary, m_value_start_length_difference))
                OpenSaveDialogBeforeExit(is_temporary, m_builder.RollbackTestTransaction);
            else
                closeEdit();
        }
    }

    private void OpenSaveDialogBeforeExit(bool is_temporary, Action callback)
    {
        string done = is_temporary ? "TEXT_ID_COURSE_EDIT_TEMP_SAVE_DONE" : "TEXT_ID_COURSE_EDIT_NORMAL_SAVE_DONE";
        MenuUtility
            .InstantiateMessageBox(
                "TEXT_ID_COURSE_EDIT_QUIT",
                is_temporary ? "TEXT_ID_COURSE_EDIT_QUIT_CAUTION_TEMP" : "TEXT_ID_COURSE_EDIT_QUIT_CAUTION_STD",
                flag_message_center: true,
                is_temporary ? "TEXT_ID_COURSE_EDIT_QUIT_BUTTON_2" : "TEXT_ID_COURSE_EDIT_QUIT_BUTTON_1",
                () =>
                    saveMyCourse(
                        is_temporary,
                        done,
                        _ =>
                        {
                            // A draft was rolled back before the question was asked, so only a
                            // finished course still has its start to put back.
                            if (!is_temporary)
                                callback();
                        },
                        closeEdit
                    ),
                "TEXT_ID_COURSE_EDIT_QUIT_BUTTON_3",
                () =>
                {
                    callback();
                    MenuUtility
                        .InstantiateMessageBox(
                            "TEXT_ID_COURSE_EDIT_QUIT",
                            "TEXT_ID_COURSE_EDIT_QUIT_CAUTION_1",
                            flag_message_center: true,
                            "TEXT_ID_COURSE_EDIT_QUIT_BUTTON_3",
                            closeEdit,
                            "TEXT_ID_CANCEL",
                            on_sub: null
                        )
                        ?.WarnOfLoss();
                }
            )
            ?.TakeReturn();
    }

    private void closeEdit()
    {
        MenuEditCourseManager.ClearBackupCourse();
        saveDisplayedSection();
        // The scene changes only from this callback, so the board has been given back before the
        // course list takes over.
        m_manager.GiveBackEmptyBoard(Edited.courseId, () =>
        {
            SetBackgroundDraw(true);
            m_manager.SetupCourseEditInfo(Edited.courseId);
            MenuEditCourseTopList.ChangeScene(m_manager);
        });
    }
}
