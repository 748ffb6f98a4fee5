using System.Collections;

namespace Tavrin.Client.Core;

/// <summary>Calls back later; goes on when the caller's screen has gone.</summary>
public static class Waits
{
    /// <summary>Calls back after some frames; at once for less than one. Goes on when the caller's screen has gone.</summary>
    public static Routine? WaitCount(int frames, Action? callback)
    {
        if (callback is null)
            return null;
        if (frames < 1)
        {
            callback();
            return null;
        }
        return CoroutineHelper.StartStaticCoroutine(Wait());

        IEnumerator Wait()
        {
            for (int i = 0; i < frames; i++)
                yield return null;
            callback.SafeInvoke();
        }
    }

    /// <summary>Real time; at once for less than one millisecond.</summary>
    public static Routine? WaitMilliSecond(int milliseconds, Action? callback)
    {
        if (callback is null)
            return null;
        if (milliseconds < 1)
        {
            callback();
            return null;
        }
        return CoroutineHelper.StartStaticCoroutine(Wait());

        IEnumerator Wait()
        {
            double start = App.Current.Clock.RealTime;
            while ((int)((App.Current.Clock.RealTime - start) * 1000) <= milliseconds)
                yield return null;
            callback.SafeInvoke();
        }
    }

    public static Routine? WaitAnimation(
        Animator? animator,
        string name,
        int layer_index,
        Action? on_finished,
        bool flag_start = false,
        bool flag_wait_start = true
    ) => WaitAnimation(animator, Animator.Hash(name), layer_index, on_finished, flag_start, flag_wait_start);

    /// <summary>Calls back when the state has played to its end, or when its animator is gone or hidden: no screen waits for
    /// ever.</summary>
    public static Routine? WaitAnimation(
        Animator? animator,
        int name_hash,
        int layer_index,
        Action? on_finished,
        bool flag_start = false,
        bool flag_wait_start = true
    )
    {
        if (flag_start && animator.IsAlive())
            animator.Play(name_hash, layer_index);
        return CoroutineHelper.StartStaticCoroutine(Wait());

        IEnumerator Wait()
        {
            if (on_finished is null)
                yield break;
            while (flag_wait_start && CanPlay() && !IsState())
                yield return null;
            while (CanPlay() && IsState() && animator!.GetState(layer_index).NormalizedTime < 1)
                yield return null;
            on_finished.SafeInvoke();
        }

        bool CanPlay() => animator.IsAlive() && animator.IsActiveAndEnabled;
        bool IsState() => animator!.GetState(layer_index).NameHash == name_hash;
    }

    /// <summary>For routines: goes on when <paramref name="begin"/> has called what it is given.</summary>
    public static IEnumerator Until(Action<Action> begin)
    {
        bool is_done = false;
        begin(() => is_done = true);
        while (!is_done)
            yield return null;
    }

    /// <summary>For routines: plays a state and goes on at its end.</summary>
    public static IEnumerator PlayToEnd(Animator? animator, string name) =>
        Until(done => WaitAnimation(animator, name, layer_index: 0, done, flag_start: true));

    /// <summary>Calls back when the object is shown, or after some frames; 0 waits without end.</summary>
    public static Routine? WaitActiveObject(GameObject? game_obj, Action? on_finished, bool flag_start = false, int wait_count = 1)
    {
        if (!game_obj.IsAlive())
            return null;
        if (game_obj.ActiveInHierarchy)
        {
            on_finished.SafeInvoke();
            return null;
        }
        if (flag_start)
            game_obj.SetActive(true);
        return CoroutineHelper.StartStaticCoroutine(Wait());

        IEnumerator Wait()
        {
            for (int i = 0; game_obj != null && !game_obj.ActiveInHierarchy && (wait_count < 1 || i < wait_count); i++)
                yield return null;
            if (game_obj != null)
                on_finished.SafeInvoke();
        }
    }

    /// <summary>Has an element laid out again some frames later, when its content stands.</summary>
    public static Routine? WaitLayoutForRebuild(GameObject? target, int frames)
    {
        if (target == null)
            return null;
        return WaitCount(Math.Max(1, frames), () =>
        {
            if (target.OrNull()?.RectTransform is { } node)
                App.Current.Interface.MarkForLayout(node);
        });
    }
}
