/*
 * Builds one machine at a time on a stage of its own and tells when it can be photographed. Once
 * the scene is initialised, a builder is made that calls Finish for each machine;
 * RequestBuildMachine gives it a setting, and Finish moves the result to the thumbnail layer and
 * raises onFinishBuild. MachineImageCreator waits for that event before it uses cameraCapture.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A photo studio of its own: machines are built in it one after the other, and seen by its camera alone.</summary>
[SceneBehaviour]
public sealed class MachineImageCapture : Component
{
    private static readonly Vector3 s_place = new(0, -40, 0),
        s_view = new(0.55f, -0.38f, -1);

    private PreviewStage m_stage = null!;
    private MachineSettingBuilder? m_machineSettingBuilder;
    private GameObject? m_hidden_machine;
    /// <summary>
    /// True only if this component did the set-up itself; an adapter that was ready before is then
    /// not released in OnDestroyed.
    /// </summary>
    private bool m_flag_race_asset_bundle_adapter_setup;
    private readonly CommandList m_take_plain_env = new("studio's reflections"),
        m_give_back_env = new("reflections around the studio");

    public event Action? onFinishBuild;

    public Camera cameraCapture => m_stage.Camera;

    /// <summary>
    /// Null before the scene is initialised and after the builder has gone; MachineImageCreator
    /// lets its queue wait meanwhile.
    /// </summary>
    public MachineSettingBuilder? GetMachineSettingBuilder() => m_machineSettingBuilder.OrNull();

    protected override void OnCreated()
    {
        m_stage = new PreviewStage("machine studio");
        m_stage.Transform.Position = s_place;
        // Layers is a mask while a node's Layer is an index: index 5 would give 32. Finish must
        // use the same index, or the camera misses the machine.
        m_stage.Layers = 1 << ObjectSnapshot.GetDefaultThumnailLayer();
        m_stage.Camera.Transform.LocalRotation = Rotations.Look(s_view, Vector3.UnitY);
    }

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        if (!RaceAssetBundleAdapter.IsInitialized)
        {
            RaceAssetBundleAdapter.InitialSetup(scene_obj);
            m_flag_race_asset_bundle_adapter_setup = true;
        }
        m_machineSettingBuilder = MachineSettingBuilder.CreateBuilder(is_setting_only: false, on_begin_build: null, Finish);
        // The menus' own machine rests meanwhile; one that was hidden stays so.
        if (ModelMachine.GetFacade()?.SettingBuilder.OrNull() is { GameObject.ActiveSelf: true } shown)
            (m_hidden_machine = shown.GameObject).SetActive(false);
        MirrorStudio();
    }

    /// <summary>A machine on its picture doesn't mirror the room that the screen shows.</summary>
    private void MirrorStudio()
    {
        const string env = ResourceUtility.EnvTexturePropertyID;
        if (
            ShaderUtility.GetGlobalTexture(env) is not { } shown
            || App.Current.Assets.TryLoad<Texture>(ResourceUtility.DefaultEnvMapPath) is not { } plain
        )
            return;
        m_take_plain_env.SetGlobalTexture(env, plain);
        m_give_back_env.SetGlobalTexture(env, shown);
        // The swap surrounds this camera's own drawing, so what is drawn after it finds the shown
        // reflections again.
        cameraCapture.AddCommands(CameraMoment.BeforeOpaque, m_take_plain_env);
        cameraCapture.AddCommands(CameraMoment.AfterEverything, m_give_back_env);
    }

    /// <summary>The screen below is seen from now on.</summary>
    [CalledOnSceneFinished]
    private void OnFinished(object? _) => m_hidden_machine.OrNull()?.SetActive(true);

    protected override void OnDestroyed()
    {
        m_machineSettingBuilder.OrNull()?.Abort();
        if (m_flag_race_asset_bundle_adapter_setup)
            RaceAssetBundleAdapter.Release();
        m_stage.Destroy();
        m_take_plain_env.Dispose();
        m_give_back_env.Dispose();
    }

    /// <summary>Takes the place of what is being built. The machine wears its visual body, as in races.</summary>
    public void RequestBuildMachine(MachineSetting? machineSetting)
    {
        // Nothing is built and onFinishBuild isn't raised in this case, so a caller that waits for
        // the event has to check the builder first.
        if (machineSetting is null || GetMachineSettingBuilder() is not { } builder)
            return;
        builder.Transform.SetParent(m_stage.Transform, keepWorldPlacement: false);
        var worn = new VisualBodySetting(machineSetting.machinePartsSettingList);
        builder.Setup(worn.CreateMachineSettingAppliedVisualInfo(machineSetting), is_setting_only: false);
    }

    private void Finish(GameObject built)
    {
        built.Transform.LocalPosition = Vector3.Zero;
        m_machineSettingBuilder!.SetVisibleShadowForPreview(is_visible: true, with_adjust_position: true);
        // A layer belongs to a single node and isn't inherited, so the whole tree is walked,
        // inactive nodes included.
        foreach (Transform child in built.Transform.Children)
        foreach (Transform node in child.GetComponentsInChildren<Transform>(includeInactive: true))
            node.GameObject.Layer = ObjectSnapshot.GetDefaultThumnailLayer();
        // Raised last, since listeners take it as leave to photograph.
        onFinishBuild?.Invoke();
    }
}
