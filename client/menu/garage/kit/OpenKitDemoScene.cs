/*
 * Plays the film of a kit being built in a scene laid over the caller's, then closes itself.
 * OpenScene passes the arguments to OnInitialized, whose SetUp routine loads the model and hands
 * it to Show to connect its callbacks. From then on OpenKitModel leads: when a cut ends it asks
 * for a fade, WaitFade starts the next cut once that fade is over, and the end of the last cut
 * runs End. A failed load and a finished film both leave through endOpenKitDemoScene, while the
 * opener's action waits for OnDestroyed.
 */
using System.Collections;
using System.Globalization;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>Shows how a kit is put together, over the screen that opened it.</summary>
[SceneBehaviour]
public sealed class OpenKitDemoScene : Component
{
    public sealed record SceneArgs(int KitID, Action? OnFinished);

    private const string KitBundleName = "Assets/Data/Bundle/xxxxx/Kit";
    private const float FADE_TIME = 0.2f;

    [SceneData]
    private RenderTextureController m_render_texture = null!;

    [SceneData]
    private FadeController m_fade_controller = null!;

    [SceneData]
    private Label m_text_name = null!;
    private SceneObject? m_scene_object;
    private Action? m_on_finished;
    private OpenKitModel? m_open_kit_model;
    private PreviewStage? m_garage;
    private FadeTrigger m_fade_trigger = null!;
    private Routine? m_fade_coroutine;
    /// <summary>
    /// True only while this scene has to release RaceAssetBundleAdapter, because its own
    /// InitialSetup call set that up.
    /// </summary>
    private bool m_is_self_initialze;

    /// <summary>Without a kit or a scene nothing opens, and <paramref name="on_finished"/> isn't called.</summary>
    public static void OpenScene(int kit_id, Action? on_finished)
    {
        if (kit_id != 0)
            SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.OpenKitDemo, new SceneArgs(kit_id, on_finished));
    }

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject target_scene, object?[] args)
    {
        m_scene_object = target_scene;
        m_fade_trigger = new FadeTrigger(m_fade_controller);
        var given = args.ElementAtOrDefault(0) as SceneArgs;
        m_on_finished = given?.OnFinished;
        m_text_name.Text = MenuUtility.GetItemName(given?.KitID ?? 0) ?? "";
        StartRoutine(SetUp(given?.KitID ?? 0));
    }

    protected override void OnDestroyed()
    {
        m_garage?.Destroy();
        m_on_finished?.Invoke();
    }

    private IEnumerator SetUp(int kit_id)
    {
        m_fade_trigger.ForceFadeEnd(false);
        if (!RaceAssetBundleAdapter.IsInitialized)
            m_is_self_initialze = RaceAssetBundleAdapter.InitialSetup(m_scene_object);
        while (!SoundStock.IsInitialized)
            yield return null;

        RaceUtility.DecomposeID(kit_id, out _, out _, out int model, out int variation);
        // Model 7 with variation 2 asks for 007/02 followed by the template ending.
        IHandle? load = RaceAssetBundleAdapter.RequestLoad(
            KitBundleName,
            string.Create(CultureInfo.InvariantCulture, $"{model:D3}/{variation:D2}{RaceAssetBundleAdapter.TemplateEnding}"),
            on_load_finally: null,
            on_finished: null
        );
        // A null load falls straight through; without a result m_open_kit_model stays null, and
        // the scene closes below.
        while (load is { HasDone: false })
            yield return null;
        if (load?.Result is GameObject made)
        {
            m_open_kit_model = made.GetComponent<OpenKitModel>();
            if (m_open_kit_model is null)
                Destroy(made);
            else
                Show(m_open_kit_model);
        }
        if (m_open_kit_model is null)
            endOpenKitDemoScene();
    }

    private void Show(OpenKitModel model)
    {
        m_garage = PreviewStage.MakeGarage();
        m_garage.Transform.Position = model.Transform.Position;
        if (model.GetCamera() is { } eye)
            eye.BeforeDrawing += () => m_garage.Mirror(model.GameObject);
        m_render_texture.SetTargetCamera(model.GetCamera());
        // The model calls this a frame after its first one, so it has to be set before then or the
        // opening sound and fade are lost.
        model.OnStartAnimation1 = () =>
        {
            SoundUtility.PlayMenuSE(OutGame_SE.BoxingStaging_Assemble);
            m_fade_trigger.Start(FADE_TIME);
        };
        model.OnEndAnimation = () => StartRoutine(End());
        model.OnStartScreenFade = () => executeScreenFade(FADE_TIME);
        // The garage was placed at the model's world position above; without keepWorldPlacement
        // the new parent could shift the model out of it.
        model.Transform.SetParent(Transform, keepWorldPlacement: true);
    }

    /// <summary>The machine stands there until the next screen is ready; the screen below has nothing more to show.</summary>
    private IEnumerator End()
    {
        m_fade_coroutine?.Stop();
        yield return StandingPicture.StandFromNow();
        endOpenKitDemoScene();
    }

    private void executeScreenFade(float time)
    {
        // A clip can ask for a fade through OnScreenFade shortly before its cut ends. The second
        // request may be dropped, since the running WaitFade checks IsSuspend only after its wait
        // and will start the waiting cut.
        if (m_fade_coroutine is { IsOver: false })
            return;
        m_fade_trigger.ForceFadeEnd(true);
        m_fade_trigger.Start(time);
        m_fade_coroutine = StartRoutine(WaitFade(time));
    }

    private IEnumerator WaitFade(float time)
    {
        while (!m_fade_trigger.IsEnd)
            yield return null;
        // Doesn't match for a fade that a clip asked for in mid-cut: the film then runs on and
        // only the fade is played.
        if (m_open_kit_model is { IsSuspend: true } model)
        {
            model.StartAnimation();
            // m_cut_index already points to the cut just started, so the "Named" animation and the
            // completion sound come as the last cut begins.
            if (model.IsWhole)
            {
                GetComponent<Animator>()?.PlayNow("Named");
                SoundUtility.PlayMenuSE(OutGame_SE.BoxingStaging_Complete);
            }
        }
        m_fade_trigger.Start(time);
        m_fade_coroutine = null;
    }

    private void endOpenKitDemoScene()
    {
        m_scene_object.OrNull()?.CloseSelfScene();
        if (m_is_self_initialze)
            RaceAssetBundleAdapter.Release();
        // A second call then can't release the adapter twice.
        m_is_self_initialze = false;
    }
}
