/*
 * Leads a race through its displays as one coroutine. ShowRace opens paddock, power switch, start
 * signal, race and result one after the other through Show, which waits until each has closed; a
 * wish for a replay sends it round its loop again. The methods between build the arguments for
 * those displays from the race record, the result and the race type. Celebrate follows a result
 * that isn't watched again, with dialogs for records, places, messages and rewards. The result
 * arrives apart from the displays, and m_result_state tells whether the way goes on.
 */
using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The way through the displays, from the paddock to the rewards.</summary>
public sealed partial class RaceSceneManager
{
    private const int CELEBRATED_RACES_KEPT = 100;
    /// <summary>
    /// Gives 4 or 5. Drawn once for the manager, so a replay has its climax in the same lap as the
    /// race.
    /// </summary>
    private readonly int m_climax_lap = 4 + MathUtility.Random.Next(2);
    private bool m_is_record;

    /// <summary>Over when the display has closed. One that can't be loaded is passed over.</summary>
    private IEnumerator Show(SceneID id, object args, Action<object?>? on_finished = null, FadeTrigger? fade = null)
    {
        bool is_over = false;
        SceneRequest request = m_scene_object.OpenScene(id, args, fade);
        // The callback runs before the waiting coroutine goes on, so a caller can read what it
        // stored right after its yield.
        request.AddFinishedEvent(result =>
        {
            is_over = true;
            on_finished?.Invoke(result);
        });
        // A null scene ends the wait without calling on_finished here, so callers preset their
        // variables to what should hold then. The |= keeps a true that was set already.
        request.OnLoadEnd.AddListener(scene => is_over |= scene == null);
        while (!is_over)
            yield return null;
    }

    private IEnumerator ShowRace()
    {
        // Practice and skipped PvP races go straight to the race, without paddock, switch or start
        // signal.
        bool is_replay = RaceType == SceneArgs.Type.REPLAY,
            starts_at_once = IsPractice || m_args.MenuPvpManager?.pvpResultManager?.inRaceSkipFlg == true;
        if (!starts_at_once)
        {
            yield return Show(SceneID.RacePaddockHUD, Paddock());
            if (!is_replay)
                yield return Show(SceneID.RaceSwitchHUD, PowerSwitch());
        }
        // One pass is one viewing: the first is the race, further ones are replays. A break leads
        // to the closing steps and EndRace below, whereas the yield break leaves them out.
        while (true)
        {
            if (!starts_at_once)
            {
                RaceStartHUD.FinishArgs? start = null;
                if (IRaceAutoPlay.Current is { } auto_play)
                    auto_play.SetupRaceStart();
                yield return Show(SceneID.RaceStartHUD, StartSignal(is_replay), result => start = result as RaceStartHUD.FinishArgs);
                // A NORMAL race goes no further than its start signal here; it leaves the loop
                // like a start with an error, before a result is requested.
                if (start is { IsError: true } || RaceType == SceneArgs.Type.NORMAL)
                {
                    m_race_manager.SuspendPreRaceMode(); // or the machines are heard behind the cover
                    break;
                }
                // A replay has no new reaction to count. A start that gave no value counts as 0.
                if (!is_replay)
                    AddReaction(start?.Value ?? 0);
            }
            // Requested ahead, so that the answer can come while the race runs. After the race
            // both calls are made again, then with true, and there the coroutine does wait.
            if (!IsSeenWithResult)
            {
                RequestResult();
                WaitForResult(false); // the keys of the race count meanwhile
            }
            m_race_manager.SetupOfFinal();
            bool is_left = false;
            // A result of exactly true means that the race was seen to its end; null and false
            // count as left.
            yield return Show(SceneID.RaceInRaceHUD, Running(), at_its_end => is_left = at_its_end is not true);
            if (is_left)
                yield break; // for the title, after an error: the next start tells of the race
            RequestResult();
            WaitForResult(true);
            // Polls until the request has an outcome. Whatever isn't Received leaves the loop
            // without a result screen, and TooLate is explained to the player after it.
            while (m_result_state == ResultState.Requested)
                yield return null;
            if (m_result_state != ResultState.Received)
                break;

            bool wants_replay = false;
            yield return ShowResult(result => wants_replay = result is true);
            // With a revenge ticket used or bought the way ends here, without celebration or
            // replay.
            if (m_args.MenuPvpManager?.pvpResultManager is { } battle && (battle.useRevengeTicketFlg || battle.buyRevengeTicketFlg))
                break;
            // The time is saved after the first viewing, not after replays. The races are
            // remembered after that, and not if an error is already leading away.
            if (RaceType == SceneArgs.Type.TEAM_BATTLE && !is_replay)
            {
                yield return SaveBattleTime();
                if (!ErrorTransition.IsInProgress)
                    OpenResult.RememberRaces();
            }
            // Checked a second time, because the result display and the saving have run since the
            // first check.
            if (m_result_state != ResultState.Received)
                break;
            if (!wants_replay)
            {
                // WasCelebrated also notes the race as celebrated, so it must be asked once for a
                // race.
                if (!WasCelebrated())
                    yield return Celebrate();
                break;
            }
            is_replay = true;
            m_normal_result?.IsLookedAtAgain = true;
            // Set anew for the replay: team races now skip the start signal, while a PvP race that
            // was skipped the first time is shown with it.
            starts_at_once = IsPractice || IsForTeam;
            // The race has to be put back before it is made ready again.
            m_race_manager.RestoreForReplay();
            m_race_manager.ReadyRace();
        }
        if (m_result_state == ResultState.TooLate)
            yield return Tell("TEXT_ID_CAUTION_OUT_PHASE");
        // The farewell belongs to a finished last tutorial race, so a failed result goes without
        // it.
        if (RaceType == SceneArgs.Type.TUTORIAL_2 && m_result_state == ResultState.Received)
            yield return SayGoodbye();
        EndRace();
    }

    private static IEnumerator Tell(string text)
    {
        bool is_read = false;
        MenuUtility.InstantiateMessageBoxOk(text, () => is_read = true);
        while (!is_read)
            yield return null;
    }

    private static IEnumerator TellTeamPoints(int points)
    {
        bool is_read = false;
        // Without a dialog nobody would set is_read and the wait would never end.
        if (TeamPointGetDialog.Instantiate() is not { } dialog)
            yield break;
        dialog.Show(TeamPointGetDialog.DialogType.TeamBattle, points, () => is_read = true);
        while (!is_read)
            yield return null;
    }

    // Before the race

    private RacePaddockHUD.SceneArgs Paddock()
    {
        if (IsTutorial)
            SoundUtility.SetNextBGMFadeTime(5000);
        bool shows_status = IsForTeam || ShowsRacerClass;
        // Ghosts are left out. True sorts above false, so the descending order puts the player's
        // own run first, and as the sort is stable the others keep their order among themselves.
        return new RacePaddockHUD.SceneArgs
        {
            RaceName = m_record.name,
            PaddockData = new RacePaddockHUD.ForPaddock
            {
                Manager = m_race_manager,
                Machines =
                [
                    .. m_record
                        .raceRecordList.Where(static run => !RaceUtility.Result.IsGhostData(run))
                        .OrderByDescending(IsOwn) // a record that serves several players is in the order of lanes
                        .Select(run => (run, machine: m_record.machineList[run.machineIndex]))
                        .Select(entry => new MachineData
                        {
                            MachineName = entry.machine.name,
                            RacerName = entry.run.name,
                            RacerClass = ShowsRacerClass ? entry.machine.classLevel?.image ?? "" : "",
                            LaneNo = entry.run.startLane,
                            TotalStatus = shows_status ? RaceUtility.CalculateMachineTotalStatus(entry.machine) : 0,
                            IsOwn = IsOwn(entry.run),
                            IsNpc = RaceUtility.IsNpcMachineData(entry.machine),
                            UserDisplayData = entry.machine.userDisplayData!,
                        }),
                ],
            },
            FadeTrigger = SceneFade(),
            AdventureText = IsForTeam ? null : Texts(m_args.NpcMessageList),
            AppendType = RaceType switch
            {
                SceneArgs.Type.TUTORIAL_1 => RacePaddockHUD.AppendSceneType.TUTORIAL_1,
                SceneArgs.Type.TUTORIAL_2 => RacePaddockHUD.AppendSceneType.TUTORIAL_2,
                _ => RacePaddockHUD.AppendSceneType.NONE,
            },
        };
    }

    private RaceSwitchHUD.SceneArgs PowerSwitch() =>
        new()
        {
            Manager = m_race_manager,
            Machine = m_race_manager.GetMachineObject(m_target_lane_no),
            FadeTrigger = NewFade(),
            TargetLaneNo = m_target_lane_no,
            IsTutorial = RaceType == SceneArgs.Type.TUTORIAL_1,
        };

    /// <summary>
    /// With a target lane of 0 or below the player has no machine here: the display follows the
    /// first run's lane and treats the player as a spectator.
    /// </summary>
    private RaceStartHUD.SceneArgs StartSignal(bool is_replay) =>
        new()
        {
            EntryData = m_args.RaceEntryData,
            ChangeTime = RaceUtility.CreateStartTime((int)m_record.raceResultId),
            Manager = m_race_manager,
            TargetLane = m_target_lane_no > 0 ? m_target_lane_no : FirstRun.startLane,
            IsSpectator = m_target_lane_no <= 0,
            RaceTutorialID = m_args.RaceTutorialID,
            RaceName = m_record.name,
            LapCount = m_record.laps,
            FadeTrigger = NewFade(),
            IsReplay = is_replay,
            IsAsyncMode = RaceType == SceneArgs.Type.NORMAL,
            IsTutorial = RaceType == SceneArgs.Type.TUTORIAL_1,
        };

    // The race

    private RaceInRaceHUD.SceneArgs Running()
    {
        // Lap times come from the practice result, else from the team's, else there are none. The
        // climax lap is held down to the race's length: a race of 3 laps has it in lap 3, one of
        // 10 laps in lap 4 or 5. A run without a special move gets cut-in number 0.
        var args = new RaceInRaceHUD.SceneArgs
        {
            RaceName = m_record.name,
            StartList = Starters(),
            LapCount = m_record.laps,
            LapTimes = (m_practice_result?.LapTimes ?? m_team_result?.LapTimeList)?.ToArray(),
            IsTimeAttack = IsForTeam || IsPractice && ResultRows.Count < 2, // a station's keeper runs along in a practice race
            IsNoLive = IsPractice,
            IsNoOrderPlate = RaceType == SceneArgs.Type.COURSE_EDIT_TEST_RUN,
            ClimaxLap = Math.Min(m_climax_lap, m_record.laps), // short races have it in their last one
            Manager = m_race_manager,
            FadeTrigger = NewFade(),
            ForPvpRaceSkip = m_args.MenuPvpManager?.pvpResultManager?.inRaceSkipFlg ?? false,
            VoiceType = Voice,
            RetireReasonOf = lane =>
                RaceUtility.Result.GetRetireReason(m_args.RaceResultAdviceTriggerId, ResultRows.Find(row => row.LaneNo == lane)),
            SpecialMoveCutinNo = RunOn(m_target_lane_no) is { shortCutFlagStatus: not 0 } run
                ? ResourceUtility.GetSpecialMoveData(run.shortCutFlagStatus)?.HudCutinNo ?? 0
                : (short)0,
        };
        (args.PlaySoundType, args.WorldBGMOffset) = RaceType switch
        {
            SceneArgs.Type.WORLD_RACE or SceneArgs.Type.UGC_OWNER_BATTLE => (RaceInRaceHUD.SoundType.World_Race, m_args.WorldBGMOffset),
            SceneArgs.Type.WORLD_BOSS => (RaceInRaceHUD.SoundType.World_Boss, m_args.WorldBGMOffset),
            SceneArgs.Type.PVP => (RaceInRaceHUD.SoundType.Gekisou_Battle, m_args.WorldBGMOffset),
            SceneArgs.Type.TEAM_COURSE_TIME_ATTACK => (RaceInRaceHUD.SoundType.Practice, 0),
            SceneArgs.Type.TEAM_BATTLE => (RaceInRaceHUD.SoundType.Team_Battle, 0),
            _ when IsPractice => (RaceInRaceHUD.SoundType.Test_Run, 0),
            _ => (
                m_args.RaceEntryData?.raceCategory == RaceCategory.OFFICIAL
                    ? RaceInRaceHUD.SoundType.Official_Cup
                    : RaceInRaceHUD.SoundType.Normal_PVP,
                0
            ),
        };
        // Has to follow the choice by race type, since music that was selected replaces it.
        if (m_args.SelectedBGM > 0)
        {
            args.PlaySoundType = RaceInRaceHUD.SoundType.Selected_BGM;
            args.SelectedBGM = m_args.SelectedBGM;
        }
        return args;
    }

    /// <summary>Rows of its own for the display: nobody has a place yet.</summary>
    private List<RankData> Starters()
    {
        // A deep copy, because the places are overwritten below and the result screen still needs
        // the real ones.
        List<RankData> rows = [.. ResultRows.DeepClone()!.OrderBy(static row => row.LaneNo)];
        // Everybody starts as first, except those who retire: their mark is kept for the display.
        foreach (RankData row in rows)
            if (row.ResultRank != RankData.Rank.Retire)
                row.ResultRank = RankData.Rank.Rank_1st;
        return rows;
    }

    // After the race

    private IEnumerator ShowResult(Action<object?> on_finished)
    {
        // Has no yield of its own, so all of this runs at the call, before the display is opened.
        // A practice result goes before a team result, and a normal one must exist if both are
        // missing.
        MissionAchievementDisplay.Flush();
        OpenResult.End();
        // A battle that is saved by hand isn't remembered yet; ShowRace does it after
        // SaveBattleTime.
        if (m_battle_result is not { isManualSave: true })
            OpenResult.RememberRaces();
        if (m_practice_result is { } practice)
        {
            practice.Manager = m_race_manager;
            return Show(SceneID.RacePracticeResultHUD, practice, on_finished, NewFade());
        }
        if (m_team_result is { } team)
        {
            team.Manager = m_race_manager;
            return Show(SceneID.RaceTeamCourseTimeAttackResultHUD, team, on_finished, NewFade());
        }
        m_normal_result!.Manager = m_race_manager;
        // An own row without a time above zero can't be a new record, even if IsMyBest would say
        // so.
        m_normal_result.IsNewRecord = m_normal_result.ResultList.Find(static row => row.IsOwn) is { ResultTime: > 0 } own && IsMyBest(own);
        // Only now the rows have their last order, and the screen finds a row's machine by its place in it.
        m_normal_result.SettingList ??= RaceUtility.Result.SetupResultMachineSettings(m_normal_result.ResultList, m_record);
        // Needs the settings from the line before, which stand in the same order as the rows.
        m_normal_result.DisableRegisterBestMachine = isDisableRegisterBestMachine(m_normal_result.ResultList, m_normal_result.SettingList);
        if (IsTutorial)
            m_normal_result.ResultList.ForEach(static row => row.ProfileID = ""); // nobody has a profile to look at
        return Show(SceneID.RaceResultHUD, m_normal_result, on_finished, NewFade());
    }

    /// <summary>A past race that is watched again. Of a player's cup also rounds that were missed are first seen from the list of its
    /// races: the device knows which ones.</summary>
    private bool WasCelebrated()
    {
        // Races from the season cup's history count as celebrated without a look at the stored
        // list.
        if (m_args.TransitionParam is { SelectRaceType: MenuRaceSelectManager.RaceType.SeasonCupHistory })
            return true;
        // Races other than those of a player's cup aren't noted, so they are celebrated whenever
        // they come here.
        if (m_args.RaceEntryData is not { raceCategory: RaceCategory.USER_CUP, raceEntryId: long race })
            return false;
        if (LocalData.GetInstance()?.CelebratedCupRaces.Contains(race) == true)
            return true;
        // Keeps the newest 99 and adds this one at the end, which makes 100 at most; the oldest
        // falls out. Noted before the celebration begins, so one that is broken off doesn't come
        // again.
        LocalData.Change(settings =>
            settings.CelebratedCupRaces = [.. settings.CelebratedCupRaces.TakeLast(CELEBRATED_RACES_KEPT - 1), race]
        );
        return false;
    }

    /// <summary>
    /// Team results get a record dialog and their points. Otherwise the player's own row gets a
    /// rank dialog if its rank lies below Rank_2nd where winners alone count, or below Rank_4th
    /// elsewhere. Messages and rewards follow in both cases.
    /// </summary>
    private IEnumerator Celebrate()
    {
        if (m_team_result is { } team)
        {
            // In a team battle the flags of the result aren't enough: m_is_record must be set as
            // well. The points below are told either way.
            bool counts = RaceType != SceneArgs.Type.TEAM_BATTLE || m_is_record;
            if (counts && (team.IsNewCourseRecord || team.IsNewMyBsetRecord))
                yield return Show(SceneID.RaceResultNewRecordDialog, NewRecord(team));
            if (team.GetTeamPoint > 0)
                yield return TellTeamPoints(team.GetTeamPoint);
        }
        else if (
            m_normal_result?.ResultList.Find(static row => row.IsOwn) is { } own
            && own.ResultRank < (IsForWinners ? RankData.Rank.Rank_2nd : RankData.Rank.Rank_4th)
        )
            yield return Show(
                SceneID.RaceResultRankDialog,
                new RaceResultRankDialog.SceneArgs
                {
                    ResultRank = own.ResultRank,
                    IsLast = own.ResultRank != RankData.Rank.Rank_1st && m_normal_result.ResultList[^1] == own,
                    IsMyBest = IsMyBest(own),
                    IsCourseRecord = IsCourseRecord(own),
                }
            );
        // Tutorial races end after the rank, without messages or a list of rewards.
        if (IsTutorial)
            yield break;

        List<string> texts = Texts(m_message_list);
        // Messages need a reader, so they are left out while the game plays by itself; the rewards
        // are still shown.
        if (texts.Count > 0 && IRaceAutoPlay.Current is not { IsAutomatic: true })
        {
            DialogShade.Await();
            yield return Show(SceneID.Talk, new TalkScene.Arg { LeadsToWindow = m_reward_list.Count > 0 }.SetTexts(texts));
        }
        if (m_reward_list.Count > 0)
            yield return ShowRewards();
    }

    /// <summary>Closes by itself while the game plays by itself.</summary>
    private IEnumerator ShowRewards()
    {
        // A win needs at least two rows with the player's own in first place. Someone who ran
        // alone gets the title for taking part.
        bool is_read = false,
            is_won =
                m_normal_result?.ResultList is { Count: > 1 } places
                && places.Exists(static row => row is { IsOwn: true, ResultRank: RankData.Rank.Rank_1st });
        DialogShade.Await();
        SelectDialog? dialog = MenuUtility.InstantiateRewardList(
            m_reward_list,
            () => is_read = true,
            is_won ? SelectDialog.DialogType.Reward : SelectDialog.DialogType.Normal,
            message: m_record.name,
            title: is_won ? "TEXT_ID_UI_REWARD_WON" : "TEXT_ID_UI_REWARD_TAKING_PART"
        );
        // Ends also when the dialog couldn't be made or has been destroyed, since then nobody may
        // set is_read.
        while (!is_read && dialog.IsAlive())
        {
            if (IRaceAutoPlay.Current?.CheckWaitTime(IRaceAutoPlay.WaitSecondRaceResult) ?? false)
                dialog.Close(() => is_read = true);
            yield return null;
        }
    }

    private RaceResultNewRecordDialog.SceneArgs NewRecord(RaceTeamCourseTimeAttackResultHUD.SceneArgs team)
    {
        // Battle and course time attack have rankings of different kinds: one pair of lists is
        // filled and the other stays null. If the run beat both records, the course record is the
        // one announced.
        bool is_battle = RaceType == SceneArgs.Type.TEAM_BATTLE;
        return new RaceResultNewRecordDialog.SceneArgs
        {
            RaceName = team.RaceName,
            NewRecordType = team.IsNewCourseRecord
                ? RaceResultNewRecordDialog.NewRecordType.CourseRecord
                : RaceResultNewRecordDialog.NewRecordType.MyBestRecord,
            BeforeTeamRankingList = is_battle ? null : team.BeforeTeamRankingList,
            AfterTeamRankingList = is_battle ? null : team.AfterTeamRankingList,
            BeforeTeamBattleHijackResultRankingList = is_battle ? team.BeforeTeamBattleHijackRaceResultRanking : null,
            AfterTeamBattleHijackResultRankingList = is_battle ? team.AfterTeamBattleHijackRaceResultRanking : null,
            MenuTeamManager = Team,
        };
    }

    /// <summary>Only stages of the world keep best times.</summary>
    private bool IsMyBest(RankData own)
    {
        // Without a world, a selected stage or a run on that lane there is nothing to compare
        // with.
        if (World is not { SelectStageData: { } stage } world || RunOn(own.LaneNo) is not { } run)
            return false;
        // When the map has time attack data, the stage it names is the one that keeps times;
        // otherwise the world is asked about this stage.
        bool keeps_times = MenuWorldManager.GetTimeAttackData(world.SelectMapData) is { } attack
            ? attack.raceWorldStageId == stage.raceWorldStageId
            : world.IsSaveRecord(stage.raceWorldStageId);
        // An old time of -1 makes the new one a best, and 0 rules it out. Otherwise it must be
        // strictly faster: 60 beats 61, but an equal time doesn't count.
        return keeps_times && (run.oldBestRecordTime == -1 || run.oldBestRecordTime != 0 && run.oldBestRecordTime > own.ResultTime);
    }

    /// <summary>The stage or the station is as it was before the race. At a station the keeper's time counts as well.</summary>
    private bool IsCourseRecord(RankData own) =>
        RaceType == SceneArgs.Type.UGC_OWNER_BATTLE
            ? own is { ResultRank: RankData.Rank.Rank_1st, ResultTime: > 0 }
                && UgcUtility.GetCurrentRaceInfo() is { bestTime: var station_record }
                && (station_record < 1 || own.ResultTime < station_record)
            : IsMyBest(own) && World?.SelectStageData?.topRecordInfo is [{ time: > 0 and var record }, ..] && own.ResultTime < record;

    /// <summary>
    /// Null becomes an empty list, so callers can count the texts without a test; the text ids of
    /// several messages are joined in order.
    /// </summary>
    private static List<string> Texts(List<NpcMessage>? messages) => [.. (messages ?? []).SelectMany(static message => message.textIdList)];
}
