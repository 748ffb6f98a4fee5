using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

/// <summary>Lets a manager's calls out one at a time. What comes meanwhile, or without a scene, is refused at once.</summary>
internal sealed class SingleRequest
{
    private bool m_flag_request;

    public bool IsBusy => m_flag_request;

    /// <param name="answered">Null: refused or failed. Its second value is the server's error code, 1 when there is none.</param>
    public HTTPConnection? Send<TRequest, T>(SceneObject? scene, Command<TRequest, T> command, TRequest? request, Action<T?, int> answered)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        if (m_flag_request || !scene.IsAlive())
        {
            answered(null, ErrorCode.ERROR_RESULT);
            return null;
        }
        m_flag_request = true;
        HTTPConnection connection = scene.HTTPRequest(command, request);
        connection.OnSuccess.AddListener(done => Finish(done.Response as T, ErrorCode.SUCCESS_RESULT));
        connection.OnError.AddListener(done => Finish(answer: null, done.Response?.responseHeader?.errorCode ?? ErrorCode.ERROR_RESULT));
        return connection;

        void Finish(T? answer, int code)
        {
            m_flag_request = false;
            answered(answer, code);
        }
    }

    public HTTPConnection? Send<TRequest, T>(SceneObject? scene, Command<TRequest, T> command, TRequest? request, Action<T?> answered)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new() => Send(scene, command, request, (answer, _) => answered(answer));

    /// <summary>For callers who only want to know whether it worked.</summary>
    /// <param name="keep">Comes first, and only with an answer.</param>
    public void Ask<TRequest, T>(
        SceneObject? scene,
        Command<TRequest, T> command,
        TRequest? request,
        Action<bool>? on_recieved,
        Action<T>? keep = null
    )
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new() => Send(scene, command, request, (answer, _) =>
        {
            if (answer is not null)
                keep?.Invoke(answer);
            on_recieved.SafeInvoke(answer is not null);
        });
}
