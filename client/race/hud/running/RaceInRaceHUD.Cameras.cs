/*
 * Handles the choice of camera during the race. A key leads to one of the OnChange methods, which
 * mark the chosen key, keep the choice in m_camera_type and tell the RaceManager what to film. The
 * automatic camera follows the own machine or the leader, the target camera a remembered lane, and
 * the view from above gets lane marks. Goals and retirements reach this code through LeaveTarget
 * and ChaseTop, so that it turns to machines still running. Lane numbers count from 1, while
 * indexes such as m_target_lane_index count from 0.
 */
namespace Tavrin.Client.Race;

/// <summary>The three camera keys: by itself, behind one machine, over everything.</summary>
public sealed partial class RaceInRaceHUD
{
    /// <summary>
    /// The values are indexes into m_camera_image_list and m_camera_selected_list, so their order
    /// must match those lists.
    /// </summary>
    private enum CameraType : short
    {
        TYPE_AUTO,
        TYPE_TARGET,
        TYPE_BIRDEYE,
    }

    private const int LANES = 5;

    [SceneData]
    private UIImageContainer[] m_camera_image_list = [];

    [SceneData]
    private GameObject[] m_camera_selected_list = [];

    [SceneData]
    private UIImageContainer m_auto_camera_image = null!,
        m_auto_laneno_image = null!,
        m_target_laneno_image = null!;

    [SceneData]
    private GameObject m_auto_1st_text = null!;

    [SceneData]
    private RectTransform m_camera_switch_button_base = null!;

    [SceneData]
    private Chase2DComponent[] m_lane_marks = [];

    private CameraType m_camera_type;
    private int m_target_lane_index;

    /// <summary>The automatic camera follows whoever leads.</summary>
    private bool m_auto_chase_top;

    /// <summary>It doesn't look elsewhere for the moment.</summary>
    private bool m_chase_lock;

    /// <summary>They stand side by side, from the one that has a name.</summary>
    private void ConnectCameraButtons()
    {
        Transform row = m_camera_switch_button_base.Parent!;
        int first = m_camera_switch_button_base.SiblingIndex;
        // Three neighbours are needed: with the first at index 2 they are 2, 3 and 4, so a row of
        // 4 children is too short and nothing is connected.
        if (row.ChildCount <= first + 2)
            return;
        Action[] actions = [OnChangeAutoCamera, OnChangeTargetCamera, OnChangeBirdEyeCamera];
        for (int i = 0; i < actions.Length; i++)
        {
            // Read here and not in the lambda, which runs after the loop, when i is already 3 and
            // past the end of the array.
            Action change = actions[i];
            row.GetChild(first + i)
                .GameObject.GetComponent<Button>()
                ?.Clicked.SetListener(() =>
                {
                    change();
                    // During a skip the OnChange methods return without doing anything, so there
                    // is no choice to show either.
                    if (!m_is_execute_skip)
                        Manager?.GetComponent<CameraController>()?.ShowChosen();
                });
        }
    }

    private void ShowCameraType(CameraType type, bool is_selected)
    {
        // A list from the scene may be shorter than the enum, or empty; a key without a picture is
        // passed over.
        if ((int)type < m_camera_image_list.Length)
            m_camera_image_list[(int)type].Index = is_selected ? 1 : 0;
        if ((int)type < m_camera_selected_list.Length)
            m_camera_selected_list[(int)type].SetActive(is_selected);
    }

    private void ChangeActivateCameraButton(CameraType type)
    {
        ShowCameraType(m_camera_type, is_selected: false);
        m_camera_type = type;
        ShowCameraType(type, is_selected: true);
        // A choice by hand ends the hold on a crash at once, without waiting for WaitRetirement.
        m_chase_lock = false;
    }

    private void ShowAutoCamera()
    {
        m_auto_camera_image.Index = m_auto_chase_top ? 1 : 0;
        m_auto_1st_text.SetActive(m_auto_chase_top);
        m_auto_laneno_image.GameObject.SetActive(!m_auto_chase_top);
    }

    private void ShowTargetLane()
    {
        m_target_laneno_image.Index = m_target_lane_index;
        // Without an own lane the number is 0, which would give picture -1.
        if (m_own_lane_no > 0)
            m_auto_laneno_image.Index = m_own_lane_no - 1;
    }

    /// <summary>
    /// The own lane is taken only while it is alive, otherwise the leader. The leader comes as an
    /// index, so 2 becomes lane 3.
    /// </summary>
    private void AimAutoCamera(bool follows_own) =>
        Manager?.ChangeTargetCamera(follows_own && IsAliveLane(m_own_lane_no) ? m_own_lane_no : GetTopRunLaneIndex() + 1);

    /// <summary>
    /// Only sets the mode and asks for a refresh; the camera isn't aimed here.
    /// </summary>
    private void ChaseTop()
    {
        m_auto_chase_top = true;
        ShowAutoCamera();
        m_is_dirty = true;
    }

    public void OnChangeAutoCamera()
    {
        if (m_is_execute_skip)
            return;
        // The first press returns to the automatic camera in the mode it had; a further press
        // swaps between own machine and leader, as long as the own one is alive.
        if (m_camera_type != CameraType.TYPE_AUTO)
            ChangeActivateCameraButton(CameraType.TYPE_AUTO);
        else if (IsAliveLane(m_own_lane_no))
        {
            m_auto_chase_top = !m_auto_chase_top;
            ShowAutoCamera();
        }
        AimAutoCamera(follows_own: m_args.IsTimeAttack || !m_auto_chase_top);
        m_is_dirty = true;
    }

    public void OnChangeTargetCamera()
    {
        if (m_is_execute_skip)
            return;
        // Coming from another camera, the remembered lane is kept if it is alive; a press while
        // the target camera is on moves to the next lane.
        if (m_camera_type == CameraType.TYPE_TARGET || !IsAliveLane(m_target_lane_index + 1))
            MoveTarget();
        if (m_camera_type != CameraType.TYPE_TARGET)
            ChangeActivateCameraButton(CameraType.TYPE_TARGET);
        Manager?.ChangeTargetChaseCamera(m_target_lane_index + 1);
    }

    public void OnChangeBirdEyeCamera()
    {
        if (m_is_execute_skip || m_camera_type == CameraType.TYPE_BIRDEYE)
            return;
        ChangeActivateCameraButton(CameraType.TYPE_BIRDEYE);
        Manager?.ChangeBirdEyeCamera();
    }

    /// <summary>From above only colours would tell the rivals apart: each has the number of its lane beside it.</summary>
    private void ShowLaneMarks()
    {
        RaceManager? manager = m_camera_type == CameraType.TYPE_BIRDEYE ? Manager : null;
        // With another camera chosen manager is null and this is false, so the loop takes the
        // target from all marks. A true value also proves that manager isn't null, which the loop
        // relies on.
        bool is_above = manager?.GetComponent<CameraController>() is { IsAbove: true };
        for (int i = 0; i < m_lane_marks.Length; i++)
        {
            Chase2DComponent mark = m_lane_marks[i];
            mark.ChaseTarget = is_above && i + 1 != m_own_lane_no ? manager!.GetMachineObject(i + 1).OrNull()?.Transform : null;
            // A machine that is no longer active in the scene loses its mark too.
            mark.GameObject.SetActive(mark.ChaseTarget is { GameObject.ActiveInHierarchy: true });
        }
    }

    /// <summary>The watched machine runs no more.</summary>
    private void LeaveTarget(int lane_no)
    {
        if (lane_no != m_target_lane_index + 1)
            return;
        // With the target camera on, the same path as a key press picks the next lane and turns
        // the camera; otherwise only the remembered lane moves on for later use.
        if (m_camera_type == CameraType.TYPE_TARGET)
            OnChangeTargetCamera();
        else
            MoveTarget();
    }

    private void MoveTarget()
    {
        m_target_lane_index = GetNextTargetLaneIndex();
        ShowTargetLane();
    }

    private int GetNextTargetLaneIndex()
    {
        // From index 3, lane 4, it tries lanes 5, 1, 2 and 3 in turn, and skips those at the goal
        // or retired. If nobody is left the index stays as it is.
        for (int i = 1; i < LANES; i++)
            if (LaneOf((m_target_lane_index + i) % LANES + 1) is { IsGoal: false, Data.ResultRank: not RankData.Rank.Retire } next)
                return next.Data.LaneNo - 1;
        return m_target_lane_index;
    }
}
