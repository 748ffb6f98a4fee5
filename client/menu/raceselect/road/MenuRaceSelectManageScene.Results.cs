/*
 * Confirms finished races and leads through the screens that follow. executeRaceResult sends the
 * entries and, when they are accepted, lets Kind.AfterPayment choose how to go on.
 * openSceneResultRace has the Kind show the result and then refreshes what was paid; experience
 * comes after it through openSceneResultExp, and AfterExp returns to setup or readies the next
 * automatic race. All of them work on ConfirmedRaceResult, whose point infos are set to null after
 * the first showing, so later screens must hold their own references.
 */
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
        // An existing result means the confirmation is done, so false lets the caller go on to the
        // next step instead of sending the entries twice.
        if (m_manager.ConfirmedRaceResult is not null || m_manager.ConfirmedRaceEntryList is not { Count: > 0 } entries)
            return false;
        // Read before the request, because confirming this very race may be what clears the first
        // win.
        bool had_won_before = MenuTutorialManager.CheckClear(Definitions.Tutorial.RACE_OFFICIAL_FIRST_WIN);
        m_manager.RequestRaceConfirmed(entries, (is_confirmed, code) =>
        {
            if (is_confirmed)
            {
                m_manager.ConfirmedRaceEntryList?.Clear();
                // An untold race has its outcome told first, and GoOn then runs as that step's
                // callback.
                if (m_untold_race is null)
                    GoOn();
                else
                    TellOutcome(m_manager.ConfirmedRaceResult!, [], "TEXT_ID_RACE_RESULT", GoOn);
            }
            else if (!ErrorTransition.IsInProgress)
            {
                // The station or its race no longer exists, so the stored races are marked dirty
                // before going home.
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
        // The order matters: RefreshWhatWasPaid sets the point infos to null, so the screens must
        // take them first.
        m_manager.Kind.ShowResult(this, result);
        RefreshWhatWasPaid(result);
    }

    internal void OpenSeasonResult(RaceConfirmedResult result)
    {
        // Held in a local because the field is null by the time the screen closes and its callback
        // asks for the experience.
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
        // Money is fetched once, however many level-ups brought some: with two money items and one
        // other, all three are marked dirty but only one synchronization follows.
        bool is_exist_money = false;
        setDirtyAndCheckExistMoney(result.AddRacerPointInfo, ref is_exist_money);
        setDirtyAndCheckExistMoney(result.AddSeasonPointInfo, ref is_exist_money);
        setDirtyAndCheckExistMoney(result.AddExpPointInfo, ref is_exist_money);
        MenuUtility.SetDirty(Season.MILE_MEDAL);
        if (is_exist_money)
            UserDataHolder.ItemListMoney.Synchronize();
        // Set to null so that showing the same result again doesn't refresh the same items a
        // second time.
        result.AddRacerPointInfo = null;
        result.AddSeasonPointInfo = null;
        result.AddExpPointInfo = null;
    }

    private static void setDirtyAndCheckExistMoney(AddLevelUpPointInfo? add_levelup_info, ref bool is_exist_money)
    {
        // The |= evaluates its right side even when the flag is already true, so every item is
        // marked dirty. Missing infos, lists and levels count as empty.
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
        // In automatic play the wait closes the dialog by itself, provided it is still open when
        // the time comes.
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
            // The next stage is entered before fetching; setup then goes on with it, while a
            // failed fetch leads home.
            auto_play.SetupEntryNextStage();
            Fetch(AskForNextStep, () => setup(false), () => changeSceneBack(true));
        }
        else
            setup(false);
    }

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
        // Must be read before stage is replaced by its refreshed record. If the old record says
        // level 1 and the new one 2, the dialog receives 1 and 2; read afterwards, both would be
        // 2.
        int old_level = MenuWorldManager.GetClearStageLevelMax(stage);
        stage = world.StageList?.Find(one => one.raceWorldStageId == stage?.raceWorldStageId) ?? stage;
        string name = stage is null ? "" : MenuUtility.GetWorldMapStageNameText(stage.raceWorldStageId);
        var arg = new MenuWorldDialog.Arg("TEXT_ID_CHALLENGE", name, "TEXT_ID_OK");
        arg.OnClosed.AddListener(openSceneResultRace);
        // The result screen normally follows when the dialog closes. Without a dialog that event
        // never comes, so it is opened directly.
        if (MenuWorldDialog.Instantiate(arg) is not { } dialog)
        {
            openSceneResultRace();
            return;
        }
        dialog.TakeAnyTouch();
        dialog.AddPartsChallenge(challenges, old_level, stage is null ? 0 : MenuWorldManager.GetClearStageLevelMax(stage));
        MenuRaceSelectAutoPlay.GoOnLater(dialog.OnClickedButtonMain);
    }

    internal void ShowStationChallenge(RaceConfirmedResult result, List<SimpleItem> rewards)
    {
        // Kept for the callbacks below, since RefreshWhatWasPaid sets the field to null and the
        // reward dialog may close later than that.
        AddLevelUpPointInfo? exp = result.AddExpPointInfo;
        UgcStationDataStock stations = UgcStationDataStockHolder.GetInstance();
        Footer
            .BadgeManager.GetInstance()
            .RequestBadgeList(m_scene_object, [Definitions.Badge.UGC_CHALLENGE_COUNT], on_finished: null, is_awaited: false);
        stations.Home.SetDirtyAll();
        stations.ListChallenge.SetDirty();
        // Counts as won only if the first result has position 1; a missing result counts as not
        // won.
        UgcStationDataListChallenge.SaveCompletedSymbolAndWon(
            UgcUtility.GetCurrentSymbolId(),
            result.RaceResultList?.FirstOrDefault()?.position == 1
        );
        // Null means there is no dialog whose closing would lead on to the experience, so that
        // step is taken here.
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
