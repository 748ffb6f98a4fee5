/*
 * The backdrop scene of a time attack's result, opened with the title and driven from outside
 * through GetFacade. StartResult plays the name and reports its end by callback; StartRanking
 * moves the same animator on to the background, and the particles are switched separately.
 */
namespace Tavrin.Client.Menu;

/// <summary>What stands behind the result of a time attack: first the event's name, then light and confetti.</summary>
[SceneBehaviour]
public sealed class MenuWorldRankingResult : Component
{
    public enum FacadeType
    {
        worldRankingResult,
        Num,
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private GameObject m_particle = null!;

    /// <param name="title">Shown as it stands.</param>
    public static SceneRequest? AddScene(string title) =>
        SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.WorldRankingResult, title);

    /// <summary>
    /// Null while the scene or its facade can't be found, so callers have to test for it.
    /// </summary>
    public static MenuWorldRankingResult? GetFacade(FacadeType type = FacadeType.worldRankingResult) =>
        type == FacadeType.worldRankingResult
            ? SceneStock.GetSceneObject(SceneID.WorldRankingResult)?.FindFacade<MenuWorldRankingResult>()
            : null;

    /// <summary>
    /// A missing or non-string first argument gives an empty title.
    /// </summary>
    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg) => m_text_title.Text = arg.FirstOrDefault() as string ?? "";

    public void StartResult(Action? on_finished)
    {
        m_animator.GameObject.SetActive(true);
        MenuUtility.WaitAnimation(m_animator, "WorldRankingResultPlate", layer_index: 0, on_finished, flag_start: true);
    }

    public void StartRanking()
    {
        // Turned on here as well, so this works without StartResult before it; an animator on an
        // inactive object plays nothing.
        m_animator.GameObject.SetActive(true);
        m_animator.Play("WorldRankingResultBG");
    }

    public void StartParticle() => m_particle.SetActive(true);

    public void StopParticle() => m_particle.SetActive(false);
}
