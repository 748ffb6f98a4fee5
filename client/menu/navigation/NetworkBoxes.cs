namespace Tavrin.Client.Menu;

/// <summary>The questions of the API client as message boxes, above everything and touchable through the input cover.</summary>
internal sealed class NetworkBoxes : INetworkDialogs
{
    [BeforeFirstScene]
    internal static void Offer() => NetworkDialogs.Current = new NetworkBoxes();

    private static RectTransform? Parent => TouchCover.Instance?.ExceptionallyEnableTouchParent;

    public EngineObject? ShowMessage(string message, Action? on_closed) =>
        Parent is { } parent
            ? MenuUtility.InstantiateMessageBoxOk(message, on_closed, flag_error_se: true, parent: parent)
            : NetworkDialogs.Notice(message, on_closed);

    public EngineObject? AskRetry(string message, Action on_retry, Action on_title) =>
        Parent is { } parent
            ? MenuUtility.InstantiateMessageBox(
                "",
                message,
                false,
                "TEXT_ID_NETWORK_ERROR_TRY_RECONNECTION_RETRY",
                on_retry,
                "TEXT_ID_NETWORK_ERROR_TRY_RECONNECTION_TITLE",
                on_title,
                flag_error_se: true,
                parent: parent
            )
            : NetworkDialogs.Notice(message, on_title);

    public EngineObject? AskNewRacer(string message, Action<bool> on_answer) =>
        Parent is { } parent
            ? MenuUtility.InstantiateMessageBoxYesNo(message, on_answer, flag_error_se: true, parent: parent)
            : NetworkDialogs.Notice(message, () => on_answer(false));

    public EngineObject? AskMaintenance(string message, bool is_title, Action on_quit, Action on_information, Action on_retry)
    {
        if (Parent is not { } parent)
            return NetworkDialogs.Notice(message, on_retry);
        var arg = new SelectDialog.Arg(
            TextTable.GetText("TEXT_ID_MAINTENANCE_DIALOG_TITLE"),
            is_title ? "TEXT_ID_MAINTENANCE_DIALOG_RETRY" : "TEXT_ID_MAINTENANCE_DIALOG_BACK_TITLE",
            "TEXT_ID_MAINTENANCE_DIALOG_APPLICATION_QUIT",
            check_button_text: "TEXT_ID_MAINTENANCE_DIALOG_INFO",
            parent: parent,
            flag_button_auto_close: true
        );
        arg.OnMainButton.AddListener(on_retry);
        arg.OnSubButton.AddListener(on_quit);
        var dialog = SelectDialog.Instantiate(arg);
        arg.OnCheckButton.AddListener(() => dialog?.Close(on_information));
        if (message.Length > 0)
            dialog?.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(message)));
        return dialog;
    }
}
