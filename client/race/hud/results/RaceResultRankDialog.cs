/*
 * Plays the jingle and animation for a podium place, then those of a record if there is one, and
 * closes its scene. OnInitialized chooses both animations and starts the first through Play. From
 * then on OnUpdate waits for the animator to end and either plays the record or closes, with
 * m_is_playing marking that an animation is awaited.
 */
namespace Tavrin.Client.Race;

/// <summary>A place on the podium across the whole screen, and a record after it.</summary>
[SceneBehaviour]
public sealed partial class RaceResultRankDialog : Component
{
    /// <summary>It comes when the result has gone.</summary>
    internal const float DARK = 0.55f;
    /// <summary>
    /// Indexed by the same rank as RANK_STATE, so the two tables must keep the same order and
    /// length.
    /// </summary>
    private static readonly int[] RANK_JINGLE =
    [
        OutGame_SE.Race_UI_Result_1st,
        OutGame_SE.Race_UI_Result_2nd,
        OutGame_SE.Race_UI_Result_3rd,
    ];
    private static readonly string[] RANK_STATE = ["RaceResultRank01", "RaceResultRank02", "RaceResultRank03"];

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private GameObject m_confetti = null!;
    private SceneObject m_scene_object = null!;
    private string? m_record_state;
    private bool m_is_playing;

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        SceneArgs given = args.Length > 0 && args[0] is SceneArgs known ? known : new SceneArgs();
        // One record at most is shown: a course record hides a personal best made in the same run.
        m_record_state =
            given.IsCourseRecord ? "RaceResultRankCourseRecord"
            : given.IsMyBest ? "RaceResultRankMyBest"
            : null;
        m_confetti.SetActive(!given.IsLast);
        scene.OnFinished.AddListener(_ => given.OnFinished?.Invoke());
        // Keeps the index within the tables: a rank with the value 5 becomes 2 and plays as third
        // place.
        int rank = Math.Clamp((int)given.ResultRank, 0, RANK_STATE.Length - 1);
        Play(RANK_JINGLE[rank], RANK_STATE[rank]);
    }

    private void Play(int jingle, string state)
    {
        SoundUtility.PlayMenuSE(jingle);
        m_animator.PlayNow(state);
        m_is_playing = true;
    }

    protected override void OnUpdate()
    {
        if (!m_is_playing || !m_animator.HasEnded())
            return;
        // Cleared first, so that updates after the close don't close the scene again.
        m_is_playing = false;
        if (m_record_state is { } state)
        {
            // Emptied before playing, or the record would repeat for ever.
            m_record_state = null;
            Play(OutGame_SE.Race_UI_Result_1st, state);
        }
        else
            m_scene_object.CloseSelfScene();
    }
}
