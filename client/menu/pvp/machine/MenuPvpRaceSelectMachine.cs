/*
 * Runs the screen where the player readies the machine and enters the battle. ChangeScene hands
 * over a MenuPvpManager; Gather stores it, builds the helpers and lists what must be loaded; Setup
 * fills the views and hooks up the buttons. Later changes are drawn by UpdateView, ShowUsesLeft
 * and UpdateSelfBodyAndRentalBodyButton, each for its own part. Entry goes from the ticket
 * question through a check of the parts to the request, whose code decides between the hub and a
 * redraw. Rival, course and lent body are held by the manager, not here.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The last step before a battle: the machine.</summary>
[SceneBehaviour]
public sealed partial class MenuPvpRaceSelectMachine : MenuScreen
{
    /// <summary>
    /// Categories looked up in the season's regulationCategoryList; each has its own mark on the
    /// screen.
    /// </summary>
    private const int PARTS_RULES = 1,
        EFFECT_RULES = 2;

    [SceneData]
    private MachineImageCreator m_machine_image_creator = null!;

    [SceneData]
    private MenuPvpHeader m_header = null!;

    [SceneData]
    private Label m_text_course_name = null!;

    [SceneData]
    private MenuPvpRaceSelectMachineVS m_vs = null!;

    [SceneData]
    private MenuPvpRaceSelectBattery m_battery = null!;

    [SceneData]
    private MenuPvpRaceSelectMachineEntryButton m_button_entry = null!;

    [SceneData]
    private GameObject m_obj_parts_regulation = null!;

    [SceneData]
    private GameObject m_obj_effect_regulation = null!;

    [SceneData]
    private GameObject m_obj_best_machine = null!;

    /// <summary>
    /// Null until Gather has been given a manager, which is why OnUpdate tests it before use.
    /// </summary>
    private MenuPvpManager m_pvp_manager = null!;
    private MenuPvpRivalShowDetail m_pvp_rival_show_detail = null!;
    private MenuUsePvpRivalDetailTicket m_use_rival_detail_ticket = null!;
    private readonly MenuPvpUseRaceEntryTicket m_use_race_entry_ticket = new();
    private readonly MenuPvpHeaderController m_header_controller = new();
    /// <summary>
    /// Added to this screen's own object in Gather, so it and its builder go when the screen is
    /// destroyed.
    /// </summary>
    private MenuPvpMachineVerify m_machine_verify = null!;

    private MenuPvpRaceSelectMachineManager pvpRaceSelectMachineManager => m_pvp_manager.pvpRaceSelectMachineManager;
    private MenuPvpRivalManager Rivals => m_pvp_manager.pvpRivalManager;
    /// <summary>
    /// The ready race's standing comes before the rival list's. It is null when neither has one,
    /// and readers then take 0 for the counts and false for the promotion.
    /// </summary>
    private PvpInfo? Standing => Rivals.responseReadyRace?.pvpInfo ?? Rivals.responseRivalList?.pvpInfo;

    public static void ChangeScene(MenuPvpManager? manager)
    {
        // Without a manager the screen could not be set up, so the call does nothing.
        if (manager is not null)
            SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.PvpRaceSelectMachine, manager);
    }

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Everything below is built from the manager, so without one no helper is made and no need
        // is added.
        if (!needs.Given<MenuPvpManager>(arg, out MenuPvpManager? manager))
            return;
        m_pvp_manager = manager;
        m_pvp_manager.sceneObject = m_scene_object;
        m_pvp_rival_show_detail = new MenuPvpRivalShowDetail(m_pvp_manager, m_machine_image_creator);
        m_use_rival_detail_ticket = new MenuUsePvpRivalDetailTicket(m_pvp_manager, m_pvp_rival_show_detail);
        m_machine_verify = GameObject.AddComponent<MenuPvpMachineVerify>();
        m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
        SceneRequest? studio = m_scene_object.AddScene(SceneID.MachineImageCapture);
        needs.Scene(studio);
        needs.Table(UserDataHolder.MachineList);
        // Wanted before Setup, where TakeUpChoice settles which lent body is chosen.
        needs.Answer((Action done) => pvpRaceSelectMachineManager.RequestTeamRentalList(update: false, done));
        needs.Answer((Action done) => m_use_race_entry_ticket.Initialize(m_pvp_manager, done));
        // The loaded scene is looked up inside the callback, because at this point the studio has
        // only been requested.
        needs.Then(() => m_machine_image_creator.SetMachineImageCapture(studio?.LoadedSceneObject?.FindFacade<MachineImageCapture>()));
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.GrandPrix) { flag_esc_home = true });
    }

    [CalledOnSceneFront]
    private void OnFront()
    {
        // Ends the pause made on the way to another screen. Counts may have changed there, so the
        // view is redrawn, but not while the base object is inactive.
        m_machine_image_creator.ResumeBuild();
        if (m_obj_base.ActiveSelf)
            UpdateView();
    }

    protected override void OnNewHour() => m_pvp_manager.FollowSeason();

    protected override void Setup()
    {
        MenuUtility.TakeMachineInPlaceOfKit();
        // The choice is settled before the views below read it, so a body dropped here is not
        // drawn as chosen.
        TakeUpChoice();
        m_header_controller.Initialize(m_pvp_manager, m_header);
        m_header.SetPvpInfo(Standing);
        m_text_course_name.Text = TextTable.GetText(m_pvp_manager.pvpCourseManager.selectedCourseInfo?.course?.name ?? "");
        m_vs.SetPromoteBattle(Standing?.promotion > 0);
        if (Rivals.selectedRivalInfo is { } rival)
            m_vs.SetRivalInfo(m_pvp_manager.IsPromotionSeries, rival);
        m_vs.SetConsecutiveWins(Standing?.consecutiveWins ?? 0);
        // Handlers are added and not replaced, so a second run on the same objects would make one
        // tap act twice.
        m_vs.rentalBodyButton.onClick += OnClickButtonRentalBody;
        m_vs.onClickRivalDetailTicket += () => m_use_rival_detail_ticket.UseTicketAboutSpecificRival(Rivals.selectedRivalInfo, _ =>
            {
                // The answer can come after the screen is gone. Its value is not needed, as
                // UpdateView asks the rivals whether the ticket has been used.
                if (!IsDestroyed)
                    UpdateView();
            });
        m_vs.onClickRivalDetail += () => m_pvp_rival_show_detail.ShowDetail(Rivals.selectedRivalInfo, end: null);
        // Has to precede UpdateView below, which sets the battery count and may switch this off
        // again.
        m_battery.SetFlagUseBattery(pvpRaceSelectMachineManager.usesBattery);
        m_battery.onSwitched += uses =>
        {
            pvpRaceSelectMachineManager.usesBattery = uses;
            pvpRaceSelectMachineManager.KeepChoice();
        };
        m_button_entry.onClicked += OnClickedButtonEntry;
        ShowUsesLeft();
        UpdateSelfBodyAndRentalBodyButton();
        m_machine_image_creator.ComeWithScreen();
        UpdateView();
        MenuPvpManager.SetBgm(Standing?.promotion > 0);
    }

    private void TakeUpChoice()
    {
        // Keeping comes last, so that what is stored is the choice left after an unfit body has
        // been dropped.
        pvpRaceSelectMachineManager.TakeUpChoice();
        DropUnfitBody();
        pvpRaceSelectMachineManager.KeepChoice();
    }

    /// <summary>The machine may have changed since the body was chosen.</summary>
    private void DropUnfitBody()
    {
        // Verify accepts a missing body, so with none chosen nothing is dropped. The laser limit
        // is tested only for a body that fits, so at most one of the two messages appears.
        if (
            !m_machine_verify.Verify(
                MenuPvpRaceSelectMachineManager.GetNoRentalBodyMachineSetting(),
                pvpRaceSelectMachineManager.selectedRentalBody
            )
        )
        {
            pvpRaceSelectMachineManager.selectedRentalBody = null;
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_PVP_RENTAL_CAUTION_04");
        }
        else if (
            pvpRaceSelectMachineManager.selectedRentalBodyIsLaserParts
            && pvpRaceSelectMachineManager.GetMachineSettingLaserPartsCount()
                > MenuPvpRaceSelectMachineManager.LASER_PARTS_MACHINE_SETTING_LIMIT
        )
        {
            // A count equal to the limit keeps the body; one laser part more and it goes.
            pvpRaceSelectMachineManager.selectedRentalBody = null;
            const int limit = MenuPvpRaceSelectMachineManager.LASER_PARTS_MACHINE_SETTING_LIMIT;
            MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_PVP_LASER_CAUTION_02", limit, limit), flag_error_se: true);
        }
    }

    private void UpdateSelfBodyAndRentalBodyButton()
    {
        MachineSetting? own = pvpRaceSelectMachineManager.GetMachineSetting();
        m_vs.SetSelfInfo(UserDataHolder.UserInfo.Body?.name ?? "", Rivals.selfStartLane, m_machine_image_creator, own);
        m_vs.ShowRivalMachine(m_machine_image_creator, pvpRaceSelectMachineManager.ComingToRace(Rivals.selectedRivalInfo?.machine));
        // The second value is false only when the list is known and holds nothing. While the list
        // is unknown it stays true, because a tap then asks for the list again.
        m_vs.rentalBodyButton.SetOn(
            pvpRaceSelectMachineManager.selectedRentalBody is not null,
            !pvpRaceSelectMachineManager.KnowsLentBodies || pvpRaceSelectMachineManager.userRegistedBodyListOthers is { Count: > 0 }
        );
    }

    /// <summary>Free races and lent bodies: as many every day.</summary>
    private void ShowUsesLeft()
    {
        // Until a standing has come, its counts are shown as 0.
        m_button_entry.UpdateView(Rivals.freeEntryCount, Standing?.remainPlayMax ?? 0, Standing?.revengeCount ?? 0);
        m_vs.rentalBodyButton.SetRentalBodyUsableCount(Standing?.remainRentalbodyMax ?? 0, Standing?.remainRentalbody ?? 0);
    }

    /// <summary>
    /// The season day for which the ready race was last requested, 0 at first. It keeps OnUpdate
    /// from sending a request in every frame.
    /// </summary>
    private long m_day_asked;

    /// <summary>Who waits here for the new day sees when it begins. Seasons and days begin at the same hour.</summary>
    protected override void OnUpdate()
    {
        const int DAY = 86400;
        long now = TimeUtility.GetNowUnixTime();
        // Nothing is asked while the base object is hidden, without season data, or from lastAt
        // onwards.
        if (!m_obj_base.ActiveSelf || m_pvp_manager?.pvpInfoManager.responsePvpInfo is not { } season || now >= season.lastAt)
            return;
        // Days run from the season's start, not from midnight. With firstAt 1,000,000 and now
        // 1,180,000, 180,000 / 86,400 gives day 2. A ReadyAt of 1,080,000 lies in day 0, so the
        // ready race is requested again; in the next frame m_day_asked is 2 and nothing is sent.
        long today = (now - season.firstAt) / DAY;
        if (today == m_day_asked || today == (Rivals.ReadyAt - season.firstAt) / DAY)
            return;
        // Set before the answer comes, so a request that fails is not repeated on the same day.
        m_day_asked = today;
        Rivals.RequestReadyRace(season.pvpSeasonId, is_known =>
        {
            if (is_known && !IsDestroyed)
                ShowUsesLeft();
        });
    }

    private void UpdateView()
    {
        m_battery.SetBatteryCount(MenuUtility.GetConsumeItemCount(MenuRaceSelectManager.BatteryItemIdPower));
        string? rival = Rivals.selectedRivalInfo?.profileId;
        m_vs.SetTicketUsedAndCount(!string.IsNullOrEmpty(rival), Rivals.IsUsedRivalDetailTicket(rival));
        List<int>? rules = m_pvp_manager.pvpInfoManager.responsePvpInfo?.regulationCategoryList;
        // Without season data the list is null, and the comparison with true then hides both
        // marks.
        m_obj_parts_regulation.SetActive(rules?.Contains(PARTS_RULES) == true);
        m_obj_effect_regulation.SetActive(rules?.Contains(EFFECT_RULES) == true);
        // Two steps: the button is hidden when CheckBestMachine says no, and only dimmed when the
        // course has no description, so that it can still be touched.
        m_obj_best_machine.SetActive(m_pvp_manager.raceSelectManager.CheckBestMachine());
        MenuTutorialManager.LookOff(
            m_obj_best_machine,
            CacheDataHolder.BestMachine.GetBestMachineSettingDescription(BestMachineCourse) is null // a touch tells how to get one
        );
    }

    // The race

    private void OnClickedButtonEntry() =>
        m_use_race_entry_ticket.UseTicket(answer =>
        {
            // A ticket question that is cancelled or fails ends the entry here, before the final
            // sound and the check of the parts.
            if (answer != MenuPvpUseRaceEntryTicket.UseTicketResult.Success)
                return;
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
            ExecuteEnryRace();
        });

    private void ExecuteEnryRace()
    {
        if (!IsValidMachineSetting())
            return;
        // A missing course or rival is sent as id 0. The battery is read from the switch, which is
        // off when the stock is empty, and not from the stored choice.
        pvpRaceSelectMachineManager.RequestPvpEntryRace(
            m_pvp_manager.pvpInfoManager.currentPvpSeasonId,
            m_pvp_manager.pvpCourseManager.selectedCourseInfo?.id ?? 0,
            Rivals.selectedRivalInfo?.id ?? 0,
            MenuUtility.SelectMachineSlotIndex,
            m_battery.FlagUseBattery,
            code =>
            {
                // Success leads to the hub. When the lent body is not found and the screen still
                // stands, only the machines and the lent body button are redrawn. Other codes pass
                // the machine and item tables to SeeWhatIsLeft, and the whole view is redrawn in
                // its callback.
                if (code == Protocol.Definitions.ErrorCode.SUCCESS_RESULT)
                    m_pvp_manager.EnterHub(keeps_context: true);
                else if (code == Protocol.Definitions.ErrorCode.GAME_TEAM_NOT_FOUND_RENTALBODY && !IsDestroyed)
                    UpdateSelfBodyAndRentalBodyButton();
                else
                    SeeWhatIsLeft([UserDataHolder.MachineList, UserDataHolder.ItemListConsumeItem], () =>
                    {
                        UpdateSelfBodyAndRentalBodyButton();
                        UpdateView();
                    });
            }
        );
    }

    private bool IsValidMachineSetting()
    {
        // The checks run on the list with the visual settings applied, not on the setting's raw
        // list.
        List<MachinePartsSetting> parts = new VisualBodySetting(
            pvpRaceSelectMachineManager.GetMachineSetting()?.machinePartsSettingList
        ).CreateMachinePartsSettingListAppliedVisualInfo();
        // An empty string stands for no fault. Accessories are tested first, so a machine with
        // both faults gets only the message about them.
        string fault =
            !RaceUtility.IsValidAccessoryPartsSetting(parts) ? "TEXT_ID_ERROR_INVALID_PARTS_SETTING"
            : RaceUtility.HasRequirePartsSetting(parts) ? ""
            : MenuUtility.GetTextIncomplete(parts);
        if (fault.Length > 0)
            MenuUtility.InstantiateMessageBoxOk(fault, flag_error_se: true);
        return fault.Length == 0;
    }
}
