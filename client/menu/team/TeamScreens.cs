/*
 * Builds the race information for a run in the team battle and gives short static ways into the
 * team screens. CreateTeamBattleRaceInfo reads the course and the phase that the manager holds, so
 * both have to be set before a race is made from it. Each ChangeScene here goes through the active
 * scene and returns null when there is none.
 */
using Tavrin.Client.Shell;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What races for a team take along, and the ways back from them.
public sealed partial class MenuTeamManager
{
    private const int LAPS = 3, BGM_OWN_TEAM = (int)SoundID.BgmID.TVRN_BGM_Mode_Race_Normal;

    public TeamCourseHome? TeamCourseHome { get; set; }
    public TeamBattleHijackCourse? TeamBattleCourse { get; set; }

    /// <summary>
    /// The deadline is the end of the phase the player was told of: in Attack that is
    /// raceEntryClosedAt, without a round it is -1. A missing course leaves name and raceUniqueId
    /// empty and course null.
    /// </summary>
    public RaceInfo CreateTeamBattleRaceInfo() => new()
    {
        laps = LAPS, name = TeamBattleCourse?.course?.name ?? "", course = TeamBattleCourse?.course, raceUniqueId = TeamBattleCourse?.raceUniqueId ?? "",
        entryDeadlineTimestamp = GetTeamBattleCloseatTimestamp(CurrentTeamBattlePhaseType),
    };

    /// <summary>Without a round every phase is over.</summary>
    public bool CheckTeamBattlePhaseCloseat(TeamBattlePhaseType phase) => GetTeamBattleCloseatTimestamp(phase) <= TimeUtility.GetNowUnixTime();
    public static void SetTeamBattleBgm(bool flag_own) => SoundUtility.PlayBGM(BGM_OWN_TEAM);
}

public sealed partial class MenuTeamTop
{
    public static SceneRequest? ChangeScene(MenuTeamManager? manager, bool flag_auto_home) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamTop, manager, flag_auto_home);
}

public sealed partial class MenuTeamBattlePhaseInfo
{
    public static SceneRequest? ChangeScene(MenuTeamManager? manager, bool flag_entry_effect) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamBattlePhaseInfo, manager, flag_entry_effect);
}

public sealed partial class MenuTeamBattleTeamInfo
{
    public static SceneRequest? ChangeScene(MenuTeamManager? manager, int team_id) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamBattleTeamInfo, manager, team_id);
}
