using Tavrin.Protocol;

namespace Tavrin.Client.Shell;

public sealed partial class SceneObject
{
    /// <summary>Sends a server call and attaches it to this scene.</summary>
    public HTTPConnection HTTPRequest<TRequest, T>(Command<TRequest, T> command, TRequest? request = null)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        HTTPConnection connection = HTTPQueue.Enqueue(command, request);
        HTTPConnection = connection;
        return connection;
    }

    /// <summary>The book of loaded bundles; given when the scene is initialised.</summary>
    public AssetBundleStock? AssetBundleStock { get; internal set; }

    public AssetBundle? GetAssetBundle(string label) => GetAssetBundle(Key128.Parse(label));

    public AssetBundle? GetAssetBundle(Key128 key) => AssetBundleStock?[key];

    public bool ContainsAssetBundle(Key128 key) => AssetBundleStock?.Contains(key) ?? false;

    public AssetBundleRequest? RequestAssetBundle(Key128 key) => AssetBundleStock?.Request(key, SceneID);

    public void ReturnAssetBundle(Key128 key) => AssetBundleStock?.Return(key, SceneID);

    public void ReturnAssetBundleAll() => AssetBundleStock?.ReturnAll(SceneID);

    public void RequestUnloadAssetBundleOnMemory() => AssetBundleStock?.RequestUnload();

    /// <summary>Loads one asset by its place in the asset tree, for example ("Assets/Data/Bundle/xxxxx/Menu/Icon",
    /// "Texture/Small/30100000.png").</summary>
    public AssetBundleFileRequest<T>? LoadFromAssetBundle<T>(string bundle_path, string file_name)
        where T : EngineObject => AssetBundleStock?.LoadAsync<T>(bundle_path, file_name, SceneID);
}
