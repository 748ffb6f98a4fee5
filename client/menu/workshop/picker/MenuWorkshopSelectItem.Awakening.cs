/*
 * Runs the choice of materials that raise an awakened skill: picking an item, asking how many,
 * choosing by itself, and showing level, points and kits. A click goes through
 * selectConsumeItemAwakening, which finds the item's points, clears the others if one item is
 * enough, limits the count and ends in ApplyAwakeningCount. The choice itself lives in
 * ConsumeItemInfoList of the selection. The level and point fields are derived from it by
 * updateViewAwakeningExp, and the limits and the automatic choice rely on them, so the view must
 * be updated after each change. Kits aren't chosen but follow from the levels.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// What strengthens an awakened skill: enough for one level, and no more than that.
public sealed partial class MenuWorkshopSelectItem
{
    [SceneData]
    private GameObject m_obj_awakening = null!;

    [SceneData]
    private RectTransform m_obj_awakening_level = null!;

    [SceneData]
    private RectTransform m_obj_awakening_exp = null!;

    [SceneData]
    private RectTransform m_obj_awakening_kit = null!;
    /// <summary>
    /// These three views are made when the screen first shows them and then changed in place; one
    /// that is no longer alive is made again.
    /// </summary>
    private MenuWorkshopAwakeningLevel? m_awakening_level;
    private MenuWorkshopAwakeningPoint? m_awakening_point;
    private MenuWorkshopKitsSpendLayout? m_awakening_kits;
    /// <summary>
    /// Derived from the selection, not set by hand: the present and the reached level, the points
    /// chosen and the points that the level takes. They are 0 outside AwakeningConsume, and an old
    /// level of 0 makes calcAwakeningConsumeItemMax answer 0.
    /// </summary>
    private int m_awakening_level_old,
        m_awakening_level_new,
        m_awakening_exp_value,
        m_awakening_exp_max;

    private void selectConsumeItemAwakening(ItemInfo? item)
    {
        if (item is null || m_select_info is not { } info)
            return;
        SelectItemInfo? chosen = info.GetConsumeItem(item.InstanceId, item.ItemId, item.Rarity);
        // The item's kind and count give the points for one unit. An item worth nothing stops
        // here, which also keeps the divisions by exp further down away from 0.
        int type = GetAwakeningConsumeExpType(info.SelectId, item.InstanceId, item.ItemId, out int count),
            exp = GetAwakeningConsumeExp(type, count, m_awakening_exp_max);
        if (exp < 1)
            return;
        // The rest waits in a callback, because the player may first have to agree that the other
        // items are put back. This screen can be destroyed before the answer comes.
        checkAwakeningConsumeMatchParts(type, chosen is not null, drops =>
        {
            if (IsDestroyed)
                return;
            if (drops)
            {
                // Emptied before the limit is worked out, since that counts the points of
                // everything still chosen. This can't throw out the clicked item's own entry: the
                // answer is true only when it wasn't chosen.
                info.ConsumeItemInfoList = [];
                m_select_item.OrNull()?.SetAllFlagCheck(false);
            }
            // A count already chosen stays within the limit even when the calculated room is
            // smaller, so the player can still lower it or put the item back.
            int most = Math.Max(calcAwakeningConsumeItemMax(exp, item), chosen?.SimpleItem?.quantity ?? 0);
            if (most < 1)
                InstantiateMessageBoxOk("TEXT_ID_ATTENTION_AWAKENING_CONSUME_ITEM_MAX");
            else
                changeAwakeningConsumeItemCount(item, chosen, exp, most, amount => ApplyAwakeningCount(info, item, chosen, amount));
        });
    }

    /// <summary>
    /// One thing of these two kinds takes the place of all others. IsLevelFull therefore doesn't
    /// hold them back at full points, as it does other items that aren't checked yet.
    /// </summary>
    private static bool HasSameSkill(int consume_exp_type) =>
        consume_exp_type is Definitions.Awakening.MATCH_SKILL_SOUL or Definitions.Awakening.MATCH_AWAKENED_PARTS;

    /// <summary>Nobody need decide about a part's loss when it can't be added.</summary>
    private bool IsLevelFull(ItemInfo item) =>
        !item.FlagCheck
        && m_awakening_exp_max > 0
        && m_awakening_exp_value >= m_awakening_exp_max
        && !HasSameSkill(GetAwakeningConsumeExpType(m_select_info?.SelectId ?? 0, item.InstanceId, item.ItemId, out _));

    /// <summary>With the same skill one thing fills the level alone. Answers whether the others are put back; who cancels leaves all as it
    /// is.</summary>
    private void checkAwakeningConsumeMatchParts(int consume_exp_type, bool flag_selected, Action<bool> on_finished)
    {
        // The first two cases answer at once, the dialog later or, on cancel, not at all. An item
        // already chosen is just being changed, so nothing is dropped. With no others to list the
        // answer is still true, which also clears entries whose owned record can't be found.
        if (flag_selected || !HasSameSkill(consume_exp_type))
            on_finished(false);
        else if (ChosenItems() is not { Count: > 0 } others)
            on_finished(true);
        else
            InstantiateConfirmItemList(
                "TEXT_ID_CONFIRM_AWAKENING_CONSUME_ITEM_MATCH_SKILL",
                others,
                "TEXT_ID_OK",
                () => on_finished(true),
                "TEXT_ID_CANCEL",
                static () => { }
            );
    }

    /// <summary>The player's own records of what is chosen, with the chosen counts.</summary>
    private List<Item> ChosenItems() =>
        [
            .. Consumed
                .Where(static chosen =>
                    chosen.SimpleItem is not null
                    && GetItemData(chosen.SimpleItem.itemId, chosen.SimpleItem.rarity, chosen.InstanceId) is not null
                )
                .Select(static chosen =>
                    (
                        owned: GetItemData(chosen.SimpleItem!.itemId, chosen.SimpleItem.rarity, chosen.InstanceId)!,
                        chosen.SimpleItem.quantity
                    )
                )
                .Select(static one => new Item
                {
                    instanceItemId = one.owned.instanceItemId,
                    itemId = one.owned.itemId,
                    rarity = one.owned.rarity,
                    quantity = one.quantity,
                    awakeningSkillList = one.owned.awakeningSkillList,
                }),
        ];

    /// <summary>
    /// The most of an item that still makes sense: enough to reach the next level, no more than the
    /// player owns, and 0 when nothing is missing. Expects exp of at least 1, because it divides by
    /// it.
    /// </summary>
    private int calcAwakeningConsumeItemMax(int exp, ItemInfo? item)
    {
        if (item is null || m_select_info is not { } info || m_awakening_level_old == 0)
            return 0;
        // Points for the step from the present level, by the skill's rank. It is 0 when there is
        // no higher level to reach.
        int need =
            m_awakening_level_new > m_awakening_level_old
                ? GetAwakeningNeedExp(GetAwakeningLevelStep(m_awakening_level_old), RankOf(info.SelectId))
                : 0;
        // The item's own share is taken out of the sum, so the result is its whole count and not
        // an addition to it. With 1000 needed, 700 chosen and 2 of this item at 100 each, 1000 -
        // (700 - 200) = 500 is missing and 5 may be used.
        int chosen = info.GetConsumeItem(item.InstanceId, item.ItemId, item.Rarity)?.SimpleItem?.quantity ?? 0,
            missing = need - (info.GetSumAwakeningExp(need) - exp * chosen);
        if (missing <= 0)
            return 0;
        // A single owned object counts once. Stacked items are rounded up, because the last one
        // may overshoot: 800 missing at 300 each gives (800 + 299) / 300 = 3.
        return item.InstanceId > 0 ? 1 : Math.Min(GetConsumeItemCount(item.ItemId, item.Rarity), (missing + exp - 1) / exp);
    }

    private void changeAwakeningConsumeItemCount(ItemInfo item, SelectItemInfo? chosen, int exp, int count_max, Action<int> on_finished)
    {
        if (m_select_info is not { HasBase: true } info)
            return;
        // With one at most there is nothing to ask, so a click switches the item: 1 if it wasn't
        // chosen, 0 if it was.
        if (count_max < 2)
        {
            on_finished(chosen is null ? count_max : 0);
            return;
        }
        // The preview keeps the other items' points fixed and varies this one. With 500 chosen in
        // all and 2 of this item at 100 each, the others give 300; the selector starts at 2 and
        // the preview at 500. An item not yet chosen starts at 1.
        int taken = chosen?.SimpleItem?.quantity ?? 0,
            start = Math.Max(taken, 1),
            exp_of_others = info.GetSumAwakeningExp(m_awakening_exp_max) - exp * taken;
        // Without both a dialog and its selector there is nothing to add the preview to, so it
        // ends here.
        if (
            AskCount("TEXT_ID_AWAKENING_USE_ITEM_COUNT", "TEXT_ID_CONSUME_AWAKENING_ITEM", item, start, count_max, on_finished)
            is not
            ({ } dialog, { } selector)
        )
            return;
        dialog.AddPartsObj(
            MenuWorkshopAwakeningLevel.Instantiate(
                new MenuWorkshopAwakeningLevel.Arg(m_awakening_level_old, m_awakening_level_new, Parent: null)
            )
        );
        var point = MenuWorkshopAwakeningPoint.Instantiate(
            new MenuWorkshopAwakeningPoint.Arg(exp_of_others + exp * start, m_awakening_exp_max, Parent: null)
        );
        dialog.AddPartsObj(point);
        // Changes the preview alone while the player moves the selector. The selection itself
        // changes when on_finished brings the final count.
        selector.OnChangeValue.AddListener(count => point?.ChangeInfo(exp_of_others + exp * count, m_awakening_exp_max));
    }

    private void ApplyAwakeningCount(SelectInfo info, ItemInfo item, SelectItemInfo? chosen, int count)
    {
        // An entry that stays chosen gets its new count in place. Its check mark and the list's
        // parameters hold as they are, so a view update is enough.
        if (chosen is not null && count > 0)
        {
            chosen.SimpleItem!.quantity = count;
            UpdateView();
            return;
        }
        item.SetFlagCheck(count > 0);
        // What remains is an item that comes in or goes out. A count of 0 for an item that wasn't
        // chosen touches no entry and just leaves the mark off.
        if (count > 0)
            (info.ConsumeItemInfoList ??= []).Add(new SelectItemInfo(item, count));
        else if (chosen is not null)
            info.ConsumeItemInfoList?.Remove(chosen);
        // The set of chosen items has changed here, so the list gets its parameters anew before
        // the view is updated.
        m_select_item.OrNull()?.SetParam(ActiveParams);
        UpdateView();
    }

    private void updateViewAwakeningExp()
    {
        // Cleared first, so that no values from an earlier selection remain when this kind isn't
        // shown or there is no selection to calculate from.
        m_awakening_level_old = 0;
        m_awakening_level_new = 0;
        m_awakening_exp_value = 0;
        m_awakening_exp_max = 0;
        bool is_shown = m_select_type == SelectType.AwakeningConsume;
        m_obj_awakening.SetActive(is_shown);
        m_obj_awakening_kit.GameObject.SetActive(is_shown);
        if (is_shown)
            ShowAwakening();
        // Strengthening takes a full level, so the button waits until the chosen points reach the
        // need. For other kinds of selection it is left alone.
        if (m_footer.IsAlive() && is_shown)
            m_footer.ExecuteButtonInteractable = m_awakening_exp_value >= m_awakening_exp_max;
    }

    private void ShowAwakening()
    {
        // Without a selection the call is skipped, and the fields keep the zeros that
        // updateViewAwakeningExp has just set.
        m_select_info?.CalcAwakeningLevel(
            out m_awakening_level_old,
            out m_awakening_level_new,
            out m_awakening_exp_value,
            out m_awakening_exp_max
        );
        if (!m_awakening_level.IsAlive())
            m_awakening_level = MenuWorkshopAwakeningLevel.Instantiate(
                new MenuWorkshopAwakeningLevel.Arg(m_awakening_level_old, m_awakening_level_new, m_obj_awakening_level)
            );
        else
            m_awakening_level.ChangeInfo(m_awakening_level_old, m_awakening_level_new);
        if (!m_awakening_point.IsAlive())
            m_awakening_point = MenuWorkshopAwakeningPoint.Instantiate(
                new MenuWorkshopAwakeningPoint.Arg(m_awakening_exp_value, m_awakening_exp_max, m_obj_awakening_exp)
            );
        else
            m_awakening_point.ChangeInfo(m_awakening_exp_value, m_awakening_exp_max);

        List<SimpleItem> kits = calcAwakeningStrengthenConsumeItem(
            m_select_info?.SelectId ?? 0,
            m_awakening_level_old,
            m_awakening_level_new
        );
        // Written back at each update, so that the kits in the selection match the levels shown.
        // checkConsumeKitCount reads them from here.
        if (m_select_info is { } info)
            info.AwakeningConsumeItemList = [.. kits.Select(static kit => new SelectItemInfo(0, kit))];
        List<MenuWorkshopKitsSpendLayout.ConsumeItem> lines = MenuWorkshopKitsSpendLayout.LinesOf(kits);
        if (!m_awakening_kits.IsAlive())
            m_awakening_kits = MenuWorkshopKitsSpendLayout.Instantiate(new MenuWorkshopKitsSpendLayout.Arg(lines, m_obj_awakening_kit));
        else
            m_awakening_kits.ChangeInfo(lines);
    }

    /// <summary>The kits for every level on the way.</summary>
    internal static List<SimpleItem> calcAwakeningStrengthenConsumeItem(int skill_id, int level_old, int level_new)
    {
        List<SimpleItem> kits = [];
        // Missing master data counts as an empty list, so a skill without kit rows costs no kits.
        foreach (AwakeningStrengthenKitMaster kit in MasterDataHolder.MasterDataAwakeningStrengthenKit?.GetStrengthenList(skill_id) ?? [])
        {
            List<AwakeningStrengthenKitLevelMaster> levels = MasterDataHolder.MasterDataAwakeningStrengthenKitLevel?.GetStrengthenLevelList(
                kit.awakeningLevelId
            ) ?? [];
            int total = 0;
            // Counts the levels that are left, not the one reached. From 1 to 3 it takes rows 1
            // and 2: with a kit quantity of 2 and additions of 0 and 3, that is 2 + 5 = 7. A level
            // without a row adds nothing, not even the base quantity.
            for (int level = level_old; level < level_new; level++)
                if (levels.Find(row => row.awakeningLevel == level) is { } row)
                    total += row.addItemQuantity + kit.quantity;
            // Kits that come to nothing are left out, so no line with a zero appears. With equal
            // levels the result is empty.
            if (total >= 1)
                kits.Add(new SimpleItem { itemId = kit.itemId, quantity = total });
        }
        return kits;
    }

    /// <summary>
    /// True when each kit is in stock in full, and so also for an empty list. Without a selection
    /// or before ShowAwakening has stored a list it is false.
    /// </summary>
    private bool checkConsumeKitCount() =>
        m_select_info?.AwakeningConsumeItemList?.TrueForAll(static kit =>
            UserDataHolder.ItemListCustomizeItem.GetItemQuantity(kit.SimpleItem!.itemId) >= kit.SimpleItem.quantity
        )
        ?? false;

    // Chosen by itself, and looked at

    public void OnClickedButtonAwakeningConsumeItemAutoSelect()
    {
        if (m_select_type != SelectType.AwakeningConsume)
            return;
        // Null and an empty list are treated alike. The message then depends on the points: either
        // the level is already full or there is nothing suitable.
        if (getListAutoSelectAwakeningConsumeItem() is not { Count: > 0 } found)
        {
            InstantiateMessageBoxOk(
                m_awakening_exp_max > 0 && m_awakening_exp_value >= m_awakening_exp_max
                    ? "TEXT_ID_ATTENTION_AWAKENING_CONSUME_ITEM_MAX"
                    : "TEXT_ID_WORKSHOP_AWAKENING_CONSUME_NO_ITEM_AUTO_SELECT"
            );
            return;
        }
        InstantiateConfirmItemList(
            "TEXT_ID_CONFIRM_WORKSHOP_AWAKENING_CONSUME_ITEM_AUTO_SELECT",
            [.. found],
            "TEXT_ID_OK",
            () =>
            {
                // Runs when the player agrees, by which time the screen or the selection may be
                // gone.
                if (IsDestroyed || m_select_info is not { } info)
                    return;
                foreach (SimpleItem item in found)
                {
                    // Found counts leave out what was already chosen, so adding them stays within
                    // the stock: with 5 owned, 2 chosen and 3 found, the entry becomes 5. An item
                    // without an entry gets a new one.
                    if (info.GetConsumeItem(0, item.itemId, item.rarity) is { SimpleItem: { } chosen })
                        chosen.quantity += item.quantity;
                    else
                        (info.ConsumeItemInfoList ??= []).Add(new SelectItemInfo(0, item));
                    // A chosen item that the list doesn't hold at the moment is still added; it
                    // just gets no mark.
                    m_select_item.OrNull()?.GetItemInfo(item.itemId, item.rarity)?.SetFlagCheck(true);
                }
                UpdateView();
            },
            "TEXT_ID_CANCEL",
            on_close: null
        );
    }

    /// <summary>Wrapped parts without a skill, as they stand in the list, until the level is full.</summary>
    private List<SimpleItem>? getListAutoSelectAwakeningConsumeItem()
    {
        // The points of one unawakened part. The same number is used further down to fetch the
        // matching group of the list and its filter setting.
        int missing = m_awakening_exp_max - m_awakening_exp_value,
            exp = MasterDataHolder.MasterDataAwakeningExp?.GetData(Definitions.Awakening.NOT_AWAKENED_PARTS)?.exp ?? 0;
        // Gives null, not an empty list, when there is nothing to search: the level is full,
        // another tab is open, such parts give no points, or the list has no group for them.
        if (
            missing <= 0
            || Tab != CATEGORY_UNOPENED
            || exp < 1
            || m_select_info is not { } info
            || m_select_item.OrNull()?.GetItemInfoList(exp) is not { } group
        )
            return null;
        const MenuSortSetting.MenuType KIND = MenuSortSetting.MenuType.SortUnopenedAwakeningConsume;
        // Null when the filter is to be ignored for this group, and then every item in it is
        // considered.
        SortInfo? sort = GetSortCategoryIgnoreFilterFlag(exp) ? null : m_manager.SortInfoManager.GetSortInfo(KIND);
        List<SimpleItem> found = [];
        // How many parts are still needed, rounded up so that the level gets full: 250 missing at
        // 100 each gives (250 + 99) / 100 = 3.
        int left = (missing + exp - 1) / exp;
        foreach (
            ItemInfo item in group.Where(item => sort is null || MenuSortSetting.CheckFilter(item.ItemId, item.Rarity, KIND, sort.Filter))
        )
        {
            // Takes what is owned less what is already chosen, but no more than is still needed.
            // An item with none to spare is passed over.
            int count = Math.Min(
                left,
                GetConsumeItemCount(item.ItemId, item.Rarity)
                    - (info.GetConsumeItem(0, item.ItemId, item.Rarity)?.SimpleItem?.quantity ?? 0)
            );
            if (count < 1)
                continue;
            found.Add(
                new SimpleItem
                {
                    itemId = item.ItemId,
                    rarity = item.Rarity,
                    quantity = count,
                }
            );
            // If 3 are needed and the first item has 2 free, 1 is left; the next item gives 1 and
            // the search ends. If the items run out first, the shorter list is returned and the
            // level isn't filled.
            if ((left -= count) < 1)
                break;
        }
        return found;
    }

    /// <summary>Lists what is chosen.</summary>
    public void OnClickedButtonSelectItem()
    {
        // Just for looking: the confirm button has no action, so the selection stays as it is.
        // ChosenItems supplies the owned records with the chosen counts, and an empty result gets
        // a message instead.
        if (m_select_type != SelectType.AwakeningConsume || m_select_info is null)
            return;
        if (ChosenItems() is { Count: > 0 } chosen)
            InstantiateConfirmItemList(
                "TEXT_ID_WORKSHOP_SELECT_AWAKENING_CONSUME_ITEM",
                chosen,
                "TEXT_ID_OK",
                on_main: null,
                text_close: "",
                on_close: null,
                title: "TEXT_ID_SELECTED_ITEM"
            );
        else
            InstantiateMessageBoxOk("TEXT_ID_WORKSHOP_SELECT_AWAKENING_CONSUME_NO_ITEM");
    }
}
