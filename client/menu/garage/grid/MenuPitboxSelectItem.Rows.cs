/*
 * Turns the groups made by Fill into lines for a reusing scroll list and draws the rows it asks
 * for. UpdateView calls SetupLineInfo, which sorts and filters each bucket, adds headings and cuts
 * the rest into fives; the list then calls RefreshIconLine with a line number and a row.
 * SortSettingType picks the stored sorting and filter, DispTypes what may stand under the icons,
 * both by the grid's kind and category. Scores are worked out on a copy of the machine when an
 * icon is drawn, and kept in m_scores until Fill empties it or OnTriedOn replaces one.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuSortSetting;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Groups become lines: a heading, then five icons a line. Only lines in view have objects.
public sealed partial class MenuPitboxSelectItem
{
    /// <summary>A heading has a key and no items.</summary>
    private sealed record LineInfo(int SortKey, ItemIconType IconType, List<ItemInfo> ItemList);

    private const int LineItemMaxItem = 5;
    /// <summary>
    /// A heading is 64 high, or 64 + 52 = 116 when it also shows a combination; SetupLineInfo gives
    /// these heights to the list.
    /// </summary>
    private const float HEADING_HEIGHT = 64,
        COMBO_HEIGHT = 52,
        ICON_HEIGHT = 186;

    private readonly List<LineInfo> m_line_info_list = [];
    /// <summary>
    /// Scores by instance ID. They hold for one machine and one place, so Fill clears them when the
    /// grid is filled again.
    /// </summary>
    private readonly Dictionary<long, string> m_scores = [];
    /// <summary>
    /// The first counts all items in the buckets, the second those that the filter hides; the
    /// difference is what is shown.
    /// </summary>
    private int m_item_count,
        m_filtered_count;

    /// <summary>The machine that each try begins with, with what isn't kept yet; nothing when none is being tuned.</summary>
    private MachineSetting? m_tuned_machine;
    /// <summary>
    /// Stays Invalid until the first Fill, which takes that as the sign to choose a view.
    /// </summary>
    private ItemIconType m_select_disp_type = ItemIconType.Invalid;

    /// <summary>
    /// Reads the category as a position index whatever the grid's kind. Kinds that keep a
    /// subcategory or an instance ID there must be dealt with before this is asked, as
    /// SortSettingType does.
    /// </summary>
    private bool HasDiameter =>
        (PositionCategoryIndex)m_select_category
            is PositionCategoryIndex.TireF
                or PositionCategoryIndex.TireR
                or PositionCategoryIndex.Roller;
    /// <summary>
    /// For these kinds m_select_category is a position category, which DispTypes relies on when it
    /// switches on it.
    /// </summary>
    private bool IsOfParts =>
        m_select_type
            is SelectType.InventoryQiv
                or SelectType.TuneupQiv
                or SelectType.Transplant
                or SelectType.InventoryGarage
                or SelectType.AwakeningBase
                or SelectType.PairParts
                or SelectType.StyleAttribute;

    /// <summary>What may stand under the icons; the button goes through them.</summary>
    private ItemIconType[] DispTypes
    {
        get
        {
            // With a style, its points take the place of the rarity as the first view. The order
            // of the arrays matters: the first entry is the fallback, and the button follows the
            // rest. No branch gives an empty array, so index 0 can be read without a test.
            ItemIconType first = m_style is null ? ItemIconType.Rarity : ItemIconType.StylePoint;
            if (IsOfParts)
                return (PositionCategoryIndex)m_select_category switch
                {
                    PositionCategoryIndex.Driver or PositionCategoryIndex.Led => [ItemIconType.Name], // they change no value
                    PositionCategoryIndex.Body => [ItemIconType.Rarity, ItemIconType.Name, ItemIconType.CustomizeLevel],
                    _ =>
                    [
                        first,
                        ItemIconType.Name,
                        ItemIconType.CustomizeLevel,
                        .. HasDiameter ? [ItemIconType.Diameter] : (ItemIconType[])[],
                    ],
                };
            return m_select_type switch
            {
                SelectType.InventoryUnopened when HasDiameter => [ItemIconType.Count, ItemIconType.Name, ItemIconType.Diameter],
                SelectType.InventoryTool when m_select_category == SUB_CATEGORY_TOOL => [ItemIconType.Rarity, ItemIconType.Name],
                SelectType.TraditionBase => [ItemIconType.Rarity, ItemIconType.Name, ItemIconType.CustomizeLevel],
                SelectType.TraditionConsume when m_select_category == SUB_CATEGORY_PARTS_BODY =>
                [
                    ItemIconType.Rarity,
                    ItemIconType.Name,
                    ItemIconType.CustomizeLevel,
                ],
                _ => [ItemIconType.Count, ItemIconType.Name],
            };
        }
    }

    private ItemIconType GetEnableDispType(ItemIconType disp_type, bool next)
    {
        ItemIconType[] types = DispTypes;
        // A view that this grid doesn't offer counts as the first one. Without next the caller
        // then gets the first; with next, the second if there is one.
        int at = Math.Max(0, Array.IndexOf(types, disp_type));
        if (!next)
            return types[at];
        at++;
        if (at < types.Length && types[at] == ItemIconType.Diameter)
            at++; // comes with its sorting only
        // Past the end it begins again. With Rarity, Name, CustomizeLevel and Diameter, a step
        // from CustomizeLevel goes from 2 to 3, skips Diameter to 4 and so returns to Rarity at 0.
        return types[at < types.Length ? at : 0];
    }

    /// <summary>
    /// Sortings without a view of their own keep the present one, as far as this grid offers it.
    /// </summary>
    private ItemIconType DispTypeForSort(ResultType sort) =>
        sort switch
        {
            ResultType.SortRarity => m_style is null ? ItemIconType.Rarity : ItemIconType.StylePoint,
            ResultType.SortCustomizeLevel => ItemIconType.CustomizeLevel,
            ResultType.SortDiameter => ItemIconType.Diameter,
            _ => GetEnableDispType(m_select_disp_type, next: false),
        };

    public void OnClickedButtonChangeDisp()
    {
        m_select_disp_type = GetEnableDispType(m_select_disp_type, next: true);
        // Kept as the caption of the stored setting, which Fill prefers over the view that suits
        // the sorting. Without this the choice would be lost at the next Fill.
        if (m_given.Sorting?.GetSortInfo(SortSettingType) is { } info)
        {
            info.Caption = m_select_disp_type;
            m_given.Sorting.SetSortInfo(SortSettingType, info);
        }
        UpdateView();
    }

    /// <summary>The stored setting that sorts and filters this grid.</summary>
    private MenuType SortSettingType
    {
        get
        {
            var category = (PositionCategoryIndex)m_select_category;
            // The order of the arms counts. Kinds whose category is no position, or doesn't
            // matter, are settled first; the Driver and Led arms then take all that remain, so
            // TuneupQiv with Driver gives SortDriver and not SortTuneup. A grid with Invalid gets
            // no sort button from UpdateView.
            return m_select_type switch
            {
                SelectType.InventoryUnopened => HasDiameter ? MenuType.SortUnopenedDiameter : MenuType.SortUnopened,
                SelectType.InventoryConsume or SelectType.DressUp => m_select_category
                    is SUB_CATEGORY_ITEM_SPRAY
                        or SUB_CATEGORY_ITEM_STYLING_MESH
                    ? MenuType.SortColor
                    : MenuType.Invalid,
                SelectType.TraditionConsume => m_select_category switch
                {
                    SUB_CATEGORY_PARTS_BODY => MenuType.SortQiv,
                    SUB_CATEGORY_UNOPENED_BODY => MenuType.SortUnopened,
                    _ => MenuType.Invalid,
                },
                SelectType.AwakeningConsume => m_select_category switch
                {
                    CATEGORY_PARTS => MenuType.SortQiv,
                    CATEGORY_UNOPENED => MenuType.SortUnopenedAwakeningConsume,
                    _ => MenuType.Invalid,
                },
                SelectType.VisualBody or SelectType.VisualChassis or SelectType.RentalBody => MenuType.SortQiv,
                SelectType.InventoryTool or SelectType.CustomizeReset or SelectType.InventoryEvolution or < 0 or >= SelectType.Num =>
                    MenuType.Invalid,
                _ when category == PositionCategoryIndex.Driver => MenuType.SortDriver,
                _ when category == PositionCategoryIndex.Led => MenuType.SortColor,
                SelectType.TuneupQiv => HasDiameter ? MenuType.SortTuneupDiameter
                : category == PositionCategoryIndex.Body ? MenuType.SortQiv
                : MenuType.SortTuneup,
                _ => HasDiameter ? MenuType.SortQivDiameter : MenuType.SortQiv,
            };
        }
    }

    public void UpdateView(bool flag_setup_list = false)
    {
        // Noted before the lines are made anew, so that the two places can be compared. The grid
        // scrolls to the chosen item just when it had a line before and that line has changed;
        // other updates leave the scrolling alone.
        int line = LineOfChosen;
        SetupLineInfo();
        if (line >= 0 && line != LineOfChosen)
            ShowChosen(); // its place in the order has changed, as an evolved part's
        MenuType kind = SortSettingType;
        // A kind outside the range hides the title, the view button and the sort button together.
        bool is_known = m_select_type is >= 0 and < SelectType.Num;
        m_obj_title.SetActive(is_known);
        m_obj_disp.SetActive(is_known && m_item_info_dic.Count > 0 && DispTypes.Length > 1); // of nothing there is no other view, and nothing to sort
        m_obj_sort.SetActive(is_known && m_item_info_dic.Count > 0 && kind != MenuType.Invalid);
        m_text_sort.text = m_given.Sorting?.GetSortInfo(kind) is { } info ? GetSortName(kind, info.Sort) : "";
        // The first case that holds is shown. Hidden items go before all else: with 40 items and
        // 12 filtered out the text gets 28 and 40. An empty grid has no caption, then come the
        // score and the customize level, and last the plain title.
        m_text_category.Text =
            m_filtered_count > 0 ? TextTable.GetText("TEXT_ID_UI_FILTERED", m_item_count - m_filtered_count, m_item_count) // or one misses his parts
            : m_item_info_dic.Count == 0 ? ""
            : ShowsScores ? TextTable.GetText("TEXT_ID_UI_MACHINE_SCORE")
            : GetEnableDispType(m_select_disp_type, next: false) == ItemIconType.CustomizeLevel
                ? TextTable.GetText("TEXT_ID_CUSTOMIZE_LEVEL")
            : Title;
        m_obj_no_item.SetActive(m_line_info_list.Count == 0);
        // Items without a line mean that the filter hid them all; without items the grid's own
        // message is used.
        m_text_no_item.text = m_item_info_dic.Count > 0 ? "TEXT_ID_UI_ALL_FILTERED_OUT" : m_no_item;
        // Besides the right kind, the button needs a handler from the opener, or a press would
        // lead nowhere.
        m_obj_button_unopened_parts.SetActive(
            m_given.OnUnopenedPartsButton is not null
                && m_select_type
                    is SelectType.InventoryQiv
                        or SelectType.TuneupQiv
                        or SelectType.TraditionBase
                        or SelectType.Transplant
                        or SelectType.VisualBody
                        or SelectType.VisualChassis
                        or SelectType.RentalBody
                        or SelectType.AwakeningBase
                        or SelectType.StyleAttribute
        );
    }

    /// <summary>
    /// CustomizeReset keeps an instance ID in m_select_category, so its title comes from the part
    /// found by it and is blank when the part is gone. The last arm tests the range first, since a
    /// category may be negative or lie beyond the positions.
    /// </summary>
    private string Title =>
        m_select_type switch
        {
            SelectType.InventoryTool when m_select_category == ItemTab.SOULS => TextTable.GetText("TEXT_ID_AWAKENING_SOUL"),
            SelectType.InventoryConsume or SelectType.InventoryTool or SelectType.DressUp => GetSubCategoryName(
                (int)m_select_category,
                flag_short: false
            ),
            SelectType.InventoryEvolution when m_select_category >= ItemTab.WILDCARDS => GetSubCategoryName(
                (int)m_select_category,
                flag_short: false
            ),
            SelectType.VisualBody or SelectType.VisualChassis => "", // the screen says it
            SelectType.CustomizeReset => UserDataHolder.ItemListParts.GetItemDataByInstanceID(m_select_category) is { } part
                ? GetPositionCategoryName((PositionCategoryIndex)PositionCategoryOf(part.itemId), flag_short: false)
                : "",
            SelectType.TraditionBase => TextTable.GetText("TEXT_ID_TITLE_SELECT_ITEM_TRADITION_BASE"),
            SelectType.TraditionConsume => TextTable.GetText("TEXT_ID_TITLE_SELECT_ITEM_TRADITION_CONSUME"),
            SelectType.AwakeningConsume => m_select_category switch
            {
                CATEGORY_PARTS or CATEGORY_UNOPENED => TextTable.GetText("TEXT_ID_CATEGORY_SHORT_" + m_select_category),
                STRENGTHEN_SOULS => TextTable.GetText("TEXT_ID_STRENGTHEN_SOUL"),
                ItemTab.SOULS => TextTable.GetText("TEXT_ID_AWAKENING_SOUL"),
                _ => "",
            },
            _ => m_select_category is >= 0 and < (int)PositionCategoryIndex.Num
                ? GetPositionCategoryName((PositionCategoryIndex)m_select_category, flag_short: false)
                : "",
        };

    private void SetupLineInfo()
    {
        m_line_info_list.Clear();
        m_item_count = m_filtered_count = 0;
        MenuType kind = SortSettingType;
        SortInfo? info = m_given.Sorting?.GetSortInfo(kind);
        ItemIconType icon_type = GetEnableDispType(m_select_disp_type, next: false);
        // Keys stand in ascending order, so a descending diameter needs them from the end.
        // Transplant is left out because OrderKeys has already applied the direction; reversing
        // again would undo it and put single parts first.
        bool is_reversed =
            info is { Sort: ResultType.SortDiameter, Order: ResultType.OrderDescending } && m_select_type != SelectType.Transplant;
        // A lone group needs no heading, except when it belongs to a combination of the style,
        // whose details are shown there.
        bool is_of_one_kind =
            m_sort_key_list.Count == 1
            && m_sort_key_type == TypePlate.SortKeyType.SortCategory
            && GetStyleComboDataBySortCategory(m_style, m_sort_key_list[0]) is null;
        foreach (int key in is_reversed ? Enumerable.Reverse(m_sort_key_list) : m_sort_key_list)
        {
            List<ItemInfo> bucket = m_item_info_dic[key];
            // Sorts the bucket itself, not a copy. The ban rank goes before the chosen sorting and
            // isn't turned by its direction, so items banned by effect and then those banned by
            // parts stay at the end, ascending or descending.
            if (info is not null)
                bucket.Sort((a, b) => Rank(a) != Rank(b) ? Rank(a) - Rank(b) : Compare(a, b, info.Sort, info.Order));
            // Without a setting there is no filter, and some groups are exempt from it.
            // CheckFilter is reached when neither holds, so info can't be null there.
            bool is_unfiltered = info is null || GetSortCategoryIgnoreFilterFlag(key);
            List<ItemInfo> shown =
            [
                .. bucket.Where(item =>
                    is_unfiltered
                    || CheckFilter(
                        item.InstanceId > 0 ? item.InstanceId : item.ItemId,
                        item.Rarity,
                        kind,
                        info!.Filter,
                        m_select_type == SelectType.InventoryGarage,
                        m_style
                    )
                ),
            ];
            // Counted before empty groups are skipped, so a group that is wholly filtered out
            // still shows in the totals.
            m_item_count += bucket.Count;
            m_filtered_count += bucket.Count - shown.Count;
            if (shown.Count == 0)
                continue;
            // -1 marks a line of icons, so a group with that key can have no heading.
            if (key != -1 && !is_of_one_kind)
                m_line_info_list.Add(new(key, icon_type, [])); // the screen says it already
            // 12 items make lines of 5, 5 and 2; a new group begins on a new line.
            foreach (ItemInfo[] five in shown.Chunk(LineItemMaxItem))
                m_line_info_list.Add(new(SortKey: -1, icon_type, [.. five]));
        }
        if (m_scroll_rect.GetComponent<ReuseScrollList>() is not { } list)
            return;
        // The cast to uint makes a negative number huge, so one test catches both ends of the
        // range. Lines outside it are as high as icons. A line without items is a heading and gets
        // 116 if its combination detail has a rank above 0, else 64.
        list.HeightOfLine = line =>
            (uint)line >= m_line_info_list.Count || m_line_info_list[line].ItemList.Count > 0 ? ICON_HEIGHT
            : MenuUtility.GetStyleComboCoditionDetailBySortCategory(m_style, m_line_info_list[line].SortKey).detail is { Rank: > 0 }
                ? HEADING_HEIGHT + COMBO_HEIGHT
            : HEADING_HEIGHT;
        list.OnUpdateItemAction = RefreshIconLine;
        // Set after the two callbacks, so that they are in place for whatever the new count sets
        // off.
        list.ItemCount = m_line_info_list.Count;

        // what may not race comes last
        static int Rank(ItemInfo info) =>
            info.Ban switch
            {
                IconParts.BanType.Parts => 2,
                IconParts.BanType.Effect => 1,
                _ => 0,
            };
    }

    private void RefreshIconLine(int line, GameObject row)
    {
        // Rows are used again for other lines, and a plate from an earlier use is then the first
        // child.
        TypePlate? plate = row.Transform.ChildCount > 0 ? row.Transform.GetChild(0).GetComponent<TypePlate>() : null;
        // A row can be asked for beyond the last line; its old plate is hidden, or it would show
        // items of another line.
        if ((uint)line >= m_line_info_list.Count)
        {
            plate.OrNull()?.GameObject.SetActive(false);
            return;
        }
        LineInfo info = m_line_info_list[line];
        // Scores are asked for here, so a machine is built for the items of rows being drawn and
        // not for the whole list at once.
        List<TypePlate.IconInfo> icons =
        [
            .. info.ItemList.Select(item => new TypePlate.IconInfo(
                item.InstanceId,
                item.ItemId,
                item.Rarity,
                item.Pit,
                upgrade: -1,
                item.FlagCheck,
                !IsActive(item),
                ScoreOf(item),
                item.InstanceId > 0 ? item.Awakenedrank : -1,
                item.Ban,
                item.IsRequire
            )),
        ];
        TypePlate.Arg arg = new()
        {
            SortKey = info.SortKey,
            SortKeyType = m_sort_key_type,
            FlagName = info.IconType == ItemIconType.Name,
            IconType = info.IconType == ItemIconType.Rarity ? ItemIconType.Text : info.IconType,
            InfoList = icons,
            Parent = row.Transform as RectTransform,
            OnClickIcon = OnClickedIcon,
            Style = m_style,
            ComboMatchCount = MatchCount(info),
        };
        // A plate that is there is filled anew; another one would pile up in the row with each
        // scroll.
        if (plate.IsAlive())
            plate.ChangePlate(arg);
        else
            plate = TypePlate.Instantiate(arg, is_on_mat: true);
        if (!plate.IsAlive())
            return;
        if (plate.GetComponent<SizeFitter>() is { } fitter)
            fitter.Enabled = false; // as wide as the list, however few icons it has
        if (plate.GetComponent<ColumnLayout>() is { } column)
            column.Pack = LineAlign.End; // a heading stands right above its icons
        plate.RectTransform?.Fill();
        plate.FillsWidth = true;
        // Undoes the hiding that an earlier call for a line out of range may have done.
        plate.GameObject.SetActive(true);
        List<IconParts> shown = [.. plate.GetComponentsInChildren<IconParts>()];
        // Items and icons are paired by their order on the plate. An item without an icon gets
        // null, so it doesn't keep one from before.
        for (int i = 0; i < info.ItemList.Count; i++)
            info.ItemList[i].Icon = i < shown.Count ? shown[i] : null;
    }

    /// <summary>
    /// Scores stand in place of rarity or style points, so another view turns them off, and with
    /// them the cost of building machines.
    /// </summary>
    private bool ShowsScores =>
        IsOfParts
        && m_select_type != SelectType.InventoryGarage // what is stored is in no machine
        && GetEnableDispType(m_select_disp_type, next: false) is ItemIconType.Rarity or ItemIconType.StylePoint;

    private static MachineSetting? OnBench => ModelMachine.GetFacade()?.SettingBuilder.OrNull()?.GetSettingsResult();

    /// <summary>Others may have come or gone with the part: its score is now that of the machine that stands there. The next one that is
    /// tried on begins again with the machine as it was.</summary>
    public void OnTriedOn(ItemInfo? item)
    {
        // Replaces the estimate of ScoreOf by the score of the machine on the bench. With no item
        // or no bench the scores stay as they are and the grid is just drawn again.
        if (item is not null && OnBench is { } machine)
            m_scores[item.InstanceId] = MenuPitboxMachineSlot.ScoreOf(machine);
        UpdateView();
    }

    /// <summary>What the player's machine would score with the part. It stands below the picture while nothing else is to be seen
    /// there.</summary>
    private string ScoreOf(ItemInfo item)
    {
        // An ID that isn't among the owned parts has no score.
        if (!ShowsScores || UserDataHolder.ItemListParts.GetItemDataByInstanceID(item.InstanceId) is not { } part)
            return "";
        if (m_scores.TryGetValue(item.InstanceId, out string? known))
            return known;
        // When tuning or pairing, the opener names the place, since a part may fit more than one;
        // other kinds take the place from the part's ID. The first value is read directly because
        // Param would give 0 for a list of one.
        int place = m_select_type is SelectType.TuneupQiv or SelectType.PairParts
            ? (int)(m_check_active_param?.FirstOrDefault() ?? 0)
            : ConvertPartsIDtoPositionID(part.itemId);
        // PutIn changes the machine it is given. Without the copy each score would build on the
        // parts tried before it, and the machine being tuned would change as the grid is drawn.
        if ((m_tuned_machine ?? CreateMachineSetting(SelectMachineSlotIndex)).DeepClone() is not { } machine)
            return "";
        PutIn(machine, place, item.InstanceId);
        return m_scores[item.InstanceId] = MenuPitboxMachineSlot.ScoreOf(machine);
    }

    /// <summary>A part that sits elsewhere on the machine changes places with the one there; what can't stay beside it comes off.</summary>
    private static void PutIn(MachineSetting machine, int place, long instance_id)
    {
        List<MachinePartsSetting> parts = machine.machinePartsSettingList;
        // Must be read before the new part is set, as the old one would be gone from its place by
        // then.
        MachineParts? replaced = parts.Find(one => one.positionId == place)?.parts;
        // The other place where this same part sits. Visual body places don't count, so a body
        // used for its looks stays there.
        MachinePartsSetting? left = parts.Find(one =>
            one.positionId != place && one.parts?.instanceId == instance_id && !RaceUtility.IsVisualBodyPartsPosition(one.positionId)
        );
        SetMachinePartSetting(machine, place, instance_id);
        // With P at place 1 and Q at place 2, putting Q at 1 moves P to 2. If place 1 was empty,
        // the entry at 2 is removed, or Q would count twice.
        if (left is not null && replaced is not null)
            left.parts = replaced;
        else if (left is not null)
            parts.Remove(left);
        // Accessories of one subcategory exclude each other: the new one stays and the others come
        // off, whatever their places.
        if (RaceUtility.IsAccessoryPosition(place) && parts.Find(one => one.positionId == place)?.parts is { } added)
            parts.RemoveAll(one =>
                one.positionId != place
                && RaceUtility.IsAccessoryPosition(one.positionId)
                && one.parts is { } other
                && ItemID.GetSubCategory(other.partsId) == ItemID.GetSubCategory(added.partsId)
            );
        // Fitting can't be tested without the builder, so the machine is then scored with all that
        // is left on it.
        if (ModelMachine.GetFacade()?.SettingBuilder.OrNull() is not { } builder)
            return;
        // Found first: whether one fits depends on all that are there.
        List<MachinePartsSetting> misfits = parts.FindAll(one =>
            !MachinePositions.Required.Contains(one.positionId) // others would take their places
            && !RaceUtility.IsVisualBodyPartsPosition(one.positionId)
            && !builder.Fits(machine, one)
        );
        parts.RemoveAll(misfits.Contains);
    }

    /// <summary>It fits. Wheels and tyres of both axles stand in one line.</summary>
    private bool IsActive(ItemInfo item) =>
        m_select_type switch
        {
            SelectType.VisualBody => MenuPitboxManager.CheckEquipParts(
                Definitions.PositionId.BODY,
                item.InstanceId,
                laser_parts_count_limit: -1
            ),
            SelectType.VisualChassis => MenuPitboxManager.CheckEquipParts(
                Definitions.PositionId.CHASSIS,
                item.InstanceId,
                laser_parts_count_limit: -1
            ),
            SelectType.TuneupQiv => MenuPitboxManager.CheckEquipParts(
                (int)(m_check_active_param?.FirstOrDefault() ?? 0),
                item.InstanceId,
                laser_parts_count_limit: -1
            ),
            SelectType.Transplant => m_check_active_param is not null
                || m_item_info_dic.GetValueOrDefault(GetPartsTransplantGroup(item.ItemId))?.Count > 1,
            SelectType.TraditionConsume when m_check_active_param is { Count: >= 2 } => CanHandOn(
                item.InstanceId < 1 ? GetDefaultBodySkillId(item.ItemId) : GetTraditionBodySkillId(item.InstanceId)
            ),
            _ => true,
        };

    /// <summary>The body doesn't have the skill yet, and only the first place takes unique ones. Further material is of the same
    /// skill.</summary>
    private bool CanHandOn(int skill) =>
        GetPartsBodySkillSlotList(Param(0))?.Exists(slot => slot.bodySkillId == skill) != true
        && (Param(1) == 0 || !CheckUniqueBodySkillType(skill))
        && (Param(2) <= 0 || Param(2) == skill);

    /// <summary>
    /// How many parts of the line's combination are matched, as counted in m_combo_match_count.
    /// </summary>
    private int MatchCount(LineInfo line)
    {
        // -1 tells the plate that there is nothing to count in this kind of grid.
        if (m_select_type != SelectType.TuneupQiv)
            return -1;
        // A heading carries its group as the key; a line of icons has -1 there and takes the group
        // of its first item, which the others share.
        int category =
            line.SortKey != -1 ? line.SortKey
            : line.ItemList.Count > 0 ? GetSortCategory(GetSortId(line.ItemList[0].ItemId))
            : -1;
        // 0 both for a group without a combination and for one that has no entry in the counts.
        return GetStyleComboDataBySortCategory(m_style, category) is { } combo
            ? m_combo_match_count?.GetValueOrDefault(combo.combinationId) ?? 0
            : 0;
    }
}
