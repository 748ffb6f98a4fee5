/*
 * Shows one machine over the whole screen, borrowing the ModelMachine that another screen may
 * already be using and handing it back afterwards. OpenScene packs its arguments into an Opening,
 * OnInitializeEnd unpacks it, and the wait coroutine loads what is needed, swaps the camera in
 * TakeMachine, builds the machine and only then shows the screen. At the end
 * OnCloseAnimationEndEvent rebuilds the machine from m_machine_setting and calls GiveBack.
 * OnDestroyed calls GiveBack as well, and a flag makes it work only once.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The machine alone, over the whole screen. The finger turns it every way; keys go away when nobody touches.</summary>
[SceneBehaviour]
public sealed partial class MenuPitboxPreview : Component
{
    public enum FacadeType
    {
        Preview,
        Num,
    }

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RenderTextureController m_render_texture = null!;

    private SceneObject m_scene_object = null!;
    /// <summary>
    /// m_camera is added for this preview and removed at the end; m_prev_camera was active before
    /// and is handed back to the preview camera in GiveBack.
    /// </summary>
    private Camera? m_camera,
        m_prev_camera;
    private PreviewCamera? m_machine_preview_camera;
    private ScreenOrientationAdapter? m_screen_adapter;
    private MachineSetting? m_machine_setting;
    private Action<MenuPitboxPreview?, MachineSetting>? m_on_ar_button;
    private VisualBodySetting? m_visual_body_setting;
    private int m_lightening_select_index = -1;
    private bool m_is_lightening,
        m_move_to_ar_scene_flag,
        m_has_given_back;

    /// <summary>
    /// Null until the opening coroutine has loaded what it needs, so code that can run earlier has
    /// to check it.
    /// </summary>
    public ModelMachine? ModelMachine { get; private set; }

    /// <summary>The machine stands.</summary>
    public bool FlagSetup { get; private set; }

    public bool IsLightening() => m_is_lightening;

    public MachineSetting? GetMachineSetting() => m_machine_setting;

    /// <summary>
    /// Carries the arguments through the scene change as one object. OnInitializeEnd takes it apart
    /// by position, so the order of the fields has to match there.
    /// </summary>
    private sealed record Opening(
        MachineSetting? Setting,
        Action<MenuPitboxPreview?, MachineSetting>? OnArButton,
        VisualBodySetting? Look,
        int LighteningIndex,
        bool IsLightening
    );

    /// <param name="on_ar_button">Another way to the table than the usual.</param>
    /// <param name="lightening_select_index">The window of the body that is being chosen; -1 = none.</param>
    public static SceneRequest? OpenScene(
        MachineSetting? setting,
        Action<MenuPitboxPreview?, MachineSetting>? on_ar_button,
        VisualBodySetting? visual_body_setting,
        int lightening_select_index,
        bool is_lightening
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(
                SceneID.PitboxPreview,
                new Opening(setting, on_ar_button, visual_body_setting, lightening_select_index, is_lightening)
            );

    public static MenuPitboxPreview? GetFacade(FacadeType type = FacadeType.Preview) =>
        type == FacadeType.Preview ? SceneStock.GetSceneObject(SceneID.PitboxPreview)?.FindFacade<MenuPitboxPreview>() : null;

    /// <summary>Calls back when the preview shows the machine, or has gone before.</summary>
    public static void WaitSetupPreview(SceneRequest? request, Action? on_finished)
    {
        // With no request, or no active scene, no routine starts and on_finished is not called.
        // The routine belongs to the scene that is active now, not to the preview.
        if (request is not null)
            SceneStock.GetActiveSceneObject()?.StartRoutine(Wait());

        IEnumerator Wait()
        {
            yield return request;
            // Ends when the machine is set up, and also when the scene or its facade is gone,
            // since a null facade does not match the pattern.
            while (request!.LoadedSceneObject != null && GetFacade() is { FlagSetup: false })
                yield return null;
            on_finished.SafeInvoke();
        }
    }

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        // If no Opening comes, the fields keep their defaults: no machine, no chosen window (-1)
        // and no lightening.
        if (arg.FirstOrDefault() is Opening opening)
            (m_machine_setting, m_on_ar_button, m_visual_body_setting, m_lightening_select_index, m_is_lightening) = opening;
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        m_obj_base.SetActive(false);
        m_screen_adapter = GetComponent<ScreenOrientationAdapter>();
        // A ModelMachine that is already loaded is borrowed; the scene for it is added only when
        // there is none.
        SceneRequest? model = Menu.ModelMachine.GetFacade() is null ? Menu.ModelMachine.AddScene() : null;
        var needs = new Needs(m_scene_object);
        needs.Table(UserDataHolder.MachineList);
        needs.Scene(model);
        yield return needs.Wait();
        // After a failed load the base object stays hidden and FlagSetup stays false.
        if (needs.HasFailed)
            yield break;
        ModelMachine = Menu.ModelMachine.GetFacade();
        // Goes before the build, which uses m_camera for the depth effect, and before the first
        // turn, which needs the pitch limit worked out here.
        TakeMachine();
        changeSettingVisualParts();
        // The build reports through a callback that may come later, and the rotation below needs
        // the finished chassis to find its height above the floor.
        while (!FlagSetup)
            yield return null;
        SetRotation(DEFAULT_YAW, 0);
        m_obj_base.SetActive(true);
        m_last_input_unixtime = TimeUtility.GetNowUnixTime(); // the way out is seen before the keys hide
        ShowKeys(true);
        m_animator.Play("CM_SceneIn");
    }

    private void TakeMachine()
    {
        m_machine_preview_camera = ModelMachine.OrNull()?.GetComponent<PreviewCamera>();
        // Without a PreviewCamera none of the takeover happens: m_camera stays null and Turn
        // returns early.
        if (!m_machine_preview_camera.IsAlive())
            return;
        // Has to be read before ChangeActiveCamera below replaces it, or there would be nothing to
        // give back.
        m_prev_camera = m_machine_preview_camera.ActiveCamera;
        m_prev_camera.OrNull()?.GameObject.SetActive(false);
        m_camera = ModelMachine!.AddCamera();
        m_camera.OrNull()?.GameObject.AddComponent<ScreenOrientationAdaptee_CameraFoV>();
        // lamps glow only when somebody tells them that they are seen
        m_camera.OrNull()?.GameObject.AddComponent<CameraRaycasterController>();
        m_machine_preview_camera.ChangeActiveCamera(m_camera);
        m_machine_preview_camera.ResetCameraPreview(m_prev_camera);
        m_machine_preview_camera.FlagZoom = true;
        m_render_texture.SetTargetCamera(m_camera);
        float pitch = m_camera.OrNull()?.Transform.LocalAngles.X ?? 0;
        // Turns an angle of 0 to 360 into a signed one: 350 becomes -10, while 20 stays 20.
        // Unconverted, 350 would push the limits in Turn far out of range.
        m_adjust_limit = pitch > 180 ? pitch - 360 : pitch;
    }

    /// <summary>Who had the machine before sees it again as it was.</summary>
    private void GiveBack()
    {
        // The closing motion and the destruction can both lead here; a second pass would take the
        // machine from whoever uses it by then.
        if (m_has_given_back)
            return;
        m_has_given_back = true;
        if (m_machine_preview_camera.IsAlive())
        {
            // The former camera becomes active first, so the preview camera no longer works with
            // m_camera when that is removed below.
            m_machine_preview_camera.ChangeActiveCamera(m_prev_camera);
            m_machine_preview_camera.ResetCameraTuneUp(m_machine_preview_camera.TuneupTargetCameraPositionId);
        }
        if (!ModelMachine.IsAlive())
            return;
        m_render_texture.OrNull()?.SetTargetCamera(null);
        ModelMachine.RemoveCamera(m_camera);
        ModelMachine.FinishRotation();
        if (ModelMachine.SettingBuilder.OrNull() is not { } builder)
            return;
        // Undoes what onFinishBuild and StandOnFloor did to the shared model: the lift, the
        // visible battery and the hidden shadow.
        builder.Transform.LocalPosition = Vector3.Zero;
        builder.SetVisibleBatteryForPreview(false);
        builder.SetVisibleShadowForPreview(is_visible: true, with_adjust_position: true);
    }

    /// <summary>The end of the closing motion.</summary>
    public void OnCloseAnimationEndEvent()
    {
        // On the way to AR the machine is not rebuilt here; OnDestroyed still gives it back.
        if (m_move_to_ar_scene_flag)
            return;
        m_flag_enable_change_machine = false;
        SetUseLightening(false);
        // Rebuilds from the plain setting with its shadow, which drops a look put on for the
        // preview. Lightening is turned on only in the callback, because it compares the body that
        // has been built.
        ModelMachine
            .OrNull()
            ?.ChangeMachineSetting(m_machine_setting, flag_setting_only: false, _ => SetUseLightening(true), with_machine_shadow: true);
        GiveBack();
    }

    protected override void OnDestroyed()
    {
        // Covers the exits on which the closing motion did not give the machine back, such as the
        // one to AR.
        GiveBack();
        SceneStock.GetSceneObject(SceneID.Resident)?.GetComponentInChildren<SSWatermark>(true)?.Release();
    }
}
