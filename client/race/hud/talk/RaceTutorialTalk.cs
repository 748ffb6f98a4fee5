/*
 * Runs a talk as a small state machine: OnUpdate calls whatever step m_update_action holds. Setup
 * starts the first message and the opening animation, then update_WaitOpen hands over to
 * update_Normal or to the pair of auto-scroll steps. When a message has ended, NextMessage shows
 * the next one, and after the last it calls Close or, with DontAutoClose, idles. Close leads to
 * update_WaitClose, which calls OnClosed and destroys the object.
 */
namespace Tavrin.Client.Race;

/// <summary>Somebody explains: typed pages beside a picture. It closes by itself when all has been said.</summary>
public sealed class RaceTutorialTalk : Component
{
    public const string ASSET_PATH = "Race/RaceHUD/RaceTutorial/RaceTutorial_Talk";
    private const float WAIT_TIME = 3,
        MESSAGE_SPEED = 20;

    public sealed class Args
    {
        /// <summary>Comes before the group.</summary>
        public TutorialMessage? Message;
        public TutorialMessageGroup? MessageGroup;
        public Action? OnClosed;
        public Transform? Parent;

        /// <summary>Stays after the last message until its owner closes it.</summary>
        public bool DontAutoClose;

        /// <summary>Taps go to what lies below; pages turn only by themselves.</summary>
        public bool NotUseTouchCover;
        public bool IsAutoPageScroll;
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private AdventurePlayer m_player = null!;

    [SceneData]
    private GameObject m_tap_icon = null!;

    [SceneData]
    private UIImageContainer m_image_container = null!;

    private List<TutorialMessage> m_message_list = [];
    private short m_index;
    private Action? m_on_closed;
    private bool m_dont_auto_close,
        m_is_closing;
    private PartialTouchCover? m_touch_cover;
    private RaceUtility.TimeWatch? m_time_watch;
    private Action m_update_action = static () => { };

    /// <summary>None when there is nothing to say.</summary>
    public static RaceTutorialTalk? Instantiate(Args? args)
    {
        // A single message hides the group even when it has no lines: the result is then null and
        // no talk is made.
        List<TutorialMessage>? messages = args?.Message is { } one
            ? one.MessageList.Count > 0
                ? [one]
                : null
            : args?.MessageGroup?.MessageList;
        if (messages is not { Count: > 0 } || Widget.Make<RaceTutorialTalk>(ASSET_PATH, args!.Parent) is not { } talk)
            return null;
        talk.Setup(args, messages);
        return talk;
    }

    private void Setup(Args args, List<TutorialMessage> messages)
    {
        m_player.MessageSpeed = MESSAGE_SPEED;
        m_message_list = messages;
        m_on_closed = args.OnClosed;
        m_dont_auto_close = args.DontAutoClose;
        // Typing starts under the opening animation; the steps that look for the end of a message
        // run only once that animation has ended.
        ShowMessage(0);
        if (!args.NotUseTouchCover)
            m_touch_cover = PartialTouchCover.Instantiate(new PartialTouchCover.ArgsForFullScreen { OnClick = m_player.Advance });
        if (args.IsAutoPageScroll)
            m_time_watch = new RaceUtility.TimeWatch(is_real_time: false);
        m_animator.IsUnscaled = true; // talks go on while the race stands still
        m_animator.PlayNow("RaceTutorial_Talk_In");
        m_tap_icon.SetActive(false);
        m_update_action = update_WaitOpen;
    }

    /// <summary>
    /// False for an index past the last message and for a message without lines; m_index then keeps
    /// its value, and NextMessage takes either case as the end of the talk.
    /// </summary>
    private bool ShowMessage(int index)
    {
        if (index >= m_message_list.Count || m_message_list[index].MessageList.Count == 0)
            return false;
        TutorialMessage message = m_message_list[index];
        m_index = (short)index;
        if (message.IllustIndex < 0)
            m_image_container.Hide();
        else
            m_image_container.Show(message.IllustIndex);
        m_player.Begin(AdventureScenario.Parse(message.MessageList));
        return true;
    }

    public void ReplaceMessage(TutorialMessage? message)
    {
        if (message is { MessageList.Count: > 0 })
            ReplaceMessage(new TutorialMessageGroup { MessageList = [message] });
    }

    /// <summary>Says something else, from the beginning.</summary>
    public void ReplaceMessage(TutorialMessageGroup? group)
    {
        if (group is not { MessageList.Count: > 0 })
            return;
        m_message_list = group.MessageList;
        ShowMessage(0);
        // Delegates compare by target and method, so this asks whether the old page was waiting
        // out its time. Going back to update_AutoPageScroll starts the wait anew once the new page
        // is typed, instead of advancing it when the old wait runs out.
        if (m_update_action != update_AutoPageScrollWait)
            return;
        m_time_watch!.Reset();
        m_update_action = update_AutoPageScroll;
    }

    /// <summary>Shows all of a page that is still being typed; false when it stands there already.</summary>
    public bool ReadOn()
    {
        if (m_is_closing || m_player.NeedsAdvance || m_player.IsEnd)
            return false;
        m_player.Skip();
        return true;
    }

    /// <summary>
    /// Works from the opening and idle steps too, since it sets the next step itself. A second call
    /// returns early and doesn't restart the out animation.
    /// </summary>
    public void Close()
    {
        if (m_is_closing)
            return;
        m_is_closing = true;
        m_animator.PlayNow("RaceTutorial_Talk_Out");
        m_update_action = update_WaitClose;
    }

    protected override void OnUpdate() => m_update_action();

    private void update_WaitOpen()
    {
        // The watch exists only with IsAutoPageScroll, so it also chooses the step here; the
        // auto-scroll steps can therefore use it without a null check.
        if (m_animator.HasEnded())
            m_update_action = m_time_watch is null ? update_Normal : update_AutoPageScroll;
    }

    private void update_Normal()
    {
        // The back key turns a page as it does in every other talk.
        if (m_touch_cover != null && App.Current.Input.IsBackReleased && !DialogRoot.IsBelowMessage)
        {
            ButtonExEscManager.NotifyExecuteESC();
            m_player.Advance();
        }
        if (m_player.IsEnd)
            NextMessage();
        // Set after NextMessage, which may have called Close in this same update: the icon then
        // goes dark, and update_WaitClose doesn't touch it again.
        m_tap_icon.SetActive(!m_is_closing && m_player.NeedsAdvance && !m_player.IsEnd);
    }

    private void update_AutoPageScroll()
    {
        if (m_player.IsEnd)
            NextMessage();
        else if (m_player.NeedsAdvance)
        {
            m_time_watch!.Reset();
            m_update_action = update_AutoPageScrollWait;
        }
    }

    private void update_AutoPageScrollWait()
    {
        if (m_time_watch!.IsWithin(WAIT_TIME))
            return;
        m_player.Advance();
        m_update_action = update_AutoPageScroll;
    }

    private void NextMessage()
    {
        if (ShowMessage(m_index + 1))
            return;
        if (m_dont_auto_close)
            m_update_action = static () => { };
        else
            Close();
    }

    private void update_WaitClose()
    {
        if (!m_animator.HasEnded())
            return;
        // Emptied before the callback, so that a further update can't report the closing twice.
        // The callback comes before Destroy and still finds the talk.
        m_update_action = static () => { };
        m_on_closed?.Invoke();
        Destroy(GameObject);
    }

    /// <summary>
    /// The cover has a GameObject of its own and is absent with NotUseTouchCover.
    /// </summary>
    protected override void OnDestroyed() => Destroy(m_touch_cover.OrNull()?.GameObject);
}
