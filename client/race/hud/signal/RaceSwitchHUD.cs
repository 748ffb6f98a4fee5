/*
 * Holds a copy of the machine's chassis up to the main camera and waits until its switch is pushed
 * over. The steps in m_update_action go from update_SwitchSnapShot through update_Ready and
 * update_Check to update_PowerOnWait; a tutorial takes its own two steps in the middle, which know
 * no time limit. All ways meet in PowerOn, be it the finger, the clock or auto play, and it
 * switches on both the real machine and the copy. When the scene has finished, OnFinalize sees to
 * it that PutDown removes the copy and resets lamp and culling.
 */
using System.Numerics;
using MessageType = Tavrin.Client.Race.PreRaceTutorialScriptableObject.MessageType;

namespace Tavrin.Client.Race;

/// <summary>The player pushes the machine's power switch over. The machine does it by itself after some seconds.</summary>
[SceneBehaviour]
public sealed partial class RaceSwitchHUD : Component
{
    private const int Swich_Turn_On = 0; // of the machines' sheet
    /// <summary>
    /// SHOWN_AFTER_POWER_ON and FLASH_TIME are seconds, LAMP and FLASH are strengths of the
    /// camera's lamp, SWITCH_SIZE and ROOM are factors.
    /// </summary>
    private const float SHOWN_AFTER_POWER_ON = 1,
        LAMP = 5,
        FLASH = 10,
        FLASH_TIME = 0.2f,
        SWITCH_SIZE = 1.7f,
        ROOM = 1.12f; // around it

    /// <summary>As a hand holds it: the sides of wheels and frame show a little.</summary>
    private static readonly Vector3 s_held = new(10, 11, 0);

    [SceneData]
    private Animator m_base_animator = null!;

    [SceneData]
    private Chase2DComponent m_switch_cursor = null!;

    [SceneData]
    private RectTransform m_canvas_rect = null!;

    /// <summary>Where talks stand so that they cover nothing that is touched.</summary>
    [SceneData]
    private RectTransform m_talk_rect = null!;

    /// <summary>
    /// The first is in seconds. The second is the finger's full way as a share of the window's
    /// height, the third the share of that way at which the switch goes over by itself. In a window
    /// 1000 high the full way is 250, and 225 is enough.
    /// </summary>
    [SceneData]
    private float m_limit_time_sec = 5,
        m_distance_ratio = 0.25f,
        m_force_switch_ratio = 0.9f;

    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = new();
    private MachineObject? m_machine;
    /// <summary>
    /// The copy, not the machine's own chassis. It belongs to this HUD, and PutDown destroys it.
    /// </summary>
    private ChassisPartsController? m_switch_chassis;
    private Camera? m_temporary_camera;
    /// <summary>
    /// Real time, so the race's time scale doesn't stretch the limit.
    /// </summary>
    private RaceUtility.TimeWatch m_time_watch = new(is_real_time: true);
    private Vector2 m_touch_start;
    private bool m_is_end_suggest;
    private Action m_update_action = static () => { };
    private RaceTutorialTalk? m_talk;
    private RaceTutorialCursor? m_cursor;

    /// <summary>
    /// Looked up at each use, so a manager that has been destroyed meanwhile reads as null.
    /// </summary>
    private RaceManager? Manager => m_args.Manager.OrNull();

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        m_args = args.Length > 0 && args[0] is SceneArgs given ? given : new SceneArgs();
        m_temporary_camera = Manager?.GetMainCamera();
        m_machine = m_args.Machine.OrNull()?.GetComponent<MachineObject>();
        if (m_args.Machine.OrNull()?.GetComponentInChildren<ChassisPartsController>(includeInactive: true) is { } chassis)
            m_switch_chassis = Duplicate(chassis, m_args.Machine!);
        if (m_args.FadeTrigger is { IsFadeOut: true } fade)
            fade.Start(FadeTrigger.DefaultFadeTime);
        // Needs the copy and the camera from above: the arrow chases the copy's switch as this
        // camera sees it.
        PointAtSwitch();
        scene.OnFinished.AddListener(OnFinalize);
        m_base_animator.PlayNow("CM_SceneIn");
        m_update_action = update_SwitchSnapShot;
        IRaceAutoPlay.Current?.SetupRaceSwtich();
    }

    protected override void OnUpdate() => m_update_action();

    /// <summary>The chassis alone with everything on it that the race has put away, to be held up to the camera.</summary>
    private static ChassisPartsController Duplicate(ChassisPartsController chassis, GameObject machine)
    {
        // Everything below is done to the copy, so the machine on the track keeps its size and its
        // hidden parts.
        GameObject copy = Instantiate(chassis.GameObject);
        copy.Transform.SetPositionAndRotation(Vector3.Zero, Quaternion.Identity);
        // Inactive meshes must be included, since the ones put away are those to be shown again.
        foreach (MeshFilter mesh in copy.GetComponentsInChildren<MeshFilter>(includeInactive: true))
            mesh.GameObject.SetActive(true);
        LowDetailMesh.ExchangeBelow(copy); // it fills the picture
        ChassisPartsController made = copy.GetComponent<ChassisPartsController>()!;
        if (made.GetSwitchLocator() is { } power)
        {
            power.SetActive(true);
            power.Transform.LocalScale *= SWITCH_SIZE; // to be hit by a finger
        }
        made.SetVisibleFrontShaft(true);
        made.SetVisibleRearShaft(true);
        made.SetVisibleDriveParts(true);
        made.ApplyDataForDuplicate(chassis);
        foreach (PartsSettingAdjuster adjuster in copy.GetComponentsInChildren<PartsSettingAdjuster>(includeInactive: true))
            adjuster.Execute();
        // Dress-up data is carried over only if both the copy and the machine have a body.
        if (
            copy.GetComponentInChildren<BodyPartsController>(includeInactive: true) is { } body
            && machine.GetComponentInChildren<BodyPartsController>(includeInactive: true) is { } own
        )
            body.CopyAndApplyDressupData(own);
        return made;
    }

    /// <summary>
    /// The arrow is hidden first and comes back only if its target and cameras are valid; without a
    /// chassis it stays hidden.
    /// </summary>
    private void PointAtSwitch()
    {
        m_switch_cursor.GameObject.SetActive(false);
        m_switch_cursor.ChaseTarget = m_switch_chassis.OrNull()?.GetSwitchLocator()?.Transform;
        m_switch_cursor.UICamera = SceneStock.GetCanvasCamera();
        m_switch_cursor.MainCamera = m_temporary_camera;
        if (!m_switch_cursor.IsValid())
            return;
        m_switch_cursor.GameObject.SetActive(true);
        m_switch_cursor.GetComponent<Animator>()?.PlayNow("RaceSwitchArrow_Loop");
    }

    /// <summary>
    /// Runs for one frame only, as it always sets the next step.
    /// </summary>
    private void update_SwitchSnapShot()
    {
        RaceUtility.SetBodyCulling(false);
        if (m_temporary_camera != null && m_switch_chassis != null)
        {
            HoldUp(m_switch_chassis, m_temporary_camera.Transform);
            m_temporary_camera.Lamp = LAMP; // the sun stands behind it
        }
        Manager?.GetComponent<CameraController>()?.InterruptEventCamera(EventCameraType.SWITCH_EVENT, m_args.TargetLaneNo, 0);
        if (m_args.IsTutorial)
        {
            m_talk = RaceTutorialTalk.Instantiate(
                new RaceTutorialTalk.Args
                {
                    MessageGroup = ResourceUtility.GetTutorialMessage(MessageType.SWITCH_DESCRIPTION),
                    Parent = m_talk_rect,
                    NotUseTouchCover = true,
                    IsAutoPageScroll = true,
                }
            );
            m_update_action = update_ReadyForTutorial;
        }
        else
            m_update_action = update_Ready;
        // The limit counts from the moment the switch is shown and not from the creation of the
        // HUD.
        m_time_watch.Reset();
    }

    /// <summary>Its underside with the switch faces the camera, a machine's length away, and farther where the window is narrow.</summary>
    private static void HoldUp(ChassisPartsController chassis, Transform camera)
    {
        Bounds bounds = HierarchicalAABB.CalculateBoundVolume(chassis.GameObject, is_world: true, HierarchicalAABB.DefaultExcludeTag);
        // Above 1 where the window is narrower than the reference. One half as wide for its height
        // gives 2 and doubles the distance; a wider one gives less than 1, which Math.Max below
        // lifts to 1.
        float narrowness = SceneStock.REFERENCE_ASPECT_RATIO * App.Current.Window.Height / App.Current.Window.Width;
        chassis.Transform.Position = camera.Position + camera.Forward * bounds.Size.Length() * ROOM * Math.Max(1, narrowness);
        // From here on the copy goes along with the camera. The rotation is set afterwards because
        // it is relative to it.
        chassis.Transform.SetParent(camera);
        chassis.Transform.LocalRotation = Rotations.FromAngles(s_held) * Rotations.FromAngles(new Vector3(-90, 180, 0));
        // PowerOn looks for this component on the copy.
        chassis.GameObject.GetOrAddComponent<MachineObject>().SetupAnimController();
    }

    /// <summary>
    /// More than a question: when the time is over it also switches the power on, so a caller must
    /// do nothing more after true. The clock isn't reset by a push, so waiting and pushing share
    /// the same 5 seconds.
    /// </summary>
    private bool HasRunOut()
    {
        if (m_time_watch.IsWithin(m_limit_time_sec))
            return false;
        PowerOn();
        return true;
    }

    private void update_Ready()
    {
        if (HasRunOut())
            return;
        if (IRaceAutoPlay.Current?.CheckWaitTime(IRaceAutoPlay.WaitSecondRaceStart) ?? false)
            PowerOn();
        else if (CommonInput.IsPush(0))
            BeginPush(update_Check);
    }

    /// <summary>
    /// The push may begin anywhere on the screen; its way is measured from this point.
    /// </summary>
    private void BeginPush(Action next)
    {
        EndSuggest();
        m_touch_start = CommonInput.GetPosition(0);
        m_update_action = next;
    }

    private void update_Check()
    {
        // The order matters: if the time has run out, PowerOn has been called already, and &&
        // keeps it from being called again.
        if (!HasRunOut() && IsPushedOver())
            PowerOn();
    }

    /// <summary>The switch follows the finger; letting go anywhere is enough.</summary>
    private bool IsPushedOver()
    {
        // Even a short tap therefore switches on, in the frame in which the finger goes.
        if (CommonInput.IsPull(0) || !CommonInput.IsInput(0))
            return true;
        // Only the distance from the first touch counts, in whatever direction, and it is capped
        // at the full way.
        float progress = Math.Min(
            Vector2.Distance(m_touch_start, CommonInput.GetPosition(0)) / (m_distance_ratio * App.Current.Window.Height),
            1
        );
        m_switch_chassis.OrNull()?.OperateSwitchAnimation(progress);
        return progress >= m_force_switch_ratio;
    }

    /// <summary>
    /// A push at the switch always begins the way over. Elsewhere it first lets the balloon read
    /// on, and begins only if there was nothing to read on or no balloon.
    /// </summary>
    private void update_ReadyForTutorial()
    {
        if (m_cursor == null)
        {
            m_cursor = RaceTutorialCursor.Instantiate(RaceTutorialCursor.CursorType.Right);
            m_cursor?.Transform.SetParent(m_canvas_rect, keepWorldPlacement: false);
        }
        // Moved in every frame, since the arrow that it follows chases the switch.
        if (m_cursor != null)
            m_cursor.Transform.Position = m_switch_cursor.Transform.Position;
        // A tap that is meant to read on doesn't cut the sentence off.
        if (CommonInput.IsPush(0) && (IsAtSwitch(CommonInput.GetPosition(0)) || m_talk.OrNull()?.ReadOn() != true))
            BeginPush(update_CheckForTutorial);
    }

    /// <summary>
    /// Generous: an arrow 80 wide takes a finger up to 80 from its centre, twice its half width.
    /// </summary>
    private bool IsAtSwitch(Vector2 finger)
    {
        Rect cursor = App.Current.Interface.ScreenPlace(m_switch_cursor.RectTransform!);
        return Vector2.Distance(finger, cursor.Center) < cursor.Width;
    }

    /// <summary>
    /// HasRunOut isn't asked here, so a new player has as long as he needs.
    /// </summary>
    private void update_CheckForTutorial()
    {
        if (!IsPushedOver())
            return;
        Destroy(m_cursor.OrNull()?.GameObject);
        m_talk.OrNull()?.Close();
        PowerOn();
    }

    /// <summary>
    /// Called at the push and again by PowerOn, which may come without any push; the flag lets the
    /// way out play only once.
    /// </summary>
    private void EndSuggest()
    {
        if (m_is_end_suggest)
            return;
        m_is_end_suggest = true;
        m_switch_cursor.Hide();
        m_base_animator.PlayNow("CM_SceneOut");
    }

    /// <summary>
    /// The next step is set first, so whichever step called this doesn't run again.
    /// </summary>
    private void PowerOn()
    {
        m_update_action = update_PowerOnWait;
        m_machine.OrNull()?.PowerOn();
        if (m_switch_chassis != null)
        {
            m_switch_chassis.StartSwitch(m_switch_chassis.GetSwitchAnimationTime());
            m_switch_chassis.GetComponent<MachineObject>()?.PowerOn();
        }
        SoundUtility.PlayMenuSE(ResourceUtility.MachineSECueSheetName, Swich_Turn_On);
        Manager?.RequestLiveTrigger(LiveTrigger.SwitchOperate);
        // The same watch now counts the time since the power came on, for the flash and for the
        // wait before closing.
        m_time_watch.Reset();
        EndSuggest();
    }

    private void update_PowerOnWait()
    {
        // The lamp is doubled for the first 0.2 seconds and then falls back.
        if (m_temporary_camera != null)
            m_temporary_camera.Lamp = m_time_watch.IsWithin(FLASH_TIME) ? FLASH : LAMP;
        // Both must be over: one second with the power on, and the animation that EndSuggest
        // started.
        if (m_time_watch.IsWithin(SHOWN_AFTER_POWER_ON) || !m_base_animator.HasEnded())
            return;
        // Emptied so that OnFinished and the closing happen once.
        m_update_action = static () => { };
        Manager?.ChangeSoundListner(to_sub_camera: false);
        m_args.OnFinished?.Invoke();
        m_base_animator.GameObject.SetActive(false);
        m_scene_object.CloseSelfScene();
    }

    /// <summary>The chassis stays in the picture until the start has its own: the track would be seen without a machine.</summary>
    private void OnFinalize(object? _)
    {
        // With a camera controller PutDown waits for its next cut, which may come after this scene
        // has closed; without one it runs at once.
        if (Manager?.GetComponent<CameraController>() is { } film)
            film.OnCut = PutDown;
        else
            PutDown();
    }

    /// <summary>
    /// Takes back what update_SwitchSnapShot and HoldUp did. Camera and chassis are tested because
    /// either may be gone by then.
    /// </summary>
    private void PutDown()
    {
        RaceUtility.SetBodyCulling(true);
        if (m_temporary_camera != null)
            m_temporary_camera.Lamp = 0;
        // Hidden first, so that it leaves the picture at once, whenever the destruction takes
        // effect.
        m_switch_chassis.OrNull()?.GameObject.SetActive(false);
        RaceUtility.DestroyNode(m_switch_chassis.OrNull()?.GameObject);
    }
}
