using System.Collections;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>Choose a machine for the race and enter it. The machine itself stands on the garage's panel beside this screen.</summary>
[SceneBehaviour]
public sealed partial class MenuRaceSelectMachine : Component
{
    private const int WORLD_MUSIC = 41, PARTS_RULES = 1, EFFECT_RULES = 2, BELOW_THE_RACE = 288;

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator? m_animator;

    private SceneObject m_scene_object = null!;
    private MenuRaceSelectManager? m_manager;
    private MenuPitboxMachineSlot? m_machine_slot;
    private bool m_flag_use_battery;
    /// <summary>Best builds are kept by course or by the race of a station.</summary>
    private int m_best_machine_course_id;
    private long m_best_machine_ugc_id;

    public static void ChangeScene(MenuRaceSelectManager? manager)
    {
        if (manager is not null) SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.RaceSelectMachine, manager);
    }

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_obj_base.SetActive(false);
        m_manager = arg.FirstOrDefault() as MenuRaceSelectManager;
        if (m_manager is null) return;
        m_manager.SceneObject = scene_obj;
        StartRoutine(wait(m_manager));
    }

    private IEnumerator wait(MenuRaceSelectManager manager)
    {
        using var cover = new TouchCoverScope(SceneID.RaceSelectMachine);
        m_scene_object.IsFrontOf = SceneID.PitboxMachineSlot;
        PlayMusic(manager);
        FindBestMachineKey(manager);
        SceneRequest? model = ModelMachine.GetFacade() is null ? ModelMachine.AddScene() : null;
        SceneRequest? panel = null;
        bool is_entered = false;
        if (MenuPitboxMachineSlot.GetFacade() is { Manager: { } garage }) garage.SceneObject = m_scene_object;
        else
        {
            MenuPitboxManager made = MenuPitboxManager.Instantiate();
            made.SceneObject = m_scene_object;
            made.EnterVisualBody(true, null);
            is_entered = true;
            panel = MenuPitboxMachineSlot.AddScene(made);
        }
        UserDataBase[] tables = [UserDataHolder.MachineList, UserDataHolder.ItemListConsumeItem, UserDataHolder.ItemListParts];
        SceneRequest? footer = Footer.AddScene();
        var needs = new Needs(m_scene_object);
        needs.Table(tables);
        needs.Scene(model);
        needs.Scene(panel);
        needs.Scene(footer);
        yield return needs.Wait();
        if (needs.HasFailed) yield break;
        // for the course's picture
        if (manager.PrevManager is MenuWorldManager { SelectStageCourse: null, SelectStageData: { } stage } world)
        {
            bool has_answer = false;
            world.RequestCourseInfo(stage.raceUniqueId, _ => has_answer = true);
            while (!has_answer) yield return null;
        }
        m_machine_slot = MenuPitboxMachineSlot.GetFacade();
        while (m_machine_slot is { FlagSetup: false } || ModelMachine.GetFacade() is { FlagWaitBuildMachine: true }) yield return null;

        Footer.GetFacade()?.ChangeSelect(new Footer.ChangeSelectInfo(FooterTab(manager.SelectRaceType)));
        if (footer?.LoadedSceneObject is { } bar) bar.IsFrontOf = SceneID.RaceSelectMachine;
        if (!is_entered) m_machine_slot.OrNull()?.EnterVisualBody(true, null);
        if (manager.SelectRaceType == RaceType.CourseEditTestRun && manager.PresetMachineList is { } presets)
        {
            // For this screen they are the player's machines; the next synchronisation brings the real ones back.
            UserDataHolder.MachineList.Body.machineList = presets;
            UserDataHolder.MachineList.SetDirty();
        }
        setup();
    }

    private void setup()
    {
        m_obj_base.SetActive(true);
        m_animator.OrNull()?.Play("CM_SceneIn");
        if (m_machine_slot is { } panel)
        {
            panel.Manager?.QivInfoManager?.SetupQivInfo();
            panel.SetTableOffset(BELOW_THE_RACE);
            panel.SetActiveArrow(true);
            panel.SetCameraPosition(PositionId.CHASSIS);
            panel.SetMachineRotation(PositionId.CHASSIS);
            panel.OnClickedButtonArrow = updateView;
            panel.OnEvolutionItem = null;
            panel.DefaultFlagWithMachineShadow = true;
            panel.StartAnimation();
        }
        if (m_manager!.SelectRaceType == RaceType.UgcStationTestRun) UgcCreateRace.InstantiateSelectMachineDialog();
        updateView();
        if (!executeTutorial(null, Footer.SceneNameParam.Invalid)) setupAdvice();
    }

    [CalledOnSceneFront] private void OnFront() { if (m_obj_base.ActiveSelf) updateView(); }
    [CalledOnSceneFinished] private void OnFinished(object? _) => MenuPitboxMachineSlot.GetFacade()?.EnterVisualBody(false, null);
    protected override void OnDestroyed()
    {
        MenuTutorialManager.DestoryArrow();
        m_course_picture?.Dispose();
    }

    private static Footer.TopModeButtonType FooterTab(RaceType type) => type switch
    {
        RaceType.SeasonCup or RaceType.SeasonEvent or RaceType.World or RaceType.WorldContinuousLimited or RaceType.UgcStationTestRun
            or RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle => Footer.TopModeButtonType.GrandPrix,
        RaceType.CourseEditTestRun => Footer.TopModeButtonType.Invalid,
        _ => Footer.TopModeButtonType.Race,
    };

    private static void PlayMusic(MenuRaceSelectManager manager)
    {
        switch (manager.SelectRaceType)
        {
            case RaceType.SeasonEvent or RaceType.UserCup: SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Mode_Race_Event); break;
            case RaceType.FriendMatch: SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Mode_Everyone_Mode); break;
            case RaceType.World or RaceType.WorldContinuousLimited: SoundUtility.PlayBGM(WORLD_MUSIC
                + ((manager.PrevManager as MenuWorldManager)?.SelectMapData?.bgmId ?? 0)); break;
            case RaceType.TeamBattleTestRun or RaceType.TeamBattleAttack: 
                var team = manager.PrevManager as MenuTeamManager;
                MenuTeamManager.SetTeamBattleBgm(team is not { TeamInfo: { } own, TeamBattleTeamInfo: { } looked_at }
                    || own.userTeamId == looked_at.userTeamId);
                break;
            case RaceType.CourseEditTestRun or RaceType.UgcStationTestRun or RaceType.UgcStationFreeBattle
                or RaceType.UgcStationOwnerBattle: break;
            default: SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Mode_Race_Normal); break;
        }
    }

    private void FindBestMachineKey(MenuRaceSelectManager manager)
    {
        var world = manager.PrevManager as MenuWorldManager;
        m_best_machine_course_id = manager.SelectRaceType switch
        {
            RaceType.SeasonCup => manager.SelectRaceInfo?.course?.courseId ?? 0,
            RaceType.World => StageMaster(world)?.raceCourseId ?? 0,
            RaceType.WorldContinuousLimited => world?.ContinuousStageList?.FirstOrDefault()?.course?.courseId ?? 0,
            _ => 0,
        };
        m_best_machine_ugc_id = manager.SelectRaceType is RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle
            ? (manager.PrevManager as UgcRaceInfo)?.ugcId ?? 0 : 0;
    }

    private static Protocol.Master.RaceWorldStageMaster? StageMaster(MenuWorldManager? world) =>
        world?.SelectStageData is { } stage ? world.SelectMapStageMaster?.Find(row => row.raceWorldStageId == stage.raceWorldStageId)
        : null;

    /// <summary>Kinds of rules that the race has: 1 for parts, 2 for effects.</summary>
    public List<int>? GetRegulationCategoryList() => m_manager?.SelectRaceType switch
    {
        RaceType.SeasonCup => m_manager.SeasonInfo?.regulationCategoryList,
        RaceType.World => (m_manager.PrevManager as MenuWorldManager)?.SelectStageData?.regulationCategoryList,
        RaceType.WorldContinuousLimited => (m_manager.PrevManager as MenuWorldManager)?.GetLastContinuousStageData()
            ?.regulationCategoryList,
        RaceType.UgcStationTestRun when m_manager.PrevManager is UgcCreateRace.CreateRaceInfo create =>
            [.. create.HasPartsRules ? [PARTS_RULES] : Array.Empty<int>(), .. create.HasEffectRules ? [EFFECT_RULES] : Array.Empty<int>()],
        RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle => (m_manager.PrevManager as UgcRaceInfo)?.regulationCategoryList,
        _ => null,
    };
}
