/*
 * Raises the style limit of one target part by using up the selected parts, and switches the
 * inventory list between its normal, raising and unpacking forms. changeListType enters the
 * raising form with the first selected part as target and keeps that target in m_prev_manager,
 * where Target and the limits read it. executeStyleLvOverLimit asks for confirmation, sends the
 * request, synchronises the parts and shows the result scene before the list is rebuilt. A detour
 * to unopened items packs the target away and restores it on the way back.
 */
using Tavrin.Protocol.Master;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// A body's style is raised past its limit with other parts. The list changes for that in place, and for unpacking material once more.
public sealed partial class MenuInventoryList
{
    /// <summary>
    /// Looked up anew at each use, so the steps left follow the part's data once it has been
    /// synchronised. null when the list wasn't opened for a target or the part is gone.
    /// </summary>
    private Item? Target =>
        m_prev_manager is StyleLvOverLimitParam { TargetInstanceId: > 0 } param
            ? MenuUtility.GetItemDataParts(param.TargetInstanceId)
            : null;

    private static StyleInfo? StyleOf(Item part) => GetStyleLvInfoByBodyParts(part.itemId, part.rarity, part.styleLevelOverLimitCount);

    /// <summary>
    /// Holds the target's id while raising; in other lists the result is null and not an empty
    /// list.
    /// </summary>
    private List<long>? getIgnoreIdList() =>
        m_select_item_type == ListType.StyleLvOverLimit && m_prev_manager is StyleLvOverLimitParam param ? [param.TargetInstanceId] : null;

    /// <summary>
    /// Gives null outside the raising list, and also when the target can't be found.
    /// </summary>
    private StyleMaster? getTargetStyleMaster() =>
        m_select_item_type == ListType.StyleLvOverLimit && Target is { } target
            ? MasterDataHolder.MasterDataStyle?.GetData(GetItemStyleId(target.itemId))
            : null;

    /// <summary>Steps that are left.</summary>
    private int getStyleLvOverLimitMax() =>
        Target is { } target && StyleOf(target) is { } style ? GetCountStyleLevelOverLimit(style, target.rarity) : 0;

    /// <summary>
    /// Needs the target, its style and the manager, and keeps all three for the callbacks, so
    /// request and result scene refer to the same part even if m_prev_manager changes meanwhile.
    /// </summary>
    private void executeStyleLvOverLimit(Action<bool>? on_finished = null)
    {
        if (Target is not { } target || StyleOf(target) is not { } style || m_manager is not { } manager)
            return;
        // Clones are taken because the used parts leave the player's data while dialog, request
        // and result still need them. Ids without data are dropped, so the number of steps comes
        // from material and not from the selection.
        List<Item> material =
        [
            .. m_select_info_list.Select(static one => MenuUtility.GetItemDataParts(one.Id)?.DeepClone()).OfType<Item>(),
        ];
        if (material.Count == 0)
        {
            on_finished?.Invoke(false);
            return;
        }
        if (
            InstantiateSelectDialog("TEXT_ID_STYLE_LV_OVER_LIMIT", "TEXT_ID_OK", Execute, "TEXT_ID_CANCEL", () =>
                on_finished?.Invoke(false)
            )
            is not { } dialog
        )
            return;
        dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_STYLE_LV_OVER_LIMIT_FINAL_CONFIRM", flag_center: true)));
        dialog.AddPartsObj(InstantiateSpacer(Spacer.SpacerType.Large));
        dialog.AddPartsObj(
            TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleS, "TEXT_ID_STYLE_LV_OVER_LIMIT_CONFIRM_TARGET_TITLE"))
        );
        dialog.AddPartsObj(InstantiateSpacer());
        // Each used part raises the highest level by one: a maximum of 20 with 3 parts is shown as
        // 20 to 23.
        dialog.AddPartsObj(
            SpendLayout.Instantiate(
                new SpendLayout.Arg(
                    target.itemId,
                    target.rarity,
                    "TEXT_ID_STYLE_LV_OVER_LIMIT_CONSUME_ITEM_DESCRIPTION",
                    style.MaxLv,
                    style.MaxLv + material.Count,
                    FlagArrow: true
                )
            )
        );
        dialog.AddPartsObj(InstantiateSpacer(Spacer.SpacerType.Large));
        dialog.AddPartsObj(
            TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleS, "TEXT_ID_STYLE_LV_OVER_LIMIT_CONFIRM_CONSUME_TITLE"))
        );
        dialog.AddPartsObj(InstantiateSpacer());
        dialog.AddPartsObj(
            TypePlate.Instantiate(
                new TypePlate.Arg
                {
                    IconType = ItemIconType.Rarity,
                    InfoList = GetItemIconInfoList(material, parts_pit_list: null),
                    FlagCenter = true,
                }
            )
        );

        // Runs on OK. The instance ids come from the clones, so exactly the parts shown in the
        // dialog are used up.
        void Execute() =>
            manager.RequestStyleLvOverLimit(target.instanceItemId, [.. material.Select(static part => part.instanceItemId)], is_raised =>
            {
                // On failure the list is checked against what is still owned, and the caller hears
                // false.
                if (!is_raised || IsDestroyed)
                {
                    SeeWhatIsLeft();
                    on_finished?.Invoke(false);
                }
                else
                    WaitSynchronizeItem(m_scene_object, CATEGORY_PARTS, flag_set_dirty: true, () =>
                    {
                        setupStatus(null);
                        // The style was read before the request, so this is the count before the
                        // raise. With a maximum of 22, a count of 2 and 3 parts, the result scene
                        // gets 22 - 2 = 20 as the base, 2 as the old count and 5 as the new one.
                        int before = style.OverLimitCount;
                        MenuUpgradeEvolutionResult.AddScene(
                            target,
                            () =>
                            {
                                if (IsDestroyed)
                                    return;
                                // The selected parts have been used up, so their entries have to
                                // go before the list is built again.
                                ClearSelection();
                                Relist();
                            },
                            () =>
                            {
                                // Success is reported from the result scene's second callback,
                                // apart from the rebuilding of the list in the first.
                                if (!IsDestroyed)
                                    on_finished?.Invoke(true);
                            },
                            style.MaxLv - before,
                            before,
                            before + material.Count
                        );
                    });
            });
    }

    /// <summary>
    /// Looks up the way from the present list to the wanted one. Entering the raising list needs a
    /// selected part; the detour to unopened items stores list type, category and target, and the
    /// way back takes the target out again. Returning to the normal list opens the details of the
    /// raised part. The table is evaluated before any field changes, since it reads the selection
    /// and the old m_prev_manager.
    /// </summary>
    private void changeListType(ListType wanted)
    {
        (TabType tab, int category, object? prev, long detail)? next = (m_select_item_type, wanted, m_prev_manager) switch
        {
            (ListType.InventoryQiv, ListType.StyleLvOverLimit, _) when m_select_info_list.FirstOrDefault() is { } first => (
                TabType.StyleLvOverLimit,
                ALL,
                new StyleLvOverLimitParam { TargetInstanceId = first.Id },
                0
            ),
            (ListType.StyleLvOverLimit, ListType.SubInventoryUnopened, _) => (
                TabType.Open,
                ConvertPositionCategoryIndexToPostionId(m_select_category_type),
                new SubInventoryParamInfo
                {
                    ListType = m_select_item_type,
                    SelectCategory = m_select_category_type,
                    PrebManager = m_prev_manager,
                },
                0
            ),
            (ListType.StyleLvOverLimit, ListType.InventoryQiv, StyleLvOverLimitParam target) => (
                TabType.Detail,
                ALL,
                null,
                target.TargetInstanceId
            ),
            (ListType.SubInventoryUnopened, ListType.StyleLvOverLimit, SubInventoryParamInfo detour) => (
                TabType.StyleLvOverLimit,
                ALL,
                detour.PrebManager,
                0
            ),
            _ => null,
        };
        // A change that isn't in the table leaves the fields and the grid as they are.
        if (next is not { } to)
            return;
        // Taken before the fields below change, so that it names the grid shown now and can't
        // follow the new list type.
        SceneID grid = MenuPitboxSelectItem.GetSceneId(GridSize);
        m_select_item_type = wanted;
        m_default_select_category = to.category;
        m_prev_manager = to.prev;
        m_select_item = null;
        // Ids may mean something else in the new list, instance ids in one and item ids in the
        // other. The target's id has already been saved in to.prev.
        m_select_info_list.Clear();
        m_status.OrNull()?.SetActiveAnimation(false, on_finished: null);
        // With no grid on screen there is nothing to wait for, so loading starts at once.
        if (SceneStock.GetSceneObject(grid) is not { } shown)
        {
            Reload();
            return;
        }
        // The listener is attached before the grid is closed, so its end can't be missed. The new
        // list is loaded after the old grid has finished.
        shown.OnFinished.AddListener(_ => Reload());
        m_scene_object.CloseScene(grid);

        void Reload()
        {
            if (IsDestroyed)
                return;
            // Replaces three values of the opening parameters and keeps the others. SelectId is 0
            // except on the way back to the normal list, where it is the target's instance id.
            m_opening = m_opening with { TabType = to.tab, SelectId = to.detail, Rarity = 0 };
            Fetch(AskForList, Setup);
        }
    }
}
