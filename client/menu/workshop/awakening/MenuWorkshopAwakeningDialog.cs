/*
 * Confirmation window for three requests: waking a skill, replacing a woken one, and strengthening
 * one. Setup shows the areas that the request type needs and fills them from the shared selection.
 * The decide button sends the matching request through the manager, and the answer is handled by
 * Awakened or Strengthened; the close button cancels. Every way out that goes through Close plays
 * the closing animation first, and what follows is run from OnDestroyed, when the window has left
 * the screen below free.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

/// <summary>The last look before a skill wakes, takes the place of another one, or gets stronger.</summary>
[SceneBehaviour]
public sealed partial class MenuWorkshopAwakeningDialog : WorkshopOverlay
{
    public enum RequestType
    {
        Awakening,
        AwakeningReconfirmation,
        Strengthen,
        Num,
    }

    private sealed record Opening(RequestType Type, Action<bool>? OnFinished) : WorkshopOpening;

    private const int ICON_LIST_MAX = 5;

    [SceneData]
    private TextTableText m_text_title = null!;

    [SceneData]
    private TextTableText m_text_confirm = null!;

    [SceneData]
    private Label m_text_caution = null!;

    [SceneData]
    private RectTransform m_obj_previous = null!;

    [SceneData]
    private GameObject m_obj_arrow = null!;

    [SceneData]
    private RectTransform m_obj_skill = null!;

    [SceneData]
    private RectTransform m_obj_items = null!;

    [SceneData]
    private RectTransform m_obj_kits = null!;

    [SceneData]
    private RectTransform m_obj_level = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;
    /// <summary>
    /// Stays Awakening, the first value, if the scene is opened without an Opening.
    /// </summary>
    private RequestType m_request_type;
    /// <summary>
    /// Gets true once the result has been shown, false after a cancel or a refusal.
    /// </summary>
    private Action<bool>? m_on_finished;
    /// <summary>
    /// Set by Close and not reset: from then on both buttons do nothing, so a second tap can't
    /// start another request or another closing.
    /// </summary>
    private bool m_is_closing;

    public static SceneRequest? OpenScene(MenuPitboxManager manager, SelectInfo select_info, RequestType type, Action<bool>? on_finished) =>
        Open(SceneID.WorkshopAwakeningDialog, new Opening(type, on_finished) { Manager = manager, Selection = select_info });

    private protected override void Setup(WorkshopOpening opening)
    {
        if (opening is Opening given)
            (m_request_type, m_on_finished) = given;
        m_obj_previous.GameObject.SetActive(m_request_type == RequestType.AwakeningReconfirmation);
        m_obj_arrow.SetActive(m_request_type == RequestType.AwakeningReconfirmation);
        m_obj_level.GameObject.SetActive(m_request_type == RequestType.Strengthen);
        // Hidden before the branches below, which show it only in the cases that need a warning.
        m_text_caution.GameObject.SetActive(false);
        if (m_request_type == RequestType.Strengthen)
            ShowStrengthening();
        else
            ShowAwakening();
        // Entries without an item are dropped, so the kit area disappears when nothing is left to
        // count.
        List<SimpleItem> kits =
        [
            .. (m_select_info.AwakeningConsumeItemList ?? []).Select(static kit => kit.SimpleItem).OfType<SimpleItem>(),
        ];
        m_obj_kits.GameObject.SetActive(kits.Count > 0);
        if (kits.Count > 0)
            MenuWorkshopKitsSpendLayout.Instantiate(
                new MenuWorkshopKitsSpendLayout.Arg(MenuWorkshopKitsSpendLayout.LinesOf(kits), m_obj_kits)
            );
    }

    /// <summary>The list begins at its top.</summary>
    [CalledOnSceneOpenAnimationEnd]
    private void OnOpenAnimationEnd() => m_scroll_rect.NormalizedPosition = System.Numerics.Vector2.UnitY;

    private void ShowAwakening()
    {
        bool is_change = m_request_type == RequestType.AwakeningReconfirmation;
        m_text_title.text = is_change ? "TEXT_ID_RE_AWAKENING" : "TEXT_ID_AWAKENING";
        m_text_confirm.text = is_change ? "TEXT_ID_CHANGE_AWAKENING_CONFIRM" : "TEXT_ID_AWAKENING_CONFIRM";
        if (is_change)
        {
            m_text_caution.ShowText(TextTable.GetText("TEXT_ID_CHANGE_AWAKENING_CAUTION"));
            // The skill that will be replaced is looked up by slot number, since Put appends
            // changed slots and the list's order therefore says nothing about them.
            AwakeningSkillSlot? held = MenuUtility
                .GetAwakenedSkillSlotList(m_select_info.BaseInstanceId, 0)
                ?.Find(slot => slot.slot == m_select_info.SelectSlotIndex);
            // If nothing is found in the slot, the plate is asked for with skill 0 at level 0.
            ShowSkill(held?.skillId ?? 0, held?.skillLevel ?? 0, m_obj_previous);
        }
        // A newly woken skill begins at level 1, whatever level the replaced one had.
        ShowSkill(m_select_info.SelectId, 1, m_obj_skill);
        if (m_select_info.ConsumeItemInfoList?.FirstOrDefault()?.SimpleItem is { } soul)
            QivPlate.Instantiate(new QivPlate.Arg(soul.itemId, soul.rarity, customize_level: 0, position_id: 0, parent: m_obj_items));
    }

    private void ShowStrengthening()
    {
        m_select_info.CalcAwakeningLevel(out int level_old, out int level_new, out int exp_value, out int exp_max);
        m_text_title.text = "TEXT_ID_AWAKENING_STRENGTHEN";
        m_text_confirm.text = "TEXT_ID_AWAKENING_STRENGTHEN_CONFIRM";
        // Only points beyond the maximum bring the warning: 200 of 200 shows none, 201 does.
        if (exp_value > exp_max)
            m_text_caution.ShowText(TextTable.GetText("TEXT_ID_AWAKENING_STRENGTHEN_CAUTION"));
        ShowSkill(m_select_info.SelectId, level_new, m_obj_skill);
        MenuWorkshopAwakeningLevel.Instantiate(new MenuWorkshopAwakeningLevel.Arg(level_old, level_new, m_obj_level));
        MenuWorkshopAwakeningPoint.Instantiate(new MenuWorkshopAwakeningPoint.Arg(exp_value, exp_max, m_obj_level));
        // A thing with an InstanceId of 1 or more is a single one and gets no count; the others
        // show their quantity.
        IEnumerable<TypePlate.IconInfo> icons = (m_select_info.ConsumeItemInfoList ?? [])
            .Where(static chosen => chosen.SimpleItem is not null)
            .Select(static chosen => new TypePlate.IconInfo(
                chosen.InstanceId,
                chosen.SimpleItem!.itemId,
                chosen.SimpleItem.rarity,
                pit: -1,
                upgrade: -1,
                flag_check: false,
                flag_non_active: false,
                chosen.InstanceId >= 1 ? "" : MenuUtility.CountText(chosen.SimpleItem.quantity),
                MenuUtility.GetAwakenedSkillRank(chosen.InstanceId, chosen.SimpleItem.itemId),
                IconParts.BanType.Invalid
            ));
        // Rows hold at most ICON_LIST_MAX icons, so 12 of them give rows of 5, 5 and 2.
        foreach (TypePlate.IconInfo[] row in icons.Chunk(ICON_LIST_MAX))
            TypePlate.Instantiate(new TypePlate.Arg { InfoList = [.. row], Parent = m_obj_items });
    }

    private static void ShowSkill(int skill_id, int level, RectTransform parent) =>
        MenuWorkshopAwakeningSkillPlate.Instantiate(
            new MenuWorkshopAwakeningSkillPlate.Arg
            {
                SkillId = skill_id,
                SkillLevel = level,
                SkillRank = RankOf(skill_id),
                Parent = parent,
                OnSelect = _ => MenuWorkshopAwakeningSkillPlate.Explain(skill_id, level),
            }
        );

    public void OnClickedButtonDecide()
    {
        if (!m_select_info.HasBase || m_is_closing)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // This filter is what lets SimpleItem be used without a null check in both requests below.
        List<SelectItemInfo> consumed =
        [
            .. (m_select_info.ConsumeItemInfoList ?? []).Where(static chosen => chosen.SimpleItem is not null),
        ];
        if (m_request_type != RequestType.Strengthen)
        {
            // Here everything consumed goes as item records. The answer arrives in Awakened, where
            // a null slot means a refusal.
            m_manager.RequestAwakening(
                m_select_info.BaseInstanceId,
                m_select_info.SelectSlotIndex,
                m_select_info.SelectId,
                [.. consumed.Select(static chosen => chosen.SimpleItem!)],
                [],
                Awakened
            );
            return;
        }
        // Parts go as instance ids, because the very one chosen must be used up, and the rest go
        // as item records. A lookup gives an empty sequence for a missing key, so choosing only
        // one kind needs no special case.
        ILookup<bool, SelectItemInfo> by_kind = consumed.ToLookup(static chosen =>
            ItemID.GetCategory(chosen.SimpleItem!.itemId) == CATEGORY_PARTS
        );
        m_manager.RequestAwakeningStrengthen(
            m_select_info.BaseInstanceId,
            m_select_info.SelectSlotIndex,
            [.. by_kind[false].Select(static chosen => chosen.SimpleItem!)],
            [.. by_kind[true].Select(static chosen => chosen.InstanceId)],
            answer => Strengthened(answer?.awakeningSkillSlot)
        );
    }

    public void OnClickedButtonClose()
    {
        if (m_is_closing)
            return;
        Close(() => m_on_finished.SafeInvoke(false));
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }

    /// <summary>
    /// Closing goes in steps: the animation, then CloseSelfScene, then on_closed from OnDestroyed.
    /// Calling on_closed directly here would open the next scene while this one still lies on top.
    /// </summary>
    private void Close(Action on_closed)
    {
        m_is_closing = true;
        m_animator.SetBool("FlagClose", true);
        MenuUtility.WaitAnimation(m_animator, "CM_Dialog_Out", 0, () =>
        {
            if (IsDestroyed)
                return;
            // Stored only once the animation is over, so a window destroyed before that doesn't
            // run the follow-up.
            m_on_closed = on_closed;
            m_scene_object.CloseSelfScene();
        });
    }

    /// <summary>What follows opens over the screen below, so this one has to be gone.</summary>
    private Action? m_on_closed;

    /// <summary>
    /// Null unless Close has got as far as closing the scene; if the window goes in another way,
    /// the opener's callback isn't run from here.
    /// </summary>
    protected override void OnDestroyed() => m_on_closed?.Invoke();
}
