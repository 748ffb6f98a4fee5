/*
 * Shows the result of an evolution or of a raised style limit as a scene of its own, until the
 * player presses OK. AddScene packs its arguments into an Opening, and OnInitializeEnd unpacks it
 * and sets up images, text, marks, animation and sound. An over_limit_after below 1 selects the
 * evolution variant throughout. OnClickedButtonOk then runs the leaving callback, waits for the
 * closing animation, closes the scene and runs the finishing callback, in that order.
 */
using Tavrin.Protocol;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

/// <summary>A part has risen to the next rarity, or its style can go further.</summary>
[SceneBehaviour]
public sealed class MenuUpgradeEvolutionResult : Component
{
    /// <summary>
    /// Travels through the scene's untyped argument array and is taken apart by position in
    /// OnInitializeEnd, so the order of the fields matters there.
    /// </summary>
    private sealed record Opening(Item Item, Action? OnLeaving, Action? OnFinished, int BaseLevel, int OverLimitBefore, int OverLimitAfter);

    /// <summary>
    /// The highest rarity still treated as ordinary: 6 gets the normal presentation, 7 the best
    /// one.
    /// </summary>
    private const int BEFORE_BEST = 6;

    [SceneData]
    private Image m_image_icon = null!;

    [SceneData]
    private Label m_text_result = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private GameObject m_obj_over_limit = null!;

    /// <summary>One for each step beyond the limit.</summary>
    [SceneData]
    private GameObject[] m_obj_over_limit_mark = [];

    [SceneData]
    private Image m_image_rarity = null!;

    [SceneData]
    private Sprite[] m_sprite_rarity = [];

    private SceneObject m_scene_object = null!;
    private Action? m_on_leaving,
        m_on_finished;
    private bool m_is_closing;

    /// <param name="on_leaving">Before this fades: the screen below it takes in what is new.</param>
    /// <param name="over_limit_after">0 = an evolution; else how often the style's limit was broken, from <paramref
    /// name="over_limit_before"/> on.</param>
    public static void AddScene(
        Item item_info,
        Action? on_leaving,
        Action? on_finished,
        int base_level,
        int over_limit_before,
        int over_limit_after
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.AddSelfControlScene(
                SceneID.EvolutionResult,
                new Opening(item_info, on_leaving, on_finished, base_level, over_limit_before, over_limit_after)
            );

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        // Without an Opening as first argument there is nothing to show: the scene closes at once
        // and neither callback is run.
        if (arg.FirstOrDefault() is not Opening(var item, var leaving, var finished, var base_level, var before, var after))
        {
            scene_obj.CloseSelfScene();
            return;
        }
        m_on_leaving = leaving;
        m_on_finished = finished;
        MenuUtility.LoadIconSprite(m_image_icon, item.itemId, IconSpriteType.Large);
        bool is_best = item.rarity > BEFORE_BEST,
            is_evolution = after < 1;
        m_image_rarity.GameObject.SetActive(is_evolution);
        // The item already carries its new rarity, so 5 takes the sprite at index 4. A rarity
        // beyond the array leaves the sprite unchanged.
        if (item.rarity <= m_sprite_rarity.Length)
            m_image_rarity.Sprite = m_sprite_rarity[Math.Max(0, item.rarity - 1)];
        m_obj_over_limit.SetActive(!is_evolution);
        // The steps are added to the base level: base 10, before 1 and after 3 give the text 11
        // and 13.
        m_text_result.Text = !is_evolution
            ? TextTable.GetText("TEXT_ID_STYLE_LEVEL_OVER_LIMIT_RESULT", base_level + before, base_level + after)
            : TextTable.GetText(
                is_best && ItemID.GetSubCategory(item.itemId) == SUB_CATEGORY_PARTS_BODY
                    ? "TEXT_ID_EVLUTION_RESULT_BODY_SEVEN_STAR"
                    : "TEXT_ID_EVLUTION_RESULT",
                item.rarity - 1,
                item.rarity
            );
        // With before 1 and after 3, mark 0 is lit at once, while marks 1 and 2 stay inactive and
        // an effect is created for each under the mark's parent.
        for (int i = 0; i < m_obj_over_limit_mark.Length; i++)
        {
            m_obj_over_limit_mark[i].SetActive(i < before);
            if (i >= before && i < after)
                MenuUpgradeResultLevelOverLimit.Instantiate(
                    new(i, OnFinished: null, m_obj_over_limit_mark[i].Transform.Parent as RectTransform)
                );
        }
        m_animator.Play(is_best ? "CM_Evolution_Best" : "CM_Evolution");
        SoundUtility.PlayMenuSE(OutGame_SE.Customizing_modify_Show_Item);
        SoundUtility.PlayJingle(
            is_best && is_evolution ? Jingle.Jingle_Customizing_Part_Seven_Stars_Acceleration : Jingle.Jingle_Customizing_Part_Acceleration
        );
    }

    public void OnClickedButtonOk()
    {
        // A second press during the closing animation would otherwise run both callbacks twice.
        if (m_is_closing)
            return;
        m_is_closing = true;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_on_leaving?.Invoke();
        m_animator.SetBool("FlagClose", true);
        MenuUtility.WaitAnimation(m_animator, "CM_Dialog_Out", 0, () =>
        {
            // If the scene is destroyed while the animation runs, the finishing callback is not
            // called.
            if (IsDestroyed)
                return;
            m_scene_object.CloseSelfScene();
            m_on_finished?.Invoke();
        });
    }
}
