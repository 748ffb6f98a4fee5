/*
 * Chooses the next step from the entries and results the managers hold, with no separate state
 * field. Typically a first pass goes to machine selection or requests a computed race, a later one
 * shows the race, and the last one leaves. Each step therefore has to clear or move the entry it
 * used, or the next pass would repeat it. For team battles and stations, a null
 * UnconfirmedRaceEntryList leads to machine selection, while an empty one means its entry has been
 * used. Races start through ChangeSceneRace, whose callback deals with failure.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// The next step of the roads that user cups, the course editor, teams and stations begin.
public sealed partial class MenuRaceSelectManageScene
{
    internal void setupUserCup(MenuUserCupManager? cups)
    {
        // Without the manager the road leads home (true); with the manager but no cup or choice it
        // leads back to where it began (false).
        if (cups is null)
        {
            changeSceneBack(true);
            return;
        }
        if (cups is not { UserCupEnterHome: { } cup, RaceSelectInfo: { } choice })
        {
            changeSceneBack(false);
            return;
        }
        // With a cup entry made, no race is shown here: either the cut-in plays or the road goes
        // back.
        if (choice.CupRaceEntry is not null)
        {
            if (m_manager.EntryCutinFlag)
                startEntryCutin();
            else
                changeSceneBack(false);
            return;
        }
        m_manager.SelectRaceInfo = UserCupRace.RaceOf(cup);
        // No entry leads to machine selection. An entry already in ConfirmedRaceEntryList has been
        // shown, so it is dropped and the road ends; any other entry is shown now.
        if (choice.PlayRaceEntry is not { } entry)
            MenuRaceSelectMachine.ChangeScene(m_manager);
        else if (m_manager.ConfirmedRaceEntryList?.Contains(entry) == true)
        {
            choice.PlayRaceEntry = null;
            changeSceneBack(false);
        }
        else
            requestRaceUserCupResult(entry, 1);
    }

    private void requestRaceUserCupResult(RaceEntry entry, int no) => MenuUserCupManager.ChangeSceneRace(m_manager, entry, no, is_shown =>
        {
            if (!is_shown)
                changeSceneBack(false); // to the cup, which tells the result without the race
            else if (m_manager.ConfirmedRaceEntryList?.Contains(entry) != true)
                (m_manager.ConfirmedRaceEntryList ??= []).Add(entry);
        });

    internal void setupCourseEditTestRun(MenuEditCourseManager? editor)
    {
        if (editor is not { SelectPresetMachine: { } machine })
        {
            changeSceneBack(false);
            return;
        }
        // An entry held here marks the return from the test run. Both fields are cleared so that
        // the next test run begins afresh.
        if (m_manager.CourseEditTestRunRaceEntry is not null)
        {
            m_manager.CourseEditTestRunRaceEntry = null;
            m_manager.SelectRaceInfo = null;
            changeSceneBack(false);
            return;
        }
        CourseRecord? course = editor.GetCompletedCourse();
        m_manager.SelectRaceInfo = new RaceInfo { name = course?.name ?? "", course = course };
        m_manager.RequestCourseEditTestRun(course, machine.machineId, entry =>
        {
            if (entry is null)
                changeSceneBack(false);
            else
                ChangeSceneRace(m_manager, entry, 1, StartType.Other, code =>
                {
                    if (code != ErrorCode.SUCCESS_RESULT)
                        changeSceneBack(false); // the course lies as the editor had it
                });
        });
    }

    internal void setupTeamCourseTimeAttack(MenuTeamManager? team)
    {
        // The first pass builds the race info and goes to machine selection. With the info set,
        // the second needs an entry to race; once that is used, the third goes back.
        if (m_manager.SelectRaceInfo is null && team is { TeamInfo: { } own, TeamCourseHome: { course: { } course } home })
        {
            // Team 12 with course 3 gives the id "team:12:3". The laps come from the lane count of
            // the first section, so the course must have at least one.
            m_manager.SelectRaceInfo = new RaceInfo
            {
                raceUniqueId = $"team:{own.userTeamId}:{home.courseNumber}",
                name = course.name,
                laps = SectionFactory.GetLaneCount(course.sectionList[0].itemId),
                course = course,
            };
            MenuRaceSelectMachine.ChangeScene(m_manager);
        }
        else if (m_manager is not { SelectRaceInfo: not null, TeamCourseTimeAttackRaceEntry: { } entry })
            changeSceneBack(false);
        else
        {
            ChangeSceneRace(m_manager, entry, 0, StartType.Other, code =>
            {
                if (code == ErrorCode.SUCCESS_RESULT)
                    UserDataHolder.UserInfo.SetDirty(); // stamina was spent
                else
                    changeSceneBack(false);
            });
            // The race call keeps its own reference, so the field can be cleared at once; the next
            // pass then finds no entry and goes back.
            m_manager.TeamCourseTimeAttackRaceEntry = null;
        }
    }

    internal void setupTeamBattleTestRun(MenuTeamManager? team) => setupTeamBattle(team, is_attack: false);

    internal void setupTeamBattleAttack(MenuTeamManager? team) => setupTeamBattle(team, is_attack: true);

    /// <summary>
    /// Needs a running round, with roundId above 0. Test run and attack take the same path, but
    /// only an attack is put up for confirmation and passes 0 instead of 1 as its number.
    /// </summary>
    private void setupTeamBattle(MenuTeamManager? team, bool is_attack)
    {
        if (team is not { TeamBattleTop.roundId: > 0 })
            changeSceneBack(true);
        else if (m_manager.UnconfirmedRaceEntryList is not { } computed)
            MenuRaceSelectMachine.ChangeScene(m_manager);
        else if (computed.FirstOrDefault() is not { } entry)
            GoBack();
        else
            ChangeSceneRace(m_manager, entry, is_attack ? 0 : 1, StartType.Other, code =>
            {
                // Happens before the code is examined, so an attack is noted whatever the outcome,
                // and the list emptied below keeps it from being raced again.
                if (is_attack)
                    (m_manager.ConfirmedRaceEntryList ??= []).Add(entry);
                computed.Clear();
                // When the code says the battle phase has changed, the road leads to the team's
                // top screen instead of back one step.
                if (MenuTeamManager.CheckErrorCodeChangeTeamBattlePhase(code))
                    MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
                else if (code != ErrorCode.SUCCESS_RESULT)
                    GoBack();
            });
    }

    internal void setupUgcStationTestRun(UgcCreateRace.CreateRaceInfo? creation)
    {
        // Passes in order: machine selection, the race, the request for its outcome, and GoBack
        // once both lists are empty.
        if (m_manager.UnconfirmedRaceEntryList is not { } computed)
            MenuRaceSelectMachine.ChangeScene(m_manager);
        else if (computed.FirstOrDefault() is { } entry)
        {
            RunToConfirm(entry);
            computed.Clear();
        }
        else if (m_manager.ConfirmedRaceEntryList?.FirstOrDefault() is { } run)
        {
            // Emptied before the request, so the setup that follows the answer reaches GoBack
            // instead of asking again.
            m_manager.ConfirmedRaceEntryList.Clear();
            UgcCreateRace.RequestUgcRaceInfo(run.raceEntryId, result =>
            {
                if (creation is not null)
                    creation.FlagSuccessTestRun = result;
                setup(false);
            });
        }
        else
            GoBack();
    }

    /// <summary>Only the owner's machine pays: free battles are never confirmed.</summary>
    internal void setupUgcStationBattle(bool is_free_battle)
    {
        if (m_manager.UnconfirmedRaceEntryList is not { } computed)
            MenuRaceSelectMachine.ChangeScene(m_manager);
        else if (computed.FirstOrDefault() is { } entry)
        {
            requestRacePreResult(entry, 1, StartType.Other);
            m_manager.ConfirmedRaceEntryList ??= [];
            // A free battle leaves the confirmed list as it is. With that list empty,
            // executeRaceResult returns false on the next pass and the road ends at once; a paid
            // one is confirmed first and leaves on the pass after.
            if (!is_free_battle)
                m_manager.ConfirmedRaceEntryList.Add(entry);
            computed.Clear();
        }
        else if (!executeRaceResult())
            LeaveStationBattle(is_free_battle);
    }

    private void LeaveStationBattle(bool is_free_battle)
    {
        // Run and time are read before ClearRaceLists, so the steps after it don't depend on what
        // it clears. Without a matching result the time is 0.
        RaceEntry? run = m_manager.ConfirmedRaceResult?.RaceEntryList?.FirstOrDefault();
        int time = m_manager.ConfirmedRaceResult?.RaceResultList?.Find(result => result.raceEntryId == run?.raceEntryId)?.time ?? 0;
        m_manager.ClearRaceLists();
        UgcStationDataStockHolder.SetDirtyRaces();
        UgcRaceInfo? race = UgcUtility.GetCurrentRaceInfo();
        // The entry cost of the first time attack is marked dirty, so the count of that item is
        // fetched anew.
        if (race?.timeAttack.FirstOrDefault()?.costItem.FirstOrDefault() is { } cost)
            MenuUtility.SetDirty(cost.itemId);
        // Only a confirmed run may be offered the liking screen. If that screen doesn't open,
        // nothing would call the finished event, so the road goes back directly.
        if (is_free_battle || run is null)
            changeSceneBack(false);
        else if (UgcRaceNice.OpenScene(race, m_manager, run, time) is { } liking)
            liking.AddFinishedEvent(_ => changeSceneBack(false));
        else
            changeSceneBack(false);
    }
}
