/*
 * Chooses where the picture of an item, trophy, trophy name or plate comes from and hands the
 * loading to BundleSprites. The default trophy and plate are read from the game's own assets and
 * shown at once; other valid ids go to an asset bundle. The size is written as a folder, as a
 * suffix or as both, depending on the kind of picture, so ids, paths and sizes have to change
 * together.
 */
using Tavrin.Protocol;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Ui;

/// <summary>
/// The member names are part of bundle paths such as Texture/Small/, so renaming one changes which
/// files are looked for.
/// </summary>
public enum IconSpriteType
{
    Small,
    Middle,
    Large,
    Num,
}

/// <summary>Pictures of items by id. Those that everybody starts with ship with the game.</summary>
public static class ItemSprites
{
    private const string BUNDLE_MENU = "Assets/Data/Bundle/xxxxx/Menu",
        SHIPPED_TEXTURES = "Menu/Profile/Texture/";

    /// <summary>No item: marks and emblems that many screens share.</summary>
    public static Routine? LoadCommon(Image? image, string filename, Action<Sprite?>? on_finished = null, bool flag_auto_apply = true) =>
        BundleSprites.LoadSprite(image, BUNDLE_MENU + "/Common", "Texture/", filename, on_finished, flag_auto_apply);

    public static Routine? LoadIcon(
        Image? image,
        int item_id,
        IconSpriteType type,
        Action<Sprite?>? on_finished = null,
        bool flag_auto_apply = true
    )
    {
        // Nothing happens for such an id: the image keeps what it shows and on_finished isn't
        // called. LoadTrophy catches these ids earlier and goes through ShowNothing instead.
        if (item_id <= 0)
            return null;
        int image_id = ItemLookup.PartToEvolve(ItemLookup.PartInBox(item_id));
        // Amounts of money share a picture per hundred ids: 1234 / 100 * 100 gives 1200, since
        // integer division drops the rest.
        if (ItemID.GetCategory(image_id) == CATEGORY_MONEY)
            image_id = image_id / 100 * 100;
        // Without the table, or without a row in it, the trophy's own id names the picture.
        if (ItemID.GetSubCategory(image_id) == SUB_CATEGORY_KEY_ITEM_TROPHY)
            image_id = MasterDataHolder.MasterDataItemToImage?.GetData(image_id)?.imageId ?? image_id;
        // Compared after the lookups, so an item whose picture resolves to the default trophy is
        // also read from the shipped assets.
        if (image_id == DEFAULT_ITEM_TROPHY_ID)
            return ShowShipped(image, image_id + Suffix(type), on_finished);
        return BundleSprites.LoadSprite(
            image,
            BUNDLE_MENU + "/Icon",
            $"Texture/{type}/",
            image_id.ToString(),
            on_finished,
            flag_auto_apply
        );
    }

    public static Routine? LoadTrophy(Image? image, int trophy_id, IconSpriteType type, Action<Sprite?>? on_finished = null) =>
        trophy_id is <= 0 or DEFAULT_ITEM_NPC_TROPHY_ID
            ? BundleSprites.ShowNothing(image, on_finished)
            : LoadIcon(image, trophy_id, type, on_finished);

    public static Routine? LoadTrophyName(Image? image, int trophy_id, IconSpriteType type, Action<Sprite?>? on_finished = null) =>
        trophy_id switch
        {
            < 1 or DEFAULT_ITEM_NPC_TROPHY_ID => BundleSprites.ShowNothing(image, on_finished),
            DEFAULT_ITEM_TROPHY_ID => ShowShipped(image, "Trophy_" + trophy_id + Suffix(type), on_finished),
            _ => BundleSprites.LoadSprite(image, BUNDLE_MENU + "/Trophy", $"Texture/{type}/", "Trophy_" + trophy_id, on_finished),
        };

    /// <summary>
    /// Plates of all sizes lie in one bundle folder, so here the suffix tells the sizes apart in
    /// both sources.
    /// </summary>
    public static Routine? LoadMyPlate(Image? image, int my_plate_id, IconSpriteType type, Action<Sprite?>? on_finished = null) =>
        my_plate_id switch
        {
            < 1 => BundleSprites.ShowNothing(image, on_finished),
            DEFAULT_ITEM_MY_PLATE_ID => ShowShipped(image, my_plate_id + Suffix(type), on_finished),
            _ => BundleSprites.LoadSprite(image, BUNDLE_MENU + "/MyPlate", "Texture/", my_plate_id + Suffix(type), on_finished),
        };

    private static Routine? ShowShipped(Image? image, string name, Action<Sprite?>? on_finished) =>
        BundleSprites.ShowAtOnce(image, App.Current.Assets.Load<Sprite>(SHIPPED_TEXTURES + name), on_finished);

    /// <summary>
    /// Sizes other than small and large have no suffix.
    /// </summary>
    private static string Suffix(IconSpriteType type) =>
        type switch
        {
            IconSpriteType.Small => "_S",
            IconSpriteType.Large => "_L",
            _ => "",
        };
}
