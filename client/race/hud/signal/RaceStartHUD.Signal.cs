/*
 * Runs a start as a chain of steps, each of which puts the next one into m_update_action. The
 * usual way is update_WaitIn, update_WaitHold, update_WaitStartSignal, OnSignal,
 * update_ReleaseCheck, update_WaitReleaseAnimation, update_WaitResult and update_WaitFade. A false
 * start and an automatic one leave OnSignal for steps of their own and come back at
 * update_WaitReleaseAnimation, while a replay goes straight to update_WaitResult. The steps share
 * m_result, which is NONE until the start is decided, and m_time_watch, which counts from the
 * guide, then from the hold, then from the signal.
 */
namespace Tavrin.Client.Race;

/// <summary>From the hold to the start, frame by frame.</summary>
public sealed partial class RaceStartHUD
{
    /// <summary>
    /// Body culling stays off from here until OnFinished turns it on again.
    /// </summary>
    private void update_WaitIn()
    {
        RaceUtility.SetBodyCulling(false);
        if (!m_animator.HasEnded())
            return;
        m_animator.PlayNow("RaceStart_Guide");
        m_time_watch = new RaceUtility.TimeWatch(is_real_time: true);
        m_update_action = m_args.IsTutorial ? update_WaitHoldReadyForTutorial : update_WaitHold;
    }

    private void update_WaitHold()
    {
        // A replay waits only for the animation. Otherwise MayGoOn isn't asked before the guide
        // has ended, and after 3 seconds without a hold the hand appears.
        if (!m_animator.HasEnded() || !m_args.IsReplay && !MayGoOn())
        {
            if (m_time_watch.Elapse() > PATIENCE && !m_args.IsReplay)
                ShowHand(true);
            return;
        }
        ShowHand(false);
        m_args.Manager.OrNull()?.RequestLiveTrigger(LiveTrigger.ReadySignal);
        if (!m_args.IsReplay)
            PlayHold();
        ShowLamp(is_blue: false);
        if (m_flag_auto_start)
            m_text_guide.Transform.Parent!.GameObject.SetActive(false); // nobody has to hold
        m_result = Result.NONE;
        // A new watch, because update_WaitStartSignal measures from the hold and not from the
        // guide.
        m_time_watch = new RaceUtility.TimeWatch(is_real_time: true);
        m_update_action = update_WaitStartSignal;
    }

    /// <summary>
    /// True when the button is held and the network can be reached, or when auto play takes over.
    /// The second case sets m_flag_auto_start, which the later steps read instead of the finger.
    /// </summary>
    private bool MayGoOn()
    {
        if (!IsTouchingHoldButton())
        {
            m_is_unreachable = false;
            return m_flag_auto_start = IRaceAutoPlay.Current?.CheckWaitTime(IRaceAutoPlay.WaitSecondRaceStart) ?? false;
        }
        if (NetworkReachability.IsReachable)
            return true;
        // One message for each touch: the flag falls only when the finger leaves the button.
        if (!m_is_unreachable)
            PlatformToast.Show(TextTable.GetText("TEXT_ID_NETWORK_UNREACHABLE"));
        m_is_unreachable = true;
        return false;
    }

    private void PlayHold()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_StartHold);
        m_animator.PlayNow("RaceStart_Hold");
    }

    private void PlayRelease(bool with_cue)
    {
        if (with_cue)
            SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_StartRelease);
        m_animator.PlayNow("RaceStart_Release");
    }

    /// <summary>
    /// The hold is checked only while m_result is NONE, so a release is handled once. Letting go
    /// after 0.4 seconds leads back to update_WaitHold; after 1.5 seconds, with the window in
    /// focus, it is a false start.
    /// </summary>
    private void update_WaitStartSignal()
    {
        // With a ChangeTime of 3 the ring is half full at 1.4 seconds and full at 2.8.
        float elapsed = m_time_watch.Elapse();
        // Full before the earliest signal, so that it tells nobody when to let go.
        SetRing(Math.Min(elapsed / Math.Min(SHORTEST_WAIT, m_args.ChangeTime), 1));
        if (elapsed > m_change_time)
            OnSignal(elapsed);
        else if (m_result == Result.NONE)
        {
            if (m_args.IsReplay)
            {
                // There is no finger to read in a replay. Any result but NONE keeps the release
                // from playing again in the next frame.
                m_result = Result.BAD;
                m_adjust_time = 0;
                PlayRelease(with_cue: true);
            }
            else if (!IsHolding())
                if ((elapsed < LONGEST_TAP || !App.Current.Window.HasFocus) && !m_flag_auto_start)
                    WaitForHoldAgain();
                else
                    ReleaseBeforeSignal();
        }
    }

    /// <summary>A tap holds nothing. Most are late pushes at the power switch, which lay in the same place. Nor does who holds it let go
    /// when another program takes the keyboard.</summary>
    private void WaitForHoldAgain()
    {
        m_image_red.SetActive(false);
        m_text_guide.Text = "TEXT_ID_UI_HOLD_BUTTON";
        SetRing(0);
        m_animator.PlayNow("RaceStart_Guide");
        ShowHand(true);
        // m_result is still NONE, and update_WaitHold makes a new watch, so the next hold waits
        // the full time again.
        m_update_action = update_WaitHold;
    }

    private void ShowHand(bool is_shown)
    {
        m_hand.IsUnscaled = true; // the first start's clock stands still
        m_hand.GameObject.SetActive(is_shown);
    }

    /// <summary>
    /// A false start is shown and reported at once, but the machine doesn't move before
    /// update_WaitFlyingStart. Under auto play only the cue sounds here, and GOOD keeps it from
    /// sounding twice.
    /// </summary>
    private void ReleaseBeforeSignal()
    {
        if (m_flag_auto_start)
        {
            SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_StartRelease);
            m_result = Result.GOOD;
            return;
        }
        m_result = Result.BAD;
        m_adjust_time = MAX_START_DURATION;
        PlayRelease(with_cue: true);
        PlayResultEffect(with_bad: true);
        if (m_args.EntryData is not null)
            RequestStart();
    }

    /// <summary>
    /// Lights the blue lamp, lets the race go and chooses the next step by how the hold ended.
    /// </summary>
    private void OnSignal(float elapsed)
    {
        // Noticed more than a second late: whoever held on then didn't see it either.
        if (elapsed > m_change_time + 1 && !m_args.IsReplay && m_result == Result.NONE)
            ReleaseBeforeSignal();
        if (m_args.IsAsyncMode)
            m_args.Manager.OrNull()?.GetLiveSequencer()?.Request(LiveTrigger.EntryStart);
        SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_Signal_Sound);
        ShowLamp(is_blue: true);
        CoroutineHelper.StartStaticCoroutine(Cheer());
        // From here on the watch gives the time since the signal, which CheckResult judges.
        m_time_watch.Reset();
        // Below 0 means not measured yet; CheckResult fills it in the first frame after the
        // signal.
        m_time_unseen = -1;
        if (m_args.IsReplay)
        {
            m_animator.PlayNow("RaceStart_Out");
            m_is_received_result = true;
            m_args.Manager.OrNull()?.StartPreRaceMode(-1);
            m_update_action = update_WaitResult;
            return;
        }
        m_args.Manager.OrNull()?.StartPreRaceMode(m_args.TargetLane);
        if (m_flag_auto_start)
            m_update_action = update_WaitAutoStart;
        else if (m_result == Result.BAD)
        {
            // m_change_time changes its meaning: now it is the wait after the signal, 1000 ms /
            // 1000 = 1 second.
            m_change_time = m_adjust_time / 1000f;
            m_update_action = update_WaitFlyingStart;
        }
        else
        {
            // Set before the check, so that a finger still on the button finds update_ReleaseCheck
            // in the next frame. One that left in this very frame is judged right here.
            m_update_action = update_ReleaseCheck;
            m_result = CheckResult();
            if (m_result == Result.NONE)
                return;
            PlayRelease(with_cue: true);
            StartOwnMachine();
            m_update_action = update_WaitReleaseAnimation;
        }

        static System.Collections.IEnumerator Cheer()
        {
            yield return new WaitSeconds(DELAY_CHEER_TIME);
            SoundUtility.PlayMenuSE(OutGame_SE.AutoEntry_Transit_Race);
        }
    }

    private void update_ReleaseCheck()
    {
        // The ring drains over the good window: with 45 frames, 0.72 seconds, it is half empty at
        // 0.36.
        SetRing(1 - m_time_watch.Elapse() / GoodWindow);
        m_result = CheckResult();
        if (m_result == Result.NONE)
            return;
        StartOwnMachine();
        PlayRelease(with_cue: false);
        if (m_args.EntryData is not null)
            RequestStart();
        m_update_action = update_WaitReleaseAnimation;
    }

    private void update_WaitFlyingStart()
    {
        if (m_time_watch.IsWithin(m_change_time))
            return;
        StartOwnMachine();
        m_update_action = update_WaitReleaseAnimation;
    }

    /// <summary>
    /// No finger is judged: the machine starts when the good window is over, with 45 frames 720 ms
    /// after the signal.
    /// </summary>
    private void update_WaitAutoStart()
    {
        if (m_time_watch.Elapse() < GoodWindow)
            return;
        m_result = Result.GOOD;
        SetAdjustTime((int)(GoodWindow * 1000));
        StartOwnMachine();
        PlayRelease(with_cue: false);
        if (m_args.EntryData is not null)
            RequestStart();
        m_update_action = update_WaitReleaseAnimation;
    }

    private void update_WaitReleaseAnimation()
    {
        if (!m_animator.HasEnded())
            return;
        m_animator.PlayNow("RaceStart_Out");
        // Catches starts that haven't been reported, such as one judged in the signal's own frame;
        // for the others RequestStart returns at once. With neither an entry nor a tutorial there
        // is no answer to wait for.
        if (m_args.EntryData is not null)
            RequestStart();
        else if (m_args.RaceTutorialID != 0)
            RequestStartForTutorial();
        else
            m_is_received_result = true;
        m_update_action = update_WaitResult;
    }

    private void update_WaitResult()
    {
        // What is said about a first start is said before the picture goes.
        if (!m_args.IsTutorial && m_animator.GetState().NormalizedTime >= 0.5f)
            Cover();
        if (m_animator.HasEnded())
            m_update_action = m_args.IsTutorial ? update_WaitResultForTutorial : update_WaitFade;
    }

    /// <summary>
    /// Does nothing while an earlier fade still runs; update_WaitResult asks again in each frame.
    /// </summary>
    private void Cover()
    {
        if (m_is_covering || m_args.FadeTrigger is not { IsEnd: true } fade)
            return;
        m_is_covering = true;
        fade.ForceFadeEnd(true);
        fade.Start(0.5f);
    }

    /// <summary>
    /// Leaves only when the picture is covered and the server has answered. Until the answer comes,
    /// the race is suspended anew in each frame; a missing FadeTrigger counts as covered.
    /// </summary>
    private void update_WaitFade()
    {
        if (m_args.FadeTrigger is { IsEnd: false })
            return;
        if (m_is_received_result)
        {
            // The empty step keeps CloseSelfScene from being called again in a later frame.
            m_update_action = static () => { };
            m_scene_object.CloseSelfScene();
        }
        else
            m_args.Manager.OrNull()?.SuspendPreRaceMode();
    }

    private bool m_is_covering;
}
