/*
 * Connects the request queue with what the player sees: Offer puts an instance into
 * HTTPQueue.Flow, and through it errors are judged, dialogs opened and players led back to the
 * title. The class keeps no state of its own and hands its calls on, to NetworkErrors,
 * NetworkDialogs, MaintenanceNotice and ErrorTransition among others. Leaving takes two steps:
 * BeginLeavingToTitle prepares it, then LeaveToTitle runs the transition as a coroutine.
 */
using static Tavrin.Client.Shell.CustomMessageController;

namespace Tavrin.Client.Shell;

/// <summary>Errors of the network as the player meets them.</summary>
internal sealed class NetworkFlow : INetworkFlow
{
    public bool IsLeavingToTitle => ErrorTransition.IsInProgress;

    [BeforeFirstScene]
    internal static void Offer() => HTTPQueue.Flow = new NetworkFlow();

    public void OnAccountChanged(AccountRecord account) => AnalyticsBridge.SetUserId(account.ID.ToString());

    public bool React(HTTPConnection call) => NetworkErrors.React(call);

    public void OnRetry(string error, int retry_count) => SendMessage(Category.NetworkError, "error:{0} retry:{1}", error, retry_count);

    /// <summary>
    /// The answer is true for another try and false for the title. A result of 0 adds no number,
    /// while 504 adds "(504)"; TrimEnd drops white space left at the end.
    /// </summary>
    public EngineObject? AskRetry(int result, Action<bool> on_answer) =>
        NetworkDialogs.Current.AskRetry(
            (TextTable.GetText("TEXT_ID_NETWORK_ERROR_TRY_RECONNECTION") + (result == 0 ? "" : $"({result})")).TrimEnd(),
            () => on_answer(true),
            () => on_answer(false)
        );

    public void BeginLeavingToTitle() => ErrorTransition.ReadyTransitionTitle();

    public void LeaveToTitle() => CoroutineHelper.StartStaticCoroutine(ErrorTransition.TransitionTitle());

    public void ShowMaintenance(string message, HTTPURLGetter.OnMaintenanceDialogType dialog_type)
    {
        if (message.Length == 0)
            message = TextTable.GetText("TEXT_ID_NETWORK_UNKNOWN_ERROR");
        if (dialog_type == HTTPURLGetter.OnMaintenanceDialogType.MessageBoxOnly)
            NetworkDialogs.Current.ShowMessage(message);
        else
            MaintenanceNotice.Show(message, can_try_again: true);
    }

    public void LookAfterMaintenance()
    {
        if (MaintenanceNotice.IsSweptAway)
            MaintenanceNotice.LeaveFeature();
    }

    public void ForgetMaintenance() => MaintenanceNotice.Reset();
}
