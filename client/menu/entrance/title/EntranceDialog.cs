/*
 * Builds the dialogs for terms, game balance, download and maintenance, and hands each choice to
 * the caller's actions. Simple questions go through MenuUtility's message boxes; terms and
 * maintenance need more buttons, so they are put together from parts with AddMessage and
 * AddButton. Nothing is decided or stored here, and the methods may return null when no dialog
 * could be made.
 */
using System.Globalization;

namespace Tavrin.Client.Menu;

/// <summary>The dialogs on the way into the game.</summary>
public static class EntranceDialog
{
    public static SelectDialog? InstantiateTermsOfServiceDialog(URLList url_list, Action on_execute, Action on_sub, RectTransform? parent)
    {
        var arg = new SelectDialog.Arg(
            "TEXT_ID_TERMS_OF_SERCIVE_DIALOG_TITLE",
            "TEXT_ID_TERMS_OF_SERCIVE_DIALOG_YES",
            "TEXT_ID_TERMS_OF_SERCIVE_DIALOG_NO",
            parent: parent,
            flag_button_auto_close: true
        );
        // The listeners are added to the Arg before the dialog is made from it.
        arg.OnMainButton.AddListener(on_execute);
        arg.OnSubButton.AddListener(on_sub);
        // No dialog means that neither action will ever be called.
        if (SelectDialog.Instantiate(arg) is not { } dialog)
            return null;
        AddMessage(dialog, TextTable.GetText("TEXT_ID_TERMS_OF_SERCIVE_DIALOG_MESSAGE"), is_centred: false);
        AddPage("TEXT_ID_TERMS_OF_SERCIVE_DIALOG_TERMS", URLList.Destination.TermsOfService);
        AddPage("TEXT_ID_PRIVACY_POLICY_DIALOG_TITLE", URLList.Destination.PrivacyPolicy);
        AddPage("TEXT_ID_GLOBAL_CONSENT_DIALOG_TITLE", URLList.Destination.GlobalConsent);
        return dialog;

        // These buttons only open a page in the browser; they aren't an answer, so on_execute and
        // on_sub stay with the two main buttons. The address is looked up at the tap.
        void AddPage(string text, URLList.Destination page) => AddButton(dialog, ButtonLayout.ButtonLayoutType.Large, text, () =>
            {
                BrowserPage.Open(url_list.GetURL(page));
                SoundUtility.PlayMenuSE_NORMALDECIDE();
            });
    }

    public static SelectDialog? InstantiateGameBalanceDialog(Action on_execute, Action on_sub, RectTransform? parent) =>
        MenuUtility.InstantiateMessageBox(
            "TEXT_ID_GAME_BALANCE_DIALOG_TITLE",
            "TEXT_ID_GAME_BALANCE_DIALOG_MESSAGE",
            flag_message_center: false,
            "TEXT_ID_GAME_BALANCE_DIALOG_YES",
            on_execute,
            "TEXT_ID_GAME_BALANCE_DIALOG_NO",
            on_sub,
            parent: parent
        );

    /// <summary>Without anything to download it only says so.</summary>
    /// <param name="dl_size">Bytes.</param>
    public static SelectDialog? InstantiateDownloadAssetBundleDialog(Action on_execute, Action? on_sub, long dl_size, RectTransform? parent)
    {
        // The only button runs on_sub, and on_execute isn't called. A caller that has to go on
        // with nothing to download must do so in on_sub.
        if (dl_size == 0)
            return MenuUtility.InstantiateMessageBoxOk("TEXT_ID_DOWNLOAD_ASSET_BUNDLE_DIALOG_NOUPDATE", on_sub, parent: parent);
        // Decimal megabytes with two places and a point in any language: 12,345,678 bytes give
        // "12.35", and 4,000 bytes give "0.00".
        string megabytes = (dl_size / 1_000_000f).ToString("F2", CultureInfo.InvariantCulture);
        // The number has to be put into the text first, so the finished text is handed over where
        // the game balance dialog gives an id.
        return MenuUtility.InstantiateMessageBox(
            "TEXT_ID_DOWNLOAD_ASSET_BUNDLE_DIALOG_TITLE",
            TextTable.GetText("TEXT_ID_DOWNLOAD_ASSET_BUNDLE_DIALOG_MESSAGE", megabytes),
            flag_message_center: true,
            "TEXT_ID_DOWNLOAD_ASSET_BUNDLE_DIALOG_YES",
            on_execute,
            "TEXT_ID_CANCEL",
            on_sub,
            parent: parent
        );
    }

    /// <param name="is_title">The last button tries again there; elsewhere it leads there.</param>
    public static SelectDialog? InstantiateMaintenanceDialog(
        string message,
        bool is_title,
        Action onQuit,
        Action onInformation,
        Action onRetry,
        RectTransform? parent
    )
    {
        // Three choices are more than the main and sub button can hold, so the Arg has only a
        // title and all three are added as parts.
        if (SelectDialog.Instantiate(new SelectDialog.Arg("TEXT_ID_MAINTENANCE_DIALOG_TITLE", parent: parent)) is not { } dialog)
            return null;
        AddMessage(dialog, message, is_centred: true);
        AddButton(dialog, ButtonLayout.ButtonLayoutType.Normal, "TEXT_ID_MAINTENANCE_DIALOG_APPLICATION_QUIT", onQuit);
        AddButton(dialog, ButtonLayout.ButtonLayoutType.Normal, "TEXT_ID_MAINTENANCE_DIALOG_INFO", onInformation);
        // Only the label depends on is_title. onRetry is called either way, so the caller has to
        // pass an action that fits the label.
        AddButton(
            dialog,
            ButtonLayout.ButtonLayoutType.Normal,
            is_title ? "TEXT_ID_MAINTENANCE_DIALOG_RETRY" : "TEXT_ID_MAINTENANCE_DIALOG_BACK_TITLE",
            onRetry
        );
        return dialog;
    }

    private static void AddMessage(SelectDialog dialog, string message, bool is_centred)
    {
        // An empty message adds no text part, but the spacer still comes.
        if (message.Length > 0)
            dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(message, is_centred)));
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
    }

    private static void AddButton(SelectDialog dialog, ButtonLayout.ButtonLayoutType type, string text, Action on_click)
    {
        // The action has to be in the Arg before the button is made from it. What a tap does
        // beyond on_click, such as closing the dialog, is left to the caller.
        var arg = new ButtonLayout.Arg(type, text);
        arg.OnExecuteMain.AddListener(on_click);
        dialog.AddPartsObj(ButtonLayout.Instantiate(arg));
    }
}
