/*
 * Tells the player whether the tradition has worked, with a text, an animation, a sound and, on
 * success, the plate of the new skill. Setup draws all this from the result handed to OpenScene.
 * Closing clears the used choice from the shared selection, and OnDestroyed then runs the caller's
 * action.
 */
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>Has the body learnt the skill?</summary>
[SceneBehaviour]
public sealed class MenuWorkshopTraditionResult : WorkshopOverlay
{
    private sealed record Opening(int Result, Action? OnFinished) : WorkshopOpening;

    private const int SUCCESS = 1;

    [SceneData]
    private Label m_text_result = null!;

    [SceneData]
    private RectTransform m_obj_skill_layout = null!;
    private Action? m_on_finished;
    private int m_result;
    private bool m_is_closing;

    public static SceneRequest? OpenScene(int result, MenuPitboxManager manager, SelectInfo select_info, Action? on_finished) =>
        Open(SceneID.WorkshopTraditionResult, new Opening(result, on_finished) { Manager = manager, Selection = select_info });

    /// <summary>
    /// Only 1 reads as success; any other number gives the failure text.
    /// </summary>
    internal static string TextOf(int result) =>
        TextTable.GetText(result == SUCCESS ? "TEXT_ID_TRADITION_RESULT_SUCCESS" : "TEXT_ID_TRADITION_RESULT_FAILURE");

    private protected override void Setup(WorkshopOpening opening)
    {
        if (opening is Opening given)
            (m_result, m_on_finished) = given;
        m_text_result.Text = TextOf(m_result);
        // The plate needs the consumed items' skill and the chosen place, so the selection has to
        // keep both until the scene is closed.
        if (m_result == SUCCESS)
            MakeSkillPlate(m_select_info.GetConsumeTraditionBodySkill(), m_select_info.SelectSlotIndex, is_done: true, m_obj_skill_layout);
        m_animator.SetInt("result", m_result);
        SoundUtility.PlayMenuSE(m_result == 0 ? OutGame_SE.Customizing_modify_Fail : OutGame_SE.Customizing_Inherit_Success);
    }

    public void OnClickedButtonClose()
    {
        // A second click while the scene is closing would close it again and repeat the sound.
        if (m_is_closing)
            return;
        m_is_closing = true;
        // The spent items and the place are cleared before closing starts, so the caller's action,
        // run from OnDestroyed, finds a selection without them.
        m_select_info.ConsumeItemInfoList = null;
        m_select_info.SelectSlotIndex = -1;
        m_scene_object.CloseBehindPicture(); // the choice behind the film is out of date
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }

    protected override void OnDestroyed() => m_on_finished.SafeInvoke();
}
