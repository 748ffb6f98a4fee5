/*
 * Covers races at players' stations: the owner's test run of a race he is making, and battles at a
 * station, free or against its owner's machine. Both keep their rules in Road.RaceDetailInfo,
 * filled through Road.KeepRules, and read them back through the shared base. CompleteRace builds
 * Road.SelectRaceInfo from the object in Start, a race being created or an existing one. In
 * battles every answer about rules passes HasLeft first, because the race or its station may have
 * been removed in the meantime.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Menu;

/// <summary>Races at players' stations have rules that their owner has chosen.</summary>
internal abstract class StationRace<T>(MenuRaceSelectManager road) : RaceKind<T>(road)
    where T : class
{
    public override RaceUtility.Result.ResultBgmType ResultMusic => RaceUtility.Result.ResultBgmType.ResultFinishCourse;
    public override Footer.TopModeButtonType Tab => Footer.TopModeButtonType.GrandPrix;

    /// <summary>The station's own, also for who comes from a race and runs it again.</summary>
    public override void PlayMusic()
    {
        // Without a loaded station nothing is started, and whatever is playing goes on.
        if (UgcStationDataStockHolder.GetInstance().Home.Body is { } station)
            SoundUtility.PlayBGM(station.bgmId);
    }

    public override List<RaceRegulationDetail>? PartsRules => Road.RaceDetailInfo?.partsRegulationList;
    public override List<RaceRegulationEffect>? EffectRules => Road.RaceDetailInfo?.effectRegulationList;

    public override List<RaceInfo>? RacesOf(int category) => Road.FriendRaceInfoList;
}

/// <summary>The owner proves that his new race can be finished.</summary>
internal sealed class StationTestRace(MenuRaceSelectManager road) : StationRace<UgcCreateRace.CreateRaceInfo>(road)
{
    private const int PARTS_RULES = 1,
        EFFECT_RULES = 2;

    /// <summary>As on the pages before it, no tab leads away from a race that is being made.</summary>
    public override Footer.TopModeButtonType Tab => Footer.TopModeButtonType.Invalid;

    /// <summary>
    /// The race exists only as settings in Start, so the road's race info is built from them.
    /// </summary>
    public override void CompleteRace() => Road.SelectRaceInfo = UgcCreateRace.CreateRaceSelectRaceInfo(Start);

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupUgcStationTestRun(Start);

    public override bool ReturnToStart(MenuRaceSelectManageScene hub)
    {
        UgcCreateRace.ChangeScene(Start);
        return true;
    }

    public override bool LeadsToPage => true;

    public override (RaceSceneManager.SceneArgs.Type Type, int Music) InRace => (RaceSceneManager.SceneArgs.Type.UGC_TEST_RUN, 0);

    public override void Enter(MenuRaceSelectMachine screen, EntryInfo entry, Machine machine) =>
        screen.executeUgcStationTestRunEntry(Road, Start);

    public override bool GoBack()
    {
        // From the choice of a machine the way back is the detail settings, while after the race
        // ReturnToStart opens the creation page.
        MenuUserCupCreateDetailSetting.ChangeScene(Start);
        return true;
    }

    /// <summary>
    /// Null only without a Start. Both kinds of rules give [1, 2], effects alone give [2], and a
    /// race without rules gives an empty list.
    /// </summary>
    public override List<int>? RuleCategories =>
        Start is not { } create
            ? null
            :
            [
                .. create.HasPartsRules ? [PARTS_RULES] : Array.Empty<int>(),
                .. create.HasEffectRules ? [EFFECT_RULES] : Array.Empty<int>(),
            ];

    /// <summary>
    /// The rules are asked for with the settings themselves, as a race in the making has no id to
    /// look them up by.
    /// </summary>
    public override void FetchRules(RaceInfo race, Action on_known)
    {
        if (Start is not { } create)
            on_known();
        else
            UgcCreateRace.RequestUgcConfirmRegulation(create, 0, (parts, effects, _) =>
            {
                // The rules go to the road before on_known, since the waiting screen may read
                // PartsRules and EffectRules right away.
                Road.KeepRules(parts, effects);
                on_known();
            });
    }

    /// <summary>
    /// KeepRules is handed over as the callback, so rules that the dialog obtains end up on the
    /// road just as those from FetchRules do.
    /// </summary>
    public override void ShowRules(RaceInfo race) =>
        UgcCreateRace.InstantiateCreateInfoDialog(Start, PartsRules, EffectRules, Road.KeepRules);
}

/// <summary>A race at a station, alone or against its owner's machine. Only the owner's machine costs and pays.</summary>
internal sealed class StationBattleRace(MenuRaceSelectManager road, bool is_free_battle) : StationRace<UgcRaceInfo>(road)
{
    /// <summary>
    /// The price of an owner battle when no event sets another.
    /// </summary>
    private const int STAMINA = 8;
    /// <summary>
    /// Belongs to this instance. RaceKind.Of makes a new one at each call, which starts with null
    /// until ShowRules has had a successful answer.
    /// </summary>
    private ApiTavrinResponseUgcTimeAttackRankingRemunerationContent? m_ranking_reward;

    public override bool HasBackGround => false;

    /// <summary>
    /// The same race gives different info for a free and an owner battle, so the flag goes into it.
    /// </summary>
    public override void CompleteRace() => Road.SelectRaceInfo = UgcUtility.CreateRaceInfo(Start, is_free_battle, 0);

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupUgcStationBattle(is_free_battle);

    public override bool ReturnToStart(MenuRaceSelectManageScene hub)
    {
        // The last flag tells the station that an owner battle was just run. GoBack passes false,
        // because no race has been run when the choice is left.
        UgcStationMain.ChangeScene(Start, flag_open_race_list: false, !is_free_battle);
        return true;
    }

    public override (RaceSceneManager.SceneArgs.Type Type, int Music) InRace =>
        (is_free_battle ? RaceSceneManager.SceneArgs.Type.UGC_FREE_BATTLE : RaceSceneManager.SceneArgs.Type.UGC_OWNER_BATTLE, 0);

    public override void ShowResult(MenuRaceSelectManageScene hub, RaceConfirmedResult result)
    {
        // A free battle pays nothing, so the hub moves on without a result page. An owner battle
        // shows its challenge items if there are some, and otherwise only the experience.
        if (is_free_battle)
            hub.setup(false);
        else if (result.AddUgcChallengeItemList is { Count: > 0 } rewards)
            hub.ShowStationChallenge(result, rewards);
        else
            hub.openSceneResultExp(result.AddExpPointInfo);
    }

    // The choice of a machine

    public override bool KeepsBestMachines => true;
    /// <summary>
    /// Builds are kept by the station race's id, and 0 stands for no race.
    /// </summary>
    public override long BestMachineStationRace => Start?.ugcId ?? 0;
    /// <summary>
    /// A free battle costs the default, item 0 and amount 0. For an owner battle the event's price
    /// comes first: item 5 with quantity 3 gives EntryCost(5, 3). The event must end later than
    /// now, so with finishAt 1000 the price at 999 is the event's and at 1000 it is 8 stamina
    /// again.
    /// </summary>
    public override EntryCost Cost =>
        is_free_battle ? default
        : EventCost(Start) is { } cost ? new EntryCost(cost.itemId, cost.quantity)
        : new EntryCost(MenuUtility.ItemIdStamina, STAMINA);
    /// <summary>
    /// Only the owner battle has a cost, so only there is a battery offered.
    /// </summary>
    public override bool CanChooseBattery => !is_free_battle;

    public override void Enter(MenuRaceSelectMachine screen, EntryInfo entry, Machine machine) =>
        screen.executeUgcStationBattleEntry(Road, Start, entry, is_free_battle);

    /// <summary>What a race costs while an event runs that has a price of its own. Its result is shown for longer.</summary>
    public static SimpleItem? EventCost(UgcRaceInfo? race) =>
        UgcUtility.HasVaildTimeAttack(race, is_ignore_time: false) && TimeUtility.GetNowUnixTime() < race!.timeAttack[0].finishAt
            ? race.timeAttack[0].costItem.FirstOrDefault()
            : null;

    public override bool GoBack()
    {
        UgcStationMain.ChangeScene(Start, flag_open_race_list: false, flag_race_result_owner_battle: false);
        return true;
    }

    /// <summary>Its owner has taken the race away meanwhile.</summary>
    public static void LeaveGoneRace()
    {
        // The slot list still names the race that is gone, so it is marked dirty before the
        // station opens. Null is passed as the race for the same reason.
        UgcStationDataStockHolder.GetInstance().RaceSlotList.SetDirty();
        UgcStationMain.ChangeScene(race_info: null, flag_open_race_list: false, flag_race_result_owner_battle: false);
    }

    /// <summary>True when the race or its whole station has gone; then the player is already on his way.</summary>
    public static bool HasLeft(int code)
    {
        // A missing station leads to the map, since there is no station to return to; a missing
        // race leads back to its station. Other codes, success among them, change no scene and
        // give false.
        if (code == ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID)
        {
            // The station is forgotten before the map opens, while CurrentStationId still names
            // it.
            UgcUtility.ForgetStation(UgcStationDataStockHolder.GetInstance().CurrentStationId);
            UgcMap.ChangeScene();
        }
        else if (code == ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID)
            LeaveGoneRace();
        else
            return false;
        return true;
    }

    // Rules

    public override List<int>? RuleCategories => Start?.regulationCategoryList;

    public override void FetchRules(RaceInfo race, Action on_known)
    {
        // Without a station race there is no id to ask with, so the caller goes on with the rules
        // the road has.
        if (Start is not { } station_race)
            on_known();
        else
            UgcUtility.RequstUgcDetailInfo(station_race.ugcId, regulation_details: null, regulation_effects: null, (code, parts, effects) =>
            {
                // A change of scene is already under way. Calling on_known now would let the
                // screen that is being left carry on.
                if (HasLeft(code))
                    return;
                // Other failures leave the road's rules as they were but still reach on_known, or
                // the caller would wait for ever.
                if (code == ErrorCode.SUCCESS_RESULT)
                    Road.KeepRules(parts, effects);
                on_known();
            });
    }

    /// <summary>The rewards of an event come with it, and stay known.</summary>
    public override void ShowRules(RaceInfo race) =>
        UgcUtility.InstantiatesRaceInfoDialog(
            UgcUtility.GetCurrentSymbolId(),
            Start,
            PartsRules,
            EffectRules,
            m_ranking_reward,
            is_ignore_time: false,
            (code, parts, effects, reward) =>
            {
                // HasLeft stands first because it also moves the player away. After another
                // failure the rules and the reward already known are kept.
                if (HasLeft(code) || code != ErrorCode.SUCCESS_RESULT)
                    return;
                Road.KeepRules(parts, effects);
                // Kept so that the next ShowRules on this object can pass it to the dialog.
                m_ranking_reward = reward;
            }
        );
}
