/*
 * Shows the selected machine with its name, score and slot marks, and lets the player turn it or
 * step to another. OnInitializeEnd takes the manager from the scene arguments and starts wait,
 * which holds until the machine list is synchronized and the model scene is loaded, then builds
 * the selected slot and sets FlagSetup. Later slot changes run through ChangeSlot to the manager,
 * which changes the selected index and the model, and come back to UpdateView. The selected index
 * lives in MenuUtility and is shared with the manager, so this component keeps no copy.
 */
using System.Collections;
using Tavrin.Client.GameData;
using Tavrin.Client.Race;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Menu;

/// <summary>The machine on the table, beside the screens that work with it: its picture turns under the finger, arrows bring the next one.</summary>
[SceneBehaviour]
public sealed partial class MenuPitboxMachineSlot : Component
{
    public enum FacadeType { MachineSlot, Num }

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator? m_animator;
    [SceneData] private RenderTextureController m_render_texture_controller = null!;
    [SceneData] private Sprite[] m_sprite_pit_icons = [];
    [SceneData] private Image? m_image_pit_icon;
    [SceneData] private Label? m_text_machine_name;
    [SceneData] private Label? m_text_nickname;
    [SceneData] private Label? m_text_score;
    [SceneData] private GameObject? m_obj_arrow_l;
    [SceneData] private GameObject? m_obj_arrow_r;
    /// <summary>One for each machine; the selected one's is bright.</summary>
    [SceneData] private GameObject? m_obj_navi_on;
    [SceneData] private GameObject? m_obj_navi_off;

    private SceneObject m_scene_object = null!;
    private MenuPitboxManager? m_manager;
    /// <summary>
    /// Stays null until wait has found the model scene; camera calls before that do nothing.
    /// </summary>
    private PreviewCamera? m_machine_preview_camera;

    public MenuPitboxManager? Manager => m_manager;
    public SceneObject SceneObject => m_scene_object;
    /// <summary>
    /// Becomes true when the first slot change has called back. Until then OnUpdate leaves camera
    /// and model alone.
    /// </summary>
    public bool FlagSetup { get; private set; }
    public bool DefaultFlagWithMachineShadow { get; set; } = true;
    public Action? OnClickedButtonArrow { get; set; }
    public Action? OnEvolutionItem { get; set; }

    /// <summary>
    /// Worked out anew on each read, so a machine gained meanwhile counts at once. Machines beyond
    /// the slot limit can't be reached by the arrows.
    /// </summary>
    private static int SlotCount => Math.Min(MenuUtility.GetMachineCount(), MenuUtility.GetMachineSlotMax());

    public static MenuPitboxMachineSlot? GetFacade(FacadeType type = FacadeType.MachineSlot) => type == FacadeType.MachineSlot ? SceneStock.GetSceneObject(SceneID.PitboxMachineSlot)?.FindFacade<MenuPitboxMachineSlot>() : null;
    /// <summary>
    /// The manager given here arrives as the first argument of OnInitializeEnd.
    /// </summary>
    public static SceneRequest? AddScene(MenuPitboxManager manager) => SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.PitboxMachineSlot, manager);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_manager = arg.FirstOrDefault() as MenuPitboxManager;
        // Without a manager wait never starts, so FlagSetup stays false.
        if (m_manager is null) return;
        m_manager.MachineSlot = this;
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        // Hidden until StartAnimation, so a half-built table isn't seen.
        m_obj_base.SetActive(false);
        m_scene_object.IsFrontOf = SceneID.MenuMachineModel;
        // The model scene is added only if it isn't there yet. A null request counts as nothing to
        // wait for; the loop below then depends on the machine list alone.
        SceneRequest? model = ModelMachine.GetFacade() is null ? ModelMachine.AddScene() : null;
        while (!UserDataHolder.MachineList.IsSynchronized() || model is { isDone: false }) yield return null;
        // Looked up again, because the scene may have arrived during the wait.
        m_manager!.ModelMachine = ModelMachine.GetFacade();
        if (m_manager.ModelMachine.OrNull() is { } machine)
        {
            m_machine_preview_camera = machine.GetComponent<PreviewCamera>();
            m_machine_preview_camera.OrNull()?.ResetCameraTuneUp(PositionId.CHASSIS);
            m_render_texture_controller.SetTargetCamera(machine.Camera);
        }
        UpdateView();
        // A remembered index can lie past the end: with index 4 and 3 slots, slot 0 is taken.
        int slot = MenuUtility.SelectMachineSlotIndex < SlotCount ? MenuUtility.SelectMachineSlotIndex : 0;
        // Forced, because the slot is usually the selected one already, and the manager would
        // otherwise return without building anything.
        ChangeSlot(slot, true, () => FlagSetup = true);
    }

    protected override void OnUpdate()
    {
        if (m_machine_preview_camera == null || !FlagSetup) return;
        // The camera is told whether the first thing under the finger is the picture itself, so a
        // touch that lands on something above it doesn't count.
        m_machine_preview_camera!.UpdateAction(UIRaycastWrapper.GetCurrentTouchRaycast(true).FirstOrDefault().OrNull()?.GameObject == m_render_texture_controller.GameObject);
        m_manager?.ModelMachine.OrNull()?.UpdateRotation();
    }

    private void ChangeSlot(int slot, bool force, Action? on_finished) => m_manager?.ChangeMachineSlot(slot, force, _ =>
    {
        UpdateView();
        on_finished?.Invoke();
    }, DefaultFlagWithMachineShadow);

    public void OnClickedButtonArrowL() => Turn(-1);
    public void OnClickedButtonArrowR() => Turn(1);

    /// <summary>Unsaved changes are asked about first.</summary>
    private void Turn(int way)
    {
        // One machine has no neighbour. The check also keeps the modulo below from dividing by
        // zero.
        if (SlotCount < 2 || m_manager is null) return;
        SoundUtility.PlayMenuSE_GENERALPRESS();
        m_manager.OnPrevClickedChangeSceneButton(goes =>
        {
            // The answer may come after this screen has been destroyed.
            if (!goes || IsDestroyed) return;
            // SlotCount is added so that a step left of 0 stays positive: with 3 slots, (0 - 1 +
            // 3) % 3 = 2, and (2 + 1 + 3) % 3 = 0.
            ChangeSlot((MenuUtility.SelectMachineSlotIndex + way + SlotCount) % SlotCount, false, ShowStatus);
            // The manager sets the index before it builds, so the new name can be shown now;
            // ChangeSlot updates again when the build calls back.
            UpdateView();
            OnClickedButtonArrow?.Invoke();
        }, ASK_BEFORE_LEAVING);
    }

    public void StartAnimation()
    {
        // A table that is already visible doesn't play its entrance again.
        if (m_obj_base.ActiveSelf) return;
        m_obj_base.SetActive(true);
        m_animator.OrNull()?.Play("CM_SceneIn");
    }

    public void SetActiveArrow(bool is_active)
    {
        m_obj_arrow_l.OrNull()?.SetActive(is_active && SlotCount > 1);
        m_obj_arrow_r.OrNull()?.SetActive(is_active && SlotCount > 1);
    }

    public void SetCameraPosition(int position_id) => m_machine_preview_camera.OrNull()?.SetTuneUpCameraTarget(position_id);
    public void SetMachineRotation(int position_id) => m_manager?.ModelMachine.OrNull()?.SetRotation(position_id);

    public void EnterVisualBody(bool flg, Action<GameObject?>? on_finished)
    {
        // Calls back with null, so a caller that waits for the answer isn't left hanging.
        if (m_manager is null) on_finished?.Invoke(null);
        else m_manager.EnterVisualBody(flg, on_finished);
    }

    /// <summary>
    /// The short form: it redraws the texts but leaves the status panel and its lists untouched,
    /// unlike the longer overload.
    /// </summary>
    public void ChangeMachineSetting(MachineSetting setting, Action<GameObject?>? on_finished, bool with_machine_shadow = true) => m_manager?.ChangeMachineSetting(setting, made =>
    {
        UpdateView();
        on_finished?.Invoke(made);
    }, with_machine_shadow, false);

    public void UpdateView()
    {
        // Texts and score come from the machine held for the slot, not from the builder, so parts
        // being tried out don't change them. An empty slot clears them.
        int slot = MenuUtility.SelectMachineSlotIndex;
        Machine? machine = MenuUtility.GetMachine(slot);
        if (m_text_machine_name != null) m_text_machine_name!.Text = machine is null ? "" : MenuUtility.GetMachineName(machine.machinePartsSettingList);
        if (m_text_nickname != null) m_text_nickname!.Text = machine?.name ?? "";
        if (m_text_score != null) m_text_score!.Text = machine is null ? "" : ScoreOf(machine);
        // A slot without an icon of its own keeps the sprite shown before.
        if (m_image_pit_icon != null && slot < m_sprite_pit_icons.Length) m_image_pit_icon!.Sprite = m_sprite_pit_icons[slot];
        MenuUtility.UpdateViewNavi(m_obj_navi_on, m_obj_navi_off, SlotCount, slot);
    }

    public static string ScoreOf(int slot) => MenuUtility.GetMachine(slot) is { } machine ? ScoreOf(machine) : "";

    private static string ScoreOf(Machine machine) =>
        StatusUtility.GetStatuViewInfoScore(StatusUtility.GetMachineStatusViewInfoList(MenuUtility.CreateMachineSetting(machine), null, machine.addParamItemIdList, -1))?.CorrectionNumViewText ?? "";
}
