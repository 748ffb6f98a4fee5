/*
 * Keeps an image in step with a bundle name and a file name, hiding the image's object while it
 * has no sprite. A change of either name, or the first frame, leads to RequestSprite, which starts
 * the load and lets Follow wait for it and put the sprite in. m_file_request is both the sign that
 * a load is running and the mark of the latest one.
 */
namespace Tavrin.Client.Ui;

/// <summary>An image that loads its sprite from a bundle for the scene that it belongs to.</summary>
public sealed class AssetBundleImage : Component
{
    [SceneData]
    private Image m_image = null!;

    [SceneData]
    private string m_bundle_name = "";

    [SceneData]
    private string m_file_name = "";
    private SceneObject? m_scene_obj;
    private AssetBundleFileRequest<Sprite>? m_file_request;
    private Action? m_on_file_request_end;

    public bool IsLoading => m_file_request is not null;

    /// <summary>The bundle's label, 32 digits.</summary>
    public string BundleName
    {
        get => m_bundle_name;
        set => SetBundleAndFileName(value, m_file_name, on_end: null);
    }
    public string FileName
    {
        get => m_file_name;
        set => SetBundleAndFileName(m_bundle_name, value, on_end: null);
    }

    /// <summary>
    /// Sets both names with one load, where setting the properties in turn may start one for the
    /// mixed pair. on_end is called only by Follow, so not for the pair that is already set nor for
    /// an empty name.
    /// </summary>
    public void SetBundleAndFileName(string bundle, string file, Action? on_end)
    {
        if ((bundle, file) == (m_bundle_name, m_file_name))
            return;
        m_bundle_name = bundle;
        m_file_name = file;
        m_on_file_request_end = on_end;
        RequestSprite();
    }

    protected override void OnFirstFrame()
    {
        m_image.GameObject.SetActive(m_image.Sprite is not null);
        if (m_bundle_name.Length == 0)
            return;
        RequestSprite();
        // No request after RequestSprite can mean that the stock has no path for the bundle yet,
        // so the scene is asked for it and the sprite is requested again once it is there.
        if (m_file_request is null && m_scene_obj?.RequestAssetBundle(Key128.Parse(m_bundle_name)) is { } loading)
            loading.on_completed.AddListener(_ =>
            {
                if (this != null)
                    RequestSprite();
            });
    }

    private void RequestSprite()
    {
        m_scene_obj = m_scene_obj.OrNull() ?? SceneObject.Of(GameObject);
        if (m_bundle_name.Length == 0 || m_file_name.Length == 0)
        {
            m_file_request = null;
            m_image.Sprite = null;
            m_image.GameObject.SetActive(false);
            return;
        }
        if (m_scene_obj?.AssetBundleStock is { } stock && stock.GetAssetBundlePath(m_bundle_name) is { } path)
            m_file_request = stock.LoadAsync<Sprite>(path, m_file_name, m_scene_obj.SceneID);
        // the image may hide its own object meanwhile
        if (m_file_request is not null)
            CoroutineHelper.StartStaticCoroutine(Follow(m_file_request));
    }

    private System.Collections.IEnumerator Follow(AssetBundleFileRequest<Sprite> request)
    {
        while (!request.is_completed)
            yield return null;
        // If B is requested while A still loads, the routine for A finds B's request in the field
        // and leaves the image alone.
        if (this == null || !ReferenceEquals(request, m_file_request))
            yield break;
        // Cleared before the callback, which thus sees IsLoading as false and may start another
        // load.
        m_file_request = null;
        m_image.Sprite = request.asset;
        m_image.GameObject.SetActive(request.asset is not null);
        m_on_file_request_end?.Invoke();
    }
}
