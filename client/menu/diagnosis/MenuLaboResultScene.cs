/*
 * Shows one diagnosis over the machine panel: its date, advice and measured values, with footer
 * keys to save, compare and go back. Gather checks the arguments and prepares manager, panel and
 * machine; Setup then fills the screen and takes over the panel, and OnFinished gives it back. If
 * the arguments are incomplete, m_manager stays null and Setup gives up with an error. The
 * arguments hold the whole result, so the way to AR can carry them along and the screen can be
 * built from them again.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Diagnose;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Menu;

/// <summary>One diagnosis: the machine as it was, what was measured, and Okko's advice.</summary>
[SceneBehaviour]
public sealed partial class MenuLaboResultScene : MenuScreen
{
    /// <summary>
    /// A copy made by a with expression shares its lists with the first one, so an entry saved to
    /// HistoryList shows up in both.
    /// </summary>
    public sealed record SceneArgs
    {
        public MenuPitboxManager? PitboxManager { get; init; }
        public Machine? TargetMachine { get; init; }
        public List<DiagnoseParameter>? BasicParams { get; init; }
        public List<DiagnoseParameter> DetailList { get; init; } = [];
        public List<CustomizeInstance>? CustomizeInstanceList { get; init; }
        public List<NpcMessage> AdviceList { get; init; } = [];
        public List<DiagnoseHistorySlotData> HistoryList { get; init; } = [];
        public long DiagnoseTime { get; init; }

        /// <summary>Its slot in the history.</summary>
        public int DiagnoseID { get; init; }

        /// <summary>Only the latest result can be saved.</summary>
        public bool IsRecentSlot => DiagnoseID == BEFORE_DIAGNOSE_RESULT_SLOT;

        /// <summary>Read from the history: the machine on the table is not the one that was measured.</summary>
        public bool IsSnapShot { get; init; }
        /// <summary>
        /// Setup then opens the preview right away; set on the way to AR, which starts from there.
        /// </summary>
        public bool IsOpenPreview { get; init; }
        public int StyleOverLimitCount { get; init; }
    }

    /// <summary>Belongs behind the machine, which stands behind this screen.</summary>
    [SceneData]
    private RectTransform m_obj_slot_bg = null!;

    [SceneData]
    private Image m_image_bg = null!;

    [SceneData]
    private AdviceButton m_advice = null!;

    [SceneData]
    private Label m_text_date = null!;

    [SceneData]
    private TextTableText m_text_list_title = null!,
        m_text_scale = null!;

    [SceneData]
    private Animator m_animator_list = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private RectTransform m_detail_content = null!;

    private readonly MenuLaboHistoryDialog m_history_dialog = new();
    private readonly List<LaboDetailItem> m_details = [];
    private SceneArgs m_args = new();
    /// <summary>
    /// Null means that Gather refused the arguments. OnFinished is registered only after this is
    /// set and relies on it.
    /// </summary>
    private MenuPitboxManager? m_manager;
    private bool m_is_footer_scale_up;

    /// <summary>Without a result there is nothing to show.</summary>
    protected override bool ShowsItself => m_manager is null;
    private string ResultName => LaboRoom.Find(m_args.HistoryList, m_args.DiagnoseID)?.diagnoseName ?? "";

    protected override void Gather(Needs needs, object?[] arg)
    {
        // The lists must have entries too: setupDetailList reads the first advice without a check
        // of its own.
        if (
            arg.FirstOrDefault()
            is not SceneArgs { TargetMachine: not null, BasicParams: not null, DetailList.Count: > 0, AdviceList.Count: > 0 } args
        )
            return;
        m_args = args;
        m_manager = LaboRoom.FindManager(args.PitboxManager, m_scene_object);
        m_scene_object.OnFinished.AddListener(OnFinished);
        LaboRoom.RequestLaboBG(m_scene_object, m_image_bg);
        if (m_manager.MachineSlot == null)
            needs.Scene(MenuPitboxMachineSlot.AddScene(m_manager));
        // The panel is looked up inside the step, because it may not stand yet while Gather runs.
        needs.Then(() =>
        {
            if (MenuPitboxMachineSlot.GetFacade() is not { } panel)
                return;
            panel.SceneObject.IsFrontOf = SceneID.BackGround;
            needs.Until(() => panel.FlagSetup);
        });
        // After a new diagnosis the measured machine is already on the panel. A result from the
        // history brings its own machine, parts and customizing, and the screen waits until the
        // panel has taken them.
        if (args is { IsSnapShot: true, TargetMachine: { } machine })
            needs.Then(() =>
            {
                if (MenuPitboxMachineSlot.GetFacade() is { } panel)
                    needs.Answer(
                        (Action done) =>
                            panel.ChangeMachineSetting(
                                new MachineSetting { name = machine.name, machinePartsSettingList = machine.machinePartsSettingList },
                                _ => done(),
                                with_machine_shadow: null,
                                args.CustomizeInstanceList,
                                machine.addParamItemIdList,
                                MenuStatusMain.SceneType.MachineLog,
                                flag_setting_only: false,
                                args.StyleOverLimitCount
                            )
                    );
            });
        // Starts with the keys for a plain result; a comparison swaps them later.
        needs.Footer(() => KeysFor(false));
    }

    private void OnFinished(object? _)
    {
        LaboRoom.LeavePanel(m_manager!, beginTransitToAr);
        // Undoes the hiding in Setup, as the panel may stand on for the next screen.
        m_manager!.MachineSlot.OrNull()?.SetActivePitIcon(true);
        // A dialog lies over all scenes and would otherwise stay open after this one.
        m_history_dialog.CloseDialog();
    }

    /// <summary>
    /// StandBehind may have moved it under another scene's parent, where it wouldn't go away
    /// together with this screen.
    /// </summary>
    protected override void OnDestroyed() => Destroy(m_obj_slot_bg.OrNull()?.GameObject);

    /// <summary>
    /// Done every frame, since a machine built later comes with a visible shadow again.
    /// </summary>
    protected override void OnUpdate() => LaboRoom.HideShadow(m_manager);

    protected override void Setup()
    {
        if (m_manager is null)
        {
            LaboRoom.GiveUp(m_scene_object);
            return;
        }
        LaboRoom.StandBehind(m_scene_object, m_obj_slot_bg);
        setupDetailList();
        // The list above is filled even if there is no panel; only the work on the machine is left
        // out.
        if (MenuPitboxMachineSlot.GetFacade() is not { } panel)
            return;
        LaboRoom.TakePanel(panel, beginTransitToAr);
        panel.SetActiveArrow(false);
        panel.SetActivePitIcon(false);
        panel.StartAnimation();
        if (m_args.IsOpenPreview)
            panel.OnClickedButtonPreview();
    }

    private void setupDetailList()
    {
        m_text_date.Text = MenuUtility.GetTextDate(m_args.DiagnoseTime);
        m_advice.SetAdviceText(m_scene_object, m_args.AdviceList[0].textIdList, hints_tips_url_list: null, short_advice_text: "");
        LaboMachineName.Instantiate(new LaboMachineName.SetupParams(ResultName, m_detail_content));
        // An advice id marks a run that wasn't finished. The note is made between name and values,
        // so it stands between them in the content.
        if (m_args.AdviceList[0].textIdList.Contains("TEXT_ID_LABO_ADVICE_RETIRED"))
            LaboMachineName.Instantiate(new LaboMachineName.SetupParams(TextTable.GetText("TEXT_ID_UI_LABO_UNFINISHED"), m_detail_content));
        // OfType drops rows that couldn't be made, so later loops over m_details meet no null.
        m_details.AddRange(
            m_args
                .DetailList.Select(value => LaboDetailItem.Instantiate(new LaboDetailItem.SetupParams(value, m_detail_content)))
                .OfType<LaboDetailItem>()
        );
        changeDetailListScale(true);
    }

    public void onClick_ChangeDetailListScale()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_is_footer_scale_up = !m_is_footer_scale_up;
        changeDetailListScale(false);
    }

    private void changeDetailListScale(bool is_at_once)
    {
        // The last argument is the normalized start time: 1 jumps to the end of the animation for
        // the first display, 0 plays it from the beginning after a tap.
        m_animator_list.Play(m_is_footer_scale_up ? "Labo_FooterL" : "Labo_FooterL_Close", 0, is_at_once ? 1 : 0);
        // The label names what the next tap does, so the enlarged list offers to scale down.
        m_text_scale.text = m_is_footer_scale_up ? "TEXT_ID_LABO_RESULT_VIEW_SCALE_DOWN" : "TEXT_ID_LABO_RESULT_VIEW_SCALE_UP";
        // The list has its new height only after the next layout.
        MenuUtility.WaitCount(2, () =>
        {
            // The screen may be gone by the time the wait is over. A Y of 1 is the top of the
            // list.
            if (m_scroll_rect != null)
                m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = 1 };
        });
    }

    private void changeFooterFunc(bool is_comparing) => m_footer.OrNull()?.ChangeSelect(KeysFor(is_comparing));

    /// <summary>
    /// Saving is offered for the latest result only, as the save request copies from that slot.
    /// Label and handler are left empty together, and the second key leads into the comparison or
    /// out of it.
    /// </summary>
    private Footer.ChangeSelectInfo KeysFor(bool is_comparing) =>
        new(Footer.TopModeButtonType.Invalid)
        {
            on_back = onClick_Close,
            text_execute = m_args.IsRecentSlot ? "TEXT_ID_LABO_RESULT_SAVE" : "",
            on_execute = m_args.IsRecentSlot ? onClick_Save : null,
            text_sub_switch = is_comparing ? "TEXT_ID_LABO_RESULT_TO_RESULT" : "TEXT_ID_LABO_RESULT_TO_COMPARE",
            on_sub_switch = is_comparing ? onClick_ReturnResult : onClick_ToCompare,
        };

    public void onClick_Help() => LaboRoom.OpenHelp(m_scene_object);

    private void onClick_Close()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // A result from the history has put its machine on the panel, so the top screen is told to
        // rebuild its own.
        m_scene_object.ChangeScene(SceneID.LaboTop, new MenuLaboTopScene.SceneArgs(IsRebuild: m_args.IsSnapShot));
    }

    /// <summary>
    /// The manager goes along in the arguments, so that FindManager can pick it up if no panel
    /// stands when the screen is built from them.
    /// </summary>
    private void beginTransitToAr(MenuPitboxPreview? preview, MachineSetting setting) =>
        MenuPitboxPreview.OnClickedButtonArDefault(
            preview,
            setting,
            ARScene.OpenType.LaboResult,
            m_args with
            {
                PitboxManager = m_manager,
                IsOpenPreview = true,
            }
        );
}
