namespace Tavrin.Client.Menu;

// What the list can show, and how other screens ask for it. A detour hands in its own record and gets it back unchanged.
public sealed partial class MenuInventoryList
{
    public enum ListType
    {
        InventoryUnopened,
        InventoryQiv,
        InventoryConsume,
        InventoryTool,
        OpenQiv,
        TuneUp,
        InventoryEvolution,
        DressUp,
        Tradition,
        TransplantBase,
        TransplantConsume,
        InventoryGarageOut,
        InventoryGarageIn,
        AwakeningBase,
        TeamRentalBodySelectItem,
        VisualBody,
        StyleLvOverLimit,
        SubInventoryUnopened,
        Num,
        Invalid = -1,
    }

    public enum TabType
    {
        Detail,
        Open,
        Recycling,
        Garage,
        GotoGarage,
        StyleLvOverLimit,
        Num,
        Invalid = -1,
    }

    public const int SelectIconMax = 20;

    public static readonly string[] TabTypeName =
    [
        "TEXT_ID_EXECUTE_DETAIL",
        "TEXT_ID_EXECUTE_OPEN",
        "TEXT_ID_EXECUTE_RECYCLING",
        "TEXT_ID_TO_SELECT",
        "TEXT_ID_GOTO_GARAGE",
        "TEXT_ID_STYLE_LV_OVER_LIMIT",
    ];

    /// <summary>What the list opens with; another screen keeps it to come back here.</summary>
    public sealed record ParamInfo
    {
        public MenuPitboxManager? PitboxManager { get; set; }
        public ListType ListType { get; set; } = ListType.Invalid;
        public TabType TabType { get; set; }

        /// <summary>A position for parts, a kind of item for the others; -1 for the first.</summary>
        public int SelectCategory { get; set; } = -1;

        /// <summary>Told of at once: an instance, or an item for counted ones.</summary>
        public long SelectId { get; set; }
        public int Rarity { get; set; }
        public object? PrevManager { get; set; }

        /// <summary>Ticked from the start: the player comes back from where he would have moved them.</summary>
        public List<MenuUtility.ItemInfo>? Chosen { get; set; }
    }

    /// <summary>The part whose style is raised past its limit, and where that began.</summary>
    public sealed class StyleLvOverLimitParam
    {
        public long TargetInstanceId { get; set; }
        public object? PrebManager { get; set; }
    }

    /// <summary>Material is being unpacked on the way.</summary>
    public sealed class SubInventoryParamInfo
    {
        public ListType ListType { get; set; }
        public int SelectCategory { get; set; }
        public long SelectDetailId { get; set; }
        public int SelectDetailRarity { get; set; }
        public object? PrebManager { get; set; }
    }

    /// <summary>One ticked entry: a part, or some of a counted item.</summary>
    private sealed class SelectInfo
    {
        public required long Id { get; init; }
        public required int Rarity { get; init; }
        public int Count { get; set; }
    }

    /// <summary>Lists of unopened parts, from wherever they were asked for.</summary>
    private static bool IsOpenGroup(ListType type) =>
        type
            is ListType.InventoryUnopened
                or ListType.OpenQiv
                or ListType.TuneUp
                or ListType.DressUp
                or ListType.Tradition
                or ListType.TransplantBase
                or ListType.TransplantConsume
                or ListType.AwakeningBase
                or ListType.TeamRentalBodySelectItem
                or ListType.VisualBody
                or ListType.SubInventoryUnopened;

    public static TabType[]? GetTabTypeSetting(ListType type) =>
        type switch
        {
            _ when IsOpenGroup(type) => [TabType.Detail, TabType.Recycling, TabType.Open],
            ListType.InventoryQiv => [TabType.Detail, TabType.Recycling, TabType.GotoGarage],
            ListType.InventoryConsume or ListType.InventoryTool or ListType.InventoryEvolution => [TabType.Detail],
            ListType.InventoryGarageOut or ListType.InventoryGarageIn => [TabType.Recycling, TabType.Garage],
            ListType.StyleLvOverLimit => [TabType.StyleLvOverLimit],
            _ => null,
        };

    /// <param name="category">A position for parts, a kind of item for the others; -1 for the first.</param>
    /// <param name="detail_id">Shown at once.</param>
    public static SceneRequest? ChangeScene(
        MenuPitboxManager? manager,
        TabType tab_type,
        ListType list_type,
        int category = -1,
        long detail_id = 0,
        int detail_rarity = 0,
        object? prev_manager = null
    ) =>
        ChangeScene(
            new ParamInfo
            {
                PitboxManager = manager,
                TabType = tab_type,
                ListType = list_type,
                SelectCategory = category,
                SelectId = detail_id,
                Rarity = detail_rarity,
                PrevManager = prev_manager,
            }
        );

    public static SceneRequest? ChangeScene(ParamInfo opening) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.InventoryList, opening);
}
