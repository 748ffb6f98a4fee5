/*
 * Plays an animator state as a step of a chain. Start puts the object and animator on, begins the
 * state and starts Watch, which looks once a frame whether the wanted number of plays is over and
 * then reports the end. Skip jumps to the final pose and stops the watch without a report.
 */
using System.Collections;

namespace Tavrin.Client.Ui;

/// <summary>Plays a state of an animator, once or several times.</summary>
public sealed class ChainAnimator : Chain
{
    private const float TO_THE_END = 10000;
    private Animator? animator;
    private string stateName;
    private int maxPlayCount = 1,
        loopCount;
    /// <summary>
    /// True from the beginning, so that a skip before the first start, or after the end, leaves the
    /// animator alone.
    /// </summary>
    private bool endFlg = true,
        notUpdateOnSkipFlg;
    private Routine? m_routine;

    public ChainAnimator(Animator? animator = null, string state_name = "") => (this.animator, stateName) = (animator, state_name);

    public ChainAnimator SetAnimator(Animator? value)
    {
        animator = value;
        return this;
    }

    /// <summary>Empty: the state that the animator is in.</summary>
    public ChainAnimator SetStateName(string value)
    {
        stateName = value;
        return this;
    }

    /// <summary>Below 0 it plays until it is skipped.</summary>
    public ChainAnimator SetMaxPlayCount(int value)
    {
        maxPlayCount = value;
        return this;
    }

    /// <summary>A skip leaves the pose as it is.</summary>
    public ChainAnimator SetNotUpdateOnSkip(bool value)
    {
        notUpdateOnSkipFlg = value;
        return this;
    }

    public override void Start()
    {
        // A missing or destroyed animator must not hold up the chain: the step ends at once.
        if (!animator.IsAlive())
        {
            InvokeEndCallback();
            return;
        }
        endFlg = false;
        loopCount = 0;
        animator.GameObject.SetActive(true);
        animator.Enabled = true;
        Play();
        // The watch of an earlier start is stopped first, or two would report for one step.
        CoroutineHelper.StopStaticCoroutine(m_routine);
        m_routine = CoroutineHelper.StartStaticCoroutine(Watch());
    }

    public void Play()
    {
        if (!animator.IsAlive())
            return;
        if (stateName.Length == 0)
            animator.Play(animator.GetState().FullPathHash, 0);
        else
            animator.Play(stateName, 0);
        animator.Advance(0);
    }

    private IEnumerator Watch()
    {
        yield return null;
        while (!HasEnded())
            yield return null;
        endFlg = true;
        // Cleared before the report, since the callback may start this step again and store a new
        // routine.
        m_routine = null;
        InvokeEndCallback();
    }

    private bool HasEnded()
    {
        if (!animator.IsAlive())
            return true;
        AnimatorStateInfo state = animator.GetState();
        // A looping state isn't restarted; its normalized time counts the passes, so with a
        // maximum of 2 it ends beyond 2.
        if (state.IsLooping)
            return maxPlayCount >= 0 && state.NormalizedTime > maxPlayCount;
        if (state.NormalizedTime <= 1)
            return false;
        // One more pass is over. With a maximum of 3 the state is played again twice and ends
        // after the third pass; a maximum of 0 still lets one pass finish.
        loopCount++;
        if (maxPlayCount >= 0 && loopCount >= maxPlayCount)
            return true;
        Play();
        return false;
    }

    public override void Skip()
    {
        if (endFlg)
            return;
        endFlg = true;
        if (animator.IsAlive() && animator.GameObject.ActiveInHierarchy && !notUpdateOnSkipFlg)
            animator.Advance(TO_THE_END);
        CoroutineHelper.StopStaticCoroutine(m_routine);
        m_routine = null;
    }
}
