/*
 * Saves the edited course after a change and runs the menu window with its test run, renaming and
 * course information. Saving and opening the menu both go through ChangeStartSection, which puts a
 * closed course into its finished form inside a test transaction; the result is taken there, and
 * the rollback then gives the editor its own form back. A test run first stores the state of the
 * editor in the manager, then changes the scene. Renaming ends in the same backup as a change to
 * the track.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The copy on the device after each change, and what the menu window offers: a test run, the name, and how the course stands.
public sealed partial class MenuEditCourseEdit
{
    [SceneData]
    private GameObject m_menu_window_obj = null!;

    [SceneData]
    private ButtonEx m_test_run_btn = null!;
    /// <summary>
    /// True from the start of a backup until Finish; update_Default lets no drag of the course
    /// begin meanwhile.
    /// </summary>
    private bool m_is_backup_course;

    private void setBackupCourse()
    {
        m_is_backup_course = true;
        // A course that fails the check is stored with status 0 just as it lies, without moving
        // the start. Finish then follows a frame later.
        if (m_builder.CheckValid(true) != CheckStatus.VALID)
        {
            Write(0);
            waitFrameAction(1, Finish);
            return;
        }
        ChangeStartSection(is_reverse: false, () =>
        {
            // Written before the rollback, while the start is still where a finished course has
            // it; afterwards the record would be in the editor's form again.
            Write((int)MenuEditCourseManager.CourseStatus.Completed);
            m_builder.RollbackTestTransaction();
            WhenBuilt(Finish);
        });

        void Write(int status)
        {
            Edited.status = status;
            MenuEditCourseManager.SaveBackupCourseData(Edited, m_manager.IsEmptyBoard(Edited.courseId));
        }

        void Finish()
        {
            // Move mode shows the whole course as active, and the marks have to be set again after
            // the save.
            if (m_is_course_move_mode)
                m_builder.AllActiveSection(true);
            m_is_backup_course = false;
        }
    }

    // The menu

    public void OnClickedButtonOpenMenu()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The window opens inside the callback, so while the editor is busy the tap gives its
        // sound but no menu.
        ChangeStartSection(is_reverse: false, () =>
        {
            // Validity and result are both read before the rollback, so the manager gets the
            // course in its finished form. If it is not valid, the manager's earlier result is
            // dropped and the test run button is locked.
            bool can_run = m_builder.CheckValid(true) == CheckStatus.VALID;
            if (can_run)
                m_manager.SetCompletedCourse(m_builder.GetResult()!);
            else
                m_manager.ResetCompletedCourse();
            m_test_run_btn.IsInteractable = can_run;
            m_builder.RollbackTestTransaction();
            m_menu_window_obj.SetActive(true);
        });
    }

    public void OnClickedButtonCloseMenuWindow()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        onClickedButtonCloseMenu();
    }

    /// <summary>
    /// Without a sound of its own, which the button handler above adds. Where there is no Animator,
    /// the window goes at once.
    /// </summary>
    private void onClickedButtonCloseMenu()
    {
        if (m_menu_window_obj.GetComponentInChildren<Animator>() is not { } motion)
        {
            m_menu_window_obj.SetActive(false);
            return;
        }
        motion.SetBool("FlagClose", true);
        MenuUtility.WaitAnimation(motion, "CM_Dialog_Out", 0, () =>
        {
            // The editor may have been destroyed while the closing animation ran.
            if (IsDestroyed)
                return;
            // Reset before hiding, or the window would still carry the closing flag when it is
            // next opened.
            motion.SetBool("FlagClose", false);
            m_menu_window_obj.SetActive(false);
        });
    }

    /// <summary>The player's own machines stay home: which of the ready ones runs?</summary>
    public void OnClickedButtonTestRun()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        var arg = new SelectDialog.Arg("TEXT_ID_COURSE_EDIT_TEST_RUN", button_text: null, "TEXT_ID_CANCEL", flag_button_auto_close: true);
        if (SelectDialog.Instantiate(arg) is not { } dialog)
            return;
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        dialog.AddPartsObj(
            TextLayout.Instantiate(
                new TextLayout.Arg(
                    Lines("TEXT_ID_COURSE_EDIT_TEST_RUN_CAUTION_1", "TEXT_ID_COURSE_EDIT_TEST_RUN_CAUTION_2"),
                    flag_center: true
                )
            )
        );
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer(Spacer.SpacerType.Large));
        // Without a preset list the dialog shows its texts and no machine to choose.
        foreach (Machine machine in m_manager.PresetMachineList ?? [])
        {
            var row = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Normal, machine.name, sprite_id_main: 1);
            row.OnExecuteMain.AddListener(() =>
            {
                SoundUtility.PlayMenuSE_NORMALDECIDE();
                m_manager.SelectPresetMachine = machine;
                // The scene changes only after the dialog has closed. The seen items and the bench
                // are stored before that, while the editor still has them.
                dialog.Close(() =>
                {
                    saveDisplayedSection();
                    m_manager.LeftBench = LeaveBench();
                    SetBackgroundDraw(true);
                    MenuRaceSelectManageScene.ChangeScene(
                        manager: null,
                        MenuRaceSelectManager.RaceType.CourseEditTestRun,
                        entry_info: null,
                        m_manager
                    );
                });
            });
            dialog.AddPartsObj(ButtonLayout.Instantiate(row));
        }
    }

    private Bench LeaveBench()
    {
        // Scroll positions are otherwise noted only when the tab changes, so that of the open tab
        // has to be added here.
        m_scroll_pos_list[s_tabs[(int)m_select_sectin_category]] = m_scroll_rect_section_list.NormalizedPosition.X;
        return new Bench(
            m_builder.CommandHistory!,
            m_builder.GetActiveIndex(),
            m_select_sectin_category,
            m_scroll_pos_list,
            m_select_plate,
            m_select_operation_section_mode,
            m_select_camera_view_mode,
            m_edit_camera.KeepViews(),
            WindowShape
        );
    }

    public void OnClickedButtonEditCourseName()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        AskForName(Edited.name);
    }

    /// <summary>A refused name is there to be changed.</summary>
    private void AskForName(string text) =>
        MenuUtility.OpenSceneNaming("TEXT_ID_COURSE_EDIT_COURSE_NAME", COURSE_NAME_MAX, text, name =>
            m_manager.RequestIsSuccessNgWord(name, is_allowed =>
            {
                // The refused text is offered again, and this repeats until a name is allowed.
                if (!is_allowed)
                {
                    AskForName(name);
                    return;
                }
                // The record and the label change together, and the backup after them stores the
                // new name.
                m_course_name_text.Text = Edited.name = name;
                setBackupCourse();
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_COURSE_EDIT_COURSE_NAME_CHANGED");
            })
        );

    public void OnClickedButtonMyCourseInfo()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        int used = m_use_section_info.use;
        if (MenuUtility.InstantiateMessageBoxOk(message: "", on_finished: null, "TEXT_ID_COURSE_EDIT_COURSE_INFO") is not { } box)
            return;
        Add($"<b>{TextTable.GetText("TEXT_ID_COURSE_EDIT_COURSE_NAME")}</b>");
        Add(Edited.name, is_plain: true);
        Add($"<b>{TextTable.GetText("TEXT_ID_COURSE_EDIT_NUMBER_OF_USE_SECTION")}</b>");
        // Of 12 sections in use with 3 not possessed, this shows 12 and, in brackets, 9.
        Add($"{used} ({TextTable.GetText("TEXT_ID_COURSE_EDIT_NUMBER_OF_POSSESSION")}{used - getNotPossessSectionNum()})");

        void Add(string text, bool is_plain = false)
        {
            var line = TextLayout.Instantiate(new TextLayout.Arg(text));
            // The course name is typed by the player, so the label is switched to plain and given
            // the text once more; the other lines need their bold tags read.
            if (is_plain && line?.GetComponentInChildren<Label>() is { } label)
            {
                label.IsPlain = true;
                label.Text = text;
            }
            box.AddPartsObj(line);
        }
    }
}
