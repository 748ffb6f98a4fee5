using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>
/// A screen of the menu. It locks input, waits for what it needs, shows itself and unlocks; whatever fails on the way, the player reads
/// why and gets out. A new screen is one XML file and a class that says what it needs and how it looks:
/// <code>
/// [SceneBehaviour]
/// public sealed class MenuExampleTop : MenuScreen
/// {
///     [SceneData] private Label m_text_count = null!;
///     private MenuExampleManager m_manager = null!;
///
///     public static SceneRequest? ChangeScene(MenuExampleManager? manager) =>
///         SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.ExampleTop, manager);
///
///     protected override void Gather(Needs needs, object?[] arg)
///     {
///         m_manager = arg.FirstOrDefault() as MenuExampleManager ?? new MenuExampleManager();
///         needs.Table(UserDataHolder.ItemListConsumeItem);
///         needs.Answer(m_manager.RequestList);
///         needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Shop) { flag_esc_home = true });
///     }
///
///     protected override void Setup() => m_text_count.Text = m_manager.Count.ToString();
/// }
/// </code>
/// </summary>
public abstract class MenuScreen : Component
{
    private const long SHORTEST_PAUSE = 10; // seconds
    private const float BACK_KEY_HEIGHT = 144,
        LONGEST_TO_FRONT = 5; // seconds; dialogs close in less than one

    [SceneData]
    private protected GameObject m_obj_base = null!;

    [SceneData]
    private protected Animator? m_animator;
    private protected SceneObject m_scene_object = null!;
    private protected Footer? m_footer;

    /// <summary>How it comes in.</summary>
    protected virtual string StateIn => SceneAnimator.SCREEN_IN;

    /// <summary>The common picture stands behind it.</summary>
    protected virtual bool HasBackGround => true;

    /// <summary>It calls <see cref="Show"/> itself, later than its set-up.</summary>
    protected virtual bool ShowsItself => false;

    /// <summary>Leads the player out when the screen has nothing to show. Without an own way, which false means, he comes to the screen
    /// below it, or home.</summary>
    protected virtual bool TakeWayBack() => false;

    /// <summary>Reads the arguments and asks for everything that the screen shows.</summary>
    protected abstract void Gather(Needs needs, object?[] arg);

    /// <summary>Everything is there, and the screen has just been shown.</summary>
    protected abstract void Setup();

    /// <summary>The clock has struck while the screen stood: a new day may have begun, and offers, bonuses and events have come or gone. Called
    /// once nothing lies over the screen, and after the marks of the bar have been read.</summary>
    protected virtual void OnNewHour() { }

    /// <summary>The player looks at this screen, with nothing over it.</summary>
    private protected virtual bool IsAtRest =>
        m_obj_base.ActiveSelf
        && SceneStock.IsActiveScene(m_scene_object.SceneID)
        && !SceneStock.IsLoadingScene
        && !SceneStock.IsClosingScene
        && DialogRoot.GetInstance is { Transform.ChildCount: 0 };

    [CalledOnSceneInitializeEnd]
    private protected void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_obj_base.SetActive(false);
        StartRoutine(Open(arg));
    }

    private IEnumerator Open(object?[] arg)
    {
        long next_hour = TimeUtility.GetNextHour();
        using (new TouchCoverScope(m_scene_object.SceneID))
        {
            if (HasBackGround)
                m_scene_object.AddSceneWithTag(SceneID.BackGround);
            var needs = new Needs(m_scene_object, TakeWayBack);
            bool is_asked = Guard.Run(() => Gather(needs, arg), GetType().Name);
            yield return null; // only then it is known what lies below this one
            if (!is_asked)
            {
                WayOut.Take(m_scene_object);
                yield break;
            }
            yield return needs.Wait();
            if (needs.HasFailed)
                yield break;
            m_footer = Footer.GetFacade();
            yield return null; // the bar's new keys take their places first
        }
        if (ShowsItself)
            StandingPicture.Instance?.WaitFor(m_obj_base);
        else
            Show();
        Setup();
        CoroutineHelper.StartStaticCoroutine(FollowClock(next_hour)); // a screen may be hidden for a while
    }

    /// <summary>A computer that has just woken up may have no line yet: it looks again soon, and then more seldom. Each
    /// hour begins anew. Who plays on meanwhile hears of it by what he does.</summary>
    private IEnumerator FollowClock(long next_hour)
    {
        long pause = 0,
            asked_in = 0;
        bool has_line = false;
        while (!IsDestroyed)
        {
            if (
                TimeUtility.GetNowUnixTime() >= next_hour
                && IsAtRest
                && !m_scene_object.IsLeaving
                && !HTTPQueue.IsServerResponse // an answer may lead elsewhere
                && TouchCover.Instance is { IsSceneSetUpLocked: false }
                && !MenuTutorialManager.CheckBeginner()
            )
            {
                next_hour = TimeUtility.GetNextHour();
                HTTPQueue.AskUnbidden(has_line ? () => Guard.Run(OnNewHour, "new hour") : AskForMarks, LookAgain);
                has_line = false;
            }
            yield return null;
        }

        // Nobody waits for them. What a screen asks for locks it, and a line that hangs would do so for long.
        void AskForMarks() =>
            Footer
                .BadgeManager.GetInstance()
                .RequestBadgeList(
                    m_scene_object,
                    rule_id_list: null,
                    _ => (has_line, next_hour) = (true, TimeUtility.GetNowUnixTime()),
                    is_awaited: false
                );

        void LookAgain()
        {
            long hour = TimeUtility.GetNextHour();
            pause = hour == asked_in ? pause * 2 : SHORTEST_PAUSE;
            asked_in = hour;
            (has_line, next_hour) = (false, TimeUtility.GetNowUnixTime() + pause);
        }
    }

    private protected virtual void Show()
    {
        if (m_obj_base.ActiveSelf)
            return;
        m_obj_base.SetActive(true);
        m_animator.OrNull()?.Play(StateIn, normalizedTime: StandingPicture.BeginningOf(StateIn));
        App.Current.Interface.LayoutNow();
    }

    /// <summary>For a screen that usually has only the tabs below it.</summary>
    private protected void MakeRoomForBackKey() => m_obj_base.RectTransform!.OffsetMin = new Vector2(0, BACK_KEY_HEIGHT);

    /// <summary>Keeps input locked while the standing screen shows something by itself. The lock ends with the screen.</summary>
    private protected void Lock(bool is_locked)
    {
        if (is_locked)
            TouchCover.Instance.OrNull()?.ActivateSceneSetUpCover(m_scene_object.SceneID, is_awaited: false);
        else
            TouchCover.Instance.OrNull()?.DeactivateSceneSetUpCover(m_scene_object.SceneID);
    }

    /// <summary>What is opened over a closing dialog would go with it.</summary>
    private protected void WhenInFront(Action then)
    {
        Fetch(needs => needs.Then(Wait()), then);

        IEnumerator Wait()
        {
            double latest = App.Current.Clock.UnscaledTime + LONGEST_TO_FRONT;
            do yield return null;
            while (SceneStock.GetActiveSceneObject() != m_scene_object && App.Current.Clock.UnscaledTime < latest);
        }
    }

    /// <summary>Asks for more while the screen stands, with input locked. After a failure the screen stays as it is, if nothing else is
    /// said.</summary>
    private protected void Fetch(Action<Needs> gather, Action on_ready, Action? on_failed = null)
    {
        StartRoutine(Wait());

        IEnumerator Wait()
        {
            var needs = new Needs(null);
            using (new TouchCoverScope(m_scene_object.SceneID))
            {
                gather(needs);
                yield return needs.Wait();
            }
            if (!needs.HasFailed)
                on_ready();
            else
                on_failed?.Invoke();
        }
    }

    /// <summary>After a refusal: another device may have used up what is offered here. Where only the line was bad, no table is out of date,
    /// and all stays as it is.</summary>
    /// <param name="ask">For what else may have changed.</param>
    private protected void SeeWhatIsLeft(List<UserDataBase> tables, Action on_seen, Action<Needs>? ask = null)
    {
        if (!IsDestroyed && tables.Exists(static table => table.NeedsSynchronize()))
            Fetch(
                needs =>
                {
                    ask?.Invoke(needs);
                    needs.Table(tables);
                },
                on_seen
            );
    }

    /// <summary>Nothing can be tapped until the dialog has opened. Dispose it if no dialog comes.</summary>
    internal static IDisposable LockWhileOpening(SelectDialog.Arg dialog)
    {
        IDisposable cover = LockFront();
        dialog.OnOpened.AddListener(cover.Dispose);
        return cover;
    }

    /// <summary>Locks input on whatever screen stands in front, until it is disposed.</summary>
    internal static IDisposable LockFront() => new TouchCoverScope();

    /// <summary>The same for a part of a screen that takes longer than the screen, whose own lock ends with its set-up.</summary>
    internal static IDisposable LockForPart() => new TouchCoverScope(SceneID.Resident);

    /// <summary>The same while an error is told, which lifts all other locks.</summary>
    internal static IDisposable LockForError() => new TouchCoverScope(SceneID.Resident, enable_protection: true);

    /// <summary>Nobody can touch anything for a while; then it goes on, also when the screen has gone.</summary>
    internal static void WaitLocked(SceneID screen, int milliseconds, Action go_on)
    {
        var cover = new TouchCoverScope(screen);
        MenuUtility.WaitMilliSecond(milliseconds, () =>
        {
            cover.Dispose();
            go_on();
        });
    }
}
