/*
 * Loads and sets up the screen on which a machine is chosen for a race. ChangeScene passes the
 * manager on, Gather stores it and lists what must be loaded, asked for and waited for, and Setup
 * then arranges the garage's panel and draws the view. The panel is a scene of its own: Gather
 * takes over one that is there or has one made, and OnFinished ends the visual body that Gather
 * began.
 */
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Menu;

/// <summary>Choose a machine for the race and enter it. The machine itself stands on the garage's panel beside this screen.</summary>
[SceneBehaviour]
public sealed partial class MenuRaceSelectMachine : MenuScreen
{
    private const int BELOW_THE_RACE = 288;

    private MenuRaceSelectManager? m_manager;
    private MenuPitboxMachineSlot? m_machine_slot;

    /// <summary>
    /// Needs m_manager, which Gather sets. Code that may run without a manager has to test
    /// m_manager first, as GetRegulationCategoryList does.
    /// </summary>
    private RaceKind Kind => m_manager!.Kind;

    public static void ChangeScene(MenuRaceSelectManager? manager)
    {
        if (manager is not null)
            SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.RaceSelectMachine, manager);
    }

    /// <summary>The garage's panel has its own.</summary>
    protected override bool HasBackGround => false;

    protected override void Gather(Needs needs, object?[] arg)
    {
        // If the arguments bring no manager a new one is made, so m_manager is not null from here
        // on.
        m_manager = arg.FirstOrDefault() as MenuRaceSelectManager ?? new MenuRaceSelectManager();
        m_manager.SceneObject = m_scene_object;
        m_scene_object.IsFrontOf = SceneID.PitboxMachineSlot;
        Kind.PlayMusic();
        if (ModelMachine.GetFacade() is null)
            needs.Scene(ModelMachine.AddScene());
        bool is_entered = false;
        // A panel that already has a manager is only pointed at this scene, and its visual body is
        // entered in the last step. A new manager enters before its scene is added, and is_entered
        // keeps the last step from doing it twice.
        if (MenuPitboxMachineSlot.GetFacade() is { Manager: { } garage })
            garage.SceneObject = m_scene_object;
        else
        {
            var made = MenuPitboxManager.Instantiate();
            made.SceneObject = m_scene_object;
            made.EnterVisualBody(flg: true, on_finished: null);
            is_entered = true;
            needs.Scene(MenuPitboxMachineSlot.AddScene(made));
        }
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListConsumeItem, UserDataHolder.ItemListParts);
        needs.Footer(new Footer.ChangeSelectInfo(Kind.Tab));
        needs.Then(() =>
        {
            // The course is requested only if the race has an id but 0 laps. With 3 laps, for
            // example, the request is skipped.
            if (m_manager.SelectRaceInfo is { laps: 0, raceUniqueId.Length: > 0 } race)
                needs.Answer((Action done) => m_manager.RequestCourseOf(race, code =>
                        {
                            // A failure does not keep the screen shut: it is noted for
                            // LookForCourse and loading goes on. Only when LeftGoneStation returns
                            // true is the screen left.
                            m_lacks_course = code != ErrorCode.SUCCESS_RESULT;
                            if (LeftGoneStation(m_manager, code))
                                needs.Leave();
                            else
                                done();
                        }));
            // Looked up this late because the panel's scene may have been added only by the steps
            // above.
            m_machine_slot = MenuPitboxMachineSlot.GetFacade();
            // Waits until the panel is set up and no machine is being built. If either of them
            // does not exist, it does not hold up the screen.
            needs.Until(() => m_machine_slot is not { FlagSetup: false } && ModelMachine.GetFacade() is not { FlagWaitBuildMachine: true });
        });
        needs.Then(() =>
        {
            if (!is_entered)
                m_machine_slot.OrNull()?.EnterVisualBody(flg: true, on_finished: null);
        });
    }

    protected override void Setup()
    {
        if (m_manager!.SelectRaceType == MenuRaceSelectManager.RaceType.CourseEditTestRun && m_manager.PresetMachineList is { } presets)
        {
            // For this screen they are the player's machines; the next synchronisation brings the real ones back.
            UserDataHolder.MachineList.Body.machineList = presets;
            UserDataHolder.MachineList.SetDirty();
        }
        // The panel may still carry settings from another screen, so its parts, camera and
        // callbacks are set here before the view is drawn.
        if (m_machine_slot is { } panel)
        {
            panel.Manager?.QivInfoManager?.SetupQivInfo();
            panel.SetTableOffset(BELOW_THE_RACE);
            panel.SetActiveTestRace(false);
            panel.SetActiveDetail(false);
            panel.SetActiveNaming(false);
            panel.SetActiveArrow(true);
            panel.SetCameraPosition(PositionId.CHASSIS);
            panel.SetMachineRotation(PositionId.CHASSIS);
            // The own score belongs to the selected machine, so it has to be compared with the
            // target again when the arrows are used.
            panel.OnClickedButtonArrow = updateView;
            panel.OnEvolutionItem = null;
            panel.DefaultFlagWithMachineShadow = true;
            panel.StartAnimation();
        }
        if (
            m_manager is
            { SelectRaceType: MenuRaceSelectManager.RaceType.UgcStationTestRun, PrevManager: UgcCreateRace.CreateRaceInfo create }
        )
            UgcCreateRace.InstantiateSelectMachineDialog(create);
        updateView();
        if (MenuTutorialManager.GetActiveTutorialId() == Definitions.Tutorial.WORLD_1_1)
            MenuTutorialManager.ShowWayAgain(Footer.GetSceneName(SceneID.RaceSelectMachine)); // he comes back from the tune-up
        // Advice is set up only if executeTutorial returns false, so the two do not start
        // together.
        if (!executeTutorial(dialog: null, Footer.SceneNameParam.Invalid))
            setupAdvice();
    }

    [CalledOnSceneFront]
    private void OnFront()
    {
        // Cost, batteries or records may have changed while another scene was in front. An
        // inactive base is left alone.
        if (m_obj_base.ActiveSelf)
            updateView();
    }

    [CalledOnSceneFinished]
    private void OnFinished(object? _) => MenuPitboxMachineSlot.GetFacade()?.EnterVisualBody(flg: false, on_finished: null);

    protected override void OnDestroyed()
    {
        MenuTutorialManager.DestoryArrow();
        // ShowCourse had this sprite made for this screen, so it ends here. It is null if no
        // picture came.
        m_course_picture?.Dispose();
    }

    /// <summary>Kinds of rules that the race has: 1 for parts, 2 for effects.</summary>
    public List<int>? GetRegulationCategoryList() => m_manager?.Kind.RuleCategories;
}
