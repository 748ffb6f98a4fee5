using System.Collections;
using System.Numerics;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

// From the data to machines on their lanes.
public sealed partial class LotteryMovieSceneManager
{
    private IEnumerator Load()
    {
        RaceAssetBundleAdapter.ReleaseWithReturnAndUnload();
        RaceAssetBundleAdapter.InitialSetup(m_scene_object);
        while (!SoundStock.IsInitialized)
            yield return null;

        IHandle?[] data =
        [
            RequestData<LotteryMovieData>(STORY_DATA),
            RequestData<LotteryObjectDictionary>(string.Format(FX_DICTIONARY, 0)),
            RequestData<LotteryObjectDictionary>(string.Format(FX_DICTIONARY, 1)),
        ];
        yield return WaitLoads();
        m_lottery_movie_data = data[0]?.Result as LotteryMovieData;
        m_fx2d_dictionary = data[1]?.Result as LotteryObjectDictionary;
        m_fx3d_dictionary = data[2]?.Result as LotteryObjectDictionary;
        if (m_lottery_movie_data is null || m_fx2d_dictionary is null || m_fx3d_dictionary is null)
        {
            executeTransitError();
            yield break;
        }
        m_load_watch_routine = StartRoutine(WatchLoading());
        byte weight = getStoryWeight();
        byte pattern = getRacerPattern();
        if (!setupMovieStory(weight, pattern, replace_shutter_only: true))
            yield break;

        IHandle? cast = RaceAssetBundleAdapter.RequestLoad(BUNDLE_NAME, CAST_ROOT, on_load_finally: null, on_finished: null);
        if (cast is not null)
            m_request_handles.Add(cast);
        yield return WaitLoads();
        if (cast?.Result is not GameObject stage)
        {
            executeTransitError();
            yield break;
        }
        stage.Transform.SetParent(null, keepWorldPlacement: false); // the world of machines isn't that of the canvas
        stage.Transform.SetParent(Transform, keepWorldPlacement: true);
        m_animator_adapter = stage.GetComponent<LotteryAnimatorAdapter>();
        setupMovieStory(weight, pattern, replace_shutter_only: false);
        setupInitialCast();
    }

    private IHandle? RequestData<T>(string path)
        where T : EngineObject
    {
        IHandle? handle = RaceAssetBundleAdapter.RequestLoadAsset<T>(BUNDLE_NAME, path);
        if (handle is not null)
            m_request_handles.Add(handle);
        return handle;
    }

    private IEnumerator WaitLoads()
    {
        while (m_request_handles.Exists(static handle => !handle.HasDone))
            yield return null;
        m_request_handles.Clear();
    }

    private static byte getStoryWeight() => (byte)(MathUtility.Random.Next(100) + 1);

    private byte getRacerPattern() =>
        m_lottery_movie_data?.RacerGroupList is { Count: > 0 } groups
            ? (byte)groups[MathUtility.Random.Next(groups.Count)].GroupID
            : (byte)0;

    /// <summary>The first pass only says how the items will be revealed: that holds also when the film fails later.</summary>
    private bool setupMovieStory(byte weight, byte pattern, bool replace_shutter_only)
    {
        m_playing_data = m_lottery_movie_data!.GetMovieData(m_rarity, (byte)(m_has_pickup ? 1 : 0), weight, pattern);
        if (m_playing_data is null)
        {
            executeTransitError();
            return false;
        }
        replaceShutterID(m_playing_data.ShutterGroup);
        if (replace_shutter_only)
            return true;

        m_animator_adapter!.SetParameters(m_playing_data.CutList, m_playing_data.StateSuffix);
        m_wait_count = 0;
        var sounds = new LoopSEShuffleBox();
        sounds.RegisterDefault();
        sounds.Ready();
        foreach (LotteryMovieData.RacerCastData cast in m_playing_data.RacerCastList)
        {
            MachineBuilder builder = AddComponent<MachineBuilder>();
            builder.WithCombined = false;
            builder.WithMachineSE = false;
            if (
                !builder.Begin(
                    cast.LaneNo,
                    cast.Racer?.MachineData,
                    for_race_build: true,
                    short_cut_flag_status: 0,
                    sounds.Get(cast.LaneNo == 1),
                    onBuildMachine
                )
            )
            {
                executeTransitError();
                return false;
            }
            m_wait_count++;
        }
        m_append_routine = StartRoutine(LoadHUD(m_playing_data.GroupID));
        return true;
    }

    private void replaceShutterID(ShutterGroupData? shutters)
    {
        if (m_manager is null || m_pickedup_list is null || shutters is null)
            return;
        List<int> ids = m_manager.GashaShutterIDs ??= [];
        if (ids.Count != m_pickedup_list.Length)
        {
            ids.Clear();
            ids.AddRange(new int[m_pickedup_list.Length]);
        }
        shutters.Assign([.. m_pickedup_list.Select((pickup, i) => (m_manager.GashaResult![i].rarity, pickup))], ids);
    }

    private IEnumerator LoadHUD(int group)
    {
        IHandle? handle = RequestData<LotteryObjectDictionary>(string.Format(HUD_OBJECT, group));
        yield return null;
        while (handle is { HasDone: false })
            yield return null;
        m_hud_dictionary = handle?.Result as LotteryObjectDictionary;
        m_request_handles.Clear();
        m_append_routine = null;
        onReadyMovie();
    }

    private void onBuildMachine(int lane_no, GameObject? built)
    {
        if (this == null || !m_animator_adapter.IsAlive() || m_playing_data is null || !built.IsAlive())
            return;
        built.SetActive(true);
        LotteryMovieData.RacerCastData cast = m_playing_data.RacerCastList.FirstOrDefault(cast => cast.LaneNo == lane_no);
        if (cast.Racer is { } racer)
            m_animator_adapter.AttachCast(racer.RacerID, lane_no, built);
        foreach (Rigidbody body in built.GetComponentsInChildren<Rigidbody>(includeInactive: true))
            Destroy(body);
        var offset = new Vector3(0, cast.Racer is null ? 0 : cast.Racer.AdjustOffsetY + BASE_OFFSET_Y, cast.Racer?.AdjustOffsetZ ?? 0);
        built.GetComponent<MachineObject>()?.SetOffset(offset, is_content_of_machine_offset: false);
        if (built.GetComponentInChildren<MachineShadow>() is { } shadow)
            shadow.Offset = offset;
        if (--m_wait_count <= 0)
            onReadyMovie();
    }

    private void onReadyMovie()
    {
        if (m_wait_count > 0 || m_append_routine is not null || m_is_leaving)
            return;
        RaceUtility.SetBodyCulling(false);
        EndLoading();
        endWatchLoading();
        setupInitialCast();
        m_animator_adapter!.GetComponentInChildren<LotteryEnvMap>(includeInactive: true)?.ChangeEnvMap(m_playing_data!.EnvMapID);
        MenuUtility.WaitCount(1, () => m_fade_trigger.Start(FADE_TIME));
        m_scene_object.OpenScene(
            SceneID.LotterySwitchHUD,
            new LotteryMovieStartHUD.SceneArgs(m_hud_dictionary?.GetObject(START_HUD_ID), m_playing_data!.StartID, onFront_FromSwitch)
        );
    }

    private void setupInitialCast()
    {
        if (!m_animator_adapter.IsAlive())
            return;
        int events = m_animator_adapter.FindFirstCastRoot(LotteryCastTag.CastType.Event);
        if (m_animator_adapter.GetCastRoot(events)?.GetComponent<LotteryEventListener>() is { } listener)
            listener.Setup(new LotteryEventListener.Parameter(m_playing_data?.BGMID ?? BGM_NORMAL));
        m_animator_adapter.SetupInitialCastAnimation();
    }

    private void onFront_FromSwitch()
    {
        Camera? camera = m_animator_adapter!
            .GetCastRoot(m_animator_adapter.FindFirstCastRoot(LotteryCastTag.CastType.Camera))
            ?.GetComponentInChildren<Camera>();
        m_scene_object.OpenScene(
            SceneID.LotteryMovieHUD,
            new LotteryMovieHUD.SceneArgs
            {
                AnimatorAdapter = m_animator_adapter,
                HUDDictionary = m_hud_dictionary,
                Fx2DDictionary = m_fx2d_dictionary,
                Fx3DDictionary = m_fx3d_dictionary,
                MainCamera = camera,
                CameraShakeParams = m_lottery_movie_data!.CameraShakeParameterList,
                FxLinkGroups = m_lottery_movie_data.ObjectFxLinkGroupList,
                RacerGroup = m_playing_data!.GroupID,
                OnEndMovie = onEndLotteryMovie,
            }
        );
    }

    // When loading takes long, the player may go on without the film.

    private IEnumerator WatchLoading()
    {
        yield return new WaitSeconds(SECONDS_TO_SKIP_KEY);
        if (!m_skip_button.IsAlive() || TouchCover.Instance is not { } cover)
            yield break;
        m_skip_button.Clicked.SetListener(onClickedLoadingSkip);
        m_skip_button.Transform.SetParent(cover.ExceptionallyEnableTouchParent, keepWorldPlacement: false);
        m_skip_button.GameObject.SetActive(true);
    }

    private void endWatchLoading()
    {
        m_load_watch_routine?.Stop();
        m_load_watch_routine = null;
        if (m_skip_button.IsAlive())
            Destroy(m_skip_button.GameObject);
    }

    private void onClickedLoadingSkip()
    {
        endWatchLoading();
        executeTransitError();
    }
}
