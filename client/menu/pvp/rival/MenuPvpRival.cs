/*
 * Runs the screen on which the player picks one of the drawn rivals, looks at details, draws
 * others or goes on to choose a machine. Gather builds the helpers and asks for the rival list,
 * the ticket count and the capture scene; Setup relies on these, wires the buttons and restores
 * the choice. The choice lives in the rival manager as selectedRivalInfo, not in this screen.
 * Choose writes it and UpdateView draws from it, so a new choice should go through Choose, or the
 * buttons and the large view would no longer agree.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The second step of a battle: one of the drawn rivals.</summary>
[SceneBehaviour]
public sealed class MenuPvpRival : MenuScreen
{
    private const int TUTORIAL = 4008400,
        BUTTON_DETAIL = 100100;

    [SceneData]
    private MenuPvpRivalMainLayout m_main_layout = null!;

    [SceneData]
    private MachineImageCreator m_machine_image_creator = null!;

    [SceneData]
    private MenuPvpOnOffButton m_button_ok = null!;

    [SceneData]
    private MenuPvpRivalChangeOnOffButton m_rival_change_button = null!;

    [SceneData]
    private MenuPvpHeader m_header = null!;

    [SceneData]
    private MenuPvpMachineOnOffButton[] m_machine_on_off_button = [];

    [SceneData]
    private GameObject m_tutorial_button = null!;

    private MenuPvpManager m_pvp_manager = null!;
    private MenuPvpRivalShowDetail m_pvp_rival_show_detail = null!;
    private MenuUsePvpRivalDetailTicket m_pvp_use_rival_detail_ticket = null!;

    private MenuPvpRivalManager Rivals => m_pvp_manager.pvpRivalManager;
    private int Season => m_pvp_manager.pvpInfoManager.currentPvpSeasonId;

    public static void ChangeScene(MenuPvpManager? manager)
    {
        if (manager is not null)
            SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.PvpRival, manager);
    }

    /// <summary>
    /// The manager and both helpers are set here and have no other source, so Setup and the click
    /// handlers depend on it. Without a manager it returns before any of them is made.
    /// </summary>
    protected override void Gather(Needs needs, object?[] arg)
    {
        if (!needs.Given<MenuPvpManager>(arg, out MenuPvpManager? manager))
            return;
        m_pvp_manager = manager;
        m_pvp_manager.sceneObject = m_scene_object;
        m_pvp_rival_show_detail = new MenuPvpRivalShowDetail(m_pvp_manager, m_machine_image_creator);
        m_pvp_use_rival_detail_ticket = new MenuUsePvpRivalDetailTicket(m_pvp_manager, m_pvp_rival_show_detail);
        m_scene_object.CloseSceneWithTag(SceneID.MenuMachineModel);
        SceneRequest? studio = m_scene_object.AddScene(SceneID.MachineImageCapture);
        needs.Scene(studio);
        needs.Answer((Action<bool> done) => Rivals.RequestPvpRivalList(Season, m_pvp_manager.pvpCourseManager.selectedCourseInfo, done));
        needs.Answer((Action done) => MenuPvpRivalManager.UpdateGekisouTicketCount(done));
        // The capture component is looked up in Then because the scene added above need not be
        // loaded yet when Gather runs. If the scene or the component is missing, null is handed
        // on.
        needs.Then(() => m_machine_image_creator.SetMachineImageCapture(studio?.LoadedSceneObject?.FindFacade<MachineImageCapture>()));
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.GrandPrix) { flag_esc_home = true });
    }

    /// <summary>
    /// Takes up the building of machine pictures that OnClickCoursePreview has paused. The profile
    /// card needs nothing here, as MenuPvpRivalShowDetail resumes after its own pause.
    /// </summary>
    [CalledOnSceneFront]
    private void OnFront() => m_machine_image_creator.ResumeBuild();

    protected override void OnNewHour() => m_pvp_manager.FollowSeason();

    protected override void Setup()
    {
        new MenuPvpHeaderController().Initialize(m_pvp_manager, m_header);
        m_header.SetPvpInfo(Rivals.responseRivalList?.pvpInfo);
        m_button_ok.onClick = OnClickOk;
        m_rival_change_button.onClick = OnClickChange;
        // The rival is read at the tap and not at the wiring, so these handlers follow a later
        // choice.
        m_main_layout.onClickRivalDetail += () => m_pvp_rival_show_detail.ShowDetail(Rivals.selectedRivalInfo, end: null);
        m_main_layout.onClickRivalDetailTicketButton += () =>
            m_pvp_use_rival_detail_ticket.UseTicketAboutRivals(Rivals.selectedRivalInfo, result =>
            {
                // The answer about the ticket can arrive after the screen is gone, and then no
                // view may be touched.
                if (IsDestroyed)
                    return;
                if (result == MenuUsePvpRivalDetailTicket.UseTicketResult.Success)
                    MenuTutorialManager.DestoryArrow(); // the lesson's deed
                // Redrawn whatever the result, because UpdateView asks anew whether a ticket was
                // used on this rival.
                UpdateView();
            });
        for (int i = 0; i < m_machine_on_off_button.Length; i++)
            SetUpRival(i);
        // Back from a ranking, or from the shop, where all is asked for anew.
        PvpRivalInfo? chosen = Rivals.selectedRivalInfo ?? m_pvp_manager.raceSelectManager.PrevManager as PvpRivalInfo;
        // Read once and then emptied, so that a later visit doesn't choose an old rival again.
        m_pvp_manager.raceSelectManager.PrevManager = null;
        // Matched by id and not by reference, since a list asked for anew holds other objects.
        // With ids 7, 9 and 12 and a chosen id of 9 the index is 1; without a match or a list it
        // is -1, which chooses nobody.
        Choose(Rivals.responseRivalList?.pvpRivalInfoList.FindIndex(rival => rival.id == chosen?.id) ?? -1);
        m_machine_image_creator.ComeWithScreen();
        // Until this lesson is cleared, the first rival replaces the restored choice, so that the
        // detail button which the lesson points at has a rival behind it.
        if (!MenuTutorialManager.CheckClear(TUTORIAL))
        {
            Choose(0);
            MenuTutorialManager.executeTutorial(id => id == BUTTON_DETAIL ? m_tutorial_button : null);
        }
        MenuPvpManager.SetBgm(m_pvp_manager.IsPromotionSeries);
    }

    /// <summary>
    /// The buttons are a fixed row and the list may be shorter: with 3 buttons and 2 rivals the
    /// third is hidden and gets no handler. A missing list hides them all.
    /// </summary>
    private void SetUpRival(int index)
    {
        PvpRivalInfo? rival = Rivals.responseRivalList?.pvpRivalInfoList.ElementAtOrDefault(index);
        MenuPvpMachineOnOffButton button = m_machine_on_off_button[index];
        button.GameObject.SetActive(rival is not null);
        if (rival is null)
            return;
        // index is this call's own parameter, so each handler keeps its own number although Setup
        // calls this in a loop.
        button.onClick = () =>
        {
            Choose(index);
            SoundUtility.PlayMenuSE_GENERALPRESS();
        };
        button.SetPvpRivalInfo(m_machine_image_creator, m_pvp_manager.IsPromotionSeries, rival, ComingToRace(rival));
    }

    private Machine? ComingToRace(PvpRivalInfo? rival) => m_pvp_manager.pvpRaceSelectMachineManager.ComingToRace(rival?.machine);

    /// <summary>
    /// An index outside the list is allowed. With -1 no button matches, the chosen rival becomes
    /// null and the view is drawn empty.
    /// </summary>
    private void Choose(int index)
    {
        for (int i = 0; i < m_machine_on_off_button.Length; i++)
            m_machine_on_off_button[i].SetOn(i == index);
        // Must be written before UpdateView, which reads the choice back from the manager.
        Rivals.selectedRivalInfo = Rivals.responseRivalList?.pvpRivalInfoList.ElementAtOrDefault(index);
        UpdateView();
    }

    private void UpdateView()
    {
        PvpRivalInfo? rival = Rivals.selectedRivalInfo;
        m_main_layout.SetSelectedRivalInfo(m_pvp_manager.IsPromotionSeries, m_machine_image_creator, rival, ComingToRace(rival));
        // The first flag tells whether there is a profileId that a ticket could be used on, the
        // second whether that has been done. Without a rival both are false.
        m_main_layout.SetTicketUsedAndCount(
            !string.IsNullOrEmpty(rival?.profileId),
            rival is not null && Rivals.IsUsedRivalDetailTicket(rival.profileId)
        );
        m_button_ok.SetOn(rival is not null);
        m_rival_change_button.SetRemainCount(Rivals.rivalChangeRemainCount);
    }

    private void OnClickOk()
    {
        // A tap can arrive here with nobody chosen, although UpdateView has set the button to off,
        // so the choice is checked before the question is asked.
        if (Rivals.selectedRivalInfo is null)
        {
            SoundStock.OnTapAnswered(); // a pale key is silent
            return;
        }
        MenuUtility.InstantiateMessageBoxYesNo(TextTable.GetText("TEXT_ID_PVP_RIVAL_CAVEAT_01"), yes =>
        {
            // The deciding sound and the change of scene wait for the answer to the request. If it
            // isn't ready, the player stays here with the same rival chosen.
            if (yes)
                Rivals.RequestReadyRace(Season, is_ready =>
                {
                    if (!is_ready)
                        return;
                    SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
                    MenuPvpRaceSelectMachine.ChangeScene(m_pvp_manager);
                });
        });
    }

    public void OnClickCoursePreview()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The preview opens only after PauseBuild has called back. The building is taken up again
        // in OnFront, when this screen is in front once more.
        Fetch(
            needs => needs.Answer((Action done) => m_machine_image_creator.PauseBuild(done)),
            () => MenuRaceSelectPreview.OpenScene(m_pvp_manager.pvpCourseManager.selectedCourseInfo?.course)
        );
    }

    private void OnClickChange()
    {
        // One reading serves both the check and the text. At 0 there is only a message; at 2 the
        // question names 2 changes left.
        int left = Rivals.rivalChangeRemainCount;
        if (left < 1)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_PVP_OPPONENT_CHANGE_DIALOG_NO");
        else
            MenuUtility.InstantiateMessageBoxYesNo(TextTable.GetText("TEXT_ID_PVP_OPPONENT_CHANGE_DIALOG_DESCRIPTION", left), yes =>
            {
                if (!yes)
                    return;
                SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
                Rivals.RequestChangePvpRivalList(Season, m_pvp_manager.pvpCourseManager.selectedCourseInfo, is_drawn =>
                {
                    // The buttons aren't refilled in place. A successful draw enters the hub anew
                    // with its context kept, and a failed one leaves the screen as it is.
                    if (is_drawn)
                        m_pvp_manager.EnterHub(keeps_context: true);
                });
            });
    }

    public void OnClickBattleRecordButton() => MenuPvpDetailDialog.OpenDetailDialog(m_scene_object, m_pvp_manager);
}
