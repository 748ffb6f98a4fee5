/*
 * Runs races of the world map, either one stage at a time or, in WorldSeriesRace, several in a row
 * with one machine. Start, the MenuWorldManager, holds the selected map, stage and level, and
 * nearly every member reads them from there and copes with their absence. Prepare enters the next
 * race by itself when an entry is left on Road, and ReturnToStart leads back to the machine screen
 * or, through ToMap, to the map. After a race, AfterPayment refreshes the stage before the
 * challenges are shown. The series replaces the steps that would enter, refresh or look up a
 * single stage.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Menu;

/// <summary>A stage of the world map.</summary>
internal class WorldRace(MenuRaceSelectManager road) : RaceKind<MenuWorldManager>(road)
{
    /// <summary>
    /// MUSIC is added to the map's bgmId in PlayMusic, so bgmId 3 plays 44. LAST_HOUR is in
    /// seconds, the unit of TimeToEnter.
    /// </summary>
    private const int MUSIC = 41,
        BOSS_STAGE = 2,
        LAST_HOUR = 3600;

    public override Footer.TopModeButtonType RoadTab => Footer.TopModeButtonType.GrandPrix;
    public override bool HasBackGround => Road.WaitingStartRaceEntryList is { Count: > 0 };

    public override void CompleteRace()
    {
        // Fills in a race where none is selected and keeps a present one.
        if (Road.SelectRaceInfo is null && Start is { } world)
            Road.SelectRaceInfo = world.CreateRaceInfo();
    }

    /// <summary>Automatic play enters the next race from here.</summary>
    public override void Prepare(MenuRaceSelectManageScene hub, Action on_ready)
    {
        UserDataHolder.UserInfo.Synchronize();
        // Every path below ends in on_ready, at once or from a callback, because the hub waits for
        // it. The entry and machine are read before ClearEntryInfo, as the request further down
        // still needs the battery and machine id.
        if (Road.GetEntryInfoByIndex(0) is not { } entry || MenuUtility.GetMachine(entry.MachineSlot) is not { } machine)
        {
            on_ready();
            return;
        }
        Road.ClearEntryInfo();
        if (Start is not { } world)
        {
            on_ready();
            return;
        }
        // TimeToEnter is also 0 when no map is selected or its type is not in the switch, so those
        // cases refresh and go on without an entry.
        if (TimeToEnter <= 0) // the map has closed since the last race
        {
            world.RefleshRaceStageInfo(_ => on_ready());
            return;
        }
        Road.RequestEntryRace(Road.SelectRaceInfo, machine.machineId, entry.BatteryItemId, world.SelectStageLevel, code =>
        {
            // Any other code, success or error, goes on at once.
            if (code != ErrorCode.GAME_RACE_WORLD_UNMATCHED_BUFFS)
            {
                on_ready();
                return;
            }
            // The reason is left on the automatic play, where ReturnToStart picks it up and hands
            // it to ToMap.
            if (MenuRaceSelectAutoPlay.GetFacade() is { } auto_play)
                auto_play.ResultFinishType = MenuRaceSelectAutoPlay.FinishType.ChangeBuff;
            world.RefleshRaceStageInfo(_ => on_ready());
        });
    }

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupWorld();

    public override bool ReturnToStart(MenuRaceSelectManageScene hub)
    {
        MenuRaceSelectAutoPlay.FinishType why = MenuRaceSelectAutoPlay.GetFacade()?.ResultFinishType
            ?? MenuRaceSelectAutoPlay.FinishType.Invalid;
        // The machine screen needs a map and a single or continuous stage. If either is gone, the
        // player is sent to the map with the reason.
        if (
            Start is { SelectMapData: not null } world
            && (world.SelectStageData is not null || world.SelectContinuousStageData is not null)
        )
            MenuRaceSelectMachine.ChangeScene(Road);
        else
            ToMap(why);
        return true;
    }

    private void ToMap(MenuRaceSelectAutoPlay.FinishType why)
    {
        // A missing map, a restricted one and a limited series go to the map choice, with the
        // normal type standing in for a missing one. In the other branch a map is known to exist,
        // so Start can't be null there.
        if (Start?.SelectMapData is null or { worldType: World.WORLD_TYPE_RESTRICTED or World.WORLD_TYPE_CONTINUOUS_LIMITED })
            MenuWorldSelectMap.ChangeScene(
                Start,
                unlock_map_id_list: null,
                Start?.SelectMapData?.worldType ?? World.WORLD_TYPE_NORMAL,
                why,
                prev_scene_info: Start?.SelectPrevSceneInfo
            );
        else
            MenuWorldSelectStage.ChangeScene(
                Start,
                select_map_id: 0,
                select_stage_id: 0,
                select_level: 0,
                badge_manager: null,
                why,
                Start.SelectPrevSceneInfo
            );
    }

    public override (RaceSceneManager.SceneArgs.Type Type, int Music) InRace =>
        (
            Start?.SelectStageData is { } stage
            && MasterDataHolder.RaceWorldStage?.GetWorldStage(stage.raceWorldStageId)?.stageType == BOSS_STAGE
                ? RaceSceneManager.SceneArgs.Type.WORLD_BOSS
                : RaceSceneManager.SceneArgs.Type.WORLD_RACE,
            Start?.SelectMapData?.bgmId ?? 0
        );

    public override void AfterPayment(MenuRaceSelectManageScene hub, bool had_won_before)
    {
        if (Start is not { } world)
        {
            hub.openSceneResultRace();
            return;
        }
        // Stage and challenges are taken before the refresh, so the challenge screen gets those of
        // the race just run whatever the refresh does to the selection.
        RaceWorldStage? stage = world.SelectStageData;
        List<RaceWorldStageChallengeMaster>? challenges = world.SelectStageChallengeMaster;
        world.RefleshRaceStageInfo(_ => hub.ShowChallenge(world, stage, challenges));
    }

    public override void ShowResult(MenuRaceSelectManageScene hub, RaceConfirmedResult result)
    {
        hub.openSceneResultExp(result.AddExpPointInfo);
        MenuUtility.WaitCount(1, UserDataHolder.ItemList.SynchronizeAllIfNeeds); // the map waits for what was paid, and now the gauge runs
    }

    // The choice of a machine

    public override Footer.TopModeButtonType Tab => Footer.TopModeButtonType.GrandPrix;

    public override void PlayMusic() => SoundUtility.PlayBGM(MUSIC + (Start?.SelectMapData?.bgmId ?? 0));

    public override string TitleOf(RaceInfo race) =>
        Start is { SelectMapData: { worldType: not World.WORLD_TYPE_CONTINUOUS_LIMITED } map } world
            ? $"{race.name}, {MenuWorldManager.GetLevelText(map, world.SelectStageLevel)}"
            : race.name;

    public override string TimeLeft(RaceInfo race) =>
        TimeToEnter is < LAST_HOUR and var left ? TextTable.GetText("TEXT_ID_LIMIT_RECEPTION", GetRaceStartTimeLimitText(left, 60)) : "";

    public override CourseRecord? Course => Start?.SelectStageCourse;
    public override int TargetScore =>
        Start is { } world ? world.SelectStageLevelMaster?.Find(one => one.level == world.SelectStageLevel)?.totalEvaluation ?? 0 : 0;
    public override bool HasAdvice => Start?.SelectStageData?.raceAdviceId > 0;

    public override bool KeepsBestMachines => true;
    public override int BestMachineCourse => StageMaster?.raceCourseId ?? 0;
    /// <summary>
    /// The master row of the selected stage, or null when no stage is selected or the map's list
    /// lacks it. The best build and the advice both depend on it.
    /// </summary>
    public Protocol.Master.RaceWorldStageMaster? StageMaster =>
        Start is { SelectStageData: { } stage } world
            ? world.SelectMapStageMaster?.Find(row => row.raceWorldStageId == stage.raceWorldStageId)
            : null;

    public override EntryCost Cost
    {
        get
        {
            // Binds as "no world, or neither kind of stage". The default cost then means that
            // nothing is charged.
            if (Start is not { } world || world.SelectStageData is null && world.SelectContinuousStageData is null)
                return default;
            int item = MenuWorldManager.GetConsumeItemId(world.SelectMapData);
            // The buffs asked for depend on whether the map is paid in stamina, so the item has to
            // be known first.
            return new EntryCost(item, world.GetSelectStageConsumeCost(), world.GetActiveBuffList(MenuUtility.IsStamina(item)));
        }
    }
    public override bool CanChooseBattery => true;

    public override void Enter(MenuRaceSelectMachine screen, EntryInfo entry, Machine machine) =>
        screen.executeWorldEntry(Road, Start, entry, machine);

    public override bool GoBack()
    {
        if (Start is not null)
            ToMap(MenuRaceSelectAutoPlay.FinishType.Invalid);
        return true;
    }

    // Rules

    public override List<int>? RuleCategories => Start?.SelectStageData?.regulationCategoryList;
    public override List<RaceRegulationDetail>? PartsRules => Start?.SelectStagePartsRegulationList;
    public override List<RaceRegulationEffect>? EffectRules => Start?.SelectStageEffectRegulationList;

    public override void ShowRules(RaceInfo race) => Start?.InstantiateRegulationDialog();

    public override void FetchRules(RaceInfo race, Action on_known)
    {
        if (Start is { } world)
            world.RequestRegulationList(race.raceUniqueId, _ => on_known());
        else
            on_known();
    }

    public override long TimeToEnter =>
        Start?.SelectMapData?.worldType switch
        {
            World.WORLD_TYPE_NORMAL => long.MaxValue,
            World.WORLD_TYPE_EVENT or World.WORLD_TYPE_RESTRICTED or World.WORLD_TYPE_CONTINUOUS_LIMITED => TimeToDeadline,
            _ => 0,
        };
}

/// <summary>Stages of the world that are run one after the other with one machine.</summary>
internal sealed class WorldSeriesRace(MenuRaceSelectManager road) : WorldRace(road)
{
    public override bool HasBackGround => true;

    /// <summary>
    /// A series doesn't enter by itself here, so the entry on Road stays untouched.
    /// </summary>
    public override void Prepare(MenuRaceSelectManageScene hub, Action on_ready) => on_ready();

    public override bool LeadsToPage => true;

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupWorldContinuousLimited();

    public override void AfterPayment(MenuRaceSelectManageScene hub, bool had_won_before) => hub.openSceneResultRace();

    public override void ShowResult(MenuRaceSelectManageScene hub, RaceConfirmedResult result)
    {
        // Without experience to show, the hub is set up again instead of opening the result.
        if (result.AddExpPointInfo is not { } exp)
        {
            hub.setup(false);
            return;
        }
        // These three scenes are closed first, before the experience scene opens.
        foreach (SceneID id in (ReadOnlySpan<SceneID>)[SceneID.BackGround, SceneID.MenuMachineModel, SceneID.Footer])
            Road.SceneObject?.CloseSceneWithTag(id);
        hub.openSceneResultExp(exp);
    }

    /// <summary>
    /// The first stage's course stands for the whole series. An empty or missing list gives 0, for
    /// which RequestBestMachineCashe reads nothing.
    /// </summary>
    public override int BestMachineCourse => Start?.ContinuousStageList?.FirstOrDefault()?.course?.courseId ?? 0;
    public override bool CanChooseBattery => false;
    public override List<int>? RuleCategories => Start?.GetLastContinuousStageData()?.regulationCategoryList;
}
