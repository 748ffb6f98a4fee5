/*
 * Runs the reveal of a draw, card by card, over the results held by the manager. OnInitializeEnd
 * takes the manager and the pattern data, wait holds back until the animator is active, and setup
 * starts one card: it sets the animator and launches PlayShutter and ShowCard, which follow the
 * animator's states. A tap on next starts Leave, which lets the card play out and then calls setup
 * for the next index or moves on to the result scene. m_select_index picks both the item and its
 * pattern.
 */
using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What was drawn, one card after another: a lid opens as the film of the draw has promised, and the item comes out.</summary>
[SceneBehaviour]
public sealed partial class MenuGashaResultDemo : Component
{
    private const string STATE_GET = "GashaResultDemo_GET",
        STATE_OUT = "GashaResultDemo_OUT",
        STATE_WHITE = "GashaResultDemo_WHITE";
    private const string TRIGGER_IN = "TriggerIn",
        TRIGGER_OUT = "TriggerOut",
        FLAG_LOOP = "FlagLoop",
        PATTERN_INDEX = "PatternIndex",
        AWAKENING_RANK = "AwakeningRank";

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Animator m_animator_awakening = null!;

    [SceneData]
    private Image m_image_blar1 = null!;

    [SceneData]
    private Image m_image_blar2 = null!;

    [SceneData]
    private Image m_image_back = null!;
    private MenuGashaResultDemoData? m_result_demo_data;
    private SceneObject m_scene_object = null!;
    private MenuGashaManager m_manager = null!;
    private Routine? m_out;
    private int m_select_index;
    /// <summary>
    /// One pattern index per drawn item. The single 0 stands when the manager has no list, and
    /// setup also reads 0 for a card past the end of the list.
    /// </summary>
    private List<int> m_pattern_list = [0];

    public static SceneRequest? ChangeScene(MenuGashaManager? manager) =>
        SceneStock.GetActiveSceneObject()?.FadeScene(SceneID.GashaResultDemo, manager);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_manager = arg.FirstOrDefault() as MenuGashaManager ?? MenuGashaManager.GetInstance();
        m_manager.SceneObject = scene_obj;
        m_result_demo_data = App.Current.Assets.Load<MenuGashaResultDemoData>(MenuGashaResultDemoData.PATH);
        m_pattern_list = m_manager.GashaShutterIDs ?? m_pattern_list;
        scene_obj.AddSceneWithTag(SceneID.BackGround);
        StartRoutine(wait());
    }

    /// <summary>Until the screen is seen, its animator would forget what it is told.</summary>
    private IEnumerator wait()
    {
        do yield return null;
        while (!m_animator.IsActiveAndEnabled);
        setup();
    }

    private NewItem? Current => m_manager.GashaResult?.ElementAtOrDefault(m_select_index);

    private void setup()
    {
        if (Current is not { } item)
            return;
        int index = m_pattern_list.ElementAtOrDefault(m_select_index);
        // Null when the data is missing or the index has no pattern; the pictures then stay as
        // they are and the sounds fall back to the defaults.
        MenuGashaResultDemoData.DemoPattern? pattern = m_result_demo_data?.DemoPatternList.ElementAtOrDefault(index);
        if (pattern is not null)
        {
            Show(m_image_blar1, pattern.Blur1Sprite);
            Show(m_image_blar2, pattern.Blur2Sprite);
            Show(m_image_back, pattern.BgSprite);
        }
        m_animator_awakening.SetInt(AWAKENING_RANK, -1);
        m_animator.SetInt(PATTERN_INDEX, index);
        m_animator.Play(STATE_WHITE, 1, 1);
        // ShowCard leaves this flag set on each card it opens, so it is cleared before the next
        // entry is triggered.
        m_animator.SetBool(FLAG_LOOP, false);
        m_animator.SetTrigger(TRIGGER_IN);
        StartRoutine(PlayShutter(pattern));
        StartRoutine(ShowCard(pattern, item.newFlag == 1, MenuUtility.GetAwakenedSkillRank(0, item.itemId)));
        updateView(item);
    }

    private static void Show(Image? image, Sprite? sprite)
    {
        if (image.IsAlive() && sprite is not null)
            image.Sprite = sprite;
    }

    private bool IsIn(string state) => m_animator.GetState(0).IsName(state);

    private IEnumerator PlayShutter(MenuGashaResultDemoData.DemoPattern? pattern)
    {
        // Without a pattern there is no state to wait for, and the default sound plays at once.
        while (pattern is not null && !IsIn(pattern.AnimStateName))
            yield return null;
        SoundUtility.PlayMenuSE(pattern?.ShutterSE ?? OutGame_SE.Gasha_Result_Shutter);
    }

    private IEnumerator ShowCard(MenuGashaResultDemoData.DemoPattern? pattern, bool is_new, int awakened_rank)
    {
        // Leave calls setup while layer 0 is still in the out state, so the card before cannot
        // satisfy this wait, and the new mark is set only after updateView has cleared it.
        while (!IsIn(STATE_GET))
            yield return null;
        m_obj_new.SetActive(is_new);
        MenuUtility.WaitActiveObject(
            m_animator_awakening.GameObject,
            () => m_animator_awakening!.SetInt(AWAKENING_RANK, awakened_rank),
            wait_count: 0
        );
        updateViewSeriesLogo(true);
        SoundUtility.PlayMenuSE(pattern?.ResultSE ?? OutGame_SE.Gasha_Result_Item_Normal);
        m_animator.SetBool(FLAG_LOOP, true);
    }

    public void OnClickedButtonNext()
    {
        // m_out is set for as long as a card is leaving, which refuses a second tap; a tap before
        // the card has opened is refused too.
        if (m_out is not null || !IsIn(STATE_GET))
            return;
        m_animator.SetTrigger(TRIGGER_OUT);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        m_out = StartRoutine(Leave());
    }

    private IEnumerator Leave()
    {
        yield return null;
        while (!(IsIn(STATE_OUT) && m_animator.GetState(0).NormalizedTime >= 1))
            yield return null;
        // Cleared before setup, or the next card could not be left. The index is raised before the
        // test: with 10 items, 9 becomes 10 and the result scene follows.
        m_out = null;
        if (m_manager.GashaResult is { } items && ++m_select_index < items.Count)
            setup();
        else
            OnClickedButtonSkip();
    }

    public void OnClickedButtonSkip()
    {
        MenuGashaResult.ChangeScene(m_manager);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
    }
}
