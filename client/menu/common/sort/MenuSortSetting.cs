/*
 * Defines what each kind of list offers and the numbers by which filters, sorts and orders are
 * stored. KindOf puts the static groups and sort arrays together into a ListKind for a MenuType;
 * the dialog draws its buttons from it, and CreateDefaultSortInfo and GetSortName read it too.
 * CheckFilter computes ResultType values from item data by adding to the first value of a range,
 * so the enum's numbers and their order are part of the logic. A group offered here needs its test
 * in CheckFilter, and the other way round.
 */
namespace Tavrin.Client.Menu;

/// <summary>How item lists can be sorted and narrowed: what each kind of list offers.</summary>
public static partial class MenuSortSetting
{
    /// <summary>
    /// Selects both the offer in KindOf and the test in CheckFilter, so a new kind needs a look at
    /// both. Without an entry in KindOf it gets no filters, no sorts and no order.
    /// </summary>
    public enum MenuType
    {
        SortQiv,
        SortQivDiameter,
        DispQiv,
        SortUnopened,
        SortUnopenedDiameter,
        SortColor,
        SortDriver,
        FilterTrophy,
        FilterMyPlate,
        SortUnopenedAwakeningConsume,
        SortTuneup,
        SortTuneupDiameter,
        /// <summary>
        /// Equals the number of kinds above, 12, as long as they are numbered from 0 without gaps.
        /// </summary>
        Num,
        Invalid = -1,
    }

    /// <summary>Every button of the dialog: filters by group, sorts, orders.</summary>
    public enum ResultType
    {
        /// <summary>
        /// Rarities 1 to 7 take 0 to 6, hence the "- 1" wherever one is converted. The values
        /// between the two names are used without a name of their own.
        /// </summary>
        FilterRarity1 = 0,
        FilterRarity7 = 6,
        /// <summary>
        /// Attribute n is 7 + n, with 0 for none. The range is full at 24, because 32 already
        /// belongs to the marks.
        /// </summary>
        FilterAttribute0 = 7,
        FilterAttribute24 = 31,
        /// <summary>
        /// Mark n is 32 + n, so the eleven marks end at 43, right before the colours.
        /// </summary>
        FilterFavoriteNone = 32,
        FilterFavorite11 = 43,
        /// <summary>
        /// The order matters: for paints that the colour table lacks, the family is counted from
        /// here by the tens of the paint's number.
        /// </summary>
        FilterColorMono = 44,
        FilterColorRed,
        FilterColorOrange,
        FilterColorYellow,
        FilterColorGreen,
        FilterColorBlue,
        FilterColorPurple,
        SortItemId = 51,
        SortRarity,
        SortCustomizeLevel,
        SortObtain,
        SortFavorite,
        SortQuantity,
        SortDiameter,
        SortColor,
        SortStylePoint,
        /// <summary>
        /// Sorts take 51 to 59, so no sort shares a number with an order.
        /// </summary>
        OrderAscending = 60,
        OrderDescending,
        /// <summary>
        /// In the order of the items' display types, which start at 1: moving or inserting a name
        /// would file trophies under the wrong button. The ten types fill 62 to 71.
        /// </summary>
        FilterTrophyTypeOfficialGames = 62,
        FilterTrophyTypeSeasonCup,
        FilterTrophyTypeTimeAttack,
        FilterTrophyTypeTeamBattle,
        FilterTrophyTypeWorld,
        FilterTrophyTypeCharacter,
        FilterTrophyTypeMachine,
        FilterTrophyTypeUdemae,
        FilterTrophyTypeEtc,
        FilterTrophyTypeUgc,
        /// <summary>
        /// Counted from FIRST_PLATE_TYPE, so these four must stay in step with display types 51 to
        /// 54.
        /// </summary>
        FilterMyPlateTypeNormal = 72,
        FilterMyPlateTypeCharacter,
        FilterMyPlateTypeMachine,
        FilterMyPlateTypeSpecial,
        FilterAcquired = 76,
        FilterUnacquired,
        FilterStyleComboTarget = 80,
        FilterStyleComboNotTarget,
        Num,
        Invalid = -1,
    }

    /// <summary>One group of filter buttons; pictures are named in place of texts.</summary>
    internal sealed record FilterGroup(string Title, bool IsPictures, params (string label, ResultType value)[] Buttons);

    /// <summary>
    /// The first of Sorts is the default key. Order is the default direction; Invalid means that
    /// the dialog offers no choice of direction. Empty arrays leave out their part of the dialog.
    /// </summary>
    internal sealed record ListKind(FilterGroup[] Filters, (string label, ResultType value)[] Sorts, ResultType Order);

    /// <summary>
    /// Rarity 1 gets the label TEXT_ID_FILTER_RARITY_1 and the value 0, rarity 7 the value 6.
    /// </summary>
    private static readonly FilterGroup s_rarity = new(
        "TEXT_ID_RARITY",
        IsPictures: false,
        [.. Enumerable.Range(1, 7).Select(rarity => ("TEXT_ID_FILTER_RARITY_" + rarity, ResultType.FilterRarity1 + rarity - 1))]
    );

    /// <summary>
    /// None stands last although its value is the lowest. MarkButtons relies on this order for its
    /// ticks.
    /// </summary>
    private static readonly FilterGroup s_favorite = new(
        "TEXT_ID_LOCK",
        IsPictures: true,
        [
            .. Enumerable.Range(1, 11).Select(mark => (MenuUtility.GetFavoriteSpriteName(mark), ResultType.FilterFavoriteNone + mark)),
            ("CM_IcnNone_Gtext", ResultType.FilterFavoriteNone),
        ]
    );

    private static readonly FilterGroup s_color = new(
        "TEXT_ID_COLOR",
        IsPictures: false,
        ("TEXT_ID_FILTER_COLOR_MONO", ResultType.FilterColorMono),
        ("TEXT_ID_FILTER_COLOR_RED", ResultType.FilterColorRed),
        ("TEXT_ID_FILTER_COLOR_ORANGE", ResultType.FilterColorOrange),
        ("TEXT_ID_FILTER_COLOR_YELLOW", ResultType.FilterColorYellow),
        ("TEXT_ID_FILTER_COLOR_GREEN", ResultType.FilterColorGreen),
        ("TEXT_ID_FILTER_COLOR_BRUE", ResultType.FilterColorBlue),
        ("TEXT_ID_FILTER_COLOR_PURPLE", ResultType.FilterColorPurple)
    );

    /// <summary>
    /// The two buttons complement each other: a part in a tune-up list matches exactly one of them.
    /// </summary>
    private static readonly FilterGroup s_combination = new(
        "TEXT_ID_FILTER_TITLE_STYLE_COMBO_TARGET",
        IsPictures: false,
        ("TEXT_ID_FILTER_STYLE_COMBO_TARGET", ResultType.FilterStyleComboTarget),
        ("TEXT_ID_FILTER_STYLE_COMBO_NOT_TARGET", ResultType.FilterStyleComboNotTarget)
    );

    /// <summary>
    /// UGC stands before the rest, unlike in the enum. That does no harm, since each label carries
    /// its own value and buttons are free to change places.
    /// </summary>
    private static readonly FilterGroup s_trophy = new(
        "TEXT_ID_CLASSIFICATION",
        IsPictures: false,
        ("TEXT_ID_OFFICIAL_GAMES", ResultType.FilterTrophyTypeOfficialGames),
        ("TEXT_ID_OFFICIAL_CUP", ResultType.FilterTrophyTypeSeasonCup),
        ("TEXT_ID_TIME_ATTACK", ResultType.FilterTrophyTypeTimeAttack),
        ("TEXT_ID_TEAM_BATTLE", ResultType.FilterTrophyTypeTeamBattle),
        ("TEXT_ID_WORLD", ResultType.FilterTrophyTypeWorld),
        ("TEXT_ID_CHARACTER", ResultType.FilterTrophyTypeCharacter),
        ("TEXT_ID_MACHINE", ResultType.FilterTrophyTypeMachine),
        ("TEXT_ID_UDEMAE", ResultType.FilterTrophyTypeUdemae),
        ("TEXT_ID_UGC", ResultType.FilterTrophyTypeUgc),
        ("TEXT_ID_OTHER", ResultType.FilterTrophyTypeEtc)
    );

    /// <summary>
    /// Offered together with s_trophy: a trophy shows only if both its type and its state are
    /// ticked.
    /// </summary>
    private static readonly FilterGroup s_acquired = new(
        "TEXT_ID_ACQUISITION_STATUS",
        IsPictures: false,
        ("TEXT_ID_ACQUIRED", ResultType.FilterAcquired),
        ("TEXT_ID_UNACQUIRED", ResultType.FilterUnacquired)
    );

    private static readonly FilterGroup s_plate = new(
        "TEXT_ID_CLASSIFICATION",
        IsPictures: false,
        ("TEXT_ID_NORMAL", ResultType.FilterMyPlateTypeNormal),
        ("TEXT_ID_CHARACTER", ResultType.FilterMyPlateTypeCharacter),
        ("TEXT_ID_MACHINE", ResultType.FilterMyPlateTypeMachine),
        ("TEXT_ID_SPECIAL", ResultType.FilterMyPlateTypeSpecial)
    );

    /// <summary>
    /// Kept apart from the arrays so that the diameter kinds can append it to the common sorts.
    /// </summary>
    private static readonly (string, ResultType) s_by_diameter = ("TEXT_ID_SORT_DIAMETER", ResultType.SortDiameter);
    /// <summary>
    /// Rarity comes first and is thereby the default for lists of owned parts.
    /// </summary>
    private static readonly (string, ResultType)[] s_sort_parts =
    [
        ("TEXT_ID_RARITY", ResultType.SortRarity),
        ("TEXT_ID_CUSTOMIZE_LEVEL", ResultType.SortCustomizeLevel),
        ("TEXT_ID_SORT_OBTAIN", ResultType.SortObtain),
        ("TEXT_ID_LOCK", ResultType.SortFavorite),
    ];
    /// <summary>
    /// For items counted by quantity; as above, the first entry is the default.
    /// </summary>
    private static readonly (string, ResultType)[] s_sort_unopened =
    [
        ("TEXT_ID_RARITY", ResultType.SortRarity),
        ("TEXT_ID_SORT_OBTAIN", ResultType.SortObtain),
        ("TEXT_ID_QUANTITY", ResultType.SortQuantity),
    ];
    /// <summary>
    /// Offered in this order by each kind that has a direction. The dialog turns the chosen index
    /// back into a value with the same array.
    /// </summary>
    internal static readonly (string label, ResultType value)[] Orders =
    [
        ("TEXT_ID_ORDER_ASCENDING", ResultType.OrderAscending),
        ("TEXT_ID_ORDER_DESCENDING", ResultType.OrderDescending),
    ];

    /// <summary>The attributes that the game has, and none.</summary>
    private static FilterGroup Attributes =>
        new(
            "TEXT_ID_ATTRIBUTE",
            IsPictures: true,
            [
                .. (MasterDataHolder.MasterDataAttribute?.Rows ?? []).Select(row =>
                    ("CM_AttributeIcn" + row.attributeId, ResultType.FilterAttribute0 + row.attributeId)
                ),
                ("CM_IcnNone_Gtext", ResultType.FilterAttribute0),
            ]
        );

    /// <summary>
    /// Builds a new kind at each call, so Attributes reads the master table again; without that
    /// table only the button for none remains. If CheckFilter tests a group that isn't offered
    /// here, its values never get into the filter and the list stays empty.
    /// </summary>
    internal static ListKind KindOf(MenuType type) =>
        type switch
        {
            MenuType.SortQiv => new([Attributes, s_favorite], s_sort_parts, ResultType.OrderDescending),
            MenuType.SortQivDiameter => new([Attributes, s_favorite], [.. s_sort_parts, s_by_diameter], ResultType.OrderDescending),
            MenuType.DispQiv => new([], [("TEXT_ID_RARITY", ResultType.SortRarity)], ResultType.Invalid),
            MenuType.SortUnopened => new([Attributes], s_sort_unopened, ResultType.OrderDescending),
            MenuType.SortUnopenedDiameter => new([Attributes], [.. s_sort_unopened, s_by_diameter], ResultType.OrderDescending),
            MenuType.SortColor => new(
                [s_color],
                [("TEXT_ID_COLOR", ResultType.SortColor), ("TEXT_ID_SORT_OBTAIN", ResultType.SortObtain)],
                ResultType.OrderAscending
            ),
            MenuType.SortDriver => new(
                [],
                [("TEXT_ID_CHARACTER", ResultType.SortItemId), ("TEXT_ID_SORT_OBTAIN", ResultType.SortObtain)],
                ResultType.OrderDescending
            ),
            MenuType.FilterTrophy => new([s_trophy, s_acquired], [], ResultType.Invalid),
            MenuType.FilterMyPlate => new([s_plate], [], ResultType.Invalid),
            MenuType.SortUnopenedAwakeningConsume => new([s_rarity, Attributes], s_sort_unopened, ResultType.OrderAscending),
            MenuType.SortTuneup => new([Attributes, s_combination, s_favorite], s_sort_parts, ResultType.OrderDescending),
            MenuType.SortTuneupDiameter => new(
                [Attributes, s_combination, s_favorite],
                [.. s_sort_parts, s_by_diameter],
                ResultType.OrderDescending
            ),
            _ => new([], [], ResultType.Invalid),
        };

    /// <summary>The text id of what a list is sorted by.</summary>
    public static string GetSortName(MenuType menu_type, ResultType sort_type) =>
        Array.Find(KindOf(menu_type).Sorts, sort => sort.value == sort_type).label ?? "";

    /// <summary>Everything is shown, sorted by the first key.</summary>
    public static SortInfo CreateDefaultSortInfo(MenuType type)
    {
        ListKind kind = KindOf(type);
        // For SortColor this gives the filter values 44 to 50, the sort SortColor and ascending
        // order. A kind without groups gets an empty filter, not null, and still shows everything
        // because CheckFilter has no test for it.
        return new SortInfo
        {
            Filter = [.. kind.Filters.SelectMany(group => group.Buttons).Select(button => button.value)],
            Sort = kind.Sorts is [var first, ..] ? first.value : ResultType.Invalid,
            Order = kind.Order,
        };
    }
}
