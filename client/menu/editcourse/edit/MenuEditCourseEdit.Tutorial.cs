/*
 * Runs the lesson as a chain of steps held in m_update_action_tutorial, which updateTutorial
 * invokes on each call. A step either polls for something the player does or opens a talk, and a
 * talk empties the field until its closing callback sets the next step or points at the next thing
 * to touch. Waits go through delayAction, and a full-screen cover keeps touches off while a
 * section is laid or a pause runs. After the gestures the save key gets a mere show of saving, and
 * the leave key then starts the real save through checkBeforeSaving.
 */
using System.Numerics;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

// The first lesson in the editor: sections are handed over, three of them are laid, the board is turned, and the course is left. Each step
// waits for the player or for a talk to end, and names the next one.
public sealed partial class MenuEditCourseEdit
{
    /// <summary>
    /// The values index s_talk_heights, so both must keep the same order: Center takes 560,
    /// BetweenCenterAndBottom 470 and Bottom 0.
    /// </summary>
    private enum TutorialTalkPosition
    {
        Center,
        BetweenCenterAndBottom,
        Bottom,
    }

    /// <summary>
    /// One bit for each gesture, so AllFinish is 1 + 2 + 4 = 7 and is reached in whatever order
    /// they are done. The bits aren't the indices of the check marks, which Count is given
    /// separately.
    /// </summary>
    [Flags]
    private enum TutorialCameraOperationStatus
    {
        None,
        RotationFinish = 1,
        MoveFinish = 2,
        ZoomFinish = 4,
        AllFinish = 7,
    }

    /// <summary>
    /// Talk appends the page number, so first 1 and last 3 give the pages 1, 2 and 3, and an equal
    /// first and last give a single page.
    /// </summary>
    private const string LAYING = "TEXT_ID_TUTORIAL_4006300_";
    private const int STRAIGHT = 30110100,
        WAVE = 30110300,
        CORNER = 30160100,
        CHANGER = 30140100;
    /// <summary>
    /// The arrow values are styles for PointAt; the tab values are indices into
    /// m_section_group_select and must match the category that LetOpenTab is told to wait for.
    /// </summary>
    private const int ARROW_TO_PLATE = 2,
        ARROW_TO_KEY = 1,
        TAB_CORNER = 1,
        TAB_CHANGER = 3;
    private const float ADD_SECTION_TALK_DELAY = 0.8f,
        GIFT_DELAY = 1.5f,
        GESTURES_DELAY = 1.5f,
        SAVE_DELAY = 2;
    /// <summary>
    /// Sums of input differences over many updates, not the size of one gesture. A sum has to go
    /// past its threshold; reaching it exactly isn't enough.
    /// </summary>
    private const float MOVE_THRESHOLD = 750,
        ROTATION_THRESHOLD = 600,
        ZOOM_THRESHOLD = 4500;
    /// <summary>
    /// Section ids and the counts shown in the gift dialog. The counts on the plates come from the
    /// plates themselves, so a change here alters only what the dialog says.
    /// </summary>
    private static readonly Dictionary<int, int> s_gifts = new()
    {
        [STRAIGHT] = 4,
        [WAVE] = 2,
        [CORNER] = 8,
        [CHANGER] = 2,
    };
    private static readonly float[] s_talk_heights = [560, 470, 0];
    private static readonly Vector3 s_cursor_place = new(0, -200, 0);

    [SceneData]
    private RectTransform m_rect_transform_tutorial_talk_root = null!;

    [SceneData]
    private RectTransform m_rect_transform_straight_section_arrow_root = null!;

    [SceneData]
    private GameObject[] m_image_tutorial_camera_operation_check_mark_list = [];

    [SceneData]
    private ButtonEx m_close_manual_button = null!;
    private RaceTutorialTalk? m_tutorial_talk;
    private RaceTutorialCursor? m_tutorial_cursor;
    private PartialTouchCover? m_tutorial_cover;
    /// <summary>
    /// The current step, or null while a talk, a dialog or a delay has the lesson in hand. A step
    /// that is done must replace or clear it, or it runs again on the next update.
    /// </summary>
    private Action? m_update_action_tutorial;
    private bool m_is_tutorial,
        m_is_only_looked_at;
    private TutorialCameraOperationStatus m_tutorial_camera_operation_status;
    private float m_value_move,
        m_value_rotation,
        m_value_zoom;

    private void setupTutorial() => m_update_action_tutorial = updateTutorialStart;

    private void updateTutorial() => m_update_action_tutorial?.Invoke();

    /// <summary>
    /// The field holds one cover, so each call needs a DestroyTutorialCover before the next;
    /// otherwise the earlier cover could no longer be reached.
    /// </summary>
    private void CoverForLesson() => m_tutorial_cover = PartialTouchCover.Instantiate(new PartialTouchCover.ArgsForFullScreen());

    private void DestroyTutorialCover()
    {
        Destroy(m_tutorial_cover.OrNull()?.GameObject);
        m_tutorial_cover = null;
    }

    /// <summary>Nothing goes on until the talk has ended.</summary>
    private void Talk(TutorialTalkPosition position, int speaker, int first, int last, Action on_closed) =>
        Talk(position, speaker, [.. Enumerable.Range(first, last - first + 1).Select(static page => LAYING + page)], on_closed);

    private void Talk(TutorialTalkPosition position, int speaker, List<string> pages, Action on_closed)
    {
        // Cleared even when a talk is already open, so the step that called can't run again in the
        // meantime.
        m_update_action_tutorial = null;
        if (m_tutorial_talk != null)
            return;
        m_tutorial_talk = RaceTutorialTalk.Instantiate(
            new RaceTutorialTalk.Args
            {
                Message = new TutorialMessage { IllustIndex = (short)speaker, MessageList = pages },
                Parent = m_rect_transform_tutorial_talk_root,
                OnClosed = () =>
                {
                    // Emptied before on_closed runs, because on_closed often opens the next talk,
                    // and that one would be turned away while the field is still set.
                    m_tutorial_talk = null;
                    on_closed();
                },
            }
        );
        // Only the height changes; the horizontal place stays as it was instantiated.
        if (m_tutorial_talk?.RectTransform is { } place)
            place.AnchoredPosition = place.AnchoredPosition with { Y = s_talk_heights[(int)position] };
    }

    private static void PointAt(GameObject? target, int style) =>
        MenuTutorialManager.InstantiateViewArrowObject(target, style, Definitions.Tutorial.ARROW_TYPE_FORCE_INDUCTION);

    // The gift

    private void updateTutorialStart()
    {
        // The camera stays locked through the laying steps and is let go only for the gestures.
        m_edit_camera.IsCourseEditInputDisable = true;
        m_close_manual_button.GameObject.SetActive(false);
        Talk(
            TutorialTalkPosition.Center,
            0,
            ["TEXT_ID_TUTORIAL_4006100_12", "TEXT_ID_TUTORIAL_4006100_13", "TEXT_ID_TUTORIAL_4006200_1"],
            () => m_update_action_tutorial = updateTutorialCourseItemPresent
        );
    }

    private void updateTutorialCourseItemPresent()
    {
        var arg = new SelectDialog.Arg(
            "TEXT_ID_UI_TITLE_TRACK_GIFT",
            "TEXT_ID_OK",
            sub_button_text: "",
            flag_button_se: false,
            flag_button_auto_close: true
        );
        arg.OnMainButton.AddListener(() =>
        {
            // Keeps touches off for the 1.5 seconds until the counts appear;
            // updateTutorialSelectSection takes the cover away.
            CoverForLesson();
            delayAction(GIFT_DELAY, () =>
            {
                foreach (MenuEditCourseEditPlateSection plate in m_plate_section_list)
                {
                    // Until now the plates showed a fake count. The flag goes off first, so that
                    // SetCount already works with the real one.
                    plate.IsHasCountFake = false;
                    plate.SetCount(plate.UseCount, plate.HasCount);
                }
                m_update_action_tutorial = updateTutorialSelectSection;
            });
        });
        // The step is still set here, so without a dialog the next update tries again. It is
        // cleared only at the end, once the dialog stands, which keeps a second one from opening.
        if (SelectDialog.Instantiate(arg) is not { } dialog)
            return;
        dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_COURSE_EDIT_TUTORIAL_DIALOG", flag_center: true)));
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer(Spacer.SpacerType.Large));
        dialog.AddPartsObj(
            TypePlate.Instantiate(
                new TypePlate.Arg
                {
                    InfoList =
                    [
                        .. s_gifts.Select(static gift => new TypePlate.IconInfo(
                            instance_id: 0,
                            gift.Key,
                            1,
                            pit: -1,
                            upgrade: 0,
                            flag_check: false,
                            flag_non_active: false,
                            MenuUtility.CountText(gift.Value),
                            awakened_rank: 0,
                            IconParts.BanType.Invalid
                        )),
                    ],
                    FlagCenter = true,
                    OnClickIcon = static (item_id, rarity, _) =>
                        MenuUtility.OnHoldIconDefault(new MenuUtility.ItemInfo((int)item_id, rarity, flag_check: false)),
                }
            )
        );
        m_update_action_tutorial = null;
    }

    // Three sections

    private void updateTutorialSelectSection()
    {
        DestroyTutorialCover();
        adjustPlateSectionListHolizontalNormalizePosition(STRAIGHT, 0);
        // Read from the outside in: pages 1 to 3, the straight section is laid, pages 4 and 5 with
        // a cursor over the board, then the corner tab.
        Talk(TutorialTalkPosition.BetweenCenterAndBottom, 1, 1, 3, () => LetLay(STRAIGHT, 0, () =>
            {
                // Makes the last section on the board the active one: with five sections this is
                // index 4.
                m_builder.SetActiveIndex(m_builder.GetSectionCount() - 1);
                m_tutorial_cursor = RaceTutorialCursor.Instantiate(RaceTutorialCursor.CursorType.Down);
                // The parent comes first, since s_cursor_place is measured from it.
                m_tutorial_cursor?.Transform.SetParent(m_rect_transform_straight_section_arrow_root, keepWorldPlacement: false);
                if (m_tutorial_cursor != null)
                    m_tutorial_cursor.Transform.LocalPosition = s_cursor_place;
                Talk(TutorialTalkPosition.BetweenCenterAndBottom, 2, 4, 5, () =>
                {
                    Destroy(m_tutorial_cursor.OrNull()?.GameObject);
                    LetOpenTab(TAB_CORNER, SectinCategory.Corner, updateTutorialAddCornerSection);
                });
            }));
    }

    private void LetOpenTab(int tab, SectinCategory category, Action next)
    {
        PointAt(m_section_group_select[tab].Transform.Parent?.GameObject, ARROW_TO_PLATE);
        // Polls the chosen category rather than the tap, so a tab that is already open leads on at
        // the next update. The callback has to replace this step; both callers do so by opening a
        // talk.
        m_update_action_tutorial = () =>
        {
            if (m_select_sectin_category != category)
                return;
            MenuTutorialManager.DestoryArrow();
            next();
        };
    }

    private void updateTutorialAddCornerSection()
    {
        adjustPlateSectionListHolizontalNormalizePosition(CORNER, 1);
        Talk(TutorialTalkPosition.BetweenCenterAndBottom, speaker: 0, 6, 8, () =>
            LetLay(CORNER, 1, () =>
                Talk(TutorialTalkPosition.BetweenCenterAndBottom, 1, 9, 9, () =>
                    LetOpenTab(TAB_CHANGER, SectinCategory.Changer, updateTutorialAddChangerSection)
                )
            )
        );
    }

    private void updateTutorialAddChangerSection()
    {
        adjustPlateSectionListHolizontalNormalizePosition(CHANGER, 0);
        Talk(TutorialTalkPosition.BetweenCenterAndBottom, 2, 10, 13, () =>
            LetLay(CHANGER, 0, () =>
                Talk(TutorialTalkPosition.BetweenCenterAndBottom, 1, 14, 14, () =>
                    m_update_action_tutorial = updateTutorialCameraOperationPanel
                )
            )
        );
    }

    /// <summary>Only this plate can be touched; while the section is being laid, nothing can.</summary>
    private void LetLay(int section_id, int direction, Action next)
    {
        PointAt(FindPlate(section_id, direction)?.GameObject, ARROW_TO_PLATE);
        // Tells the time before the laying from the time after it, as isExecuteCommand is false in
        // both. The captured flag belongs to this one call, so each section starts afresh.
        bool has_begun = false;
        m_update_action_tutorial = () =>
        {
            if (isExecuteCommand())
            {
                if (has_begun)
                    return;
                has_begun = true;
                // Set once, at the first update that sees the command running, and kept through
                // the 0.8 seconds after it ends, so nothing can be touched before the next talk.
                CoverForLesson();
            }
            else if (has_begun)
            {
                MenuTutorialManager.DestoryArrow();
                // Cleared before the delay starts, or every update during it would start another
                // one.
                m_update_action_tutorial = null;
                delayAction(ADD_SECTION_TALK_DELAY, () =>
                {
                    DestroyTutorialCover();
                    next();
                });
            }
        };
    }

    // Looking round

    private void updateTutorialCameraOperationPanel()
    {
        ShowManual();
        // The keys are blocked before the talk, and the callback then frees the manual's close key
        // again, the one way to skip the gestures.
        BlockKeys();
        Talk(TutorialTalkPosition.Bottom, 2, 15, 16, () =>
        {
            m_edit_camera.IsCourseEditInputDisable = false;
            // whoever can't or won't goes on without
            m_close_manual_button.GameObject.SetActive(m_close_manual_button.IsInteractable = true);
            m_update_action_tutorial = updateTutorialCameraOperationCheckMark;
        });
    }

    /// <summary>From now on the lesson leaves the course as it is.</summary>
    private void BlockKeys()
    {
        m_is_only_looked_at = true;
        // Hidden keys are included, so one that is shown later is blocked too. EndGestures frees
        // the three keys the rest of the lesson needs.
        foreach (ButtonEx key in m_rect_trans_edit_ui_base.GetComponentsInChildren<ButtonEx>(includeInactive: true))
            key.IsInteractable = false;
        m_scroll_rect_section_list.IsHorizontal = false;
    }

    private void updateTutorialCameraOperationCheckMark()
    {
        // Closing the manual counts as giving up the gestures, so the lesson goes on with whatever
        // has been done so far.
        if (m_tutorial_camera_operation_status == TutorialCameraOperationStatus.AllFinish || !m_obj_manual.ActiveSelf)
        {
            m_update_action_tutorial = null;
            delayAction(GESTURES_DELAY, EndGestures);
            return;
        }
        InputController.InputData input = m_edit_input_controller.GetConvertMoveResult();
        if (!input.IsInput)
            return;
        // Moving with several fingers counts as a move, with a single one as a rotation, never
        // both in one update. Zoom is tested apart and can count alongside either.
        if (input is { IsMove: true, IsMultiInput: true })
            Count(ref m_value_move, input.MoveDiff.Length(), MOVE_THRESHOLD, TutorialCameraOperationStatus.MoveFinish, 1);
        else if (input.IsMove)
            Count(ref m_value_rotation, input.MoveDiff.Length(), ROTATION_THRESHOLD, TutorialCameraOperationStatus.RotationFinish, mark: 0);
        if (input.IsZoom)
            Count(ref m_value_zoom, Math.Abs(input.ZoomDiff), ZOOM_THRESHOLD, TutorialCameraOperationStatus.ZoomFinish, 2);
    }

    private void Count(ref float value, float add, float threshold, TutorialCameraOperationStatus status, int mark)
    {
        // A finished gesture stops here before anything is added, so its sound and mark come once.
        // For rotation, 580 + 20 = 600 still returns; the next bit of movement finishes it.
        if ((m_tutorial_camera_operation_status & status) != 0 || (value += add) <= threshold)
            return;
        m_tutorial_camera_operation_status |= status;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        m_image_tutorial_camera_operation_check_mark_list[mark].SetActive(true);
    }

    private void EndGestures()
    {
        // The remembered state goes false as well, or the end of a warning or of the mode panel
        // would bring the manual back.
        m_obj_manual.SetActive(m_is_active_before_change_camera_manual = false);
        m_edit_camera.IsCourseEditInputDisable = true;
        m_change_view_mode_button.IsInteractable = m_front_save_button.IsInteractable = m_front_end_edit_button.IsInteractable = true;
        // With all three gestures done the talk runs over pages 17 and 18; otherwise page 17 is
        // left out and only 18 is shown.
        int praise_or_next = m_tutorial_camera_operation_status == TutorialCameraOperationStatus.AllFinish ? 17 : 18;
        Talk(TutorialTalkPosition.Center, speaker: 0, praise_or_next, 18, () =>
        {
            PointAt(m_change_view_mode_button.GameObject, ARROW_TO_KEY);
            m_update_action_tutorial = updateTutorialCameraOperationTopView;
        });
    }

    // Saving is only shown; the real save follows on the way out

    private void updateTutorialCameraOperationTopView()
    {
        // Waits until the player has switched to the view from above; the talk opened below then
        // clears this step, so the handler is set once.
        if (m_select_camera_view_mode != CameraViewMode.Top)
            return;
        m_front_save_button.Clicked.SetListener(() =>
        {
            SoundUtility.PlayMenuSE_NORMALDECIDE();
            updateTutorialSave();
        });
        Talk(TutorialTalkPosition.Bottom, speaker: 0, 19, 24, () => PointAt(m_front_save_button.GameObject, ARROW_TO_KEY));
    }

    /// <summary>
    /// Sends nothing: two seconds under a cover stand for the saving, then the usual message
    /// appears, and its OK key leads on.
    /// </summary>
    private void updateTutorialSave()
    {
        MenuTutorialManager.DestoryArrow();
        CoverForLesson();
        delayAction(SAVE_DELAY, () =>
        {
            DestroyTutorialCover();
            MenuUtility.InstantiateMessageBoxOk(
                "TEXT_ID_COURSE_EDIT_NORMAL_SAVE_DONE",
                updateTutorialCloseEditButton,
                flag_message_center: true
            );
        });
    }

    private void updateTutorialCloseEditButton()
    {
        m_front_end_edit_button.Clicked.SetListener(() =>
        {
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
            // The name is set before the save starts, so that the course already carries it when
            // it is sent. After a valid save the exit check follows by itself, and a course that
            // fails the check is saved as a draft and closed.
            Edited.name = TextTable.GetText("TEXT_ID_UI_FIRST_COURSE");
            checkBeforeSaving();
        });
        Talk(TutorialTalkPosition.Center, speaker: 0, 25, 26, () => PointAt(m_front_end_edit_button.GameObject, ARROW_TO_KEY));
    }
}
