/*
 * Runs the race scene from its arguments to the way back. OnInitialized_Main stores the arguments,
 * changes settings that the whole application shares and starts Run, which picks the record,
 * checks and copies it, lets Build load course and machines, and then yields to ShowTutorial or
 * ShowRace. A record that fails either check leads to a message and EndRace. OnFinalized_Main puts
 * the shared settings back, whichever way the scene ends. m_record and m_race_manager hold nothing
 * until Run and Build have set them, so code that can run earlier has to allow for null.
 */
using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Shows one computed race: builds it, leads through its displays, asks for its result and goes back to the menus.</summary>
[SceneBehaviour]
public sealed partial class RaceSceneManager : Component
{
    private const int FRAME_RATE = 60,
        TEAM_BATTLE_SCENERY = 1100;

    [SceneData]
    private FadeController m_fade_controller = null!;

    [SceneData]
    private RectTransform m_canvas_transform = null!;

    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = null!;
    /// <summary>
    /// Comes as the second scene argument and is called as the last step of OnFinalized_Main, when
    /// assets and settings have been given back.
    /// </summary>
    private Action? m_on_finished;
    private ApplicationSettings.RestoreSettings? m_restore_settings;
    /// <summary>
    /// Stays null when the record is refused before Build, hence the null checks in EndRace and
    /// OnFinalized_Main.
    /// </summary>
    private RaceManager m_race_manager = null!;

    /// <summary>The scene's own copy: nothing that happens here changes what the menus hold.</summary>
    private RaceResultRecord m_record = null!;
    /// <summary>
    /// Covers the screen while Build works. Build disposes it but keeps the reference, and
    /// OnFinalized_Main disposes it too in case the scene ends halfway, so the scope has to bear a
    /// second Dispose.
    /// </summary>
    private TouchCoverScope? m_loading;

    private SceneArgs.Type RaceType => m_args.RaceType;
    private Color FadeColor => IsTutorial ? FaderScene.Dark : Color.Black;

    /// <summary>As between the displays.</summary>
    private FadeTrigger NewFade() => new(m_fade_controller);

    /// <summary>In the colour with which the scene begins and ends.</summary>
    private FadeTrigger SceneFade() => new(m_fade_controller) { FadeColor = FadeColor };

    /// <summary>
    /// In a tutorial OwnLane looks for the profile "0", whoever is playing. Elsewhere a user whose
    /// data hasn't arrived gives an empty id instead of an exception.
    /// </summary>
    private string OwnProfileId => IsTutorial ? "0" : UserDataHolder.UserInfo.Body?.profileId ?? "";
    private int OwnLane => RaceUtility.Result.GetOwnMachineLaneNo(OwnProfileId, m_record);

    /// <summary>
    /// Passes over ghosts even when their lane matches; null when no other run starts there.
    /// </summary>
    private RaceRecord? RunOn(int lane) =>
        m_record.raceRecordList.Find(run => !RaceUtility.Result.IsGhostData(run) && run.startLane == lane);

    [CalledOnSceneInitializeEnd]
    private void OnInitialized_Main(SceneObject scene, object?[] args)
    {
        // Missing or wrongly typed arguments don't throw: they become default SceneArgs and no
        // callback. Whether there is a usable race is decided later, in Run.
        m_scene_object = scene;
        m_args = args.ElementAtOrDefault(0) as SceneArgs ?? new SceneArgs();
        m_on_finished = args.ElementAtOrDefault(1) as Action;
        // The lambda reads the field when it is called, so it gives null until Run has made the
        // copy. The delegate is static and would keep this scene alive, which is why
        // OnFinalized_Main clears it.
        DebugPreRaceAdapter.OnRequestRaceData = () => m_record;
        // Has to come before ApplyFPS; captured later, the race's frame rate would be what Restore
        // brings back.
        m_restore_settings = ApplicationSettings.Capture();
        ApplicationSettings.ApplyFPS(FRAME_RATE);
        RaceRehearsal.End();
        // What earlier races loaded is let go before InitialSetup ties the adapter to this scene.
        RaceAssetBundleAdapter.ReleaseWithReturnAndUnload();
        ResourceUtility.ReleaseAll();
        RaceAssetBundleAdapter.InitialSetup(scene);
        SceneFade().ForceFadeEnd(false);
        // Called by hand because the window may already be hidden when the scene opens, and the
        // clock has to follow that state from the start.
        OnPaused(App.Current.Window.IsHidden);
        StartRoutine(Run());
    }

    /// <summary>A race waits for a player who has hidden the window, but races that play by themselves go on.</summary>
    protected override void OnPaused(bool paused) =>
        App.Current.Clock.IsHeld = paused && IRaceAutoPlay.Current is not { IsAutomatic: true };

    /// <summary>
    /// The clock belongs to the whole application. If the scene went away while the window was
    /// hidden, everything after it would stand still.
    /// </summary>
    protected override void OnDestroyed() => App.Current.Clock.IsHeld = false;

    [CalledOnSceneFinished]
    private void OnFinalized_Main(object? result)
    {
        m_loading?.Dispose();
        DebugPreRaceAdapter.OnRequestRaceData = null;
        if (m_race_manager != null)
            Destroy(m_race_manager.GameObject);
        RaceAssetBundleAdapter.IsDirectResources = false;
        RaceAssetBundleAdapter.ReleaseWithReturnBundle();
        ApplicationSettings.Restore(m_restore_settings);
        m_on_finished?.Invoke();
    }

    private IEnumerator Run()
    {
        // Tutorials have prepared records, found by the numeric value of their race type; all
        // other races bring theirs in the arguments.
        RaceResultRecord? race = IsTutorial ? ResourceUtility.GetPreRaceData((int)RaceType) : m_args.RaceResult;
        // The check runs twice: here on the bare record, before the copy and the build rely on its
        // contents, and after Build together with the race manager, when the loaded objects can be
        // judged too. Null means that no fault was found.
        string? fault = RaceRecordCheck.FindFault(race);
        if (fault is null)
        {
            m_record = race.DeepClone()!;
            if (RaceType == SceneArgs.Type.TEAM_BATTLE)
                m_record.courseData!.scenery = TEAM_BATTLE_SCENERY;
            // The film comes before Build, which puts up the loading cover and starts the music.
            if (RaceType == SceneArgs.Type.TUTORIAL_1)
                yield return ShowOpeningMovie();
            yield return Build();
            fault = RaceRecordCheck.FindFault(m_record, m_race_manager);
        }
        if (fault is null)
        {
            IntroduceRacers();
            m_race_manager.ReadyRace();
            // Success leaves through the yield break below, so what follows it is only for refused
            // races.
            yield return IsTutorial ? ShowTutorial() : ShowRace();
            yield break;
        }
        Log.Warning("a race was refused: " + fault);
        yield return Tell("TEXT_ID_UI_RACE_REFUSED");
        EndRace();
    }

    private IEnumerator Build()
    {
        m_loading = new TouchCoverScope(SceneID.Race);
        do yield return null;
        while (!SoundStock.IsInitialized);
        SoundUtility.PlayBGM(IsTutorial ? SoundID.BgmID.TVRN_BGM_Tutrial : SoundID.BgmID.TVRN_BGM_Race_PreRace);
        RaceAssetBundleAdapter.IsDirectResources = IsTutorial;
        ResourceUtility.SetVoiceVariation(IsTutorial ? VoiceType.FOR_TUTORIAL : Voice);
        // Gives a frame away between heavy steps, but only when this frame's share of time is used
        // up.
        if (BuildBudget.IsSpent)
            yield return null;
        if (!IsTutorial)
        {
            RaceAssetBundleAdapter.ForgetResources();
            _ = BodyVoices; // is loaded with the race
        }
        // Machines without display data drop out through OfType, which passes over null.
        BackgroundLoader.RequestRacerPlateList(
            m_record.machineList.Select(static machine => machine.userDisplayData).OfType<UserDisplayData>()
        );
        PrepareResult();
        if (BuildBudget.IsSpent)
            yield return null;

        m_race_manager = RaceDirector.Create();
        Camera camera = m_race_manager.GetMainCamera()!;
        camera.Enabled = false; // nobody sees the course grow
        bool is_built = false;
        // Subscribed before the load starts: a build that finished at once would otherwise go
        // unnoticed and the loop below would never end.
        m_race_manager.OnFinishedBuildRaceData += () => is_built = true;
        // A second copy, because ghosts are removed from what is driven but must stay in m_record.
        // With four runs, one of them a ghost, three are loaded and m_record still has four.
        RaceResultRecord played = m_record.DeepClone()!;
        played.raceRecordList.RemoveAll(RaceUtility.Result.IsGhostData);
        m_race_manager.LoadCourseAndRace(played, RaceEventType, OwnLane, is_disable_live: IsPractice);
        while (!is_built)
            yield return null;
        camera.Enabled = true;
        m_loading.Dispose();
    }

    /// <summary>None until it has arrived.</summary>
    private static LiveVoiceBodyDataScriptableObject? BodyVoices =>
        ResourceUtility.LoadFromBundle<LiveVoiceBodyDataScriptableObject>(
            LiveVoiceBodyDataScriptableObject.BundleName,
            LiveVoiceBodyDataScriptableObject.AssetPath
        );
    private static VoiceType Voice => LocalData.GetInstance()?.VoiceType ?? VoiceType.KV_HERALD;

    /// <summary>
    /// Types without an arm of their own, the tutorials among them, get 0. A new race type falls
    /// there silently until it is added.
    /// </summary>
    private int RaceEventType =>
        RaceUtility.ComposeRaceEventType(
            RaceType switch
            {
                SceneArgs.Type.NORMAL or SceneArgs.Type.REPLAY => 101,
                SceneArgs.Type.WORLD_RACE or SceneArgs.Type.WORLD_BOSS or SceneArgs.Type.PVP or SceneArgs.Type.UGC_OWNER_BATTLE => 103,
                SceneArgs.Type.TEAM_COURSE_TIME_ATTACK or SceneArgs.Type.TEAM_BATTLE => 201,
                _ => 0,
            },
            0,
            0
        );

    /// <summary>The commentary calls racers by the faces on their machines, in the colours that their lanes have in the running order.
    /// Where two are alike, or a machine bears another name, the texts also tell whose it is.</summary>
    private void IntroduceRacers()
    {
        if (IsPractice || m_race_manager.GetLiveSequencer() is not { } commentary)
            return;
        // Ghosts and racers without a known voice are left out, so they neither get a name nor
        // count as doubles below.
        List<(RaceRecord Run, short Voice)> known =
        [
            .. m_record
                .raceRecordList.Where(static run => !RaceUtility.Result.IsGhostData(run))
                .Select(run => (run, VoiceOf(run)))
                .Where(static one => one.Item2 != LiveBodyData.InvalidID),
        ];
        foreach ((RaceRecord run, short voice) in known)
        {
            string name = RaceUtility.GetTextData(ResourceUtility.ConvertTextID(voice));
            // A racer called "Mira" whose machine is named "MIRA II" keeps the plain name, as case
            // doesn't matter. If two racers share a voice, both get the longer text with the
            // owner's name, since the count covers the racer himself.
            if (
                known.Count(one => one.Voice == voice) > 1
                || !m_record.machineList[run.machineIndex].name.Contains(name, StringComparison.OrdinalIgnoreCase)
            )
                name = TextTable.GetText("TEXT_ID_RACE_WHOSE_MACHINE", run.name, name);
            commentary.RegisterMachineCharaData(
                new LiveEventSequencer.MachineCharaData((byte)run.startLane, voice, LaneMarkers.Paint(name, run.startLane))
            );
        }
    }

    private short VoiceOf(RaceRecord run)
    {
        // Machines are found by start lane, and bodies that are switched off count too. Without a
        // machine or a body the answer is InvalidID, which IntroduceRacers filters out.
        if (
            m_race_manager.GetMachineObject(run.startLane)?.GetComponentInChildren<BodyPartsController>(includeInactive: true)
            is not { } body
        )
            return LiveBodyData.InvalidID;
        // The voice table is asked only outside tutorials, because Build requests it only there.
        // Where it knows no voice, the body's own character is used.
        short voice = IsTutorial ? LiveBodyData.InvalidID : ResourceUtility.GetBodyVoiceID(BodyVoices, body.BodyItemID);
        return voice == LiveBodyData.InvalidID ? (short)body.GetBodyCharacter() : voice;
    }

    /// <summary>Back to the road that the race belongs to.</summary>
    private void EndRace()
    {
        StandingPicture.Instance?.KeepRace();
        // A race refused before it was built has no manager to quiet.
        if (m_race_manager != null)
            m_race_manager.DisableControllCamera();
        RaceAssetBundleAdapter.ClearCache();
        ResourceUtility.ReleaseAll();
        // Leaves in the colour in which the scene began. When no road was handed over, the race
        // counts as a TestRun.
        m_scene_object.FadeScene(
            SceneID.RaceManageScene,
            FadeColor,
            [
                new MenuRaceSelectManageScene.Opening
                {
                    Manager = m_args.TransitionParam,
                    Type = m_args.TransitionParam?.SelectRaceType ?? MenuRaceSelectManager.RaceType.TestRun,
                    ComesFromRace = true,
                    UntoldRace = UntoldRace,
                },
            ]
        );
    }
}
