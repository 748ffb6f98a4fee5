/*
 * Lets the player confirm an evolution, sends the request and shows the outcome.
 * InstantiateEvolutionDialog waits for the material counts, opens the dialog and runs the lesson
 * over it. The dialog works out once, while it is built, which materials are taken, and keeps that
 * list for the request's answer. On success OnEvolved applies the change to the local entries,
 * marks the lists dirty and adds the result scene; after a refusal the counts are waited for again
 * before the screen is told.
 */
using Tavrin.Protocol.Master;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// Raising a part to its next rarity.
public static partial class MenuUtility
{
    /// <param name="on_finish">When the result was seen, or the server has refused: the screen shows the part as its entry says now.</param>
    /// <param name="on_obtain">The player wants to go where material can be had; none = isn't offered.</param>
    public static void InstantiateEvolutionDialog(
        ItemInfo? item_info,
        MenuPitboxManager? manager,
        Action? on_execute,
        Action<ItemInfo?>? on_finish,
        Action<EvolutionAvailableItemObtainType, int, int>? on_obtain
    )
    {
        if (item_info is null || manager is null)
            return;
        // The dialog reads the quantities only while it is built, so they must be there before it
        // opens.
        WhenMaterialIsCounted(() =>
        {
            SelectDialog? dialog = Open();
            RunEvolutionLesson(
                dialog,
                is_cleared =>
                {
                    // The dialog may be missing or already gone when the lesson ends, hence
                    // OrNull. After a cleared lesson a new one is built from counts waited for
                    // again, since an open dialog doesn't recompute its amounts.
                    dialog.OrNull()?.Close();
                    if (is_cleared)
                        WhenMaterialIsCounted(() => Open());
                },
                flag_enable_web_view: false
            );
        });

        void WhenMaterialIsCounted(Action on_counted) =>
            WaitSynchronizeItem(manager.SceneObject, Definitions.Item.CATEGORY_EVOLUTION, flag_set_dirty: false, on_counted);

        SelectDialog? Open() => instantiateEvolutionDialog(item_info, manager, on_execute, on_finish, on_obtain);
    }

    /// <summary>
    /// The first pass comes with the web view switched off, so it ends in the else branch and, once
    /// cleared, runs the lesson again with it on. on_finished is handed over only in the web view
    /// branch, so the dialog isn't reopened between the passes.
    /// </summary>
    private static void RunEvolutionLesson(SelectDialog? dialog, Action<bool> on_finished, bool flag_enable_web_view) =>
        MenuTutorialManager.ExecuteTutorial(
            (_, _, _, flag_webview) =>
            {
                if (flag_enable_web_view && flag_webview)
                {
                    SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.WebView, URLList.Destination.HowToSetting1);
                    MenuTutorialManager.ClearTutorial(on_finished);
                }
                else
                    MenuTutorialManager.ClearTutorial(is_cleared =>
                    {
                        if (is_cleared) // else the same words would come again
                            RunEvolutionLesson(dialog, on_finished, flag_enable_web_view: true);
                    });
            },
            dialog,
            Footer.SceneNameParam.Evolution
        );

    private static SelectDialog? instantiateEvolutionDialog(
        ItemInfo item_info,
        MenuPitboxManager manager,
        Action? on_execute,
        Action<ItemInfo?>? on_finish,
        Action<EvolutionAvailableItemObtainType, int, int>? on_obtain
    )
    {
        // A part that is no longer in the list gets no dialog.
        if (UserDataHolder.ItemListParts.GetItemDataByInstanceID(item_info.InstanceId) is not { } part)
            return null;
        // Filled by the loop further down, after the button callbacks were made. They share this
        // same list, so OnEvolved sees the final amounts.
        List<(int item_id, int quantity)> used = [];
        bool is_enough = true;
        SelectDialog? dialog = InstantiateSelectDialog(
            "TEXT_ID_EVOLUTION",
            "TEXT_ID_OK",
            () =>
            {
                on_execute?.Invoke();
                // The part can change while the dialog stands open, so its rarity is compared with
                // the one shown. The last callback copies the newer rarity into item_info before
                // on_finish hands it to the screen.
                WhenStillAsShown(
                    manager.SceneObject,
                    part,
                    now => now.rarity == item_info.Rarity,
                    Evolve,
                    now =>
                    {
                        item_info.Rarity = now.rarity;
                        on_finish?.Invoke(item_info);
                    }
                );
            },
            "TEXT_ID_CANCEL",
            on_sub: null
        );
        if (dialog is null)
            return null;
        dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_EVOLUTION_DIALOG_TITLE", flag_center: true)));
        var rank = MenuUpgradeEvolutionRank.Instantiate(null);
        rank?.ChangeInfo(part);
        dialog.AddPartsObj(rank);
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large)) is not { } list)
            return dialog;
        dialog.AddPartsObj(list);
        // One requirement for each row of the current rarity, with the highest available type on
        // top.
        foreach (
            ItemEvolutionLevelMaster level in (MasterDataHolder.ItemEvolutionLevel?.Rows ?? [])
                .Where(row => row.itemRarity == item_info.Rarity)
                .OrderByDescending(static row => row.evolutionAvailableType)
        )
        {
            int remaining = level.itemQuantity;
            foreach (int id in GetEvolutionAvailableItems(level.evolutionAvailableType, item_info.ItemId))
            {
                // Takes from the items in turn until the need is met. For a need of 10 with 4 and
                // 20 held, it takes 4 and then 6, leaving 0. With 4 and 3 held, 3 remain and the
                // requirement isn't met. An item of which 0 is taken still gets its plate, so its
                // places can be looked up.
                int taken = Math.Min(remaining, UserDataHolder.ItemListEvolution.GetItemQuantity(id));
                remaining -= taken;
                used.Add((id, taken));
                var places = new ObtainPointInfo
                {
                    EvolutionAvailableType = level.evolutionAvailableType,
                    ItemId = id,
                    ObtainPointList = GetActiveItemEvolutionObtainPointMasterList(id),
                };
                var plate = MenuUpgradeEvolutionItemPlate.Instantiate(null);
                plate?.ChangeInfo(
                    MasterDataHolder.Item?.GetItemData(id),
                    taken,
                    on_obtain is null ? null : () => ShowPlaces(dialog, places, on_obtain)
                );
                if (plate is not null)
                    list.AddPlateObj(plate.GameObject);
            }
            var total = MenuUpgradeEvolutionConsumeExpPlate.Instantiate(null);
            total?.ChangeInfo(level, remaining == 0);
            if (total is not null)
                list.AddPlateObj(total.GameObject);
            // One unmet requirement is enough: a later one that is met can't turn this back to
            // true.
            is_enough &= remaining == 0;
        }
        if (is_enough)
            return dialog;
        dialog.AddPartsObj(
            TextLayout.Instantiate(
                new TextLayout.Arg(GetColorText(TextTable.GetText("TEXT_ID_ATTENTION_EVOLUTION_ITEM"), WARNING_COLOR), flag_center: true)
            )
        );
        // Only the main button is locked. The dialog stays open to cancel and to look for places.
        if (dialog.ButtonLayout?.GetMainButtonObject()?.GetComponent<ButtonEx>() is { } key)
            key.IsInteractable = false;
        return dialog;

        // Works with the instance id and looks the part up again when the answer comes, so the
        // changes go to the entry that is in the list by then, not to the one read when the dialog
        // was built.
        void Evolve() => manager.RequestEvolutionItem(part.instanceItemId, is_done =>
            {
                if (!is_done)
                    WaitSynchronizeItem(manager.SceneObject, Definitions.Item.CATEGORY_EVOLUTION, flag_set_dirty: false, () =>
                    {
                        if (UserDataHolder.ItemListParts.GetItemDataByInstanceID(part.instanceItemId) is not null)
                            on_finish?.Invoke(item_info); // it may no longer be offered
                    });
                else if (UserDataHolder.ItemListParts.GetItemDataByInstanceID(part.instanceItemId) is { } evolved)
                    OnEvolved(item_info, evolved, used, on_finish);
            });
    }

    private static void ShowPlaces(
        SelectDialog dialog,
        ObtainPointInfo places,
        Action<EvolutionAvailableItemObtainType, int, int> on_obtain
    )
    {
        // Hidden, not closed, so that cancelling the list brings it back as it was. Choosing a
        // place destroys it, since the player leaves the screen.
        dialog.GameObject.SetActive(false);
        InstantiateObtainListDialog(
            [places],
            (type, param1, param2) =>
            {
                SelectDialog.Destroy(dialog);
                on_obtain(type, param1, param2);
            },
            () =>
            {
                // The dialog can have been destroyed while the list stood open.
                if (dialog != null)
                    dialog.GameObject.SetActive(true);
            }
        );
    }

    /// <summary>
    /// Repeats the evolution on the local entries, so the result scene and on_finish already work
    /// with the new values. The changes come before the dirty marks and the scene, which reads the
    /// part.
    /// </summary>
    private static void OnEvolved(ItemInfo item_info, Item part, List<(int item_id, int quantity)> used, Action<ItemInfo?>? on_finish)
    {
        // The stock may have shrunk since the amounts were worked out: with 5 left and 6 to take
        // it stops at 0.
        foreach ((int item_id, int quantity) in used)
            if (UserDataHolder.ItemListEvolution.GetItemData(item_id) is { } material)
                material.quantity = Math.Max(0, material.quantity - quantity);
        part.rarity++;
        part.evolutionLevel++;
        // on_finish gets item_info and not the part, so it has to carry the new rarity too.
        item_info.Rarity = part.rarity;
        UserDataHolder.ItemListParts.SetDirty(part.itemId);
        foreach ((int item_id, _) in used)
            UserDataHolder.ItemListEvolution.SetDirty(item_id);
        UserDataHolder.MachineList.SetDirty();
        TrackingWrapper.Evolution(part.rarity);
        MenuUpgradeEvolutionResult.AddScene(
            part,
            () => on_finish?.Invoke(item_info),
            () => MenuMissionTop.CheckBeginnerMissionClear(),
            base_level: 0,
            over_limit_before: 0,
            over_limit_after: 0
        );
    }
}
