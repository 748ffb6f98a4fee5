/*
 * Loads a player's profile and fills the card's scene with it. Gather sends the profile request,
 * then Take copies the answer into the card's fields, and then the machine slot is added as a
 * scene of its own and waited for; Setup relies on that state and draws it. Take has to come
 * before SetUpMachineSlot, which reads m_machines and m_machine_index. The profile manager may be
 * shared with other screens, so the card puts its own scene object on it again when it returns to
 * the front.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Who a player is: name plate, level, class, team, station, cup, and the machine they show. On the own card these can be
/// changed.</summary>
[SceneBehaviour]
public sealed partial class MenuProfileCard : MenuScreen
{
    [SceneData]
    private UgcFooterController m_ugc_footer_controller = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    private MenuProfileManager m_manager = null!;
    private Arg m_arg = null!;
    /// <summary>
    /// Null when the slot's scene or its facade was not found; SetUpMachineSlot and ShowMachine
    /// then do nothing.
    /// </summary>
    private MenuMachineSlot? m_machine_slot;
    private UgcUserIconSlavePool m_icon_pool = null!;
    private UgcUserIcon m_user_icon = null!;
    private string m_profile_id = "";

    /// <summary>As fetched; what the player changes on the card is kept beside it until the card closes.</summary>
    private UserProfileInfo m_profile = new();
    private bool m_shares_record = true,
        m_is_followed;
    private List<MachineSetting> m_machines = [];
    private int m_machine_index;
    private Routine? m_modal_menu_process;
    private bool m_flag_close_request;

    private bool IsOwn => m_arg.CardType == eCardType.MyProfile;
    /// <summary>
    /// Null for an empty list: Take leaves the index at 0 then, and ElementAtOrDefault finds
    /// nothing there.
    /// </summary>
    private MachineSetting? CurrentMachine => m_machines.ElementAtOrDefault(m_machine_index);
    private bool IsModal => m_modal_menu_process is { IsOver: false };
    private bool IgnoresKeys => IsModal || m_flag_close_request;

    public SceneObject GetSceneObject() => m_scene_object;

    /// <summary>The team of the one who looks at the card.</summary>
    public int GetMyTeamId() => m_profile.MyTeamId;

    /// <summary>It brings a ground of its own.</summary>
    protected override bool HasBackGround => false;

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        // GetInstance makes a new manager, so a card opened without one starts with no kept
        // answers.
        m_manager = opening.Manager ?? MenuProfileManager.GetInstance();
        m_manager.SceneObject = m_scene_object;
        // Falls back on the player's own id for null alone; an empty id stays empty, and
        // RequestUserProfileInfo answers it with false.
        m_profile_id = opening.ProfileId ?? UserDataHolder.UserInfo.Body.profileId;
        m_arg = opening.Arg;
        m_icon_pool = DataAsset.Get<UgcUserIconSlavePool>();
        HideFooters();
        needs.Answer(done =>
            m_manager.RequestUserProfileInfo(m_profile_id, is_received => done(is_received && m_manager.ProfileInfo is not null))
        );
        // Take builds the own card's machines from this table, so it has to be there before the
        // next step.
        if (IsOwn)
            needs.Table(UserDataHolder.MachineList);
        // Filled by the first step and read by the second, which looks up LoadedSceneObject after
        // the scenes have been asked for.
        SceneRequest? header = null,
            slot = null;
        needs.Then(() =>
        {
            Take(m_manager.ProfileInfo!);
            if (m_arg.AddHeaderScene)
                needs.Scene(header = m_scene_object.AddScene(SceneID.HeaderHUDRacerInfo));
            needs.Scene(slot = m_scene_object.AddScene(SceneID.MachineSlot));
        });
        needs.Then(() =>
        {
            if (header?.LoadedSceneObject is { } bar)
                bar.IsFrontOf = SceneID.MachineSlot;
            m_machine_slot = slot?.LoadedSceneObject?.FindFacade<MenuMachineSlot>();
            // A missing slot meets the condition at once, because null doesn't match the pattern;
            // a found one holds the card back until its FlagMenuInitialized is true.
            needs.Until(() => m_machine_slot is not { FlagMenuInitialized: false });
        });
    }

    protected override void Setup()
    {
        m_user_icon = UgcUserIcon.Instantiate(m_uiLayoutUserIconRoot, m_icon_pool);
        ShowProfile();
        SetUpMachineSlot();
        m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = 1 };
        if (IsOwn)
            StartTutorial();
    }

    [CalledOnSceneFront]
    private void OnFront()
    {
        m_manager.SceneObject = m_scene_object;
        if (m_team_manager is not null)
            m_team_manager.SceneObject = m_scene_object;
        HideFooters();
    }

    [CalledOnSceneFinished]
    private void OnFinished(object? arg)
    {
        Footer.GetFacade().OrNull()?.Activate();
        m_ugc_footer_controller.Activate();
    }

    /// <summary>
    /// Runs on opening and on each return to the front; OnFinished undoes it.
    /// </summary>
    private void HideFooters()
    {
        Footer.GetFacade().OrNull()?.Inactivate();
        m_ugc_footer_controller.Inactivate();
    }

    private void Take(UserProfileInfo profile)
    {
        // The manager's own object, not a copy: RequestUserProfileUpdateUserIcon, for one, writes
        // the new icon id into it.
        m_profile = profile;
        m_is_followed = profile.IsFollowed;
        m_shares_record = profile.SharesRecord;
        IEnumerable<Machine?> machines = IsOwn ? UserDataHolder.MachineList.Body.machineList : Enumerable.Repeat(profile.ProfileMachine, 1);
        m_machines = [.. machines.Select(MenuUtility.CreateMachineSetting).OfType<MachineSetting>()];
        // FindIndex gives -1 for a machine that is not listed, and Max turns that into the first
        // one. With ids 5, 8 and 9 and 8 on the profile the index is 1; with 7 on the profile it
        // is 0.
        m_machine_index = Math.Max(0, m_machines.FindIndex(machine => machine.machineId == profile.ProfileMachine?.machineId));
    }

    private void SetUpMachineSlot()
    {
        if (m_machine_slot is not { } slot || m_machines.Count == 0)
            return;
        slot.SetActive(MenuMachineSlot.Shown.Name, true);
        slot.SetActive(IsOwn ? MenuMachineSlot.Shown.NicknameInput | MenuMachineSlot.Shown.PitIcon : MenuMachineSlot.Shown.Nickname, true);
        slot.SetActive(MenuMachineSlot.Shown.DetailButton, !m_arg.InvisibleMachineDetailButton);
        // Another player's card holds at most one machine, so the arrows can show on the own card
        // alone, from two machines up.
        slot.SetActive(MenuMachineSlot.Shown.ArrowLeft | MenuMachineSlot.Shown.ArrowRight, m_machines.Count > 1);
        // Listeners go on here and not in ShowMachine, which can then run again for another
        // machine without adding them twice.
        slot.OnButtonArrow.AddListener(onButtonMachineSlotArrow);
        slot.OnButtonDetail.AddListener(onButtonMachineDetail);
        slot.OnRenamed.AddListener(onRenamedMachineName);
        ShowMachine();
    }

    private void ShowMachine()
    {
        if (m_machine_slot.OrNull() is not { } slot || CurrentMachine is not { } machine)
            return;
        slot.SetMachineSetting(machine);
        slot.SetNickname(machine.name);
        slot.SetPitIconIndex(m_machine_index);
        string model = MenuUtility.GetMachineName(
            new VisualBodySetting(machine.machinePartsSettingList).CreateMachinePartsSettingListAppliedVisualInfo()
        );
        slot.SetName(model == machine.name ? "" : model); // said once is enough
        slot.RequestUpdateMachine();
    }

    /// <summary>
    /// The arrow gets this method as its callback, so the tutorial is asked for again from there.
    /// For a button other than FUNC_TROPHY no target is passed.
    /// </summary>
    private void StartTutorial()
    {
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                MenuTutorialManager.InstantiateViewArrowObject(
                    button_id == Protocol.Definitions.Button.FUNC_TROPHY ? m_obj_button_open_trophy : null,
                    arrow_position,
                    arrow_type,
                    StartTutorial
                );
                MenuTutorialManager.ClearTutorial(null);
            }
        );
    }
}
