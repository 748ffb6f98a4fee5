/*
 * Shows the phase of the team battle as an animation, a picture and a title, with the time left.
 * Instantiate makes the plate and calls ChangeInfo, which sets those three and stores the closing
 * time; OnUpdate reads that time to refresh or hide the countdown. A negative closing time stands
 * for none and also changes the title in some phases.
 */
using TeamBattlePhaseType = Tavrin.Client.Menu.MenuTeamManager.TeamBattlePhaseType;

namespace Tavrin.Client.Menu;

/// <summary>Where the team battle stands, and how long that lasts.</summary>
public sealed class TeamBattlePhasePlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Team/TeamBattlePhasePlate";
    /// <summary>
    /// The countdown appears with less than 12 * 86400 = 1,036,800 seconds left. NO_BATTLE is the
    /// picture that follows the five for Entry to Result, 0 to 4.
    /// </summary>
    private const int LimitDay = 12,
        DAY = 86400,
        NO_BATTLE = 5;

    public sealed record Arg(TeamBattlePhaseType TeamBattlePhaseType, long UnixtimeCloseat, RectTransform? Parent);

    [SceneData]
    private Animator m_animator = null!;

    /// <summary>Entry, preparation, attack, counting, result, none.</summary>
    [SceneData]
    private UIImageContainer m_image_team_battle_phase = null!;

    [SceneData]
    private TextTableText m_text_team_battle_phase = null!;

    [SceneData]
    private GameObject m_obj_team_battle_closeat = null!;

    [SceneData]
    private Label m_text_team_battle_closeat = null!;
    private Arg m_arg = null!;

    public static TeamBattlePhasePlate? Instantiate(Arg arg)
    {
        TeamBattlePhasePlate? made = Widget.Make<TeamBattlePhasePlate>(TEMPLATE_PATH, arg.Parent);
        if (made is null)
            return null;
        made.RectTransform?.Fill();
        made.ChangeInfo(arg.TeamBattlePhaseType, arg.UnixtimeCloseat);
        return made;
    }

    public void ChangeInfo(TeamBattlePhaseType phase, long closeat)
    {
        // Parent is dropped because only the making of the plate needs it.
        m_arg = new Arg(phase, closeat, Parent: null);
        m_animator.Play(
            phase switch
            {
                TeamBattlePhaseType.Entry or TeamBattlePhaseType.Match => "BattlePhase_S1_S2",
                TeamBattlePhaseType.Attack => "BattlePhase_S3",
                _ => "BattlePhase_S4_S5",
            }
        );
        // The phase's number less one is the picture's index; a value outside the range gets
        // NO_BATTLE.
        m_image_team_battle_phase.Index = phase is >= TeamBattlePhaseType.Entry and <= TeamBattlePhaseType.Result
            ? (int)phase - 1
            : NO_BATTLE;
        m_text_team_battle_phase.text = GetPhaseTextId(phase, closeat);
    }

    /// <summary>
    /// With no closing time, Result announces the next round, and a phase not listed here says that
    /// there is no battle instead of naming the next.
    /// </summary>
    private static string GetPhaseTextId(TeamBattlePhaseType phase, long closeat) =>
        phase switch
        {
            TeamBattlePhaseType.Entry => "TEXT_ID_TEAM_BATTLE_PHASE_ENTRY",
            TeamBattlePhaseType.Match => "TEXT_ID_TEAM_BATTLE_PHASE_MATCH",
            TeamBattlePhaseType.Attack => "TEXT_ID_TEAM_BATTLE_PHASE_ATTACK",
            TeamBattlePhaseType.Aggregate => "TEXT_ID_TEAM_BATTLE_PHASE_INFO_AGGREGATE",
            TeamBattlePhaseType.Result => closeat < 0
                ? "TEXT_ID_UI_BATTLE_NEXT_ROUND"
                : "TEXT_ID_TEAM_BATTLE_TIME_LIMIT_TITLE_PHASE_RESULT",
            _ => closeat < 0 ? "TEXT_ID_UI_NO_BATTLE" : "TEXT_ID_UI_NEXT_BATTLE",
        };

    protected override void OnUpdate()
    {
        // Null until ChangeInfo has run.
        if (m_arg is null)
            return;
        // A closing time 13 days ahead, 1,123,200 seconds, gives "" and so hides the countdown's
        // object; at 11 days it shows.
        string left =
            m_arg.UnixtimeCloseat >= 0 && MenuUtility.GetLeftLimitSecond(m_arg.UnixtimeCloseat) < LimitDay * DAY
                ? MenuUtility.GetTimeLimitText(m_arg.UnixtimeCloseat, flag_second: false)
                : "";
        m_text_team_battle_closeat.Text = left;
        m_obj_team_battle_closeat.SetActive(left.Length > 0);
    }
}
