using System.Collections;
using System.Runtime.CompilerServices;

namespace Tavrin.Client.Ui;

/// <summary>Puts pictures from the bundles into images.</summary>
public static class BundleSprites
{
    /// <summary>What each image waits for: an older load that ends later must not take its place.</summary>
    private static readonly ConditionalWeakTable<Image, object> s_wishes = [];

    /// <summary>Puts a picture from a bundle into an image; an image that already shows it is left as it is.</summary>
    /// <param name="is_optional">The caller has another one in its place.</param>
    public static Routine? LoadSprite(
        Image? image,
        string assetbundle_path,
        string file_path,
        string filename,
        Action<Sprite?>? on_finished,
        bool flag_auto_apply = true,
        bool is_optional = false
    )
    {
        if (assetbundle_path.Length == 0 || filename.Length == 0)
            return ShowNothing(image, on_finished);
        if (AnswerIfShown(image, filename, on_finished, flag_auto_apply))
            return null;
        if (SceneFor(image) is not { } scene)
            return ShowNothing(image, on_finished);
        string name = file_path + filename + ".png";
        if (image.IsAlive() && scene.AssetBundleStock?.Known<Sprite>(assetbundle_path, name, scene.SceneID) is { } known)
            return ShowAtOnce(image, known, on_finished, flag_auto_apply); // it would be missing for a moment otherwise
        return CoroutineHelper.StartStaticCoroutine(
            LoadAssetBundleSprite(scene, image, assetbundle_path, name, on_finished, flag_auto_apply, is_optional)
        );
    }

    /// <summary>Answers a wish for a picture that the image already shows.</summary>
    public static bool AnswerIfShown(Image? image, string filename, Action<Sprite?>? on_finished, bool flag_auto_apply)
    {
        if (image.OrNull()?.Sprite is not { } shown || shown.Name != filename + ".png")
            return false;
        s_wishes.Remove(image!);
        if (flag_auto_apply)
            image!.GameObject.SetActive(true);
        on_finished?.Invoke(shown);
        return true;
    }

    /// <summary>Dialogs lie over the scene that uses them, which loads for them.</summary>
    public static SceneObject? SceneFor(Image? image) =>
        SceneObject.Of(image.OrNull()?.GameObject) is { } own && own.SceneID != SceneID.Resident ? own : SceneStock.GetActiveSceneObject();

    public static IEnumerator LoadAssetBundleSprite(
        SceneObject? scene_object,
        Image? image,
        string bundle_path,
        string name,
        Action<Sprite?>? on_finished,
        bool flag_auto_apply = true,
        bool is_optional = false
    )
    {
        object wish = new object();
        if (image.IsAlive())
            s_wishes.AddOrUpdate(image, wish);
        if (image.IsAlive() && image.Sprite is null)
            image.GameObject.SetActive(false);
        AssetBundleFileRequest<Sprite>? request = scene_object?.LoadFromAssetBundle<Sprite>(bundle_path, name);
        while (request is { is_completed: false })
            yield return null;
        Sprite? sprite = request is { is_error: false } ? request.asset : null;
        if (sprite is null && request is not null && !is_optional)
            Log.Once(LogLevel.Warning, $"there is no picture {bundle_path}/{name}");
        if (image.IsAlive() && (flag_auto_apply || sprite is null) && s_wishes.TryGetValue(image, out object? latest) && latest == wish)
        {
            if (sprite is not null)
                image.Sprite = sprite;
            image.GameObject.SetActive(sprite is not null);
        }
        on_finished?.Invoke(sprite);
    }

    public static void StopLoadSprite(ref Routine? handle)
    {
        CoroutineHelper.StopStaticCoroutine(handle);
        handle = null;
    }

    public static Routine? ShowNothing(Image? image, Action<Sprite?>? on_finished) => ShowAtOnce(image, sprite: null, on_finished);

    /// <summary>Shows a picture that is there, or nothing. What the image still waits for comes too late.</summary>
    public static Routine? ShowAtOnce(Image? image, Sprite? sprite, Action<Sprite?>? on_finished, bool flag_auto_apply = true)
    {
        if (image.IsAlive())
        {
            s_wishes.Remove(image);
            if (flag_auto_apply)
            {
                if (sprite is not null)
                    image.Sprite = sprite;
                image.GameObject.SetActive(sprite is not null);
            }
        }
        on_finished?.Invoke(sprite);
        return null;
    }
}
