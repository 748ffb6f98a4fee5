/*
 * Gives each kind of menu picture a loader that knows its folder and how the file name is built
 * from ids. The calls end in BundleSprites or ItemSprites, which do the loading: LoadTexture and
 * LoadFeatured put the folder into the bundle path, while LoadCommonSprite needs only a name.
 * Loaders that return a Routine pass on the handle of the load, and StopLoadSprite takes such a
 * handle. Where a loader checks its id, one out of range becomes an empty file name instead of a
 * made-up one.
 */
using System.Collections;

namespace Tavrin.Client.Menu;

public static partial class MenuUtility
{
    /// <summary>
    /// Folders are added straight behind this, so they start with a slash, while the path inside
    /// the bundle ends with one.
    /// </summary>
    private const string BUNDLE_MENU = "Assets/Data/Bundle/xxxxx/Menu";

    /// <summary>
    /// Bundle path, path inside the bundle and file name stay three separate arguments down to
    /// BundleSprites; nothing is joined or checked here.
    /// </summary>
    public static Routine? LoadSprite(
        Image? image,
        string assetbundle_path,
        string file_path,
        string filename,
        Action<Sprite?>? on_finished = null,
        bool flag_auto_apply = true,
        bool is_optional = false
    ) => BundleSprites.LoadSprite(image, assetbundle_path, file_path, filename, on_finished, flag_auto_apply, is_optional);

    /// <summary>
    /// Returns an IEnumerator and not a Routine, so running it is up to the caller, and
    /// StopLoadSprite can't take the result directly.
    /// </summary>
    public static IEnumerator LoadAssetBundleSprite(
        SceneObject? scene_object,
        Image? image,
        string bundle_path,
        string name,
        Action<Sprite?>? on_finished = null,
        bool flag_auto_apply = true,
        bool is_optional = false
    ) => BundleSprites.LoadAssetBundleSprite(scene_object, image, bundle_path, name, on_finished, flag_auto_apply, is_optional);

    /// <summary>
    /// With ref, BundleSprites can write to the caller's own variable, so pass the field that holds
    /// the handle and not a copy of it.
    /// </summary>
    public static void StopLoadSprite(ref Routine? handle) => BundleSprites.StopLoadSprite(ref handle);

    /// <summary>
    /// Has no is_optional, unlike LoadSprite: a picture that may be missing has to be loaded
    /// through that one.
    /// </summary>
    public static Routine? LoadCommonSprite(
        Image? image,
        string filename,
        Action<Sprite?>? on_finished = null,
        bool flag_auto_apply = true
    ) => ItemSprites.LoadCommon(image, filename, on_finished, flag_auto_apply);

    // One folder of the bundles a screen or kind of picture.
    public static Routine? LoadCharacterSprite(Image? image, string filename, Action<Sprite?>? on_finished = null) =>
        LoadTexture(image, "/Illust", filename, on_finished);

    /// <summary>
    /// The folder stands in the path inside the bundle here and the bundle path stays bare, the
    /// other way round from LoadTexture. Going through LoadTexture would therefore ask for a
    /// different bundle path.
    /// </summary>
    public static Routine? LoadCharacterLogoSprite(Image? image, string filename, Action<Sprite?>? on_finished = null) =>
        LoadSprite(image, BUNDLE_MENU, "Logo/Texture/", filename, on_finished);

    public static Routine? LoadHomeBannerCreativeSprite(Image? image, string filename, Action<Sprite?>? on_finished = null) =>
        LoadTexture(image, "/Creative/Banner_Home", filename, on_finished);

    public static Routine? LoadWorldCreativeSprite(Image? image, string filename, Action<Sprite?>? on_finished = null) =>
        LoadTexture(image, "/Creative/Banner_World", filename, on_finished);

    /// <summary>
    /// Uses the same folder as LoadFeatured, but these pictures aren't marked as optional.
    /// </summary>
    public static Routine? LoadGashaCreativeSprite(Image? image, string filename, Action<Sprite?>? on_finished = null) =>
        LoadTexture(image, "/Creative/Gasha", filename, on_finished);

    public static Routine? LoadLogInCreativeSprite(Image? image, string filename, Action<Sprite?>? on_finished = null) =>
        LoadTexture(image, "/Creative/LogInBonus", filename, on_finished);

    public static Routine? LoadUserCupCreativeSprite(Image? image, string filename, Action<Sprite?>? on_finished = null) =>
        LoadTexture(image, "/Creative/UserCup", filename, on_finished);

    public static Routine? LoadExchangeShopCreativeSprite(Image? image, string filename, Action<Sprite?>? on_finished = null) =>
        LoadTexture(image, "/Creative/ExchangeShop", filename, on_finished);

    /// <summary>
    /// index counts from 0 and the files from 1: part 12, campaign 3 and index 0 give 12_3_PU_1.
    /// </summary>
    public static Routine? LoadGashaMachineCreativeSprite(
        Image? image,
        int parts_id,
        int campaign_id,
        int index,
        Action<Sprite?>? on_finished = null
    ) => LoadFeatured(image, $"{parts_id}_{campaign_id}_PU_{index + 1}", on_finished);

    /// <summary>
    /// Part 12 gives 12_PU_name, or 12_PU_name_re with the flag set.
    /// </summary>
    public static Routine? LoadGashaPartsNameCreativeSprite(
        Image? image,
        int parts_id,
        bool flag_re_appearance,
        Action<Sprite?>? on_finished = null
    ) => LoadFeatured(image, $"{parts_id}_PU_name{(flag_re_appearance ? "_re" : "")}", on_finished);

    /// <summary>Only some featured parts have pictures of their own.</summary>
    private static Routine? LoadFeatured(Image? image, string filename, Action<Sprite?>? on_finished) =>
        LoadSprite(image, BUNDLE_MENU + "/Creative/Gasha", "Texture/", filename, on_finished, is_optional: true);

    /// <param name="icon_name">The name of the category's icon: each has a plate.</param>
    public static Routine? LoadCategoryPlate(Image? image, string icon_name, Action<Sprite?>? on_finished = null)
    {
        // Replace changes each "Icn" in the name, so CM_IcnGear would become CM_CategoryPlateGear.
        // A name without it comes out unchanged and is loaded as it is.
        string plate = icon_name.Replace("Icn", "CategoryPlate");
        return LoadCommonSprite(image, plate, on_finished);
    }

    /// <summary>
    /// Attributes start at 1: 3 gives CM_AttributePlate3, while 0 or less gives an empty name.
    /// </summary>
    public static Routine? LoadAttributePlateSprite(Image? image, int attribute, Action<Sprite?>? on_finished = null) =>
        LoadCommonSprite(image, attribute < 1 ? "" : "CM_AttributePlate" + attribute, on_finished);

    /// <summary>
    /// The large icon has an L before the number: 3 gives CM_AttributeIcnL3 instead of
    /// CM_AttributeIcn3.
    /// </summary>
    public static Routine? LoadAttributeIconSprite(
        Image? image,
        int attribute,
        bool is_large_icon = false,
        Action<Sprite?>? on_finished = null
    ) => LoadCommonSprite(image, attribute < 1 ? "" : $"CM_AttributeIcn{(is_large_icon ? "L" : "")}{attribute}", on_finished);

    /// <summary>Work on a machine, before and after.</summary>
    public static Routine? LoadPhotoSprite(Image? image, string filename, Action<Sprite?>? on_finished = null) =>
        LoadTexture(image, "/Photo", filename, on_finished);

    public static Routine? LoadWorkshopSprite(Image? image, string filename, Action<Sprite?>? on_finished = null) =>
        LoadTexture(image, "/WorkShop", filename, on_finished);

    /// <summary>
    /// The number goes right behind the header, so "Logo_" and season 4 would give Logo_4. The
    /// picture of season 0 is the one not marked as optional.
    /// </summary>
    public static Routine? LoadPvpSeasonSprite(Image? image, string nameheader, int seasonid, Action<Sprite?>? on_finished = null) =>
        LoadSprite(image, BUNDLE_MENU + "/Pvp", "Texture/", nameheader + seasonid, on_finished, is_optional: seasonid != 0);

    public static Routine? LoadPvpGradeEmblem(Image? image, int emblemid, Action<Sprite?>? on_finished = null) =>
        LoadCommonSprite(image, $"emblem_{emblemid}", on_finished);

    /// <summary>
    /// Emblem 2 with number 3 gives emblem_2_3. Neither number is checked, so 0 or a negative one
    /// goes into the name as it is.
    /// </summary>
    public static Routine? LoadPvpGradeEmblemNumber(Image? image, int emblemid, int number, Action<Sprite?>? on_finished = null) =>
        LoadCommonSprite(image, $"emblem_{emblemid}_{number}", on_finished);

    /// <summary>
    /// Takes a finished file name; the overload with a number builds one and ends up here.
    /// </summary>
    public static Routine? LoadChatStamp(Image? image, string stamp_id, Action<Sprite?>? on_finished = null) =>
        LoadTexture(image, "/Stamp", stamp_id, on_finished);

    /// <summary>
    /// Pads to five digits, so 42 becomes stamp_00042; longer numbers keep their digits.
    /// </summary>
    public static Routine? LoadChatStamp(Image? image, int stamp_id, Action<Sprite?>? on_finished = null) =>
        LoadChatStamp(image, stamp_id <= 0 ? "" : $"stamp_{stamp_id:D5}", on_finished);

    /// <summary>Until it is there the place stays empty: a row that is used again would show somebody else's face.</summary>
    public static Routine? LoadUserIconSprite(Image? image, int icon_id, Action<Sprite?>? on_finished = null)
    {
        // Unlike with stamps and attributes, 0 is a usable id here and gives World_Icn_00000000;
        // only negative ids give an empty name.
        Routine? load = LoadTexture(image, "/World", icon_id < 0 ? "" : $"World_Icn_{icon_id:D8}", on_finished);
        // Hides the object only while the load is still running. If the load is null or already
        // over, the object stays as it is, since hiding it then would come after the load's end.
        // Nothing in this method shows it again.
        if (load is { IsOver: false })
            image.OrNull()?.GameObject.SetActive(false);
        return load;
    }

    /// <summary>
    /// With "/Photo" this asks for the bundle path ending in /Photo and for the file under Texture/
    /// inside it. is_optional keeps its default, so a picture that may be missing needs LoadSprite
    /// itself.
    /// </summary>
    private static Routine? LoadTexture(Image? image, string folder, string filename, Action<Sprite?>? on_finished) =>
        LoadSprite(image, BUNDLE_MENU + folder, "Texture/", filename, on_finished);
}
