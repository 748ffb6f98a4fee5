/*
 * Lets the player choose the skill to awaken in one slot of a part, and checks what it costs. Ask
 * fetches the skills on offer, Setup restores a choice kept in Info, and onSelect accepts a skill
 * that the part lacks and whose soul the player has. OnClickedButtonDecide writes skill, soul and
 * kits into Info, then opens the confirm dialog or, when kits are short, offers the shop. After an
 * awakening the slot screen follows; otherwise the view is brought up to date and the choice goes
 * on.
 */
using System.Collections;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;
using RequestType = Tavrin.Client.Menu.MenuWorkshopAwakeningDialog.RequestType;

namespace Tavrin.Client.Menu;

/// <summary>The skills that a part can learn. Each takes its soul and some kits.</summary>
[SceneBehaviour]
public sealed class MenuWorkshopAwakeningSelectSkill : AwakeningScreen
{
    private const int SITUATION = 14;

    private List<Awakening> m_awakening_list = [];
    /// <summary>
    /// Below 1 means that nothing is chosen; the execute button is then disabled.
    /// </summary>
    private int m_select_skill_id = -1;

    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, SelectInfo? select_info, MenuStatusMain? status) =>
        Change(SceneID.WorkshopAwakeningSelectSkill, manager, select_info, status);

    /// <summary>
    /// HasSoul and the kit check read quantities from the customize items, so their table joins
    /// those of the base screen.
    /// </summary>
    private protected override UserDataBase[] Tables => [.. base.Tables, UserDataHolder.ItemListCustomizeItem];
    private protected override Footer.ChangeSelectInfo FooterInfo =>
        new(Footer.TopModeButtonType.Machine)
        {
            on_back = OnClickedButtonClose,
            on_execute = OnClickedButtonDecide,
            text_execute = "TEXT_ID_WORKSHOP_DECIDE_AWAKENING_SKILL",
        };

    /// <summary>
    /// A missing answer empties the list and reports false; an empty list that did arrive still
    /// reports true.
    /// </summary>
    private protected override void Ask(Needs needs) =>
        needs.Answer((Action<bool> done) => m_manager.RequestAwakeningAwakeningList(Info.BaseInstanceId, answer =>
                {
                    m_awakening_list = answer?.awakeningList ?? [];
                    done(answer is not null);
                }));

    protected override void Setup()
    {
        m_workshop_mechanic.OrNull()?.ChangeSituation(SITUATION, 0);
        if (Info.SelectId > 0)
            m_select_skill_id = Info.SelectId; // back from the shop
        m_list.OnUpdateItemAction = ShowLine;
        UpdateView();
    }

    private void UpdateView()
    {
        m_list.ItemCount = m_awakening_list.Count;
        m_list.Refresh();
        // Describes the chosen skill as a step from level 0 to level 1, which is what awakening
        // gives.
        ShowDescription(m_select_skill_id, 0, 1);
        if (m_footer.IsAlive())
            m_footer.ExecuteButtonInteractable = m_select_skill_id > 0;
    }

    /// <summary>
    /// Looked up anew at each read, so a row or a check made after an awakening sees the current
    /// slots.
    /// </summary>
    private List<AwakeningSkillSlot> Slots => MenuUtility.GetAwakenedSkillSlotList(Info.BaseInstanceId, BaseItemId) ?? [];

    private void ShowLine(int line, GameObject row)
    {
        // A line beyond the list leaves its row as it is.
        if (m_awakening_list.ElementAtOrDefault(line) is not { } skill)
            return;
        MenuWorkshopAwakeningSkillPlate.Fill(
            row,
            new MenuWorkshopAwakeningSkillPlate.Arg
            {
                PlateType = MenuWorkshopAwakeningSkillPlate.PlateType.SkillPlate,
                SkillId = skill.skillId,
                SkillRank = skill.skillRank,
                SkillLevel = Slots.Find(slot => slot.skillId == skill.skillId)?.skillLevel ?? 0,
                ConsumeItemList = skill.consumeItemList,
                FlagCheck = skill.skillId == m_select_skill_id,
                OnSelect = onSelect,
                OnHold = static id => MenuWorkshopAwakeningSkillPlate.Explain(id, 1),
            }
        );
    }

    /// <summary>
    /// A skill without soul data counts as having no soul, so onSelect refuses it.
    /// </summary>
    private static bool HasSoul(int skill_id) =>
        MenuUtility.GetAwakeningSoulParam(skill_id) is { } soul && UserDataHolder.ItemListCustomizeItem.GetItemQuantity(soul.itemId) > 0;

    private void onSelect(int skill_id)
    {
        // The first reason that applies is shown: a skill that the part already has is refused
        // before its soul is looked at. A refusal leaves the earlier choice in place.
        string refusal =
            Slots.Exists(slot => slot.skillId == skill_id) ? "TEXT_ID_WORKSHOP_AWAKENING_SELECT_SKILL_CAUTION"
            : !HasSoul(skill_id) ? "TEXT_ID_WORKSHOP_AWAKENING_SELECT_SOUL_CAUTION"
            : "";
        if (refusal.Length > 0)
        {
            MenuUtility.InstantiateMessageBoxOk(refusal);
            return;
        }
        m_select_skill_id = skill_id;
        UpdateView();
    }

    public void OnClickedButtonDecide()
    {
        // The chosen id must be on the list that was fetched. An id restored from Info may no
        // longer be there, and then nothing happens.
        if (!Info.HasBase || m_awakening_list.Find(one => one.skillId == m_select_skill_id) is not { } skill)
            return;
        Info.SelectId = skill.skillId;
        if (MenuUtility.GetAwakeningSoulParam(skill.skillId) is { } soul)
            Info.ConsumeItemInfoList = [new SelectItemInfo(0, soul.itemId, 1, 1)];
        // Stored before the quantities are checked, because the shop gets this same Info. SelectId
        // stays set on that road too, so that Setup can choose the skill again on return.
        Info.AwakeningConsumeItemList = [.. skill.consumeItemList.Select(static kit => new SelectItemInfo(0, kit))];
        // Each kit is compared with its own stock, so a single short one leads to the shop. A
        // skill without kits passes.
        if (
            !skill.consumeItemList.TrueForAll(static kit =>
                UserDataHolder.ItemListCustomizeItem.GetItemQuantity(kit.itemId) >= kit.quantity
            )
        )
        {
            WorkshopRoads.OfferShop("TEXT_ID_ATTENTION_CONFIRM_AWAKENING_USE_KIT_CUSTOMIZE", skill.consumeItemList, () =>
                Leave(MenuShopTop.ChangeScene(manager: null, WorkshopRoads.AwakeningShop, Info))
            );
            return;
        }
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // An awakening id above 0 means that the slot already holds one, which calls for the
        // second kind of confirmation.
        RequestType type =
            MenuUtility.GetAwakeningId(Info.BaseInstanceId, 0, Info.SelectSlotIndex) > 0
                ? RequestType.AwakeningReconfirmation
                : RequestType.Awakening;
        MenuWorkshopAwakeningDialog.OpenScene(m_manager, Info, type, is_done =>
        {
            // The request is over either way, so the id must not be restored as a choice by a
            // later Setup.
            Info.SelectId = 0;
            if (is_done && !IsDestroyed)
                StartRoutine(ReturnWhenFree());
            else
                SeeWhatIsLeft(() =>
                {
                    if (!Info.HasBase)
                        Leave(MenuWorkshopSelectItem.ChangeScene(m_manager, SelectType.AwakeningBase, select_info: null, NO_CATEGORY));
                    // The soul may have gone in the meantime. Dropping the choice disables the
                    // execute button in UpdateView.
                    if (!HasSoul(m_select_skill_id))
                        m_select_skill_id = -1;
                    UpdateView();
                });
        });
    }

    /// <summary>Film and result go first.</summary>
    private IEnumerator ReturnWhenFree()
    {
        // Leaving has to wait until this scene is the active one again, so the routine looks once
        // per step.
        while (!SceneStock.IsActiveScene(SceneID.WorkshopAwakeningSelectSkill))
            yield return null;
        // After a success the slot screen opens with nothing chosen. OnClickedButtonClose leaves
        // the index alone, so going back there returns to the same slot.
        Info.SelectSlotIndex = -1;
        Leave(MenuWorkshopAwakeningMain.ChangeScene(m_manager, Info, m_status));
    }

    protected override bool TakeWayBack()
    {
        // With a base part it leads to the slot screen and answers true. Without one it starts
        // nothing and answers false.
        if (Info.HasBase)
            Leave(MenuWorkshopAwakeningMain.ChangeScene(m_manager, Info, m_status));
        return Info.HasBase;
    }

    public void OnClickedButtonClose()
    {
        // Cleared so that a later visit doesn't take the abandoned skill for one brought back from
        // the shop.
        Info.SelectId = 0;
        if (Info.HasBase)
            Leave(MenuWorkshopAwakeningMain.ChangeScene(m_manager, Info, m_status), OutGame_SE.Menu_General_Tap_Cancel);
    }
}
