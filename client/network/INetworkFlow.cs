namespace Tavrin.Client.Network;

/// <summary>What the API client leaves to the game above it: what the player is told and asked, and the way back to the title.</summary>
public interface INetworkFlow
{
    /// <summary>The player is on the way to the title; nothing is sent meanwhile.</summary>
    bool IsLeavingToTitle { get; }

    /// <summary>Another account plays from now on.</summary>
    void OnAccountChanged(AccountRecord account);

    /// <summary>Tells of a server's error. Answers whether it ends the flow: everything is dropped then, and the title follows.</summary>
    bool React(HTTPConnection call);

    /// <summary>A request got no answer and may be sent again.</summary>
    void OnRetry(string error, int retry_count);

    /// <summary>Answers the question, if there is one: it may be swept away with all dialogs.</summary>
    EngineObject? AskRetry(int result, Action<bool> on_answer);

    /// <summary>From this call on <see cref="IsLeavingToTitle"/> holds.</summary>
    void BeginLeavingToTitle();

    void LeaveToTitle();

    void ShowMaintenance(string message, HTTPURLGetter.OnMaintenanceDialogType dialog_type);

    /// <summary>Called while a maintenance lasts: its notice may have been swept away, and then nobody can answer it.</summary>
    void LookAfterMaintenance();

    /// <summary>There is no notice any more.</summary>
    void ForgetMaintenance();
}
