/*
 * Makes an arrow from the asset that matches its direction and starts the in animation; the caller
 * decides when to go over to the loop.
 */
namespace Tavrin.Client.Race;

/// <summary>The arrow at what the player shall touch. Whoever makes it also places and destroys it.</summary>
public sealed class RaceTutorialCursor : Component
{
    /// <summary>
    /// The names are part of the asset and state names: Right leads to RaceTutorial_ArrowRight and
    /// its state RaceTutorial_ArrowRight_In, so renaming a value breaks both lookups.
    /// </summary>
    public enum CursorType
    {
        Right,
        Down,
    }

    private const string ANIM_STATE_BASE = "RaceTutorial_Arrow",
        ASSET_PATH_BASE = "Race/RaceHUD/RaceTutorial/" + ANIM_STATE_BASE;

    [SceneData]
    private Animator m_animator = null!;
    private string m_state = "";

    public static RaceTutorialCursor? Instantiate(CursorType type)
    {
        if (type is not (CursorType.Right or CursorType.Down) || Widget.Make<RaceTutorialCursor>(ASSET_PATH_BASE + type) is not { } cursor)
            return null;
        cursor.m_animator.IsUnscaled = true;
        cursor.m_state = ANIM_STATE_BASE + type;
        cursor.PlayInAnim();
        return cursor;
    }

    public void PlayInAnim() => m_animator.PlayNow(m_state + "_In");

    public void PlayLoopAnim() => m_animator.PlayNow(m_state + "_Loop");
}
