/*
 * Shows the racers' plates in turn and then closes the scene, each phase being a step in
 * m_update_action. After update_WaitIn, ShowPlate calls itself through the end of each plate's
 * animation until none is left, then starts the closing wait. An entry list closes right after it.
 * The paddock goes on through an optional tutorial talk, Leave with an optional story, Cover and
 * update_WaitFadeOut to Close.
 */
using MessageType = Tavrin.Client.Race.PreRaceTutorialScriptableObject.MessageType;

namespace Tavrin.Client.Race;

/// <summary>Introduces the racers, one plate after another, before they go to the start.</summary>
[SceneBehaviour]
public sealed partial class RacePaddockHUD : Component
{
    private const float WAIT_ENTRY_TIME = 1,
        WAIT_PADDOCK_TIME = 5,
        WAIT_PADDOCK_TIME_L5 = 7;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RectTransform m_title_text = null!,
        m_content = null!;

    /// <summary>Where a talk leaves the racers in view.</summary>
    [SceneData]
    private RectTransform m_talk_rect = null!;

    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = new();
    /// <summary>
    /// 5 seconds, or 7 on a course with five lanes; a tutorial that follows cuts either to 1. Only
    /// the paddock uses it.
    /// </summary>
    private float m_wait_time = WAIT_PADDOCK_TIME;
    private RaceUtility.TimeWatch m_time_watch = null!;
    private Action m_update_action = static () => { };

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        m_args = args.Length > 0 && args[0] is SceneArgs given ? given : new SceneArgs();
        if (m_args.FadeTrigger is { IsFadeOut: true } fade)
        {
            fade.Start(FadeTrigger.DefaultFadeTime);
            fade.FadeColor = FaderScene.Dark;
        }
        scene.OnFinished.AddListener(_ => m_args.OnFinished?.Invoke());
        RaceTitleBar.Instantiate(new RaceTitleBar.SetupParams { Title = m_args.RaceName, Parent = m_title_text });
        m_animator.Enabled = true;
        m_animator.PlayNow("RaceResult_In");
        m_update_action = update_WaitIn;
        IRaceAutoPlay.Current?.SetupRacePaddock();
    }

    protected override void OnCreated() => m_animator.Enabled = false;

    protected override void OnUpdate() => m_update_action();

    private RaceManager? Manager => m_args.PaddockData?.Manager.OrNull();

    private void update_WaitIn()
    {
        if (!m_animator.HasEnded())
            return;
        // Emptied so that the chain of plates is started only once; from here the plates' own
        // animations drive it.
        m_update_action = static () => { };
        if (m_args.Type == SceneType.PADDOCK)
        {
            Manager?.RequestLiveTrigger(LiveTrigger.Paddock);
            if (Manager?.GetCourse().GetStartSlopeSection()?.GetComponent<Section>()?.LaneCount == 5)
                m_wait_time = WAIT_PADDOCK_TIME_L5;
        }
        ShowPlate(0);
    }

    /// <summary>
    /// With three machines, indices 0 to 2 make plates and index 3 finds none, which starts the
    /// wait. A plate that cannot be made ends the chain in the same way.
    /// </summary>
    private void ShowPlate(int index)
    {
        var place = new RaceRacerPlate.BaseParams { ListIndex = index, Parent = m_content };
        RaceRacerPlate? plate = null;
        if (m_args.Type == SceneType.PADDOCK)
        {
            if (m_args.PaddockData?.Machines is { } machines && index < machines.Count)
                plate = RaceRacerPlate.Instantiate(
                    new RaceRacerPlate.SetupParamsForPaddock
                    {
                        Data = machines[index],
                        Base = place,
                        Picture = MachinePhoto.Take(Manager, machines[index].LaneNo),
                    }
                );
        }
        else if (m_args.EntryData?.Entries is { } entries && index < entries.Count)
            plate = RaceRacerPlate.Instantiate(new RaceRacerPlate.SetupParamsForEntry { Data = entries[index], Base = place });
        if (plate is not null)
        {
            plate.OnEndAnimation += ended => ShowPlate(ended + 1);
            return;
        }
        if (m_args.AppendType != AppendSceneType.NONE)
            m_wait_time = WAIT_ENTRY_TIME; // the talk that follows explains them
        // Started only now, so the wait counts from the end of the last plate and not from the
        // opening of the scene.
        m_time_watch = new RaceUtility.TimeWatch(is_real_time: true);
        m_update_action = m_args.Type == SceneType.PADDOCK ? update_WaitForPaddock : update_WaitForEntry;
    }

    private void update_WaitForEntry()
    {
        if (!m_time_watch.IsWithin(WAIT_ENTRY_TIME))
            Close();
    }

    private void update_WaitForPaddock()
    {
        // Input cuts short only the timed wait; while the live sequencer plays, the scene stays in
        // any case.
        if (Manager?.GetLiveSequencer() is { IsPlaying: true } || m_time_watch.IsWithin(m_wait_time) && !CommonInput.IsPull(0))
            return;
        // Emptied so that the talk is made only once. It then calls Leave when closed; if none is
        // made, Leave follows directly.
        m_update_action = static () => { };
        if (
            m_args.AppendType != AppendSceneType.NONE
            && RaceTutorialTalk.Instantiate(
                new RaceTutorialTalk.Args
                {
                    MessageGroup = ResourceUtility.GetTutorialMessage(
                        m_args.AppendType == AppendSceneType.TUTORIAL_1 ? MessageType.PADDOCK_1 : MessageType.PADDOCK_2
                    ),
                    Parent = m_talk_rect,
                    OnClosed = Leave,
                }
            )
                is not null
        )
            return;
        Leave();
    }

    private void Leave()
    {
        m_animator.PlayNow("RaceResult_Out");
        // An automatic run skips the story, which would open another scene on top.
        if (m_args.AdventureText is not { Count: > 0 } story || IRaceAutoPlay.Current is { IsAutomatic: true })
        {
            Cover();
            return;
        }
        // Added before the story opens, so that its end is not missed. OnFront removes itself, so
        // a later return to the front does not cover the picture again.
        m_scene_object.OnFront.AddListener(OnFront);
        m_scene_object.OpenScene(SceneID.Talk, new TalkScene.Arg().SetTexts(story));

        void OnFront()
        {
            m_scene_object.OnFront.RemoveListener(OnFront);
            Cover();
        }
    }

    private void Cover()
    {
        m_args.FadeTrigger?.ForceFadeEnd(true);
        m_args.FadeTrigger?.Start(FadeTrigger.DefaultFadeTime);
        m_update_action = update_WaitFadeOut;
    }

    private void update_WaitFadeOut()
    {
        // Also true without a FadeTrigger, so the scene closes in the next frame then.
        if (m_args.FadeTrigger is not { IsEnd: false })
            Close();
    }

    private void Close()
    {
        m_update_action = static () => { };
        m_scene_object.CloseSelfScene();
    }
}
