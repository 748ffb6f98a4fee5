/*
 * Sends the judged delay of the start to the server as the score. Both requests raise
 * m_finish_args.IsError before they go out, and only OnStartKnown lowers it, so a failed or
 * unanswered request counts as an error. Success and failure alike set m_is_received_result, for
 * which update_WaitFade waits before it closes the scene.
 */
namespace Tavrin.Client.Race;

/// <summary>Tells the server how the own machine started.</summary>
public sealed partial class RaceStartHUD
{
    private bool m_is_requested,
        m_is_received_result;

    /// <summary>
    /// Milliseconds. Value begins at 1000 outside replays, so a false start, which is reported
    /// before anything is judged, sends 1000.
    /// </summary>
    private int Score => Math.Clamp(m_finish_args.Value, 0, MAX_START_DURATION);

    /// <summary>Once for each race, whoever asks first.</summary>
    private void RequestStart()
    {
        // Several steps call this for the same start; the flag never falls, so later calls do
        // nothing.
        if (m_is_requested)
            return;
        m_is_requested = m_finish_args.IsError = true;
        HTTPConnection connection = m_scene_object.HTTPRequest(
            Api.RaceStart,
            new()
            {
                score = Score,
                raceEntryId = m_args.EntryData!.raceEntryId,
                raceCategory = m_args.EntryData.raceCategory,
            }
        );
        connection.OnSuccess.AddListener(OnStartKnown);
        connection.OnError.AddListener(answer =>
        {
            // The answer may come when this component is already destroyed.
            if (this == null)
                return;
            m_is_received_result = true;
            if (!string.IsNullOrEmpty(answer.Header?.message))
                answer.IsForceBackToTitleOnError = true;
        });
    }

    private void RequestStartForTutorial()
    {
        m_finish_args.IsError = true;
        HTTPConnection connection = m_scene_object.HTTPRequest(
            Api.TutorialRaceStart,
            new() { tutorialId = m_args.RaceTutorialID, score = Score }
        );
        connection.OnSuccess.AddListener(OnStartKnown);
        connection.OnError.AddListener(_ =>
        {
            if (this != null)
                m_is_received_result = true;
        });
    }

    private void OnStartKnown(HTTPConnection _)
    {
        if (this == null)
            return;
        m_finish_args.IsError = false;
        m_is_received_result = true;
    }
}
