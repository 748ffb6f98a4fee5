/*
 * Starts the loading of item pictures and hands back the running routine, or null if none was
 * started. Icons, trophies and plates are passed on to ItemSprites. Part backgrounds and emblems
 * go through LoadWithScene, which first asks whether the picture is already shown and otherwise
 * runs the load on the scene of the image. The pictures beside amounts are named by an id that
 * several items may share.
 */
using Tavrin.Protocol;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Pictures of items by id.
public static partial class MenuUtility
{
    /// <summary>
    /// These are picture names as well as ids: every item of the matching sub-category is drawn
    /// with the one picture.
    /// </summary>
    public const int ItemIdCustomizeResetCardIcon = 80400000,
        ItemIdTraditionIcon = 80500000;

    /// <summary>Small beside an amount.</summary>
    public static Routine? LoadConsumeIconSprite(Image? image, int item_id, Action<Sprite?>? on_finished = null)
    {
        // No item, no picture: on_finished isn't called in this case.
        if (item_id < 1)
            return null;
        // what one gets for it, too
        if (ItemID.GetCategory(item_id) is CATEGORY_PARTS or CATEGORY_UNOPENED)
            return LoadIconSprite(image, item_id, IconSpriteType.Middle, on_finished);
        // Money drops its last two digits, so 12345 would load 12300 and kinds that differ only
        // there share a picture. Other items load under their own id.
        int icon_id = ItemID.GetSubCategory(item_id) switch
        {
            SUB_CATEGORY_CUSTOMIZE_ITEM_CUSTOMIZE_RESET_CARD => ItemIdCustomizeResetCardIcon,
            SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK => ItemIdTraditionIcon,
            _ => ItemID.GetCategory(item_id) == CATEGORY_MONEY ? item_id / 100 * 100 : item_id,
        };
        return LoadSprite(image, BUNDLE_MENU + "/Icon", "Texture/Consume/", icon_id.ToString(), on_finished);
    }

    public static Routine? LoadIconSprite(
        Image? image,
        int item_id,
        IconSpriteType icon_sprite_type,
        Action<Sprite?>? on_finished = null,
        bool flag_auto_apply = true
    ) => ItemSprites.LoadIcon(image, item_id, icon_sprite_type, on_finished, flag_auto_apply);

    public static Routine? LoadTrophySprite(
        Image? image,
        int trophy_id,
        IconSpriteType icon_sprite_type,
        Action<Sprite?>? on_finished = null
    ) => ItemSprites.LoadTrophy(image, trophy_id, icon_sprite_type, on_finished);

    public static Routine? LoadTrophyNameSprite(
        Image? image,
        int trophy_id,
        IconSpriteType icon_sprite_type,
        Action<Sprite?>? on_finished = null
    ) => ItemSprites.LoadTrophyName(image, trophy_id, icon_sprite_type, on_finished);

    public static Routine? LoadMyPlateSprite(
        Image? image,
        int my_plate_id,
        IconSpriteType icon_sprite_type,
        Action<Sprite?>? on_finished = null
    ) => ItemSprites.LoadMyPlate(image, my_plate_id, icon_sprite_type, on_finished);

    /// <summary>Large behind a part's details.</summary>
    public static Routine? LoadBGIconSprite(Image? image, int item_id, Action<Sprite?>? on_finished = null, bool flag_auto_apply = true) =>
        item_id <= 0
            ? null
            : LoadWithScene(image, "/BGIcon", ConvertUnopenedPartsIDtoPartsID(item_id).ToString(), on_finished, flag_auto_apply);

    /// <summary>
    /// Emblems have a string id, which serves as the file name unchanged.
    /// </summary>
    public static Routine? LoadEmblemIconSprite(
        Image? image,
        string emblem_id,
        Action<Sprite?>? on_finished = null,
        bool flag_auto_apply = true
    ) => LoadWithScene(image, "/Emblem", emblem_id, on_finished, flag_auto_apply);

    /// <summary>These loads end with their scene.</summary>
    private static Routine? LoadWithScene(Image? image, string folder, string filename, Action<Sprite?>? on_finished, bool flag_auto_apply)
    {
        // Nothing is left to load here, so null doesn't mean failure.
        if (BundleSprites.AnswerIfShown(image, filename, on_finished, flag_auto_apply))
            return null;
        // The scene owns the routine, which ties the load to the scene's life rather than to the
        // image's.
        if (BundleSprites.SceneFor(image) is { } scene)
            return scene.StartRoutine(LoadAssetBundleSprite(scene, image, BUNDLE_MENU + folder, $"Texture/{filename}.png", on_finished));
        // Without a scene nothing can run the load, so the caller is answered with null at once
        // instead of waiting for a sprite.
        on_finished?.Invoke(null);
        return null;
    }
}
