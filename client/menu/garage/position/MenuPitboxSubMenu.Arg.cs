/*
 * Decides which upgrade buttons the sub menu offers for a kind of place and the part in it.
 * SetupButtonInfoList goes through the ways in a fixed order, which is also their order in the
 * list, and asks the master tables and the player's items about each. With no part chosen it
 * judges by the kind of place instead, and the buttons are marked as not usable. The private
 * helpers answer the questions about styles and materials.
 */
using Tavrin.Protocol.Master;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

// Which ways there are for a kind of part, and for the one that is chosen.
public sealed partial class MenuPitboxSubMenu
{
    public sealed class Arg(List<ButtonInfo> button_info_list, RectTransform? parent)
    {
        /// <summary>
        /// The first three are unlock ids for the buttons that have one; the others pass 0.
        /// BEST_RARITY is a border used from both sides: a part of rarity 6 is still offered
        /// Evolution, while a part that feeds a style needs 7 or more.
        /// </summary>
        private const int TRADITION = 50001,
            TRANSPLANT = 50002,
            AWAKENING = 50003,
            BEST_RARITY = 6;

        /// <summary>
        /// Starts from an empty list through the primary constructor and then fills it, so the
        /// buttons are ready once the object exists.
        /// </summary>
        public Arg(
            PositionCategoryIndex position_category_index,
            ItemInfo? item_info,
            Action? on_customize,
            Action? on_evolution,
            Action? on_tradition,
            Action? on_transplant,
            Action? on_awakening,
            Action? on_style_lv_over_limit,
            RectTransform? parent
        )
            : this([], parent) =>
            SetupButtonInfoList(
                position_category_index,
                item_info,
                on_customize,
                on_evolution,
                on_tradition,
                on_transplant,
                on_awakening,
                on_style_lv_over_limit
            );

        /// <summary>
        /// A copy, so later changes to the caller's list don't reach the menu.
        /// </summary>
        public List<ButtonInfo> ButtonInfoList { get; set; } = [.. button_info_list];
        public RectTransform? Parent { get; } = parent;

        /// <summary>
        /// Builds a new list on each call, so calling it again replaces the buttons and doesn't add
        /// to them.
        /// </summary>
        public void SetupButtonInfoList(
            PositionCategoryIndex category,
            ItemInfo? part,
            Action? on_customize,
            Action? on_evolution,
            Action? on_tradition,
            Action? on_transplant,
            Action? on_awakening,
            Action? on_style_lv_over_limit
        )
        {
            ButtonInfoList = [];
            // Plain kinds get neither Awakening nor Customize and Evolution.
            bool is_body = category == PositionCategoryIndex.Body,
                is_plain =
                    category
                    is PositionCategoryIndex.Invalid
                        or PositionCategoryIndex.Weight
                        or PositionCategoryIndex.Driver
                        or PositionCategoryIndex.Led;
            // An empty body place shows this way without a check, since there is no style to ask
            // about. The badge needs a real part and something to feed it.
            if (is_body && (part is null || CanBreakLimit(part)))
                Add(ButtonType.StyleLvOverLimit, on_style_lv_over_limit, 0, part is not null && HasFoodForStyle(part));
            if (is_body && (part is null || CheckEnableTradition(part.ItemId)))
                Add(ButtonType.Tradition, on_tradition, TRADITION);
            if (!is_body && !is_plain && Can(CheckEnableAwakening))
                Add(ButtonType.Awakening, on_awakening, AWAKENING);
            // Stands before the early return below, so it doesn't depend on the part having
            // customize slots.
            if (IsTransplanted(category) && Can(CheckEnableTransplant))
                Add(ButtonType.Transplant, on_transplant, TRANSPLANT);
            // This return withholds Evolution as well as Customize: a part whose master row is
            // missing or has 0 default slots gets neither.
            if (is_plain || !Can(static id => GetItemPartsParamMaster(id) is { customizeDefaultSlotCount: > 0 }))
                return;
            Add(ButtonType.Customize, on_customize);
            // An empty place passes too, but without a badge. A part of rarity 7 gets Customize
            // and no Evolution.
            if (part is null or { Rarity: <= BEST_RARITY })
                Add(ButtonType.Evolution, on_evolution, 0, part is not null && HasMaterial(part));

            // An empty place shows the ways that its parts would have.
            bool Can(Func<int, bool> way) =>
                part is not null
                    ? way(part.ItemId)
                    : MasterDataHolder.ItemPartsParam?.Rows.Any(row =>
                        PositionCategoryOf(row.itemId) == ConvertPositionCategoryIndexRearToFront((int)category) && way(row.itemId)
                    )
                        ?? false;

            // FlagIntaractable depends on the part alone, so the buttons of an empty place can be
            // seen but are marked false.
            void Add(ButtonType type, Action? clicked, int lock_id = 0, bool has_badge = false) =>
                ButtonInfoList.Add(
                    new ButtonInfo
                    {
                        ButtonType = type,
                        OnButton = clicked,
                        UnlockButtonId = lock_id,
                        FlagActiveBadge = has_badge,
                        FlagIntaractable = part is not null,
                    }
                );
        }

        /// <summary>
        /// Compares by the enum's numeric order: Body to ChassisT, WheelF to BrakeR, and Extra. A
        /// value put between those ends would be taken in without a change here.
        /// </summary>
        private static bool IsTransplanted(PositionCategoryIndex category) =>
            category
                is >= PositionCategoryIndex.Body
                    and <= PositionCategoryIndex.ChassisT
                    or >= PositionCategoryIndex.WheelF
                    and <= PositionCategoryIndex.BrakeR
                    or PositionCategoryIndex.Extra;

        /// <summary>
        /// Null when the style table isn't loaded or has no row for the body's style.
        /// </summary>
        private static StyleMaster? StyleOf(ItemInfo body) => MasterDataHolder.MasterDataStyle?.GetData(GetItemStyleId(body.ItemId));

        /// <summary>
        /// The style is checked first, so a body without one is turned down before any levels are
        /// counted. A body that isn't in the player's list counts as having 0 limit breaks so far.
        /// </summary>
        private static bool CanBreakLimit(ItemInfo body) =>
            StyleOf(body) is not null
            && GetCountStyleLevelOverLimit(
                GetStyleLvInfoByBodyParts(
                    body.ItemId,
                    body.Rarity,
                    UserDataHolder.ItemListParts.GetItemDataByInstanceID(body.InstanceId)?.styleLevelOverLimitCount ?? 0
                ),
                body.Rarity
            ) > 0;

        /// <summary>The player has another part that the style's limit can be raised with.</summary>
        private static bool HasFoodForStyle(ItemInfo body) =>
            GetStyleAttributeList(StyleOf(body)) is { } attributes
            && UserDataHolder.ItemListParts.Any(item =>
                item.instanceItemId != body.InstanceId && item.rarity > BEST_RARITY && attributes.Contains(GetItemAttribute(item.itemId))
            );

        /// <summary>
        /// Each row for the part's rarity must be covered, and the items that a row accepts are
        /// added up. If a row wants 3 and the player has 2 of one accepted item and 1 of another,
        /// that row is met; one unmet row is enough for false.
        /// </summary>
        private static bool HasMaterial(ItemInfo part) =>
            MasterDataHolder.ItemEvolutionLevel is { } levels
            && levels
                .Rows.Where(row => row.itemRarity == part.Rarity)
                .All(row =>
                    GetEvolutionAvailableItems(row.evolutionAvailableType, part.ItemId)
                        .Sum(static id => UserDataHolder.ItemListEvolution.GetItemQuantity(id)) >= row.itemQuantity
                );
    }
}
