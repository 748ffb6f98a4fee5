using Tavrin.Protocol;

namespace Tavrin.Client.Shell;

/// <summary>Handle of one scene request. A refused request never completes, but tells its listeners that no scene comes. Routines can
/// wait for it.</summary>
public sealed class SceneRequest : IWait
{
    /// <summary>Loaded and initialised, or was loaded already.</summary>
    public bool isDone { get; internal set; }
    bool IWait.IsOver => isDone;

    /// <summary>An error is on its way to the title: the request was dropped and will never complete.</summary>
    public bool IsRefused { get; private set; }
    public SceneObject? LoadedSceneObject { get; internal set; }

    /// <summary>In a later frame: its sender attaches the listeners after the call has returned.</summary>
    internal SceneRequest Refuse()
    {
        IsRefused = true;
        App.Current.MainThread.Post(() => OnLoadEnd.Invoke(null));
        return this;
    }

    /// <summary>Carries none when the scene could not be loaded.</summary>
    public SceneEvent<SceneObject?> OnLoadEnd { get; } = new();
    public object?[] Arg { get; internal set; } = [];
    public bool IsPreload { get; internal set; }
    public HTTPConnection? HTTPConnection { get; private set; }

    /// <summary>Music in place of the manifest's.</summary>
    public int? BGMID { get; set; }

    /// <summary>Hears the scene's result when it is taken down.</summary>
    public SceneRequest AddFinishedEvent(Action<object?> callback)
    {
        OnLoadEnd.AddListener(scene =>
        {
            if (scene != null)
                scene.OnFinished.AddListener(callback);
        });
        return this;
    }

    /// <summary>Sends a call now and hands it to the scene once that stands.</summary>
    public HTTPConnection WithHTTPRequest<TRequest, T>(Command<TRequest, T> command, TRequest? request = null, T? response = null)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new() => SetHTTPRequest(HTTPQueue.Enqueue(command, request, response));

    public HTTPConnection SetHTTPRequest(HTTPConnection connection)
    {
        HTTPConnection = connection;
        OnLoadEnd.AddListener(scene =>
        {
            if (scene != null)
                scene.HTTPConnection = HTTPConnection;
        });
        return connection;
    }
}
