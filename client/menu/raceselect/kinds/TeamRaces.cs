/*
 * Plugs two team races into the race selection, both fed by the MenuTeamManager in Start: a timed
 * run on the team's own course and a race on another team's. Next turns Start into a setup call on
 * the hub, Enter hands the chosen machine to the screen's matching entry method, and GoBack and
 * ReturnToStart change the scene. The timed run keeps its stamina amount on Road, where Prepare
 * resets it and Cost reads it. The battle gets is_attack at construction, and that flag picks test
 * run or attack in Next, InRace, CanChooseBattery and Enter.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>A time on the team's own course.</summary>
internal sealed class TeamCourseRace(MenuRaceSelectManager road) : RaceKind<MenuTeamManager>(road)
{
    public override Footer.TopModeButtonType RoadTab => Footer.TopModeButtonType.Race;

    public override void Prepare(MenuRaceSelectManageScene hub, Action on_ready)
    {
        // Cost reads this field anew at each call, so the reset has to come before on_ready;
        // otherwise the amount of an earlier run would still be shown as the price.
        Road.TeamCourseTimeAttackUseStamina = 0;
        on_ready();
    }

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupTeamCourseTimeAttack(Start);

    public override bool ReturnToStart(MenuRaceSelectManageScene hub)
    {
        MenuTeamTop.ChangeScene(Start, flag_auto_home: true);
        return true;
    }

    public override bool LeadsToPage => true;

    public override (RaceSceneManager.SceneArgs.Type Type, int Music) InRace =>
        (RaceSceneManager.SceneArgs.Type.TEAM_COURSE_TIME_ATTACK, 0);
    public override RaceUtility.Result.ResultBgmType ResultMusic => RaceUtility.Result.ResultBgmType.ResultFinishCourse;

    public override string Description => TextTable.GetText("TEXT_ID_TEAM_TIME_ATTACK_SELECT_MACHINE");
    public override EntryCost Cost => new(MenuUtility.ItemIdStamina, Road.TeamCourseTimeAttackUseStamina);
    public override bool CanChooseBattery => true;

    public override void Enter(MenuRaceSelectMachine screen, EntryInfo entry, Machine machine) =>
        screen.executeTeamCourseTimeAttackEntry(Road, entry, machine);

    public override bool GoBack()
    {
        // Unlike ReturnToStart, this passes no manager on, so the team screen doesn't receive
        // Start from here.
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: true);
        return true;
    }
}

/// <summary>A course of another team's: tried out first, then attacked.</summary>
internal sealed class TeamBattleRace(MenuRaceSelectManager road, bool is_attack) : RaceKind<MenuTeamManager>(road)
{
    public override Footer.TopModeButtonType RoadTab => Footer.TopModeButtonType.Race;
    public override bool StopsChat => false;

    public override void CompleteRace()
    {
        // Replaces whatever race was selected, but leaves it alone when there is no team manager
        // to build one from.
        if (Start is { } team)
            Road.SelectRaceInfo = team.CreateTeamBattleRaceInfo();
    }

    public override void Next(MenuRaceSelectManageScene hub)
    {
        if (is_attack)
            hub.setupTeamBattleAttack(Start);
        else
            hub.setupTeamBattleTestRun(Start);
    }

    public override bool ReturnToStart(MenuRaceSelectManageScene hub)
    {
        MenuTeamBattleTeamInfo.ChangeScene(Start, 0);
        return true;
    }

    public override bool LeadsToPage => true;

    public override (RaceSceneManager.SceneArgs.Type Type, int Music) InRace =>
        (is_attack ? RaceSceneManager.SceneArgs.Type.TEAM_BATTLE : RaceSceneManager.SceneArgs.Type.TEAM_BATTLE_TEST_RUN, 0);
    public override RaceUtility.Result.ResultBgmType ResultMusic => RaceUtility.Result.ResultBgmType.ResultFinishCourse;

    public override void PlayMusic() =>
        MenuTeamManager.SetTeamBattleBgm(
            Start is not { TeamInfo: { } own, TeamBattleTeamInfo: { } looked_at } || own.userTeamId == looked_at.userTeamId
        );

    public override string TitleOf(RaceInfo race) => race.course?.name ?? "";

    public override string TimeLeft(RaceInfo race)
    {
        if (Start is not { } team)
            return "";
        // The text key is built from the enum name, so Attack looks up
        // TEXT_ID_TEAM_BATTLE_PHASE_ATTACK; renaming a phase breaks its text. Other phases give an
        // empty string, which also skips the finish text below.
        string phase = team.CurrentTeamBattlePhaseType
            is MenuTeamManager.TeamBattlePhaseType.Attack
                or MenuTeamManager.TeamBattlePhaseType.Match
                or MenuTeamManager.TeamBattlePhaseType.Entry
            ? TextTable.GetText("TEXT_ID_TEAM_BATTLE_PHASE_" + team.CurrentTeamBattlePhaseType.ToString().ToUpperInvariant())
            : "";
        if (phase.Length > 0 && MenuUtility.GetLeftLimitSecond(race.entryDeadlineTimestamp) == 0)
            return $"{phase} {TextTable.GetText("TEXT_ID_FINISH")}";
        return TextTable.GetText(
            "TEXT_ID_TEAM_BATTLE_LIMIT",
            MenuUtility.GetTimeLimitText(race.entryDeadlineTimestamp, flag_second: true, color: ""),
            phase
        );
    }

    public override bool CanChooseBattery => is_attack;

    public override void Enter(MenuRaceSelectMachine screen, EntryInfo entry, Machine machine) =>
        screen.executeTeamBattleEntry(Road, Start, entry, machine, is_attack);

    public override bool GoBack()
    {
        // Both ways change the scene, but the phase screen answers false and the team screen true.
        // A missing Start takes the second way.
        if (Start is { } team && team.CheckTeamBattlePhaseCloseat(team.CurrentTeamBattlePhaseType))
        {
            MenuTeamBattlePhaseInfo.ChangeScene(team, flag_entry_effect: false);
            return false;
        }
        MenuTeamBattleTeamInfo.ChangeScene(Start, 0);
        return true;
    }
}
