namespace Tavrin.Client.Shell;

/// <summary>One bundle on its way to a scene. Always completes, with an error when it can't be had.</summary>
public sealed class AssetBundleRequest(Key128 label)
{
    public Key128 label { get; } = label;
    public bool is_completed { get; private set; }
    public bool is_error { get; private set; }

    /// <summary>Its file was fetched again after a failed load.</summary>
    internal bool is_retry;

    /// <summary>Raw files have to be written out before it is complete.</summary>
    internal bool is_need_deploy;
    internal Operation<AssetBundle>? load_request;
    public AssetBundle? asset_bundle { get; internal set; }
    public SceneEvent<AssetBundleRequest> on_completed { get; } = new();

    internal void Complete(bool error = false)
    {
        if (is_completed)
            return;
        is_error = error;
        is_completed = true;
        on_completed.Invoke(this);
    }
}

/// <summary>One asset on its way out of a bundle.</summary>
public abstract class AssetBundleFileRequestBase : Operation
{
    public bool is_completed => IsDone;
    public bool is_error { get; private set; }
    public EngineObject? asset_object { get; private set; }

    internal void Finish(EngineObject? asset, bool error)
    {
        asset_object = asset;
        is_error = error;
        Complete();
    }

    internal abstract Operation Begin(AssetBundle bundle, string file_name);

    /// <summary>Completes it if the asset is in memory already.</summary>
    internal abstract bool FinishIfKnown(AssetBundle bundle, string file_name);
}

public sealed class AssetBundleFileRequest<T> : AssetBundleFileRequestBase
    where T : EngineObject
{
    /// <summary>None when it is missing or of another class.</summary>
    public T? asset => asset_object as T;

    internal override Operation Begin(AssetBundle bundle, string file_name)
    {
        Operation<T> loading = bundle.LoadAsync<T>(file_name);
        loading.Completed += () => Finish(loading.Result, error: false);
        return loading;
    }

    internal override bool FinishIfKnown(AssetBundle bundle, string file_name)
    {
        if (bundle.Known<T>(file_name) is not { } known)
            return false;
        Finish(known, error: false);
        return true;
    }
}
