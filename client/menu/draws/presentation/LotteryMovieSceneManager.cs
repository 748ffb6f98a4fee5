using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// The film after a draw: a short staged race whose course tells how good the draw was. Whatever fails on the way, it ends in the
/// reveal of the items.
/// </summary>
[SceneBehaviour]
public sealed partial class LotteryMovieSceneManager : Component
{
    private const string BUNDLE_NAME = "Assets/Data/Bundle/Lottery",
        CAST_ROOT = "Data/CastRoots.prefab",
        STORY_DATA = "Data/LotteryData.asset",
        HUD_OBJECT = "Data/HUD_{0:D3}.asset",
        FX_DICTIONARY = "Data/FX_{0:D3}.asset";
    private const float FADE_TIME = 0.2f,
        BASE_OFFSET_Y = -0.019f,
        SECONDS_TO_SKIP_KEY = 5,
        SECONDS_TO_LEAVE = 1;
    private const short START_HUD_ID = 0;
    private const int FRAME_RATE = 60,
        BGM_NORMAL = 103;

    [SceneData]
    private FadeController m_fade_controller = null!;

    [SceneData]
    private Button? m_skip_button;

    private SceneObject m_scene_object = null!;
    private MenuGashaManager? m_manager;
    private readonly List<IHandle> m_request_handles = [];
    private LotteryMovieData? m_lottery_movie_data;
    private LotteryObjectDictionary? m_fx2d_dictionary,
        m_fx3d_dictionary,
        m_hud_dictionary;
    private LotteryAnimatorAdapter? m_animator_adapter;
    private LotteryMovieData.Data? m_playing_data;
    private FadeTrigger m_fade_trigger = null!;
    private TouchCoverScope? m_touch_cover;
    private Routine? m_append_routine,
        m_load_watch_routine;
    private ApplicationSettings.RestoreSettings? m_restore_settings;
    private byte m_rarity;
    private bool m_has_pickup,
        m_is_leaving;

    /// <summary>Which drawn items the campaign features.</summary>
    private byte[]? m_pickedup_list;
    private int m_wait_count;

    public static SceneRequest? ChangeScene(MenuGashaManager gasha_manager) =>
        SceneStock.GetActiveSceneObject()?.FadeScene(SceneID.LotteryMovie, Color.Black, [gasha_manager]);

    [CalledOnSceneInitializeEnd]
    private void OnInitialize(SceneObject scene_object, object?[] args)
    {
        m_scene_object = scene_object;
        m_restore_settings = ApplicationSettings.Capture();
        ApplicationSettings.ApplyFPS(FRAME_RATE);
        m_skip_button.OrNull()?.GameObject.SetActive(false);
        if (args.FirstOrDefault() is MenuGashaManager manager)
            RateDraw(m_manager = manager);
        m_fade_trigger = new FadeTrigger(m_fade_controller) { FadeColor = Color.Black };
        m_fade_trigger.ForceFadeEnd(false);
        m_touch_cover = new TouchCoverScope(SceneID.LotteryMovie);
        StartRoutine(Load());
    }

    private void RateDraw(MenuGashaManager manager)
    {
        List<PickupItem> featured = manager.GetSelectLottery()?.pickupItemList ?? [];
        List<NewItem> items = manager.GashaResult ?? [];
        m_rarity = (byte)items.Select(static item => item.rarity).DefaultIfEmpty(0).Max();
        m_pickedup_list =
        [
            .. items.Select(item =>
                (byte)(featured.Exists(pickup => pickup.itemId == item.itemId && pickup.rarity == item.rarity) ? 1 : 0)
            ),
        ];
        m_has_pickup = items.Where((item, i) => m_pickedup_list[i] == 1 && item.rarity == m_rarity).Any();
    }

    // The end: dark, then the items.

    private void onEndLotteryMovie(bool is_skip)
    {
        if (m_is_leaving)
            return;
        m_is_leaving = true;
        m_fade_trigger.FadeColor = FaderScene.Dark;
        m_fade_trigger.Start(FADE_TIME);
        if (!is_skip && m_playing_data?.EndFadeType == LotteryStoryEndFade.WhiteEnd)
            m_fade_trigger.ForceFadeEnd(false);
        if (m_animator_adapter.IsAlive())
            m_animator_adapter.Enabled = false; // no further cut; what is seen stays until all is dark
        StartRoutine(Leave());

        IEnumerator Leave()
        {
            while (!m_fade_trigger.IsEnd)
                yield return null;
            m_animator_adapter.OrNull()?.StopAll();
            m_animator_adapter.OrNull()?.DetachAll();
            endLotterMovieScene();
        }
    }

    /// <summary>Nothing can be shown: on to the items.</summary>
    private void executeTransitError()
    {
        if (m_is_leaving)
            return;
        m_is_leaving = true;
        AbortLoads();
        StartRoutine(Leave());

        IEnumerator Leave()
        {
            EndLoading();
            yield return new WaitSeconds(SECONDS_TO_LEAVE);
            endLotterMovieScene();
        }
    }

    private void endLotterMovieScene() => m_scene_object.FadeScene(SceneID.GashaResultDemo, m_manager);

    private void AbortLoads()
    {
        foreach (IHandle handle in m_request_handles)
            handle.Abort();
        m_request_handles.Clear();
    }

    private void EndLoading()
    {
        m_touch_cover?.Dispose();
        m_touch_cover = null;
    }

    [CalledOnSceneFinished]
    private void OnFinalized(object? result)
    {
        foreach (MachineBuilder builder in GetComponentsInChildren<MachineBuilder>(includeInactive: true))
            builder.Abort();
        AbortLoads();
        endWatchLoading();
        EndLoading();
        m_append_routine?.Stop();
        RaceAssetBundleAdapter.ReleaseWithReturnBundle();
        ApplicationSettings.Restore(m_restore_settings);
    }
}
