/*
 * Gives the battles' screens their shared helpers. UserDataSynchronizedWait refreshes user data
 * before a callback, and AddOnErrorListenerToHttp takes over the errors that end a battle early.
 * The remaining methods build chain steps for taps, fades, animations and sounds. Such a step can
 * end in two ways, by itself or by being skipped, and both must leave the same state behind, with
 * no listener or cover remaining.
 */
using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>What the battles' screens and dialogs share: a wait, steps for their presentations, and what happens when a season closes
/// meanwhile.</summary>
public static class MenuPvpUtility
{
    private const float AT_ONCE = 0.01f;

    /// <summary>Refreshes a table if it needs it and calls back when it stands, or when the refresh has failed.</summary>
    public static void UserDataSynchronizedWait(UserDataBase table, Action end)
    {
        CoroutineHelper.StartStaticCoroutine(Wait());

        IEnumerator Wait()
        {
            // A refresh that is already running is joined, not started again.
            if (table.NeedsSynchronize() && !table.IsSynchronizing())
                table.Synchronize();
            // Waits a frame at a time. A table that is up to date skips the loop, and the callback
            // comes without waiting a frame here.
            while (table.IsSynchronizing())
                yield return null;
            end.SafeInvoke();
        }
    }

    /// <summary>Who can't go on here is told so and led on; nobody else hears of the call. While a season is being counted nobody can race,
    /// and what was drawn here may be raced already, on another device.</summary>
    /// <param name="season_over">What is told when the season has ended meanwhile.</param>
    public static void AddOnErrorListenerToHttp(HTTPConnection? connection, string season_over = "TEXT_ID_PVP_TOTALLING_IN_PLAY") =>
        connection?.OnInterruptError.AddListener(failed =>
        {
            // Codes not named here are left alone, so the caller's own handling of errors goes on.
            switch (failed.Result)
            {
                case ErrorCode.GAME_PVP_BATTLE_NOT_OPEN:
                    LeadOn(failed, season_over, static () => PitBoxScene.ChangeScene());
                    break;
                case ErrorCode.GAME_PVP_BATTLE_NOT_FOUND_COURSE:
                case ErrorCode.GAME_PVP_BATTLE_NOT_FOUND_RIVAL:
                case ErrorCode.GAME_PVP_BATTLE_NOT_SELECT_COURSE:
                case ErrorCode.GAME_PVP_BATTLE_NOT_SELECT_RIVAL:
                    LeadOn(failed, "TEXT_ID_UI_PVP_ELSEWHERE", static () =>
                        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp)
                    );
                    break;
            }
        });

    /// <summary>
    /// Both lists of listeners are emptied, so the caller's callback doesn't run beside the
    /// message. Code that waits for that callback must therefore not count on it after these
    /// errors; on_told leads to another scene instead.
    /// </summary>
    private static void LeadOn(HTTPConnection failed, string text, Action on_told)
    {
        failed.ForceSuccess();
        failed.OnSuccess.RemoveAllListeners();
        failed.OnError.RemoveAllListeners();
        MenuUtility.InstantiateMessageBoxOk(text, on_told);
    }

    /// <summary>A touch ends it.</summary>
    public static Chain TouchSkip(Chain chain) => new ChainClipping().Add(chain).Add(CreateChainOnTouch());

    public static Chain CreateChainOnTouch()
    {
        var step = new ChainWork();
        PartialTouchCover? cover = null;
        // The cover is made when the step starts, not when the chain is built, so it doesn't catch
        // touches meant for earlier steps.
        step.onStart = () => cover = PartialTouchCover.Instantiate(new PartialTouchCover.ArgsForFullScreen { OnClick = GoOn });
        step.onUpdate = () =>
        {
            // The back key works like a touch, but not while a message lies above, since the key
            // then belongs to that message.
            if (!App.Current.Input.IsBackReleased || DialogRoot.IsBelowMessage)
                return;
            ButtonExEscManager.NotifyExecuteESC();
            SoundStock.OnTapped(App.Current.Clock.FrameNumber);
            GoOn();
        };
        // A skipped step doesn't pass through GoOn, so the cover has to be removed here as well.
        step.onSkip = Remove;
        return step;

        void GoOn()
        {
            Remove();
            step.Finish();
        }

        void Remove()
        {
            // The field is emptied afterwards, so a second call finds nothing to destroy.
            EngineObject.Destroy(cover.OrNull()?.GameObject);
            cover = null;
        }
    }

    public static Chain CreateChainButtonClick(Ui.ButtonEx? button)
    {
        var step = new ChainWork();
        step.onStart = () => button.OrNull()?.Clicked.AddListener(Click);
        step.onSkip = () => button.OrNull()?.Clicked.RemoveListener(Click);
        return step;

        void Click()
        {
            // Removed at the first click, so that later clicks can't finish the step again.
            button.OrNull()?.Clicked.RemoveListener(Click);
            step.Finish();
        }
    }

    public static Chain CreateChainCanvasGroupFade(CanvasGroup? group, float duration, float end_alpha)
    {
        var step = new ChainWork();
        float from = 0;
        double begun = 0;
        step.onStart = () =>
        {
            if (!group.IsAlive())
                step.Finish();
            else
            {
                // Read at the start of the step, because earlier steps may have changed the alpha
                // since the chain was built.
                from = group.Alpha;
                begun = App.Current.Clock.UnscaledTime;
            }
        };
        step.onUpdate = () =>
        {
            float passed = (float)(App.Current.Clock.UnscaledTime - begun);
            // A duration under AT_ONCE ends in the first update, which also keeps a duration of 0
            // out of the division below.
            bool is_over = duration < AT_ONCE || passed >= duration;
            // From 1 to 0 in 0.5 seconds, the alpha is 0.6 after 0.2 seconds. The last update sets
            // end_alpha itself, so the fade can't overshoot.
            if (group.IsAlive())
                group.Alpha = is_over ? end_alpha : float.Lerp(from, end_alpha, passed / duration);
            if (!group.IsAlive() || is_over)
                step.Finish();
        };
        // A skipped fade still ends at its final alpha.
        step.onSkip = () =>
        {
            if (group.IsAlive())
                group.Alpha = end_alpha;
        };
        return step;
    }

    /// <summary>Plays a state; a touch before the given time jumps there.</summary>
    public static Chain CreateChainAnimatorForwardOnTouch(Animator? animator, string state, float skip_sec)
    {
        double begun = 0;
        ChainSet touch = new ChainSequence()
            .Add(new ChainAction(() => begun = App.Current.Clock.Time))
            .Add(CreateChainOnTouch())
            .Add(
                new ChainAction(
                    (bool is_skipped) =>
                    {
                        // With skip_sec 2 and a touch after 0.5 seconds, the animator is advanced
                        // by 1.5. If the wait of skip_sec runs out first, this step is skipped and
                        // nothing is advanced.
                        float left = skip_sec - (float)(App.Current.Clock.Time - begun);
                        if (!is_skipped && left > 0 && animator.IsAlive())
                            animator.Advance(left);
                    }
                )
            );
        // The animation runs beside the touch, which is clipped by the wait, so the cover doesn't
        // stay for the rest of a longer animation.
        return new ChainParallel()
            .Add(new ChainAnimator(animator, state))
            .Add(new ChainClipping().Add(touch).Add(new ChainWaitSecond(skip_sec)));
    }

    // Skipped steps are silent.
    public static Chain CreateChainPlaySE(int seid) =>
        new ChainAction(
            (bool is_skipped) =>
            {
                if (!is_skipped)
                    SoundUtility.PlayMenuSE(seid);
            }
        );

    public static Chain CreateChainPlayJingle(int jingleid) =>
        new ChainAction(
            (bool is_skipped) =>
            {
                if (!is_skipped)
                    SoundUtility.PlayJingle(jingleid);
            }
        );
}
