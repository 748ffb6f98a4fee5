using System.Collections;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// The machine place by place: what to change is chosen here, and what was changed is kept. Where the way back leads is written on the
/// garage's manager, which goes along through all screens of the tune-up.
/// </summary>
[SceneBehaviour]
public sealed partial class MenuTuneUpSetting : GarageScreen
{
    public sealed record Opening
    {
        public MenuPitboxManager? Manager { get; init; }

        /// <summary>The machine is shown over the whole screen at once.</summary>
        public bool IsPreview { get; init; }
        public bool OpensStatus { get; init; }
        public int StyleCondition { get; init; }

        /// <summary>Where the way back leads, with <see cref="PrevManager"/>.</summary>
        public int PrevSceneId { get; init; } = KEEP_WAY_BACK;
        public object? PrevManager { get; init; }

        /// <summary>Another build to show than the machine on the table has.</summary>
        public MachineSetting? MachineSetting { get; init; }
    }

    private const int KEEP_WAY_BACK = -1;

    [SceneData]
    private GameObject m_obj_preset_button = null!;

    private MenuPitboxSelectPosition? m_select_position;
    private Opening m_opening = new();

    private protected override SceneID Behind => SceneID.PitboxSelectPosition;

    /// <param name="flag_preview">The machine is shown over the whole screen at once.</param>
    /// <param name="prev_scene_id">Where the way back leads, with <paramref name="prev_manager"/>; -1 = where it led before.</param>
    /// <param name="machine_setting">Another build to show than the machine on the table has.</param>
    public static SceneRequest? ChangeScene(
        MenuPitboxManager? manager,
        bool flag_preview = false,
        object? prev_manager = null,
        bool flag_open_status = false,
        int selected_style_condition_index = 0,
        int prev_scene_id = KEEP_WAY_BACK,
        MachineSetting? machine_setting = null
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.ChangeScene(
                SceneID.TuneUpSetting,
                new Opening
                {
                    Manager = manager,
                    IsPreview = flag_preview,
                    OpensStatus = flag_open_status,
                    StyleCondition = selected_style_condition_index,
                    PrevSceneId = prev_scene_id,
                    PrevManager = prev_manager,
                    MachineSetting = machine_setting,
                }
            );

    protected override void Gather(Needs needs, object?[] arg)
    {
        m_opening = arg.Read<Opening>();
        MenuPitboxManager manager = FindManager(m_opening.Manager);
        if (m_opening.PrevSceneId != KEEP_WAY_BACK)
        {
            manager.PrevManager = m_opening.PrevManager;
            manager.PrevSceneId = m_opening.PrevSceneId;
        }
        manager.StyleCondition = 0;
        AskForMachine(needs, manager);
        needs.Answer((Action done) => MenuUtility.SetupPartsInstanceIdRentalBody(m_scene_object, done));
        AskForBuild(needs, m_opening.MachineSetting);
        needs.Then(() => needs.Scene(MenuPitboxSelectPosition.AddScene(m_manager, OnClickedButtonAutoSetting, OnClickedButtonVisualBody)));
        needs.Footer(() => FooterInfo);
    }

    protected override void Setup()
    {
        m_select_position = MenuPitboxSelectPosition.GetFacade();
        m_select_position.OrNull()?.StartSceneInAnimation();
        m_select_position.OrNull()?.SetOnClickEvent(OnClickedButtonIcon);
        TakePanel(MenuStatusMain.SceneType.TuneUpMachine, has_test_race: true, has_arrows: true, has_naming: true);
        TurnMachineTo(PositionId.CHASSIS);
        if (m_opening.IsPreview)
            Panel?.OnClickedButtonPreview();
        if (m_opening.OpensStatus)
            Panel?.InstantiateStatusMain(m_opening.StyleCondition);
        updateView();
        if (!MenuMissionTop.CheckBeginnerMissionClear() && !m_opening.IsPreview)
            setupTutorial(); // or home it goes, to the reward
    }

    private protected override void OnMachineChanged() => updateView();

    private void updateView()
    {
        if (IsDestroyed)
            return;
        m_select_position.OrNull()?.UpdateView();
        m_obj_preset_button.SetActive(true);
        Panel?.UpdateView();
        CanExecute =
            Current is { } current
            && MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is { } stored
            && MenuUtility.CheckChangeQiv(current.machinePartsSettingList, stored.machinePartsSettingList);
        StartRoutine(ShowShadow());

        IEnumerator ShowShadow()
        {
            while (IsBuilding)
                yield return null;
            Builder?.SetVisibleShadowForPreview(is_visible: true, with_adjust_position: true);
        }
    }

    protected override void OnDestroyed()
    {
        MenuTutorialManager.DestoryArrow();
        base.OnDestroyed();
    }
}
