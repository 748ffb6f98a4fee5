/*
 * Runs the skill banner of a plate as a small state machine: m_awakening_action holds the current
 * step, and OnUpdate calls it. The idle step takes the next rank from the controller's queue, the
 * next waits for the way in, the last for the way out, and then the plate is idle again. While the
 * banner comes in, its progress is stored in the controller under the lane. When the racer changes
 * plates, ApplyRankData hands that state to the new plate, which goes on from there and resets the
 * old one.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The banner of a skill that wakes up. It follows its racer from plate to plate.</summary>
public sealed partial class RaceInOrderPlate
{
    private const string In = "RaceInRace_Awakening_In";

    [SceneData]
    private Animator m_awakening_animator = null!;

    [SceneData]
    private UIImageContainer m_awakening_plate = null!,
        m_awakening_logo = null!;

    private Action m_awakening_action = static () => { };
    /// <summary>
    /// True from the start of the banner until ResetToAwakeningNone, so the way out counts too.
    /// </summary>
    private bool m_is_awake;

    /// <summary>Whose banner runs: while the plate changes, its next racer is known already.</summary>
    private byte m_awake_lane;

    private byte Lane => (byte)m_rank_data.LaneNo;

    private void ResetToAwakeningNone()
    {
        m_awakening_action = update_AwakeningNone;
        m_is_awake = false;
        m_awakening_animator.PlayNow("None");
        m_awakening_animator.Transform.LocalScale = Vector3.Zero;
    }

    private void update_AwakeningNone()
    {
        // The zero scale is the mark that ResetToAwakeningNone leaves. The first idle step only
        // restores the scale and switches the object off, so a waiting rank starts one step later
        // at the earliest.
        if (m_awakening_animator.Transform.LocalScale == Vector3.Zero)
        {
            m_awakening_animator.Transform.LocalScale = Vector3.One;
            m_awakening_animator.GameObject.SetActive(false);
        }
        else if (m_controller?.ExistAwakeningQueue(Lane) == true && !m_controller.GetStateOut(m_index))
        {
            // Dequeuing moves the rank into the lane's state, from which the next line reads it.
            // This waits while the plate runs out, because Lane already names the next racer then.
            m_controller.DequeueAwakeningSkillRank(Lane);
            ApplyAwakeningInAnimation(m_controller.GetAwakeningUIState(Lane).SkillRank, 0);
        }
    }

    private void ApplyAwakeningInAnimation(AwakeningSkillRank rank, float progress)
    {
        // One lane's banner may run on one plate only, so any other plate that has it gives it up
        // first.
        foreach (RaceInOrderPlate other in m_controller?.OrderPlateList ?? [])
            if (other != this && other.m_is_awake && other.m_awake_lane == Lane)
                other.ResetToAwakeningNone(); // the plate that its racer leaves changes some frames later
        // The pictures count from 0 and the ranks shown from 1, so rank 1 takes picture 0. None
        // must not get here; ApplyAwakeningAtChangeIn filters it out.
        m_awakening_plate.Index = m_awakening_logo.Index = (int)rank - 1;
        m_awakening_animator.Transform.LocalScale = Vector3.One;
        m_awakening_animator.GameObject.SetActive(true);
        m_awakening_animator.PlayNow(In, 0, progress);
        m_awakening_action = update_WaitAwakeningIn;
        m_is_awake = true;
        m_awake_lane = Lane;
        // Progress above 0 means the banner came along from another plate, where its start has
        // been heard already.
        if (progress == 0 && m_rank_data.IsOwn)
            SoundUtility.PlayMenuSE(OutGame_SE.MachineAwaken_Activated);
    }

    private void update_WaitAwakeningIn()
    {
        if (!m_awakening_animator.GetState().IsName(In)) // it was hidden, and its motion has begun anew
            m_awakening_animator.PlayNow(In, 0, m_controller?.GetAwakeningUIState(m_awake_lane).NormalizeTime ?? 1);
        // At 1 or more the controller sets the lane's rank back to None, so a change of plates
        // during the way out brings no banner along.
        m_controller?.UpdateAwakeningNormalizeTime(m_awake_lane, m_awakening_animator.GetState().NormalizedTime);
        if (!m_awakening_animator.HasEnded())
            return;
        // With another rank waiting, the way out is left out: the idle step takes over and starts
        // the next banner.
        if (m_controller?.ExistAwakeningQueue(m_awake_lane) == true)
        {
            ResetToAwakeningNone();
            return;
        }
        m_awakening_animator.PlayNow("RaceInRace_Awakening_Out");
        m_awakening_action = update_WaitAwakeningOut;
    }

    private void update_WaitAwakeningOut()
    {
        if (m_awakening_animator.HasEnded())
            ResetToAwakeningNone();
    }

    private void ApplyAwakeningAtChangeIn(AwakeningSkillRank rank, float progress)
    {
        if (rank != AwakeningSkillRank.None)
            ApplyAwakeningInAnimation(rank, progress);
        else if (m_is_awake)
            ResetToAwakeningNone();
    }
}
