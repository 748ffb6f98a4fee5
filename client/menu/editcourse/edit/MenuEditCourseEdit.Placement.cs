using System.Numerics;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

// Where the course lies on the board: moved and turned as a whole, and begun at another section.
public sealed partial class MenuEditCourseEdit
{
    private const float COURSE_ROTATE_ADD = 90;

    [SceneData]
    private GameObject m_obj_out_of_range_warning = null!;

    [SceneData]
    private GameObject m_obj_course_edit_entire_mode_panel = null!;

    [SceneData]
    private GameObject m_obj_course_edit_rotate_button = null!;

    [SceneData]
    private ButtonEx m_course_move_button = null!;

    [SceneData]
    private UIImageContainer m_course_move_btn_bg = null!;

    [SceneData]
    private TextTableText m_text_move = null!;

    [SceneData]
    private GameObject m_obj_front_controls = null!;

    [SceneData]
    private GameObject m_obj_palette = null!;
    private Action m_update_action_course_move = static () => { };
    private bool m_is_course_move_mode;
    private Vector3 m_course_pos_offset,
        m_old_pos_offset;

    /// <summary>Where the finger has pushed the course, be it over the edge: it waits there until the finger is back.</summary>
    private Vector3 m_pushed_pos_offset;
    private float m_start_section_length;
    private int m_value_start_length_difference;

    // The board's edge

    /// <summary>Whether the course reaches over the edge, and what brings it back. The scenery may be smaller than the board; then a sign
    /// says so.</summary>
    private bool checkPossibleArea(out Vector3 push)
    {
        Bounds course = m_course.GetCourseBounds();
        m_obj_out_of_range_warning.SetActive(checkPossibleBounds(out _, course, m_bg_temporary_bounds));
        ShowWalls();
        return checkPossibleBounds(out push, course, m_bg_possible_bounds);
    }

    internal static bool checkPossibleBounds(out Vector3 push, Bounds course, Bounds area)
    {
        push = new Vector3(
            Axis(course.Min.X, course.Max.X, area.Min.X, area.Max.X),
            0,
            Axis(course.Min.Z, course.Max.Z, area.Min.Z, area.Max.Z)
        );
        return push != Vector3.Zero;

        static float Axis(float low, float high, float least, float most) =>
            low < least ? least - low
            : high > most ? most - high
            : 0;
    }

    /// <summary>They would hide track that reaches over the edge, too.</summary>
    private void ShowWalls() =>
        m_course
            .GetBackGround()
            ?.GetComponent<BGObject>()
            ?.SetVisibleSpecifyObject(m_select_camera_view_mode != CameraViewMode.Top && !m_obj_out_of_range_warning.ActiveSelf);

    /// <summary>After the scenery may have changed: its own room for track counts, and seen from above it hides what would stand in the
    /// way.</summary>
    private void TakeScenery()
    {
        if (m_course.GetBackGround()?.GetComponent<BGObject>() is { } scenery)
        {
            m_bg_temporary_bounds = scenery.GetLayingBound();
            m_placement?.Surround(m_bg_temporary_bounds);
            scenery.ShowLamps(false);
        }
        m_course.SetBirdEyeCulling(m_select_camera_view_mode == CameraViewMode.Top);
        MarkPlates();
        TellChosen();
    }

    // Moving

    public void OnClickedButtonCourseMove()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (isExecuteCommand())
            return;
        bool is_on = !m_is_course_move_mode;
        changeCourseMoveMode(is_on);
        if (is_on)
        {
            if (m_select_camera_view_mode == CameraViewMode.Top)
            {
                m_prev_select_camera_view_mode = CameraViewMode.Top;
                m_edit_camera.KeepInTopView(m_course.GetCourseBounds()); // else with the first push
            }
            else
                changeCameraViewMode(CameraViewMode.Top);
        }
        else if (m_prev_select_camera_view_mode == CameraViewMode.Normal)
            changeCameraViewMode(CameraViewMode.Normal);
        m_obj_front_controls.SetActive(!is_on);
        m_obj_palette.SetActive(!is_on);
        m_obj_course_edit_entire_mode_panel.SetActive(is_on);
        m_obj_course_edit_rotate_button.SetActive(is_on);
        m_builder.AllActiveSection(is_on);
        if (!is_on)
            setCameraTargetPos();
    }

    private void changeCourseMoveMode(bool is_on)
    {
        if (!is_on)
            m_update_action_course_move = update_Default;
        m_is_course_move_mode = is_on;
        m_edit_camera.MovesWithOneFinger = !is_on; // then it moves the course
        m_course_move_btn_bg.Index = is_on ? 1 : 0;
        m_course_move_button.IsClickOnEscape = is_on;
        m_text_move.text = is_on ? "TEXT_ID_UI_MOVE_COURSE_DONE" : "TEXT_ID_UI_MOVE_COURSE";
        m_text_delete.text = is_on ? "TEXT_ID_COURSE_EDIT_DELETE_ALL_SECTION" : "TEXT_ID_COURSE_EDIT_DELETE_SECTION";
    }

    private Vector3 OffsetNow => m_builder.GetOffsetPosition() is var (x, z) ? new Vector3(x, 0, z) : default;

    private void update_Default()
    {
        if (!m_edit_input_controller.GetMoveResult().IsInput || m_is_backup_course || isExecuteCommand())
            return;
        m_update_action_course_move = update_Move;
        m_course_pos_offset = m_old_pos_offset = m_pushed_pos_offset = OffsetNow;
    }

    private void update_Move()
    {
        InputController.InputData input = m_edit_input_controller.GetMoveResult();
        if (!input.IsInput)
        {
            m_update_action_course_move = update_Default;
            DropCourse();
            return;
        }
        if (input.IsMultiInput || !input.IsMove)
            return;
        Vector2 way = m_edit_camera.OverGround(input.MoveDiff);
        m_course_pos_offset = m_pushed_pos_offset += new Vector3(way.X, 0, way.Y);
        updateChangeSection();
    }

    /// <summary>Shows the course at the new place; the record follows when the finger lets go.</summary>
    private void updateChangeSection()
    {
        updateCourseOffset(m_course_pos_offset);
        if (checkPossibleArea(out Vector3 push))
            updateCourseOffset(m_course_pos_offset += push);
        m_edit_camera.KeepInTopView(m_course.GetCourseBounds());
        setCameraTargetPos();
    }

    private void DropCourse()
    {
        updateCourseOffset(m_old_pos_offset);
        m_builder.AllActiveSection(false);
        if (!setCoursePositionAndRotation(m_course_pos_offset, heading: null, setBackupCourse))
            return;
        m_course_pos_offset = m_old_pos_offset;
        updateChangeSection();
    }

    private void updateCourseOffset(Vector3 place) => Sections.Position = place with { Y = Sections.Position.Y };

    private void updateCourseRotation(float degrees) => Sections.Rotation = Rotations.FromAngles(0, degrees, 0);

    public void OnClickedButtonCourseRotateR()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (!isExecuteCommand())
            addCourseRotate(COURSE_ROTATE_ADD);
    }

    /// <summary>It turns about its own middle. At the edge it moves away from there.</summary>
    private void addCourseRotate(float rot_y)
    {
        float now = m_builder.GetOffsetRotation(),
            wanted = (now + rot_y + 360) % 360;
        Vector3 old_place = OffsetNow,
            middle = m_course.GetCourseBounds().Center;
        updateCourseRotation(wanted);
        Vector3 place = old_place + (middle - m_course.GetCourseBounds().Center) with { Y = 0 };
        updateCourseOffset(place);
        if (checkPossibleArea(out Vector3 push))
            place += push;
        updateCourseOffset(old_place);
        updateCourseRotation(now);
        setCoursePositionAndRotation(place, wanted, () =>
        {
            checkPossibleArea(out _);
            setBackupCourse();
            m_edit_camera.KeepInTopView(m_course.GetCourseBounds());
            setCameraTargetPos();
        });
    }

    /// <returns>True: refused.</returns>
    private bool setCoursePositionAndRotation(Vector3 place, float? heading, Action callback)
    {
        if (isExecuteCommand())
            return true;
        if (heading is { } turn)
            m_builder.SetOffsetPositionAndRotation(place.X, place.Z, turn);
        else
            m_builder.SetOffsetPosition(place.X, place.Z);
        WhenBuilt(callback);
        return false;
    }

    // The start. The editor keeps its start section in front; a finished course has it at its end, so that the race begins right behind the
    // gate.

    private void setStartSectionSetting(int index)
    {
        if (
            index < 0
            || index >= Sections.ChildCount
            || Sections.GetChild(index).GameObject.GetComponentInChildren<Section>() is not { } section
            || section.GetEndPoint() is not { } end
        )
            return;
        Vector3 way = end.Position - section.GetStartPoint().Position;
        m_start_section_length = new Vector2(way.X, way.Z).Length();
        int exact = CourseBuilder.ConvertPositionCtoS(m_start_section_length),
            rounded = CourseBuilder.ConvertPositionCtoS(MathF.Round(m_start_section_length, 2));
        if (exact != rounded)
            m_value_start_length_difference = Math.Abs(exact - rounded);
    }

    /// <summary>Leaves a test transaction open; the caller ends it. Nothing happens, and nobody is called, while the editor is
    /// busy.</summary>
    private void ChangeStartSection(bool is_reverse, Action callback)
    {
        if (isExecuteCommand())
            return;
        float way = is_reverse ? -m_start_section_length : m_start_section_length;
        (float sin, float cos) = MathF.SinCos(m_builder.GetOffsetRotation() * MathF.PI / 180);
        Vector3 place = OffsetNow + new Vector3(sin, 0, cos) * way;
        m_builder.BeginTestTransaction();
        // An open course keeps its start, so it has to stay where it lies.
        if (m_course.IsCloseCourse())
        {
            m_builder.SetOffsetPosition(place.X, place.Z);
            m_builder.MoveStartTo(is_reverse ? m_builder.GetSectionCount() - 1 : 1);
        }
        WhenBuilt(callback);
    }
}
