/*
 * Takes the next step for several kinds of road once the manager holds what they need. The setup
 * methods look at the manager's lists and entries in a fixed order, then hand a race to the race
 * scene, show a result, or leave the scene. An entry that has been used is taken out of the
 * manager, because the road comes through here again after its race and would otherwise run the
 * same one twice. GoBack empties the race lists before leaving, while changeSceneBack(false) on
 * its own leaves them as they are.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// The next step of the roads of the season cup, practice, friend matches, lessons and the world.
public sealed partial class MenuRaceSelectManageScene
{
    /// <summary>
    /// With confirmed entries at hand on_finished runs at once, before this method returns;
    /// otherwise it runs when the reply comes, whatever the reply holds.
    /// </summary>
    internal void requestSeasonInfo(Action on_finished)
    {
        if (m_manager.ConfirmedRaceEntryList is { Count: > 0 })
            on_finished();
        else
            m_manager.RequestSeasonInfo(_ => on_finished());
    }

    /// <summary>
    /// Tried in order until one takes the step: the entry cut-in, a race result, the end of a
    /// season (if there are races to see), the result of an automatic entry. The condition stops at
    /// the first that returns true, so the later ones aren't called.
    /// </summary>
    internal void setupSeasonCupRace()
    {
        if (m_manager.EntryCutinFlag)
            startEntryCutin();
        else if (!executeRaceResult() && !(HasRacesToSee && TellEndOfSeason()) && !executeAutoEntoryResult())
        {
            // Reached when nothing above had anything to show. The lists are emptied before the
            // season result is tried, so they are gone whichever way the road goes on.
            m_manager.ClearRaceLists();
            if (!executeSeasonResult())
                changeSceneBack(false);
        }
    }

    private void startEntryCutin()
    {
        // Lowered first, so that the next pass goes on to the results instead of playing the
        // cut-in again.
        m_manager.EntryCutinFlag = false;
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        RaceInfo? race = m_manager.SelectRaceInfo;
        // A race that starts before the player goes on is shown first.
        m_manager.StartsAt =
            m_manager.SelectRaceType == RaceType.SeasonCup
                ? MenuRaceSelectSeasonCupTop.NextStart(m_manager.SeasonRaceList, TimeUtility.GetNowUnixTime())
                : 0;
        // StartsAt is 0 outside the season cup or when no start was found; the race's own start
        // time is used then.
        string starts = m_manager.StartsAt > 0 ? MenuUtility.GetTextDate(m_manager.StartsAt) : MenuUtility.GetTextDate(race?.startTime);
        // Without a start time the name stands alone, and without a race it is an empty text.
        string what = starts.Length > 0 ? TextTable.GetText("TEXT_ID_UI_RACE_STARTS", race?.name ?? "", starts) : race?.name ?? "";
        string machine = MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex)?.name ?? "";
        // GoBack is handed over as the callback. If no scene opens, nothing would call it, so it
        // is called here.
        if (EntryEffect.OpenScene(EntryEffect.EntryType.SeasonCup, machine, what, GoBack) is null)
            GoBack();
    }

    /// <summary>
    /// Needs both a first entry and a machine in its slot; if either is missing the road goes back.
    /// </summary>
    internal void setupTestRun()
    {
        if (m_manager.GetEntryInfoByIndex(0) is not { } entered || MenuUtility.GetMachine(entered.MachineSlot) is not { } machine)
        {
            changeSceneBack(false);
            return;
        }
        m_manager.RequestPracticeEntryRace(
            race_unique_id: "",
            machine.machineId,
            entered.BatteryItemId,
            start_lane: 0,
            m_manager.PracticeNpcFlag,
            entry =>
            {
                // Removed when the reply comes and before the race starts, so with a single entry
                // the next pass finds none and goes back.
                m_manager.RemoveEntryInfo(entered);
                ChangeSceneRace(m_manager, entry, 1, StartType.Other, code =>
                {
                    if (code != ErrorCode.SUCCESS_RESULT)
                        changeSceneBack(false); // to the machine that was being tuned up
                });
            }
        );
    }

    /// <summary>
    /// A match that is already computed comes first and is watched as a replay; then one that waits
    /// to start is run; with neither, the road goes back.
    /// </summary>
    internal void setupFriendMatch()
    {
        if (m_manager.UnconfirmedRaceEntryList?.FirstOrDefault() is { } computed)
            m_manager.RequestRaceFriendWait(computed.raceUniqueId, 0, 0, (results, _, skills) =>
            {
                // Dropped whatever the reply holds: if it brings no record, setup(false) must not
                // find the same match and ask for it again.
                m_manager.UnconfirmedRaceEntryList = null;
                if (results?.FirstOrDefault() is { } record)
                    WatchFriendMatch(computed, record, skills);
                else
                    setup(false);
            });
        else if (m_manager.WaitingStartRaceEntryList?.FirstOrDefault() is { } waiting)
        {
            // Taken out before the scene changes, so that coming back from the race doesn't start
            // it a second time.
            m_manager.WaitingStartRaceEntryList.Remove(waiting);
            ChangeSceneRace(m_manager, waiting, 1, StartType.Start, code =>
            {
                if (code != ErrorCode.SUCCESS_RESULT)
                    GoBack(); // to the room
            });
        }
        else
            GoBack();
    }

    private void WatchFriendMatch(RaceEntry entry, RaceResultRecord record, List<AwakeningSkillActivation>? skills)
    {
        m_scene_object.FadeScene(
            SceneID.Race,
            Color.Black,
            [
                new RaceSceneManager.SceneArgs
                {
                    RaceType = RaceSceneManager.SceneArgs.Type.REPLAY,
                    RaceEntryData = entry,
                    RaceResult = record,
                    EntryNo = 1,
                    ActivatedAwakeningSkills = skills,
                    TransitionParam = m_manager,
                    IsDisplaySoloAnalize = record.raceRecordList.Count == 1,
                    DisableRegisterBestMachine = true,
                    SelectedBGM = record.courseData?.bgmId ?? 0,
                },
            ]
        );
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_Race_Final_Decide);
        // The race scene has its data by now, so the room can be dropped. With the id gone as
        // well, Prepare won't ask for the room again.
        m_manager.FriendRoomList = null;
        m_manager.ForgetRoom();
        m_manager.SelectFriendMatchRaceUniqueId = null;
    }

    /// <summary>A new player's own two races; then on to the first name.</summary>
    internal void setupTutorialBattle()
    {
        // Negative when no lesson is left; 0 leads to the first race and a higher number to the
        // second. FlagTutorialBattle remembers that a lesson was started, and ClearTutorialRace
        // reads it on the way back.
        int next = LessonRace.NextNumber;
        m_manager.FlagTutorialBattle = next >= 0;
        if (next < 0)
            changeSceneBack(false);
        else
            m_scene_object.FadeScene(
                SceneID.Race,
                new RaceSceneManager.SceneArgs
                {
                    RaceType = next == 0 ? RaceSceneManager.SceneArgs.Type.TUTORIAL_1 : RaceSceneManager.SceneArgs.Type.TUTORIAL_2,
                    TransitionParam = m_manager,
                    DisableRegisterBestMachine = true,
                }
            );
    }

    /// <summary>
    /// One waiting race is run per pass. With two in the list, and nothing added, two passes run
    /// them and the third shows the result, or goes back if there is none.
    /// </summary>
    internal void setupWorld()
    {
        if (m_manager.WaitingStartRaceEntryList?.FirstOrDefault() is { } entry)
        {
            RunToConfirm(entry);
            m_manager.WaitingStartRaceEntryList.Remove(entry);
        }
        else if (!executeRaceResult())
            GoBack();
    }

    /// <summary>A race of the past was watched again.</summary>
    internal void setupSeasonCupHistory()
    {
        if (m_manager.ConfirmedRaceResult is null)
            changeSceneBack(false);
        else
        {
            // Changed before setup, so that the road goes on as one of the season cup and not as
            // history.
            m_manager.SelectRaceType = RaceType.SeasonCup;
            setup(false);
        }
    }
}
