/*
 * Leads a new player through the start with balloons, a cursor and a race clock that is stopped
 * while something is explained. update_WaitIn enters at update_WaitHoldReadyForTutorial; then come
 * the hold, the wait for the signal and the release, and an early release loops through
 * update_WaitStartSignalForTutorialFlying until the hold lasts. After the release the common steps
 * take over until update_WaitResultForTutorial says the last words. Each step that sets the race's
 * time scale to 0 relies on a later one to set it back to 1.
 */
using System.Numerics;
using MessageType = Tavrin.Client.Race.PreRaceTutorialScriptableObject.MessageType;

namespace Tavrin.Client.Race;

/// <summary>The first start of a new player: each step is explained, and the race waits for it.</summary>
public sealed partial class RaceStartHUD
{
    private const float TUTORIAL_CHANGE_TIME = 3;

    /// <summary>From the place that the arrow is made for to the edge of the button's ring.</summary>
    private const float RING = 100;

    /// <summary>
    /// The balloon now open. It is cleared when that closes, so that Say knows whether to change
    /// its words or open another.
    /// </summary>
    private RaceTutorialTalk? m_talk;
    private RaceTutorialCursor? m_cursor;

    /// <summary>
    /// May give null, and then nothing will ever call the given action: callers must go on by
    /// themselves.
    /// </summary>
    private static RaceTutorialTalk? OpenTalk(MessageType message, RectTransform place, Action then) =>
        RaceTutorialTalk.Instantiate(
            new RaceTutorialTalk.Args
            {
                MessageGroup = ResourceUtility.GetTutorialMessage(message),
                Parent = place,
                OnClosed = then,
            }
        );

    /// <summary>
    /// The step replaces itself before it opens anything, so balloon and cursor are made once, and
    /// the step that GoOn sets isn't overwritten afterwards.
    /// </summary>
    private void update_WaitHoldReadyForTutorial()
    {
        if (!m_animator.HasEnded())
            return;
        // Whoever holds the button while he is still told to has understood.
        m_update_action = () =>
        {
            if (IsTouchingHoldButton())
                m_talk.OrNull()?.Close();
        };
        RaceUtility.SetRaceTimeScale(0);
        m_text_guide.Transform.Parent!.GameObject.SetActive(false); // she says the same, and stands in front of it
        m_talk = OpenTalk(MessageType.START_DESCRIPTION, m_talk_rect, GoOn);
        m_cursor = RaceTutorialCursor.Instantiate(RaceTutorialCursor.CursorType.Right);
        if (m_cursor != null)
        {
            m_cursor.Transform.SetParent(m_canvas_rect, keepWorldPlacement: false);
            m_cursor.Transform.Position = m_hold_button.Transform.Position;
            m_cursor.Transform.LocalPosition -= new Vector3(RING, 0, 0); // above the button it would cover the ruler's words
        }
        ShowHand(true);
        // Without a balloon nobody would call GoOn, and the race's clock would stay at 0.
        if (m_talk is null)
            GoOn();

        void GoOn()
        {
            RaceUtility.SetRaceTimeScale(1);
            m_talk = null;
            m_update_action = update_WaitHoldForTutorial;
        }
    }

    /// <summary>
    /// Unlike update_WaitHold this asks neither for the network nor for auto play: only a finger on
    /// the button leads on.
    /// </summary>
    private void update_WaitHoldForTutorial()
    {
        if (!IsTouchingHoldButton())
            return;
        m_args.Manager.OrNull()?.RequestLiveTrigger(LiveTrigger.ReadySignal);
        PlayHold();
        ShowLamp(is_blue: false);
        m_result = Result.NONE;
        ShowHand(false);
        Destroy(m_cursor.OrNull()?.GameObject);
        m_talk = RaceTutorialTalk.Instantiate(
            new RaceTutorialTalk.Args
            {
                MessageGroup = ResourceUtility.GetTutorialMessage(MessageType.START_SUGGEST),
                Parent = m_talk_rect,
                NotUseTouchCover = true,
                IsAutoPageScroll = true,
                OnClosed = () => m_talk = null,
            }
        );
        // Takes the place of the ChangeTime from the arguments.
        m_change_time = TUTORIAL_CHANGE_TIME;
        // Counts race time, not real time, so the watch stands still whenever the time scale is 0.
        m_time_watch = new RaceUtility.TimeWatch(is_real_time: false);
        m_update_action = update_WaitStartSignalForTutorial1;
    }

    /// <summary>What is said now; the balloon may have closed by itself since.</summary>
    private void Say(MessageType message)
    {
        if (m_talk != null)
            m_talk.ReplaceMessage(ResourceUtility.GetTutorialMessage(message));
        else
            m_talk = RaceTutorialTalk.Instantiate(
                new RaceTutorialTalk.Args
                {
                    MessageGroup = ResourceUtility.GetTutorialMessage(message),
                    Parent = m_talk_rect,
                    NotUseTouchCover = true,
                    DontAutoClose = true,
                }
            );
    }

    private void update_WaitStartSignalForTutorial1()
    {
        SetRing(Math.Min(m_time_watch.Elapse() / m_change_time, 1));
        // Tested before the time, so letting go in the frame in which the time runs out is still
        // too early. Here even a short tap is explained as a false start.
        if (!IsHolding())
        {
            m_animator.PlayNow("RaceStart_Hold");
            RaceUtility.SetRaceTimeScale(0);
            SetRing(0);
            m_text_guide.Text = "TEXT_ID_UI_HOLD_BUTTON";
            Say(MessageType.START_FLYING);
            ShowHand(true);
            m_update_action = update_WaitStartSignalForTutorialFlying;
        }
        else if (m_time_watch.Elapse() >= m_change_time)
        {
            ShowLamp(is_blue: true);
            RaceUtility.SetRaceTimeScale(0);
            SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_Signal_Sound);
            // The clock has just been stopped, so the time since the signal stays near 0 however
            // long the player reads.
            m_time_watch.Reset();
            Say(MessageType.START_RELEASE);
            m_update_action = update_WaitStartSignalForTutorial2;
        }
    }

    /// <summary>
    /// The new hold must lie within the button itself, while IsHolding allows a quarter more, so a
    /// finger on the rim doesn't flicker between the two steps.
    /// </summary>
    private void update_WaitStartSignalForTutorialFlying()
    {
        if (!IsTouchingHoldButton())
            return;
        Say(MessageType.START_SUGGEST);
        ShowHand(false);
        ShowLamp(is_blue: false);
        // The wait begins again from 0: letting go at 2 seconds costs another full 3.
        m_time_watch.Reset();
        RaceUtility.SetRaceTimeScale(1);
        m_update_action = update_WaitStartSignalForTutorial1;
    }

    /// <summary>The race's clock stands still until the player lets go: every first start is perfect.</summary>
    private void update_WaitStartSignalForTutorial2()
    {
        if (IsHolding())
            return;
        m_talk.OrNull()?.Close();
        m_talk = null;
        // The clock runs again before the judgement, but hardly any time has passed on it, so the
        // result is JUST.
        RaceUtility.SetRaceTimeScale(1);
        m_update_action = update_ReleaseCheck;
        m_result = CheckResult();
        if (m_result == Result.NONE)
            return;
        PlayRelease(with_cue: true);
        m_args.Manager.OrNull()?.StartPreRaceMode(-1);
        // Shows the result without StartOwnMachine, so AdjustRecordTime isn't called on this way.
        PlayResultEffect(with_bad: false);
        m_update_action = update_WaitReleaseAnimation;
    }

    /// <summary>
    /// Comes after the HUD's way out has played. The step is emptied before the talk opens, so the
    /// talk opens once and GoOn can set the next step.
    /// </summary>
    private void update_WaitResultForTutorial()
    {
        if (m_args.FadeTrigger is { IsEnd: false })
            return;
        m_update_action = static () => { };
        RaceUtility.SetRaceTimeScale(0);
        m_talk = OpenTalk(MessageType.START_JUST, m_canvas_rect, GoOn); // the button has gone, and the machine is seen above
        if (m_talk is null)
            GoOn();

        void GoOn()
        {
            RaceUtility.SetRaceTimeScale(1);
            m_talk = null;
            // update_WaitResult left the cover out for tutorials, so it starts here, and
            // update_WaitFade waits for it.
            Cover();
            m_update_action = update_WaitFade;
        }
    }
}
