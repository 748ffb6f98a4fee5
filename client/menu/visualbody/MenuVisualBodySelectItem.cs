/*
 * Lets the player try owned bodies or chassis on the machine and keep or drop the result. Gather
 * records the look at entry and adds the shared item list scene, whose taps Setup routes to
 * OnClickedButtonSelect. A try changes the choice in the shared VisualBodyManager straight away,
 * so the entry look is what decides whether there is something to save, and what closing restores.
 * OK saves, and both OK and close return to MenuVisualBody through GoBack.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

/// <summary>The player's bodies, or chassis, to be worn for their looks. A tap tries one on.</summary>
[SceneBehaviour]
public sealed class MenuVisualBodySelectItem : DressingScreen
{
    /// <param name="Entered">The look before the first try; none = as it is now.</param>
    public sealed record Argument(
        VisualBodyManager visual_body_manager,
        MenuPitboxManager manager,
        int visualPositionId,
        VisualBodySettingInfo? Entered = null
    );

    [SceneData]
    private TextTableText m_item_name_text = null!;

    private VisualBodyManager m_visual_body_manager = null!;
    /// <summary>
    /// The look that tries are measured against and that a cancelled visit returns to. It stays the
    /// same while the scene is open.
    /// </summary>
    private VisualBodySettingInfo m_entered_visual_body_setting_info = null!;
    private MenuPitboxSelectItem? m_select_item;
    private int m_visual_position_id;
    /// <summary>
    /// True from an accepted tap until ChangeVisualParts reports back.
    /// </summary>
    private bool m_is_trying;

    private protected override SceneID Behind => SceneID.PitboxSelectItem;
    private protected override VisualBodyManager Look => m_visual_body_manager;
    /// <summary>
    /// The scene is opened with a VISUAL_ position, but the part list and the manager work with the
    /// ordinary one. Whatever isn't VISUAL_BODY counts as the chassis.
    /// </summary>
    private int targetPositionId => m_visual_position_id == PositionId.VISUAL_BODY ? PositionId.BODY : PositionId.CHASSIS;
    private VisualBodySettingInfo Choice => m_visual_body_manager.visualBodySetting.currentVisualSettingInfo;
    private bool settingChangedFromEntered => Choice.IsDifferent(m_entered_visual_body_setting_info);

    public static SceneRequest? ChangeScene(MenuPitboxManager manager, VisualBodyManager visual_body_manager, int visual_position_id) =>
        ChangeScene(new Argument(visual_body_manager, manager, visual_position_id));

    public static SceneRequest? ChangeScene(Argument opening) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.VisualBodySelectItem, opening);

    protected override void Gather(Needs needs, object?[] arg)
    {
        if (arg.FirstOrDefault() is not Argument given)
        {
            // Without an Argument there are no managers to work with: the request is answered with
            // false and nothing else is asked for.
            needs.Answer(static (Action<bool> done) => done(false));
            return;
        }
        m_visual_body_manager = given.visual_body_manager;
        m_visual_position_id = given.visualPositionId;
        // A new info is made from the choice, to stand apart from later tries. On the way back
        // from the inventory Entered is given instead; otherwise parts tried before that visit
        // would pass for the look at entry.
        m_entered_visual_body_setting_info = given.Entered ?? new(Choice);
        AskForDressing(needs, given.manager);
        needs.Then(() =>
        {
            // Instance ids of the parts now worn for looks, handed to the item list. OfType drops
            // an empty slot: with body 70 and no chassis the list is just 70.
            List<long> worn = [.. new[] { Choice.vchassis, Choice.vbody }.OfType<MachineParts>().Select(static parts => parts.instanceId)];
            needs.Scene(
                MenuPitboxSelectItem.AddScene(
                    targetPositionId == PositionId.BODY
                        ? MenuPitboxSelectItem.SelectType.VisualBody
                        : MenuPitboxSelectItem.SelectType.VisualChassis,
                    ConvertPostionIdToPositionCategoryIndex(targetPositionId),
                    worn,
                    [targetPositionId],
                    m_manager.SortInfoManager,
                    m_manager.QivInfoManager,
                    on_unopened_parts_button: OnClickedButtonInventory,
                    regulation_details: m_manager.GetRacePartsRegulationList()
                )
            );
        });
        needs.Footer(() =>
            new(Footer.TopModeButtonType.Machine)
            {
                on_back = OnClickedButtonClose,
                text_execute = "TEXT_ID_VISUALBODY_SELECT_BUTTON",
                on_execute = OnClickedButtonOK,
                prev_clicked_change_scene_button = OnPrevClickedChangeSceneButton,
            }
        );
    }

    protected override void Setup()
    {
        m_select_item = MenuPitboxSelectItem.GetFacade();
        // The facade may be missing; then no taps arrive, but the rest of the scene is still set
        // up.
        m_select_item.OrNull()?.SetOnClickEvent(OnClickedButtonSelect);
        ShowMachine(MenuStatusMain.SceneType.OtherDetail);
        // Built from the VISUAL_ position, not from targetPositionId.
        m_item_name_text.text = "TEXT_ID_POSITION_" + m_visual_position_id;
        UpdateView();
    }

    private void UpdateView() => CanExecute = settingChangedFromEntered;

    private void OnClickedButtonSelect(ItemInfo info)
    {
        // Taps during a running try are dropped, since the manager may still be waiting for the
        // player in a dialog. An item that gives no machine part is ignored too.
        if (m_is_trying || GetMachineParts(UserDataHolder.ItemListParts.GetItemDataByInstanceID(info.InstanceId)) is not { } parts)
            return;
        m_is_trying = true;
        // ChangeVisualParts returns without calling back for null parts or a foreign position.
        // Neither can occur here: parts was checked above and targetPositionId is the body or the
        // chassis. So the lock set before the call is not left behind by such an exit.
        m_visual_body_manager.ChangeVisualParts(flagShowDialog: true, targetPositionId, parts, is_equipped =>
        {
            m_is_trying = false;
            // After a refusal the tick stays on the former item. The scene may also have been left
            // before the answer came, and then its widgets must not be touched.
            if (!is_equipped || IsDestroyed)
                return;
            DressingIcons.CheckOnly(m_select_item, info);
            UpdateView();
        });
    }

    private void OnClickedButtonOK()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // An unchanged look needs no save. After a save either callback leads back.
        if (settingChangedFromEntered)
            m_visual_body_manager.SaveVisualBody(GoBack, GoBack);
        else
            GoBack();
    }

    private void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (!settingChangedFromEntered)
            GoBack();
        else
            InstantiateMessageBoxYesNo("TEXT_ID_CONFIRM_CHANGE_SCENE_VISUAL_EQUIP", drops =>
            {
                if (!drops)
                    return;
                // The choice is put back first, because UpdateMachineSlot builds the machine from
                // it. The scene changes when that is done, so MenuVisualBody opens with the look
                // from before the visit.
                m_visual_body_manager.visualBodySetting.UpdateCurrentVisualSettingInfo(m_entered_visual_body_setting_info);
                Fetch(needs => needs.Answer((Action done) => m_visual_body_manager.UpdateMachineSlot(done)), GoBack);
            })
                ?.WarnOfLoss();
    }

    /// <summary>
    /// None leaves the manager's backMode alone, so MenuVisualBody still knows where the edit came
    /// from.
    /// </summary>
    private void GoBack() => MenuVisualBody.ChangeScene(m_manager, MenuVisualBody.BackMode.None, m_visual_body_manager);

    private void OnPrevClickedChangeSceneButton(Action<bool> on_finished) => EndLook(on_finished);

    private void OnClickedButtonInventory()
    {
        // The Argument carries the entry look along, so that a return from the inventory can
        // reopen this scene with the same basis for comparison.
        MenuInventoryList.ChangeScene(
            m_manager,
            MenuInventoryList.TabType.Open,
            MenuInventoryList.ListType.VisualBody,
            targetPositionId,
            prev_manager: new Argument(m_visual_body_manager, m_manager, m_visual_position_id, m_entered_visual_body_setting_info)
        );
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
    }
}
