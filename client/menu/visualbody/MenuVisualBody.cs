/*
 * Lets the player choose a body and chassis for a machine's looks, and save, remove or decorate
 * them. Gather takes the managers from the Argument and sets up the footer, Setup makes the icons
 * and enters the edit, and UpdateView redraws from the current choice. The VisualBodyManager holds
 * that choice and the way back, and travels along to the selection scene and back, so edits
 * outlast a change of scene. Both ways out go through Leave, which asks before unsaved changes are
 * lost.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

/// <summary>The body and chassis that a machine wears only for their looks.</summary>
[SceneBehaviour]
public sealed class MenuVisualBody : DressingScreen
{
    /// <summary>None keeps the way back that the edit began with.</summary>
    public enum BackMode
    {
        None,
        DressUp,
        MenuTuneUpSetting,
    }

    public sealed record Argument(VisualBodyManager? visual_body_manager, MenuPitboxManager? manager, BackMode backMode);

    [SceneData]
    private ButtonEx m_button_remove = null!;

    [SceneData]
    private ButtonEx m_button_dress_up = null!;

    [SceneData]
    private RectTransform m_icon_body_parts_parent = null!;

    [SceneData]
    private RectTransform m_icon_chassis_parts_parent = null!;

    [SceneData]
    private Label m_text_body = null!;

    [SceneData]
    private Label m_text_chassis = null!;

    private VisualBodyManager m_visual_body_manager = null!;
    private IconParts m_body_icon_parts = null!,
        m_chassis_icon_parts = null!;

    /// <summary>
    /// Read through the manager at each use, so the scene holds no second copy of the setting.
    /// </summary>
    private VisualBodySetting Setting => m_visual_body_manager.visualBodySetting;
    private protected override VisualBodyManager Look => m_visual_body_manager;

    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, BackMode back_mode, VisualBodyManager? visual_body_manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.VisualBody, new Argument(visual_body_manager, manager, back_mode));

    protected override void Gather(Needs needs, object?[] arg)
    {
        var given = arg.FirstOrDefault() as Argument;
        // Comes before the fallback below, which builds a new VisualBodyManager from m_manager.
        // The pitbox manager may come directly or through the visual body manager.
        AskForDressing(needs, given?.manager ?? given?.visual_body_manager?.pitboxManager);
        m_visual_body_manager = given?.visual_body_manager ?? new VisualBodyManager(m_manager);
        // The selection scene returns with None, and the manager then keeps the mode that it got
        // when the edit began.
        if (given is { backMode: not BackMode.None })
            m_visual_body_manager.backMode = given.backMode;
        needs.Answer((Action done) => SetupPartsInstanceIdRentalBody(m_scene_object, done));
        needs.Footer(() =>
            new(Footer.TopModeButtonType.Machine)
            {
                on_back = OnClickedButtonClose,
                text_execute = "TEXT_ID_VISUALBODY_COMPLETION",
                on_execute = OnClickedOKButton,
                flag_esc_home = true,
                prev_clicked_change_scene_button = OnPrevClickedChangeSceneButton,
            }
        );
    }

    protected override void Setup()
    {
        ShowMachine(MenuStatusMain.SceneType.OtherDetail);
        TurnMachineTo(PositionId.CHASSIS);
        // The icons must exist before UpdateView, which draws into them.
        m_body_icon_parts = DressingIcons.MakeIcon(m_icon_body_parts_parent);
        m_chassis_icon_parts = DressingIcons.MakeIcon(m_icon_chassis_parts_parent);
        Fetch(needs => needs.Answer((Action done) => m_visual_body_manager.EnterEditVisualBody(done)), OnEntered);
        UpdateView();
        MenuTutorialManager.executeTutorial(null);
    }

    private void OnEntered()
    {
        if (!m_visual_body_manager.backFromAR)
            return;
        // Cleared before the preview opens, so that a later entry doesn't open it again.
        m_visual_body_manager.SetBackFromAR(false);
        Panel?.OnClickedButtonPreview();
    }

    /// <summary>
    /// Must follow every change of the choice, as nothing here watches it. Saving is offered while
    /// the choice differs from the initial one; removing and decorating need a visual setting.
    /// </summary>
    private void UpdateView()
    {
        VisualBodySettingInfo choice = Setting.currentVisualSettingInfo;
        Show(m_body_icon_parts, m_text_body, choice.vbody, PositionId.BODY);
        Show(m_chassis_icon_parts, m_text_chassis, choice.vchassis, PositionId.CHASSIS);
        CanExecute = Setting.settingChangedFromInitial;
        m_button_remove.IsInteractable = m_button_dress_up.IsInteractable = choice.existsVisualSetting;

        void Show(IconParts icon, Label name, MachineParts? parts, int position)
        {
            // Without a visual setting both slots are drawn empty and carry the text for a machine
            // that looks as built, whatever parts the choice holds.
            if (!choice.existsVisualSetting)
                parts = null;
            DressingIcons.ShowPart(icon, parts, position, m_visual_body_manager.GetBanType(parts));
            name.Text = parts is null ? TextTable.GetText("TEXT_ID_UI_LOOK_AS_BUILT") : GetItemName(parts.partsId) ?? "";
        }
    }

    /// <summary>
    /// The view is redrawn by either callback, because the execute button depends on whether a
    /// change is still unsaved.
    /// </summary>
    private void OnClickedOKButton() => m_visual_body_manager.SaveVisualBody(UpdateView, UpdateView);

    public void OnClickedItemBodyIconParts() => Pick(PositionId.VISUAL_BODY);

    public void OnClickedItemChassisIconParts() => Pick(PositionId.VISUAL_CHASSIS);

    /// <summary>
    /// Takes one of the VISUAL_ positions; the selection scene turns it into the ordinary body or
    /// chassis position. The same manager goes along, so an unsaved choice is kept.
    /// </summary>
    private void Pick(int visual_position)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuVisualBodySelectItem.ChangeScene(m_manager, m_visual_body_manager, visual_position);
    }

    public void OnRemoveButton()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Setting_Remove_Part);
        // An empty info stands for no visual parts. SaveVisualBody isn't called here: the removal
        // is a change like any other, which the player still has to confirm with the execute
        // button.
        Setting.UpdateCurrentVisualSettingInfo(new VisualBodySettingInfo());
        m_visual_body_manager.UpdateMachineSlot(null);
        UpdateView();
    }

    public void OnDressUpButton()
    {
        // The options belong to a body, so a choice with a chassis alone leads nowhere.
        if (Setting.currentVisualSettingInfo.vbody is not { } body)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Options are saved one by one, onto a second body that the server must have by then.
        if (Setting.settingChangedFromInitial)
            m_visual_body_manager.SaveVisualBody(Open, UpdateView);
        else
            Open();

        // Runs directly or as a callback of the save. The option list is requested for the chosen
        // body's partsId, and the scene changes when the answer is there.
        void Open() =>
            m_manager.RequestDressUpDressUpList(body.partsId, (list, limit) =>
                MenuDressUpLightening.ChangeScene(m_manager, MenuDressUpLightening.MenuType.BodyOption, list, limit, m_visual_body_manager)
            );
    }

    public void OnClickedButtonClose() => Leave("TEXT_ID_VISUALBODY_CAUTION_DESCRIPTION", goes =>
        {
            if (goes)
                ExecuteBack();
        });

    /// <summary>
    /// The footer's own scene change waits for the answer: true lets it go on, false keeps the
    /// player here.
    /// </summary>
    private void OnPrevClickedChangeSceneButton(Action<bool> on_finished) => Leave("TEXT_ID_CONFIRM_CHANGE_SCENE_VISUAL_BODY", on_finished);

    /// <summary>
    /// An unchanged setting counts as a yes without a question. A yes goes through EndLook, which
    /// gets on_finished to pass on the result; a no reports false directly and leaves the edit as
    /// it is.
    /// </summary>
    private void Leave(string question, Action<bool> on_finished)
    {
        if (Setting.settingChangedFromInitial)
            InstantiateMessageBoxYesNo(question, Answered)?.WarnOfLoss();
        else
            Answered(true);

        void Answered(bool goes)
        {
            if (goes)
                EndLook(on_finished);
            else
                on_finished(false);
        }
    }

    private void ExecuteBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // DressUp and None both lead to the dress-up top.
        if (m_visual_body_manager.backMode == BackMode.MenuTuneUpSetting)
            MenuTuneUpSetting.ChangeScene(m_manager);
        else
            MenuDressUpTop.ChangeScene(manager: null, dress_up_list: null, 0);
    }
}
