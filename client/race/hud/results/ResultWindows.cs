/*
 * Builds the dialogs of the result screens through MenuUtility and hands them to the caller, or
 * null when a dialog can't be made or there is nothing to list. The choice dialog gets a button
 * for each text, while the two message boxes join their names into one text, a line for each part
 * or reward.
 */
using Tavrin.Client.Menu;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Dialogs of the result screens.</summary>
internal static class ResultWindows
{
    /// <summary>A key for each text; a choice ends the dialog.</summary>
    public static SelectDialog? SelectText(string title, List<string> texts, Action<int> on_selected, Action on_cancel)
    {
        if (MenuUtility.InstantiateSelectDialog(title, "", null, "TEXT_ID_CANCEL", on_cancel) is not { } dialog) return null;
        for (int i = 0; i < texts.Count; i++)
        {
            // The for loop has a single i for all its lambdas, so without this copy a press on any
            // button would report texts.Count.
            int index = i;
            var arg = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Normal, texts[i]);
            arg.OnExecuteMain.AddListener(() =>
            {
                // The callback runs while the dialog still exists, and only then is the dialog
                // destroyed.
                on_selected(index);
                SelectDialog.Destroy(dialog);
            });
            dialog.AddPartsObj(ButtonLayout.Instantiate(arg));
        }
        return dialog;
    }

    /// <summary>What a machine is built of.</summary>
    public static SelectDialog? MachineDetail(MachineSetting? setting, Action on_finished) =>
        setting is null ? null : MenuUtility.InstantiateMessageBoxOk(string.Join('\n', setting.machinePartsSettingList.Select(static part => MenuUtility.GetItemName(part.parts?.partsId ?? 0)).OfType<string>()), on_finished, setting.name);

    /// <summary>None when there is nothing to show.</summary>
    public static SelectDialog? Rewards(List<SimpleItem>? rewards, Action on_finished) =>
        rewards is not { Count: > 0 } ? null : MenuUtility.InstantiateMessageBoxOk(string.Join('\n', rewards.Select(static item => $"{MenuUtility.GetItemName(item.itemId)} x{item.quantity:#,0}")), on_finished, "TEXT_ID_UI_REWARDS");
}
