using System.Collections;
using Tavrin.Client.Shell;
using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

public static partial class MenuUtility
{
    public enum IconSpriteType { Small, Middle, Large, Num }
    private const string BUNDLE_MENU = "Assets/Data/Bundle/xxxxx/Menu";

    /// <summary>Puts a picture from a bundle into an image; an image that already shows it is left as it is.</summary>
    public static Routine? LoadSprite(Image? image, string assetbundle_path, string file_path, string filename, Action<Sprite?>? on_finished, bool flag_auto_apply = true)
    {
        if (assetbundle_path.Length == 0 || filename.Length == 0) return ShowNothing(image, on_finished);
        if (image.OrNull()?.Sprite is { } shown && shown.Name == filename)
        {
            if (flag_auto_apply) image!.GameObject.SetActive(true);
            on_finished?.Invoke(shown);
            return null;
        }
        SceneObject? scene = SceneObject.Of(image.OrNull()?.GameObject) ?? SceneStock.GetActiveSceneObject();
        if (scene is null) return ShowNothing(image, on_finished);
        return CoroutineHelper.StartStaticCoroutine(LoadAssetBundleSprite(scene, image, assetbundle_path, file_path + filename + ".png", on_finished, flag_auto_apply));
    }

    public static IEnumerator LoadAssetBundleSprite(SceneObject? scene_object, Image? image, string bundle_path, string name, Action<Sprite?>? on_finished, bool flag_auto_apply = true)
    {
        if (image != null && image!.Sprite is null) image.GameObject.SetActive(false);
        AssetBundleFileRequest<Sprite>? request = scene_object?.LoadFromAssetBundle<Sprite>(bundle_path, name);
        while (request is { is_completed: false }) yield return null;
        Sprite? sprite = request is { is_error: false } ? request.asset : null;
        if (image != null && (flag_auto_apply || sprite is null))
        {
            if (sprite is not null) image!.Sprite = sprite;
            image!.GameObject.SetActive(sprite is not null);
        }
        on_finished?.Invoke(sprite);
    }

    public static void StopLoadSprite(ref Routine? handle)
    {
        CoroutineHelper.StopStaticCoroutine(handle);
        handle = null;
    }

    public static Routine? LoadCommonSprite(Image? image, string filename, Action<Sprite?>? on_finished = null, bool flag_auto_apply = true) =>
        LoadSprite(image, BUNDLE_MENU + "/Common", "Texture/", filename, on_finished, flag_auto_apply);

    public static Routine? LoadIconSprite(Image? image, int item_id, IconSpriteType icon_sprite_type, Action<Sprite?>? on_finished = null, bool flag_auto_apply = true)
    {
        if (item_id <= 0) return null;
        int image_id = ItemID.GetCategory(item_id) switch
        {
            2 => item_id - 10_000_000, // a wrapped part shows the part
            7 => item_id - 60_000_000, // what a part evolves with shows the part
            6 => item_id / 100 * 100,
            _ => item_id,
        };
        return LoadSprite(image, BUNDLE_MENU + "/Icon", $"Texture/{icon_sprite_type}/", image_id.ToString(), on_finished, flag_auto_apply);
    }

    public static Routine? LoadTrophySprite(Image? image, int trophy_id, IconSpriteType icon_sprite_type, Action<Sprite?>? on_finished = null) =>
        trophy_id is <= 0 or 40220000 ? ShowNothing(image, on_finished) : LoadIconSprite(image, trophy_id, icon_sprite_type, on_finished);

    public static Routine? LoadTrophyNameSprite(Image? image, int trophy_id, IconSpriteType icon_sprite_type, Action<Sprite?>? on_finished = null) =>
        trophy_id is <= 0 or 40220000 ? ShowNothing(image, on_finished) : LoadSprite(image, BUNDLE_MENU + "/Trophy", $"Texture/{icon_sprite_type}/", "Trophy_" + trophy_id, on_finished);

    public static Routine? LoadMyPlateSprite(Image? image, int my_plate_id, IconSpriteType icon_sprite_type, Action<Sprite?>? on_finished = null) =>
        my_plate_id <= 0 ? ShowNothing(image, on_finished) : LoadSprite(image, BUNDLE_MENU + "/MyPlate", "Texture/", my_plate_id + Suffix(icon_sprite_type), on_finished);

    private static string Suffix(IconSpriteType type) => type switch { IconSpriteType.Small => "_S", IconSpriteType.Large => "_L", _ => "" };

    private static Routine? ShowNothing(Image? image, Action<Sprite?>? on_finished)
    {
        image.OrNull()?.GameObject.SetActive(false);
        on_finished?.Invoke(null);
        return null;
    }
}
