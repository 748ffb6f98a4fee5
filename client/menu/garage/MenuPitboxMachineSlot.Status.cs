/*
 * Runs the status panel that opens over the machine, either for the whole build or for one part.
 * The panel is made on first need, by InstantiateStatusMain or ChangePartsSetting, and then
 * reused, with m_scene_type deciding which kind it shows. What a screen tells about changed parts
 * is kept in fields, because both the panel and the score in updateView read it later. The panel's
 * tab and detail key also start lessons, which ask GetButtonObject where to point.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What the panel tells of the machine or of one part.
public sealed partial class MenuPitboxMachineSlot
{
    private const int BUTTON_DETAIL = 80020,
        BUTTON_TAB_STYLE = 40000,
        LESSON_STYLE = 5000600;

    [SceneData]
    private RectTransform m_obj_info = null!;

    /// <summary>Name, score and keys around the machine. The open panel covers only parts of them, so they go.</summary>
    [SceneData]
    private GameObject[] m_obj_beside = [];

    /// <summary>
    /// Null until first needed and possibly destroyed later, hence the IsAlive and OrNull checks
    /// around its uses.
    /// </summary>
    private MenuStatusMain? m_status;
    private MenuStatusMain.SceneType m_scene_type;
    private List<CustomizeInstance>? m_customize_instance_list;
    private List<int>? m_add_param_item_id_list;
    /// <summary>
    /// -1 means that no count was given.
    /// </summary>
    private int m_style_over_limit_count = -1;

    /// <summary>The player wants to go where an evolution item of the part can be had.</summary>
    public Action<MenuUtility.EvolutionAvailableItemObtainType, int, int, MenuUtility.ItemInfo?>? OnEvolutionItem { get; set; }

    private bool IsOfOnePart =>
        m_status.IsAlive() && m_scene_type is MenuStatusMain.SceneType.TuneUpSelectParts or MenuStatusMain.SceneType.CustomizeParts;

    public bool CheckFlagActiveStatus() => m_status.IsAlive() && m_status.GameObject.ActiveSelf;

    public void SetActiveStatus(bool is_active, Action? on_finish = null)
    {
        // Without a panel there is no animation to wait for, so on_finish runs immediately and
        // callers can rely on it either way.
        if (!m_status.IsAlive())
            on_finish?.Invoke();
        else
            m_status.SetActiveAnimation(is_active, on_finish);
    }

    /// <summary>Shows another build, and in the panel what has changed about its parts.</summary>
    /// <param name="with_machine_shadow">None = as the screen has it.</param>
    /// <param name="scene_type">Invalid keeps the panel's kind.</param>
    public void ChangeMachineSetting(
        MachineSetting? machine_setting,
        Action<GameObject?>? on_finished = null,
        bool? with_machine_shadow = null,
        List<CustomizeInstance>? customize_instance = null,
        List<int>? add_param_item_id_list = null,
        MenuStatusMain.SceneType scene_type = MenuStatusMain.SceneType.Invalid,
        bool flag_setting_only = false,
        int style_over_limit_count = -1
    )
    {
        // All three are overwritten on each call, so an omitted argument clears what an earlier
        // screen had told. They are set before the manager is called because its callback reads
        // them through ShowStatus and updateView.
        m_customize_instance_list = customize_instance;
        m_add_param_item_id_list = add_param_item_id_list;
        m_style_over_limit_count = style_over_limit_count;
        if (scene_type != MenuStatusMain.SceneType.Invalid)
            m_scene_type = scene_type;
        m_manager?.ChangeMachineSetting(
            machine_setting,
            made =>
            {
                // The kind is switched before ShowStatus, which fills nothing while the panel is
                // of the one-part kind.
                m_status.OrNull()?.ChangeSceneType(m_scene_type);
                ShowStatus();
                updateView();
                on_finished?.Invoke(made);
            },
            with_machine_shadow ?? DefaultFlagWithMachineShadow,
            flag_setting_only
        );
    }

    /// <summary>Tells of one part, beside another one if there is one to compare with.</summary>
    public void ChangePartsSetting(
        MenuStatusMain.SceneType scene_type,
        MenuUtility.ItemInfo? item_info,
        MenuUtility.ItemInfo? item_info_compare,
        bool flag_active,
        List<RaceRegulationDetail>? regulation_details,
        List<RaceRegulationEffect>? regulation_effects
    )
    {
        // With no list, updateView falls back to the plain score of the build shown.
        m_customize_instance_list = null;
        ChangePartsSceneType(scene_type);
        // A living panel only gets new items. The regulations are handed over when a panel is
        // made, so they do not reach one that already exists.
        if (m_status.IsAlive())
            m_status.ChangeInfo(item_info, item_info_compare, customize: null, dress_up: null, body_skills: null, awakening_skills: null);
        else
        {
            m_status = MenuStatusMain.Instantiate(
                Listening(
                    new MenuStatusMain.Arg(m_scene_type, item_info, item_info_compare, m_obj_info)
                    {
                        RegulationDetails = regulation_details,
                        RegulationEffects = regulation_effects,
                    }
                )
            );
            // A new panel is put straight into the wanted state, before SetActiveStatus is asked
            // to animate to it.
            SetActiveStatusAtOnce(flag_active);
        }
        // Picks up the tab that KeepPartTab stored through the manager, so the player returns to
        // the same tab when selecting parts.
        if (m_scene_type == MenuStatusMain.SceneType.TuneUpSelectParts)
            m_manager?.OpenKeptPartTab(m_status);
        SetActiveStatus(flag_active);
        updateView();
    }

    private void KeepPartTab()
    {
        if (m_status is not null && m_scene_type == MenuStatusMain.SceneType.TuneUpSelectParts)
            m_manager?.KeepPartTab(m_status);
    }

    private void SetActiveStatusAtOnce(bool is_active) => m_status.OrNull()?.GameObject.SetActive(is_active);

    public void ChangePartsSceneType(MenuStatusMain.SceneType scene_type)
    {
        // Must run before m_scene_type changes, since KeepPartTab stores the tab only while the
        // old kind is TuneUpSelectParts. Going from there to CustomizeParts stores it; going from
        // CustomizeParts to CustomizeParts does not.
        if (scene_type == MenuStatusMain.SceneType.CustomizeParts)
            KeepPartTab();
        if (scene_type != MenuStatusMain.SceneType.Invalid)
            m_scene_type = scene_type;
        m_status.OrNull()?.ChangeSceneType(m_scene_type);
    }

    private void ShowStatus(int style_condition = 0)
    {
        // A one-part panel is filled by ChangePartsSetting; writing the build's values here would
        // replace the part it tells of.
        if (!m_status.IsAlive() || IsOfOnePart || Builder is not { } builder)
            return;
        m_status.ChangeInfo(
            builder.GetSettingsResult(),
            setting_compare: null,
            m_customize_instance_list,
            m_add_param_item_id_list,
            builder.GetAttachableRollerPosition(),
            builder.GetMaxAccessoryCount(),
            m_style_over_limit_count,
            style_condition: style_condition
        );
    }

    /// <param name="selected_style_condition_index">Opens the conditions of the style, or of one of its combinations.</param>
    public void InstantiateStatusMain(int selected_style_condition_index = 0, Action? on_shown = null)
    {
        // Without a build nothing opens and on_shown is not called.
        if (Builder is not { } builder || builder.GetSettingsResult() is not { } setting)
            return;
        if (m_status == null)
            m_status = MenuStatusMain.Instantiate(
                Listening(
                    new MenuStatusMain.Arg(m_scene_type, setting, machine_setting_compare: null, m_obj_info)
                    {
                        CustomizeInstance = m_customize_instance_list,
                        AddParamItemIdList = m_add_param_item_id_list,
                        StyleOverLimitCount = m_style_over_limit_count,
                        AccesorySlotCount = builder.GetMaxAccessoryCount(),
                        AttachableRollerPosition = builder.GetAttachableRollerPosition(),
                        RegulationDetails = m_manager!.GetRacePartsRegulationList(),
                        RegulationEffects = m_manager.GetRaceEffectRegulationList(),
                    }
                )
            );
        else if (IsOfOnePart)
        {
            // Hidden at once, so that it opens afresh below. If it has no item to tell of, it
            // stays hidden and on_shown is not called.
            SetActiveStatusAtOnce(false);
            if (m_status!.ItemInfo is null)
                return;
        }
        else
            ShowStatus(selected_style_condition_index);
        SetActiveStatus(true, on_shown);
    }

    private MenuStatusMain.Arg Listening(MenuStatusMain.Arg arg)
    {
        // The item is read from m_status when the player asks, not when the listener is added: the
        // panel does not exist yet at that point, and its item can change later.
        arg.OnEvolutionItem.AddListener(place =>
            OnEvolutionItem?.Invoke(place.type, place.param1, place.param2, m_status.OrNull()?.ItemInfo)
        );
        arg.OnClickedButtonTab.AddListener(OnTab);
        return arg;

        void OnTab()
        {
            // Presses are ignored until the style lesson is active or the beginner check passes.
            // The first press that gets through runs the lesson and removes this listener, so
            // later presses on the same panel do nothing here.
            if (MenuTutorialManager.GetActiveTutorialId() != LESSON_STYLE && !MenuTutorialManager.CheckBeginner())
                return;
            executeTutorial();
            arg.OnClickedButtonTab.RemoveListener(OnTab);
        }
    }

    private void executeTutorial() =>
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                // The arrow is placed before the lesson is cleared. The target can be null, as
                // GetButtonObject finds the style tab only while a panel lives.
                MenuTutorialManager.InstantiateViewArrowObject(GetButtonObject(button_id), arrow_position, arrow_type);
                MenuTutorialManager.ClearTutorial(null);
            }
        );

    /// <summary>What lessons point at.</summary>
    public GameObject? GetButtonObject(int button_id) =>
        button_id switch
        {
            BUTTON_DETAIL => m_obj_detail,
            BUTTON_TAB_STYLE => m_status.OrNull()?.GetButtonObject(button_id),
            1 => Footer.GetFacade()?.GetButtonObject(button_id),
            _ => null,
        };

    public void OnClickedButtonDetail()
    {
        // The lesson waits for on_shown, and by then this component may be gone, hence the check.
        InstantiateStatusMain(on_shown: () =>
        {
            if (!IsDestroyed)
                executeTutorial(); // it may point at the panel, which has come to rest now
        });
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
