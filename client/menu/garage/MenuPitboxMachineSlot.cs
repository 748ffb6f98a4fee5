/*
 * Shows the selected machine on the pitbox table, with its name, score, icon and arrows, and lets
 * the finger turn it. AddScene passes the manager in; OnInitializeEnd registers this component
 * with it, and wait holds back setup until the machine list and the model scene are there. The
 * build itself belongs to the manager: changes go through it, and its callbacks refresh the labels
 * and the panel. FlagSetup turns true once the first machine stands, and until then OnUpdate
 * leaves the model still. StartAnimation must be called to show the table, as wait hides it.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The machine on the table, beside the screens that work with it: its picture turns under the finger, arrows bring the next
/// one.</summary>
[SceneBehaviour]
public sealed partial class MenuPitboxMachineSlot : Component
{
    public enum FacadeType
    {
        /// <summary>
        /// GetFacade answers for this value alone; Num gives null.
        /// </summary>
        MachineSlot,
        Num,
    }

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RenderTextureController m_render_texture_controller = null!;

    [SceneData]
    private RectTransform m_obj_table = null!;

    [SceneData]
    private Sprite[] m_sprite_pit_icons = [];

    [SceneData]
    private Image m_image_pit_icon = null!;

    [SceneData]
    private Label m_text_machine_name = null!;

    [SceneData]
    private Label m_text_nickname = null!;

    [SceneData]
    private Label m_text_score = null!;

    [SceneData]
    private GameObject m_obj_no_machine = null!;

    [SceneData]
    private GameObject m_obj_arrow_l = null!;

    [SceneData]
    private GameObject m_obj_arrow_r = null!;

    /// <summary>One for each machine; the selected one's is bright.</summary>
    [SceneData]
    private GameObject m_obj_navi_on = null!;

    [SceneData]
    private GameObject m_obj_navi_off = null!;

    [SceneData]
    private GameObject m_visual_body_report_icon = null!;

    private SceneObject m_scene_object = null!;
    private MenuPitboxManager? m_manager;
    private PreviewCamera? m_machine_preview_camera;
    /// <summary>
    /// The second flag is lowered while a preview opens, and OnUpdate then neither moves the camera
    /// nor turns the model.
    /// </summary>
    private bool m_flag_with_machine_shadow = true,
        m_flag_model_machine_update_rotation = true;

    public MenuPitboxManager? Manager => m_manager;
    public SceneObject SceneObject => m_scene_object;

    /// <summary>The first machine stands.</summary>
    public bool FlagSetup { get; private set; }
    public Action? OnClickedButtonArrow { get; set; }

    public bool DefaultFlagWithMachineShadow
    {
        get => m_flag_with_machine_shadow;
        set
        {
            m_flag_with_machine_shadow = value;
            // The manager remembers the settings of its last change, so the new value is written
            // there too and not just kept for the next change made from here.
            m_manager?.SetLastChangeMachineSettingParamWithMachineShadow(value);
        }
    }

    /// <summary>
    /// Machines beyond the slot maximum are not counted, so the arrows cannot reach them.
    /// </summary>
    private static int SlotCount => Math.Min(MenuUtility.GetMachineCount(), MenuUtility.GetMachineSlotMax());
    /// <summary>
    /// Null as long as there is no manager, which makes most of the display fall back to its empty
    /// state.
    /// </summary>
    private MachineSettingBuilder? Builder => m_manager?.MachineSettingBuilder;

    public static MenuPitboxMachineSlot? GetFacade(FacadeType type = FacadeType.MachineSlot) =>
        type == FacadeType.MachineSlot ? SceneStock.GetSceneObject(SceneID.PitboxMachineSlot)?.FindFacade<MenuPitboxMachineSlot>() : null;

    /// <summary>
    /// The manager travels as the scene argument and arrives in OnInitializeEnd as the first
    /// element of arg.
    /// </summary>
    public static SceneRequest? AddScene(MenuPitboxManager manager) =>
        SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.PitboxMachineSlot, manager);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_manager = arg.FirstOrDefault() as MenuPitboxManager;
        // Opened without a manager, the component sets nothing up and FlagSetup stays false.
        if (m_manager is null)
            return;
        m_manager.MachineSlot = this;
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        // Hidden while loading; StartAnimation shows it again and plays the entrance only if it
        // finds it inactive.
        m_obj_base.SetActive(false);
        m_scene_object.IsFrontOf = SceneID.MenuMachineModel;
        // The model scene is shared, so it is added only when no ModelMachine is present yet.
        SceneRequest? model = ModelMachine.GetFacade() is null ? ModelMachine.AddScene() : null;
        var needs = new Needs(m_scene_object);
        needs.Table(UserDataHolder.MachineList);
        needs.Scene(model);
        yield return needs.Wait();
        // On failure setup is skipped: FlagSetup stays false and the manager gets no model from
        // here.
        if (needs.HasFailed)
            yield break;
        // Fetched after the wait, because a model scene added above has no facade to find before
        // it has loaded.
        m_manager!.ModelMachine = ModelMachine.GetFacade();
        setup();
    }

    private void setup()
    {
        // Goes through the property, so the manager's remembered setting is reset as well.
        DefaultFlagWithMachineShadow = true;
        // A model that was already there may still be turned from its last use, so rotation and
        // camera are brought back to the chassis view before its camera draws here.
        if (m_manager!.ModelMachine.OrNull() is { } machine)
        {
            m_machine_preview_camera = machine.GetComponent<PreviewCamera>();
            machine.SetRotateYSettingBuilder(0, 0, 0);
            machine.SetRotation(PositionId.CHASSIS);
            m_machine_preview_camera.OrNull()?.ResetCameraTuneUp(PositionId.CHASSIS);
            TakeCamera();
        }
        updateView();
        MenuUtility.TakeMachineInPlaceOfKit();
        // A selected index outside the machines falls back to the first: with 3 machines, index 3
        // becomes 0.
        int slot = MenuUtility.SelectMachineSlotIndex < SlotCount ? MenuUtility.SelectMachineSlotIndex : 0;
        // If a second body is being edited, the stored machine is shown wearing it. Otherwise the
        // slot is loaded with force, since it is usually the selected one already and must still
        // be built.
        if (m_manager.GetVisualBodySettingForEdit() is { } worn && MenuUtility.CreateMachineSetting(slot) is { } stored)
            ChangeMachineSetting(worn.CreateMachineSettingAppliedVisualInfo(stored), _ => FlagSetup = true, with_machine_shadow: true);
        else
            changeMachineSlot(slot, force: true, () => FlagSetup = true);
    }

    /// <summary>A cover that waits for the full view would stay.</summary>
    protected override void OnDestroyed()
    {
        m_manager?.CloseFader(null);
        // The panel's tab is stored on leaving, so that the next parts screen can open it again.
        KeepPartTab();
    }

    /// <summary>The machine's camera draws for this panel again.</summary>
    public void TakeCamera() => m_render_texture_controller.SetTargetCamera(m_manager?.ModelMachine.OrNull()?.Camera);

    protected override void OnUpdate()
    {
        // Checked each frame, so whatever opens or closes the panel need not tell the things
        // beside it.
        bool is_covered = CheckFlagActiveStatus();
        foreach (GameObject beside in m_obj_beside)
            beside.SetActive(!is_covered);
        // The picture is switched off only when the panel is open and the canvas is more than one
        // unit wider than its reference size; otherwise it stays on behind the panel.
        m_render_texture_controller.RenderCanvas.Enabled = !is_covered || !IsWiderThanPanel;
        if (!m_machine_preview_camera.IsAlive() || !FlagSetup || !m_flag_model_machine_update_rotation)
            return;
        // Only the topmost thing under the finger counts. A drag that starts on a key lying over
        // the picture therefore does not count as touching the machine.
        m_machine_preview_camera.UpdateAction(
            UIRaycastWrapper.GetCurrentTouchRaycast(true).FirstOrDefault().OrNull()?.GameObject == m_render_texture_controller.GameObject
        );
        m_manager?.ModelMachine.OrNull()?.UpdateRotation();
    }

    /// <summary>The machine would stick out at the open panel's sides.</summary>
    private bool IsWiderThanPanel =>
        GameObject.GetComponentInParent<Canvas>(includeInactive: true) is { } canvas && canvas.WindowSize.X > canvas.ReferenceSize.X + 1;

    private void changeMachineSlot(int slot, bool force, Action? on_finished)
    {
        // Compared before the change, because by the time the callback runs the selected index may
        // already be the new one. Asking for the same slot without force skips the refresh but
        // still calls on_finished.
        bool is_other = force || slot != MenuUtility.SelectMachineSlotIndex;
        m_manager?.ChangeMachineSlot(
            slot,
            force,
            _ =>
            {
                if (is_other)
                {
                    ShowStatus();
                    updateView();
                }
                on_finished?.Invoke();
            },
            DefaultFlagWithMachineShadow
        );
    }

    public void OnClickedButtonArrowL() => Turn(-1);

    public void OnClickedButtonArrowR() => Turn(1);

    /// <summary>Unsaved changes are asked about first.</summary>
    private void Turn(int way)
    {
        // With one machine or none there is nowhere to turn to, so neither the sound nor the
        // question comes.
        if (SlotCount < 2 || m_manager is null)
            return;
        SoundUtility.PlayMenuSE_GENERALPRESS();
        m_manager.OnPrevClickedChangeSceneButton(
            goes =>
            {
                // The answer can come after this component has been destroyed.
                if (!goes || IsDestroyed)
                    return;
                // Adding SlotCount keeps the value from going below zero. With 3 machines, left
                // from 0 gives (0 - 1 + 3) % 3 = 2, and right from 2 gives (2 + 1 + 3) % 3 = 0.
                changeMachineSlot((MenuUtility.SelectMachineSlotIndex + way + SlotCount) % SlotCount, force: false, on_finished: null);
                updateView();
                OnClickedButtonArrow?.Invoke();
            },
            ASK_BEFORE_LEAVING
        );
    }

    /// <summary>Which of the machines it is, where the arrows lead to the others.</summary>
    private void ShowPlace() =>
        MenuUtility.UpdateViewNavi(
            m_obj_navi_on,
            m_obj_navi_off,
            m_obj_arrow_l.ActiveSelf ? SlotCount : 0,
            Math.Min(MenuUtility.SelectMachineSlotIndex, SlotCount - 1)
        );

    public void StartAnimation()
    {
        // Already visible means no second entrance, so screens can call this freely.
        if (m_obj_base.ActiveSelf)
            return;
        m_obj_base.SetActive(true);
        m_animator.Play("CM_SceneIn");
    }

    /// <summary>For a screen that needs all the room. <see cref="StartAnimation"/> brings the machine back.</summary>
    public void Hide() => m_obj_base.SetActive(false);

    /// <summary>Moves the machine down for screens that have more to say above it.</summary>
    public void SetTableOffset(float down)
    {
        // Sets an absolute place and does not add up: 0 brings the table back, and a positive
        // value lowers it since Y points up.
        m_obj_table.AnchoredPosition = new Vector2(0, -down);
    }

    public void SetActiveArrow(bool is_active)
    {
        // A request to show the arrows is overruled when there is only one machine.
        m_obj_arrow_l.SetActive(is_active && SlotCount > 1);
        m_obj_arrow_r.SetActive(is_active && SlotCount > 1);
        // ShowPlace reads the left arrow's state to decide whether to show marks for the machines,
        // so it has to come after both arrows are set.
        ShowPlace();
    }

    /// <summary>
    /// Does nothing before setup has found the camera.
    /// </summary>
    public void SetCameraPosition(int position_id) => m_machine_preview_camera.OrNull()?.SetTuneUpCameraTarget(position_id);

    public void SetMachineRotation(int position_id) => m_manager?.ModelMachine.OrNull()?.SetRotation(position_id);

    public void FinishRotation() => m_manager?.ModelMachine.OrNull()?.FinishRotation();

    public void EnterVisualBody(bool flg, Action<GameObject?>? on_finished)
    {
        // The callback runs in both cases, with null when there is no manager to build anything.
        if (m_manager is null)
            on_finished?.Invoke(null);
        else
            m_manager.EnterVisualBody(flg, made =>
            {
                // The icon is brought up to date first, so on_finished finds it right.
                UpdateVisualBodyReportIcon();
                on_finished?.Invoke(made);
            });
    }

    /// <summary>The machine wears a second body, or would.</summary>
    public void UpdateVisualBodyReportIcon() =>
        m_visual_body_report_icon.SetActive(
            WornBody?.currentVisualSettingInfo.existsVisualSetting == true
                || m_manager?.GetVisualBodySettingForEdit()?.currentVisualSettingInfo.existsVisualSetting == true
        );

    private VisualBodySetting? WornBody => m_manager?.GetVisualBodySetting();

    /// <summary>Shows the machine as it is, without what a screen has told of its parts.</summary>
    public void UpdateView()
    {
        // Clearing these makes updateView use the plain score again. The private updateView keeps
        // them, and is the one to call when only the display is stale.
        m_customize_instance_list = null;
        m_add_param_item_id_list = null;
        m_style_over_limit_count = -1;
        updateView();
    }

    private void updateView()
    {
        MachineSetting? shown = Builder?.GetSettingsResult();
        // With no build shown, slot is the number of machines, that is the first free place. With
        // 2 machines it is 2, which picks the third pit icon.
        int slot = shown is null ? Math.Max(0, MenuUtility.GetMachineCount()) : MenuUtility.SelectMachineSlotIndex;
        m_obj_no_machine.SetActive(shown is null);
        {
            string model = shown is null ? "" : MenuUtility.GetMachineName(shown.machinePartsSettingList);
            // The model name is left blank when the player's name for the machine is the same, as
            // that one stands in the nickname label.
            m_text_machine_name.Text = model == shown?.name ? "" : model; // said once is enough
        }
        m_text_nickname.Text = shown?.name ?? "";
        // its values count for nothing
        bool wears_second = (WornBody ?? m_manager?.GetVisualBodySettingForEdit())?.currentVisualSettingInfo.existsVisualSetting == true;
        // With a second body the score comes from the stored machine in the slot, not from the
        // build shown. Otherwise a customize list brings in what the screen has told, and without
        // one the build is scored with its default accessories.
        m_text_score.Text =
            shown is null ? ""
            : wears_second ? ScoreOf(slot)
            : m_customize_instance_list is null ? ScoreOf(shown)
            : TotalOf(shown, m_add_param_item_id_list, m_customize_instance_list, m_style_over_limit_count).ToCommaString();
        // A slot beyond the icons keeps the previous picture instead of failing.
        if (slot < m_sprite_pit_icons.Length)
            m_image_pit_icon.Sprite = m_sprite_pit_icons[slot];
        // The key's text follows what the panel would tell of: one part or the whole machine.
        m_text_button_detail.text = IsOfOnePart ? "TEXT_ID_PARTS_DETAIL" : "TEXT_ID_MACHINE_DETAIL";
        ShowPlace();
        UpdateVisualBodyReportIcon();
        // A hidden panel is left alone here.
        if (m_status.IsAlive() && m_status.GameObject.ActiveInHierarchy)
            m_status.UpdateView();
    }

    /// <summary>The same number as in the panel with the machine's parameters.</summary>
    public static string ScoreOf(MachineSetting machine) => TotalOf(machine).ToCommaString();

    /// <summary>The score as a number.</summary>
    public static int TotalOf(MachineSetting machine) =>
        TotalOf(
            machine,
            MenuStatusMain.GetDefaultAccessory(machine.machinePartsSettingList, UserDataHolder.MachineList.Body?.defaultAccessoryList)
        );

    /// <summary>One of the basic parameters that the score is made of, as the panel shows it: with what the body's skills add.</summary>
    public static int BasicOf(MachineSetting machine, int basic_id) =>
        StatusUtility
            .GetBasicParameterInfoList(
                StatusUtility.GetMachineStatusViewInfoList(
                    machine,
                    customize_instance_list: null,
                    MenuStatusMain.GetDefaultAccessory(
                        machine.machinePartsSettingList,
                        UserDataHolder.MachineList.Body?.defaultAccessoryList
                    ),
                    style_over_limit_count: -1
                )
            )
            .Find(basic => basic.Total.ItemRaceParamUnits.paramUnitsId == basic_id)
            is { } found
            ? (int)found.Total.ShapeBodySkillCorrectionNum
            : 0;

    /// <summary>
    /// Uses the accessories stored with the machine, where the overload for a setting takes the
    /// default ones. An empty slot gives an empty text.
    /// </summary>
    public static string ScoreOf(int slot) =>
        MenuUtility.GetMachine(slot) is { } machine
            ? TotalOf(MenuUtility.CreateMachineSetting(machine)!, machine.addParamItemIdList).ToCommaString()
            : "";

    /// <summary>
    /// The other scores end here. The overload with a machine alone fills in the default
    /// accessories and passes two arguments, so it lands here and does not call itself.
    /// </summary>
    private static int TotalOf(
        MachineSetting machine,
        List<int>? add_params,
        List<CustomizeInstance>? customize = null,
        int style_over_limit = -1
    ) =>
        (int)
            StatusUtility
                .GetStatuViewInfoScore(StatusUtility.GetMachineStatusViewInfoList(machine, customize, add_params, style_over_limit))
                .ShapeCorrectionNum;
}
