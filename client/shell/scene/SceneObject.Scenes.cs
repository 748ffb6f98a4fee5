using System.Collections;

namespace Tavrin.Client.Shell;

public sealed partial class SceneObject
{
    /// <summary>Another scene is on its way to take this one's place.</summary>
    internal bool IsLeaving { get; private set; }

    /// <summary>Where it was told last to go: only that one takes its place.</summary>
    internal SceneID Next { get; private set; }

    /// <summary>Replaces this scene. Its scripts rest until the new one has loaded.</summary>
    public SceneRequest ChangeScene(SceneID id, params object?[]? args)
    {
        if (SceneStock.GetScreenBehindClosing(this) is { } next_in_front && next_in_front.SceneID != id)
            return next_in_front.ChangeScene(id, args); // else that one would stay behind the new one
        if (id == SceneID && !ErrorTransition.IsInProgress) // it starts anew
        {
            Next = id;
            CloseSelfScene();
            return SceneStock.RequestScene(id, id, args);
        }
        SceneRequest request = SceneStock.RequestScene(id, id, args);
        if (request.IsRefused)
            return request; // the one that is on its way still comes
        Next = id;
        if (request.isDone)
            ReturnAfterChange(id);
        else
        {
            SwitchOff();
            IsLeaving = true;
            request.OnLoadEnd.AddListener(loaded =>
            {
                if (Next != id)
                {
                    SceneStock.ReturnScene(id, id);
                    return;
                }
                IsLeaving = false;
                if (loaded != null)
                    ReturnAfterChange(id);
                else
                    SwitchOn(); // there is nothing to change to
            });
        }
        return request;
    }

    /// <summary>Replaces this scene and hands some of the scenes that it uses over to the new one.</summary>
    public SceneRequest ChangeAndDelegateScene(SceneID id, IReadOnlyList<SceneID> handed, params object?[]? args)
    {
        SceneRequest request = SceneStock.RequestScene(id, id, args);
        WhenLoaded(request, _ =>
        {
            foreach (SceneID one in handed)
                SceneStock.DelegateScene(one, SceneID, id);
            ReturnAfterChange(id);
        });
        return request;
    }

    /// <summary>Puts a scene over the active one, which rests until the new one has finished.</summary>
    public SceneRequest OpenScene(SceneID id, params object?[]? args)
    {
        SoundStock.OnScreenOpened();
        SceneObject? behind = SceneStock.GetActiveSceneObject();
        SceneRequest request = SceneStock.RequestScene(id, id, args);
        if (!behind.IsAlive())
            return request;
        request.OnLoadEnd.AddListener(loaded =>
        {
            if (loaded != null && behind.IsAlive())
                behind.OnBack.Invoke();
        });
        return request.AddFinishedEvent(_ =>
        {
            if (behind.IsAlive() && !SceneStock.IsClosing(behind.SceneID)) // both may have gone for a third
                behind.OnFront.Invoke();
        });
    }

    /// <summary>Goes to another scene through the dark.</summary>
    public SceneRequest FadeScene(SceneID id, params object?[]? args) => FadeScene(id, FaderScene.Dark, args);

    public SceneRequest FadeScene(SceneID id, Color color, object?[]? args) => OpenScene(SceneID.FaderScene, this, id, args, color);

    /// <summary>Adds a child that closes with this scene.</summary>
    public SceneRequest AddScene(SceneID id, params object?[]? args)
    {
        if (id != SceneID)
            AddedScenes.Add((int)id);
        return SceneStock.RequestScene(id, SceneID, args);
    }

    /// <summary>Adds a scene that closes itself.</summary>
    public SceneRequest AddSelfControlScene(SceneID id, params object?[]? args)
    {
        SceneRequest request = AddScene(id, args);
        WhenLoaded(request, _ => SceneStock.DelegateScene(id, SceneID, id));
        return request;
    }

    /// <summary>Adds a companion: it stays while the scene in front shares a tag with it.</summary>
    public SceneRequest AddSceneWithTag(SceneID id, params object?[]? args) => SceneStock.RequestSceneWithTag(id, args);

    public SceneRequest? PreloadScene(SceneID id) => SceneStock.RequestPreloadScene(id);

    public void CloseScene(SceneID id)
    {
        RemoveAddedScene(id);
        SceneStock.ReturnScene(id, SceneID);
    }

    public void CloseSelfScene() => SceneStock.ReturnScene(SceneID, SceneID);

    /// <summary>It is seen, with all that goes before it, until what follows is ready.</summary>
    public void CloseBehindPicture(Action? on_closed = null) =>
        LeaveBehindPicture(() =>
        {
            CloseSelfScene();
            on_closed?.Invoke();
        });

    /// <summary>Also for a screen that starts anew: its old form has gone before the new one comes.</summary>
    public void LeaveBehindPicture(Action leave)
    {
        StartRoutine(Leave());

        IEnumerator Leave()
        {
            yield return StandingPicture.StandFromNow();
            leave();
        }
    }

    /// <summary>A companion of a screen that makes way goes after the picture that stands for both.</summary>
    public void CloseSceneWithTag(SceneID id)
    {
        if (IsLeaving)
            CoroutineHelper.StartStaticCoroutine(CloseAfterPicture(id));
        else
            SceneStock.ReturnSceneWithTag(id);
    }

    private static IEnumerator CloseAfterPicture(SceneID id)
    {
        yield return WaitEndOfFrame.Instance;
        SceneStock.ReturnSceneWithTag(id);
    }

    /// <summary>Hands this scene's use of another one to a third.</summary>
    public void DelegateScene(SceneID id, SceneID receiver) => SceneStock.DelegateScene(id, SceneID, receiver);

    public void AddAddedScene(SceneID id) => AddedScenes.Add((int)id);

    public void RemoveAddedScene(SceneID id) => m_added_scenes?.Remove((int)id);

    public bool IsLoadingScene() => SceneStock.IsLoadingScene;

    private void ReturnAfterChange(SceneID next)
    {
        CloseSelfScene();
        SceneStock.ReturnSceneCategoryTagNotMatched(next);
    }

    private static void WhenLoaded(SceneRequest request, Action<SceneObject> action)
    {
        if (request.isDone)
        {
            if (request.LoadedSceneObject is { } ready)
                action(ready);
            return;
        }
        request.OnLoadEnd.AddListener(loaded =>
        {
            if (loaded.IsAlive())
                action(loaded);
        });
    }
}
