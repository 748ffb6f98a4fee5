/*
 * Lets the player try lent bodies on the machine and then keep or undo the choice. A choice is
 * written to the machine manager's selectedRentalBody at once, so preview, list and details all
 * read it from there, while enteredSelectedRentalBody holds the value to go back to. Gather
 * collects the data and the capture scene, Setup tests the earlier choice, and from then on a
 * tapped plate is tested, stored by Choose and redrawn by UpdateView. The removal of a driver is
 * only noted meanwhile; the footer's execute button requests it for the stored machine.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Item = Tavrin.Protocol.Records.Item;
using UserProfile = Tavrin.Protocol.Records.UserProfile;

namespace Tavrin.Client.Menu;

/// <summary>A body that a member of the team lends for the next battle. It must fit the machine; a driver in its way has to go.</summary>
[SceneBehaviour]
public sealed class MenuPvpRentalBody : MenuScreen
{
    private const int LASERS = MenuPvpRaceSelectMachineManager.LASER_PARTS_MACHINE_SETTING_LIMIT,
        FRAMES_TO_LAY_OUT = 3;

    [SceneData]
    private ReuseScrollList m_reuse_scroll = null!;

    [SceneData]
    private MachineImageCreator m_machine_image_creator = null!;

    [SceneData]
    private MachineImage m_machine_image = null!;

    [SceneData]
    private RectTransform m_rental_body_detail = null!;

    private MenuPvpManager m_pvp_manager = null!;
    private MenuPvpMachineVerify m_pvp_machine_verify = null!;
    private MenuStatusMain? m_status;
    /// <summary>
    /// The choice that stood on arrival. It is compared by reference to enable the execute button
    /// and to decide whether going back asks first, and it gives the machine detail its earlier
    /// side.
    /// </summary>
    private UserRegistedBody? enteredSelectedRentalBody;
    private MenuUtility.ItemInfo? m_worn;

    /// <summary>The stored machine loses its driver when the choice is kept.</summary>
    private bool m_removes_driver;

    private MenuPvpRaceSelectMachineManager Machines => m_pvp_manager.pvpRaceSelectMachineManager;
    /// <summary>
    /// Fit is judged against the setting without a lent body, so the body on trial doesn't
    /// influence the test of the next one.
    /// </summary>
    private static MachineSetting? Own => MenuPvpRaceSelectMachineManager.GetNoRentalBodyMachineSetting();

    public static SceneRequest? ChangeScene(MenuPvpManager manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.PvpRentalBody, manager);

    protected override void Gather(Needs needs, object?[] arg)
    {
        if (!needs.Given<MenuPvpManager>(arg, out MenuPvpManager? manager))
            return;
        m_pvp_manager = manager;
        m_pvp_manager.sceneObject = m_scene_object;
        enteredSelectedRentalBody = Machines.selectedRentalBody;
        m_pvp_machine_verify = GameObject.AddComponent<MenuPvpMachineVerify>();
        SceneRequest? studio = m_scene_object.AddScene(SceneID.MachineImageCapture);
        needs.Scene(studio);
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListParts);
        needs.Answer((Action done) => Machines.RequestTeamRentalList(update: false, done));
        // The capture scene has only been requested above, so its loaded object is looked up in
        // this later step and not while the needs are being listed.
        needs.Then(() => m_machine_image_creator.SetMachineImageCapture(studio?.LoadedSceneObject?.FindFacade<MachineImageCapture>()));
        needs.Footer(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine)
            {
                on_back = OnFooterButtonBack,
                text_execute = "TEXT_ID_TEAMREPAIR_RENTAL_BUTTON_02",
                on_execute = OnFooterExecute,
                text_sub = "TEXT_ID_REMOVE_PARTS",
                on_sub = () => Choose(body: null, removes_driver: false),
            }
        );
    }

    protected override void Setup()
    {
        // A choice can outlive a change to the machine, such as a trip to the garage from this
        // screen, so it is tested again on entry.
        if (!m_pvp_machine_verify.Verify(Own, Machines.selectedRentalBody))
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_PVP_RENTAL_CAUTION_04");
            // Both are cleared together. With only the selection cleared, going back would ask for
            // confirmation, and a yes would restore the body that doesn't fit.
            enteredSelectedRentalBody = Machines.selectedRentalBody = null;
        }
        m_reuse_scroll.OnUpdateItemAction = OnUpdateItemAction;
        UpdateView();
    }

    /// <summary>
    /// Redraws from selectedRentalBody and m_removes_driver, so both must be set before the call.
    /// The footer comes last because its absence ends the method.
    /// </summary>
    private void UpdateView()
    {
        m_reuse_scroll.ItemCount = Machines.userRegistedBodyListOthers?.Count ?? 0;
        m_machine_image.SetMachineSetting(m_machine_image_creator, AsItRaces());
        ShowBody();
        // Scrolling waits a few frames for the layout. By then the screen may be gone or the
        // choice changed, so both are read inside the callback.
        MenuUtility.WaitCount(FRAMES_TO_LAY_OUT, () =>
        {
            if (!IsDestroyed && Machines.selectedRentalBody is { } chosen)
                m_reuse_scroll.BringIntoView(Machines.userRegistedBodyListOthers?.IndexOf(chosen) ?? -1);
        });
        if (m_footer is null)
            return;
        // Only a change can be confirmed: after arriving with body A, picking B enables the
        // button, picking A again disables it, and removing the body enables it.
        m_footer.ExecuteButtonInteractable = !ReferenceEquals(Machines.selectedRentalBody, enteredSelectedRentalBody);
        m_footer.SubButtonInteractable = Machines.selectedRentalBody is not null;
    }

    /// <summary>Some lent bodies leave no room for the driver.</summary>
    private MachineSetting? AsItRaces()
    {
        // The clone keeps the removal below from reaching the setting that the manager handed out;
        // this is a preview only.
        MachineSetting? setting = Machines.GetMachineSetting().DeepClone();
        if (m_removes_driver)
            setting?.machinePartsSettingList.RemoveAll(static one => one.positionId == PositionId.BODY_OPTION_DRIVER);
        return setting;
    }

    /// <summary>The body that will race, beside the one that was worn when the screen opened.</summary>
    private void ShowBody()
    {
        if (Machines.GetBodyMachineParts() is not { } parts)
            return;
        // The slots come from the lent item but are filed under the instance id of the machine's
        // body part. With nothing lent the list is null and the over-limit count is -1.
        Item? lent = Machines.selectedRentalBody?.registedBodyItem;
        List<CustomizeInstance>? customized = lent is null
            ? null
            :
            [
                new CustomizeInstance
                {
                    instanceId = parts.instanceId,
                    slotMax = lent.rarity,
                    customizeSlotList = lent.customizeList,
                },
            ];
        MenuUtility.ItemInfo body = new(parts.instanceId, parts.partsId, parts.rarity, pit: -1, awaked_rank: 0, flag_check: false);
        // Only the first body found is kept here, so later choices are still compared with it.
        m_worn ??= body;
        if (m_status == null)
            m_status = MenuStatusMain.Instantiate(
                new MenuStatusMain.Arg(MenuStatusMain.SceneType.TuneUpSelectParts, body, m_worn, m_rental_body_detail)
                {
                    CustomizeInstance = customized,
                    BodySkillSlotList = parts.bodySkillList,
                    DressUpList = parts.dressUpList,
                    StyleOverLimitCount = lent?.styleLevelOverLimitCount ?? -1,
                    RentalBodyInstanceId = MenuPvpRaceSelectMachineManager.RENTAL_BODY_INSTANCE_ID,
                    RegulationDetails = m_pvp_manager.pvpCourseManager.GetRacePartsRegulationList(),
                    RegulationEffects = m_pvp_manager.pvpCourseManager.GetRaceEffectRegulationList(),
                }
            );
        else
            m_status!.ChangeInfo(
                body,
                m_worn,
                customized,
                parts.dressUpList,
                parts.bodySkillList,
                awakening_skills: null,
                lent?.styleLevelOverLimitCount ?? -1,
                rental_body_instance_id: MenuPvpRaceSelectMachineManager.RENTAL_BODY_INSTANCE_ID
            );
    }

    /// <summary>The machine as it would race, beside what it was when the screen opened.</summary>
    public void OnClickMachineDetail()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The earlier side puts the entry choice onto the own setting and leaves the driver in, so
        // a driver about to go shows up as a difference.
        if (AsItRaces() is not { } machine || MenuPvpRaceSelectMachineManager.WithBody(Own, enteredSelectedRentalBody) is not { } before)
            return;
        Item? lent = Machines.selectedRentalBody?.registedBodyItem,
            lent_before = enteredSelectedRentalBody?.registedBodyItem;
        List<DefaultAccessory>? accessories = UserDataHolder.MachineList.Body?.defaultAccessoryList;
        MenuUtility.InstantiateMachineDetail(
            new MenuStatusMain.Arg(MenuStatusMain.SceneType.MachineDetail, machine, before)
            {
                IsHideStyleInfoOfParts = true,
                RentalBodyInstanceId = MenuPvpRaceSelectMachineManager.RENTAL_BODY_INSTANCE_ID,
                CustomizeInstance = SlotsOf(machine, lent),
                CustomizeInstanceCompare = SlotsOf(before, lent_before),
                AddParamItemIdList = MenuStatusMain.GetDefaultAccessory(machine.machinePartsSettingList, accessories),
                AddParamItemIdListCompare = MenuStatusMain.GetDefaultAccessory(before.machinePartsSettingList, accessories),
                StyleOverLimitCount = lent?.styleLevelOverLimitCount ?? -1,
                StyleOverLimitCountCompare = lent_before?.styleLevelOverLimitCount ?? -1,
            },
            on_finished: null
        );
    }

    /// <summary>
    /// Makes one slot record for each part with an item behind it. The lent body is recognised by
    /// its reserved instance id and takes the lent item in place of a lookup; a part without an
    /// instance is looked up as 0, and parts that yield no item are left out.
    /// </summary>
    private static List<CustomizeInstance> SlotsOf(MachineSetting machine, Item? lent) =>
        [
            .. machine
                .machinePartsSettingList.Select(one => one.parts?.instanceId ?? 0)
                .Select(id =>
                    (id, item: id == MenuPvpRaceSelectMachineManager.RENTAL_BODY_INSTANCE_ID ? lent : MenuUtility.GetItemDataParts(id))
                )
                .Where(static part => part.item is not null)
                .Select(static part => new CustomizeInstance
                {
                    instanceId = part.id,
                    slotMax = part.item!.rarity,
                    customizeSlotList = part.item.customizeList,
                }),
        ];

    /// <summary>The panel can be closed, for more bodies in sight, and comes back.</summary>
    public void OnClickPartsDetail()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_status.OrNull()?.SetActiveAnimation(!m_status!.GameObject.ActiveInHierarchy, on_finished: null);
    }

    private void OnUpdateItemAction(int line, GameObject row)
    {
        if (Machines.userRegistedBodyListOthers?.ElementAtOrDefault(line) is not { } body)
            return;
        // These are the two tests that a tap runs too, done ahead so that the plate can show a
        // misfit.
        bool fits =
            m_pvp_machine_verify.Verify(Own, body)
            && MenuPvpRaceSelectMachineManager.GetMachineSettingLaserPartsCountIfSelected(body) <= LASERS;
        MenuPvpCourseManager rules = m_pvp_manager.pvpCourseManager;
        IconParts.BanType ban = body.registedBodyItem is { } item
            ? MenuUtility.GetIconPartsBanType(
                item,
                rules.GetRacePartsRegulationList(),
                rules.GetRaceEffectRegulationList(),
                parts_use_counts: null
            )
            : IconParts.BanType.Invalid;
        row.GetComponentInChildren<MenuPvpRentalBodyPlate>()
            ?.ChangeInfo(body, fits, ban, ReferenceEquals(body, Machines.selectedRentalBody), () => OnClickRentalBodyPlate(body));
    }

    /// <summary>
    /// The tests run in a fixed order: a body that doesn't fit offers the garage, too many lasers
    /// bring a plain refusal, a driver in the way asks for confirmation, and anything else is
    /// chosen at once. Exactly LASERS is still allowed.
    /// </summary>
    private void OnClickRentalBodyPlate(UserRegistedBody body)
    {
        if (ReferenceEquals(body, Machines.selectedRentalBody))
            return;
        // The removed list is filled by this call and read further down, because a body that fits
        // can still push parts out.
        if (!m_pvp_machine_verify.Verify(Own, body, out List<MachinePartsSetting> removed))
            MenuUtility.InstantiateMessageBoxYesNo(TextTable.GetText("TEXT_ID_PVP_RENTAL_CAUTION_05"), yes =>
            {
                if (!yes)
                    return;
                // The trial choice is dropped before leaving, so that the screen, when the garage
                // returns to it, starts from the choice it was entered with.
                Machines.selectedRentalBody = enteredSelectedRentalBody;
                var garage = MenuPitboxManager.Instantiate();
                garage.PrevManager = m_pvp_manager;
                garage.PrevSceneId = (int)SceneID.PvpRentalBody;
                MenuTuneUpSettingList.ChangeScene(garage, PositionId.CHASSIS);
            });
        else if (MenuPvpRaceSelectMachineManager.GetMachineSettingLaserPartsCountIfSelected(body) > LASERS)
            MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_PVP_LASER_CAUTION_01", LASERS, LASERS));
        else if (!removed.Exists(static one => one.positionId == PositionId.BODY_OPTION_DRIVER))
            Choose(body, removes_driver: false);
        else
        {
            // Lists what the player would lose. The body itself is skipped and parts without an
            // item fall away, so a removed body and driver give one entry, the driver.
            List<Item> gone =
            [
                .. removed
                    .Where(static one => one.positionId != PositionId.BODY)
                    .Select(static one => MenuUtility.GetItemDataParts(one.parts?.instanceId ?? 0).DeepClone())
                    .OfType<Item>(),
            ];
            // A driver with no item behind it leaves nothing to confirm, but its removal is still
            // noted.
            if (gone.Count == 0)
                Choose(body, removes_driver: true);
            else
                MenuUtility.InstantiateConfirmItemList(
                    "TEXT_ID_CONFIRM_EQUIP_PARTS",
                    gone,
                    "TEXT_ID_OK",
                    () => Choose(body, removes_driver: true),
                    "TEXT_ID_CANCEL",
                    on_close: null
                );
        }
    }

    /// <summary>
    /// The one place that sets m_removes_driver, always along with the choice it belongs to, so
    /// another body or none replaces the old flag. A null body takes the lent one off, without the
    /// sound.
    /// </summary>
    private void Choose(UserRegistedBody? body, bool removes_driver)
    {
        if (body is not null)
            SoundUtility.PlayMenuSE(OutGame_SE.Setting_Common_Decide);
        Machines.selectedRentalBody = body;
        m_removes_driver = removes_driver;
        UpdateView();
    }

    /// <summary>
    /// The trial choice already sits in the manager, so leaving without it means putting the entry
    /// value back. That happens only after a yes; a no stays on the screen.
    /// </summary>
    private void OnFooterButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (ReferenceEquals(Machines.selectedRentalBody, enteredSelectedRentalBody))
            MenuPvpRaceSelectMachine.ChangeScene(m_pvp_manager);
        else
            MenuUtility
                .InstantiateMessageBoxYesNo("TEXT_ID_TEAMREPAIR_RENTAL_CONFIRM", yes =>
                {
                    if (!yes)
                        return;
                    Machines.selectedRentalBody = enteredSelectedRentalBody;
                    MenuPvpRaceSelectMachine.ChangeScene(m_pvp_manager);
                })
                ?.WarnOfLoss();
    }

    private void OnFooterExecute()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (!m_removes_driver || MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is not { } machine)
        {
            MenuPvpRaceSelectMachine.ChangeScene(m_pvp_manager);
            return;
        }
        var garage = MenuPitboxManager.Instantiate();
        garage.SceneObject = m_scene_object;
        // Requests the removal of the stored driver. If it fails, the screen stays open with the
        // choice intact. After success the scene changes only once the machine list is
        // synchronized, or the next screen could still read the old driver.
        garage.RequestMachineUpdateSetting(machine.machineId, [], [PositionId.BODY_OPTION_DRIVER], is_removed =>
        {
            if (is_removed)
                MenuPvpUtility.UserDataSynchronizedWait(UserDataHolder.MachineList, () =>
                    MenuPvpRaceSelectMachine.ChangeScene(m_pvp_manager)
                );
        });
    }

    public void OnClickHelpButton()
    {
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.RentalBody);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}

/// <summary>A lent body and who lends it.</summary>
public sealed class MenuPvpRentalBodyPlate : Component
{
    [SceneData]
    private IconParts m_icon = null!;

    [SceneData]
    private Label m_text_body = null!;

    [SceneData]
    private Label m_text_skill = null!;

    [SceneData]
    private Image m_image_trophy = null!;

    [SceneData]
    private Label m_text_owner = null!;

    [SceneData]
    private GameObject m_obj_selected = null!;

    [SceneData]
    private ButtonEx m_button = null!;

    public void ChangeInfo(UserRegistedBody body, bool fits, IconParts.BanType ban, bool is_selected, Action on_clicked)
    {
        if (body.registedBodyItem is not { } item)
            return;
        MenuUtility.SetupIcon(
            m_icon,
            MenuUtility.ItemIconType.Rarity,
            instance_id: 0,
            item.itemId,
            item.rarity,
            pit: -1,
            text: "",
            is_selected,
            fits,
            flag_default_click_action: false,
            awakened_rank: MenuUtility.GetAwakenedSkillRank(item),
            ban: ban
        );
        m_text_body.Text = MenuUtility.GetItemName(item.itemId) ?? "";
        // Only the first skill is looked at, and only with an id above zero: ids 12, 0 give the
        // name of 12, while 0, 12 give an empty text.
        m_text_skill.Text = item.bodySkillList is [{ bodySkillId: > 0 and var skill }, ..] ? MenuUtility.GetBodySkillName(skill) : "";
        UserProfile? owner = body.teamMember?.userProfile;
        m_text_owner.Text = owner?.name ?? "";
        MenuUtility.LoadTrophySprite(m_image_trophy, owner?.userDisplayData?.trophyId ?? 0, IconSpriteType.Small);
        m_obj_selected.SetActive(is_selected);
        // The chosen plate loses its button, but one that doesn't fit keeps it, so that a tap can
        // explain the refusal.
        m_button.GameObject.SetActive(!is_selected);
        m_button.Clicked.SetListener(on_clicked);
    }
}
