/*
 * Hides the race display while the special move's picture plays and brings it back afterwards.
 * LoadSpecialMove prepares the picture, OnSpecialMoveBeforeStart clears the screen, and
 * OnSpecialMoveStarted plays it; its OnComplete then calls ShowAll(true).
 */
namespace Tavrin.Client.Race;

/// <summary>Everything else makes room for the own machine's special move.</summary>
public sealed partial class RaceInRaceHUD
{
    private SpecialMove? m_special_move;
    private bool m_is_special_move_before;

    private void LoadSpecialMove()
    {
        if (m_args.SpecialMoveCutinNo < 1)
            return;
        m_special_move = SpecialMove.Instantiate(
            new SpecialMove.SetupParams
            {
                Parent = m_special_move_rect,
                VoiceType = m_args.VoiceType,
                CutinNo = m_args.SpecialMoveCutinNo,
                OnComplete = () => ShowAll(true),
            }
        );
    }

    private void ShowAll(bool is_shown)
    {
        if (this == null)
            return;
        m_animator.GameObject.SetActive(is_shown);
        IRaceAutoPlay.Current?.ChangeScenenVisible(is_shown);
    }

    private void OnSpecialMoveBeforeStart()
    {
        m_is_special_move_before = true;
        // Must precede ShowAll(false), which deactivates the object that the animator plays on.
        EndAnnouncement();
        ShowAll(false);
    }

    private void OnSpecialMoveStarted()
    {
        m_is_special_move_before = false;
        // With no picture there is no OnComplete to wait for, so the display returns at once.
        if (m_special_move == null)
        {
            ShowAll(true);
            return;
        }
        ShowAll(false);
        m_special_move.Play();
    }

    private void AbortSpecialMove()
    {
        // Before the start no picture is active and Abort would do nothing, so the display is
        // restored directly.
        if (m_is_special_move_before)
        {
            m_is_special_move_before = false;
            ShowAll(true);
        }
        else
            m_special_move.OrNull()?.Abort();
    }
}
