/*
 * Sends the manager's requests through the current scene and turns the answers into simple
 * callbacks. Three wrappers first check CanSend, then call Send, and differ in what they tell the
 * caller: true or false, an error code, or a record. They share m_flag_request, which is raised
 * while a request that must be alone is out and lowered as soon as success or failure comes back.
 * A request that can't be sent is answered at once as a failure and isn't queued here.
 */
using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

// How every request of a road is sent. Messages, retries and the way back to the title are the queue's.
public sealed partial class MenuRaceSelectManager
{
    /// <summary>
    /// Raised by Send and lowered in both of its listeners. If either listener left it up, CanSend
    /// would stay false and later requests would be refused.
    /// </summary>
    private bool m_flag_request;

    /// <summary>Sends one request. The mark of the one before is gone when an answer is told, so that a callback may send the
    /// next.</summary>
    private HTTPConnection Send<TRequest, T>(
        Command<TRequest, T> command,
        TRequest? request,
        Action<T> on_success,
        Action<HTTPConnection> on_error,
        bool is_alone = true
    )
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        // A request that needn't be alone leaves the mark as it is, so it doesn't hold up the next
        // one.
        if (is_alone)
            m_flag_request = true;
        // Send doesn't check the scene itself: callers must have passed CanSend first, or this
        // fails on a null scene.
        HTTPConnection call = SceneObject!.HTTPRequest(command, request);
        call.OnSuccess.AddListener(done =>
        {
            m_flag_request = false;
            // A missing answer, or one of another type, is replaced by an empty one, so on_success
            // gets an object in any case.
            on_success(done.Response as T ?? new T());
        });
        call.OnError.AddListener(failed =>
        {
            m_flag_request = false;
            on_error(failed);
        });
        return call;
    }

    private bool CanSend => !m_flag_request && SceneObject != null;

    /// <summary>
    /// A failure without a header has no code of its own and counts as ERROR_RESULT.
    /// </summary>
    internal static int CodeOf(HTTPConnection call) => call.Header?.errorCode ?? ErrorCode.ERROR_RESULT;

    /// <summary>Answers true or false.</summary>
    private void AskWhether<TRequest, T>(
        Command<TRequest, T> command,
        TRequest? request,
        Action<bool>? on_received,
        Action<T> store,
        Action? forget = null
    )
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        // Refused before sending: neither store nor forget runs, so what was known stays.
        if (!CanSend)
        {
            on_received?.Invoke(false);
            return;
        }
        Send(
            command,
            request,
            answer =>
            {
                // Stored before the callback, so that the callback can already read the new data
                // from the manager.
                store(answer);
                on_received.SafeInvoke(true);
            },
            _ =>
            {
                // Old data is dropped first, so a callback that hears false doesn't find it any
                // more. Without a forget action it is kept.
                forget?.Invoke();
                on_received.SafeInvoke(false);
            }
        );
    }

    /// <summary>Answers 0 or the server's error code.</summary>
    private void AskForCode<TRequest, T>(
        Command<TRequest, T> command,
        TRequest? request,
        Action<int>? on_received,
        Action<T> store,
        Action<HTTPConnection>? before_error = null
    )
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        // The refusal gives the same code as a failure without a header, so the caller can't tell
        // the two apart.
        if (!CanSend)
        {
            on_received?.Invoke(ErrorCode.ERROR_RESULT);
            return;
        }
        Send(
            command,
            request,
            answer =>
            {
                store(answer);
                on_received.SafeInvoke(ErrorCode.SUCCESS_RESULT);
            },
            failed =>
            {
                // Gives the caller a look at the whole failed call before it is reduced to its
                // code.
                before_error?.Invoke(failed);
                on_received.SafeInvoke(CodeOf(failed));
            }
        );
    }

    /// <summary>Answers a record, or none.</summary>
    private void AskFor<TRequest, T, TRecord>(
        Command<TRequest, T> command,
        TRequest? request,
        Action<TRecord?>? on_received,
        Func<T, TRecord?> read,
        bool is_alone = true
    )
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
        where TRecord : class
    {
        // Null stands for a refusal as well as for a failed request.
        if (!CanSend)
        {
            on_received?.Invoke(null);
            return;
        }
        Send(command, request, answer => on_received.SafeInvoke(read(answer)), _ => on_received.SafeInvoke(null), is_alone);
    }
}
