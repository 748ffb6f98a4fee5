using Tavrin.Protocol;

namespace Tavrin.Client.Shell;

internal static class ServerCalls
{
    /// <summary>Sends a call for a scene; the answer is null when it has failed. Errors themselves are shown by the queue.</summary>
    public static HTTPConnection Send<TRequest, T>(
        this SceneObject scene,
        Command<TRequest, T> command,
        TRequest? request,
        Action<T?>? answered
    )
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new() => Answer(scene.HTTPRequest(command, request), answered);

    public static HTTPConnection Answer<T>(HTTPConnection connection, Action<T?>? answered)
        where T : ApiTavrinResponse
    {
        if (answered is null)
            return connection;
        connection.OnSuccess.AddListener(done => answered(done.Response as T));
        connection.OnError.AddListener(_ => answered(null));
        return connection;
    }
}
