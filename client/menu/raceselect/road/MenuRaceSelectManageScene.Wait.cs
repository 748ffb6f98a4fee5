/*
 * Fetches what a road has to know and then lets it take its step. The coroutine wait starts
 * Prepare, which picks the request by SelectRaceType, and holds on until on_ready has been called
 * and the user table is there; then it calls setup(false). A branch of Prepare must therefore end
 * in on_ready or leave the scene, or the wait doesn't end. The manager carries the state between
 * visits, and entries read here are cleared so that they aren't used twice.
 */
using System.Collections;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// What each kind of road needs to know before its next step.
public sealed partial class MenuRaceSelectManageScene
{
    private IEnumerator wait()
    {
        // Lasts across the yields and ends with the coroutine, on the early exit too.
        using var cover = new TouchCoverScope(SceneID.RaceManageScene);
        m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
        Footer.GetFacade()?.ChangeSelect(new Footer.ChangeSelectInfo(FooterTab) { flag_stop_chat =
            m_manager.SelectRaceType is not (RaceType.TeamBattleTestRun or RaceType.TeamBattleAttack) });
        // Prepare may call back before it returns, or later from a reply; the flag covers both.
        bool is_ready = false;
        Prepare(() => is_ready = true);
        yield return null;
        var needs = new Needs(m_scene_object);
        needs.Table(UserDataHolder.UserInfo);
        needs.Until(() => is_ready);
        yield return needs.Wait();
        // After a failure the next step isn't taken.
        if (needs.HasFailed) yield break;
        setup(false);
    }

    /// <summary>
    /// While the entry cut-in is still to come, the season cup and the user cup fail their
    /// conditions and fall through to Invalid. This must be read before startEntryCutin lowers the
    /// flag.
    /// </summary>
    private Footer.TopModeButtonType FooterTab => m_manager.SelectRaceType switch
    {
        RaceType.SeasonCup when !m_manager.EntryCutinFlag => Footer.TopModeButtonType.GrandPrix,
        RaceType.UserCup when !m_manager.EntryCutinFlag => Footer.TopModeButtonType.Race,
        RaceType.SeasonEvent or RaceType.World or RaceType.SeasonCupHistory or RaceType.Pvp or RaceType.WorldContinuousLimited =>
            Footer.TopModeButtonType.GrandPrix,
        RaceType.TestRun => Footer.TopModeButtonType.Machine,
        RaceType.FriendMatch or RaceType.TutorialBattle or RaceType.CourseEditTestRun or RaceType.TeamCourseTimeAttack
            or RaceType.TeamBattleTestRun or RaceType.TeamBattleAttack => Footer.TopModeButtonType.Race,
        _ => Footer.TopModeButtonType.Invalid,
    };

    /// <summary>
    /// Calls on_ready at once where nothing has to be fetched, otherwise from the reply.
    /// </summary>
    private void Prepare(Action on_ready)
    {
        if (HasBackGround) m_scene_object.AddSceneWithTag(SceneID.BackGround);
        switch (m_manager.SelectRaceType)
        {
            case RaceType.Boot or RaceType.SeasonCup:
                // Null means not asked yet, while an empty list is an answer. The season is asked
                // for second because requestSeasonInfo looks at the list that the first reply
                // brings.
                if (m_manager.UnconfirmedRaceEntryList is not null) requestSeasonInfo(on_ready);
                else m_manager.RequestRaceUnconfirmed(_ => requestSeasonInfo(on_ready));
                break;
            // With a room list at hand or no id to ask about, the condition fails and the default
            // branch is ready at once.
            case RaceType.FriendMatch when m_manager.FriendRoomList is null
                && !string.IsNullOrEmpty(m_manager.SelectFriendMatchRaceUniqueId):
                m_manager.RequestRaceFriendWait(m_manager.SelectFriendMatchRaceUniqueId, 0, 0, (results, _, _) =>
                {
                    if (results is null) m_manager.FriendRoomList = null;
                    on_ready();
                });
                break;
            case RaceType.TutorialBattle:
                // Comes before wait adds this table to its needs, so the synchronization has been
                // requested by the time the table is waited for.
                UserDataHolder.UserInfo.Synchronize();
                ClearTutorialRace(on_ready);
                break;
            case RaceType.World:
                UserDataHolder.UserInfo.Synchronize();
                EnterNextStage(on_ready);
                break;
            case RaceType.CourseEditTestRun:
                m_manager.RequestPresetMachineList(_ => on_ready());
                break;
            case RaceType.TeamCourseTimeAttack:
                m_manager.TeamCourseTimeAttackUseStamina = 0;
                on_ready();
                break;
            default:
                on_ready();
                break;
        }
    }

    /// <summary>Roads that go straight into a race, or come from one into the next, need none.</summary>
    private bool HasBackGround => m_manager.SelectRaceType switch
    {
        RaceType.SeasonCup or RaceType.TutorialBattle or RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle => false,
        RaceType.World => m_manager.WaitingStartRaceEntryList is { Count: > 0 },
        RaceType.Pvp => m_manager.ConfirmedRaceEntryList is not { Count: > 0 },
        _ => true,
    };

    private void requestSeasonInfo(Action on_finished)
    {
        // One list with entries is enough to go on. If both are null or empty the season is asked
        // for, and the road goes on whatever the reply.
        if (m_manager.UnconfirmedRaceEntryList is { Count: > 0 } || m_manager.ConfirmedRaceEntryList is { Count: > 0 }) on_finished();
        else m_manager.RequestSeasonInfo(_ => on_finished());
    }

    /// <summary>The race just run was a lesson: it is done.</summary>
    private void ClearTutorialRace(Action on_ready)
    {
        // The first lesson that isn't cleared. Array.Find gives 0 when all are, which is also the
        // value for a road that didn't start a lesson, so 0 means nothing to report.
        int lesson = !m_manager.FlagTutorialBattle ? 0 : Array.Find(s_tutorial_races, static id => !MenuTutorialManager.CheckClear(id));
        if (lesson == 0)
        {
            on_ready();
            return;
        }
        // RequestClear takes no id, so the lesson is set here beforehand and reset in the reply,
        // whether it succeeded or not.
        MenuTutorialManager.GetInstance().ActiveTutorialId = lesson;
        MenuTutorialManager.RequestClear((is_cleared, _) =>
        {
            MenuTutorialManager.GetInstance().ActiveTutorialId = 0;
            // On failure on_ready isn't called; the scene is left instead.
            if (is_cleared) on_ready();
            else changeSceneBack(true);
        });
    }

    /// <summary>Automatic play enters the next race from here.</summary>
    private void EnterNextStage(Action on_ready)
    {
        // Without an entry, or with an empty machine slot, there is nothing to enter and the road
        // is ready as it is.
        if (m_manager.GetEntryInfoByIndex(0) is not { } entry || MenuUtility.GetMachine(entry.MachineSlot) is not { } machine)
        {
            on_ready();
            return;
        }
        // The entry and its machine are held in locals by now. Clearing keeps the next visit from
        // entering the same one again, and happens even if the check below ends the method.
        m_manager.ClearEntryInfo();
        if (m_manager.PrevManager is not MenuWorldManager world)
        {
            on_ready();
            return;
        }
        m_manager.RequestEntryRace(m_manager.SelectRaceInfo, machine.machineId, entry.BatteryItemId, world.SelectStageLevel, code =>
        {
            // Success and other errors go on alike; unmatched buffs alone need the steps below.
            if (code != ErrorCode.GAME_RACE_WORLD_UNMATCHED_BUFFS)
            {
                on_ready();
                return;
            }
            // Automatic play is told why it ends, and the stage is fetched anew before the road
            // goes on.
            if (MenuRaceSelectAutoPlay.GetFacade() is { } auto_play)
                auto_play.ResultFinishType = MenuRaceSelectAutoPlay.FinishType.ChangeBuff;
            world.RefleshRaceStageInfo(_ => on_ready());
        });
    }
}
