/*
 * Shows a dialog with the status of the machine about to race and, if there is one, the status of
 * the earlier machine beside it. Instantiate makes the dialog and setArg builds the panels, hiding
 * the base until they are laid out. With two panels, events from them run updateMachineStatus,
 * which keeps their tabs together or lets them go apart. Both buttons end in Close, and OnExecute
 * is raised from there once the closing animation is over.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Confirms the machine that will race; beside it the one that has raced so far.</summary>
public sealed class MenuRaceSelectAutoEntryDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectAutoEntryDialog";

    /// <summary>Of the tallest tab: with another one the tabs and keys stay below the finger.</summary>
    private const float PANEL_HEIGHT = 670,
        TAB_BAR_HEIGHT = 86;

    /// <summary>
    /// A null OldMachineSetting means a dialog with one panel. The old customizes, added parameters
    /// and over-limit count then go unused, as they are passed to the old panel alone.
    /// </summary>
    public sealed class Arg(
        MachineSetting new_machine,
        MachineSetting? old_machine,
        List<CustomizeInstance>? old_customizes,
        List<int>? old_add_params,
        RectTransform? parent,
        int style_over_limit_count
    )
    {
        public MachineSetting NewMachineSetting { get; set; } = new_machine;
        public MachineSetting? OldMachineSetting { get; set; } = old_machine;
        public List<CustomizeInstance>? OldMachineCustomizeList { get; set; } = old_customizes;
        public List<int>? OldAddParamItemIdList { get; set; } = old_add_params;
        public RectTransform? Parent { get; set; } = parent;
        public int StyleOverLimitCount { get; set; } = style_over_limit_count;
        public EventList OnExecute { get; } = new();
    }

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RectTransform m_obj_status_new = null!;

    [SceneData]
    private RectTransform m_obj_status_old = null!;

    [SceneData]
    private GameObject m_obj_old_status = null!;

    [SceneData]
    private GameObject m_obj_old_arrow = null!;

    [SceneData]
    private GameObject m_obj_old_tab_spacer = null!;
    /// <summary>
    /// Set by setArg, which Instantiate runs before handing the dialog out; the execute button
    /// relies on it.
    /// </summary>
    private Arg m_arg = null!;
    /// <summary>
    /// The old panel stays null without an old machine, and updateMachineStatus then returns at
    /// once.
    /// </summary>
    private MenuStatusMain? m_new_panel,
        m_old_panel;

    public static MenuRaceSelectAutoEntryDialog? Instantiate(Arg arg)
    {
        // Without a parent the dialog hangs under the dialog root. If it can't be made, setArg is
        // skipped and the caller gets null.
        MenuRaceSelectAutoEntryDialog? made = Widget.Make<MenuRaceSelectAutoEntryDialog>(
            TEMPLATE_PATH,
            arg.Parent.OrNull() ?? DialogRoot.GetInstance?.Transform
        );
        made?.setArg(arg);
        return made;
    }

    private void setArg(Arg arg)
    {
        m_arg = arg;
        RectTransform!.Fill();
        m_obj_base.SetActive(false);
        // Shown when its panels are laid out.
        MenuUtility.WaitCount(2, () =>
        {
            // The dialog may be gone by the time the wait is over.
            if (IsDestroyed)
                return;
            m_obj_base.SetActive(true);
            m_animator.OrNull()?.Play("CM_Dialog_In");
        });
        var for_new = new MenuStatusMain.Arg(
            MenuStatusMain.SceneType.EntryMachineNew,
            arg.NewMachineSetting,
            machine_setting_compare: null,
            m_obj_status_new
        );
        m_new_panel = MenuStatusMain.Instantiate(for_new);
        // An event raised before the old panel exists does no harm, since updateMachineStatus asks
        // for both panels.
        for_new.OnChangedInfoType.AddListener(updateMachineStatus);
        if (m_new_panel is not null)
            m_new_panel.FlagActiveTab = arg.OldMachineSetting is null;
        m_new_panel.OrNull()?.UpdateView();
        // Beside an old machine the new panel has no tab bar, so it keeps 670 - 86 = 584, while
        // the old one keeps the full 670.
        KeepHeight(m_obj_status_new, arg.OldMachineSetting is null ? PANEL_HEIGHT : PANEL_HEIGHT - TAB_BAR_HEIGHT);
        KeepHeight(m_obj_status_old, PANEL_HEIGHT);
        m_obj_old_status.SetActive(arg.OldMachineSetting is not null);
        m_obj_old_arrow.SetActive(arg.OldMachineSetting is not null);
        if (arg.OldMachineSetting is null)
            return;
        var for_old = new MenuStatusMain.Arg(
            MenuStatusMain.SceneType.EntryMachineOld,
            arg.OldMachineSetting,
            machine_setting_compare: null,
            m_obj_status_old
        )
        {
            CustomizeInstance = arg.OldMachineCustomizeList,
            AddParamItemIdList = arg.OldAddParamItemIdList,
            StyleOverLimitCount = arg.StyleOverLimitCount,
        };
        m_old_panel = MenuStatusMain.Instantiate(for_old);
        // Tab clicks are listened to on the old panel, not on the new one, so the call that moves
        // the new panel's tab doesn't come back here as a click.
        for_old.OnClickedButtonTab.AddListener(updateMachineStatus);
        for_old.OnChangedInfoType.AddListener(updateMachineStatus);
    }

    private static void KeepHeight(RectTransform holder, float height) =>
        holder.GameObject.GetOrAddComponent<LayoutElement>().Minimum.Y = height;

    /// <summary>The old machine's tabs lead both panels, until a part is looked at in one of them.</summary>
    private void updateMachineStatus()
    {
        if (!m_old_panel.IsAlive() || !m_new_panel.IsAlive())
            return;
        // One panel showing something other than the machine is enough to part them. With both on
        // the machine and the old one on tab 2, the new one goes to tab 2 as well, without tabs of
        // its own.
        bool is_apart =
            m_old_panel.SelectInfoType != MenuStatusMain.InfoType.Machine || m_new_panel.SelectInfoType != MenuStatusMain.InfoType.Machine;
        if (!is_apart)
            m_new_panel.OnClickedButtonTab(m_old_panel.SelectTabIndex);
        // The flag has to be set before UpdateView, which draws the panel with or without its
        // tabs.
        m_new_panel.FlagActiveTab = is_apart;
        m_new_panel.UpdateView();
        m_obj_old_tab_spacer.SetActive(is_apart);
    }

    /// <summary>
    /// The listeners run from Close after Destroy, so they mustn't count on this dialog any more.
    /// </summary>
    public void OnClickedButtonExecute() => Close(m_arg.OnExecute.Invoke);

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        Close(null);
    }

    private void Close(Action? on_closed)
    {
        // The flag starts the closing animation that the next line waits for. Cancelling passes
        // null and so ends with the removal.
        m_animator.SetBool("FlagClose", true);
        MenuUtility.WaitAnimation(m_animator, "CM_Dialog_Out", 0, () =>
        {
            Destroy(GameObject);
            on_closed?.Invoke();
        });
    }
}
