/*
 * Shows one racer of the running order and plays the motions by which racers change places.
 * m_update_action holds the current step: a change runs out, waits until the controller reports
 * that no plate is running out, shows the new data while running in, and ends in wait_AnimEnd.
 * After that update_CheckGoal waits for the goal and raises the flag once. ChangeRankData stores
 * new data at once, but name, place and distance on the screen switch only when the plate comes
 * in, so m_rank_data can be ahead of what is seen.
 */
namespace Tavrin.Client.Race;

/// <summary>One place of the running order. Racers come and go, the plate stays.</summary>
public sealed partial class RaceInOrderPlate : Component
{
    public const string TEMPLATE_PATH = "Race/RaceHUD/RaceInRaceHUD/Rank";
    private const int GOAL_FLAG = 1;

    public sealed class SetupParams
    {
        public RankData Data = new();
        public Transform? Parent;
        public OrderPlateController? Controller;
        public int Index;

        /// <summary>Against the clock nobody is behind anybody.</summary>
        public bool ShowsDistance = true;
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_racer_name = null!;

    [SceneData]
    private GameObject m_is_player = null!,
        m_retire = null!,
        m_goal_flag = null!;

    [SceneData]
    private UIImageContainer m_lane_no_list = null!,
        m_rank_image_list = null!;

    [SceneData]
    private OrderPlateColorData m_color_table = null!;

    [SceneData]
    private Label m_text_distance = null!;

    private RankData m_rank_data = new();
    /// <summary>
    /// The lock holds from the start of a way out until wait_AnimEnd sees a motion finished. The
    /// reserve remembers a goal change that came during the lock, for update_CheckGoal to play.
    /// </summary>
    private bool m_is_goal,
        m_lock_change_animation,
        m_change_reserve_for_goal;
    private OrderPlateController? m_controller;
    /// <summary>
    /// The plate's bit in the controller's masks.
    /// </summary>
    private int m_index;

    /// <summary>Of the racer who comes in next; the plate brings it along.</summary>
    private readonly char[] m_next_distance = new char[64];
    private int m_next_distance_length;
    /// <summary>
    /// True while m_rank_data already belongs to the next racer but the label still shows the old
    /// one; ShowDistance then writes to the buffer.
    /// </summary>
    private bool m_is_changing_face;

    /// <summary>Static lambdas: a method named by itself would be a new object at every overtaking.</summary>
    private Action<RaceInOrderPlate>? m_update_action;

    public static RaceInOrderPlate? Instantiate(SetupParams setup)
    {
        if (Widget.Make<RaceInOrderPlate>(TEMPLATE_PATH, setup.Parent) is not { } plate)
            return null;
        // Must come before ApplyRankData, which may start a banner that this call would end again.
        // It also hides the banner before the first update.
        plate.ResetToAwakeningNone();
        // ChangeRankData overwrites this record field by field, so the plate needs a copy of its
        // own to leave the caller's untouched.
        plate.m_rank_data = setup.Data.DeepClone()!;
        plate.m_goal_flag.SetActive(false);
        plate.m_text_distance.GameObject.SetActive(setup.ShowsDistance);
        plate.m_controller = setup.Controller;
        plate.m_index = setup.Index;
        // ApplyRankData sets colours only when the player mark disagrees with IsOwn, so the first
        // colours have to be set here.
        plate.ApplyNameColor();
        plate.ApplyRankData();
        plate.m_animator.PlayNow("Rank_In");
        plate.m_update_action = static p => p.wait_AnimEnd();
        return plate;
    }

    protected override void OnUpdate()
    {
        m_awakening_action();
        m_update_action?.Invoke(this);
    }

    private void ApplyRankData()
    {
        m_racer_name.Text = m_rank_data.RacerName;
        // The player mark doubles as a memory of which colours are in use, so they change only
        // when an own racer and another one swap.
        if (m_is_player.ActiveSelf != m_rank_data.IsOwn)
            ApplyNameColor();
        m_lane_no_list.Index = m_rank_data.LaneNo - 1;
        bool is_retired = m_rank_data.ResultRank == RankData.Rank.Retire;
        m_rank_image_list.GameObject.SetActive(!is_retired);
        m_retire.SetActive(is_retired);
        // A retired racer has no place to show, so the rank is used as a picture index only for
        // the others.
        if (!is_retired)
            m_rank_image_list.Index = (int)m_rank_data.ResultRank;
        // The state is null only without a controller. A banner left at 0.4 on the old plate goes
        // on at 0.4 here, and rank None ends any banner this plate still shows.
        if (m_controller?.GetAwakeningUIState((byte)m_rank_data.LaneNo) is { } state)
            ApplyAwakeningAtChangeIn(state.SkillRank, state.NormalizeTime);
    }

    private void ApplyNameColor()
    {
        m_is_player.SetActive(m_rank_data.IsOwn);
        Color color = m_color_table
            .Get(m_rank_data.IsOwn ? OrderPlateColorData.TargetID.Player : OrderPlateColorData.TargetID.Other)
            .FontColor;
        m_racer_name.Color = color;
        m_text_distance.Color = color.WithAlpha(0.75f);
        if (m_rank_image_list.GetComponent<Image>() is { } place)
            place.Color = color;
    }

    /// <summary>How far its racer is behind.</summary>
    public void ShowDistance(int lane_no, ReadOnlySpan<char> distance)
    {
        // The lane is compared with the stored data, so during a change the figures of the racer
        // to come are taken and those of the leaving one ignored.
        if (m_rank_data.LaneNo != lane_no)
            return;
        if (!m_is_changing_face)
        {
            m_text_distance.ShowFigures(distance);
            return;
        }
        // A span can't be kept in a field, so its characters are copied into the reused array;
        // anything past 64 is cut off.
        m_next_distance_length = Math.Min(distance.Length, m_next_distance.Length);
        distance[..m_next_distance_length].CopyTo(m_next_distance);
    }

    /// <summary>Who belongs at this place now.</summary>
    public void ChangeRankData(RankData record, bool is_goal)
    {
        // Stored before the early return, so a goal counts even when neither place nor lane has
        // changed.
        m_is_goal = is_goal;
        // A record that comes while the plate runs in is dropped unless it is a goal. Nothing of
        // it is stored, so it takes effect only if the caller passes it again later.
        if (
            record.ResultRank == m_rank_data.ResultRank && record.LaneNo == m_rank_data.LaneNo
            || m_controller?.GetStateIn(m_index) == true && !is_goal
        )
            return;
        m_is_changing_face = true;
        // Figures kept for an earlier racer must not appear beside the new one; length 0 shows an
        // empty text until ShowDistance brings new ones.
        m_next_distance_length = 0;
        m_rank_data.RacerName = record.RacerName;
        m_rank_data.MachineName = record.MachineName;
        m_rank_data.ResultTime = record.ResultTime;
        m_rank_data.LaneNo = record.LaneNo;
        m_rank_data.ResultRank = record.ResultRank;
        m_rank_data.IsOwn = record.IsOwn;
        // A plate that is running out or waiting needs no new motion, since it reads the latest
        // data when it comes in. A goal during the lock is reserved as well, because the plate may
        // be coming in already with the older data.
        if (!m_lock_change_animation)
            ApplyChangeOutAnimation();
        else if (is_goal)
            m_change_reserve_for_goal = true;
    }

    public void Exit()
    {
        m_animator.PlayNow("Rank_Out");
        m_update_action = static p => p.wait_AnimEnd();
    }

    private void ApplyChangeOutAnimation()
    {
        // This bit holds back the coming in of all plates that share the controller, so it must be
        // cleared when the motion ends.
        m_controller?.SetStateOut(m_index, true);
        m_animator.PlayNow("Rank_ChangeOut");
        m_lock_change_animation = true;
        m_change_reserve_for_goal = false;
        m_update_action = static p => p.update_WaitChangeOut();
    }

    private void update_WaitChangeOut()
    {
        if (!m_animator.HasEnded())
            return;
        m_controller?.SetStateOut(m_index, false);
        m_update_action = static p => p.update_WaitChangeIn();
        // Called at once, so the last plate to go out comes in within the same update instead of
        // the next.
        update_WaitChangeIn();
    }

    /// <summary>Nobody comes in before all have gone out.</summary>
    private void update_WaitChangeIn()
    {
        // If plates 0 and 1 swap and 0 is done first, the mask is still 0b10 and 0 waits here;
        // once 1 has cleared its bit, both may come in.
        if (m_controller?.IsRunningOut == true)
            return;
        m_controller?.SetStateIn(m_index, true);
        // From here ShowDistance writes to the label again, and the figures gathered meanwhile are
        // shown together with the new name.
        m_is_changing_face = false;
        m_text_distance.ShowFigures(m_next_distance.AsSpan(0, m_next_distance_length));
        ApplyRankData();
        m_animator.PlayNow("Rank_ChangeIn");
        m_update_action = static p => p.wait_AnimEnd();
    }

    /// <summary>
    /// The common end of coming in, of the flag and of the exit: it opens the plate for changes and
    /// clears its bit for running in.
    /// </summary>
    private void wait_AnimEnd()
    {
        if (!m_animator.HasEnded())
            return;
        m_update_action = static p => p.update_CheckGoal();
        m_lock_change_animation = false;
        m_controller?.SetStateIn(m_index, false);
    }

    /// <summary>
    /// Runs at each update once the plate is at rest. The first pass after a goal raises the flag;
    /// the pass after that motion finds it up and stops the updates until a new change sets a step.
    /// </summary>
    private void update_CheckGoal()
    {
        if (!m_is_goal)
            return;
        if (m_goal_flag.ActiveSelf)
        {
            m_update_action = null;
            return;
        }
        m_goal_flag.SetActive(true);
        m_animator.PlayNow("Rank_Flag", GOAL_FLAG);
        m_update_action = static p => p.wait_AnimEnd();
        // The reserved change replaces the waiting step set just above, so it starts together with
        // the flag.
        if (m_change_reserve_for_goal)
            ApplyChangeOutAnimation();
        // Ranks still waiting for this lane are dropped at the goal, while a banner that already
        // runs may finish.
        m_controller?.ClearQueueOfAwakeningSkillRank((byte)m_rank_data.LaneNo);
    }
}
