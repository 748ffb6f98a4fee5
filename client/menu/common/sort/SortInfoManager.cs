namespace Tavrin.Client.Menu;

/// <summary>How one list is sorted and narrowed.</summary>
public sealed class SortInfo
{
    /// <summary>What is shown; none = everything.</summary>
    public List<MenuSortSetting.ResultType>? Filter { get; set; }
    public MenuSortSetting.ResultType Sort { get; set; }
    public MenuSortSetting.ResultType Order { get; set; }

    /// <summary>What stands below the pictures; none = what the sorting goes by.</summary>
    public MenuUtility.ItemIconType? Caption { get; set; }
}

/// <summary>The settings of all lists, for as long as their owner lives. Lists with and without diameters go together.</summary>
public sealed class SortInfoManager
{
    private static SortInfoManager? s_of_garage;

    /// <summary>The garage's, whichever way the player comes to it. They last until the title, and begin when the game's tables are there:
    /// these say what can be filtered.</summary>
    public static SortInfoManager OfGarage => s_of_garage ??= new();

    internal static void ForgetGarage() => s_of_garage = null;

    public List<SortInfo> SortInfoList { get; } =
    [
        .. Enumerable
            .Range(0, (int)MenuSortSetting.MenuType.Num)
            .Select(type => MenuSortSetting.CreateDefaultSortInfo((MenuSortSetting.MenuType)type)),
    ];

    public SortInfo? GetSortInfo(MenuSortSetting.MenuType sort_type) =>
        (uint)sort_type < SortInfoList.Count ? SortInfoList[(int)sort_type] : null;

    public void SetSortInfo(MenuSortSetting.MenuType sort_type, SortInfo sort_info)
    {
        if ((uint)sort_type >= SortInfoList.Count)
            return;
        SortInfoList[(int)sort_type] = sort_info;
        if (GetSortInfo(PartnerOf(sort_type)) is not { } partner)
            return;
        partner.Filter = sort_info.Filter is null ? null : [.. sort_info.Filter];
        partner.Order = sort_info.Order;
        partner.Caption = sort_info.Caption;
        // Only one of the two can sort by diameter: it keeps that.
        if (partner.Sort != MenuSortSetting.ResultType.SortDiameter && sort_info.Sort != MenuSortSetting.ResultType.SortDiameter)
            partner.Sort = sort_info.Sort;
    }

    private static MenuSortSetting.MenuType PartnerOf(MenuSortSetting.MenuType type) =>
        type switch
        {
            MenuSortSetting.MenuType.SortQiv => MenuSortSetting.MenuType.SortQivDiameter,
            MenuSortSetting.MenuType.SortQivDiameter => MenuSortSetting.MenuType.SortQiv,
            MenuSortSetting.MenuType.SortUnopened => MenuSortSetting.MenuType.SortUnopenedDiameter,
            MenuSortSetting.MenuType.SortUnopenedDiameter => MenuSortSetting.MenuType.SortUnopened,
            MenuSortSetting.MenuType.SortTuneup => MenuSortSetting.MenuType.SortTuneupDiameter,
            MenuSortSetting.MenuType.SortTuneupDiameter => MenuSortSetting.MenuType.SortTuneup,
            _ => MenuSortSetting.MenuType.Invalid,
        };
}
