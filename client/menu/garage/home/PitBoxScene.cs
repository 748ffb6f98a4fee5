/*
 * Runs the home screen from the request to open it until it is destroyed. ChangeScene packs its
 * wishes into an Opening, Gather reads them, hides the canvas and names what must be loaded, and
 * Setup then connects the models and draws the screen. RaiseCurtain shows the canvas once the
 * machine stands or the wait runs out, and only afterwards starts badges and the naming window.
 * Gather must run first, as the later steps rely on the m_manager it sets. Banners arrive on their
 * own and refresh the view when they do.
 */
using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>The home screen: the player's machine, and from it the ways to everything else.</summary>
[SceneBehaviour]
public sealed partial class PitBoxScene : MenuScreen
{
    public enum FacadeType
    {
        Pitbox,
        Num,
    }

    private const float MachineDefaultRotateEulerY = 45;

    /// <summary>
    /// What a caller may ask of the screen it opens. Gather copies most of it into fields, since
    /// Setup and RaiseCurtain need it after the argument is gone.
    /// </summary>
    public sealed record Opening
    {
        public MenuPitboxManager? Manager { get; init; }

        /// <summary>The machine is built anew, though the slot is the same.</summary>
        public bool ForcesMachine { get; init; }

        /// <summary>The player is asked for the machine's name.</summary>
        public bool AsksForName { get; init; }

        /// <summary>Shows the first kit in place of a machine.</summary>
        public bool SelectsKit { get; init; }
        public bool ForcesBanners { get; init; }

        /// <summary>Its missions open first.</summary>
        public int MissionCampaign { get; init; } = NONE;
    }

    [SceneData]
    private BannerList? m_banner_list;

    [SceneData]
    private RenderTextureController m_render_texture_controller = null!;
    /// <summary>
    /// Set in Gather and taken as present from then on; OnFinished alone still allows for null.
    /// </summary>
    private MenuPitboxManager? m_manager;
    private PreviewCamera? m_machine_preview_camera;

    /// <summary>Nothing is shown before the machine stands.</summary>
    private CanvasGroup? m_curtain;
    private bool m_flag_force_update_machine,
        m_flag_rename_machine;
    private int m_open_mission_campaign_id = NONE;

    public ModelMachine? ModelMachine { get; private set; }
    public ModelCourse? ModelCourse { get; private set; }

    /// <summary>
    /// Returns null, and opens nothing, when there is no active scene object.
    /// </summary>
    public static SceneRequest? ChangeScene(
        MenuPitboxManager? manager = null,
        bool flag_force_update_machine = false,
        bool flag_rename_machine = false,
        bool flag_select_kit = false,
        bool flag_force_request_banner_list = false,
        int open_mission_campaign_id = -1
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.ChangeScene(
                SceneID.Pitbox,
                new Opening
                {
                    Manager = manager,
                    ForcesMachine = flag_force_update_machine,
                    AsksForName = flag_rename_machine,
                    SelectsKit = flag_select_kit,
                    ForcesBanners = flag_force_request_banner_list,
                    MissionCampaign = open_mission_campaign_id,
                }
            );

    public static PitBoxScene? GetFacade(FacadeType type = FacadeType.Pitbox) =>
        type == FacadeType.Pitbox ? SceneStock.GetSceneObject(SceneID.Pitbox)?.FindFacade<PitBoxScene>() : null;

    /// <summary>
    /// Runs before Setup, so the slot, the flags and the manager chosen here are what the first
    /// drawing uses.
    /// </summary>
    protected override void Gather(Needs needs, object?[] arg)
    {
        m_curtain = m_scene_object.SceneCanvas?.GameObject is { } canvas
            ? canvas.GetComponent<CanvasGroup>() ?? canvas.AddComponent<CanvasGroup>()
            : null;
        if (m_curtain is not null)
            m_curtain.Alpha = 0;
        UgcStationFilter.ClearFilterInfo();
        Opening opening = arg.Read<Opening>();
        m_flag_force_update_machine = opening.ForcesMachine;
        m_flag_rename_machine = opening.AsksForName;
        m_open_mission_campaign_id = opening.MissionCampaign;
        // A manager handed over comes first, then that of the machine slot screen, so that a
        // machine already built can be kept. Only when both are missing is a new one made.
        m_manager = opening.Manager ?? MenuPitboxMachineSlot.GetFacade()?.Manager;
        if (m_manager is null)
        {
            m_manager = MenuPitboxManager.Instantiate();
            m_manager.MachineSlot = MenuPitboxMachineSlot.GetFacade();
            // A new manager has built no machine yet, so an unchanged slot number must not keep it
            // from building one.
            m_flag_force_update_machine = true;
        }
        m_manager.SceneObject = m_scene_object;
        m_manager.PrevManager = null;
        // The first kit stands right behind the last machine: with 2 machines and 4 slots that is
        // slot 2. When all slots are taken kits have no place, and slot 0 is chosen.
        if (opening.SelectsKit)
            MenuUtility.SelectMachineSlotIndex =
                MenuUtility.GetMachineCount() < MenuUtility.GetMachineSlotMax() ? MenuUtility.GetMachineCount() : 0;
        m_manager.SetupBgm(true);

        needs.Scene(ModelMachine.AddScene());
        needs.Scene(ModelCourse.AddScene());
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListParts, UserDataHolder.ItemListUnopenedParts);
        SetupLocalBadge();
        needs.Answer(
            (Action done) =>
                Footer
                    .BadgeManager.GetInstance()
                    .RequestBadgeList(m_scene_object, rule_id_list: null, _ =>
                    {
                        // Only an answer tells that a new day has begun, with other banners.
                        bool is_old = opening.ForcesBanners || UserDataHolder.UserInfo.IsDayChanged;
                        // The list is asked for again when the caller wants it, the day has
                        // changed or it is out of date. done is called right after the request is
                        // sent, not when it is answered, so slow banners don't delay the opening.
                        if (m_banner_list.IsAlive() && (is_old || !m_banner_list.IsUpToDate))
                            AskForBanners(m_banner_list);
                        done();
                    })
        );
        needs.Footer(() => Keys);
    }

    /// <summary>They come last and keep nobody from his machine; what tells of them waits. Without an answer they are asked for
    /// again.</summary>
    private void AskForBanners(BannerList list, Action<bool>? on_answer = null)
    {
        m_is_waiting_for_banners = true;
        m_manager!.RequestBannerList(banners =>
        {
            m_is_waiting_for_banners = false;
            // A null answer marks the list as not requested and leaves its former banners in
            // place.
            list.FlagRequested = banners is not null;
            // Sorted once here, so readers that take the first match get the lowest orderId.
            // Banners with equal ids keep the order in which they came.
            if (banners is not null)
                list.List = [.. banners.OrderBy(static banner => banner.orderId)];
            // The caller hears of success or failure even if the screen is gone by now; only the
            // views below need it alive.
            on_answer?.Invoke(list.FlagRequested);
            if (IsDestroyed)
                return;
            m_home_banner.OrNull()?.Setup(list, Definitions.Banner.TYPE_HOME);
            UpdateBadgeEventList();
            UpdateTimesLeft();
        });
    }

    /// <summary>
    /// The order matters: the manager needs its model before SetupFront shows a slot, and the
    /// banner view must be set up before UpdateViewBack refreshes it.
    /// </summary>
    protected override void Setup()
    {
        m_manager!.ModelMachine = ModelMachine = ModelMachine.GetFacade();
        m_machine_preview_camera = ModelMachine.OrNull()?.GetComponent<PreviewCamera>();
        ModelCourse = ModelCourse.GetFacade();
        SetupFront(m_flag_force_update_machine);
        m_home_banner.Setup(m_banner_list, Definitions.Banner.TYPE_HOME);
        UpdateViewBack();
        StartRoutine(RaiseCurtain());
    }

    /// <summary>Nobody speaks before the player sees where he is. A machine that doesn't come keeps nobody waiting.</summary>
    private IEnumerator RaiseCurtain()
    {
        const int MOST_FRAMES = 60;
        using (LockForPart())
        {
            // Ends when the machine is reported, when the screen begins with gifts, or after 60
            // frames, about a second at 60 frames per second. The lock is held through the wait
            // and one frame beyond it.
            for (int frame = 0; frame < MOST_FRAMES && !m_is_machine_shown && !BeginsWithGifts; frame++)
                yield return null;
            m_curtain?.Alpha = 1;
            yield return null; // its camera has drawn
        }
        while (DialogRoot.IsBelowMessage)
            yield return null; // a refusal may have led here, and is read first
        // Comes last so that the naming window doesn't open behind the curtain or beneath a
        // message.
        SetupBack(m_flag_rename_machine, m_open_mission_campaign_id);
    }

    /// <summary>
    /// m_is_machine_shown is raised by ShowSlot's callback and ends RaiseCurtain's wait; the other
    /// flag is up from a banner request until its answer.
    /// </summary>
    private bool m_is_machine_shown,
        m_is_waiting_for_banners;

    /// <summary>The bar's Home tab leaves the back key to this screen, which asks whether to go to the title.</summary>
    internal Footer.ChangeSelectInfo Keys
    {
        get
        {
            // Shared by the two callbacks below: the first creates the cover, the second removes
            // it. Each read of Keys has a variable of its own.
            PartialTouchCover? cover = null;
            return new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Home)
            {
                // nothing may be tapped before the lesson points at it
                on_open_sub_menu = () =>
                {
                    if (MenuTutorialManager.CheckBeginner())
                        cover = PartialTouchCover.Instantiate(new PartialTouchCover.ArgsForFullScreen());
                },
                on_opened_sub_menu = () =>
                {
                    // Only beginners got a cover, so for others there is nothing to destroy here.
                    // The tutorial step follows once the cover is being removed.
                    Destroy(cover.OrNull()?.GameObject);
                    Then(() => ExecuteTutorial());
                },
            };
        }
    }

    /// <summary>
    /// The camera is reset before the slot is shown, and its picture is bound to the texture that
    /// the player sees and drags.
    /// </summary>
    private void SetupFront(bool flag_force_update_machine)
    {
        m_manager!.QivInfoManager?.SetupQivInfo();
        if (m_machine_preview_camera.IsAlive())
        {
            m_machine_preview_camera.ResetCameraHome();
            m_machine_preview_camera.FlagZoom = false;
            m_render_texture_controller.SetTargetCamera(m_machine_preview_camera.ActiveCamera);
        }
        m_manager.ScrollPos = 1;
        ShowSlot(MenuUtility.SelectMachineSlotIndex, flag_force_update_machine);
        UpdateViewFront();
    }

    /// <summary>
    /// After naming, with either outcome reported by the window, both halves of the view are drawn
    /// again, since the name appears on them.
    /// </summary>
    private void SetupBack(bool flag_rename_machine, int open_mission_campaign_id)
    {
        SetupBadge(open_mission_campaign_id);
        if (!flag_rename_machine)
            return;
        MenuUtility.OpenSceneNamingForMachine(
            MenuUtility.SelectMachineSlotIndex,
            _ =>
            {
                UpdateViewFront();
                UpdateViewBack();
            },
            flag_finish_dialog: true,
            flag_cancel: true,
            m_manager!.MachineSettingBuilder
        );
    }

    private void ShowSlot(int slot, bool force)
    {
        // At home a machine looks as it does in a race.
        bool wears_second = new VisualBodySetting(MenuUtility.GetMachine(slot)?.machinePartsSettingList)
            .currentVisualSettingInfo
            .existsVisualSetting;
        // Must precede ChangeMachineSlot, which builds the machine with this choice.
        m_manager!.SetEnterVisualBody(wears_second);
        // The same slot is built again when the caller insists, when a second look is worn, or
        // when the manager holds no builder to reuse.
        m_manager.ChangeMachineSlot(
            slot,
            force || wears_second || m_manager.MachineSettingBuilder is null, // the workshop has no machine on the table
            _ =>
            {
                // Raised before the builder is checked, so a slot without a machine, such as a
                // kit's, also lets the curtain rise instead of using up all 60 frames.
                m_is_machine_shown = true;
                if (m_manager.MachineSettingBuilder is not { } builder)
                    return;
                builder.SetVisibleShadowForPreview(is_visible: true, with_adjust_position: true);
                SoundUtility.PlayMenuSE(OutGame_SE.Home_Machine_Stands);
            },
            with_machine_shadow: false
        );
        // Every slot starts at the same angle of 45 degrees, whatever turn the player gave the
        // last machine.
        ModelMachine.OrNull()?.SetRotateYSettingBuilder(0, MachineDefaultRotateEulerY, 0);
    }

    protected override void OnUpdate()
    {
        KeepTimesUpToDate();
        // All conditions must hold in the same frame, so an invitation waits until the screen is
        // at rest and the way home is free. A missing footer counts as not free.
        if (m_awaits_invitation && IsInvited && IsAtRest && m_footer.OrNull()?.IsWayHomeFree == true)
            SetupFriendMatch();
        if (m_machine_preview_camera.IsAlive())
        {
            // The camera is told whether the foremost object under the touch is the machine's
            // picture, so a drag that begins on a key above it doesn't count as one on the
            // machine.
            m_machine_preview_camera.UpdateAction(
                UIRaycastWrapper.GetCurrentTouchRaycast(true).FirstOrDefault().OrNull()?.GameObject
                    == m_render_texture_controller.GameObject
            );
            // The machine keeps turning until the camera's swing has died down. Only the sideways
            // part is used, with its sign reversed: an inertia of 2 at speed 3 turns it by -6.
            System.Numerics.Vector2 inertia = m_machine_preview_camera.DirInertia;
            if (!PreviewCamera.CheckStopCamera(inertia.X, inertia.Y))
                ModelMachine.OrNull()?.RotateYSettingBuilder(0, -inertia.X * m_machine_preview_camera.CameraMoveSpeed, 0);
        }
    }

    /// <summary>Windows above the home screen have had the back key before.</summary>
    protected override void OnLateUpdate()
    {
        // Both are needed: the back key let go in this frame, and an exit button that can be
        // clicked at the moment.
        if (!App.Current.Input.IsBackReleased || !m_button_esc.IsClickable())
            return;
        MenuUtility.InstantiateConfirmBackTitle()?.TakeReturn();
        ButtonExEscManager.NotifyExecuteESC();
    }

    /// <summary>The next screen works on the real parts.</summary>
    [CalledOnSceneFinished]
    private void OnFinished(object? _) => m_manager?.EnterVisualBody(flg: false, on_finished: null);

    protected override void OnDestroyed()
    {
        MenuTutorialManager.DestoryArrow();
        Destroy(m_notification_dialog.OrNull()?.GameObject);
    }
}
