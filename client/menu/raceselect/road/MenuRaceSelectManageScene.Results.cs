using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// After a race: the server closes and pays it, then the screens that tell of it.
public sealed partial class MenuRaceSelectManageScene
{
    /// <summary>True when there was something to confirm; the road goes on when that is done.</summary>
    private bool executeRaceResult()
    {
        if (m_manager.ConfirmedRaceResult is not null || m_manager.ConfirmedRaceEntryList is not { Count: > 0 } entries)
            return false;
        bool had_won_before = MenuTutorialManager.CheckClear(Definitions.Tutorial.RACE_OFFICIAL_FIRST_WIN);
        m_manager.RequestRaceConfirmed(entries, (is_confirmed, code) =>
        {
            if (is_confirmed)
            {
                m_manager.ConfirmedRaceEntryList?.Clear();
                if (m_untold_race is null)
                    GoOn();
                else
                    TellOutcome(m_manager.ConfirmedRaceResult!, [], "TEXT_ID_RACE_RESULT", GoOn);
            }
            else if (!ErrorTransition.IsInProgress)
            {
                if (code is ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID or ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID)
                    UgcStationDataStockHolder.SetDirtyRaces();
                changeSceneBack(true);
            }
        });
        return true;

        void GoOn() => m_manager.Kind.AfterPayment(this, had_won_before);
    }

    internal void openSceneResultRace()
    {
        if (m_manager.ConfirmedRaceResult is not { } result)
            return;
        m_manager.Kind.ShowResult(this, result);
        RefreshWhatWasPaid(result);
    }

    internal void OpenSeasonResult(RaceConfirmedResult result)
    {
        AddLevelUpPointInfo? exp = result.AddExpPointInfo;
        var args = new RaceSeasonResultHUD.SceneArgs
        {
            ResultList = result.RaceResultList ?? [],
            RacerPointInfo = result.AddRacerPointInfo,
            SeasonPointInfo = result.AddSeasonPointInfo,
            ResultRewardList = result.AddResultRewardList ?? [],
            ExpInfo = exp,
            RacerPointJoin = result.AddRacerPointJoin,
            RacerPointCompletion = result.AddRacerPointCompletion,
            RacerPointMaxContinuousPrizeCount = result.AddRacerPointMaxContinuousPrizeCount,
            BeforeMaxContinuousPrizeCount = result.BeforeMaxContinuousPrizeCount,
            AfterMaxContinuousPrizeCount = result.AfterMaxContinuousPrizeCount,
            RankText = m_manager.SeasonInfo?.classLevel?.image ?? "",
        };
        m_scene_object.OpenScene(
            SceneID.RaceSeasonCupResultHUD,
            args,
            (Action)(
                () =>
                {
                    if (exp is null)
                        setup(false);
                    else
                        openSceneResultExp(exp);
                }
            )
        );
    }

    /// <summary>Items that came with a new level are fetched again, and so is money: the header shows it.</summary>
    private static void RefreshWhatWasPaid(RaceConfirmedResult result)
    {
        bool is_exist_money = false;
        setDirtyAndCheckExistMoney(result.AddRacerPointInfo, ref is_exist_money);
        setDirtyAndCheckExistMoney(result.AddSeasonPointInfo, ref is_exist_money);
        setDirtyAndCheckExistMoney(result.AddExpPointInfo, ref is_exist_money);
        MenuUtility.SetDirty(Season.MILE_MEDAL);
        if (is_exist_money)
            UserDataHolder.ItemListMoney.Synchronize();
        result.AddRacerPointInfo = null;
        result.AddSeasonPointInfo = null;
        result.AddExpPointInfo = null;
    }

    private static void setDirtyAndCheckExistMoney(AddLevelUpPointInfo? add_levelup_info, ref bool is_exist_money)
    {
        foreach (SimpleItem item in (add_levelup_info?.levelUpList ?? []).SelectMany(static level => level?.addItemList ?? []))
            is_exist_money |= MenuUtility.SetDirty(item.itemId) == Definitions.Item.CATEGORY_MONEY;
    }

    internal void openSceneResultExp(AddLevelUpPointInfo? exp)
    {
        if (ExpGetDialog.IsNeedless(exp) && !MenuRaceSelectAutoPlay.CheckAutoMode()) // automatic play counts down there to the next race
        {
            WhenInFront(AfterExp); // who asks for it has yet to clear away what was shown
            return;
        }
        m_scene_object.OpenScene(SceneID.ExpGet, new ExpGetDialog.SceneArgs { ExpInfo = exp }, (Action)AfterExp);
        MenuRaceSelectAutoPlay
            .GetFacade()
            ?.StartWaitResult(static () =>
            {
                if (ExpGetDialog.GetFacade() is { } screen)
                    screen.FlagForceClose = true;
            });
    }

    private void AfterExp()
    {
        if (MenuRaceSelectAutoPlay.GetFacade() is { ResultFinishType: MenuRaceSelectAutoPlay.FinishType.Active } auto_play)
        {
            auto_play.SetupEntryNextStage();
            Fetch(AskForNextStep, () => setup(false), () => changeSceneBack(true));
        }
        else
            setup(false);
    }

    // Races that ran while the player was away

    /// <summary>Ran to its end without its player: it is paid now.</summary>
    private void TellLeftRace(RaceEntry left, string title) => m_manager.RequestRaceConfirmed([left], (_, _) =>
        {
            if (m_manager.ConfirmedRaceResult is { RaceResultList.Count: > 0 } result)
            {
                m_manager.ConfirmedRaceResult = null;
                AddLevelUpPointInfo? exp = result.AddExpPointInfo;
                string course = result.RaceResultList[0].courseName;
                TellOutcome(result, result.AddUgcChallengeItemList, title, () =>
                {
                    if (left.raceCategory == RaceCategory.TEAM_BATTLE_HIJACK)
                        AskWhichTimeCounts(left, course, () => setup(false));
                    else if (exp is { addPoint: > 0 })
                        openSceneResultExp(exp);
                    else
                        setup(false);
                });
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
            if (answer is not { isManualSave: true })
            {
                on_finished();
                return;
            }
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

        void Finish()
        {
            OpenResult.RememberRaces();
            on_finished();
        }
    }

    private static void TellOutcome(RaceConfirmedResult result, List<SimpleItem>? more, string title, Action on_read)
    {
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
        if (m_manager.UnconfirmedRaceEntryList is not { } computed || m_manager.UnconfirmedRaceResultList is null)
            return false;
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
        return true;
    }

    private void ShowHistory()
    {
        OpenSceneSeasonCupBestScoreDialog(m_manager.SeasonRaceList, m_manager.SeasonInfo?.courseRecord ?? 0, () =>
        {
            // The next race may run while the window stands open.
            m_manager.StartsAt = MenuRaceSelectSeasonCupTop.NextStart(m_manager.SeasonRaceList, TimeUtility.GetNowUnixTime());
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
        m_manager.ConfirmedRaceEntryList = [.. computed];
        computed.Clear();
        requestRacePreResult(m_manager.ConfirmedRaceEntryList[0], 0, StartType.Replay);
    }

    private bool HasRacesToSee => m_manager.UnconfirmedRaceEntryList is { Count: > 0 };

    /// <summary>Before races that have run since: they belong to the next one.</summary>
    private bool TellEndOfSeason()
    {
        if (m_manager.SeasonInfo is not { requiredConfirmSeasonIdList: [> 0 and var ended, ..] } season)
            return false;
        season.requiredConfirmSeasonIdList.RemoveAt(0);
        MenuRaceSelectSeasonCupInfo.ChangeScene(m_manager, !m_manager.FlagBoot, ended);
        return true;
    }

    /// <summary>True when a season has ended or begun that the player hasn't been shown.</summary>
    private bool executeSeasonResult()
    {
        if (m_manager is not { SelectRaceType: RaceType.SeasonCup, SeasonInfo: { } season })
            return false;
        if (TellEndOfSeason())
            return true;
        if (m_manager.FlagBoot || season.seasonDisplayNumber == 0 || season.seasonDisplayNumber == LocalData.GetInstance()?.SeasonNo)
            return false;
        MenuRaceSelectSeasonCupInfo.ChangeScene(m_manager, flag_start_season: true, 0);
        return true;
    }

    // Challenges

    internal void ShowChallenge(
        MenuWorldManager world,
        RaceWorldStage? stage,
        List<Protocol.Master.RaceWorldStageChallengeMaster>? challenges
    )
    {
        if (!world.CheckClearChallenge())
        {
            openSceneResultRace();
            return;
        }
        int old_level = MenuWorldManager.GetClearStageLevelMax(stage);
        stage = world.StageList?.Find(one => one.raceWorldStageId == stage?.raceWorldStageId) ?? stage;
        string name = stage is null ? "" : MenuUtility.GetWorldMapStageNameText(stage.raceWorldStageId);
        var arg = new MenuWorldDialog.Arg("TEXT_ID_CHALLENGE", name, "TEXT_ID_OK");
        arg.OnClosed.AddListener(openSceneResultRace);
        if (MenuWorldDialog.Instantiate(arg) is not { } dialog)
        {
            openSceneResultRace();
            return;
        }
        dialog.TakeAnyTouch();
        dialog.AddPartsChallenge(challenges, old_level, stage is null ? 0 : MenuWorldManager.GetClearStageLevelMax(stage));
        if (MenuRaceSelectAutoPlay.CheckAutoMode())
            MenuUtility.WaitMilliSecond(MenuRaceSelectAutoPlay.WaitSecondRaceResult * 1000, () =>
            {
                if (MenuRaceSelectAutoPlay.CheckAutoMode())
                    dialog.OnClickedButtonMain();
            });
    }

    internal void ShowStationChallenge(RaceConfirmedResult result, List<SimpleItem> rewards)
    {
        AddLevelUpPointInfo? exp = result.AddExpPointInfo;
        UgcStationDataStock stations = UgcStationDataStockHolder.GetInstance();
        if (stations.ListChallenge.UgcChallenge is { } challenge && challenge.maxCompleteRewardCount == challenge.completeRewardCount + 1)
            Footer
                .BadgeManager.GetInstance()
                .RemoveBadgeData(Definitions.Button.FOOTER_GREAT_PRIZE_UGC, Definitions.Badge.UGC_CHALLENGE_COUNT);
        stations.Home.SetDirtyAll();
        stations.ListChallenge.SetDirty();
        UgcStationDataListChallenge.SaveCompletedSymbolAndWon(
            UgcUtility.GetCurrentSymbolId(),
            result.RaceResultList?.FirstOrDefault()?.position == 1
        );
        if (
            MenuUtility.InstantiateRewardList(
                rewards,
                () => openSceneResultExp(exp),
                SelectDialog.DialogType.Reward,
                parent: null,
                TextTable.GetText("TEXT_ID_UGC_CHALLENGE_REWARD_DIALOG_BODY"),
                "TEXT_ID_UI_REWARD_STATION"
            )
            is null
        )
            openSceneResultExp(exp);
    }
}
