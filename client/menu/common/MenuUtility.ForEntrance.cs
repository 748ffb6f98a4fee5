/*
 * Offers small helpers that mostly stand alone: the selected machine slot, access to the player's
 * machines, marking an item's list dirty, copying to the clipboard and two confirm boxes. The slot
 * index is the only state held here, and it is static, so it outlives a screen until someone sets
 * it again.
 */
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What the way into the game needs of the menu helpers. Goes when the helpers themselves bring these.
public static partial class MenuUtility
{
    public static int SelectMachineSlotIndex { get; set; }

    public static void ResetInfo() { }

    /// <summary>
    /// Returns the category even when no list belongs to it, so the caller needn't work it out
    /// again.
    /// </summary>
    public static int SetDirty(int item_id)
    {
        int category = ItemID.GetCategory(item_id);
        UserDataHolder.GetItemListCategory(category)?.SetDirty(item_id);
        return category;
    }

    /// <summary>
    /// An index below 0 or past the end gives null.
    /// </summary>
    public static Machine? GetMachine(int slot_index) => UserDataHolder.MachineList.Body.machineList.ElementAtOrDefault(slot_index);
    /// <summary>
    /// -1 says that the list has no body yet, as opposed to 0 for a player without machines.
    /// </summary>
    public static int GetMachineCount() => UserDataHolder.MachineList is { HasBody: true } list ? list.Body.machineList.Count : -1;

    public static void CopyToClipBoard(string? data)
    {
        // With nothing to copy, the clipboard keeps its content and no toast appears.
        if (string.IsNullOrEmpty(data)) return;
        App.Current.Input.Clipboard = data;
        PlatformToast.Show(TextTable.GetText("TEXT_ID_COPY_TO_CLIPBOARD"));
    }

    public static SelectDialog? InstantiateConfirmItemList(string message, List<SimpleItem?>? item_list, string text_main, Action? on_main, string text_close, Action? on_close, SelectDialog.DialogType dialog_type = SelectDialog.DialogType.Normal) =>
        InstantiateMessageBox("", message, true, text_main, on_main, text_close, on_close);

    public static SelectDialog? InstantiateConfirmBackTitle(Action<bool>? on_finished = null) => InstantiateMessageBoxYesNo("TEXT_ID_OPTION_CONFIRM_TITLE", yes =>
    {
        // The change to the title scene is asked for before on_finished runs, and on_finished
        // hears both answers.
        if (yes) SceneStock.GetActiveSceneObject()?.FadeScene(SceneID.Title);
        on_finished?.Invoke(yes);
    }, "TEXT_ID_OPTION_TOP_TITLE");
}
