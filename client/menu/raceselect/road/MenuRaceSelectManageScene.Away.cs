/*
 * Works off what the player still has to be told, one matter at a time, before the race menu goes
 * on. setupBoot checks the pending matters in a fixed order and starts the first it finds; most of
 * them end in setup(false), which leads on to the next. So that nothing is told twice, a matter is
 * taken out of its list or setting when it is told. executeSeasonResult and
 * executeAutoEntoryResult do the same for seasons and computed races, returning true when they
 * have taken over the screen. The pending lists live in m_manager, the remembered notes in
 * LocalData.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// What happened while the player was away, or was cut off before it was told.
public sealed partial class MenuRaceSelectManageScene
{
    /// <summary>Tells one matter, and comes back here for the next.</summary>
    internal void setupBoot()
    {
        if (m_manager.LeftRaceEntryList is [var left, ..])
        {
            // Taken out before the request, so the next pass goes on to the following race even if
            // this request fails.
            m_manager.LeftRaceEntryList.RemoveAt(0);
            TellLeftRace(left, "TEXT_ID_UI_RACE_LEFT");
            return;
        }
        if (LocalData.GetInstance()?.PvpPromotion is { } promotion)
        {
            MenuPvpResult.TellPromotion(promotion, () => setup(false));
            return;
        }
        if (LocalData.GetInstance() is { LevelUp: { } seen_in_part } settings)
        {
            // Cleared before the screen opens; otherwise the next pass would find the same
            // level-up again.
            settings.LevelUp = null;
            openSceneResultExp(seen_in_part);
            return;
        }
        // Null and 0 both mean there is no cleared world to tell.
        if (LocalData.GetInstance()?.ClearedWorldMap is > 0 and var cleared)
        {
            MenuWorldClear.Tell(cleared, () => setup(false));
            return;
        }
        if (LocalData.GetInstance()?.OpenResult is { } result)
        {
            OpenResult.Tell(result, () =>
            {
                // Ended only after the player has read the note, but before setup(false) looks for
                // the next matter.
                OpenResult.End();
                setup(false);
            });
            return;
        }
        if (LocalData.GetInstance()?.HasOpenDraw == true)
        {
            // Forgotten before the message appears, so the reminder comes once.
            MenuGashaManager.RememberOpenDraw(false);
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_DRAW_LEFT", () => setup(false));
            return;
        }
        // Last in the order, as it is an offer and not news. Without local data the flag reads as
        // not set, and the races are offered.
        if (HasRacesToSee && LocalData.GetInstance()?.FlagNotConfirmSeasonRace != true)
            OfferRaces();
        else
            GoBack();
    }

    /// <summary>Races of the season cup ran meanwhile: see them now?</summary>
    private void OfferRaces()
    {
        SelectDialog? dialog = MenuUtility.InstantiateMessageBoxYesNo(
            "TEXT_ID_CONFIRM_RACE_RESULT",
            yes =>
            {
                // The check box changes the flag at once in memory; it is saved here with the
                // answer, be it yes or no, if it is ticked.
                if (LocalData.GetInstance()?.FlagNotConfirmSeasonRace == true)
                    LocalData.Save();
                if (!yes)
                {
                    GoBack();
                    return;
                }
                // Must stand before setup(false), as executeSeasonResult acts only on the season
                // cup.
                m_manager.SelectRaceType = RaceType.SeasonCup;
                setup(false);
            },
            "TEXT_ID_RACE_RESULT"
        );
        dialog?.TakeReturn();
        dialog?.AddPartsObj(
            CheckBoxLayout.Instantiate(
                new CheckBoxLayout.Arg("TEXT_ID_SEASON_RACE_RESULT_CHECK_NOT_CONFIRM", Parent: null, IsChecked: false, is_checked =>
                {
                    if (LocalData.GetInstance() is { } settings)
                        settings.FlagNotConfirmSeasonRace = is_checked;
                })
            )
        );
    }

    /// <summary>Ran to its end without its player: it is paid now.</summary>
    private void TellLeftRace(RaceEntry left, string title) => m_manager.RequestRaceConfirmed([left], (_, _) =>
        {
            if (m_manager.ConfirmedRaceResult is { RaceResultList.Count: > 0 } result)
            {
                // Taken from the manager, because executeAutoEntoryResult would otherwise take
                // this result for season races and open the history.
                m_manager.ConfirmedRaceResult = null;
                AddLevelUpPointInfo? exp = result.AddExpPointInfo;
                string course = result.RaceResultList[0].courseName;
                TellOutcome(result, result.AddUgcChallengeItemList, title, () =>
                {
                    // Decides what follows the note: a hijack asks which time counts, other races
                    // show gained points if there are any, and the rest goes straight on.
                    if (left.raceCategory == RaceCategory.TEAM_BATTLE_HIJACK)
                        AskWhichTimeCounts(left, course, () => setup(false));
                    else if (exp is { addPoint: > 0 })
                        openSceneResultExp(exp);
                    else
                        setup(false);
                });
                // Doesn't wait for the reading: TellOutcome returns at once, and the callback
                // above comes later.
                RefreshWhatWasPaid(result);
            }
            else if (!ErrorTransition.IsInProgress)
                setup(false);
        });

    /// <summary>With a time on another course of the same round, the player couldn't say any more which one he keeps.</summary>
    private void AskWhichTimeCounts(RaceEntry left, string course, Action on_finished)
    {
        int round = Protocol.RaceId.Number<int>(left.raceUniqueId, 2);
        m_manager.RequestTeamBattleResultInfo(round, left.raceEntryId, left.raceCategory, answer =>
        {
            // Without an answer, or if the time needn't be saved by hand, there is nothing to
            // choose.
            if (answer is not { isManualSave: true })
            {
                on_finished();
                return;
            }
            // Remembered as long as the question is open; Finish replaces it with an empty call
            // once the choice is settled.
            OpenResult.RememberRaces(left);
            MenuUtility.InstantiateMessageBox(
                "TEXT_ID_UI_RACE_LEFT",
                TextTable.GetText("TEXT_ID_TEAM_BATTLE_RECORD_DETAIL")
                    + "\n\n"
                    + TextTable.GetText(
                        "TEXT_ID_TEAM_BATTLE_RECORD_LEFT",
                        course,
                        RaceUtility.RaceTimeToString(answer.thisTimeRecord),
                        RaceUtility.RaceTimeToString(answer.lastTimeRecord)
                    ),
                flag_message_center: true,
                "TEXT_ID_RECORD",
                () => m_manager.RequestTeamBattleRecordSave(round, left.raceEntryId, left.raceCategory, (code, _) =>
                    {
                        if (code == ErrorCode.SUCCESS_RESULT)
                            Finish();
                        else if (!ErrorTransition.IsInProgress)
                            AskWhichTimeCounts(left, course, on_finished); // it wasn't saved: the player chooses again
                    }),
                "TEXT_ID_NOT_RECORD",
                Finish
            );
        });

        // Reached by declining or by a successful save. A failed save doesn't come here, so the
        // race stays remembered while the question is put again.
        void Finish()
        {
            OpenResult.RememberRaces();
            on_finished();
        }
    }

    private static void TellOutcome(RaceConfirmedResult result, List<SimpleItem>? more, string title, Action on_read)
    {
        // Needs at least one result; TellLeftRace has checked the count before.
        RaceResult race = result.RaceResultList![0];
        OpenResult.Tell(
            new ResultNote
            {
                title = title,
                message = $"{race.raceName}: {OutcomeOf(race)}",
                rewards = [.. result.AddResultRewardList ?? [], .. more ?? []],
            },
            on_read
        );
    }

    /// <summary>Alone against the clock there are no places.</summary>
    private static string OutcomeOf(RaceResult race) =>
        race.time <= 0 ? TextTable.GetText("TEXT_ID_RETIRE")
        : race.raceCategory is RaceCategory.TEAM_COURSE or RaceCategory.TEAM_BATTLE_HIJACK ? RaceUtility.RaceTimeToString(race.time)
        : TextTable.GetText("TEXT_ID_RANK", race.position);

    private bool executeAutoEntoryResult()
    {
        // Null lists mean the races weren't fetched, which is different from an empty list:
        // nothing is shown, and the caller goes on.
        if (m_manager.UnconfirmedRaceEntryList is not { } computed || m_manager.UnconfirmedRaceResultList is null)
            return false;
        // First pass: the races are replayed and their list emptied. A later pass finds it empty
        // and comes to the history below, provided there is a confirmed result.
        if (computed.Count > 0)
        {
            replayAutoEntryUnconfirmedRace();
            return true;
        }
        if (m_manager.ConfirmedRaceResult?.RaceResultList is null)
            return false;
        if (m_manager.HistoryList is not null)
            ShowHistory();
        else
            m_manager.RequestSeasonRaceList(_ => ShowHistory());
        // True even while the list is still being requested: the history will take the screen when
        // the answer comes.
        return true;
    }

    private void ShowHistory()
    {
        // Three steps, each starting when the one before is closed: the best scores, the history,
        // then GoOn.
        OpenSceneSeasonCupBestScoreDialog(m_manager.SeasonRaceList, m_manager.SeasonInfo?.courseRecord ?? 0, () =>
        {
            // The next race may run while the window stands open.
            m_manager.StartsAt = MenuRaceSelectSeasonCupTop.NextStart(m_manager.SeasonRaceList, TimeUtility.GetNowUnixTime());
            // If no dialog could be made, nobody would close it, so the way on is taken directly.
            if (m_manager.InstantiateHistoryDialog(m_manager.SeasonRaceList, SceneID.RaceManageScene, GoOn, on_entry_button: null) is null)
                GoOn();
        });

        void GoOn()
        {
            if (m_manager.ConfirmedRaceResult is { } result)
                result.RaceResultList = null;
            setup(false);
        }
    }

    /// <summary>Shows the first of them; all are confirmed afterwards.</summary>
    private void replayAutoEntryUnconfirmedRace()
    {
        List<RaceEntry> computed = m_manager.UnconfirmedRaceEntryList!;
        if (m_fader == null)
            m_fader = Fader.Instantiate(new Fader.Arg(FaderScene.Dark, 0, GameObject.RectTransform));
        m_fader.OrNull()?.OpenFader(null);
        // A copy is needed, because the source list is emptied next. Races A, B and C end up here,
        // and A is replayed.
        m_manager.ConfirmedRaceEntryList = [.. computed];
        computed.Clear();
        requestRacePreResult(m_manager.ConfirmedRaceEntryList[0], 0, StartType.Replay);
    }

    private bool HasRacesToSee => m_manager.UnconfirmedRaceEntryList is { Count: > 0 };

    /// <summary>Before races that have run since: they belong to the next one.</summary>
    private bool TellEndOfSeason()
    {
        // Matches only if the first id is above 0; an empty or missing list or a leading 0 means
        // no ended season.
        if (m_manager.SeasonInfo is not { requiredConfirmSeasonIdList: [> 0 and var ended, ..] } season)
            return false;
        // Removed before the scene changes, so of [4, 5] season 4 is told now and 5 remains for
        // the next pass.
        season.requiredConfirmSeasonIdList.RemoveAt(0);
        MenuRaceSelectSeasonCupInfo.ChangeScene(m_manager, !m_manager.FlagBoot, ended);
        return true;
    }

    /// <summary>True when a season has ended or begun that the player hasn't been shown.</summary>
    private bool executeSeasonResult()
    {
        if (m_manager is not { SelectRaceType: RaceType.SeasonCup, SeasonInfo: { } season })
            return false;
        // An ended season comes before a new one, so the player hears of them in the order they
        // happened.
        if (TellEndOfSeason())
            return true;
        // A new season isn't announced during boot, nor when its number is 0 or equals the one
        // noted locally. Without local data any other number counts as new.
        if (m_manager.FlagBoot || season.seasonDisplayNumber == 0 || season.seasonDisplayNumber == LocalData.GetInstance()?.SeasonNo)
            return false;
        MenuRaceSelectSeasonCupInfo.ChangeScene(m_manager, flag_start_season: true, 0);
        return true;
    }
}
