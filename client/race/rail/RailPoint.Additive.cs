/*
 * Turns the status of a race record into movement on the animator's additive layer, on top of the
 * piece's own motion. ChangeSection hands the status to SetAdditive, which plays a lift at once
 * but only notes a bounce or a roll. Those wait for the ground contact to change: a Can method
 * tells when, and the matching Set method then starts or ends the effect. The animator's
 * StateEntered event keeps m_additive_state, so the Is methods follow the layer and not the
 * requests. Reset drops pending and running effects through ResetAdditive.
 */
using System.Numerics;
using Tavrin.Protocol;

namespace Tavrin.Client.Race;

/// <summary>What a record adds to the plain motion: wheels lift in a curve, the machine bounces on landing or rolls in the air.</summary>
public sealed partial class RailPoint
{
    private const int kAdditiveLayer = 1;
    private const string kIsBounding = "is_bounding",
        kIsLifting = "is_lifting";
    private const float MinWeight = 0.2f;

    private enum Roll
    {
        None,
        Right,
        Left,
    }

    /// <summary>
    /// SetAdditive takes the first entry whose flags are all set, so a pair must stand before its
    /// single flag. With ROLL alone on top, a status with ROLL_ON_LHAND too would give "roll_r".
    /// </summary>
    private static readonly (SectionStatusFlag status, string state)[] s_additive_list =
    [
        (SectionStatusFlag.ROLL | SectionStatusFlag.ROLL_ON_LHAND, "roll_l"),
        (SectionStatusFlag.ROLL, "roll_r"),
        (SectionStatusFlag.LIFT_UP | SectionStatusFlag.LIFT_ON_RIGHT, "lift_r"),
        (SectionStatusFlag.LIFT_UP, "lift_l"),
        (SectionStatusFlag.BOUNCE_UP, "bound"),
    ];

    private bool m_is_must_bound_anime,
        m_is_bound_air,
        m_is_bounding,
        m_is_lifting;
    private Roll m_must_roll_anime;

    /// <summary>What the additive layer plays; it goes back to "None" by itself.</summary>
    private string m_additive_state = "None";
    /// <summary>
    /// OnCreated disables the animator and OnFixedStep advances it by hand, so this moves with the
    /// fixed steps and not with the frames.
    /// </summary>
    private float StateTime => m_additive_animator.GetState(kAdditiveLayer).NormalizedTime;

    private bool Plays(string state) => m_additive_state == state;

    public bool IsLeftRolling() => Plays("roll_l");

    public bool IsRightRolling() => Plays("roll_r");

    public bool IsRolling() => IsLeftRolling() || IsRightRolling();

    public bool IsLifting() => Plays("lift_r") || Plays("lift_l");

    public bool IsBounding() => Plays("bound");

    private void SetBounding(bool on)
    {
        if (m_is_bounding != on)
            m_additive_animator.SetBool(kIsBounding, m_is_bounding = on);
    }

    private void SetLifting(bool on)
    {
        if (m_is_lifting != on)
            m_additive_animator.SetBool(kIsLifting, m_is_lifting = on);
    }

    private void SetAdditive(long status)
    {
        if (RaceUtility.GetSectionStatusForAdditive(status) == 0)
            return;
        string? state = null;
        foreach ((SectionStatusFlag wanted, string name) in s_additive_list)
            if (((SectionStatusFlag)status & wanted) == wanted)
            {
                state = name;
                break;
            }
        if (state is null || Plays(state))
            return;
        if ((status & (long)SectionStatusFlag.LIFT_UP) != 0)
        {
            SetLifting(true);
            Play(state, RandomWeight());
        }
        else if ((status & (long)SectionStatusFlag.BOUNCE_UP) != 0)
        {
            // Only noted here; it stays pending over later pieces until a landing lets
            // SetStartOfBound use it up, or ResetAdditive clears it.
            m_is_must_bound_anime = true;
            SetBounding(false);
        }
        else
            m_must_roll_anime = (status & (long)SectionStatusFlag.ROLL_ON_LHAND) != 0 ? Roll.Left : Roll.Right;
    }

    /// <summary>
    /// From 0.2 to just under 1, so an effect is never invisible: a draw of 0.5 gives 0.6.
    /// </summary>
    private static float RandomWeight() => MinWeight + (1 - MinWeight) * MathUtility.Random.NextSingle();

    private void Play(string state, float weight)
    {
        if (m_additive_animator is not { } animator)
            return;
        animator.SetLayerWeight(kAdditiveLayer, weight);
        animator.Play(state, kAdditiveLayer);
        animator.Advance(0);
    }

    private void ResetAdditive()
    {
        SetBounding(false);
        SetLifting(false);
        m_is_bound_air = false;
        m_is_must_bound_anime = false;
        m_must_roll_anime = Roll.None;
        if (!Plays("None"))
            Play("None", 1);
    }

    // Bounces begin on the ground

    public bool CanStartOfBound(bool is_ground, bool is_ground_old) => m_is_must_bound_anime && is_ground && !is_ground_old;

    public void SetStartOfBound()
    {
        m_is_must_bound_anime = false;
        SetBounding(true);
        Play("bound", RandomWeight());
    }

    /// <summary>
    /// Not a pure question: it also remembers that the machine has left the ground, so it must be
    /// asked on every step of a bounce. Ground alone does not end a bounce, as it begins there; it
    /// takes ground after air, or more than 0.8 of the state played.
    /// </summary>
    public bool CanEndOfBound(bool is_ground)
    {
        if (!m_is_bounding)
            return false;
        if (is_ground && m_is_bound_air || StateTime > 0.8f)
            return true;
        if (!is_ground)
            m_is_bound_air = true;
        return false;
    }

    public void SetEndOfBound()
    {
        SetBounding(false);
        m_is_bound_air = false;
    }

    // Rolls begin in the air

    public bool CanStartOfRoll(bool is_ground, bool is_ground_old) => m_must_roll_anime != Roll.None && !is_ground && is_ground_old;

    /// <summary>
    /// Ask CanStartOfRoll first, for with nothing pending this would play the right roll.
    /// </summary>
    public void SetStartOfRoll()
    {
        Play(m_must_roll_anime == Roll.Left ? "roll_l" : "roll_r", RandomWeight());
        m_must_roll_anime = Roll.None;
    }

    /// <summary>
    /// The first tenth of the state does not count, so ground touched right at the take-off cannot
    /// cut the roll short.
    /// </summary>
    public bool CanEndOfRoll(bool is_ground) => is_ground && IsRolling() && StateTime > 0.1f;

    public void SetEndOfRoll() => Play("None", 1);

    public bool CanIgnoreGravityByBounding(Vector3 pos) => m_is_bound_air && pos.Y < CachedPosition.Y && m_is_bounding;

    public bool CanIgnoreGravityByLifting(Vector3 pos) => IsLifting() && pos.Y < CachedPosition.Y;
}
