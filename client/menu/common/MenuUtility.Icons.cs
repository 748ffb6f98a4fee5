/*
 * Fills an item icon with picture, frame, marks, ranks, caption and touch actions. SetupIcon
 * gathers the values from tables and the player's parts, hands them to SetIcon, and lets
 * ChangeIconType write the caption afterwards. ChangeIconType can also be called alone to switch
 * the caption of a filled icon. SetupIconPartsCategory blanks the same icon and shows the picture
 * of a position instead. Icons can be filled again, so each path also resets what the other may
 * have left.
 */
using System.Numerics;
using Tavrin.Protocol;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Fills item icons from the tables and the player's parts.
public static partial class MenuUtility
{
    /// <summary>What is written on an icon.</summary>
    public enum ItemIconType
    {
        Rarity,
        Name,
        Count,
        Text,
        Diameter,
        CustomizeLevel,
        StylePoint,
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// Applies to position pictures only; SetupIcon sets the scale back to 1 when the same icon
    /// gets an item.
    /// </summary>
    private const float POSITION_PICTURE_SCALE = 0.78125f;

    /// <param name="on_hold">What a long press does; by default it opens the item's information.</param>
    /// <param name="flag_default_click_action">A tap does the same as a long press.</param>
    public static void SetupIcon(
        IconParts? icon,
        ItemIconType icon_type,
        long instance_id,
        int item_id,
        int rarity,
        int pit,
        string text,
        bool is_checked = false,
        bool is_active = true,
        Action<ItemInfo>? on_hold = null,
        bool flag_default_click_action = true,
        bool flag_no_frame = false,
        int awakened_rank = -1,
        IconParts.BanType ban = IconParts.BanType.Invalid,
        bool is_require = false,
        List<CustomizeInstance>? customize_instance_list = null,
        string style_point = "",
        bool is_style_pt_color = false
    )
    {
        if (icon == null)
            return;
        // A soul row counts only with a skill id above 0; otherwise the icon is drawn as if there
        // were no soul, with zeros for its group, rank and number.
        ItemAwakeningSoulParamMaster? soul =
            CheckItemAwakeningSoul(item_id) && MasterDataHolder.MasterDataItemAwakeningSoulParam?.GetData(item_id) is { skillId: > 0 } row
                ? row
                : null;
        AwakeningSkillMaster? soul_skill = soul is null ? null : MasterDataHolder.MasterDataAwakeningSkill?.GetData(soul.skillId);
        Item? owned = instance_id > 0 ? GetItemDataParts(instance_id, is_storage_list: true) : null;
        // The player's own part decides. The list passed in serves only for an instance that isn't
        // found there, and ids below 1 are never looked up in it.
        int upgrade = GetUpgradeLevel(
            owned is not null
                ? owned.customizeList
                : customize_instance_list?.Find(instance => instance_id > 0 && instance.instanceId == instance_id)?.customizeSlotList
        );
        // A rank from 1 up overrides the part's own; 0 and -1 both mean that it is worked out
        // here.
        int rank = awakened_rank >= 1 ? awakened_rank : AwakeningRankOf(item_id, owned);
        icon!.PartsInstanceId = instance_id;
        // The captions go in empty because ChangeIconType writes them below. The soul's number is
        // the last two digits of its skill id, so 1203 gives 3.
        icon.SetIcon(
            item_id,
            flag_no_frame ? -1 : GetIconFrameType(item_id, rarity),
            GetItemAttribute(item_id),
            pit,
            text: "",
            is_text: false,
            bg_text: "",
            is_bg_text: false,
            ConvStatusToFavoriteIndex(GetFavorite(owned)),
            upgrade,
            is_upgrade_level: false,
            rank,
            soul_skill?.skillGroupId ?? 0,
            soul_skill?.skillRank ?? 0,
            soul is null ? 0 : soul.skillId % 100,
            CheckLaserParts(item_id),
            is_checked,
            is_active,
            ban,
            is_require,
            owned is not null && instance_id == PartsInstanceIdRentalBody
        );
        // Undoes the smaller scale that a position picture may have left on this icon.
        if (icon.GetImage() is { } image)
            image.Transform.LocalScale = Vector3.One;
        // Has to follow SetIcon, which was given empty texts and would wipe the caption.
        ChangeIconType(icon, icon_type, instance_id, item_id, rarity, text, style_point, is_style_pt_color);
        // Without an instance there is no pit or awakening rank to pass on to the information
        // window.
        ItemInfo info =
            instance_id < 1
                ? new ItemInfo(item_id, rarity, flag_check: false)
                : new ItemInfo(instance_id, item_id, rarity, pit, rank, flag_check: false);
        info.Icon = icon;
        // Also adds the button if the icon has none, so it must run before the button is fetched
        // below without a null check.
        SetActions(icon, () => (on_hold ?? (held => OnHoldIconDefault(held)))(info), flag_default_click_action);
        // An icon that has nothing to tell leaves the touch to the plate it stands on.
        icon.GetComponent<ButtonEx>()!.Enabled =
            on_hold is not null || !flag_default_click_action || MenuInventoryInfo.CheckEnableInventoryInfoItem(item_id);
    }

    private static void SetActions(IconParts icon, Action act, bool also_click)
    {
        ButtonEx button = icon.GameObject.GetOrAddComponent<ButtonEx>();
        if (also_click)
            button.Clicked.SetListener(act);
        // Adds the hold to the event types already set, so a click set up elsewhere keeps working.
        button.ButtonEventType |= ButtonEx.EventType.Hold;
        button.OnHold.SetListener(act);
    }

    /// <summary>-1 for what can't be awakened.</summary>
    private static int AwakeningRankOf(int item_id, Item? owned)
    {
        // -1 and 0 differ: 0 is a part that can be awakened but hasn't been, which is why negative
        // ranks are lifted to 0 at the end.
        if (!CheckEnableAwakening(item_id))
            return -1;
        // A box has no instance of its own to ask, so its rank comes from the table row for
        // unopened parts.
        int rank =
            ItemID.GetCategory(item_id) == CATEGORY_UNOPENED
                ? GetAwakenedSkillRank(GetItemUnopendedPartsParamMaster(item_id))
                : GetAwakenedSkillRank(owned);
        return Math.Max(0, rank);
    }

    /// <summary>Changes what is written on a filled icon; what the type doesn't use goes.</summary>
    public static void ChangeIconType(
        IconParts? icon,
        ItemIconType icon_type,
        long instance_id,
        int item_id,
        int rarity,
        string text = "",
        string style_point = "",
        bool is_style_pt_color = false
    )
    {
        if (!icon.IsAlive())
            return;
        bool is_name = icon_type == ItemIconType.Name;
        // Under a name, an item without an instance also shows its count. Owned parts and key
        // items take the Rarity type, which writes nothing.
        ItemIconType counted =
            instance_id < 1 && ItemID.GetCategory(item_id) != CATEGORY_KEY_ITEM ? ItemIconType.Count : ItemIconType.Rarity;
        // For the Name type the caption holds the count, while the name goes to the background
        // text.
        string caption = getIconText(is_name ? counted : icon_type, item_id, rarity, text);
        (icon.Text, icon.IsText) = (caption, caption.Length > 0);
        // The lock on the picture says that it is wrapped.
        icon.BgText = is_name ? GetItemName(ConvertUnopenedPartsIDtoPartsID(item_id)) ?? "" : "";
        icon.IsBgText = is_name;
        // Written on each call, for other types too, so that switching from CustomizeLevel to
        // Count also takes the level away.
        icon.IsUpgradeLevel = icon_type == ItemIconType.CustomizeLevel;
        (icon.IsStylePtColor, icon.StylePoint) = icon_type == ItemIconType.StylePoint ? (is_style_pt_color, style_point) : (false, "");
    }

    /// <summary>
    /// The order of the cases matters: the colour id of 0 is tested before the categories, so such
    /// an item shows no count. Boxes are counted for the given rarity, other items from key to
    /// customize items as a whole. A type or category without a case gives an empty text.
    /// </summary>
    private static string getIconText(ItemIconType icon_type, int item_id, int rarity, string text = "") =>
        icon_type switch
        {
            ItemIconType.Name => GetItemName(item_id) ?? "",
            ItemIconType.Count when item_id > 0 && GetDressUpColorId(item_id) == 0 => "", // back to the look from the box: never used up
            ItemIconType.Count when ItemID.GetCategory(item_id) == CATEGORY_UNOPENED => CountText(
                UserDataHolder.ItemListUnopenedParts.GetItemQuantity(item_id, rarity)
            ),
            ItemIconType.Count when ItemID.GetCategory(item_id) is >= CATEGORY_KEY_ITEM and <= CATEGORY_CUSTOMIZE_ITEM => OwnText(
                UserDataHolder.ItemList.GetItemQuantity(item_id)
            ),
            ItemIconType.Text or ItemIconType.StylePoint => text,
            ItemIconType.Diameter => GetDiameter(item_id) + TextTable.GetText("TEXT_ID_MILLI_METER"),
            _ => "",
        };

    internal static string CountText(int count) => "x" + count.ToCommaString();

    /// <summary>What can be tried on without being there stands out among the rest.</summary>
    private static string OwnText(int count) => GetColorText(CountText(count), count > 0 ? null : MISSING_COLOR);

    /// <summary>The picture of a kind of part, where none is set.</summary>
    public static void SetupIconPartsCategory(
        IconParts? icon,
        int position_id,
        bool is_active = true,
        Action? on_finished = null,
        IconParts.BanType ban = IconParts.BanType.Invalid
    )
    {
        if (!icon.IsAlive())
            return;
        icon.PartsInstanceId = 0;
        // Blanks all that an item may have left on the icon: marks, ranks, soul, check and rental.
        // Only the active state and the ban come from the caller.
        icon.SetIcon(
            icon_id: 0,
            frame: 0,
            attribute: 0,
            pit: -1,
            text: "",
            is_text: false,
            bg_text: "",
            is_bg_text: false,
            mark: 0,
            upgrade_level: 0,
            is_upgrade_level: false,
            awakening_rank: -1,
            awakening_soul_group_id: 0,
            awakening_soul_rank: 0,
            awakening_soul_skill_no: 0,
            is_laser_parts: false,
            is_checked: false,
            is_active,
            ban,
            is_require: false,
            is_rental: false
        );
        // The Rarity type writes no text, so this clears caption, name and style points together.
        ChangeIconType(icon, ItemIconType.Rarity, instance_id: 0, item_id: 0, rarity: 0);
        int index = ConvertPostionIdToPositionCategoryIndex(position_id);
        // A position without a category has no picture, so the image is hidden instead of keeping
        // the last one.
        if (index < 0)
        {
            icon.SetActiveFalseIconImage();
            return;
        }
        // The scale is set in the callback, and only if the picture was applied, so an image that
        // stays as it was isn't shrunk. on_finished runs in both cases.
        icon.LoadIconImage(SelectCategory.GetAssetNamePositionCategoryIcon(index), applied =>
        {
            if (applied && icon.GetImage() is { } image)
                image.Transform.LocalScale = new Vector3(POSITION_PICTURE_SCALE, POSITION_PICTURE_SCALE, 1);
            on_finished?.Invoke();
        });
    }
}
