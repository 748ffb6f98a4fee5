/*
 * Runs a short reward motion as a small state machine driven by taps and by the motion's own time.
 * Instantiate opens the dialog and Setup draws the box and the digits. The first tap moves Start
 * to Skip and plays the motion, OnUpdate moves Skip to End once the points are there, and a tap in
 * End closes the dialog. The add callback runs once during the motion, the end callback once at
 * the close.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Opens the box with the team points that the player has won since the last visit: a tap begins, one skips, one closes.</summary>
public sealed class TeamLotteryPointDialog : Component
{
    /// <summary>
    /// Skip means that the motion is running and a tap may jump ahead. None means that the dialog
    /// is closing and taps do nothing.
    /// </summary>
    public enum LotteryState
    {
        Start,
        Skip,
        End,
        None,
    }

    public const string TEMPLATE_PATH = "Menu/Team/TeamLotteryPointDialog";

    /// <summary>Seconds into the motion: the points are there, it has come to rest, and the sound runs ahead.</summary>
    private const float skip_point = 2.1f,
        stop_point = 5.9f,
        sound_time = 0.2f;
    private const string MOTION = "TeamPointAcquiredanimation";
    private const int SMALL_BOX = 50,
        MIDDLE_BOX = 90,
        MOST = 9999;

    public sealed record Arg(int Point, Team? Team);

    [SceneData]
    private Image m_image_emblem = null!;

    [SceneData]
    private UIImageContainer m_lottery_box = null!;

    [SceneData]
    private Animator m_lottery_anime = null!;

    /// <summary>Ones last.</summary>
    [SceneData]
    private UIImageContainer[] m_point_container = [];

    [SceneData]
    private GameObject m_go_effect = null!,
        m_go_point = null!;
    private Action? m_on_end,
        m_on_add;
    private LotteryState m_lottery_state = LotteryState.Start;
    private bool sound_flag;

    public static TeamLotteryPointDialog? Instantiate(Arg arg, Action? on_end, Action? on_add)
    {
        TeamLotteryPointDialog? made = OwnDialog.Open<TeamLotteryPointDialog>(TEMPLATE_PATH);
        made?.Setup(arg, on_end, on_add);
        return made;
    }

    private void Setup(Arg arg, Action? on_end, Action? on_add)
    {
        m_on_end = on_end;
        m_on_add = on_add;
        m_go_effect.SetActive(false);
        m_go_point.SetActive(false);
        MenuTeamManager.InstantiateTeamEmblem(m_image_emblem, arg.Team?.emblem, arg.Team?.shortName, TeamEmblemPlate.EmblemSize.Big);
        // Both limits belong to the smaller box: 50 gives 0, 51 and 90 give 1, 91 gives 2.
        m_lottery_box.Index =
            arg.Point <= SMALL_BOX ? 0
            : arg.Point <= MIDDLE_BOX ? 1
            : 2;
        // Outside 0 to 9999 the digits stay as the scene has them, though the box is already
        // chosen.
        if (arg.Point is < 0 or > MOST)
            return;
        // Fills from the ones upward. With four images, 307 gives 7, 0 and 3 from the right and
        // hides the first, since nothing is left by then. The last image stays on even for 0
        // points.
        for (int i = m_point_container.Length - 1, left = arg.Point; i >= 0; i--, left /= 10)
        {
            m_point_container[i].GameObject.SetActive(left > 0 || i == m_point_container.Length - 1);
            m_point_container[i].Index = left % 10;
        }
    }

    private void Play(float seconds)
    {
        m_lottery_anime.Play(MOTION);
        // Play takes its start as a fraction of the state's length, so the seconds are divided by
        // it.
        m_lottery_anime.Play(MOTION, 0, seconds / m_lottery_anime.GetState(0).Length);
    }

    protected override void OnUpdate()
    {
        // Until the animator is in MOTION, its time would be that of another state.
        if (m_lottery_state is LotteryState.Start or LotteryState.None || !m_lottery_anime.GetState(0).IsName(MOTION))
            return;
        float seconds = m_lottery_anime.GetState(0).NormalizedTime * m_lottery_anime.GetState(0).Length;
        // From 1.9 seconds on. The flag holds it to one run, and a jump to 2.1 still passes here
        // at the next update, so a skipped motion adds its points too.
        if (seconds >= skip_point - sound_time && !sound_flag)
        {
            sound_flag = true;
            SoundUtility.PlayMenuSE(OutGame_SE.Home_Getting_Reward);
            m_on_add.SafeInvoke();
        }
        if (seconds >= skip_point)
            m_lottery_state = LotteryState.End;
        if (seconds >= stop_point)
            m_lottery_anime.Speed = 0;
    }

    public void OnClickButtonBack()
    {
        switch (m_lottery_state)
        {
            case LotteryState.Start:
                m_lottery_state = LotteryState.Skip;
                SoundUtility.PlayMenuSE_NORMALDECIDE();
                Play(0);
                break;
            // The state stays Skip: OnUpdate sets End when it sees the new time.
            case LotteryState.Skip:
                SoundUtility.PlayMenuSE_TAPCANCEL();
                Play(skip_point);
                break;
            case LotteryState.End:
                // Left before the callback runs, so a further tap or update can't close twice or
                // set End again.
                m_lottery_state = LotteryState.None;
                SoundUtility.PlayMenuSE_NORMALDECIDE();
                Destroy(GameObject);
                m_on_end.SafeInvoke();
                break;
        }
    }
}
