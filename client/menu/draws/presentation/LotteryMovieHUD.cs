namespace Tavrin.Client.Menu;

/// <summary>Runs the film and does what its clips ask for: cut-ins, effects, shakes, moments of stillness. A touch shows the skip
/// key.</summary>
[SceneBehaviour]
public sealed partial class LotteryMovieHUD : Component
{
    public sealed class SceneArgs
    {
        public LotteryAnimatorAdapter? AnimatorAdapter { get; init; }
        public LotteryObjectDictionary? HUDDictionary { get; init; }
        public LotteryObjectDictionary? Fx2DDictionary { get; init; }
        public LotteryObjectDictionary? Fx3DDictionary { get; init; }
        public Camera? MainCamera { get; init; }
        public List<CameraShakeParameter>? CameraShakeParams { get; init; }
        public List<ObjectGroupEffect>? FxLinkGroups { get; init; }
        public Action<bool>? OnEndMovie { get; init; }
        public int RacerGroup { get; init; }
    }

    private const float SKIP_VISIBLE_TIME = 3;

    [SceneData]
    private GameObject m_skip_node = null!;

    [SceneData]
    private RectTransform m_cutin_node = null!;

    [SceneData]
    private Transform m_world_effect_node = null!;
    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = new();
    private float m_wait_time;

    private LotteryEventListener? Listener => m_args.AnimatorAdapter.OrNull()?.GetCastRoot(0)?.GetComponent<LotteryEventListener>();

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene_object, object?[] args)
    {
        m_scene_object = scene_object;
        m_args = args.FirstOrDefault() as SceneArgs ?? new SceneArgs();
        if (m_skip_node.GetComponentInChildren<Button>(includeInactive: true) is { } key)
        {
            key.Clicked.AddListener(onSkipMovie);
            setVisibleSkipButton(true);
        }
        if (Listener is not { } listener)
            return;
        Subscribe(listener);
        m_args.AnimatorAdapter!.StartAll(m_args.OnEndMovie);
        m_args.AnimatorAdapter.OnEndAnimation += onEndAnimation;
        onBloomEffect(false);
    }

    private void Subscribe(LotteryEventListener listener)
    {
        listener.OnPlayCutInEffect = onPlayCutInEffect;
        listener.OnStartCameraEffect = onStartCameraEffect;
        listener.OnStopCameraEffect = onStopCameraEffect;
        listener.OnShakeCamera = onShakeCamera;
        listener.OnBloomEffect = onBloomEffect;
        listener.OnAttachObjGroupEffect = attach3DGroupEffect;
        listener.OnDetachObjGroupEffect = detach3DGroupEffect;
        listener.OnDepthClipFade = onDepthClipFade;
        listener.OnSystemTimerStop = onBeginTimeStop;
        listener.OnObjectPauseSwitch = onObjectPauseSwitch;
        listener.OnStartNakedFormation = onNakedFormation;
    }

    private void setVisibleSkipButton(bool is_visible)
    {
        m_wait_time = SKIP_VISIBLE_TIME;
        m_skip_node.SetActive(is_visible);
    }

    protected override void OnUpdate()
    {
        bool is_back = App.Current.Input.IsBackReleased;
        if (CommonInput.IsPush(0) || is_back)
        {
            ButtonExEscManager.NotifyExecuteESC();
            if (is_back && m_skip_node.ActiveSelf)
                onSkipMovie();
            else
                setVisibleSkipButton(true);
        }
        if (m_skip_node.ActiveSelf && (m_wait_time -= App.Current.Clock.Delta) <= 0)
            setVisibleSkipButton(false);
    }

    private void onSkipMovie() => m_args.AnimatorAdapter.OrNull()?.OnEndAnimation?.Invoke(true);

    private void onEndAnimation(bool is_skip) => m_scene_object.CloseSelfScene();

    protected override void OnDestroyed()
    {
        App.Current.Clock.TimeScale = 1;
        foreach (GameObject effect in m_world_effect.Values)
            Destroy(effect);
        m_world_effect.Clear();
        if (!m_args.AnimatorAdapter.IsAlive())
            return;
        m_args.AnimatorAdapter.OnEndAnimation -= onEndAnimation;
        if (Listener is { } listener)
        {
            listener.OnPlayCutInEffect = listener.OnStartCameraEffect = null;
            listener.OnStopCameraEffect = null;
            listener.OnShakeCamera =
                listener.OnAttachObjGroupEffect =
                listener.OnDetachObjGroupEffect =
                listener.OnSystemTimerStop =
                listener.OnStartNakedFormation =
                    null;
            listener.OnBloomEffect = listener.OnObjectPauseSwitch = null;
            listener.OnDepthClipFade = null;
        }
        onBloomEffect(false);
        m_args.MainCamera.OrNull()?.GetComponent<LotteryDepthClipFader>()?.Clear();
    }
}
