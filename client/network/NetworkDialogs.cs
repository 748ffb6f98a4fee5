using Tavrin.Client.Shell;

namespace Tavrin.Client.Network;

/// <summary>The questions that the API client asks of the player, above everything and touchable through the input cover.</summary>
public interface INetworkDialogs
{
    void ShowMessage(string message, Action? on_closed = null);

    void AskRetry(string message, Action on_retry, Action on_title);

    void AskMaintenance(string message, bool is_title, Action on_quit, Action on_information, Action on_retry);
}

public static class NetworkDialogs
{
    /// <summary>Set by the screens. Before that, and in a run without screens, a notice leads back to the title.</summary>
    public static INetworkDialogs Current { get; set; } = new Notices();

    private sealed class Notices : INetworkDialogs
    {
        public void ShowMessage(string message, Action? on_closed) => ErrorNotice.Show(message, false, () => on_closed?.Invoke());

        public void AskRetry(string message, Action on_retry, Action on_title) => ErrorNotice.Show(message, false, on_title);

        public void AskMaintenance(string message, bool is_title, Action on_quit, Action on_information, Action on_retry) =>
            ErrorNotice.Show(message, false, on_retry);
    }
}
