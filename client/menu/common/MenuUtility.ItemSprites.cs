using Tavrin.Protocol;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Pictures of items by id. Those that everybody starts with ship with the game.
public static partial class MenuUtility
{
    public const int ItemIdCustomizeResetCardIcon = 80400000, ItemIdTraditionIcon = 80500000;
    private const string SHIPPED_TEXTURES = "Menu/Profile/Texture/";

    /// <summary>Small beside an amount.</summary>
    public static Routine? LoadConsumeIconSprite(Image? image, int item_id, Action<Sprite?>? on_finished = null)
    {
        if (item_id < 1) return null;
        // what one gets for it, too
        if (ItemID.GetCategory(item_id) is CATEGORY_PARTS or CATEGORY_UNOPENED)
            return LoadIconSprite(image, item_id, IconSpriteType.Middle, on_finished);
        int icon_id = ItemID.GetSubCategory(item_id) switch
        {
            SUB_CATEGORY_CUSTOMIZE_ITEM_CUSTOMIZE_RESET_CARD => ItemIdCustomizeResetCardIcon,
            SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK => ItemIdTraditionIcon,
            _ => ItemID.GetCategory(item_id) == CATEGORY_MONEY ? item_id / 100 * 100 : item_id,
        };
        return LoadSprite(image, BUNDLE_MENU + "/Icon", "Texture/Consume/", icon_id.ToString(), on_finished);
    }

    public static Routine? LoadIconSprite(Image? image, int item_id, IconSpriteType icon_sprite_type, Action<Sprite?>? on_finished = null,
        bool flag_auto_apply = true)
    {
        if (item_id <= 0) return null;
        int image_id = ConvertEvolutionItemIDtoPartsID(ConvertUnopenedPartsIDtoPartsID(item_id));
        if (ItemID.GetCategory(image_id) == CATEGORY_MONEY) image_id = image_id / 100 * 100;
        if (ItemID.GetSubCategory(image_id) == SUB_CATEGORY_KEY_ITEM_TROPHY)
            image_id = MasterDataHolder.MasterDataItemToImage?.GetData(image_id)?.imageId ?? image_id;
        if (image_id == DEFAULT_ITEM_TROPHY_ID) return ShowShipped(image, image_id + Suffix(icon_sprite_type), on_finished);
        return LoadSprite(image, BUNDLE_MENU + "/Icon", $"Texture/{icon_sprite_type}/", image_id.ToString(), on_finished, flag_auto_apply);
    }

    public static Routine? LoadTrophySprite(Image? image, int trophy_id, IconSpriteType icon_sprite_type,
        Action<Sprite?>? on_finished = null) =>
        trophy_id is <= 0 or DEFAULT_ITEM_NPC_TROPHY_ID ? BundleSprites.ShowNothing(image, on_finished)
        : LoadIconSprite(image, trophy_id, icon_sprite_type, on_finished);

    public static Routine? LoadTrophyNameSprite(Image? image, int trophy_id, IconSpriteType icon_sprite_type,
        Action<Sprite?>? on_finished = null) => trophy_id switch
    {
        < 1 or DEFAULT_ITEM_NPC_TROPHY_ID => BundleSprites.ShowNothing(image, on_finished),
        DEFAULT_ITEM_TROPHY_ID => ShowShipped(image, "Trophy_" + trophy_id + Suffix(icon_sprite_type), on_finished),
        _ => LoadSprite(image, BUNDLE_MENU + "/Trophy", $"Texture/{icon_sprite_type}/", "Trophy_" + trophy_id, on_finished),
    };

    public static Routine? LoadMyPlateSprite(Image? image, int my_plate_id, IconSpriteType icon_sprite_type,
        Action<Sprite?>? on_finished = null) => my_plate_id switch
    {
        < 1 => BundleSprites.ShowNothing(image, on_finished),
        DEFAULT_ITEM_MY_PLATE_ID => ShowShipped(image, my_plate_id + Suffix(icon_sprite_type), on_finished),
        _ => LoadTexture(image, "/MyPlate", my_plate_id + Suffix(icon_sprite_type), on_finished),
    };

    /// <summary>Large behind a part's details.</summary>
    public static Routine? LoadBGIconSprite(Image? image, int item_id, Action<Sprite?>? on_finished = null, bool flag_auto_apply = true) =>
        item_id <= 0 ? null : LoadWithScene(image, "/BGIcon", item_id.ToString(), ConvertUnopenedPartsIDtoPartsID(item_id).ToString(),
        on_finished, flag_auto_apply);

    public static Routine? LoadEmblemIconSprite(Image? image, string emblem_id, Action<Sprite?>? on_finished = null,
        bool flag_auto_apply = true) =>
        LoadWithScene(image, "/Emblem", emblem_id, emblem_id, on_finished, flag_auto_apply);

    /// <summary>These loads end with their scene.</summary>
    private static Routine? LoadWithScene(Image? image, string folder, string asked, string filename, Action<Sprite?>? on_finished,
        bool flag_auto_apply)
    {
        if (image.OrNull()?.Sprite is { } shown && shown.Name == asked)
        {
            if (flag_auto_apply) image!.GameObject.SetActive(true);
            on_finished?.Invoke(shown);
            return null;
        }
        if (BundleSprites.SceneFor(image) is { } scene)
            return scene.StartRoutine(LoadAssetBundleSprite(scene, image, BUNDLE_MENU + folder, $"Texture/{filename}.png", on_finished));
        on_finished?.Invoke(null);
        return null;
    }

    private static Routine? ShowShipped(Image? image, string name, Action<Sprite?>? on_finished)
    {
        Sprite? sprite = App.Current.Assets.Load<Sprite>(SHIPPED_TEXTURES + name);
        if (image != null)
        {
            if (sprite is not null) image!.Sprite = sprite;
            image!.GameObject.SetActive(sprite is not null);
        }
        on_finished?.Invoke(sprite);
        return null;
    }

    private static string Suffix(IconSpriteType type) =>
        type switch { IconSpriteType.Small => "_S", IconSpriteType.Large => "_L", _ => "" };
}
