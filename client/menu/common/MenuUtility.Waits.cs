/*
 * Offers the waits of the class Waits to menu code under MenuUtility, handing every argument on
 * unchanged and keeping no state here. Timing, and what a null animator or object leads to, are
 * therefore decided in Waits alone.
 */
using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>Helpers of all menu screens.</summary>
public static partial class MenuUtility
{
    public static Routine? WaitCount(int frames, Action? callback) => Waits.WaitCount(frames, callback);

    public static Routine? WaitMilliSecond(int milliseconds, Action? callback) => Waits.WaitMilliSecond(milliseconds, callback);

    /// <summary>
    /// Both flags are passed on explicitly, so the defaults written here apply to callers, whatever
    /// defaults Waits declares.
    /// </summary>
    public static Routine? WaitAnimation(
        Animator? animator,
        string name,
        int layer_index,
        Action? on_finished,
        bool flag_start = false,
        bool flag_wait_start = true
    ) => Waits.WaitAnimation(animator, name, layer_index, on_finished, flag_start, flag_wait_start);

    public static Routine? WaitAnimation(
        Animator? animator,
        int name_hash,
        int layer_index,
        Action? on_finished,
        bool flag_start = false,
        bool flag_wait_start = true
    ) => Waits.WaitAnimation(animator, name_hash, layer_index, on_finished, flag_start, flag_wait_start);

    /// <summary>
    /// Gives an enumerator rather than a Routine: the calling coroutine has to run it or yield it.
    /// </summary>
    public static IEnumerator Until(Action<Action> begin) => Waits.Until(begin);

    public static IEnumerator PlayToEnd(Animator? animator, string name) => Waits.PlayToEnd(animator, name);

    public static Routine? WaitActiveObject(GameObject? game_obj, Action? on_finished, bool flag_start = false, int wait_count = 1) =>
        Waits.WaitActiveObject(game_obj, on_finished, flag_start, wait_count);

    public static Routine? WaitLayoutForRebuild(GameObject? target, int frames) => Waits.WaitLayoutForRebuild(target, frames);
}
