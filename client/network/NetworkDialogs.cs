using Tavrin.Client.Shell;

namespace Tavrin.Client.Network;

/// <summary>
/// The questions that the API client asks of the player, above everything and touchable through the input cover. Each answers its
/// dialog, if it has one: a question that was swept away with all dialogs is noticed by that.
/// </summary>
public interface INetworkDialogs
{
    EngineObject? ShowMessage(string message, Action? on_closed = null);

    EngineObject? AskRetry(string message, Action on_retry, Action on_title);

    EngineObject? AskMaintenance(string message, bool is_title, Action on_quit, Action on_information, Action on_retry);
}

public static class NetworkDialogs
{
    /// <summary>Set by the screens. Before that, and in a run without screens, a notice leads back to the title.</summary>
    public static INetworkDialogs Current { get; set; } = new Notices();

    private sealed class Notices : INetworkDialogs
    {
        public EngineObject? ShowMessage(string message, Action? on_closed)
        {
            ErrorNotice.Show(message, false, () => on_closed?.Invoke());
            return null;
        }

        public EngineObject? AskRetry(string message, Action on_retry, Action on_title) => ShowMessage(message, on_title);

        public EngineObject? AskMaintenance(string message, bool is_title, Action on_quit, Action on_information, Action on_retry) =>
            ShowMessage(message, on_retry);
    }
}
