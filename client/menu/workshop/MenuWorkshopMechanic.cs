/*
 * Runs the mechanic's picture and speech in a scene of its own. AddScene requests that scene and
 * GetFacade finds the component in it. The picture is hidden at first; IllustIn and IllustOut play
 * its animations and report their end, while ChangeSituation sets what is said and remembers it
 * for later taps.
 */
namespace Tavrin.Client.Menu;

/// <summary>The mechanic beside the screens of the workshop. She comes in with each of them and has something to say about it.</summary>
[SceneBehaviour]
public sealed class MenuWorkshopMechanic : Component
{
    public enum FacadeType
    {
        workshopMechanic,
        Num,
    }

    private const string STATE_IN = "WorkshopIllust_In",
        STATE_OUT = "WorkshopIllust_Out",
        PLACES = "Assets/Data/Bundle/xxxxx/Menu/Talk";
    private const int SITUATION_CATEGORY = 2,
        HUB = 1,
        HUB_TAPPED = 4;

    [SceneData]
    private MenuSituationMessage m_situation_message = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Image m_image_bg = null!;
    private List<int> m_confirm_id_list = [];
    private int m_situation_id;

    public static SceneRequest? AddScene() => SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.WorkshopMechanic);

    /// <summary>
    /// Null as well when the scene is not there, so callers have to check.
    /// </summary>
    public static MenuWorkshopMechanic? GetFacade(FacadeType type = FacadeType.workshopMechanic) =>
        type == FacadeType.workshopMechanic
            ? SceneStock.GetSceneObject(SceneID.WorkshopMechanic)?.FindFacade<MenuWorkshopMechanic>()
            : null;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_animator.GameObject.SetActive(false);
        MenuUtility.LoadSprite(m_image_bg, PLACES, "Texture/", "Workshop_Bg");
    }

    public void IllustIn(Action? on_finished)
    {
        // Initialization left the object inactive, and an Animator plays only on an active one, so
        // the animation waits for that.
        MenuUtility.WaitActiveObject(
            m_animator.GameObject,
            () => MenuUtility.WaitAnimation(m_animator, STATE_IN, layer_index: 0, on_finished, flag_start: true),
            flag_start: true
        );
    }

    public void IllustOut(Action? on_finished)
    {
        // If the way out is already playing, a second call does not start it again but only waits
        // for its end.
        bool is_going = m_animator.IsActiveAndEnabled && m_animator.GetState(0).IsName(STATE_OUT);
        MenuUtility.WaitAnimation(m_animator, STATE_OUT, layer_index: 0, on_finished, flag_start: !is_going);
    }

    /// <param name="confirm_id_list">What the player has done on the screen.</param>
    public void ChangeSituation(int situation_id, params int[] confirm_id_list)
    {
        m_situation_id = situation_id;
        // Copied, so later changes to the caller's array do not reach the message repeated on a
        // tap.
        m_confirm_id_list = [.. confirm_id_list];
        m_situation_message.ChangeMessageType(SITUATION_CATEGORY, m_situation_id, m_confirm_id_list);
    }

    public void OnClickedChara()
    {
        // The first tap in the hub turns situation 1 into 4, and further taps repeat 4 until
        // ChangeSituation is called. Elsewhere a tap repeats the current situation.
        if (m_situation_id == HUB)
            m_situation_id = HUB_TAPPED;
        m_situation_message.ChangeMessageType(SITUATION_CATEGORY, m_situation_id, m_confirm_id_list);
        SoundUtility.PlayMenuSE(OutGame_SE.Workshop_Press_Mechanic);
    }
}
