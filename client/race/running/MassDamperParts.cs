/*
 * Drives the animators of a machine's dampers from its contact with the ground. The controller
 * compares the grounding of this update with the one kept from the last, and plays an impact on
 * touchdown or a fall once the machine is airborne and sinking. The order goes to the whole list,
 * and each damper crossfades its own animator and remembers the state it was sent to.
 */
namespace Tavrin.Client.Race;

/// <summary>A weight that trembles while the motor runs, lifts in a fall and hits down on landing.</summary>
public sealed class MassDamperParts : Component
{
    public enum AnimState
    {
        none,
        idle,
        fall,
        impact,
    }

    /// <summary>
    /// The enum names double as the animator's state names. The values run from 0 without gaps, so
    /// a state's number is its index here, such as 3 for impact.
    /// </summary>
    private static readonly string[] s_names = Enum.GetNames<AnimState>();
    private Animator? m_animator;
    private AnimState m_current_state;

    private Animator? Controller => m_animator ??= GetComponent<Animator>();

    public void Idling() => changeAnimation(AnimState.idle);

    public void Stop() => changeAnimation(AnimState.none);

    public void Fall() => changeAnimation(AnimState.fall);

    public void Impact() => changeAnimation(AnimState.impact);

    /// <summary>An impact plays out before the next fall.</summary>
    public bool IsChangeableToFallState() =>
        Controller is { } animator
        && (
            m_current_state == AnimState.idle
            || m_current_state == AnimState.impact && animator.GetState().IsName(s_names[(int)AnimState.idle])
        );

    private void changeAnimation(AnimState state)
    {
        if (Controller is not { } animator)
            return;
        animator.CrossFade(s_names[(int)state], 0.5f, 0);
        animator.Advance(0);
        // Can still say impact when the animator is already back in idle, which is why the fall
        // check asks the animator as well.
        m_current_state = state;
    }
}

/// <summary>All dampers of a machine, moved by what the ground does to it.</summary>
public sealed class MassDamperController(MassDamperParts[] massdamper_list)
{
    private bool m_is_grounding;

    public void On()
    {
        foreach (MassDamperParts damper in massdamper_list)
            damper.Idling();
    }

    public void Stop()
    {
        foreach (MassDamperParts damper in massdamper_list)
            damper.Stop();
    }

    public void Update(bool is_grounding, float vertical_speed)
    {
        if (is_grounding && !m_is_grounding)
            foreach (MassDamperParts damper in massdamper_list)
                damper.Impact();
        // Needs two airborne updates in a row, so the update of take-off starts no fall. The first
        // damper answers for the whole list.
        if (!is_grounding && !m_is_grounding && vertical_speed < 0 && massdamper_list[0].IsChangeableToFallState())
            foreach (MassDamperParts damper in massdamper_list)
                damper.Fall();
        m_is_grounding = is_grounding;
    }
}
