namespace Tavrin.Client.Menu;

/// <summary>One road from a menu through a race and back. It goes along from scene to scene.</summary>
public sealed partial class MenuRaceSelectManager
{
    public enum RaceType
    {
        Invalid = -1, Boot, SeasonCup, SeasonEvent, TestRun, FriendMatch, UserCup, TutorialBattle, World, CourseEditTestRun, TeamCourseTimeAttack, TeamBattleTestRun,
        TeamBattleAttack, SeasonCupHistory, Pvp, WorldContinuousLimited, UgcStationTestRun, UgcStationFreeBattle, UgcStationOwnerBattle,
    }

    public RaceType SelectRaceType { get; set; }
    /// <summary>The manager of the feature that started the race: world, team, user cup.</summary>
    public object? PrevManager { get; set; }
}
