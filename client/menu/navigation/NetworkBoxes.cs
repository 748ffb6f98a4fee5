/*
 * Registers itself before the first scene as the place where the API client's questions go. Each
 * method looks up the touch cover's parent and builds its box there; while there is none, it falls
 * back to NetworkDialogs.Notice, which takes the message and a single callback. What was put up is
 * returned to the caller.
 */
namespace Tavrin.Client.Menu;

/// <summary>The questions of the API client as message boxes, above everything and touchable through the input cover.</summary>
internal sealed class NetworkBoxes : INetworkDialogs
{
    [BeforeFirstScene]
    internal static void Offer() => NetworkDialogs.Current = new NetworkBoxes();

    /// <summary>
    /// Looked up for each question, since the cover can be absent when this object is registered.
    /// </summary>
    private static RectTransform? Parent => TouchCover.Instance?.ExceptionallyEnableTouchParent;

    public EngineObject? ShowMessage(string message, Action? on_closed) =>
        Parent is { } parent
            ? MenuUtility.InstantiateMessageBoxOk(message, on_closed, flag_error_se: true, parent: parent)
            : NetworkDialogs.Notice(message, on_closed);

    public EngineObject? AskRetry(string message, Action on_retry, Action on_title)
    {
        // The notice offers no choice, so without a parent the way to the title is the one that
        // remains.
        if (Parent is not { } parent)
            return NetworkDialogs.Notice(message, on_title);
        SelectDialog? question = MenuUtility.InstantiateMessageBox(
            title: "",
            message,
            flag_message_center: false,
            "TEXT_ID_NETWORK_ERROR_TRY_RECONNECTION_RETRY",
            on_retry,
            "TEXT_ID_NETWORK_ERROR_TRY_RECONNECTION_TITLE",
            on_title,
            flag_error_se: true,
            parent: parent
        );
        question?.TakeReturn();
        return question;
    }

    /// <summary>
    /// Without a box nobody can say yes, so the answer is false.
    /// </summary>
    public EngineObject? AskNewRacer(string message, Action<bool> on_answer) =>
        Parent is { } parent
            ? MenuUtility.InstantiateMessageBoxYesNo(message, on_answer, flag_error_se: true, parent: parent)
            : NetworkDialogs.Notice(message, () => on_answer(false));

    public EngineObject? AskMaintenance(string message, bool is_title, Action on_quit, Action on_information, Action on_retry)
    {
        if (Parent is not { } parent)
            return NetworkDialogs.Notice(message, on_retry);
        // Declared ahead of the call because Answer captures the variable; it is read when a
        // button is pressed, not when the lambdas are made.
        SelectDialog? dialog = null;
        return dialog = EntranceDialog.InstantiateMaintenanceDialog(
            message,
            is_title,
            () => Answer(on_quit),
            () => Answer(on_information),
            () => Answer(on_retry),
            parent
        );

        // The chosen action is handed to Close instead of being called here.
        void Answer(Action answer)
        {
            SoundUtility.PlayMenuSE_NORMALDECIDE();
            dialog?.Close(answer);
        }
    }
}
