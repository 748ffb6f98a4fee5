namespace Tavrin.Client.Shell;

/// <summary>
/// The questions that the API client asks of the player, above everything and touchable through the input cover. Each answers its
/// dialog, if it has one: a question that was swept away with all dialogs is noticed by that.
/// </summary>
public interface INetworkDialogs
{
    EngineObject? ShowMessage(string message, Action? on_closed = null);

    EngineObject? AskRetry(string message, Action on_retry, Action on_title);

    EngineObject? AskNewRacer(string message, Action<bool> on_answer);

    EngineObject? AskMaintenance(string message, bool is_title, Action on_quit, Action on_information, Action on_retry);
}

public static class NetworkDialogs
{
    /// <summary>The menu gives its message boxes when it is there; tests answer in the player's place.</summary>
    public static INetworkDialogs Current { get; set; } = new PlainNotices();

    /// <summary>Before anybody can draw a box.</summary>
    private sealed class PlainNotices : INetworkDialogs
    {
        public EngineObject? ShowMessage(string message, Action? on_closed) => Notice(message, on_closed);

        public EngineObject? AskRetry(string message, Action on_retry, Action on_title) => Notice(message, on_title);

        public EngineObject? AskNewRacer(string message, Action<bool> on_answer) => Notice(message, () => on_answer(false));

        public EngineObject? AskMaintenance(string message, bool is_title, Action on_quit, Action on_information, Action on_retry) =>
            Notice(message, on_retry);
    }

    public static EngineObject? Notice(string message, Action? on_closed)
    {
        ErrorNotice.Show(message, is_network_service_error: false, () => on_closed?.Invoke());
        return null;
    }
}
