/*
 * Runs the picker for six steps that differ by a row of s_steps and by switches on m_select_type.
 * ChangeScene packs step and selection into a Choice, ReadOpening unpacks it, and Ask copies the
 * selection and queues AddGrid, whose results Setup needs. A touch enters
 * OnClickedButtonSelectItem, passes the refusals and questions, and ends in Choose, which writes
 * to m_select_info. That selection is shared state: the grid's marks, its parameters, the rate and
 * the footer follow from it, so a change to it has to be passed on to them.
 */
using System.Collections;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

/// <summary>Where the workshop's steps choose among what the player owns: the part that gets better, and what is given up for it.</summary>
[SceneBehaviour]
public sealed partial class MenuWorkshopSelectItem : WorkshopScreen
{
    /// <summary>
    /// The values from 0 to 5 are indexes into s_steps, so both must keep the same order. Num and
    /// Invalid bound the range and have no row.
    /// </summary>
    public enum SelectType
    {
        TraditionBase,
        TraditionConsume,
        TransplantBase,
        TransplantConsume,
        AwakeningBase,
        AwakeningConsume,
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// Carries the step and the wished tab through the scene change, from ChangeScene to
    /// ReadOpening.
    /// </summary>
    private sealed record Choice(SelectType Type, int Category) : WorkshopOpening;

    /// <summary>How one step looks: its grid, its tabs, what the mechanic says, the panel's first tab, and its words.</summary>
    private sealed record Step(
        MenuPitboxSelectItem.SelectType Grid,
        SelectCategory.CategoryType Tabs,
        int Situation,
        int StatusTab,
        string Decide,
        string NoItem = "TEXT_ID_NO_ITEM"
    );

    /// <summary>
    /// One row for each SelectType from TraditionBase to AwakeningConsume, found by position. A row
    /// inserted or moved here without the enum gives the steps after it the wrong grid and words.
    /// </summary>
    private static readonly Step[] s_steps =
    [
        new(
            MenuPitboxSelectItem.SelectType.TraditionBase,
            SelectCategory.CategoryType.Invalid,
            6,
            3,
            "TEXT_ID_WORKSHOP_DECIDE_TRADITION_BASE"
        ),
        new(
            MenuPitboxSelectItem.SelectType.TraditionConsume,
            SelectCategory.CategoryType.Skill,
            8,
            3,
            "TEXT_ID_WORKSHOP_DECIDE_TRADITION_CONSUME"
        ),
        new(
            MenuPitboxSelectItem.SelectType.Transplant,
            SelectCategory.CategoryType.Position,
            9,
            StatusTab: 0,
            "TEXT_ID_WORKSHOP_DECIDE_TRANSPLANT_BASE",
            "TEXT_ID_TRANSPLANT_NO_ITEM_BASE"
        ),
        new(
            MenuPitboxSelectItem.SelectType.Transplant,
            SelectCategory.CategoryType.Invalid,
            10,
            2,
            "TEXT_ID_WORKSHOP_DECIDE_TRANSPLANT_CONSUME",
            "TEXT_ID_TRANSPLANT_NO_ITEM_CONSUME"
        ),
        new(
            MenuPitboxSelectItem.SelectType.AwakeningBase,
            SelectCategory.CategoryType.Position,
            12,
            3,
            "TEXT_ID_WORKSHOP_DECIDE_AWAKENING_BASE",
            "TEXT_ID_AWAKENING_NO_ITEM_BASE"
        ),
        new(
            MenuPitboxSelectItem.SelectType.AwakeningConsume,
            SelectCategory.CategoryType.Awakening,
            15,
            StatusTab: 0,
            "TEXT_ID_WORKSHOP_DECIDE_AWAKENING_CONSUME",
            "TEXT_ID_AWAKENING_NO_ITEM_CONSUME"
        ),
    ];
    private static readonly Step s_unknown = new(
        MenuPitboxSelectItem.SelectType.InventoryQiv,
        SelectCategory.CategoryType.Invalid,
        6,
        StatusTab: 0,
        Decide: ""
    );

    /// <summary>The strip with the chance, over the footer.</summary>
    private const float RATE_HEIGHT = 108;

    private SelectType m_select_type = SelectType.Invalid;
    private int m_wished_category = NO_CATEGORY;

    /// <summary>What was chosen when the picker opened; the way back restores it.</summary>
    private SelectInfo? m_default_info;
    private MenuPitboxSelectItem? m_select_item;

    /// <param name="select_category">-1 leaves the first tab to the picker.</param>
    public static SceneRequest? ChangeScene(
        MenuPitboxManager? manager,
        SelectType select_type,
        SelectInfo? select_info,
        int select_category
    ) => Change(SceneID.WorkshopSelectItem, new Choice(select_type, select_category) { Manager = manager, Selection = select_info });

    /// <summary>
    /// The cast covers both ends with one comparison: Invalid is -1 and becomes 4294967295, Num is
    /// 6, and neither is below the length of 6, so both get s_unknown.
    /// </summary>
    private Step Now => (uint)m_select_type < s_steps.Length ? s_steps[(int)m_select_type] : s_unknown;
    private bool IsConsumeStep =>
        m_select_type is SelectType.TraditionConsume or SelectType.TransplantConsume or SelectType.AwakeningConsume;
    /// <summary>
    /// For these steps Tables also names the list of customize items, which includes the books.
    /// </summary>
    private bool UsesLooseItems => m_select_type is SelectType.TraditionConsume or SelectType.AwakeningConsume;
    private long BaseId => m_select_info?.BaseInstanceId ?? 0;
    /// <summary>
    /// Without a list this is a new empty one at each call. Reading is fine, but something added to
    /// it would be lost; additions go through ConsumeItemInfoList itself.
    /// </summary>
    private List<SelectItemInfo> Consumed => m_select_info?.ConsumeItemInfoList ?? [];

    private protected override void ReadOpening(WorkshopOpening opening)
    {
        // With an opening of another type the step stays as it was, Invalid at first, and Now
        // falls back to s_unknown.
        if (opening is Choice choice)
        {
            m_select_type = choice.Type;
            m_wished_category = choice.Category;
        }
    }

    // The grid itself waits for wrapped parts.
    private protected override UserDataBase[] Tables =>
        UsesLooseItems
            ? [.. base.Tables, UserDataHolder.ItemListUnopenedParts, UserDataHolder.ItemListCustomizeItem]
            : [.. base.Tables, UserDataHolder.ItemListUnopenedParts];

    private protected override void Ask(Needs needs)
    {
        // The copy is taken before a touch can change the selection, because OnClickedButtonClose
        // goes back to this state. Without a selection there is nothing to restore and it stays
        // null.
        m_default_info = m_select_info is null ? null : new SelectInfo(m_select_info);
        needs.Answer((Action done) => SetupPartsInstanceIdRentalBody(m_scene_object, done));
        needs.Then(AddGrid());
    }

    private IEnumerator AddGrid()
    {
        m_manager.QivInfoManager?.SetupQivInfo();
        // The tabs come first, since GridCategory, Checked and NoItemText below all read Tab.
        SetupCategory();
        (List<long> ids, List<int> rarities) = Checked();
        SceneRequest? grid = MenuPitboxSelectItem.AddScene(
            Now.Grid,
            GridCategory,
            ids,
            ActiveParams,
            m_manager.SortInfoManager,
            m_manager.QivInfoManager,
            MenuPitboxSelectItem.ListType.Normal,
            LeadsToInventory ? OnClickedButtonInventory : null,
            rarities,
            NoItemText,
            UpdateView
        );
        // Waits for the grid's scene; its facade is fetched only afterwards.
        yield return grid;
        m_select_item = MenuPitboxSelectItem.GetFacade();
        // Raises the grid's lower edge so that the rate strip does not cover its last row.
        if (m_select_type == SelectType.TraditionConsume)
            m_select_item.OrNull()?.SetBottom(RATE_HEIGHT);
        if (grid?.LoadedSceneObject is { } list)
            list.IsFrontOf = SceneID.WorkshopMechanic;
        m_scene_object.IsFrontOf = SceneID.PitboxSelectItem;
        // Nothing is marked on this tab, so m_remembered stays null and Setup opens no panel.
        if (ids.Count == 0)
            yield break;
        // Only the first marked thing is looked up. If the grid does not have it, the choices of
        // this step are dropped; in a consume step the base stays.
        ItemInfo? remembered = m_select_item.OrNull()?.GetItemInfo(ids[0], rarities[0]);
        if (remembered is null)
            ClearSelectInfo();
        m_remembered = remembered;
    }

    /// <summary>
    /// Hands the thing found by AddGrid over to Setup, which shows it in the status panel.
    /// </summary>
    private ItemInfo? m_remembered;

    protected override void Setup()
    {
        SetupStatus(m_remembered);
        m_select_item.OrNull()?.SetOnClickEvent(OnClickedButtonSelectItem);
        m_workshop_mechanic.OrNull()?.ChangeSituation(Now.Situation, 0);
        UpdateView();
        // back from the shop
        if (m_select_type == SelectType.TraditionConsume && Consumed.FirstOrDefault()?.SimpleItem is { quantity: > 0 })
            OnClickedButtonDecide();
    }

    /// <summary>
    /// The picker made the rate strip itself and only lends it to the footer, so it is destroyed
    /// here.
    /// </summary>
    protected override void OnDestroyed() => Destroy(m_rate.OrNull()?.GameObject);

    // What the grid lists

    private long GridCategory =>
        m_select_type switch
        {
            SelectType.TraditionBase => 0,
            SelectType.TransplantConsume => PositionCategoryOf(m_select_info?.BaseItemInfo),
            _ => Tab,
        };

    /// <summary>-1 without an item.</summary>
    internal static int PositionCategoryOf(SelectItemInfo? chosen) =>
        chosen?.SimpleItem is { } item ? ConvertPostionIdToPositionCategoryIndex(ConvertPartsIDtoPositionID(item.itemId)) : NO_CATEGORY;

    /// <summary>
    /// The grid reads these by position, so their order matters. For TraditionConsume with base
    /// 501, slot 2 and nothing chosen they are [501, 2, 0], the last being the skill of the chosen
    /// material. They have to be sent again through SetParam when the choice changes; without a
    /// base there are none.
    /// </summary>
    private List<long>? ActiveParams =>
        m_select_info is not { HasBase: true } info
            ? null
            : m_select_type switch
            {
                SelectType.TraditionConsume => [BaseId, info.SelectSlotIndex, info.GetConsumeTraditionBodySkill()],
                SelectType.TransplantConsume =>
                [
                    BaseId,
                    GetPartsTransplantGroup(info.BaseItemInfo!.SimpleItem!.itemId),
                    info.GetConsumeTraditionBodySkill(),
                ],
                SelectType.AwakeningConsume => [BaseId, info.SelectId],
                _ => null,
            };

    private string NoItemText =>
        m_select_type != SelectType.TraditionConsume
            ? Now.NoItem
            : Tab switch
            {
                SUB_CATEGORY_PARTS_BODY => "TEXT_ID_TRADITION_NO_ITEM_CONSUME_PARTS",
                SUB_CATEGORY_UNOPENED_BODY => "TEXT_ID_TRADITION_NO_ITEM_CONSUME_UNOPENED",
                _ => "TEXT_ID_TRADITION_NO_ITEM_CONSUME_BOOK",
            };

    /// <summary>What the shown tab has of the chosen things: parts by instance, the rest by item and rarity.</summary>
    private (List<long> ids, List<int> rarities) Checked()
    {
        // A base step has just its base to mark, TransplantConsume its one source. The other two
        // may hold material from several tabs, and only what belongs to the shown one is returned.
        List<SelectItemInfo> chosen = !IsConsumeStep
            ? m_select_info is { HasBase: true } info
                ? [info.BaseItemInfo!]
                : []
            : m_select_type == SelectType.TransplantConsume
                ? [.. Consumed.Take(1)]
                : [.. Consumed.Where(one => one.SimpleItem is { } item && IsOfTab(item.itemId, Tab))];
        // Both lists have the same length and order, so index i of one belongs to index i of the
        // other. A body with instance id 7001 gives 7001, while three copies of the book with item
        // id 55 give 55 once; the count is not carried.
        return (
            [.. chosen.Select(static one => one.InstanceId >= 1 ? one.InstanceId : one.SimpleItem?.itemId ?? 0)],
            [.. chosen.Select(static one => one.SimpleItem?.rarity ?? 0)]
        );
    }

    // Choosing

    public void OnClickedButtonSelectItem(ItemInfo item)
    {
        // A dark icon stops the touch only if RefusesSkill finds a reason and has told it.
        // Otherwise the touch goes on to the checks below.
        if (m_select_type == SelectType.TraditionConsume && item.Icon is { IsActive: false } && RefusesSkill(item))
            return;
        // Loose items have no instance id and skip this, as they are neither worn nor rented. The
        // base is ignored without a word; a part in use or the rental body is refused with a
        // message.
        if (IsConsumeStep && item.InstanceId >= 1)
        {
            if (item.InstanceId == BaseId)
                return;
            string refusal =
                PitOf(item.InstanceId) >= 0 ? UsedByText("TEXT_ID_ATTENTION_WORKSHOP_CONSUME_EQUIP_PARTS", item.InstanceId)
                : item.InstanceId == PartsInstanceIdRentalBody ? "TEXT_ID_RENTAL_ATTENTION_WORKSHOP_CONSUME_EQUIP_PARTS"
                : "";
            if (refusal.Length > 0)
            {
                InstantiateMessageBoxOk(refusal);
                return;
            }
        }
        if (m_select_type == SelectType.AwakeningConsume && IsLevelFull(item))
            InstantiateMessageBoxOk("TEXT_ID_ATTENTION_AWAKENING_CONSUME_ITEM_MAX");
        else if (IsWorthRecycling(item))
            WaitSynchronize(UserDataHolder.BuildPresets, flag_set_dirty: false, () => OfferRecycling(item, Use));
        else
            ConfirmLoss(item, Use);

        void Use(bool is_sure)
        {
            // The answer may come after the screen is gone, so that is checked again here.
            if (is_sure && !IsDestroyed)
                Choose(item);
        }
    }

    private bool RefusesSkill(ItemInfo item)
    {
        // A part is judged by the skill its own instance carries, a loose item by the default
        // skill of its item id.
        int skill = item.InstanceId >= 1 ? GetTraditionBodySkillId(item.InstanceId) : GetDefaultBodySkillId(item.ItemId);
        // A unique skill is accepted for slot 0 alone: with slot 1 it is refused, with slot 0 it
        // goes on to the second test, which refuses a skill that the base has in one of its slots.
        // Without a selection the slot counts as not 0.
        string refusal =
            m_select_info?.SelectSlotIndex != 0 && CheckUniqueBodySkillType(skill) ? "TEXT_ID_ATTENTION_TRADITION_UNIQUE_SKILL"
            : GetPartsBodySkillSlotList(BaseId)?.Exists(slot => slot.bodySkillId == skill) == true
                ? "TEXT_ID_ATTENTION_TRADITION_EQUAL_SKILL"
            : "";
        if (refusal.Length > 0)
            InstantiateMessageBoxOk(refusal);
        return refusal.Length > 0;
    }

    /// <summary>Asks before a part is chosen that has something to lose. What is chosen already may always be taken back.</summary>
    private void ConfirmLoss(ItemInfo item, Action<bool> on_finished)
    {
        (MenuPitboxManager.ConfirmType type, string text) = m_select_type switch
        {
            _ when item.FlagCheck => (MenuPitboxManager.ConfirmType.Invalid, ""),
            SelectType.TraditionConsume when m_select_info?.CheckTraditionRate100(item) == true || calcTraditionConsumeItemMax(item) >= 1 =>
                (MenuPitboxManager.ConfirmType.TraditionConsume, "TEXT_ID_CONFIRM_SELECT_TRADITION_CONSUME_PARTS"),
            SelectType.TransplantConsume => (
                MenuPitboxManager.ConfirmType.TransplantConsume,
                "TEXT_ID_CONFIRM_SELECT_TRANSPLANT_CONSUME_PARTS"
            ),
            SelectType.AwakeningConsume => (MenuPitboxManager.ConfirmType.AwakeningConsume, "TEXT_ID_CONFIRM_DECIDE_AWAKENING_CONSUME"),
            _ => (MenuPitboxManager.ConfirmType.Invalid, ""),
        };
        // The first arm that matches decides, so a marked thing gets no question whatever the
        // step. For TraditionConsume the question is asked only if the touch can lead to a choice,
        // by replacing a certain one or because at least one piece fits; otherwise the message
        // about certainty follows later in changeTraditionConsumeItemCount.
        MenuPitboxManager.CheckConfirmSelectParts(type, text, item.InstanceId, item.ItemId, item.Rarity, on_finished);
    }

    private void Choose(ItemInfo item)
    {
        // The first choice on this screen may find no selection yet, so one is made here.
        SelectInfo info = m_select_info ??= new SelectInfo();
        switch (m_select_type)
        {
            case SelectType.TraditionConsume:
                // Returns without the SetupStatus below, because ChooseSkill may ask first and
                // shows the panel itself once the thing is taken.
                ChooseSkill(item);
                return;
            case SelectType.AwakeningConsume:
                selectConsumeItemAwakening(item);
                break;
            case SelectType.TransplantConsume:
                Check(item);
                info.ConsumeItemInfoList = [new SelectItemInfo(item, 1)];
                break;
            case SelectType.TransplantBase:
                Check(item);
                info.BaseItemInfo = new SelectItemInfo(item, 1);
                // A source chosen earlier survives a new base only if CanTransplant holds: both
                // are of the same group, the group is above 0, and the source is not the new base
                // itself. Two parts of group 3 stay together; two of group 0 do not.
                if (!CanTransplant(info))
                    info.ConsumeItemInfoList = null;
                break;
            default:
                // Clearing removes marks, base, slot and id, so it must come before the new mark
                // and base are set.
                ClearSelectInfo();
                item.SetFlagCheck(true);
                info.BaseItemInfo = new SelectItemInfo(item, 1);
                break;
        }
        SetupStatus(item);
    }

    private void Check(ItemInfo item)
    {
        m_select_item.OrNull()?.SetAllFlagCheck(false);
        item.SetFlagCheck(true);
    }

    /// <summary>Base and source are of one group.</summary>
    private static bool CanTransplant(SelectInfo info) =>
        info is { BaseItemInfo.SimpleItem: { } target, ConsumeItemInfoList: [{ SimpleItem: { } source } chosen, ..] }
        && chosen.InstanceId != info.BaseInstanceId
        && GetPartsTransplantGroup(target.itemId) is > 0 and var group
        && group == GetPartsTransplantGroup(source.itemId);

    /// <summary>Further material hands the same skill on; another one takes the place of all.</summary>
    private void ChooseSkill(ItemInfo item)
    {
        // 0 means that no material is chosen yet. Then, or with the same skill, the thing is taken
        // without a question.
        int chosen = m_select_info!.GetConsumeTraditionBodySkill();
        if (chosen == 0 || chosen == new SelectItemInfo(item, 1).GetTraditionBodySkillId())
        {
            Take();
            return;
        }
        InstantiateMessageBoxYesNo("TEXT_ID_CONFIRM_SELECT_TRADITION_CONSME_OTHER_SKILL", is_sure =>
        {
            if (!is_sure || IsDestroyed)
                return;
            // The old material goes before Take, so the limit is worked out from an empty list.
            // Grid and view are brought up to date here as well, because Take may open a count
            // dialog, and cancelling that leaves nothing chosen.
            m_select_info.ConsumeItemInfoList = null;
            m_select_item.OrNull()?.SetAllFlagCheck(false);
            m_select_item.OrNull()?.SetParam(ActiveParams);
            UpdateView();
            Take();
        });

        void Take()
        {
            selectConsumeItemTradition(item);
            SetupStatus(item);
        }
    }

    /// <summary>Of the step's own choices nothing stays.</summary>
    private void ClearSelectInfo()
    {
        // The marks go even without a selection; the rest needs one, and a real step.
        m_select_item.OrNull()?.SetAllFlagCheck(false);
        if (m_select_info is not { } info || m_select_type is <= SelectType.Invalid or >= SelectType.Num)
            return;
        info.ConsumeItemInfoList = null;
        // In a consume step the base was chosen earlier and is kept.
        if (!IsConsumeStep)
            info.BaseItemInfo = null;
        // TraditionConsume and TransplantConsume keep slot and id, since these belong to the base
        // and are still needed, such as the slot in ActiveParams and RefusesSkill.
        if (!IsConsumeStep || m_select_type == SelectType.AwakeningConsume)
        {
            info.SelectSlotIndex = -1;
            info.SelectId = -1;
        }
    }
}
